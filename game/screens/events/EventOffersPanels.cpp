#include "game/screens/events/EventOffersPanels.h"

#include "framework/ui/UiManager.h"
#include "game/events/EventScreenIds.h"

namespace dawn {

namespace {

EventStoreController* Store() { return ServicesRegistry::Get<EventStoreController>(); }

// The offer that doubles everything; none once it is bought.
InAppsController::Offer DoublingOffer() {
    const auto* offers = InAppsController::Current();
    const EventX2OfferConfig* config = Store() && !Store()->HasEventOffer() ? Store()->X2Offer() : nullptr;
    return offers && config ? offers->GetOffer(config->ProductId()) : nullptr;
}

}  // namespace

void EventOfferStorePanel::OnShow(IOfferInstance& offer) {
    InAppOfferPanel::OnShow(offer);
    purchaseButton->offerContext = "store";
    profit->SetActive(offer.Config().fakeProfit > 0);  // also in the store
}

void EventOffersCollection::OnShow() {
    if (!Store()) return Owner().SetActive(false);
    Store()->HasEventOffer().Subscribe(showing, [this] {
        const auto offer = DoublingOffer();
        Owner().SetActive(offer != nullptr);
        content->ShowAll(offer ? std::vector{offer} : std::vector<InAppsController::Offer>());
    });
}

void ResourcesCollection::OnShow() {
    Owner().SetActive(Store() != nullptr);
    panels->ShowAll(Store() ? Store()->Sold() : std::vector<EventOfferType>());
}

void ResourcesCollection::Describe(Fields& fields) { FIELDS(header, panels); }

void EventOfferPopup::OnShow() {
    const auto offer = DoublingOffer();
    if (offer) offerPanel->Show(offer);
    else offerPanel->Hide(TransitionMode::Force);
    purchasedLabel->Owner().SetActive(!offer);
    Message::Receive<EventOfferPurchasedMessage>().Subscribe(showing, [this] { Hide(); });
}

void EventOfferPopup::Describe(Fields& fields) { FIELDS(offerPanel, purchasedLabel); }

void EventOfferBehaviour::OnWake() {
    Message::Receive<CenterOpenedMessage>().Subscribe(UntilDestroyed(), [this] {
        following.Renew();
        if (Store()) Store()->HasEventOffer().Subscribe(following, [this] { Refresh(); });
        else Owner().SetActive(false);
    });
}

void EventOfferBehaviour::Refresh() {
    if (active) active->SetActive(Store()->HasEventOffer());
    if (inactive) inactive->SetActive(!Store()->HasEventOffer());
}

void EventOfferBehaviour::OnPointerClick(PointerEvent&) {
    if (Store() && Store()->X2Offer()) UiManager::Get().ShowUiElement(Screens::EventX2OfferPopup);
}

void EventOfferBehaviour::Describe(Fields& fields) { FIELDS(active, inactive); }

}  // namespace dawn
