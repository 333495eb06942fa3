#pragma once

#include "framework/audio/AudioClipConfig.h"
#include "framework/core/SequenceSSM.h"

namespace dawn {

// Says how taps sound: like what is tapped.
class TapSounds : public Asset {
public:
    OrderedMap<std::string, AudioClipPlayback> surfaces;  // by the look of the surface
    AudioClipPlayback otherwise;

    void Describe(Fields& fields) override { FIELDS(surfaces, otherwise); }
};

// From this step on, buttons, switches and screens are heard. The sounds stand in content/sounds/things.json5.
StackState InitUiSounds();

}  // namespace dawn
