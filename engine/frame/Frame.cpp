#include "engine/frame/Frame.h"

#include <time.h>

#include <algorithm>
#include <utility>

#include "engine/base/Errors.h"
#include "engine/base/Log.h"

namespace dawn {

namespace {
Frame* running = nullptr;
}

struct Frame::Timer : detail::SubscriptionState {
    std::function<void()> callback;
    TimeKind kind = TimeKind::Game;
    int64_t frame = -1;  // due in that frame, or else at that time
    double due = 0, period = 0;

    void OnEnd() override {}
};

// Their lifetimes may still list them, but what they captured goes now.
void Frame::Drop(std::vector<std::shared_ptr<Timer>> dropped) {
    for (auto& timer : dropped) {
        timer->ended = true;
        auto callback = std::exchange(timer->callback, nullptr);
    }
}

Frame::Frame() : previous(std::exchange(running, this)) {
    for (auto& source : steps) source = std::make_shared<detail::SubjectSource>();
    kept = std::make_shared<detail::SubjectSource>();
}

Frame::~Frame() {
    // What waits for a frame that will not come may hold the last link to others that do.
    kept->End();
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

void Frame::Run(double seconds) {
    ++number;
    unscaledStep = static_cast<float>(std::clamp<double>(seconds, 0, LongestStep));
    step = unscaledStep * timeScale;
    unscaledTime += unscaledStep;
    gameTime += step;

    Do(FrameStep::Begin);
    Do(FrameStep::Events);
    while (physicsTime + PhysicsStep <= gameTime) {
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
    auto gone = std::exchange(buried, {});
}

void Frame::Do(FrameStep which) {
    current = which;
    Unit unit;
    steps[static_cast<size_t>(which)]->EmitGuarded(&unit, "frame");
}

Subscription Frame::Add(Lifetime& life, std::shared_ptr<Timer> timer) {
    timers.push_back(timer);
    Subscription subscription(timer);
    life.Add(subscription);
    return subscription;
}

Subscription Frame::AfterFrames(Lifetime& life, int frames, std::function<void()> callback) {
    auto timer = std::make_shared<Timer>();
    timer->callback = std::move(callback);
    timer->frame = number + std::max(frames, 1);
    return Add(life, timer);
}

Subscription Frame::After(Lifetime& life, double seconds, std::function<void()> callback, TimeKind kind) {
    auto timer = std::make_shared<Timer>();
    timer->callback = std::move(callback);
    timer->kind = kind;
    timer->due = (kind == TimeKind::Game ? gameTime : unscaledTime) + seconds;
    return Add(life, timer);
}

Subscription Frame::Every(Lifetime& life, double period, std::function<void()> callback, TimeKind kind) {
    if (!(period > 0)) throw ArgumentOutOfRange("period");
    auto timer = std::make_shared<Timer>();
    timer->callback = std::move(callback);
    timer->kind = kind;
    timer->period = period;
    timer->due = (kind == TimeKind::Game ? gameTime : unscaledTime) + period;
    return Add(life, timer);
}

void Frame::RunTimers() {
    // Those asked for meanwhile are for later frames.
    for (size_t i = 0, count = timers.size(); i < count; ++i) {
        std::shared_ptr<Timer> timer = timers[i];
        double now = timer->kind == TimeKind::Game ? gameTime : unscaledTime;
        while (!timer->ended && (timer->frame >= 0 ? timer->frame <= number : timer->due <= now)) {
            if (timer->period > 0) timer->due += timer->period;
            else timer->ended = true;
            Guarded("timer", timer->callback);
        }
    }
    std::vector<std::shared_ptr<Timer>> dropped;
    auto firstEnded = std::stable_partition(timers.begin(), timers.end(), [](auto& t) { return !t->ended; });
    dropped.assign(std::make_move_iterator(firstEnded), std::make_move_iterator(timers.end()));
    timers.erase(firstEnded, timers.end());
    Drop(std::move(dropped));
}

void Frame::Keep(Lifetime& life, std::shared_ptr<const void> object) {
    life.Add(kept->Subscribe({[object = std::move(object)](const void*) {}, {}}));
}

void Frame::Post(std::function<void()> callback) { posted.push_back(std::move(callback)); }

void Frame::RunPosted() {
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
