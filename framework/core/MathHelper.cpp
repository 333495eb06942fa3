/*
 * Turns vectors and makes random rotations about the Y axis, and draws whole numbers without
 * repeats.
 */
#include "framework/core/MathHelper.h"

#include "engine/random/Random.h"

namespace dawn {

Vector3 RotatedVectorAroundYAxis(Vector3 vector, float eulerAngle) {
    return Quaternion::Euler({0, eulerAngle, 0}) * vector;
}

float RandomEulerAngle() { return Random::Engine().Float(0, 360); }
Vector3 RandomizedRotation(Vector3 localAngles) { return {localAngles.x, RandomEulerAngle(), localAngles.z}; }
Quaternion RandomRotationAroundY() { return Quaternion::Euler(RandomizedRotation({})); }
Quaternion RandomRotationAroundYWithoutParentPrefabCorrect() {
    return Quaternion::Euler(RandomizedRotation({-90, 0, 0}));
}

std::optional<int> RandomMinMaxInclusive::RollNewRandom() {
    // From 3 to 5, three used numbers are more than 5 - 3 = 2, so the fourth roll gives nothing;
    // without this the loop below would never end. The 64 bits keep the subtraction from
    // overflowing when the limits lie far apart.
    if (static_cast<int64_t>(previousGenerated.size()) > int64_t{max} - min) return std::nullopt;
    auto isUsed = [this](int number) {
        return std::find(previousGenerated.begin(), previousGenerated.end(), number) != previousGenerated.end();
    };
    // Draws from the whole range and drops used numbers, so rolls tend to take more tries as fewer
    // are left.
    int number = Random::Engine().Int(min, max + 1);
    while (isUsed(number)) number = Random::Engine().Int(min, max + 1);
    return previousGenerated.emplace_back(number);
}

}  // namespace dawn
