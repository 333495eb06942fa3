#pragma once

#include "engine/scene/Behaviour.h"

// Keeps content out of the strip that a notch covers. Each adjusts its rectangle once, when it wakes.
namespace dawn {

struct SafeAreaUtility {
    // The height of that strip, in units of the canvas.
    static int TopOffset();
};

// Fills its parent less the strip.
class SafeAreaRoot : public Behaviour {
    void OnWake() override;
};
// Reaches up into it: for backgrounds.
class SafeAreaExtender : public Behaviour {
    void OnWake() override;
};
// Moves down by it.
class SafeAreaFitter : public Behaviour {
    void OnWake() override;
};

}  // namespace dawn
