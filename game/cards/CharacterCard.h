#pragma once

#include "framework/time/Timers.h"
#include "game/analytics/AnalyticsMessages.h"
#include "game/cards/CardConfig.h"
#include "game/cards/CharacterCardSkill.h"
#include "game/resources/CurrencyInstance.h"

namespace dawn {

struct LevelUpgradeCost {
    Currency resourceType = Currency::CardLevelResource;
    Handle<ProgressiveValueAsset> resources;  // by card level

    // The price of that level, in the currency that the loaded city uses.
    SingleCurrencyInstance Resources(int level) const;
    void Describe(Fields& fields);
};

struct ShardsLevelUpgradeCost {
    int initialLevel = 1;                  // the star level that an unlocked hero begins with
    Handle<ProgressiveValueAsset> shards;  // by star level
    Handle<SimpleValueAsset> unlockedShards;
    void Describe(Fields& fields);
};

// What all heroes of one rarity have in common.
class HeroGrowth : public Asset {
public:
    CardRarity rarity = CardRarity::Rare;
    Handle<ProgressiveValueAsset> statStarLevelMultiplier, virodaMultiplier;
    ShardsLevelUpgradeCost shardsUpgradeCost;
    LevelUpgradeCost levelUpgradeCost;
    LevelUpgradeCost starLevelUpgradeCost;  // has to be paid on top on some card levels
    int maxLevelMultiplier = 10;            // card levels for each star level
    void Describe(Fields& fields) override;
};

// A hero that players collect.
class CharacterCardConfig : public BaseCardConfig {
public:
    LocalizableText name, about;
    SpriteSource head;
    Handle<HeroGrowth> growth;
    Handle<ProgressiveValueAsset> virodaMultiplier;  // of the managed module, by card level; none: that of his rarity
    Handle<CharacterCardSkill> virodaSkill;
    Handle<Asset> raidSkill;  // a RaidSkillInfo

    int InitialStarLevel() const override { return growth->shardsUpgradeCost.initialLevel; }
    int ShardsToStarLevel(int level) const override { return growth->shardsUpgradeCost.shards->Get(level).AsInt(); }
    int ShardsForUnlock() const override { return growth->shardsUpgradeCost.unlockedShards->Get().AsInt(); }
    BigNumber VirodaMultiplier(int level) const { return virodaMultiplier ? virodaMultiplier->Get(level) : 1; }

    std::string Mistake() const override;
    void Describe(Fields& fields) override;

protected:
    void OnLoaded() override;
};

// What is saved of a hero.
struct CharacterCardData {
    CardID cardID = CardID::None;
    Property<int> starLevel{0};  // 0: locked
    Property<int> shards{0};
    Property<int> level{0};
    Property<int> skillLevel{0}, skillUseAmount{0};
    Property<std::shared_ptr<SimpleTimer>> cooldownTimer;  // none when his skill is ready

    void Save(SaveStream& s);
};

// Tells where a locked hero can be met.
struct LockedMode {
    enum Kind { None, Center, Module };
    Kind mode = None;
    int centerIndex = 0;     // the city's number, from 1
    std::string moduleName;  // in the loaded city
};

// A hero of the player: stars cost shards, levels cost currencies, up to as many as his stars allow. He fights, and
// manages one module of a city, whose output he multiplies. What begins with Try takes its price.
class CharacterCard : public Mortal, public ICharacterCard {
public:
    static constexpr int MaxStarLevel = 15;

    CharacterCard(const CharacterCardConfig& config, std::shared_ptr<CharacterCardData> data);

    const CharacterCardConfig& Config() const { return config; }
    CardID ID() const override { return config.cardID; }
    CardRarity Rarity() const override { return config.rarity; }
    const SpriteSource& Portrait() const override { return config.portrait; }

    // ---- stars ----

    const Property<int>& StarLevel() const override { return data->starLevel; }
    const Property<int>& Shards() const override { return data->shards; }
    bool IsUnlocked() const override { return data->starLevel > 0; }
    // How many shards the next star costs, or unlocking him.
    int ShardsToStarLevel() const;
    float Progress() const;
    bool IsMaxLevel() const { return data->starLevel >= MaxStarLevel; }
    bool CanStarLevelUp() const override { return NeedUnlockOrUpgrade() && !IsMaxLevel(); }
    // There are shards enough, whether or not he can use them.
    bool NeedUnlockOrUpgrade() const { return data->shards >= ShardsToStarLevel(); }
    void AddShards(int amount, const CurrencyAddContext& context) override;
    void StarLevelUp() override;
    // What the next star costs whoever lacks shards for it: gems for those, and as much as he has of what else it
    // takes.
    CurrencyInstance MissingShardsCost() const;
    bool TryBuyStarLevel();

    // ---- levels ----

    const Property<int>& Level() const override { return data->level; }
    virtual int MaxLevelMultiplier() const { return config.growth->maxLevelMultiplier; }
    int MaxLevel(int starLevel) const { return starLevel * MaxLevelMultiplier(); }
    bool CanLevelUp() const { return data->level < MaxLevel(data->starLevel); }
    virtual SingleCurrencyInstance ResourcesToLevel() const {
        return config.growth->levelUpgradeCost.Resources(data->level);
    }
    // Zero on most levels, and always for a hero who only takes part in an event.
    virtual SingleCurrencyInstance AdditionalResourcesToLevel() const {
        return config.growth->starLevelUpgradeCost.Resources(data->level);
    }
    // What the next level costs, both parts together.
    CurrencyInstance LevelCost() const;
    bool TryLevelUp();
    void LevelUp();
    // Gives him the stars that the level takes, too; for presets. Never lowers anything.
    void UnlockAndSetLevel(int level);

    // ---- in battles. A locked hero shows what he will be ----

    int CurrentStarLevel() const { return IsUnlocked() ? data->starLevel : config.InitialStarLevel(); }
    int CurrentLevel() const { return IsUnlocked() ? data->level : 1; }
    int CurrentSkillLevel() const;
    BigNumber Attack() const { return config.Attack(CurrentStarLevel(), CurrentLevel()); }
    BigNumber Power() const { return config.Power(CurrentStarLevel(), CurrentLevel()); }

    // ---- in the city ----

    IManagedModule* CurrentModule() const { return currentModule.Get(); }
    void SetModule(IManagedModule* module) override { currentModule = module; }
    bool IsWorking() const { return IsUnlocked() && currentModule && currentModule->IsBuilt(); }
    BigNumber VirodaMultiplier() const override;
    LockedMode GetLockedMode() const;

    // ---- his skill in the city ----

    virtual bool HasVirodaSkill() const { return config.virodaSkill != nullptr; }
    const CharacterCardSkill& VirodaSkill() const { return *config.virodaSkill; }
    const Property<int>& VirodaSkillLevel() const { return data->skillLevel; }
    const Property<int>& VirodaSkillUsages() const { return data->skillUseAmount; }
    int VirodaSkillUsagesToLevel() const { return VirodaSkill().LevelUpData(data->skillLevel).exchangesForUp; }
    const RewardInfo& VirodaSkillRewardForLevel() const {
        return VirodaSkill().LevelUpData(data->skillLevel).rewardForUp;
    }
    SingleCurrencyInstance VirodaSkillUsePrice() const { return VirodaSkill().UsePrice(data->skillLevel); }
    // Runs until the skill can be used again; none when it is ready.
    const Property<std::shared_ptr<SimpleTimer>>& VirodaSkillCooldownTimer() const { return data->cooldownTimer; }
    std::string VirodaSkillDescription() const;
    // What the skill would do now.
    Gain VirodaSkillBrings() const { return VirodaSkill().effect->Brings(*this, data->skillLevel); }
    bool TryUseSkill();
    void UseSkill();
    // Makes the skill ready at once.
    void ResetSkill();

protected:
    virtual BigNumber BaseVirodaMultiplier() const { return config.VirodaMultiplier(data->level); }

private:
    void LevelUpVirodaSkill();

    const CharacterCardConfig& config;
    std::shared_ptr<CharacterCardData> data;
    Handle<IManagedModule> currentModule;
    Lifetime life;
};

// ---- messages ----

struct CardStarUpMessage {
    CardID cardID;
    int starLevel;
};
struct CardUnlockedMessage {
    CardID cardID;
};
struct LevelUpMessage {
    CharacterCard* card;
};
class StarLevelUpAnalyticMessage : public IEverywhereAnalyticsMessage {
public:
    explicit StarLevelUpAnalyticMessage(const CharacterCard& card) : card(card) {}
    std::string Id() const override { return "hero_star_level_upgrade"; }
    void FillInParameters(EventParameters& parameters) const override;
    const CharacterCard& card;
};
class VirodaSkillUsedAnalyticMessage : public IEverywhereAnalyticsMessage {
public:
    VirodaSkillUsedAnalyticMessage(CardID card, int skillLevel, bool levelUp)
        : card(card), skillLevel(skillLevel), levelUp(levelUp) {}
    std::string Id() const override { return "viroda_skill"; }
    void FillInParameters(EventParameters& parameters) const override;
    const CardID card;
    const int skillLevel;  // at which it was used
    const bool levelUp;
};

}  // namespace dawn
