#include "engine/workers/Workers.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <map>
#include <mutex>
#include <set>
#include <string>
#include <thread>
#include <vector>

namespace dawn {
namespace {

using namespace std::chrono_literals;

TEST(WorkersTest, SharedWorkIsDoneOnceAlsoWithinOtherAndByMany) {
    constexpr size_t Outer = 40, Inner = 25;
    std::vector<std::thread> callers;
    std::atomic<int> wrong = 0;
    for (int caller = 0; caller < 3; ++caller) {
        callers.emplace_back([&wrong] {
            for (int round = 0; round < 50; ++round) {
                std::vector<std::atomic<int>> calls(Outer * Inner);
                Share(Outer, [&](size_t i) { Share(Inner, [&](size_t k) { ++calls[i * Inner + k]; }); });
                wrong += static_cast<int>(std::ranges::count_if(calls, [](const auto& count) { return count != 1; }));
            }
        });
    }
    for (std::thread& caller : callers) caller.join();
    EXPECT_EQ(wrong, 0);
}

TEST(WorkersTest, WhatHasNotBegunInTimeIsLeftOut) {
    std::atomic<int> begun = 0, ended = 0;
    ShareFor(20ms, 1'000'000, [&](size_t) {
        ++begun;
        std::this_thread::sleep_for(1ms);
        ++ended;
    });
    EXPECT_GT(begun, 0);
    EXPECT_LT(begun, 1'000'000);
    EXPECT_EQ(begun, ended);
}

// Each part waits until the patient one has taken part, or for too long.
TEST(WorkersTest, LongWorkHelpsThoseWhoWait) {
    const unsigned processors = std::thread::hardware_concurrency();
    if (processors < 2) GTEST_SKIP() << "nobody is there to help";
    std::atomic<bool> isOver = false, hasHelped = false;
    std::atomic<std::thread::id> patient{};
    Coming<bool> work;
    work.Begin([&] {
        patient = std::this_thread::get_id();
        while (!isOver) HelpOthers();
        return true;
    });
    while (patient.load() == std::thread::id()) std::this_thread::yield();
    const auto end = std::chrono::steady_clock::now() + 10s;
    Share(processors, [&](size_t) {
        if (std::this_thread::get_id() == patient.load()) hasHelped = true;
        while (!hasHelped && std::chrono::steady_clock::now() < end) std::this_thread::yield();
    });
    isOver = true;
    EXPECT_TRUE(hasHelped);
    std::optional<bool> made;
    while (!(made = work.Take())) std::this_thread::yield();
    EXPECT_TRUE(*made);
    EXPECT_FALSE(work);
}

// All who could do it are busy while it is asked for, and then one of them does it all. What nobody asks for any more
// comes last, however large it is.
TEST(WorkersTest, WhatIsMissedMostIsMadeFirst) {
    const int workers = static_cast<int>(std::thread::hardware_concurrency() / 2);
    if (workers == 0) GTEST_SKIP() << "all is done at once";
    std::atomic<int> begun = 0, ended = 0, mayEnd = 0;
    std::vector<Coming<bool>> others(static_cast<size_t>(workers));
    for (auto& other : others) {
        other.Begin([&] {
            for (const int number = begun++; number >= mayEnd;) std::this_thread::yield();
            ++ended;
            return true;
        });
    }
    while (begun < workers) std::this_thread::yield();

    std::mutex gate;
    std::vector<std::string> made;
    std::map<std::string, Coming<bool>> wishes;
    const auto wish = [&](const std::string& name, Urgency urgency) {
        wishes[name].Begin(
            [&, name] {
                const std::lock_guard lock(gate);
                made.push_back(name);
                return true;
            },
            urgency);
    };
    wish("a window closed since", {Need::Window, 500});
    std::this_thread::sleep_for(400ms);
    wish("a finer house", {Need::Finer, 900});
    wish("a bush", {Need::World, 1});
    wish("a house", {Need::World, 9});
    wish("a button", {Need::Window, 40});
    mayEnd = 1;
    const auto end = std::chrono::steady_clock::now() + 10s;
    const auto isDone = [&] {
        const std::lock_guard lock(gate);
        return made.size() == wishes.size();
    };
    while (!isDone() && std::chrono::steady_clock::now() < end) std::this_thread::sleep_for(1ms);
    mayEnd = workers;
    while (ended < workers) std::this_thread::yield();
    ASSERT_TRUE(isDone());
    EXPECT_EQ(made,
              (std::vector<std::string>{"a button", "a house", "a bush", "a finer house", "a window closed since"}));
}

}  // namespace
}  // namespace dawn
