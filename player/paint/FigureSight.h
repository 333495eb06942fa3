#pragma once

#include <algorithm>
#include <array>
#include <cmath>
#include <cstdint>
#include <vector>

#include "engine/models/figures/BodyParts.h"
#include "player/paint/Pixels.h"
#include "player/paint/Solids.h"

// How the parts of a figure are seen from one side: which one is nearest in each pixel, and how far away it is.
namespace dawn::figures {

constexpr float Nowhere = 1e9f;
constexpr int None = -1;

using Floats8 = float __attribute__((vector_size(32)));
using Ints8 = int32_t __attribute__((vector_size(32)));
constexpr int Step = 8;

template <class Number>
struct Span {
    Number first, last;
};
constexpr Floats8 Rising{0, 1, 2, 3, 4, 5, 6, 7};

inline int Ceil(float value) { return -Floor(-value); }

// A shape from one side. In its own coordinates a ball has a radius of 1, and a cone a height of 1.
struct Seen {
    BodyPart::Kind kind;
    bool isTurned;
    float x, y, depth;             // where its middle is, in pixels and in metres
    Vector3 perX, perY, perDepth;  // how its own coordinates change
    float left, top, right, bottom;
    float square;             // of the length of a ray in them; for a cone, what stands for it in its equation
    float radius, grows = 0;  // of a cone
    // A ball's depth is a plane less the root of a bow.
    float slantX = 0, slantY = 0, bow = 0, bowXX = 0, bowXY = 0, bowYY = 0;
    // Where its surface faces: what that is in the middle, and how it changes from there. Of a box, its three sides.
    Floats faces{}, facesPerX{}, facesPerY{}, facesPerDepth{};

    Seen(const BodyPart& shape, const View& view);
    bool IsVisible() const { return right > left; }
    Span<float> Reach(float fromY) const;
    // The way that its surface faces in a place on it.
    Vector3 NormalAt(Vector2 place, float itsDepth) const;
    Floats SideAt(float fromX, float fromY, float fromDepth) const;
};

// Gives the side of a box on which a place is.
INLINED Floats Seen::SideAt(float fromX, float fromY, float fromDepth) const {
    const Vector3 own = perX * fromX + perY * fromY + perDepth * fromDepth;
    const Vector3 far{std::abs(own.x), std::abs(own.y), std::abs(own.z)};
    return far.x >= far.y && far.x >= far.z ? facesPerX * std::copysign(1.0f, own.x)
           : far.y >= far.z                 ? facesPerY * std::copysign(1.0f, own.y)
                                            : facesPerDepth * std::copysign(1.0f, own.z);
}

// What reaches a place of the sun, what other things hide of the sky, and how far away it is.
using Light = Floats;
enum { Sun, Hidden, Depth };
constexpr Light Dark{0, 0, Nowhere};

// Which shape is seen in each pixel, and how far away. It is used again and again, and cleared only where it was
// filled.
struct Sight {
    Area area;
    int stride = 0;
    std::vector<float> depths;
    std::vector<int32_t> shapes;
    std::vector<Light> lights;      // if somebody wants to know
    std::vector<Span<int>> filled;  // of each row

    void Begin(const Area& next, bool hasLights = false) {
        for (size_t row = 0; row < filled.size(); ++row) {
            const auto [first, last] = filled[row];
            if (first >= last) continue;
            const auto clear = [&, at = static_cast<std::ptrdiff_t>(row) * stride](auto& values, auto empty) {
                if (!values.empty()) std::fill(values.begin() + at + first, values.begin() + at + last, empty);
            };
            clear(depths, Nowhere);
            clear(shapes, None);
            clear(lights, Dark);
        }
        area = next;
        stride = (area.Width() + 2 * Step - 1) / Step * Step;
        const size_t count = static_cast<size_t>(stride) * static_cast<size_t>(area.Height());
        if (depths.size() < count) {
            depths.resize(count, Nowhere);
            shapes.resize(count, None);
        }
        if (hasLights && lights.size() < depths.size()) lights.resize(depths.size(), Dark);
        filled.assign(static_cast<size_t>(area.Height()), {area.Width(), 0});
    }
    size_t At(int x, int y) const {
        return static_cast<size_t>(y - area.top) * static_cast<size_t>(stride) + static_cast<size_t>(x - area.left);
    }
    bool Has(int x, int y) const { return x >= area.left && y >= area.top && x < area.right && y < area.bottom; }
};

// Puts a part before all that lies farther away.
void AddPart(const Seen& seen, Sight& to, int32_t part);

// What is seen in a pixel: in its middle and in eight places around that.
struct Samples {
    static constexpr int Side = 3, Count = Side * Side, Middle = Count / 2;
    std::array<int32_t, Count> parts;
    std::array<float, Count> depths;

    // The place of a sample, in pixels from the pixel's corner.
    static Vector2 PlaceOf(int number) {
        return Vector2{static_cast<float>(number % Side) + 0.5f, static_cast<float>(number / Side) + 0.5f} / Side;
    }
};

// Looks in the eight places for those parts that are seen nearby.
void LookAround(const std::vector<Seen>& all, const int32_t* nearby, size_t count, float x, float y, Samples& samples);

}  // namespace dawn::figures
