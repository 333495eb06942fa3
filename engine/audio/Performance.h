#pragma once

#include <array>
#include <atomic>
#include <memory>
#include <vector>

#include "engine/audio/Instrument.h"

// How clips are played, apart from the game: nothing here may look at what the game can change meanwhile.
namespace dawn {

constexpr int AudioRate = 48000;  // samples a second, on each side

// Sound is made so many samples at a time, a little more than a thousandth of a second.
constexpr int AudioBlock = 64;
struct AudioBuffer {
    std::array<float, AudioBlock> left{}, right{}, room{};  // room: what the walls will give back
};

// A clip as it is played: each part's notes in each section.
struct Score {
    struct Note {
        float start, beats;  // both in beats
        float halfTone, strength;
        bool isRare;
    };
    struct Part {
        Timbre timbre;
        float volume = 1, pan = 0, often = 1;
        std::shared_ptr<const std::atomic<float>> mood;  // none: it is always heard
    };
    struct Section {
        float beats = 0;
        std::vector<std::vector<Note>> notes;  // the notes of each part
    };
    float beat = 0.5f;  // the length of a beat in seconds
    std::vector<Part> parts;
    std::vector<Section> sections;
    std::vector<size_t> form;
};

// A quick sequence of numbers for the ear, from -1 to 1.
class Hiss {
public:
    explicit Hiss(uint32_t seed) : seed(seed) {}
    float Next() {
        seed = seed * 1664525u + 1013904223u;
        return static_cast<float>(static_cast<int32_t>(seed)) * (1 / 2147483648.0f);
    }
    float Fraction() { return Next() * 0.5f + 0.5f; }
    uint32_t Seed() { return static_cast<uint32_t>(static_cast<int32_t>(Next() * 2147483000.0f)); }

private:
    uint32_t seed;
};

// One playing of a clip.
class Performance {
public:
    Performance(std::shared_ptr<const Score> score, bool isRepeated, float higher, uint32_t seed);
    ~Performance();

    // Adds the next block to what is there.
    void Play(AudioBuffer& heard);
    bool IsRepeated() const { return isRepeated; }
    bool IsOver() const { return isAtEnd && sounding == 0; }

private:
    struct Sounding;
    struct Part {
        size_t next = 0;  // the next note of the section
        bool rests = false;
        float mood = 0;
        std::vector<Sounding> notes;
    };
    void BeginSection();
    void StartNotes();
    void Start(size_t part, const Score::Note& note, int from);

    std::shared_ptr<const Score> score;
    const bool isRepeated;
    const float higher;
    Hiss chance;
    std::vector<Part> parts;
    size_t place = 0;  // the place in the form
    double beat = 0;   // the beat of the section
    bool isAtEnd = false;
    size_t sounding = 0;
};

// What the walls give back.
class Room {
public:
    float seconds = 1.2f;  // until it has faded away
    void Add(AudioBuffer& heard);

private:
    static constexpr size_t Lines = 8, Length = 4096;
    std::array<std::array<float, Length>, Lines> lines{};
    std::array<float, Lines> soft{};
    std::array<std::array<float, 512>, 2> spread{};
    size_t place = 0;
};

// Turns the sound down before a peak comes, so that none goes above the full scale.
class Limiter {
public:
    void Hold(AudioBuffer& heard);

private:
    AudioBuffer before;
    float wanted = 1, gain = 1;
};

}  // namespace dawn
