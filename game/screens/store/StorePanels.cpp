#include "game/screens/store/StorePanels.h"

#include <algorithm>

#include "engine/content/Assets.h"
#include "engine/frame/Timing.h"
#include "engine/system/Device.h"
#include "framework/core/MessageService.h"
#include "framework/core/TypeAlias.h"
#include "framework/localization/Tokens.h"
#include "framework/purchases/InAppStore.h"
#include "framework/ui/UiManager.h"
#include "framework/ui/values/UIHelper.h"
#include "game/account/GameInstanceController.h"
#include "game/offers/OfferScreenIds.h"
#include "game/purchases/GamePurchases.h"
#include "game/purchases/PurchaseStatistics.h"
#include "game/resources/ResourceScreenIds.h"
#include "game/screens/store/StoreScreen.h"
#include "game/ui/GameViewPanels.h"

namespace dawn {

// ---- offers ----

void InAppOffersCollection::OnShow() {
    const auto* offers = InAppsController::Current();
    if (!offers) return Owner().SetActive(false);
    // The storekeeper has the first one.
    offers->StoreOffers().CountStream().Subscribe(showing, [this, offers](int count) {
        Owner().SetActive(count > 1);
        const auto& all = offers->StoreOffers().Items();
        content->ShowAll(std::vector(all.begin() + std::min(count, 1), all.end()));
    });
}
void InAppOffersCollection::Describe(Fields& fields) { FIELDS(header, content); }

// ---- gems ----

void GemsStorePanel::OnShow(GemsPurchaseConfig& config) {
    picture.LoadImmediate(config.picture);
    buyButton->offerContext = "store";
    buyButton->Show(&config);
    auto update = [this, &config] {
        const auto content = config.ContentNow();
        gemsNumber->SetText(UIHelper::FormatNumber(content.amount - content.firstBonus));
        usualNumber->Owner().SetActive(content.amount - content.firstBonus > config.gems);
        usualNumber->SetText(
            LocalizableText{"{gems.usually}"}.Localize({Tokens::Amount(UIHelper::FormatNumber(config.gems))}));
        bonusText->Owner().SetActive(content.firstBonus > 0);
        bonusText->SetText(
            LocalizableText{"{gems.first}"}.Localize({Tokens::Amount(UIHelper::FormatNumber(content.firstBonus))}));
    };
    update();
    if (const auto* first = ServicesRegistry::Get<GemsFirstPurchaseController>())
        first->OnBought().Subscribe(showing, update);
    if (const auto* bonus = GemsBonusOfferController::Get()) bonus->CurrentOffer().Changes().Subscribe(showing, update);
}
void GemsStorePanel::Describe(Fields& fields) { FIELDS(picture, gemsNumber, usualNumber, bonusText, buyButton); }

// ---- subscriptions ----

void SubscriptionPanel::OnShow(InAppSubscriptionConfig& config) {
    title->SetText(LocalizableText{"{subscription." + config.Name() + "}"}.Localize());
    const auto mayHaveChanged = Merge(Message::Receive<AnyInAppPurchaseCompleted>().AsUnit(), NowAndEvery(1).AsUnit());
    mayHaveChanged.Subscribe(showing, [this, &config] {
        auto* store = InAppStore::Get();
        const bool isOver = config.IsSubscribed() && config.TimeLeft() <= TimeSpan();
        if (store && isOver) store->ResolveSubscriptions();
        // Some have part of it from elsewhere, or all.
        const Gain gain = config.Brings();
        const bool isWhole = config.IsSubscribed() || gain.Why().empty();
        description->SetText(isWhole ? LocalizableText{"{subscription." + config.Name() + ".about}"}.Localize()
                                     : gain.Why());
        activeText->Owner().SetActive(config.IsSubscribed());
        activeText->SetText(
            LocalizableText{"{subscription.active}"}.Localize({Tokens::Time(UIHelper::FormatTime(config.TimeLeft()))}));
        if (gain.IsNothing()) buyButton->Hide(TransitionMode::Force);
        else buyButton->Show(&config);
    });
}
void SubscriptionPanel::Describe(Fields& fields) { FIELDS(title, description, activeText, buyButton); }

// ---- links ----

void DiscordOfferConfig::Describe(Fields& fields) { FIELDS(picture, gems, url); }

void DiscordStorePanel::OnShow(DiscordOfferConfig& config) {
    auto* status = &GameInstanceController::Get()->GetEntity().GetOrAddComponent<DiscordOfferStatus>();
    auto update = [this, status, &config] {
        title->SetText(LocalizableText{status->isAvailable ? "{link.gift}" : "{link.visit}"}.Localize(
            {Tokens::Amount(config.gems)}));
    };
    update();
    picture.LoadImmediate(config.picture);
    button->Clicks().Subscribe(showing, [update, status, &config] {
        if (std::exchange(status->isAvailable, false)) {
            GrantPurchased({RewardInfo::AbsoluteResource(Currency::Gems, config.gems, false)});
            update();
        }
        Device::Get().openLink(config.url);
    });
}
void DiscordStorePanel::Describe(Fields& fields) { FIELDS(picture, title, button); }

// ---- all of that ----

std::vector<GemsPurchaseConfig*> GemPacks() {
    auto gems = Assets::Get().FindAll<GemsPurchaseConfig>();
    std::ranges::stable_sort(gems, {}, &GemsPurchaseConfig::gems);
    return gems;
}

void GemsCollection::OnShow() {
    packs->ShowAll(GemPacks());
    subscriptions->ShowAll(Assets::Get().FindAll<InAppSubscriptionConfig>());
    auto places = Assets::Get().FindAll<DiscordOfferConfig>();
    std::erase_if(places, [](const auto* place) { return place->url.empty(); });
    links->ShowAll(places);
    restoreButton->Show();
}
void GemsCollection::Describe(Fields& fields) {
    FIELDS(header, packs, subscriptionsHeader, subscriptions, restoreButton, links);
}

// ---- more gems for a while ----

void GemsBonusOfferPopup::OnShow() {
    const auto* bonus = GemsBonusOfferController::Get();
    if (!bonus) return Hide();
    subtitle->SetText(LocalizableText{"{gemsBonus.about}"}.Localize({Tokens::Amount(bonus->Percent())}));
    timer->Follow(showing, [bonus] { return bonus->Timer(); });
    bonus->CurrentOffer().Subscribe(showing, [this](const Handle<GemsBonusOfferConfig>& offer) {
        if (!offer) Hide();
    });
    awesomeButton->Clicks().Subscribe(showing, [this] {
        Hide();
        UiManager::Get().ShowUiElement(Screens::Store, StoreTab::Gems);
    });
}
void GemsBonusOfferPopup::Describe(Fields& fields) { FIELDS(subtitle, timer, awesomeButton); }

void GemsBonusOfferViewPanel::OnShow() {
    const auto* bonus = GemsBonusOfferController::Get();
    if (!bonus || (ICenter::Current() && ICenter::Current()->EventId())) return Owner().SetActive(false);
    button->Clicks().Subscribe(showing, [] { UiManager::Get().ShowUiElement(Screens::GemsBonusOfferPopup); });
    timerText->Follow(showing, [bonus] { return bonus->Timer(); });
    bonus->CurrentOffer().Subscribe(showing, [this, bonus](const Handle<GemsBonusOfferConfig>& offer) {
        Owner().SetActive(static_cast<bool>(offer));
        amountText->SetText(LocalizableText{"{gemsBonus.short}"}.Localize({Tokens::Amount(bonus->Percent())}));
    });
}
void GemsBonusOfferViewPanel::Describe(Fields& fields) { FIELDS(button, amountText, timerText); }

void RegisterStorePanels(Types& types) {
    types.Add<DiscordOfferConfig>();
    types.Add<DiscordOfferStatus>(25025);
    AddStoreSection<InAppOffersCollection>(types, StoreTab::Offers);
    AddStoreSection<GemsCollection>(types, StoreTab::Gems);
    AddScreen<GemsBonusOfferPopup>(types, Screens::GemsBonusOfferPopup);
    AddGameViewPanel<GemsBonusOfferViewPanel>(types, GameViewPlace::Token, GameViewPriorities::Offer);
}

}  // namespace dawn
