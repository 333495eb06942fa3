#include "engine/reactive/Stream.h"

#include <gtest/gtest.h>

#include "engine/reactive/Property.h"

namespace dawn {
namespace {

TEST(Subject, DeliversToThoseWhoSubscribedBeforeInOrder) {
    Lifetime life;
    Subject<int> subject;
    std::string calls;
    Subscription third;
    subject.Subscribe(life, [&](int value) {
        calls += "a" + std::to_string(value) + " ";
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
    numbers.Stream().Where([](int v) { return v % 2 == 0; }).Select([](int v) { return v * 10; })
        .Subscribe(life, note("even"));
    numbers.Stream().First().Subscribe(life, [&](int v) { calls += "first "; if (v < 9) numbers.Emit(9); }, noteEnd("first"));
    numbers.Stream().TakeUntil(stop.Stream()).Subscribe(life, note("until"), noteEnd("until"));
    numbers.Emit(2);
    stop.Emit(0);
    EXPECT_EQ(calls, "even20 first until9 firstend until2 untilend ");
    calls.clear();
    Merge(numbers.Stream(), stop.Stream()).Subscribe(life, note("any"), noteEnd("any"));
    numbers.Emit(1);
    stop.Emit(3);
    numbers.End();
    stop.End();
    EXPECT_EQ(calls, "any1 any3 anyend ");
    life.End();
}

TEST(Property, TheCurrentValueAndTheChangesReachOneCallback) {
    Lifetime life;
    Property<int> level{1};
    std::string calls;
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
    level.Stream().First().Subscribe(life, [&] { ++calls; level = 2; });
    level = 3;
    EXPECT_EQ(calls, 1);
}

}  // namespace
}  // namespace dawn
