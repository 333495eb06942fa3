#pragma once

#include <vector>

namespace dawn {

class AudioClip;

// The sound that a clip describes.
std::vector<float> Synthesize(const AudioClip& clip);

}  // namespace dawn
