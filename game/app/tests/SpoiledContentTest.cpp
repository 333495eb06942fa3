/*
 * Checks how the game takes content that differs from its own. One suite replaces a single text in
 * a copy of the content folder and starts the game on it, which then either goes on or stops and
 * says why. The other adds entries before the start and follows them into a building, the daily
 * quests and the seven-day event. In both, the content has to be in place before
 * App::Initialize().
 */
#include <filesystem>

#include "engine/content/Assets.h"
#include "engine/system/Files.h"
#include "game/app/tests/CityTest.h"
#include "game/dailyquests/PeriodicQuests.h"
#include "game/modules/Places.h"
#include "game/quests/QuestsUiConfig.h"
#include "game/sevendays/Event7D.h"

namespace dawn {

// One value that a designer has spoilt in what a new game reads.
struct Spoilt {
    const char* name;
    // The file is relative to the content folder. The text in from must occur in it, and its first
    // occurrence is replaced by to.
    const char *file, *from, *to;
    const char* told;       // a part of what he reads
    bool isNeeded = false;  // the game can't begin without it
};
// GoogleTest finds this by name and type, and prints the name of the case instead of the bytes of
// the struct.
void PrintTo(const Spoilt& one, std::ostream* out) { *out << one.name; }

class SpoiledContentTest : public PlayingTest, public testing::WithParamInterface<Spoilt> {
protected:
    // SpoiltContent() runs before the base class exists, so it has to be static; GetParam() is
    // static too and can be used that early.
    SpoiledContentTest() : PlayingTest({.dataFolder = FreshFolder(), .contentFolder = SpoiltContent(), .seed = 1}) {}

    static std::string SpoiltContent() {
        namespace fs = std::filesystem;
        const std::string folder = fs::absolute(testing::TempDir() + "SpoiledContentTest.content").string();
        // The cases share one folder name, so the copy of an earlier run is removed first.
        // Otherwise fs::copy would meet files that exist already and throw.
        fs::remove_all(folder);
        fs::copy("content", folder, fs::copy_options::recursive);
        const Spoilt& spoilt = GetParam();
        const std::string file = folder + "/" + spoilt.file;
        std::string text = ReadFile(file).value_or("");
        const size_t place = text.find(spoilt.from);
        // A case whose text is no longer in the content must fail here, or it would start an
        // unspoilt game and test nothing. A file that can't be read counts as empty and ends here
        // too.
        if (place == text.npos) throw std::runtime_error(file + " has no " + spoilt.from);
        if (!ReplaceFile(file, text.replace(place, std::string(spoilt.from).size(), spoilt.to)))
            throw std::runtime_error(file + " can't be written");
        return folder;
    }
};

TEST_P(SpoiledContentTest, TheGameGoesOnOrSaysWhyNot) {
    App::Initialize({.skipTutorials = true});
    Pass(30);
    const std::string told = log.Take();
    EXPECT_NE(told.find(GetParam().told), std::string::npos) << told;
    // One flag decides both checks: without needed content there is no city and the message stands
    // on the screen, otherwise there is a city and no such message.
    EXPECT_EQ(ICenter::Current() == nullptr, GetParam().isNeeded);
    EXPECT_EQ(CanRead("The game can't begin"), GetParam().isNeeded);
    if (GetParam().isNeeded) EXPECT_TRUE(CanRead(GetParam().told));
}

// The replacements keep the rest of the file readable, so that a single mistake is tested. Where a
// list is to be empty, its old members move to a key called others; where a component is to be
// missing, another takes its place and // hides the rest of the line. Date is wrong only as a
// whole: a month 6 and 31 days are each possible, but June has 30.
INSTANTIATE_TEST_SUITE_P(
    Values, SpoiledContentTest,
    testing::Values(
        Spoilt{"Bool", "minigames/wall.json5", "useCustomConfig: true", "useCustomConfig: 1", "expected true or false"},
        Spoilt{"Whole", "minigames/wall.json5", "intervalInMinutes: 240", "intervalInMinutes: \"often\"",
               "intervalInMinutes: expected a whole number"},
        Spoilt{"Real", "survivors/people.json5", "Multiplier: 0.8", "Multiplier: \"0.8\"", "expected a number"},
        Spoilt{"Text", "clans/clans.json5", "defaultDescription: \"\"", "defaultDescription: 5", "expected a text"},
        Spoilt{"Enum", "battles/arena.json5", "type: \"Battle\"", "type: \"Batle\"",
               "type: expected a name of StageType"},
        Spoilt{"Amount", "survivors/people.json5", "RandomReplicaInterval: 25", "RandomReplicaInterval: 0", ""},
        Spoilt{"Date", "game.json5", "month: 1, timeInterval: { days: 1 }", "month: 6, timeInterval: { days: 31 }",
               "expected a date that the calendar has"},
        Spoilt{"List", "clans/clans.json5", "bannerIcons: [", "bannerIcons: [], others: [", "at least 1 members", true},
        Spoilt{"Record", "minigames/wall.json5", "reward: [\"Gems\", 15]", "reward: 15", "expected fields"},
        Spoilt{"Link", "game.json5", "events: \"TimedEvents\"", "events: \"TimedEvent\"", "there is no \"TimedEvent\""},
        Spoilt{"Object", "survivors/people.json5", "{ class: \"HappySettings\"", "{ class: \"Look\"",
               "expected an object of a kind of Component", true},
        Spoilt{"Kind", "game.json5", "alias: \"VirodaMode\"", "alias: \"VirodaMood\"", "VirodaMood", true},
        Spoilt{"Cities", "game.json5", "centers: [\"City1\", ", "centers: [], others: [", "centers: expected at least",
               true},
        // Only that event, that building is missing.
        Spoilt{"EventWithoutTime", "events/ranch.json5", "{ class: \"EventTimeSettings\", ",
               "{ class: \"PictureComponent\" }, // ", "RanchEvent: it has no EventTimeSettings"},
        Spoilt{"EventWithoutCity", "events/ranch.json5", "centerConfig: \"RanchCity\"", "centerConfig: \"RanchTown\"",
               "RanchEvent: it has no city"},
        Spoilt{"CanteenWithoutDinner", "cities/first_city_modules.json5", "{ class: \"CanteenDinnerSettings\"",
               "{ class: \"PictureComponent\" }, // ", "Canteen1: it has no CanteenDinnerSettings"},
        Spoilt{"Start", "game.json5", "gameConfigs: [\"NewGame\"]", "gameConfigs: [\"OldGame\"]",
               "there is no \"OldGame\"", true}),
    [](const auto& one) { return std::string(one.param.name); });

// A designer adds what he likes.
class OwnContentTest : public PlayingTest {
protected:
    OwnContentTest() : PlayingTest({.dataFolder = FreshFolder(), .seed = 1}) {
        // A name with + in front adds to an entry that the game has, one without it makes a new
        // entry. A requiredValue of 0 makes the two training quests claimable at once. C1_HandPump
        // stands in both lists and is expected to be left out of both.
        Assets::Get().AddText("day.json5", R"({
            CardLevelQuestInfo: {
                D_Train: { card: "Cook", requiredValue: 0, reward: ["DailyQuestsCoin", 5] },
                Day1_Train: { card: "Cook", requiredValue: 0 },
            },
            PeriodicQuestsList: { OwnDay: { maxActiveQuests: 5, quests: ["C1_HandPump", "D_Train"] } },
            PeriodicQuestsConfig: { "+DailyQuests": { defaultNonEventQuests: { commonQuestsList: "OwnDay" } } },
            MultiRewardsQuestList: { "+Day1Quests": { customRewardQuests: [
                { actionQuest: "C1_HandPump", reward: [["Gems", 5]] },
                { actionQuest: "Day1_Train", reward: [["Gems", 5]] },
            ] } },
        })");
        Assets::Get().AddText("canteen.json5", R"({ Template: {
            "+Center1": { children: { Canteen: { with: [
                { class: "ConstructionBehaviour", built: ["EmptyLot", "OneTable"], constructing: ["HeapOfBricks"] },
            ] } } },
            EmptyLot: {}, OneTable: {}, HeapOfBricks: {},
        } })");
        host.device.utcTime = [] { return DateTime(2026, 3, 28, 12); };  // between two seasons
        App::Initialize({.skipTutorials = true});
        Pass(10);
    }
    static Quests Today() { return ServicesRegistry::Get<DailyQuestsService>()->CurrentQuests(); }
};

TEST_F(OwnContentTest, ABuildingHasThingsOfItsOwnAtEachLevel) {
    ModuleController& canteen = *ICenter::Current()->FindModule(Places::Module_Canteen);
    const SceneObject& place = *canteen.GameObject();
    const auto things = [&place] {
        std::string names;
        for (const char* name : {"EmptyLot", "OneTable", "HeapOfBricks"})
            if (place.FindBelow(name)) names += std::string(name) + " ";
        return names;
    };
    EXPECT_EQ(things(), "EmptyLot ");
    // There are two entries in built, and level 3 is beyond them, so the last one stays.
    // HeapOfBricks is absent, as nothing is being constructed.
    canteen.SetLevel(3);
    Pass(1);
    EXPECT_EQ(things(), "OneTable ");
}

TEST_F(OwnContentTest, QuestsOfACityAreLeftOutAndAClaimedOneKnowsItsHero) {
    ASSERT_EQ(Today().size(), 1u) << "the pump belongs to a city";
    const std::string asked = QuestsUiConfig::Get().GetDescription(*Today()[0]);
    Today()[0]->Claim();
    // The claimed quest is saved and loaded again, so the description asked for below is that of
    // the loaded quest and must still match the one read before the claim.
    ServicesRegistry::Get<IGameCycle>()->TryCreateAutoSave();
    ServicesRegistry::Get<IGameCycle>()->Continue();
    Pass(20);
    ASSERT_EQ(Today().size(), 1u);
    EXPECT_EQ(Today()[0]->State(), QuestState::RewardTaken);
    EXPECT_EQ(QuestsUiConfig::Get().GetDescription(*Today()[0]), asked);
    Assets::Get().Check();
    const std::string mistakes = log.Take();
    for (const char* list : {"OwnDay", "Day1Quests"})
        EXPECT_NE(mistakes.find(std::string(list) + ": C1_HandPump belongs to a city"), std::string::npos) << list;
}

TEST_F(OwnContentTest, SoItIsInTheFirstSevenDays) {
    Event7DService::Get()->Run();
    const auto& quests = Event7DService::Get()->Quests().OfDay(0);
    // The pump is left out here too: 4 + 1 = 5, where 6 would mean that it had got in.
    ASSERT_EQ(quests.size(), 5u) << "his own one stands behind the four of the game";
    const std::string asked = QuestsUiConfig::Get().GetDescription(*quests[4].quest);
    quests[4].quest->Claim();
    EXPECT_EQ(quests[4].quest->State(), QuestState::RewardTaken);
    EXPECT_EQ(QuestsUiConfig::Get().GetDescription(*quests[4].quest), asked);
}

}  // namespace dawn
