#include "engine/motion/TweenState.h"

#include <algorithm>
#include <cmath>

#include "engine/base/Log.h"

namespace dawn::detail {

Time ToTime(double seconds) { return seconds > 0 ? static_cast<Time>(std::llround(std::min(seconds, 1e9) * 1e6)) : 0; }

// ---- any tween ----

namespace {

// Ends the tween together with the lifetime it plays in; a kept one pauses.
struct Run : SubscriptionState {
    explicit Run(std::weak_ptr<TweenState> tween) : tween(std::move(tween)) {}
    void OnEnd() override {
        auto playing = tween.lock();
        if (!playing || playing->run != this) return;
        if (playing->kept) playing->Stop();
        else playing->End();
    }
    bool IsIdle() const override {
        auto playing = tween.lock();
        return !playing || playing->run != this || playing->over || (playing->kept && !playing->playing);
    }
    std::weak_ptr<TweenState> tween;
};

}  // namespace

void TweenState::Start(Lifetime& life, bool toBackward) {
    if (over || parent || (toBackward ? at <= delay : arrived)) return;
    Prepare();
    playing = interrupted = turned = true;
    backward = toBackward;
    Frame& frame = Frame::Get();
    startFrame = frame.Number();
    frame.Own<Tweens>().Add(shared_from_this());
    auto link = std::make_shared<Run>(weak_from_this());
    run = link.get();
    life.Add(Subscription(std::move(link)));
}

void TweenState::Advance(Time step) {
    if (hasTarget && !target) return End();
    interrupted = false;
    do {
        const Time next = std::min(step, Stretch());
        step -= next;
        const bool arrives = GoTo(backward ? std::max(at - next, delay) : at + next, !backward, true);
        if (interrupted) return;
        if (arrives || (backward && at <= delay)) {
            playing = false;
            if (arrives) Arrive();
            return;
        }
    } while (step > 0);
}

Time TweenState::Stretch() { return std::exchange(turned, false) ? 0 : UntilNext(!backward); }

bool TweenState::GoTo(Time to, bool forward, bool calls) {
    const bool returns = !forward && to <= (parent ? 0 : delay);
    at = to;
    if (forward && at < delay) return false;
    if (!Show(std::max<Time>(at - delay, 0), forward, calls)) return false;
    if (calls) {
        Call(onStep);
        if (returns) Call(onRewind);
        if (over || Root().interrupted) return false;
    }
    if (!forward) arrived = false;
    return forward && !arrived && at == Length();
}

void TweenState::Arrive() {
    arrived = true;
    Call(onComplete);
    Tell(true);
    if (!parent && !kept && arrived && !playing) End();
}

void TweenState::Rewind() {
    if (over || parent) return;
    const bool moved = at > delay;
    Stop();
    ShowStart();
    Reset();
    if (moved) Call(onRewind);
}

void TweenState::Complete(bool withCallbacks) {
    if (over || parent || arrived) return;
    Prepare();
    turned = true;
    backward = false;
    if (loops != Endless && !withCallbacks) GoTo(Length(), true, false);
    for (bool arrives = loops == Endless || !withCallbacks; !arrives;) {
        const Time before = at;
        interrupted = false;
        arrives = GoTo(at + Stretch(), true, true);
        if (over || at < before) return;  // a callback decided otherwise
    }
    Stop();
    Arrive();
}

void TweenState::End() {
    if (std::exchange(over, true)) return;
    Stop();
    EndSteps();
    Call(onEnded);
    Tell(false);
    // They may hold the tween itself.
    onStep = onComplete = onRewind = onEnded = nullptr;
}

void TweenState::Call(const Callback<void()>& callback) {
    if (!callback) return;
    const Callback<void()> running = callback;
    Guarded("tween", running);
}

void TweenState::Tell(bool completed) {
    for (const auto& callback : std::exchange(waiting, {})) Guarded("tween", [&] { callback(completed); });
}

TweenState& TweenState::Root() {
    TweenState* root = this;
    while (root->parent) root = root->parent;
    return *root;
}

// ---- values ----

Time ValueState::UntilNext(bool forward) const {
    if (!forward) return at;
    return loops == Endless ? NoEnd : Length() - at;
}

void ValueState::Prepare() {
    if (speed <= 0 || begun || IsTargetGone()) return;
    const Numbers from = get();
    double squares = 0;
    for (size_t i = 0; i < 4; ++i) squares += (end.at[i] - from.at[i]) * (end.at[i] - from.at[i]);
    cycle = ToTime(std::sqrt(squares) / speed);
}

bool ValueState::Show(Time moved, bool forward, bool) {
    if (IsTargetGone()) return true;
    if (!std::exchange(begun, true)) start = get();
    int index = loops == Endless ? 0 : loops - 1;
    float time = forward ? 1 : 0;  // for one that takes none
    if (cycle > 0) {
        // Where two cycles meet, the end of the first one is shown.
        index = static_cast<int>(std::max<Time>(moved - 1, 0) / cycle);
        time = static_cast<float>(static_cast<double>(moved - cycle * index) / static_cast<double>(cycle));
    }
    if (IsMirrored(index)) time = 1 - time;
    const float done = ease ? ease(time) : Eased(Ease::OutQuad, time);
    set(swings.empty() ? ValueAt(done, shift + (loopMode == LoopMode::Incremental ? index : 0)) : SwingAt(time));
    return true;
}

void ValueState::ShowStart() {
    if (begun && !IsTargetGone()) set(start);
}

Numbers ValueState::ValueAt(float done, int ways) const {
    if (done == 1 && ways == 0) return end;
    const double way = static_cast<double>(done) + ways;
    Numbers now;
    for (size_t i = 0; i < 4; ++i) now.at[i] = start.at[i] + (end.at[i] - start.at[i]) * way;
    return now;
}

Numbers ValueState::SwingAt(float time) const {
    size_t next = 1;
    while (next + 1 < swings.size() && swings[next].time < time) ++next;
    const Swing &from = swings[next - 1], &to = swings[next];
    const double done = Eased(Ease::OutQuad, (time - from.time) / (to.time - from.time));
    Numbers now;
    for (size_t i = 0; i < 4; ++i) {
        now.at[i] = start.at[i] + from.offset.at[i] + (to.offset.at[i] - from.offset.at[i]) * done;
    }
    return now;
}

// ---- sequences ----

SequenceState::~SequenceState() { Release(); }

void SequenceState::Add(Time start, const std::shared_ptr<TweenState>& child) {
    lastStart = start;
    if (!child || child->over || &Root() == child.get()) return;
    child->Prepare();
    child->Stop();
    child->Reset();
    child->parent = this;
    if (child->loops == Endless) child->loops = 1;
    Insert({.start = start, .length = child->Length(), .child = child});
}

void SequenceState::Add(Time start, Callback<void()> callback) {
    lastStart = start;
    Insert({.start = start, .callback = std::move(callback)});
}

void SequenceState::AddFirst(Callback<void()> callback) {
    steps.insert(steps.begin(), {.callback = std::move(callback)});
}

void SequenceState::Insert(Step step) {
    cycle = std::max(cycle, step.End());
    auto later = std::find_if(steps.begin(), steps.end(), [&](const Step& other) { return other.start > step.start; });
    steps.insert(later, std::move(step));
}

// Cycles that take no time would never end.
void SequenceState::Prepare() {
    constexpr Time shortest = 10'000;
    if (loops != 1) cycle = std::max(cycle, shortest);
}

Time SequenceState::UntilNext(bool forward) const {
    if (forward && at < delay) return delay - at;
    if (!forward && at <= delay) return at;
    const bool upward = forward != IsMirrored(index);
    const Time place = at - delay - cycle * index;
    Time next = forward ? cycle - place : place;
    if (ease) return next;
    for (const Step& step : steps) {
        if (upward && !step.passed) next = std::min(next, step.start - local);
        else if (!upward && step.passed && local > step.End()) next = std::min(next, local - step.End());
        else if (step.passed && IsMine(step) && (upward ? local < step.End() : local > step.start)) {
            next = std::min(next, step.child->UntilNext(upward));
        }
    }
    return std::max<Time>(next, 0);
}

bool SequenceState::Show(Time moved, bool forward, bool calls) {
    while (true) {
        Time place = std::clamp<Time>(moved - cycle * index, 0, cycle);
        if (ease && cycle > 0) {
            const double done = ease(static_cast<float>(static_cast<double>(place) / static_cast<double>(cycle)));
            place = std::clamp<Time>(std::llround(done * static_cast<double>(cycle)), 0, cycle);
        }
        if (IsMirrored(index)) place = cycle - place;
        const bool upward = place == local ? forward != IsMirrored(index) : place > local;
        if (!Cross(place, upward, calls)) return false;
        const bool turns =
            forward ? moved >= cycle * (index + 1) && index + 1 != loops : moved <= cycle * index && index > 0;
        if (!turns) return true;
        BeginCycle(forward ? index + 1 : index - 1, forward);
    }
}

bool SequenceState::Cross(Time to, bool upward, bool calls) {
    local = to;
    for (size_t i = 0; i < steps.size(); ++i) {
        Pass(steps[upward ? i : steps.size() - 1 - i], upward, calls);
        if (calls && (over || Root().interrupted)) return false;
    }
    return true;
}

// Lets a step follow to the place where the sequence is now.
void SequenceState::Pass(Step& step, bool upward, bool calls) {
    if (!step.child) {
        if (step.passed == upward || (upward ? local < step.start : local > step.start)) return;
        step.passed = upward;
        if (calls) Call(step.callback);
        return;
    }
    if (upward ? local < step.start : !step.passed || local > step.End()) return;
    if (!IsMine(step)) {
        step.passed = upward;
        return;
    }
    const auto child = step.child;
    const Time to = std::clamp<Time>(local - step.start, 0, step.length);
    const bool isThere = step.passed && child->at == to && child->arrived == (upward && to == step.length);
    step.passed = upward || local > step.start;
    if (isThere || !child->GoTo(to, upward, calls)) return;
    if (calls) child->Arrive();
    else child->arrived = true;
}

void SequenceState::BeginCycle(int next, bool forward) {
    index = next;
    if (loopMode == LoopMode::BackAndForth) {
        // What is called at the turn has just been called.
        for (Step& step : steps) {
            if (!step.child && step.start == local) step.passed = !step.passed;
        }
        return;
    }
    if (loopMode == LoopMode::Restart) ShowStart();
    for (Step& step : steps) {
        step.passed = false;
        if (!IsMine(step)) continue;
        step.child->Reset();
        if (loopMode == LoopMode::Incremental) step.child->shift = shift + index;
    }
    local = 0;
    if (!forward) Cross(cycle, true, false);
}

void SequenceState::ShowStart() {
    for (size_t i = steps.size(); i-- > 0;) {
        if (IsMine(steps[i])) steps[i].child->ShowStart();
    }
}

void SequenceState::Reset() {
    TweenState::Reset();
    index = 0;
    local = 0;
    for (Step& step : steps) {
        step.passed = false;
        if (IsMine(step)) step.child->Reset();
    }
}

void SequenceState::EndSteps() {
    for (const auto& child : Release()) {
        if (!child->kept) child->End();
    }
}

std::vector<std::shared_ptr<TweenState>> SequenceState::Release() {
    std::vector<std::shared_ptr<TweenState>> released;
    for (const Step& step : steps) {
        if (!IsMine(step)) continue;
        step.child->parent = nullptr;
        released.push_back(step.child);
    }
    return released;
}

// ---- all that play ----

Tweens::Tweens() {
    Frame& frame = Frame::Get();
    frame.On(FrameStep::Animation).Subscribe(life, [this, &frame] {
        // One that was started in this frame shows its start.
        Advance(false, [&frame](const TweenState& tween) {
            return tween.startFrame == frame.Number() ? 0 : frame.Step(tween.kind);
        });
    });
}

void Tweens::Add(const std::shared_ptr<TweenState>& tween) {
    if (!std::exchange(tween->listed, true)) playing.push_back(tween);
}

void Tweens::Advance(bool manual, Callback<float(const TweenState&)> stepOf) {
    ++walks;
    for (size_t i = 0, count = playing.size(); i < count; ++i) {
        const std::shared_ptr<TweenState> tween = playing[i];
        if (!tween->playing || tween->manual != manual || tween->timeScale == 0) continue;
        bool isFine = false;
        Guarded("tween", [&] {
            tween->Advance(ToTime(static_cast<double>(stepOf(*tween)) * static_cast<double>(tween->timeScale)));
            isFine = true;
        });
        if (!isFine) tween->End();
    }
    if (--walks > 0) return;
    std::erase_if(playing, [](const auto& tween) {
        tween->listed = tween->playing;
        return !tween->playing;
    });
}

void Tweens::KillOf(const Mortal& target) {
    for (const auto& tween : std::vector(playing)) {
        if (tween->playing && tween->target == &target) tween->End();
    }
}

}  // namespace dawn::detail
