/*
 * Holds the shared parts of the mini-game scenes: the attack trigger, the aim point, the shaking
 * camera, steered shots, health bars and the hit flash. The camera and the aim point register as
 * services, and other code finds them there: ShakeCurrent passes a shake to the current camera,
 * and the health bar takes its facing from it. Subscriptions, tweens and tasks are tied to
 * lifetimes, so they end with their owner or when it is disabled or released.
 */
#include "game/minigames/MiniGameScene.h"

#include <algorithm>

#include "engine/base/Types.h"
#include "engine/physics/Collider.h"
#include "engine/tasks/Task.h"
#include "framework/core/ServicesRegistry.h"
#include "game/minigames/Damage.h"
#include "game/minigames/GameObjectPool.h"
#include "game/minigames/InputReactors.h"
#include "game/minigames/PointerControlArea.h"

namespace dawn {

void EnemyAttackPlayerTrigger::OnEnable() {
    auto* area = Owner().Get<Collider>();
    if (!area) return;
    // Bound to the enabled time, so enabling again does not subscribe twice. The search goes
    // upwards because the collider may sit below the object that carries the enemy's behaviour.
    area->Entered().Subscribe(WhileEnabled(), [](const Handle<Collider>& other) {
        auto* enemy = other ? other->Owner().GetHereOrAbove<IEnemyBehaviour>() : nullptr;
        if (enemy) enemy->AttackPlayer();
    });
}

void EnemyTargetSelectionBehaviour::OnWake() { ServicesRegistry::Register(UntilDestroyed(), *this); }
void EnemyTargetSelectionBehaviour::Describe(Fields& fields) { FIELDS(targetPoint); }

// ---- the camera ----

void MiniGameDedicatedCameraBehaviour::OnWake() {
    // A camera that is already set wins. The type needs its full name because the method Camera()
    // hides it inside the class.
    if (!camera) camera = Owner().GetHereOrBelow<dawn::Camera>(true);
    ServicesRegistry::Register(UntilDestroyed(), *this);
}

void MiniGameDedicatedCameraBehaviour::Shake(float strength, float seconds) {
    // A weaker shake is dropped while a stronger one plays; an equal or stronger one takes over.
    if (shake.IsPlaying() && shaking > strength) return;  // something worse goes on
    // The old shake ends first, so that two tweens don't write the same local position at once.
    shake.Complete();
    shaking = strength;
    shake = dawn::Shake([this] { return Owner().LocalPosition(); },
                        [this](Vector3 now) { Owner().SetLocalPosition(now); }, {strength, strength, 0}, seconds, 24);
    shake.SetTarget(this).Play(UntilDestroyed());
}

void MiniGameDedicatedCameraBehaviour::ShakeCurrent(float strength, float seconds) {
    if (auto* current = ServicesRegistry::Get<MiniGameDedicatedCameraBehaviour>()) current->Shake(strength, seconds);
}

void MiniGameDedicatedCameraBehaviour::Describe(Fields& fields) { FIELDS(camera); }

void ShakeBehaviour::Describe(Fields& fields) {
    FIELDS(strength, seconds);
    // Strength and duration are read when the action runs, so later changes to the fields count.
    fields.AddAction("Play", [this] { MiniGameDedicatedCameraBehaviour::ShakeCurrent(strength, seconds); });
}

// ---- shots ----

void ProjectileParticleBehaviour::Launch(SceneObject* to) {
    target = to;
    Start(UntilDestroyed(), [this](CancellationToken cancel) { return Steer(cancel); });
}

Task<> ProjectileParticleBehaviour::Steer(CancellationToken cancel) {
    particleSystem->Play();
    co_await NextFrame(cancel);
    // Particles may appear only some frames after Play. This waits for the first one and gives up
    // if the system dies without any.
    while (projectileParticles->Particles().empty()) {
        if (!projectileParticles->IsAlive()) co_return;
        co_await NextFrame(cancel);
    }
    // The target's place is read anew each frame, so a moving one is followed. Once it is gone the
    // loop ends, and nothing steers the remaining particles any more.
    while (target) {
        std::vector<Particle>& particles = projectileParticles->Particles();
        if (particles.empty()) {
            projectileParticles->Stop();
            co_return;
        }
        const Vector3 origin = Owner().Position(), aim = target->Position() + targetOffset;
        // The lower bound keeps the division by `total` below from dividing by zero when the
        // shooter stands at the aim point.
        const float total = std::max(Distance(origin, aim), 1e-5f), step = Frame::Get().Step();
        for (Particle& particle : particles) {
            const Vector3 way = aim - particle.position, velocity = particle.velocity;
            // The greater of the share of life spent and the share of the way covered. With a way
            // of 10, 4 left and a fifth of the life gone, it is max(0.2, 0.6) = 0.6, so the pull
            // grows towards the end.
            const float progress = std::max(particle.age / particle.lifetime, 1 - way.Length() / total);
            const float speed = velocity.Length();
            const Quaternion now = Quaternion::LookRotation(velocity), wanted = Quaternion::LookRotation(way);
            // Only the direction turns; the speed is put back along the new forward axis. A
            // progress of 0.6 at a correction speed of 50 and a step of 0.02 gives a turn of 0.6
            // of the angle.
            particle.velocity = Slerp(now, wanted, progress * velocityCorrectionSpeed * step) * Vector3{0, 0, speed};
        }
        if (particleCollisionPlane) {
            particleCollisionPlane->SetPosition(aim);
            particleCollisionPlane->SetRotation(Quaternion::LookRotation({0, 0, 1}, (origin - aim).Normalized()));
        }
        co_await NextFrame(cancel);
    }
}

void ProjectileParticleBehaviour::Describe(Fields& fields) {
    FIELDS(particleSystem, projectileParticles, particleCollisionPlane, velocityCorrectionSpeed, targetOffset);
}

// ---- health ----

void EnemyHealthEffectHandler::OnPlay(const IContext& context) {
    // Playing again drops the previous enemy's subscription and bar before the context is looked
    // at, so nothing stale stays when it holds no enemy.
    following.Renew();
    bar->corners.clear();
    auto* enemy = context.Get<IEnemyBehaviour>();
    if (!enemy) return;
    // The floor under the maximum keeps the share finite when that is 0.
    enemy->CurrentHealth().Subscribe(following,
                                     [this, enemy](float now) { Show(now / std::max(enemy->MaxHealth(), 0.01f)); });
}

void EnemyHealthEffectHandler::Show(float share) {
    bar->corners.clear();
    const auto* eye = ServicesRegistry::Get<MiniGameDedicatedCameraBehaviour>();
    // With full health, none left or no camera, the bar stays empty, as its corners were cleared
    // above.
    if (share >= 1 || share <= 0 || !eye) return;
    const Quaternion facing = eye->Camera().Owner().Rotation();
    const auto add = [&](float from, float to, float margin, Color color) {
        const auto corner = [&](float x, float y) { return GroundMark::Corner{facing * Vector3{x, y, 0}, color}; };
        const float low = -size.y / 2 + margin, high = size.y / 2 - margin;
        bar->AddQuad(corner(from, low), corner(to, low), corner(to, high), corner(from, high));
    };
    constexpr float Border = 0.04f;
    const float left = -size.x / 2;
    add(left, -left, 0, back);
    // The filling keeps its left edge and shrinks from the right. At a width of 1.5 and a share of
    // 0.5 it runs from -0.71 to -0.71 + 1.42 * 0.5 = 0, the middle.
    add(left + Border, left + Border + (size.x - 2 * Border) * share, Border, full);
}

void EnemyHealthEffectHandler::Describe(Fields& fields) {
    FIELD(bar, Required());
    FIELDS(size, back, full);
}

void PlayHitEffect(const Handle<Renderer>& renderer, float seconds) {
    if (!renderer) return;
    // The tween outlives this call, so the functions hold their own copy of the handle and test it
    // each time, as the renderer may go meanwhile.
    const auto set = [renderer](float now) {
        if (renderer) renderer->own.numbers.Set("_Brightness", now);
    };
    set(0.9f);
    To([renderer] { return renderer ? renderer->Number("_Brightness") : 0.0f; }, set, 0, seconds)
        .SetTarget(renderer)
        .Play(renderer->UntilDestroyed());
}

void RegisterMiniGames(Types& types) {
    types.Add<HealthBehaviour>();
    types.Add<EnemyAttackPlayerTrigger>();
    types.Add<EnemyTargetSelectionBehaviour>();
    types.Add<MiniGameDedicatedCameraBehaviour>();
    types.Add<ShakeBehaviour>();
    types.Add<GameObjectPoolBehaviour>();
    types.Add<ProjectileParticleBehaviour>();
    types.Add<EnemyHealthEffectHandler>();
    types.Add<WorldPositionInputReactor>();
    types.Add<PointerControlArea>();
}

}  // namespace dawn
