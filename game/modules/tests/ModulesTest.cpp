/*
 * Checks how modules are built, upgraded, run and priced, against a small city made from inline
 * content. A fixture test adds modules at a given level, loads them, fills the stores and moves
 * time by hand with Pass. The fixture is itself the city that modules ask for their neighbours,
 * and it writes published messages into one string, whose order the tests compare. The last test
 * needs none of this and reads price tables directly.
 */
#include <gtest/gtest.h>

#include "engine/content/Assets.h"
#include "engine/scene/World.h"
#include "engine/system/Hash.h"
#include "framework/clock/IntradayTimeController.h"
#include "framework/core/VersionsController.h"
#include "framework/time/ServerTimeController.h"
#include "framework/time/TimeSystem.h"
#include "game/cards/interface/HeroesTest.h"
#include "game/modules/Center.h"
#include "game/modules/ConstructionController.h"
#include "game/modules/MainModule.h"
#include "game/modules/ModuleMessages.h"
#include "game/modules/OtherModules.h"
#include "game/modules/Places.h"
#include "game/modules/ProductionModule.h"
#include "game/modules/RegisterModules.h"
#include "game/modules/TemporaryEffects.h"
#include "game/resources/BalanceModifier.h"
#include "game/resources/CurrencyStatuses.h"

namespace dawn {
namespace {

// The tests' numbers come from here. The generator's negative oilRequired is supply: 10 at its
// first level, against the 6 or 8 that a foundry takes. The foundry's first property gives the
// amount of a cycle, 10 at level 1, and its second the 12 seconds that it lasts.
constexpr const char* content = R"({
EntityBuilder: {
    Generator: { components: [
        { class: "TypeComponent", alias: "MainModuleController" },
        { class: "ModuleCommonSettings", name: "{generator.name}", moduleType: "OilModule" },
        { class: "ModuleConstructionSettings", levels: [{ oilRequired: -10 }, { oilRequired: -20 }] },
        { class: "ModulePropertiesSettings", properties: [{ cost: "CostInfo", leveling: { table: [{ tier: 10 }] },
            effect: { table: [{ toLevel: 10, baseValue: 1000 }] } }] },
        { class: "MainModuleSettings", consumptionLevels: [{ normalConsumption: 5 }] },
    ] },
    Foundry: { components: [
        { class: "TypeComponent", alias: "ProductionModuleController" },
        { class: "ModuleCommonSettings", name: "{foundry.name}", moduleType: "ProductionModule_Foundry" },
        { class: "ModuleConstructionSettings", levels: [
            { cost: [["CenterResource1", 100]], time: 60, oilRequired: 6 },
            { requirement: "Module_Main", level: 2, cost: [["CenterResource1", 200]], time: 600, oilRequired: 8 }] },
        { class: "ModulePropertiesSettings", properties: [
            { cost: { class: "CostInfo", progressionType: "Linear", table: [{ toLevel: 30, baseValue: 10, delta: 2 }] },
              leveling: { table: [{ tier: 10 }, { tier: 20, moduleLevel: 2 }, { tier: 30, moduleLevel: 3 }] },
              effect: { progressionType: "Linear", table: [{ toLevel: 30, baseValue: 10, delta: 1 }] },
              visual: { table: [{ level: 1, ID: "press" }, { level: 10, ID: "press", grade: 2 }] } },
            { cost: "CostInfo", leveling: { table: [{ tier: 10 }] },
              effect: { progressionType: "Linear", table: [{ toLevel: 10, baseValue: 12 }] } }] },
        { class: "ModuleProductionSettings", info: {
            input: [{ type: "CenterResource1", multiplier: 0.5 }],
            output: [{ type: "CenterResource2", multiplier: 1.5 }] } },
    ] },
} })";

// Registers the types before any content names them, and the services before a module is made.
// FindModule and Modules answer from what Add has collected.
struct ModulesTest : testing::Test, ICenter {
    ModulesTest() {
        Types& types = Types::Get();
        types.Clear();
        RegisterEntities(types);
        RegisterTime(types);
        RegisterClock(types);
        RegisterResources(types);
        RegisterModules(types);
        // Real time is read from now, which moves only in Pass. The destructor gives the device's
        // clock back, since this source refers to the fixture.
        RealTime::SetSource([this] { return now; });
        ServicesRegistry::Register(life, versions);
        ServicesRegistry::Register(life, messages);
        ServicesRegistry::Register(life, serverTime);
        ServicesRegistry::Register(life, time);
        ServicesRegistry::Register<ICenter>(life, *this);
        serverTime.SetTime(DateTime(2025, 3, 7));
        time.RunTime();
        Assets::Get().AddText("modules.json5", content);
        DimensionsUtility::Configure({.dimension = [this](DimensionName) { return &city; }});
        Dimension::SetCurrent(&city);

        center = &city.AddEntity(std::make_shared<Entity>());
        clock.SetEntity(*center);
        clock.OnAfterCreated();
        clock.Activate();
        clock.RunTime();
        effects.SetEntity(*center);
        effects.Activate();
        ServicesRegistry::Register<CenterTemporaryEffectsController>(life, effects);
        queue.SetEntity(*center);
        CurrencyProvider::Get().Register(life, stores);

        // Notes messages in the order they arrive. An analytics event adds its id, its parameters
        // as name=value and a semicolon.
        messages.OnMessagePublished().Subscribe(life, [this](const AnyMessage& message) {
            if (message.As<ModuleStartConstructionMessage>()) told += "started ";
            if (message.As<ModuleBuiltMessage>()) told += "built ";
            if (message.As<ConstructionFinishedMessage>()) told += "finished ";
            if (message.As<ModuleFacilityUpgradedMessage>()) told += "facility ";
            if (const auto* event = message.As<IProjectAnalyticsMessage>()) {
                EventParameters parameters;
                event->FillInParameters(parameters);
                told += event->Id();
                for (const auto& [name, value] : parameters.Values()) told += " " + name + "=" + value.Write();
                told += "; ";
            }
        });
    }
    ~ModulesTest() override {
        // Done here, while the services and stores still exist: members are destroyed only after
        // this body.
        for (ModuleController* module : modules) module->Disable();
        RealTime::UseDeviceClock();
        Dimension::SetCurrent(nullptr);
    }

    template <class T>
    T& Add(const char* blueprint, dawn::RefContext context, int level) {
        // The level is set before Load initializes the module, which so starts as one already
        // built that far; 0 is one still to be built.
        T& module = *ECF::CreateWithEntityBuilder<T>(NameHash(blueprint), &city);
        module.SetRefContext(context);
        module.SetLevel(level);
        modules.push_back(&module);
        return module;
    }
    void Load() {
        for (ModuleController* module : modules) (void)module->Initialize().Result();
    }
    void Pass(double seconds) {
        // The clock jumps by the whole span first, then frames of at most a quarter of a second
        // follow: Pass(0.6) runs 0.25, 0.25 and 0.1. Whatever reads real time sees the end of the
        // span already in the first frame.
        for (now += seconds; seconds > 0; seconds -= 0.25) frame.Run(std::min(seconds, 0.25));
    }
    CurrencyData& Store(Currency currency) { return stores.GetResource(currency); }

    int Index() const override { return 0; }
    std::optional<EventID> EventId() const override { return {}; }
    Entity& CenterEntity() const override { return *center; }
    SceneObject* CenterObject() const override { return nullptr; }
    IntradayTimeController& TimeController() const override { return const_cast<IntradayTimeController&>(clock); }
    ModuleController* FindModule(dawn::RefContext context) const override {
        for (ModuleController* module : modules) {
            if (module->RefContext() == context) return module;
        }
        return nullptr;
    }
    std::vector<ModuleController*> Modules() const override { return modules; }
    ISurvivors* Survivors() const override { return nullptr; }
    bool IsCompleted() const override { return false; }

    Frame frame;
    World world;
    double now = 100;
    Lifetime life;
    VersionsController versions{"0.30.0"};
    MessageService messages;
    ServerTimeController serverTime;
    TimeSystem time;
    Dimension city{RealmDimension(0)};
    Entity* center = nullptr;
    IntradayTimeController clock;
    CenterTemporaryEffectsController effects;
    ConstructionController queue;
    LocalCurrencyStatus stores;
    std::vector<ModuleController*> modules;
    std::string told;
};

TEST_F(ModulesTest, AModuleIsPaidForBuiltAndAnnouncedInItsOrder) {
    auto& foundry = Add<ProductionModuleController>("Foundry", Places::Module_Resource_1, 0);
    Load();
    EXPECT_TRUE(foundry.VisibleForConstruction());
    EXPECT_EQ(foundry.TryStartConstruction(), ConstructionResult::NotEnoughResources);
    Store(Currency::CenterResource1).Add(150);
    EXPECT_EQ(foundry.TryStartConstruction(), ConstructionResult::ConstructionStarted);
    // A second start is turned down without paying again: 150 less one price of 100 leaves 50.
    EXPECT_EQ(foundry.TryStartConstruction(), ConstructionResult::AlreadyConstructing);
    EXPECT_EQ(Store(Currency::CenterResource1).Amount()->ToString(), "50");
    EXPECT_FALSE(foundry.VisibleForConstruction());
    Pass(59);
    EXPECT_EQ(foundry.Level(), 0);
    Pass(2);
    EXPECT_EQ(foundry.Level(), 1);
    // The order is part of the check: the start event comes before the started message, but the
    // finish event comes between built and finished.
    EXPECT_EQ(told,
              "module_create name=\"ProductionModule\" index=0 status=\"start\" context=\"build\"; started built "
              "module_create name=\"ProductionModule\" index=0 status=\"finish\" context=\"build\"; finished ");
}

// Time counts for a construction even while its module is disabled, and the next Load catches up
// with it.
TEST_F(ModulesTest, AConstructionGoesOnWhileItsCityIsLeft) {
    auto* foundry = &Add<ProductionModuleController>("Foundry", Places::Module_Resource_1, 0);
    Load();
    Store(Currency::CenterResource1).Add(100);
    foundry->TryStartConstruction();
    Entity& entity = foundry->GetEntity();
    foundry->Disable();
    // Taken off the list, so that neither FindModule nor the destructor reaches the disabled
    // module.
    modules.clear();
    EXPECT_TRUE(queue.ModulesConstructing().empty());
    Pass(61);
    // The 60 seconds are over, but the stored level waits for the next Load.
    EXPECT_EQ(entity.GetInstanceComponent<ModuleStatus>()->level, 0);

    foundry = entity.MainController<ProductionModuleController>();
    foundry->SetRefContext(Places::Module_Resource_1);
    modules = {foundry};
    Load();
    EXPECT_EQ(foundry->Level(), 1);
    EXPECT_TRUE(foundry->ConstructionTimer() == nullptr);
}

TEST_F(ModulesTest, GemsAndTicketsShortenAConstruction) {
    auto& foundry = Add<ProductionModuleController>("Foundry", Places::Module_Resource_1, 0);
    Load();
    Store(Currency::CenterResource1).Add(100);
    foundry.TryStartConstruction();
    Pass(15);
    // This makes 1.5 gems, and the price expected is 1.
    EXPECT_EQ(queue.SpeedUpCost(foundry).amount.AsInt(), 1);  // 45 s at 2 gems a minute
    queue.FastForwardSeconds(foundry, 30);
    EXPECT_EQ(foundry.Level(), 0);
    // Only 15 seconds were left, so these 30 go past the end. The level is checked after one more
    // frame.
    queue.FastForwardSeconds(foundry, 30);
    Pass(0.25);
    EXPECT_EQ(foundry.Level(), 1);
}

TEST_F(ModulesTest, PropertiesGrowInTiersUpToWhatTheModuleAllows) {
    auto& foundry = Add<ProductionModuleController>("Foundry", Places::Module_Resource_1, 1);
    Load();
    ModulePropertyController& press = *foundry.Properties()[0];
    // Held as a reference, so the later checks see the grade change without asking again.
    const auto& grade = foundry.ObjectGrade({"press", 0});
    // An upgrade costs the price of the level it leads to: level 2 is 10 + 2 = 12, which leaves 88
    // of 100.
    EXPECT_EQ(press.UpgradeCost().amount.AsInt(), 12);
    EXPECT_FALSE(press.TryUpgrade());
    Store(press.UpgradeCost().type).Add(100);
    EXPECT_TRUE(press.TryUpgrade());
    EXPECT_EQ(Store(Currency::CenterResource1).Amount()->AsInt(), 88);
    EXPECT_EQ(grade, 1);
    while (press.Level() < 9) press.Upgrade();
    EXPECT_EQ(told, "");
    // Progress counts steps, not levels: from 1 to 9 is 8 of the 9 steps to 10.
    EXPECT_FLOAT_EQ(press.Progress(), 8.0f / 9);
    EXPECT_FALSE(foundry.CanBeUpgraded());
    press.Upgrade();
    EXPECT_EQ(grade, 2);
    // The first property alone opens the way to the next module level: the second still stands at
    // 1 of 10, as the message below says.
    EXPECT_TRUE(foundry.CanBeUpgraded());
    EXPECT_EQ(told,
              "module_upgrade name=\"ProductionModule_Foundry\" index=0 upgrade_track=1 facility1_cur=10 "
              "facility1_max=10 facility2_cur=1 facility2_max=10; facility ");
}

// The generator's leveling table has a single row, so its second level brings no higher cap than
// 10. CapProgress still has to run from 0 at level 1 to 1 at the cap.
TEST_F(ModulesTest, AModuleLevelMayAllowNoMoreThanTheLastOne) {
    auto& generator = Add<MainModuleController>("Generator", Places::Module_Main, 2);
    Load();
    ModulePropertyController& tank = *generator.Property0();
    EXPECT_EQ(tank.CapProgress(), 0);
    while (!tank.IsCappedLevel()) tank.Upgrade();
    EXPECT_EQ(tank.CapProgress(), 1);
}

// At level 1 a cycle amounts to 10: it takes 10 × 0.5 = 5 of the input and gives 10 × 1.5 = 15 of
// the output.
TEST_F(ModulesTest, ACycleTakesAllItsInputsOrNone) {
    auto& foundry = Add<ProductionModuleController>("Foundry", Places::Module_Resource_1, 1);
    Load();
    EXPECT_FALSE(foundry.ConsumeResources());
    Store(Currency::CenterResource1).Add(7);
    EXPECT_TRUE(foundry.ConsumeResources());
    foundry.ProduceResources();
    effects.CreateEffect(Heroes::Cook, Places::Module_Resource_1, BoostedProperty::ProductionAmount, 0.5f, 60);
    foundry.ProduceResources();
    // Producing takes no input, so one payment of 5 leaves 2 of 7. The effect reaches only the
    // second cycle, which brings 15 × 1.5 = 22.5.
    EXPECT_EQ(Store(Currency::CenterResource1).Amount()->ToString(), "2");
    EXPECT_EQ(Store(Currency::CenterResource2).Amount()->AsFloat(), 15 + 22.5f);

    EXPECT_EQ(foundry.TemporaryProductionTime(), 12);
    // A speed bonus of 1 doubles the speed, so 12 seconds become 6 until the effect's 60 seconds
    // are over.
    effects.CreateEffect(Heroes::Cook, Places::Module_Resource_1, BoostedProperty::ProductionSpeed, 1, 60);
    EXPECT_EQ(foundry.TemporaryProductionTime(), 6);
    Pass(61);
    EXPECT_EQ(foundry.TemporaryProductionTime(), 12);
}

TEST_F(ModulesTest, TheGeneratorCoolsTheCityUntilItsWaterIsGone) {
    auto& generator = Add<MainModuleController>("Generator", Places::Module_Main, 1);
    Add<ProductionModuleController>("Foundry", Places::Module_Resource_1, 2);
    Load();
    EXPECT_EQ(generator.TemperatureRatio(), 1);
    generator.SetActive(true);  // 8 of 10 are used: hotter than at 6
    EXPECT_FLOAT_EQ(generator.TemperatureRatio(), 0.5f);
    EXPECT_FLOAT_EQ(generator.Temperature(generator.TemperatureRatio()), 35);
    // The generator burns 5 at a time: the first time leaves 3 of 8, too little for the second, so
    // it turns itself off.
    Store(Currency::Water).Add(8);
    clock.SetCenterDateTime(DateTime(2024, 1, 1, 8, 30));
    Pass(31);
    EXPECT_EQ(Store(Currency::Water).Amount()->AsInt(), 3);
    // Cleared so that only what the switching off publishes is compared.
    told.clear();
    Pass(30);
    EXPECT_FALSE(generator.Active());
    EXPECT_EQ(told, "generator_interaction context=\"generator_off\"; ");
}

// A row holds its last level, base and step, and counts from its own base: level 10 is 100 + 9 × 2
// = 118, level 11 starts anew at 500, level 20 is 500 + 9 × 10 = 590. Past the last row the price
// stays at 590.
TEST(PropertyTables, EachRowGoesOnFromTheLastOne) {
    CostInfo cost;
    cost.progressionType = ProgressionType::Linear;
    cost.table = {{{10, 100, 2}, Currency::Water}, {{20, 500, 10}, Currency::Oil}};
    for (auto [level, price] : {std::pair{1, 100}, {10, 118}, {11, 500}, {20, 590}, {25, 590}}) {
        EXPECT_EQ(cost.GetRaw(level).amount.AsInt(), price) << level;
    }

    // A city's factor is part of the whole price, which is cut only then.
    struct Dearer : IBalanceModifierService {
        float GetModifiedValueForCostInfo(float baseValue, Currency) const override { return baseValue * 1.25f; }
    } dearer;
    Lifetime life;
    ServicesRegistry::Register<IBalanceModifierService>(life, dearer);
    CostInfo doubling;
    doubling.round = true;
    doubling.table = {{{10, 1.5f, 2}, Currency::Water}};
    // Level 5 is 1.5 doubled four times, 24, and a quarter more makes 30. Were 1.5 × 1.25 = 1.875
    // cut to 1 before the doubling, it would be 16.
    EXPECT_EQ(doubling.Get(5).amount, 30);
    // Withdraws the factor before the next table is read.
    life.End();

    UniversalProgressiveFormulaAsset steady;
    steady.baseMod = 1;
    steady.addMod = 0.5f;
    // One formula prices all rows, and the table only chooses the currency: level 5 is 10 × (1 + 4
    // × 0.5) = 30 in gems, level 6 is 35 in water. Level 12 lies past the last row and keeps its
    // currency, yet the price grows on to 65.
    UniversalCostInfo shared;
    shared.table = {{5, Currency::Gems}, {10, Currency::Water}};
    shared.progression = {&steady, 10};
    for (auto [level, currency, price] :
         {std::tuple{5, Currency::Gems, 30}, {6, Currency::Water, 35}, {12, Currency::Water, 65}}) {
        EXPECT_EQ(shared.Get(level).type, currency) << level;
        EXPECT_EQ(shared.Get(level).amount, price) << level;
    }
}

}  // namespace
}  // namespace dawn
