#pragma once

#include "framework/ui/values/TimerText.h"
#include "game/roguelite/RogueliteStores.h"
#include "game/screens/events/EventOffersPanels.h"

namespace dawn {

// Shows a pack of equipment: one comes for a video, the other for money. What is there already can be unpacked.
class RogueliteEquipmentOfferPanel : public UIElement<EquipmentOfferController> {
public:
    Handle<Label> title, amountValue;
    Handle<TimerText> timeLeft;  // of the run
    Handle<RewardLayout> layout;
    Handle<Button> useButton;
    Handle<AdsButton> adsButton;
    Handle<CumulativeAdsPanel> cumulativeAdsPanel;  // shown beside the button for the video
    Handle<PurchaseButton> purchaseButton;
    void Describe(Fields& fields) override;

protected:
    void OnShow(EquipmentOfferController& offer) override;

private:
    void Refresh(EquipmentOfferController& offer);
};

// Stands in the store until both offers were used in this run.
class RogueliteOffersCollection : public UIElement<> {
public:
    Handle<Label> header;
    Handle<RogueliteEquipmentOfferPanel> adsOffer, storeOffer;
    float innerHideDelay = 0.52f;  // time to see the last one go
    void Describe(Fields& fields) override;

protected:
    void OnShow() override;

private:
    void Refresh();
};

}  // namespace dawn
