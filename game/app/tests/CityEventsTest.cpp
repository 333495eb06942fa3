/*
 * Checks what time does to a city: the night's oil use, a sandstorm and temporary boosts. The
 * tests set the clock or change the city, let time pass, and read the multiplier, consumption or
 * effect that results. City 0 is where they begin; going to city 1 and back shows what goes on
 * meanwhile.
 */
#include "framework/clock/IntradayTimeController.h"
#include "game/app/tests/CityTest.h"
#include "game/cards/interface/HeroesTest.h"
#include "game/city/CenterController.h"
#include "game/city/CityEvents.h"
#include "game/modules/MainModule.h"
#include "game/modules/Places.h"
#include "game/modules/TemporaryEffects.h"

namespace dawn {

class CityEventsTest : public CityTest {
protected:
    static SandStormMechanicController& Storm() { return *ServicesRegistry::Get<SandStormMechanicController>(); }
    void GoTo(int city) {
        VirodaMode::Get()->LoadCenter(city);
        Pass(10);
    }
};

TEST_F(CityEventsTest, TheNightWantsMoreOil) {
    const auto& night = *ServicesRegistry::Get<INight>();
    const auto at = [&](int hour, int minute) {
        ICenter::Current()->TimeController().SetTime(TimeSpan::FromMinutes(hour * 60 + minute));
        Pass(1.1);
        return night.ConsumptionMultiplier().Get();
    };
    EXPECT_EQ(at(21, 50), 1);
    EXPECT_NEAR(at(2, 0), 1.3f, 0.01f);
    EXPECT_EQ(at(6, 0), 1);
    EXPECT_EQ(at(12, 0), 1);
}

TEST_F(CityEventsTest, AStormGoesOnWhereItWasLeftAndIsCountedOnce) {
    GoTo(1);
    const float usual = Module(Places::Module_Water).OilConsumption();
    Storm().StartEvent();
    Pass(30);
    EXPECT_NEAR(Module(Places::Module_Water).OilConsumption(), usual * 1.25f, 0.05f);
    GoTo(0);
    GoTo(1);
    EXPECT_TRUE(Storm().IsActive());
    // With 30 before leaving and 10 after coming back, this makes 65 spent in the city, enough for
    // the storm to end.
    Pass(25);
    EXPECT_FALSE(Storm().IsActive());
    EXPECT_EQ(Module(Places::Module_Water).OilConsumption(), usual);
    EXPECT_EQ(ServicesRegistry::Get<CenterController>()->SandstormsCount(), 1);
}

TEST_F(CityEventsTest, BoostsRunOutWhileTheCityIsLeft) {
    const auto boost = [] { return GetTemporaryEffect(Places::Module_Water, BoostedProperty::ProductionAmount); };
    auto& effects = *ServicesRegistry::Get<CenterTemporaryEffectsController>();
    effects.CreateEffect(Heroes::Cook, Places::Module_Water, BoostedProperty::ProductionAmount, 0.5f, 60);
    effects.CreateEffect(Heroes::Cook, Places::Module_Water, BoostedProperty::ProductionAmount, 0.25f, 3600);
    EXPECT_EQ(boost(), 0.75f);
    // Both effects are the cook's, and the search by hero gives the one created first.
    EXPECT_EQ(effects.FindEffect(Heroes::Cook)->value, 0.5f);
    // One from a damaged save has no end.
    ICenter::Current()->CenterEntity().GetInstanceComponent<CenterTemporaryEffectsStatus>()->effects.push_back(
        {Heroes::Cook, Places::Module_Water, BoostedProperty::ProductionAmount, 1, nullptr});
    GoTo(1);
    EXPECT_EQ(boost(), 0);
    Pass(60);
    GoTo(0);
    // Away for 10 + 60, and 10 more on return, outlasts the boost of 60 but not that of 3600; the
    // endless one adds nothing.
    EXPECT_EQ(boost(), 0.25f);
}

}  // namespace dawn
