#pragma once

#include "framework/audio/AudioClipConfig.h"
#include "framework/core/SequenceSSM.h"

namespace dawn {

// A tap sounds like what is tapped.
class TapSounds : public Asset {
public:
    OrderedMap<std::string, AudioClipPlayback> surfaces;  // by their looks
    AudioClipPlayback otherwise;

    void Describe(Fields& fields) override { FIELDS(surfaces, otherwise); }
};

// Buttons, switches and screens are heard from here on. The sounds stand in content/sounds/things.json5.
StackState InitUiSounds();

}  // namespace dawn
