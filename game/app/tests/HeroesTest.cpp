/*
 * Plays through the life of a hero: training, stars, missing shards, joining the player, and
 * skills that act on the module he manages. The tests tap the card screens or call the card
 * directly, then compare the card, the currencies and the shown text. For skills, the fixture
 * turns whatever a skill boosts into one number per module, so that a value from before the skill
 * can be compared with one from after it. Two tests walk through cities 0 to 4 and ask every
 * manager they find there.
 */
#include <set>

#include "framework/localization/Localization.h"
#include "game/app/tests/CityTest.h"
#include "game/cards/CardInfo.h"
#include "game/cards/CharacterCardCollection.h"
#include "game/cards/CharacterCardSkill.h"
#include "game/cards/interface/HeroScreenIds.h"
#include "game/cards/interface/HeroesTest.h"
#include "game/modes/VirodaMode.h"
#include "game/modules/CanteenModule.h"
#include "game/modules/MainModule.h"
#include "game/modules/OtherModules.h"
#include "game/modules/StorageModules.h"
#include "game/rewards/Reward.h"
#include "game/screens/city/GameView.h"
#include "game/screens/heroes/CardCollectionScreen.h"
#include "game/screens/heroes/CardInfoScreen.h"
#include "game/survivors/AgentsController.h"
#include "game/survivors/Hospital.h"
#include "game/survivors/VirodaAgent.h"

namespace dawn {

class HeroesTest : public CityTest {
protected:
    // The result is dereferenced at once, so the id must be one that the collection knows.
    CharacterCard& Hero(CardID id) { return *ServicesRegistry::Get<ICardCollection>()->GetCard(id); }
    // What a module has of something that skills boost: the more, the better.
    static float Use(const ModuleController& module, BoostedProperty property) {
        // Each cast gives null for a module of another kind, and the cases that need it then
        // return 0. A boost that does not fit its module therefore reads 0 before and after, and
        // cannot pass as an improvement.
        const auto* work = dynamic_cast<const WorkModuleController*>(&module);
        const auto* canteen = dynamic_cast<const CanteenModuleController*>(&module);
        const auto* generator = dynamic_cast<const MainModuleController*>(&module);
        const auto* tower = dynamic_cast<const WatchtowerModuleController*>(&module);
        switch (property) {
            case BoostedProperty::HeroEfficiency: return module.ManagerEffect();
            case BoostedProperty::ProductionAmount:
                return work ? work->ProductionProvider().TemporaryProductionResources(1, false)[0].amount.AsFloat() : 0;
            // Less time is better, so it is inverted: going from 10 to 8 raises the result from
            // 0.1 to 0.125.
            case BoostedProperty::ProductionSpeed: return work ? 1 / work->TemporaryProductionTime() : 0;
            // Taken from 1 so that a lower ratio counts as more: 0.5 gives 0.5, and 0.4 gives 0.6.
            case BoostedProperty::GeneratorProduction: return generator ? 1 - generator->TemperatureRatio() : 0;
            case BoostedProperty::GeneratorWaterConsumption:
                // Inverted like the production time: a consumption of 20 gives 0.05, and 16 gives
                // 0.0625.
                return generator ? 1 / generator->ConsumptionPerMinute()[0].amount.AsFloat() : 0;
            // Relies on the order of Needs(): food comes first, rest second.
            case BoostedProperty::KitchenFoodStatAmount: return canteen ? canteen->Needs()[0].amount.AsFloat() : 0;
            case BoostedProperty::KitchenRestStatAmount: return canteen ? canteen->Needs()[1].amount.AsFloat() : 0;
            case BoostedProperty::CureChance:
                // The chance is read from the current hospital and not from the module passed in,
                // so the type has to be checked first.
                return module.ModuleType() == ModuleType::Hospital ? HospitalModuleController::Current()->CureChance()
                                                                   : 0;
            case BoostedProperty::AgentSpeed: return tower ? tower->SpeedPercent() : 0;
        }
        return 0;
    }
    void Open(CharacterCard& card) {
        // Named with its class because this overload hides the ones of CityTest. It is forced
        // since tests go from hero to hero while a card is still showing.
        CityTest::Open(Screens::CardInfo, CardInfoScreenContext::DefaultOpen(card), {.force = true});
    }
};

TEST_F(HeroesTest, AHeroIsTrainedUntilHeNeedsAStarAndTheMissingShardsAreBought) {
    CharacterCard& toni = Hero(Heroes::Wrenchgirl);
    Give(Currency::CardLevelResource, 100'000);
    Give(Currency::Gems, 1000);
    Tap("tabs[0]");
    Tap("agentPicture");
    // Worked out before the tap, because afterwards ResourcesToLevel() speaks of the next level.
    const BigNumber left = Data(Currency::CardLevelResource)->Amount() - toni.ResourcesToLevel().amount;
    Tap("levelButton");
    EXPECT_EQ(toni.Level(), 2);
    EXPECT_EQ(Data(Currency::CardLevelResource)->Amount(), left);

    // The number of taps only has to be enough to reach the limit; those beyond it must change
    // nothing, as the single tap further down confirms for the currency.
    for (int tap = 0; tap < 12; ++tap) Tap("levelButton");
    EXPECT_EQ(toni.Level(), toni.MaxLevel(1)) << "no further without a star";
    const BigNumber spared = Data(Currency::CardLevelResource)->Amount();
    Tap("levelButton");
    EXPECT_EQ(Data(Currency::CardLevelResource)->Amount(), spared);

    // Leaves him exactly two shards short. The popup then sells two for 2 * 10 gems, and the star
    // uses up all shards, hence the zero below.
    toni.AddShards(toni.ShardsToStarLevel() - 2, {});
    const BigNumber gems = Data(Currency::Gems)->Amount();
    const SingleCurrencyInstance wheels = toni.AdditionalResourcesToLevel();
    Give(wheels.type, wheels.amount);
    Tap("starLevelButton");
    const PriceButton& button = *ui.GetActiveUiElement<CardUpgradeInfoPopup>()->buyButton;
    // Asserted, not just expected, because the next line reads the first panel. The wheels are
    // shown there.
    ASSERT_EQ(button.prices->Panels().size(), 2u) << "it takes wheels, too";
    EXPECT_EQ(button.prices->Panels()[0]->amount->Text(), wheels.amount.ToString());
    Tap("buyButton");
    EXPECT_EQ(toni.StarLevel(), 2);
    EXPECT_EQ(toni.Shards(), 0);
    EXPECT_EQ((gems - Data(Currency::Gems)->Amount()).AsInt(), 2 * 10) << "a rare shard costs 10";
    Give(Currency::CardStarLevelResource, 5);
    Tap("levelButton");
    EXPECT_EQ(toni.Level(), toni.MaxLevel(1) + 1);
}

TEST_F(HeroesTest, WhoNeedsAStarAfterHisLastNitraSaysSoOnAButtonThatLooksLikeOne) {
    CharacterCard& toni = Hero(Heroes::Wrenchgirl);
    // One level below the limit, so that a single tap takes him to the point where only a star
    // helps.
    toni.UnlockAndSetLevel(toni.MaxLevel(1) - 1);
    ICurrencyData& nitra = *Data(Currency::CardLevelResource);
    nitra.Spend(nitra.Amount(), {});
    Open(toni);
    const SkinSwitcher& look = *ui.GetActiveUiElement<CardInfoScreen>()->levelButton->skinSwitcher;
    EXPECT_EQ(look.Index(), 1);
    // Exactly the price of one level, so the stock is empty again after the tap. The look must
    // still go back to index 0, since it is no longer the currency that is missing.
    Give(Currency::CardLevelResource, toni.ResourcesToLevel().amount);
    Tap("levelButton");
    EXPECT_EQ(Text("levelButton"), "One more star first");
    EXPECT_EQ(look.Index(), 0);
}

TEST_F(HeroesTest, AStarForGemsTakesTheWheelsThatAreThere) {
    CharacterCard& toni = Hero(Heroes::Wrenchgirl);
    toni.UnlockAndSetLevel(toni.MaxLevel(1));
    // Taken once and used for all four rounds below, although each of them buys him a further
    // star.
    const int needed = toni.AdditionalResourcesToLevel().amount.AsInt();
    ASSERT_GT(needed, 0);
    ICurrencyData &wheels = *Data(Currency::CardStarLevelResource), &gems = *Data(Currency::Gems);
    // None, one too few, just enough and seven too many. If 5 are needed, he starts with 0, 4, 5
    // and 12 and must be left with 0, 0, 0 and 7.
    for (const int had : {0, needed - 1, needed, needed + 7}) {
        wheels.Spend(wheels.Amount(), {});
        Give(Currency::CardStarLevelResource, had);
        Give(Currency::Gems, toni.MissingShardsCost().Get(Currency::Gems));
        // Worked out before the purchase, since a new star changes what the card needs next.
        const BigNumber left = gems.Amount() - toni.MissingShardsCost().Get(Currency::Gems);
        ASSERT_TRUE(toni.TryBuyStarLevel());
        EXPECT_EQ(wheels.Amount(), std::max(0, had - needed)) << had;
        EXPECT_EQ(gems.Amount(), left) << had;
    }
}

TEST_F(HeroesTest, NeighboursAreATapAwayAndShowWhatTheyCanBecome) {
    const auto all = ServicesRegistry::Get<ICardCollection>()->GetSortedAllCards();
    CharacterCard &first = *all.front(), &last = *all.back();
    Open(first);
    EXPECT_EQ(Text("attackText"), first.Config().Attack(first.StarLevel(), first.Level()).ToStatFormat());
    // Going back from the first hero leads to the last, so the list is a ring, and going forward
    // again closes it.
    Tap("previousButton");
    EXPECT_EQ(Text("titleText"), last.Config().name.Localize());
    constexpr int Most = CharacterCard::MaxStarLevel;
    // The neighbour is shown at the highest star and the top level for it, while the hero opened
    // first was shown with his present star and level.
    EXPECT_EQ(Text("attackText"), last.Config().Attack(Most, last.MaxLevel(Most)).ToStatFormat());
    Tap("nextButton");
    EXPECT_EQ(Text("titleText"), first.Config().name.Localize());

    // They stay his neighbours when he overtakes them.
    CharacterCard &second = *all[1], &third = *all[2];
    second.UnlockAndSetLevel(1);
    third.UnlockAndSetLevel(1);
    Open(third);
    // The neighbour's name is read from the screen and not from the list above, because the two
    // unlocks may already have changed the order.
    Tap("previousButton");
    const std::string before = Text("titleText");
    Tap("nextButton");
    // Level 60 is meant to move him in the sorting while his card stays open. The button has to
    // follow the order from when the card was opened.
    third.UnlockAndSetLevel(60);
    Tap("previousButton");
    EXPECT_EQ(Text("titleText"), before);
}

TEST_F(HeroesTest, WhoHasAllShardsJoinsAndIsIntroduced) {
    CharacterCard& cook = Hero(Heroes::Cook);
    // One shard short, so the first tap on the button must leave him locked.
    cook.AddShards(cook.ShardsToStarLevel() - 1, {});
    Open(cook);
    Tap("unlockButton");
    EXPECT_FALSE(cook.IsUnlocked());
    cook.AddShards(1, {});
    Pass();
    Tap("unlockButton");
    EXPECT_TRUE(cook.IsUnlocked());
    EXPECT_TRUE(ui.IsShowing(Screens::NewHeroStatePanel));
    EXPECT_EQ(Text("nickname"), cook.Config().name.Localize());
}

TEST_F(HeroesTest, WhoJoinsAsARewardKeepsTheShardsThatWereCollectedForHim) {
    CharacterCard& cook = Hero(Heroes::Cook);
    // Enough shards to join by himself and two more, yet he comes through the reward, which must
    // not use any of them up.
    cook.AddShards(cook.ShardsToStarLevel() + 2, {});
    const int collected = cook.Shards();
    FullCardReward(cook.Rarity(), cook.ID()).Claim({});
    EXPECT_EQ(cook.StarLevel(), 1);
    EXPECT_EQ(cook.Shards(), collected);
    EXPECT_TRUE(cook.CanStarLevelUp()) << "they pay for his next star";
}

// For a layout that wants it.
TEST_F(HeroesTest, TheTabCallsWhenThereIsSomethingToDo) {
    SceneObject& tab = ui.GetActiveUiElement<GameView>()->tabsPanel->tabs[0]->Owner();
    const HeroesTabIndicator indicator;
    // Declared after the indicator, so it ends before the indicator is destroyed.
    Lifetime showing;
    indicator.ShowAt(tab, showing);
    auto isCalling = [&tab] {
        // Looked up on every call, because the badge may not exist yet; none at all counts as not
        // calling.
        const SceneObject* badge = tab.FindBelow("badge");
        return badge && badge->IsActive();
    };
    Give(Currency::CardLevelResource, 100);
    EXPECT_TRUE(isCalling()) << "Toni can be trained";
    CityTest::Open(Screens::CardCollection);
    ui.HideUiElement(Screens::CardCollection);
    // More of the same currency is no news once the collection has been opened. The shards for the
    // cook below are, so they make the tab call again.
    Give(Currency::CardLevelResource, 100);
    EXPECT_FALSE(isCalling()) << "the player has seen it";
    Hero(Heroes::Cook).AddShards(Hero(Heroes::Cook).ShardsToStarLevel(), {});
    EXPECT_TRUE(isCalling());
}

// In every city, each hero does what he is asked for, and what it is for gets better.
TEST_F(HeroesTest, SkillsImproveWhatTheirModuleReallyDoes) {
    std::set<CardID> atHome;
    for (int city = 0; city < 5; ++city) {
        VirodaMode::Get()->CheatLoadCenter(city);
        Pass(15);
        // Every module gets a level and the generator runs before anything is measured, so that
        // the values of Use() come from working modules.
        for (ModuleController* module : ICenter::Current()->Modules()) module->SetLevel(1);
        MainModuleController::Current()->SetActive(true);
        for (ModuleController* module : ICenter::Current()->Modules()) {
            const ICharacterCard* manager = module->ManagerInfo().Manager();
            if (!manager) continue;
            CharacterCard& hero = Hero(manager->ID());
            const std::string who = NameOf(hero.ID()) + " in " + NameOf(module->RefContext());
            // A hero belongs to one module at a time, so if two modules of a city named the same
            // manager, one of them would fail here.
            EXPECT_EQ(hero.CurrentModule(), module) << who << " manages another module here as well";
            hero.UnlockAndSetLevel(1);
            atHome.insert(hero.ID());
            const SkillEffect* effect = hero.VirodaSkill().effect.get();
            if (dynamic_cast<const ProduceModuleResourceSkillEffect*>(effect)) {
                // What such a skill makes is not measured; it is enough that the module is one
                // that works.
                EXPECT_TRUE(dynamic_cast<const IWorkModule*>(module)) << who << " finds nothing that is made";
            }
            const auto* boost = dynamic_cast<const PropertyModifierSkillEffect*>(effect);
            if (!boost) continue;
            const float before = Use(*module, boost->target);
            hero.UseSkill();
            // Asks for more than 4 percent: a value of 100 has to rise above 104. Where Use()
            // knows nothing of the property, 0 is compared with 0 and the test fails.
            EXPECT_GT(Use(*module, boost->target), before * 1.04f) << who << ": " << NameOf(boost->target);
        }
    }
    // The set has gathered the managers of all five cities, so whoever is absent from it manages
    // nothing in any of them.
    for (const CharacterCard* hero : ServicesRegistry::Get<ICardCollection>()->GetSortedAllCards()) {
        EXPECT_TRUE(atHome.contains(hero->ID())) << NameOf(hero->ID()) << " has no home";
    }
}

// The city has nothing to ask for: tanks are full, everybody is well and at home, and the generator rests.
TEST_F(HeroesTest, NobodyPaysForASkillThatHasNothingToDo) {
    for (int city = 0; city < 5; ++city) {
        VirodaMode::Get()->CheatLoadCenter(city);
        Pass(15);
        AgentsController& people = *AgentsController::Current();
        for (ModuleController* module : ICenter::Current()->Modules()) {
            module->SetLevel(1);
            auto* work = dynamic_cast<WorkModuleController*>(module);
            while (work && work->Workers().Count() > 0) people.TryToResignFrom(*work);
        }
        MainModuleController::Current()->SetActive(false);
        // A loop of its own, after the one that sets the levels, and before the tanks are filled:
        // filled any earlier, they would have room again once the heroes enlarge them.
        for (ModuleController* module : ICenter::Current()->Modules()) {
            if (const ICharacterCard* manager = module->ManagerInfo().Manager())
                Hero(manager->ID()).UnlockAndSetLevel(1);  // his tank is larger then
        }
        for (const auto& cure : people.Cures()) cure();
        Give(Currency::Water, 1'000'000'000);
        Give(Currency::Oil, 1'000'000'000);
        people.Calm(1);
        for (ModuleController* module : ICenter::Current()->Modules()) {
            const ICharacterCard* manager = module->ManagerInfo().Manager();
            if (!manager) continue;
            CharacterCard& hero = Hero(manager->ID());
            // Without this a skill could be refused because it is still resting, and the check of
            // the timer at the end would mean nothing.
            hero.ResetSkill();
            const SkillEffect* effect = hero.VirodaSkill().effect.get();
            const auto* boost = dynamic_cast<const PropertyModifierSkillEffect*>(effect);
            const auto* made = dynamic_cast<const ProduceModuleResourceSkillEffect*>(effect);
            // These are left out because the quiet city does not make them useless: exchanges,
            // boosts of the hero's own efficiency, and production outside of storage modules.
            // Production into a storage module is still tested, as its tank is full.
            const bool isOfUse = dynamic_cast<const ResourceExchangeSkillEffect*>(effect) ||
                                 (boost && boost->target == BoostedProperty::HeroEfficiency) ||
                                 (made && !dynamic_cast<const StorageModuleController*>(module));
            if (isOfUse) continue;
            SCOPED_TRACE(NameOf(hero.ID()) + ": " + hero.VirodaSkillBrings().Why());
            // A refusal has to be free: the currency of the price stays as it was and no cooldown
            // begins.
            const BigNumber before = Data(hero.VirodaSkillUsePrice().type)->Amount();
            EXPECT_FALSE(hero.VirodaSkillBrings().Why().empty());
            EXPECT_FALSE(hero.TryUseSkill());
            EXPECT_EQ(Data(hero.VirodaSkillUsePrice().type)->Amount(), before);
            EXPECT_FALSE(hero.VirodaSkillCooldownTimer().Get()) << "he needs no rest";
        }
    }
}

TEST_F(HeroesTest, SkillsSayInEveryLanguageWhatTheirNextLevelBrings) {
    for (const char* language : {"en", "ru"}) {
        Localization::Get().SetLanguage(language);
        for (CharacterCard* hero : ServicesRegistry::Get<ICardCollection>()->GetSortedAllCards()) {
            Open(*hero);
            for (const char* skill : {"skillPanel", "skillInfoPanel", "raidSkillPanel"}) {
                Tap(skill);
                const std::string about = Text("descriptionText"), next = Text("growthText") + Text("nextText");
                // No opening bracket may be left in any of the three texts. They are joined so
                // that one search covers them and a failure prints them whole.
                EXPECT_EQ((about + next).find('['), std::string::npos) << about << next;
                // Closes the panel of this skill but keeps the card, on which the next one is
                // tapped.
                ui.HideElementsExcept(TransitionMode::Force, {Screens::CardInfo});
            }
        }
    }
}

}  // namespace dawn
