#pragma once

#include <string>
#include <vector>

namespace dawn {

// What the time of a frame goes to, to find out why one came late. LATE=1 ./bench LongestFrames tells it.
//
//     const Spent here("solids");  // until the end of this block
class Spent {
public:
    explicit Spent(const char* what);
    ~Spent();
    Spent(const Spent&) = delete;

    struct Part {
        const char* what;
        int depth;      // the number of other parts around it
        double millis;  // of this thread's processor time: another program doesn't count
    };
    // Collects all parts on this thread as long as it lives. Without one, parts cost nothing.
    class Listener {
    public:
        Listener();
        ~Listener();
        Listener(const Listener&) = delete;
        // The parts since the last call, in the order in which they began.
        std::vector<Part> Take();
    };

private:
    double start = 0;
    size_t place = 0;
    bool isTold;
};

// Processor time of the calling thread.
double ThreadMillis();

// One line for each part that took at least `shortest` milliseconds.
std::string ToLines(const std::vector<Spent::Part>& parts, double shortest);

}  // namespace dawn
