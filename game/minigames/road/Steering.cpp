/*
 * Turns the player's input into motion of the truck and the camera, and holds two behaviours that
 * pull bodies. Input becomes a normalized place, which curves turn into a point around the
 * reactor; the physics step then changes the body's velocity towards it and leaves the position to
 * the physics. The truck first finds the ground under the finger, and its trailer swings from how
 * far the body has moved sideways. The camera derives its view, distance and turn from one
 * normalized value.
 */
#include "game/minigames/road/Steering.h"

#include <cmath>

#include "engine/base/Fields.h"
#include "engine/canvas/Canvas.h"
#include "engine/frame/Application.h"
#include "framework/core/ServicesRegistry.h"
#include "game/minigames/MiniGameScene.h"

namespace dawn {

// The curves give offsets from the reactor's own object, not from the driven body, so the goal
// doesn't run away as the body moves.
Vector3 RigidbodyInputReactor::GetPosition(Vector2 n) const {
    return Owner().Position() + Vector3{inputXToPositionXCurve.At(n.x), 0, inputYToPositionZCurve.At(n.y)};
}

void RigidbodyInputReactor::OnWake() { target->Owner().SetPosition(GetPosition({0.5f, 0.5f})); }

// Stretches the part of the input between the thresholds to 0..1: with thresholds 0.2 and 0.8, an
// input of 0.35 becomes 0.25.
void RigidbodyInputReactor::OnMove(Vector2 input) {
    targetNormalizedPosition = {ShareBetween(inputXThreshold.x, inputXThreshold.y, input.x),
                                ShareBetween(inputYThreshold.x, inputYThreshold.y, input.y)};
}

void RigidbodyInputReactor::PhysicsUpdate() {
    if (!target) return;
    const Vector3 way = (GetPosition(targetNormalizedPosition) - target->Owner().Position()).Normalized();
    // A negative dot product means that the body moves more than 90 degrees away from its goal. It
    // then gets the stronger acceleration, by default 40 in place of 20, to turn round sooner.
    const bool isTurning = Dot(target->velocity.Normalized(), way) < 0;
    target->velocity = MoveTowards(target->velocity, way * maxSpeed,
                                   (isTurning ? stoppingAcceleration : acceleration) * Frame::PhysicsStep);
}

void RigidbodyInputReactor::Describe(Fields& fields) {
    FIELD(target, Required());
    FIELDS(inputXToPositionXCurve, inputYToPositionZCurve, maxSpeed, acceleration, stoppingAcceleration,
           inputXThreshold, inputYThreshold);
}

// ---- the truck ----

void TruckRigidbodyInputReactor::OnWake() {
    // Puts the body in its starting place, so lastPosition must be taken afterwards; else the
    // first LateUpdate would swing the trailer by that jump.
    RigidbodyInputReactor::OnWake();
    lastPosition = target->Owner().Position();
}

void TruckRigidbodyInputReactor::OnMove(Vector2 input) {
    const auto* eye = ServicesRegistry::Get<MiniGameDedicatedCameraBehaviour>();
    const Vector2 size = Application::Get().windowSize;
    const std::optional<Vector3> ground =
        eye ? eye->Camera().GroundPoint({input.x * size.x, input.y * size.y}) : std::nullopt;
    if (ground) GoTo(*ground);  // else it looks into the sky
}

// Works back from a ground point to the shares that GetPosition takes. With a base x of 0 and a
// curve from -4 to 4, a ground x of 2 gives 0.75. The ends of the curve alone are used, so the way
// back is exact just for a straight curve.
void TruckRigidbodyInputReactor::GoTo(Vector3 ground) {
    const Vector3 base = Owner().Position() + truckCenterOffset;
    // Named by its class, because the truck's own OnMove would come back here.
    RigidbodyInputReactor::OnMove(
        {ShareBetween(base.x + inputXToPositionXCurve.At(0), base.x + inputXToPositionXCurve.At(1), ground.x),
         ShareBetween(base.z + inputYToPositionZCurve.At(0), base.z + inputYToPositionZCurve.At(1), ground.z)});
}

// The further it has swung, the less it swings on.
void TruckRigidbodyInputReactor::LateUpdate() {
    if (!target) return;
    const float aside = target->Owner().Position().x - lastPosition.x;
    // The angle a trailer of this length takes when its front moves aside: 0.35 over a length of
    // 20 is about 1 degree.
    const float swing = std::atan(aside / trailerLength) * RadiansToDegrees;
    // The cosine falls from 1 at rest to 0 at the greatest angle: with 5 as the limit, a trailer
    // at 2.5 takes about 0.71 of the swing.
    trailerBoneAngle += swing * Cos(trailerBoneAngle * (Pi / 2) / trailerMaxAngle);
    if (trailerBone) trailerBone->SetLocalRotation(Quaternion::Euler({0, 0, trailerBoneAngle}));
    // Lets the trailer fall back in line: at speed 5, a frame of 0.02 s takes off a tenth. The
    // clamp keeps a long frame from throwing it over to the other side.
    trailerBoneAngle -= trailerBoneAngle * Clamp01(trailerMovementSpeed * Frame::Get().Step());
    lastPosition = target->Owner().Position();
}

void TruckRigidbodyInputReactor::Describe(Fields& fields) {
    RigidbodyInputReactor::Describe(fields);
    FIELDS(truckCenterOffset, trailerBone);
    FIELD(trailerLength, AtLeast(0.1));
    FIELDS(trailerMovementSpeed);
    FIELD(trailerMaxAngle, AtLeast(0.1));
}

// ---- the camera ----

void CameraPositionInputReactor::OnWake() {
    WorldPositionInputReactor::OnWake();
    // Sets the view at once, before any input has come.
    MoveTarget();
}

void CameraPositionInputReactor::MoveTarget() {
    WorldPositionInputReactor::MoveTarget();
    const float n = CurrentNormalizedPosition();
    const bool isWide = wideDistance > 0 && Screen::Get().IsWide();
    const float distance = isWide ? wideDistance : inputToCameraDistanceCurve.At(n);
    camera->fieldOfView = inputToFieldOfViewCurve.At(n);
    // One without perspective shows as much as it would with it.
    const float half = camera->fieldOfView / 2 * DegreesToRadians;
    // Distance times the tangent of the half angle: 60 degrees from 10 away gives about 5.77.
    camera->orthographicSize = distance * Sin(half) / Cos(half);
    camera->Owner().SetLocalPosition({0, 0, -distance});
    const Vector2 turn = isWide ? wideEulers : Vector2{inputToEulersXCurve.At(n), inputToEulersYCurve.At(n)};
    if (target) target->SetLocalRotation(Quaternion::Euler({turn.x, turn.y, 0}));
}

void CameraPositionInputReactor::Describe(Fields& fields) {
    WorldPositionInputReactor::Describe(fields);
    FIELD(camera, Required());
    FIELDS(inputToFieldOfViewCurve, inputToCameraDistanceCurve, inputToEulersXCurve, inputToEulersYCurve, wideDistance,
           wideEulers);
}

// ---- pulls ----

void CustomGravityBehaviour::OnWake() {
    if (!body) body = Owner().Get<Body>();
    // Without a body that falls there is nothing to replace. A second one on the same body also
    // ends here, since the first has already switched its gravity off.
    if (!body || !body->useGravity) return Destroy(this);
    body->useGravity = false;
}
void CustomGravityBehaviour::PhysicsUpdate() {
    if (body) body->velocity += Gravity * (multiplier * Frame::PhysicsStep);
}
void CustomGravityBehaviour::Describe(Fields& fields) { FIELDS(body, multiplier); }

void CustomVelocityBehaviour::OnWake() {
    if (!body) body = Owner().Get<Body>();
}
void CustomVelocityBehaviour::PhysicsUpdate() {
    // Closes a share of the gap each step, so the pull weakens as the body nears the wanted
    // velocity: from 0 towards 10 it has about 6.3 after one second.
    if (body) body->velocity += (targetVelocity - body->velocity) * Frame::PhysicsStep;
}
void CustomVelocityBehaviour::Describe(Fields& fields) { FIELDS(body, targetVelocity); }

}  // namespace dawn
