#include "game/drifters/DrifterCenter.h"

#include "framework/clock/IntradayTimeController.h"
#include "framework/core/MessageService.h"
#include "framework/core/TypeAliases.h"
#include "framework/scenarios/Tutorial.h"
#include "framework/time/TimeSystem.h"
#include "game/drifters/DrifterCamp.h"
#include "game/drifters/DrifterExchanges.h"
#include "game/modes/GameMode.h"
#include "game/modules/Production.h"
#include "game/ui/PriceButton.h"

namespace dawn {

void DrifterCenterEntry::Describe(Fields& fields) {
    fields.Add("id", id, Required());
    fields.Add("weight", weight, AtLeast(0));
}
void ExchangeRatesEntry::Describe(Fields& fields) {
    fields.Add("buy", buy);
    fields.Add("sell", sell);
}
void DrifterCenterSettings::Describe(Fields& fields) {
    fields.Add("entries", entries);
    fields.Add("spawnInterval", spawnInterval, AtLeast(1));
    fields.Add("stayTime", stayTime, AtLeast(1));
    fields.Add("nightRange", nightRange);
    fields.Add("nightSpawnInterval", nightSpawnInterval);
    fields.Add("nightStayTime", nightStayTime);
    fields.Add("nightEntries", nightEntries);
    fields.Add("exchangeRates", exchangeRates);
    fields.Add("moduleLevelFactors", moduleLevelFactors);
    fields.Add("activationTutorial", activationTutorial);
}

// ---- who comes ----

namespace {

// His lots change with what he has to offer.
class DrifterChance : public ISackEntry {
public:
    DrifterChance(DrifterController& drifter, int centerWeight) : drifter(drifter), centerWeight(centerWeight) {}
    bool IsExcludedFromRoll() const override { return drifter.IsForbiddenToAppear(); }
    int Max() const override { return drifter.Weight(centerWeight); }

private:
    DrifterController& drifter;
    const int centerWeight;
};

// Somebody who comes when there is little water left.
class WaterRatioDrifterWeight : public DrifterWeight {
public:
    float waterRatio = 0.05f;
    int weight = 0;
    int GetWeight(int centerWeight) const override {
        const auto* water = ISupplyReceiver::GetSupplyReceiver(SupplyId::Water);
        return water && water->Ratio() <= waterRatio ? weight : centerWeight;
    }
    void Describe(Fields& fields) override {
        fields.Add("waterRatio", waterRatio, Between(0, 1));
        fields.Add("weight", weight, AtLeast(0));
    }
};

}  // namespace

DrifterCenterMechanic::Shift DrifterCenterMechanic::MakeShift(const std::vector<DrifterCenterEntry>& entries, int interval, int stayTime) {
    Shift shift{interval, stayTime, {}, nullptr};
    std::vector<std::shared_ptr<ISackEntry>> chances;
    for (const DrifterCenterEntry& entry : entries) {
        DrifterController& drifter = DrifterMechanic::Get()->GetDrifter(entry.id);
        shift.drifters.push_back(&drifter);
        chances.push_back(std::make_shared<DrifterChance>(drifter, entry.weight));
    }
    shift.sack = std::make_shared<Sack>(std::move(chances));
    return shift;
}

const DrifterCenterMechanic::Shift& DrifterCenterMechanic::CurrentShift() const {
    const TimeSpan now = IntradayTimeController::Current()->CenterTimeOfDay();
    const TimeRangeInfo& night = settings->nightRange;
    return IsTimeWithinRange(now, night.startTime.ToTimeSpan(), night.finishTime.ToTimeSpan()) ? nightShift : dayShift;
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
    if (!settings || !DrifterMechanic::Get()) return;
    ServicesRegistry::Register(active, *this);
    dayShift = MakeShift(settings->entries, settings->spawnInterval, settings->stayTime);
    const int nightInterval = settings->nightSpawnInterval.value_or(settings->spawnInterval);
    const int nightStay = settings->nightStayTime.value_or(settings->stayTime);
    if (settings->nightEntries.empty()) {
        nightShift = dayShift;
        nightShift.interval = nightInterval;
        nightShift.stayTime = nightStay;
    } else {
        nightShift = MakeShift(settings->nightEntries, nightInterval, nightStay);
    }

    mostRequiredResource.reset();
    Message::Receive<MostRequiredCurrencyMessage>().Subscribe(active, [this](const MostRequiredCurrencyMessage& message) {
        if (message.price) OnMostRequired(*message.price);
    });
    Message::Receive<CenterCompletedMessage>().Subscribe(active, [this] { Deactivate(); });

    if (auto* camp = ServicesRegistry::Get<DrifterCenterBehaviour>()) camp->Activate(*this);
    const auto* tutorial = ServicesRegistry::Get<Tutorial>();
    // Where it can't come any more, nobody waits for it.
    const bool isAwaited = settings->activationTutorial && HasScenario(*entity, *settings->activationTutorial);
    if (isAwaited && tutorial && !tutorial->IsCompleted(*settings->activationTutorial)) {
        tutorial->OnScenarioCompleted(*settings->activationTutorial).Subscribe(active, [this] { ScheduleNextDrifterAppearance(); });
        return;
    }
    ScheduleNextDrifterAppearance();
    if (!isFirstLoad) TrySpawnNewDrifter();
}

void DrifterCenterMechanic::Deactivate() {
    active.Renew();
    waiting.Renew();
    mostRequiredResource.reset();
    if (auto* camp = ServicesRegistry::Get<DrifterCenterBehaviour>()) camp->Deactivate();
    presentDrifters.Clear();
    for (const Shift& shift : {std::exchange(dayShift, {}), std::exchange(nightShift, {})}) {
        for (const Handle<DrifterController>& drifter : shift.drifters) {
            if (drifter) drifter->OnCenterUnload();
        }
    }
}

// ---- coming ----

void DrifterCenterMechanic::ScheduleNextDrifterAppearance() {
    waiting.Renew();
    TimeSystem::Get().AddTimer(waiting, static_cast<double>(CurrentShift().interval), [this] { TrySpawnNewDrifter(); });
}

void DrifterCenterMechanic::TrySpawnNewDrifter() {
    const Shift& shift = CurrentShift();
    const int rolled = CanSpawnDrifter() ? shift.sack->Roll() : -1;
    if (rolled >= 0) {
        shift.drifters[static_cast<size_t>(rolled)]->AppearInCenter(shift.stayTime);
        mostRequiredResource.reset();
    }
    ScheduleNextDrifterAppearance();
}

void DrifterCenterMechanic::TrySpawnDrifter(DrifterId id) {
    DrifterController& drifter = DrifterMechanic::Get()->GetDrifter(id);
    if (drifter.IsReadyForExchange()) return drifter.SetInteractionLock(true);
    if (drifter.Status() != DrifterCenterStatus::NotPresent || !drifter.Exchange().Prepare() || !CanSpawnDrifter()) return;
    drifter.SetInteractionLock(true);
    drifter.AppearInCenter(settings->stayTime);
}

void DrifterCenterMechanic::OnDrifterStatus(DrifterController& drifter, DrifterCenterStatus status) {
    if (status != DrifterCenterStatus::Present) presentDrifters.Remove(&drifter);
    else if (!presentDrifters.Contains(&drifter)) presentDrifters.Add(&drifter);
}

// ---- what things are worth ----

void DrifterCenterMechanic::OnMostRequired(const ICurrencyInstance& price) {
    const auto isWanted = [](const SingleCurrencyInstance& one) { return IsProductionResource(one.type) && !one.CanSpend(); };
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
    const auto* production = ProductionController::Current();
    const ProductionResource* resource = production ? production->TryGetResource(currency) : nullptr;
    const ModuleController* module = resource ? resource->Module() : nullptr;
    const int level = module ? module->Level() : 0;
    return level > 0 ? factors[std::min(static_cast<size_t>(level), factors.size()) - 1] : 1;
}

std::optional<SingleCurrencyInstance> DrifterCenterMechanic::GetRelativePrice(Currency desiredPrice, const IReward& reward) const {
    const ExchangeRatesEntry *given = settings->exchangeRates.Find(reward.RewardId()), *asked = settings->exchangeRates.Find(desiredPrice);
    if (!given || !asked) return std::nullopt;
    const SingleCurrencyInstance price(desiredPrice, reward.RewardAmount() * given->sell / (asked->buy * ModuleRate(desiredPrice)));
    // Nothing is free because it is small.
    return price.amount > 0 && price.CanSpend() ? std::optional(price) : std::nullopt;
}

std::optional<RewardInfo> DrifterCenterMechanic::GetRelativeReward(Currency desiredReward, const SingleCurrencyInstance& price) const {
    const ExchangeRatesEntry *given = settings->exchangeRates.Find(desiredReward), *paid = settings->exchangeRates.Find(price.type);
    if (!given || !paid) return std::nullopt;
    const BigNumber amount = price.amount * paid->buy / (given->sell * ModuleRate(desiredReward));
    return amount >= 1 ? std::optional(RewardInfo::CreateFromId(desiredReward, amount)) : std::nullopt;
}

void RegisterDrifterCenter(Types& types) {
    types.Add<DrifterCenterSettings>(TypeAlias::DrifterCenterSettings);
    types.Add<DrifterCenterMechanic>(TypeAlias::DrifterCenterMechanic);
    types.Add<WaterRatioDrifterWeight>();
    types.Add<SackEntry>(TypeAlias::SackEntry);
}

}  // namespace dawn
