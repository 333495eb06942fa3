#pragma once

#include "engine/canvas/Graphic.h"
#include "engine/graphics/ParticleSystem.h"
#include "framework/presentation/Effects.h"
#include "framework/presentation/MagnetParticles.h"
#include "framework/presentation/TweenConstructor.h"

// What effects can do, whatever the game. Each is a behaviour on the effect's object or below it and does nothing when
// the context lacks what it needs.
namespace dawn {

class Types;

// Sparks all over an object: one burst for each of its visible parts, the more the larger that is.
class BoundsVolumeEffectHandler : public VisualEffectHandler {
public:
    ContextProperty gameObjectProperty = ContextProperty::UseTypeInsteadProperty;
    Handle<ParticleSystem> source;  // copied for each part; its first two bursts are used
    float burst1StarsPerVolume = 1, burst2StarsPerVolume = 1;
    int minParticles = 4;

    void OnPlay(const IContext& context) override;
    void OnRelease() override;
    void Describe(Fields& fields) override;

private:
    std::vector<Handle<ParticleSystem>> instances;
};

// Particles in the shape of an object, or on the ground that it covers.
class ParticlesShapeEffectHandler : public VisualEffectHandler {
public:
    ContextProperty gameObjectProperty = ContextProperty::UseTypeInsteadProperty;
    Handle<ParticleSystem> particles;
    bool findAllMeshesInHierarchy = false, projectOntoBottom = false;
    Vector3 scaleFactor{1, 1, 1};
    EmitterShape shape = EmitterShape::Disc;

    void OnPlay(const IContext& context) override;
    void Describe(Fields& fields) override;
};

class ParticlesTextureSheetSpriteEffectHandler : public VisualEffectHandler {
public:
    std::vector<Handle<ParticleSystem>> particles;
    ContextGetter<Sprite> spriteGetter;

    void OnPlay(const IContext& context) override;
    void Describe(Fields& fields) override;
};

class MagnetParticlesEffectHandler : public VisualEffectHandler {
public:
    std::vector<Handle<MagnetParticles>> magnetParticles;
    ContextGetter<SceneObject> targetGetter;

    void OnPlay(const IContext& context) override;
    void Describe(Fields& fields) override;
};

// Fills an image in as many seconds as the context says.
class FillImageEffectHandler : public VisualEffectHandler, public IUpdated {
public:
    ContextProperty property = ContextProperty::Duration;
    Handle<Image> fillImage;

    void OnPlay(const IContext& context) override;
    void Update() override;
    void Describe(Fields& fields) override;

private:
    float duration = 0, elapsedTime = 0;
};

// Takes the place and size of the control in the context.
class FitRectTransformEffectHandler : public VisualEffectHandler {
public:
    void OnPlay(const IContext& context) override;
};

class SetSiblingIndexEffectHandler : public VisualEffectHandler {
public:
    int index = 0;

    void OnPlay(const IContext&) override { Owner().SetSiblingIndex(index); }
    void Describe(Fields& fields) override;
};

// For a number that rises on the screen: it begins where it will not cross words or other numbers there,
// and goes at once when there is no room near its place.
class StepAsideEffectHandler : public VisualEffectHandler, public ILateUpdated {
public:
    float rise = 110;  // how far, in units of its own

    void OnPlay(const IContext&) override { isNew = true; }
    void LateUpdate() override;
    void Describe(Fields& fields) override;

private:
    bool isNew = false;
    float begins = 0;  // above its place, as long as it hasn't risen
};

class SimpleTextVisualEffectHandler : public VisualEffectHandler {
public:
    ContextProperty property = ContextProperty::Text;
    Handle<Label> text;

    void OnPlay(const IContext& context) override;
    void Describe(Fields& fields) override;
};

class TweenConstructorEffectHandler : public VisualEffectHandler {
public:
    TweenConstructor tweenConstructor;
    bool releaseEffectOnTweenCompleted = false;

    void OnPlay(const IContext& context) override;
    void OnRelease() override { tween.Kill(); }
    void Describe(Fields& fields) override;

private:
    Tween tween;
};

// Something that goes round from point to point for as long as it is on.
class MoveByWaypointsEffect : public Behaviour {
public:
    std::vector<Handle<SceneObject>> waypoints;
    float speed = 1;
    GameObjectSource effect;

    void Play();
    void Stop();
    void Describe(Fields& fields) override;

protected:
    void OnDestroy() override { Stop(); }

private:
    Handle<SceneObject> visualEffect;
    Tween tweener;
    bool isPlaying = false;
};

// Everything of this library that content can name.
void RegisterPresentation(Types& types);

}  // namespace dawn
