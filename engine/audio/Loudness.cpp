/*
 * Measures the loudness of samples, and plays a clip into samples outside the mixer. Add filters
 * each side and stores the power of every full tenth of a second; OverTime joins four neighbouring
 * tenths into one value, and Average makes one number of these. Listen sends a copy of the score
 * through performance, walls and limiter, in that order.
 */
#include "engine/audio/Loudness.h"

#include <algorithm>
#include <cmath>

#include "engine/audio/AudioClip.h"
#include "engine/audio/Performance.h"

namespace dawn {

namespace {

double ToDecibels(double power) { return -0.691 + 10 * std::log10(power + 1e-12); }

// The head lifts what is above 1500 hertz, and the ear is deaf to what is very low.
struct Stage {
    double b0, b1, b2, a1, a2;
    double Pass(double value, double& first, double& second) const {
        const double passed = b0 * value + first;
        first = b1 * value - a1 * passed + second;
        second = b2 * value - a2 * passed;
        return passed;
    }
};
constexpr Stage Head{1.53512485958697, -2.69169618940638, 1.19839281085285, -1.69065929318241, 0.73248077421585};
// The first three factors add up to 1 - 2 + 1 = 0, so a constant offset dies away here.
constexpr Stage Deep{1, -2, 1, -1.99004745483398, 0.99007225036621};

}  // namespace

double Loudness::Ear::Hear(double value) {
    return Deep.Pass(Head.Pass(value, before[0], before[1]), before[2], before[3]);
}

void Loudness::Add(std::span<const float> samples) {
    constexpr int tenth = AudioRate / 10;
    for (size_t i = 0; i + 1 < samples.size(); i += 2) {
        for (size_t side = 0; side < 2; ++side) {
            const double heard = ears[side].Hear(samples[i + side]);
            sum += heard * heard;
            peak = std::max(peak, std::abs(samples[i + side]));
        }
        // A tenth may begin in one call and end in another; until it is full, it counts for
        // nothing but the peak.
        if (++count < tenth) continue;
        power.push_back(sum / tenth);
        sum = 0;
        count = 0;
    }
}

std::vector<float> Loudness::OverTime() const {
    std::vector<float> loudness;
    for (size_t i = 3; i < power.size(); ++i) {
        const double four = power[i - 3] + power[i - 2] + power[i - 1] + power[i];
        loudness.push_back(static_cast<float>(ToDecibels(four / 4)));
    }
    return loudness;
}

float Loudness::Average() const {
    const std::vector<float> all = OverTime();
    // Quiet stretches are left out in two passes. Values of -20, -20 and -50 average about -21.8
    // as power; ten below that is -31.8, so the second pass drops the -50 and gives -20. Without
    // any values the result is -120.691.
    const auto above = [&](double least) {
        double total = 0;
        int counted = 0;
        for (float loudness : all) {
            if (loudness < least) continue;
            total += std::pow(10, (loudness + 0.691) / 10);
            ++counted;
        }
        return ToDecibels(counted ? total / counted : 0);
    };
    return static_cast<float>(above(above(-70) - 10));
}

std::vector<float> Listen(const AudioClip& clip, float seconds, float volume, std::optional<size_t> voice) {
    // The clip's own score is shared, so voices are silenced in a copy. Emptied parts stay in
    // place, which keeps the indices and the length of sections.
    auto score = std::make_shared<Score>(*clip.GetScore());
    for (Score::Section& section : score->sections) {
        for (size_t i = 0; voice && i < section.notes.size(); ++i) {
            if (i != *voice) section.notes[i].clear();
        }
    }
    if (voice) score->parts[*voice].mood = nullptr, score->parts[*voice].often = 1;
    Performance performance(score, false, 0, 1);
    Room room;
    Limiter limiter;
    std::vector<float> heard;
    while (heard.size() < static_cast<size_t>(seconds * AudioRate) * 2) {
        AudioBuffer block;
        performance.Play(block);
        room.Add(block);
        for (auto* side : {&block.left, &block.right}) {
            for (float& sample : *side) sample *= volume;
        }
        // This gives back the block before, so everything comes one block late.
        limiter.Hold(block);
        for (size_t i = 0; i < AudioBlock; ++i) heard.insert(heard.end(), {block.left[i], block.right[i]});
    }
    return heard;
}

}  // namespace dawn
