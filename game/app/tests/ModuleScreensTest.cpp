/*
 * Plays the building windows of the city the way a player would. A test brings the town into a
 * state through the controllers (levels, currencies, agents), taps objects by name, lets time run
 * with Pass, and then compares what the labels say with what the controllers hold. The fixture
 * adds a short way to a module's level; OpenCanteen is shared by the two tests of the cook's
 * skill. Order matters in them: a change made behind an open window is given a Pass before the
 * window is read.
 */
#include "framework/clock/IntradayTimeController.h"
#include "framework/scenarios/StoryScreenIds.h"
#include "framework/ui/values/ProgressBar.h"
#include "game/app/tests/CityTest.h"
#include "game/cards/CharacterCardCollection.h"
#include "game/cards/interface/HeroesTest.h"
#include "game/modes/VirodaMode.h"
#include "game/modules/ConstructionController.h"
#include "game/modules/LivingModule.h"
#include "game/modules/MainModule.h"
#include "game/modules/ModuleProperty.h"
#include "game/modules/ModuleScreenIds.h"
#include "game/modules/Places.h"
#include "game/modules/WorkModule.h"
#include "game/screens/shell/TutorialMessageScreen.h"
#include "game/subscriptions/OneTimeSubscriptions.h"
#include "game/survivors/AgentsController.h"
#include "game/survivors/VirodaAgent.h"

namespace dawn {

class ModuleScreensTest : public CityTest {
protected:
    // Hands out the property by reference, so a comparison reads the level as it is at that moment
    // and not a number copied earlier.
    static Property<int> const& LevelOf(RefContext context) { return Module(context).Level(); }
};

TEST_F(ModuleScreensTest, AModuleIsBuiltAndImprovedByTapping) {
    Give(Currency::CenterResource1, 1000);
    Tap("Greenhouse");
    EXPECT_EQ(Text("nameText"), "Greenhouse");
    const BigNumber before = Data(Currency::CenterResource1)->Amount();
    // Looked up before the first tap, because the second click goes straight to this object and
    // must not depend on its still being found by name.
    SceneObject* build = Find("buildButton");
    Tap("buildButton");
    build->GetHereOrBelow<Button>(true)->Click();  // once more, while it goes away
    // Two clicks reached the button, and the price of 80 was taken one time; a second charge would
    // make it 160.
    EXPECT_EQ((before - Data(Currency::CenterResource1)->Amount()).AsInt(), 80);
    EXPECT_FALSE(ui.IsShowing(Screens::ModuleScreen_NotBuilt));

    Tap("Greenhouse");
    EXPECT_NE(Find("speedUpButton"), nullptr);
    // Long enough for the construction to end by itself, so the level below rises without anybody
    // having paid to speed it up.
    Pass(13);
    EXPECT_FALSE(ui.IsLocked()) << "finished: the screen closes";
    EXPECT_EQ(LevelOf(Places::Module_Food), 1);

    Tap("Greenhouse");
    EXPECT_EQ(Text("levelText"), "Level 1");
    Tap("upgradeButton");
    // The upgrade button raises Property0 and not the module's own level, so this is another
    // counter than the one LevelOf reads. One tap has brought it from 1 to 2.
    EXPECT_EQ(Module(Places::Module_Food).Property0()->Level(), 2);

    Module(Places::Module_Main).SetLevel(3);
    Give(Currency::CenterResource1, 10000);
    // Property0 is raised until the module itself may go up a level. The limit of ten ends the
    // loop even if that never happens.
    for (int i = 0; i < 10 && !Module(Places::Module_Food).CanBeUpgraded(); ++i) Tap("upgradeButton");
    Pass();
    const SceneObject* badge = Find("moduleUpgrade")->FindBelow("badge");
    // The null check comes first, so a missing badge fails the expectation instead of crashing the
    // test.
    EXPECT_TRUE(badge && badge->IsActive()) << "its next level can be paid";
}

TEST_F(ModuleScreensTest, ItSaysWhichLevelBringsAnotherBed) {
    Tap("Dormitory");
    EXPECT_EQ(Text("nextUpgradeText"), "Level 3: Bunk +1") << "in the middle of a tier";
}

TEST_F(ModuleScreensTest, ATapOnItsEquipmentOpensTheModule) {
    Module(Places::Module_Food).SetLevel(1);
    // The level was set directly on the controller, so the scene gets a second to follow before
    // its equipment is tapped.
    Pass(1);
    Tap("Seedbed");
    EXPECT_EQ(Text("nameText"), "Greenhouse");
}

TEST_F(ModuleScreensTest, ASignOverABuildingIsAWayToIt) {
    Module(Places::Module_Watchtower).SetLevel(1);
    Pass(1);
    Tap("WatchSign");
    EXPECT_EQ(Text("nameText"), "Watchtower");
}

// Somebody leaves while his glass is filled: the next one has his place in the list.
TEST_F(ModuleScreensTest, WhoeverIsInTheListCanHaveADrink) {
    Give(Currency::Water, 700);
    Pass(20);
    Tap("Dormitory");
    const auto& roomers = dynamic_cast<LivingModuleController&>(Module(Places::Module_Room_1)).Occupants();
    // One roomer is going to leave, and the button has to become usable again for another; with a
    // single occupant the last check would mean nothing.
    ASSERT_GT(roomers.Count(), 1);
    ASSERT_TRUE(TapOn("drinkButton"));
    // Short enough to catch the glass while it is being filled, when the button must not take a
    // second tap.
    Pass(0.2);
    EXPECT_FALSE(Find("drinkButton")->Get<Button>()->IsInteractable());
    // The reference is to the occupants' own list, so its first entry is whoever stands at the
    // head of it now. He leaves while the button is still blocked.
    AgentsController::Current()->FleeAgent(dynamic_cast<VirodaAgentController&>(*roomers[0]));
    Pass(1);
    EXPECT_TRUE(Find("drinkButton")->Get<Button>()->IsInteractable());
}

// It would not hear that he has left the city, and go on reading what is gone.
TEST_F(ModuleScreensTest, NoPanelLooksAfterARoomerOnceThePlayerHasTurnedToTheNextBuilding) {
    Module(Places::Module_Canteen).SetLevel(1);
    Pass(20);
    Tap("Dormitory");
    // Kept as a handle from the start, since the same panel is asked about after paging away and
    // again after coming back.
    const Handle<UIElementBase> panel = Find("drinkButton")->GetAbove<UIElementBase>();
    Tap("previousButton");
    ASSERT_EQ(Text("nameText"), "Canteen");
    EXPECT_FALSE(panel->IsShowing());
    Tap("nextButton");
    EXPECT_TRUE(panel->IsShowing());
    EXPECT_TRUE(Find("drinkButton"));
}

TEST_F(ModuleScreensTest, WhoeverClicksOnIsNotHeldUpByABuildingInBetween) {
    Tap("Scrapyard");
    const std::string first = Text("nameText");
    Tap("nextButton");
    // One step forward shows which building lies next. What is kept is its controller and not the
    // screen, so it stays usable after the step back.
    ModuleController& between = *ui.GetActiveUiElement(Screens::ModuleScreen_Built)->Context().Get<ModuleController>();
    Tap("previousButton");
    ASSERT_EQ(Text("nameText"), first);
    Give(Currency::CenterResource1, 1e6);
    // Started through the controller, so the window, which stands at the first building again, had
    // no part in it. The million given before covers the price.
    ASSERT_EQ(between.TryStartConstruction(), ConstructionResult::ConstructionStarted);
    // The first click arrives at the building that is now under construction, and the second
    // follows at once. After a second, no screen of an unfinished building may be in the way.
    for (int click = 0; click < 2; ++click) TapOn("nextButton");
    Pass(1);
    EXPECT_FALSE(ui.IsShowing(Screens::ModuleScreen_NotBuilt));
}

// Its window may get lower with the next building, and the arrow with it.
TEST_F(ModuleScreensTest, ATapAboveItsWindowClosesItUnlessItMissesAnArrow) {
    Tap("Scrapyard");
    // Taps on the middle axis, 300 units short of half the screen's height: with a height of 1920
    // that is 960 - 300 = 660. The half second after it gives a closing window time to go.
    const auto tapAbove = [this] {
        Input::Get().Tap(Screen::Get().ToPixel({0, Screen::Get().Size().y / 2 - 300}));
        Pass(0.5);
    };
    // The tap that follows an arrow is taken for a miss and leaves the window open; the one after
    // that closes it. Hence the two equal taps with opposite results.
    TapOn("nextButton");
    tapAbove();
    EXPECT_TRUE(ui.IsShowing(Screens::ModuleScreen_Built));
    tapAbove();
    EXPECT_FALSE(ui.IsShowing(Screens::ModuleScreen_Built));

    // Many tap what a lesson says when they have read it.
    Tap("Scrapyard");
    const auto& message = *dynamic_cast<TutorialMessageScreen*>(
        Open(Screens::TutorialMessageScreen, LocalizableText{"{guide.skip}"}, {.force = true}));
    Pass(1);
    // Hits the middle of the message's own box. That tap belongs to the lesson and must not count
    // as one outside the window.
    Input::Get().Tap(Screen::Get().ToPixel(message.box->Rect()->WorldRect().Center()));
    Pass(0.5);
    EXPECT_TRUE(ui.IsShowing(Screens::ModuleScreen_Built));
    // No arrow was used since the window was opened again, so here a single tap is enough to close
    // it.
    tapAbove();
    EXPECT_FALSE(ui.IsShowing(Screens::ModuleScreen_Built));
}

TEST_F(ModuleScreensTest, EachRefusalSaysWhy) {
    Tap("Watchtower");
    EXPECT_EQ(Text("requirementText"), "Needs Generator, level 2");
    Tap("buildButton");
    EXPECT_FALSE(Module(Places::Module_Watchtower).IsConstructing());
    Tap("redirectButton");  // to where the scrap comes from
    EXPECT_EQ(Text("nameText"), "Scrapyard");
    Tap("moduleUpgrade");  // its equipment comes first
    Pass(0.1);
    ASSERT_NE(Find("pointer"), nullptr);
    // The pointer hangs below the button that it points at, so the name of its parent tells where
    // the player is sent.
    EXPECT_EQ(Find("pointer")->Parent()->Name(), "upgradeButton");
    // Clears the windows left from the first half, so that the taps below reach the buildings
    // themselves.
    ui.HideAllElements();

    // All builders are busy.
    Give(Currency::CenterResource1, 10000);
    for (const char* place : {"Greenhouse", "Canteen", "Sawmill"}) {
        Tap(place);
        Tap("buildButton");
    }
    // Three constructions were asked for and two are running: the third was refused, and the
    // explanation on the screen belongs to that refusal.
    EXPECT_EQ(ConstructionController::Get().ModulesConstructing().size(), 2u);
    EXPECT_NE(Find("explanationText"), nullptr);
}

TEST_F(ModuleScreensTest, AnOpenWindowNoticesThatTheGeneratorHasGrown) {
    // Both resources are given in plenty, so that the generator's level is all that stands in the
    // way of the watchtower.
    for (const Currency paid : {Currency::CenterResource1, Currency::CenterResource2}) Give(paid, 10000);
    Tap("Watchtower");
    Module(Places::Module_Main).SetLevel(2);
    Pass();
    EXPECT_EQ(Text("requirementText"), "✔️ Generator, level 2");
    Tap("buildButton");
    EXPECT_TRUE(Module(Places::Module_Watchtower).IsConstructing());
}

TEST_F(ModuleScreensTest, TheGeneratorOnlyPromisesACoolDayWhereTheDayIsCool) {
    Tap("Generator");
    // Asks whether the generator's window gives this advice at this hour. Water is filled up and
    // the generator switched on before each reading, so that neither a shortage nor an earlier
    // step has a say in the answer.
    const auto says = [this](const char* advice, int hour) {
        Give(Currency::Water, 1000);
        MainModuleController::Current()->SetActive(true);
        ICenter::Current()->TimeController().SetTime(TimeSpan::FromHours(hour));
        Pass(1.2);
        return Text("temperatureAdvice") == LocalizableText{advice}.Localize();
    };
    int promises = 0, hotDays = 0;
    for (int level = 1; level <= 3; ++level) {
        for (ModuleController* module : ICenter::Current()->Modules()) {
            // Modules go up one after another and the advice is read after each step, which leads
            // through many different towns. The level is cut at what the module allows.
            if (module != MainModuleController::Current()) module->SetLevel(std::min(level, module->MaxLevel()));
            const bool isCoolByDay = says("{generator.isFine}", 12);
            // Where it is warm enough at two in the morning as well, there is no bad advice to
            // compare, and this town is left out of both counts.
            if (says("{generator.isFine}", 2)) continue;
            // A town that is fine at noon and not at night must blame the night; one that is not
            // fine at noon either must be told that its generator is too weak. Exactly one of the
            // two may be said.
            EXPECT_EQ(says("{generator.isDark}", 2), isCoolByDay);
            EXPECT_EQ(says("{generator.isWeak}", 2), !isCoolByDay);
            ++(isCoolByDay ? promises : hotDays);
        }
    }
    // Both kinds of town must have turned up, or the loop would have passed without testing one of
    // the answers.
    EXPECT_GT(promises, 0);
    EXPECT_GT(hotDays, 0);
}

TEST_F(ModuleScreensTest, AnOpenCanteenNoticesThatItsCookHasLearntABetterMeal) {
    auto& cook = *dynamic_cast<CharacterCardCollectionController*>(ServicesRegistry::Get<ICardCollection>())
                      ->GetCard(Heroes::Cook);
    // Level 4 still cooks the simple meal and level 5 the good one, so the step below crosses the
    // border while the window is open.
    cook.UnlockAndSetLevel(4);
    Module(Places::Module_Canteen).SetLevel(1);
    Tap("Canteen");
    ASSERT_TRUE(CanRead("Simple meal"));
    cook.UnlockAndSetLevel(5);
    Pass(1);
    EXPECT_TRUE(CanRead("Good meal"));
    EXPECT_FALSE(CanRead("Simple meal"));
}

// Somebody cooks, and all wait for him.
static void OpenCanteen(ModuleController& canteen) {
    canteen.SetLevel(1);
    AgentsController::Current()->TryToAssignTo(dynamic_cast<WorkModuleController&>(canteen));
    // With Food at 0 nobody is satisfied already, so the canteen has guests from the start.
    for (const auto& agent : AgentsController::Current()->Agents()) agent->Stat(StatType::Food).Set(0);
}

TEST_F(ModuleScreensTest, AHerosSkillIsPaidForAndPaysWhenItGrows) {
    auto& cook = *dynamic_cast<CharacterCardCollectionController*>(ServicesRegistry::Get<ICardCollection>())
                      ->GetCard(Heroes::Cook);
    cook.UnlockAndSetLevel(1);
    OpenCanteen(Module(Places::Module_Canteen));
    Tap("Canteen");
    SceneObject& skill = *Find("skillPanel");
    skill.GetAbove<ScrollView>()->Reveal(skill);  // he stands below the equipment
    Tap("skillPanel");
    // Both balances are noted before the first use: the skill costs water at once, but gems come
    // with the second use, when its level grows.
    const int gems = Data(Currency::Gems)->Amount()->AsInt(), water = Data(Currency::Water)->Amount()->AsInt();
    Tap("useButton");
    EXPECT_EQ(water - Data(Currency::Water)->Amount()->AsInt(), 30);
    // Two uses make a level, so the first one fills half of the bar.
    EXPECT_FLOAT_EQ(Find("levelProgress")->Get<ProgressBar>()->Value(), 0.5f);
    Tap("useButton");  // he has to rest
    EXPECT_EQ(cook.VirodaSkillUsages(), 1);
    // Ends the rest without waiting for it. The short Pass that follows lets the button notice
    // before it is tapped again.
    cook.ResetSkill();
    Pass(0.2);
    Tap("useButton");
    EXPECT_EQ(cook.VirodaSkillLevel(), 1);
    EXPECT_EQ(Data(Currency::Gems)->Amount()->AsInt() - gems, 5);
    // The bar is shown full for a moment when the level is reached, and two seconds later it
    // stands at 0 for the next level.
    EXPECT_EQ(Find("levelProgress")->Get<ProgressBar>()->Value(), 1);
    Pass(2);
    EXPECT_EQ(Find("levelProgress")->Get<ProgressBar>()->Value(), 0);
}

TEST_F(ModuleScreensTest, WhoPaysInWhatTheGeneratorBurnsSeesHowLongItLasts) {
    dynamic_cast<CharacterCardCollectionController*>(ServicesRegistry::Get<ICardCollection>())
        ->GetCard(Heroes::Cook)
        ->UnlockAndSetLevel(1);
    OpenCanteen(Module(Places::Module_Canteen));
    ICurrencyData& water = *Data(Currency::Water);
    // Leaves exactly 50. The skill takes 30, so 20 would remain; at 8 a minute that lasts two and
    // a half minutes, which the tip gives as 2.
    water.Spend(water.Amount() - 50, CurrencySpendContext::Ignore());
    Tap("Canteen");
    SceneObject& skill = *Find("skillPanel");
    skill.GetAbove<ScrollView>()->Reveal(skill);
    Tap("skillPanel");
    EXPECT_TRUE(CanRead("That leaves power for 2 min.")) << "20 of 8 a minute";
    // About 350 now, so some 320 would remain after the skill, enough for 40 minutes, and the
    // warning has to go.
    Give(Currency::Water, 300);
    Pass(0.2);
    EXPECT_EQ(Find("resourceTip"), nullptr) << "there is enough for both";
}

TEST_F(ModuleScreensTest, WhoHurriesHisBuildersPaysThemOnce) {
    Give(Currency::CenterResource1, 1000);
    ICurrencyData& gems = *Data(Currency::Gems);
    // Without a single gem the first attempt to speed up has to fail, and the exact balance can be
    // checked at the end.
    gems.Spend(gems.Amount(), {});
    // The greenhouse is tapped twice: first to build it, then to open the window of the running
    // construction, where the speed-up button is.
    for (const char* name : {"Greenhouse", "buildButton", "Greenhouse"}) Tap(name);
    ModuleController& greenhouse = Module(Places::Module_Food);
    const int price = ConstructionController::Get().SpeedUpCost(greenhouse).amount.AsInt();
    ASSERT_GT(price, 0);
    EXPECT_FALSE(greenhouse.TrySpeedUpConstruction());
    // Five more than the price, so that a wrong or a repeated charge shows in what is left.
    Give(Currency::Gems, price + 5);
    Tap("speedUpButton");
    EXPECT_EQ(LevelOf(Places::Module_Food), 1);
    EXPECT_EQ(gems.Amount(), 5);
    // The construction is over, so there is nothing left to hurry, and the remaining 5 gems are
    // not asked for.
    EXPECT_FALSE(greenhouse.TrySpeedUpConstruction());
}

TEST_F(ModuleScreensTest, ATicketEndsAConstructionAndClosesItsScreens) {
    VirodaMode::Get()->CheatLoadCenter(1);
    Pass(10);
    Give(Currency::CenterResource1, 1000);
    Give(Currency::ConstructionTicketsSmall, 1);
    OneTimeSubscriptionService::Get()->isNewSubscriptionAvailable = false;  // it would offer itself in between
    // The last tap goes to the panel of a size that the player does not own. It must change
    // nothing, which the level of 0 confirms.
    for (const char* name : {"Canteen", "buildButton", "Canteen", "useTicketButton", "ticketPanels[1]"}) Tap(name);
    EXPECT_EQ(LevelOf(Places::Module_Canteen), 0) << "there was no ticket of that size";
    Tap("ticketPanels[0]");
    Pass(1);
    EXPECT_EQ(LevelOf(Places::Module_Canteen), 1);
    EXPECT_EQ(Data(Currency::ConstructionTicketsSmall)->Amount(), BigNumber::Zero);
    // The ticket ended the construction while its windows were open; none of them may leave the
    // interface locked behind it.
    EXPECT_FALSE(ui.IsLocked());
}

}  // namespace dawn
