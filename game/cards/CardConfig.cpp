/*
 * Works out a card's attack, defence, health and power from its configs, and lists the fields that
 * content may set. The three stats share one path through Stat, and Power adds them up by weight
 * together with the skill.
 */
#include "game/cards/CardConfig.h"

#include "engine/content/Assets.h"

namespace dawn {

void RoleConfig::Describe(Fields& fields) { FIELDS(value, label, icon); }

void FactionMultiplier::Describe(Fields& fields) { FIELDS(faction, attackMultiplier); }

void FactionConfig::Describe(Fields& fields) { FIELDS(label, icon, backgroundIcon, factionMultipliers); }

float FactionConfig::GetAttackMultiplier(const FactionConfig* other) const {
    for (const FactionMultiplier& multiplier : factionMultipliers) {
        // The first entry for that faction wins. A unit without a faction is tested for, or it
        // would match an entry whose faction is unset.
        if (other && multiplier.faction == other) return multiplier.attackMultiplier;
    }
    return 1;
}

void BattlerHeroStatsConfig::Describe(Fields& fields) { FIELDS(role, attack, defence, health); }

void PowerWeights::Describe(Fields& fields) { FIELDS(attack, defence, health); }

void SkillInfoSkin::Describe(Fields& fields) { FIELDS(icon, name, description); }

// ---- a card's figures ----

void BaseCardConfig::Describe(Fields& fields) {
    FIELD(cardID, Required());
    FIELDS(statStarLevelMultiplier, picture, portrait, rarity, faction, defaultModule, config);
    FIELD(heroStatsConfig, Required());
    FIELDS(autoAttack, skill, possibleRow, skillSkin);
}

// The member pointer picks the table to read. heroStatsConfig must be set, while a card without
// star multipliers counts as 1.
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

// With equal weights, attack 10, defence 0, health 100 and a skill power of 10 make 120. The
// skill's part has no weight.
BigNumber BaseCardConfig::Power(int starLevel, int level) const {
    static const PowerWeights equal;
    static Handle<PowerWeights> unique;  // battles ask thousands of times a second
    // Looked up again only while the handle is empty; until then all weights are 1.
    if (!unique) unique = Assets::Get().FindUnique<PowerWeights>();
    const PowerWeights& weights = unique ? *unique : equal;
    float power = (Attack(starLevel, level) * weights.attack).AsFloat();
    power = (power + Defence(starLevel, level) * weights.defence).AsFloat();
    power = (power + Health(starLevel, level) * weights.health).AsFloat();
    if (skill) power = (power + skill->GetPower(level)).AsFloat();
    return power;
}

}  // namespace dawn
