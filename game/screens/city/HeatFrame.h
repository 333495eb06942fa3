#pragma once

#include "engine/canvas/Graphic.h"
#include "engine/motion/Tween.h"
#include "framework/ui/UIElement.h"
#include "game/scenarios/GameScenarios.h"

namespace dawn {

// A glow along the edges of the screen, with slow waves in it. The middle stays free.
class HeatGlow : public Graphic {
public:
    HeatGlow() { takesTaps = false; }
    float strength = 0;  // 0..1

    void Draw(Painter& painter, const Placed& place, Color tint) const override;
};

// Lets the player feel how hot the city is.
class HeatFrame : public UIElement<>, public IHeatEffectController {
public:
    float minTemperatureRatio = 0.5f, maxTemperatureRatio = 1;  // of the generator, where it begins and is strongest
    float formulaPower = 0.5f;
    float transitionTime = 0.5f;

    void ToggleEffect(bool on) override { on ? Show() : Hide(); }
    void Describe(Fields& fields) override;

protected:
    void OnWake() override;
    void OnShow() override;

private:
    Handle<HeatGlow> glow;
    Tween fading;
};

}  // namespace dawn
