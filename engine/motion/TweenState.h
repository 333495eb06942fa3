#pragma once

#include <utility>
#include <vector>

#include "engine/motion/Tween.h"

// The inside of tweens.
namespace dawn::detail {

// Microseconds: sums of them are exact.
using Time = int64_t;
constexpr Time NoEnd = INT64_MAX;
Time ToTime(double seconds);

// One tween, alone or as a step of a sequence. Its time runs from 0 over the delay and all cycles to Length().
//
// Whoever moves it goes in stretches that end at every moment in which somebody is to be called (UntilNext). So the
// callbacks come in order of time however long a frame was, and each finds all values as they are at its moment.
class TweenState : public std::enable_shared_from_this<TweenState> {
public:
    virtual ~TweenState() = default;

    // ---- how it runs ----
    Time delay = 0, cycle = 0;
    int loops = 1;
    LoopMode loopMode = LoopMode::Restart;
    Callback<float(float)> ease;
    TimeKind kind = TimeKind::Game;
    bool manual = false, kept = false, hasTarget = false;
    float timeScale = 1, speed = 0;
    Handle<Mortal> target;
    Callback<void()> onStep, onComplete, onRewind, onEnded;
    std::vector<Callback<void(bool)>> waiting;

    // ---- where it is ----
    Time at = 0;
    TweenState* parent = nullptr;
    int shift = 0;  // whole ways that an incremental sequence has added
    bool playing = false, backward = false, arrived = false, over = false;
    bool interrupted = false;  // a callback gave a command: the walk that called it goes no further
    bool turned = false;       // it has not moved since it was played
    bool listed = false;       // among those that play
    int64_t startFrame = 0;
    SubscriptionState* run = nullptr;  // its link to the lifetime it plays in

    Time Length() const { return loops == Endless ? NoEnd : delay + cycle * loops; }

    void Start(Lifetime& life, bool toBackward);
    void Advance(Time step);
    void Stop() { playing = false, interrupted = true; }
    void Rewind();
    void Complete(bool withCallbacks);
    void End();

    // Goes to that time. Gives true when the tween arrives at its end with this.
    bool GoTo(Time to, bool forward, bool calls);
    void Arrive();
    // The time to the next moment that matters to somebody.
    virtual Time UntilNext(bool forward) const = 0;
    // Shows the values as they were at first.
    virtual void ShowStart() = 0;
    // Its time is at the start again; the values stay.
    virtual void Reset() { at = 0, arrived = false; }
    // The outermost sequence that it is in, or itself.
    TweenState& Root();
    // Is called before it plays or joins a sequence for the first time.
    virtual void Prepare() {}

protected:
    // Shows the moment at that time after the delay. False when a callback interrupted it in the middle of that moment.
    virtual bool Show(Time moved, bool forward, bool calls) = 0;
    virtual void EndSteps() {}
    void Call(const Callback<void()>& callback);
    bool IsMirrored(int index) const { return loopMode == LoopMode::BackAndForth && index % 2 != 0; }

private:
    // The way that it may go at once. What lies at the place where it turned comes first.
    Time Stretch();
    void Tell(bool completed);
};

// A value on its way from one place to another, or swinging about one.
class ValueState final : public TweenState {
public:
    struct Swing {
        float time;  // as a share
        Numbers offset;
    };

    GetNumbers get;
    SetNumbers set;
    Numbers end;
    std::vector<Swing> swings;

    Time UntilNext(bool forward) const override;
    void ShowStart() override;
    void Prepare() override;

protected:
    bool Show(Time moved, bool forward, bool calls) override;

private:
    bool IsTargetGone() const { return hasTarget && !target; }
    Numbers ValueAt(float done, int ways) const;
    Numbers SwingAt(float time) const;

    Numbers start;
    bool begun = false;
};

class SequenceState final : public TweenState {
public:
    ~SequenceState() override;
    void Add(Time start, const std::shared_ptr<TweenState>& child);
    void Add(Time start, Callback<void()> callback);
    void AddFirst(Callback<void()> callback);

    Time lastStart = 0;  // of what was appended or inserted last

    Time UntilNext(bool forward) const override;
    void ShowStart() override;
    void Reset() override;
    void Prepare() override;

protected:
    bool Show(Time moved, bool forward, bool calls) override;
    void EndSteps() override;

private:
    struct Step {
        Time start = 0, length = 0;
        std::shared_ptr<TweenState> child;  // or else the callback
        Callback<void()> callback;
        bool passed = false;

        Time End() const { return start + length; }
    };
    void Insert(Step step);
    // Lets its tweens be on their own again.
    std::vector<std::shared_ptr<TweenState>> Release();
    bool IsMine(const Step& step) const { return step.child && !step.child->over && step.child->parent == this; }
    bool Cross(Time to, bool upward, bool calls);
    void Pass(Step& step, bool upward, bool calls);
    void BeginCycle(int next, bool forward);

    std::vector<Step> steps;  // in order of time
    int index = 0;            // the cycle it is in
    Time local = 0;           // and the place there
};

// All tweens that play in a frame loop, in the order in which they were started.
class Tweens {
public:
    Tweens();
    void Add(const std::shared_ptr<TweenState>& tween);
    void Advance(bool manual, Callback<float(const TweenState&)> stepOf);
    void KillOf(const Mortal& target);

private:
    std::vector<std::shared_ptr<TweenState>> playing;
    int walks = 0;
    Lifetime life;
};

}  // namespace dawn::detail
