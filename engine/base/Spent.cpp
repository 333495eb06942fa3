/*
 * Measures nested blocks of code on one thread. While a listener lives, each Spent enters itself
 * in the thread's list when it begins and adds its time when it ends.
 */
#include "engine/base/Spent.h"

#include <time.h>

#include <cstdio>
#include <utility>

namespace dawn {

namespace {

struct Parts {
    std::vector<Spent::Part> all;
    int depth = 0;
};
thread_local Parts* told = nullptr;

}  // namespace

double ThreadMillis() {
    timespec now{};
    clock_gettime(CLOCK_THREAD_CPUTIME_ID, &now);
    return static_cast<double>(now.tv_sec) * 1e3 + static_cast<double>(now.tv_nsec) * 1e-6;
}

Spent::Spent(const char* what) : isTold(told != nullptr) {
    if (!isTold) return;
    place = told->all.size();
    // Entered now with 0 ms so that an outer part stands before those inside it; the destructor
    // fills in the time.
    told->all.push_back({what, told->depth++, 0});
    start = ThreadMillis();
}

Spent::~Spent() {
    // The listener may have gone while this part was open.
    if (!isTold || !told) return;
    --told->depth;
    if (place < told->all.size()) told->all[place].millis = ThreadMillis() - start;
}

Spent::Listener::Listener() { told = new Parts; }
Spent::Listener::~Listener() { delete std::exchange(told, nullptr); }
// The depth stays, so parts still open count for those that begin next.
std::vector<Spent::Part> Spent::Listener::Take() { return std::exchange(told->all, {}); }

std::string ToLines(const std::vector<Spent::Part>& parts, double shortest) {
    std::string lines;
    for (const Spent::Part& part : parts) {
        if (part.millis < shortest) continue;
        char time[32];
        std::snprintf(time, sizeof time, "%7.1f ms ", part.millis);
        lines += time + std::string(static_cast<size_t>(part.depth) * 2, ' ') + part.what + "\n";
    }
    return lines;
}

}  // namespace dawn
