#pragma once

#include "framework/camera/CameraZoomController.h"
#include "framework/core/ServicesRegistry.h"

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

}  // namespace dawn
