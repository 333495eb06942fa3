/*
 * Turns a 64-bit state into whole numbers, fractions, directions and rotations. The draws of Int,
 * Float and Fraction take a scripted value first, if there is one, and otherwise advance the
 * state. New generators get their seeds from the system's random device, or from a sequence once
 * SetSeed was called, which makes a whole run repeatable.
 */
#include "engine/random/Random.h"

#include <bit>
#include <cmath>
#include <optional>
#include <random>

#include "engine/base/Errors.h"
#include "engine/base/Math.h"

namespace dawn {

namespace {

// SplitMix64.
uint64_t Advance(uint64_t& state) {
    // The state itself only moves on by a fixed step; the mixing is done on a copy.
    uint64_t z = state += 0x9E3779B97F4A7C15;
    z = (z ^ z >> 30) * 0xBF58476D1CE4E5B9;
    z = (z ^ z >> 27) * 0x94D049BB133111EB;
    return z ^ z >> 31;
}

std::optional<uint64_t>& SeedsOfRun() {
    static std::optional<uint64_t> seeds;
    return seeds;
}

uint64_t NewSeed() {
    if (SeedsOfRun()) return Advance(*SeedsOfRun());
    std::random_device device;
    return static_cast<uint64_t>(device()) << 32 | device();
}

}  // namespace

Random::Random() : Random(NewSeed()) {}

uint32_t Random::Next() { return static_cast<uint32_t>(Advance(state) >> 32); }

std::optional<double> Random::Scripted(double min, double max) {
    if (script.empty()) return std::nullopt;
    double draw = script.front();
    // Taken out before the check, so a draw that raises is used up as well.
    script.erase(script.begin());
    if (!(draw >= min && draw <= max)) throw InvalidOperation("scripted draw out of range: " + std::to_string(draw));
    return draw;
}

int Random::Int(int min, int max) {
    if (max < min) throw ArgumentOutOfRange("max", "below min");
    // Uses up no draw, neither a scripted one nor one of chance.
    if (max == min) return min;
    if (auto draw = Scripted(min, max - 1.0)) {
        if (*draw != std::floor(*draw)) throw InvalidOperation("scripted draw is not whole: " + std::to_string(*draw));
        return static_cast<int>(*draw);
    }
    uint64_t range = static_cast<uint64_t>(static_cast<int64_t>(max) - min);
    // Scales 32 bits to the range: half of 2^32 with a range of 5 gives 2.5, cut to 2. The product
    // fits 64 bits even for the widest range.
    return static_cast<int>(min + static_cast<int64_t>(Next() * range >> 32));
}

float Random::Float(float min, float max) {
    if (auto draw = Scripted(std::fmin(min, max), std::fmax(min, max))) return static_cast<float>(*draw);
    // Dividing by 2^32 - 1 lets the share reach 1.
    float share = static_cast<float>(Next() / 4294967295.0);
    return (max - min) * share + min;
}

float Random::Fraction() {
    constexpr float smallest = 1.0f / (1 << 24);
    if (auto draw = Scripted(0, 1 - smallest)) return static_cast<float>(*draw);
    // 24 bits fit a float exactly, so nothing is rounded up to 1.
    return static_cast<float>(Next() >> 8) * smallest;
}

Vector3 Random::Direction() {
    float height = Float(-1, 1);
    float angle = Float(0, 2 * Pi);
    // Equal slices of height have equal areas on a ball, so no direction is favoured.
    float radius = std::sqrt(1 - height * height);
    return {radius * Cos(angle), height, radius * Sin(angle)};
}

Quaternion Random::Rotation() {
    float share = Float();
    float first = Float(0, 2 * Pi), second = Float(0, 2 * Pi);
    float a = std::sqrt(1 - share), b = std::sqrt(share);
    return {a * Sin(first), a * Cos(first), b * Sin(second), b * Cos(second)};
}

namespace {
struct Shared {
    Random engine, picks;
};
Shared& SharedRandoms() {
    static Shared shared;
    return shared;
}
}  // namespace

Random& Random::Engine() { return SharedRandoms().engine; }
Random& Random::Picks() { return SharedRandoms().picks; }

void Random::SetSeed(uint64_t seed) {
    Shared& shared = SharedRandoms();
    // Must come before the shared pair is made anew, as both take their seeds from here.
    SeedsOfRun() = seed;
    shared = {};
}

std::string NewGuid() {
    Random random;
    std::string digits(32, '4');  // at its place that tells a random one
    for (size_t i = 0; i < digits.size(); ++i) {
        if (i != 12) digits[i] = "0123456789abcdef"[i == 16 ? random.Int(8, 12) : random.Int(0, 16)];
    }
    return digits;
}

float XorShiftFraction(uint32_t state) {
    state ^= state << 13;
    state ^= state >> 17;
    state ^= state << 5;
    // The bits form a float from 1 up to 2, hence the subtraction.
    return std::bit_cast<float>(0x3F800000 | state >> 9) - 1;
}

}  // namespace dawn
