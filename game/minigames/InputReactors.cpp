/*
 * Turns horizontal input into a share of the way and moves a target along it. OnMove only sets the
 * wanted share; MoveTarget, run by each update, brings the current share nearer and reads the
 * curves there.
 */
#include "game/minigames/InputReactors.h"

#include "engine/base/Fields.h"
#include "engine/frame/Frame.h"

namespace dawn {

Vector3 WorldPositionInputReactor::GetPosition(float n) const {
    return Owner().Position() +
           Vector3{inputToPositionXCurve.At(n), inputToPositionYCurve.At(n), inputToPositionZCurve.At(n)};
}

void WorldPositionInputReactor::OnWake() {
    if (target) target->SetPosition(GetPosition(currentNormalizedPosition));
}

void WorldPositionInputReactor::OnMove(Vector2 input) {
    targetNormalizedPosition = ShareBetween(inputThreshold.x, inputThreshold.y, input.x);
}

void WorldPositionInputReactor::MoveTarget() {
    const float way = targetNormalizedPosition - currentNormalizedPosition;
    const float step = normalizedMovementSpeed * Frame::Get().Step();
    // Fading goes a share of what is left: with 0.5 left and a step of 0.1 it moves 0.05. The
    // other branch moves 0.1 and stops at the goal without passing it.
    if (isLerpFadingTowardsTheEnd) currentNormalizedPosition += way * Clamp01(step);
    else currentNormalizedPosition += Clamp(way, -step, step);
    if (target) target->SetPosition(GetPosition(currentNormalizedPosition));
}

void WorldPositionInputReactor::Describe(Fields& fields) {
    FIELDS(target, inputToPositionXCurve, inputToPositionYCurve, inputToPositionZCurve, normalizedMovementSpeed,
           inputThreshold, isLerpFadingTowardsTheEnd);
}

}  // namespace dawn
