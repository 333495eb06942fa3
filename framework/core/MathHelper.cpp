#include "framework/core/MathHelper.h"

#include "engine/random/Random.h"

namespace dawn {

Quaternion RandomRotationAroundY(float tilt) { return Quaternion::Euler({tilt, Random::Engine().Float(0, 360), 0}); }

Vector3 RandomizedRotation(Vector3 localAngles) {
    return {localAngles.x, Random::Engine().Float(0, 360), localAngles.z};
}

std::optional<int> RandomMinMaxInclusive::RollNewRandom() {
    if (static_cast<int64_t>(previousGenerated.size()) > int64_t{max} - min) return std::nullopt;
    auto isUsed = [this](int number) {
        return std::find(previousGenerated.begin(), previousGenerated.end(), number) != previousGenerated.end();
    };
    int number = Random::Engine().Int(min, max + 1);
    while (isUsed(number)) number = Random::Engine().Int(min, max + 1);
    return previousGenerated.emplace_back(number);
}

}  // namespace dawn
