/*
 * Opens chests and rolls drop lists built from the game's own content, and checks what comes out,
 * what is saved and what players are told about the chances. The fixture registers the types, then
 * the services, then reads the content, and only then creates the account entity whose controllers
 * the tests use. Exact results come from scripted random numbers or from sacks and streaks;
 * chances are checked by opening 100000 chests and comparing the counts with DropRates. Types,
 * Assets, Random and the services are reached globally, so the fixture has to set them up for each
 * test.
 */
#include "game/chests/Chests.h"

#include <gtest/gtest.h>

#include <cmath>
#include <map>
#include <numeric>
#include <set>

#include "engine/content/Assets.h"
#include "engine/content/FieldsJson.h"
#include "engine/models/SolidModel.h"
#include "engine/models/figures/FigureModel.h"
#include "engine/motion/SkeletalAnimation.h"
#include "engine/random/Random.h"
#include "framework/core/MessageRouting.h"
#include "framework/core/MessageService.h"
#include "framework/core/VersionsController.h"
#include "framework/entities/Components.h"
#include "framework/entities/Dimension.h"
#include "framework/entities/EntityRx.h"
#include "framework/time/ServerTimeController.h"
#include "framework/time/TimeSystem.h"
#include "game/cards/CharacterCardCollection.h"
#include "game/cards/interface/HeroesTest.h"
#include "game/resources/CurrencyStatuses.h"
#include "game/rewards/RewardSummary.h"
#include "game/totems/TotemsMechanic.h"

namespace dawn {
namespace {

// The game's own chests and heroes.
struct ChestsTest : testing::Test {
    Frame frame;
    // Registrations and subscriptions made with this lifetime end together with the fixture.
    Lifetime life;
    VersionsController versions{"0.26.3"};
    MessageService messages;
    ServerTimeController serverTime;
    TimeSystem time;
    Dimension general{DimensionName::General};
    GlobalCurrencyStatus account;
    Assets& assets = Assets::Get();
    Entity* entity = nullptr;
    ChestMechanicController* chests = nullptr;
    RollsMechanicController* rolls = nullptr;
    CharacterCardCollectionController* cards = nullptr;
    // The values of each analytics message about a chest, in order, with a space after each.
    std::string told;

    ChestsTest() {
        Types& types = Types::Get();
        // The table of types is global, so whatever was registered before must go first.
        types.Clear();
        RegisterGraphics(types);
        RegisterMotion(types);
        RegisterMessageRouting(types);
        RegisterFigures(types);
        RegisterModels(types);
        RegisterEntities(types);
        RegisterTime(types);
        RegisterNumbers(types);
        RegisterResources(types);
        RegisterCards(types);
        RegisterRewards(types);
        RegisterChests(types);
        RegisterTotems(types);
        ServicesRegistry::Register(life, versions);
        ServicesRegistry::Register(life, messages);
        ServicesRegistry::Register(life, serverTime);
        ServicesRegistry::Register(life, time);
        // A fixed date keeps cooldowns independent of the clock of the machine.
        serverTime.SetTime(DateTime(2025, 6, 1));
        time.RunTime();
        CurrencyProvider::Get().Register(life, account);
        assets.SetStandIn<Sprite>(Sprite::Named);
        for (const char* folder : {"resources", "rewards", "cards", "chests", "totems", "figures"}) {
            assets.AddFolder("content/" + std::string(folder));
        }
        assets.AddText("account",
                       R"({ EntityBuilder: { Account: { ancestors: ["AccountChests", "HeroCollection"] } } })");
        // The content must be free of complaints before a test begins. Otherwise a wrong asset
        // would show up later as a puzzling result of some chest.
        EXPECT_EQ(assets.Check(), std::vector<std::string>());
        entity = general.CreateEntity(assets.Find<EntityBuilder>("Account"));
        cards = &entity->GetOrCreateController<CharacterCardCollectionController>();
        cards->Load();
        // The account's heroes are registered twice: as the current collection, and as the one
        // that rewards go to. A run replaces the first and leaves the second, which
        // ChestsOpenWhereOnlySomeHeroesAre depends on.
        cards->RegisterAsCurrent(life);
        ServicesRegistry::Register<ICardCollectionForRewards>(life, *cards);
        // Available is not the same as unlocked: the Cook still counts as locked in the last test,
        // though this loop reaches him too.
        for (const auto& card : cards->All()) cards->SetAsAvailable(card->ID());
        chests = &entity->GetOrCreateController<ChestMechanicController>();
        rolls = &entity->GetOrCreateController<RollsMechanicController>();
        messages.Receive<ChestObtainingAnalyticMessage>().Subscribe(life, [this](const auto& message) {
            EventParameters parameters;
            message.FillInParameters(parameters);
            for (const auto& [name, value] : parameters.Values()) told += value.Write() + " ";
        });
    }
    ~ChestsTest() override { Types::Get().Clear(); }

    const ChestConfig& Find(const char* name) { return *assets.Find<ChestConfig>(name); }
    // The clock moves first and a frame runs after it, so that whatever checks the time once a
    // frame sees the new hour.
    void Pass(double hours) {
        serverTime.SetTime(serverTime.ApproximateServerTime() + TimeSpan::FromHours(hours));
        frame.Run(0.1);
    }
};

}  // namespace

// The chest holds 30 of the card resource and two single shards. The shards are summed over the
// whole collection, so the test does not depend on which heroes get them, while the shown text
// also fixes the order, cards before the resource.
TEST_F(ChestsTest, AChestGivesWhatItShows) {
    Random::Engine().Script({0, 1});
    auto result = chests->Open(Find("CommonChest"), ChestSource::quest);
    EXPECT_EQ(Data(Currency::CardLevelResource)->Amount(), 30);
    int shards = 0;
    for (const auto& card : cards->All()) shards += card->Shards();
    EXPECT_EQ(shards, 2);
    std::string shown;
    for (const auto& info : result->GetAllRewards(false)) shown += info->Amount() + " ";
    EXPECT_EQ(shown, "1 1 30 ");
}

// One chest is opened twice, first for free and then for an ad, and its analytics name changes
// with what is available at the moment. After the second opening neither way is left until time
// passes.
TEST_F(ChestsTest, TheFreeChestComesBackAndHasAdsMeanwhile) {
    const ChestConfig& chest = *chests->Settings().GetFreeChest();
    EXPECT_EQ(chests->AnalyticsName(chest), "rare_free");
    chests->Open(chest, ChestSource::store);
    EXPECT_FALSE(chests->IsFreeAvailable(ChestType::Rare));
    EXPECT_TRUE(chests->IsAdsAvailable(ChestType::Rare));
    EXPECT_EQ(chests->AnalyticsName(chest), "rare_ads");
    chests->Open(chest, ChestSource::store);
    EXPECT_FALSE(chests->IsAdsAvailable(ChestType::Rare));

    // The cooldown goes on in the save.
    std::string bytes = SaveStream::GetBytes({entity});
    auto [loaded] = SaveStream::LoadFromBytes<Entity>(bytes);
    // The old entity leaves before its loaded copy comes in, so that two sets of the same
    // controllers are not active side by side.
    entity->Disable();
    auto& later = general.AddExistingEntity(loaded).GetOrCreateController<ChestMechanicController>();
    EXPECT_FALSE(later.IsFreeAvailable(ChestType::Rare));
    // By 8.1 hours the free chest is back, counted from the opening before the save. The ad is not
    // offered then.
    Pass(8.1);
    EXPECT_TRUE(later.IsFreeAvailable(ChestType::Rare));
    EXPECT_FALSE(later.IsAdsAvailable(ChestType::Rare));
}

// The sack and the streak are both remembered in the ChestStatistic that is handed to each roll.
// With a new one for every roll neither could be observed.
TEST_F(ChestsTest, LuckComesOnceInASackAndAfterAStreak) {
    StoreChestConfig chest;
    chest.rarity = assets.Find<ChestRarityConfig>("RareChestKind");
    chest.possibleReward = RewardInfo::AbsoluteResource(Currency::Gears, 1, true);
    chest.sackAmount = 5;
    chest.isFree = true;
    chest.amountToGetLucky = 3;
    chest.possibleCurrencies = {ManagedCurrencyInfo::Absolute(Currency::Gems, 1, false)};
    ChestStatistic statistic;
    // Each run of five rolls must hold exactly one reward, wherever in the sack it falls. Four
    // sacks in a row show that a used one is followed by a fresh one.
    for (int sack = 0; sack < 4; ++sack) {
        size_t lucky = 0;
        for (int i = 0; i < 5; ++i) lucky += chest.RollResult(statistic)->rewards.size();
        EXPECT_EQ(lucky, 1u) << sack;
    }
    // The streak is counted from zero again, so the gem falls on the third and the sixth roll.
    statistic = {};
    std::string streak;
    for (int i = 0; i < 6; ++i) streak += chest.RollResult(statistic)->currencies.Get(Currency::Gems).ToString();
    EXPECT_EQ(streak, "001001");
}

TEST_F(ChestsTest, AChestAsARewardIsOpenedAndCounted) {
    // The source comes from the kind of context, as with an offer, or from a "source" parameter
    // that names it outright, as with the relocation below.
    EXPECT_EQ(GetChestSource(CurrencyAddContext::OfferPurchase("Feast", "store")), ChestSource::offer);
    EXPECT_EQ(GetChestSource(CurrencyAddContext("chest_obtaining", {{"source", "relocation"}})),
              ChestSource::relocation);
    // A reward of two chests sends two messages, one per opening, and both carry the full amount
    // of 2.
    RewardInfo::Chest(ChestType::Common, 2).CreateReward()->Claim(CurrencyAddContext::QuestReward("Dinner"));
    EXPECT_EQ(told, R"("quest" "common" 2 0 "quest" "common" 2 0 )");

    // The roguelite's have no name for analytics. They are opened all the same.
    ChestRarityConfig kind;
    kind.type = ChestType::RogueliteGold;
    ChestConfig gold;
    gold.rarity = &kind;
    gold.currencies = {ManagedCurrencyInfo::Absolute(Currency::Gems, 1, false)};
    // Three chests with one gem each make the 3 gems expected below.
    gold.CreateReward(3, true)->Claim(CurrencyAddContext::Unknown());
    EXPECT_EQ(Data(Currency::Gems)->Amount(), 3);
}

// The rewards are 1, 2 and 3 gems, so each digit of the rolled text names the reward that was
// drawn. The parts build on each other: the pool and the count left by one are where the next
// begins.
TEST_F(ChestsTest, DropListsFollowTheirRules) {
    auto list = std::make_shared<DropListConfig>();
    for (int amount : {1, 2, 3}) {
        list->rewards.push_back({RewardInfo::AbsoluteResource(Currency::Gems, amount, false), 1});
    }
    auto roll = [&](int count) {
        std::string rolled;
        for (int i = 0; i < count; ++i) {
            for (const RewardInfo& reward : rolls->Roll({{list.get(), 1}})) rolled += reward.GetAmount().ToString();
        }
        return rolled;
    };
    list->rewards[1].weight = 0;
    list->rewards[2].weight = 3;
    // The weights are now 1, 0, 3. The number 0 falls to the first reward, 1 and 3 fall to the
    // third, and the second cannot come.
    Random::Picks().Script({0, 1, 3});
    EXPECT_EQ(roll(3), "133");

    list->rewards[1].weight = 3;
    list->exclusionPoolTag = "once";
    // Whatever the weights, three rolls bring three different rewards. Each round ends with a full
    // pool, so the next one has to empty it first.
    for (int i = 0; i < 5; ++i) {
        std::string round = roll(3);
        EXPECT_EQ(std::set<char>(round.begin(), round.end()).size(), 3u) << round;
    }

    list->modifiers = {{.modifier = RollModifyType::OneForCount, .oneForCount = 30, .oneForCountTag = "rare"}};
    // Nothing comes out, but the 12 rolls are counted. That leaves 18 of 30, which is two openings
    // of ten.
    EXPECT_EQ(roll(12), "");
    DropsCollection ten{{list.get(), 10}};
    EXPECT_EQ(rolls->CalculateElapsedCount(ten, "rare"), 2);
    EXPECT_EQ(rolls->CalculateElapsedCount(ten, "other"), std::nullopt);
    // The new rule stands in front, and ten rolls do not get past one in 20 every time, so no
    // number of openings can be promised.
    list->modifiers.insert(list->modifiers.begin(),
                           {.modifier = RollModifyType::OneForCount, .oneForCount = 20, .oneForCountTag = "seldom"});
    EXPECT_EQ(rolls->CalculateElapsedCount(ten, "rare"), std::nullopt) << "not every opening gets as far as that";
    list->modifiers.erase(list->modifiers.begin());
    EXPECT_FLOAT_EQ(rolls->CalculateDropChance(ten)[0].counter, 1 / 3.f);
    // 12 and 18 make 30, so exactly one reward comes. This also shows that the calculations above
    // did not move the count.
    EXPECT_EQ(roll(18).size(), 1u);

    // By now the pool holds one place of a new round, and saving the loaded entity again must give
    // the same bytes.
    std::string bytes = SaveStream::GetBytes({entity});
    auto [loaded] = SaveStream::LoadFromBytes<Entity>(bytes);
    EXPECT_EQ(SaveStream::GetBytes({loaded.get()}), bytes);
}

// Compares the rates shown to players with real rolls of the same drop lists. Rewards are counted,
// not openings, so a rate is the expected number per opening.
TEST_F(ChestsTest, TheChancesThatPlayersReadAreThoseOfTheDraw) {
    constexpr int openings = 100000;
    const auto nameOf = [](const RewardInfo& reward) {
        return (reward.isFullCharacter ? "all of " : "") + NameOf(reward.card) + NameOf(reward.type) +
               reward.GetAmount().ToString();
    };
    // A fixed seed makes the counts the same in every run, so the test cannot fail by chance now
    // and then.
    Random::Picks() = Random(7);
    for (const char* name : {"EpicChest", "LegendaryChest"}) {
        const ChestConfig& chest = Find(name);
        std::map<std::string, double> expected, seen;
        for (const ChestDropRate& one : chest.DropRates()) expected[nameOf(one.reward)] = openings * one.rate;
        for (int i = 0; i < openings; ++i) {
            for (const RewardInfo& reward : rolls->Roll(chest.dropsCollection)) ++seen[nameOf(reward)];
        }
        // Every reward with a rate must have come at least once, and none may come that has no
        // rate.
        ASSERT_EQ(seen.size(), expected.size());
        // A count strays by about its square root, and five times that is allowed: 10000 expected
        // may be off by 500, 100 by 50.
        for (const auto& [reward, count] : expected)
            EXPECT_NEAR(seen[reward], count, 5 * std::sqrt(count)) << name << ": " << reward;
    }
}

// The currency in rewards and the card in possibleReward are refused separately, so one wrong
// chest gives two messages. Their wording and order are compared as they stand.
TEST_F(ChestsTest, BesideCurrenciesAndCardsChestsOnlyAddTotems) {
    assets.AddText("wrong",
                   R"({ ChestConfig: { Wrong: { rarity: "CommonChestKind", rewards: [["Gems", 5]],
            possibleReward: { card: "Cook" } } } })");
    Find("Wrong");
    EXPECT_EQ(assets.Check(), std::vector<std::string>({"Wrong: В Rewards можно добавлять только Тотемы",
                                                        "Wrong: В Possible Reward можно добавлять только Тотемы"}));
}

TEST_F(ChestsTest, LuckIsAsLikelyAsPlayersRead) {
    constexpr int openings = 100000;
    const auto& free = *chests->Settings().GetFreeChest();
    const ChestConfig& totems = Find("RareTotemChest");
    // Each chest has its own statistic, kept through all openings, so that sacks and streaks of
    // one do not move those of the other.
    ChestStatistic freeOnes, totemOnes;
    double epic = 0, gems = 0, things = 0;
    for (int i = 0; i < openings; ++i) {
        const auto result = free.RollResult(freeOnes);
        epic += std::ranges::count_if(result->cards,
                                      [&](CardID id) { return cards->GetCard(id)->Rarity() == CardRarity::Epic; });
        // This counts openings that brought gems, not the gems themselves.
        gems += result->currencies.Get(Currency::Gems).AsFloat() > 0;
        things += static_cast<double>(totems.RollResult(totemOnes)->rewards.size());
    }
    // Rate times amount, summed over the rewards that fit, is the number of things expected from
    // one opening.
    const auto expected = [](const ChestConfig& chest, auto fits) {
        double sum = 0;
        for (const ChestDropRate& one : chest.DropRates())
            sum += fits(one.reward) ? one.rate * static_cast<double>(one.reward.amount) : 0;
        return sum;
    };
    EXPECT_NEAR(epic / openings,
                expected(free, [](const RewardInfo& reward) { return reward.rarity == CardRarity::Epic; }), 0.001);
    // The expected sum is in gems while the count is in openings. Dividing by 10 makes them
    // comparable when gems come ten at a time.
    EXPECT_NEAR(gems / openings,
                expected(free, [](const RewardInfo& reward) { return reward.HasCurrency(Currency::Gems); }) / 10,
                0.001);
    EXPECT_NEAR(things / openings, expected(totems, [](const RewardInfo&) { return true; }), 0.001);
}

// In a run there are only its own heroes. What is won is for the account all the same.
TEST_F(ChestsTest, ChestsOpenWhereOnlySomeHeroesAre) {
    assets.AddText("run",
                   R"({ EntityBuilder: { Run: { components: [{ class: "CharacterCardCollectionSettings",
            cards: ["Cook"] }] } } })");
    auto& run = general.CreateEntity(assets.Find<EntityBuilder>("Run"))
                    ->GetOrCreateController<CharacterCardCollectionController>();
    run.Load();
    // From here on the current collection knows only the Cook, while the chest still draws from
    // the heroes of the account.
    run.RegisterAsCurrent(life);
    const auto result = chests->Open(Find("EpicChest"), ChestSource::store);
    // The next line reads the first card, so the test has to stop here if there is none.
    ASSERT_EQ(result->cards.size(), 8u);
    EXPECT_GT(cards->GetCard(result->cards[0])->Shards(), 0);
    EXPECT_FALSE(result->GetAllRewards(true).empty());
    EXPECT_ANY_THROW(FindHero(CardID::None));
}

// Reads the weights from CalculateDropChance, so the rules are checked without a random draw.
TEST_F(ChestsTest, LockedHeroesAndThoseFarAheadAreNotDrawn) {
    struct Places : IHeroPlaces {
        int CenterOf(CardID id) const override { return id == Heroes::Cook ? 2 : id == Heroes::Digger ? 6 : 1; }
        int CurrentCenterNumber() const override { return 2; }
    } places;
    ServicesRegistry::Register<IHeroPlaces>(life, places);
    DropListConfig list;
    for (CardID id : {Heroes::Wrenchgirl, Heroes::Cook, Heroes::Digger}) {
        list.rewards.push_back({RewardInfo::Card(id, 1), 100});
    }
    list.modifiers = {{.modifier = RollModifyType::ReducingWeightHeroesByCity}};
    // With the default offset of 4 and the player's city counted as 1, city 1 gives 4/4, city 2
    // gives 3/4, and city 6 gives -1/4, which is clamped to 0.
    EXPECT_EQ(rolls->CalculateDropChance({{&list, 1}})[0].weights, (std::vector{100, 75, 0}));
    // Wrenchgirl is listed but unlocked and keeps her weight, and the Cook is locked and loses
    // his. Digger is not listed, so the rule does not ask about him.
    list.modifiers = {{.modifier = RollModifyType::ExcludeNotOpenCards, .heroes = {Heroes::Wrenchgirl, Heroes::Cook}}};
    EXPECT_EQ(rolls->CalculateDropChance({{&list, 1}})[0].weights, (std::vector{100, 0, 100}));
}

}  // namespace dawn
