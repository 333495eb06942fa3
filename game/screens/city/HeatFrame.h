#pragma once

#include "engine/canvas/Graphic.h"
#include "engine/motion/Tween.h"
#include "framework/ui/UIElement.h"

namespace dawn {

// A glow along the edges of the screen, with slow waves in it. The middle stays free.
class HeatGlow : public Graphic {
public:
    HeatGlow() { takesTaps = false; }
    float strength = 0;  // 0..1

    void Draw(Painter& painter, const Placed& place, Color tint) const override;
};

// Lets the player feel how hot the city is.
class HeatFrame : public UIElement<> {
protected:
    void OnWake() override;
    void OnShow() override;

private:
    Handle<HeatGlow> glow;
    Tween fading;
};

}  // namespace dawn
