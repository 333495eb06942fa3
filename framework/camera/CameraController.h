#pragma once

#include "framework/camera/CameraMovementController.h"
#include "framework/camera/CameraZoomController.h"
#include "framework/core/SequenceSSM.h"

namespace dawn {

class Types;

// The camera through which the player sees the world, as a service while it is on:
//
//     if (auto* camera = ServicesRegistry::Get<ICameraController>()) camera->Movement().FocusOnWorldPoint(home);
class CameraController : public Behaviour {
public:
    // These are found below its object, unless others are set.
    Handle<Camera> camera;
    Handle<CameraMovementController> movementController;
    Handle<CameraZoomController> zoomController;

    dawn::Camera& Camera() const { return *camera; }
    CameraMovementController& Movement() const { return *movementController; }
    CameraZoomController& Zoom() const { return *zoomController; }

    // It is off behind screens that cover everything: nothing is drawn, moved or tapped.
    void TurnOn();
    void TurnOff();
    // Keeps it off as long as the player sees something else instead, whatever opens and closes meanwhile.
    void TurnOffWhile(Lifetime& otherView);
    bool PositionIsVisible(Vector3 worldPosition) const;

    void Describe(Fields& fields) override;

protected:
    void OnWake() override;
    void OnEnable() override;

private:
    int otherViews = 0;
};
using ICameraController = CameraController;

// Something that has a better place to look at than its own.
struct ICameraFocus {
    virtual ~ICameraFocus() = default;
    virtual SceneObject* GetTarget() = 0;
};

// Shows an object to the player, and is completed when the camera has arrived.
class FocusCameraOnGameObjectState : public InterruptibleState {
public:
    struct Settings {
        Vector2 offset;  // on the ground
        bool instantFocus = false;
        float focusSpeed = 100;
        Ease focusEase = Ease::OutQuad;
        bool changeZoom = false, instantZoom = false;
        float targetZoom = 0, zoomSpeed = 100;
        Ease zoomEase = Ease::OutQuad;
        void Describe(Fields& fields);
    };
    FocusCameraOnGameObjectState(Handle<SceneObject> g, Settings settings) : g(std::move(g)), settings(settings) {}

protected:
    void PerformState(IStackStateMachine& machine) override;
    void InterruptAndComplete(IStackStateMachine& machine) override;
    void Cancel(IStackStateMachine& machine) override;
    void CompleteOnStart(IStackStateMachine& machine) override;

private:
    Vector3 FocusPosition() const;
    void WaitFor(const Tween& tween, bool& done, IStackStateMachine& machine);
    void TestCompletion(IStackStateMachine& machine);
    void KillTweens();

    Handle<SceneObject> g;
    Settings settings;
    Tween focusTween, zoomTween;
    bool focused = false, zoomed = false;
};

void RegisterCameras(Types& types);

}  // namespace dawn
