#pragma once

#include "engine/base/Enums.h"
#include "framework/assets/GameObjectSource.h"
#include "framework/core/ConfigAssets.h"
#include "framework/core/Context.h"

// Effects are scene objects that come for a while and go by themselves: sparks, numbers, badges over houses. Content
// describes each as an info, and code shows it:
//
//     WorldEffectInfo poof;                        // in content: poof: { source: "Poof", releaseAfter: 1 }
//     poof.Show(&house);
//     damage.Show(&unit, Context().Add(ContextProperty::Number, -5));
//
// What an effect does while it plays lies in the handlers on its object and below, which get the context.
namespace dawn {

class VisualEffect;

#define POSITION_MODES(X)                                                 \
    X(LeaveItBe, 0)       /* stays where it began */                      \
    X(SnapToTarget, 1)    /* goes with its target, but doesn't turn */    \
    X(ParentToTarget, 2)  /* is a part of its target */                   \
    X(AlignWithCamera, 3) /* hovers between its target and the camera */
NAMED_ENUM(PositionMode, int32_t, POSITION_MODES)

#define RELEASE_STRATEGIES(X) X(Auto, 0) X(Manual, 1)
NAMED_ENUM(ReleaseStrategy, int32_t, RELEASE_STRATEGIES)

#define EFFECT_SCALE_MODES(X) X(ScaleWithCamera, 0) X(Constant, 1) X(OldWay, 2) X(Curve, 10)
NAMED_ENUM(EffectScaleMode, int32_t, EFFECT_SCALE_MODES)

// Where an effect shows: at an object, or at a place in the world.
struct EffectTarget {
    EffectTarget(SceneObject* object) : object(object), isObject(object) {}
    EffectTarget(const Handle<SceneObject>& object) : EffectTarget(object.Get()) {}
    EffectTarget(Vector3 position) : position(position) {}

    Vector3 Position() const { return object ? object->Position() : position; }
    bool IsGone() const { return isObject && !object; }

    Handle<SceneObject> object;
    Vector3 position;
    bool isObject = false;
};

// The values for an effect, which may have to load first.
class EffectContext {
public:
    EffectContext() : EffectContext(Context()) {}
    EffectContext(const IContext& context) : values(context.Keep()) {}
    const IContext& operator*() const { return *values; }

private:
    std::shared_ptr<const IContext> values;
};

// One thing that an effect does.
class VisualEffectHandler : public Behaviour {
public:
    virtual void OnPlay(const IContext& context) = 0;
    virtual void OnRelease() {}
};

// How long an effect stays and where.
struct EffectInfo {
    ReleaseStrategy releaseStrategy = ReleaseStrategy::Auto;
    float releaseAfter = 2;  // in seconds, for those that end by themselves
    PositionMode positionMode = PositionMode::LeaveItBe;
    float distanceFromTarget = 0;            // towards the camera
    bool ignoreTargetRotation = false;       // in the world
    bool reparentAfterInstantiation = true;  // over everything; or else it stays a part of the control it was shown at
    bool showOnlyIfVisible = false;          // not when its target is outside the screen at that moment
    float chance = 1;                        // that it is shown at all

    void Describe(Fields& fields);
};

// Effects belong to one of these and end when it is switched off.
class MasterObject : public Behaviour {
public:
    // False, and nothing is linked, while it is off.
    bool AddLinkedObject(VisualEffect& effect);
    void RemoveLinkedObject(VisualEffect& effect);

protected:
    void OnDisable() override;

private:
    std::vector<Handle<VisualEffect>> linkedObjects;
};

// The root of an effect's template.
class VisualEffect : public Behaviour, public ILateUpdated {
public:
    void Play(const EffectInfo& info, const GameObjectSource& source, const EffectTarget& target,
              const IContext& context);
    // Gives it back to where it came from. Nothing happens to one that isn't playing.
    void Release();
    bool IsPlaying() const { return isPlaying; }

    void SetMasterObject(MasterObject* value) { master = value; }
    void LateUpdate() override;

protected:
    // Puts it in place, at its start and then in every frame.
    virtual void Place(bool atStart) {}
    void OnDestroy() override { End(); }

    EffectInfo info;
    EffectTarget target = nullptr;

private:
    void End();

    GameObjectSource source;
    float elapsedTime = 0;
    bool isPlaying = false;
    Handle<MasterObject> master;
    std::vector<Handle<VisualEffectHandler>> handlers;
};

// An effect that stands in the world.
class WorldEffect : public VisualEffect {
public:
    Vector3 offset;

    void Describe(Fields& fields) override;

protected:
    void Place(bool atStart) override;
};

// An effect on the screen, below all controls, over a place in the world.
class CanvasEffect : public VisualEffect {
public:
    Vector3 offset;  // in the world
    EffectScaleMode scaleMode = EffectScaleMode::ScaleWithCamera;
    float referenceOrthographicSize = 30;           // the zoom at which it has its own size
    float scaleFactor = 1;                          // how much the zoom matters, for the old way
    Handle<const AnimationCurveSource> scaleCurve;  // its size at each zoom

    // Moves it aside for as long as it plays, because there is something else where it would be.
    void StepAside(Vector2 way);
    void Describe(Fields& fields) override;

protected:
    void Place(bool atStart) override;

private:
    Vector2 aside;
};

// An effect on the screen, over everything.
class OverlayEffect : public VisualEffect {};

// What content says of an effect.
template <class E>
struct EffectInfoOf : EffectInfo {
    using Effect = E;
    ComponentSource<E> source;

    // Shows the effect, which goes when its master is switched off: the game mode, where none is given. An overlay may
    // have its target on the canvas or in the world.
    void Show(EffectTarget target, EffectContext context = {}, Handle<SceneObject> master = {}) const;
    // Gives the effect, or none when it isn't to be seen now. Raises what goes wrong.
    Task<Handle<E>> ShowAsync(EffectTarget target, EffectContext context = {}, Handle<SceneObject> master = {},
                              CancellationToken cancel = {}) const;
    void Describe(Fields& fields);
};
using WorldEffectInfo = EffectInfoOf<WorldEffect>;
using CanvasEffectInfo = EffectInfoOf<CanvasEffect>;
using OverlayEffectInfo = EffectInfoOf<OverlayEffect>;

// One effect that can be shown and hidden, at one place at a time. Copies are the same; with the last one it goes. One
// without an info never shows.
template <class Info>
class EffectInstance {
public:
    EffectInstance() = default;
    explicit EffectInstance(Info info, EffectTarget target = nullptr) : shown(std::make_shared<Shown>()) {
        shown->info = std::move(info);
        shown->target = std::move(target);
    }

    void SetTarget(EffectTarget target) { shown->target = std::move(target); }
    void Show(EffectContext context = {}, Handle<SceneObject> master = {}) {
        if (!shown) return;
        Hide();
        (void)Show(shown, shown->request, std::move(context), std::move(master));
    }
    void Hide() {
        if (shown) shown->Hide();
    }
    void Toggle(bool show, EffectContext context = {}, Handle<SceneObject> master = {}) {
        if (show) Show(std::move(context), std::move(master));
        else Hide();
    }
    // The effect that shows at present, or none.
    typename Info::Effect* Get() const { return shown ? shown->effect.Get() : nullptr; }

private:
    struct Shown {
        Info info;
        EffectTarget target = nullptr;
        Handle<typename Info::Effect> effect;
        int request = 0;

        ~Shown() { Hide(); }
        void Hide() {
            ++request;
            if (effect) effect->Release();
            effect = nullptr;
        }
    };
    // An effect that took its time to load may not be wanted any more.
    static Task<> Show(std::shared_ptr<Shown> shown, int request, EffectContext context, Handle<SceneObject> master) {
        try {
            auto effect = co_await shown->info.ShowAsync(shown->target, std::move(context), std::move(master));
            if (shown->request == request) shown->effect = effect;
            else if (effect) effect->Release();
        } catch (...) {
            LogCurrentException("effect");
        }
    }

    std::shared_ptr<Shown> shown;
};
using WorldEffectInstance = EffectInstance<WorldEffectInfo>;
using CanvasEffectInstance = EffectInstance<CanvasEffectInfo>;

}  // namespace dawn
