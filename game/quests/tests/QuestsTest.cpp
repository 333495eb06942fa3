/*
 * Runs quests in a small city built from inline content, and checks what they count, show, pay and
 * keep when the city is left and entered again. Enter makes an entity from one of the blueprints,
 * and Return replaces it by a clone under a new controller. A test moves its quests with Cook,
 * which publishes a message, or by setting people, and reads the outcome from Shown, Food and
 * told, the log of quest messages. Enter has to come before Shown, Find and Claim, which go
 * through the controller.
 */
#include <gtest/gtest.h>

#include "engine/content/Assets.h"
#include "engine/scene/World.h"
#include "engine/system/Hash.h"
#include "framework/core/MessageService.h"
#include "framework/core/TypeAlias.h"
#include "framework/core/VersionsController.h"
#include "framework/entities/Dimension.h"
#include "game/modes/GameMode.h"
#include "game/quests/CityQuests.h"
#include "game/quests/QuestAutopilot.h"
#include "game/quests/QuestGenerator.h"
#include "game/quests/QuestsController.h"
#include "game/resources/CurrencyStatuses.h"

namespace dawn {
namespace {

struct MealCooked {
    int amount;
};
// Quest infos are made from content and can't be handed the fixture, so its constructor points
// this at the people of the running test.
const Property<int>* townsfolk = nullptr;

class CookQuest : public QuestInfo {
    void Follow(Quest& quest) const override {
        // Count adds each amount to what is already there: meals of 4 and 3 make 7, and a quest
        // that asks for 5 stops at 5.
        quest.Count(Message::Receive<MealCooked>().Select([](MealCooked meal) { return BigNumber(meal.amount); }));
    }
    bool IsAlwaysActive() const override { return false; }
};
class PopulationQuest : public QuestInfo {
    // Measure takes the value as it stands and adds nothing up: with 3 people the quest begins at
    // 3.
    void Follow(Quest& quest) const override { quest.Measure(townsfolk->Stream()); }
};

// Each entity below is a city for one or more tests, named in Enter. In Lists, slotPriorities
// gives the first place list 1 (Unseen) before list 0 (Story), and the other two places only list
// 0. Bonus repeats one quest twelve times for two bonuses, so that ten fall to the first and the
// remaining two to the second.
constexpr const char* content = R"({
CookQuest: {
    Cook1: { requiredValue: 5, reward: ["CenterFood", 10] },
    Cook2: { requiredValue: 5, requiredQuest: "Cook1", reward: ["CenterFood", 10] },
    Cook3: { requiredValue: 5, reward: ["CenterFood", 10] },
    Cook4: { requiredValue: 5, reward: ["CenterFood", 10] },
    Again1: { requiredValue: 2, reward: ["CenterFood", 1] },
    Again2: { requiredValue: 2, reward: ["CenterFood", 1] },
},
PopulationQuest: { People10: { requiredValue: 10, reward: ["CenterFood", 100] } },
DinnerQuestInfo: { Dinners: { requiredValue: 5 } },
ResourceQuestInfo: { EarnFood: { requirement: { type: "CenterFood", amountType: "AbsoluteRandom", minAmount: 20,
    maxAmount: 90 },
                                 reward: ["CenterFood", 7] } },
QuestList: {
    Story: { quests: ["Cook1", "Cook3", "Cook4"] },
    Unseen: { hidden: true, quests: ["Cook2", "People10"] },
    Forever: { endless: true, quests: ["Again1", "Again2", "Cook3", "Cook4"] },
},
EntityBuilder: {
    OneList: { components: [{ class: "QuestsSettings", quests: ["Cook1", "Cook2", "Cook3", "Cook4", "People10"] }] },
    Repeating: { components: [{ class: "QuestsSettings", quests: ["Cook1", "Cook3"],
        repeatableQuests: ["Again1", "Again2"],
                                gigaQuestRewards: [["CenterFood", 1000]] }] },
    Bonus: { components: [{ class: "QuestsSettings", gigaQuestRewards: [["CenterFood", 1000], ["CenterFood", 5000]],
        quests: ["Again1", "Again1", "Again1", "Again1", "Again1", "Again1", "Again1", "Again1", "Again1", "Again1",
            "Again1",
                 "Again1"] }] },
    Lists: { components: [{ class: "QuestsSettings", mode: "Lists", lists: ["Story", "Unseen"],
                            slotPriorities: [[1, 0], [0], [0]] }] },
    Endless: { components: [{ class: "QuestsSettings", mode: "Lists", lists: ["Forever"] }] },
    Earning: { components: [{ class: "QuestsSettings", quests: ["EarnFood"] }] },
} })";

struct QuestsTest : testing::Test {
    QuestsTest() {
        Types& types = Types::Get();
        // The types are shared by all tests of the process, so those of an earlier test are
        // dropped first.
        types.Clear();
        RegisterEntities(types);
        RegisterResources(types);
        RegisterQuests(types);
        types.Add<BigNumber>(20001);
        // The content names both kinds of quest, so they are registered before it is added.
        types.Add<CookQuest>();
        types.Add<PopulationQuest>();
        ServicesRegistry::Register(life, messages);
        ServicesRegistry::Register(life, versions);
        CurrencyProvider::Get().Register(life, stores);
        Assets::Get().AddText("quests.json5", content);
        // Whichever dimension is asked for, the answer is this one city.
        DimensionsUtility::Configure({.dimension = [this](DimensionName) { return &city; }});
        townsfolk = &people;
        // Each message adds a word to the log, in the order of publishing. Cook1 as the first
        // quest done gives "Cook1 done1 ", and its claim later gives "Cook1 paid2 claimed ", where
        // the number is the count that the message carries.
        messages.OnMessagePublished().Subscribe(life, [this](const AnyMessage& message) {
            if (const auto* event = message.As<QuestCompletedAnalyticMessage>()) {
                told += event->Quest->Info().Name() + (event->State == QuestState::RewardTaken ? " paid" : " done") +
                        std::to_string(event->completedQuests) + " ";
            }
            if (message.As<QuestClaimedMessage>()) told += "claimed ";
            if (message.As<AllQuestCompleted>()) told += "all ";
        });
    }
    ~QuestsTest() override {
        // This runs before the members are destroyed, so the controller can still reach the city,
        // the services and people. A test that never entered a city has no controller.
        if (controller) controller->Unload(false);
    }

    // Enters a new city.
    QuestSystem& Enter(const char* blueprint) {
        entity = city.CreateEntity(NameHash(blueprint));
        return Return(true);
    }
    // Leaves it, if the player is there, and enters it again from its saved form.
    QuestSystem& Return(bool isFirstLoad = false) {
        if (controller) {
            // The old controller lets go before its entity is cloned. Quests that a test has kept
            // from it stay with the city that was left, and Find must be asked again for the new
            // ones.
            controller->Unload(false);
            entity = &city.AddEntity(entity->Clone());
        }
        // The new controller shares nothing with the old one, so whatever a test still finds
        // afterwards has come through the clone.
        controller = std::make_shared<QuestsController>();
        controller->SetEntity(*entity);
        (void)controller->Load(isFirstLoad).Result();
        return controller->Quests();
    }
    std::string Shown() const {
        Quests shown;
        std::string names;
        for (int slot = 0; slot < 3; ++slot) {
            // The quests of the earlier places are passed along, so that one quest isn't shown in
            // two places. An empty place adds a null and is written as "-".
            const auto quest = controller->Quests().GetMostPriorityQuest(slot, shown);
            names += quest ? quest->Info().Name() + " " + quest->CurrentValue()->ToString() + ", " : "-, ";
            shown.push_back(quest);
        }
        return names;
    }
    std::shared_ptr<Quest> Find(std::string_view name) const {
        return controller->Quests().GetQuest([&](const Quest& quest) { return quest.Info().Name() == name; });
    }
    void Claim(std::string_view name) const { Find(name)->Claim(); }
    static void Cook(int amount) { Message::Publish(MealCooked{amount}); }
    // This is formatted text, with a comma at the thousands: "1,021".
    std::string Food() { return Data(Currency::CenterFood)->Amount()->ToString(); }

    Frame frame;
    World world;
    Lifetime life;
    MessageService messages;
    VersionsController versions{"0.34.0"};
    LocalCurrencyStatus stores;
    Dimension city{RealmDimension(0)};
    Property<int> people{3};
    Entity* entity = nullptr;
    std::shared_ptr<QuestsController> controller;
    std::string told;
};

// Only CookQuest is announced as one that can be fulfilled by playing, so PopulationQuest must be
// listed, and exactly once.
TEST_F(QuestsTest, KindsThatTheAutomatedPlayerCannotFulfilAreNamed) {
    FulfilByPlaying<CookQuest>();
    const std::vector<std::string> named = QuestsNobodyFulfils();
    EXPECT_EQ(std::ranges::count(named, "PopulationQuest"), 1);
    EXPECT_EQ(std::ranges::count(named, "CookQuest"), 0);
}

TEST_F(QuestsTest, AQuestCountsIsToldOfOnceAndPaysOnce) {
    Enter("OneList");
    EXPECT_EQ(Shown(), "Cook1 0, Cook3 0, People10 3, ");  // Cook2 waits for Cook1, Cook4 for a place
    // One message feeds every active quest that follows it: both Cook1 and Cook3 go to 4. Cook2
    // isn't active yet and misses these meals, as its 0 further down shows.
    Cook(4);
    EXPECT_EQ(Shown(), "Cook1 4, Cook3 4, People10 3, ");
    EXPECT_EQ(Return().Total(), 5);
    EXPECT_EQ(Shown(), "Cook1 4, Cook3 4, People10 3, ");
    const auto cook1 = Find("Cook1");
    cook1->Claim();
    EXPECT_EQ(told, "");  // nothing to claim yet
    // This makes 7 for both, which is cut to 5, and each is told of once.
    Cook(3);
    EXPECT_EQ(cook1->CurrentValue()->AsInt(), 5);
    EXPECT_EQ(told, "Cook1 done1 Cook3 done2 ");

    told.clear();
    // The finished quests come back finished, without a second "done" in the log.
    Return();
    EXPECT_EQ(told, "");
    const auto again = Find("Cook1");
    // Only the first of these three claims pays. The second finds the reward taken, and the third
    // goes to a quest whose controller was unloaded, so the food stays at 10.
    again->Claim();
    again->Claim();
    cook1->Claim();  // of a city that was left
    EXPECT_EQ(told, "Cook1 paid2 claimed ");
    EXPECT_EQ(Food(), "10");
    // Cook3 is done and moves to the front. Cook2 gets a place now that Cook1 is claimed, and
    // begins at 0.
    EXPECT_EQ(Shown(), "Cook3 5, Cook2 0, People10 3, ");
    people = 12;
    // The measured 12 is cut to the required 10.
    EXPECT_EQ(Find("People10")->CurrentValue()->AsInt(), 10);
    // Progress counts claims: one of five quests is 0.2, though Cook3 and People10 are done as
    // well.
    EXPECT_FLOAT_EQ(controller->Quests().Progress(), 0.2f);
}

TEST_F(QuestsTest, AQuestThatIsDoneStaysSoUntilItsCityBeginsAnew) {
    Enter("OneList");
    people = 10;
    // A measured value may fall again, but the quest reached 10 before that and keeps it, also
    // through the reload.
    people = 4;
    Return();
    EXPECT_EQ(Shown(), "People10 10, Cook1 0, Cook3 0, ");
    // With true the quests begin anew, so People10 measures again and finds the present 4. Return
    // unloads once more before it clones, which changes nothing here.
    controller->Unload(true);
    Return();
    EXPECT_EQ(Shown(), "Cook1 0, Cook3 0, People10 4, ");
}

TEST_F(QuestsTest, RepeatableQuestsFillThePlacesAndLeaveTheBonusAlone) {
    Enter("Repeating");
    // There are only two ordinary quests, so the third place goes to the first repeatable one.
    EXPECT_EQ(Shown(), "Cook1 0, Cook3 0, Again1 0, ");
    Cook(2);
    Claim("Again1");
    // Again2 takes the place of Again1 and starts at 0: the two meals were cooked before it began.
    EXPECT_EQ(Shown(), "Cook1 2, Cook3 2, Again2 0, ");
    Cook(3);
    Claim("Cook1");
    Claim("Cook3");
    // 1 from Again1, 10 each from Cook1 and Cook3, and the bonus of 1000 make 1,021.
    EXPECT_EQ(Food(), "1,021");  // the last of the two brings the bonus
    EXPECT_EQ(controller->Quests().Claimed(), 2);
    EXPECT_EQ(controller->Quests().Completed(), -1);
    const auto before = Shown();
    Return();
    EXPECT_EQ(Shown(), before);
    // Fifteen repeatable quests in a row pay 1 each, from 1,021 to 1,036. If they counted towards
    // a bonus, more than ten of them would show it here.
    for (int i = 0; i < 15; ++i) {
        Cook(2);
        controller->Quests().GetMostPriorityQuest(0)->Claim();
    }
    EXPECT_EQ(Food(), "1,036");
}

TEST_F(QuestsTest, EveryTenQuestsBringABonusAndSoDoTheLast) {
    Enter("Bonus");
    std::string bonuses;
    bool isOver = false;
    controller->Quests().OnAllQuestsCompleted().Subscribe(life, [&] { isOver = true; });
    for (int i = 1; i <= 12; ++i) {
        EXPECT_FALSE(isOver);
        const GigaQuest& bonus = controller->Quests().GigaQuest();
        // These are the start and the end of the first group and the end of the second. The
        // twelfth quest finds 1 of 2, because the second group holds only what is left after ten.
        if (i == 1 || i == 10 || i == 12) {
            bonuses += Format("{0}: {1} of {2}; ", bonus.PrintProgress(), bonus.Completed(), bonus.Total());
        }
        // The quest is completed before the food is read, so the difference below is what the
        // claim alone brings.
        controller->Quests().GetMostPriorityQuest(0)->ForceComplete();
        const BigNumber food = Data(Currency::CenterFood)->Amount();
        controller->Quests().GetMostPriorityQuest(0)->Claim();
        const int paid = (Data(Currency::CenterFood)->Amount() - food).AsInt();
        // Again1 itself pays 1, so anything above that has a bonus in it: 1 + 1000 for the tenth
        // and 1 + 5000 for the twelfth.
        if (paid > 1) bonuses += Format("{0} pays {1}; ", i, paid);
    }
    EXPECT_EQ(bonuses, "1/2: 0 of 10; 1/2: 9 of 10; 10 pays 1001; 2/2: 1 of 2; 12 pays 5001; ");
    EXPECT_TRUE(isOver);
    told.clear();
    // The closing reward is given once. The clone remembers it, so the second try fails and "all"
    // is logged a single time.
    EXPECT_TRUE(controller->TryGrantReward());
    Return();
    EXPECT_FALSE(controller->TryGrantReward());
    EXPECT_EQ(told, "all ");
}

TEST_F(QuestsTest, ListsBeginTheirQuestsWhenTheyAreAskedFor) {
    Enter("Lists");  // three places have asked
    EXPECT_EQ(Shown(), "Cook1 0, Cook3 0, Cook4 0, ");
    Cook(5);
    Return();
    EXPECT_EQ(Shown(), "Cook1 5, Cook3 5, Cook4 5, ");
    // Cook2 stands in the hidden list and requires Cook1, which is done but not yet claimed. Being
    // done isn't enough to let it begin.
    EXPECT_EQ(Find("Cook2")->State(), QuestState::None);
    Claim("Cook1");
    EXPECT_EQ(Find("Cook2")->State(), QuestState::Active);  // unseen, from this very claim on
    // Cook2 is active now, yet the third place stays empty: a hidden quest isn't shown while it is
    // under way.
    EXPECT_EQ(Shown(), "Cook3 5, Cook4 5, -, ");
    people = 10;
    // Once done, a hidden quest does appear, and in the first place, since that one asks the
    // Unseen list before the Story list.
    EXPECT_EQ(Shown(), "People10 10, Cook3 5, Cook4 5, ");

    // Whoever has done all that he was told of has done everything.
    EXPECT_EQ(controller->Quests().Total(), 3);
    // These two claims complete the three quests of Story. People10 is done but unclaimed, which
    // still keeps AllQuestsCompleted false, while the unfinished Cook2 doesn't.
    Claim("Cook3");
    Claim("Cook4");
    EXPECT_EQ(controller->Quests().Completed(), 3);
    EXPECT_FALSE(controller->Quests().AllQuestsCompleted()) << "a surprise waits for him";
    Message::Publish(CenterCompletingMessage{});  // he leaves it there, and has it all the same
    EXPECT_EQ(controller->Quests().Completed(), 3) << "it is a present";
    EXPECT_TRUE(controller->Quests().AllQuestsCompleted());

    const auto unseen = Find("Cook2");
    controller->Unload(false);
    // After the unload a kept quest is no longer active and follows no more meals, so the five
    // below leave it at 0.
    EXPECT_EQ(unseen->State(), QuestState::None);
    Cook(5);
    EXPECT_EQ(unseen->CurrentValue()->AsInt(), 0);
}

TEST_F(QuestsTest, AnEndlessListGoesAroundWithNewQuests) {
    Enter("Endless");
    // The number after a name is the quest's position in the list, with 100000 added for the
    // second time around: Again1 is 0 and then 100000, Cook4 is 3 and then 100003. This tells the
    // copies of one quest apart.
    EXPECT_EQ(Shown(), "Again1___0 0, Again2___1 0, Cook3___2 0, ");
    // Five meals finish any quest of this list, so there is a finished one to claim at each pass.
    // It need not be the first one in the text of Shown: the second pass claims Cook4___3.
    auto pass = [this] {
        Cook(5);
        controller->Quests().GetMostPriorityQuest(0)->Claim();
        return Shown();
    };
    EXPECT_EQ(pass(), "Again2___1 2, Cook3___2 5, Cook4___3 0, ");
    EXPECT_EQ(pass(), "Again2___1 2, Cook3___2 5, Again1___100000 0, ");
    // The copy from the second round must come back with its number and its count, so it gets one
    // meal before the reload.
    Message::Publish(MealCooked{1});
    Return();
    EXPECT_EQ(Shown(), "Again2___1 2, Cook3___2 5, Again1___100000 1, ");
    EXPECT_EQ(controller->Quests().Total(), 6);
    EXPECT_EQ(pass(), "Cook3___2 5, Again1___100000 2, Again2___100001 0, ");
    EXPECT_EQ(pass(), "Cook3___2 5, Again1___100000 2, Cook4___100003 0, ") << "Cook3 is there already";
}

TEST_F(QuestsTest, AnAmountIsDrawnOnceAndItsOwnRewardDoesNotCountForTheNext) {
    Enter("Earning");
    const BigNumber aim = Find("EarnFood")->RequiredValue();
    EXPECT_TRUE(aim >= 20 && aim <= 90);
    // Earned food counts and spent food isn't taken off: 15 in and 10 out leave the quest at 15.
    Data(Currency::CenterFood)->Add(15);
    Data(Currency::CenterFood)->TrySpend(10, {});
    Return();
    EXPECT_EQ(Find("EarnFood")->RequiredValue(), aim);
    EXPECT_EQ(Find("EarnFood")->CurrentValue()->AsInt(), 15);
    // The first token of the description is the amount that was drawn, so the text names the
    // number that the quest really asks for.
    EXPECT_EQ(Find("EarnFood")->DescriptionTokens()[0].Localize(), aim.ToString());
}

TEST_F(QuestsTest, CopiesOfAQuestAskForMoreAndMore) {
    const auto* dinners = Assets::Get().Find<QuestInfo>("Dinners");
    auto rise = [&](float modifier) {
        QuestInstanceGenerator generator({.source = dinners, .modifier = modifier});
        std::string all;
        for (int i = 0; i < 3; ++i) all += std::to_string(generator.Generate(true)->requiredValue) + " ";
        return all + std::to_string(generator.LastGeneratedNumber());
    };
    // Each copy adds the modifier once more to the 5 of the source, and the half is dropped here:
    // 5, 5 + 2.5 as 7, 5 + 5 as 10. The last figure is the number of copies made.
    EXPECT_EQ(rise(2.5f), "5 7 10 3");  // 2.5 is 2
    // In the same way 0.5 adds nothing to the second copy and 1 to the third.
    EXPECT_EQ(rise(0.5f), "5 5 6 3");

    QuestInstanceGenerator first({.source = dinners, .lastInstanceNumber = 9});
    QuestInstanceGenerator second(
        {.source = dinners, .activatorNumber = 2, .activatorStep = 1.5f, .lastInstanceNumber = 2});
    EXPECT_FALSE(second.Generate());  // it waits for nobody
    second.SetTrigger(first);
    std::string made;
    for (int i = 0; i < 6; ++i) {
        first.Generate(true);
        const auto quest = second.Generate();
        made += quest ? quest->Name() + " " : "- ";
    }
    // The second generator waits for the second copy of the first one and makes its own first,
    // then makes another on the third. Its last number is 2, so it makes no more.
    EXPECT_EQ(made, "- Dinners_001 Dinners_002 - - - ");
}

TEST_F(QuestsTest, ADamagedListOfQuestsIsRefused) {
    EndlessQuestListStatus status;
    status.entries.Set(5, {});
    std::string bytes = SaveStream::GetBytes({&status});
    // Looks for the key 5 followed by the slot count 3, both as four little-endian bytes, and
    // steps over the key to the count. The length 8 is given because the string would otherwise
    // end at its first zero.
    const size_t slots = bytes.find(std::string("\5\0\0\0\3\0\0\0", 8)) + 4;
    // An entry that claims two slots instead of three must make loading throw.
    bytes[slots] = 2;
    EXPECT_ANY_THROW(SaveStream::LoadFromBytes<EndlessQuestListStatus>(bytes));
}

}  // namespace
}  // namespace dawn
