#include "game/app/tests/CityTest.h"
#include "game/modules/ConstructionController.h"
#include "game/modules/ModuleProperty.h"

namespace dawn {

class ModuleScreensTest : public CityTest {
protected:
    static Property<int> const& LevelOf(RefContext context) { return Module(context).Level(); }
};

TEST_F(ModuleScreensTest, AModuleIsBuiltAndImprovedByTapping) {
    Give(Currency::CenterResource1, 1000);
    Tap("Greenhouse");
    EXPECT_EQ(Text("nameText"), "Greenhouse");
    const BigNumber before = Data(Currency::CenterResource1)->Amount();
    SceneObject* build = Find("buildButton");
    Tap("buildButton");
    build->GetHereOrBelow<Button>(true)->Click();  // once more, while it goes away
    EXPECT_EQ((before - Data(Currency::CenterResource1)->Amount()).AsInt(), 80);
    EXPECT_FALSE(ui.IsShowing(UiElementType::ModuleScreen_NotBuilt));

    Tap("Greenhouse");
    EXPECT_NE(Find("speedUpButton"), nullptr);
    Pass(13);
    EXPECT_FALSE(ui.IsLocked()) << "finished: the screen closes";
    EXPECT_EQ(LevelOf(RefContext::Module_Food), 1);

    Tap("Greenhouse");
    EXPECT_EQ(Text("levelText"), "Level 1");
    Tap("upgradeButton");
    EXPECT_EQ(Module(RefContext::Module_Food).Property0()->Level(), 2);
}

TEST_F(ModuleScreensTest, EachRefusalSaysWhy) {
    Tap("Watchtower");
    EXPECT_EQ(Text("requirementText"), "Needs Generator, level 2");
    Tap("buildButton");
    EXPECT_FALSE(Module(RefContext::Module_Watchtower).IsConstructing());
    Tap("redirectButton");  // to where the scrap comes from
    EXPECT_EQ(Text("nameText"), "Scrapyard");
    ui.HideAllElements();

    // All builders are busy.
    Give(Currency::CenterResource1, 10000);
    for (const char* place : {"Greenhouse", "Canteen", "Sawmill"}) {
        Tap(place);
        Tap("buildButton");
    }
    EXPECT_EQ(ConstructionController::Get().ModulesConstructing().size(), 2u);
    EXPECT_NE(Find("explanationText"), nullptr);
}

}  // namespace dawn
