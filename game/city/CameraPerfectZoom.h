#pragma once

#include "framework/camera/CameraZoomController.h"
#include "framework/core/ServicesRegistry.h"
#include "framework/ui/UIElement.h"

namespace dawn {

// Keeps the zoom that the player has chosen, to go back to it when the story has shown him something. It sits beside
// the zoom controller of a city's camera.
class CameraPerfectZoomBehaviour : public Behaviour {
public:
    static CameraPerfectZoomBehaviour* Get() { return ServicesRegistry::Get<CameraPerfectZoomBehaviour>(); }

    void SetDefault(float value);
    Tween ResetToDefault(float resetTime);

protected:
    void OnWake() override;
    void OnStart() override;
    void OnEnable() override;

private:
    Handle<CameraZoomController> zoom;
    float targetZoom = 0;
    bool isPinched = false;
};

// On an element that stays, such as the game view: goes back to that zoom when the last of some screens has closed.
class RestorePerfectZoomHandler : public Behaviour, public IElementShowHandler, public IElementHideHandler {
public:
    float resetTime = 0.3f;
    std::vector<UiElementType> screens;

    void OnElementShown(UIElementBase&, TransitionMode) override;
    void OnElementHidden(UIElementBase&, TransitionMode) override { shown.Renew(); }
    void Describe(Fields& fields) override;

private:
    Lifetime shown;
    bool isInScreen = false;
};

}  // namespace dawn
