/*
 * Goes through the store and its chests: which buttons are offered, what a chest costs, how opened
 * chests are shown and what chances are told. Tests tap as a player does, call the chest
 * controller directly to use up a chest, or hand a ready-made ChestOpeningResult to ChestResults
 * when the contents must be known. Pass() between steps lets the screens catch up before they are
 * read.
 */
#include "engine/canvas/Layout.h"
#include "game/app/tests/CityTest.h"
#include "game/cards/CharacterCardCollection.h"
#include "game/cards/interface/HeroScreenIds.h"
#include "game/cards/interface/HeroesTest.h"
#include "game/chests/ChestScreenIds.h"
#include "game/chests/Chests.h"
#include "game/resources/ResourceScreenIds.h"
#include "game/screens/store/ChestDropRateScreen.h"
#include "game/screens/store/ChestPanels.h"

namespace dawn {

class StoreTest : public CityTest {
protected:
    // Counts the reported lines that contain the text anywhere, so a short text can match several
    // kinds of event.
    int Count(const std::string& event) const {
        return static_cast<int>(std::ranges::count_if(
            host.outside.events.Lines(), [&](const std::string& line) { return line.find(event) != line.npos; }));
    }
    void LookAt(ChestType type) {
        ShowAllAbout(*As<StoreChestConfig>(chests.Settings().GetChest(type)));
        Pass();
    }
    // Taken once for the whole test; that holds because no test of this fixture restarts the game.
    ChestMechanicController& chests = *ServicesRegistry::Get<ChestMechanicController>();
};

TEST_F(StoreTest, AllChestsShareAShelfInEveryWideWindow) {
    Open(Screens::Store);
    const std::pair<Vector2, size_t> windows[] = {
        {{1920, 1080}, 5}, {{1920, 1200}, 5}, {{1600, 1200}, 5}, {{1080, 2000}, 3}};
    for (const auto& [size, onAShelf] : windows) {
        Application::Get().windowSize = size;
        // PerLine() is read only after a pass, so that the layout can follow the new size. Even
        // 1600x1200 must hold five; the tall window holds three.
        Pass(1);
        EXPECT_EQ(Find("chestShelf")->Get<LayoutGroup>()->PerLine(), onAShelf) << size.x << "x" << size.y;
    }
}

TEST_F(StoreTest, AFreeChestThenOneForAVideoThenNoneForHours) {
    Open(Screens::Store);
    Tap("claimButton");
    Pass(2);
    EXPECT_GT(Count("rare_free"), 0);
    EXPECT_EQ(Text("counter"), "1");  // there was one more thing in it
    Tap("skipButton");
    Tap("continueButton");
    EXPECT_FALSE(ui.IsShowing(Screens::ChestOpenScreen));

    EXPECT_EQ(Find("claimButton"), nullptr);
    Tap("adsButton");
    Pass(40);
    Tap("adsButton");
    EXPECT_GT(Count("rare_ads"), 0);
    Tap("skipButton");
    Tap("continueButton");
    EXPECT_EQ(Find("adsButton"), nullptr);
    host.Sleep(8 * 3600 + 60);
    Pass(10);
    Tap("continueButton");  // he was away
    Open(Screens::Store);
    EXPECT_NE(Find("claimButton"), nullptr);
}

TEST_F(StoreTest, WhoLeavesDuringTheVideoGetsHisChest) {
    // Uses up the free chest, so that the store offers the one for a video.
    chests.Open(*chests.Settings().GetFreeChest(), ChestSource::store);
    Open(Screens::Store);
    Tap("adsButton");
    // The store is gone before the video ends, so the chest must not depend on the screen that
    // asked for it.
    ui.HideUiElement(Screens::Store);
    Pass(40);
    EXPECT_TRUE(ui.IsShowing(Screens::ChestOpenScreen));
    EXPECT_FALSE(chests.IsAdsAvailable(ChestType::Rare));
}

TEST_F(StoreTest, FiveChestsArePaidOnceAndShownTogether) {
    Give(Currency::KeyChestEpic, 6);
    LookAt(ChestType::Epic);
    Tap("buyButton");
    // 6 keys less 5 leave 1, and five openings are reported. One skip and one continue then close
    // the screen for all five.
    EXPECT_EQ(Data(Currency::KeyChestEpic)->Amount()->AsInt(), 1);
    EXPECT_EQ(Count("first chest_obtaining"), 5);
    Tap("skipButton");
    Tap("continueButton");
    EXPECT_FALSE(ui.IsShowing(Screens::ChestOpenScreen));
}

TEST_F(StoreTest, AKeyCanBeUsedWhereGemsAreShort) {
    LookAt(ChestType::Epic);
    const SkinSwitcher& look = *ui.GetActiveUiElement<ChestPopup>()->prices->buyButton->skinSwitcher;
    // Index 1 is the look without a key and 0 the look with one. The open popup has to change in
    // both directions: when the key comes and when it is spent.
    EXPECT_EQ(look.Index(), 1);
    Give(Currency::KeyChestEpic, 1);
    Pass();
    EXPECT_EQ(look.Index(), 0);
    Tap("buyButton");
    EXPECT_EQ(Data(Currency::KeyChestEpic)->Amount()->AsInt(), 0);
    EXPECT_EQ(look.Index(), 1);
}

TEST_F(StoreTest, GemsAreOnlySpentByPlayersWhoAreSure) {
    Give(Currency::Gems, 1000);
    // Read after the gift, as the player may have had gems before. Cancelling must leave this
    // amount, confirming takes 500.
    const BigNumber gems = Data(Currency::Gems)->Amount();
    LookAt(ChestType::Epic);
    Tap("buyFiveButton");
    Tap("cancelButton");
    EXPECT_EQ(Data(Currency::Gems)->Amount(), gems);
    Tap("buyFiveButton");
    Tap("confirmButton");
    EXPECT_EQ((gems - Data(Currency::Gems)->Amount()).AsInt(), 500);
    EXPECT_TRUE(ui.IsShowing(Screens::ChestOpenScreen));
}

TEST_F(StoreTest, ATotemChestIsNotSoldWhileAVideoBringsIt) {
    // Enough gems, so that their lack can't be the reason for the missing buyButton.
    Give(Currency::Gems, 1000);
    LookAt(ChestType::TotemRare);
    EXPECT_EQ(Find("buyButton"), nullptr);
    chests.Open(*chests.Settings().GetChest(ChestType::TotemRare), ChestSource::store);
    Pass();
    EXPECT_EQ(Find("adsButton"), nullptr);
    EXPECT_NE(Find("buyButton"), nullptr);
}

TEST_F(StoreTest, ChestsOfOneMomentAreShownOneAfterTheOther) {
    const ChestConfig& chest = *chests.Settings().GetChest(ChestType::Common);
    for (int i = 0; i < 2; ++i) ChestResults::Get().Show(chests.Open(chest, ChestSource::store));
    Pass(2);
    // The counter tells how many things are still to come after the one in view: 2 means 3 things
    // and 3 taps. The second chest is of the same kind and must start with the same counter,
    // things - 1.
    const int things = std::stoi(Text("counter")) + 1;
    for (int tap = 0; tap < things; ++tap) Tap(tap == 1 ? "rewardPanel" : "chest");  // wherever it is
    EXPECT_EQ(Find("chest"), nullptr);
    Tap("continueButton");
    Pass(2);
    EXPECT_EQ(Text("counter"), std::to_string(things - 1));
    Tap("skipButton");
    Tap("continueButton");
    EXPECT_FALSE(ui.IsShowing(Screens::ChestOpenScreen));
}

TEST_F(StoreTest, ATapBesideAnOpenChestGoesOn) {
    Application::Get().windowSize = {1920, 1080};
    ChestResults::Get().Show(chests.Open(*chests.Settings().GetChest(ChestType::Common), ChestSource::store));
    Pass(2);
    // The loop includes 0, so a counter of 2 gives three taps: two for the things to come and one
    // to reach the view of all.
    for (int left = std::stoi(Text("counter")); left >= 0; --left) {
        Input::Get().Tap({30, 540});
        Pass();
    }
    EXPECT_NE(Find("continueButton"), nullptr) << "all of it together";
}

TEST_F(StoreTest, ChancesAreThoseOfAWholeChest) {
    ChestConfig& chest = *chests.Settings().GetChest(ChestType::Epic);
    Open(Screens::ChestDropRateScreen, &chest);
    // First stands an epic hero: of those who can be met by now, the one who came last.
    const ICardCollection& heroes = *ServicesRegistry::Get<ICardCollection>();
    CardID first = CardID::None;
    const DropsCollection& drops = chest.dropsCollection;
    const DropChance cards = ServicesRegistry::Get<RollsMechanicController>()->CalculateDropChance(drops)[0];
    float best = 0, all = 0;
    for (size_t i = 0; i < cards.weights.size(); ++i) {
        const CardID hero = cards.list->rewards[i].reward.card;
        const auto weight = static_cast<float>(cards.weights[i]);
        all += weight;
        // A weight of 0 is a hero who can't come out of this chest. Among the epic ones the
        // highest id wins, and his row is expected to be the first.
        if (weight > 0 && heroes.GetCard(hero)->Rarity() == CardRarity::Epic && hero > first)
            std::tie(first, best) = std::pair(hero, weight);
    }
    std::string shown;
    for (const ChestDropRateSectionPanel* section : ui.GetActiveUiElement<ChestDropRateScreen>()->sections->Panels()) {
        if (section->header->Text() == chest.Name()) shown = section->layout->Panels()[0]->rateText->Text();
    }
    // With a weight of 3 out of 400 in all, 100 * 8 * 3 / 400 gives 6.0%.
    EXPECT_EQ(shown, Format("{0:F1}%", 100 * 8 * best / all)) << "8 draws in each chest";
}

TEST_F(StoreTest, AChestTellsWhatIsInItAndOpensThere) {
    Open(Screens::Store);
    Tap("chest");
    EXPECT_EQ(Text("titleText"), chests.Settings().GetFreeChest()->Name());
    Tap("claimButton");
    ASSERT_TRUE(ui.IsShowing(Screens::ChestOpenScreen));
    Tap("skipButton");
    Tap("continueButton");
    EXPECT_FALSE(chests.IsFreeAvailable(ChestType::Rare));
    EXPECT_TRUE(ui.GetActiveUiElement<ChestPopup>()->claims->adsButton->IsShowing()) << "the next one is for a video";
}

TEST_F(StoreTest, ShardsPromiseNoStarToAHeroWhoHasThemAll) {
    CharacterCard& toni = *ServicesRegistry::Get<ICardCollection>()->GetCard(Heroes::Wrenchgirl);
    while (!toni.IsMaxLevel()) toni.StarLevelUp();
    toni.AddShards(1000, {});
    auto result = std::make_shared<ChestOpeningResult>(*chests.Settings().GetChest(ChestType::Epic));
    // Heroes in cards bring shards, those in fullCards, used by the tests below, come as a whole.
    // The result is made by hand, so the test doesn't depend on what a chest happens to give.
    result->cards = {Heroes::Wrenchgirl};
    ChestResults::Get().Show(result);
    Pass(2);
    EXPECT_EQ(Text("shardsText"), "Has all the stars there are");
}

TEST_F(StoreTest, AHeroOutOfAChestIntroducesHimself) {
    auto result = std::make_shared<ChestOpeningResult>(*chests.Settings().GetChest(ChestType::Legendary));
    result->fullCards = {Heroes::Cook};
    ChestResults::Get().Show(result);
    Pass(3);
    ASSERT_TRUE(ui.IsShowing(Screens::NewHeroStatePanel));
    Tap("nickname");
    EXPECT_FALSE(ui.IsShowing(Screens::NewHeroStatePanel));
    EXPECT_TRUE(ui.IsShowing(Screens::ChestOpenScreen));
}

TEST_F(StoreTest, WhoWantsToSeeItAllReadsWhoHasJoined) {
    auto result = std::make_shared<ChestOpeningResult>(*chests.Settings().GetChest(ChestType::Legendary));
    result->cards = {Heroes::Policegirl};
    result->fullCards = {Heroes::Cook, Heroes::Wrenchgirl};
    // Both ways lead past the introductions of the two whole heroes, and the view at the end still
    // has to name who joined.
    for (const char* way : {"close", "skipButton"}) {
        ChestResults::Get().Show(result);
        Pass();
        Tap(way);
        Pass(2);
        EXPECT_FALSE(ui.IsShowing(Screens::NewHeroStatePanel)) << way;
    }
    EXPECT_TRUE(CanRead("Joins us"));
}

}  // namespace dawn
