/*
 * Runs the city's generator: it weighs what the other modules draw against what it produces to get
 * a temperature ratio, and burns a resource while it is on. FinishInitialization ties this
 * together, so that changes in consumption, manager, night, boosts or the switch lead to
 * Recalculate, and the switch, the level and the water boost set the hourly consumption anew.
 * OnTick spends that amount each city hour and switches the generator off once the store is empty.
 * MinutesLeft and CanSpare look ahead, to tell whether a price leaves enough to burn.
 */
#include "game/modules/MainModule.h"

#include <algorithm>
#include <cmath>

#include "framework/clock/IntradayTimeController.h"
#include "game/effects/EffectsDatabase.h"
#include "game/modules/Center.h"
#include "game/modules/TemporaryEffects.h"
#include "game/modules/WorkModule.h"

namespace dawn {

namespace {

// A consumption of 10 per city hour is therefore 20 per minute, and a city day lasts 12 minutes.
constexpr float HoursPerMinute = 2;  // of the city

// The entry of a level, or the nearest one.
template <class T>
const T& OfLevel(const std::vector<T>& levels, int level) {
    // Levels count from 1, so level 1 reads entry 0, as does level 0. The list must not be empty;
    // callers check that first.
    return levels[std::clamp(level - 1, 0, static_cast<int>(levels.size()) - 1)];
}

}  // namespace

int MainModuleSettings::GetCoolingLevel(int level) const {
    return level == 0 || coolingLevels.empty() ? 0 : OfLevel(coolingLevels, level);
}

SingleCurrencyInstance MainModuleSettings::GetConsumption(int level) const {
    if (consumptionLevels.empty()) return {};
    const ConsumptionInfo& info = OfLevel(consumptionLevels, level);
    // Level 0 burns nothing, but the resource is still named.
    return {info.resource, level == 0 ? 0 : info.normalConsumption};
}

float MainModuleSettings::TemperatureRatio(float usedShare) const {
    // With a threshold of 0.5, a used share of 0.75 gives (0.75 - 0.5) / 0.5 = 0.5. Shares up to
    // the threshold give 0, and a full or exceeded production gives 1.
    return Clamp01(Clamp01(usedShare) - normalTemperatureThreshold) / (1 - normalTemperatureThreshold);
}

float MainModuleSettings::Temperature(float ratio) const { return Lerp(minTemperature, maxTemperature, ratio); }

void MainModuleSettings::ConsumptionInfo::Describe(Fields& fields) { FIELDS(resource, normalConsumption); }

void MainModuleSettings::Describe(Fields& fields) {
    FIELDS(coolingLevels, consumptionLevels);
    // Has to stay below 1, because TemperatureRatio divides by what is left above it.
    FIELD(normalTemperatureThreshold, Between(0, 0.99));
    FIELDS(minTemperature, maxTemperature, constantWaterCap);
}

void MainModuleStatus::Save(SaveStream& s) {
    s(active);
    // Older saves hold one more bool here, which must be read past to keep what follows in place.
    if (!s.Since(900)) s.Unused<bool>();
}

void MainModuleController::SetEntity(Entity& e) {
    ModuleController::SetEntity(e);
    mainSettings = &e.Settings<MainModuleSettings>();
    // Without a constant cap, WaterCap goes by the first property, so its settings are asked for
    // here already.
    if (!mainSettings->constantWaterCap) (void)e.Settings<ModulePropertiesSettings>();
    mainStatus = &e.GetOrAddComponent<MainModuleStatus>();
}

void MainModuleController::PrimeInitialization() {
    ServicesRegistry::Register<MainModuleController>(UntilDisabled(), *this);
    ModuleController::PrimeInitialization();
    warning = ShowOverBuilding(EffectsDatabase::Get().mainModuleWarning);
}

void MainModuleController::Disable() {
    // Keeps the controller alive to the end of this method, even if the base class lets go of the
    // last other reference.
    auto keep = shared_from_this();
    ModuleController::Disable();
    warning.Hide();
}

void MainModuleController::FinishInitialization() {
    ModuleController::FinishInitialization();
    Lifetime& life = UntilDisabled();
    const auto recalculate = [this] { Recalculate(); };
    for (ModuleController* module : ICenter::Current()->Modules()) {
        module->OilConsumption().Changes().Subscribe(life, recalculate);
    }
    ManagerInfo().ManagerChanged().Subscribe(life, recalculate);
    OnHeroEfficiencyUpdated().Subscribe(life, recalculate);
    Active().Subscribe(life, recalculate);
    if (const auto* night = ServicesRegistry::Get<INight>()) {
        night->ConsumptionMultiplier().Changes().Subscribe(life, recalculate);
    }
    OnTemporaryEffectUpdated(RefContext(), BoostedProperty::GeneratorProduction).Subscribe(life, recalculate);

    const auto consume = [this] {
        // Zero while the generator is off, so that OnTick then spends nothing.
        resourceConsumption = Active() ? GetResourceConsumption(Level()).amount : BigNumber::Zero;
    };
    Active().Subscribe(life, consume);
    Level().Changes().Subscribe(life, consume);
    OnTemporaryEffectUpdated(RefContext(), BoostedProperty::GeneratorWaterConsumption).Subscribe(life, consume);

    ICenter::Current()->TimeController().ScheduleEveryHour(life, [this] { OnTick(); });
    Active().Changes().Subscribe(life, [](bool active) { Message::Publish(MainModuleAnalyticMessage(active)); });
}

float MainModuleController::OilProduction() const {
    if (!Active()) return 0;
    // A boost of 0.5 turns 100 into 150.
    return GetOilProduction(Level()) * (1 + GetTemporaryEffect(RefContext(), BoostedProperty::GeneratorProduction));
}

// Gets two ratios from one pass over the modules: the current one, and one for days without storm
// or night. The night multiplies the sum at the end, whereas the storm is divided out of each
// module's consumption: 30 under a multiplier of 1.5 counts as 20 on a quiet day.
void MainModuleController::Recalculate() {
    const auto* night = ServicesRegistry::Get<INight>();
    const auto* storm = ServicesRegistry::Get<ISandStorm>();
    float required = 0, onQuietDays = 0;
    for (const ModuleController* module : ICenter::Current()->Modules()) {
        // The generator does not count as its own consumer.
        const float oil = module == this ? 0 : module->OilConsumption();
        required += oil;
        onQuietDays += oil > 0 && storm ? oil / storm->OilConsumptionMultiplier() : oil;
    }
    quietTemperatureRatio = RatioFor(onQuietDays);
    temperatureRatio = RatioFor(required * (night ? night->ConsumptionMultiplier().Get() : 1));
}

float MainModuleController::RatioFor(float required) const {
    const float production = OilProduction();
    // Comes before the look at production: where nothing is needed the ratio is 0, even with the
    // generator off. A need without production gives 1, the far end of the scale.
    if (required <= 0) return 0;
    return production > 0 ? mainSettings->TemperatureRatio(required / production) : 1;
}

void MainModuleController::OnTick() {
    ICurrencyData* store = Data(ConsumedCurrency());
    if (!store) return;
    // Spends no more than there is: with 30 due and 20 in store it takes 20, and the generator
    // goes off below.
    store->Spend(std::min(resourceConsumption->AsFloat(), store->Amount()->AsFloat()), CurrencySpendContext::Ignore());
    if (store->Amount() == BigNumber::Zero) SetActive(false);
}

SingleCurrencyInstance MainModuleController::GetResourceConsumption(int level) const {
    SingleCurrencyInstance consumption = mainSettings->GetConsumption(level);
    // A boost of 0.25 lowers 40 to 30. Boosts above 1 stop at zero, or the consumption would turn
    // negative.
    consumption.amount *=
        std::max(0.0f, 1 - GetTemporaryEffect(RefContext(), BoostedProperty::GeneratorWaterConsumption));
    return consumption;
}

SingleCurrencyInstance MainModuleController::ResourceConsumptionPerMinute(int level) const {
    const SingleCurrencyInstance perHour = GetResourceConsumption(level);
    return {perHour.type, perHour.amount * HoursPerMinute};
}

// Goes by the consumption of the level, whether the generator is on or off. With 100 in store, 40
// spent and 20 burnt a minute, 3 minutes are left; a price above the store gives 0, and burning
// nothing gives infinity.
float MainModuleController::MinutesLeft(BigNumber spent) const {
    const SingleCurrencyInstance burnt = ResourceConsumptionPerMinute(Level());
    const ICurrencyData* store = Data(burnt.type);
    if (!store || burnt.amount <= 0) return INFINITY;
    return std::max(0.0f, ((store->Amount() - spent) / burnt.amount).AsFloat());
}

bool MainModuleController::CanSpare(const SingleCurrencyInstance& price) const {
    if (price.type != ConsumedCurrency()) return true;
    // In minutes, 3 and 12. The shorter reserve is enough while production at least covers what is
    // used; with a negative balance, or for a resource that is not found, a whole day must be
    // left.
    constexpr float Night = 6 / HoursPerMinute, Day = 24 / HoursPerMinute;
    const ProductionResource* fuel = ProductionController::Current()->TryGetResource(price.type);
    return MinutesLeft(price.amount) >= (fuel && fuel->Balance() >= 0 ? Night : Day);
}

bool CanGeneratorSpare(const SingleCurrencyInstance& price) {
    const auto* generator = MainModuleController::Current();
    // A city without a generator can spare everything.
    return !generator || generator->CanSpare(price);
}

CurrencyAmounts MainModuleController::ConsumptionPerMinute() const {
    // Unlike MinutesLeft, this is zero while the generator is off.
    return {{ConsumedCurrency(), resourceConsumption * HoursPerMinute}};
}

BigNumber MainModuleController::WaterCap() const {
    const BigNumber cap =
        mainSettings->constantWaterCap ? BigNumber(*mainSettings->constantWaterCap) : Property0()->Effect();
    // A base of 500 and a multiplier of 1.2 give 600.
    return cap * ManagerInfo().VirodaMultiplier();  // nothing that passes: nobody empties a tank after an hour
}

Stream<Unit> MainModuleController::WaterCapChanged() const {
    return mainSettings->constantWaterCap ? Stream<Unit>::Of({}) : Property0()->Level().Stream().AsUnit();
}

const IResourceSkin& MainModuleController::ResourceSkin() const {
    return ProductionController::Current()->GetResource(ConsumedCurrency());
}

std::shared_ptr<PropertyEffectInfo> MainModuleController::GetPropertyEffectInfo(int index) {
    if (index != 0) throw ArgumentOutOfRange("index");
    return std::make_shared<SimpleEffectInfo>(PropertyEffectType::WaterCapacity,
                                              [this] { return ManagerInfo().VirodaMultiplier().AsFloat(); });
}

}  // namespace dawn
