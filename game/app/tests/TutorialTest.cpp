#include "framework/scenarios/Tutorial.h"
#include "framework/session/IGameCycle.h"
#include "game/app/tests/CityTest.h"

namespace dawn {

// A newcomer.
class TutorialTest : public CityTest {
protected:
    TutorialTest() : CityTest({}) {}

    static bool Knows(AuxiliaryTutorialType type) { return ServicesRegistry::Get<Tutorial>()->IsCompleted(type); }
    void ReadTheWelcome() {
        ASSERT_TRUE(ui.IsShowing(UiElementType::Dialogue));
        for (int i = 0; i < 3; ++i) Tap("phrases");
        ASSERT_FALSE(ui.IsShowing(UiElementType::Dialogue));
    }
};

TEST_F(TutorialTest, LeadsThroughTheFirstMinutes) {
    ReadTheWelcome();
    Pass(3);
    EXPECT_FALSE(ui.IsShowing(UiElementType::IntroScreen)) << "the curtains are open";
    EXPECT_TRUE(Knows(AuxiliaryTutorialType::C1_Main));
    ASSERT_TRUE(ui.IsShowing(UiElementType::TutorialMessageScreen));
    std::string shown = Text("text");
    auto hasGoneOn = [&] { return std::exchange(shown, Text("text")) != shown; };

    Tap("Generator");
    Tap("activeToggle");
    EXPECT_TRUE(hasGoneOn());
    Tap("close");
    Tap("Scrapyard");
    Tap("assignButton");
    EXPECT_FALSE(hasGoneOn());
    Tap("assignButton");
    EXPECT_TRUE(hasGoneOn());
    Tap("close");
    Give(Currency::CenterResource1, 100);
    Tap("Greenhouse");
    Tap("buildButton");
    Pass(15);
    EXPECT_TRUE(hasGoneOn());
    Tap("questsButton");
    EXPECT_TRUE(Knows(AuxiliaryTutorialType::C1_End));
    EXPECT_FALSE(ui.IsShowing(UiElementType::TutorialMessageScreen));
}

TEST_F(TutorialTest, WhoHasOtherPlansIsLeftAlone) {
    Tap("skipButton");
    Pass(3);
    Tap("questsButton");
    EXPECT_TRUE(ui.IsShowing(UiElementType::Quests));
    Tap("close");
    Tap("Canteen");
    EXPECT_TRUE(ui.IsShowing(UiElementType::ModuleScreen_NotBuilt));
    Pass(5 * 60);
    EXPECT_FALSE(ui.IsShowing(UiElementType::TutorialMessageScreen));
    EXPECT_TRUE(Knows(AuxiliaryTutorialType::C1_End));
}

TEST_F(TutorialTest, WhoLeavesInTheMiddleFindsAnOpenCity) {
    Application::Get().SetFocus(false);
    ServicesRegistry::Get<IGameCycle>()->Continue();
    Pass(15);
    if (ui.IsShowing(UiElementType::Dialogue)) Tap("skipButton");
    Pass(4);
    EXPECT_FALSE(ui.IsShowing(UiElementType::IntroScreen));
    Tap("questsButton");
    EXPECT_TRUE(ui.IsShowing(UiElementType::Quests));
}

}  // namespace dawn
