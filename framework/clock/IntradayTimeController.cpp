/*
 * Keeps the game time of a city and calls back at times of day. Each frame adds scaled time to the
 * stored date and passes the span just covered to Advance, which splits it at midnight, and Fire,
 * which calls the timers within it. Timers are sorted by time, and both scheduling and firing
 * search them by halves, so that order must hold. Time moves once the controller has its entity,
 * is active and has been told to run.
 */
#include "framework/clock/IntradayTimeController.h"

#include <algorithm>

#include "engine/base/Log.h"
#include "engine/frame/Frame.h"
#include "framework/clock/TimesOfDay.h"
#include "framework/core/TypeAlias.h"
#include "framework/time/TimeSystem.h"

namespace dawn {

namespace {
const TimeSpan Day = TimeSpan::FromHours(24);
}

struct IntradayTimeController::Timestamp : detail::SubscriptionState {
    TimeSpan time;
    bool repeat;
    Callback<void()> callback;

    // Frees what the callback captured right away, although the ended timer stays in the list
    // until its time comes round.
    void OnEnd() override { callback = {}; }
};

void IntradayTimeSettings::Describe(Fields& fields) {
    const IntradayTimeSettings before = *this;
    FIELDS(year, month, timeInterval);
    // A day that the month does not have puts back all three values, so no mixture of old and new
    // ones remains.
    if (!fields.Expect(timeInterval.IsInMonth(year, month), Date::Expected)) *this = before;
}

void IntradayTimeController::SetEntity(Entity& e) {
    EntityController::SetEntity(e);
    settings = e.GetStaticComponent<IntradayTimeSettings>();
    status = &e.GetOrAddComponent<IntradayTimeStatus>();
}

void IntradayTimeController::OnAfterCreated() {
    // Overwrites the stored time, so this is for a new entity and not for one whose time was
    // loaded.
    status->centerTime = settings ? settings->StartTime() : IntradayTimeSettings().StartTime();
}

float IntradayTimeController::TotalTimeScale() const {
    return TimeScale::Scale() * IntradayTimeSettings::TimeSpeedFactor;
}

TimeSpan IntradayTimeController::ToRealTime(TimeSpan centerTime) const {
    const int64_t scale = ToLong(TotalTimeScale());
    // A scale of zero would divide by zero and gives an empty span instead. At a scale of 120, two
    // game hours are one real minute.
    return scale == 0 ? TimeSpan() : TimeSpan(centerTime.Ticks() / scale);
}

void IntradayTimeController::Activate() {
    active.Renew();
    ServicesRegistry::Register<IntradayTimeController>(active, *this);
    Frame::Get().On(FrameStep::Update).Subscribe(active, [this] { OnUpdate(); });
}

void IntradayTimeController::Deactivate() {
    active.Renew();
    // The list is emptied before the timers end, so anything that reacts to an end finds no old
    // timers in it.
    for (const auto& timer : std::exchange(timers, {})) Subscription(timer).End();
}

Subscription IntradayTimeController::Schedule(Lifetime& life, TimeSpan time, Callback<void()> callback, bool repeat) {
    auto timestamp = std::make_shared<Timestamp>();
    timestamp->time = time;
    timestamp->repeat = repeat;
    timestamp->callback = std::move(callback);
    // Finds the place behind timers of the same time, which keeps them in the order of their
    // requests.
    const auto later = std::upper_bound(timers.begin(), timers.end(), time,
                                        [](TimeSpan wanted, const auto& timer) { return wanted < timer->time; });
    timers.insert(later, timestamp);
    const Subscription subscription(timestamp);
    life.Add(subscription);
    return subscription;
}

Subscription IntradayTimeController::ScheduleOnceAfterTime(Lifetime& life, TimeSpan delay, Callback<void()> callback) {
    const DateTime due = CenterDateTime() + delay;
    // Only hour and minute are kept: one hour after 10:00:40 is 11:00.
    return ScheduleOnce(life, {due.Hour(), due.Minute()}, std::move(callback));
}

void IntradayTimeController::ScheduleEveryHour(Lifetime& life, Callback<void()> callback, int minutes) {
    for (int hour = 0; hour < 24; ++hour) Schedule(life, IntradayTime{hour, minutes}, callback);
}

void IntradayTimeController::OnUpdate() {
    if (isPaused) return;
    const TimeSpan before = CenterTimeOfDay();
    status->centerTime = status->centerTime + TimeSpan::FromSeconds(Frame::Get().Step() * TotalTimeScale());
    Advance(before, CenterTimeOfDay());
}

void IntradayTimeController::SetTime(TimeSpan timeOfDay) {
    const TimeSpan before = CenterTimeOfDay();
    status->centerTime = status->centerTime - before + timeOfDay;
    Advance(before, timeOfDay);
}

void IntradayTimeController::Advance(TimeSpan from, TimeSpan to) {
    // From 23:59:50 to 0:00:10 the day wraps, so the end of the old day is fired first and then
    // the start of the new one.
    if (from <= to) return Fire(from, to);
    Fire(from, Day);
    Fire(TimeSpan(), to);
}

void IntradayTimeController::Fire(TimeSpan from, TimeSpan to) {
    const auto firstNotBefore = [this](TimeSpan time) {
        return std::lower_bound(timers.begin(), timers.end(), time,
                                [](const auto& timer, TimeSpan wanted) { return timer->time < wanted; });
    };
    // The start is included and the end is not, so adjoining spans call a timer once. The copy
    // keeps the loop valid while callbacks add or remove timers.
    const std::vector<std::shared_ptr<Timestamp>> due(firstNotBefore(from), firstNotBefore(to));
    for (const auto& timer : due) {
        if (!timer->ended) {
            const auto callback = timer->callback;  // it may end itself
            Guarded("day clock", [&] { callback(); });
        }
        if (timer->repeat && !timer->ended) continue;
        Subscription(timer).End();
        std::erase(timers, timer);
    }
}

void RegisterClock(Types& types) {
    types.Add<IntradayTimeController>(10008);
    types.Add<IntradayTimeSettings>(20009);
    types.Add<IntradayTimeStatus>(20010);
    types.Add<TimeOfDayHandler>();
    types.Add<ExactTimeOfDayMessageCreator>();
}

}  // namespace dawn
