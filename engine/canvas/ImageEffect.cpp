#include "engine/canvas/ImageEffect.h"

#include "engine/base/Fields.h"
#include "engine/canvas/Controls.h"

namespace dawn {

ImageEffectMode ImageEffect::Now() const {
    if (!pressed && !disabled) return mode;
    const auto* control = Owner().GetHereOrAbove<Control>();
    const ControlState state = control ? control->State().Get() : ControlState::Normal;
    if (state == ControlState::Pressed) return pressed.value_or(mode);
    if (state == ControlState::Disabled) return disabled.value_or(mode);
    return mode;
}

void ImageEffect::Describe(Fields& fields) { FIELDS(mode, pressed, disabled); }

}  // namespace dawn
