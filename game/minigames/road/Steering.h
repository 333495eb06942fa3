#pragma once

#include "engine/camera/Camera.h"
#include "engine/physics/Body.h"
#include "game/minigames/InputReactors.h"

// How the truck and the camera follow the finger.
namespace dawn {

// Moves a place towards another one, by `most` at most.
inline Vector3 MoveTowards(Vector3 from, Vector3 to, float most) {
    const Vector3 way = to - from;
    const float length = way.Length();
    return length <= most ? to : from + way * (most / length);
}

// Drives a body to a place that two curves find around its own, with all the weight that the body has.
class RigidbodyInputReactor : public InputReactor, public IPhysicsUpdated {
public:
    Handle<Body> target;
    Curve inputXToPositionXCurve, inputYToPositionZCurve;
    float maxSpeed = 10, acceleration = 20;
    float stoppingAcceleration = 40;  // while the body still goes the other way
    Vector2 inputXThreshold{0, 1}, inputYThreshold{0, 1};

    Vector3 GetPosition(Vector2 normalized) const;
    Vector2 TargetNormalizedPosition() const { return targetNormalizedPosition; }

    void OnMove(Vector2 input) override;
    void PhysicsUpdate() override;
    void Describe(Fields& fields) override;

protected:
    void OnWake() override;

private:
    Vector2 targetNormalizedPosition{0.5f, 0.5f};
};

// Goes to where the finger points on the ground, and lets its trailer sway.
class TruckRigidbodyInputReactor : public RigidbodyInputReactor, public ILateUpdated {
public:
    Vector3 truckCenterOffset;
    Handle<SceneObject> trailerBone;
    float trailerLength = 20, trailerMovementSpeed = 5, trailerMaxAngle = 5;

    void OnMove(Vector2 input) override;
    void GoTo(Vector3 ground);
    void LateUpdate() override;
    void Describe(Fields& fields) override;

protected:
    void OnWake() override;

private:
    float trailerBoneAngle = 0;
    Vector3 lastPosition;
};

// Moves the camera's rig sideways, and turns and zooms it on the way.
class CameraPositionInputReactor : public WorldPositionInputReactor {
public:
    Handle<Camera> camera;
    Curve inputToFieldOfViewCurve, inputToCameraDistanceCurve, inputToEulersXCurve, inputToEulersYCurve;
    // A wide window sees the road from its side, so that it goes from one end to the other.
    float wideDistance = 0;  // 0: the same distance as in a high window
    Vector2 wideEulers;

    void Describe(Fields& fields) override;

protected:
    void OnWake() override;
    void MoveTarget() override;
};

// Pulls a body down by so many times the engine's gravity, in its place.
class CustomGravityBehaviour : public Behaviour, public IPhysicsUpdated {
public:
    Handle<Body> body;  // on its own object, unless another is set
    float multiplier = 1;

    void PhysicsUpdate() override;
    void Describe(Fields& fields) override;

protected:
    void OnWake() override;
};

// Pulls a body along, as the road does with what lies on it.
class CustomVelocityBehaviour : public Behaviour, public IPhysicsUpdated {
public:
    Handle<Body> body;
    Vector3 targetVelocity;

    void PhysicsUpdate() override;
    void Describe(Fields& fields) override;

protected:
    void OnWake() override;
};

}  // namespace dawn
