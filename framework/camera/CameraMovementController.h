#pragma once

#include "engine/camera/Camera.h"
#include "engine/motion/Tween.h"

namespace dawn {

// Keeps a camera's view inside a rectangle on the ground, given by markers at its near left and far right corners.
// Without both it does nothing. Where the view is larger than the rectangle, the far right corner counts.
class CameraClamp : public Behaviour {
public:
    virtual void SetBounds(SceneObject* leftBottom, SceneObject* rightTop) = 0;
    virtual Vector3 CalculateClampedPosition(Vector3 desired, float targetZoom) const = 0;
    // Where the object itself ought to be.
    Vector3 ClampedPosition() const;

protected:
    virtual float CurrentZoom() const { return 0; }
    Handle<SceneObject> leftBottomBound, rightTopBound;
};

// For a camera that looks straight or turned: the sides of the view are the sides of the rectangle.
class OrthographicCameraClamp : public CameraClamp {
public:
    void SetBounds(SceneObject* leftBottom, SceneObject* rightTop) override;
    Vector3 CalculateClampedPosition(Vector3 desired, float targetZoom) const override;

protected:
    float CurrentZoom() const override;
};

// Keeps to a rectangle along the world's axes. Corners in the wrong order switch it off.
class PerspectiveCameraClamp : public CameraClamp {
public:
    void SetBounds(SceneObject* leftBottom, SceneObject* rightTop) override;
    Vector3 CalculateClampedPosition(Vector3 desired, float targetZoom) const override;
};

#define CAMERA_AXES(X) X(BOTH, 0) X(HORIZONTAL, 1) X(VERTICAL, 2)
NAMED_ENUM(CameraAxis, int32_t, CAMERA_AXES)

// Moves a camera over the ground. It sits on the rig: an object at the place that the camera, hanging below it, looks
// at. The player swipes the ground along; the game sends the rig wherever it likes. Tweens play already when they are
// given back, and may still get another ease, clock or callback.
class CameraMovementController : public Behaviour, public IUpdated, public ILateUpdated {
public:
    float moveSpeed = 15, inertiaFadeSpeed = 5;
    CameraAxis axis = CameraAxis::BOTH;
    Handle<Camera> currentCamera;  // below the rig, unless another is set
    Handle<SceneObject> leftBottomBound, rightTopBound;
    Handle<CameraClamp> cameraClamp;  // on the rig, unless another is set

    // Nobody moves a locked camera, but the game.
    void Lock() { isLocked = true; }
    // Keeps the camera on something that moves.
    void LockOnElement(SceneObject& element);
    void Unlock();
    bool IsLocked() const { return isLocked; }

    void SetBounds(SceneObject* leftBottom, SceneObject* rightTop);

    // Goes there at once. With a distance, at most that far on the way.
    void FocusOnWorldPoint(Vector3 worldPosition);
    void FocusOnWorldPoint(Vector3 worldPosition, float maxDistanceDelta);
    Tween FocusDurationBased(Vector3 focusPosition, float duration, Ease ease = Ease::OutQuad);
    Tween FocusSpeedBased(Vector3 focusPosition, float focusSpeed, Ease ease = Ease::OutQuad);
    // The same, with the point at a height of the screen other than its middle, once the zoom is what it is going to
    // be.
    void FocusOnWorldPoint(Vector3 worldPosition, Vector2 screenCenterPosition, float targetOrthographicSize);
    Tween FocusDurationBased(Vector3 focusPosition, float duration, Vector2 screenCenterPosition,
                             float targetOrthographicSize, Ease ease = Ease::OutQuad);
    Tween FocusSpeedBased(Vector3 focusPosition, float focusSpeed, Vector2 screenCenterPosition,
                          float targetOrthographicSize, Ease ease = Ease::OutQuad);

    // Turns by the shortest way.
    Tween RotateDurationBased(Vector3 angles, float duration);

    // Follows a point that moves, with a limit in units a second unless that is negative.
    void FocusEveryFrame(Callback<Vector3()> positionFunc, float maxDistanceDelta = -1);
    void StopFocusEveryFrame();
    // Ends the gliding after a swipe, and the swipe.
    void StopMovement();

    // Lets swipes move the camera. They don't while two fingers zoom, and a tutorial may forbid them.
    void StartHandlingInput();
    void StopHandlingInput();
    bool ListeningEvents() const { return listeningEvents; }

    void Update() override;
    void LateUpdate() override;
    void Describe(Fields& fields) override;

protected:
    void OnWake() override;
    void OnDisable() override { following.Renew(); }

private:
    enum class Status { None, Swipe, Inertia };

    void OnSwipeStart(const Gesture& gesture);
    void OnSwipe(const Gesture& gesture);
    Vector3 ProjectedWorldPosition(Vector3 point) const;
    Vector3 AdjustedWorldPoint(Vector3 point) const;
    Vector3 AdjustedWorldPoint(Vector3 point, Vector2 screenCenterPosition, float targetOrthographicSize) const;
    Tween FocusOnAdjusted(Vector3 target, float duration, Ease ease);

    Status status = Status::None;
    Vector2 lastFinger;
    Vector3 targetPosition, velocity;
    bool hasMoved = false;    // the finger, since the rig followed it
    Vector3 cameraDirection;  // from the camera to the rig
    float sinOfPitch = 1;
    Handle<SceneObject> elementLockedOn;
    bool listeningEvents = false, lastSwipeStartOk = false, isLocked = false;
    Lifetime swipes, following;
    Tween focusTween, rotateTween;
};

// Tutorials take the camera out of the player's hands.
bool IsInputRestricted();

}  // namespace dawn
