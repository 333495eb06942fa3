/*
 * Hands small JSON texts to Assets and checks the objects, handles and labels that come of them,
 * and the problems that Check tells. The fixture registers the classes defined here anew for each
 * of its tests and clears them afterwards, since Types is shared by the whole program. Problems
 * are compared word for word with their line numbers, which count from the start of each raw
 * string, so adding or moving a line inside such a text changes what must be expected.
 */
#include "engine/content/Assets.h"

#include <gtest/gtest.h>

#include "engine/base/Fields.h"
#include "engine/base/Log.h"
#include "engine/base/Types.h"
#include "engine/content/AssetReference.h"
#include "engine/content/EventList.h"
#include "engine/content/ParsedContent.h"
#include "engine/frame/Frame.h"
#include "engine/system/Hash.h"

namespace dawn {

struct Skill : Object {};
struct HealSkill : Skill {
    // Tests give 10 to see it refused, after which the default of 2 must still be there.
    void Describe(Fields& fields) override { FIELD(amount, Between(1, 9)); }
    int amount = 2;
};

struct Badge : Asset {};

struct Hero : Asset {
    void Describe(Fields& fields) override {
        FIELDS(speed, rival);
        FIELD(skills, AtMost(2));
        FIELDS(home, badge, mentor, onWon);
        fields.AddAction("Run", [this] { speed *= 2; });
    }
    // Keeps the rival's speed as it is during this call. A rival that had not got its fields yet
    // would show the default of 1, and no rival at all gives 0.
    void OnLoaded() override { seenRival = rival ? rival->speed : 0; }
    // Writes the name followed by a space while the rival can still be reached, or by "! " when
    // the handle is empty. One string so shows both the order of the calls and what was still
    // there.
    void OnDestroyed() override { destroyed += Name() + (rival ? " " : "! "); }

    float speed = 1;
    Handle<Hero> rival;
    std::vector<std::shared_ptr<Skill>> skills;
    AssetReference home;
    Handle<Badge> badge;
    AssetId mentor;
    EventList onWon;
    float seenRival = 0;
    // Shared by all heroes and filled by each one that ends, so a test that compares it clears it
    // right before the part it looks at.
    static inline std::string destroyed;
};
struct Villain : Hero {};
// Is nothing without what he wants.
struct Ghost : Hero {
    // A ghost whose text gives no wish cannot be used, and whoever names it has to do without it.
    void Describe(Fields& fields) override {
        Hero::Describe(fields);
        FIELD(wish, Required());
    }
    std::string wish;
};

// Shows how far one unusable hero reaches. A required captain takes the whole team along, a
// required seat takes only that seat, unless none is left, and a plain list just loses the entry.
struct Team : Asset {
    struct Seat {
        void Describe(Fields& fields) { FIELD(who, Required()); }
        Handle<Hero> who;
    };
    void Describe(Fields& fields) override {
        FIELD(captain, Required());
        FIELDS(members);
        FIELD(seats, AtLeast(1));
        FIELDS(rivals);
    }
    Handle<Hero> captain;
    std::vector<Handle<Hero>> members;
    std::vector<Seat> seats;
    std::vector<Handle<Team>> rivals;
};

class AssetsTest : public testing::Test {
protected:
    AssetsTest() {
        // The registry may hold classes from elsewhere in the program, so it is emptied before
        // these are added.
        Types::Get().Clear();
        Types::Get().Add<Hero>();
        Types::Get().Add<Villain>();
        Types::Get().Add<Ghost>();
        Types::Get().Add<Team>();
        Types::Get().Add<HealSkill>();
        Types::Get().Add<Badge>();
        SetLogLevel(LogLevel::Error);
        Hero::destroyed.clear();
    }
    ~AssetsTest() override { Types::Get().Clear(); }

    // Declared before the reference below, because members are made in this order and assets
    // belong to a frame: they end with it, as the last test shows.
    Frame frame;
    Assets& assets = Assets::Get();
};

// A "+" before a name adds to an asset of another text, whichever of them comes first: singing is
// read before Anna is defined. Her list of skills grows from one to two, while her speed, a single
// value, is replaced and goes from 2 to 3.
TEST_F(AssetsTest, OtherFilesMayAddToOne) {
    assets.AddText("singing", R"({ Hero: {
        "+Anna": { skills: [{ class: "HealSkill", amount: 5 }] },
        "+Clara": { speed: 1 },
    } })");
    assets.AddText("heroes", R"({ Hero: { Anna: { speed: 2, skills: ["HealSkill"] } } })");
    assets.AddText("running", R"({ Hero: { "+Anna": { speed: 3,
        speeed: 4 } } })");

    const Hero* anna = assets.Find<Hero>("Anna");
    ASSERT_NE(anna, nullptr);
    EXPECT_EQ(anna->speed, 3);
    ASSERT_EQ(anna->skills.size(), 2);
    EXPECT_EQ(dynamic_cast<HealSkill&>(*anna->skills[1]).amount, 5);
    // The misspelt field stands on the second line of its text and +Clara on the third of hers.
    // The problem in running is expected first, although singing was added earlier.
    EXPECT_EQ(assets.Check(true), (std::vector<std::string>{"running: line 2: Anna.speeed: there is no such field",
                                                            "singing: line 3: +Clara: there is no such Hero"}));
}

// Done stands for Good and so reads as #00FF00. Giving Good the same colour again is no problem,
// but another colour for Done is told and the first one stays.
TEST_F(AssetsTest, ColorsHaveNames) {
    assets.AddText("colors", R"({ colors: { Good: "#00FF00", Done: "Good", Bad: "red" } })");
    assets.AddText("more", R"({ colors: { Good: "#00FF00", Done: "#000000" } })");
    Color color;
    EXPECT_TRUE(TextForm<Color>::Read("Done", color));
    EXPECT_EQ(color, Color::Hex(0x00FF00));
    EXPECT_FALSE(TextForm<Color>::Read("Bad", color));
    EXPECT_EQ(assets.Check(),
              (std::vector<std::string>{
                  "colors: line 1: Bad can't be red: it is no colour, or the name stands for another one",
                  "more: line 1: Done can't be #000000: it is no colour, or the name stands for another one"}));
}

TEST_F(AssetsTest, MayNameEachOtherInCircles) {
    assets.AddText("heroes", R"({
        labels: ["Story"],
        Hero: {
            Anna: {
                speed: 2.5, mentor: "Boris", rival: "Boris",
                skills: ["HealSkill", { class: "HealSkill", amount: 4 }],
            },
        },
        Villain: { Boris: { speed: 3, rival: "Anna" } },
    })");
    // Anna names Boris, who is defined after her and names her back, so the handles can only be
    // filled once both exist.
    Hero* anna = assets.Find<Hero>("Anna");
    ASSERT_NE(anna, nullptr);
    EXPECT_EQ(anna->rival->Name(), "Boris");
    EXPECT_EQ(anna->rival->rival, anna);
    EXPECT_EQ(anna->seenRival, 3);
    EXPECT_EQ(anna->rival->seenRival, 2.5f) << "all have their fields before the first is told that it is loaded";
    EXPECT_EQ(As<HealSkill>(anna->skills[0])->amount, 2);
    EXPECT_EQ(As<HealSkill>(anna->skills[1])->amount, 4);

    // The hash of a name finds the same asset as the name does, and NameOf leads back from the id
    // to the text.
    EXPECT_EQ(assets.Find<Hero>(NameHash("Anna")), anna);
    EXPECT_EQ(anna->mentor, NameHash("Boris"));
    EXPECT_EQ(assets.NameOf(anna->mentor), "Boris");
    // A search is met by the class asked for and those derived from it: Anna is no Villain, but
    // Boris counts as a Hero too, which makes two heroes under the label and one villain.
    EXPECT_EQ(assets.Find<Villain>("Anna"), nullptr);
    EXPECT_EQ(assets.Find<Hero>("Clara"), nullptr);
    EXPECT_EQ(assets.FindAll<Hero>("Story").size(), 2u);
    EXPECT_EQ(assets.FindAll<Villain>().size(), 1u);
    EXPECT_TRUE(assets.Check().empty());
}

// Each text has its own kind of mistake, and none of them may keep the others from being read or
// told.
TEST_F(AssetsTest, EveryMistakeIsToldAndCostsOnlyItself) {
    assets.AddText("bad.json5", "{\n Hero: {\n Anna: { speed 1 } } }");
    assets.AddText("list", "[1]");
    assets.AddText("labels", R"({ labels: "Unique", Hero: {} })");
    assets.AddText("class", R"({ Hero: [{}] })");
    // Both names have the same hash, and that clash is the whole case. With another name in place
    // of either one there would be nothing to tell.
    assets.AddText("ids", R"({ Hero: { ColdWall529: {}, FarGate248: {} } })");
    assets.AddText("heroes.json5", R"({
Hero: {
    Anna: { speed: "fast", skills: [{ class: "HealSkill", amount: 10 }, {}] },
    Boris: { sped: 2, rival: "Anna", home: "Nowhere", badge: "Gold" },
    Clara: { skills: ["HealSkill", "HealSkill", "HealSkill"] },
    Boris: { speed: 9 },
    Dora: { rival: "Emil" },
},
Wizard: { Merlin: {} },
HealSkill: { Heal: {} },
})");
    std::string problems;
    for (const std::string& problem : assets.Check()) problems += problem + "\n";
    EXPECT_EQ(problems, R"(bad.json5: line 3: expected ':' after a name
list: line 1: expected classes with their assets
labels: line 1: expected a list of labels
class: line 1: expected assets by their names
ids: line 1: FarGate248: has the id of ColdWall529, in ids
heroes.json5: line 6: Boris: is there already, in heroes.json5
heroes.json5: line 3: Anna.speed: expected a number, found "fast"
heroes.json5: line 3: Anna.skills[0].amount: expected at most 9, not 10
heroes.json5: line 3: Anna.skills[1]: expected an object of a kind of Skill, by the name of its class, found {}
heroes.json5: line 4: Boris.home: there is no "Nowhere"
heroes.json5: line 4: Boris.badge: there is no "Gold"
heroes.json5: line 4: Boris.sped: there is no such field
heroes.json5: line 5: Clara.skills: expected at most 2 members, not 3
heroes.json5: line 7: Dora.rival: there is no "Emil"
heroes.json5: line 9: Merlin: there is no class of assets named Wizard
heroes.json5: line 10: Heal: there is no class of assets named HealSkill
)");
    const Hero* anna = assets.Find<Hero>("Anna");
    ASSERT_NE(anna, nullptr);
    // Refused values leave the defaults, here speed 1 and amount 2. From Anna's skills only the {}
    // is dropped, whereas Clara's list of three goes over its limit of 2 and is dropped as a
    // whole. The first Boris wins over the second and keeps his rival.
    EXPECT_EQ(anna->speed, 1);
    ASSERT_EQ(anna->skills.size(), 1u);
    EXPECT_EQ(As<HealSkill>(anna->skills[0])->amount, 2);
    EXPECT_TRUE(assets.Find<Hero>("Clara")->skills.empty());
    EXPECT_EQ(assets.Find<Hero>("Boris")->rival, anna);
}

// Boris is a Ghost without a wish and cannot be used. The Blues lose their captain and the Greens
// their only seat, so both teams fall away, and with them both rivals of the Reds. The Reds
// themselves stay, with Anna as captain, as the one member and in the one seat left.
TEST_F(AssetsTest, WhoNamesWhatCannotBeUsedMeetsNothingEmpty) {
    assets.AddText("heroes.json5", R"({
Team: {
    Reds: { captain: "Anna", members: ["Boris", "Anna", "Nobody"], seats: [{ who: "Boris" }, { who: "Anna" }],
        rivals: ["Blues", "Greens"] },
    Blues: { captain: "Boris", seats: [{ who: "Anna" }] },
    Greens: { captain: "Anna", seats: [{ who: "Boris" }] },
},
Hero: { Anna: {} },
Ghost: { Boris: { speed: 2 } },
})");
    const Team* reds = assets.Find<Team>("Reds");
    ASSERT_NE(reds, nullptr);
    EXPECT_EQ(reds->members, std::vector{reds->captain});
    ASSERT_EQ(reds->seats.size(), 1u);
    EXPECT_EQ(reds->seats[0].who, reds->captain);
    EXPECT_TRUE(reds->rivals.empty());
    EXPECT_EQ(assets.Find<Team>("Blues"), nullptr);
    // Only the causes and the teams that fell away are told. That the Reds lost a member, a seat
    // and two rivals through them brings no further problems.
    EXPECT_EQ(assets.Check(), (std::vector<std::string>{
                                  "heroes.json5: line 3: Reds.members[2]: there is no \"Nobody\"",
                                  "heroes.json5: line 9: Boris.wish: expected a text",
                                  "heroes.json5: line 5: Blues: it cannot do without something that is not there",
                                  "heroes.json5: line 6: Greens: it cannot do without something that is not there"}));
}

TEST_F(AssetsTest, AGameDoesNotStartWithoutOneOfItsClasses) {
    // Taken before anything is added, so that the checks below begin with the texts of this test.
    const size_t before = ForEachContent(0, [](const Json&) {});
    assets.AddText("a.json5", R"({ Hero: { Fritz: { skills: [{ class: "HealSkill" }] } } })");
    // Hero and HealSkill are both registered, so this call must not throw.
    RequireClassesOfContent(before);
    assets.AddText("b.json5", R"({ Hero: { Greta: { skills: [{ class: "Levitation" }] } } })");
    try {
        RequireClassesOfContent(before);
        // Reached only when nothing was thrown, which would mean that the unknown class went
        // unnoticed.
        FAIL();
    } catch (const InvalidOperation& error) {
        EXPECT_STREQ(error.what(), "b.json5: line 1: Greta: there is no class named Levitation");
    }
}

TEST_F(AssetsTest, OnceAllIsMadeItsTextIsForgottenAndMoreCanCome) {
    const char* const heroes = R"({ Hero: { Fritz: {}, Greta: { skills: [{ class: "HealSkill" }] } } })";
    assets.AddText("a.json5", heroes);
    // Goes on until LoadNext has nothing more to make. Only when all assets of a text exist is the
    // text forgotten.
    while (assets.LoadNext()) {}
    const auto count = [] {
        size_t texts = 0;
        ForEachContent(0, [&](const Json&) { ++texts; });
        return texts;
    };
    EXPECT_EQ(count(), 0u);
    // Names heroes whose text is gone by now. They must be found as finished assets, and only this
    // new text is visited.
    assets.AddText("b.json5", R"({ Team: { Reds: { captain: "Greta", seats: [{ who: "Fritz" }] } } })");
    RequireClassesOfContent();
    EXPECT_EQ(count(), 1u);
    ASSERT_NE(assets.Find<Team>("Reds"), nullptr);
    EXPECT_EQ(assets.Find<Team>("Reds")->captain, assets.Find<Hero>("Greta"));
    EXPECT_TRUE(assets.Check().empty());
}

TEST_F(AssetsTest, EventsHaveOthersActByName) {
    assets.AddText("heroes", R"({ Hero: {
        Anna: { onWon: [{ target: "Boris", action: "Run" }, { target: "Boris", action: "Fly" }, ["Boris", "Run"]] },
        Boris: {},
    } })");
    Hero* anna = assets.Find<Hero>("Anna");
    std::string logged;
    // The third event is a list, which gives target and action in their order. Boris therefore
    // runs twice and his speed goes from 1 to 2 to 4, while Fly, between the two, is only logged
    // and does not stop the one after it.
    LogReader before = SetLogReader([&](LogLevel, const std::string& text) { logged += text; });
    Invoke(anna->onWon);
    // Put back before the test ends, because the reader writes into the local variable logged.
    SetLogReader(before);
    EXPECT_EQ(anna->onWon[0].target, assets.Find<Hero>("Boris"));
    EXPECT_EQ(assets.Find<Hero>("Boris")->speed, 4);
    EXPECT_EQ(logged, "Hero has no action Fly");
}

// FindUnique goes by the label of the text: Boris has none and does not stand in Anna's way. A
// class without any asset gives null.
TEST_F(AssetsTest, OneOfAClassIsFoundByItsClass) {
    assets.AddText("settings", R"({ labels: ["Unique"], Hero: { Anna: {} } })");
    assets.AddText("others", R"({ Hero: { Boris: {} } })");
    EXPECT_EQ(assets.FindUnique<Hero>(), assets.Find<Hero>("Anna"));
    EXPECT_EQ(assets.FindUnique<Badge>(), nullptr);
}

TEST_F(AssetsTest, CopiesHaveTheirOwnNameAndObjects) {
    assets.AddText("heroes", R"({ Hero: { Anna: { speed: 3, rival: "Anna", skills: ["HealSkill"] } } })");
    Hero* anna = assets.Find<Hero>("Anna");
    std::shared_ptr<Hero> copy = Assets::Copy(*anna, "Anna___2");
    EXPECT_EQ(copy->Name(), "Anna___2");
    EXPECT_EQ(copy->Id(), NameHash("Anna___2"));
    // Handles are not redirected: Anna is her own rival, so the copy's rival is Anna and not the
    // copy.
    EXPECT_EQ(copy->rival, anna);
    EXPECT_EQ(copy->seenRival, 3);
    // The objects a copy owns are made anew, unless shareObjects has both point to the same ones.
    EXPECT_NE(copy->skills[0], anna->skills[0]);
    EXPECT_EQ(Assets::Copy(*anna, "Anna", {.shareObjects = true})->skills[0], anna->skills[0]);
    EXPECT_EQ(assets.Find<Hero>("Anna___2"), nullptr);

    Handle<Hero> handle = copy.get();
    // The nameless copy made above has ended already and left its name there, so it is cleared
    // before the one that counts.
    Hero::destroyed.clear();
    copy.reset();
    EXPECT_EQ(handle, nullptr);
    // The space without "!" tells that the rival, the original Anna, was still there when the copy
    // ended.
    EXPECT_EQ(Hero::destroyed, "Anna___2 ");
}

TEST_F(AssetsTest, ANameCanDescribeWhatNobodyDefined) {
    // Serves a name such as "⭐", but not a word: "Gold" is told once for Boris and once for Clara.
    assets.SetStandIn<Badge>([](const std::string&) { return std::make_shared<Badge>(); });
    assets.AddText("heroes", R"({
        Hero: { Anna: { badge: "⭐" }, Boris: { badge: "Gold" }, Clara: { badge: "Gold" } },
    })");
    EXPECT_EQ(assets.Check().size(), 2u) << "a word must be the name of an asset";
    EXPECT_EQ(assets.Find<Hero>("Anna")->badge->Name(), "⭐");
    EXPECT_EQ(assets.Find<Hero>("Boris")->badge, assets.Find<Hero>("Clara")->badge);
    // These are the three heroes. The badge made for "⭐" is not counted among the assets.
    EXPECT_EQ(assets.All().size(), 3u);
}

// Does without the fixture, because the frame has to end inside the test while the handle outlives
// it.
TEST(Assets, AreAllThereWhenTheyAreToldOfTheEnd) {
    Types::Get().Add<Hero>();
    Handle<Hero> anna;
    Hero::destroyed.clear();
    {
        Frame frame;
        Assets::Get().AddText("heroes", R"({ Hero: { Anna: { rival: "Boris" }, Boris: { rival: "Anna" } } })");
        anna = Assets::Get().Find<Hero>("Anna");
        EXPECT_TRUE(anna);
    }
    EXPECT_FALSE(anna);
    // Neither name has a "!", so each hero could still reach the other when told. Were Anna
    // destroyed before Boris is told, his handle would be empty and the text would end in "Boris!
    // ".
    EXPECT_EQ(Hero::destroyed, "Anna Boris ");
    Types::Get().Clear();
}

}  // namespace dawn
