/*
 * Tries the examples of docs/content.md in a real game, so that a page which has fallen behind the
 * code is noticed. A copy of the content is made, the examples are written into it, and their
 * names are entered in the lists through which the game finds them. This happens while the
 * arguments of the base class are prepared, before the app is initialized. The tests then look up
 * the new things by name and play with them.
 */
#include <filesystem>

#include "engine/content/Assets.h"
#include "engine/system/Files.h"
#include "framework/session/IGameCycle.h"
#include "framework/ui/testing/ScreenTest.h"
#include "game/app/App.h"
#include "game/cards/CharacterCardCollection.h"
#include "game/drifters/DrifterCenter.h"
#include "game/modes/VirodaMode.h"
#include "game/modules/Module.h"
#include "game/modules/Places.h"
#include "game/quests/QuestsController.h"
#include "game/resources/CurrencyProviders.h"
#include "game/resources/ResourceSkin.h"

namespace dawn {

// A designer has done what docs/content.md says, with the examples that stand there, and begins a new game.
class ContentPageTest : public PlayingTest {
protected:
    ContentPageTest() : PlayingTest({.dataFolder = FreshFolder(), .contentFolder = ContentWithExamples(), .seed = 1}) {
        App::Initialize({.skipTutorials = true});
        Pass(10);
    }

    // Static, because it runs before the base class is constructed, when there is no object yet to
    // call it on.
    static std::string ContentWithExamples() {
        namespace fs = std::filesystem;
        const std::string folder = fs::absolute(testing::TempDir() + "ContentPageTest.content").string();
        // What an earlier run left has to go first: without an option to overwrite, the copy fails
        // on a file that already exists.
        fs::remove_all(folder);
        fs::copy("content", folder, fs::copy_options::recursive);
        // These are the headings of the page, word for word, and they serve as file names too. A
        // chapter renamed there has to be renamed here.
        for (const char* chapter :
             {"Adding a hero", "Adding a traveller", "Adding a quest", "Adding a quest of the day",
              "Adding a trader's bargain", "Adding an offer", "Adding a currency"})
            Write(folder + "/" + chapter + ".json5", "{" + ExampleOf(chapter) + "}");
        AddToList(folder + "/cards/heroes.json5", "HeroCollection: {", "cards: [", R"("Baker")");
        AddToList(folder + "/drifters/people.json5", "AccountDrifters: {", "drifters: [", R"("Peddler")");
        // The high weight favours the peddler when travellers are chosen, so the test needn't wait
        // long for him.
        AddToList(folder + "/drifters/cities.json5", "ManyDrifters: {", "entries: [",
                  R"({ id: "Peddler", weight: 999 })");
        AddToList(folder + "/quests/first_city.json5", "C1_Power: {", "quests: [", R"("C1_BigWell")");
        const std::string stage = ExampleOf("Adding a stage to the arena");
        // A stage is an entry in a list, not a file of its own. Its text is cut at the last comma,
        // because AddToList puts one after the entry.
        AddToList(folder + "/battles/arena.json5", "AdventureSettings", "stages: [", stage.substr(0, stage.rfind(',')));
        AddToList(folder + "/store/offers.json5", "LimitedOffersSettings", "limitedOffers: [", R"("pack_rain")");
        AddToList(folder + "/resources/account.json5", "AccountResources: {", "resources: {",
                  R"(Shells: "ShellsSkin")");
        return folder;
    }
    static void Write(const std::string& file, const std::string& text) {
        if (!ReplaceFile(file, text)) throw std::runtime_error(file + " can't be written");
    }
    static std::string ExampleOf(const std::string& chapter) {
        const std::string page = ReadFile("docs/content.md").value_or(""), opening = "```json5\n";
        // The line break after the heading is part of the search: without it "Adding a quest"
        // would also match "Adding a quest of the day".
        const size_t start = page.find(opening, page.find("\n## " + chapter + "\n")) + opening.size();
        return page.substr(start, page.find("```", start) - start);
    }
    static void AddToList(const std::string& file, const char* owner, const std::string& list,
                          const std::string& entry) {
        std::string text = ReadFile(file).value_or("");
        // The list is searched for from its owner onwards, since others in the file may have a
        // list of the same name. A missing owner makes this fail too, so one check covers both.
        const size_t place = text.find(list, text.find(owner));
        if (place == text.npos) throw std::runtime_error(file + " has no " + owner + " with " + list);
        // The entry goes first in the list: "cards: [" becomes "cards: ["Baker", ". JSON5 accepts
        // the comma even when nothing follows.
        Write(file, text.insert(place + list.size(), entry + ", "));
    }
};

// Compared with an empty list, not counted, so a failure prints the mistakes themselves.
TEST_F(ContentPageTest, TheExamplesHaveNoMistakes) { EXPECT_EQ(Assets::Get().Check(true), std::vector<std::string>()); }

TEST_F(ContentPageTest, ANewHeroIsCollected) {
    const CardID baker = Assets::Get().Find<CharacterCardConfig>("Baker")->cardID;
    EXPECT_EQ(static_cast<int>(baker), 34);
    CharacterCard* card = ServicesRegistry::Get<ICardCollection>()->GetCard(baker);
    ASSERT_TRUE(card);
    EXPECT_FALSE(card->IsUnlocked());
    card->AddShards(card->ShardsToStarLevel(), {});
    card->StarLevelUp();
    EXPECT_TRUE(card->IsUnlocked());
}

TEST_F(ContentPageTest, ANewCurrencyIsKept) {
    const Currency shells = *ParseEnum<Currency>("Shells");
    EXPECT_EQ(Skin(shells)->Name(), "Shells");
    Data(shells)->Add(5);
    // Saved and loaded again, to see that the save keeps a currency which came with the content.
    ServicesRegistry::Get<IGameCycle>()->TryCreateAutoSave();
    ServicesRegistry::Get<IGameCycle>()->Continue();
    Pass(20);
    EXPECT_EQ(Data(shells)->Amount(), 5);
}

TEST_F(ContentPageTest, ANewTravellerComes) {
    VirodaMode::Get()->CheatLoadCenter(1);
    Pass(180);
    const DrifterId peddler = Assets::Get().Find<DrifterConfig>("Peddler")->id;
    EXPECT_TRUE(DrifterMechanic::Get()->GetDrifter(peddler).IsReadyForExchange());
}

TEST_F(ContentPageTest, ANewQuestCounts) {
    const auto* before = Assets::Get().Find<QuestInfo>("C1_HandPump");
    // The quest that comes before is marked as done in the saved state. The game is then loaded
    // anew, so that its quests are set up from that state and the new one becomes active.
    QuestsController::Current()->GetEntity().GetOrAddComponent<QuestsStatus>().Complete({before->Id(), 0});
    ServicesRegistry::Get<IGameCycle>()->TryCreateAutoSave();
    ServicesRegistry::Get<IGameCycle>()->Continue();
    Pass(20);
    const auto quest = QuestsController::Current()->Quests().GetQuest(
        [](const Quest& one) { return one.Info().Name() == "C1_BigWell"; });
    ASSERT_TRUE(quest);
    EXPECT_EQ(quest->State(), QuestState::Active);
    ICenter::Current()->FindModule(Places::Module_Water)->SetLevel(3);
    EXPECT_EQ(quest->State(), QuestState::AwaitingForClaim);
    const BigNumber gems = Data(Currency::Gems)->Amount();
    quest->Claim();
    EXPECT_EQ(Data(Currency::Gems)->Amount() - gems, 20);
}

}  // namespace dawn
