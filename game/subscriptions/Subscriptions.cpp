/*
 * Applies what the store says about the monthly subscriptions and answers what they change in the
 * game. Each config has three parts: a purchase that takes effect at once, a status that is
 * applied again later, and a text on what buying would bring the player now. Premium goes through
 * PremiumSubscriptionService, which keeps a saved flag and weighs it against the one-time
 * subscriptions. Gems are given directly, and the ad subscriptions set the status of the account's
 * AdsController. A purchase returns false, and reports nothing to analytics, when the part of the
 * game that it needs is not there.
 */
#include "game/subscriptions/Subscriptions.h"

#include <algorithm>

#include "framework/core/TypeAlias.h"
#include "framework/entities/EntityRx.h"
#include "framework/localization/Tokens.h"
#include "framework/purchases/InAppStore.h"
#include "framework/ui/values/UIHelper.h"
#include "game/account/GameInstanceController.h"
#include "game/ads/AdsController.h"
#include "game/battles/campaign/BattlerController.h"
#include "game/modes/BattlerMode.h"
#include "game/rewards/Reward.h"
#include "game/subscriptions/OneTimeSubscriptions.h"
#include "game/subscriptions/SubscriptionStand.h"

namespace dawn {

namespace {

// Does both steps of a reward in one go, as no screen here shows the gems first and finishes the
// claim later.
void GiveGems(int amount) {
    ResourceReward reward({Currency::Gems, amount});
    reward.Claim();
    reward.OnAfterClaimed();
}

}  // namespace

// ---- premium ----

bool PremiumSubscriptionConfig::InnerTryApplyPurchase() {
    auto* service = ServicesRegistry::Get<PremiumSubscriptionService>();
    if (!service) return false;
    service->SetSubscriptionStatus(SubscriptionStatus::Subscribed);
    Message::Publish(SubscriptionAnalyticMessage("bought", "city_plus"));
    return true;
}

Gain PremiumSubscriptionConfig::Brings() const {
    if (IsSubscribed()) return Gain::Nothing("{gain.owned}");
    const auto* service = ServicesRegistry::Get<PremiumSubscriptionService>();
    // Compares the terms of this subscription with what the player has from any other, such as a
    // one-time one.
    return service ? service->WhatIsMore(OFFLINE_HOURS, BUILDERS, "{gain.termsOwned}") : Gain();
}

// Works in both directions: a status other than Subscribed switches the saved flag off again.
void PremiumSubscriptionConfig::ApplyCurrentStatus() {
    if (auto* service = ServicesRegistry::Get<PremiumSubscriptionService>()) service->SetSubscriptionStatus(Status());
}

void PremiumSubscriptionConfig::Describe(Fields& fields) {
    InAppSubscriptionConfig::Describe(fields);
    FIELDS(spawnTimeAfterFleeMin, spawnTimeAfterFleeMax, activeWorkersText);
}

// ---- gems ----

void GemsSubscriptionStatusComponent::Save(SaveStream& s) {
    // Saves before 3000 hold a date and a number instead of the flag. Both must still be passed
    // over in this order, or what follows in the stream would be read from the wrong place.
    // `cashbackApplied` then keeps its default, false.
    if (s.Since(3000)) return s(cashbackApplied);
    s.Unused<DateTime>();
    s.Unused<int>();
}

bool GemsSubscriptionConfig::InnerTryApplyPurchase() {
    // Checked before anything is given, so a refused purchase leaves neither gems nor an event
    // behind.
    if (!Data(Currency::Gems)) return false;
    GiveGems(instantGems);
    Message::Publish(SubscriptionAnalyticMessage("bought", "gems_plus"));
    return true;
}

// The cashback comes once per account. With the default amounts, a first subscription brings 800
// gems and 3100 of cashback, and a later one just the 800, which the text for a returning player
// says.
Gain GemsSubscriptionConfig::Brings() const {
    if (IsSubscribed()) return Gain::Nothing("{gain.owned}");
    const GameInstanceController* account = GameInstanceController::Get();
    const auto* status = account ? account->GetEntity().GetComponent<GemsSubscriptionStatusComponent>() : nullptr;
    return status && status->cashbackApplied
               ? Gain::Part("{subscription.gems_plus.again}", {Tokens::Amount(UIHelper::FormatNumber(instantGems))})
               : Gain();
}

void GemsSubscriptionConfig::ApplyCurrentStatus() {
    GameInstanceController* account = GameInstanceController::Get();
    if (!IsSubscribed() || !account || !Data(Currency::Gems)) return;
    auto& status = account->GetEntity().GetOrAddComponent<GemsSubscriptionStatusComponent>();
    // The flag is set before the gems are given and is saved with the account, so applying the
    // status again, or subscribing anew, gives no second cashback.
    if (!std::exchange(status.cashbackApplied, true)) GiveGems(CASHBACK_AMOUNT);
}

void GemsSubscriptionConfig::Describe(Fields& fields) {
    InAppSubscriptionConfig::Describe(fields);
    FIELDS(instantGems);
}

// ---- no ads ----

static AdsController* Ads() {
    // Gives null without an account, or when the account has no AdsController yet. It does not
    // create one, so callers check the result.
    GameInstanceController* account = GameInstanceController::Get();
    return account ? account->GetEntity().GetExistingController<AdsController>() : nullptr;
}

bool NoAdsSubscriptionConfig::InnerTryApplyPurchase() {
    if (!Ads()) return false;
    Ads()->SetNoAdsStatus(true, NoAdsSource::NoAdsSubscription);
    Message::Publish(SubscriptionAnalyticMessage("bought", isWeekly ? "no_ads_week" : "no_ads_month"));
    return true;
}

Gain NoAdsSubscriptionConfig::Brings() const {
    // Asks for the ad status of the account and not for IsSubscribed(). So the monthly offer also
    // brings nothing while the weekly one has switched ads off.
    return Ads() && Ads()->NoAdsStatus() ? Gain::Nothing("{gain.noAds}") : Gain();
}

void NoAdsSubscriptionConfig::ApplyCurrentStatus() {
    if (Ads()) Ads()->SetNoAdsStatus(IsSubscribed(), NoAdsSource::NoAdsSubscription);
}

void NoAdsSubscriptionConfig::Describe(Fields& fields) {
    InAppSubscriptionConfig::Describe(fields);
    FIELDS(isWeekly);
}

// ---- what they change ----

void PremiumSubscriptionService::SetEntity(Entity& e) {
    EntityController::SetEntity(e);
    // Set before the service is registered, as the methods that others can then call read
    // `premium` without a check.
    premium = &e.GetOrAddComponent<PremiumSubscriptionComponent>();
    ServicesRegistry::Register<PremiumSubscriptionService>(UntilDisabled(e), *this);
    // Users of the terms look them up by interface and need not know about subscriptions. Each
    // registration ends when the entity is disabled.
    ServicesRegistry::Register<IPremiumTerms>(UntilDisabled(e), *this);
    ServicesRegistry::Register<IOfflineTerm>(UntilDisabled(e), *this);
    ServicesRegistry::Register<IAdditionalBuilders>(UntilDisabled(e), *this);
}

void PremiumSubscriptionService::SetSubscriptionStatus(SubscriptionStatus status) {
    premium->isActive = status == SubscriptionStatus::Subscribed;
    const BattlerMode* battles = BattlerMode::Get();
    auto* controller = battles ? battles->GetEntity().GetExistingController<BattlerController>() : nullptr;
    // A battle that is already running may be faster than the player is now entitled to, so the
    // limit is lowered there and then.
    if (controller && !premium->isActive) controller->RestrictMaxTimeScale(BattlerTimeScaleMode::X2);
}

bool PremiumSubscriptionService::IsActive() const {
    return premium->isActive || OneTimeSubscriptionService::ActiveConfig();
}

float PremiumSubscriptionService::OfflineTerm(TimeSpan absence) const {
    // Premium counts by its present flag, but a one-time subscription by the absence, as it may
    // have run out while the player was away.
    const auto* oneTime = OneTimeSubscriptionService::ActiveDuring(absence);
    // The terms are not added up: premium with 6 hours and a one-time subscription with 4 give 6,
    // not 10.
    return static_cast<float>(std::max(premium->isActive ? PremiumSubscriptionConfig::OFFLINE_HOURS : 0,
                                       oneTime ? oneTime->offlineIncomeHours : 0));
}

int PremiumSubscriptionService::AdditionalBuilders() const {
    const auto* oneTime = OneTimeSubscriptionService::ActiveConfig();
    return std::max(premium->isActive ? PremiumSubscriptionConfig::BUILDERS : 0,
                    oneTime ? oneTime->addConstructionQueue : 0);
}

// The offer is cut down to what goes beyond the present terms, and never below zero. Take an offer
// of 6 hours and 2 builders. A player with nothing gets an empty Gain, as the whole offer is new
// to him. One with 4 hours and 2 builders reads of 2 more hours and 0 builders. One with 6 and 2
// gets `ifNothing`. An offer of 0 and 0 ends in the first case, as that is tested first.
Gain PremiumSubscriptionService::WhatIsMore(int offlineHours, int builders, const char* ifNothing) const {
    const int moreHours = std::max(offlineHours - static_cast<int>(OfflineTerm()), 0);
    const int moreBuilders = std::max(builders - AdditionalBuilders(), 0);
    if (moreHours == offlineHours && moreBuilders == builders) return {};
    if (moreHours == 0 && moreBuilders == 0) return Gain::Part(ifNothing);
    return Gain::Part("{gain.termsMore}", {Tokens::Time(moreHours), Tokens::Amount(moreBuilders)});
}

const PremiumSubscriptionConfig& PremiumSubscriptionService::Config() {
    struct Usual : PremiumSubscriptionConfig {};
    // Stands in with the default times, 2 and 4, when there is no store or it does not sell
    // premium. It is static because the caller gets a reference.
    static const Usual usual;
    const auto* store = InAppStore::Get();
    const auto* sold = store ? store->FindProduct<PremiumSubscriptionConfig>() : nullptr;
    return sold ? *sold : usual;
}
float PremiumSubscriptionService::MinRespawnTime() const { return Config().spawnTimeAfterFleeMin; }
float PremiumSubscriptionService::MaxRespawnTime() const { return Config().spawnTimeAfterFleeMax; }

// Takes in the one-time subscriptions and the seller's stand too, so they need no call of their
// own.
void RegisterSubscriptions(Types& types) {
    types.Add<PremiumSubscriptionConfig>();
    types.Add<GemsSubscriptionConfig>();
    types.Add<NoAdsSubscriptionConfig>();
    types.Add<GemsSubscriptionStatusComponent>(30006);
    types.Add<PremiumSubscriptionComponent>(30008);
    types.Add<PremiumSubscriptionService>(30007);
    types.Add<OneTimeSubscriptionConfig>();
    types.Add<OneTimeSubscriptionSettings>(35031);
    types.Add<OneTimeSubscriptionStatus>(35030);
    types.Add<OneTimeSubscriptionService>(35029);
    RegisterSubscriptionStand(types);
}

}  // namespace dawn
