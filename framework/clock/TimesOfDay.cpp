/*
 * Ties scene objects to the hours of the city clock. Both behaviours wait until there is a clock
 * and then schedule their work for as long as they are enabled. The handler also catches up on the
 * latest entry that is already past, while the message creator just waits for its time.
 */
#include "framework/clock/TimesOfDay.h"

#include <algorithm>

#include "engine/random/Random.h"

namespace dawn {

namespace {

// The scene may be there before its city runs.
void WithClock(Lifetime& life, Callback<void()> callback) {
    if (IntradayTimeController::Current()) return callback();
    Start(life, [callback](CancellationToken cancel) -> Task<> {
        co_await Until([] { return IntradayTimeController::Current() != nullptr; }, cancel);
        callback();
    });
}

void MayHappen(const TimeOfDayEntry& entry) {
    // The first test matters because a draw of exactly 0 would otherwise stop an entry that is
    // never to fail.
    if (entry.failChance > 0 && Random::Engine().Float() <= entry.failChance) return;
    Invoke(entry.events);
}

}  // namespace

void TimeOfDayEntry::Describe(Fields& fields) {
    FIELDS(timeOfDay);
    FIELD(failChance, Between(0, 1));
    FIELDS(events);
}

void TimeOfDayHandler::OnEnable() {
    // Activate relies on this order. Its callbacks also keep references into the list, so entries
    // must not be added or removed while enabled.
    std::ranges::stable_sort(entries, {}, &TimeOfDayEntry::timeOfDay);
    if (!entries.empty()) WithClock(WhileEnabled(), [this] { Activate(); });
}

void TimeOfDayHandler::Activate() {
    IntradayTimeController& clock = *IntradayTimeController::Current();
    // An entry due exactly now is not yet past: the clock calls it with its next step. At 6:30
    // with entries at 6:00, 7:00 and 20:00, next is 7:00 and the one from 6:00 happens.
    const auto next = std::ranges::find_if(entries, [now = clock.CenterTimeOfDay()](const TimeOfDayEntry& entry) {
        return entry.timeOfDay.ToTimeSpan() >= now;
    });
    // Before the first of the day, the last one of yesterday still holds.
    MayHappen(next == entries.begin() ? entries.back() : *std::prev(next));
    for (const TimeOfDayEntry& entry : entries) {
        clock.Schedule(WhileEnabled(), entry.timeOfDay, [&entry] { MayHappen(entry); });
    }
}

void ExactTimeOfDayMessageCreator::OnEnable() {
    WithClock(WhileEnabled(), [this] {
        IntradayTimeController::Current()->Schedule(WhileEnabled(), timeOfDay, [this] {
            const EmptyContextMessage message;
            modifier.Modify(message);
            gate.Send(message);
        });
    });
}

void ExactTimeOfDayMessageCreator::Describe(Fields& fields) { FIELDS(timeOfDay, modifier, gate); }

}  // namespace dawn
