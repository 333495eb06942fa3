#pragma once

#include <cstdint>
#include <string>

#include "engine/reactive/Lifetime.h"

namespace dawn {

// The loudspeakers. They take what they need by themselves, also while the game is busy. Without any, it is silent.
class Sound {
public:
    Sound();
    ~Sound();
    Sound(const Sound&) = delete;

private:
    uint32_t device = 0;
};

// What a player would hear from now on, for a run that nobody listens to.
class SoundRecording {
public:
    SoundRecording();
    // As a WAV file. False where it can't be written.
    bool Save(const std::string& file);

private:
    void Add(int number, int byteCount);

    std::string bytes;
    double missing = 0;  // samples
    Lifetime life;
};

}  // namespace dawn
