#pragma once

#include <array>
#include <optional>
#include <span>
#include <vector>

namespace dawn {

class AudioClip;

// How loud something is to people, who hear high notes better than low ones and forget pauses. In decibels below the
// loudest there can be: a difference of 3 is just noticed, and 10 more are twice as loud.
class Loudness {
public:
    // Adds samples, left and right in turn, AudioRate times a second.
    void Add(std::span<const float> samples);

    // The loudness of all that was added.
    float Average() const;
    // The loudness of each tenth of a second together with the three before it.
    std::vector<float> OverTime() const;
    float Peak() const { return peak; }

private:
    struct Ear {
        std::array<double, 4> before{};
        double Hear(double value);
    };
    std::array<Ear, 2> ears;
    std::vector<double> power;  // of each tenth of a second
    double sum = 0;
    int count = 0;
    float peak = 0;
};

// Gives the samples of a clip from its start, or of one of its voices wherever it may play: left and right in turn.
std::vector<float> Listen(const AudioClip& clip, float seconds, float volume = 1, std::optional<size_t> voice = {});

}  // namespace dawn
