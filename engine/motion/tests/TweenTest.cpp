/*
 * Plays tweens and sequences in frames of fixed length and checks the values they set and the
 * order of the callbacks they make. The fixture holds the frame, a lifetime that stops what was
 * played with it, a float for the tweens to move and a string that callbacks write to. Its Play
 * runs one frame of no length, then tenths of a second, and hands over the string, so that an
 * expected text can be read along the frames. The easing functions, Curve and Gradient are checked
 * at the end without a frame.
 */
#include "engine/motion/Tween.h"

#include <gtest/gtest.h>

#include <cmath>

#include "engine/base/Log.h"
#include "engine/motion/Curve.h"
#include "engine/motion/TweenTask.h"

namespace dawn {
namespace {

struct TweenTest : testing::Test {
    Frame frame;
    Lifetime life;
    float value = 0;
    std::string calls;

    // Linear, so that expected values follow from the time alone. The start isn't given; the tween
    // reads it through the getter.
    Tween Move(float end, float seconds) {
        return To([this] { return value; }, [this](float now) { value = now; }, end, seconds).SetEase(Ease::Linear);
    }
    // Wraps a callback in a sequence of no length, for Insert takes a tween and a moment.
    static Sequence Call(Callback<void()> callback) {
        Sequence sequence;
        sequence.AppendCallback(std::move(callback));
        return sequence;
    }
    Callback<void()> Note(std::string text) {
        return [this, text] { calls += text; };
    }
    // Notes the value as well, in tenths.
    Callback<void()> NoteValue(const char* text) {
        return [this, text] { calls += text + std::to_string(std::lround(value * 10)) + " "; };
    }
    // A Tween is a handle: what is set on this copy holds for the tween of the caller too.
    Tween Noted(Tween tween) {
        return tween.OnComplete(Note("complete ")).OnEnded(Note("ended ")).OnRewind(Note("rewind "));
    }
    // One frame at once, in which what was just started shows its start, then as many of a tenth of a second.
    std::string Play(int frames) {
        frame.Run(0);
        for (int i = 0; i < frames; ++i) frame.Run(0.1);
        return std::exchange(calls, "");
    }
};

TEST_F(TweenTest, MovesFromWhereTheValueIsWhenItFirstMoves) {
    Tween tween = Noted(Move(5, 0.4f)).SetDelay(0.2f).OnStep(NoteValue(""));
    value = 1;
    tween.Play(life);
    EXPECT_EQ(Play(1), "");
    value = 3;
    // The delay ends at 0.2 s, and only then is the start read: 3, not the 1 from before Play. The
    // way of 2 takes 0.4 s, so a frame adds 0.5. The next call begins with 40 again, because its
    // frame of no length makes a step as well.
    EXPECT_EQ(Play(3), "30 35 40 ");
    EXPECT_EQ(Play(5), "40 45 50 complete ended ");
    EXPECT_FALSE(tween.IsActive());
    EXPECT_TRUE(tween.IsComplete());
}

TEST_F(TweenTest, EndsInItsOwnWayHoweverItIsStopped) {
    struct Case {
        const char* name;
        std::function<void(Tween)> stop;
        const char* expected;
        int value;
    } cases[] = {
        {"Kill",
         [](Tween t) {
             t.Kill();
             t.Kill();
             t.Complete();
         },
         "ended ", 2},
        {"Complete",
         [](Tween t) {
             t.Complete();
             t.Kill();
             t.Complete();
         },
         "complete ended ", 10},
        {"Pause", [](Tween t) { t.Pause(); }, "", 2},
        {"Rewind", [](Tween t) { t.Rewind(); }, "rewind ", 0},
        {"the lifetime", [&](Tween) { life.Renew(); }, "ended ", 2},
    };
    // Two frames bring the value to 2 before the tween is stopped. The first stop decides: a
    // Complete after a Kill, or the reverse, adds nothing. What stop itself notes is picked up by
    // the Play after it.
    for (const Case& c : cases) {
        value = 0;
        Tween tween = Noted(Move(10, 1));
        tween.Play(life);
        Play(2);
        c.stop(tween);
        EXPECT_EQ(Play(3), c.expected) << c.name;
        EXPECT_EQ(std::lround(value), c.value) << c.name;
        // A paused or rewound tween is still alive and has to go before the next case; the "ended"
        // it may note is thrown away.
        tween.Kill();
        calls.clear();
    }
    // A tween made from nothing takes the same calls and does nothing.
    Tween none;
    none.Kill();
    none.Restart(life);
    EXPECT_FALSE(none.IsPlaying());
}

TEST_F(TweenTest, ATweenThatWasNeverPlayedCanBeCompleted) {
    // Complete works inside the call; no frame is run here.
    Noted(Move(3, 1)).Complete();
    EXPECT_EQ(calls, "complete ended ");
    EXPECT_EQ(value, 3);
    Noted(Move(5, 1)).SetLoops(Endless).Complete();
    EXPECT_EQ(calls, "complete ended complete ended ");
    EXPECT_EQ(value, 3) << "an endless one has no end to go to";
}

TEST_F(TweenTest, TakesNoTimeButCallsAll) {
    // A tween of no length still waits for the next frame, and then makes its step and its end in
    // that one frame.
    Noted(Move(3, 0)).OnStep(Note("step ")).Play(life);
    EXPECT_EQ(calls, "") << "not inside the call";
    frame.Run(0.1);
    EXPECT_EQ(calls, "step complete ended ");
}

TEST_F(TweenTest, LoopsInThreeWays) {
    struct Case {
        LoopMode mode;
        const char* expected;
    } cases[] = {
        {LoopMode::Restart, "0 5 10 5 10 5 10 complete ended "},
        {LoopMode::BackAndForth, "0 5 10 5 0 5 10 complete ended "},
        {LoopMode::Incremental, "0 5 10 15 20 25 30 complete ended "},
    };
    // Three rounds of 0.2 s are six frames after the first. Restart shows the end of a round and
    // goes on with the middle of the next, so the start is seen once; Incremental begins each
    // round where the last one ended.
    for (const Case& c : cases) {
        value = 0;
        Noted(Move(1, 0.2f)).SetLoops(3, c.mode).OnStep(NoteValue("")).Play(life);
        EXPECT_EQ(Play(6), c.expected) << NameOf(c.mode);
    }
}

TEST_F(TweenTest, AKeptOneGoesBackAndForthAndStartsAgain) {
    Tween door = Noted(Move(4, 0.4f)).SetDelay(0.1f).Keep();
    door.Play(life);
    EXPECT_EQ(Play(3), "");
    door.PlayBackward(life);
    // The delay uses up the first of the three frames, so the value stood at 2 of 4 and one frame
    // back makes it 1.
    EXPECT_EQ(Play(1), "");
    EXPECT_NEAR(value, 1, 1e-5);
    door.Play(life);
    // Being kept, the tween reports its completion but not its end, and stays ready for another
    // run.
    EXPECT_EQ(Play(9), "complete ");
    EXPECT_EQ(value, 4);
    EXPECT_FALSE(door.IsPlaying());
    door.PlayBackward(life);
    EXPECT_EQ(Play(9), "rewind ");
    EXPECT_EQ(value, 0);
    value = 2;
    door.Restart(life);
    // No "rewind " here, since the tween already stood at its start.
    EXPECT_EQ(Play(1), "");
    EXPECT_EQ(value, 0) << "the start value was kept";
    life.Renew();
    EXPECT_TRUE(door.IsActive());
    // The end of the lifetime stops a kept tween without killing it.
    EXPECT_FALSE(door.IsPlaying());
}

TEST_F(TweenTest, MovesAtASpeedAndInItsOwnTime) {
    // With a speed the way sets the length: 6 at 20 a second takes 0.3 s, so two frames make 4.
    Move(6, 0).SetSpeed(20).Play(life);
    Play(2);
    EXPECT_NEAR(value, 4, 1e-5);
    frame.SetTimeScale(0);
    Play(2);
    EXPECT_NEAR(value, 4, 1e-5);
    life.Renew();
    Noted(Move(8, 0.2f)).SetTime(TimeKind::Unscaled).Play(life);
    EXPECT_EQ(Play(2), "complete ended ");
    Move(0, 1).SetManual().Play(life);
    Play(1);
    EXPECT_EQ(value, 8);
    // Frames leave a manual tween alone. The first number is what counts for this one: a quarter
    // of its second takes 8 to 6, while 0.1 would give 7.2.
    AdvanceManualTweens(0.25f, 0.1f);
    EXPECT_EQ(value, 6);
}

TEST_F(TweenTest, ASequenceCallsInOrderOfTimeAlsoInALongFrame) {
    // One round lasts 0.2 s: a and b at 0, "at" at 0.04, c at 0.05, e and f at 0.1, g at 0.2. Join
    // starts the inner sequence together with the first move, and what is prepended later comes
    // earlier.
    auto build = [&](LoopMode mode) {
        Sequence inner, show;
        inner.AppendInterval(0.05f);
        inner.AppendCallback(Note("c"));
        show.PrependCallback(Note("b"));
        show.Append(Move(1, 0.1f).OnComplete(NoteValue("e")));
        show.Join(inner);
        show.Insert(0.04f, Call(NoteValue("at")));
        show.AppendCallback(Note("f"));
        show.Append(Move(3, 0.1f).OnComplete(NoteValue("g")));
        show.PrependCallback(Note("a"));
        show.SetLoops(2, mode);
        EXPECT_FLOAT_EQ(show.Duration(), 0.4f);
        return show;
    };
    Noted(build(LoopMode::Restart)).Play(life);
    frame.Run(0);
    EXPECT_EQ(std::exchange(calls, ""), "ab");
    frame.Run(0.25);
    // The frame runs from 0 to 0.25 s, past the start of the second round. The value is brought to
    // the moment of each callback first, so "at" finds 4 tenths and e finds 10, though the frame
    // ends elsewhere.
    EXPECT_EQ(std::exchange(calls, ""), "at4 ce10 fg30 abat4 c");
    frame.Run(0.25);
    EXPECT_EQ(std::exchange(calls, ""), "e10 fg30 complete ended ");

    value = 0;
    Noted(build(LoopMode::BackAndForth)).Play(life);
    frame.Run(0);
    frame.Run(0.25);
    frame.Run(0.25);
    // On the way back the callbacks come in reverse order, but e and g stay silent: they are
    // completions, and those belong to the way forward.
    EXPECT_EQ(calls, "abat4 ce10 fg30 fcat5 bacomplete ended ");
    EXPECT_EQ(value, 0);
}

// Sequences of any make call the same in the same order, whatever the frames they are played in.
TEST_F(TweenTest, TheLengthOfFramesChangesNoCalls) {
    uint32_t seed = 0;
    // A linear congruential sequence, of which the upper 16 bits are used; these fit an int
    // without a sign. Equal seeds give equal trees.
    auto draw = [&](int count) { return static_cast<int>((seed = seed * 1664525u + 1013904223u) >> 16) % count; };
    std::function<Sequence(int, std::string)> build = [&](int depth, std::string name) {
        Sequence sequence;
        for (int i = 0, count = 1 + draw(4); i < count; ++i) {
            const std::string step = name + std::to_string(i);
            // Nesting stops at depth 0. A move may last no time at all, which puts several
            // callbacks at the same moment.
            Tween tween = depth > 0 && draw(2) == 0 ? build(depth - 1, step) : Move(1, 0.01f * draw(8));
            tween.SetDelay(0.01f * draw(3)).OnComplete(Note(step + "! "));
            if (draw(2) == 0) sequence.Append(tween);
            else sequence.Insert(0.01f * draw(10), tween);
            if (draw(2) == 0) sequence.AppendCallback(Note(step + " "));
            else sequence.Insert(0.01f * draw(10), Call(Note(step + " ")));
        }
        // The cast needs LoopMode to have its values at 0, 1 and 2.
        sequence.SetLoops(1 + draw(3), static_cast<LoopMode>(draw(3)));
        return sequence;
    };
    for (uint32_t tree = 0; tree < 200; ++tree) {
        std::string expected;
        for (double step : {0.01, 0.07, 0.25}) {
            // Setting the seed back builds the same tree for each length of frame. The shortest
            // frames come first and supply the expected text.
            seed = tree;
            Tween tween = Noted(build(2, "")).Keep();
            tween.Play(life);
            // The limit on frames lets a tween that doesn't end fail the check below instead of
            // hanging the test.
            for (int i = 0; i < 5000 && tween.IsPlaying(); ++i) frame.Run(step);
            ASSERT_TRUE(tween.IsComplete());
            tween.PlayBackward(life);
            for (int i = 0; i < 5000 && tween.IsPlaying(); ++i) frame.Run(step);
            std::string played = std::exchange(calls, "");
            if (expected.empty()) expected = played;
            ASSERT_EQ(played, expected) << "tree " << tree << " in frames of " << step;
        }
    }
}

TEST_F(TweenTest, CompletingASequenceLeavesOutItsStepsUnlessAskedFor) {
    for (bool withCallbacks : {false, true}) {
        value = 0;
        Sequence show;
        show.AppendCallback(Note("first "));
        show.Append(Noted(Move(1, 0.5f)));
        // Stops the sequence on the way to "last "; Complete must get past it all the same.
        show.AppendCallback([&] { show.SetTimeScale(0); });
        show.AppendCallback(Note("last "));
        show.OnComplete(Note("paid ")).OnEnded(Note("over "));
        show.Play(life);
        Play(1);
        show.Complete(withCallbacks);
        // Without callbacks the nested move still tells of its end but not of its completion. In
        // both cases its "ended " waits until the whole sequence is paid.
        EXPECT_EQ(std::exchange(calls, ""), withCallbacks ? "complete last paid ended over " : "paid ended over ");
        EXPECT_EQ(value, 1);
    }
}

TEST_F(TweenTest, ASequenceStandsStillInTheMiddleOfAMoment) {
    Sequence show;
    show.AppendInterval(0.1f);
    // The scale set on the nested sequence halts the outer one, even before the callback that
    // stands at the same moment. Setting the outer scale to 1 lets both remaining callbacks
    // through.
    show.AppendCallback([&] { show.SetTimeScale(0); });
    show.AppendCallback(Note("clicked "));
    Sequence outer;
    outer.Append(show);
    outer.AppendCallback(Note("after "));
    outer.Play(life);
    EXPECT_EQ(Play(5), "");
    outer.SetTimeScale(1);
    EXPECT_EQ(Play(1), "clicked after ");
}

TEST_F(TweenTest, ASequenceHasAnEaseOfItsOwn) {
    for (Ease ease : {Ease::InQuad, Ease::OutQuad, Ease::OutBack}) {
        value = 0;
        Sequence show;
        show.Append(Move(1, 0.5f));
        show.AppendCallback(Note("half "));
        show.Append(Move(2, 0.5f));
        Noted(show).SetEase(ease).SetLoops(2, LoopMode::BackAndForth).Play(life);
        Play(5);
        // The ease bends the time of the whole sequence. Half way InQuad gives 0.25 and a value of
        // 0.5; OutBack gives more than 1 and is cut off at the last moment, so the value is 2.
        EXPECT_NEAR(value, 2 * Clamp01(Eased(ease, 0.5f)), 1e-3) << NameOf(ease);
        Play(16);
        EXPECT_FALSE(show.IsActive());
        EXPECT_EQ(value, 0);
    }
}

TEST_F(TweenTest, AKeptSequenceCanBeNestedAgain) {
    Sequence inner;
    inner.Append(Move(1, 0.1f));
    inner.AppendCallback(Note("inner "));
    inner.Keep();
    for (int i = 0; i < 2; ++i) {
        Sequence outer;
        outer.AppendInterval(0.1f);
        outer.Append(inner);
        outer.Play(life);
        EXPECT_EQ(Play(2), "inner ");
        // Killing the outer sequence sets the kept one free, so it can be nested again in the next
        // round.
        outer.Kill();
        EXPECT_TRUE(inner.IsActive());
    }
    // A sequence that goes away unplayed has to give the kept one back as well.
    Sequence().Append(inner);  // never played
    inner.Restart(life);
    EXPECT_EQ(Play(2), "inner ");
}

TEST_F(TweenTest, WithoutItsTargetItEndsOrIsPassedOver) {
    struct Target : Mortal {
        using Mortal::EndLife;
    } target;
    Noted(Move(1, 1)).SetTarget(&target).Play(life);
    Sequence show;
    show.Append(Move(5, 0.1f).SetTarget(&target));
    show.AppendCallback(Note("on "));
    show.SetDelay(0.1f).Play(life);
    target.EndLife();
    // The tween alone ends with its target. In a sequence just the step is passed over, and the
    // callback behind it still comes.
    EXPECT_EQ(Play(3), "ended on ");
    EXPECT_EQ(value, 0);

    Target other;
    Noted(Move(1, 1)).SetTarget(&other).Play(life);
    KillTweensOf(other);
    EXPECT_EQ(calls, "ended ");
}

TEST_F(TweenTest, CallbacksMayTakeOver) {
    Tween tween = Move(1, 1);
    tween
        .OnStep([&] {
            // The value passes 0.15 with the second tenth of a second, and the kill takes hold at
            // once: it stays at 0.2 and no completion is told.
            if (value > 0.15f) tween.Kill();
        })
        .OnComplete(Note("complete "))
        .OnEnded(Note("ended "));
    tween.Play(life);
    EXPECT_EQ(Play(5), "ended ");
    EXPECT_NEAR(value, 0.2f, 1e-5);

    int rounds = 0;
    Tween again = Noted(Move(1, 0.1f));
    // Takes the place of the callback set by Noted, hence no "complete " below. A restart from
    // inside it rewinds the tween and keeps it from ending, twice.
    again.OnComplete([&] {
        if (++rounds < 3) again.Restart(life);
    });
    again.Play(life);
    EXPECT_EQ(Play(6), "rewind rewind ended ");
    EXPECT_EQ(rounds, 3);
}

TEST_F(TweenTest, AnErrorEndsOnlyTheTweenThatRaisedIt) {
    std::string logged;
    LogReader before = SetLogReader([&](LogLevel, const std::string& text) { logged += text; });
    // An error in the setter ends the tween, while one in a callback is logged and the tween runs
    // on. Play(1) makes two steps, so "!" is logged twice.
    To([] { return 0.0f; }, [](float) { throw std::runtime_error("broken"); }, 1, 1).OnEnded(Note("ended ")).Play(life);
    Noted(Move(1, 0.1f)).OnStep([] { throw std::runtime_error("!"); }).Play(life);
    EXPECT_EQ(Play(1), "ended complete ended ");
    // The reader refers to a local string, so the former one is put back before the test ends.
    SetLogReader(before);
    EXPECT_EQ(logged, "tween: brokentween: !tween: !");
}

TEST_F(TweenTest, TellsOnceWhoeverWaits) {
    auto note = [&](bool completed) { calls += completed ? "arrived " : "killed "; };
    Tween kept = Move(1, 0.1f).Keep(), killed = Move(1, 1);
    kept.WhenOver(note);
    killed.WhenOver(note);
    kept.Play(life);
    EXPECT_EQ(Play(1), "arrived ");
    killed.Kill();
    // Asking a tween that is already over gets the answer at once, inside the call.
    killed.WhenOver(note);
    EXPECT_EQ(calls, "killed killed ");

    Tween fade = Move(1, 0.1f);
    Start(life, [&](CancellationToken cancel) -> Task<> { note(co_await Finished(fade, cancel)); });
    fade.Play(life);
    calls.clear();
    EXPECT_EQ(Play(2), "arrived ");
}

TEST_F(TweenTest, SwingsEndWhereTheyBegan) {
    value = 2;
    float highest = 0, lowest = 9;
    auto note = [&] { highest = std::max(highest, value), lowest = std::min(lowest, value); };
    Punch([this] { return value; }, [this](float now) { value = now; }, 1, 1, 4).OnStep(note).Play(life);
    // Eleven frames go past the one second, and the value has to be back at 2 exactly.
    Play(11);
    EXPECT_EQ(value, 2);
    EXPECT_GT(highest, 2.5f);
    EXPECT_LT(lowest, 1.9f);
    highest = 0;
    Shake([this] { return value; }, [this](float now) { value = now; }, 0.5f, 1).OnStep(note).Play(life);
    Play(11);
    EXPECT_EQ(value, 2);
    EXPECT_GT(highest, 2.05f);
    EXPECT_LE(highest, 2.5f);
}

TEST(Eases, BeginAndEndAtTheEndsAndGoThroughTheirMiddle) {
    // The middles follow from the formulas: InQuad is 0.5 * 0.5 = 0.25, and OutCubic is 1 - 0.5 *
    // 0.5 * 0.5 = 0.875.
    std::pair<Ease, float> middles[] = {
        {Ease::Linear, 0.5f},      {Ease::InQuad, 0.25f},      {Ease::OutQuad, 0.75f},     {Ease::InOutQuad, 0.5f},
        {Ease::InSine, 0.2929f},   {Ease::OutSine, 0.7071f},   {Ease::InOutSine, 0.5f},    {Ease::OutCubic, 0.875f},
        {Ease::OutQuart, 0.9375f}, {Ease::OutQuint, 0.96875f}, {Ease::OutCirc, 0.8660f},   {Ease::InBack, -0.0877f},
        {Ease::OutBack, 1.0877f},  {Ease::InOutBack, 0.5f},    {Ease::OutBounce, 0.7656f}, {Ease::Flash, 0.5f}};
    for (auto [ease, middle] : middles) {
        EXPECT_EQ(Eased(ease, 0), 0) << NameOf(ease);
        EXPECT_NEAR(Eased(ease, 0.5f), middle, 1e-3) << NameOf(ease);
        EXPECT_EQ(Eased(ease, 1), 1) << NameOf(ease);
        EXPECT_NEAR(Eased(ease, 0.9999f), 1, 3e-3) << NameOf(ease) << " must not jump at its end";
    }
}

TEST(Curve, IsSmoothOrInStepsAndConstantOutside) {
    Curve curve;
    EXPECT_EQ(curve.At(1), 0);
    // Keys may come in any order, but a second one for the same time is refused. The infinite
    // slope into this key makes a step, so the curve holds 4 right up to time 1.
    EXPECT_TRUE(curve.Add({1, 10, INFINITY, 0}));
    EXPECT_TRUE(curve.Add({0, 4}));
    EXPECT_FALSE(curve.Add({1, 7}));
    EXPECT_TRUE(curve.Add({3, 20, 0, 0}));
    // Between the flat keys at 1 and 3 the curve is smooth: at 1.5 a quarter of the time has gone,
    // 3/16 - 2/64 = 0.15625 of the rise of 10, which gives 11.5625.
    std::pair<float, float> points[] = {{-1, 4}, {0, 4},           {0.9f, 4}, {1, 10},
                                        {2, 15}, {1.5f, 11.5625f}, {3, 20},   {9, 20}};
    for (auto [time, value] : points) EXPECT_FLOAT_EQ(curve.At(time), value) << time;
    EXPECT_FLOAT_EQ(Curve::Line({0, 0}, {2, 4}).At(0.5f), 1);
    // The stops are given out of order and sorted by the gradient; beyond the last one its colour
    // stays.
    const Gradient sunset{{{0.5f, Color::Black()}, {0, Color::White()}}};
    EXPECT_EQ(sunset.At(0.25f), (Color{0.5f, 0.5f, 0.5f, 1}));
    EXPECT_EQ(sunset.At(1), Color::Black());
}

}  // namespace
}  // namespace dawn
