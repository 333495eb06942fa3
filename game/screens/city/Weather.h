#pragma once

#include "engine/canvas/Graphic.h"
#include "engine/graphics/ParticleSystem.h"
#include "engine/motion/Tween.h"
#include "framework/ui/UIElement.h"
#include "game/scenarios/GameScenarios.h"

// What the player feels of the weather in his city.
namespace dawn {

// A glow along the edges of the screen, with slow waves in it. The middle stays free.
class EdgeGlow : public Graphic {
public:
    EdgeGlow() { takesTaps = false; }
    float strength = 0;  // 0..1
    Color edgeColor, innerColor;

    void Draw(Painter& painter, const Placed& place, Color tint) const override;
};

// The base of what lies behind all panels of the game view.
class WeatherFrame : public UIElement<> {
public:
    void Describe(Fields& fields) override;

protected:
    void OnWake() override;
    void FadeTo(float strength, float seconds = 1.5f);

private:
    std::shared_ptr<EdgeGlow> glow = std::make_shared<EdgeGlow>();
    Tween fading;
};

// Glows more, the hotter the city is.
class HeatFrame : public WeatherFrame, public IHeatEffectController {
public:
    float minTemperatureRatio = 0.5f, maxTemperatureRatio = 1;  // of the generator, where it begins and is strongest
    float formulaPower = 0.5f;
    float transitionTime = 0.5f;

    void ToggleEffect(bool on) override { on ? Show() : Hide(); }
    void Describe(Fields& fields) override;

protected:
    void OnWake() override;
    void OnShow() override;
};

// Lets dust fly by in a sandstorm.
class SandstormUIElement : public WeatherFrame {
public:
    std::shared_ptr<ParticleSystem> dust;
    void Describe(Fields& fields) override;

protected:
    void OnShow() override;

private:
    void SetBlowing(bool isBlowing);
};

// Dust between the houses of a city, for a scene. From far away other clouds do better than from near.
class SandstormParticles : public Behaviour {
public:
    std::vector<Handle<ParticleSystem>> particles, zoomedOutParticles;
    float zoomThreshold = 100;  // the zoom up to which the first ones blow, and beyond which the others do

    void Describe(Fields& fields) override;

protected:
    void OnStart() override;

private:
    void Refresh();
    bool isBlowing = false;
};

// Shows how long the sandstorm still goes on. Scenarios that bring one say themselves what it is.
class CenterEventPanel : public UIElement<> {
public:
    Handle<Label> title, timeText;
    void Describe(Fields& fields) override;

protected:
    void OnShow() override;
};

}  // namespace dawn
