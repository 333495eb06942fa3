#pragma once

#include <memory>
#include <vector>

#include "engine/content/EventList.h"
#include "engine/motion/Tween.h"
#include "engine/scene/Behaviour.h"
#include "framework/core/Context.h"

// Designers build animations as lists of steps:
//
//     openingTween: { steps: [
//         { tweenComponent: { class: "ScaleTweenComponent", target: "Chest", targetScale: [1.2, 1.2, 1.2] } },
//         { tweenComponent: { class: "CanvasGroupTweenComponent", canvasGroup: "Lid", targetAlpha: 1 }, mode: "Join" },
//         { interval: 0.5 }, { callback: [["Chest", "Open"]] },
//     ] }
//
// They run one after another. One that joins begins together with those before it.
namespace dawn {

struct SequenceStep;
class TweenConstructorBehaviour;

#define TWEEN_MODES(X) X(Append, 0) X(Join, 1)
NAMED_ENUM(TweenMode, int32_t, TWEEN_MODES)

// One kind of step. Features add their own.
class TweenHandler : public Object {
public:
    virtual void HandleSequence(Sequence& sequence, const SequenceStep& step, float startTime,
                                const IContext& context) const = 0;
    virtual float TotalDuration() const { return 0; }
    // Is called when the sequence jumps to its end.
    virtual void OnFastForward() const {}
};

// A step that moves something. TweenComponents.h has them.
class TweenComponent : public TweenHandler {
public:
    float duration = 0.2f, delay = 0;
    Ease ease = Ease::OutQuad;

    float TotalDuration() const override { return duration + std::max(delay, 0.0f); }
    void Describe(Fields& fields) override;

protected:
    // Adds the tween with this step's ease and delay.
    void Add(Tween tween, Sequence& sequence, const SequenceStep& step, float startTime) const;
    // Adds a sequence, whose tweens have the ease already, with the delay only.
    void Place(Tween tween, Sequence& sequence, const SequenceStep& step, float startTime) const;
};

// Does one thing: the first of these that it names.
struct SequenceStep {
    std::shared_ptr<TweenHandler> tweenComponent;
    Handle<TweenConstructorBehaviour> otherSequence;
    EventList callback;
    float interval = 0;
    TweenMode mode = TweenMode::Append;  // only tweens and other sequences can join

    bool Joins() const { return mode == TweenMode::Join && (tweenComponent || otherSequence); }
    // None for a sequence that is followed already: it leads back to itself.
    TweenConstructorBehaviour* Other() const;
    float TotalDuration() const;
    void Describe(Fields& fields);
};

class TweenConstructor {
public:
    std::vector<SequenceStep> steps;
    bool loop = false;
    int loopCycles = Endless;
    LoopMode loopMode = LoopMode::Restart;
    EventList onRewind;

    // Gives a tween that stands still and is kept after its end: play or restart it. It is always the same one, except
    // for a context: that ends the common one and gets a new one for itself.
    Tween GetTween(const IContext* context = nullptr);
    Tween GetBrandNewTween(const IContext* context = nullptr) const;
    // Infinite for endless loops.
    float TotalDuration() const;

    // These only do something to the common tween.
    void Interrupt() const;
    void FastForward() const;

    void Describe(Fields& fields);

private:
    friend struct SequenceStep;
    // Set while its steps are looked through.
    class Following;
    mutable bool isFollowed = false;

    // A copy makes a tween of its own.
    struct OwnTween : Tween {
        OwnTween() = default;
        OwnTween(const OwnTween&) {}
        OwnTween& operator=(const OwnTween&) { return *this; }
    };
    OwnTween tween;
};

class TweenConstructorBehaviour : public Behaviour {
public:
    TweenConstructor tweenConstructor;
    bool playsAtStart = false;

    Tween GetTween(const IContext* context = nullptr) { return tweenConstructor.GetTween(context); }
    Tween GetBrandNewTween(const IContext* context = nullptr) const {
        return tweenConstructor.GetBrandNewTween(context);
    }
    // Plays it from its start.
    void Play();

    void Describe(Fields& fields) override;

protected:
    void OnStart() override {
        if (playsAtStart) Play();
    }
};

}  // namespace dawn
