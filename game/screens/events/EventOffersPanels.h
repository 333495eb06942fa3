#pragma once

#include "game/events/EventOffers.h"
#include "game/screens/events/EventCity.h"
#include "game/screens/store/StorePanels.h"

// What an event sells in the store, and in its city.
namespace dawn {

// An offer of the event on its shelf in the store. It says how much one saves.
class EventOfferStorePanel : public InAppOfferPanel {
protected:
    void OnShow(IOfferInstance& offer) override;
};
// Shows the offer that doubles everything, until it is bought.
class EventOffersCollection : public UIElement<> {
public:
    Handle<Label> header;
    Handle<PanelsLayout<EventOfferStorePanel>> content;
    void Describe(Fields& fields) override { FIELDS(header, content); }

protected:
    void OnShow() override;
};

// The section of chips, stars and books.
class ResourcesCollection : public UIElement<> {
public:
    Handle<Label> header;
    Handle<PanelsLayout<EventOfferPanel>> panels;
    void Describe(Fields& fields) override;

protected:
    void OnShow() override;
};

class EventOfferPopup : public UIElement<> {
public:
    Handle<InAppOfferPanel> offerPanel;
    Handle<Label> purchasedLabel;
    void Describe(Fields& fields) override;

protected:
    void OnShow() override;
};

// In the scene of an event: a sign that tells of the offer. It changes when the offer is bought; a tap opens it.
class EventOfferBehaviour : public Behaviour, public IPointerClickHandler {
public:
    Handle<SceneObject> active, inactive;  // shown when it is bought, and when it is not
    void OnPointerClick(PointerEvent& event) override;
    void Describe(Fields& fields) override;

protected:
    void OnWake() override;

private:
    void Refresh();
    Lifetime following;
};

}  // namespace dawn
