#include "game/city/CameraPerfectZoom.h"

#include "engine/input/Input.h"
#include "framework/camera/CameraMovementController.h"

namespace dawn {

void CameraPerfectZoomBehaviour::OnWake() {
    zoom = Owner().Get<CameraZoomController>();
    if (zoom) ServicesRegistry::Register(UntilDestroyed(), *this);
}

void CameraPerfectZoomBehaviour::OnStart() {
    if (zoom && targetZoom == 0) targetZoom = zoom->TargetZoom();
}

void CameraPerfectZoomBehaviour::OnEnable() {
    const Gestures& gestures = Input::Get().gestures;
    // A wheel that scrolls a list chooses no zoom.
    gestures.Pinch().Subscribe(WhileEnabled(), [this](const Gesture& gesture) {
        isPinched |= zoom && zoom->IsEnabled() && !gesture.isOverUI && !IsInputRestricted();
    });
    gestures.PinchEnd().Subscribe(WhileEnabled(), [this] {
        if (std::exchange(isPinched, false) && zoom)
            SetDefault(Clamp(zoom->TargetZoom(), zoom->defaultZoom.x, zoom->defaultZoom.y));
    });
}

void CameraPerfectZoomBehaviour::SetDefault(float value) { targetZoom = value; }

Tween CameraPerfectZoomBehaviour::ResetToDefault(float resetTime) {
    return zoom->SetZoomDurationBased(targetZoom, resetTime);
}

}  // namespace dawn
