#pragma once

#include "engine/content/Asset.h"
#include "engine/graphics/ParticleSystem.h"
#include "engine/physics/Body.h"
#include "engine/templates/Template.h"
#include "framework/audio/AudioClipConfig.h"

namespace dawn {

class RoadChaseEnemyBehaviour;

class VehicleCollisionSettingsConfig : public Asset {
public:
    float damagePerVelocityUnit = 3;

    // The damage depends on how much the collision changed the other's speed.
    float CalculateDamageFromCollision(const Body::Contact& collision) const;
    void Describe(Fields& fields) override;
};

// Hurts what it rams, for as long as they touch.
class DamageableCollisionBehaviour : public Behaviour {
public:
    Handle<VehicleCollisionSettingsConfig> settings;
    void Describe(Fields& fields) override;

protected:
    void OnEnable() override;
};

struct CollisionParticleSettings {
    Handle<ParticleSystem> effect;
    float particlesPerImpulse = 0.01f;

    void Emit(Vector3 point, float impulse) const;
    void Describe(Fields& fields);
};

// What is to be heard and seen when metal meets metal.
class RoadChaseCollisionsBehaviour : public Behaviour {
public:
    AudioClipPlayback hitSound, grindingSound;
    float impulseToBeConsideredHit = 1000;
    float grindingSoundDuration = 0.1f;  // after which it begins anew
    float impulseOfHardestShake = 8000;
    std::vector<CollisionParticleSettings> collisionEffects;

    void OnCollision(const Body::Contact& collision);
    void Describe(Fields& fields) override;

protected:
    void OnWake() override;

private:
    Lifetime grinding, hitting;
};

class RoadsideAreaSettingsConfig : public Asset {
public:
    float damagePerTick = 1, damageInterval = 0.1f;
    void Describe(Fields& fields) override;
};

// Beside the road nobody drives for long.
class RoadsideAreaBehaviour : public Behaviour {
public:
    Handle<RoadsideAreaSettingsConfig> config;
    void Describe(Fields& fields) override;

protected:
    void OnEnable() override;

private:
    std::vector<Handle<RoadChaseEnemyBehaviour>> enemies;
};

// What is left of a vehicle: thrown about, and less some wheels.
class DeadVehicleBehaviour : public Behaviour {
public:
    Handle<Body> body;
    float wheelDetachChance = 0.1f;
    std::vector<Handle<SceneObject>> wheels;
    Handle<Template> wheelPrefab;
    Vector3 initialForce{0, 6, 0};
    float initialForcePositionOffset = 0.5f;
    float lifetime = 4;
    std::vector<AudioClipPlayback> wheelsSounds;

    void Describe(Fields& fields) override;

protected:
    void OnEnable() override;
};

}  // namespace dawn
