/*
 * Keeps a body's speeds and turns them into movement. While enabled it is in the list of Physics,
 * which calls Move at the start of a step and then changes the speeds through AddImpulse where
 * bodies touch.
 */
#include "engine/physics/Body.h"

#include "engine/base/Fields.h"
#include "engine/physics/Physics.h"

namespace dawn {

void Body::Describe(Fields& fields) {
    FIELD(mass, AtLeast(0.001));
    FIELDS(useGravity, freezeRotation, bounce, friction, velocity);
}

void Body::OnEnable() { Physics::Get().bodies.emplace_back(this); }
void Body::OnDisable() {
    std::erase(Physics::Get().bodies, this);
    velocity = angularVelocity = {};
}

// A solid ball's: mass 1 and size 0.5 give 0.1.
float Body::Inertia() const { return 0.4f * mass * size * size; }

Vector3 Body::VelocityAt(Vector3 point) const { return velocity + Cross(angularVelocity, point - Owner().Position()); }

void Body::AddImpulse(Vector3 impulse, Vector3 point) {
    AddImpulse(impulse);
    if (!freezeRotation) angularVelocity += Cross(point - Owner().Position(), impulse) / Inertia();
}

void Body::Move(float seconds) {
    // Speed changes before position, so this step already falls with it.
    if (useGravity) velocity += Gravity * seconds;
    if (velocity != Vector3{}) Owner().SetPosition(Owner().Position() + velocity * seconds);
    angularVelocity = angularVelocity * (1 - 0.5f * seconds);  // the air
    // Also keeps the division below away from zero.
    if (const float speed = angularVelocity.Length(); speed > 1e-4f) {
        const Quaternion turn = Quaternion::AngleAxis(speed * seconds * RadiansToDegrees, angularVelocity / speed);
        Owner().SetRotation((turn * Owner().Rotation()).Normalized());
    }
}

}  // namespace dawn
