#pragma once

#include "engine/input/Handlers.h"
#include "framework/presentation/Effects.h"
#include "framework/ui/UIElement.h"

namespace dawn {

// All of the screen, behind the controls: tells where the finger is for as long as it is down, in shares of the screen.
class PointerControlArea : public UIElement<>, public IPointerDownHandler, public IPointerUpHandler {
public:
    OverlayEffectInfo controlTip;  // shows how it is done, until the first touch

    Stream<Vector2> OnMove() const { return onMove.Stream(); }

    void OnPointerDown(PointerEvent&) override;
    void OnPointerUp(PointerEvent&) override { pressed.Renew(); }
    void Describe(Fields& fields) override;

protected:
    void OnWake() override;
    void OnShow() override;
    void OnHide() override;

private:
    Subject<Vector2> onMove;
    EffectInstance<OverlayEffectInfo> instance;
    Lifetime pressed;
};

}  // namespace dawn
