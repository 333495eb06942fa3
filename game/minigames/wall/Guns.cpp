/*
 * Fires pooled bullets for the hero and for armed enemies. A gun copies its values from its config
 * when enabled, and a repeating timer calls MakeShot, which places a bullet and hands it the gun
 * through Setup. The bullet asks that gun for speed as it flies and for damage and pushback when
 * it hits, then switches itself off. Buffs change the gun's copies, so they reach bullets already
 * in the air.
 */
#include "game/minigames/wall/Guns.h"

#include <algorithm>

#include "engine/base/Fields.h"
#include "engine/frame/Seen.h"
#include "engine/models/ground/GroundMark.h"
#include "engine/physics/Physics.h"
#include "engine/scene/World.h"
#include "engine/templates/Template.h"
#include "game/minigames/Damage.h"
#include "game/minigames/MiniGameScene.h"
#include "game/minigames/wall/WallDefenceBehaviour.h"

namespace dawn {

int LayersHelper::InteractableWithEnemies() { return World::Get().Layer("WallDefence_Interactable_Enemy"); }
int LayersHelper::InteractableWithHero() { return World::Get().Layer("WallDefence_Interactable_Hero"); }

void LayersHelper::SeparateLayers() {
    const int enemies = World::Get().Layer("WallDefence_Enemy"), hero = World::Get().Layer("WallDefence_Hero");
    const int toEnemies = InteractableWithEnemies(), toHero = InteractableWithHero();
    for (int layer = 0; layer < 32; ++layer) {
        // Each bullet layer meets exactly one of the 32 layers, that of its targets. Bullets
        // therefore pass through each other and through their own side.
        Physics::Get().SetLayersMeet(toEnemies, layer, layer == enemies);
        Physics::Get().SetLayersMeet(toHero, layer, layer == hero);
    }
    // Enemies don't meet each other either.
    Physics::Get().SetLayersMeet(enemies, enemies, false);
}

void GunConfig::Describe(Fields& fields) {
    FIELD(bullet, Required());
    // Bullet lifetime divides by this and the firing interval by attackSpeed, so both need a lower
    // limit above zero.
    FIELD(bulletSpeed, AtLeast(0.1));
    FIELDS(bulletDamage, bulletMinDamage);
    FIELD(attackSpeed, AtLeast(0.01));
    FIELDS(bulletPushback);
}

// ---- bullets ----

void BulletBehaviour::OnWake() {
    auto& trace = Owner().GetOrAdd<GroundMark>();
    trace.isInAir = true;
    const float aside = width / 2;
    const Color bright = Lerp(color, Color::White(), 0.6f);
    // The trace trails behind the bullet, narrows to 40 percent of its width and fades to nothing
    // at the tail.
    trace.AddQuad({{-aside, 0, 0}, bright}, {{aside, 0, 0}, bright}, {{aside * 0.4f, 0, -length}, color.WithAlpha(0)},
                  {{-aside * 0.4f, 0, -length}, color.WithAlpha(0)});
}

void BulletBehaviour::OnEnable() {
    auto* body = Owner().Get<Collider>();
    body->Entered().Subscribe(WhileEnabled(), [this](const Handle<Collider>& other) {
        // Taking the gun out marks the bullet as spent, so touching two colliders at once hurts
        // only the first. Something that can't be damaged uses it up as well.
        const Handle<GunBehaviour> shooter = std::exchange(gun, nullptr);
        if (!shooter || !other) return;
        const Handle<BulletBehaviour> self(this);  // the last hit of a game ends it with all its bullets
        if (auto* target = other->Owner().GetHereOrAbove<IDamageable>()) {
            target->TakeDamage(shooter->BulletDamage(), shooter->BulletPushback(), DamageSource::Shot);
        }
        if (self) Owner().SetActive(false);
    });
}

void BulletBehaviour::Setup(GunBehaviour& shooter, bool isHero) {
    gun = &shooter;
    Owner().SetLayer(isHero ? LayersHelper::InteractableWithEnemies() : LayersHelper::InteractableWithHero(), true);
    // Turns the range into time: 100 metres at speed 40 last 2.5 seconds. The timer ends when the
    // bullet is switched off, so it can't cut short the next flight of a reused one.
    Frame::Get().After(WhileEnabled(), lifetimeDistance / shooter.BulletSpeed(), [this] { Owner().SetActive(false); });
}

void BulletBehaviour::Update() {
    // Also catches a bullet whose gun has gone while it was in the air.
    if (!gun) return Owner().SetActive(false);
    Owner().SetPosition(Owner().Position() + Owner().Forward() * (gun->BulletSpeed() * SeenStep()));
}

void BulletBehaviour::Describe(Fields& fields) { FIELDS(lifetimeDistance, length, width, color); }

// ---- guns ----

void GunBehaviour::OnEnable() {
    auto* pools = ServicesRegistry::Get<GameObjectPoolBehaviour>();
    auto* target = ServicesRegistry::Get<EnemyTargetSelectionBehaviour>();
    auto* game = WallDefenceBehaviour::Current();
    // Without these the pool stays null and the gun never fires.
    if (!pools || !target || !game) return;
    bulletPool = pools->GetObjectPool<BulletBehaviour>(*gun->bullet);
    game->RegisterEnemyGun(*gun);
    bulletsTargetPosition = target->GetTargetPosition();
    // Working copies, so that buffs leave the shared config alone. Enabling the gun again resets
    // them and loses what was picked up.
    attackSpeed = gun->attackSpeed;
    bulletSpeed = gun->bulletSpeed;
    bulletDamage = gun->bulletDamage;
    bulletPushback = gun->bulletPushback;
    RestartShooting();
}

void GunBehaviour::OnDisable() {
    StopShooting();
    bulletPool = nullptr;
}

void GunBehaviour::RestartShooting() {
    firing.Renew();
    // Three shots a second means one every third of a second. The interval is fixed here, so a
    // change of attackSpeed needs a restart.
    Frame::Get().Every(firing, 1.0 / attackSpeed, [this] { MakeShot(); });
}

void GunBehaviour::MakeShot() {
    if (!bulletPool || !IsSeen()) return;
    const Vector3 from = bulletSpawnPoint->Position(), ahead = bulletSpawnPoint->Forward();
    // The hero fires where the gun points. An enemy's shot keeps its own x: from (2, 1.5, 30) with
    // the target at (0, 1, 0) it heads for (2, 1, 0).
    const Vector3 way = isHero ? ahead : (GetBulletTargetPosition(from) - from).Normalized();
    // If that way is more than 20 degrees off the muzzle, this shot is left out; the timer tries
    // again.
    if (way != Vector3() && Angle(way, ahead) > MAX_SHOOTING_ANGLE) return;
    BulletBehaviour& bullet = bulletPool->Request();
    bullet.Owner().SetPosition(from);
    bullet.Owner().SetRotation(Quaternion::LookRotation(way));
    bullet.Setup(*this, isHero);
    shotSound.Play();
    Invoke(onShotMade);
}

void GunBehaviour::ApplyBuff(BuffType type, float value) {
    // 20 gives a factor of 1.2 and -50 gives 0.5; two buffs of 50 make 2.25, not 2.
    const float factor = 1 + value / 100;
    switch (type) {
        // Damage never falls below the config's minimum: 3 with -5 would be -2, and becomes 1 by
        // default.
        case BuffType::DamageAdd: bulletDamage = std::max(bulletDamage + value, gun->bulletMinDamage); break;
        case BuffType::DamageMult: bulletDamage = std::max(bulletDamage * factor, gun->bulletMinDamage); break;
        case BuffType::AttackSpeed:
            attackSpeed *= factor;
            RestartShooting();
            break;
        case BuffType::BulletSpeed: bulletSpeed *= factor; break;
        // Changes nothing on the gun.
        case BuffType::RestoreHealth: break;
    }
}

void GunBehaviour::Describe(Fields& fields) {
    FIELDS(isHero);
    FIELD(gun, Required());
    FIELD(bulletSpawnPoint, Required());
    FIELDS(shotSound, onShotMade);
}

}  // namespace dawn
