#include "engine/workers/Workers.h"

#include <malloc.h>

#include <algorithm>
#include <array>
#include <memory>
#include <mutex>
#include <thread>
#include <tuple>
#include <vector>

#include "engine/base/Spent.h"
#include "engine/workers/Processors.h"

namespace dawn {

namespace {

using Clock = std::chrono::steady_clock;

// For a few steps at a time. Who waits for it doesn't fall asleep: to wake up takes longer than what is shared in a
// frame.
class ShortLock {
public:
    void lock() {
        while (isTaken.test_and_set(std::memory_order_acquire)) {
            for (int i = 0; isTaken.test(std::memory_order_relaxed); ++i) {
                if (i > 1000) std::this_thread::yield();
            }
        }
    }
    void unlock() { isTaken.clear(std::memory_order_release); }

private:
    std::atomic_flag isTaken;
};

// What was given to Later.
struct Waiting {
    std::function<void()> work;
    Urgency urgency;
    std::shared_ptr<const Wish> wish;

    std::tuple<bool, Need, float> Rank(Clock::time_point now) const {
        return {!wish || wish->IsAlive(now), urgency.need, urgency.size};
    }
};

// One for each processor but that of the caller. They wait for work as long as the program runs.
class Workers {
public:
    static Workers& All() {
        static Workers all;
        return all;
    }

    void Share(size_t count, const std::function<void(size_t)>& work, Clock::time_point end) {
        const Spent here("shared");
        Task task{count, work, end};
        const bool isShared = count > 1 && !threads.empty();
        if (isShared) {
            if (!isHelper) processors.Avoid();
            {
                const std::lock_guard lock(gate);
                tasks.push_back(&task);
                isAwaited = true;
            }
            ++news;
            for (size_t i = 1; i < count && i <= Few; ++i) news.notify_one();
        }
        task.Help([this, isShared, start = Clock::now()]() mutable {
            if (!isShared || Clock::now() - start < Soon) return;
            news.notify_all();
            start = Clock::time_point::max() - Soon;  // once
        });
        if (!isShared) return;
        {
            const std::lock_guard lock(gate);
            Remove(task);
        }
        // What is nearly done: to let another thread go first, or to fall asleep, may take longer than a frame.
        for (const auto start = Clock::now(); task.helpers != 0;) {
            if (Clock::now() - start > std::chrono::milliseconds(5)) std::this_thread::yield();
        }
    }

    void HelpOthers() {
        if (!isPatient || !isAwaited) return;
        isPatient = false;  // what others wait for is never interrupted
        while (HelpFirst()) {}
        isPatient = true;
    }

    void Later(Waiting one) {
        if (threads.empty()) return one.work();
        bool isForNext = false;  // one who is busy will come to it
        {
            const std::lock_guard lock(gate);
            later.push_back(std::move(one));
            isForNext = later.size() + busyWithLater > MostWithLater();
        }
        if (isForNext) return;
        ++news;
        news.notify_one();
    }

private:
    // To wake threads costs more than most pictures need: few do what is soon done, all help with the rest.
    static constexpr size_t Few = 3;
    static constexpr std::chrono::milliseconds Soon{2};

    struct Task {
        size_t count;
        const std::function<void(size_t)>& work;
        Clock::time_point end;
        std::atomic<size_t> next = 0;
        std::atomic<int> helpers = 0;

        void Help(auto afterEach) {
            const bool isTimed = end != Clock::time_point::max();
            for (size_t i; (!isTimed || Clock::now() < end) && (i = next++) < count; afterEach()) work(i);
        }
    };

    Workers() : threads(std::max(1u, std::thread::hardware_concurrency()) - 1) {
        // With one store of memory for all they wait for each other, with one for each of them much is left unused.
        mallopt(M_ARENA_MAX, 3);
        mallopt(M_MMAP_THRESHOLD, 128 << 10);
        // Memory that is soon needed again doesn't go to the system and back.
        mallopt(M_TRIM_THRESHOLD, 4 << 20);
        mallopt(M_TOP_PAD, 1 << 20);
        for (std::thread& thread : threads) thread = std::thread([this] { Work(); });
    }
    ~Workers() {
        isOver = true;
        ++news;
        news.notify_all();
        for (std::thread& thread : threads) thread.join();
    }

    void Remove(Task& task) {
        std::erase(tasks, &task);
        isAwaited = !tasks.empty();
    }

    size_t MostWithLater() const { return (threads.size() + 1) / 2; }

    // False when nobody waits.
    bool HelpFirst() {
        Task* task = nullptr;
        {
            const std::lock_guard lock(gate);
            if (tasks.empty()) return false;
            task = tasks.front();
            ++task->helpers;
        }
        task->Help([] {});
        {
            const std::lock_guard lock(gate);
            Remove(*task);
        }
        --task->helpers;  // from now on it may be gone
        return true;
    }

    bool DoLater() {
        std::function<void()> work;
        {
            const std::lock_guard lock(gate);
            if (later.empty() || busyWithLater >= MostWithLater()) return false;
            const auto now = Clock::now();
            const auto first = std::ranges::max_element(later, {}, [now](const Waiting& one) { return one.Rank(now); });
            work = std::move(first->work);
            later.erase(first);
            ++busyWithLater;
        }
        isPatient = true;
        work();
        work = nullptr;
        isPatient = false;
        const std::lock_guard lock(gate);
        --busyWithLater;
        return true;
    }

    void Work() {
        isHelper = true;
        while (true) {
            const uint32_t before = news;
            if (isOver) return;
            const int processor = processors.Enter();
            const bool hasWorked = HelpFirst() || DoLater();
            processors.Leave(processor);
            if (!hasWorked) news.wait(before);
        }
    }

    ShortLock gate;  // of these four
    std::vector<Task*> tasks;
    std::vector<Waiting> later;  // the oldest first
    size_t busyWithLater = 0;
    std::atomic<bool> isAwaited = false;  // one of the tasks

    std::atomic<uint32_t> news = 0;  // counts what there was to do
    std::atomic<bool> isOver = false;
    Processors processors;
    static inline thread_local bool isHelper = false;
    static inline thread_local bool isPatient = false;  // does what was given to Later
    std::vector<std::thread> threads;
};

}  // namespace

void Share(size_t count, const std::function<void(size_t)>& work) {
    Workers::All().Share(count, work, Clock::time_point::max());
}
void ShareFor(std::chrono::microseconds time, size_t count, const std::function<void(size_t)>& work) {
    Workers::All().Share(count, work, Clock::now() + time);
}
void HelpOthers() { Workers::All().HelpOthers(); }

// What has been touched and given back stays at the end of the heap.
void KeepMemoryReady() {
    constexpr size_t Piece = 96 << 10, Page = 4096;  // larger ones come from elsewhere
    std::array<std::unique_ptr<char[]>, 24> pieces;
    for (auto& piece : pieces) {
        piece = std::make_unique_for_overwrite<char[]>(Piece);
        for (size_t at = 0; at < Piece; at += Page) static_cast<volatile char*>(piece.get())[at] = 0;
    }
}

void Later(std::function<void()> work, Urgency urgency, std::shared_ptr<const Wish> wish) {
    Workers::All().Later({std::move(work), urgency, std::move(wish)});
}

}  // namespace dawn
