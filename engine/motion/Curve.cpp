/*
 * Evaluates number curves and colour gradients whose keys lie unsorted. Both At methods get the
 * neighbours of a time from KeysAround, which scans all keys, and hold the outermost key beyond
 * the ends. Between two keys a curve follows a cubic shaped by their slopes, while a gradient
 * blends evenly.
 */
#include "engine/motion/Curve.h"

#include <algorithm>
#include <cmath>

#include "engine/base/Fields.h"

namespace dawn {

namespace {

// The last key up to the time and the first one after it; none at the ends. Content may list keys in any order.
template <class Key>
std::pair<const Key*, const Key*> KeysAround(const std::vector<Key>& keys, float time) {
    const Key *before = nullptr, *after = nullptr;
    for (const Key& key : keys) {
        if (key.time <= time) {
            // Of keys at the same time, this takes the last listed as the one before, and the test
            // below the first listed as the one after. Two such colours therefore make a hard
            // edge.
            if (!before || key.time >= before->time) before = &key;
        } else if (!after || key.time < after->time) {
            after = &key;
        }
    }
    return {before, after};
}

}  // namespace

Curve Curve::Line(Vector2 from, Vector2 to) {
    // Points with the same x get slope 0 instead of a division by zero. Add then refuses the
    // second key, which leaves from.y everywhere.
    const float slope = to.x == from.x ? 0 : (to.y - from.y) / (to.x - from.x);
    Curve line;
    line.Add({from.x, from.y, slope, slope});
    line.Add({to.x, to.y, slope, slope});
    return line;
}

bool Curve::Add(CurveKey key) {
    if (std::any_of(keys.begin(), keys.end(), [&](const CurveKey& other) { return other.time == key.time; }))
        return false;
    keys.push_back(key);
    return true;
}

float Curve::At(float time) const {
    const auto [left, right] = KeysAround(keys, time);
    if (!left || !right) return left ? left->value : right ? right->value : 0;
    // An infinite slope must not reach the sum below, which would no longer be finite.
    if (left->step || std::isinf(left->outTangent) || std::isinf(right->inTangent)) return left->value;
    const float length = right->time - left->time;
    const float t = (time - left->time) / length;
    const float t2 = t * t, t3 = t2 * t;
    // Slopes are per unit of time, so the length scales them to t. With flat tangents, values 0
    // and 1 and t = 0.5, this gives 3 * 0.25 - 2 * 0.125 = 0.5.
    return (2 * t3 - 3 * t2 + 1) * left->value + (t3 - 2 * t2 + t) * length * left->outTangent +
           (3 * t2 - 2 * t3) * right->value + (t3 - t2) * length * right->inTangent;
}

Color Gradient::At(float time) const {
    const auto [left, right] = KeysAround(keys, time);
    if (!left || !right) return left ? left->color : right ? right->color : Color::White();
    return Lerp(left->color, right->color, (time - left->time) / (right->time - left->time));
}

void CurveKey::Describe(Fields& fields) { FIELDS(time, value, inTangent, outTangent, step); }
void Curve::Describe(Fields& fields) { FIELDS(keys); }
void Gradient::Key::Describe(Fields& fields) { FIELDS(time, color); }
void Gradient::Describe(Fields& fields) { FIELDS(keys); }

}  // namespace dawn
