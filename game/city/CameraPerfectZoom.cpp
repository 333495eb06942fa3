/*
 * Remembers the zoom that the player last chose by pinching, and takes the camera back to it when
 * certain screens have closed. The behaviour keeps targetZoom and offers itself as a service; the
 * handler listens to the UiManager and calls ResetToDefault on it.
 */
#include "game/city/CameraPerfectZoom.h"

#include <algorithm>

#include "engine/base/Fields.h"
#include "engine/input/Input.h"
#include "framework/camera/CameraMovementController.h"
#include "framework/ui/UiManager.h"

namespace dawn {

void CameraPerfectZoomBehaviour::OnWake() {
    zoom = Owner().Get<CameraZoomController>();
    // Without a zoom controller it is not registered, because ResetToDefault uses zoom without
    // checking it.
    if (zoom) ServicesRegistry::Register(UntilDestroyed(), *this);
}

void CameraPerfectZoomBehaviour::OnStart() {
    // A targetZoom of 0 means that none was set, so the camera's own is taken.
    if (zoom && targetZoom == 0) targetZoom = zoom->TargetZoom();
}

void CameraPerfectZoomBehaviour::OnEnable() {
    const Gestures& gestures = Input::Get().gestures;
    // A wheel that scrolls a list chooses no zoom.
    gestures.Pinch().Subscribe(WhileEnabled(), [this](const Gesture& gesture) {
        // One step of the pinch outside the UI is enough for the whole pinch to count.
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

void RestorePerfectZoomHandler::OnElementShown(UIElementBase&, TransitionMode) {
    // Showing the element again drops the old subscriptions, so nothing is handled twice.
    shown.Renew();
    isInScreen = false;
    const auto isOfThem = [this](const Handle<UIElementBase>& screen) {
        return screen && std::ranges::count(screens, screen->Type()) > 0;
    };
    UiManager::Get().OnAfterShow().Where(isOfThem).Subscribe(shown, [this] { isInScreen = true; });
    UiManager::Get().OnAfterHide().Where(isOfThem).Subscribe(shown, [this] {
        // When several of these screens overlap, the zoom waits for the last to close.
        if (std::ranges::any_of(screens, [](UiElementType type) { return UiManager::Get().IsShowing(type); })) return;
        auto* zoom = CameraPerfectZoomBehaviour::Get();
        if (std::exchange(isInScreen, false) && zoom) zoom->ResetToDefault(resetTime);
    });
}

void RestorePerfectZoomHandler::Describe(Fields& fields) {
    Behaviour::Describe(fields);
    FIELD(resetTime, AtLeast(0));
    FIELDS(screens);
}

}  // namespace dawn
