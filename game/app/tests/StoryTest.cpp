#include "framework/input/InputController.h"
#include "framework/scenarios/Scenarios.h"
#include "framework/scenarios/Tutorial.h"
#include "game/app/tests/CityTest.h"
#include "game/modes/VirodaMode.h"

namespace dawn {

// Plays every moment that a city has in store, as a reader does who taps through all he is told.
class StoryTest : public CityTest, public testing::WithParamInterface<int> {};

TEST_P(StoryTest, CanBePlayedToItsEnd) {
    if (GetParam() > 0) VirodaMode::Get()->CheatLoadCenter(GetParam());
    Pass(20);
    auto& tutorial = *ServicesRegistry::Get<Tutorial>();
    const std::string city = ICenter::Current()->CenterEntity().Blueprint()->Name();
    int moments = 0;
    for (const AssetId scenario : ScenariosOf(ICenter::Current()->CenterEntity())) {
        const EntityBuilder* blueprint = EntityBuilder::Find(scenario);
        const auto* told = blueprint->GetComponent<ScenarioStepsComponent>();
        ++moments;
        Entity* entity = tutorial.GetEntity().GetDimension().CreateEntity(blueprint);
        auto played = SequenceSSM::CreateAndRun(CopiesOf(told->steps), {}, entity);
        for (int i = 0; i < 400 && !played->IsFinished(); ++i) {
            Pass(1);
            if (ui.IsShowing(UiElementType::Dialogue)) Tap("continueButton");
            else if (ui.IsLocked() && i % 8 == 7) ui.HideElementsExcept(TransitionMode::OpenOrClose, {UiElementType::GameView});
        }
        EXPECT_TRUE(played->IsCompleted()) << blueprint->Name() << " in " << city;
        EXPECT_FALSE(ServicesRegistry::Get<InputController>()->RestrictedMode()) << blueprint->Name();
        ui.HideElementsExcept(TransitionMode::Force, {UiElementType::GameView});
        Pass(1);
    }
    EXPECT_GT(moments, 0);
}

INSTANTIATE_TEST_SUITE_P(InAllCities, StoryTest, testing::Range(0, 5));

}  // namespace dawn
