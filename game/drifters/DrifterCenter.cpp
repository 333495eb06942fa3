/*
 * Decides who comes to the city, when and for how long, and converts between goods at the
 * drifters' rates. On activation the mechanic registers itself as a service, hands itself to the
 * camp if there is one, and starts a regular mode. That mode makes an attempt after each interval:
 * it rolls a sack of drifters and lets the one drawn appear. Reports of status keep the list of
 * present drifters, which limits how many may come and which the camp follows. DrifterMechanic has
 * to exist before activation, because the shifts take their drifters from it.
 */
#include "game/drifters/DrifterCenter.h"

#include "framework/clock/IntradayTimeController.h"
#include "framework/core/MessageService.h"
#include "framework/core/TypeAlias.h"
#include "framework/scenarios/Tutorial.h"
#include "framework/time/TimeSystem.h"
#include "game/drifters/DrifterCamp.h"
#include "game/drifters/DrifterExchanges.h"
#include "game/modes/GameMode.h"
#include "game/modules/Production.h"
#include "game/ui/PriceButton.h"

namespace dawn {

void DrifterCenterEntry::Describe(Fields& fields) {
    FIELD(id, Required());
    FIELD(weight, AtLeast(0));
}
void ExchangeRatesEntry::Describe(Fields& fields) { FIELDS(buy, sell); }
void DrifterCenterSettings::Describe(Fields& fields) {
    FIELDS(entries);
    FIELD(spawnInterval, AtLeast(1));
    FIELD(stayTime, AtLeast(1));
    FIELDS(nightRange, nightSpawnInterval, nightStayTime, nightEntries, exchangeRates, moduleLevelFactors,
           activationTutorial);
}

// ---- who comes ----

namespace {

// His lots change with what he has to offer.
class DrifterChance : public ISackEntry {
public:
    DrifterChance(DrifterController& drifter, int centerWeight) : drifter(drifter), centerWeight(centerWeight) {}
    bool IsExcludedFromRoll() const override { return drifter.IsForbiddenToAppear(); }
    // Asked of the drifter on each call instead of being stored, so a change in his weight counts
    // without making the sack anew.
    int Max() const override { return drifter.Weight(centerWeight); }

private:
    DrifterController& drifter;
    const int centerWeight;
};

// Brings somebody who comes when there is little water left.
class WaterRatioDrifterWeight : public DrifterWeight {
public:
    float waterRatio = 0.05f;
    int weight = 0;
    int GetWeight(int centerWeight) const override {
        const auto* water = ISupplyReceiver::GetSupplyReceiver(SupplyId::Water);
        // With a ratio of 0.05, a tank that is 4% full gives `weight`, and one that is 10% full
        // leaves the center's weight as it is. So does a city without a water tank.
        return water && water->Ratio() <= waterRatio ? weight : centerWeight;
    }
    void Describe(Fields& fields) override {
        FIELD(waterRatio, Between(0, 1));
        FIELD(weight, AtLeast(0));
    }
};

}  // namespace

using RegularMode = RegularDrifterCenterMechanicMode;

RegularMode::Shift RegularMode::MakeShift(const std::vector<DrifterCenterEntry>& entries, int interval, int stayTime) {
    Shift shift{interval, stayTime, {}, nullptr};
    std::vector<std::shared_ptr<ISackEntry>> chances;
    for (const DrifterCenterEntry& entry : entries) {
        DrifterController& drifter = DrifterMechanic::Get()->GetDrifter(entry.id);
        // Drifters and chances are filled in step, so the index that the sack rolls is also the
        // index of the drifter. SendNextDrifter relies on this.
        shift.drifters.push_back(&drifter);
        chances.push_back(std::make_shared<DrifterChance>(drifter, entry.weight));
    }
    shift.sack = std::make_shared<Sack>(std::move(chances));
    return shift;
}

const RegularMode::Shift& RegularMode::CurrentShift() const {
    // Worked out on each call, so nothing has to switch the shifts when night begins. A timer that
    // is already running keeps the interval it was started with.
    const TimeSpan now = IntradayTimeController::Current()->CenterTimeOfDay();
    const TimeRangeInfo& night = settings.nightRange;
    return IsTimeWithinRange(now, night.startTime.ToTimeSpan(), night.finishTime.ToTimeSpan()) ? nightShift : dayShift;
}

void RegularMode::Activate(bool isFirstLoad) {
    active.Renew();
    dayShift = MakeShift(settings.entries, settings.spawnInterval, settings.stayTime);
    const int nightInterval = settings.nightSpawnInterval.value_or(settings.spawnInterval);
    const int nightStay = settings.nightStayTime.value_or(settings.stayTime);
    if (settings.nightEntries.empty()) {
        // The copy shares the day's sack through its pointer: day and night then draw from one
        // bag, and only the pace differs.
        nightShift = dayShift;
        nightShift.interval = nightInterval;
        nightShift.stayTime = nightStay;
    } else {
        nightShift = MakeShift(settings.nightEntries, nightInterval, nightStay);
    }

    const auto* tutorial = ServicesRegistry::Get<Tutorial>();
    // Where it can't come any more, nobody waits for it.
    const bool isAwaited = settings.activationTutorial && HasScenario(center, *settings.activationTutorial);
    // While the tutorial is still to be completed, no timer runs at all. Its completion starts the
    // first one.
    if (isAwaited && tutorial && !tutorial->IsCompleted(*settings.activationTutorial)) {
        tutorial->OnScenarioCompleted(*settings.activationTutorial).Subscribe(active, [this] {
            ScheduleNextDrifterAppearance();
        });
        return;
    }
    ScheduleNextDrifterAppearance();
    // On a first load the first drifter comes after a full interval at the earliest; otherwise one
    // is tried at once. That attempt schedules the next one itself and so replaces the timer set
    // just above.
    if (!isFirstLoad) SendNextDrifter();
}

void RegularMode::Deactivate() {
    active.Renew();
    waiting.Renew();
}

std::vector<Handle<DrifterController>> RegularMode::Drifters() const {
    std::vector<Handle<DrifterController>> all = dayShift.drifters;
    for (const auto& drifter : nightShift.drifters) {
        // A drifter may be in both shifts. He is listed once, so that leaving the city doesn't
        // unload him twice in the loop over this list.
        if (std::ranges::find(all, drifter) == all.end()) all.push_back(drifter);
    }
    return all;
}

void RegularMode::ScheduleNextDrifterAppearance() {
    // Drops a timer that is still running, so that at most one is pending.
    waiting.Renew();
    TimeSystem::Get().AddTimer(waiting, static_cast<double>(CurrentShift().interval), [this] { SendNextDrifter(); });
}

void RegularMode::SendNextDrifter() {
    // The mechanic registers itself before it starts a mode, so there is a current one here.
    auto& mechanic = *DrifterCenterMechanic::Current();
    const Shift& shift = CurrentShift();
    // -1 stands for nobody, here because the city has its full number of drifters. Whether
    // somebody comes or not, the next attempt is scheduled below; otherwise the chain would end
    // here.
    const int rolled = mechanic.CanSpawnDrifter() ? shift.sack->Roll() : -1;
    if (rolled >= 0) {
        shift.drifters[static_cast<size_t>(rolled)]->AppearInCenter(shift.stayTime);
        // The lack has had its say in this draw. It doesn't sway the next ones unless it is
        // reported again.
        mechanic.ResetMostRequiredResource();
    }
    ScheduleNextDrifterAppearance();
}

// ---- the city comes and goes ----

void DrifterCenterMechanic::SetEntity(Entity& e) {
    EntityController::SetEntity(e);
    settings = e.GetStaticComponent<DrifterCenterSettings>();
}

Task<> DrifterCenterMechanic::Load(bool isFirst) {
    isFirstLoad = isFirst;
    return Task<>::From();
}

void DrifterCenterMechanic::Activate() {
    active.Renew();
    // Without settings or DrifterMechanic, nothing is registered and no mode starts, so no
    // drifters come by lot.
    if (!settings || !DrifterMechanic::Get()) return;
    ServicesRegistry::Register(active, *this);
    mostRequiredResource.reset();
    Message::Receive<MostRequiredCurrencyMessage>().Subscribe(active,
                                                              [this](const MostRequiredCurrencyMessage& message) {
                                                                  if (message.price) OnMostRequired(*message.price);
                                                              });
    Message::Receive<CenterCompletedMessage>().Subscribe(active, [this] { Deactivate(); });

    if (auto* camp = ServicesRegistry::Get<DrifterCenterBehaviour>()) camp->Activate(*this);
    mode = std::make_shared<RegularDrifterCenterMechanicMode>(*entity, *settings);
    mode->Activate(isFirstLoad);
}

void DrifterCenterMechanic::SetMode(std::shared_ptr<IDrifterCenterMechanicMode> next) {
    // The old mode is stopped before the new one starts, so that their timers don't run side by
    // side.
    if (mode) mode->Deactivate();
    mode = std::move(next);
    mode->Activate(false);
}

void DrifterCenterMechanic::Deactivate() {
    active.Renew();
    mostRequiredResource.reset();
    if (auto* camp = ServicesRegistry::Get<DrifterCenterBehaviour>()) camp->Deactivate();
    // Copied before the list is emptied, because the second loop below still needs those who were
    // here.
    const std::vector<Handle<DrifterController>> here = presentDrifters.Items();
    presentDrifters.Clear();
    // This may run twice, on the message that the center is completed and again when the city is
    // left. The second time there is no mode, and nothing is left to unload.
    if (!mode) return;
    for (const auto& drifter : mode->Drifters()) {
        if (drifter) drifter->OnCenterUnload();
    }
    // Those whom an earlier mode has let in.
    for (const auto& drifter : here) {
        if (drifter && drifter->Status() != DrifterCenterStatus::NotPresent) drifter->OnCenterUnload();
    }
    mode->Deactivate();
    mode = nullptr;
}

// ---- coming ----

bool DrifterCenterMechanic::TrySpawnDrifter(DrifterId id) {
    DrifterController& drifter = DrifterMechanic::Get()->GetDrifter(id);
    const bool isThere = drifter.IsReadyForExchange();
    const bool isAway = drifter.Status() == DrifterCenterStatus::NotPresent;
    // One who is away needs an exchange that can be prepared and a free slot among the three. One
    // who is neither ready nor away is refused.
    if (!isThere && (!isAway || !drifter.Exchange().Prepare() || !CanSpawnDrifter())) return false;
    drifter.SetInteractionLock(true);
    if (!isThere) drifter.AppearInCenter(settings->stayTime);
    return true;
}

void DrifterCenterMechanic::OnDrifterStatus(DrifterController& drifter, DrifterCenterStatus status) {
    // The check keeps a drifter in the list once even if Present is reported again; a double entry
    // would use up two of the slots.
    if (status != DrifterCenterStatus::Present) presentDrifters.Remove(&drifter);
    else if (!presentDrifters.Contains(&drifter)) presentDrifters.Add(&drifter);
}

// ---- what things are worth ----

void DrifterCenterMechanic::OnMostRequired(const ICurrencyInstance& price) {
    // Only a production resource that the player can't pay now counts. Of several, the first such
    // one is taken; if there is none, the earlier value stays.
    const auto isWanted = [](const SingleCurrencyInstance& one) {
        return IsProductionResource(one.type) && !one.CanSpend();
    };
    if (const auto* single = As<const SingleCurrencyInstance>(&price)) {
        if (isWanted(*single)) mostRequiredResource = single->type;
    } else if (const auto* several = As<const CurrencyInstance>(&price)) {
        for (const auto& one : several->Currencies()) {
            if (!isWanted(*one)) continue;
            mostRequiredResource = one->type;
            break;
        }
    }
}

float DrifterCenterMechanic::ModuleRate(Currency currency) const {
    const auto& factors = settings->moduleLevelFactors;
    if (factors.empty() || !IsProductionResource(currency) || IsWaterOrOil(currency)) return 1;
    const auto production = ProductionController::Current();
    const ProductionResource* resource = production ? production->TryGetResource(currency) : nullptr;
    const ModuleController* module = resource ? resource->Module() : nullptr;
    const int level = module ? module->Level() : 0;
    // Level 1 takes the first factor, and levels beyond the table take the last. With factors {1,
    // 0.8, 0.5}, level 2 gives 0.8 and level 7 gives min(7, 3) - 1 = 2, so 0.5.
    return level > 0 ? factors[std::min(static_cast<size_t>(level), factors.size()) - 1] : 1;
}

std::optional<SingleCurrencyInstance> DrifterCenterMechanic::GetRelativePrice(Currency desiredPrice,
                                                                              const IReward& reward) const {
    // Both currencies need an entry in the rates. Example: a reward of 10 at sell 5 is worth 50;
    // asked in a currency with buy 2 and module rate 1, that makes 25. A module rate of 0.5
    // doubles it to 50.
    const ExchangeRatesEntry *given = settings->exchangeRates.Find(reward.RewardId()),
                             *asked = settings->exchangeRates.Find(desiredPrice);
    if (!given || !asked) return std::nullopt;
    const SingleCurrencyInstance price(desiredPrice,
                                       reward.RewardAmount() * given->sell / (asked->buy * ModuleRate(desiredPrice)));
    // Nothing is free because it is small.
    return price.amount > 0 && price.CanSpend() ? std::optional(price) : std::nullopt;
}

std::optional<RewardInfo> DrifterCenterMechanic::GetRelativeReward(Currency desiredReward,
                                                                   const SingleCurrencyInstance& price) const {
    const ExchangeRatesEntry *given = settings->exchangeRates.Find(desiredReward),
                             *paid = settings->exchangeRates.Find(price.type);
    if (!given || !paid) return std::nullopt;
    // The same sum the other way round: a price of 25 at buy 2 is worth 50, which at sell 5 and
    // module rate 1 gives 10. The module rate applies only to the side being worked out, here the
    // reward. A result below 1 gives none.
    const BigNumber amount = price.amount * paid->buy / (given->sell * ModuleRate(desiredReward));
    return amount >= 1 ? std::optional(RewardInfo::CreateFromId(desiredReward, amount)) : std::nullopt;
}

void RegisterDrifterCenter(Types& types) {
    types.Add<DrifterCenterSettings>(30034);
    types.Add<DrifterCenterMechanic>(30037);
    types.Add<WaterRatioDrifterWeight>();
    types.Add<SackEntry>(30050);
}

}  // namespace dawn
