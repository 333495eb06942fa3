/*
 * Turns the effects that content lists for a skill or an attack into changes of the units in
 * reach. The shared part picks target and area, drops units on the wrong side, and acts at once or
 * leaves a delayed effect on the unit. The kinds override ApplyEffectInner; those with formulas
 * work them out from the caster's attack and skill level. GetTokens reads the same formulas for
 * the texts, so a change to a value concerns both.
 */
#include "game/battles/SkillEffects.h"

#include <algorithm>

#include "engine/base/Types.h"
#include "framework/localization/UnitWords.h"
#include "game/battles/BattlerAgent.h"

namespace dawn {

// The kinds call this before they add their own fields; one that left it out would lose delay,
// target, area and side from its content.
void BattleSkillEffect::Describe(Fields& fields) {
    FIELD(delay, AtLeast(0));
    FIELDS(target, area, targetType);
}

void BattleSkillEffect::ApplyEffect(BattlerAgent& agent, const BattlerAgents& units, const TargetSelector& skillTarget,
                                    const AreaSelector& skillArea) const {
    // Looked up once for the whole loop, so a target that dies meanwhile doesn't shift the area to
    // another. Null where nobody fits: then single targets and circles reach no one, while a
    // sector still works from the caster's facing.
    const BattlerAgent* castTarget = target.value_or(skillTarget).FindTarget(agent, units);
    const AreaSelector& reached = area ? *area : skillArea;
    for (const auto& unit : units) {
        if ((unit->Alive() || ApplyToDeadTargets()) && reached.Includes(agent, castTarget, *unit))
            ApplyEffect(agent, *unit);
    }
}

// The landing place stands for the target here, so the effect's own `target` plays no part. Its
// own `area` still replaces the skill's, and only a circle can reach anyone around a bare place.
void BattleSkillEffect::ApplyEffect(BattlerAgent& agent, const BattlerAgents& units, Vector3 place,
                                    const AreaSelector& skillArea) const {
    const AreaSelector& reached = area ? *area : skillArea;
    for (const auto& unit : units) {
        if ((unit->Alive() || ApplyToDeadTargets()) && reached.Includes(place, *unit)) ApplyEffect(agent, *unit);
    }
}

void BattleSkillEffect::ApplyEffect(BattlerAgent& agent, BattlerAgent& unit) const {
    // Names the side that this unit is not on, and skips him if that is the one wanted. With
    // `Enemy` set, a unit on the caster's side gives `Enemy` and is left out; `Any` never matches,
    // so everyone passes.
    if (targetType == (unit.Side() == agent.Side() ? SideType::Enemy : SideType::Ally)) return;
    if (delay < 1) return ApplyEffectInner(agent, unit);
    // A delay of 250 becomes 0.25 seconds. The formulas are worked out only when the time is up,
    // with the attack the caster has then.
    unit.TemporaryEffects.Add(std::make_shared<DelayedEffect>(static_cast<float>(delay) / 1000,
                                                              [this, agent = Handle(&agent), unit = Handle(&unit)] {
                                                                  // Either of them may be gone or dead by then, and
                                                                  // nothing happens.
                                                                  if (agent && unit && agent->Alive() && unit->Alive())
                                                                      ApplyEffectInner(*agent, *unit);
                                                              }));
}

namespace {

using Formula = SkillEffectValueFormula;

// The value for what the caster is worth at this moment.
float ValueOf(const Formula& formula, const BattlerAgent& agent) {
    return formula.GetValue(agent.Attack(), agent.Info().SkillLevel()).AsFloat();
}

// Gives 1 where the caster has no faction. The unit's faction is passed on as it is, even if null.
float FactionMultiplier(const BattlerAgent& agent, const BattlerAgent& unit) {
    const FactionConfig* faction = agent.Info().CardConfig.faction.Get();
    return faction ? faction->GetAttackMultiplier(unit.Info().CardConfig.faction.Get()) : 1;
}

std::string Seconds(const Formula& formula, BigNumber attack, int level) {
    return formula.GetValue(attack, level).ToString() + UnitWords::Current().secondsShort;
}

class ChangeStatEffect : public BattleSkillEffect {
public:
    BattleStat stat = BattleStat::Attack;
    StatModifierType mode = StatModifierType::Add;
    Formula amount, duration;

    TokenList GetTokens(BigNumber attack, int level) const override {
        const std::string value = amount.GetValue(attack, level).ToString();
        // An amount of 20 reads "20%" for AttackSpeed or with `Mult`, and "20" for Attack with
        // `Add`.
        const bool isPercent = IsPercentStat() || mode == StatModifierType::Mult;
        return {Token("[change_stat.duration]", duration.GetValue(attack, level)),
                Token("[change_stat.amount]", isPercent ? value + "%" : value)};
    }
    void Describe(Fields& fields) override {
        BattleSkillEffect::Describe(fields);
        FIELDS(stat, mode, amount, duration);
    }

protected:
    void ApplyEffectInner(BattlerAgent& agent, BattlerAgent& unit) const override {
        // Percent stats are added even where the content says `Mult`. Both values are fixed here,
        // so a later change of the caster's attack doesn't touch a running effect.
        unit.TemporaryEffects.Add(std::make_shared<ChangeStatTemporaryEffect>(
            ValueOf(duration, agent), stat, IsPercentStat() ? StatModifierType::Add : mode, ValueOf(amount, agent)));
    }

private:
    // These are percents by themselves.
    bool IsPercentStat() const { return stat == BattleStat::DamageReduction || stat == BattleStat::AttackSpeed; }
};

class InstantDamageEffect : public BattleSkillEffect {
public:
    Formula damage;
    TokenList GetTokens(BigNumber attack, int level) const override {
        return {Token("[instant_damage.amount]", damage.GetValue(attack, level))};
    }
    void Describe(Fields& fields) override {
        BattleSkillEffect::Describe(fields);
        FIELDS(damage);
    }

protected:
    void ApplyEffectInner(BattlerAgent& agent, BattlerAgent& unit) const override {
        const float multiplier = FactionMultiplier(agent, unit);
        // Defence comes off before the multiplier: damage 120 against defence 50 at 1.5 gives 70 *
        // 1.5 = 105. A defence above the damage gives 0 and not a negative hit, but the call is
        // still made.
        unit.ReceiveDamage(multiplier * std::max(ValueOf(damage, agent) - unit.Defence(), 0.0f), multiplier, &agent);
    }
};

class InstantHealEffect : public BattleSkillEffect {
public:
    Formula heal;
    TokenList GetTokens(BigNumber attack, int level) const override {
        return {Token("[instant_heal.amount]", heal.GetValue(attack, level))};
    }
    void Describe(Fields& fields) override {
        BattleSkillEffect::Describe(fields);
        FIELDS(heal);
    }

protected:
    void ApplyEffectInner(BattlerAgent& agent, BattlerAgent& unit) const override {
        unit.Heal(ValueOf(heal, agent), &agent);
    }
};

class InstantShieldEffect : public BattleSkillEffect {
public:
    Formula shield;
    TokenList GetTokens(BigNumber attack, int level) const override {
        return {Token("[instant_shield.amount]", shield.GetValue(attack, level))};
    }
    void Describe(Fields& fields) override {
        BattleSkillEffect::Describe(fields);
        FIELDS(shield);
    }

protected:
    void ApplyEffectInner(BattlerAgent& agent, BattlerAgent& unit) const override {
        unit.AddShield(ValueOf(shield, agent));
    }
};

// Hurts the unit every second, whatever its defence.
class PeriodicDamageEffect : public BattleSkillEffect {
public:
    // A plain number and not a formula, so skill level and attack don't change it.
    float duration = 3;
    Formula damage;
    TokenList GetTokens(BigNumber attack, int level) const override {
        return {Token("[periodic_damage.duration]", duration),
                Token("[periodic_damage.amount]", damage.GetValue(attack, level))};
    }
    void Describe(Fields& fields) override {
        BattleSkillEffect::Describe(fields);
        FIELDS(duration, damage);
    }

protected:
    void ApplyEffectInner(BattlerAgent& agent, BattlerAgent& unit) const override {
        // Factions count here, though defence doesn't. The amount is set once for the whole
        // duration; the caster goes along as a handle, since he may be gone before it ends.
        const float amount = ValueOf(damage, agent) * FactionMultiplier(agent, unit);
        unit.TemporaryEffects.Add(std::make_shared<PeriodicTemporaryEffect>(duration, false, amount, Handle(&agent)));
    }
};

class PeriodicHealEffect : public BattleSkillEffect {
public:
    float duration = 3;
    Formula heal;
    TokenList GetTokens(BigNumber attack, int level) const override {
        return {Token("[periodic_heal.duration]", duration),
                Token("[periodic_heal.amount]", heal.GetValue(attack, level))};
    }
    void Describe(Fields& fields) override {
        BattleSkillEffect::Describe(fields);
        FIELDS(duration, heal);
    }

protected:
    void ApplyEffectInner(BattlerAgent& agent, BattlerAgent& unit) const override {
        // `true` makes the same periodic effect heal instead of hurt. Factions don't matter here.
        unit.TemporaryEffects.Add(
            std::make_shared<PeriodicTemporaryEffect>(duration, true, ValueOf(heal, agent), Handle(&agent)));
    }
};

// Pushes units away from the caster.
class PushEffect : public BattleSkillEffect {
public:
    Formula pushDistance, pushDuration;
    TokenList GetTokens(BigNumber attack, int level) const override {
        return {Token("[push.distance]", pushDistance.GetValue(attack, level)),
                Token("[push.duration]", Seconds(pushDuration, attack, level))};
    }
    void Describe(Fields& fields) override {
        BattleSkillEffect::Describe(fields);
        FIELDS(pushDistance, pushDuration);
    }

protected:
    void ApplyEffectInner(BattlerAgent& agent, BattlerAgent& unit) const override {
        // Only the direction comes from where the two stand, not how far apart they are. PushTo
        // gets an offset and not a place: a distance of 4 straight along z is (0, 0, 4).
        const Vector3 away = (unit.Position() - agent.Position()).Normalized();
        unit.PushTo(away * ValueOf(pushDistance, agent), ValueOf(pushDuration, agent));
    }
};

class StunEffect : public BattleSkillEffect {
public:
    Formula duration;
    TokenList GetTokens(BigNumber attack, int level) const override {
        return {Token("[stun.duration]", Seconds(duration, attack, level))};
    }
    void Describe(Fields& fields) override {
        BattleSkillEffect::Describe(fields);
        FIELDS(duration);
    }

protected:
    void ApplyEffectInner(BattlerAgent& agent, BattlerAgent& unit) const override {
        unit.TemporaryEffects.Add(std::make_shared<StunTemporaryEffect>(ValueOf(duration, agent)));
    }
};

// Shows something on each unit, also on the dead.
class VisualSkillEffect : public BattleSkillEffect {
public:
    WorldEffectInfo effect;
    Handle<WorldEffectConfig> config;  // used in place of `effect` where it is set
    void Describe(Fields& fields) override {
        BattleSkillEffect::Describe(fields);
        FIELDS(effect, config);
    }

protected:
    // Effects run one after the other, so a unit that an earlier one has killed can still show
    // this look.
    bool ApplyToDeadTargets() const override { return true; }
    void ApplyEffectInner(BattlerAgent& agent, BattlerAgent& unit) const override {
        unit.Show(config ? config->effect : effect, agent.Info().Skill());
    }
};

}  // namespace

// The kinds above are local to this file, so a new one has to be added here before content can
// name it.
void RegisterSkillEffects(Types& types) {
    types.Add<ChangeStatEffect>();
    types.Add<InstantDamageEffect>();
    types.Add<InstantHealEffect>();
    types.Add<InstantShieldEffect>();
    types.Add<PeriodicDamageEffect>();
    types.Add<PeriodicHealEffect>();
    types.Add<PushEffect>();
    types.Add<StunEffect>();
    types.Add<VisualSkillEffect>();
    types.Add<WorldEffectConfig>();
}

}  // namespace dawn
