#include "framework/camera/CameraZoomController.h"

#include <algorithm>
#include <utility>

#include "engine/base/Fields.h"
#include "engine/scene/World.h"
#include "framework/camera/CameraMovementController.h"
#include "framework/core/MathHelper.h"

namespace dawn {

void CameraZoomController::Describe(Fields& fields) {
    Behaviour::Describe(fields);
    FIELDS(zoomSensitivity, defaultZoom, elasticZoom, elasticRestoreSpeedMin, elasticRestoreSpeedMax, cam,
           cameraMovement);
}

void CameraZoomController::OnWake() {
    if (!cam) cam = Owner().GetHereOrBelow<Camera>(true);
    if (!cameraMovement) cameraMovement = Owner().GetHereOrAbove<CameraMovementController>();
    zoom = CurrentZoom();
    targetZoom = Clamp(zoom, MinZoom(), MaxZoom());
}

float CameraZoomController::ZoomReactivePercent() const {
    return MaxZoom() == MinZoom() ? 0 : Clamp01(Remap(zoom, MinZoom(), MaxZoom(), 0, 1));
}

void CameraZoomController::Show(float value) {
    SetCurrentZoom(value);
    zoom = CurrentZoom();
}

float CameraZoomController::EarlierTargetZoom() const {
    return targetSetIn == Frame::Get().Number() ? earlierTarget : targetZoom;
}

void CameraZoomController::SetTarget(float value) {
    earlierTarget = EarlierTargetZoom();
    targetSetIn = Frame::Get().Number();
    targetZoom = value;
}

void CameraZoomController::SetZoom(float value) {
    SetTarget(Clamp(value, MinZoom(), MaxZoom()));
    Show(targetZoom);
}

Tween CameraZoomController::SetZoomDurationBased(float value, float duration, float delay, Ease ease) {
    SetTarget(value);
    zoomTween.Kill();
    zoomTween = To([this] { return CurrentZoom(); }, [this](float now) { Show(now); }, value, duration);
    zoomTween.SetEase(ease).SetDelay(std::max(delay, 0.0f)).Play(UntilDestroyed());
    return zoomTween;
}

Tween CameraZoomController::SetZoomSpeedBased(float value, float zoomSpeed, float delay, Ease ease) {
    return SetZoomDurationBased(Clamp(value, MinZoom(), MaxZoom()), std::abs(value - zoom) / zoomSpeed, delay, ease);
}

void CameraZoomController::SetBounds(float defaultMin, float defaultMax, float elasticMin, float elasticMax) {
    if (defaultMin > defaultMax) return;
    defaultZoom = {defaultMin, defaultMax};
    elasticZoom = {std::min(defaultMin, elasticMin), std::max(defaultMax, elasticMax)};
    SetZoom(zoom);
}

// ---- pinches ----

void CameraZoomController::OnEnable() {
    const Gestures& gestures = Input::Get().gestures;
    gestures.Pinch().Subscribe(WhileEnabled(), [this](const Gesture& gesture) { OnPinch(gesture); });
    gestures.PinchIn().Subscribe(WhileEnabled(), [this](const Gesture& gesture) {
        if (IsValid(gesture)) ZoomBy(gesture.pinch / zoomSensitivity);
    });
    gestures.PinchOut().Subscribe(WhileEnabled(), [this](const Gesture& gesture) {
        if (IsValid(gesture)) ZoomBy(-gesture.pinch / zoomSensitivity);
    });
    gestures.PinchEnd().Subscribe(WhileEnabled(), [this] { OnPinchEnd(); });
}

bool CameraZoomController::IsValid(const Gesture& gesture) const { return !gesture.isOverUI && !IsInputRestricted(); }

void CameraZoomController::OnPinch(const Gesture& gesture) {
    if (!IsValid(gesture)) return;
    isPinched = true;
    if (!cameraMovement || !cameraMovement->ListeningEvents()) return;
    zoomTween.Kill();
    wasCameraMovementEnabled = true;
    cameraMovement->StopHandlingInput();
}

void CameraZoomController::OnPinchEnd() {
    if (std::exchange(wasCameraMovementEnabled, false) && cameraMovement) cameraMovement->StartHandlingInput();
    // Whoever scrolls a list has nothing to do with how near the game has gone to something.
    if (!std::exchange(isPinched, false)) return;
    if (CurrentZoom() < defaultZoom.x) SetZoomSpeedBased(defaultZoom.x, elasticRestoreSpeedMin);
    else if (CurrentZoom() > defaultZoom.y) SetZoomSpeedBased(defaultZoom.y, elasticRestoreSpeedMax);
}

// ---- the two kinds ----

float OrthographicCameraZoomController::CurrentZoom() const { return cam ? cam->orthographicSize : 0; }
void OrthographicCameraZoomController::SetCurrentZoom(float value) {
    if (cam) cam->orthographicSize = value;
}

float PerspectiveCameraZoomController::CurrentZoom() const { return cam ? -cam->Owner().LocalPosition().z : 0; }
void PerspectiveCameraZoomController::SetCurrentZoom(float value) {
    if (!cam) return;
    const Vector3 position = cam->Owner().LocalPosition();
    cam->Owner().SetLocalPosition({position.x, position.y, -value});
}

// ---- layers ----

void CameraCullingMaskSwitcher::Entry::Describe(Fields& fields) { FIELDS(zoomThreshold, layerMask, hides); }

void CameraCullingMaskSwitcher::Describe(Fields& fields) {
    Behaviour::Describe(fields);
    FIELDS(entries, cam);
}

void CameraCullingMaskSwitcher::OnStart() {
    CameraZoomController* controller = Owner().Get<CameraZoomController>();
    if (!controller) return;
    if (!cam) cam = controller->cam;
    for (Entry& entry : entries) {
        for (const std::string& name : entry.hides) entry.layerMask &= ~(1u << World::Get().Layer(name));
    }
    controller->ZoomReactive().Subscribe(UntilDestroyed(), [this](float zoom) {
        if (entries.empty() || !cam) return;
        auto entry = std::ranges::find_if(entries, [zoom](const Entry& e) { return e.zoomThreshold > zoom; });
        cam->cullingMask = entry == entries.end() ? entries.back().layerMask : entry->layerMask;
    });
}

}  // namespace dawn
