#pragma once

#include "engine/motion/Curve.h"
#include "engine/scene/Behaviour.h"
#include "framework/core/MathHelper.h"

// What moves with the player's finger, whose place is given as shares of the screen.
namespace dawn {

class InputReactor : public Behaviour {
public:
    virtual void OnMove(Vector2 input) = 0;
};

// How far the value is on the way from `low` to `high`, from 0 to 1. Where both are the same, it is 0.
inline float ShareBetween(float low, float high, float value) {
    return low == high ? 0 : Clamp01(Remap(value, low, high, 0, 1));
}

// Moves something along a way that three curves draw around its own place.
class WorldPositionInputReactor : public InputReactor, public IUpdated {
public:
    Handle<SceneObject> target;
    Curve inputToPositionXCurve, inputToPositionYCurve, inputToPositionZCurve;
    float normalizedMovementSpeed = 1;  // of the whole way in a second
    Vector2 inputThreshold{0, 1};
    bool isLerpFadingTowardsTheEnd = false;

    Vector3 GetPosition(float normalizedX) const;
    float CurrentNormalizedPosition() const { return currentNormalizedPosition; }
    float TargetNormalizedPosition() const { return targetNormalizedPosition; }

    void OnMove(Vector2 input) override;
    void Update() override { MoveTarget(); }
    void Describe(Fields& fields) override;

protected:
    void OnWake() override;
    virtual void MoveTarget();

private:
    float currentNormalizedPosition = 0.5f, targetNormalizedPosition = 0.5f;
};

}  // namespace dawn
