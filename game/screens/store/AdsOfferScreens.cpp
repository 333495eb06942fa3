#include "game/screens/store/AdsOfferScreens.h"

#include "framework/core/MessageService.h"
#include "framework/ui/UiManager.h"
#include "game/purchases/GamePurchases.h"
#include "game/resources/ResourceScreenIds.h"
#include "game/screens/store/StoreTabs.h"

namespace dawn {

namespace {

class AdsOfferHandler : public IRewardedAdHandler {
public:
    explicit AdsOfferHandler(std::shared_ptr<AdsOffer> offer) : offer(std::move(offer)) {}
    dawn::AdSource AdSource() const override { return offer->AdSource(); }
    bool ForceNoAds() const override { return offer->ForceNoAds(); }
    bool IsAvailable() const override { return !offer->Used(); }
    Gain Brings() const override { return offer->Brings(); }
    void OnSuccess() override { offer->ApplyEffect(); }
    void OnFail() override { offer->Dispose(); }

private:
    const std::shared_ptr<AdsOffer> offer;
};

}  // namespace

void NoAdsSubscriptionOfferPanel::OnShow() {
    const auto* ads = ServicesRegistry::Get<IAdsController>();
    if (!ads) return Owner().SetActive(false);
    ads->NoAdsStatus().Subscribe(showing, [this](bool hasNoAds) { Owner().SetActive(!hasNoAds); });
    storeButton->Clicks().Subscribe(
        showing, [] { UiManager::Get().ShowUiElement(Screens::Store, StoreTab::Gems, {.force = true}); });
}
void NoAdsSubscriptionOfferPanel::Describe(Fields& fields) { FIELDS(description, storeButton); }

void AdsOfferPopup::OnShow(AdsOffer& shown) {
    offer = Context().GetShared<AdsOffer>();
    auto* offers = AdsOfferController::Current();
    if (!offers) return Hide();
    offers->StopTimer();
    title->SetText(offers->GetTitle(shown.Type()));
    const std::string less = shown.Brings().Why();
    value->SetText(shown.Amount().ToString() + (less.empty() ? "" : "\n<size=30>" + less + "</size>"));
    icon.LoadImmediate(shown.Icon());
    subscriptionPanel->Show();
    const bool countsVideos = shown.Type() != AdsOfferType::Resource;
    cumulativeAdsPanel->Owner().SetActive(countsVideos);
    adsButton->cumulativeAdsPanel = countsVideos ? cumulativeAdsPanel.Get() : nullptr;
    if (countsVideos) cumulativeAdsPanel->Show();
    adsButton->Show(std::make_shared<AdsOfferHandler>(offer));
    shown.Used().Subscribe(showing, [this](bool isUsed) {
        if (isUsed) Hide();
    });
}

// Lets the next offer come after a while, whatever became of this one.
void AdsOfferPopup::OnHide() {
    adsButton->Hide();
    cumulativeAdsPanel->Hide();
    const auto seen = std::exchange(offer, nullptr);
    auto* offers = AdsOfferController::Current();
    if (!seen || !offers) return;
    offers->OnOfferUsed(seen);
    offers->RestartTimer();
}

void AdsOfferPopup::Describe(Fields& fields) {
    FIELDS(title, icon, value, adsButton, cumulativeAdsPanel, subscriptionPanel);
}

void AdsOfferViewPanel::OnShow(AdsOffer& offer) {
    icon.LoadImmediate(offer.Icon());
    amountText->SetText("+" + offer.Amount().ToString());
    timerText->Follow(showing, [] {
        const auto* offers = AdsOfferController::Current();
        return offers ? offers->Timer() : nullptr;
    });
    button->Clicks().Subscribe(
        showing, [this] { UiManager::Get().ShowUiElement(UiElementInfo::Of<AdsOfferPopup>(), Context()); });
}
void AdsOfferViewPanel::Describe(Fields& fields) { FIELDS(button, icon, amountText, timerText); }

void RegisterAdsOfferScreens(Types& types) { types.Add<AdsOfferPopup>(); }

}  // namespace dawn
