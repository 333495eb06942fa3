/*
 * Moves the clocks and runs the steps of a frame in a fixed order, with due timers and then posted
 * work between Update and Animation. Callbacks may add to the lists while these are worked off, so
 * a list is swapped out first or walked by index up to its old size. An ended timer is only
 * marked, and leaves the list once the others have had their turn.
 */
#include "engine/frame/Frame.h"

#include <time.h>

#include <algorithm>
#include <cmath>
#include <utility>

#include "engine/base/Errors.h"
#include "engine/base/Log.h"
#include "engine/base/Spent.h"
#include "engine/frame/ShortSteps.h"

namespace dawn {

namespace {
// Loops nest as a stack: each restores the one before it, so they must go in the reverse order of
// their making.
Frame* running = nullptr;

// Ten frames of 0.1 s are a second, although their sum is a little less.
constexpr double Rounding = 1e-5;

struct ShortSteps {
    std::shared_ptr<detail::SubjectSource> wanted = std::make_shared<detail::SubjectSource>();
};
}  // namespace

struct Frame::Timer : detail::SubscriptionState {
    Callback<void()> callback;
    TimeKind kind = TimeKind::Game;
    // It calls back neither before that frame nor before that time.
    int64_t frame = 0;
    double due = 0, period = 0;

    // Ending leaves the list alone, since it may happen while RunTimers walks it.
    void OnEnd() override {}
};

// Their lifetimes may still list them, but what they captured goes now.
void Frame::Drop(std::vector<std::shared_ptr<Timer>> dropped) {
    for (auto& timer : dropped) {
        timer->ended = true;
        // Taken out before it is destroyed, so that a destructor among its captures finds the
        // timer already ended and empty.
        auto callback = std::exchange(timer->callback, nullptr);
    }
}

Frame::Frame() : previous(std::exchange(running, this)) {
    for (auto& source : steps) source = std::make_shared<detail::SubjectSource>();
    kept = std::make_shared<detail::SubjectSource>();
}

Frame::~Frame() {
    // The newest goes first, as it may use older ones, and is off the list before its destructor
    // runs, so FindOwned no longer returns it.
    while (!owned.empty()) {
        auto last = std::move(owned.back());
        owned.pop_back();
    }
    // What waits for a frame that will not come may hold the last link to others that do.
    kept->End();
    // Destructors run here may add to these lists again, so this repeats until all three stay
    // empty.
    while (!timers.empty() || !posted.empty() || !buried.empty()) {
        Drop(std::exchange(timers, {}));
        auto droppedPosts = std::exchange(posted, {});
        auto droppedGraves = std::exchange(buried, {});
    }
    running = previous;
}

Frame& Frame::Get() {
    if (!running) throw InvalidOperation("there is no frame loop");
    return *running;
}

void* Frame::FindOwned(const void* key) const {
    auto found = std::find_if(owned.begin(), owned.end(), [&](auto& object) { return object.first == key; });
    return found == owned.end() ? nullptr : found->second.get();
}

void* Frame::AddOwned(const void* key, std::shared_ptr<void> object) {
    return owned.emplace_back(key, std::move(object)).second.get();
}

void Frame::Run(double seconds) {
    seconds = std::clamp<double>(seconds, 0, LongestStep);
    // The float 0.02 lies a little below the decimal, so 0.06 s comes to just over 3 steps;
    // Rounding keeps that at 3 parts and not 4. A frame of 0.25 s is 12.5 steps, so 13 parts.
    const int parts =
        Own<ShortSteps>().wanted->HasSubscribers() ? static_cast<int>(std::ceil(seconds / PhysicsStep - Rounding)) : 1;
    // Each part is a whole frame with its own number, short enough not to split again. A frame of
    // 0 s gives 0 parts and runs once.
    if (parts > 1) {
        for (int i = 0; i < parts; ++i) Run(seconds / parts);
        return;
    }
    ++number;
    unscaledStep = static_cast<float>(seconds);
    step = unscaledStep * timeScale;
    unscaledTime += seconds;
    gameTime += seconds * timeScale;

    Do(FrameStep::Begin);
    Do(FrameStep::Events);
    // Catches up with the game clock: a first frame of 0.05 s runs two steps, and the 0.01 left
    // over counts in the next frame.
    while (physicsTime + PhysicsStep <= gameTime + Rounding) {
        physicsTime += PhysicsStep;
        Do(FrameStep::Physics);
    }
    Do(FrameStep::Update);
    RunTimers();
    RunPosted();
    Do(FrameStep::Animation);
    Do(FrameStep::Late);
    Do(FrameStep::Screens);
    Do(FrameStep::Layout);
    Do(FrameStep::End);
    const Spent here("destroyed objects");
    auto gone = std::exchange(buried, {});
}

void KeepStepsShort(Lifetime& life) { detail::SubscribeFor(life, *Frame::Get().Own<ShortSteps>().wanted, {}); }

void Frame::Do(FrameStep which) {
    static constexpr const char* Names[] = {"Begin", "Events",  "Physics", "Update", "Animation",
                                            "Late",  "Screens", "Layout",  "End"};
    static_assert(std::size(Names) == static_cast<size_t>(FrameStep::Count));
    const Spent here(Names[static_cast<size_t>(which)]);
    Unit unit;
    steps[static_cast<size_t>(which)]->EmitGuarded(&unit, "frame");
}

Subscription Frame::Add(Lifetime& life, std::shared_ptr<Timer> timer) {
    timers.push_back(timer);
    Subscription subscription(timer);
    life.Add(subscription);
    return subscription;
}

Subscription Frame::AfterFrames(Lifetime& life, int frames, Callback<void()> callback) {
    auto timer = std::make_shared<Timer>();
    timer->callback = std::move(callback);
    // Zero or less counts as 1. `due` stays 0, so the frame number alone holds the timer back.
    timer->frame = number + std::max(frames, 1);
    return Add(life, timer);
}

Subscription Frame::After(Lifetime& life, double seconds, Callback<void()> callback, TimeKind kind) {
    return AfterAndEvery(life, seconds, 0, std::move(callback), kind);
}

Subscription Frame::Every(Lifetime& life, double period, Callback<void()> callback, TimeKind kind) {
    // RunTimers takes a period of 0 for a single call, so it must not get there. The test refuses
    // NaN too.
    if (!(period > 0)) return {};
    return AfterAndEvery(life, period, period, std::move(callback), kind);
}

Subscription Frame::AfterAndEvery(Lifetime& life, double seconds, double period, Callback<void()> callback,
                                  TimeKind kind) {
    auto timer = std::make_shared<Timer>();
    timer->callback = std::move(callback);
    timer->kind = kind;
    timer->period = period;
    // Without this, a wait of 0 s asked for in Events would end in the same frame.
    timer->frame = number + 1;
    timer->due = Time(kind) + seconds;
    return Add(life, timer);
}

void Frame::RunTimers() {
    const Spent here("timers");
    bool anyEnded = false;
    // Those asked for meanwhile are for later frames.
    for (size_t i = 0, count = timers.size(); i < count; ++i) {
        const double now = Time(timers[i]->kind) + Rounding;
        if (!timers[i]->ended && timers[i]->frame <= number && timers[i]->due <= now) {
            // A callback may add timers and so move the vector's storage; this copy stays valid.
            std::shared_ptr<Timer> timer = timers[i];
            // `due` moves on from its old value, not from now, so no time is lost: with a period
            // of 0.05 and the clock at 0.24 it calls for 0.05, 0.10, 0.15 and 0.20, then waits for
            // 0.25.
            do {
                if (timer->period > 0) timer->due += timer->period;
                else timer->ended = true;
                Guarded("timer", timer->callback);
            } while (!timer->ended && timer->due <= now);
        }
        anyEnded |= timers[i]->ended;
    }
    if (anyEnded) DropEndedTimers();
}

void Frame::DropEndedTimers() {
    std::vector<std::shared_ptr<Timer>> dropped;
    for (auto& timer : timers) {
        if (timer->ended) dropped.push_back(std::move(timer));
    }
    std::erase(timers, nullptr);
    // The list is whole again by now, as destructors of what the callbacks captured may ask for
    // new timers.
    Drop(std::move(dropped));
}

void Frame::Keep(Lifetime& life, std::shared_ptr<const void> object) {
    life.Add(kept->Subscribe({[object = std::move(object)](const void*) {}, {}}));
}

void Frame::Post(Callback<void()> callback) { posted.push_back(std::move(callback)); }

void Frame::RunPosted() {
    const Spent here("posted");
    // What posted work posts still runs in this frame, so work that always posts itself again
    // would never let the frame end.
    while (!posted.empty()) {
        for (auto& callback : std::exchange(posted, {})) Guarded("posted work", callback);
    }
}

namespace {
std::function<double()>& TimeSource() {
    static std::function<double()> source;
    return source;
}
}  // namespace

double RealTime::Now() {
    if (TimeSource()) return TimeSource()();
    timespec now;
    clock_gettime(CLOCK_BOOTTIME, &now);
    return static_cast<double>(now.tv_sec) + now.tv_nsec * 1e-9;
}

void RealTime::SetSource(std::function<double()> source) { TimeSource() = std::move(source); }
void RealTime::UseDeviceClock() { TimeSource() = nullptr; }

}  // namespace dawn
