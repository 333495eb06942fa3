/*
 * Each test makes a loop of its own and moves it by hand with Run, while callbacks note themselves
 * in a string or a counter. As the frame lengths are chosen, the order and number of calls can be
 * compared exactly.
 */
#include "engine/frame/Frame.h"

#include <gtest/gtest.h>

#include "engine/base/Log.h"

namespace dawn {
namespace {

// Late is subscribed first and still comes last, and the subscriber that throws does not stop the
// one after it.
TEST(Frame, RunsItsStepsInOrderAndSurvivesErrors) {
    Frame frame;
    Lifetime life;
    std::string calls;
    auto note = [&](const char* text) { return [&calls, text] { calls += text; }; };
    LogReader before = SetLogReader([&](LogLevel, const std::string& text) { calls += "[" + text + "]"; });
    frame.On(FrameStep::Late).Subscribe(life, note("late "));
    frame.On(FrameStep::Update).Subscribe(life, [] { throw std::runtime_error("broken"); });
    frame.On(FrameStep::Update).Subscribe(life, note("update "));
    frame.Next(life, note("next "));
    frame.Post([&] { calls += "posted "; });
    frame.Run(0.02);
    // The reader writes to a local of this test, so it must not stay in place.
    SetLogReader(before);
    EXPECT_EQ(calls, "[frame: broken]update next posted late ");
}

TEST(Frame, TimersDueInOneFrameRunInTheOrderAskedFor) {
    Frame frame;
    Lifetime life;
    std::string calls;
    frame.After(life, 0.1, [&] { calls += "a"; });
    frame.After(life, 0.05, [&] {
        calls += "b";
        frame.After(life, 0, [&] { calls += "c"; });
    });
    frame.Run(0.2);
    // At 0.2 both are due, and a was asked for first. c has no time to wait, but was asked for
    // inside this frame.
    EXPECT_EQ(calls, "ab");
    frame.Run(0.01);
    EXPECT_EQ(calls, "abc");
}

TEST(Frame, TimersKeepToDecimalTimesAndNeverRunInTheFrameThatAsked) {
    Frame frame;
    Lifetime life;
    std::string calls;
    frame.After(life, 0.2, [&] { calls += "a"; });
    frame.AfterAndEvery(life, 0.1, 0.05, [&] { calls += "r"; });
    Subscription asking = frame.On(FrameStep::Events).Subscribe(life, [&] {
        asking.End();
        frame.After(life, 0, [&] { calls += "0"; });
    });
    for (int i = 0; i < 10; ++i) {
        frame.Run(0.02);
        calls += "|";
    }
    // Frame 5 reaches 0.1, frame 8 is the first past 0.15, and frame 10 brings both timers due at
    // 0.2, even if ten steps of 0.02 add up to slightly less.
    EXPECT_EQ(calls, "|0|||r|||r||ar|");
}

TEST(Frame, RepeatingTimersCatchUpAndMayEndThemselves) {
    Frame frame;
    Lifetime life;
    int ticks = 0, unscaled = 0;
    frame.SetTimeScale(4);
    Subscription timer = frame.Every(life, 0.05, [&] {
        if (++ticks == 6) timer.End();
    });
    frame.Every(life, 0.05, [&] { ++unscaled; }, TimeKind::Unscaled);
    frame.Run(0.06);
    EXPECT_EQ(ticks, 4);
    EXPECT_EQ(unscaled, 1);
    frame.Run(10);  // a long pause counts as 0.25 s
    // Game time is now 1.24, enough for 24 ticks, but the timer ended itself at the sixth. The
    // unscaled clock stands at 0.31, which holds 6 periods.
    EXPECT_EQ(ticks, 6);
    EXPECT_EQ(unscaled, 6);
}

TEST(Frame, ObjectsCanLiveToTheEndOfTheFrameOrOfALifetime) {
    auto buried = std::make_shared<int>(), kept = std::make_shared<int>(), lasting = std::make_shared<int>();
    {
        Frame frame;
        Lifetime life;
        frame.Keep(life, kept);
        // Nothing in the test ends this lifetime, so it is the loop's destructor at the closing
        // brace that lets go.
        frame.Keep(Lifetime::Forever(), lasting);
        frame.Bury(buried);
        EXPECT_EQ(buried.use_count(), 2);
        frame.Run(0.01);
        EXPECT_EQ(buried.use_count(), 1);
        EXPECT_EQ(kept.use_count(), 2);
        life.End();
        EXPECT_EQ(kept.use_count(), 1);
    }
    EXPECT_EQ(lasting.use_count(), 1);
}

}  // namespace
}  // namespace dawn
