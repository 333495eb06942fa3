#include "framework/presentation/ShowHideHandlers.h"

#include <algorithm>

#include "engine/base/Fields.h"
#include "framework/camera/CameraController.h"
#include "framework/core/ServicesRegistry.h"

namespace dawn {

void CameraToggleShowHideHandler::OnElementShown(UIElementBase&, TransitionMode) {
    turningOff.Renew();
    Frame::Get().After(turningOff, turnOffDelay, [] {
        if (auto* camera = ServicesRegistry::Get<ICameraController>()) camera->TurnOff();
    });
}

void CameraToggleShowHideHandler::OnElementHidden(UIElementBase&, TransitionMode) {
    turningOff.Renew();
    if (auto* camera = ServicesRegistry::Get<ICameraController>()) camera->TurnOn();
}

void RestoreZoomHideHandler::OnElementShown(UIElementBase&, TransitionMode) {
    if (auto* camera = ServicesRegistry::Get<ICameraController>()) targetZoom = camera->Zoom().CurrentZoom();
}

void RestoreZoomHideHandler::OnElementHidden(UIElementBase&, TransitionMode) {
    auto* camera = ServicesRegistry::Get<ICameraController>();
    if (!camera) return;
    if (durationMode) camera->Zoom().SetZoomDurationBased(targetZoom, duration, restoreDelay);
    else camera->Zoom().SetZoomSpeedBased(targetZoom, zoomSpeed, restoreDelay);
}

bool TweenConstructorShowHideHandler::Fits(const std::vector<Transition>& transitions, TransitionMode mode) {
    return std::ranges::any_of(transitions, [mode](const Transition& t) { return Includes(t.mode, mode); });
}

void TweenConstructorShowHideHandler::Play(std::vector<Transition>& played, const std::vector<Transition>& others,
                                           TransitionMode mode) {
    for (const Transition& transition : others) transition.tweenConstructor.Interrupt();
    Transition* last = nullptr;
    for (Transition& transition : played) {
        if (Includes(transition.mode, mode)) last = &transition;
        else transition.tweenConstructor.Interrupt();
    }
    if (last) last->tweenConstructor.GetTween().Restart(UntilDestroyed());
}

// ---- fields ----

void CameraToggleShowHideHandler::Describe(Fields& fields) {
    Behaviour::Describe(fields);
    FIELDS(turnOffDelay);
}
void RestoreZoomHideHandler::Describe(Fields& fields) {
    Behaviour::Describe(fields);
    FIELDS(durationMode, zoomSpeed, duration, restoreDelay);
}
void TweenConstructorShowHideHandler::Transition::Describe(Fields& fields) { FIELDS(mode, tweenConstructor); }
void TweenConstructorShowHideHandler::Describe(Fields& fields) {
    Behaviour::Describe(fields);
    FIELDS(showTransitions, hideTransitions);
}

}  // namespace dawn
