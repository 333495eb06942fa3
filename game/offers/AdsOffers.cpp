/*
 * Offers water for a watched video and sees that an offer is paid and reported at most once. The
 * controller goes round in a circle: RestartTimer waits for the cooldown, Offer shows what was
 * created or nothing, and when the display time is over RestartTimer begins again. One timer
 * serves both phases, so starting either of them stops the other. An offer ends by ApplyEffect or
 * by Dispose, which share the flags that End keeps.
 */
#include "game/offers/AdsOffers.h"

#include "engine/base/Types.h"
#include "engine/frame/Frame.h"
#include "engine/random/Random.h"
#include "framework/core/MessageService.h"
#include "framework/core/TypeAlias.h"
#include "framework/time/TimeSystem.h"
#include "game/account/GameInstanceController.h"
#include "game/ads/AdsController.h"
#include "game/modules/LivingModule.h"
#include "game/modules/StorageModules.h"
#include "game/rewards/Reward.h"
#include "game/survivors/AgentsController.h"
#include "game/survivors/VirodaAgent.h"

namespace dawn {

static AdsController& Ads() {
    return *GameInstanceController::Get()->GetEntity().GetExistingController<AdsController>();
}

// ---- one offer ----

void AdsOffer::End(bool isAccepted) {
    // Set before the report, so that a Dispose set off by it finds the offer used and does not
    // count it as refused.
    used = true;
    // Whoever looks at the offer closes it now, and paying for a video does so, too. It is reported once.
    if (std::exchange(isTold, true)) return;
    Message::Publish(AnalyticsEvent(
        "ads_checked", {{"offer", NameForAnalytics()}, {"amount", Amount().AsInt()}, {"accepted", isAccepted}}));
}

// The flag changes before Effect runs, so a second call gives nothing. An offer that was disposed
// of first still pays here, but its report stays the one with accepted as false.
void AdsOffer::ApplyEffect() {
    if (std::exchange(isApplied, true)) return;
    Effect();
    Ads().OnOfferEffectApplied();
    End(true);
}

void AdsOffer::Dispose() {
    if (!used) End(false);
}

// Inside the class Icon means the member, so the free function needs its namespace.
SpriteSource ResourceAdsOffer::Icon() const { return dawn::Icon(currency.type); }
void ResourceAdsOffer::Effect() {
    currency.Grant();
    Message::Publish(RewardsClaimedMessage(nullptr, {ClaimedSkinOf(currency)}));
}

SpriteSource ComplaintRestoringAdsOffer::Icon() const { return StatSkins::Of(statType).Icon(); }
// One complaining agent is enough. Places without an agent and agents without this stat are passed
// over.
Gain ComplaintRestoringAdsOffer::Brings() const {
    for (const auto& agent : AgentsController::Current()->Agents()) {
        const auto* stat = agent ? agent->Stats().Find(statType) : nullptr;
        if (stat && (*stat)->IsComplaining()) return {};
    }
    return Gain::Nothing("{gain.nobodyComplains}");
}
// Each agent that has the stat gets the full amount, complaining or not. The message below names
// the amount for one agent, not the sum.
void ComplaintRestoringAdsOffer::Effect() {
    for (const auto& agent : AgentsController::Current()->Agents()) {
        const auto* stat = agent ? agent->Stats().Find(statType) : nullptr;
        if (stat) (*stat)->Update(static_cast<float>(numberUnitsNeed));
    }
    Message::Publish(RewardsClaimedMessage(
        nullptr, {{.targetType = TargetType::Agents, .sprite = Icon(), .amount = numberUnitsNeed}}));
}

// ---- when there is one ----

std::string AdsOffersSettings::GetTitle(AdsOfferType type) const {
    const LocalizableText& title = type == AdsOfferType::Resource    ? resourceTitle
                                   : type == AdsOfferType::Complaint ? complaintTitle
                                                                     : gemsTitle;
    return title.Localize();
}

void AdsOffersSettings::Describe(Fields& fields) {
    FIELDS(secondsCooldown, secondAdDisplay, rewardRatio, waterBalanceThreshold, waterSuppliesThreshold, gemsTitle,
           resourceTitle, complaintTitle, endOfDayTime);
}

void AdsOfferController::SetEntity(Entity& e) {
    EntityController::SetEntity(e);
    settings = e.GetStaticComponent<AdsOffersSettings>();
}

// Other methods use settings without a check. A controller without them is not registered, so
// Current() does not lead to it.
void AdsOfferController::PrepareLoad(Lifetime& whileLoaded) {
    if (settings) ServicesRegistry::Register(whileLoaded, *this);
}

void AdsOfferController::Activate() {
    active.Renew();
    if (!settings) return;
    adsFeaturesActive.Subscribe(active, [this](bool isOn) {
        // A running offer keeps its display timer, whichever way the switch goes.
        if (offer.Get()) return;
        if (isOn) RestartTimer();
        else StopTimer();
    });
    const ICenter& city = *ICenter::Current();
    // The offer at the end of the day is for the first city outside events, on the player's first
    // day.
    if (city.EventId() || city.Index() != 0 || !Ads().IsFirstDay()) return;
    city.TimeController().ScheduleOnce(active, settings->endOfDayTime, [this] {
        Ads().OnFirstDayEnded();
        GenerateWaterOffer();
    });
}

void AdsOfferController::Deactivate() {
    active.Renew();
    StopTimer();
    ResetOffer();
}

// ---- first nothing, then perhaps an offer, then nothing again ----

void AdsOfferController::StartTimer(float seconds, Callback<void()> callback) {
    StopTimer();
    timer = TimeSystem::Get().AddTimer(waiting, seconds, std::move(callback));
}

void AdsOfferController::StopTimer() {
    waiting.Renew();
    // The field is emptied before Cancel, so code reached from there sees no timer.
    if (const auto stopped = std::exchange(timer, nullptr)) stopped->Cancel();
}

void AdsOfferController::ResetOffer() {
    // The local copy keeps the offer alive if a watcher clears the property during Dispose.
    if (const auto gone = offer.Get()) gone->Dispose();
    offer = nullptr;
}

void AdsOfferController::RestartTimer() {
    ResetOffer();
    // If water is not low, Offer still runs its display time with nothing to show. With the
    // default settings the next look at the water comes after 300 + 20 = 320 seconds.
    StartTimer(settings->secondsCooldown, [this] { Offer(IsWaterLow(*settings) ? CreateWaterAdsOffer() : nullptr); });
}

void AdsOfferController::Offer(std::shared_ptr<AdsOffer> next) {
    ResetOffer();
    // An offer that would not fit completely is dropped.
    if (next && next->Brings().HowMuch() != Gain::Share::All) next = nullptr;
    // Started before the offer is set, so whoever is told of the offer finds its own time in
    // Timer().
    StartTimer(settings->secondAdDisplay, [this] { RestartTimer(); });
    offer = next;
    if (next)
        Message::Publish(
            AnalyticsEvent("ads_offered", {{"offer", next->NameForAnalytics()}, {"amount", next->Amount().AsInt()}}));
}

void AdsOfferController::GenerateWaterOffer() {
    // Skips the test for low water, but needs the module, whose Cap the new offer is computed
    // from.
    if (WaterModuleController::Current()) Offer(CreateWaterAdsOffer());
}

bool AdsOfferController::IsWaterLow(const AdsOffersSettings& settings) {
    const auto* water = WaterModuleController::Current();
    return water && water->WaterBalance() <= settings.waterBalanceThreshold &&
           water->Ratio() < settings.waterSuppliesThreshold;
}

std::shared_ptr<AdsOffer> AdsOfferController::CreateWaterAdsOffer() const {
    // How much somebody has follows from the moment.
    const float luck = XorShiftFraction(static_cast<uint32_t>(Frame::Get().Number()));
    const Vector2 share = settings->rewardRatio;
    // With a Cap of 1000, shares of 0.3 and 0.5 and a luck of 0.5 this is 1000 * 0.4 = 400.
    const BigNumber amount = WaterModuleController::Current()->Cap() * (share.x + luck * (share.y - share.x));
    return std::make_shared<ResourceAdsOffer>(ManagedCurrencyInfo::Absolute(Currency::Water, amount, true).GetValue());
}

// The offer seen may have been replaced meanwhile, and then the new one stays. The timer is not
// touched: whoever stopped it has to call RestartTimer to get the circle going again.
void AdsOfferController::OnOfferUsed(const std::shared_ptr<AdsOffer>& seen) {
    if (seen) seen->Dispose();
    if (offer.Get() == seen) offer = nullptr;
}

void RegisterAdsOffers(Types& types) {
    types.Add<AdsOffersSettings>(25010);
    types.Add<AdsOfferController>(25009);
}

}  // namespace dawn
