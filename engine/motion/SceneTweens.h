#pragma once

#include "engine/motion/Path.h"
#include "engine/motion/Tween.h"
#include "engine/scene/RectTransform.h"
#include "engine/scene/SceneObject.h"

// Tweens of scene objects. They begin where the object is when they first move, and end with it.
//
//     MoveLocalTo(door, {0, 0, 2}, 0.5f).Play(WhileEnabled());
namespace dawn {

Tween MoveTo(Handle<SceneObject> object, Vector3 position, float seconds);
Tween MoveLocalTo(Handle<SceneObject> object, Vector3 position, float seconds);
Tween ScaleTo(Handle<SceneObject> object, Vector3 scale, float seconds);
inline Tween ScaleTo(Handle<SceneObject> object, float scale, float seconds) {
    return ScaleTo(object, {scale, scale, scale}, seconds);
}

// These turn by the shortest way. Angles are in degrees.
Tween RotateTo(Handle<SceneObject> object, Vector3 angles, float seconds);
Tween RotateLocalTo(Handle<SceneObject> object, Vector3 angles, float seconds);
// Turns through the whole difference of each angle, more than once around if need be.
Tween SpinLocalTo(Handle<SceneObject> object, Vector3 angles, float seconds);
// Turns by these angles beyond the present ones, about the object's own axes.
Tween SpinLocalBy(Handle<SceneObject> object, Vector3 angles, float seconds);

// Moves along a smooth curve from where it is when this is called, at an even speed. With a look-ahead it faces the
// place which lies that share of the path before it.
Tween MoveThrough(Handle<SceneObject> object, std::vector<Vector3> points, float seconds, float lookAhead = 0);

// These two swing about the object's size or its place, and end there.
Tween PunchScale(Handle<SceneObject> object, Vector3 by, float seconds, int vibrato = 10, float elasticity = 1);
Tween ShakePosition(Handle<SceneObject> object, Vector3 by, float seconds, int vibrato = 10, float randomness = 90,
                    bool fadeOut = true);

// These are for objects on a canvas: RectTo(panel, &RectTransform::anchoredPosition, {0, 100}, 0.2f)
Tween RectTo(Handle<SceneObject> object, Vector2 RectTransform::* value, Vector2 end, float seconds);
Tween OffsetMinTo(Handle<SceneObject> object, Vector2 offset, float seconds);
Tween OffsetMaxTo(Handle<SceneObject> object, Vector2 offset, float seconds);

}  // namespace dawn
