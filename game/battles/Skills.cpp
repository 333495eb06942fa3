/*
 * Decides whom a skill or an ordinary attack reaches and how strong it is. A TargetSelector picks
 * one unit, an AreaSelector then tests units against him, the caster's facing or a landing place,
 * and the listed effects do the rest in their order. The formula and the level table give the
 * numbers, for the fight and for the texts alike.
 */
#include "game/battles/Skills.h"

#include <algorithm>
#include <cmath>
#include <ranges>

#include "game/battles/BattlerAgent.h"
#include "game/battles/SkillEffects.h"

namespace dawn {

// ---- whom it is for ----

void TargetSelector::Describe(Fields& fields) { FIELDS(targetType, sideType); }

bool TargetSelector::Fits(const BattlerAgent& agent, const BattlerAgent& unit) const {
    // Of his enemies, a unit's own target is always one.
    const SideType wanted = targetType == SkillTargetType::CurrentTarget ? SideType::Enemy : sideType;
    // Neither the dead nor the caster himself fit; FindTarget brings him back in where he has no
    // other living ally.
    if (!unit.Alive() || &unit == &agent) return false;
    return wanted == SideType::Any || (unit.Side() == agent.Side()) == (wanted == SideType::Ally);
}

// Without a current target this falls back to the closest enemy, since Fits then asks for enemies
// and the rank is the distance.
BattlerAgent* TargetSelector::FindTarget(BattlerAgent& agent, const BattlerAgents& units) const {
    if (targetType == SkillTargetType::Self) return &agent;
    if (targetType == SkillTargetType::CurrentTarget && agent.SkillTarget()) return agent.SkillTarget();
    // The lowest wins, and the first of equals.
    const auto rank = [&](const BattlerAgent& unit) {
        if (targetType == SkillTargetType::MostDamaged) return unit.HealthShare();
        const float distance = Distance(unit.Position(), agent.Position());
        // Turned negative so that the lowest still wins: distances 3 and 8 become -3 and -8, and 8
        // is taken.
        return targetType == SkillTargetType::Farthest ? -distance : distance;
    };
    BattlerAgent* best = nullptr;
    float lowest = targetType == SkillTargetType::Farthest ? 0 : INFINITY;
    for (const auto& unit : units) {
        if (!Fits(agent, *unit) || rank(*unit) >= lowest) continue;
        best = unit.get();
        lowest = rank(*unit);
    }
    const bool canBeAlone = targetType != SkillTargetType::CurrentTarget && sideType == SideType::Ally;
    return best || !canBeAlone ? best : &agent;
}

// ---- and who is near ----

void AreaSelector::Describe(Fields& fields) {
    FIELDS(areaType);
    FIELD(radius, AtLeast(0));
    FIELD(angle, Between(0, 360));
}

// Sides don't count here; the effect's `targetType` sorts them out afterwards.
bool AreaSelector::Includes(const BattlerAgent& caster, const BattlerAgent* target, const BattlerAgent& unit) const {
    switch (areaType) {
        case AreaType::SingleTarget: return &unit == target;
        case AreaType::Circle: return target && IsInsideCircle(target->Position(), radius, unit.Position());
        case AreaType::Sector:
            return IsInsideSector(caster.Position(), radius, caster.Facing(), angle, unit.Position());
    }
    return false;
}

bool AreaSelector::Includes(Vector3 place, const BattlerAgent& unit) const {
    return areaType == AreaType::Circle && IsInsideCircle(place, radius, unit.Position());
}

bool IsInsideCircle(Vector3 center, float radius, Vector3 point) { return Distance(center, point) <= radius; }

bool IsInsideSector(Vector3 center, float radius, Vector3 direction, float angle, Vector3 point) {
    const Vector3 to = (point - center).Normalized(), ahead = direction.Normalized();
    // Half the opening lies on either side of the facing: with an angle of 90, a unit 40 degrees
    // off is in and one 50 degrees off is out.
    return Angle(to, ahead) <= angle * 0.5f && IsInsideCircle(center, radius, point);
}

// ---- what it does ----

BigNumber SkillEffectValueFormula::GetValue(BigNumber attack, int skillLevel) const {
    // With base 10, modifiers 1.5 and 5, an attack of 100 and level 2 this is 10 + 150 + 10 = 170.
    return BigNumber(baseValue) + BigNumber(attackModifier) * attack +
           BigNumber(skillLevelModifier * static_cast<float>(skillLevel));
}

void SkillEffectValueFormula::Describe(Fields& fields) { FIELDS(baseValue, attackModifier, skillLevelModifier); }

void AutoAttackInfo::Describe(Fields& fields) { FIELDS(target, area, effects); }

void AutoAttackInfo::ApplyEffects(BattlerAgent& agent, const BattlerAgents& units) const {
    // Each effect looks for its target anew, so one that kills can change whom the next one finds.
    for (const auto& effect : effects) effect->ApplyEffect(agent, units, target, area);
}

void SkillLevelInfo::Describe(Fields& fields) {
    FIELD(skilllevel, AtLeast(1));
    FIELDS(unitLevel, power);
}

void SkillInfo::Describe(Fields& fields) {
    FIELD(cooldown, AtLeast(0.1));
    FIELDS(castType, target, area, effects, levels, growth);
}

// Runs from the end, so the first entry that fits is the highest; this needs `levels` to ascend.
// With entries at unit levels 1 and 10, a unit of level 9 gets the first and one of level 12 the
// second. Null below the first entry or without entries.
const SkillLevelInfo* SkillInfo::LevelOf(int unitLevel) const {
    for (const SkillLevelInfo& level : std::views::reverse(levels)) {
        if (level.unitLevel <= unitLevel) return &level;
    }
    return nullptr;
}

int SkillInfo::CurrentLevel(int unitLevel) const {
    const SkillLevelInfo* level = LevelOf(unitLevel);
    return level ? level->skilllevel : 1;
}

BigNumber SkillInfo::GetPower(int unitLevel) const {
    const SkillLevelInfo* level = LevelOf(unitLevel);
    return level ? level->power : 0;
}

int SkillInfo::GetRequiredLevel(int skillLevel) const {
    // Too high a level gets the last entry; below 1, or without any levels, it throws. This goes
    // by position and not by `skilllevel`, so the entries have to count 1, 2, 3 without gaps.
    const int entry = std::min(skillLevel, MaxLevel());
    if (entry < 1) throw ArgumentOutOfRange("skillLevel");
    return levels[static_cast<size_t>(entry - 1)].unitLevel;
}

TokenList SkillInfo::GetEffectTokens(BigNumber attack, int skillLevel) const {
    TokenList all;
    for (const auto& effect : effects) {
        for (const Token& token : effect->GetTokens(attack, skillLevel)) all.push_back(token);
    }
    return all;
}

void SkillInfo::ApplyEffects(BattlerAgent& agent, const BattlerAgents& units) const {
    for (const auto& effect : effects) effect->ApplyEffect(agent, units, target, area);
}

void SkillInfo::ApplyEffects(BattlerAgent& agent, Vector3 place, const BattlerAgents& units) const {
    for (const auto& effect : effects) effect->ApplyEffect(agent, units, place, area);
}

}  // namespace dawn
