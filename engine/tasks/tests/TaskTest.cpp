/*
 * Checks when coroutine tasks start, go on, fail, are cancelled and let go of what they hold. A
 * task runs inline up to its first unfinished wait, and waits for time or frames go on only inside
 * Run, so the tests move time by hand. Several append to `calls`, whose text shows both what ran
 * and in which order.
 */
#include "engine/tasks/Task.h"

#include <gtest/gtest.h>

#include "engine/frame/Frame.h"

namespace dawn {
namespace {

struct TaskTest : testing::Test {
    Frame frame;
    std::string calls;
};

Task<int> Later(int value, double seconds) {
    co_await Seconds(seconds);
    co_return value;
}

TEST_F(TaskTest, GoesOnInlineWhenWhatItAwaitsIsFinished) {
    auto work = [](std::string* calls) -> Task<> {
        *calls += std::to_string(co_await Task<int>::From(5));
        // Zero seconds still wait for a frame, so only "5" is written before Run.
        int later = co_await Later(6, 0);
        *calls += std::to_string(later);
    };
    Task<> task = work(&calls);
    EXPECT_EQ(calls, "5");
    frame.Run(0.01);
    EXPECT_EQ(calls, "56");
    EXPECT_TRUE(task.IsDone());
}

TEST_F(TaskTest, AnErrorReachesWhoeverAwaits) {
    auto failing = []() -> Task<int> {
        co_await NextFrame();
        throw FormatError("broken");
    };
    auto work = [](std::string* calls, Task<int> task) -> Task<> {
        try {
            co_await task;
        } catch (const FormatError& error) {
            *calls += error.what();
        }
    };
    // failing() runs up to NextFrame right here; its error is thrown inside Run and comes out at
    // the co_await in work.
    Task<> task = work(&calls, failing());
    frame.Run(0.01);
    EXPECT_EQ(calls, "broken");
    EXPECT_TRUE(task.IsDone());
}

TEST_F(TaskTest, CancellingEndsOneWaitOfASharedTask) {
    Lifetime first, second;
    Task<int> shared = Later(7, 0.1);
    auto wait = [&](const char* name) {
        return [this, name, shared](CancellationToken cancel) -> Task<> {
            try {
                int value = co_await WaitFor(shared, cancel);
                calls += name + std::to_string(value);
            } catch (const Cancelled&) {
                calls += std::string(name) + "cancelled ";
            }
        };
    };
    // The closure that wait returns is a temporary, and the coroutine still reads its captures
    // after waiting, so this counts on Start to keep it.
    Start(first, wait("a"));
    Start(second, wait("b"));
    first.End();
    frame.Run(0.05);
    // 0.05 and 0.06 make 0.11, past the 0.1 of Later: ending `first` gave up one wait, not the
    // shared task.
    frame.Run(0.06);
    EXPECT_EQ(calls, "acancelled b7");
}

TEST_F(TaskTest, WhatIsDroppedUnfinishedLetsGoOfItsVariables) {
    auto held = std::make_shared<int>(1);
    {
        Frame inner;
        auto work = [](std::shared_ptr<int> held) -> Task<int> {
            co_await Later(1, 100);
            co_return *held;
        };
        auto outer = [](Task<int> task, std::shared_ptr<int>) -> Task<> { (void)co_await task; };
        (void)outer(work(held), held);
        // One is the local, one the parameter kept by work's coroutine, one the unnamed parameter
        // kept by outer's.
        EXPECT_EQ(held.use_count(), 3);
    }
    EXPECT_EQ(held.use_count(), 1);
}

TEST_F(TaskTest, ALongLifeForgetsTheWaitsThatAreOver) {
    Lifetime life;
    Subject<std::shared_ptr<int>> values;
    auto held = std::make_shared<int>(1);
    for (int i = 0; i < 1000; ++i) {
        Task<std::shared_ptr<int>> first = FirstOf(values.Stream(), life);
        values.Emit(held);
        EXPECT_TRUE(first.IsDone());
    }
    // One reference kept per round would make about 1001.
    EXPECT_LT(held.use_count(), 50);
}

TEST_F(TaskTest, ASharedObjectLivesAsLongAsItsWork) {
    struct Worker : std::enable_shared_from_this<Worker> {
        explicit Worker(std::string& calls) : calls(calls) {}
        ~Worker() { calls += "gone"; }
        Task<> Work() {
            co_await NextFrame();
            calls += "done ";
        }
        std::string& calls;
    };
    (void)std::make_shared<Worker>(calls)->Work();
    // The only shared_ptr was a temporary, so an empty text shows that the waiting work keeps the
    // worker alive.
    EXPECT_EQ(calls, "");
    frame.Run(0.01);
    EXPECT_EQ(calls, "done gone");
}

TEST_F(TaskTest, WaitsForTheFirstValueAndForConditions) {
    Lifetime life;
    Subject<int> numbers;
    int count = 0;
    Start(life, [&](CancellationToken cancel) -> Task<> {
        calls += std::to_string(co_await FirstOf(numbers.Stream(), cancel));
        // This is true at the third question only, so Until has to go on at that very answer.
        co_await Until([&] { return ++count == 3; }, cancel);
        calls += "!";
    });
    numbers.Emit(4);
    numbers.Emit(5);
    for (int i = 0; i < 4; ++i) frame.Run(0.01);
    EXPECT_EQ(calls, "4!");
}

}  // namespace
}  // namespace dawn
