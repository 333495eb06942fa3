/*
 * Tests the hero cards with the game's own content, so many expected numbers come from there and
 * change with it. The fixture builds the services by hand, serves as the heroes' places and as the
 * store of two currencies, and loads one collection before each test. Every message that Write
 * knows ends up as text in one log. Tests clear that log before the step they look at and then
 * compare it whole, so the order of messages counts as well.
 */
#include <gtest/gtest.h>

#include "engine/base/Log.h"
#include "engine/content/Assets.h"
#include "engine/frame/Frame.h"
#include "engine/models/figures/FigureModel.h"
#include "engine/motion/SkeletalAnimation.h"
#include "framework/core/MessageRouting.h"
#include "framework/core/VersionsController.h"
#include "framework/entities/Dimension.h"
#include "framework/entities/EntityReferences.h"
#include "framework/time/ServerTimeController.h"
#include "framework/time/TimeSystem.h"
#include "game/cards/CharacterCardCollection.h"
#include "game/cards/interface/HeroesTest.h"
#include "game/modules/Places.h"
#include "game/rewards/RewardSummary.h"

namespace dawn {
namespace {

// A module for heroes to manage. It is an IWorkModule too, so production skills find it, and it
// makes the currency that the fixture keeps in nitra. It starts unbuilt, and tests switch that
// when they need to.
struct Hall : Mortal, IManagedModule, IWorkModule {
    Currency ProductionCurrency() const override { return Currency::CardLevelResource; }
    std::string Name() const override { return "Hall"; }
    bool IsBuilt() const override { return isBuilt; }
    dawn::RefContext RefContext() const override { return dawn::Places::Module_Resource_1; }
    bool isBuilt = false;
};

// The heroes of the game's own content.
struct CardsTest : testing::Test, IHeroPlaces, ICurrencySubProvider {
    Frame frame;
    Lifetime life;
    VersionsController versions{"0.30.0"};
    MessageService messages;
    ServerTimeController serverTime;
    TimeSystem time;
    CurrencyData nitra, gems;
    Dimension general{DimensionName::General};
    CharacterCardCollectionController* cards = nullptr;
    std::string log;
    OrderedMap<CardID, int> centers;
    int currentCenter = 1;

    CardsTest() {
        Types& types = Types::Get();
        // The registry is shared by the whole process, so what an earlier test left there has to
        // go before the types are added again.
        types.Clear();
        RegisterGraphics(types);
        RegisterMotion(types);
        RegisterMessageRouting(types);
        RegisterFigures(types);
        RegisterEntities(types);
        RegisterTime(types);
        RegisterNumbers(types);
        RegisterRewards(types);
        RegisterCards(types);
        // Content names the types registered above, so the folders come after them.
        for (const char* folder : {"content/cards", "content/figures"}) Assets::Get().AddFolder(folder);
        ServicesRegistry::Register(life, versions);
        ServicesRegistry::Register(life, messages);
        ServicesRegistry::Register(life, serverTime);
        ServicesRegistry::Register(life, time);
        ServicesRegistry::Register<IHeroPlaces>(life, *this);
        CurrencyProvider::Get().Register(life, *this);
        serverTime.SetTime(DateTime(2025, 3, 7));
        // Has to come before Load, which already unlocks the first hero; the first test reads
        // those messages from the log.
        messages.OnMessagePublished().Subscribe(life, [this](const AnyMessage& message) { Write(message); });
        cards = &general.CreateEntity(Assets::Get().Find<EntityBuilder>("HeroCollection"))
                     ->GetOrCreateController<CharacterCardCollectionController>();
        cards->Load();
    }
    ~CardsTest() override { Types::Get().Clear(); }

    // The checks don't exclude each other, so one message may write several entries. Analytics
    // events appear as their id with the values in brackets, without the names of the parameters
    // and without the two that are skipped below.
    void Write(const AnyMessage& message) {
        if (auto* star = message.As<CardStarUpMessage>()) log += "star" + std::to_string(star->starLevel) + " ";
        if (message.As<CardUnlockedMessage>()) log += "unlocked ";
        if (auto* level = message.As<LevelUpMessage>()) log += "level" + std::to_string(level->card->Level()) + " ";
        if (auto* event = message.As<IProjectAnalyticsMessage>()) {
            EventParameters parameters;
            event->FillInParameters(parameters);
            log += event->Id() + "(";
            for (auto& [name, value] : parameters.Values()) {
                if (name != "power" && name != "additional_params") log += value.Write() + " ";
            }
            log += ") ";
        }
    }
    // Heroes whom a test gives no city get 0, which stands for none.
    int CenterOf(CardID id) const override { return centers.GetOr(id, 0); }
    int CurrentCenterNumber() const override { return currentCenter; }
    bool Get(Currency id, ICurrencyData*& store) override {
        store = id == Currency::Gems ? &gems : id == Currency::CardLevelResource ? &nitra : nullptr;
        // The pointer is the answer as well: null becomes false for all currencies but the two
        // kept here.
        return store;
    }
    // Those of the first two cities.
    static std::string Names(const std::vector<CharacterCard*>& list) {
        const std::string early = "Wrenchgirl Rockergirl Cook Policegirl GasDoctor Digger ";
        std::string names;
        for (CharacterCard* card : list) {
            // The space after the name makes it match up to its end, so a name that merely begins
            // like one of these is not taken. The result keeps the order of the given list, which
            // is what the tests on sorting compare.
            if (early.find(NameOf(card->ID()) + " ") != early.npos) names += NameOf(card->ID()) + " ";
        }
        return names;
    }
};

TEST_F(CardsTest, TheFirstHeroIsThereOnceAndForAll) {
    // These messages come from the Load in the constructor. The second Load below must add none,
    // since the hero is already unlocked by then.
    EXPECT_EQ(log, "star1 unlocked level1 hero_star_level_upgrade(\"Wrenchgirl\" 1 10 ) ");
    EXPECT_TRUE(cards->GetCard(Heroes::Wrenchgirl)->IsUnlocked());
    EXPECT_EQ(cards->GetCard(Heroes::TestEnemy), nullptr);
    log.clear();
    cards->Load();
    EXPECT_EQ(log, "");
    EXPECT_EQ(cards->UnlockedCards(), 1);
    // An empty list means that the check of the content has found nothing to complain about.
    EXPECT_EQ(Assets::Get().Check(), std::vector<std::string>());
}

TEST_F(CardsTest, ShardsBecomeStarsAndStarsAllowLevels) {
    CharacterCard& cook = *cards->GetCard(Heroes::Cook);
    log.clear();
    // A negative amount is kept as a debt and writes no message: -3 and 16 make 13, the second
    // number in the log.
    cook.AddShards(-3, CurrencyAddContext::Unknown());
    cook.AddShards(16, CurrencyAddContext::Unknown());
    EXPECT_EQ(log, "game_currency_add(\"hero_fragment\" 16 13 \"unknown\" ) ");
    EXPECT_TRUE(cook.CanStarLevelUp());
    log.clear();
    cook.StarLevelUp();
    // 13 shards less the 10 for the first star leave 3.
    EXPECT_EQ(cook.Shards(), 3) << "ten unlock him";
    EXPECT_FALSE(cook.CanStarLevelUp());
    while (cook.CanLevelUp()) cook.LevelUp();
    // One star allows ten levels, so the loop above stops here until the next star.
    EXPECT_EQ(cook.Level(), 10);
    log.clear();
    // Called although CanStarLevelUp has just said no: the star comes all the same, and the 3
    // shards that he had go down to 0, not below.
    cook.StarLevelUp();
    EXPECT_EQ(log,
              "star2 game_currency_spend(\"hero_fragment\" 10 0 \"hero_star_upgrade\" ) "
              "hero_star_level_upgrade(\"Cook\" 10 20 ) ");
    EXPECT_TRUE(cook.CanLevelUp());
    EXPECT_EQ(cook.ResourcesToLevel().type, Currency::CardLevelResource);
    // The step from level 10 to 11 costs 2 of a second resource; the step after it costs none.
    EXPECT_EQ(cook.AdditionalResourcesToLevel().amount, 2);
    cook.LevelUp();
    EXPECT_EQ(cook.AdditionalResourcesToLevel().amount, 0);

    log.clear();
    // He is at level 11 by now, so asking for 5 changes nothing and writes nothing.
    cook.UnlockAndSetLevel(5);
    EXPECT_EQ(log, "");
    cook.UnlockAndSetLevel(141);
    // A jump over many levels writes a single message, and none for the stars that it brings
    // along.
    EXPECT_EQ(log, "level141 ");
    // At ten levels a star, 14 stars reach level 140, so level 141 takes the 15th.
    EXPECT_EQ(cook.StarLevel(), 15);
    cook.AddShards(100000, {});
    // The two questions are not the same: with shards in plenty he needs an upgrade but still
    // can't take the star.
    EXPECT_TRUE(cook.NeedUnlockOrUpgrade());
    EXPECT_FALSE(cook.CanStarLevelUp());
}

TEST_F(CardsTest, AManagerMultipliesWhatHisModuleMakes) {
    Hall hall;
    CharacterCard& cook = *cards->GetCard(Heroes::Cook);
    cook.SetModule(&hall);
    hall.isBuilt = true;
    // The hall is built, yet a locked hero doesn't work, and his multiplier stays at 1, which
    // changes nothing.
    EXPECT_FALSE(cook.IsWorking());
    EXPECT_EQ(cook.VirodaMultiplier(), 1);
    cook.UnlockAndSetLevel(3);
    // Unlocking him is enough; the module set before counts without being set again.
    EXPECT_TRUE(cook.IsWorking());
    EXPECT_FLOAT_EQ(cook.VirodaMultiplier().AsFloat(), 1.4f);
}

TEST_F(CardsTest, ASkillNeedsTimeBetweenUsesAndGrowsWithThem) {
    CharacterCard& digger = *cards->GetCard(Heroes::Digger);
    EXPECT_EQ(digger.VirodaSkillUsePrice().amount, 60);
    digger.UseSkill();
    EXPECT_EQ(nitra.Amount(), 50);
    EXPECT_EQ(digger.VirodaSkillUsages(), 1);
    log.clear();
    // No time has gone by since the first use, and this one works all the same, so whoever calls
    // UseSkill has to look at the cooldown timer first. It is the second use at level 0, which
    // completes the level: it pays 5 gems, sets the usages back to 0 and raises the price from 60
    // to 80.
    digger.UseSkill();
    EXPECT_EQ(log, "game_currency_add(\"gems\" 5 5 \"hero_level_up_skill\" ) viroda_skill(\"Digger\" 0 true ) ");
    EXPECT_EQ(digger.VirodaSkillLevel(), 1);
    EXPECT_EQ(digger.VirodaSkillUsages(), 0);
    EXPECT_EQ(digger.VirodaSkillUsePrice().amount, 80);

    // The time goes on while nobody looks.
    auto& status = cards->GetEntity().GetOrAddComponent<CharacterCardCollectionStatus>();
    const std::string bytes = SaveStream::GetBytes({&status});
    // Both rounds start from the same saved bytes and the same day, so the second is 9 hours after
    // the use, not 16. The cooldown ends somewhere between 7 and 9 hours.
    for (auto [away, isReady] : {std::pair(7, false), std::pair(9, true)}) {
        auto [loaded] = SaveStream::LoadFromBytes<CharacterCardCollectionStatus>(bytes);
        serverTime.SetTime(DateTime(2025, 3, 7) + TimeSpan::FromHours(away));
        // A new card over the loaded data has to work out the time left from what was saved. No
        // timer means that the skill is ready.
        CharacterCard later(digger.Config(), loaded->GetData(Heroes::Digger));
        EXPECT_EQ(later.VirodaSkillCooldownTimer().Get() == nullptr, isReady);
    }
    digger.ResetSkill();
    EXPECT_EQ(digger.VirodaSkillCooldownTimer().Get(), nullptr);
}

TEST_F(CardsTest, SkillsActOnTheCity) {
    struct City : IHeatstrokeVictims, ITemporaryEffects {
        std::vector<Callback<void()>> Cures() override {
            // Five victims share one callback that counts, so the test sees how many were cured
            // but not which.
            return std::vector<Callback<void()>>(5, [this] { ++cured; });
        }
        void CreateEffect(CardID card, RefContext module, BoostedProperty target, float value, float seconds) override {
            effect = NameOf(card) + " " + NameOf(module) + " " + NameOf(target) + " " + ToText(value) + " " +
                     ToText(seconds);
        }
        int cured = 0;
        std::string effect;
    } city;
    ServicesRegistry::Register<IHeatstrokeVictims>(life, city);
    ServicesRegistry::Register<ITemporaryEffects>(life, city);
    cards->GetCard(Heroes::GasDoctor)->UseSkill();
    // Three of the five: the skill's value sets the number, not how many are ill.
    EXPECT_EQ(city.cured, 3);

    Hall hall;
    CharacterCard& cook = *cards->GetCard(Heroes::Cook);
    cook.UseSkill();
    EXPECT_EQ(city.effect, "") << "he manages nothing";
    cook.SetModule(&hall);
    // Cook is still locked and the hall is unbuilt, yet the effect is created; it asks only for a
    // module.
    cook.UseSkill();
    EXPECT_EQ(city.effect, "Cook Module_Resource_1 KitchenFoodStatAmount 0.25 1800");

    CharacterCard& wrenchgirl = *cards->GetCard(Heroes::Wrenchgirl);
    wrenchgirl.SetModule(&hall);
    wrenchgirl.UseSkill();
    // At level 0 the least amount is minValuePerLevel itself, so the content gives 100 there.
    EXPECT_EQ(nitra.Amount(), 100) << "nothing is made yet, so it is the least";
}

TEST_F(CardsTest, ListsShowWhoComesNext) {
    Hall hall;
    centers.Set(Heroes::Digger, 2);
    centers.Set(Heroes::Policegirl, 1);
    centers.Set(Heroes::GasDoctor, 1);
    cards->GetCard(Heroes::Rockergirl)->SetModule(&hall);
    EXPECT_EQ(Names(cards->GetSortedInProgressCards()), "");
    // The current city is the first, so nobody's city lies behind the player, and Rockergirl's
    // hall is unbuilt. That leaves all of them locked and none in progress.
    EXPECT_EQ(Names(cards->GetSortedLockedCards()), "Cook Rockergirl Policegirl GasDoctor Digger ");
    currentCenter = 2;
    hall.isBuilt = true;
    // Policegirl and GasDoctor belong to city 1, which now lies behind city 2, and Rockergirl's
    // module is built. Digger's city is the current one and Cook has none, so both stay out.
    EXPECT_EQ(Names(cards->GetSortedInProgressCards()), "GasDoctor Rockergirl Policegirl ");
    cards->GetCard(Heroes::Cook)->UnlockAndSetLevel(20);
    // Unlocked heroes come first, the higher level ahead, then those in progress, then the rest.
    EXPECT_EQ(Names(cards->GetSortedAllCards()), "Cook Wrenchgirl GasDoctor Rockergirl Policegirl Digger ");
    // Only the two unlocked heroes count: levels 20 and 1 make 21, and half of that is cut to 10.
    EXPECT_EQ(cards->AverageLevel(), 10);
}

TEST_F(CardsTest, AnEventsCityHasHeroesOfItsOwnWhileItIsThere) {
    struct Account : Object {};
    // Registered under a name so that the component in the text below can refer to it by its
    // alias.
    Types::Get().Add<Account>(3003, "GameInstance");
    Assets::Get().AddText("account.json5", R"({ EntityBuilder: { Account: {
        ancestors: ["HeroCollection"], components: [{ class: "TypeComponent", alias: "GameInstance" }] } } })");
    Entity& entity = *general.CreateEntity(Assets::Get().Find<EntityBuilder>("Account"));
    auto& account = entity.GetOrCreateController<CharacterCardCollectionController>();
    // The account's collection has taken the place of the fixture's as soon as it was created.
    EXPECT_EQ(ServicesRegistry::Get<ICardCollection>(), &account);
    Lifetime event;
    cards->RegisterAsCurrent(event);
    EXPECT_EQ(ServicesRegistry::Get<ICardCollection>(), cards);
    // Rewards go on to the account while the event's heroes are the current ones.
    EXPECT_EQ(ServicesRegistry::Get<ICardCollectionForRewards>(), &account);
    event.End();
    EXPECT_EQ(ServicesRegistry::Get<ICardCollection>(), &account);
    EXPECT_EQ(ServicesRegistry::Get<IManagerCards>(), &account);

    // The game may end in the middle of the event.
    Lifetime last;
    cards->RegisterAsCurrent(last);
    // The account's controllers go while the event still holds the place, so the end of the event
    // must not bring the account's collection back.
    EntityDisableUtility::DisableControllersExceptMain(entity);
    last.End();
    EXPECT_EQ(ServicesRegistry::Get<ICardCollection>(), nullptr);
}

TEST_F(CardsTest, TheCollectionReadsAsItWasWritten) {
    auto& status = cards->GetEntity().GetOrAddComponent<CharacterCardCollectionStatus>();
    // The game has no card for TestEnemy, but asking the status for his data makes an entry, as
    // there may be in a save.
    status.GetData(Heroes::TestEnemy)->shards = 7;
    cards->SetAsAvailable(Heroes::Cook);
    cards->SetAsAvailable(Heroes::Wrenchgirl);
    // The second time adds nothing: Cook is kept once and stays in first place.
    cards->SetAsAvailable(Heroes::Cook);
    const std::string bytes = SaveStream::GetBytes({&status});
    auto [loaded] = SaveStream::LoadFromBytes<CharacterCardCollectionStatus>(bytes);
    // Writing the loaded copy again must give the same bytes, which also covers fields that the
    // checks below don't name.
    EXPECT_EQ(SaveStream::GetBytes({loaded.get()}), bytes);
    EXPECT_EQ(loaded->data.size(), cards->All().size() + 1) << "one whom the game does not know stays";
    EXPECT_EQ(loaded->GetData(Heroes::TestEnemy)->shards, 7);
    EXPECT_EQ(loaded->availableToRoll, (std::vector{Heroes::Cook, Heroes::Wrenchgirl}));
}

}  // namespace
}  // namespace dawn
