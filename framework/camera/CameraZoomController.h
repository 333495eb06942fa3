#pragma once

#include <string>
#include <vector>

#include "engine/camera/Camera.h"
#include "engine/motion/Tween.h"
#include "engine/reactive/Property.h"

namespace dawn {

class CameraMovementController;

// How much a camera shows; a larger zoom shows more. Pinches may go beyond the default range into the elastic one, and
// spring back when the fingers leave.
class CameraZoomController : public Behaviour {
public:
    float zoomSensitivity = 750;       // pixels of a pinch through the whole elastic range
    Vector2 defaultZoom, elasticZoom;  // from x to y
    float elasticRestoreSpeedMin = 30, elasticRestoreSpeedMax = 60;
    Handle<Camera> cam;                               // below the object, unless another is set
    Handle<CameraMovementController> cameraMovement;  // whose swipes rest during a pinch

    float MinZoom() const { return elasticZoom.x; }
    float MaxZoom() const { return elasticZoom.y; }
    const Property<float>& ZoomReactive() const { return zoom; }
    // Where it stands in the elastic range, from 0 to 1.
    float ZoomReactivePercent() const;
    virtual float CurrentZoom() const = 0;
    // The zoom last asked for, by the player or the game.
    float TargetZoom() const { return targetZoom; }
    // The target before anything in this frame asked for another one.
    float EarlierTargetZoom() const;

    void SetZoom(float value);
    // These go to any zoom, also to one outside the ranges.
    Tween SetZoomDurationBased(float value, float duration, float delay = 0, Ease ease = Ease::OutQuad);
    Tween SetZoomSpeedBased(float value, float zoomSpeed, float delay = 0, Ease ease = Ease::OutQuad);
    // Ignored when the default minimum lies above the maximum.
    void SetBounds(float defaultMin, float defaultMax, float elasticMin, float elasticMax);

    void TurnOn() { SetEnabled(true); }
    void TurnOff() { SetEnabled(false); }

    void Describe(Fields& fields) override;

protected:
    virtual void SetCurrentZoom(float value) = 0;
    void OnWake() override;
    void OnEnable() override;
    void OnDisable() override { OnPinchEnd(); }

private:
    bool IsValid(const Gesture& gesture) const;
    void OnPinch(const Gesture& gesture);
    void OnPinchEnd();
    void ZoomBy(float shareOfRange) { SetZoom(zoom + (MaxZoom() - MinZoom()) * shareOfRange); }
    void Show(float value);
    void SetTarget(float value);

    Property<float> zoom;
    float targetZoom = 0, earlierTarget = 0;
    int64_t targetSetIn = -1;  // the frame in which a zoom was asked for last
    bool wasCameraMovementEnabled = false, isPinched = false;
    Tween zoomTween;
};

// The zoom is half the height that the camera shows.
class OrthographicCameraZoomController : public CameraZoomController {
public:
    float CurrentZoom() const override;

protected:
    void SetCurrentZoom(float value) override;
};

// The zoom is how far the camera is behind its rig.
class PerspectiveCameraZoomController : public CameraZoomController {
public:
    float CurrentZoom() const override;

protected:
    void SetCurrentZoom(float value) override;
};

// Shows other layers from near than from afar. It sits beside a zoom controller.
class CameraCullingMaskSwitcher : public Behaviour {
public:
    struct Entry {
        float zoomThreshold = 0;  // counts below this zoom
        LayerMask layerMask = AllLayers;
        std::vector<std::string> hides;  // layers by their names, in place of the mask
        void Describe(Fields& fields);
    };
    std::vector<Entry> entries;  // the lowest first; the last one counts for all that is left
    Handle<Camera> cam;

    void Describe(Fields& fields) override;

protected:
    void OnStart() override;
};

}  // namespace dawn
