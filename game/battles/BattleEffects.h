#pragma once

#include <array>
#include <memory>
#include <vector>

#include "engine/base/Callback.h"
#include "engine/base/Enums.h"
#include "engine/base/Object.h"
#include "engine/reactive/Stream.h"

// What lasts on a unit for some seconds of a battle.
namespace dawn {

class BattlerAgent;

#define BATTLE_STATS(X) \
    X(Attack, 0) X(Defence, 1) X(Health, 2) X(EnergyPerSecond, 3) X(DamageReduction, 4) X(AttackSpeed, 5)
NAMED_ENUM(BattleStat, int32_t, BATTLE_STATS)

#define STAT_MODIFIER_TYPES(X) X(Add, 0) X(Mult, 1) /* percent */
NAMED_ENUM(StatModifierType, int32_t, STAT_MODIFIER_TYPES)

// The sum of all changes of one stat.
struct StatModifiersEntry {
    float Add = 0, Mult = 0;

    void AddMod(StatModifierType mode, float value) { (mode == StatModifierType::Add ? Add : Mult) += value; }
    float GetValue(float baseValue) const { return Add + (Mult / 100 + 1) * baseValue; }
};
using BattlerAgentStatModifiers = std::array<StatModifiersEntry, 6>;

// Screens show effects with the same id as one.
struct EffectID {
    bool isPositive = true;
    int id = 0;
    bool operator==(const EffectID&) const = default;
};

class BattlerAgentTemporaryEffect {
public:
    explicit BattlerAgentTemporaryEffect(float duration) : duration(duration), timeLeft(duration) {}
    virtual ~BattlerAgentTemporaryEffect() = default;

    float Duration() const { return duration; }
    float TimeLeft() const { return timeLeft; }
    virtual EffectID ID() const = 0;

    virtual void OnAdded(BattlerAgent& agent) {}
    virtual void OnRemoved(BattlerAgent& agent) {}
    virtual void OnUpdate(BattlerAgent& agent, float deltaTime) { timeLeft -= deltaTime; }

private:
    const float duration;
    float timeLeft;
};

class ChangeStatTemporaryEffect : public BattlerAgentTemporaryEffect {
public:
    ChangeStatTemporaryEffect(float duration, BattleStat stat, StatModifierType mode, float value)
        : BattlerAgentTemporaryEffect(duration), stat(stat), mode(mode), value(value) {}
    EffectID ID() const override { return {value >= 0, static_cast<int>(stat)}; }
    void OnAdded(BattlerAgent& agent) override { Change(agent, value); }
    void OnRemoved(BattlerAgent& agent) override { Change(agent, -value); }

private:
    // When the greatest health changes, the unit's health changes in proportion.
    void Change(BattlerAgent& agent, float by) const;
    const BattleStat stat;
    const StatModifierType mode;
    const float value;
};

// An effect that acts once a second, for the first time after one second.
class PeriodicTemporaryEffect : public BattlerAgentTemporaryEffect {
public:
    static constexpr float EFFECT_TICK_INTERVAL = 1;

    PeriodicTemporaryEffect(float duration, bool heals, float amount, const Handle<BattlerAgent>& by = {})
        : BattlerAgentTemporaryEffect(duration), heals(heals), amount(amount), by(by) {}
    EffectID ID() const override { return {heals, heals ? HealID : DamageID}; }
    void OnUpdate(BattlerAgent& agent, float deltaTime) override;

    static constexpr int DamageID = 100, HealID = 200;

private:
    const bool heals;
    const float amount;
    const Handle<BattlerAgent> by;
    float timeToTick = EFFECT_TICK_INTERVAL;
};

class StunTemporaryEffect : public BattlerAgentTemporaryEffect {
public:
    static constexpr int StunID = 300;
    using BattlerAgentTemporaryEffect::BattlerAgentTemporaryEffect;
    EffectID ID() const override { return {false, StunID}; }
    void OnAdded(BattlerAgent& agent) override;
    void OnRemoved(BattlerAgent& agent) override;
};

// Does something when its time is over. Nobody sees it.
class DelayedEffect : public BattlerAgentTemporaryEffect {
public:
    static constexpr int DelayedID = -100;
    DelayedEffect(float duration, Callback<void()> action)
        : BattlerAgentTemporaryEffect(duration), action(std::move(action)) {}
    EffectID ID() const override { return {true, DelayedID}; }
    void OnRemoved(BattlerAgent&) override { action(); }

private:
    const Callback<void()> action;
};

// The effects on one unit, in the order in which they came. They never merge.
class BattlerAgentEffectsContainer {
public:
    using Effect = std::shared_ptr<BattlerAgentTemporaryEffect>;
    explicit BattlerAgentEffectsContainer(BattlerAgent& agent) : agent(agent) {}

    void Add(Effect effect);
    void Remove(const Effect& effect);
    void OnUpdate(float deltaTime);

    const std::vector<Effect>& Effects() const { return effects; }

private:
    BattlerAgent& agent;
    std::vector<Effect> effects;
};

}  // namespace dawn
