/*
 * Lets the camera and designers' animations follow a screen as it comes and goes. Showing a screen
 * either schedules the camera's turning off, notes the player's zoom, or starts a show animation;
 * hiding it undoes that or plays the opposite one. The zoom handlers share one record kept by the
 * frame, so several open screens agree on a single zoom to go back to. Without a camera service
 * the camera parts do nothing.
 */
#include "framework/presentation/ShowHideHandlers.h"

#include <algorithm>
#include <cmath>

#include "engine/base/Fields.h"
#include "framework/camera/CameraController.h"
#include "framework/core/ServicesRegistry.h"

namespace dawn {

void CameraToggleShowHideHandler::OnElementShown(UIElementBase&, TransitionMode) {
    turningOff.Renew();
    // The camera is looked up when the delay is over, not now, as it may have gone by then.
    Frame::Get().After(turningOff, turnOffDelay, [] {
        if (auto* camera = ServicesRegistry::Get<ICameraController>()) camera->TurnOff();
    });
}

void CameraToggleShowHideHandler::OnElementHidden(UIElementBase&, TransitionMode) {
    // Without this, a screen hidden sooner than turnOffDelay after it was shown would still have
    // the camera turned off behind it.
    turningOff.Renew();
    if (auto* camera = ServicesRegistry::Get<ICameraController>()) camera->TurnOn();
}

namespace {
// Shared by the handlers of all screens. The value holds from the first screen that shows until
// the last one hides.
struct PlayersZoom {
    float value = 0;
    std::vector<Handle<RestoreZoomHideHandler>> changedBy;  // screens that show
    double isBackAt = 0;                                    // it is on its way until then
};
}  // namespace

void RestoreZoomHideHandler::OnElementShown(UIElementBase&, TransitionMode) {
    const auto* camera = ServicesRegistry::Get<ICameraController>();
    auto& players = Frame::Get().Own<PlayersZoom>();
    // Screens destroyed without being hidden would otherwise keep the list from ever being empty,
    // and no new zoom would be noted.
    std::erase_if(players.changedBy, [](const auto& screen) { return !screen; });
    // The screen has gone nearer by now, and the camera may still have been on its way to where the player wants it.
    if (camera && players.changedBy.empty() && Frame::Get().GameTime() >= players.isBackAt)
        players.value = camera->Zoom().EarlierTargetZoom();
    // Added after the test above, which has to see whether another screen was there before this
    // one.
    players.changedBy.emplace_back(this);
}

void RestoreZoomHideHandler::OnElementHidden(UIElementBase&, TransitionMode) {
    auto* camera = ServicesRegistry::Get<ICameraController>();
    auto& players = Frame::Get().Own<PlayersZoom>();
    std::erase_if(players.changedBy, [this](const auto& screen) { return !screen || screen == this; });
    // While another screen still shows, the zoom stays; the last to hide gives it back.
    if (!camera || !players.changedBy.empty()) return;
    // At a fixed speed the time follows from the way: from zoom 300 back to 100 with zoomSpeed 100
    // takes 2 seconds.
    const float way = std::abs(camera->Zoom().CurrentZoom() - players.value),
                time = durationMode ? duration : way / zoomSpeed;
    camera->Zoom().SetZoomDurationBased(players.value, time, restoreDelay);
    // A screen shown before this moment keeps the old value rather than a zoom caught halfway.
    // Hidden at 10 with no delay and a duration of 0.3, that is until 10.3.
    players.isBackAt = Frame::Get().GameTime() + static_cast<double>(restoreDelay + time);
}

bool TweenConstructorShowHideHandler::Fits(const std::vector<Transition>& transitions, TransitionMode mode) {
    return std::ranges::any_of(transitions, [mode](const Transition& t) { return Includes(t.mode, mode); });
}

// Stops the opposite direction first, so that a hide animation under way doesn't work against the
// show animation. If several fit the mode, the one furthest down the list is played; if none fits,
// nothing starts.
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
