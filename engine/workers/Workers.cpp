#include "engine/workers/Workers.h"

#include <algorithm>
#include <condition_variable>
#include <deque>
#include <mutex>
#include <thread>
#include <vector>

namespace dawn {

namespace {

using Clock = std::chrono::steady_clock;

// One for each processor but that of the caller. They wait for work as long as the program runs.
class Workers {
public:
    static Workers& All() {
        static Workers all;
        return all;
    }

    void Share(size_t count, const std::function<void(size_t)>& work, Clock::time_point end) {
        Task task{count, work, end};
        if (count > 1 && !threads.empty()) {
            const std::lock_guard lock(mutex);
            tasks.push_back(&task);
            hasWork.notify_all();
        }
        task.Help();
        std::unique_lock lock(mutex);
        std::erase(tasks, &task);
        helperLeft.wait(lock, [&] { return task.helpers == 0; });
    }

    void Later(std::function<void()> work) {
        if (threads.empty()) return work();
        const std::lock_guard lock(mutex);
        later.push_back(std::move(work));
        hasWork.notify_one();
    }

private:
    struct Task {
        size_t count;
        const std::function<void(size_t)>& work;
        Clock::time_point end;
        std::atomic<size_t> next = 0;
        int helpers = 0;

        void Help() {
            const bool isTimed = end != Clock::time_point::max();
            for (size_t i; (!isTimed || Clock::now() < end) && (i = next++) < count;) work(i);
        }
    };

    Workers() : threads(std::max(1u, std::thread::hardware_concurrency()) - 1) {
        for (std::thread& thread : threads) thread = std::thread([this] { Work(); });
    }
    ~Workers() {
        {
            const std::lock_guard lock(mutex);
            isOver = true;
            hasWork.notify_all();
        }
        for (std::thread& thread : threads) thread.join();
    }

    void Work() {
        std::unique_lock lock(mutex);
        while (true) {
            const bool hasTime = busyWithLater < (threads.size() + 1) / 2;
            if (isOver) return;
            if (!tasks.empty()) {
                Task& task = *tasks.front();
                ++task.helpers;
                lock.unlock();
                task.Help();
                lock.lock();
                std::erase(tasks, &task);
                if (--task.helpers == 0) helperLeft.notify_all();
            } else if (!later.empty() && hasTime) {
                const std::function<void()> work = std::move(later.front());
                later.pop_front();
                ++busyWithLater;
                lock.unlock();
                work();
                lock.lock();
                --busyWithLater;
            } else {
                hasWork.wait(lock);
            }
        }
    }

    std::mutex mutex;
    std::condition_variable hasWork, helperLeft;
    std::vector<Task*> tasks;
    std::deque<std::function<void()>> later;
    size_t busyWithLater = 0;
    bool isOver = false;
    std::vector<std::thread> threads;
};

}  // namespace

void Share(size_t count, const std::function<void(size_t)>& work) { Workers::All().Share(count, work, Clock::time_point::max()); }
void ShareFor(std::chrono::microseconds time, size_t count, const std::function<void(size_t)>& work) {
    Workers::All().Share(count, work, Clock::now() + time);
}
void Later(std::function<void()> work) { Workers::All().Later(std::move(work)); }

}  // namespace dawn
