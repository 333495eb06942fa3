#pragma once

#include "engine/content/Asset.h"
#include "engine/content/EventList.h"
#include "framework/audio/AudioClipConfig.h"
#include "game/minigames/GameObjectPool.h"

namespace dawn {

class Collider;
class GunBehaviour;

// The layers on which bullets fly, so that each side hits only the other.
struct LayersHelper {
    static int InteractableWithEnemies();
    static int InteractableWithHero();
    // Sets which layers can meet. The targets lie on layers of their own.
    static void SeparateLayers();
};

#define BUFF_TYPES(X) X(DamageAdd, 0) X(DamageMult, 1) X(AttackSpeed, 2) X(BulletSpeed, 3) X(RestoreHealth, 4)
NAMED_ENUM(BuffType, int32_t, BUFF_TYPES)

class GunConfig : public Asset {
public:
    Handle<Template> bullet;
    float bulletSpeed = 40, bulletDamage = 1, bulletMinDamage = 1;
    float attackSpeed = 3;  // shots a second
    float bulletPushback = 0.3f;

    void Describe(Fields& fields) override;
};

// Flies straight on and hurts the first thing that it meets.
class BulletBehaviour : public Behaviour, public IUpdated {
public:
    float lifetimeDistance = 100;
    float length = 1.6f, width = 0.16f;  // of the trace that it draws
    Color color = Color::Hex(0xFFE27A);

    void Setup(GunBehaviour& shooter, bool isHero);
    void Update() override;
    void Describe(Fields& fields) override;

protected:
    void OnWake() override;
    void OnEnable() override;

private:
    Handle<GunBehaviour> gun;
};

// Fires for as long as it is on, again and again.
class GunBehaviour : public Behaviour {
public:
    static constexpr float MAX_SHOOTING_ANGLE = 20;  // an enemy's gun turns by no more degrees

    bool isHero = false;
    Handle<GunConfig> gun;
    Handle<SceneObject> bulletSpawnPoint;
    AudioClipPlayback shotSound;
    EventList onShotMade;

    // The gun's values at this moment, with all that was picked up.
    float AttackSpeed() const { return attackSpeed; }
    float BulletSpeed() const { return bulletSpeed; }
    float BulletDamage() const { return bulletDamage; }
    float BulletPushback() const { return bulletPushback; }

    void RestartShooting();
    void StopShooting() { firing.Renew(); }
    void MakeShot();
    // Percentages multiply each other. A weaker one stays one for the rest of the game.
    void ApplyBuff(BuffType type, float value);
    // The place that a bullet flies to: straight ahead, as deep and as high as the target stands.
    Vector3 GetBulletTargetPosition(Vector3 spawn) const {
        return {spawn.x, bulletsTargetPosition.y, bulletsTargetPosition.z};
    }

    void Describe(Fields& fields) override;

protected:
    void OnEnable() override;
    void OnDisable() override;

private:
    float attackSpeed = 1, bulletSpeed = 1, bulletDamage = 1, bulletPushback = 0;
    Vector3 bulletsTargetPosition;
    std::shared_ptr<GameObjectPool<BulletBehaviour>> bulletPool;
    Lifetime firing;
};

}  // namespace dawn
