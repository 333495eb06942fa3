#pragma once

#include <vector>

#include "engine/base/Math.h"

namespace dawn {

class Fields;

struct CurveKey {
    float time = 0, value = 0;
    float inTangent = 0, outTangent = 0;  // slopes; an infinite one makes a step
    bool step = false;                    // keeps its value up to the next key: the infinite slope for content

    void Describe(Fields& fields);
};

// A number for each moment, drawn by hand: smooth between its keys, constant before the first and after the last.
class Curve {
public:
    Curve() = default;
    // A curve that leads straight from one point to the other.
    static Curve Line(Vector2 from, Vector2 to);
    static Curve Constant(float value) { return Line({0, value}, {1, value}); }

    // False, changing nothing, when there is a key at that time.
    bool Add(CurveKey key);
    float At(float time) const;

    void Describe(Fields& fields);

private:
    std::vector<CurveKey> keys;  // in any order
};

// A colour for each moment: blended between its keys.
struct Gradient {
    struct Key {
        float time = 0;
        Color color;
        void Describe(Fields& fields);
    };
    std::vector<Key> keys;

    Color At(float time) const;
    void Describe(Fields& fields);
};

}  // namespace dawn
