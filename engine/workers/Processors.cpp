/*
 * Hands out processors to threads through one atomic flag each: Enter books the current one or
 * moves the thread to another, and Leave gives it back.
 */
#include "engine/workers/Processors.h"

namespace dawn {

// Keeps the mask of the constructing thread; Enter later sets it for threads that it moves.
Processors::Processors() { sched_getaffinity(0, sizeof allowed, &allowed); }

int Processors::Enter() {
    const int here = sched_getcpu();
    // If sched_getcpu fails, its -1 is refused by TryTake and the search begins.
    if (TryTake(here)) return here;
    for (int other = 0; other < CPU_SETSIZE; ++other) {
        if (!CPU_ISSET(other, &allowed) || !TryTake(other)) continue;
        cpu_set_t one;
        CPU_ZERO(&one);
        CPU_SET(other, &one);
        sched_setaffinity(0, sizeof one, &one);          // goes there,
        sched_setaffinity(0, sizeof allowed, &allowed);  // and the system may move it again
        return other;
    }
    return None;
}

void Processors::Leave(int processor) {
    if (processor != None) taken[static_cast<size_t>(processor)] = false;
}

bool Processors::TryTake(int processor) {
    // exchange tells what stood there before, so of two threads that try at once only one gets the
    // processor.
    return processor >= 0 && processor < CPU_SETSIZE && processor != awaiting &&
           !taken[static_cast<size_t>(processor)].exchange(true);
}

}  // namespace dawn
