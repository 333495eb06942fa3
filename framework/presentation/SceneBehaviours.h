#pragma once

#include "engine/canvas/Graphic.h"
#include "engine/content/EventList.h"
#include "engine/graphics/ParticleSystem.h"
#include "engine/motion/SkeletalAnimation.h"
#include "engine/motion/Tween.h"

// Small things that designers put on objects.
namespace dawn {

// Travels from where it stands along its targets, again and again: a truck that passes by.
class MoveOnPath : public Behaviour {
public:
    std::vector<Handle<SceneObject>> targets;
    float duration = 1;  // for each target
    Ease ease = Ease::Linear;
    bool isCurved = true, looksAhead = true;
    std::vector<Handle<ParticleSystem>> particleSystems;  // that play on the way
    float delayBetweenLoops = 1;

    void Describe(Fields& fields) override;

protected:
    void OnStart() override;

private:
    void BeginPass();
    void Rest();

    Vector3 initialPosition;
};

// Turns its object for ever, in steps: few of them look as well, and are drawn sooner.
class SpinBehaviour : public Behaviour, public IUpdated {
public:
    float degreesPerSecond = 180, step = 15;
    Vector3 axis{0, 1, 0};

    void Update() override;
    void Describe(Fields& fields) override;

private:
    float angle = 0;
};

// Tells particles where the camera is and how much it shows: so they look as large from near and from afar, and those
// of a View are wherever it looks.
class ParticleCameraData : public Behaviour, public IUpdated {
public:
    Handle<ParticleSystem> particleSystem;  // on its own object, unless another is set
    float usualView = 40;                   // half the height of the view in which they have their own size

    void Update() override;
    void Describe(Fields& fields) override;
};

class FadeGraphicsBehaviour : public Behaviour {
public:
    Handle<Graphic> graphic;  // on its own object, unless another is set
    bool hideOnAwake = true;
    float duration = 1;

    void FadeIn() { Fade(0, initialColor.a); }
    void FadeOut() { Fade(initialColor.a, 0); }
    void Describe(Fields& fields) override;

protected:
    void OnWake() override;
    void OnDisable() override { tween.Kill(); }

private:
    void Fade(float from, float to);

    Color initialColor;
    Tween tween;
};

// What designers have happen at an event of a figure's clips.
class SkeletalAnimationEventReactor : public Behaviour {
public:
    Handle<SkeletalAnimation> skeletonGraphic;  // on its own object, unless another is set
    std::string eventName;
    EventList onEvent;

    void Describe(Fields& fields) override;

protected:
    void OnEnable() override;
};

}  // namespace dawn
