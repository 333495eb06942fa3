#include "framework/camera/BesideWindows.h"

#include "engine/base/Fields.h"
#include "engine/canvas/Canvas.h"

namespace dawn {

void WideView::Describe(Fields& fields) { FIELDS(rotation, eye, fieldOfView); }

void WideView::OnWake() {
    Camera* camera = Owner().GetHereOrBelow<Camera>(true);
    if (!camera) return;
    usualRotation = Owner().LocalRotation();
    usualEye = camera->Owner().LocalPosition();
    isUsuallyOrthographic = camera->isOrthographic;
    usualFieldOfView = camera->fieldOfView;
    Screen::Get().FollowShape(UntilDestroyed(), [this, camera](bool isWide) { Look(*camera, isWide); });
}

void WideView::Look(Camera& camera, bool isWide) {
    const bool hasPerspective = isWide && fieldOfView > 0;
    Owner().SetLocalRotation(isWide ? Quaternion::Euler(rotation) : usualRotation);
    camera.Owner().SetLocalPosition(isWide ? eye : usualEye);
    camera.isOrthographic = isUsuallyOrthographic && !hasPerspective;
    camera.fieldOfView = hasPerspective ? fieldOfView : usualFieldOfView;
}

float ZoomBesideSheet(float onPhone) { return Screen::Get().IsWide() ? onPhone * 0.52f : onPhone; }

float FreeShareOfWidth() {
    const Screen& screen = Screen::Get();
    return screen.IsWide() ? screen.FreeArea().width / screen.Size().x : 1;
}

void BesideWindows::Describe(Fields& fields) { FIELDS(isAbove); }

void BesideWindows::LateUpdate() {
    const Screen& screen = Screen::Get();
    const Camera& camera = *Owner().Get<Camera>();
    const Vector3 place = Owner().LocalPosition();
    const Vector2 middle = screen.IsWide() || isAbove ? screen.FreeArea().Center() : Vector2{};
    const float metres = 2 * camera.HalfHeightAt(-place.z) / screen.Size().y;  // in a unit of the canvas
    const Vector2 way = middle * -metres - place.XY();
    if (way.Length() < 0.001f) return;
    const float share = way.Length() < 0.02f ? 1 : Clamp01(Frame::Get().UnscaledStep() * 12);
    Owner().SetLocalPosition({place.x + way.x * share, place.y + way.y * share, place.z});
}

}  // namespace dawn
