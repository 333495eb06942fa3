#pragma once

#include "engine/scene/Behaviour.h"

// What depends on the player's screen: most keep content out of the strip that a notch covers. Each adjusts its
// rectangle once, when it wakes.
namespace dawn {

struct SafeAreaUtility {
    // The height of that strip, in units of the canvas.
    static int TopOffset();
};

// Fills its parent less the strip.
class SafeAreaRoot : public Behaviour {
    void OnWake() override;
};
// Reaches up into the strip: for backgrounds.
class SafeAreaExtender : public Behaviour {
    void OnWake() override;
};
// Moves down by the height of the strip.
class SafeAreaFitter : public Behaviour {
    void OnWake() override;
};

// A line that is so many pixels high, however large the canvas is drawn.
class PixelLine : public Behaviour {
public:
    int pixels = 1;
    void Describe(Fields& fields) override;

private:
    void OnWake() override;
};

}  // namespace dawn
