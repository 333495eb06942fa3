/*
 * Plays separate features of a city: a story building and its price, the camera zoom, the count of
 * days, looks of modules, things to tap and quests of the day. The tests bring the city into the
 * state they need through its services or by taps on named objects. Then they let time pass, so
 * that screens and controllers catch up, and compare levels, amounts or open screens.
 */
#include "engine/templates/Template.h"
#include "framework/camera/CameraController.h"
#include "framework/clock/IntradayTimeController.h"
#include "framework/presentation/EffectsManager.h"
#include "framework/scenarios/StoryScreenIds.h"
#include "framework/time/ServerTimeController.h"
#include "framework/ui/Screens.h"
#include "game/account/AccountScreenIds.h"
#include "game/app/tests/CityTest.h"
#include "game/city/CameraPerfectZoom.h"
#include "game/city/CenterController.h"
#include "game/clickables/Clickables.h"
#include "game/dailyquests/PeriodicQuests.h"
#include "game/modules/ModuleBehaviour.h"
#include "game/modules/ModuleScreenIds.h"
#include "game/modules/Places.h"
#include "game/moduleskins/ModuleSkins.h"
#include "game/narrative/NarrativeBadge.h"
#include "game/narrative/NarrativeModule.h"
#include "game/quests/QuestScreenIds.h"
#include "game/resources/ResourceScreenIds.h"
#include "game/survivors/AgentsController.h"

namespace dawn {

TEST_F(CityTest, ABuildingWithAStoryIsRepairedPieceByPiece) {
    auto& cinema = dynamic_cast<NarrativeModuleController&>(Module(Places::Module_Narrative_1));
    const auto sign = [] {
        const auto signs =
            EffectsManager::Get().ScreenSpaceEffectsRoot()->GetAllHereAndBelow<NarrativeModuleInfoEffectHandler>(true);
        // Exactly one sign has to exist: a missing one and a doubled one both give -1, which fails
        // the comparisons below.
        return signs.size() == 1 ? signs[0]->skinSwitcher->Index() : -1;
    };
    Module(Places::Module_Main).SetLevel(2);
    const CurrencyInstance cost = cinema.ConstructionCost();
    EXPECT_EQ(cinema.TryStartConstruction(), ConstructionResult::NotEnoughResources) << "nothing was brought yet";
    Give(Currency::CenterResource1, 1200);
    EXPECT_EQ(sign(), NarrativeModuleInfoEffectHandler::CanBring);
    Tap("Cinema");
    ASSERT_TRUE(ui.IsShowing(Screens::NarrativeModule_Upgrade));
    // The price is paid currency by currency. A part that was paid once is refused the second
    // time, so nobody loses resources by a repeated tap.
    for (const auto& one : cost.Currencies()) {
        EXPECT_TRUE(cinema.SpendResource(*one));
        EXPECT_FALSE(cinema.SpendResource(*one)) << "twice is too much";
    }
    Tap("build");
    ASSERT_TRUE(cinema.IsConstructing());
    const SceneObject& place = cinema.InScene()->Owner();
    const auto& building = *place.Get<BuildingModel>();
    EXPECT_EQ(building.shape, BuildingShape::Site) << "nothing is seen behind the scaffolding";
    EXPECT_EQ(cinema.TryStartConstruction(), ConstructionResult::AlreadyConstructing);
    Pass(40);
    // The work is over after 40, but the level, the scaffolding and the chairs change when the
    // reward is claimed, not when the time is up.
    EXPECT_EQ(cinema.Level(), 0) << "until the reward is taken";
    EXPECT_GT(building.scaffolding, 0);
    EXPECT_FALSE(place.FindBelow("Chairs")->IsActive());
    EXPECT_EQ(cinema.TryStartConstruction(), ConstructionResult::NotEnoughResources);
    EXPECT_EQ(sign(), NarrativeModuleInfoEffectHandler::ToClaim);
    // Taken before the claim, because the check at the end is of the difference: the reward adds
    // 10 gems.
    const BigNumber gems = Data(Currency::Gems)->Amount();
    Tap("Cinema");
    Tap("claimButton");
    EXPECT_EQ(cinema.Level(), 1);
    EXPECT_EQ(building.scaffolding, 0);
    EXPECT_TRUE(place.FindBelow("Chairs")->IsActive());
    EXPECT_EQ(Data(Currency::Gems)->Amount().Get(), gems + BigNumber(10));
}

TEST_F(CityTest, EachAmountForAStoryIsAPaymentAndAnOlderPriceStaysPaid) {
    auto& cinema = dynamic_cast<NarrativeModuleController&>(Module(Places::Module_Narrative_1));
    Give(Currency::Gems, 100);
    // Payments are told apart by currency and amount: 5 and 7 are both accepted, and the second 5
    // is refused although 88 of the given gems are left.
    EXPECT_TRUE(cinema.SpendResource({Currency::Gems, 5}));
    EXPECT_TRUE(cinema.SpendResource({Currency::Gems, 7}));
    EXPECT_FALSE(cinema.SpendResource({Currency::Gems, 5}));

    const SingleCurrencyInstance price = *cinema.ConstructionCost().Currencies().front();
    Give(price.type, price.amount);
    // The sum paid is 100 short of the present price, and the price still has to count as paid.
    EXPECT_TRUE(cinema.SpendResource({price.type, price.amount - 100})) << "as in an older version";
    EXPECT_TRUE(cinema.HasResource(price));
}

TEST_F(CityTest, TheChosenZoomCanComeBackAfterTheLastOfSomeScreens) {
    CameraZoomController& zoom = ServicesRegistry::Get<ICameraController>()->Zoom();
    UIElementBase& view = *ui.GetActiveUiElement(Screens::GameView);
    auto& handler = view.Owner().Add<RestorePerfectZoomHandler>();
    handler.screens = {Screens::Settings, Screens::InventoryScreen};
    // The view was already open when the handler was added, so the handler is told by hand that it
    // is shown, before the zoom changes.
    handler.OnElementShown(view, TransitionMode::Force);
    const float chosen = zoom.CurrentZoom();
    for (const UiElementType screen : handler.screens) Open(screen, {}, {.force = true});
    // This zoom is set while both screens are open. Closing one of them must leave it at 25;
    // closing the last brings back the zoom noted above.
    zoom.SetZoom(25);
    ui.HideUiElement(Screens::InventoryScreen);
    Pass(1);
    EXPECT_FLOAT_EQ(zoom.CurrentZoom(), 25);
    ui.HideUiElement(Screens::Settings);
    Pass(1);
    EXPECT_FLOAT_EQ(zoom.CurrentZoom(), chosen);
}

TEST_F(CityTest, ACityCountsItsDaysFromTheFirstVisit) {
    const auto& city = dynamic_cast<CenterController&>(*ICenter::Current());
    EXPECT_EQ(city.PlayTime(), 1);
    // The host sleeps in real seconds, so the 2.5 days of the city are converted first. The first
    // day counts as 1, and the unfinished half day is not rounded up: the result is 3.
    host.Sleep(city.TimeController().ToRealTime(TimeSpan::FromDays(2.5)).TotalSeconds());
    Pass(20);
    // The city is asked for again, so that the check does not depend on the earlier object
    // outliving the sleep.
    EXPECT_EQ(dynamic_cast<CenterController&>(*ICenter::Current()).PlayTime(), 3);
}

TEST_F(CityTest, DesignersCanLetAButtonOpenAModule) {
    // The template is given as text, in the form a designer would write it: a plain button, and
    // beside it a component which names the module to open.
    Assets::Get().AddText("button.json5", R"({ Template: { ToTheGenerator: {
        with: ["Button", { class: "ShowModuleButton", moduleRefContext: "Module_Main" }],
    } } })");
    SceneObject& button = Assets::Get().Find<Template>("ToTheGenerator")->Instantiate();
    Module(Places::Module_Main).SetLevel(1);
    Pass(1);
    button.Get<Button>()->Click();
    Pass(1);
    EXPECT_TRUE(ui.IsShowing(Screens::MainModule_Built));
}

TEST_F(CityTest, TheFilmBeginsAtATapAtAnyHour) {
    auto& cinema = dynamic_cast<NarrativeModuleController&>(Module(Places::Module_Narrative_1));
    Module(Places::Module_Main).SetLevel(4);
    cinema.SetLevel(2);
    // SetLevel puts the cinema at level 2 without any building work, so the end of construction is
    // reported by hand.
    cinema.OnConstructionFinished();
    auto& clock = *IntradayTimeController::Current();
    clock.SetTime({0, 15, 0, 0});
    Tap("Cinema");
    EXPECT_FALSE(Find("tellingText"));
    Tap("startScenarioButton");
    bool wasAsked = false;
    // The limit of 100 rounds makes a film that doesn't end fail at the check of the level,
    // instead of keeping the test here for good.
    for (int i = 0; i < 100 && cinema.Level() < 3; ++i) {
        if (ui.IsShowing(Screens::Dialogue)) {
            const Vector3 guest = AgentsController::Current()->Agents().Items().front()->GameObject()->Position();
            EXPECT_LT((guest - cinema.InScene()->Owner().Position()).Length(), 14) << "before the screen";
            // The exchange returns the old value and leaves true behind, so the cinema's own
            // screen is looked at during the first dialogue and not again.
            if (!std::exchange(wasAsked, true)) {
                Open(Screens::NarrativeModule_Upgrade, &cinema, {.force = true});
                EXPECT_EQ(Text("tellingText"), "It has begun. Sit down, people can't see.");
                ui.HideUiElement(Screens::NarrativeModule_Upgrade);
            }
            Tap("skipButton");
        }
        Pass(0.5);
    }
    EXPECT_EQ(cinema.Level(), 3);
    // Whatever the film does to the clock, time must run again when it is over.
    EXPECT_FALSE(clock.IsPaused());
}

TEST_F(CityTest, LooksAreEarnedTriedOnAndWorn) {
    auto& skins = *ServicesRegistry::Get<ModuleSkinService>();
    ModuleController& generator = Module(Places::Module_Main);
    const ModuleSkinConfig& velvet = *skins.SkinsOf(generator)->skinConfigs[1];
    // Null means that the generator has no special look, neither worn nor tried on.
    EXPECT_EQ(skins.LookOf(generator), nullptr);
    EXPECT_FALSE(skins.TryApply(velvet));
    // A preview changes the look without the skin being owned, and a null preview takes it off
    // again. Wearing it is refused until its reward has been claimed.
    skins.Preview(&velvet);
    EXPECT_EQ(skins.LookOf(generator), &velvet.look);
    skins.Preview(nullptr);
    EXPECT_EQ(skins.LookOf(generator), nullptr);
    velvet.CreateReward(1, false)->Claim();
    EXPECT_TRUE(skins.TryApply(velvet));
    EXPECT_EQ(skins.LookOf(generator), &velvet.look);
}

TEST_F(CityTest, WhatLiesAboutAndFliesByIsTheirsWhoTapIt) {
    const BigNumber scrap = Data(Currency::CenterResource1)->Amount();
    const SingleCurrencyInstance aMinutesWork = ManagedCurrencyInfo::Timed(Currency::CenterResource1, 1, 25).GetValue();
    Tap("Scrap");
    EXPECT_EQ(Data(Currency::CenterResource1)->Amount().Get(), scrap + aMinutesWork.amount);
    int collected = 0;
    // Declared after the counter and therefore destroyed before it; keep this order, since the
    // callback writes to the counter.
    Lifetime life;
    Message::Receive<VultureCollectedMessage>().Subscribe(life, [&] { ++collected; });
    ICenter::Current()->CenterEntity().GetExistingController<CenterClickablesController>()->SpawnVultureManually();
    Pass(1);
    Tap("Vulture");
    EXPECT_EQ(collected, 1) << "that one comes at once";
}

TEST_F(CityTest, AQuestAboutVulturesShowsOne) {
    // The first call returns the action of the quest, and the second pair of parentheses runs it.
    Assets::Get().Find<QuestInfo>("D_Vultures")->HelperAction()();
    Pass(1);
    const auto vultures =
        ICenter::Current()->CenterEntity().GetExistingController<CenterClickablesController>()->ActiveVultures();
    ASSERT_FALSE(vultures.empty()) << "one comes if there is none";
    EXPECT_TRUE(ServicesRegistry::Get<ICameraController>()->PositionIsVisible(vultures[0]->Owner().Position()));
}

// The service looks at the calendar, so a day may end while the player looks at its notices.
TEST_F(CityTest, WhatWasEarnedByMidnightIsPaid) {
    auto& daily = *ServicesRegistry::Get<DailyQuestsService>();
    ASSERT_EQ(daily.CurrentQuests().size(), 5u);
    daily.CurrentQuests()[0]->ForceComplete();
    EXPECT_EQ(daily.AwaitingForClaim(), 1);
    const BigNumber nitra = Data(Currency::CardLevelResource)->Amount();
    Open(Screens::DailyQuestsScreen);
    // The clock is put 2 seconds before the reset and then 4 pass, so the day ends while the
    // screen is open.
    ServicesRegistry::Get<ServerTimeController>()->SetTime(daily.TimerUntilReset()->FinishTime() -
                                                           TimeSpan::FromSeconds(2));
    Pass(4);
    EXPECT_EQ(Data(Currency::CardLevelResource)->Amount().Get(), nitra + BigNumber(40))
        << "the first box, which that quest opens";
    // The new day begins from nothing: the coins are gone, there are five quests again, and none
    // of them is completed or waiting for a claim.
    EXPECT_EQ(Data(Currency::DailyQuestsCoin)->Amount().Get(), BigNumber(0));
    EXPECT_EQ(daily.CurrentQuests().size(), 5u);
    EXPECT_EQ(daily.Completed() + daily.AwaitingForClaim(), 0);
}

}  // namespace dawn
