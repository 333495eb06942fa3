/*
 * Runs a clock on an entity of its own and checks which callbacks come, how often and in what
 * order. Time passes either through frames of 0.1 seconds, each worth 12 game seconds, or by
 * setting the clock directly. Callbacks write into a string or a counter, which is then compared.
 * The last test adds a scene whose lamp follows the clock.
 */
#include "framework/clock/IntradayTimeController.h"

#include <gtest/gtest.h>

#include "engine/frame/Frame.h"
#include "engine/scene/World.h"
#include "framework/clock/TimesOfDay.h"
#include "framework/time/TimeSystem.h"

namespace dawn {
namespace {

struct ClockTest : testing::Test {
    ClockTest() {
        RegisterEntities(Types::Get());
        RegisterTime(Types::Get());
        RegisterClock(Types::Get());
        // The entity has to come first, as it provides the status that OnAfterCreated writes to.
        // The clock starts paused, hence RunTime at the end.
        clock.SetEntity(*entity);
        clock.OnAfterCreated();
        clock.Activate();
        clock.RunTime();
    }
    void At(int hours, int minutes) { clock.SetCenterDateTime(DateTime(2024, 1, 5, hours, minutes)); }
    auto Note(const char* text) {
        return [this, text] { calls += std::string(text) + " "; };
    }

    Frame frame;
    std::shared_ptr<Entity> entity = std::make_shared<Entity>();
    IntradayTimeController clock;
    Lifetime life;
    std::string calls;
};

TEST_F(ClockTest, ADayTakesTwelveMinutesAndBringsEachTimeOnce) {
    At(23, 0);
    clock.Schedule(life, {23, 30}, Note("late"));
    clock.Schedule(life, {0, 0}, Note("midnight"));
    clock.ScheduleOnce(life, {1, 0}, Note("once"));
    // 7,200 frames of 0.1 seconds are 720 seconds, times 120 exactly one day: from 23:00 on the
    // 5th to 23:00 on the 6th.
    for (int i = 0; i < 12 * 60 * 10; ++i) frame.Run(0.1);
    EXPECT_EQ(calls, "late midnight once ");
    EXPECT_EQ(clock.CenterDateTime().Day(), 6);
    for (int i = 0; i < 12 * 60 * 10; ++i) frame.Run(0.1);
    EXPECT_EQ(calls, "late midnight once late midnight ");
}

TEST_F(ClockTest, AllThatShareATimeAreCalledInTheirOrderAlsoAtTheVeryStart) {
    At(8, 0);
    for (const char* name : {"a", "b", "c"}) clock.Schedule(life, {8, 0}, Note(name));
    // The step runs from 8:00:00 to 8:00:12 and includes its start, so timers due at that very
    // moment are called.
    frame.Run(0.1);
    EXPECT_EQ(calls, "a b c ");
}

TEST_F(ClockTest, SettingTheTimeBringsWhatLiesBetweenButSettingTheDateDoesNot) {
    At(22, 0);
    Lifetime hours;
    int count = 0;
    clock.ScheduleEveryHour(hours, [&] { ++count; }, 30);
    clock.SetTime(TimeSpan::FromHours(3));
    // Past midnight these are 22:30, 23:30, 0:30, 1:30 and 2:30.
    EXPECT_EQ(count, 5);
    At(12, 0);
    EXPECT_EQ(count, 5);
    hours.End();
    clock.SetTime(TimeSpan::FromHours(20));
    EXPECT_EQ(count, 5);
}

TEST_F(ClockTest, ACallbackMayEndItselfAndAddOthers) {
    At(5, 59);
    Lifetime mine;
    clock.Schedule(mine, {6, 0}, [&] {
        // Ending the subscription clears the stored callback while it runs, so the clock has to be
        // calling a copy for the next line to work.
        mine.End();
        clock.ScheduleOnceAfterTime(life, TimeSpan::FromHours(1), Note("later"));
    });
    // Two game hours, up to 7:59, which takes in both 6:00 and the 7:00 added on the way.
    for (int i = 0; i < 60 * 10; ++i) frame.Run(0.1);
    EXPECT_EQ(calls, "later ");
}

// ---- in the scene ----

struct Lamp : Behaviour {
    void Describe(Fields& fields) override {
        fields.AddAction("On", [this] { happened += "on "; });
        fields.AddAction("Off", [this] { happened += "off "; });
    }
    std::string happened;
};

TEST_F(ClockTest, ScenesFollowTheHoursAsSoonAsThereIsAClock) {
    World world;
    auto& lamp = SceneObject::Create("lamp").Add<Lamp>();
    const auto follow = [&] {
        lamp.happened.clear();
        return &SceneObject::Create("hours")
                    .Add<TimeOfDayHandler>([&](TimeOfDayHandler& hours) {
                        // Deliberately not in order of time, so the handler has to sort before it
                        // can tell which entry came last.
                        hours.entries = {
                            {{20, 0}, 0, {{&lamp, "On"}}}, {{6, 0}, 0, {{&lamp, "Off"}}}, {{7, 0}, 1, {{&lamp, "On"}}}};
                    })
                    .Owner();
    };
    At(3, 0);
    // Destroying the object also ends its timers, so it cannot add to what the second handler
    // does.
    Destroy(follow());
    EXPECT_EQ(lamp.happened, "on ") << "since yesterday";
    At(6, 30);
    clock.Deactivate();
    follow();
    frame.Run(0.1);
    // Without a clock the handler waits, and nothing is caught up yet.
    EXPECT_EQ(lamp.happened, "");
    clock.Activate();
    frame.Run(0.1);
    EXPECT_EQ(lamp.happened, "off ");
    clock.SetTime(TimeSpan::FromHours(21));
    EXPECT_EQ(lamp.happened, "off on ") << "at 7:00 it always fails";
}

}  // namespace
}  // namespace dawn
