/*
 * Runs the timed effects on a battle unit: changed stats, periodic healing or damage, and stuns.
 * The container calls OnAdded when an effect comes and OnRemoved when it goes, and the second
 * undoes what the first did to stats and stun counter.
 */
#include "game/battles/BattleEffects.h"

#include <algorithm>
#include <ranges>

#include "game/battles/BattlerAgent.h"

namespace dawn {

// Sums of many small steps are never exact.
static constexpr float AlmostNothing = 1e-3f;

void ChangeStatTemporaryEffect::Change(BattlerAgent& agent, float by) const {
    StatModifiersEntry& entry = agent.StatModifiers[static_cast<size_t>(stat)];
    if (stat != BattleStat::Health) return entry.AddMod(mode, by);
    // Read before the modifier is added: 50 of 100 health with 20 percent more becomes 60 of 120.
    const float before = agent.MaxHealth();
    entry.AddMod(mode, by);
    // Whoever had no health left to lose keeps what he has.
    const float health = agent.CurrentHealth();
    agent.Info().CurrentHealth = before > 0 ? health / before * agent.MaxHealth() : std::min(health, agent.MaxHealth());
}

void PeriodicTemporaryEffect::OnUpdate(BattlerAgent& agent, float deltaTime) {
    BattlerAgentTemporaryEffect::OnUpdate(agent, deltaTime);
    timeToTick -= deltaTime;
    if (timeToTick > AlmostNothing) return;
    // Adding the interval keeps the overshoot: at -0.2 the next tick is 0.8 seconds away.
    timeToTick += EFFECT_TICK_INTERVAL;
    heals ? agent.Heal(amount, by.Get()) : agent.ReceiveDamage(amount, 1, by.Get());
}

void StunTemporaryEffect::OnAdded(BattlerAgent& agent) { agent.UpdateStunCounter(1); }
void StunTemporaryEffect::OnRemoved(BattlerAgent& agent) { agent.UpdateStunCounter(-1); }

void BattlerAgentEffectsContainer::Add(Effect effect) {
    effect->OnAdded(agent);
    effects.push_back(std::move(effect));
}

void BattlerAgentEffectsContainer::Remove(const Effect& removed) {
    const Effect effect = removed;  // what was handed in may stand in the list
    // An effect that has already gone is not undone twice.
    if (std::erase(effects, effect) == 0) return;
    effect->OnRemoved(agent);
}

void BattlerAgentEffectsContainer::OnUpdate(float deltaTime) {
    if (effects.empty()) return;
    // Walks over a copy, newest first, because updates and removals may change `effects`
    // meanwhile.
    for (const Effect& effect : std::views::reverse(std::vector(effects))) {
        effect->OnUpdate(agent, deltaTime);
        if (effect->TimeLeft() <= AlmostNothing) Remove(effect);
    }
}

}  // namespace dawn
