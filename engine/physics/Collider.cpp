/*
 * Turns the colliders' settings into shapes in the world, made anew at each call from where the
 * object is now. Enabling and disabling enters them in Physics and takes them out.
 */
#include "engine/physics/Collider.h"

#include <algorithm>

#include "engine/base/Fields.h"
#include "engine/base/Types.h"
#include "engine/physics/Physics.h"

namespace dawn {

namespace {
// A mirrored object has a negative scale, which would give negative sizes.
Vector3 Grown(const SceneObject& object) {
    const Vector3 scale = object.WorldScale();
    return {std::abs(scale.x), std::abs(scale.y), std::abs(scale.z)};
}
}  // namespace

void Collider::Describe(Fields& fields) { FIELDS(center, isTrigger, isStill, exitOnLoss); }

void Collider::OnEnable() { Physics::Get().Add(*this); }
void Collider::OnDisable() { Physics::Get().Remove(*this); }

void BoxCollider::Describe(Fields& fields) {
    Collider::Describe(fields);
    FIELDS(size);
}

Shape BoxCollider::InWorld() const {
    const Vector3 scale = Grown(Owner());
    return Shape::Box(Owner().ToWorld(center), Owner().Rotation(),
                      Vector3{size.x * scale.x, size.y * scale.y, size.z * scale.z} * 0.5f);
}

void SphereCollider::Describe(Fields& fields) {
    Collider::Describe(fields);
    FIELDS(radius);
}

Shape SphereCollider::InWorld() const {
    const Vector3 scale = Grown(Owner());
    // A ball can't be stretched, so the largest scale counts: radius 0.5 at scale (1, 2, 3) gives
    // 1.5.
    return Shape::Ball(Owner().ToWorld(center), radius * std::max({scale.x, scale.y, scale.z}));
}

void CapsuleCollider::Describe(Fields& fields) {
    Collider::Describe(fields);
    FIELDS(radius, height);
}

Shape CapsuleCollider::InWorld() const {
    const Vector3 scale = Grown(Owner());
    const float wide = radius * std::max(scale.x, scale.z);
    // From the middle to the centre of a round end: height 2 and radius 0.5 give 0.5. If too wide
    // for its height, it becomes a ball.
    const Vector3 up = Owner().Rotation() * Vector3{0, std::max(0.0f, height * scale.y / 2 - wide), 0};
    const Vector3 middle = Owner().ToWorld(center);
    return Shape::Capsule(middle - up, middle + up, wide);
}

void RegisterPhysics(Types& types) {
    types.Add<BoxCollider>();
    types.Add<SphereCollider>();
    types.Add<CapsuleCollider>();
    types.Add<Body>();
}

}  // namespace dawn
