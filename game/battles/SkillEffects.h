#pragma once

#include <optional>

#include "framework/presentation/Effects.h"
#include "game/battles/Skills.h"

namespace dawn {

class Types;

// One thing that an attack or a skill does to each unit in its area: damage, a shield, a stun. The kinds are classes
// that only content names, in SkillEffects.cpp.
class BattleSkillEffect : public Object {
public:
    int delay = 0;  // in milliseconds; a battle counts in steps of 50
    // Where these are set, they replace the skill's own target and area.
    std::optional<TargetSelector> target;
    std::optional<AreaSelector> area;
    SideType targetType = SideType::Any;  // allies include the caster

    void ApplyEffect(BattlerAgent& agent, const BattlerAgents& units, const TargetSelector& skillTarget,
                     const AreaSelector& skillArea) const;
    // Acts on the units around the place where a projectile landed.
    void ApplyEffect(BattlerAgent& agent, const BattlerAgents& units, Vector3 place,
                     const AreaSelector& skillArea) const;

    // What texts say of it, the main value first.
    virtual TokenList GetTokens(BigNumber attack, int skillLevel) const { return {}; }
    void Describe(Fields& fields) override;

protected:
    virtual bool ApplyToDeadTargets() const { return false; }
    virtual void ApplyEffectInner(BattlerAgent& agent, BattlerAgent& unit) const = 0;

private:
    void ApplyEffect(BattlerAgent& agent, BattlerAgent& unit) const;
};

// A look that several skills share.
class WorldEffectConfig : public Asset {
public:
    WorldEffectInfo effect;
    void Describe(Fields& fields) override { FIELDS(effect); }
};

void RegisterSkillEffects(Types& types);

}  // namespace dawn
