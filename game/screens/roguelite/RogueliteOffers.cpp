/*
 * Puts two packs of equipment in the store, one for a video and one for money. The collection
 * shows a panel for each offer that hasn't been used and switches itself off once both have. A
 * panel follows the amount held and picks the button that fits it: use, watch or buy. Both offers
 * live in the equipment controller of the run, so a button only changes them there, and the panels
 * redraw through their subscriptions.
 */
#include "game/screens/roguelite/RogueliteOffers.h"

#include "engine/content/Assets.h"
#include "game/roguelite/RogueliteEvent.h"

namespace dawn {

namespace {

// A watched video adds a pack and uses it in the same step, so the player needn't press the use
// button.
class RogueliteEquipmentAdsHandler : public IRewardedAdHandler {
public:
    dawn::AdSource AdSource() const override { return AdSource::RogueliteEquipmentAdsOffer; }
    void OnSuccess() override {
        EquipmentOfferController& offer = RogueliteEventController::Get()->StoreEquipmentController().AdsOffer();
        offer.Add(1);
        offer.Use();
    }
};

}  // namespace

// Compares addresses, not contents, so a panel must be shown with the controller's own offer. A
// copy would count as the one for the video.
static bool IsForMoney(const EquipmentOfferController& offer) {
    return &offer == &RogueliteEventController::Get()->StoreEquipmentController().StoreOffer();
}

void RogueliteEquipmentOfferPanel::OnShow(EquipmentOfferController& offer) {
    adsButton->cumulativeAdsPanel = IsForMoney(offer) ? nullptr : cumulativeAdsPanel.Get();
    if (IsForMoney(offer)) cumulativeAdsPanel->Owner().SetActive(false);
    else cumulativeAdsPanel->Show();
    title->SetText(offer.config.name.Localize());
    RewardInfos rewards;
    for (const SingleCurrencyInstance& one : offer.config.currencies)
        rewards.push_back(std::make_shared<CurrencyRewardInfo>(one.type, one.amount.ToString()));
    ShowInFullRows(*layout, rewards);
    timeLeft->Follow(showing, [] { return RogueliteEventController::Get()->Timer(); });
    useButton->Clicks().Subscribe(showing, [&offer] { offer.Use(); });
    offer.Amount().Subscribe(showing, [this, &offer] { Refresh(offer); });
}

void RogueliteEquipmentOfferPanel::Refresh(EquipmentOfferController& offer) {
    const int held = offer.Amount();
    const bool isForMoney = IsForMoney(offer);
    useButton->Owner().SetActive(held > 0);
    // At most one of the three buttons is up. With a pack held, neither the video nor the purchase
    // can be chosen.
    if (held < 1 && !isForMoney) adsButton->Show(std::make_shared<RogueliteEquipmentAdsHandler>());
    else adsButton->Hide(TransitionMode::Force);
    const auto products = Assets::Get().FindAll<RogueliteEquipmentOfferConfig>();
    amountValue->SetText(held > 0 ? Format("{0}/1", held) : "");
    if (held < 1 && isForMoney && !products.empty()) purchaseButton->Show(products.front());
    else purchaseButton->Hide(TransitionMode::Force);
}

void RogueliteEquipmentOfferPanel::Describe(Fields& fields) {
    FIELDS(title, layout, timeLeft, amountValue, useButton, cumulativeAdsPanel, adsButton, purchaseButton);
}

static bool IsAllUsed() {
    const auto& equipment = RogueliteEventController::Get()->StoreEquipmentController();
    return equipment.AdsOffer().Used() && equipment.StoreOffer().Used();
}

void RogueliteOffersCollection::OnShow() {
    Owner().SetActive(ICenter::IsRoguelite() && !IsAllUsed());
    if (!Owner().IsActiveSelf()) return;
    const auto& equipment = RogueliteEventController::Get()->StoreEquipmentController();
    Merge(equipment.AdsOffer().Used().Stream(), equipment.StoreOffer().Used().Stream()).Subscribe(showing, [this] {
        Refresh();
    });
}

void RogueliteOffersCollection::Refresh() {
    const auto& equipment = RogueliteEventController::Get()->StoreEquipmentController();
    for (const auto& [panel, offer] :
         {std::pair{adsOffer, &equipment.AdsOffer()}, {storeOffer, &equipment.StoreOffer()}}) {
        // A panel that is already up is left alone, so using one offer doesn't restart the other.
        if (offer->Used()) panel->Hide();
        else if (!panel->IsShowing()) panel->Show(offer->shared_from_this());
    }
    // Unscaled time lets the delay run out even while game time stands still.
    if (IsAllUsed())
        Frame::Get().After(showing, innerHideDelay, [this] { Owner().SetActive(false); }, TimeKind::Unscaled);
}

void RogueliteOffersCollection::Describe(Fields& fields) { FIELDS(header, adsOffer, storeOffer, innerHideDelay); }

}  // namespace dawn
