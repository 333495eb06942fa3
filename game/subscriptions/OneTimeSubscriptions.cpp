/*
 * Offers one subscription at a time, sells it and pays its daily gifts. Purchases, claims and the
 * offer are saved in the status; Activate works out from them what holds now: a running term
 * first, then gifts still owed from a finished one, then the old or a new offer.
 * SetConfigAsAvailable turns the outcome into the properties, the timer and the ads setting. A
 * purchase comes in through InnerTryApplyPurchase and starts the term in ActivateSubscription.
 * Without settings the service isn't registered.
 */
#include "game/subscriptions/OneTimeSubscriptions.h"

#include "engine/content/Assets.h"
#include "engine/frame/Timing.h"
#include "engine/random/Random.h"
#include "framework/entities/EntityRx.h"
#include "framework/scenarios/Tutorial.h"
#include "framework/session/IGameInstance.h"
#include "framework/time/SavedMoments.h"
#include "framework/time/TimeSystem.h"
#include "framework/ui/UiManager.h"
#include "game/ads/AdsController.h"
#include "game/city/AbsenceNews.h"
#include "game/modules/Center.h"
#include "game/purchases/DayTimer.h"
#include "game/purchases/GamePurchases.h"
#include "game/purchases/PurchaseStatistics.h"
#include "game/subscriptions/SubscriptionScreenIds.h"
#include "game/subscriptions/Subscriptions.h"

namespace dawn {

#define ONE_TIME_SUBSCRIPTIONS_TUTORIALS(X) X(C2_Start, 50)
MORE_NAMES(AuxiliaryTutorialType, Tutorials, ONE_TIME_SUBSCRIPTIONS_TUTORIALS)

// ---- what is sold ----

bool OneTimeSubscriptionConfig::WithinPurchaseRange() const {
    // Both ends belong to the range: from 5 to 10 suits an average of 5 as well as one of 10.
    const float average = GlobalInAppStatus::Get().AveragePerPurchase();
    return averagePurchasesRange.x <= average && average <= averagePurchasesRange.y;
}

std::vector<RewardInfo> OneTimeSubscriptionConfig::GiftsOf(int days) const {
    // The days make one reward, not several: 3 days of 100 gems are a single gift of 300.
    std::vector<RewardInfo> gifts{RewardInfo::AbsoluteResource(Currency::Gems, dailyGems * days, false)};
    if (dailyKeys > 0)
        gifts.push_back(RewardInfo::AbsoluteResource(Currency::KeyChestLegendary, dailyKeys * days, false));
    return gifts;
}

Gain OneTimeSubscriptionConfig::Brings() const {
    if (OneTimeSubscriptionService::ActiveConfig()) return {};  // it begins when that one ends
    const auto* terms = ServicesRegistry::Get<PremiumSubscriptionService>();
    return terms ? terms->WhatIsMore(offlineIncomeHours, addConstructionQueue, "{oneTime.rest}") : Gain();
}

// A second one waits until the first has ended.
bool OneTimeSubscriptionConfig::InnerTryApplyPurchase() {
    auto* service = OneTimeSubscriptionService::Get();
    // Checked before anything is granted: ActivateSubscription merely returns while another one
    // runs, so the rewards would be given without a term.
    if (!service || service->IsSubscriptionActive()) return false;
    CurrencyAddContext unreported;
    unreported.AddParam("source", "offer");  // for the chests in it
    GrantPurchased(rewards, unreported);
    service->ActivateSubscription(*this);
    Message::Publish(AnalyticsEvent("onetime_subscription", {{"context", "bought"}, {"name", Name()}}));
    return true;
}

void OneTimeSubscriptionConfig::Describe(Fields& fields) {
    InAppPurchaseConfig::Describe(fields);
    FIELDS(priority);
    FIELD(durationInDays, AtLeast(1));
    FIELDS(incomeText, offlineIncomeHours, addConstructionQueue, dailyGems, dailyKeys, rewards, averagePurchasesRange);
    FIELD(chanceToShow, Between(0, 100));
}
void OneTimeSubscriptionConfig::OnLoaded() {
    // No average can lie in such a range, so the subscription would never be the preferred one.
    if (averagePurchasesRange.x > averagePurchasesRange.y)
        Assets::Get().Report(Name() + ": averagePurchasesRange.x > averagePurchasesRange.y");
}

void OneTimeSubscriptionSettings::Describe(Fields& fields) {
    FIELD(rerollEveryXDays, AtLeast(1));
    FIELD(configs, AtLeast(1));
}

void OneTimeSubscriptionStatus::Save(SaveStream& s) {
    s(currentEndTime, currentID, dailyClaimedTime, dailyClaimedCount, subscriptions);
}

// ---- which one ----

const OneTimeSubscriptionConfig* OneTimeSubscriptionService::ActiveConfig() {
    const auto* service = Get();
    return service && service->isSubscriptionActive ? service->availableConfig->Get() : nullptr;
}

const OneTimeSubscriptionConfig* OneTimeSubscriptionService::ActiveDuring(TimeSpan absence) {
    const auto* service = Get();
    const Bought last = service ? service->LastBought() : Bought();
    // Only the end matters: for an absence of 3 days on the 10th, a term that ended on the 8th
    // counts, one that ended on the 6th doesn't. The config is checked first because End reads it.
    return last.config && last.End() > TimeSystem::Get().DateTimeNow() - absence ? last.config : nullptr;
}

void OneTimeSubscriptionService::SetEntity(Entity& e) {
    EntityController::SetEntity(e);
    settings = e.GetStaticComponent<OneTimeSubscriptionSettings>();
    status = &e.GetOrAddComponent<OneTimeSubscriptionStatus>();
    if (!settings) return;
    ServicesRegistry::Register(UntilDisabled(e), *this);
    // What is owed depends on the date, so the property has to be worked out again when the day
    // changes.
    Message::Receive<DayTimerUpdatingOffersEnded>().Subscribe(
        UntilDisabled(e), [this] { isDailyRewardAvailable = CanClaimDailyReward(); });
    // Activate has to bear being repeated: it runs here, each time the session gets into the game,
    // and when a term ends.
    AfterFrames(1).Subscribe(UntilDisabled(e), [this] {
        Activate();
        ServicesRegistry::Get<IGameInstance>()
            ->OnSessionState(SessionState::InGame)
            .Subscribe(UntilDisabled(GetEntity()), [this] { Activate(); });
    });
}

bool OneTimeSubscriptionService::IsMechanicAvailable() const {
    const ICenter* city = ICenter::Current();
    const auto* tutorial = ServicesRegistry::Get<Tutorial>();
    return city && (city->Farthest().Index() >= 2 || (tutorial && tutorial->IsCompleted(Tutorials::C2_Start)));
}

OneTimeSubscriptionConfig* OneTimeSubscriptionService::FindConfig(int id) const {
    for (const auto& config : settings->configs) {
        if (config->Id() == id) return config.Get();
    }
    // Reached if a saved id is no longer among the settings; LastBought then has no config, and
    // nothing runs or is owed.
    return nullptr;
}

OneTimeSubscriptionService::Bought OneTimeSubscriptionService::LastBought() const {
    // 0 stands for no purchase. Each id keeps only its latest purchase time, so the greatest of
    // these marks the last purchase.
    int lastId = 0;
    DateTime lastTime;
    for (const auto& [id, info] : status->subscriptions) {
        if (info.purchaseTime > lastTime) std::tie(lastId, lastTime) = std::tie(id, info.purchaseTime);
    }
    return {lastId != 0 ? FindConfig(lastId) : nullptr, lastTime};
}

void OneTimeSubscriptionService::Activate() {
    const DateTime now = TimeSystem::Get().DateTimeNow();
    // Where the clock was set back, the term begins now. The days that were taken of it stay taken.
    const Bought saved = LastBought();
    // Kept from before the times are limited, since the shift of the claims is measured from it.
    const DateTime boughtOn = saved.start.Date();
    for (auto& [id, info] : status->subscriptions) {
        // Earlier ones stay earlier.
        LimitDue(info.purchaseTime, TimeSpan::FromSeconds(info.purchaseTime < saved.start ? -1 : 0));
    }
    // Read again because the loop may have moved the start.
    const Bought last = LastBought();
    // Claims move with the term: bought on the 10th and claimed up to the 12th, with the clock now
    // on the 5th, the start goes to the 5th and the claim to the 7th, so the same three days stay
    // taken. A claim from before the purchase isn't moved.
    if (status->dailyClaimedTime >= boughtOn) status->dailyClaimedTime -= boughtOn - last.start.Date();
    // Keeps an offer from lasting longer than one full period from now after the clock was set
    // back.
    LimitDue(status->currentEndTime, TimeSpan::FromDays(settings->rerollEveryXDays));
    if (last.config && last.End() > now) return SetConfigAsAvailable(last.config, last.End(), true);
    // The term is over, but days not yet claimed are still paid: of 15 days from the 1st, claimed
    // up to the 13th, two remain on the 20th. A count above 0 also means that last.config is set.
    if (const int days = DaysOwed(); days > 0) {
        // Marked before paying, so that the next Activate finds nothing owed.
        status->dailyClaimedTime = now;
        PayAtTheEnd(UntilDisabled(GetEntity()), {.sign = "🦉", .text = "{oneTime.over}"}, last.config->GiftsOf(days),
                    {});
    }

    const int id = status->currentID;
    if (id != 0 && status->currentEndTime > now)
        return SetConfigAsAvailable(FindConfig(id), status->currentEndTime, false);
    // An offer that ran out is followed by a drawn one. Id 0, at the very start or after a
    // purchase, leads to the first config.
    if (id != 0) SetRandomSubscription();
    else SetNewSubscription(*settings->configs[0]);
    // Drawing the same subscription again isn't news. The flag is only raised here, so an offer
    // not yet seen stays marked.
    isNewSubscriptionAvailable |= status->currentID != id;
}

void OneTimeSubscriptionService::SetRandomSubscription() {
    std::vector<OneTimeSubscriptionConfig*> others;
    OneTimeSubscriptionConfig* preferred = nullptr;
    for (const auto& config : settings->configs) {
        // The first config that suits the player is preferred; further ones that suit him join the
        // others.
        if (!preferred && config->WithinPurchaseRange()) preferred = config.Get();
        else others.push_back(config.Get());
    }
    // The upper bound is left out, so the draw gives 0 to 99: a chance of 60 wins with 0 to 59, 0
    // never wins and 100 always does.
    if (preferred && Random::Engine().Int(0, 100) < preferred->chanceToShow) return SetNewSubscription(*preferred);
    // If none suits, the first config is taken without a draw. There is one, since Describe asks
    // for at least one.
    if (!preferred || others.empty()) return SetNewSubscription(*settings->configs[0]);
    SetNewSubscription(*others[static_cast<size_t>(Random::Engine().Int(0, static_cast<int>(others.size())))]);
}

void OneTimeSubscriptionService::SetNewSubscription(OneTimeSubscriptionConfig& config) {
    status->currentID = config.Id();
    status->currentEndTime = TimeSystem::Get().DateTimeNow() + TimeSpan::FromDays(settings->rerollEveryXDays);
    SetConfigAsAvailable(&config, status->currentEndTime, false);
}

void OneTimeSubscriptionService::SetConfigAsAvailable(OneTimeSubscriptionConfig* config, DateTime endTime,
                                                      bool activate) {
    // The old timer goes first, so that no more than one waits to call Activate.
    expiring.Renew();
    if (expirationTimer) expirationTimer->Cancel();
    expirationTimer = nullptr;
    const bool isActive = config && activate && endTime > TimeSystem::Get().DateTimeNow();
    if (isActive) expirationTimer = TimeSystem::Get().AddTimer(expiring, endTime, [this] { Activate(); });
    // Told in both cases, so that the ads setting is also taken back when a term ends.
    if (auto* ads = GetEntity().GetExistingController<AdsController>()) {
        ads->SetNoAdsStatus(isActive, NoAdsSource::OneTimeSubscription);
    }
    // The config is set before the flag, so whoever watches the flag finds the right one. The
    // daily reward comes last because CanClaimDailyReward reads the flag.
    availableConfig = config;
    isSubscriptionActive = isActive;
    isDailyRewardAvailable = CanClaimDailyReward();
}

void OneTimeSubscriptionService::ActivateSubscription(OneTimeSubscriptionConfig& config) {
    if (isSubscriptionActive) return;
    const DateTime now = TimeSystem::Get().DateTimeNow();
    // Drops the offer, so that Activate begins anew with the first config after the term.
    status->currentEndTime = now;
    status->currentID = 0;
    status->dailyClaimedTime = {};  // today's may have come from the one before
    auto& info = status->subscriptions[config.Id()];
    info.purchaseTime = now;
    ++info.purchaseCount;
    // Comes after the purchase is saved, since DaysOwed looks it up there: the first day's gift
    // can be claimed at once.
    SetConfigAsAvailable(&config, now + config.Duration(), true);
}

// ---- every day ----

// How many days are owed: one for each from the day of the purchase.
int OneTimeSubscriptionService::DaysOwed() const {
    const Bought last = LastBought();
    if (!last.config) return 0;
    const DateTime first = last.start.Date();
    // Counted in dates, not hours: 15 days bought on the 1st at 23:00 run into the 16th, but the
    // last gift is that of the 15th.
    const DateTime due =
        std::min(TimeSystem::Get().DateTimeNow().Date(), first + TimeSpan::FromDays(last.config->durationInDays - 1));
    // With no claim since the purchase, the day before it counts as taken: bought on the 1st,
    // three days are owed on the 3rd. After a claim on the 2nd it is one.
    const DateTime taken = std::max(status->dailyClaimedTime.Date(), first - TimeSpan::FromDays(1));
    return std::max((due - taken).Days(), 0);
}

bool OneTimeSubscriptionService::TryClaimDailyReward() {
    if (!CanClaimDailyReward()) return false;
    // Has to be read before the claim time is set, which brings it to 0. The count below adds
    // days, not claims.
    const int days = DaysOwed();
    status->dailyClaimedTime = TimeSystem::Get().DateTimeNow();
    status->dailyClaimedCount += days;
    isDailyRewardAvailable = false;
    GrantPurchased(LastBought().config->GiftsOf(days));
    return true;
}

void OneTimeSubscriptionService::ClaimOrShowScreen() {
    if (!TryClaimDailyReward()) UiManager::Get().ShowUiElement(Screens::OneTimeSubscriptionScreen);
}

}  // namespace dawn
