#pragma once

#include "engine/motion/Tween.h"
#include "framework/ui/UIElement.h"

namespace dawn {

// How screens come and go, unless they have handlers of their own: they fade in while they grow a little, and fade away.
// From the moment one is hidden it takes no taps.
class ScreenTransition : public Behaviour, public IElementShowHandler, public IElementHideHandler {
public:
    static constexpr float Duration = 0.2f;

    void OnElementShown(UIElementBase& element, TransitionMode mode) override;
    void OnElementHidden(UIElementBase& element, TransitionMode mode) override;

private:
    Lifetime moving;
};

}  // namespace dawn
