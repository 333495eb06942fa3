#pragma once

#include <optional>
#include <vector>

#include "engine/base/Math.h"
#include "framework/core/ArrayExtensions.h"

namespace dawn {

enum class Direction : uint8_t { Top, Bottom, Left, Right };

// These measure on the ground, whatever the heights.
constexpr float GetSqrDistance2D(Vector3 a, Vector3 b) {
    float x = a.x - b.x, z = a.z - b.z;
    return x * x + z * z;
}
inline float GetDistance2D(Vector3 a, Vector3 b) { return std::sqrt(GetSqrDistance2D(a, b)); }

// Turns the vector by that angle, in degrees.
Vector3 RotatedVectorAroundYAxis(Vector3 vector, float eulerAngle);

// The radius of the circle with that area.
inline float CircleRadius(float square) { return std::sqrt(square / Pi); }

// Whether circles overlap; those that only touch do not.
constexpr bool DistanceLessThanBothRadiuses(Vector3 a, float radiusA, Vector3 b, float radiusB) {
    const float both = radiusA + radiusB;
    return GetSqrDistance2D(a, b) < both * both;
}
constexpr bool DistanceLessThanBothRadiuses(Vector2 a, float radiusA, Vector2 b, float radiusB) {
    return (a - b).SquaredLength() < (radiusA + radiusB) * (radiusA + radiusB);
}
// Whether the middle of one of them lies within the other.
constexpr bool DistanceLessThanAnyRadius(Vector2 a, float radiusA, Vector2 b, float radiusB) {
    return (a - b).SquaredLength() < std::max(radiusA * radiusA, radiusB * radiusB);
}

// The target that is nearest on the ground; a blank value where there is none.
template <class List, class GetPosition>
auto NearestToAgent2D(const List& targets, Vector3 agent, GetPosition&& getPosition) {
    return SelectMin(targets, [&](const auto& target) { return GetSqrDistance2D(getPosition(target), agent); });
}

// Sorts points by how far they are from the origin.
struct DistanceComparer {
    template <class Vector>
    constexpr bool operator()(Vector a, Vector b) const {
        return a.SquaredLength() < b.SquaredLength();
    }
};

constexpr float Volume(Vector3 size) { return size.x * size.y * size.z; }

// How large something looks from its widest side: the product of its two larger sizes.
constexpr float TwoDimensionFakeVolume(Vector3 size) {
    if (size.x < size.y && size.x < size.z) return size.y * size.z;
    if (size.y < size.x && size.y < size.z) return size.x * size.z;
    return size.x * size.y;
}

// Takes a value from one range to another, and as far outside it as the value was.
constexpr float Remap(float value, float from1, float to1, float from2, float to2) {
    return (value - from1) / (to1 - from1) * (to2 - from2) + from2;
}

// ---- by chance ----

// Any angle from 0 to 360 degrees.
float RandomEulerAngle();
// Gives these angles, but facing anywhere.
Vector3 RandomizedRotation(Vector3 localAngles);
Quaternion RandomRotationAroundY();
// Turns models that were made lying on their face: it stands them up, too.
Quaternion RandomRotationAroundYWithoutParentPrefabCorrect();

// Hands out every number from `min` to `max` once.
class RandomMinMaxInclusive {
public:
    RandomMinMaxInclusive(int min, int max) : min(min), max(max) {}
    // Gives nothing when all are used.
    std::optional<int> RollNewRandom();

private:
    int min, max;
    std::vector<int> previousGenerated;
};

}  // namespace dawn
