#pragma once

#include "engine/base/Enums.h"
#include "engine/reactive/Stream.h"

namespace dawn {

#define TEMPERATURE_MODES(X) X(Celsius, 0) X(Fahrenheit, 1)
NAMED_ENUM(TemperatureMode, int32_t, TEMPERATURE_MODES)

// The unit in which the player reads temperatures. It outlives the program.
class TemperatureSettings {
public:
    static TemperatureMode Mode();
    static void SetMode(TemperatureMode mode);
    // Every choice, also of the unit chosen already.
    static Stream<TemperatureMode> OnModeChanged();
};

}  // namespace dawn
