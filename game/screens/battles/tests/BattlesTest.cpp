/*
 * Plays campaign and arena battles through the real modes, controllers and screens, and checks
 * what is won, paid, kept and left behind. A test usually sets the battle's index, enters a mode,
 * chooses heroes by tap or call, lets time pass and then looks at the result. Controllers are
 * fetched from their modes each time, because a restart or a long sleep can load the game anew.
 * The lengths given to Pass matter: many expectations hold only at a certain moment of a turn, a
 * fight or a departure.
 */
#include "engine/content/Assets.h"
#include "engine/input/Input.h"
#include "engine/templates/Template.h"
#include "framework/autopilot/AutopilotPlayer.h"
#include "framework/camera/CameraController.h"
#include "framework/scenarios/Scenario.h"
#include "framework/scenarios/StoryScreenIds.h"
#include "framework/ui/Screens.h"
#include "framework/ui/popups/Bubble.h"
#include "game/app/tests/CityTest.h"
#include "game/battles/UnseenBattle.h"
#include "game/battles/arena/AdventureBehaviour.h"
#include "game/battles/arena/AdventureController.h"
#include "game/battles/arena/ArenaStoreController.h"
#include "game/battles/campaign/BattleTable.h"
#include "game/battles/campaign/BattlerController.h"
#include "game/battles/campaign/BattlerOfflineController.h"
#include "game/battles/scene/BattlerBehaviour.h"
#include "game/battles/scene/SkillArea.h"
#include "game/battles/scene/SkillStaging.h"
#include "game/cards/CharacterCardCollection.h"
#include "game/cards/interface/HeroesTest.h"
#include "game/chests/Chests.h"
#include "game/modes/BattleScreenIds.h"
#include "game/modes/EventsMode.h"
#include "game/modes/VirodaMode.h"
#include "game/resources/ResourceScreenIds.h"
#include "game/screens/heroes/HeroSkills.h"

namespace dawn {

class BattlesTest : public CityTest {
protected:
    // Six heroes at level 5 are more than one side can hold, so a team can be filled up and the
    // weakest tests still have somebody to send.
    BattlesTest() {
        for (CardID id : {Heroes::Cook, Heroes::Digger, Heroes::Policegirl, Heroes::GasDoctor, Heroes::Rockergirl})
            Hero(id).UnlockAndSetLevel(5);
        Hero(Heroes::Wrenchgirl).UnlockAndSetLevel(5);
    }
    static CharacterCard& Hero(CardID id) { return *ServicesRegistry::Get<ICardCollection>()->GetCard(id); }
    void Enter(IGameMode* mode) {
        Game::LoadGameMode(*mode);
        // Gives the change of modes time to finish. The assertion below leaves only this helper
        // when it fails; the test itself goes on.
        Pass(5);
        ASSERT_EQ(Game::Mode(), mode);
    }
    // Can also be asked after the player has gone home: the campaign's entity keeps its controller
    // then, only without agents.
    static BattlerController& Campaign() {
        return *BattlerMode::Get()->GetEntity().GetExistingController<BattlerController>();
    }
    static AdventureController& Arena() {
        return *AdventureMode::Get()->GetEntity().GetExistingController<AdventureController>();
    }
    // Counts the figures that can be seen standing there.
    static int Figures() {
        // The list may hold entries whose figure isn't there, so only those that are set are
        // counted.
        const auto all = World::Get().Find<BattlerBehaviour>()->Figures();
        return static_cast<int>(
            std::ranges::count_if(all, [](const auto& figure) { return static_cast<bool>(figure); }));
    }
    // Checks before each step and once more at the end, so a condition that does something, such
    // as tapping, does it then too. With the usual limit of 120 and steps counted as 0.5 there are
    // at most 240 rounds.
    template <class Condition>
    void PassUntil(Condition isThere, double atMost = 120) {
        for (double passed = 0; passed < atMost && !isThere(); passed += 0.5) Pass();
        ASSERT_TRUE(isThere());
    }
};

// Fights many battles without showing them and compares the outcome with what the power of both
// sides foretells.
TEST_F(BattlesTest, WhoeverHasMorePowerUsuallyWins) {
    const BattlerMode& campaign = *BattlerMode::Get();
    int fights = 0, foretold = 0, won = 0;
    for (int index = 5; index <= campaign.LastBattleIndex(); index += 7) {
        // The enemies' power is weighted by the campaign's factor before it is compared, so
        // changing that factor changes what is foretold here.
        const float theirs =
            UnitGroup::PowerOf(EnemiesOf(campaign.GetBattle(index))) * campaign.Settings().enemiesPowerFactor;
        // Levels lie around nine tenths of the battle's index, in whole numbers. For index 5 that
        // gives 4, so the range runs from 1 (0 is raised) to 20 and the levels are 1, 5, 9, 13 and
        // 17. For index 12 they run from 6 to 26.
        for (int level = std::max(1, index * 9 / 10 - 4); level <= index * 9 / 10 + 16; level += 4) {
            const bool isStronger = UnitGroup::PowerOf(UsualTeam(index, level)) > theirs;
            const bool hasWon = UnseenBattle().Fight(UsualTeam(index, level), EnemiesOf(campaign.GetBattle(index)));
            ++fights;
            // A foretelling counts as right when both are true or both are false, so expected
            // defeats count as well.
            foretold += isStronger == hasWon;
            won += hasWon;
        }
    }
    // Between a tenth and nine tenths must be won. If nearly all fights ended alike, foretelling
    // them would prove nothing.
    EXPECT_GT(won, fights / 10);
    EXPECT_LT(won, fights * 9 / 10);
    EXPECT_GT(foretold, fights * 85 / 100);
}

// One hero has most of the power, and can't be everywhere.
TEST_F(BattlesTest, NobodyIsToldThatHeWillManageABattleThatHeLoses) {
    // Three heroes at level 20 and one at 40 make a team whose sum of power looks better than it
    // may fight.
    for (const CardID id : {Heroes::Wrenchgirl, Heroes::Digger, Heroes::Policegirl}) Hero(id).UnlockAndSetLevel(20);
    Hero(Heroes::Cook).UnlockAndSetLevel(40);
    // Sets the campaign to this battle, reads the outlook on the map and closes the map again, so
    // that the next call shows it afresh.
    const auto foretold = [this](int index) {
        BattlerMode::Get()->SetCurrentBattleIndex(index);
        Open(Screens::BattleMapScreen);
        const std::string text = Text("outlookText");
        ui.HideUiElement(Screens::BattleMapScreen);
        Pass();
        return text;
    };
    const std::string manages = LocalizableText{"{battle.outlook.good}"}.Localize();
    // Goes down from the last battle to the hardest one with a good outlook, since that is where a
    // false promise would show first.
    int last = BattlerMode::Get()->LastBattleIndex();
    while (last > 0 && foretold(last) != manages) --last;
    // If good outlooks ended this early, the fight below would say little.
    ASSERT_GT(last, 5);
    // The last call of foretold has left the campaign at this battle, so the map now starts
    // exactly that one.
    Open(Screens::BattleMapScreen);
    Tap("battlerStartButton");
    Pass(5);
    Tap("autoFillButton");
    Tap("startButton");
    // Waits for either end, so a defeat fails at once on the next line and not after the full
    // waiting time.
    PassUntil([this] { return ui.IsShowing(Screens::BattlerVictory) || ui.IsShowing(Screens::BattlerDefeat); });
    EXPECT_TRUE(ui.IsShowing(Screens::BattlerVictory));
}

TEST_F(BattlesTest, ABattleIsSetUpFoughtWonAndPaidAndTheNextOneWaits) {
    Open(Screens::BattleMapScreen);
    Tap("battlerStartButton");
    Pass(5);
    ASSERT_TRUE(ui.IsShowing(Screens::BattlerView));
    // Tapped with an empty team on purpose: no battle may come of it.
    Tap("startButton");
    EXPECT_EQ(Campaign().Battle(), nullptr) << "nobody goes there";
    Tap("autoFillButton");
    EXPECT_EQ(Campaign().Player().Amount(), BattlerController::BATTLE_MAX_UNITS_SIDE);
    // Five of the player's units and the single enemy of the first battle.
    EXPECT_EQ(Figures(), 6);

    const BigNumber nitra = Data(Currency::CardLevelResource)->Amount();
    Tap("startButton");
    PassUntil([this] { return ui.IsShowing(Screens::BattlerVictory); });
    EXPECT_EQ(BattlerMode::Get()->Index(), 1);
    EXPECT_GT(Data(Currency::CardLevelResource)->Amount(), nitra);
    // The fight may have run faster or been slowed; after it, time has to pass as usual.
    EXPECT_EQ(host.frame.TimeScale(), 1);
    EXPECT_TRUE(IsTold("battle_started"));
    EXPECT_TRUE(IsTold("battle_progress"));
    Tap("nextButton");
    Pass(5);
    // The next battle has been entered but waits for the player to confirm, with the old team
    // still chosen.
    EXPECT_EQ(Campaign().CurrentState(), BattleState::NotActive);
    EXPECT_EQ(Campaign().Player().Amount(), BattlerController::BATTLE_MAX_UNITS_SIDE) << "the team stays";
}

TEST_F(BattlesTest, DesignersCanLetAButtonLeadToABattle) {
    // The class is named as it was registered, and mode is set through the field that
    // LoadGameModeButton describes.
    Assets::Get().AddText("button.json5", R"({ Template: { ToBattle: {
        with: ["Button", { class: "LoadGameModeButton", mode: "Battler" }],
    } } })");
    SceneObject& button = Assets::Get().Find<Template>("ToBattle")->Instantiate();
    Pass();
    button.Get<Button>()->Click();
    Pass(5);
    EXPECT_TRUE(ui.IsShowing(Screens::BattlerView));
}

// The victory is booked before the boss has finished speaking. A restart during the dialogue may
// neither lose the reward nor bring it a second time.
TEST_F(BattlesTest, ABossIsBeatenAndPaidOnceWhetherOrNotThePlayerHearsHimOut) {
    // Strong enough that the boss surely isn't what this test fails on.
    for (const auto& hero : ServicesRegistry::Get<ICardCollection>()->All()) hero->UnlockAndSetLevel(60);
    int chests = 0;
    Lifetime life;
    Message::Receive<ChestObtainingAnalyticMessage>().Subscribe(life, [&] { ++chests; });
    for (const bool quits : {true, false}) {
        // Both rounds fight the same battle, index 19, and have to end at index 20.
        BattlerMode::Get()->SetCurrentBattleIndex(19);
        const BigNumber gems = Data(Currency::Gems)->Amount();
        Enter(BattlerMode::Get());
        Tap("autoFillButton");
        Tap("startButton");
        PassUntil([this] { return ui.IsShowing(Screens::Dialogue); });
        EXPECT_FALSE(ui.IsShowing(Screens::BattlerVictory));
        // The first round breaks off in the dialogue; the second taps through it. The comma makes
        // each check tap first and then look for the victory screen.
        if (quits) Restart();
        else PassUntil([this] { return Input::Get().Tap({540, 1000}), ui.IsShowing(Screens::BattlerVictory); });
        EXPECT_EQ(ui.IsShowing(Screens::BattlerVictory), !quits);
        EXPECT_EQ(BattlerMode::Get()->Index(), 20);
        // At least 20, as other gems may come along with them.
        EXPECT_GE(Data(Currency::Gems)->Amount().Get(), gems + BigNumber(20));
        // Reads the count and sets it back to 0, so the second round is counted by itself.
        EXPECT_EQ(std::exchange(chests, 0), 1);
    }
}

// The event has a card collection of its own. The campaign's map must go on reckoning with the
// heroes of the account, whose power was noted before.
TEST_F(BattlesTest, WhoPlansABattleDuringARunSeesTheHeroesWhoWillFight) {
    Open(Screens::BattleMapScreen);
    const std::string power = Text("ourPower");
    ui.HideUiElement(Screens::BattleMapScreen);
    EventsMode::Get()->CheatLoadEvent(2);
    Pass(10);
    // Makes sure that the collections do differ now; otherwise equal power would show nothing.
    ASSERT_NE(ServicesRegistry::Get<ICardCollection>(), ICardCollection::OfAccount());
    Open(Screens::BattleMapScreen);
    EXPECT_EQ(Text("ourPower"), power);
}

// A long press only explains. Letting go afterwards must not count as a tap, which would choose
// the hero.
TEST_F(BattlesTest, WhoHoldsACardReadsWhatTheHeroCanDoAndChoosesNobody) {
    Enter(BattlerMode::Get());
    const Vector2 card = Screen::Get().ToPixel(FindOnScreen("BattlerCardPanel")->Rect()->WorldRect().Center());
    // Pressed and not let go: the time that passes turns it into a long press.
    Input::Get().PointerDown(card);
    Pass(1);
    EXPECT_TRUE(ui.IsShowing<SkillInfoBubble>());
    EXPECT_TRUE(CanRead("Level 1")) << "and how well he can do it";
    Input::Get().PointerUp(card);
    Pass(1);
    EXPECT_FALSE(ui.IsShowing<SkillInfoBubble>());
    EXPECT_EQ(Campaign().Player().Amount(), 0);
    // A double click counts as one choice; if each click counted, the second would take the hero
    // out again. The single tap afterwards does just that.
    DoubleClick("BattlerCardPanel");
    EXPECT_EQ(Campaign().Player().Amount(), 1);
    Tap("BattlerCardPanel");
    EXPECT_EQ(Campaign().Player().Amount(), 0);
}

TEST_F(BattlesTest, AUnitsPanelTurnsOverForTheSkillThatItUses) {
    Enter(BattlerMode::Get());
    Campaign().SelectCard(Heroes::Digger);
    ASSERT_TRUE(Campaign().ConfirmSelection());
    Pass(2);
    // The picture of the skill can be found on the screen only while that side of the panel is
    // active.
    const auto isTurned = [] { return FindOnScreen("skillPicture") != nullptr; };
    EXPECT_FALSE(isTurned());
    // Fills everybody's energy, so the test needn't wait until the skill is ready.
    for (const auto& agent : Campaign().Agents()) agent->AddEnergy(BattlerAgent::AGENT_MAX_ENERGY);
    // The panel asks once per frame whether the skill can be used, so some frames have to pass
    // before the button takes a tap.
    Pass(0.1);
    Tap("skillButton");
    // With the panel's default times it stands turned over at 0.5 s, between 0.24 and 0.94 s. Two
    // seconds later it has long been back.
    Pass(0.5);
    EXPECT_TRUE(isTurned());
    Pass(2);
    EXPECT_FALSE(isTurned());
}

TEST_F(BattlesTest, WhoLosesHearsWhy) {
    // One hero of level 5 has no chance in battle 30, so the defeat is certain enough to wait for.
    BattlerMode::Get()->SetCurrentBattleIndex(30);
    Enter(BattlerMode::Get());
    Campaign().SelectCard(Heroes::Cook);
    ASSERT_TRUE(Campaign().ConfirmSelection());
    PassUntil([this] { return ui.IsShowing(Screens::BattlerDefeat); });
    // A defeat leaves the campaign where it was.
    EXPECT_EQ(BattlerMode::Get()->Index(), 30);
    // Five could have fought and one did. This advice comes before the one about weakness, though
    // that would be true too.
    EXPECT_TRUE(CanRead("4 more could have come along"));
    Tap("homeButton");
    Pass(5);
    EXPECT_TRUE(Game::IsIn<VirodaMode>());
}

// The defeat screen has to be there again, with a working button, when the windows opened from it
// are closed.
TEST_F(BattlesTest, WhoGoesShoppingAfterADefeatComesBackToIt) {
    BattlerMode::Get()->SetCurrentBattleIndex(30);
    Enter(BattlerMode::Get());
    Campaign().SelectCard(Heroes::Cook);
    ASSERT_TRUE(Campaign().ConfirmSelection());
    PassUntil([this] { return ui.IsShowing(Screens::BattlerDefeat); });
    Pass(2);
    // The way leads from the defeat to the heroes, to one of them, to his stars and on to the
    // store.
    for (const char* button : {"heroesButton", "agentPicture", "starLevelButton", "storeButton"}) Tap(button);
    Pass(1);
    ASSERT_TRUE(ui.IsShowing(Screens::Store));
    // One press of Escape must lead back to where the home button can be tapped.
    Input::Get().KeyDown(Key::Escape);
    Pass(1);
    Tap("homeButton");
    Pass(5);
    EXPECT_TRUE(Game::IsIn<VirodaMode>());
}

// At moment 0 the player leaves while still choosing; the others leave shortly after the start,
// while units may still be arriving, and in the fight.
TEST_F(BattlesTest, LeavingAtAnyMomentLeavesNothingBehind) {
    for (double moment : {0.0, 0.4, 1.5, 4.0}) {
        Enter(BattlerMode::Get());
        EXPECT_EQ(Campaign().CurrentState(), BattleState::NotActive);
        // The team is kept from one round to the next, and selecting a chosen hero would take him
        // out.
        if (!Campaign().IsChosen(Heroes::Cook)) Campaign().SelectCard(Heroes::Cook);
        // The cook and the only enemy of the first battle.
        EXPECT_EQ(Campaign().Agents().size(), 2u);
        if (moment > 0) Campaign().ConfirmSelection();
        Pass(moment);
        Enter(VirodaMode::Get());
        Pass(3);
        // Time, agents and the registered battle all have to be gone or reset, whatever the moment
        // was.
        EXPECT_EQ(host.frame.TimeScale(), 1) << moment;
        EXPECT_TRUE(Campaign().Agents().empty());
        EXPECT_EQ(ServicesRegistry::Get<IBattleController>(), nullptr);
    }
    // No round was fought to its end, so none may count as a victory.
    EXPECT_EQ(BattlerMode::Get()->Index(), 0);
}

// The player moves the city's camera before he leaves. On his return it must stand where it stood
// on arrival, not where he left it.
TEST_F(BattlesTest, AfterABattleTheCameraStandsAsOnEachArrival) {
    Pass(4);  // it comes nearer when a city opens
    const auto& camera = *ServicesRegistry::Get<ICameraController>();
    const Vector3 place = camera.Movement().Owner().Position();
    const float zoom = camera.Zoom().CurrentZoom();
    // Far enough from the noted place and zoom that a camera which simply stayed would fail below.
    camera.Movement().FocusOnWorldPoint({12, 0, -7});
    camera.Zoom().SetZoom(44);
    Pass(1);
    Enter(BattlerMode::Get());
    EXPECT_NE(ServicesRegistry::Get<ICameraController>(), &camera) << "a battle has its own";
    Tap("closeButton");
    Pass(5);
    // The very same camera is registered again, so its place can be compared with the one noted.
    EXPECT_EQ(ServicesRegistry::Get<ICameraController>(), &camera);
    EXPECT_LT(Distance(camera.Movement().Owner().Position(), place), 0.1f);
    EXPECT_NEAR(camera.Zoom().CurrentZoom(), zoom, 0.1f);
}

TEST_F(BattlesTest, ABattleWaitsForTheAnswerWhetherToLeaveIt) {
    // Escape first brings up the question and, pressed again, closes it, which counts as staying.
    const auto press = [this] {
        Input::Get().KeyDown(Key::Escape);
        Pass(0.5);
    };
    const auto fight = [this] {
        Enter(BattlerMode::Get());
        if (!Campaign().IsChosen(Heroes::Cook)) Campaign().SelectCard(Heroes::Cook);
        ASSERT_TRUE(Campaign().ConfirmSelection());
        Pass(2);
    };
    BattlerMode::Get()->SetCurrentBattleIndex(3);
    fight();
    // Twice, because the pause and the question have to work anew after the first answer.
    for (int i = 0; i < 2; ++i) {  // also the second time
        press();
        ASSERT_TRUE(ui.IsShowing(Screens::StylizableConfirmationScreen));
        EXPECT_EQ(host.frame.TimeScale(), 0);
        press();
        EXPECT_FALSE(ui.IsShowing(Screens::StylizableConfirmationScreen));
        // Only more than 0 is asked for, as a battle may run at a speed other than 1.
        EXPECT_GT(host.frame.TimeScale(), 0) << "it goes on";
    }
    Tap("closeButton");
    Tap("confirmButton");
    Pass(5);
    EXPECT_TRUE(Game::IsIn<VirodaMode>());

    BattlerMode::Get()->SetCurrentBattleIndex(30);
    // The cook alone loses this battle, which leads to the defeat screen. Escape there goes home
    // without a question.
    fight();
    PassUntil([this] { return ui.IsShowing(Screens::BattlerDefeat); });
    press();
    Pass(5);
    EXPECT_TRUE(Game::IsIn<VirodaMode>()) << "nothing is left to do on the field";

    // In the arena nothing has begun yet, so the close button leaves at once.
    Enter(AdventureMode::Get());
    Tap("closeButton");
    Pass(5);
    EXPECT_TRUE(Game::IsIn<VirodaMode>());
}

// Places 0 and 1 lie in one row, 4 and 5 in another. Swaps within a row are done, one across rows
// is refused and changes nothing.
TEST_F(BattlesTest, HeroesChangePlacesOnlyWithinTheirRow) {
    Enter(BattlerMode::Get());
    using Cards = ICharacterSelector::Cards;
    constexpr CardID None = CardID::None;
    BattlerController& selector = Campaign();
    for (CardID id : {Heroes::Wrenchgirl, Heroes::Digger, Heroes::Cook}) selector.SelectCard(id);
    EXPECT_EQ(selector.CharacterCards().Get(),
              (Cards{Heroes::Wrenchgirl, Heroes::Digger, None, None, Heroes::Cook, None}));
    // A copy of the list, kept so that the agents can be compared after the swaps.
    const auto agents = selector.Agents();
    const auto cook =
        std::ranges::find(agents, Heroes::Cook, [](const auto& agent) { return agent->Info().CardConfig.cardID; });
    ASSERT_NE(cook, agents.end());
    EXPECT_EQ((*cook)->Position().x, 0) << "whoever is alone in his row stands in its middle";
    // Both are in the front row and may change places; 0 and 4 lie in different rows.
    EXPECT_TRUE(selector.SwapCards(0, 1));
    EXPECT_FALSE(selector.SwapCards(0, 4));
    EXPECT_TRUE(selector.SwapCards(4, 5));
    // His place in the list is another now, but he is still alone in his row and so still in its
    // middle.
    EXPECT_EQ((*cook)->Position().x, 0);
    EXPECT_EQ(selector.CharacterCards().Get(),
              (Cards{Heroes::Digger, Heroes::Wrenchgirl, None, None, None, Heroes::Cook}));
    // Each agent from before is found exactly once afterwards, so swapping moves agents and
    // neither doubles nor replaces them.
    for (const auto& agent : agents)
        EXPECT_EQ(std::ranges::count(selector.Agents(), agent), 1) << "nobody is made anew";
    // Selecting a chosen hero takes him out again. Two heroes and one enemy remain, which makes
    // three figures.
    selector.SelectCard(Heroes::Digger);
    EXPECT_FALSE(selector.IsChosen(Heroes::Digger));
    Pass();
    EXPECT_EQ(Figures(), 3);
}

// ---- the arena ----

TEST_F(BattlesTest, AStageOfTheArenaIsPaidOnceWheneverThePlayerLeaves) {
    AdventureMode& mode = *AdventureMode::Get();
    Enter(&mode);
    for (CardID id : {Heroes::Wrenchgirl, Heroes::Digger, Heroes::Cook}) Arena().SelectCard(id);
    ASSERT_TRUE(Arena().ConfirmSelection());
    const BigNumber tickets = Data(Currency::ArenaTickets)->Amount();
    // Waits until the enemy has been hit, so the cook falls in a stage that is truly under way.
    PassUntil([&] { return Arena().EnemyHealthPercent() < 1; });
    for (const auto& agent : Arena().Agents()) {
        // So much damage that no health withstands it; the other two have to win without him.
        if (agent->Info().CardConfig.cardID == Heroes::Cook && agent->Side() == BattleSide::Player)
            agent->ReceiveDamage(1e9f, 1);
    }
    PassUntil([&] { return mode.IsSelectingReward(); });
    // Noted after the payment, to see below that coming back doesn't pay again.
    const BigNumber paid = Data(Currency::ArenaTickets)->Amount();
    EXPECT_GT(paid, tickets);

    // While everybody still looks at the chest.
    Enter(VirodaMode::Get());
    Enter(&mode);
    EXPECT_TRUE(ui.IsShowing(Screens::UnitRewardSelector));
    // The stage counts as finished only when a reward has been chosen, though its tickets are
    // already paid.
    EXPECT_EQ(mode.CurrentStageIndex(), 0);
    EXPECT_EQ(Data(Currency::ArenaTickets)->Amount(), paid);
    EXPECT_EQ(Arena().Player().Amount(), 3) << "who has fallen since the stage began is back";

    // Whoever was chosen is there, however soon the player leaves.
    Tap("power");  // explains itself, and chooses the card below it
    ASSERT_TRUE(ui.IsShowing<Bubble>());
    ui.GetActiveUiElement<Bubble>()->Hide();
    Pass(1);
    ASSERT_TRUE(TapOn("confirmButton"));
    // Hardly any time passes, so the player leaves long before the choice has been played out on
    // the screen.
    Pass(0.05);
    Enter(VirodaMode::Get());
    EXPECT_EQ(mode.CurrentStageIndex(), 1);
    // The three who began and the one just chosen.
    EXPECT_EQ(mode.Units().size(), 4u);
    Enter(&mode);
    EXPECT_EQ(mode.CurrentStageIndex(), 1);
    EXPECT_FALSE(mode.IsSelectingReward());
    EXPECT_EQ(Arena().Player().Amount(), 4);
    EXPECT_TRUE(IsTold("arena_level_finish"));
}

// The countdown may start only when every figure has reached its place.
TEST_F(BattlesTest, TheCountdownOfTheArenaBeginsWhenAllStand) {
    Enter(AdventureMode::Get());
    for (CardID id : {Heroes::Wrenchgirl, Heroes::Digger, Heroes::Cook}) Arena().SelectCard(id);
    const auto& field = *World::Get().Find<BattlerBehaviour>();
    bool isCounting = false;
    Lifetime life;
    Message::Receive<StartBattleTimerMessage>().Subscribe(life, [&](const auto&) {
        isCounting = true;
        // Checked inside the handler, at the very moment when the countdown starts; afterwards it
        // would prove nothing.
        EXPECT_TRUE(field.AllStand());
    });
    ASSERT_TRUE(Arena().ConfirmSelection());
    Pass(0.5);
    // Shows that the figures do need time to arrive, so the check in the handler isn't true from
    // the start.
    EXPECT_FALSE(field.AllStand()) << "they wait at the gate";
    PassUntil([&] { return isCounting; }, 10);
}

TEST_F(BattlesTest, AfterTheLastBattleThePlayerReadsWhatIsLeftToDo) {
    // One past the last battle, as after winning them all.
    BattlerMode::Get()->SetCurrentBattleIndex(BattlerMode::Get()->LastBattleIndex() + 1);
    Open(Screens::BattleMapScreen);
    EXPECT_EQ(Text("battleText"), "All beaten!");
    EXPECT_TRUE(CanRead("the arena has new rivals"));
    EXPECT_EQ(FindOnScreen("battlerStartButton"), nullptr);
    Open(Screens::BattlerOfflineScreen, {}, {.force = true});
    // There is no next victory, so nothing may be promised for it.
    EXPECT_FALSE(CanRead("after the next victory"));
}

// The bearer brings the flag, plants it and goes away without it.
TEST_F(BattlesTest, WhereNobodyFightsAFlagStaysInTheRing) {
    Enter(AdventureMode::Get());
    auto* ring = As<AdventureBehaviour>(World::Get().Find<AdventureBehaviour>());
    ASSERT_TRUE(ring && ring->agentWithFlag);
    const SceneObject& flag = *ring->agentWithFlag->flagTransform;
    // The task is kept so that it can be asked below whether it has come to its end within 12
    // seconds.
    const Task<> planting = ring->OnEmptyBattle({});
    Pass(12);
    EXPECT_TRUE(planting.IsDone());
    // The flag has changed its parent from the bearer to the ring; otherwise it would move off
    // with him.
    EXPECT_EQ(flag.Parent(), &ring->Owner());
    EXPECT_LT(Distance(flag.Position(), ring->Owner().Position()), 1);
    EXPECT_GT(Distance(ring->agentWithFlag->Owner().Position(), flag.Position()), 10) << "he has gone without it";
}

// Counts the skills that are under way at the same time. The peak is taken at each start, since
// only a start can raise it.
TEST_F(BattlesTest, HeroesShowTheirSkillsOneAfterTheOther) {
    int begun = 0, underWay = 0, most = 0;
    Lifetime watching;
    Message::Receive<SkillStartedMessage>().Subscribe(watching, [&] {
        ++begun;
        most = std::max(most, ++underWay);
    });
    Message::Receive<SkillFinishedMessage>().Subscribe(watching, [&] { --underWay; });
    Enter(AdventureMode::Get());
    for (CardID id : {Heroes::Digger, Heroes::GasDoctor}) Arena().SelectCard(id);
    ASSERT_TRUE(Arena().ConfirmSelection());
    PassUntil([this] { return ui.IsShowing(Screens::UnitRewardSelector); });
    // More than one skill must have begun, or a peak of 1 would be no proof of taking turns. A
    // count of 0 at the end shows that each start had its finish.
    EXPECT_GT(begun, 1);
    EXPECT_EQ(most, 1);
    EXPECT_EQ(underWay, 0);
}

// A skill that is cut short by the end of the battle must still report that it has finished.
TEST_F(BattlesTest, TheFieldIsBrightAgainWhenABattleEndsInTheMiddleOfASkill) {
    int underWay = 0;
    Lifetime watching;
    Message::Receive<SkillStartedMessage>().Subscribe(watching, [&] { ++underWay; });
    Message::Receive<SkillFinishedMessage>().Subscribe(watching, [&] { --underWay; });
    Enter(BattlerMode::Get());
    Campaign().SelectCard(Heroes::Digger);
    ASSERT_TRUE(Campaign().ConfirmSelection());
    Pass(2);
    for (const auto& agent : Campaign().Agents()) {
        // Started directly, so neither energy nor a tap is needed.
        if (agent->Side() == BattleSide::Player) agent->StartSkill({});
    }
    Pass(0.1);
    EXPECT_EQ(underWay, 1);
    for (const auto& agent : Campaign().Agents()) {
        // With all enemies gone the battle ends while the skill is still running.
        if (agent->Side() == BattleSide::Enemy) agent->ReceiveDamage(1e9f, 1);
    }
    Pass(0.5);
    EXPECT_EQ(underWay, 0);
}

// The numbers grow evenly with the angle, by 2.4 vertices per degree, with 12 left at an angle of
// 0: 90 gives 216 + 12 = 228, and 360 gives 864 + 12 = 876.
TEST(SkillAreas, TheirEdgesBelongToThem) {
    for (const auto [angle, vertices] : {std::pair{360.0f, 876u}, {90.0f, 228u}, {0.0f, 12u}}) {
        const auto mesh = MeshGenerator::Generate(angle, 0.025f);
        EXPECT_EQ(mesh.size(), vertices);
        // No vertex may lie outside the circle of radius 1; the small surplus allows for rounding.
        for (const auto& vertex : mesh) EXPECT_LE(vertex.place.Length(), 1.001f);
    }
}

// Resets the arena twice: in the middle of a fight, and while the player is choosing a reward.
TEST_F(BattlesTest, ANewPeriodEndsARunWherePlayersAreInTheMiddleOfIt) {
    Enter(AdventureMode::Get());
    Arena().SelectCard(Heroes::Cook);
    ASSERT_TRUE(Arena().ConfirmSelection());
    Pass(8);
    AdventureMode::Get()->ResetAdventure();
    Pass(1);
    EXPECT_TRUE(CanRead("everybody starts over")) << "he sees where his run has gone";
    Pass(2);
    // The field is cleared and time runs normally, so a new team can be chosen and sent in right
    // away.
    EXPECT_TRUE(Arena().Agents().empty());
    EXPECT_EQ(host.frame.TimeScale(), 1);
    for (CardID id : {Heroes::Digger, Heroes::GasDoctor}) Arena().SelectCard(id);
    EXPECT_TRUE(Arena().ConfirmSelection());
    PassUntil([this] { return ui.IsShowing(Screens::UnitRewardSelector); });
    AdventureMode::Get()->ResetAdventure();
    Pass(1);
    // The window belongs to the old run and has to close, or its choice would go into the new one.
    EXPECT_FALSE(ui.IsShowing(Screens::UnitRewardSelector)) << "nobody joins a run that is over";
}

TEST_F(BattlesTest, WhoLeavesTheArenaRightAfterAVictoryHasWon) {
    Enter(AdventureMode::Get());
    for (CardID id : {Heroes::Wrenchgirl, Heroes::Digger, Heroes::Cook}) Arena().SelectCard(id);
    ASSERT_TRUE(Arena().ConfirmSelection());
    const BigNumber before = Data(Currency::ArenaTickets)->Amount();
    // The tickets come at the moment of victory, before the choice of a reward appears.
    PassUntil([&] { return Data(Currency::ArenaTickets)->Amount() > before; });
    EXPECT_FALSE(ui.IsShowing(Screens::UnitRewardSelector)) << "everybody still cheers";
    const BigNumber won = Data(Currency::ArenaTickets)->Amount();
    // Breaks off between payment and choice. On returning, the choice must still be offered, but
    // the tickets not be paid again.
    Restart();
    Enter(AdventureMode::Get());
    PassUntil([this] { return ui.IsShowing(Screens::UnitRewardSelector); });
    EXPECT_EQ(Data(Currency::ArenaTickets)->Amount(), won);
}

TEST_F(BattlesTest, ARunInAnArenaThatHasBecomeShorterGoesOnWithItsLastStage) {
    Enter(AdventureMode::Get());
    for (CardID id : {Heroes::Wrenchgirl, Heroes::Digger, Heroes::Cook}) Arena().SelectCard(id);
    ASSERT_TRUE(Arena().ConfirmSelection());
    // The property can only be read from outside, so the const is cast away to put in a stage that
    // doesn't exist.
    const_cast<Property<int>&>(AdventureMode::Get()->CurrentStageIndex()) = 99;  // as an older game has saved it
    Restart();
    // After the restart the stage has been brought back to the last one there is, and the run can
    // be fought to an end.
    EXPECT_EQ(AdventureMode::Get()->CurrentStageNumber(), AdventureMode::Get()->MaxStages());
    Enter(AdventureMode::Get());
    PassUntil([] { return AdventureMode::Get()->CurrentState() != AdventureState::InProgress; });
}

TEST_F(BattlesTest, TheArenaStoreSellsSoMuchInEachPeriod) {
    ArenaStoreController& store = *ArenaStoreController::Get();
    const ExchangeEntry& entry = store.ExchangeEntries()[0];
    // Without tickets nothing is sold.
    EXPECT_FALSE(store.TryExchange(0));
    // Has to cover the whole limit, or the loop below would fail for lack of tickets.
    Give(Currency::ArenaTickets, 1000);
    const BigNumber before = Data(Currency::ArenaTickets)->Amount();
    EXPECT_TRUE(store.CanExchangeSomething());
    for (int i = 0; i < entry.limit; ++i) EXPECT_TRUE(store.TryExchange(0));
    EXPECT_FALSE(store.TryExchange(0));
    // The refused attempt after the last one allowed must not have cost anything.
    EXPECT_EQ((before - Data(Currency::ArenaTickets)->Amount()).AsInt(), entry.limit * entry.amountRequired);
    // Copied before the long sleep, because entry refers to the store as it was before and may not
    // outlast it.
    const int limit = entry.limit;
    // Eight days, longer than one period of the store.
    host.Sleep(8 * 24 * 3600);
    Pass(5);
    EXPECT_EQ(ArenaStoreController::Get()->ExchangesLeft(0), limit);
}

// ---- nobody waits for a player who is a program ----

struct Pilot : Mortal, IAutoPilot {
    // Reports each scenario as finished, so no tutorial waits for somebody to tap.
    ScenarioStatus ResolveTriggeredScenario(const Scenario&, const ScenarioStepsComponent&) override {
        return ScenarioStatus::Finished;
    }
};

TEST_F(BattlesTest, TheAutomatedPlayerFightsToTheEndAndComesHome) {
    Pilot pilot;
    // Declared after the pilot and so destroyed before it: the service is withdrawn while the
    // pilot still exists.
    Lifetime playing;
    ServicesRegistry::Register<IAutoPilot>(playing, pilot);
    Game::LoadGameMode(*BattlerMode::Get());
    Pass(2);
    // Nobody taps anything here; the screens have to choose, fight and go home by themselves.
    PassUntil([] { return Game::IsIn<VirodaMode>(); });
    EXPECT_EQ(BattlerMode::Get()->Index(), 1);
    Pass(5);
    Enter(AdventureMode::Get());
    // A run in the arena has several stages, so it gets ten times the usual waiting time.
    PassUntil([] { return Game::IsIn<VirodaMode>(); }, 1200);
    EXPECT_GE(AdventureMode::Get()->CurrentStageIndex(), 2);
    EXPECT_NE(AdventureMode::Get()->CurrentState(), AdventureState::InProgress);
}

TEST_F(BattlesTest, TheAutomatedPlayerTrainsHisFightersWithWhatHeIsFearedFor) {
    VirodaMode::Get()->CheatLoadCenter(1);
    Pass(5);
    // Twenty victories make the income flow, and the three hours of sleep let it gather.
    BattlerMode::Get()->SetCurrentBattleIndex(20);
    host.Sleep(3 * 3600);
    Pass(6);
    // Spends all that is there, so whatever raises a level below must come from the collected
    // income.
    Data(Currency::CardLevelResource)
        ->Spend(Data(Currency::CardLevelResource)->Amount(), CurrencySpendContext::Ignore());
    // Performs only the action for battles, up to 40 times; the others fail the condition at once
    // and are left out.
    for (const auto& action : Assets::Get().Find<AutopilotConfig>("PatientPlayer")->CreateStates()) {
        for (int tick = 0; action->Name() == "FightBattle" && tick < 40; ++tick) action->Perform();
    }
    // The gathered income has been fetched, and the digger has been trained above his level 5.
    EXPECT_EQ(BattlerMode::Get()->GetEntity().GetExistingController<BattlerOfflineController>()->Income(), 0);
    EXPECT_GT(Hero(Heroes::Digger).Level(), 5);
}

// ---- what victories bring ----

TEST_F(BattlesTest, VictoriesBringSomethingUpToALimit) {
    // Fetched anew at each call, since sleeping loads the game again and brings another
    // controller.
    auto income = [] { return BattlerMode::Get()->GetEntity().GetExistingController<BattlerOfflineController>(); };
    // Without a victory there is no income.
    EXPECT_FALSE(income()->Active());
    BattlerMode::Get()->SetCurrentBattleIndex(1);
    ASSERT_TRUE(income()->Active());
    host.Sleep(3 * 3600);
    Pass(6);
    BattlerOfflineController& offline = *income();  // of the game that was loaded on waking up
    // Three hours are 180 minutes, but no more than 120 are paid, so the store is full.
    const BigNumber whole = offline.IncomePerMinute(1) * 120;
    EXPECT_EQ(offline.Income(), whole);
    EXPECT_TRUE(offline.IsFull());
    const BigNumber before = Data(Currency::CardLevelResource)->Amount();
    offline.Collect(true);
    // Collecting with true brings half as much again: a store of 100 pays 150. The tolerance
    // allows for rounding in the conversion.
    EXPECT_NEAR((Data(Currency::CardLevelResource)->Amount() - before).AsFloat(), whole.AsFloat() * 1.5f, 0.1f);
    EXPECT_EQ(offline.Income(), 0);
}

}  // namespace dawn
