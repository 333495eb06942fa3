#include "game/cards/CardConfig.h"

#include "engine/content/Assets.h"

namespace dawn {

void RoleConfig::Describe(Fields& fields) {
    fields.Add("value", value);
    fields.Add("label", label);
    fields.Add("icon", icon);
}

void FactionMultiplier::Describe(Fields& fields) {
    fields.Add("faction", faction);
    fields.Add("attackMultiplier", attackMultiplier);
}

void FactionConfig::Describe(Fields& fields) {
    fields.Add("label", label);
    fields.Add("icon", icon);
    fields.Add("backgroundIcon", backgroundIcon);
    fields.Add("factionMultipliers", factionMultipliers);
}

float FactionConfig::GetAttackMultiplier(const FactionConfig* other) const {
    for (const FactionMultiplier& multiplier : factionMultipliers) {
        if (other && multiplier.faction == other) return multiplier.attackMultiplier;
    }
    return 1;
}

void BattlerHeroStatsConfig::Describe(Fields& fields) {
    fields.Add("role", role);
    fields.Add("attack", attack);
    fields.Add("defence", defence);
    fields.Add("health", health);
}

void PowerWeights::Describe(Fields& fields) {
    fields.Add("attack", attack);
    fields.Add("defence", defence);
    fields.Add("health", health);
}

void SkillInfoSkin::Describe(Fields& fields) {
    fields.Add("icon", icon);
    fields.Add("name", name);
    fields.Add("description", description);
}

// ---- a card's figures ----

void BaseCardConfig::Describe(Fields& fields) {
    fields.Add("cardID", cardID, Required());
    fields.Add("statStarLevelMultiplier", statStarLevelMultiplier);
    fields.Add("picture", picture);
    fields.Add("portrait", portrait);
    fields.Add("rarity", rarity);
    fields.Add("faction", faction);
    fields.Add("defaultModule", defaultModule);
    fields.Add("config", config);
    fields.Add("heroStatsConfig", heroStatsConfig, Required());
    fields.Add("autoAttack", autoAttack);
    fields.Add("skill", skill);
    fields.Add("possibleRow", possibleRow);
    fields.Add("skillSkin", skillSkin);
}

BigNumber BaseCardConfig::Stat(CommonProgressiveValue BattlerHeroStatsConfig::* stat, int starLevel, int level) const {
    return (*heroStatsConfig.*stat).Get(level) *
           (statStarLevelMultiplier ? statStarLevelMultiplier->Get(starLevel) : 1);
}
BigNumber BaseCardConfig::Attack(int starLevel, int level) const {
    return Stat(&BattlerHeroStatsConfig::attack, starLevel, level);
}
BigNumber BaseCardConfig::Defence(int starLevel, int level) const {
    return Stat(&BattlerHeroStatsConfig::defence, starLevel, level);
}
BigNumber BaseCardConfig::Health(int starLevel, int level) const {
    return Stat(&BattlerHeroStatsConfig::health, starLevel, level);
}

BigNumber BaseCardConfig::Power(int starLevel, int level) const {
    static const PowerWeights equal;
    static Handle<PowerWeights> unique;  // battles ask thousands of times a second
    if (!unique) unique = Assets::Get().FindUnique<PowerWeights>();
    const PowerWeights& weights = unique ? *unique : equal;
    float power = (Attack(starLevel, level) * weights.attack).AsFloat();
    power = (power + Defence(starLevel, level) * weights.defence).AsFloat();
    power = (power + Health(starLevel, level) * weights.health).AsFloat();
    if (skill) power = (power + skill->GetPower(level)).AsFloat();
    return power;
}

}  // namespace dawn
