/*
 * Checks in which order values, ends and changes reach their subscribers, and what happens when a
 * callback interferes with the delivery that is calling it. Many tests let their callbacks append
 * to one string, so that a single comparison fixes both the values and their order. Others count
 * calls, or watch the use count of a shared pointer to see whether captures are released. Since
 * values are delivered inside the emitting call, results can be compared right after it, without
 * waiting.
 */
#include "engine/reactive/Stream.h"

#include <gtest/gtest.h>

#include "engine/base/Errors.h"
#include "engine/reactive/Collections.h"
#include "engine/reactive/Combine.h"

namespace dawn {
namespace {

TEST(Subject, DeliversToThoseWhoSubscribedBeforeInOrder) {
    Lifetime life;
    Subject<int> subject;
    std::string calls;
    Subscription third;
    subject.Subscribe(life, [&](int value) {
        calls += "a" + std::to_string(value) + " ";
        // The inner delivery of 2 runs to its end before b gets 1. It already includes the late
        // subscriber, which the outer delivery of 1 leaves out, and the third one is ended before
        // its turn comes.
        if (value == 1) {
            subject.Subscribe(life, [&](int late) { calls += "late" + std::to_string(late) + " "; });
            third.End();
            subject.Emit(2);
        }
    });
    subject.Subscribe(life, [&](int value) { calls += "b" + std::to_string(value) + " "; });
    third = subject.Subscribe(life, [&](int) { calls += "never "; });
    subject.Emit(1);
    EXPECT_EQ(calls, "a1 a2 b2 late2 b1 ");
}

TEST(Subject, ARaisingSubscriberStopsTheDeliveryAndReachesTheEmitter) {
    Lifetime life;
    Subject<int> subject;
    int reached = 0;
    Subscription raising = subject.Subscribe(life, [](int) { throw Unit{}; });
    subject.Subscribe(life, [&] { ++reached; });
    EXPECT_THROW(subject.Emit(1), Unit);
    EXPECT_EQ(reached, 0);
    // With the raising subscriber gone, the same subject must deliver again, so the broken-off
    // delivery may leave nothing behind that blocks it.
    raising.End();
    subject.Emit(1);
    EXPECT_EQ(reached, 1);
}

TEST(Subject, MayBeDestroyedByItsSubscriber) {
    Lifetime life;
    auto subject = std::make_unique<Subject<int>>();
    auto alive = std::make_shared<int>(5);
    int seen = 0;
    subject->Subscribe(life, [&, alive] {
        // Subject and lifetime both go while this callback is still running. Reading the captured
        // pointer afterwards shows that the callback itself is kept until it returns, and the use
        // count of 1 shows that it is released after that.
        subject.reset();
        life.End();
        seen = *alive;
    });
    subject->Emit(1);
    EXPECT_EQ(seen, 5);
    EXPECT_EQ(alive.use_count(), 1) << "what ended lets go of what it captured";
}

TEST(Lifetime, EndsEverythingAndWhatComesTooLate) {
    Lifetime life, outer;
    Subject<int> subject;
    int calls = 0;
    life.EndWith(outer);
    subject.Subscribe(life, [&] { ++calls; });
    // Renewing ends the first subscription but leaves the lifetime usable, so the next one counts.
    // After the outer lifetime ends, subscribing has no effect.
    life.Renew();
    subject.Emit(1);
    EXPECT_EQ(calls, 0);
    subject.Subscribe(life, [&] { ++calls; });
    subject.Emit(1);
    EXPECT_EQ(calls, 1);
    outer.End();
    subject.Subscribe(life, [&] { ++calls; });
    subject.Emit(1);
    EXPECT_EQ(calls, 1);
}

TEST(Property, StoresFirstAndIsSilentForTheSameValue) {
    Lifetime life;
    Property<int> level{1};
    std::string calls;
    level.Subscribe(life, [&](int value) {
        calls += std::to_string(value);
        // Setting 3 inside the delivery of 2 tells both subscribers of 3 first. The second then
        // still gets the outer 2 while the property already reads 3, hence "(3,3)(2,3)". Setting 1
        // again adds nothing to the string.
        if (value == 2) level = 3;
    });
    level.Subscribe(life, [&](int value) { calls += "(" + std::to_string(value) + "," + std::to_string(level) + ")"; });
    level = 1;
    level = 2;
    EXPECT_EQ(calls, "1(1,1)23(3,3)(2,3)");
}

TEST(Operators, EndWhatLiesBelowThem) {
    Lifetime life;
    Subject<int> numbers, stop;
    std::string calls;
    auto note = [&](const char* name) { return [&calls, name](int v) { calls += name + std::to_string(v) + " "; }; };
    auto noteEnd = [&](const char* name) { return [&calls, name] { calls += std::string(name) + "end "; }; };
    numbers.Stream()
        .Where([](int v) { return v % 2 == 0; })
        .Select([](int v) { return v * 10; })
        .Subscribe(life, note("even"));
    numbers.Stream().First().Subscribe(
        life,
        [&](int v) {
            calls += "first ";
            // The nested 9 must not come through First a second time, although its callback has
            // not returned yet. It does reach the TakeUntil subscriber, ahead of the 2 that is
            // still under way, and "firstend" follows once the callback is done.
            if (v < 9) numbers.Emit(9);
        },
        noteEnd("first"));
    numbers.Stream().TakeUntil(stop.Stream()).Subscribe(life, note("until"), noteEnd("until"));
    numbers.Emit(2);
    stop.Emit(0);
    EXPECT_EQ(calls, "even20 first until9 firstend until2 untilend ");
    calls.clear();
    Merge(numbers.Stream(), stop.Stream()).Subscribe(life, note("any"), noteEnd("any"));
    numbers.Emit(1);
    stop.Emit(3);
    // The merged stream goes on while one of its sources is open, so "anyend" appears when stop
    // ends too.
    numbers.End();
    stop.End();
    EXPECT_EQ(calls, "any1 any3 anyend ");
    life.End();
}

TEST(Operators, KeepStateOfTheirOwnForEachSubscriber) {
    Lifetime life;
    Subject<int> numbers;
    std::string calls;
    auto note = [&](const char* name) { return [&calls, name](int v) { calls += name + std::to_string(v) + " "; }; };
    // One stream object serves both subscribers, but the counts belong to the subscription: a
    // skips 1 and takes 2, while b, which came later, skips 2 and takes 3.
    Stream<int> second = numbers.Stream().Skip(1).Take(1);
    second.Subscribe(life, note("a"));
    numbers.Emit(1);
    second.Subscribe(life, note("b"));
    numbers.Emit(2);
    numbers.Emit(3);
    EXPECT_EQ(calls, "a2 b3 ");
    calls.clear();
    Groups(numbers.Stream(), 2).Subscribe(life, [&](const auto& group) { note("+")(group[0] + group[1]); });
    // 1 and 5 fill a group with the sum 6; 8 begins another that stays incomplete and is not
    // delivered.
    for (int v : {1, 5, 8}) numbers.Emit(v);
    EXPECT_EQ(calls, "+6 ");
}

TEST(Operators, CombineWhatSeveralStreamsYield) {
    Lifetime life;
    Property<int> level{1};
    Subject<std::string> names;
    std::string calls;
    // The level has a value at once but the names have none, so "start" stands alone until "a"
    // arrives. From then on a change of either side gives a new text.
    CombineLatest([](int l, const std::string& name) { return name + std::to_string(l); }, level.Stream(),
                  names.Stream())
        .StartWith("start")
        .Subscribe(life, [&](const std::string& text) { calls += text + " "; });
    names.Emit("a");
    level = 2;
    EXPECT_EQ(calls, "start a1 a2 ");

    int ended = 0;
    Subject<int> one, other;
    // The third stream gives its value and ends during the subscribing, so the result waits for
    // the two subjects. Its callback runs on a value, not on an end.
    WhenAllEnded<int>({one.Stream(), other.Stream(), Stream<int>::Of(3)}).Subscribe(life, [&] { ++ended; });
    one.End();
    EXPECT_EQ(ended, 0);
    other.End();
    EXPECT_EQ(ended, 1);
}

// A subscriber that ends its lifetime, or lets it begin anew, inside the subscribing must not live on in the next one.
TEST(Lifetime, WhatBeganInAnEarlierShowingDoesNotReachTheNext) {
    Lifetime showing;
    Property<int> level{1};
    int calls = 0;
    // The property calls back with 1 during the subscribing, so the lifetime is renewed before
    // Subscribe has returned. The subscription must still count as one of the earlier period, and
    // the 2 must not reach it.
    level.Subscribe(showing, [&] {
        ++calls;
        showing.Renew();
    });
    level = 2;
    EXPECT_EQ(calls, 1);
    // An error raised on the current value comes out of Subscribe, and no subscription may remain:
    // setting 3 leaves the count at 2.
    EXPECT_THROW(level.Subscribe(showing,
                                 [&] {
                                     ++calls;
                                     throw Unit{};
                                 }),
                 Unit);
    level = 3;
    EXPECT_EQ(calls, 2);
    showing.End();
    level.Subscribe(showing, [&] { ++calls; });
    EXPECT_EQ(calls, 2) << "a lifetime that is over asks for nothing any more";
}

TEST(Lifetime, ForgetsWhatCanNeverCallAgain) {
    Lifetime session;
    auto held = std::make_shared<int>();
    // The session outlasts all the subjects and inner lifetimes of this loop. Its 200 callbacks
    // take a copy of the pointer each, so a count below 40 shows that the session does not pile up
    // finished subscriptions.
    for (int i = 0; i < 100; ++i) {
        Subject<int> city;
        Lifetime inner;
        inner.EndWith(session);
        city.Stream().Where([](int) { return true; }).Subscribe(session, [held] {});
        city.Stream().First().Subscribe(session, [held] {});
        city.Emit(1);
    }
    EXPECT_LT(held.use_count(), 40);
}

TEST(Property, FollowsOthersAlsoWhenTheyAreSetWhileTheyTell) {
    Lifetime life;
    Property<int> coins{1}, price{5}, missing;
    coins.Changes().Subscribe(life, [&](int now) {
        // This subscriber comes first and turns 7 into 8 while 7 is being delivered. The followed
        // value must be worked out from what the properties hold now, 5 - 8 = -3; the outdated 7
        // would give -2.
        if (now == 7) coins = 8;
    });
    missing.Follow(life, [&] { return price - coins; }, price, coins);
    EXPECT_EQ(missing, 4);
    coins = 7;
    EXPECT_EQ(missing, -3);
    price = 8;
    EXPECT_EQ(missing, 0);
}

TEST(Property, ItsStreamMayOutliveIt) {
    Lifetime life;
    int calls = 0;
    auto level = std::make_unique<Property<int>>(1);
    Stream<int> stream = level->Stream();
    stream.Subscribe(life, [&](int now) {
        ++calls;
        if (now == 2) level.reset();
    });
    *level = 2;
    // The stream is still usable without its property, but gives no current value any more: the
    // two calls are those for 1 and 2.
    stream.Subscribe(life, [&] { ++calls; });
    EXPECT_EQ(calls, 2);
}

TEST(Property, TheCurrentValueAndTheChangesReachOneCallback) {
    Lifetime life;
    Property<int> level{1};
    std::string calls;
    // The counter lives inside the callback, so "2:5" shows that the same callback object got the
    // current value and the change. Separate copies would give "1:5".
    level.Subscribe(life, [&calls, count = 0](int value) mutable {
        calls += std::to_string(++count) + ":" + std::to_string(value) + " ";
    });
    level = 5;
    EXPECT_EQ(calls, "1:1 2:5 ");
}

TEST(Property, FirstTakesTheCurrentValueOnly) {
    Lifetime life;
    Property<int> level{1};
    int calls = 0;
    level.Stream().First().Subscribe(life, [&] {
        ++calls;
        // This runs while First is still being subscribed, and the new value must already find it
        // used up.
        level = 2;
    });
    level = 3;
    EXPECT_EQ(calls, 1);
}

TEST(ObservableList, TellsOfEachChangeAndThenOfTheCount) {
    Lifetime life;
    ObservableList<std::string> guests({"a", "b"});
    std::string calls;
    auto note = [&](const char* name) {
        return [&calls, name](const auto& item) { calls += name + std::to_string(item.index) + item.value + " "; };
    };
    guests.CountStream().Subscribe(life, [&](int count) { calls += "=" + std::to_string(count) + " "; });
    guests.Added().Subscribe(life, note("+"));
    guests.Removed().Subscribe(life, note("-"));
    guests.Replaced().Subscribe(life, note("~"));
    guests.Cleared().Subscribe(life, [&] { calls += "cleared "; });
    guests.Insert(1, "c");
    guests.Replace(0, "d");
    EXPECT_FALSE(guests.Remove("a"));
    // Removing the visited element must neither skip another nor end the loop early. d, c and b
    // are all visited, and each is at index 0 when it is removed.
    for (const std::string& guest : guests) {
        calls += guest + " ";
        guests.Remove(guest);
    }
    guests.Add("e");
    // Clearing tells of no single removals: e gets "cleared" and the count, but no "-0e".
    guests.Clear();
    EXPECT_EQ(calls, "=2 +1c =3 ~0d d -0d =2 c -0c =1 b -0b =0 +0e =1 cleared =0 ");
}

TEST(ObservableList, MayBeDestroyedByItsSubscriber) {
    Lifetime life;
    auto guests = std::make_unique<ObservableList<int>>();
    // The list disappears in the middle of Add, before the count would be told, and Add must still
    // return normally.
    guests->Added().Subscribe(life, [&] { guests.reset(); });
    guests->Add(1);
    EXPECT_EQ(guests, nullptr);
}

TEST(ObservableMap, KeepsAKeyWhoseValueFallsToZero) {
    Lifetime life;
    ObservableMap<int, int> rewards;
    std::string calls;
    auto note = [&](const char* name) {
        return [&calls, name](const auto& item) {
            calls += name + std::to_string(item.key) + ":" + std::to_string(item.value) + " ";
        };
    };
    rewards.Added().Subscribe(life, note("+"));
    rewards.Replaced().Subscribe(life, note("~"));
    rewards.Removed().Subscribe(life, note("-"));
    rewards.CountChanges().Subscribe(life, [&](int count) { calls += "=" + std::to_string(count) + " "; });
    rewards.Set(7, 2);
    // Zero is a value like others, so the key stays and the count is not told again. Only Remove
    // takes the entry out.
    rewards.Set(7, 0);
    EXPECT_EQ(rewards.Count(), 1);
    rewards.Remove(7);
    EXPECT_EQ(calls, "+7:2 =1 ~7:0 -7:0 =0 ");
}

}  // namespace
}  // namespace dawn
