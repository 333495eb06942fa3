#pragma once

#include "engine/canvas/Graphic.h"
#include "engine/motion/Tween.h"
#include "framework/assets/SpriteLoader.h"
#include "framework/presentation/Effects.h"
#include "framework/ui/values/ProgressBar.h"

// What most of the game's effects are made of: a picture, a number, a colour, a progress.
namespace dawn {

// Shows an amount, such as "+12.3K" or "-5".
class NumberEffectHandler : public VisualEffectHandler {
public:
    ContextProperty type = ContextProperty::BigNumber;  // or Number
    Handle<Label> text;
    bool asDelta = false;

    void OnPlay(const IContext& context) override;
    void Describe(Fields& fields) override;
};

// A bar that stands where the context's number says, from 0 to 1.
class FillImageProgressBarEffectHandler : public VisualEffectHandler {
public:
    Handle<ProgressBar> progress;

    void OnPlay(const IContext& context) override;
    void Describe(Fields& fields) override;
};

class SpriteEffectHandler : public VisualEffectHandler {
public:
    Handle<Image> image;

    void OnPlay(const IContext& context) override;
    void OnRelease() override;
    void Describe(Fields& fields) override;

private:
    SpriteLoader spriteLoader;
};

class GraphicColorEffectHandler : public VisualEffectHandler {
public:
    Handle<Graphic> target;

    void OnPlay(const IContext& context) override;
    void Describe(Fields& fields) override;
};

// Covers what it is shown over, in as many seconds as the context says.
class FadeOutEffectHandler : public VisualEffectHandler {
public:
    Handle<Graphic> target;
    Color targetColor = Color::Black();

    void OnPlay(const IContext& context) override;
    void OnRelease() override { tween.Kill(); }
    void Describe(Fields& fields) override;

private:
    Tween tween;
};

// Fills an image as far as something has got. The context has it as a ProgressSource.
using ProgressSource = Callback<float()>;
class ProgressEffectHandler : public VisualEffectHandler, public IUpdated {
public:
    Handle<Image> image;

    void OnPlay(const IContext& context) override;
    void OnRelease() override { progress = nullptr; }
    void Update() override;
    void Describe(Fields& fields) override;

private:
    ProgressSource progress;
};

}  // namespace dawn
