/*
 * Plays runs of the event from the home city to the final reward and on to the next run, and
 * checks currencies, statuses and what the screens show. The fixture loads a home city, then the
 * tests move with Begin, GoTo and GoHome, earn milestones with Earn, and let hours go by with
 * ComeBackAfter. Services and skins are asked for through global lookups whose answer depends on
 * where the player is, so the same call before and after a move is often the very thing compared.
 * Many expected numbers rest on the event's settings and must change with them. The last test
 * needs no game and checks plain calculations.
 */
#include "engine/content/Assets.h"
#include "framework/clock/IntradayTimeController.h"
#include "framework/core/TypeAlias.h"
#include "framework/purchases/InAppStore.h"
#include "framework/time/ServerTimeController.h"
#include "game/app/tests/EventCityTest.h"
#include "game/cards/interface/HeroesTest.h"
#include "game/events/EventScreenIds.h"
#include "game/modules/ConstructionController.h"
#include "game/modules/ModuleProperty.h"
#include "game/modules/Places.h"
#include "game/modules/WorkModule.h"
#include "game/quests/QuestsController.h"
#include "game/roguelite/ResourceTierReward.h"
#include "game/roguelite/RogueliteEvent.h"
#include "game/roguelite/RogueliteScreenIds.h"
#include "game/screens/events/EventHub.h"
#include "game/screens/roguelite/RogueliteCity.h"
#include "game/screens/roguelite/RogueliteDraw.h"
#include "game/survivors/AgentsController.h"

namespace dawn {

// In the city from where one can go down to the sea floor.
class RogueliteTest : public EventCityTest {
protected:
    RogueliteTest() {
        // The level comes from the event's own settings, so the fixture follows when they change.
        VirodaMode::Get()->CheatLoadCenter(Run().Settings().minCenterLevel);
        Pass(10);
    }
    // Looked up on each call and not kept, so it fits whatever controller is there after
    // ComeBackAfter.
    static RogueliteEventController& Run() { return *RogueliteEventController::Get(); }
    static BigNumber Have(Currency currency) {
        // A currency without a store counts as zero. The result is a copy, so an amount noted
        // earlier stays as it was when the store changes.
        return Data(currency) ? Data(currency)->Amount().Get() : BigNumber::Zero;
    }
    void Begin(int difficulty = 0) {
        // Forces the status, so a test needn't wait for the days of runs. The difficulty has to be
        // chosen before GoTo enters the city.
        Run().ApplyStatus(EventStatus::ReadyToStart);
        Run().SetDifficulty(difficulty);
        GoTo(Run());
    }
    // A hall with people who work there: the higher its level, the more milestones are reached.
    void Earn(RefContext place, int level) {
        ModuleController& hall = Module(place);
        hall.SetLevel(6);
        for (int i = 0; i < 2; ++i) Data(Currency::EventCash)->Add(BigNumber(1, 5));
        // Ends at the level asked for or at the first upgrade that fails, so the level is an upper
        // bound. Tests that need a certain result check the milestones afterwards.
        while (hall.Properties()[1]->Level() < level && hall.Properties()[1]->TryUpgrade()) {}
        // The cast to a reference throws for a module where nobody works, which ends the test at
        // once.
        auto& work = dynamic_cast<WorkModuleController&>(hall);
        Pass(5);
        // Goes on until the hall takes nobody else or an assignment fails.
        while (work.IsAssignAvailable() && AgentsController::Current()->TryToAssignTo(work)) {}
        Pass(2);
    }
};

TEST_F(RogueliteTest, ARunThatEndsWhileTheGameIsClosedPaysOnceAndLeavesNothing) {
    // Kept only to compare addresses: the run has a collection of its own, and at home this same
    // one must be back.
    const ICardCollection* heroes = ServicesRegistry::Get<ICardCollection>();
    const float time = Module(Places::Module_Resource_1).ConstructionTime();
    Begin();
    EXPECT_NE(ServicesRegistry::Get<ICardCollection>(), heroes);
    Earn(Places::Module_Resource_1, 25);
    const int reached = Run().CompletedMilestonesCount();
    // With no milestones reached, the claims below would prove nothing.
    ASSERT_GE(reached, 3);
    const auto found = RewardInfo::AbsoluteResource(Currency::CardStarLevelResource, 7, false).CreateReward();
    ASSERT_TRUE(Run().AddExtraReward(*found));
    const BigNumber loot = Have(Currency::RogueliteCash), wheels = Have(Currency::CardStarLevelResource);
    Run().ClaimReached();
    // The second claim is the point: if it paid again, the difference below would be 14 and not 7.
    Run().ClaimReached();
    EXPECT_GT(Have(Currency::RogueliteCash), loot);
    EXPECT_EQ((Have(Currency::CardStarLevelResource) - wheels).AsInt(), 7) << "what was found is paid once";
    const BigNumber claimed = Have(Currency::RogueliteCash);

    GoHome();
    EXPECT_EQ(ServicesRegistry::Get<ICardCollection>(), heroes);
    EXPECT_EQ(Module(Places::Module_Resource_1).ConstructionTime(), time);
    // The run ends during these hours by its own clock; no status is forced here.
    ComeBackAfter(TimeSpan::FromHours(3));
    ASSERT_EQ(Run().Status(), EventStatus::WaitingForComplete);
    EXPECT_EQ(Run().CompletedMilestonesCount(), reached) << "nobody works there any more, but they did";
    EXPECT_TRUE(IsTold("rogue_deployment_ends"));
    Run().ClaimReached();
    EXPECT_EQ(Have(Currency::RogueliteCash), claimed) << "all was taken before";
    EXPECT_EQ(Run().Status(), EventStatus::Scheduled) << "the next one waits for the raft";
    // Once all is claimed, the dimension of the event must hold no city any more.
    EXPECT_FALSE(DimensionsUtility::GetDimension(Run().EventDimension())
                     .GetEntitiesByType(TypeNamed("CenterController"))
                     .size());

    // The raft takes hours, over a restart, and comes once.
    ASSERT_EQ(Run().FinalReward().FinalRewardStatus(), FinalRewardControllerStatus::WaitTimer);
    ComeBackAfter(TimeSpan::FromHours(10));
    ASSERT_EQ(Run().FinalReward().FinalRewardStatus(), FinalRewardControllerStatus::NeedClaim);
    Open(Screens::RogueliteMapScreen, {}, {.force = true});
    Pass();
    ASSERT_TRUE(ui.IsShowing(Screens::RogueliteFinalRewardPopup)) << "by itself";
    // The popup alone pays nothing; the money comes with the tap.
    EXPECT_EQ(Have(Currency::RogueliteCash), claimed);
    Tap("claimButton");
    const BigNumber paid = Have(Currency::RogueliteCash);
    EXPECT_GT(paid, claimed);
    EXPECT_GT(Have(Currency::RogueliteSkillResource), 0);
    // A second claim gives an empty list, and the restart after it shows that the saved state
    // agrees.
    EXPECT_TRUE(Run().ClaimFinalRewards(0).empty());
    ComeBackAfter(TimeSpan::FromMinutes(5));
    EXPECT_EQ(Have(Currency::RogueliteCash), paid);
    EXPECT_EQ(Run().FinalReward().FinalRewardStatus(), FinalRewardControllerStatus::Empty);
}

TEST_F(RogueliteTest, BetweenTheDaysOfRunsTheListOfEventsLeadsToTheLastOne) {
    Module(Run().Settings().requiredBuiltModule).SetLevel(1);
    // Comes back one hour before the window closes. The 70 minutes further down then lead about
    // ten minutes past its end, while the run that began inside it still goes on.
    ComeBackAfter(Run().GetCycleTime().Finish - TimeSystem::Get().DateTimeNow() - TimeSpan::FromHours(1));
    Begin();
    GoHome();
    ComeBackAfter(TimeSpan::FromMinutes(70));
    ASSERT_FALSE(Run().GetCycleTime().Active);
    EXPECT_FALSE(Find("EbbButton")) << "it is there on the days of runs";
    for (const EventHubElemPanel* panel :
         dynamic_cast<EventsHubScreen*>(Open(Screens::EventHubScreen))->eventsLayout->Panels()) {
        // The hub lists other events too; only the panel of this one matters.
        if (panel->Context().Get<BaseEventController>() != &Run()) continue;
        // find gives 0 only if the text begins with these words.
        EXPECT_EQ(panel->cycleTimerPanel->timeText->Text().find("Ends in"), 0u) << "he is still down there";
    }
    ui.HideUiElement(Screens::EventHubScreen);
    ComeBackAfter(TimeSpan::FromHours(2));
    Run().ClaimReached();
    ASSERT_EQ(Run().FinalReward().FinalRewardStatus(), FinalRewardControllerStatus::WaitTimer);
    Open(Screens::RogueliteMapScreen, {}, {.force = true});
    EXPECT_TRUE(CanRead("High water")) << "the next run doesn't wait for the raft, but for its days";
    EXPECT_FALSE(Run().HasAlertIndicator());
    // Long enough for the raft. The status stays Scheduled and the button of the event is still
    // missing, so the alert can only be about the reward.
    ComeBackAfter(TimeSpan::FromHours(12));
    ASSERT_EQ(Run().Status(), EventStatus::Scheduled);
    EXPECT_TRUE(Run().HasAlertIndicator());
    EXPECT_FALSE(Find("EbbButton"));
    Open(Screens::EventHubScreen);
    Tap("EbbHubButton");
    Pass(2);
    EXPECT_TRUE(ui.IsShowing(Screens::RogueliteFinalRewardPopup)) << "the raft is there";
}

TEST_F(RogueliteTest, AfterAClockThatWasADayAheadTheNextRunStillWaitsForTheRaftOnly) {
    const auto setClock = [this](DateTime time) {
        // The clock must go on from the time that was set, so it adds the real seconds since then.
        // Server time is set to the same moment, or the two would disagree.
        host.device.utcTime = [time, since = RealTime::Now()] {
            return time + TimeSpan::FromSeconds(RealTime::Now() - since);
        };
        ServicesRegistry::Get<ServerTimeController>()->SetTime(time);
        ComeBackAfter(TimeSpan::FromSeconds(1));
    };
    const DateTime now = TimeSystem::Get().DateTimeNow();
    const DateTime opening = Run().GetEntity().Settings<EventTimeSettings>().NextWindow(now, true).start;
    // 36 hours after the opening is a day and a half on. The claim then comes at about 39 hours,
    // and the clock goes back to 16, some 23 hours earlier.
    setClock(opening + TimeSpan::FromHours(36));
    Begin();
    GoHome();
    ComeBackAfter(TimeSpan::FromHours(3));
    Run().ClaimReached();
    ASSERT_EQ(Run().Status(), EventStatus::Scheduled);
    setClock(opening + TimeSpan::FromHours(16));
    ASSERT_EQ(Run().Status(), EventStatus::Scheduled);
    // A date kept from the wrong clock would put the next run about a day further off. The
    // tolerance of 0.1 allows six minutes for the steps in between.
    EXPECT_NEAR(Run().TimeLeft().TotalHours(), 5, 0.1);
}

TEST_F(RogueliteTest, ItSaysWhichOfSeveralBuildingsItWaitsFor) {
    // The expected name is read from the module in the settings, so another choice there needs no
    // change here.
    EXPECT_EQ(Run().LockedBy(), Module(Run().Settings().requiredBuiltModule).Name());
}

TEST_F(RogueliteTest, EnoughMilestonesEndARunAtOnceAndOpenTheNextDifficultyWithItsReward) {
    EXPECT_FALSE(Run().IsAvailable(1));
    Begin();
    // Aims far higher than the 25 of other tests, because here the milestones must suffice to
    // complete the difficulty.
    Earn(Places::Module_Resource_6, 60);
    ASSERT_GE(Run().MilestonesCompleted(), Run().CurrentDifficulty().milestonesCountForCompletion);
    // No hours have gone by: the milestones alone have ended the run.
    ASSERT_EQ(Run().Status(), EventStatus::WaitingForComplete);
    GoHome();
    EXPECT_EQ(Run().LatestCompletedDifficultyIndex(), 0);
    EXPECT_EQ(Run().FinalReward().CurrentReward()->type, FinalRewardType::Gold);
    ASSERT_TRUE(ui.IsShowing(Screens::RogueliteDifficultyPopup)) << "what was earned can't be missed";
    Tap("claimButton");
    EXPECT_EQ(Run().EventsCompleted(), 1);
    // Completing the difficulty isn't enough. The next one opens only when the final reward is
    // claimed, and the one after it stays shut.
    EXPECT_FALSE(Run().IsAvailable(1));
    ComeBackAfter(TimeSpan::FromHours(10));
    Run().ClaimFinalRewards(0);
    EXPECT_TRUE(Run().IsAvailable(1));
    EXPECT_FALSE(Run().IsAvailable(2));
}

TEST_F(RogueliteTest, AHallThatIsFinishedWhileTheGameIsClosedCountsOnce) {
    // Looks the quest up each time, since the tests leave the city and restart between the checks.
    // It can be null, hence the ASSERT before its first use.
    const auto halls = [] {
        return QuestsController::Current()->Quests().GetQuest(
            [](const Quest& quest) { return quest.Info().Name() == "Ebb_MoreHalls"; });
    };
    Begin();
    // Gets the present quests out of the way; the one about halls must be there after going home
    // and back.
    QuestsController::Current()->CompleteAll();
    GoHome();
    GoTo(Run());
    ASSERT_TRUE(halls());
    ConstructionController::Get().StartConstruction(Module(Places::Module_Resource_1));
    // The first visit finds the hall finished in the meantime. The second shows that coming back
    // again leaves the count at 1.
    for (int visit = 0; visit < 2; ++visit) {
        ComeBackAfter(TimeSpan::FromMinutes(30));
        GoTo(Run());
        EXPECT_EQ(halls()->CurrentValue()->AsInt(), 1);
    }
}

TEST_F(RogueliteTest, ItsMapPromisesWhatARunCanBring) {
    // As many milestones as the run needs for completion: none may lie beyond its end, and none
    // may be lacking.
    for (const DifficultyInfo& difficulty : Run().Difficulties())
        EXPECT_EQ(std::ssize(difficulty.milestones), difficulty.milestonesCountForCompletion);
    Open(Screens::RogueliteMapScreen, {}, {.force = true});
    // One text for each difficulty in turn, written as the screen shows it, with the separator.
    for (const char* loot : {"262", "983", "3,800"}) {
        EXPECT_TRUE(CanRead(loot)) << loot;
        Tap("nextButton");
    }
}

TEST_F(RogueliteTest, WhoBeganARunSeesItThroughWhoeverJoinsAtHome) {
    // Finds the hero through the manager of a hall, so it answers with whoever holds that place in
    // the present run.
    const auto heroOfTheRun = [] {
        return ServicesRegistry::Get<ICardCollection>()->GetCard(Run().GetModuleManager(Places::Module_Resource_1));
    };
    Begin();
    const CardID guest = heroOfTheRun()->ID();
    // Digger must not be in the run yet, or his joining at home later would show nothing.
    ASSERT_NE(guest, Heroes::Digger);
    heroOfTheRun()->UnlockAndSetLevel(7);
    GoHome();
    // He joins the account while the run is under way. The run must keep its guest and the guest's
    // level 7.
    ICardCollection::OfAccount()->GetCard(Heroes::Digger)->UnlockAndSetLevel(3);
    ComeBackAfter(TimeSpan::FromMinutes(1));
    GoTo(Run());
    EXPECT_EQ(heroOfTheRun()->ID(), guest);
    EXPECT_EQ(heroOfTheRun()->Level(), 7);

    GoHome();
    // Ends the run early, so that the next Begin chooses its heroes anew from the account.
    Run().InterruptEvent(false);
    Begin();
    EXPECT_EQ(heroOfTheRun()->ID(), Heroes::Digger) << "the next one is his";
    EXPECT_EQ(heroOfTheRun()->Level(), 3);

    // Level 9 is reached in the run only; the next one must start from the account's level 3
    // again.
    heroOfTheRun()->UnlockAndSetLevel(9);
    GoHome();
    Run().InterruptEvent(false);
    Begin();
    EXPECT_EQ(heroOfTheRun()->Level(), 3) << "what he learnt out there stays there";
}

TEST_F(RogueliteTest, RulesAndTechnologiesCountInTheCityOfTheRunOnly) {
    TechnologyController& salt = *Run().TechnologyController().Find(TechnologyType::ModuleA1);
    TechnologyController& keys = *Run().TechnologyController().Find(TechnologyType::ResourceGamble);
    // Checked before any RogueliteCash is given, so only the price can make the difference two
    // lines on.
    EXPECT_FALSE(salt.CanUpgrade());
    Give(Currency::RogueliteCash, 1000);
    EXPECT_TRUE(salt.CanUpgrade());
    // LevelUp doesn't take the price, so the cash sets no limit here. Two steps and one more make
    // the three points.
    for (int i = 0; i < 2; ++i) salt.LevelUp();
    keys.LevelUp();
    EXPECT_EQ(Run().TechnologyController().TotalTechnologyPoints(), 3);

    // Difficulty 1 is closed at first and has to be unlocked before Begin can choose it.
    Run().CheatUnlockDifficulties();
    Begin(1);
    // Two levels learnt give this start level and a limit of 3. The third, learnt inside the city,
    // must raise the limit to 4 without entering again.
    EXPECT_EQ(Module(Places::Module_Resource_1).Level(), 2);
    EXPECT_EQ(Module(Places::Module_Resource_1).MaxLevel(), 3);
    salt.LevelUp();
    EXPECT_EQ(Module(Places::Module_Resource_1).MaxLevel(), 4) << "at once";
    EXPECT_EQ(Have(Currency::EventChipResource).AsInt(), 8)
        << "two that all have, two of the technology, four of the rules";
    EXPECT_EQ(Module(Places::Module_Resource_2).ConstructionTime(), 1) << "on firm ground";
    const auto& prices = *ServicesRegistry::Get<IBalanceModifierService>();
    // The rules of this difficulty make modules dearer in EventCash by 1.6, while the same price
    // in the building resource stays at 100.
    EXPECT_FLOAT_EQ(prices.ModifyModuleCost(SingleCurrencyInstance(Currency::EventCash, 100)).amount.AsFloat(), 160);
    EXPECT_FLOAT_EQ(
        prices.ModifyModuleCost(SingleCurrencyInstance(Currency::RogueliteBuildingResource, 100)).amount.AsFloat(),
        100);
    // One rule raises production and another lowers it: 10 becomes 16 for one resource and 6 for
    // the other.
    EXPECT_FLOAT_EQ(prices.GetProductionAmount(10, Currency::CenterResource4, Places::Module_Resource_4).AsFloat(), 16);
    EXPECT_FLOAT_EQ(prices.GetProductionAmount(10, Currency::CenterResource3, Places::Module_Resource_3).AsFloat(), 6);
    auto& clock = ICenter::Current()->TimeController();
    // Probes both sides of the slow hours: 11 and 16 are within them, 8 and 17 outside. At 11 a
    // time of 10 becomes 13.
    for (const auto& [hour, factor] : {std::pair{8, 1.0f}, {11, 1.3f}, {16, 1.3f}, {17, 1.0f}}) {
        clock.SetCenterDateTime(DateTime(2024, 1, 2, hour, 0));
        EXPECT_FLOAT_EQ(prices.GetProductionTime(10, Currency::CenterResource1, Places::Module_Resource_1), 10 * factor)
            << hour;
    }
    GoHome();
    // Asked at home again, where the rules of the run must no longer touch a price.
    EXPECT_FLOAT_EQ(ServicesRegistry::Get<IBalanceModifierService>()
                        ->ModifyHeroUpgradeCost({Currency::CardLevelResource, 100})
                        .amount.AsFloat(),
                    100);
}

TEST_F(RogueliteTest, ItsKeysLookLikeKeysThereAndOnItsMapOnly) {
    // Read before the map opens, since the skin of the same currency depends on what is showing.
    const std::string chips = Skin(Currency::EventChipResource)->Name();
    Open(Screens::RogueliteMapScreen, {}, {.force = true});
    const std::string keys = Skin(Currency::EventChipResource)->Name();
    EXPECT_NE(keys, chips);
    ui.HideUiElement(Screens::RogueliteMapScreen);
    // The skin is expected back only after the game has run on for a moment.
    Pass();
    EXPECT_EQ(Skin(Currency::EventChipResource)->Name(), chips);
    Begin();
    EXPECT_EQ(Skin(Currency::EventChipResource)->Name(), keys);
}

TEST_F(RogueliteTest, AtHomeAllIsClaimedButItsKeysWhichSayWhereTheyWait) {
    Begin();
    Earn(Places::Module_Resource_1, 25);
    GoHome();
    // The run must still be going on: this is about claiming midway, not at its end.
    ASSERT_EQ(Run().Status(), EventStatus::Active);
    Open(Screens::RogueliteDifficultyPopup, 0, {.force = true});
    const BigNumber loot = Have(Currency::RogueliteCash);
    Tap("claimButton");
    EXPECT_GT(Have(Currency::RogueliteCash), loot);
    EXPECT_FALSE(Find("claimButton")) << "it would give nothing";
    EXPECT_TRUE(CanRead("Your keys are waiting"));
}

TEST_F(RogueliteTest, WhoGetsASkillSeesItAtOnce) {
    Begin();
    Open(Screens::RogueliteEventSkillsScreen);
    const std::string before = Text("skillCount");
    // The screen stays open during this. Its text has to follow the change without being opened
    // again.
    ServicesRegistry::Get<IEventSkillController>()->Skills()[0]->LevelUp(3);
    Pass();
    EXPECT_NE(Text("skillCount"), before);
}

TEST_F(RogueliteTest, BooksTeachWhatCardsTeachAndSomeRulesMakeItCheaper) {
    Begin();
    const auto& skills = ServicesRegistry::Get<IEventSkillController>()->Skills();
    // The two prices side by side show that the discount counts for some skills and not for
    // others.
    EXPECT_EQ(skills[0]->LevelUpCost().amount.AsInt(), 1) << "old salts talk";
    EXPECT_EQ(skills[1]->LevelUpCost().amount.AsInt(), 2);
    const BigNumber books = Have(Currency::EventSkillResource);
    // Noted at level 0, to be compared with the text at level 1: both describe the first level.
    const std::string promised = skills[0]->Description();
    Open(Screens::RogueliteEventSkillsScreen);
    Tap("upgradeButton");
    EXPECT_EQ(skills[0]->Level(), 1);
    EXPECT_EQ(skills[0]->Description(), promised) << "before it is learnt, one reads what its first level brings";
    EXPECT_EQ((books - Have(Currency::EventSkillResource)).AsInt(), 1);
    Pass();
    EXPECT_TRUE(CanRead("Income: ×1.2"));
}

TEST_F(RogueliteTest, ASkillAtItsLastLevelIsNotSoldAndPromisesNoMore) {
    Begin();
    RogueliteSkillStore& store = Run().SkillStore();
    // Finds the first item on sale that holds something to learn and would still bring something.
    // It searches afresh on each call because Refresh deals new goods.
    const auto findLevels = [&store] {
        return std::ranges::find_if(store.All(), [](const auto& item) {
            const RewardInfo& reward = item->settings.reward;
            return reward.item && !reward.CreateReward()->Brings().IsNothing();
        });
    };
    while (findLevels() == store.All().end()) store.Refresh();
    const auto item = *findLevels();
    const auto& config = dynamic_cast<const EventSkillConfig&>(*item->settings.reward.item);
    SkillController& skill = *ServicesRegistry::Get<IEventSkillController>()->GetSkill(config.skillType);
    // Far more than any step here needs, so that a refusal can only come from the level.
    Give(Currency::RogueliteSkillResource, 100'000);
    const auto& screen = *As<EventRogueliteSkillsScreen>(Open(Screens::RogueliteEventSkillsScreen));
    // Finds the panel by the position of its item, which holds as long as panels and goods have
    // the same order.
    const RogueliteSkillStorePanel& panel = *screen.store->Panels().at(findLevels() - store.All().begin());
    // Leaves one level to learn: with a maxLevel of 10, nine steps are taken.
    skill.LevelUp(config.maxLevel - 1);
    EXPECT_EQ(panel.limitText->Text(), "Levels left to learn: 1");
    // Three further levels are promised as just one, since no more are left.
    EXPECT_EQ(skill.DescriptionProgress(3), skill.DescriptionProgress(1));
    skill.LevelUp(1);
    EXPECT_EQ(panel.limitText->Text(), "Nothing left to learn");
    EXPECT_EQ(skill.DescriptionProgress(1), skill.Description());
    // The purchase must fail before it takes anything; the amount below is unchanged.
    EXPECT_FALSE(store.TryPurchase(item));
    EXPECT_EQ(Have(Currency::RogueliteSkillResource), 100'000);
}

TEST_F(RogueliteTest, QuickHandsHelpAtOnceInHallsThatAreOpen) {
    Begin();
    const auto& hall = dynamic_cast<const WorkModuleController&>(Module(Places::Module_Resource_1));
    const float before = hall.TemporaryProductionTime();
    ServicesRegistry::Get<IEventSkillController>()->GetSkill(SkillType::ProductionTimeT1)->LevelUp(5);
    // Five levels take off a fifth: 50 seconds would become 40. The hall was open before the skill
    // was learnt and must not need opening again.
    EXPECT_NEAR(hall.TemporaryProductionTime(), before * 0.8f, 0.01f);
}

TEST_F(RogueliteTest, EachCardHasARewardHoweverMuchIsKnown) {
    Begin();
    RogueliteGamblingController& chest = Run().GamblingController();
    // The weights without any technology, checked before the loop below changes the modifiers.
    EXPECT_EQ(chest.GetRarityWeights(EGamblingRewardGroup::Skills, 5), (std::vector<float>{35, 25, 15, 10, 5}));
    chest.Play();
    const auto useKey = QuestsController::Current()->Quests().GetQuest(
        [](const Quest& quest) { return quest.Info().Name() == "Ebb_Key"; });
    EXPECT_EQ(useKey->State(), QuestState::AwaitingForClaim);
    // 0 leaves the weights alone, while 1000 is far more than common cards can give away, so none
    // of them may turn up then.
    for (int modifier : {0, 8, 1000}) {
        for (auto group : {EGamblingRewardGroup::Skills, EGamblingRewardGroup::Resources})
            chest.SetGambleTechnologyRollModifier(group, modifier);
        // The draw is random, so it is repeated for each modifier to give rare cards a chance to
        // appear.
        for (int draws = 0; draws < 100; ++draws) {
            const RogueliteGamblingResult cards = chest.GetRewardsPool();
            ASSERT_EQ(cards.size(), 3u);
            for (const auto& card : cards) {
                EXPECT_FALSE(card.analyticsId.empty());
                EXPECT_NE(card.analyticsId.substr(0, 10), "cash_c2_1") << "of a hall that isn't built";
                if (modifier == 1000) EXPECT_NE(card.rarity, EGamblingRewardRarity::Common);
            }
        }
    }
}

TEST_F(RogueliteTest, OneCardIsTakenOnceAllHaveLeftTheChest) {
    Begin();
    // Makes sure that there is a key to pay for the draw.
    Data(Currency::EventChipResource)->Add(1);
    Open(Screens::EventGamblingScreen);
    Tap("priceButton");
    Pass(1);
    // One second after paying the cards are still on their way, and the tap must choose nothing.
    // Two seconds later the same button works.
    TapOn("pickButton");
    EXPECT_FALSE(IsTold("rogue_gamble_game")) << "they are still in it";
    Pass(2);
    Tap("pickButton");
    EXPECT_TRUE(IsTold("rogue_gamble_game"));
    EXPECT_FALSE(Find("pickButton")) << "the sea keeps the others";
}

TEST_F(RogueliteTest, CardsThatWerePaidForWaitForWhoeverLeavesThem) {
    Begin();
    Data(Currency::EventChipResource)->Add(1);
    Open(Screens::EventGamblingScreen);
    Tap("priceButton");
    // Leaves after paying and before choosing, the moment at which the cards could get lost.
    ui.HideUiElement(Screens::EventGamblingScreen);
    // Noted after the payment, so that equal amounts at the end mean that nothing was paid twice
    // or given back.
    const BigNumber keys = Have(Currency::EventChipResource);
    ComeBackAfter(TimeSpan::FromMinutes(1));
    GoTo(Run());
    Open(Screens::EventGamblingScreen);
    EXPECT_EQ(Run().GamblingController().OnTable().size(), 3u);
    Tap("pickButton");
    EXPECT_TRUE(IsTold("rogue_gamble_game"));
    EXPECT_EQ(Have(Currency::EventChipResource), keys);
    EXPECT_TRUE(Run().GamblingController().OnTable().empty());
}

TEST_F(RogueliteTest, TheChestDealsOnlyWhatHelpsNow) {
    Begin();
    auto& skills = *ServicesRegistry::Get<IEventSkillController>();
    // As many levels as the skill could need, so that a card for it would have nothing more to
    // teach.
    skills.GetSkill(SkillType::LevelResourceIncome)->LevelUp(100);
    const auto dealt = [] {
        // Gathers the names from 300 draws. A card that never shows up in so many is taken as not
        // dealt, which is very likely but not certain.
        std::set<std::string> names;
        for (int i = 0; i < 300; ++i) {
            for (const auto& card : Run().GamblingController().GetRewardsPool()) {
                // Gives null for a reward without an asset, and such cards are left out.
                const Asset* asset = dynamic_cast<const Asset*>(card.reward.item.Get());
                if (asset) names.insert(asset->Name());
            }
        }
        return names;
    };
    EXPECT_TRUE(dealt().contains("EbbHands1"));
    for (const char* useless : {"EbbStars", "EbbHands2", "EbbT2_1", "EbbHands3", "EbbT3_1", "EbbCashB2"})
        EXPECT_FALSE(dealt().contains(useless)) << useless;
    // Opening this hall makes three of the useless cards useful. The game goes on in the same run,
    // so the chest must judge anew at each draw.
    Module(Places::Module_Resource_5).SetLevel(1);
    for (const char* useful : {"EbbHands2", "EbbT2_1", "EbbCashB2"}) EXPECT_TRUE(dealt().contains(useful)) << useful;
}

TEST_F(RogueliteTest, ItsPackIsSoldToTheEndAndWaitsForTheNextRunWhenItComesTooLate) {
    Begin();
    GoHome();
    // Three minutes before the end the pack must still be for sale; the purchase itself needs only
    // the five seconds below.
    ComeBackAfter(Run().TimeLeft() - TimeSpan::FromMinutes(3));
    GoTo(Run());
    InAppPurchaseConfig& chest = *InAppStore::Get()->FindProduct("EbbExpeditionPack");
    const auto& pack = Run().StoreEquipmentController().StoreOffer();
    const BigNumber stars = Have(Currency::EventLevelResource);
    InAppStore::Get()->InitiatePurchase(chest);
    Pass(5);
    EXPECT_GE(Have(Currency::EventLevelResource) - stars, 500);
    // Nothing is left waiting: all that was bought has been handed out in this run.
    EXPECT_EQ(pack.Amount(), 0);

    Run().ApplyStatus(EventStatus::WaitingForComplete);
    // A run that is over has no use for the pack, so it promises nothing.
    EXPECT_TRUE(chest.Brings().IsNothing());
    const BigNumber before = Have(Currency::EventLevelResource);
    // The purchase still has to be accepted. It adds no stars now but is kept as an amount of 1
    // for the next run.
    EXPECT_TRUE(chest.TryApplyPurchase()) << "it was paid a moment before";
    EXPECT_EQ(Have(Currency::EventLevelResource), before);
    EXPECT_EQ(pack.Amount(), 1);
}

TEST_F(RogueliteTest, WithoutACookTheKitchenPromisesNoStars) {
    Begin();
    auto& kitchen = dynamic_cast<WorkModuleController&>(Module(Places::Module_Canteen));
    // The kitchen must be empty at first, or the income of zero would have another cause.
    ASSERT_EQ(kitchen.Workers().Count(), 0u);
    EXPECT_EQ(Income(Currency::EventLevelResource).income, 0);
    ASSERT_TRUE(AgentsController::Current()->TryToAssignTo(kitchen));
    EXPECT_GT(Income(Currency::EventLevelResource).income, 0);
}

TEST_F(RogueliteTest, ThatARunIsOverWaitsUntilNothingElseLiesOverItsMap) {
    Begin();
    GoHome();
    Open(Screens::RogueliteMapScreen, {}, {.force = true});
    Open(Screens::RogueliteTechnologies, {}, {.force = true});
    // The run ends while the technologies lie over the map. The popup must wait until they are
    // closed and only the map shows.
    Run().ApplyStatus(EventStatus::WaitingForComplete);
    Pass(2);
    EXPECT_FALSE(ui.IsShowing(Screens::RogueliteDifficultyPopup));
    ui.HideUiElement(Screens::RogueliteTechnologies);
    Pass(2);
    ASSERT_TRUE(ui.IsShowing(Screens::RogueliteDifficultyPopup));
    Tap("continueButton");
    Pass(2);
    // Once dismissed, it must not come back by itself.
    EXPECT_FALSE(ui.IsShowing(Screens::RogueliteDifficultyPopup));
}

TEST_F(RogueliteTest, MinutesOfATierAreWorthNothingElsewhere) {
    const auto& shore = *Assets::Get().Find<ResourceTierInfo>("EbbT1_1");
    // At home these minutes have no income to go by, so the reward is empty. Claiming it there
    // must still go through.
    EXPECT_TRUE(shore.GetValues().Currencies().empty());
    shore.CreateReward(1, false)->Claim();
    Begin();
    // Income is per second and the tier counts minutes, hence the 60: an income of 2 over 5
    // minutes gives 600.
    EXPECT_EQ(shore.GetValues().Get(Currency::CenterResource1),
              Income(Currency::CenterResource1).maxIncome * shore.minutes * 60);
}

TEST(RogueliteSettingsTest, TiersAndRewardsByPointsAndMilestones) {
    RogueliteTechnologiesSettings tiers;
    tiers.pointsToLevel = {2, 3, 5};
    // The last number repeats after the third tier: tier 4 takes 2 + 3 + 5 + 5 = 15.
    for (const auto& [tier, points] : {std::pair{0, 0}, {1, 2}, {2, 5}, {3, 10}, {4, 15}, {5, 20}})
        EXPECT_EQ(tiers.PointsToTier(tier), points);
    // 9 and 10 lie on both sides of a border: the third tier needs exactly 10. Negative points
    // stay at tier 0.
    for (const auto& [points, tier] : {std::pair{-1, 0}, {1, 0}, {9, 2}, {10, 3}, {20, 5}})
        EXPECT_EQ(tiers.CalculateTier(points), tier);
    // A zero in the last place closes the list of tiers, so 100 points lead no further than the
    // first.
    tiers.pointsToLevel = {2, 0};
    EXPECT_EQ(tiers.CalculateTier(100), 1) << "and it ends";

    DifficultyInfo difficulty;
    difficulty.finalRewards = {
        {0, FinalRewardType::Bronze, {}}, {6, FinalRewardType::Silver, {}}, {10, FinalRewardType::Gold, {}}};
    using enum FinalRewardType;
    // A reward begins above its number, not at it: 6 milestones still give Bronze and 7 give
    // Silver. With none at all it is Bronze too.
    for (const auto& [milestones, type] : {std::pair{0, Bronze}, {6, Bronze}, {7, Silver}, {10, Silver}, {11, Gold}}) {
        EXPECT_EQ(difficulty.GetRewardForMilestone(milestones), type) << milestones;
    }
}

}  // namespace dawn
