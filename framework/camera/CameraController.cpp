#include "framework/camera/CameraController.h"

#include "engine/base/Fields.h"
#include "engine/base/Log.h"
#include "engine/base/Types.h"
#include "framework/camera/BesideWindows.h"
#include "framework/camera/CameraTargets.h"
#include "framework/camera/UiActionViewCamera.h"
#include "framework/core/ServicesRegistry.h"

namespace dawn {

void CameraController::Describe(Fields& fields) {
    Behaviour::Describe(fields);
    FIELDS(camera, movementController, zoomController);
}

void CameraController::OnWake() {
    if (!camera) camera = Owner().GetHereOrBelow<dawn::Camera>(true);
    if (!movementController) movementController = Owner().GetHereOrBelow<CameraMovementController>(true);
    if (!zoomController) zoomController = Owner().GetHereOrBelow<CameraZoomController>(true);
    if (!camera || !movementController || !zoomController) {
        throw InvalidOperation("a CameraController needs a camera with movement and zoom below it");
    }
}

void CameraController::OnEnable() { ServicesRegistry::Register<ICameraController>(WhileEnabled(), *this); }

void CameraController::TurnOn() {
    if (otherViews > 0) return;
    Zoom().TurnOn();
    Movement().Unlock();
    if (auto* raycaster = camera->Owner().Get<SceneRaycaster>()) raycaster->SetEnabled(true);
    camera->SetEnabled(true);
}

void CameraController::TurnOff() {
    camera->SetEnabled(false);
    if (auto* raycaster = camera->Owner().Get<SceneRaycaster>()) raycaster->SetEnabled(false);
    Movement().Lock();
    Zoom().TurnOff();
}

void CameraController::TurnOffWhile(Lifetime& otherView) {
    ++otherViews;
    TurnOff();
    otherView.Add(Subscription([self = Handle(this)] {
        if (self && --self->otherViews == 0) self->TurnOn();
    }));
}

bool CameraController::PositionIsVisible(Vector3 worldPosition) const {
    const Vector3 place = camera->WorldToViewport(worldPosition);
    return place.x >= 0 && place.x <= 1 && place.y >= 0 && place.y <= 1;
}

// ---- showing an object ----

void FocusCameraOnGameObjectState::Settings::Describe(Fields& fields) {
    FIELDS(offset, instantFocus, focusSpeed, focusEase, changeZoom, instantZoom, targetZoom, zoomSpeed, zoomEase);
}

Vector3 FocusCameraOnGameObjectState::FocusPosition() const {
    return g->Position() + Vector3{settings.offset.x, 0, settings.offset.y};
}

void FocusCameraOnGameObjectState::PerformState(IStackStateMachine& machine) {
    if (ICameraFocus* focus = g ? g->Get<ICameraFocus>() : nullptr) g = focus->GetTarget();
    ICameraController* camera = ServicesRegistry::Get<ICameraController>();
    if (!g || !camera) {
        LogError(g ? "there is no camera to show the object with"
                   : "Не передан объект, на котором нужно сфокусироваться");
        return machine.StateFailed(*this);
    }
    camera->Movement().StopFocusEveryFrame();
    camera->Movement().StopMovement();
    if (settings.instantFocus) {
        camera->Movement().FocusOnWorldPoint(FocusPosition());
        focused = true;
    } else {
        // Whoever is far up sees too much of the land to stand at its edge, and will see less.
        const float zoom = settings.changeZoom ? settings.targetZoom : camera->Camera().orthographicSize;
        focusTween = camera->Movement().FocusSpeedBased(
            FocusPosition(), settings.focusSpeed, camera->Camera().PictureSize() * 0.5f, zoom, settings.focusEase);
        WaitFor(focusTween, focused, machine);
    }
    if (!settings.changeZoom) {
        zoomed = true;
    } else if (settings.instantZoom) {
        camera->Zoom().SetZoom(settings.targetZoom);
        zoomed = true;
    } else {
        zoomTween = camera->Zoom().SetZoomSpeedBased(settings.targetZoom, settings.zoomSpeed, 0, settings.zoomEase);
        WaitFor(zoomTween, zoomed, machine);
    }
    TestCompletion(machine);
}

void FocusCameraOnGameObjectState::WaitFor(const Tween& tween, bool& done, IStackStateMachine& machine) {
    Tween(tween).SetTime(TimeKind::Unscaled).OnEnded([this, &done, &machine] {
        done = true;
        TestCompletion(machine);
    });
    running.Add(Subscription([watched = Tween(tween)]() mutable { watched.OnEnded({}); }));
}

void FocusCameraOnGameObjectState::TestCompletion(IStackStateMachine& machine) {
    if (focused && zoomed) return machine.StateCompleted(*this);
    // It stays there until the zoom has followed, unless somebody else has sent it on: the player, who taps a building.
    ICameraController* camera = ServicesRegistry::Get<ICameraController>();
    if (!camera || !(focusTween.IsComplete() || (focused && settings.instantFocus))) return;
    Frame::Get().On(FrameStep::Late).Subscribe(running, [place = camera->Movement().Owner().Position()] {
        if (auto* now = ServicesRegistry::Get<ICameraController>()) now->Movement().FocusOnWorldPoint(place);
    });
}

// Kills them without a word: their ends would complete the state.
void FocusCameraOnGameObjectState::KillTweens() {
    focusTween.OnEnded({}).Kill();
    zoomTween.OnEnded({}).Kill();
    if (auto* camera = ServicesRegistry::Get<ICameraController>()) camera->Movement().StopFocusEveryFrame();
}

void FocusCameraOnGameObjectState::InterruptAndComplete(IStackStateMachine& machine) {
    KillTweens();
    ICameraController* camera = ServicesRegistry::Get<ICameraController>();
    if (g && camera) camera->Movement().FocusOnWorldPoint(g->Position());
    machine.StateCompleted(*this);
}

void FocusCameraOnGameObjectState::Cancel(IStackStateMachine& machine) {
    KillTweens();
    machine.StateFailed(*this);
}

void FocusCameraOnGameObjectState::CompleteOnStart(IStackStateMachine& machine) {
    ICameraController* camera = ServicesRegistry::Get<ICameraController>();
    if (g && camera) camera->Movement().FocusOnWorldPoint(FocusPosition());
    machine.StateCompleted(*this);
}

void RegisterCameras(Types& types) {
    types.Add<OrthographicCameraClamp>();
    types.Add<PerspectiveCameraClamp>();
    types.Add<CameraMovementController>();
    types.Add<OrthographicCameraZoomController>();
    types.Add<PerspectiveCameraZoomController>();
    types.Add<CameraCullingMaskSwitcher>();
    types.Add<CameraController>();
    types.Add<CameraTargetsController>();
    types.Add<CameraTarget>();
    types.Add<BesideWindows>();
    types.Add<WideView>();
    types.Add<UiActionViewCamera>();
}

}  // namespace dawn
