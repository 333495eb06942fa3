#pragma once

#include <cstdint>
#include <span>
#include <string>
#include <vector>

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

// Writes samples, left and right in turn, as a WAV file. Gives false where it can't be written.
bool SaveSound(std::span<const float> samples, const std::string& file);

// What a player would hear from now on, for a run that nobody listens to.
class SoundRecording {
public:
    SoundRecording();
    // Writes the recording, and prints how loud it was.
    bool Save(const std::string& file) const;

private:
    std::vector<float> samples;
    double missing = 0;
    Lifetime life;
};

// For those who compose: writes each sound whose name has that in it, alone, as a WAV file in that folder. Prints how
// loud they are, and how much of that is high and low.
bool SaveSounds(const std::string& name, const std::string& folder);

}  // namespace dawn
