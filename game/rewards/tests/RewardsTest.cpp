/*
 * Checks rewards from their JSON or factory form up to what the player holds afterwards, along
 * with joining, summaries and time skips. The fixture loads the content folders and plays the city
 * itself, with fixed income, so expected amounts can be worked out by hand. Give claims a reward
 * and returns what was announced as flying, while Told only creates rewards and writes down their
 * ids and amounts. Draws are scripted wherever a random card matters.
 */
#include <gtest/gtest.h>

#include "engine/content/Assets.h"
#include "engine/content/FieldsJson.h"
#include "engine/random/Random.h"
#include "framework/core/MessageService.h"
#include "framework/core/VersionsController.h"
#include "framework/entities/Components.h"
#include "framework/entities/Dimension.h"
#include "game/cards/interface/HeroesTest.h"
#include "game/numbers/ProgressiveValues.h"
#include "game/resources/CurrencyStatuses.h"
#include "game/resources/SoftMoney.h"
#include "game/rewards/RewardSummary.h"
#include "game/rewards/TimeSkips.h"

namespace dawn {
namespace {

// Keeps shards and stars in memory. A hero counts as joined from star level 1, so the first
// StarLevelUp is what unlocks him.
struct PlainCard : Mortal, ICard {
    PlainCard(CardID id, CardRarity rarity) : id(id), rarity(rarity) {}
    CardID ID() const override { return id; }
    CardRarity Rarity() const override { return rarity; }
    const SpriteSource& Portrait() const override { return portrait; }
    const Property<int>& Shards() const override { return shards; }
    const Property<int>& StarLevel() const override { return starLevel; }
    bool IsUnlocked() const override { return starLevel > 0; }
    bool CanStarLevelUp() const override { return false; }
    void AddShards(int amount, const CurrencyAddContext&) override { shards = shards + amount; }
    void StarLevelUp() override { starLevel = starLevel + 1; }

    CardID id;
    CardRarity rarity;
    SpriteSource portrait;
    Property<int> shards, starLevel;
};

// The cards that exist and those that can be drawn are separate lists, so a test can empty the
// draw while GetCard still finds everybody. A hero who comes again is worth 40 shards.
struct PlainCards : ICardCollectionForRewards {
    ICard* GetCard(CardID id) const override {
        for (const auto& card : cards) {
            if (card->id == id) return card.get();
        }
        return nullptr;
    }
    const std::vector<CardID>& AvailableToRoll() const override { return toRoll; }
    int FullCharacterToShards() const override { return 40; }

    std::vector<std::unique_ptr<PlainCard>> cards;
    std::vector<CardID> toRoll;
};

struct RewardsTest : testing::Test, IProductionResources, ICurrencyIncomeSubProvider {
    Frame frame;
    Lifetime life;
    VersionsController versions{"0.26.3"};
    MessageService messages;
    Dimension general{DimensionName::General};
    GlobalCurrencyStatus account;
    LocalCurrencyStatus city;
    PlainCards cards;
    TimeSkipController* timeSkips;
    std::string flown;

    // The order matters: types are registered before the content that is read as them, and content
    // is loaded before the entity that is built from it.
    RewardsTest() {
        Types& types = Types::Get();
        types.Clear();
        RegisterGraphics(types);
        RegisterEntities(types);
        RegisterNumbers(types);
        RegisterResources(types);
        RegisterRewards(types);
        ServicesRegistry::Register(life, versions);
        ServicesRegistry::Register(life, messages);
        ServicesRegistry::Register<ICardCollectionForRewards>(life, cards);
        ServicesRegistry::Register<IProductionResources>(life, *this);
        CurrencyProvider::Get().Register(life, account);
        CurrencyProvider::Get().Register(life, city);
        CurrencyIncomeProvider::Get().Register(life, *this);
        // Tests rely on this order: cards[0] is Cook, cards[1] Disco and cards[2] Squid. Among the
        // Epic ones, Disco is therefore draw 0 and Squid draw 1.
        for (auto [id, rarity] : {std::pair{Heroes::Cook, CardRarity::Rare},
                                  {Heroes::Disco, CardRarity::Epic},
                                  {Heroes::Squid, CardRarity::Epic}}) {
            cards.cards.push_back(std::make_unique<PlainCard>(id, rarity));
            cards.toRoll.push_back(id);
        }

        Assets& assets = Assets::Get();
        assets.SetStandIn<Sprite>(Sprite::Named);
        assets.AddFolder("content/resources");
        assets.AddText(
            "chests",
            "{ Sprite: { ChestCommonIcon: {}, ChestRareIcon: {}, ChestEpicIcon: {}, ChestLegendaryIcon: {} } }");
        assets.AddFolder("content/rewards");
        // Content with errors is reported here, before a test gets to use it.
        EXPECT_EQ(assets.Check(), std::vector<std::string>());
        Entity* entity = general.CreateEntity(assets.Find<EntityBuilder>("AccountTimeSkips"));
        timeSkips = &entity->GetOrCreateController<TimeSkipController>();

        // Writes each flying skin as its target and amount, such as "Gems 150; ", which is the
        // form that Give returns.
        messages.Receive<RewardsClaimedMessage>().Subscribe(life, [this](const RewardsClaimedMessage& message) {
            for (const RewardClaimedSkin& skin : message.rewards) {
                flown += NameOf(skin.targetType) + " " + skin.amount.ToString() + "; ";
            }
        });
    }
    // The registry is shared by the whole process, so it is left empty for whoever comes next.
    ~RewardsTest() override { Types::Get().Clear(); }

    // The city makes the first two resources, 2 and 5 a second.
    const IResourceSkin* FindResource(Currency) const override { return nullptr; }
    std::vector<Currency> MadeNow() const override { return {Currency::CenterResource1, Currency::CenterResource2}; }
    // Any currency but CenterResource1 earns 5 a second.
    bool Get(Currency id, CurrencyIncomeInfo& value) override {
        value.maxIncome = id == Currency::CenterResource1 ? 2 : 5;
        return true;
    }

    static RewardInfo Read(const char* json) { return FromJson<RewardInfo>(Json::Parse(json)); }
    // The factor is applied before the claim, since it changes the amount that will be paid.
    // Emptying flown on return keeps one call's output out of the next.
    std::string Give(const RewardInfo& info, float factor = 1) {
        std::shared_ptr<IReward> reward = info.CreateReward();
        if (factor != 1) reward->Modify(factor);
        reward->Claim();
        reward->OnAfterClaimed();
        return std::exchange(flown, "");
    }
    // "Gems 150, CardEpic 5"
    static std::string Told(const std::vector<RewardInfo>& rewards) {
        // Nothing is claimed here, so the balances stay as they were.
        std::string told;
        for (const RewardInfo& info : rewards) {
            auto reward = info.CreateReward();
            told += (told.empty() ? "" : ", ") + NameOf(reward->RewardId()) + " " + reward->RewardAmount().ToString();
        }
        return told;
    }
};

// Something that cannot be added up.
struct NewLook : Asset, IRewardItem {
    // Creates no reward, which lets a test see what RewardInfo gives in its place.
    dawn::RewardType RewardType() const override { return dawn::RewardType::ModuleSkin; }
    std::shared_ptr<IReward> CreateReward(int, bool) const override { return nullptr; }
    std::shared_ptr<IRewardInfo> AsRewardInfo(int) const override { return nullptr; }
};

}  // namespace

TEST_F(RewardsTest, ContentDescribesWhatPlayersGet) {
    EXPECT_EQ(Give(Read(R"({ type: "Gems", amount: 100 })"), 1.5f), "Gems 150; ");
    EXPECT_EQ(Data(Currency::Gems)->Amount(), 150);
    // 2 a second for 10 minutes is 2 * 600 = 1,200.
    EXPECT_EQ(Give(Read(R"({ type: "CenterResource1", amountType: "Timed", minutes: 10 })")), "Other 1,200; ");
    // Half of 5 is 2.5, which is rounded to 2, and the stored count has to agree.
    EXPECT_EQ(Give(Read(R"({ item: "SmallSupplyBox", amount: 5 })"), 0.5f), "Inventory 2; ");
    EXPECT_EQ(timeSkips->Count(TimeSkipType::TimeSkip0), 2);
    EXPECT_EQ(Give(Read(R"({ card: "Cook", amount: 10 })"), 2), "Cards 20; ");
    EXPECT_EQ(cards.cards[0]->shards, 20);

    // Each of the three shards is drawn by itself: Squid, Squid, then Disco. That is why three
    // separate cards fly, and why Disco ends with 1 shard and Squid with 2.
    Random::Engine().Script({1, 1, 0});
    EXPECT_EQ(Give(Read(R"({ rarity: "Epic", amount: 3 })")), "Cards 1; Cards 1; Cards 1; ");
    EXPECT_EQ(cards.cards[1]->shards, 1);
    EXPECT_EQ(cards.cards[2]->shards, 2);
}

TEST_F(RewardsTest, AHeroJoinsOnceAndIsWorthShardsLater) {
    RewardInfo hero = Read(R"({ card: "Disco", isFullCharacter: true })");
    EXPECT_FALSE(hero.HasAmount());
    // Both claims look alike on the screen, as one card. The first raises the star level to 1 and
    // the second leaves it there and adds 40 shards.
    for (int i = 0; i < 2; ++i) EXPECT_EQ(Give(hero), "Cards 1; ");
    EXPECT_EQ(cards.cards[1]->starLevel, 1);
    EXPECT_EQ(cards.cards[1]->shards, 40);
    const auto again = hero.CreateReward();
    // Claimed before it is listed, so the list can tell the outcome: 40 shards of a hero who had
    // joined already.
    again->Claim();
    EXPECT_EQ(ListTogether({again}).front()->Amount(), "40") << "what came, not who";
}

TEST_F(RewardsTest, TheCardThatWasShownIsGiven) {
    RewardInfo info = RewardInfo::Card(CardRarity::Epic, 4, true);
    // One draw for each of the two calls below: Disco first, then Squid. The later one replaces
    // the earlier, so all 4 shards go to Squid.
    Random::Engine().Script({0, 1});
    info.AsRewardInfo();
    auto shown = std::dynamic_pointer_cast<CardRewardInfo>(info.AsRewardInfo());
    EXPECT_EQ(shown->id, Heroes::Squid);
    Give(info);
    EXPECT_EQ(cards.cards[2]->shards, 4);

    // With nobody to draw, the card is None but the rarity is kept, so the reward can still be
    // shown as a random Epic card.
    cards.toRoll.clear();
    auto random = std::dynamic_pointer_cast<CardRewardInfo>(info.AsRewardInfo());
    EXPECT_EQ(random->id, CardID::None) << "nobody can be drawn yet";
    EXPECT_EQ(random->rarity, CardRarity::Epic);
}

TEST_F(RewardsTest, EqualRewardsAreJoined) {
    RewardInfo gems = RewardInfo::AbsoluteResource(Currency::Gems, 100, true);
    RewardInfo half = RewardInfo::AbsoluteResource(Currency::Gems, 50, true);
    // The two amounts of gems meet although a card stands between them, and the sum of 150 takes
    // the place of the first.
    EXPECT_EQ(Told(JoinReward({gems, RewardInfo::Card(CardRarity::Rare, 2, true), half})), "Gems 150, CardRare 2");
    // Squid is Epic, so his 3 shards and the 2 random ones are joined by rarity into 5.
    EXPECT_EQ(Told(JoinReward({RewardInfo::Card(Heroes::Squid, 3), RewardInfo::Card(CardRarity::Epic, 2, true)})),
              "CardEpic 5");
    // Declared before the reward that points to it. As the skin creates no reward, 10 gems come
    // instead, and they must stay apart from the 50 rather than become 60.
    NewLook skin;
    RewardInfo look;
    look.item = &skin;
    EXPECT_EQ(Told(JoinReward({look, half})), "Gems 10, Gems 50") << "the gems for the skin are no others";
}

TEST_F(RewardsTest, CurrenciesStandForRewards) {
    struct Case {
        Currency id;
        int amount;
        const char* reward;
    };
    // Oil, the time skip and the card keep their id and amount. ChestCommon and Gears both come
    // out as 10 gems, even though 4 Gears are asked for.
    for (const Case& c : {Case{Currency::Oil, 3, "Oil 3"},
                          {Currency::ChestCommon, 1, "Gems 10"},
                          {Currency::TimeSkipSuperSmall, 2, "TimeSkipSuperSmall 2"},
                          {Currency::CardRare, 4, "CardRare 4"},
                          {Currency::Gears, 4, "Gems 10"}}) {
        EXPECT_EQ(Told({RewardInfo::CreateFromId(c.id, c.amount)}), c.reward);
    }
}

TEST_F(RewardsTest, ATimeSkipPaysWhatFits) {
    // One box makes 1,800 of the first resource and 4,500 of the second, at 2 and 5 a second for
    // 15 minutes. The cap cuts only the second, to 1,000.
    city.GetResource(Currency::CenterResource2).SetCapGetter([] { return 1000; });
    timeSkips->AddTimeSkip(TimeSkipType::TimeSkipSuperSmall, 1);
    // Asks for two boxes but owns one, so the payout is worked out for one.
    ResourcesConsumeCache payout = timeSkips->GetPayout(TimeSkipType::TimeSkipSuperSmall, 2);
    EXPECT_EQ(payout.amount, 1);
    EXPECT_EQ(payout.fullyAdded, 1);
    auto flies = timeSkips->UseTimeSkip(TimeSkipType::TimeSkipSuperSmall, payout);
    ASSERT_TRUE(flies);
    EXPECT_EQ(flies->size(), 2u);
    EXPECT_EQ(city.GetResource(Currency::CenterResource1).Amount(), 1800);
    EXPECT_EQ(city.GetResource(Currency::CenterResource2).Amount(), 1000);
    // The same payout is refused the second time, and the balance checked below shows that a
    // refusal pays nothing.
    EXPECT_FALSE(timeSkips->UseTimeSkip(TimeSkipType::TimeSkipSuperSmall, payout)) << "there is none left";
    EXPECT_EQ(city.GetResource(Currency::CenterResource1).Amount(), 1800);
}

TEST_F(RewardsTest, ASummaryCountsAndLastsUntilItIsCleared) {
    RewardSummary summary;
    summary.Add(*RewardInfo::AbsoluteResource(Currency::Gems, 100, true).CreateReward());
    summary.Add(*RewardInfo::AbsoluteResource(Currency::Gems, 50, true).CreateReward());
    summary.Add(*RewardInfo::Card(Heroes::Cook, 10).CreateReward());
    // Disco has not joined, as nothing is claimed in this test, so he counts as a full card and
    // not as shards.
    summary.Add(*Read(R"({ card: "Disco", isFullCharacter: true })").CreateReward());
    summary.Add(*Read(R"({ item: "BigSupplyBox", amount: 3 })").CreateReward());
    // The list is read from a copy that was saved and loaded, so a map left out of Save would show
    // up as a missing number.
    std::string bytes = SaveStream::GetBytes({&summary});
    auto [loaded] = SaveStream::LoadFromBytes<RewardSummary>(bytes);
    std::string listed;
    for (const auto& info : loaded->GetAll(nullptr)) listed += info->Amount() + " ";
    // The order is that of GetAll: one full hero, 10 shards of Cook, 100 + 50 gems and 3 boxes.
    EXPECT_EQ(listed, "1 10 150 3 ");
    loaded->Clear();
    EXPECT_TRUE(loaded->GetAll(nullptr).empty());
}

TEST_F(RewardsTest, OldMoneyIsSpentOnlyWhileThereIsEnough) {
    // A second entity from the same builder, used here only to carry the money controller.
    Entity* player = general.CreateEntity(Assets::Get().Find<EntityBuilder>("AccountTimeSkips"));
    auto& money = player->GetOrCreateController<MoneyController>();
    money.AddMoney(8);
    EXPECT_TRUE(money.TrySpendMoney(5));
    // 8 less 5 leaves 3, too little for another 5, and the refused attempt must not touch the 3.
    EXPECT_FALSE(money.TrySpendMoney(5));
    EXPECT_EQ(money.MoneyLeftInt(), 3);
    // Taking 5 from 3 stops at 0 instead of going down to -2.
    money.AddMoney(-5);
    EXPECT_EQ(money.MoneyLeftInt(), 0);
}

}  // namespace dawn
