#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <vector>

// Chance. Whoever needs draws of its own makes a Random; everybody else shares one of the program's two:
//
//     Random::Engine().Int(0, 5)      0 to 4
//     Random::Engine().Float(0, 360)  0 to 360, both included
//
// Picks from lists are in Picks.h. A test, or a run that shall repeat, sets the seed; a test can also write the draws:
//
//     Random::Engine().Script({2, 0.5});
namespace dawn {

struct Vector3;
struct Quaternion;

class Random {
public:
    // A seed that nobody knows, or the next of a run whose seed was set.
    Random();
    // One seed gives the same draws for ever, on every machine. Saves hold seeds, and what was drawn from them is drawn
    // anew at each load: neither the generator nor the way from it to a draw may change.
    explicit Random(uint64_t seed) : state(seed) {}

    // A number from min up to but not including max; min when they are equal.
    int Int(int min, int max);
    // A number from min to max, which may be either of them.
    float Float(float min = 0, float max = 1);
    // A number from 0 up to but not including 1.
    float Fraction();

    // A direction has the length 1.
    Vector3 Direction();
    Quaternion Rotation();

    // Sets the next draws, in order; after them chance goes on. A draw that could not have come up raises.
    void Script(std::vector<double> draws) { script = std::move(draws); }

    // The source from which the game draws where nothing else is said.
    static Random& Engine();
    // Shuffles, drop lists and picks of several draw from this one.
    static Random& Picks();
    // Restarts both shared sources, and decides the seeds of all that are made later.
    static void SetSeed(uint64_t seed);

private:
    uint32_t Next();
    std::optional<double> Scripted(double min, double max);

    uint64_t state;
    std::vector<double> script;
};

// 32 hexadecimal digits that nobody else has.
std::string NewGuid();

// A number from 0 up to but not including 1, which follows from the seed alone, such as the frame's number.
float XorShiftFraction(uint32_t seed);

}  // namespace dawn
