#include "framework/camera/CameraMovementController.h"

#include <algorithm>

#include "engine/base/Fields.h"
#include "engine/frame/Application.h"
#include "engine/motion/SceneTweens.h"
#include "framework/camera/BesideWindows.h"
#include "framework/core/ServicesRegistry.h"
#include "framework/input/InputController.h"

namespace dawn {

bool IsInputRestricted() {
    const InputController* input = ServicesRegistry::Get<InputController>();
    return input && input->RestrictedMode();
}

// ---- bounds ----

Vector3 CameraClamp::ClampedPosition() const { return CalculateClampedPosition(Owner().Position(), CurrentZoom()); }

void OrthographicCameraClamp::SetBounds(SceneObject* leftBottom, SceneObject* rightTop) {
    leftBottomBound = leftBottom;
    rightTopBound = rightTop;
}

float OrthographicCameraClamp::CurrentZoom() const {
    const Camera* camera = Owner().GetHereOrBelow<Camera>(true);
    return camera ? camera->orthographicSize : 0;
}

Vector3 OrthographicCameraClamp::CalculateClampedPosition(Vector3 desired, float targetZoom) const {
    const Camera* camera = Owner().GetHereOrBelow<Camera>(true);
    if (!camera || !leftBottomBound || !rightTopBound) return desired;
    // Seen from above, turned like the camera.
    const Vector3 angles = Owner().Rotation().EulerAngles();
    const Quaternion turn = Quaternion::Euler({0, angles.y, 0});
    const Vector3 position = turn.Inverse() * desired;
    const Vector3 low = turn.Inverse() * leftBottomBound->Position(), high = turn.Inverse() * rightTopBound->Position();
    const float halfWidth = targetZoom * camera->Aspect() * FreeShareOfWidth();
    const float halfDepth = targetZoom / std::abs(Sin(angles.x * DegreesToRadians));

    Vector3 clamped = position;
    if (position.x - halfWidth < low.x) clamped.x = low.x + halfWidth;
    if (position.x + halfWidth > high.x) clamped.x = high.x - halfWidth;
    if (position.z - halfDepth < low.z) clamped.z = low.z + halfDepth;
    if (position.z + halfDepth > high.z) clamped.z = high.z - halfDepth;
    return clamped == position ? desired : turn * clamped;
}

void PerspectiveCameraClamp::SetBounds(SceneObject* leftBottom, SceneObject* rightTop) {
    const bool isWrong =
        leftBottom && rightTop &&
        (leftBottom->Position().x > rightTop->Position().x || leftBottom->Position().z > rightTop->Position().z);
    leftBottomBound = isWrong ? nullptr : leftBottom;
    rightTopBound = isWrong ? nullptr : rightTop;
}

Vector3 PerspectiveCameraClamp::CalculateClampedPosition(Vector3 desired, float) const {
    if (!leftBottomBound || !rightTopBound) return desired;
    const Vector3 low = leftBottomBound->Position(), high = rightTopBound->Position();
    return {std::min(std::max(desired.x, low.x), high.x), desired.y, std::min(std::max(desired.z, low.z), high.z)};
}

// ---- the rig ----

void CameraMovementController::Describe(Fields& fields) {
    Behaviour::Describe(fields);
    FIELDS(moveSpeed);
    FIELD(inertiaFadeSpeed, AtLeast(0.1));
    FIELDS(axis, currentCamera, leftBottomBound, rightTopBound, cameraClamp);
}

void CameraMovementController::OnWake() {
    if (!currentCamera) currentCamera = Owner().GetHereOrBelow<Camera>(true);
    if (!cameraClamp) cameraClamp = Owner().Get<CameraClamp>();
    if (currentCamera) cameraDirection = (Owner().Position() - currentCamera->Owner().Position()).Normalized();
    sinOfPitch = Sin(Owner().Rotation().EulerAngles().x * DegreesToRadians);
    targetPosition = Owner().Position();
    if (cameraClamp) cameraClamp->SetBounds(leftBottomBound.Get(), rightTopBound.Get());

    InputController* input = ServicesRegistry::Get<InputController>();
    if (!input) return StartHandlingInput();
    input->RestrictedMode().Subscribe(UntilDestroyed(), [this](bool restricted) {
        if (!restricted) return StartHandlingInput();
        StopHandlingInput();
        lastSwipeStartOk = false;
        StopMovement();
    });
}

void CameraMovementController::StartHandlingInput() {
    if (listeningEvents || IsInputRestricted()) return;
    listeningEvents = true;
    const Gestures& gestures = Input::Get().gestures;
    gestures.SwipeStart().Subscribe(swipes, [this](const Gesture& gesture) { OnSwipeStart(gesture); });
    gestures.Swipe().Subscribe(swipes, [this](const Gesture& gesture) { OnSwipe(gesture); });
    gestures.SwipeEnd().Subscribe(swipes, [this] {
        hasMoved &= status == Status::Swipe;
        status = Status::Inertia;
    });
}

void CameraMovementController::StopHandlingInput() {
    listeningEvents = false;
    swipes.Renew();
}

void CameraMovementController::OnSwipeStart(const Gesture& gesture) {
    if (!currentCamera) return;
    lastSwipeStartOk = !gesture.isOverUI;
    if (!lastSwipeStartOk) return;
    targetPosition = Owner().Position();
    status = Status::Swipe;
    lastFinger = gesture.start;
    OnSwipe(gesture);
}

void CameraMovementController::OnSwipe(const Gesture& gesture) {
    if (!lastSwipeStartOk || !currentCamera || gesture.fingers > 1) return;
    // What was under the finger stays there.
    const auto from = currentCamera->GroundPoint(lastFinger), to = currentCamera->GroundPoint(gesture.position);
    lastFinger = gesture.position;
    if (!from || !to) return;
    Vector3 delta = *to - *from;
    if (axis == CameraAxis::VERTICAL) delta.x = 0;
    targetPosition = targetPosition - delta;
    hasMoved = true;
}

void CameraMovementController::LockOnElement(SceneObject& element) {
    elementLockedOn = &element;
    isLocked = true;
}

void CameraMovementController::Unlock() {
    elementLockedOn = nullptr;
    isLocked = false;
}

void CameraMovementController::Update() {
    hasMoved &= !isLocked;
    if (elementLockedOn) return FocusOnWorldPoint(elementLockedOn->Position());
    if (isLocked) return;
    constexpr float Slowest = 3;  // units a second
    const Vector3 position = Owner().Position();
    const float step = Frame::Get().Step();
    if (step <= 0) return;
    // A short swipe may be over before the rig has followed it.
    if (status == Status::Swipe || (status == Status::Inertia && hasMoved)) {
        const Vector3 move = (targetPosition - position) * Clamp01(moveSpeed * step);
        Owner().SetPosition(position + move);
        velocity = move / step;
        hasMoved = false;
    } else if (status == Status::Inertia) {
        const float left = std::exp(-inertiaFadeSpeed * step);
        Owner().SetPosition(position + velocity * ((1 - left) / inertiaFadeSpeed));
        velocity = velocity * left;
        if (velocity.Length() < Slowest) StopMovement();
    }
}

void CameraMovementController::LateUpdate() {
    // A tween is on its way to a place that is inside already.
    if (focusTween.IsActive() || !cameraClamp) return;
    const Vector3 clamped = cameraClamp->ClampedPosition();
    if ((clamped - Owner().Position()).SquaredLength() >= 9.9999994e-11f) FocusOnWorldPoint(clamped);
}

void CameraMovementController::SetBounds(SceneObject* leftBottom, SceneObject* rightTop) {
    leftBottomBound = leftBottom;
    rightTopBound = rightTop;
    if (cameraClamp) cameraClamp->SetBounds(leftBottom, rightTop);
}

void CameraMovementController::StopMovement() {
    status = Status::None;
    velocity = {};
    hasMoved = false;
}

// ---- focus ----

// A raised thing is seen in front of the ground that lies farther behind: that ground is where the rig must be.
Vector3 CameraMovementController::ProjectedWorldPosition(Vector3 point) const {
    if (!currentCamera || !currentCamera->isOrthographic || sinOfPitch == 0) return point;
    return point + cameraDirection * (point.y / sinOfPitch);
}

Vector3 CameraMovementController::AdjustedWorldPoint(Vector3 point) const {
    if (!currentCamera || !currentCamera->isOrthographic) return point;
    const Vector3 projected = ProjectedWorldPosition(point);
    return cameraClamp ? cameraClamp->CalculateClampedPosition(projected, currentCamera->orthographicSize) : projected;
}

Vector3 CameraMovementController::AdjustedWorldPoint(Vector3 point, Vector2 screenCenterPosition,
                                                     float targetOrthographicSize) const {
    const float cosOfPitch = std::sqrt(1 - sinOfPitch * sinOfPitch);
    if (currentCamera && currentCamera->isOrthographic && sinOfPitch != 0 && cosOfPitch != 0) {
        const float place = screenCenterPosition.y / currentCamera->PictureSize().y;
        point.y += (0.5f - place) * targetOrthographicSize * 2 / cosOfPitch;
        point = ProjectedWorldPosition(point);
    }
    return cameraClamp ? cameraClamp->CalculateClampedPosition(point, targetOrthographicSize) : point;
}

void CameraMovementController::FocusOnWorldPoint(Vector3 worldPosition) {
    Owner().SetPosition(ProjectedWorldPosition(worldPosition));
}

void CameraMovementController::FocusOnWorldPoint(Vector3 worldPosition, float maxDistanceDelta) {
    const Vector3 way = ProjectedWorldPosition(worldPosition) - Owner().Position();
    const float length = way.Length();
    const float share = length <= maxDistanceDelta ? 1 : maxDistanceDelta / length;
    Owner().SetPosition(Owner().Position() + way * share);
}

void CameraMovementController::FocusOnWorldPoint(Vector3 worldPosition, Vector2 screenCenterPosition,
                                                 float targetOrthographicSize) {
    Owner().SetPosition(AdjustedWorldPoint(worldPosition, screenCenterPosition, targetOrthographicSize));
}

Tween CameraMovementController::FocusOnAdjusted(Vector3 target, float duration, Ease ease) {
    focusTween.Kill();
    following.Renew();
    focusTween = MoveTo(&Owner(), target, duration);
    focusTween.SetEase(ease).Play(UntilDestroyed());
    return focusTween;
}

Tween CameraMovementController::FocusDurationBased(Vector3 focusPosition, float duration, Ease ease) {
    return FocusOnAdjusted(AdjustedWorldPoint(focusPosition), duration, ease);
}

Tween CameraMovementController::FocusDurationBased(Vector3 focusPosition, float duration, Vector2 screenCenterPosition,
                                                   float targetOrthographicSize, Ease ease) {
    return FocusOnAdjusted(AdjustedWorldPoint(focusPosition, screenCenterPosition, targetOrthographicSize), duration,
                           ease);
}

Tween CameraMovementController::FocusSpeedBased(Vector3 focusPosition, float focusSpeed, Ease ease) {
    const Vector3 target = AdjustedWorldPoint(focusPosition);
    return FocusOnAdjusted(target, Distance(Owner().Position(), target) / focusSpeed, ease);
}

Tween CameraMovementController::FocusSpeedBased(Vector3 focusPosition, float focusSpeed, Vector2 screenCenterPosition,
                                                float targetOrthographicSize, Ease ease) {
    const Vector3 target = AdjustedWorldPoint(focusPosition, screenCenterPosition, targetOrthographicSize);
    return FocusOnAdjusted(target, Distance(Owner().Position(), target) / focusSpeed, ease);
}

Tween CameraMovementController::RotateDurationBased(Vector3 angles, float duration) {
    rotateTween.Kill();
    rotateTween = RotateTo(&Owner(), angles, duration);
    rotateTween.SetEase(Ease::OutQuad).Play(UntilDestroyed());
    return rotateTween;
}

void CameraMovementController::FocusEveryFrame(Callback<Vector3()> positionFunc, float maxDistanceDelta) {
    StopFocusEveryFrame();
    Frame::Get().On(FrameStep::Late).Subscribe(following, [this, positionFunc, maxDistanceDelta] {
        if (maxDistanceDelta < 0) FocusOnWorldPoint(positionFunc());
        else FocusOnWorldPoint(positionFunc(), maxDistanceDelta * Frame::Get().Step());
    });
}

void CameraMovementController::StopFocusEveryFrame() {
    following.Renew();
    focusTween.Kill();
}

}  // namespace dawn
