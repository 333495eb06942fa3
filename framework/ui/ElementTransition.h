#pragma once

#include "engine/motion/Ease.h"
#include "framework/ui/UIElement.h"

namespace dawn {

// How an element comes and goes. Screens fade unless their layout says something else:
//
//     { class: "ElementTransition", offset: [0, -600], duration: 0.4, ease: "OutBack" }   // slides in from below
//
// From the moment it is hidden it takes no taps; then it vanishes.
class ElementTransition : public Behaviour, public IElementShowHandler, public IElementHideHandler {
public:
    // What it is like while it is away.
    float alpha = 0, scale = 1;
    Vector2 offset;
    float duration = 0.2f, delay = 0;
    Ease ease = Ease::OutQuad;

    void OnElementShown(UIElementBase& element, TransitionMode mode) override;
    void OnElementHidden(UIElementBase& element, TransitionMode mode) override;
    void Describe(Fields& fields) override;

private:
    void MoveTo(float end, TransitionMode mode);
    void Put(float now);

    float presence = 0;  // 1: there
    std::optional<Vector2> home;
    Lifetime moving;
};

}  // namespace dawn
