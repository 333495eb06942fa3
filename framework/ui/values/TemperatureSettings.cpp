/*
 * Keeps the chosen temperature unit in the device's settings and tells subscribers of each choice
 * through one shared subject.
 */
#include "framework/ui/values/TemperatureSettings.h"

#include "engine/system/Device.h"

namespace dawn {

namespace {
constexpr const char* modeKey = "TemperatureMode";

const Subject<TemperatureMode>& Choices() {
    static const Subject<TemperatureMode> choices;
    return choices;
}
}  // namespace

TemperatureMode TemperatureSettings::Mode() {
    // Fahrenheit is the default where nothing is stored.
    return static_cast<TemperatureMode>(
        Device::Get().settings.Get(modeKey, static_cast<int>(TemperatureMode::Fahrenheit)));
}

void TemperatureSettings::SetMode(TemperatureMode mode) {
    Device::Get().settings.Set(modeKey, static_cast<int>(mode));
    // Comes after the store, so that a listener that asks Mode() gets the new unit.
    Choices().Emit(mode);
}

Stream<TemperatureMode> TemperatureSettings::OnModeChanged() { return Choices().Stream(); }

}  // namespace dawn
