#pragma once

#include "game/modules/ModuleProduction.h"
#include "game/modules/ModuleProperty.h"
#include "game/modules/Production.h"

namespace dawn {

struct MainModuleSettings : SettingsComponent {
    struct ConsumptionInfo {
        Currency resource = Currency::Water;
        float normalConsumption = 0;  // in an hour of the city
        void Describe(Fields& fields);
    };
    std::vector<int> coolingLevels;                  // by the module's level, from the first
    std::vector<ConsumptionInfo> consumptionLevels;  // by the module's level as well
    float normalTemperatureThreshold = 0.6f;         // the share of its supply up to which the city stays cool
    float minTemperature = 20, maxTemperature = 50;  // what thermometers show at both ends
    std::optional<float> constantWaterCap;           // the cap of water, instead of what its property says

    int GetCoolingLevel(int level) const;
    SingleCurrencyInstance GetConsumption(int level) const;
    // 0 is comfortable, 1 the hottest.
    float TemperatureRatio(float usedShare) const;
    float Temperature(float ratio) const;
    void Describe(Fields& fields) override;
};

struct MainModuleStatus : Component {
    Property<bool> active{false};
    void Save(SaveStream& s) override;
};

// The generator. It cools the city as long as it runs, and burns water for that, once in each hour of the city. The
// more the other modules take from it, the hotter it gets.
class MainModuleController : public ModuleController, public IProductionModule, public IConsumptionProvider {
public:
    // The generator of the loaded city.
    static MainModuleController* Current() { return ServicesRegistry::Get<MainModuleController>(); }

    const Property<bool>& Active() const { return mainStatus->active; }
    void SetActive(bool active) { mainStatus->active = active; }

    const Property<float>& TemperatureRatio() const { return temperatureRatio; }
    // What it would be with the same buildings by day, without a storm.
    float QuietTemperatureRatio() const { return quietTemperatureRatio; }
    float Temperature(float ratio) const { return mainSettings->Temperature(ratio); }
    float GetOilProduction(int level) const { return -GetOilConsumption(level) * ManagerEffect(); }
    // What it gives to the other modules right now.
    float OilProduction() const;
    int GetCoolingLevel(int level) const { return mainSettings->GetCoolingLevel(level); }

    // What it uses up in an hour of the city: at that level, and now.
    SingleCurrencyInstance GetResourceConsumption(int level) const;
    const Property<BigNumber>& ResourceConsumption() const { return resourceConsumption; }
    Currency ConsumedCurrency() const { return mainSettings->GetConsumption(Level()).type; }
    SingleCurrencyInstance ResourceConsumptionPerMinute(int level) const;

    // How many minutes it runs on what there is, once so much of it was spent on something else. Nothing that comes in
    // meanwhile counts.
    float MinutesLeft(BigNumber spent = 0) const;
    // Whether what it burns lasts for a day of the city when that is paid, or for a night where more comes in by day
    // than it burns. Who buys without a look at it sits in the heat.
    bool CanSpare(const SingleCurrencyInstance& price) const;

    // What the city's store of water holds.
    BigNumber WaterCap() const;
    Stream<Unit> WaterCapChanged() const;

    const IResourceSkin& ResourceSkin() const override;

    const IConsumptionProvider* Consumption() const override { return this; }
    std::vector<Currency> ResourcesConsumed() const override { return {ConsumedCurrency()}; }
    CurrencyAmounts ConsumptionResources(int) const override { return {{ConsumedCurrency(), resourceConsumption}}; }
    CurrencyAmounts ConsumptionPerMinute() const override;
    Stream<Unit> OnConsumptionChanged() const override { return resourceConsumption.Changes().AsUnit(); }

    void SetEntity(Entity& e) override;

protected:
    void PrimeInitialization() override;
    void Disable() override;
    void FinishInitialization() override;
    std::shared_ptr<PropertyEffectInfo> GetPropertyEffectInfo(int index) override;

private:
    void Recalculate();
    float RatioFor(float required) const;
    void OnTick();

    const MainModuleSettings* mainSettings = nullptr;
    MainModuleStatus* mainStatus = nullptr;
    Property<float> temperatureRatio;
    float quietTemperatureRatio = 0;
    Property<BigNumber> resourceConsumption;
    CanvasEffectInstance warning;
};

struct MainModuleAnalyticMessage : IEverywhereAnalyticsMessage {
    explicit MainModuleAnalyticMessage(bool active) : active(active) {}
    std::string Id() const override { return "generator_interaction"; }
    void FillInParameters(EventParameters& parameters) const override {
        parameters.Add("context", active ? "generator_on" : "generator_off");
    }
    const bool active;
};

// Whether the city's generator can spare that: see CanSpare. Where there is none, everything can be spared.
bool CanGeneratorSpare(const SingleCurrencyInstance& price);

}  // namespace dawn
