#include "game/screens/store/SubscriptionScreens.h"

#include "engine/frame/Timing.h"
#include "engine/motion/SceneTweens.h"
#include "framework/localization/Tokens.h"
#include "framework/scenarios/Unasked.h"
#include "framework/ui/values/UIHelper.h"
#include "game/modes/VirodaMode.h"
#include "game/screens/store/OfferPanels.h"
#include "game/subscriptions/SubscriptionScreenIds.h"
#include "game/ui/GameViewPanels.h"
#include "game/ui/ResourcePanels.h"

namespace dawn {

static void Explain(const Label& label, Currency what) {
    if (auto* bubble = label.Owner().Get<BubbleInvoker>()) bubble->Show(ResourceBubble(ProductionOrResourceSkin(what)));
}
static std::string Say(const char* key, TokenValue amount) {
    return LocalizableText{key}.Localize({Tokens::Amount(amount)});
}

bool OneTimeSubscriptionScreen::CanShow(const Value&) const {
    const auto* service = OneTimeSubscriptionService::Get();
    return service && service->AvailableConfig()->Get();
}

void OneTimeSubscriptionScreen::OnShow() {
    auto& service = *OneTimeSubscriptionService::Get();
    service.isNewSubscriptionAvailable = false;
    wasActive = service.IsSubscriptionActive();
    claimButton->Clicks().Subscribe(showing, [&service] { service.TryClaimDailyReward(); });
    service.AvailableConfig().Subscribe(showing, [this](const Handle<OneTimeSubscriptionConfig>& config) {
        if (config) ShowContent(*config);
    });
    Merge(service.IsSubscriptionActive().Stream(), service.IsDailyRewardAvailable().Stream())
        .Subscribe(showing, [this] { ShowState(); });
    NowAndEvery(0.1, TimeKind::Unscaled).Subscribe(showing, [this, &service] {
        const auto* config = OneTimeSubscriptionService::ActiveConfig();
        if (!config || !service.ExpirationTimer()) return;
        const TimeSpan left = service.ExpirationTimer()->TimeLeft();
        timerText->SetText(UIHelper::FormatTime(left, true));
        progressBar->SetValue(static_cast<float>(left / config->Duration()));
    });
}

void OneTimeSubscriptionScreen::ShowContent(OneTimeSubscriptionConfig& config) {
    const int days = config.durationInDays;
    const std::string less = config.Brings().Why();
    descriptionLabel->SetText(Say("{oneTime.about}", days) + (less.empty() ? "" : "\n" + less));
    dailyGemsCount->SetText(Say("{oneTime.dailyGems}", config.dailyGems));
    totalGemsCount->SetText(Say("{oneTime.total}", UIHelper::FormatNumber(config.dailyGems * days)));
    keys->SetActive(config.dailyKeys > 0);
    dailyKeysCount->SetText(Say("{oneTime.dailyKeys}", config.dailyKeys));
    totalKeysCount->SetText(Say("{oneTime.total}", config.dailyKeys * days));
    buildersLabel->SetText(Say("{oneTime.builders}", config.addConstructionQueue));
    offlineIncomeLabel->SetText(config.incomeText.Localize({Tokens::Amount(config.offlineIncomeHours)}));
    noAdsLabel->SetText(LocalizableText{"{oneTime.noAds}"}.Localize());
    ShowInFullRows(*rewards, AsRewardInfos(config.rewards));
    Explain(*dailyGemsCount, Currency::Gems);
    Explain(*dailyKeysCount, Currency::KeyChestLegendary);
}

void OneTimeSubscriptionScreen::ShowState() {
    const auto& service = *OneTimeSubscriptionService::Get();
    const bool isActive = service.IsSubscriptionActive();
    if (skinSwitcher) skinSwitcher->ActivateSkin(isActive ? 1 : 0);
    running->SetActive(isActive);
    claimedImage->Owner().SetActive(isActive);
    if (isActive && !std::exchange(wasActive, isActive))
        PunchScale(running, {0.3f, 0.3f, 0}, 0.8f, 4).SetTime(TimeKind::Unscaled).Play(showing);
    claimButton->Owner().SetActive(service.IsDailyRewardAvailable());
    claimButton->SetText(Say("{oneTime.claim}", service.AvailableConfig()->Get()->dailyGems * service.DaysOwed()));
    if (isActive) buyButton->Hide(TransitionMode::Force);
    else buyButton->Show(service.AvailableConfig().Get());
}

void OneTimeSubscriptionScreen::Describe(Fields& fields) {
    FIELDS(descriptionLabel, running, progressBar, timerText, dailyGemsCount, totalGemsCount, keys, dailyKeysCount,
           totalKeysCount, buildersLabel, offlineIncomeLabel, noAdsLabel, rewards, claimedImage, claimButton, buyButton,
           skinSwitcher);
}

void OneTimeSubscriptionViewPanel::OnShow() {
    auto* service = OneTimeSubscriptionService::Get();
    if (!service || !service->IsMechanicAvailable()) return Owner().SetActive(false);
    button->Clicks().Subscribe(showing, [service] { service->ClaimOrShowScreen(); });
    service->IsDailyRewardAvailable().Subscribe(showing, [this](bool isThere) { badge->SetActive(isThere); });
    ShowUnasked(Screens::OneTimeSubscriptionScreen, {},
                {
                    .condition =
                        [service] {
                            return Game::IsIn<VirodaMode>() && (service->isNewSubscriptionAvailable ||
                                                                WasHeldBack(Screens::OneTimeSubscriptionScreen));
                        },
                    .cancel = CancellationToken(showing),
                });
}
void OneTimeSubscriptionViewPanel::Describe(Fields& fields) { FIELDS(button, badge); }

void RegisterSubscriptionScreens(Types& types) {
    AddScreen<OneTimeSubscriptionScreen>(types, Screens::OneTimeSubscriptionScreen);
    AddGameViewPanel<OneTimeSubscriptionViewPanel>(types, GameViewPlace::Token, GameViewPriorities::Offer);
}

}  // namespace dawn
