/*
 * Works out what a city has earned while the player was away, and pays it. Load measures the
 * absence, records it as a debt in the saved status and caches the city's rates; Recalculate turns
 * rates and time into amounts that the stores can take; Collect books them and clears the debt. An
 * unpaid debt is carried into the next absence. Load has to come first, while Recalculate may be
 * repeated, because it starts each time from the earnings that Load found in the save.
 */
#include "game/city/CenterOfflineController.h"

#include "framework/clock/IntradayTimeController.h"
#include "framework/core/MessageService.h"
#include "framework/core/SavedNumbers.h"
#include "framework/saves/AllSavesController.h"
#include "framework/time/ServerTimeController.h"
#include "game/modules/StorageModules.h"
#include "game/modules/TemporaryEffects.h"
#include "game/resources/Payments.h"

namespace dawn {

constexpr float MinutesPerDay = 24 * 60.0f / IntradayTimeSettings::TimeSpeedFactor;  // a town's day, in real ones

void OfflineStatus::Save(SaveStream& s) {
    s(everLoaded);
    if (s.Since(3100)) s(owed);
    if (s.Since(3300)) s(untold);
    else untold = owed;
    if (s.Since(3500)) s(earned);
    if (!s.IsLoading()) return;
    constexpr float decades = 30 * 365 * 24 * 3600.0f;
    LimitSaved(owed, 0, decades);
    LimitSaved(untold, 0, decades);
}

void BaseOfflineController::SetEntity(Entity& e) {
    EntityController::SetEntity(e);
    lastSeen = &e.GetOrAddComponent<DateTimeComponent>();
    status = &e.GetOrAddComponent<OfflineStatus>();
}

void BaseOfflineController::UpdateLastSeen() { lastSeen->dateTime = ServerTimeController::Now(); }

TimeSpan BaseOfflineController::SinceLastSeen() const {
    if (lastSeen->dateTime == DateTime()) return {};
    return std::max(ServerTimeController::Now() - lastSeen->dateTime, TimeSpan());
}

TimeSpan BaseOfflineController::CalculateAwayInterval() const {
    return std::max(ServerTimeController::Now() - lastSeen->dateTime, TimeSpan()) +
           TimeSpan::FromSeconds(status->untold);
}

// Whoever buys a longer limit before he is paid gets more for earlier absences, too.
float BaseOfflineController::OfflineTime() const {
    // AwayTime() contains earlier absences, so they are taken out before the limit applies. Say 2
    // of 5 earlier hours were owed under a limit of 2, he was away for 3 more, and the limit is
    // now 4: min(3, 4) + 2 + min(5 - 2, 4 - 2) = 7 hours.
    const float limit = OfflineLimit(), more = std::max(limit - limitBefore, 0.0f);
    return std::min(AwayTime() - untoldBefore, limit) + owedBefore + std::clamp(untoldBefore - owedBefore, 0.0f, more);
}

void BaseOfflineController::Owe() {
    // The order counts. Old values are taken before they are overwritten, and limitBefore is set
    // before OfflineTime is called, so the growth of the limit is zero until he buys more.
    owedBefore = status->owed;
    untoldBefore = status->untold;
    status->untold = AwayTime();
    limitBefore = OfflineLimit();
    status->owed = OfflineTime();
}

void BaseOfflineController::Pay() {
    status->owed = status->untold = 0;
    status->earned.Clear();
}

void CenterOfflineSettings::Describe(Fields& fields) {
    FIELDS(adjustCenterTime, minAwayInterval, incomeFactor, realIncomeFactor, offlineLimit, fakeAgentEscapeFactor,
           fakeAgentDeathFactor, agentStatPercentRange, waterOfflineFactor);
}

void CenterOfflineController::SetEntity(Entity& e) {
    BaseOfflineController::SetEntity(e);
    settings = e.GetStaticComponent<CenterOfflineSettings>();
}

float CenterOfflineController::OfflineLimitHours() const {
    const auto* term = ServicesRegistry::Get<IOfflineTerm>();
    return settings->offlineLimit + (term ? term->OfflineTerm(OpenAbsence()) : 0);
}

Task<> CenterOfflineController::Load(bool) {
    if (const auto center = ICenter::Current(); center->IsCompleted()) co_return;
    if (std::exchange(status->everLoaded, true)) {
        awayInterval = CalculateAwayInterval();
        earnedBefore = status->earned;
        Owe();
        if (settings->adjustCenterTime) {
            auto& clock = ICenter::Current()->TimeController();
            // Only the last absence counts here, as earlier ones have already moved the clock.
            // Whole days are dropped: 50 hours in the city advance it by 2.
            const float hours = clock.GameHours(static_cast<float>(SinceLastSeen().TotalHours()));
            clock.SetCenterDateTime(clock.CenterDateTime() + TimeSpan::FromHours(std::fmod(hours, 24.0f)));
        }
        auto* survivors = ICenter::Current()->Survivors();
        const float hours = OfflineTime() / 3600;
        const auto gone = [&](float factor, int unhappy) {
            return survivors ? std::min(FloorToInt(hours * factor * static_cast<float>(unhappy)), survivors->Count())
                             : 0;
        };
        fakeEscapedAgents = gone(settings->fakeAgentEscapeFactor, survivors ? survivors->ComplainingCount() : 0);
        fakeDiedAgents = gone(settings->fakeAgentDeathFactor, survivors ? survivors->HeatstrokesCount() : 0);

        if (auto* effects = ServicesRegistry::Get<CenterTemporaryEffectsController>())
            effects->SpreadEnded(SinceLastSeen(), LastOfflineTime());
        const bool isTold = showInfo && IsAwayForTooLong();
        CacheIncome(isTold ? settings->incomeFactor : settings->realIncomeFactor);
        Recalculate();
        if (isTold && survivors) survivors->ShakeNeeds(settings->agentStatPercentRange);
        calculated = true;
    }
    // Each save moves the last-seen time on. The absence before it is already in the saved debt
    // and would otherwise be counted twice.
    Message::Receive<BeforeSaveMessage>().Subscribe(loaded, [this] { UpdateLastSeen(); });
}

void CenterOfflineController::Unload(bool isCompleted) {
    if (!isCompleted) OnUnloaded();
}

void CenterOfflineController::OnUnloaded() {
    loaded.Renew();
    UpdateLastSeen();
    incomePerSecond.Clear();
    offlineIncome.Clear();
    calculated = false;
}

void CenterOfflineController::CacheIncome(float factor) {
    incomePerSecond.Clear();
    const auto add = [this](Currency currency, BigNumber rate) {
        if (rate != BigNumber::Zero) incomePerSecond.Set(currency, rate);
    };
    const auto* water = WaterModuleController::Current();
    // Recalculate multiplies this rate by days of the city, the others by seconds. It counts only
    // after more than one such day, and no income factor applies to it.
    if (!ICenter::Current()->EventId() && water && awayInterval > TimeSpan::FromMinutes(MinutesPerDay)) {
        add(Currency::Water, water->WaterBalance());
    }
    for (int i = 0; i <= static_cast<int>(Currency::OilDontPick); ++i) {
        const auto currency = static_cast<Currency>(i);
        if (currency != Currency::Water) add(currency, Income(currency).Balance() * factor);
    }
    if (const auto* market = ServicesRegistry::Get<ICityMarket>()) market->Sell(incomePerSecond, factor);
    add(Currency::EventLevelResource, Income(Currency::EventLevelResource).Balance() * factor);
}

// More than there is room for can't come in, and more than there was can't go.
void CenterOfflineController::Recalculate() {
    offlineIncome.Clear();
    if (status->untold > 0) status->owed = OfflineTime();  // more, if he has just bought longer absences
    // Starts from the copy made in Load, so repeating this adds nothing twice. If the copy holds
    // anything, earlier absences are already in it, and just the last one is added.
    OrderedMap<Currency, BigNumber> earned = earnedBefore;
    const float time = earned.IsEmpty() ? OfflineTime() : LastOfflineTime();
    const bool isRegular = !ICenter::Current()->EventId();
    // If a city's day took 24 real minutes, 7200 seconds with a waterOfflineFactor of 0.5 would be
    // 120 / 24 * 0.5 = 2.5 days.
    const float waterDays = time / 60 / MinutesPerDay * settings->waterOfflineFactor;
    for (const auto& [currency, rate] : incomePerSecond) {
        const bool isByTheMinute = currency == Currency::Water && isRegular;
        earned[currency] += rate * (isByTheMinute ? waterDays : time);
    }

    // Water that the oil module would have used for oil that it has no room for.
    const BigNumber* oilMade = earned.Find(Currency::Oil);
    if (const auto* oil = OilModuleController::Current();
        oil && oil->IsBuilt() && isRegular && oilMade && incomePerSecond.Contains(Currency::Water)) {
        // With 300 oil made and room for 100, 200 are excess. If 10 oil take 5 water, 5 * (200 /
        // 10) = 100 water come back, but no more than the consumption counted for the same days.
        const BigNumber excess = *oilMade - oil->TillCap();
        const BigNumber made = AmountOf(Currency::Oil, oil->ProductionProvider().ProductionResources(1, false));
        if (excess > 0 && made > 0) {
            const BigNumber used = AmountOf(Currency::Water, oil->ConsumptionProvider().ConsumptionResources(1));
            const BigNumber counted = AmountOf(Currency::Water, oil->ConsumptionProvider().ConsumptionPerMinute());
            earned[Currency::Water] += std::min(used * (excess / made).AsFloat(), counted * waterDays);
        }
    }
    // Saved before the stores' limits are applied, so room that he makes before he is paid still
    // counts.
    if (status->untold > 0) status->earned = earned;
    for (const auto& [currency, amount] : earned) {
        // Losing 80 from a store of 50 gives max(-80, -50) = -50. Currencies without a store are
        // left out, and Collect relies on that when it uses Data.
        if (const ICurrencyData* store = Data(currency))
            offlineIncome.Set(currency, std::max(store->CanBeAdded(amount), -store->Amount().Get()));
    }
}

void CenterOfflineController::Collect() {
    for (const auto& [currency, amount] : offlineIncome) {
        if (amount > 0) Data(currency)->Add(amount);
        else Data(currency)->Spend(-amount, CurrencySpendContext::Ignore());
    }
    offlineIncome.Clear();
    Pay();
    Message::Publish(EarnedMessage{});  // also where it was nothing: it is settled
}

}  // namespace dawn
