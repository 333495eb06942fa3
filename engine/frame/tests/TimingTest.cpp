/*
 * Plays streams against a loop with frames of 0.1 s and writes what they give into one string,
 * with a bar after each frame and a dot for an end. The place of a value between the bars thus
 * shows the frame it came in. Cases share the loop and are parted by renewing the lifetime.
 */
#include "engine/frame/Timing.h"

#include <gtest/gtest.h>

namespace dawn {
namespace {

struct TimingTest : testing::Test {
    Frame frame;
    Lifetime life;
    std::string calls;

    template <class T>
    void Note(const Stream<T>& stream) {
        stream.Subscribe(life, [this](const T& value) { calls += Text(value); }, [this] { calls += "."; });
    }
    static std::string Text(int value) { return std::to_string(value); }
    static std::string Text(Unit) { return "x"; }

    // Frames of 0.1 s; each emits the next letter's digit into `taps`, nothing for a blank.
    std::string Play(const std::string& input) {
        for (char c : input) {
            // The tap comes before the clock moves, so its time is that at which the last frame
            // ended.
            if (c != ' ') taps.Emit(c - '0');
            frame.Run(0.1);
            calls += "|";
        }
        return std::exchange(calls, "");
    }
    Subject<int> taps;
};

TEST_F(TimingTest, SourcesTickInTheirFrames) {
    // Values from inside the subscribing stand before the first bar, together with those of the
    // first frame. AfterAndEvery(0, 0.05) gives three there, for 0, 0.05 and 0.1, and two in each
    // later frame.
    struct Case {
        const char* name;
        std::function<void()> subscribe;
        const char* expected;
    } cases[] = {
        {"After", [&] { Note(After(0.2)); }, "|x.|||||"},
        {"AfterFrames", [&] { Note(AfterFrames(2)); }, "|x.|||||"},
        {"Every", [&] { Note(Every(0.2)); }, "|0||1||2|"},
        {"AfterAndEvery", [&] { Note(AfterAndEvery(0, 0.05)); }, "012|34|56|78|910|1112|"},
        {"NowAndEvery", [&] { Note(NowAndEvery(0.3)); }, "0||1|||2|"},
        {"NowAndEveryFrames", [&] { Note(NowAndEveryFrames(2)); }, "0|1||2||3|"},
        {"EveryFrameFor", [&] { Note(EveryFrameFor(0.3)); }, "x|x|x.||||"},
        {"Polled", [&] { Note(Polled([this, first = frame.Number()] { return int(frame.Number() - first) / 4; })); },
         "0|||1|||"},
    };
    for (const Case& c : cases) {
        c.subscribe();
        EXPECT_EQ(Play("      "), c.expected) << c.name;
        // Ends the subscriptions of this case. The clocks run on, so later cases also show that
        // waits count from the subscribing and not from 0.
        life.Renew();
    }
}

TEST_F(TimingTest, OperatorsWait) {
    // In the OncePerFrame case tap 1 gives 1 and 2 at once, and only the 2 is told, one frame
    // later.
    struct Case {
        const char* name;
        Stream<int> stream;
        const char* input;
        const char* expected;
    } cases[] = {
        {"FirstPer", FirstPer(0.3, taps.Stream()), "123456  7", "1|||4|||||7|"},
        {"LastAfterQuiet", LastAfterQuiet(0.2, taps.Stream()), "123   4  ", "|||3||||4||"},
        {"AfterTheFirst", AfterTheFirst(0.2, taps.Stream()), "1234", "||3|4|"},
        {"OncePerFrame", OncePerFrame(Merge(taps.Stream(), taps.Stream().Select([](int v) { return v + 1; }))), "1 3",
         "2||4|"},
        {"Delayed", Delayed(0.2, taps.Stream()), "12  ", "|1|2||"},
        {"DelayedFrames", DelayedFrames(2, taps.Stream()), "12  ", "|1|2||"},
    };
    for (const Case& c : cases) {
        Note(c.stream);
        EXPECT_EQ(Play(c.input), c.expected) << c.name;
        life.Renew();
    }
    Note(Delayed(0.1, taps.Stream()));
    Note(LastAfterQuiet(0.5, taps.Stream()));
    taps.Emit(1);
    // LastAfterQuiet gives its held 1 and ends inside this call, without waiting out its 0.5 s.
    // Delayed does both in the frame that follows.
    taps.End();
    EXPECT_EQ(Play(" "), "1.1.|") << "what was held comes before the end";
}

TEST_F(TimingTest, ATickMayEndItself) {
    auto held = std::make_shared<int>(3);
    Every(0.1).Subscribe(life, [this, held](int) {
        // Ends the very subscription that is calling. `held` is read after that, so the captures
        // must last until the callback returns.
        life.Renew();
        calls += std::to_string(*held);
    });
    EXPECT_EQ(Play("   "), "3|||");
    // Once the loop has dropped the ended timer, no copy of the captures may be left.
    EXPECT_EQ(held.use_count(), 1);
}

}  // namespace
}  // namespace dawn
