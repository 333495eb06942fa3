/*
 * Finds where places in the world fall in a camera's picture. Look or LookAhead takes over the
 * camera's place and zoom, and See uses them afterwards.
 */
#include "player/paint/Eye.h"

#include <algorithm>

#include "engine/camera/Camera.h"
#include "engine/scene/SceneObject.h"

namespace dawn {

void Eye::Look(const Camera& camera, Vector2 pictureSize, float pixelsPerMetre) {
    Look(camera, camera.Owner().Position(), camera.orthographicSize, pictureSize, pixelsPerMetre);
}

void Eye::LookAhead(const Camera& camera, Vector2 pictureSize) {
    // Only for a camera whose `next` is set.
    Look(camera, camera.Owner().Position() + camera.next->way, camera.next->orthographicSize, pictureSize, 0);
}

void Eye::Look(const Camera& camera, Vector3 place, float orthographicSize, Vector2 pictureSize, float pixelsPerMetre) {
    const Quaternion rotation = camera.Owner().Rotation();
    eye = place;
    isOrthographic = camera.isOrthographic;
    size = pictureSize;
    const float half = camera.fieldOfView / 2 * DegreesToRadians;
    // Half the height over half of what is seen: 720 pixels and an orthographic size of 5 give 72
    // pixels a metre.
    focus = size.y / 2 / (isOrthographic ? orthographicSize : Sin(half) / Cos(half));
    // Nearly the same zoom counts as the same, so that tiles and pictures fit each other.
    const float scale = !isOrthographic ? 20 : pixelsPerMetre > 0 ? pixelsPerMetre : std::round(focus * 64) / 64;
    view = {rotation * Vector3{1, 0, 0}, rotation * Vector3{0, 1, 0}, rotation * Vector3{0, 0, 1}, scale};
    const Vector2 shift = isOrthographic ? view.Project(eye) : Vector2{};
    // Whole pixels, so that a moving camera shifts the picture without blurring it.
    origin = {std::round(size.x / 2 - shift.x), std::round(size.y / 2 - shift.y)};
}

Eye::Spot Eye::See(Vector3 place) const {
    if (isOrthographic) return {view.Project(place) + origin, view.scale};
    const Vector3 from = place - eye;
    // The least distance keeps places beside or behind the eye from dividing by zero or turning
    // over.
    const float scale = focus / std::max(Dot(from, view.forward), 0.1f);
    return {origin + Vector2{Dot(from, view.right), -Dot(from, view.up)} * scale, scale};
}

}  // namespace dawn
