/*
 * Gives the hero a skill with a cooldown, and one such skill that throws mines. The base class
 * counts uses and runs the cooldown down, while a subclass supplies the effect in OnActivate and
 * the length in Cooldown. The mine skill reads its numbers from a config asset and hands the same
 * asset to each mine it throws.
 */
#pragma once

#include "engine/content/Asset.h"
#include "engine/graphics/ParticleSystem.h"
#include "engine/motion/Tween.h"
#include "engine/physics/Collider.h"
#include "framework/audio/AudioClipConfig.h"
#include "framework/presentation/Effects.h"
#include "game/minigames/Damage.h"
#include "game/minigames/GameObjectPool.h"

// What the hero can do now and then.
namespace dawn {

// Each entry pairs a name with its number, so a new skill needs a number of its own.
#define WALL_DEFENCE_SKILL_TYPES(X) X(MineField, 0)
NAMED_ENUM(WallDefenceSkillType, int32_t, WALL_DEFENCE_SKILL_TYPES)

class WallDefenceSkillConfig : public Asset {
public:
    float cooldown = 10;
    void Describe(Fields& fields) override;
};

class WallDefenceSkillBehaviour : public Behaviour, public IUpdated {
public:
    WallDefenceSkillType type = WallDefenceSkillType::MineField;

    // Uses the skill. Callers see to it that it is ready.
    void Activate();
    virtual float Cooldown() const = 0;
    // May rest slightly below zero, so don't compare it with exactly 0.
    const Property<float>& CooldownLeft() const { return cooldownLeft; }
    bool IsReady() const { return cooldownLeft <= 0; }
    int UsedCount() const { return usedCount; }

    void Update() override;
    void Describe(Fields& fields) override;

protected:
    virtual void OnActivate() = 0;
    // A skill enabled again is ready at once, but its use count goes on.
    void OnDisable() override { cooldownLeft = 0; }

private:
    Property<float> cooldownLeft{0};
    int usedCount = 0;
};

class MineFieldSkillConfig : public WallDefenceSkillConfig {
public:
    float radius = 6, pushback = 10, damage = 10;
    void Describe(Fields& fields) override;
};

// Explodes a moment after somebody came near, or when he is about to get away.
class MineBehaviour : public Behaviour {
public:
    float activationTime = 0.5f;
    Handle<SphereCollider> collider;
    WorldEffectInfo explosion;
    AudioClipPlayback explodeSound;
    Handle<ParticleSystem> landEffect;

    void Setup(const MineFieldSkillConfig& settings);
    void Land();
    void Explode();
    void Describe(Fields& fields) override;

protected:
    void OnEnable() override;

private:
    // Set while the mine is armed, null before Setup and after the blast.
    Handle<const MineFieldSkillConfig> config;
    std::vector<Handle<IDamageable>> targets;
    // Holds the running countdown; idle means that nobody has set it off yet.
    Lifetime activationSub;
};

// Throws mines to places before the wall.
class MineFieldSkillBehaviour : public WallDefenceSkillBehaviour {
public:
    Handle<MineFieldSkillConfig> config;
    std::vector<Handle<SceneObject>> positions;
    Handle<Template> mine;
    // The turning is spread over the whole flight, so a longer animationTime also makes it slower.
    float animationTime = 0.5f, animationRotationSpeed = 1;

    float Cooldown() const override { return config->cooldown; }
    void Describe(Fields& fields) override;

protected:
    void OnActivate() override;

private:
    void Throw(MineBehaviour& thrown, Vector3 from, Vector3 to);
};

void RegisterMineField(Types& types);

}  // namespace dawn
