/*
 * Turns physical contacts on the road into damage, sound, camera shake and sparks, wears down
 * enemies beside the road, and throws wrecks about. A ramming body passes each contact with
 * something damageable first to the scene's RoadChaseCollisionsBehaviour, found through the
 * services registry, and then deals the damage. The roadside area keeps its own list of the
 * enemies inside and hurts them on a timer. Subscriptions and timers mostly hang on the enabled
 * state, so disabling a behaviour stops them.
 */
#include "game/minigames/road/Collisions.h"

#include <algorithm>

#include "engine/base/Fields.h"
#include "engine/physics/Collider.h"
#include "engine/random/Picks.h"
#include "framework/core/ServicesRegistry.h"
#include "game/minigames/MiniGameScene.h"
#include "game/minigames/road/Vehicles.h"

namespace dawn {

// ---- ramming ----

float VehicleCollisionSettingsConfig::CalculateDamageFromCollision(const Body::Contact& collision) const {
    // Impulse divided by mass is the change in the other's velocity. At 3 damage a unit, an
    // impulse of 3000 on a mass of 1000 gives 3000 / 1000 * 3 = 9. Without another body there is
    // no mass to divide by, and no damage.
    return collision.other ? collision.impulse.Length() / collision.other->mass * damagePerVelocityUnit : 0;
}
void VehicleCollisionSettingsConfig::Describe(Fields& fields) { FIELDS(damagePerVelocityUnit); }

void DamageableCollisionBehaviour::OnEnable() {
    auto* body = Owner().Get<Body>();
    if (!body) return;
    body->Contacts().Subscribe(WhileEnabled(), [this](const Body::Contact& collision) {
        auto* target = collision.other ? collision.other->Owner().Get<IDamageable>() : nullptr;
        if (!target) return;
        // Comes before the damage, so that the blow is heard and seen even if the target does not
        // outlive it. Without such a behaviour in the scene the damage is dealt all the same.
        if (auto* all = ServicesRegistry::Get<RoadChaseCollisionsBehaviour>()) all->OnCollision(collision);
        target->TakeDamage(settings->CalculateDamageFromCollision(collision), 0, DamageSource::MeleeHit);
    });
}
void DamageableCollisionBehaviour::Describe(Fields& fields) { FIELD(settings, Required()); }

void CollisionParticleSettings::Emit(Vector3 point, float impulse) const {
    if (!effect) return;
    effect->Owner().SetPosition(point);
    // At 0.01 particles per unit, an impulse of 1000 throws 10; below 50 it rounds to none.
    effect->Emit(RoundToInt(particlesPerImpulse * impulse));
}
void CollisionParticleSettings::Describe(Fields& fields) { FIELDS(effect, particlesPerImpulse); }

void RoadChaseCollisionsBehaviour::OnWake() { ServicesRegistry::Register(UntilDestroyed(), *this); }

void RoadChaseCollisionsBehaviour::OnCollision(const Body::Contact& collision) {
    const float impulse = collision.impulse.Length();
    // One sound a blow, although it takes several steps.
    const auto play = [](Lifetime& playing, const AudioClipPlayback& sound, float seconds) {
        if (!playing.IsIdle()) return;
        sound.Play();
        // The timer does nothing when it ends; while it runs, the lifetime is not idle, and that
        // is what holds back the next sound.
        Frame::Get().After(playing, static_cast<double>(seconds), [] {});
    };
    if (impulse >= impulseToBeConsideredHit) {
        play(hitting, hitSound, 0.1f);
        // With the default of 8000, an impulse of 2000 shakes with 0.35 * 0.25 = 0.0875, and from
        // 8000 on it stays at 0.35.
        MiniGameDedicatedCameraBehaviour::ShakeCurrent(0.35f * Clamp01(impulse / impulseOfHardestShake), 0.25f);
    } else {
        play(grinding, grindingSound, grindingSoundDuration);
    }
    // Sparks are not held back as the sounds are: each contact reported here throws its own.
    for (const CollisionParticleSettings& sparks : collisionEffects) sparks.Emit(collision.point, impulse);
}

void RoadChaseCollisionsBehaviour::Describe(Fields& fields) {
    FIELDS(hitSound, impulseToBeConsideredHit, grindingSound, grindingSoundDuration);
    // CollisionParticleSettings does not use this, but the shake divides by it, so it must not be
    // zero.
    FIELD(impulseOfHardestShake, AtLeast(1));
    FIELDS(collisionEffects);
}

// ---- beside the road ----

void RoadsideAreaSettingsConfig::Describe(Fields& fields) {
    FIELDS(damagePerTick);
    FIELD(damageInterval, AtLeast(0.01));
}

void RoadsideAreaBehaviour::OnEnable() {
    auto* area = Owner().Get<Collider>();
    const auto enemyOf = [](const Handle<Collider>& other) {
        // The collider may sit on a part below the object that carries the enemy behaviour, so the
        // search goes upwards.
        return other ? other->Owner().GetHereOrAbove<RoadChaseEnemyBehaviour>() : nullptr;
    };
    area->Entered().Subscribe(WhileEnabled(), [this, enemyOf](const Handle<Collider>& other) {
        auto* enemy = enemyOf(other);
        if (!enemy) return;
        // An enemy with several colliders may enter more than once; listed twice, it would be hurt
        // twice a tick.
        if (std::ranges::find(enemies, enemy) == enemies.end()) enemies.emplace_back(enemy);
        enemy->OnRoadside(true);
    });
    area->Left().Subscribe(WhileEnabled(), [this, enemyOf](const Handle<Collider>& other) {
        auto* enemy = enemyOf(other);
        if (!enemy) return;
        std::erase(enemies, enemy);
        enemy->OnRoadside(false);
    });
    Frame::Get().Every(WhileEnabled(), static_cast<double>(config->damageInterval), [this] {
        // Handles turn null when their enemy is gone, and are cleared out here.
        std::erase(enemies, nullptr);
        // A copy, because damage may remove an enemy and change the list during the loop. For the
        // same reason each handle is checked again before use.
        const std::vector<Handle<RoadChaseEnemyBehaviour>> inside(enemies.rbegin(), enemies.rend());
        for (const Handle<RoadChaseEnemyBehaviour>& enemy : inside) {
            if (enemy) enemy->TakeDamage(config->damagePerTick);
        }
    });
}
void RoadsideAreaBehaviour::Describe(Fields& fields) { FIELD(config, Required()); }

// ---- wrecks ----

void DeadVehicleBehaviour::OnEnable() {
    Random& random = Random::Engine();
    const Vector3 aside = random.Direction() * initialForcePositionOffset;
    // The height is dropped, so the push acts at the wreck's own level but off its middle, which
    // makes it spin.
    const Vector3 point = Owner().Position() + Vector3{aside.x, 0, aside.z};
    for (const Handle<SceneObject>& wheel : wheels) {
        // With a chance of 0.1, a draw of 0.05 takes the wheel off and one of 0.1 leaves it on.
        if (!wheel || !wheelPrefab || wheelDetachChance <= random.Float()) continue;
        SceneObject& loose = wheelPrefab->Instantiate(&Owner(), [&](SceneObject& made) {
            made.SetPosition(wheel->Position());
            made.SetRotation(wheel->Rotation());
        });
        // Multiplied by the mass, the impulse gives light wheels and heavy wrecks the same change
        // of speed, 6 by default, in a random direction.
        if (auto* flying = loose.Get<Body>())
            flying->AddImpulse(random.Rotation() * initialForce * flying->mass, point);
        // The loose wheel takes its place; left visible, there would be two.
        wheel->SetActive(false);
    }
    body->AddImpulse(random.Rotation() * initialForce * body->mass, point);
    Frame::Get().After(WhileEnabled(), static_cast<double>(lifetime), [this] { Destroy(&Owner()); });
    RandomElement(wheelsSounds).Play();
}

void DeadVehicleBehaviour::Describe(Fields& fields) {
    FIELD(body, Required());
    FIELDS(wheelDetachChance, wheels, wheelPrefab, initialForce, initialForcePositionOffset, lifetime, wheelsSounds);
}

}  // namespace dawn
