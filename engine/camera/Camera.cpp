/*
 * Turns world points into pixels and pixels into rays, and keeps track of the cameras that are on.
 * Both directions share HalfHeightAt and the aspect, so a ray through a pixel meets the points
 * that are drawn there. The frame owns the list of cameras and the function that takes pictures;
 * OnEnable fills the list, and All filters and sorts a copy of it. The raycaster sends the
 * camera's ray for a pixel into the physics.
 */
#include "engine/camera/Camera.h"

#include <algorithm>

#include "engine/base/Fields.h"
#include "engine/base/Types.h"
#include "engine/frame/Application.h"
#include "engine/scene/World.h"

namespace dawn {

namespace {

struct Cameras {
    std::vector<Handle<Camera>> enabled;
    std::function<void(Camera&, const std::string&)> photographer;
};
Cameras& AllCameras() { return Frame::Get().Own<Cameras>(); }

}  // namespace

void Camera::Describe(Fields& fields) {
    Behaviour::Describe(fields);
    FIELDS(isOrthographic, orthographicSize, fieldOfView, cullingMask, order, target, targetSize, isOutOfFocus);
}

Vector2 Camera::PictureSize() const { return target.empty() ? Application::Get().windowSize.Get() : targetSize; }

float Camera::HalfHeightAt(float ahead) const {
    // With 60 degrees the half angle is 30 and its tangent about 0.577, so 10 ahead half the
    // height is about 5.77.
    const float half = fieldOfView * 0.5f * DegreesToRadians;
    return isOrthographic ? orthographicSize : Sin(half) / Cos(half) * ahead;
}

Vector3 Camera::WorldToViewport(Vector3 point) const {
    const Vector3 seen = Owner().Rotation().Inverse() * (point - Owner().Position());
    const float halfHeight = HalfHeightAt(seen.z);
    // A point level with a perspective camera leaves nothing to divide by and is put in the
    // middle.
    if (halfHeight == 0) return {0.5f, 0.5f, seen.z};
    return {0.5f + seen.x / (2 * halfHeight * Aspect()), 0.5f + seen.y / (2 * halfHeight), seen.z};
}

Vector3 Camera::WorldToScreen(Vector3 point) const {
    const Vector3 place = WorldToViewport(point);
    const Vector2 size = PictureSize();
    return {place.x * size.x, place.y * size.y, place.z};
}

Ray Camera::ViewportRay(Vector2 place) const {
    const Quaternion rotation = Owner().Rotation();
    const Vector3 position = Owner().Position();
    const float halfHeight = HalfHeightAt(1);
    const Vector3 aside{(place.x * 2 - 1) * halfHeight * Aspect(), (place.y * 2 - 1) * halfHeight, 0};
    // Orthographic rays start side by side and run parallel; perspective rays share their start
    // and spread.
    if (isOrthographic) return {position + rotation * aside, rotation * Vector3{0, 0, 1}};
    return {position, (rotation * (aside + Vector3{0, 0, 1})).Normalized()};
}

Ray Camera::ScreenRay(Vector2 pixel) const {
    const Vector2 size = PictureSize();
    return ViewportRay({pixel.x / size.x, pixel.y / size.y});
}

std::optional<Vector3> Camera::GroundPoint(Vector2 pixel, float height) const {
    return MeetPlane(ScreenRay(pixel), height);
}

std::optional<Vector3> MeetPlane(const Ray& ray, float height) {
    if (std::abs(ray.direction.y) < 1e-6f) return {};
    const float distance = (height - ray.origin.y) / ray.direction.y;
    if (distance < 0) return {};
    Vector3 point = ray.At(distance);
    // Rounding may leave the point slightly off the plane, so its height is set exactly.
    point.y = height;
    return point;
}

void Camera::TakePicture(const std::string& picture) {
    if (auto& photographer = AllCameras().photographer) photographer(*this, picture);
}

std::vector<Handle<Camera>> Camera::All() {
    std::vector<Handle<Camera>> cameras = AllCameras().enabled;
    // Empty handles must go before the sort, which reads the order through them. Cameras of equal
    // order stay in the order in which they were enabled.
    std::erase_if(cameras, [](const Handle<Camera>& camera) { return !camera || !camera->IsActiveAndEnabled(); });
    std::ranges::stable_sort(cameras, {}, [](const Handle<Camera>& camera) { return camera->order; });
    return cameras;
}

void Camera::SetPhotographer(std::function<void(Camera&, const std::string&)> photographer) {
    AllCameras().photographer = std::move(photographer);
}

void Camera::OnEnable() {
    AllCameras().enabled.emplace_back(this);
    WhileEnabled().Add(Subscription([this] {
        auto& enabled = AllCameras().enabled;
        std::erase_if(enabled, [this](const Handle<Camera>& camera) { return !camera || camera == this; });
    }));
}

void SceneRaycaster::Describe(Fields& fields) {
    Behaviour::Describe(fields);
    FIELDS(layers, passes);
}

int SceneRaycaster::Order() const {
    const Camera* camera = Owner().Get<Camera>();
    return camera ? camera->order : 0;
}

PointerHit SceneRaycaster::Raycast(Vector2 pixel) {
    const Camera* camera = Owner().Get<Camera>();
    // A camera with a target draws into a picture, so pixels of the window mean nothing to it.
    if (!camera || !camera->IsActiveAndEnabled() || !camera->target.empty()) return {};
    LayerMask touched = layers & camera->cullingMask;
    // A name that stands for layer 3 clears bit 3, which is 8.
    for (const std::string& name : passes) touched &= ~(1u << World::Get().Layer(name));
    auto hit = Physics::Get().Cast(camera->ScreenRay(pixel), INFINITY, touched);
    if (!hit || !hit->collider) return {};
    return {.object = &hit->collider->Owner(), .point = hit->point};
}

void RegisterCamera(Types& types) {
    types.Add<Camera>();
    types.Add<SceneRaycaster>();
}

}  // namespace dawn
