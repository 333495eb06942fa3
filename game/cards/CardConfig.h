#pragma once

#include "engine/content/AssetReference.h"
#include "framework/assets/SpriteLoader.h"
#include "framework/localization/LocalizableText.h"
#include "game/cards/interface/Cards.h"
#include "game/numbers/ProgressiveValues.h"

// What designers set for a hero or another unit of battles, and what such units have in common.
namespace dawn {

class FactionConfig;

// The row of a battle in which a unit may stand.
#define BATTLE_ROW_TYPES(X) X(None, 0) X(Front, 1) X(Middle, 2) X(Back, 3)
NAMED_ENUM(BattleRowType, int32_t, BATTLE_ROW_TYPES)

#define CHARACTER_ROLES(X) X(Support, 0) X(Protection, 1) X(Attack, 2)
NAMED_ENUM(CharacterRole, int32_t, CHARACTER_ROLES)

class RoleConfig : public Asset {
public:
    CharacterRole value = CharacterRole::Support;
    LocalizableText label;
    SpriteSource icon;
    void Describe(Fields& fields) override;
};

struct FactionMultiplier {
    Handle<FactionConfig> faction;
    float attackMultiplier = 1;
    void Describe(Fields& fields);
};

class FactionConfig : public Asset {
public:
    LocalizableText label;
    SpriteSource icon, backgroundIcon;
    std::vector<FactionMultiplier> factionMultipliers;

    // How hard it hits units of that faction. Normally 1.
    float GetAttackMultiplier(const FactionConfig* faction) const;
    void Describe(Fields& fields) override;
};

// Stats by the unit's level.
class BattlerHeroStatsConfig : public Asset {
public:
    Handle<RoleConfig> role;
    CommonProgressiveValue attack, defence, health;
    void Describe(Fields& fields) override;
};

// How much each stat counts for the power that players see.
class PowerWeights : public Asset {
public:
    float attack = 1, defence = 1, health = 1;
    void Describe(Fields& fields) override;
};

// A unit's skill in battles, as cards show it.
class IBattleSkill {
public:
    virtual ~IBattleSkill() = default;
    virtual int MaxLevel() const = 0;
    // The level that the skill has when its unit has that level.
    virtual int CurrentLevel(int level) const = 0;
    virtual BigNumber GetPower(int level) const = 0;
    // The level that the unit needs for that level of the skill.
    virtual int GetRequiredLevel(int skillLevel) const = 0;
    // The numbers that texts about the skill name, its main value first.
    virtual TokenList GetEffectTokens(BigNumber attack, int skillLevel) const = 0;
    // The text that says what a higher level raises, with its [value].
    virtual const LocalizableText& Growth() const = 0;
};

struct SkillInfoSkin {
    SpriteSource icon;
    LocalizableText name, description;
    void Describe(Fields& fields);
};

class BaseCardConfig : public Asset {
public:
    CardID cardID = CardID::None;
    // Multiplies attack, defence and health, by star level.
    Handle<ProgressiveValueAsset> statStarLevelMultiplier;
    SpriteSource picture, portrait;
    CardRarity rarity = CardRarity::Rare;
    Handle<FactionConfig> faction;
    AssetId defaultModule;  // the blueprint of the module that he belongs to
    AssetId config;         // the blueprint of his figure, in battles and in the module
    Handle<BattlerHeroStatsConfig> heroStatsConfig;
    Handle<Asset> autoAttack;    // an AutoAttackInfo
    Handle<IBattleSkill> skill;  // may be none
    BattleRowType possibleRow = BattleRowType::None;
    SkillInfoSkin skillSkin;

    BigNumber Attack(int starLevel, int level) const;
    BigNumber Defence(int starLevel, int level) const;
    BigNumber Health(int starLevel, int level) const;
    BigNumber Power(int starLevel, int level) const;
    RoleConfig* Role() const { return heroStatsConfig ? heroStatsConfig->role.Get() : nullptr; }

    // The star level that a unit has once it is unlocked.
    virtual int InitialStarLevel() const { return 1; }
    // How many shards lead from that star level to the next.
    virtual int ShardsToStarLevel(int level) const = 0;
    virtual int ShardsForUnlock() const = 0;

    void Describe(Fields& fields) override;

private:
    BigNumber Stat(CommonProgressiveValue BattlerHeroStatsConfig::* stat, int starLevel, int level) const;
};

// A unit that nobody collects.
class UnitCardConfig : public BaseCardConfig {
public:
    int ShardsToStarLevel(int) const override { return 0; }
    int ShardsForUnlock() const override { return 0; }
};

}  // namespace dawn
