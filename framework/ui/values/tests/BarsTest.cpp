/*
 * Checks bars, rings and countdowns on real scene objects, with Pass moving the time on between a
 * change and what is expected of it. The moments are chosen from the durations that SetValue works
 * out, so a change to the default speed or to the easing also changes what these tests should wait
 * for.
 */
#include "framework/ui/testing/ScreenTest.h"
#include "framework/ui/values/ProgressBar.h"
#include "framework/ui/values/TimerText.h"

namespace dawn {

class BarsTest : public ScreenTest {};

TEST_F(BarsTest, BarsGrowAtAnEvenSpeed) {
    auto& bar = SceneObject::Create("bar").Add<ProgressBar>();
    bar.SetValue(0.8f);
    bar.SetValue(0.3f, true);
    EXPECT_FLOAT_EQ(bar.Shown(), 0.3f) << "losses are not animated";
    // The way is 0.6 of a bar, which takes 0.6 * 1.5 = 0.9 s. The first look at 0.45 s falls
    // midway, and the second at 0.95 s just after the end.
    bar.SetValue(0.9f, true);
    Pass(0.45);
    EXPECT_GT(bar.Shown(), 0.3f);
    EXPECT_LT(bar.Shown(), 0.9f);
    Pass(0.5);
    EXPECT_FLOAT_EQ(bar.Shown(), 0.9f);
    bar.Follow(life, [] { return 0.25f; });
    EXPECT_FLOAT_EQ(bar.Shown(), 0.25f);
}

TEST_F(BarsTest, RingsFillWithinTheirRange) {
    auto& ring = SceneObject::Create("ring").Add<RadialProgressBar>();
    ring.fillAmountImage = &SceneObject::Create("fill").Add<Image>();
    ring.range = {0.1f, 0.9f};
    for (const auto& [value, fill] : {std::pair(0.25f, 0.3f), {0.0005f, 0.0f}, {0.9995f, 1.0f}}) {
        ring.SetValue(value);
        EXPECT_FLOAT_EQ(ring.fillAmountImage->fill, fill) << value;
    }
    // Both ends are converted: 0.25 starts at 0.3 and 0.5 stays 0.5. The way of 0.2 takes 0.3 s,
    // so 0.31 s is enough.
    ring.SetValue(0.5f, true, 0.25f);
    EXPECT_FLOAT_EQ(ring.fillAmountImage->fill, 0.3f);
    Pass(0.31);
    EXPECT_FLOAT_EQ(ring.fillAmountImage->fill, 0.5f);
}

TEST_F(BarsTest, CountdownsShowTheirTimeInsideAText) {
    auto& text = SceneObject::Create("timer").Add<TimerText>();
    text.pattern.defaultText = "Ready in [time]";
    text.pattern.key = "{test.readyIn}";
    text.SetTime(TimeSpan::FromMinutes(187));
    EXPECT_EQ(text.Text(), "Ready in 3h 07m");
    text.SetTime(TimeSpan::FromMinutes(-5));
    EXPECT_EQ(text.Text(), "Ready in 0s");
}

TEST_F(BarsTest, SomeSpringToEachValue) {
    auto& bar = SceneObject::Create("bar").Add<ProgressBar>();
    bar.changeTime = 0.1f;
    bar.ease = Ease::OutBack;
    // Moves without being asked to animate, because changeTime is set.
    bar.SetValue(0.5f);
    Pass(0.07);
    EXPECT_GT(bar.Shown(), 0.5f) << "beyond it first";
    Pass(0.1);
    EXPECT_FLOAT_EQ(bar.Shown(), 0.5f);
}

}  // namespace dawn
