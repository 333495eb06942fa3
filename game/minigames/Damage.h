#pragma once

#include "engine/base/Enums.h"
#include "engine/reactive/Property.h"
#include "engine/scene/Behaviour.h"

// Who gets hurt in the fast games, and by what.
namespace dawn {

#define DAMAGE_SOURCES(X) X(Shot, 0) X(MeleeHit, 1) X(Explosion, 2)
NAMED_ENUM(DamageSource, int32_t, DAMAGE_SOURCES)

class IDamageable {
public:
    virtual ~IDamageable() = default;
    // Has no effect on somebody without any health left.
    virtual void TakeDamage(float damage, float pushback, DamageSource source) = 0;
};

class IEnemyBehaviour : public IDamageable {
public:
    // Sets its health to the full, which is so many times the usual.
    virtual void SetHealthMod(float multiplier) = 0;
    virtual const Property<float>& CurrentHealth() const = 0;
    virtual float MaxHealth() const = 0;
    // Attacks the player, once it has come near enough.
    virtual void AttackPlayer() = 0;
};

class IPlayerBehaviour : public IDamageable {
public:
    virtual const Property<float>& CurrentHealth() const = 0;
    virtual float MaxHealth() const = 0;
};

class HealthBehaviour : public Behaviour {
public:
    void Setup(float max) {
        maxHealth = max;
        currentHealth = max;
    }
    // Health stays between 0 and the most.
    void ChangeHealth(float delta) { currentHealth = Clamp(currentHealth + delta, 0.0f, maxHealth); }

    float MaxHealth() const { return maxHealth; }
    const Property<float>& CurrentHealth() const { return currentHealth; }
    bool IsGone() const { return currentHealth <= 0; }

private:
    float maxHealth = 0;
    Property<float> currentHealth{0};
};

}  // namespace dawn
