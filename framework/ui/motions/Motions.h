#pragma once

#include "engine/canvas/Canvas.h"
#include "engine/motion/Curve.h"
#include "engine/motion/Tween.h"
#include "framework/ui/UIElement.h"

namespace dawn {

// Lets the group appear or vanish.
Tween FadeTo(Handle<CanvasGroup> group, float alpha, float seconds);

// Lets the player hurry a long animation on: from a tap to its end it runs three times as fast.
//
//     accelerator.Setup(spin).Play(showing);
//     accelerator.OnShow(*this);
class TweenAccelerator {
public:
    float speed = 3;

    // The sequence then moves only while an element is shown.
    Sequence& Setup(Sequence& tween);
    void OnShow(UIElementBase& element);
    void OnClick();
    void OnHide();

private:
    Tween running;
    float animationSpeed = 1;
};

// An ornament that grows and shrinks, turns, sways or changes colour for as long as it can be seen.
class LoopingMotion : public Behaviour {
public:
    float scale = 1;  // to which it grows
    float turn = 0;   // in degrees; a whole one goes round and round
    Vector2 offset;
    Gradient gradient;   // to which that of its GradientTint goes, key by key
    float duration = 3;  // one way
    Ease ease = Ease::Linear;

    void Describe(Fields& fields) override;

protected:
    void OnEnable() override;
    void OnDisable() override;

private:
    void Put(float share);

    Vector3 homePosition, homeScale;
    Gradient homeGradient;
    Quaternion homeRotation;
};

}  // namespace dawn
