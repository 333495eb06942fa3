/*
 * Runs timers, repeating periods and wait states against a clock that moves only when a test says
 * so. The fixture feeds RealTime from `realTime`, registers the server time and the TimeSystem as
 * services, then sets the date and starts the time. Callbacks append words to `calls`, so that one
 * comparison checks which of them ran, in what order and how often. Frames run only inside Pass,
 * which lets a test tell what fires at once from what waits for the next frame.
 */
#include "framework/time/TimeSystem.h"

#include <gtest/gtest.h>

#include "engine/frame/Frame.h"
#include "framework/core/ServicesRegistry.h"
#include "framework/time/RepeatableTimer.h"
#include "framework/time/ServerTimeController.h"
#include "framework/time/WaitStates.h"

namespace dawn {
namespace {

const DateTime start(2025, 3, 7);

struct TimeSystemTest : testing::Test {
    TimeSystemTest() {
        RegisterTime(Types::Get());
        RealTime::SetSource([this] { return realTime; });
        ServicesRegistry::Register(life, serverTime);
        ServicesRegistry::Register(life, time);
        serverTime.SetTime(start);
        time.RunTime();
    }
    // The source captures `this`, so it has to be replaced before the fixture is gone.
    ~TimeSystemTest() { RealTime::UseDeviceClock(); }

    // Real time goes first, so that the frame already sees the later moment. Pass(0) runs a frame
    // in which no time goes by.
    void Pass(double seconds) {
        realTime += seconds;
        frame.Run(seconds);
    }
    // The number after the name is the timer's state during the call: 3 when it ends in a frame, 4
    // when it is found overdue inside Restart.
    auto Note(const char* name) {
        return [this, name](ITimer& timer) { calls += name + std::to_string(static_cast<int>(timer.State())) + " "; };
    }

    double realTime = 100;
    Frame frame;
    Lifetime life;
    ServerTimeController serverTime;
    TimeSystem time;
    std::string calls;
};

std::shared_ptr<SimpleTimer> Loaded(const SimpleTimer& timer) { return SaveStream::Clone(timer); }

// At second 50 those of 10, 20 and 30 are due. The one of 20 cancels that of 25 before its turn,
// and the one it adds with no delay still fires in this frame, behind the one of 30.
TEST_F(TimeSystemTest, AllThatAreDueFireInOneFrameTheEarliestFirst) {
    time.AddTimer(life, 30, Note("c"));
    time.AddTimer(life, 10, Note("a"));
    auto cancelled = time.AddTimer(life, 25, Note("-"));
    time.AddTimer(life, 20, [&] {
        calls += "b ";
        cancelled->Cancel();
        time.AddTimer(life, 0, Note("new"));
    });
    time.AddTimer(life, 60, Note("later"));
    EXPECT_EQ(calls, "");
    Pass(50);
    EXPECT_EQ(calls, "a3 b c3 new3 ");
}

// A pause holds back the callbacks, not the clock: 20 s pass over a delay of 10, and the time left
// stops at zero instead of going to -10. RunTime alone fires nothing; it takes the next frame.
TEST_F(TimeSystemTest, WhatFellDueInAPauseFiresAfterIt) {
    auto timer = time.AddTimer(life, 10, Note("a"));
    time.PauseTime();
    Pass(20);
    EXPECT_EQ(calls, "");
    EXPECT_EQ(timer->TimeLeft(), TimeSpan());
    time.RunTime();
    Pass(0);
    EXPECT_EQ(calls, "a3 ");
}

// The timer that threw must be gone by the second frame. It is the earlier one, so it would hold
// up `b` again otherwise.
TEST_F(TimeSystemTest, ACallbackThatRaisesLeavesTheOthersForTheNextFrame) {
    time.AddTimer(life, 1, [] { throw Cancelled(); });
    time.AddTimer(life, 2, Note("b"));
    Pass(5);
    EXPECT_EQ(calls, "");
    Pass(0);
    EXPECT_EQ(calls, "b3 ");
}

TEST_F(TimeSystemTest, ARestartedTimerBlocksNoOther) {
    auto timer = time.AddTimer(life, 60, Note("a"));
    time.AddTimer(life, 90, Note("b"));
    timer->Cancel();
    // Of two restarts in a row only one may call back, hence the single "again3" at the end.
    timer->Restart(life, Note("again"));
    timer->Restart(life, Note("again"));
    // The end moves from second 60 to 3660, behind that of `b` at 90, which must not have to wait
    // for it.
    timer->ForceAdjust(TimeSpan::FromHours(1));
    Pass(100);
    EXPECT_EQ(calls, "b3 ");
    // Now the end lies long past, yet the callback still waits for a frame.
    timer->ForceAdjust(TimeSpan::FromHours(-2));
    EXPECT_EQ(calls, "b3 ");
    Pass(0);
    EXPECT_EQ(calls, "b3 again3 ");
}

TEST_F(TimeSystemTest, LoadedTimersGoOnAndThoseThatFellDueEndInsideTheRestart) {
    Lifetime session;
    auto saved = time.AddTimer(session, 60, Note("old"));
    saved->SkipTime(TimeSpan::FromSeconds(15));
    EXPECT_FLOAT_EQ(saved->Progress(), 0.25f);
    session.End();
    Pass(20);

    auto running = Loaded(*saved);
    running->Restart(life, Note("running"));
    // The skipped 15 s and the 20 s since then both count: 60 - 15 - 20 = 25.
    EXPECT_EQ(running->TimeLeft(), TimeSpan::FromSeconds(25));
    Pass(30);
    EXPECT_EQ(calls, "running3 ");
    running->Restart(life, Note("never"));

    // This copy ended at second 45 and it is second 50 now, so Restart itself calls back, before
    // any frame.
    auto due = Loaded(*saved);
    due->Restart(life, Note("due"));
    EXPECT_EQ(calls, "running3 due4 ");
    // That it has ended is saved along, so a copy of it stays silent.
    Loaded(*due)->Restart(life, Note("never"));
    Pass(0);
    EXPECT_EQ(calls, "running3 due4 ");
}

TEST_F(TimeSystemTest, FastForwardEndsATimerOnce) {
    auto timer = time.AddTimer(life, 60, Note("a"));
    timer->FastForward();
    timer->FastForward();
    Pass(100);
    EXPECT_EQ(calls, "a3 ");
}

TEST_F(TimeSystemTest, TheGamesSpeedShortensNewDelays) {
    TimeScale::SetTimeScale(2);
    auto timer = time.AddTimer(life, 60, {});
    TimeScale::SetTimeScale(0.005f);
    EXPECT_EQ(TimeScale::Scale(), 2);
    EXPECT_EQ(timer->FinishTime(), start + TimeSpan::FromSeconds(30));
    EXPECT_EQ(time.AddTimer(life, start + TimeSpan::FromDays(1), {})->FinishTime(), start + TimeSpan::FromDays(1));
}

TEST_F(TimeSystemTest, AManagedTimerCountsTheTimeOfTheGameAtItsOwnSpeed) {
    auto timer = std::make_shared<ManagedTimer>(10.0f, 2.0f);
    timer->Start(life, Note("a"));
    for (int i = 0; i < 10; ++i) Pass(0.1);
    // Ten frames of 0.1 s at speed 2 make 2 of its 10 seconds.
    EXPECT_NEAR(timer->Progress(), 0.2f, 1e-4f);
    // Standing still it would never end, so TimeLeft gives a fixed 5555 days, while the estimate
    // gives the 8 s not yet counted.
    timer->SetTimeScale(0);
    EXPECT_EQ(timer->TimeLeft(), TimeSpan::FromDays(5555));
    EXPECT_NEAR(timer->EstimatedTimeLeft().TotalSeconds(), 8, 1e-4);

    auto loaded = SaveStream::Clone(*timer);
    // The hour given here does not replace the loaded progress. At speed 8 the remaining 8 s need
    // one second, so 1.1 s are enough, and the progress stops at exactly 1.
    loaded->Restart(life, TimeSpan::FromHours(1), Note("b"));
    EXPECT_NEAR(loaded->Progress(), 0.2f, 1e-4f);
    loaded->SetTimeScale(8);
    Pass(1.1);
    EXPECT_EQ(calls, "b3 ");
    EXPECT_EQ(loaded->Progress(), 1);
}

TEST_F(TimeSystemTest, PeriodsBeginAtAFixedDateAndMissedOnesEndOnce) {
    const RepeatableTimer::Settings week{{.days = 7}};
    RepeatableTimer::Status status{std::make_shared<SimpleTimer>(start, start + TimeSpan::FromDays(1))};
    RepeatableTimer timer(week, status, start - TimeSpan::FromHours(3));
    timer.OnTimerFinished().Subscribe(life, [&] { calls += "end "; });
    serverTime.SetTime(start + TimeSpan::FromDays(15));
    timer.Load(life);
    EXPECT_EQ(calls, "end ");
    // Periods are counted from the date given to the constructor, not from the loading: on day 15
    // the latest began at 14 days less 3 hours. The next is due at 21 days less 3 hours, which
    // leaves 6 days less 3 hours.
    EXPECT_EQ(timer.Timer()->StartTime(), start + TimeSpan::FromDays(14) - TimeSpan::FromHours(3));
    EXPECT_EQ(timer.TimeLeft(), (6 * 24 - 3) * 3600);
    timer.Load(life);
    EXPECT_EQ(calls, "end ");
    Pass(6 * 24 * 3600);
    EXPECT_EQ(calls, "end end ");
}

TEST_F(TimeSystemTest, AClockThatWasAheadEndsOnePeriodAndNotAnotherOnItsWayBack) {
    const RepeatableTimer::Settings week{{.days = 7}};
    RepeatableTimer::Status status;
    // Each call is like a launch of the game on that day: a new timer, with only `status` carried
    // over from the one before.
    const auto starts = [&](int day) {
        serverTime.SetTime(start + TimeSpan::FromDays(day));
        Lifetime session;
        RepeatableTimer timer(week, status, start);
        timer.OnTimerFinished().Subscribe(session, [&] { calls += "end "; });
        timer.Load(session);
        return timer.TimeLeft() / (24 * 3600);
    };
    EXPECT_EQ(starts(1), 6);
    // Day 30 lies in the period from 28 to 35.
    EXPECT_EQ(starts(30), 5);
    calls.clear();
    // The stored period now lies in the future. It gives way to the one from 0 to 7 without an end
    // being reported; only day 8 ends one again.
    EXPECT_EQ(starts(2), 5);
    EXPECT_EQ(starts(3), 4);
    EXPECT_EQ(calls, "");
    EXPECT_EQ(starts(8), 6);
    EXPECT_EQ(calls, "end ");
}

// ---- waits as states ----

TEST_F(TimeSystemTest, StatesWaitForWhatTheyAreNamedAfter) {
    std::shared_ptr<SimpleTimer> shown;
    struct Case {
        const char* name;
        StackState state;
        double sleep;  // real time without frames
        int frames;    // of 0.1 s after it
    };
    // Keeps the timer alive beyond its state, so that it can still be asked how it ended.
    auto showTimer = [&](SimpleTimer& timer) {
        shown = std::static_pointer_cast<SimpleTimer>(timer.shared_from_this());
    };
    // The sleep moves real time without a frame. WaitState does not count it and needs three
    // frames of 0.1 s, whereas the timer's 100 s are over by its first frame. Even a date that is
    // over takes one frame.
    const Case cases[] = {
        {"time of frames", std::make_shared<WaitState>(0.3f), 100, 3},
        {"frames", std::make_shared<WaitForFramesState>(2), 100, 2},
        {"a timer", std::make_shared<WaitTimerState>(100.0f, showTimer), 100, 1},
        {"a date that is over", std::make_shared<WaitDateTimeState>(start), 0, 1},
    };
    for (const Case& c : cases) {
        auto machine = SequenceSSM::CreateAndRun({c.state});
        realTime += c.sleep;
        for (int i = 0; i < c.frames; ++i) {
            // Asked before each frame, so that a state which ends too early fails as well.
            EXPECT_FALSE(machine->IsFinished()) << c.name;
            Pass(0.1);
        }
        EXPECT_TRUE(machine->IsCompleted()) << c.name;
    }
    EXPECT_TRUE(shown->IsExpired());
    auto machine = SequenceSSM::CreateAndRun({std::make_shared<WaitTimerState>(1.0f, showTimer)});
    // Cancelling the machine has to reach the timer that its state was waiting for.
    machine->Cancel();
    Pass(2);
    EXPECT_TRUE(machine->IsFailed());
    EXPECT_EQ(shown->State(), SimpleTimerState::Canceled);
}

// 86400 + 7200 + 180 + 4.
TEST(TimeInterval, CountsItsSeconds) { EXPECT_EQ((TimeInterval{1, 2, 3, 4}.TotalSeconds()), 93784); }

}  // namespace
}  // namespace dawn
