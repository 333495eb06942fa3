/*
 * Builds streams whose bodies run anew for each subscribing, so that counters, deadlines and held
 * values belong to one subscriber. Timers and frame subscriptions hang on `link.below`, and so end
 * with the link they refer to. Values travel as untyped pointers: one passed on at once goes as it
 * is, and one that must wait is first copied by `keep`. The waiting itself is done by the timers
 * of Frame.
 */
#include "engine/frame/Timing.h"

#include <limits>

#include "engine/base/Errors.h"

namespace dawn {

namespace {

constexpr Unit unit;

using detail::KeepValue;
using detail::Kept;
using detail::Link;
using detail::Operator;
using detail::Source;

// A callback that hands on 0, 1, 2, ...
Callback<void()> Count(Link& link) {
    return [&link, next = 0]() mutable {
        const int number = next++;
        link.Next(&number);
    };
}

Stream<int> Ticks(double seconds, double period, TimeKind kind, bool now) {
    return Stream<int>(Operator([=](Link& link) {
        // The timer's copy and the direct call must share one count: NowAndEvery gives 0 at once,
        // and the timer goes on with 1.
        Callback<void()> tick = Count(link);
        // Every(0) asks for no timer at all, because Frame would take a wait and a period of 0 for
        // one call in the next frame.
        if (seconds > 0 || period > 0) Frame::Get().AfterAndEvery(link.below, seconds, period, tick, kind);
        if (now) tick();
    }));
}

Stream<int> FrameTicks(int frames) {
    if (frames < 1) throw ArgumentOutOfRange("frames");
    return Stream<int>(Operator([=](Link& link) {
        Callback<void()> tick = Count(link);
        Frame& frame = Frame::Get();
        frame.On(FrameStep::Update).Subscribe(link.below, [=, &frame, first = frame.Number()] {
            // In the frame of the subscribing the difference is 0, which divides evenly and would
            // tick a second time. With `frames` at 2 it ticks in frames first + 2, first + 4 and
            // so on.
            if (frame.Number() > first && (frame.Number() - first) % frames == 0) tick();
        });
        tick();
    }));
}

}  // namespace

Stream<Unit> After(double seconds, TimeKind kind) {
    return Stream<Unit>(Operator(
        [=](Link& link) { Frame::Get().After(link.below, seconds, [&link] { link.FinishWith(&unit); }, kind); }));
}

Stream<Unit> AfterFrames(int frames) {
    return Stream<Unit>(Operator(
        [=](Link& link) { Frame::Get().AfterFrames(link.below, frames, [&link] { link.FinishWith(&unit); }); }));
}

Stream<int> Every(double period, TimeKind kind) { return Ticks(period, period, kind, false); }
Stream<int> AfterAndEvery(double seconds, double period, TimeKind kind) { return Ticks(seconds, period, kind, false); }
Stream<int> NowAndEvery(double period, TimeKind kind) { return Ticks(period, period, kind, true); }
Stream<int> NowAndEveryFrames(int frames) { return FrameTicks(frames); }

Stream<Unit> EveryFrameFor(double seconds, TimeKind kind) {
    // Timers run after the Update subscribers, so the frame in which the time runs out still gives
    // its value before the end.
    return Frame::Get().On(FrameStep::Update).TakeUntil(After(seconds, kind));
}

namespace detail {

Source Polled(Callback<Kept()> read, bool (*isSame)(const void*, const void*)) {
    return Operator([=](Link& link) {
        Callback<void()> poll = [&link, read, isSame, last = Kept()]() mutable {
            Kept value = read();
            // `last` is empty only for the first reading, which is therefore told whatever it is.
            if (last && isSame(last.get(), value.get())) return;
            last = value;
            link.Next(value.get());
        };
        Frame::Get().On(FrameStep::Update).Subscribe(link.below, poll);
        poll();
    });
}

Source FirstPer(Source source, double seconds, TimeKind kind) {
    return Operator([=](Link& link) {
        link.Attach(source, [=, &link, open = -std::numeric_limits<double>::infinity()](const void* value) mutable {
            const double now = Frame::Get().Time(kind);
            // Values turned away do not lengthen the wait, as only one that passes moves `open`.
            // Minus infinity lets the first through.
            if (now < open) return;
            open = now + seconds;
            link.Next(value);
        });
    });
}

Source LastAfterQuiet(Source source, double seconds, TimeKind kind, KeepValue keep) {
    return Operator([=](Link& link) {
        auto last = std::make_shared<Kept>();
        auto tell = [&link, last] {
            // Emptied before it is told, so that the end of the source does not give again what
            // the timer has given.
            if (Kept value = std::exchange(*last, nullptr)) link.Next(value.get());
        };
        link.Attach(
            source,
            [=, &link, waiting = Subscription()](const void* value) mutable {
                *last = keep(value);
                // Each value starts the wait anew: with 0.2 s and values at 0, 0.1 and 0.2, only
                // the last is told, at 0.4.
                waiting.End();
                waiting = Frame::Get().After(link.below, seconds, tell, kind);
            },
            [&link, tell] {
                tell();
                link.Finish();
            });
    });
}

Source AfterTheFirst(Source source, double seconds, TimeKind kind) {
    return Operator([=](Link& link) {
        link.Attach(source, [=, &link, open = Frame::Get().Time(kind) + seconds](const void* value) {
            if (Frame::Get().Time(kind) >= open) link.Next(value);
        });
    });
}

Source OncePerFrame(Source source, KeepValue keep) {
    return Operator([=](Link& link) {
        auto last = std::make_shared<Kept>();
        link.Attach(source, [=, &link](const void* value) {
            // If a value is still held, a callback is already on its way and will take the newer
            // one instead.
            const bool asked = *last != nullptr;
            *last = keep(value);
            if (asked) return;
            Frame::Get().Next(link.below, [&link, last] {
                Kept value = std::exchange(*last, nullptr);
                link.Next(value.get());
            });
        });
    });
}

namespace {
// Hands each value, and the end, to `later`.
template <class Later>
Source Postponed(Source source, KeepValue keep, Later later) {
    // The end waits just as the values do. Timers due together run in the order asked for, so it
    // does not overtake them.
    return Operator([=](Link& link) {
        link.Attach(
            source,
            [=, &link](const void* value) { later(link, [&link, kept = keep(value)] { link.Next(kept.get()); }); },
            [=, &link] { later(link, [&link] { link.Finish(); }); });
    });
}
}  // namespace

Source Delayed(Source source, double seconds, TimeKind kind, KeepValue keep) {
    return Postponed(source, keep, [=](Link& link, Callback<void()> callback) {
        Frame::Get().After(link.below, seconds, callback, kind);
    });
}

Source DelayedFrames(Source source, int frames, KeepValue keep) {
    return Postponed(source, keep, [=](Link& link, Callback<void()> callback) {
        Frame::Get().AfterFrames(link.below, frames, callback);
    });
}

}  // namespace detail
}  // namespace dawn
