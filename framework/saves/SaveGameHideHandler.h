#pragma once

#include "framework/ui/UIElement.h"

namespace dawn {

// On a screen in which the player does what he must not lose: the game is saved when it hides.
class SaveGameHideHandler : public Behaviour, public IElementHideHandler {
public:
    TransitionMode mode = TransitionMode::Any;

    bool CanHandleHide(TransitionMode hiding) const override { return Includes(mode, hiding); }
    void OnElementHidden(UIElementBase&, TransitionMode) override;
    void Describe(Fields& fields) override;
};

}  // namespace dawn
