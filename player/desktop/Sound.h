#pragma once

#include <cstdint>
#include <vector>

namespace dawn {

// The loudspeakers. Without any, the game is silent.
class Sound {
public:
    Sound();
    ~Sound();
    Sound(const Sound&) = delete;

    // Once a frame: gives them what they need until the next.
    void Play();

private:
    uint32_t device = 0;
    std::vector<float> samples;
};

}  // namespace dawn
