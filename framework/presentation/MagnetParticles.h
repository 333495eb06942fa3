#pragma once

#include "engine/graphics/ParticleSystem.h"
#include "engine/motion/Tween.h"
#include "framework/core/MessageRouting.h"

namespace dawn {

// A burst whose particles, after a while, fly in curves to one place: coins into a purse.
class MagnetParticles : public Behaviour, public IUpdated {
public:
    Handle<ParticleSystem> particles;  // on its own object, unless another is set
    float delay = 2, maxDelay = 2;     // when the first and the last of them set off
    float p1Factor = 100;              // how far the curves bend, by the particles' speed
    float maxMagnetVelocity = 300, accelerationTime = 1;
    bool startOnEnable = false;
    Handle<SceneObject> target;

    void Launch(SceneObject* to);
    void Launch() { Launch(target.Get()); }
    // Tells of each particle that arrives, and ends when none are left.
    Stream<Unit> OnParticlesFlew();

    void Update() override;
    void Describe(Fields& fields) override;

protected:
    void OnEnable() override;

private:
    enum class Phase { Idle, Launched, Waiting, Flying };
    void Fly(Particle& particle);

    Phase phase = Phase::Idle;
    float elapsedTime = 0;
    int arrived = 0;
    Vector3 targetPosition;
    std::shared_ptr<Subject<Unit>> flew;
    Random random{5};
};

// The place that such particles fly to. Its icon beats when they arrive.
class MagnetParticlesTarget : public Behaviour {
public:
    Handle<SceneObject> target, icon;  // its own object, unless others are set
    bool scaleIcon = false;
    float targetScale = 1.15f, tweenDuration = 0.2f;
    float throttleTime = 0.5f;  // between two messages of arriving
    Gate everyParticleFlew, lastParticleFlew;

    void OnParticlesFlying(const std::vector<Handle<MagnetParticles>>& flying);
    void Describe(Fields& fields) override;

protected:
    void OnWake() override;

private:
    void Arrive();

    double throttleEndTime = 0;
    Tween iconTween;
};

}  // namespace dawn
