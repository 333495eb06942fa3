/*
 * Builds one sequence tween out of a list of steps and reckons its length by the same rule: a step
 * that does not join begins where the longest step of the group before it ends. GetTween holds on
 * to the common tween and GetBrandNewTween builds one. Building, measuring and fast forwarding
 * each mark their constructor as followed, and SequenceStep::Other looks at that mark, so a circle
 * of sequences ends instead of recursing for ever.
 */
#include "framework/presentation/TweenConstructor.h"

#include <cmath>

#include "engine/base/Fields.h"
#include "engine/base/Log.h"

namespace dawn {

void TweenComponent::Add(Tween tween, Sequence& sequence, const SequenceStep& step, float startTime) const {
    Place(tween.SetEase(ease), sequence, step, startTime);
}

void TweenComponent::Place(Tween tween, Sequence& sequence, const SequenceStep& step, float startTime) const {
    // A negative delay is left out here just as TotalDuration counts it as 0, so both agree on the
    // length.
    if (delay > 0) tween.SetDelay(delay);
    if (step.mode == TweenMode::Join) sequence.Insert(startTime, tween);
    else sequence.Append(tween);
}

// Puts the earlier mark back instead of clearing it, so an inner guard on the same constructor
// does not end the outer one.
class TweenConstructor::Following {
public:
    explicit Following(const TweenConstructor& sequence)
        : sequence(sequence), wasFollowed(std::exchange(sequence.isFollowed, true)) {}
    ~Following() { sequence.isFollowed = wasFollowed; }

private:
    const TweenConstructor& sequence;
    const bool wasFollowed;
};

TweenConstructorBehaviour* SequenceStep::Other() const {
    // The handle is followed unchecked: callers must have seen that otherSequence is set.
    if (!otherSequence->tweenConstructor.isFollowed) return otherSequence.Get();
    LogError(otherSequence->Owner().Name() + ": this sequence of steps leads back to itself");
    return nullptr;
}

float SequenceStep::TotalDuration() const {
    if (tweenComponent) return tweenComponent->TotalDuration();
    if (!otherSequence) return callback.empty() ? interval : 0;
    const TweenConstructorBehaviour* other = Other();
    return other ? other->tweenConstructor.TotalDuration() : 0;
}

Tween TweenConstructor::GetTween(const IContext* context) {
    if (context) {
        // The tween for a context is not stored, so the next call without one builds a new common
        // tween.
        tween.Kill();
        return GetBrandNewTween(context);
    }
    if (!tween.IsActive()) static_cast<Tween&>(tween) = GetBrandNewTween();
    return tween;
}

Tween TweenConstructor::GetBrandNewTween(const IContext* context) const {
    const Following following(*this);
    const Context none;
    Sequence sequence;
    float startTime = 0, groupLength = 0;
    for (const SequenceStep& step : steps) {
        // Steps of 1 and a joined 2 seconds leave groupLength at 2, so the next group starts at 2.
        if (!step.Joins()) startTime += std::exchange(groupLength, 0.0f);
        if (step.tweenComponent) {
            step.tweenComponent->HandleSequence(sequence, step, startTime, context ? *context : none);
        } else if (step.otherSequence) {
            TweenConstructorBehaviour* const other = step.Other();
            // Adds no length, as in TotalDuration, where such a step counts as 0.
            if (!other) continue;
            if (step.mode == TweenMode::Join) sequence.Join(other->GetTween());
            else sequence.Append(other->GetTween());
        } else if (!step.callback.empty()) {
            // The events are copied, so the tween does not depend on the steps staying as they
            // are.
            sequence.AppendCallback([events = step.callback] { Invoke(events); });
        } else {
            sequence.AppendInterval(step.interval);
        }
        groupLength = std::max(groupLength, step.TotalDuration());
    }
    if (!onRewind.empty()) sequence.OnRewind([events = onRewind] { Invoke(events); });
    if (loop) sequence.SetLoops(loopCycles, loopMode);
    return sequence.Keep();
}

float TweenConstructor::TotalDuration() const {
    const Following following(*this);
    float total = 0, groupLength = 0;
    for (const SequenceStep& step : steps) {
        if (!step.Joins()) total += std::exchange(groupLength, 0.0f);
        groupLength = std::max(groupLength, step.TotalDuration());
    }
    // No later step follows that would add the last group.
    total += groupLength;
    // Zero cycles count as one run and negative ones as endless.
    if (!loop || loopCycles == 0) return total;
    return loopCycles < 0 ? INFINITY : total * static_cast<float>(loopCycles);
}

void TweenConstructor::Interrupt() const {
    if (tween.IsPlaying()) tween.Pause();
}

void TweenConstructor::FastForward() const {
    if (!tween.IsActive()) return;
    const Following following(*this);
    for (const SequenceStep& step : steps) {
        // Handlers and inner sequences reach their end before the own tween completes.
        if (step.tweenComponent) step.tweenComponent->OnFastForward();
        else if (const auto* other = step.otherSequence ? step.Other() : nullptr) other->tweenConstructor.FastForward();
    }
    tween.Complete();
}

// The common tween may stand at its end from an earlier play, hence a restart.
void TweenConstructorBehaviour::Play() { GetTween().Restart(UntilDestroyed()); }

// ---- fields ----

void TweenComponent::Describe(Fields& fields) { FIELDS(duration, delay, ease); }
void SequenceStep::Describe(Fields& fields) { FIELDS(tweenComponent, otherSequence, callback, interval, mode); }
void TweenConstructor::Describe(Fields& fields) { FIELDS(steps, loop, loopCycles, loopMode, onRewind); }
void TweenConstructorBehaviour::Describe(Fields& fields) {
    Behaviour::Describe(fields);
    FIELDS(tweenConstructor, playsAtStart);
    fields.AddAction("Play", [this] { Play(); });
    fields.AddAction("Interrupt", [this] { tweenConstructor.Interrupt(); });
}

}  // namespace dawn
