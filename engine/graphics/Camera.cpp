/*
 * Turns points of the world into places on the picture, and such places back into rays, from the
 * pose of the owning object. Both ways share HalfHeightAt and PixelSize and must keep matching
 * formulas to stay inverse. The screen versions only scale by the pixel size and leave the rest to
 * the viewport ones.
 */
#include "engine/graphics/Camera.h"

#include "engine/base/Fields.h"

namespace dawn {

Vector2 Camera::PixelSize() const { return target.empty() ? Display::Get().pixels : targetSize; }

float Camera::HalfHeightAt(float distance) const {
    if (isOrthographic) return orthographicSize;
    // With 60 degrees the tangent of the half is 0.577, so 10 units away the view reaches 5.77 up
    // and down.
    const float half = fieldOfView / 2 * DegreesToRadians;
    return distance * Sin(half) / Cos(half);
}

Vector3 Camera::ToViewport(Vector3 world) const {
    const Vector3 seen = Owner().Rotation().Inverse() * (world - Owner().Position());
    const Vector2 size = PixelSize();
    // Points beside or behind the camera count as barely before it, which avoids dividing by zero
    // or mirroring them. The returned z keeps its sign.
    const float high = HalfHeightAt(isOrthographic ? 1 : std::max(seen.z, 1e-4f));
    const float wide = high * size.x / size.y;
    return {0.5f + seen.x / wide / 2, 0.5f + seen.y / high / 2, seen.z};
}

Vector3 Camera::ToScreen(Vector3 world) const {
    const Vector3 point = ToViewport(world);
    const Vector2 size = PixelSize();
    return {point.x * size.x, point.y * size.y, point.z};
}

Ray Camera::ViewportRay(Vector2 point) const {
    const Vector2 size = PixelSize();
    const float high = HalfHeightAt(1);
    const Vector3 aside{(point.x * 2 - 1) * high * size.x / size.y, (point.y * 2 - 1) * high, 0};
    const Quaternion rotation = Owner().Rotation();
    if (isOrthographic) return {Owner().Position() + rotation * aside, rotation * Vector3{0, 0, 1}};
    return {Owner().Position(), (rotation * (aside + Vector3{0, 0, 1})).Normalized()};
}

Ray Camera::ScreenRay(Vector2 point) const {
    const Vector2 size = PixelSize();
    return ViewportRay({point.x / size.x, point.y / size.y});
}

std::optional<Vector3> Camera::GroundUnder(Vector2 screenPoint, float height) const {
    const Ray ray = ScreenRay(screenPoint);
    // A nearly level ray would divide by almost zero.
    if (std::abs(ray.direction.y) < 1e-5f) return std::nullopt;
    // From height 10 with a direction of -0.5, the ground at 0 is 20 along the ray. A negative
    // distance lies behind its origin.
    const float distance = (height - ray.origin.y) / ray.direction.y;
    return distance < 0 ? std::nullopt : std::optional(ray.At(distance));
}

void Camera::Describe(Fields& fields) {
    fields.Add("isOrthographic", isOrthographic);
    fields.Add("orthographicSize", orthographicSize, AtLeast(0.01));
    fields.Add("fieldOfView", fieldOfView, Between(1, 179));
    fields.Add("cullingMask", cullingMask);
    fields.Add("order", order);
    fields.Add("target", target);
    fields.Add("targetSize", targetSize);
}

}  // namespace dawn
