/*
 * Makes tweens that read and write the place, size and rotation of scene objects. The functions
 * hand a getter and a setter to To, Punch or Shake and set the object as the target. Access pairs
 * the two calls for a property, so that Moving and Turning can serve several. Rotations and paths
 * do not tween their value itself but a share from 0 to 1, from which the setter works out the
 * value.
 */
#include "engine/motion/SceneTweens.h"

namespace dawn {

namespace {

// The tween asks whether the object is there before it calls these.
template <class Value>
struct Access {
    // Plain function pointers: the lambdas below capture nothing, so they convert to these and the
    // pairs can be constants.
    Value (*get)(const SceneObject&);
    void (*set)(SceneObject&, Value);
};

constexpr Access<Vector3> position{[](const SceneObject& o) { return o.Position(); },
                                   [](SceneObject& o, Vector3 v) { o.SetPosition(v); }};
constexpr Access<Vector3> localPosition{[](const SceneObject& o) { return o.LocalPosition(); },
                                        [](SceneObject& o, Vector3 v) { o.SetLocalPosition(v); }};
constexpr Access<Vector3> localScale{[](const SceneObject& o) { return o.LocalScale(); },
                                     [](SceneObject& o, Vector3 v) { o.SetLocalScale(v); }};
constexpr Access<Quaternion> rotation{[](const SceneObject& o) { return o.Rotation(); },
                                      [](SceneObject& o, Quaternion v) { o.SetRotation(v); }};
constexpr Access<Quaternion> localRotation{[](const SceneObject& o) { return o.LocalRotation(); },
                                           [](SceneObject& o, Quaternion v) { o.SetLocalRotation(v); }};

auto Getter(const Handle<SceneObject>& object, const Access<Vector3>& access) {
    // Captures copies of the handle and the pointer, because the tween calls this after the
    // references here are gone.
    return [object, get = access.get] { return get(*object); };
}
auto Setter(const Handle<SceneObject>& object, const Access<Vector3>& access) {
    return [object, set = access.set](Vector3 value) { set(*object, value); };
}

Tween Moving(const Handle<SceneObject>& object, const Access<Vector3>& access, Vector3 end, float seconds) {
    // The getter and setter use the object without a check of their own, so the target has to be
    // the same object.
    return To(Getter(object, access), Setter(object, access), end, seconds).SetTarget(object);
}

// The rotation at each share of the way, made from the one it had at first.
template <class RotationAt>
Tween Turning(const Handle<SceneObject>& object, const Access<Quaternion>& access, float seconds,
              RotationAt rotationAt) {
    // Both lambdas share this one rotation: the getter fills it and the setter reads it. A
    // separate copy in each would leave the setter with the default.
    auto first = std::make_shared<Quaternion>();
    // The comma stores the rotation on the side and gives 0 as the share to begin with. The getter
    // therefore has to run before the setter.
    return To([=, get = access.get] { return *first = get(*object), 0.0f; },
              [=, set = access.set](float share) { set(*object, rotationAt(*first, share)); }, 1, seconds)
        .SetTarget(object);
}

}  // namespace

Tween MoveTo(Handle<SceneObject> object, Vector3 end, float seconds) { return Moving(object, position, end, seconds); }
Tween MoveLocalTo(Handle<SceneObject> object, Vector3 end, float seconds) {
    return Moving(object, localPosition, end, seconds);
}
Tween ScaleTo(Handle<SceneObject> object, Vector3 scale, float seconds) {
    return Moving(object, localScale, scale, seconds);
}

Tween RotateTo(Handle<SceneObject> object, Vector3 angles, float seconds) {
    // The end is worked out once, when the tween is made. Each step blends from the first rotation
    // and not from the last step, so rounding does not add up.
    return Turning(object, rotation, seconds, [end = Quaternion::Euler(angles)](Quaternion first, float share) {
        return Slerp(first, end, share);
    });
}
Tween RotateLocalTo(Handle<SceneObject> object, Vector3 angles, float seconds) {
    return Turning(object, localRotation, seconds, [end = Quaternion::Euler(angles)](Quaternion first, float share) {
        return Slerp(first, end, share);
    });
}
Tween SpinLocalTo(Handle<SceneObject> object, Vector3 angles, float seconds) {
    return Turning(object, localRotation, seconds, [angles](Quaternion first, float share) {
        // Blends each angle as a plain number: from 0 to 720, a quarter of the way is 180. Slerp
        // would see no difference between those two ends.
        const Vector3 from = first.EulerAngles();
        return Quaternion::Euler(from + (angles - from) * share);
    });
}
Tween SpinLocalBy(Handle<SceneObject> object, Vector3 angles, float seconds) {
    // The angles are scaled before they become a rotation, so half of 360 is 180 and not nothing.
    // Multiplying on the right turns about the object's own axes.
    return Turning(object, localRotation, seconds,
                   [angles](Quaternion first, float share) { return first * Quaternion::Euler(angles * share); });
}

Tween MoveThrough(Handle<SceneObject> object, std::vector<Vector3> points, float seconds, float lookAhead) {
    // The curve is fixed here, from the present place. If the object is moved before the tween
    // starts, it returns to this curve at the first step.
    if (object) points.insert(points.begin(), object->Position());
    return To([] { return 0.0f; },
              [=, path = Path::Through(points)](float share) {
                  const Vector3 place = path.PointAt(share * path.Length());
                  object->SetPosition(place);
                  if (lookAhead <= 0) return;
                  // PointAt stops at the last corner, so with a look-ahead of 0.1 the object faces
                  // the end from a share of 0.9 onwards.
                  const Vector3 ahead = path.PointAt((share + lookAhead) * path.Length()) - place;
                  // At the end both places are the same and give no direction, so the object keeps
                  // its last rotation.
                  if (ahead != Vector3{}) object->SetRotation(Quaternion::LookRotation(ahead));
              },
              1, seconds)
        .SetTarget(object);
}

Tween PunchScale(Handle<SceneObject> object, Vector3 by, float seconds, int vibrato, float elasticity) {
    return Punch(Getter(object, localScale), Setter(object, localScale), by, seconds, vibrato, elasticity)
        .SetTarget(object);
}
Tween ShakePosition(Handle<SceneObject> object, Vector3 by, float seconds, int vibrato, float randomness,
                    bool fadeOut) {
    // Swings the place in the world, whereas PunchScale works on the local size.
    return Shake(Getter(object, position), Setter(object, position), by, seconds, vibrato, randomness, fadeOut)
        .SetTarget(object);
}

Tween RectTo(Handle<SceneObject> object, Vector2 RectTransform::* value, Vector2 end, float seconds) {
    // Asks for the rect anew at each read and write, so the tween holds no reference to it between
    // steps. The pointer to member lets one function serve each Vector2 field.
    return To([=] { return object->MakeRect().*value; }, [=](Vector2 now) { object->MakeRect().*value = now; }, end,
              seconds)
        .SetTarget(object);
}
Tween OffsetMinTo(Handle<SceneObject> object, Vector2 offset, float seconds) {
    // The offsets are reached through calls and are not fields, so RectTo cannot take them.
    return To([=] { return object->MakeRect().OffsetMin(); },
              [=](Vector2 now) { object->MakeRect().SetOffsetMin(now); }, offset, seconds)
        .SetTarget(object);
}
Tween OffsetMaxTo(Handle<SceneObject> object, Vector2 offset, float seconds) {
    return To([=] { return object->MakeRect().OffsetMax(); },
              [=](Vector2 now) { object->MakeRect().SetOffsetMax(now); }, offset, seconds)
        .SetTarget(object);
}

}  // namespace dawn
