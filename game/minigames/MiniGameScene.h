#pragma once

#include "engine/camera/Camera.h"
#include "engine/graphics/ParticleSystem.h"
#include "engine/models/ground/GroundMark.h"
#include "engine/motion/Tween.h"
#include "framework/presentation/Effects.h"

// What the scenes of the fast games consist of, beside their own parts.
namespace dawn {

class Types;

// On a trigger across the player's line: enemies that reach it attack.
class EnemyAttackPlayerTrigger : public Behaviour {
protected:
    void OnEnable() override;
};

// Marks where the enemies' guns aim; a service while its scene is there.
class EnemyTargetSelectionBehaviour : public Behaviour {
public:
    Handle<SceneObject> targetPoint;

    Vector3 GetTargetPosition() const { return targetPoint->Position(); }
    void Describe(Fields& fields) override;

protected:
    void OnWake() override;
};

// Over the camera of the game's own scene; a service while that is there. What hits hard shakes both.
class MiniGameDedicatedCameraBehaviour : public Behaviour {
public:
    Handle<Camera> camera;

    dawn::Camera& Camera() const { return *camera; }
    // Shakes the camera by up to that many metres.
    void Shake(float strength, float seconds = 0.3f);
    static void ShakeCurrent(float strength, float seconds = 0.3f);

    void Describe(Fields& fields) override;

protected:
    void OnWake() override;

private:
    float shaking = 0;
    Tween shake;
};

// Shakes the camera when designers say so: "Play".
class ShakeBehaviour : public Behaviour {
public:
    float strength = 0.2f, seconds = 0.25f;
    void Describe(Fields& fields) override;
};

// Shots made of particles: it steers those that fly towards a target, whatever that does meanwhile.
class ProjectileParticleBehaviour : public Behaviour {
public:
    Handle<ParticleSystem> particleSystem;       // played to shoot
    Handle<ParticleSystem> projectileParticles;  // steered towards the target
    Handle<SceneObject> particleCollisionPlane;
    float velocityCorrectionSpeed = 50;
    Vector3 targetOffset{0, 4, 0};

    void Launch(SceneObject* to);
    void Describe(Fields& fields) override;

private:
    Task<> Steer(CancellationToken cancel);
    Handle<SceneObject> target;
};

// Over an enemy's head: how much of its health is left, as soon as some is gone.
class EnemyHealthEffectHandler : public VisualEffectHandler {
public:
    Handle<GroundMark> bar;
    Vector2 size{1.5f, 0.2f};
    Color back = Color::Hex(0x1A1420, 0.85f), full = Color::Hex(0xE8503A);

    void OnPlay(const IContext& context) override;
    void OnRelease() override { following.Renew(); }
    void Describe(Fields& fields) override;

private:
    void Show(float share);
    Lifetime following;
};

// Flashes something that was hit.
void PlayHitEffect(const Handle<Renderer>& renderer, float seconds);

void RegisterMiniGames(Types& types);

}  // namespace dawn
