#include "framework/camera/UiActionViewCamera.h"

#include "engine/motion/SceneTweens.h"

namespace dawn {

namespace {
constexpr float DistanceToGround = 50;
}

void UiActionViewCamera::OnStart() { SetCameraPosition(Owner().Position()); }

void UiActionViewCamera::Activate(Vector3 worldPosition, float orthographicSize) {
    if (orthographicSize > 0) View().orthographicSize = orthographicSize;
    FocusOnWorldPoint(worldPosition);
    View().SetEnabled(true);
}

void UiActionViewCamera::Deactivate() { View().SetEnabled(false); }

Vector3 UiActionViewCamera::PositionFor(Vector3 worldPoint) const {
    const Vector3 middle = MeetPlane(View().ViewportRay({0.5f, 0.5f})).value_or(Vector3{});
    const Vector3 position = Owner().Position();
    return {worldPoint.x - middle.x + position.x, position.y, worldPoint.z - middle.z + position.z};
}

void UiActionViewCamera::FocusOnWorldPoint(Vector3 worldPoint) { Owner().SetPosition(PositionFor(worldPoint)); }

void UiActionViewCamera::FocusOnWorldPointAnimated(Vector3 worldPoint, float duration, Callback<void()> onFinished) {
    MoveTo(&Owner(), PositionFor(worldPoint), duration).OnComplete(std::move(onFinished)).Play(UntilDestroyed());
}

Vector3 UiActionViewCamera::SetCameraPosition(Vector3 position) {
    Owner().SetPosition(position);
    if (const auto ground = MeetPlane(View().ViewportRay({0.5f, 0.5f}))) {
        Owner().SetPosition(*ground + (position - *ground).Normalized() * DistanceToGround);
    }
    return Owner().Position();
}

}  // namespace dawn
