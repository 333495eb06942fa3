#pragma once

#include <sched.h>

#include <array>
#include <atomic>

namespace dawn {

// The system often wakes a thread where another one of ours works, while other processors are idle. Those two take
// turns of some milliseconds then, and a frame that waits for both comes late. So each helper goes to where none of
// ours is.
class Processors {
public:
    Processors();

    // Marks the processor of the calling thread, which shares its work and waits for it.
    void Avoid() { awaiting = sched_getcpu(); }
    // Gives the calling thread a processor of its own until it leaves it. It may get None.
    int Enter();
    void Leave(int processor);

private:
    static constexpr int None = -1;
    bool TryTake(int processor);

    cpu_set_t allowed{};
    std::atomic<int> awaiting = None;
    std::array<std::atomic<bool>, CPU_SETSIZE> taken{};
};

}  // namespace dawn
