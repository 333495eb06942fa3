/*
 * Keeps the waiting timers in one list sorted by finish time and completes those that are due on
 * the frame's update. AddTimer turns a delay into a finish date, and Wait then has the timer put
 * itself into the list; the end of that wait takes it out again.
 */
#include "framework/time/TimeSystem.h"

#include "engine/frame/Frame.h"
#include "framework/core/ServicesRegistry.h"
#include "framework/core/TypeAlias.h"
#include "framework/time/IntradayTime.h"
#include "framework/time/ServerTimeController.h"
#include "framework/time/SortedPlace.h"

namespace dawn {

TimeSystem::TimeSystem() {
    Frame::Get().On(FrameStep::Update).Subscribe(life, [this] { UpdateTimers(); });
}

TimeSystem& TimeSystem::Get() {
    auto* registered = ServicesRegistry::Get<TimeSystem>();
    if (!registered) throw InvalidOperation("there is no time system yet");
    return *registered;
}

DateTime TimeSystem::DateTimeNow() const { return ServerTimeController::Now(); }

std::shared_ptr<SimpleTimer> TimeSystem::AddTimer(Lifetime& life, double seconds, TimerCallback callback) {
    return AddTimer(life, TimeSpan::FromSeconds(seconds), std::move(callback));
}

std::shared_ptr<SimpleTimer> TimeSystem::AddTimer(Lifetime& life, TimeSpan delay, TimerCallback callback) {
    // The scale counts only at this moment: an hour at scale 2 ends in 30 minutes, and a later
    // change of scale leaves that date alone.
    return AddTimer(life, DateTimeNow() + delay / TimeScale::Scale(), std::move(callback));
}

std::shared_ptr<SimpleTimer> TimeSystem::AddTimer(Lifetime& life, DateTime finish, TimerCallback callback) {
    return AddTimer(life, DateTimeNow(), finish, std::move(callback));
}

std::shared_ptr<SimpleTimer> TimeSystem::AddTimer(Lifetime& life, DateTime start, DateTime finish,
                                                  TimerCallback callback) {
    auto timer = std::make_shared<SimpleTimer>(start, finish);
    timer->Wait(life, std::move(callback));
    return timer;
}

void TimeSystem::Disable() {
    life.End();
    timers.clear();
}

void TimeSystem::Insert(std::shared_ptr<Timer> timer) {
    // The new finish stands on the left of the comparison, which sorts the latest first: 10:30
    // goes between 11:00 and 10:00.
    const size_t place = SortedPlace(
        timers, [finish = timer->FinishTime()](const auto& other) { return finish <=> other->FinishTime(); });
    timers.insert(timers.begin() + static_cast<ptrdiff_t>(place), std::move(timer));
}

void TimeSystem::Remove(Timer& timer) {
    std::erase_if(timers, [&timer](const auto& other) { return other.get() == &timer; });
}

// Each callback may add, move or end others: the list is looked at afresh after each.
void TimeSystem::UpdateTimers() {
    while (timeIsRunning && !timers.empty() && timers.back()->FinishTime() <= DateTimeNow()) {
        // Complete takes the timer out of the list, or the loop would meet it again; this copy
        // keeps it alive meanwhile. A callback that pauses time holds back the rest.
        const auto timer = timers.back();
        timer->Complete(SimpleTimerState::Expired);
    }
}

namespace {
struct GameSpeed {
    float scale = 1;
};
}  // namespace

float TimeScale::Scale() { return Frame::Get().Own<GameSpeed>().scale; }

void TimeScale::SetTimeScale(float scale) {
    // AddTimer divides by the scale, so zero must not get in. A NaN fails the comparison too.
    if (scale >= 0.01f) Frame::Get().Own<GameSpeed>().scale = scale;
}

void RegisterTime(Types& types) {
    types.Add<SimpleTimer>(1011);
    types.Add<ManagedTimer>(20008);
    types.Add<IntradayTime>(20007);
}

}  // namespace dawn
