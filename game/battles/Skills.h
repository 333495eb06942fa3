#pragma once

#include "game/cards/CardConfig.h"

// What units do to each other: their ordinary attack, and a skill for which they gather energy. Both pick somebody,
// take in an area around him, and do one thing after the other (SkillEffects.h) to everybody in there:
//
//     SkillInfo: { Pothole: {
//         cooldown: 12, target: { targetType: "Closest", sideType: "Enemy" }, area: { areaType: "Circle", radius: 3 },
//         effects: [{ class: "InstantDamageEffect", targetType: "Enemy", damage: { attackModifier: 1.5 } }],
//         levels: [{ skilllevel: 1, unitLevel: 1 }, { skilllevel: 2, unitLevel: 10, power: 25 }],
//     } }
namespace dawn {

class BattlerAgent;
class BattleSkillEffect;
// All units on the field, in the order in which they came. The dead are among them.
using BattlerAgents = std::vector<std::shared_ptr<BattlerAgent>>;

#define CAST_TYPES(X)                                    \
    X(Instant, 0)    /* works at the cast */             \
    X(Projectile, 1) /* flies, and works where it lands */
NAMED_ENUM(CastType, int32_t, CAST_TYPES)

#define AREA_TYPES(X)                                       \
    X(SingleTarget, 0) X(Circle, 1) /* around the target */ \
    X(Sector, 2)                    /* in front of the caster */
NAMED_ENUM(AreaType, int32_t, AREA_TYPES)

#define SKILL_TARGET_TYPES(X) X(CurrentTarget, 0) X(MostDamaged, 1) X(Closest, 2) X(Self, 3) X(Farthest, 4)
NAMED_ENUM(SkillTargetType, int32_t, SKILL_TARGET_TYPES)

#define SIDE_TYPES(X) X(Any, 0) X(Ally, 1) X(Enemy, 2)
NAMED_ENUM(SideType, int32_t, SIDE_TYPES)

struct TargetSelector {
    SkillTargetType targetType = SkillTargetType::CurrentTarget;
    SideType sideType = SideType::Any;  // for the most damaged, the closest and the farthest

    // Gives none where nobody fits. Among allies, a unit that is alone finds itself.
    BattlerAgent* FindTarget(BattlerAgent& agent, const BattlerAgents& units) const;
    void Describe(Fields& fields);

private:
    bool Fits(const BattlerAgent& agent, const BattlerAgent& unit) const;
};

struct AreaSelector {
    AreaType areaType = AreaType::SingleTarget;
    float radius = 0;
    float angle = 0;  // the whole opening of a sector, in degrees

    bool Includes(const BattlerAgent& caster, const BattlerAgent* target, const BattlerAgent& unit) const;
    // Whether the area around that place reaches the unit. Only circles can do so.
    bool Includes(Vector3 place, const BattlerAgent& unit) const;
    bool IsCircleOrSector() const { return areaType != AreaType::SingleTarget; }
    // The angle of the area that is drawn on the ground.
    float ShownAngle() const { return areaType == AreaType::Sector ? angle : 360; }
    void Describe(Fields& fields);
};

bool IsInsideCircle(Vector3 center, float radius, Vector3 point);
bool IsInsideSector(Vector3 center, float radius, Vector3 direction, float angle, Vector3 point);

// A value that depends on who uses the skill.
struct SkillEffectValueFormula {
    float baseValue = 0, attackModifier = 0, skillLevelModifier = 0;

    BigNumber GetValue(BigNumber attack, int skillLevel) const;
    void Describe(Fields& fields);
};

class AutoAttackInfo : public Asset {
public:
    TargetSelector target;
    AreaSelector area;
    std::vector<std::shared_ptr<BattleSkillEffect>> effects;

    void ApplyEffects(BattlerAgent& agent, const BattlerAgents& units) const;
    void Describe(Fields& fields) override;
};

struct SkillLevelInfo {
    int skilllevel = 1;
    int unitLevel = 1;  // the unit's level from which on it has this one
    int power = 0;      // what this level adds to the unit's power
    void Describe(Fields& fields);
};

class SkillInfo : public Asset, public IBattleSkill {
public:
    float cooldown = 1;  // seconds in which the energy for it gathers
    CastType castType = CastType::Instant;
    TargetSelector target;
    AreaSelector area;
    std::vector<std::shared_ptr<BattleSkillEffect>> effects;
    std::vector<SkillLevelInfo> levels;  // ascending
    LocalizableText growth;              // the text that says what each level raises, with its [value]

    int MaxLevel() const override { return static_cast<int>(levels.size()); }
    int CurrentLevel(int unitLevel) const override;
    BigNumber GetPower(int unitLevel) const override;
    int GetRequiredLevel(int skillLevel) const override;
    TokenList GetEffectTokens(BigNumber attack, int skillLevel) const override;
    const LocalizableText& Growth() const override { return growth; }

    void ApplyEffects(BattlerAgent& agent, const BattlerAgents& units) const;
    // Acts on the units around the place where a projectile landed.
    void ApplyEffects(BattlerAgent& agent, Vector3 place, const BattlerAgents& units) const;
    void Describe(Fields& fields) override;

private:
    const SkillLevelInfo* LevelOf(int unitLevel) const;
};

}  // namespace dawn
