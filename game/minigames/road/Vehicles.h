#pragma once

#include "engine/content/EventList.h"
#include "engine/motion/Animator.h"
#include "engine/physics/Body.h"
#include "framework/assets/GameObjectSource.h"
#include "framework/audio/AudioClipConfig.h"
#include "framework/presentation/Effects.h"
#include "game/minigames/Damage.h"
#include "game/minigames/SpawnPosition.h"

namespace dawn {

class ProjectileParticleBehaviour;
class Template;
class TruckModel;
class RoadChaseDecorObjectBehaviour;

// Who chases the truck, one after the other.
class EnemiesConfig : public Asset {
public:
    struct EnemySettings {
        Handle<Template> enemy;
        int spawnWhenEnemiesLeftIsAtMost = 0;
        float spawnDelay = 1;
        SpawnPositionType spawnType = SpawnPositionType::Random;
        void Describe(Fields& fields);
    };
    std::vector<EnemySettings> enemies;

    void Describe(Fields& fields) override;
};

class VehicleConfig : public Asset {
public:
    float speed = 8, acceleration = 12, health = 60;
    void Describe(Fields& fields) override;
};

// A vehicle leans into its way: it turns its model, in steps, towards where it goes aside.
class VehicleSteering : public Behaviour, public IUpdated {
public:
    Handle<Body> body;
    Handle<SceneObject> model;
    float degreesPerSpeed = 2.2f, mostDegrees = 18, step = 3;

    void Update() override;
    void Describe(Fields& fields) override;

private:
    float angle = 0;
};

class RoadChaseTruckBehaviour : public Behaviour, public IPlayerBehaviour {
public:
    Handle<TruckModel> model;  // looks like the one that the player has
    Handle<HealthBehaviour> health;
    float maxHealth = 100;
    EventList onStart, onHit, onHit75Percent, onHit50Percent, onHit25Percent;

    const Property<float>& CurrentHealth() const override { return health->CurrentHealth(); }
    float MaxHealth() const override { return health->MaxHealth(); }
    void TakeDamage(float damage, float pushback, DamageSource source) override;
    void Describe(Fields& fields) override;

protected:
    void OnWake() override;
    void OnStart() override { Invoke(onStart); }
};

// Drives up to the truck, rams it and, once it is near, shoots at it.
class RoadChaseEnemyBehaviour : public Behaviour, public IEnemyBehaviour, public IPhysicsUpdated, public IUpdated {
public:
    Handle<VehicleConfig> config;
    Handle<HealthBehaviour> health;
    int damageThresholdForNumbers = 20;
    Handle<Body> body;
    Handle<Animator> animator;
    Handle<SceneObject> healthBarRoot;
    EventList onHit;
    WorldEffectInfo explosion;
    GameObjectSource deadEnemy;
    std::vector<Handle<RoadChaseDecorObjectBehaviour>> roadTrailEffects;  // these stay behind when the enemy is gone
    AudioClipPlayback roadsideSound;
    Handle<SceneObject> gunTower;
    float gunTowerRotateSpeed = 1;
    Handle<ProjectileParticleBehaviour> shotBehaviour;
    AudioClipPlayback shotSound;

    const Property<float>& CurrentHealth() const override { return health->CurrentHealth(); }
    float MaxHealth() const override { return health->MaxHealth(); }
    void SetHealthMod(float multiplier) override { health->Setup(config->health * multiplier); }
    // Shoots at the truck from now on.
    void AttackPlayer() override;
    void TakeDamage(float damage, float pushback = 0, DamageSource source = DamageSource::MeleeHit) override;
    void SetTargetPosition(Vector3 position) { targetPosition = position; }
    void OnRoadside(bool isThere);

    void PhysicsUpdate() override;
    void Update() override;
    void Describe(Fields& fields) override;

protected:
    void OnWake() override;
    void OnStart() override;
    void OnDestroy() override {
        attackSub.End();
        roadside.End();
        hpBar.Hide();
    }

private:
    void MakeShot();
    void Explode();

    Vector3 targetPosition;
    Handle<RoadChaseTruckBehaviour> truck;
    WorldEffectInstance hpBar;
    Lifetime attackSub, roadside;
};

// Lets the enemies come, and tells when the last one is gone.
class RoadChaseEnemySpawnBehaviour : public SpawnLineBehaviour {
public:
    Handle<SceneObject> targetPoint;

    void StartSpawning(const EnemiesConfig& settings);
    // Whether the last one is gone, also for those who ask late.
    const Property<bool>& HasFinished() const { return hasFinished; }

    void Describe(Fields& fields) override;

protected:
    void OnDestroy() override { spawnSubs.End(); }

private:
    Task<> Spawning(Handle<const EnemiesConfig> settings, CancellationToken cancel);
    void Spawn(const EnemiesConfig::EnemySettings& entry);
    Vector3 RollTarget() const;
    void CheckIsFinished();

    Lifetime spawnSubs;
    bool isSpawning = false;
    int enemiesLeft = 0;
    Property<bool> hasFinished{false};
};

}  // namespace dawn
