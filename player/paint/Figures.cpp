#include "player/paint/Figures.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <numeric>

#include "engine/workers/Workers.h"
#include "player/paint/Pixels.h"

namespace dawn {

namespace {

constexpr float Nowhere = 1e9f;
constexpr int None = -1;

using Floats8 = float __attribute__((vector_size(32)));
using Ints8 = int32_t __attribute__((vector_size(32)));
constexpr int Step = 8;

template <class Number>
struct Span {
    Number first, last;
};

int Ceil(float value) { return -Floor(-value); }

// A shape from one side. In its own coordinates a ball has a radius of 1, and a cone a height of 1.
struct Seen {
    BodyPart::Kind kind;
    bool isTurned;
    float x, y, depth;             // where its middle is, in pixels and in metres
    Vector3 perX, perY, perDepth;  // how its own coordinates change
    float left, top, right, bottom;
    float square;             // of a ray in them; what this means for a cone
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

Floats ToFloats(Vector3 v) { return {v.x, v.y, v.z, 0}; }

// The three directions in which each of a shape's own coordinates grows, and nothing else does.
std::array<Vector3, 3> Inverse(const BodyPart& shape) {
    const Vector3 right = Cross(shape.up, shape.ahead), up = Cross(shape.ahead, shape.right),
                  ahead = Cross(shape.right, shape.up);
    const float volume = Dot(shape.right, right);
    if (std::abs(volume) < 1e-15f) return {};
    return {right / volume, up / volume, ahead / volume};
}

Seen::Seen(const BodyPart& shape, const View& view)
    : kind(shape.kind), isTurned(shape.isTurned), depth(Dot(shape.middle, view.forward)), radius(shape.radius) {
    const auto [rowX, rowY, rowZ] = Inverse(shape);
    const auto own = [&, x = rowX, y = rowY, z = rowZ](Vector3 way) {
        return Vector3{Dot(x, way), Dot(y, way), Dot(z, way)};
    };
    perX = own(view.right / view.scale);
    perY = own(view.up / -view.scale);
    perDepth = own(view.forward);
    const float grown = kind == BodyPart::Kind::Cone ? shape.endRadius - shape.radius : 0, way = isTurned ? -1 : 1;
    const auto facing = [&, x = rowX, y = rowY, z = rowZ](Vector3 its) {
        if (kind == BodyPart::Kind::Cone) its = Vector3{its.x, -grown * grown * its.y, its.z} * way;
        return ToFloats(x * its.x + y * its.y + z * its.z);
    };
    if (kind == BodyPart::Kind::Box) {
        facesPerX = ToFloats(rowX);
        facesPerY = ToFloats(rowY);
        facesPerDepth = ToFloats(rowZ);
    } else if (kind == BodyPart::Kind::Ring) {
        faces = ToFloats(rowY * way);
    } else {
        faces = ToFloats(rowY * (-grown * radius * way));
        facesPerX = facing(perX);
        facesPerY = facing(perY);
        facesPerDepth = facing(perDepth);
    }
    const Vector2 middle = view.Project(shape.middle), aside = view.Project(shape.right), up = view.Project(shape.up),
                  ahead = view.Project(shape.ahead);
    x = middle.x;
    y = middle.y;
    const Vector2 flat{std::sqrt(aside.x * aside.x + ahead.x * ahead.x),
                       std::sqrt(aside.y * aside.y + ahead.y * ahead.y)};
    const auto reach = [&](Vector2 least, Vector2 most) {
        left = x + least.x;
        top = y + least.y;
        right = x + most.x;
        bottom = y + most.y;
    };
    const auto hide = [this] { right = left - 1; };
    square = Dot(perDepth, perDepth);
    if (square < 1e-12f) {
        reach({}, {});
        hide();
        return;
    }
    switch (kind) {
        case BodyPart::Kind::Ball: {
            const Vector2 half{std::sqrt(flat.x * flat.x + up.x * up.x), std::sqrt(flat.y * flat.y + up.y * up.y)};
            reach(-half, half);
            const float toX = Dot(perDepth, perX) / square, toY = Dot(perDepth, perY) / square;
            slantX = -toX;
            slantY = -toY;
            bow = 1 / square;
            bowXX = Dot(perX, perX) / square - toX * toX;
            bowXY = 2 * (Dot(perX, perY) / square - toX * toY);
            bowYY = Dot(perY, perY) / square - toY * toY;
            break;
        }
        case BodyPart::Kind::Cone: {
            grows = shape.endRadius - shape.radius;
            const Vector2 low = flat * shape.radius, high = flat * shape.endRadius;
            reach({std::min(-low.x, up.x - high.x), std::min(-low.y, up.y - high.y)},
                  {std::max(low.x, up.x + high.x), std::max(low.y, up.y + high.y)});
            square -= perDepth.y * perDepth.y * (1 + grows * grows);
            if (std::abs(square) < 1e-6f) hide();
            break;
        }
        case BodyPart::Kind::Ring:
            reach(-flat * radius, flat * radius);
            grows = shape.endRadius;
            if (std::abs(perDepth.y) < 1e-4f || (perDepth.y > 0) != isTurned) hide();
            break;
        case BodyPart::Kind::Box: {
            const Vector2 half{std::abs(aside.x) + std::abs(up.x) + std::abs(ahead.x),
                               std::abs(aside.y) + std::abs(up.y) + std::abs(ahead.y)};
            reach(-half, half);
            for (float* along : {&perDepth.x, &perDepth.y, &perDepth.z}) {
                if (std::abs(*along) < 1e-5f) *along = 1e-5f;
            }
            break;
        }
    }
}

// The one on which a place of a box is.
INLINED Floats Seen::SideAt(float fromX, float fromY, float fromDepth) const {
    const Vector3 own = perX * fromX + perY * fromY + perDepth * fromDepth;
    const Vector3 far{std::abs(own.x), std::abs(own.y), std::abs(own.z)};
    return far.x >= far.y && far.x >= far.z ? facesPerX * std::copysign(1.0f, own.x)
           : far.y >= far.z                 ? facesPerY * std::copysign(1.0f, own.y)
                                            : facesPerDepth * std::copysign(1.0f, own.z);
}

Vector3 Seen::NormalAt(Vector2 place, float itsDepth) const {
    const float fromX = place.x - x, fromY = place.y - y, fromDepth = itsDepth - depth;
    const Floats normal = kind == BodyPart::Kind::Box
                              ? SideAt(fromX, fromY, fromDepth)
                              : faces + facesPerX * fromX + facesPerY * fromY + facesPerDepth * fromDepth;
    return Vector3{normal[0], normal[1], normal[2]}.Normalized();
}

// Between which pixels the bow of a row is above 0.
INLINED Span<float> Seen::Reach(float fromY) const {
    float bend, half, start;  // bend * x² + 2 * half * x + start
    if (kind == BodyPart::Kind::Ball) {
        bend = -bowXX;
        half = -bowXY * fromY / 2;
        start = bow - bowYY * fromY * fromY;
    } else if (kind == BodyPart::Kind::Cone) {
        const Vector3 from = perY * fromY;
        const float wide = radius + grows * from.y, wideX = grows * perX.y;
        const float middle = perDepth.x * from.x + perDepth.z * from.z - grows * perDepth.y * wide,
                    middleX = perDepth.x * perX.x + perDepth.z * perX.z - grows * perDepth.y * wideX;
        bend = middleX * middleX - square * (perX.x * perX.x + perX.z * perX.z - wideX * wideX);
        half = middle * middleX - square * (from.x * perX.x + from.z * perX.z - wide * wideX);
        start = middle * middle - square * (from.x * from.x + from.z * from.z - wide * wide);
    } else {
        return {left, right};
    }
    if (bend > -1e-12f) return {left, right};
    const float under = half * half - bend * start;
    if (under <= 0) return {0, 0};
    const float reach = std::sqrt(under) / -bend, middle = x - half / bend;
    return {std::max(left, middle - reach), std::min(right, middle + reach)};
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

// All that one figure needs. While it waits for others, a thread may draw another one.
struct Sights {
    Sight fromSun, rough, fromBelow;
};
class OwnSights {
public:
    OwnSights() : own(free.empty() ? std::make_unique<Sights>() : std::move(free.back())) {
        if (!free.empty()) free.pop_back();
    }
    ~OwnSights() { free.push_back(std::move(own)); }
    OwnSights(const OwnSights&) = delete;
    OwnSights& operator=(const OwnSights&) = delete;
    Sights* operator->() const { return own.get(); }

private:
    static inline thread_local std::vector<std::unique_ptr<Sights>> free;
    std::unique_ptr<Sights> own;
};

// ---- rows, eight pixels at once ----

INLINED void Keep(Floats8& nearest, Ints8& whose, const Floats8& depth, const Ints8& isThere, int32_t part) {
    const Ints8 isNearer = isThere & (depth < nearest);
    nearest = isNearer ? depth : nearest;
    whose = isNearer ? Ints8{} + part : whose;
}

constexpr Floats8 Rising{0, 1, 2, 3, 4, 5, 6, 7};

INLINED void TakeRoot(Floats8& value) { value = __builtin_elementwise_sqrt(value > 0 ? value : Floats8{}); }

// How far away a part is in eight places, so many pixels from its middle, and where it is there at all.
template <BodyPart::Kind Kind, class Height>
INLINED void Meet(const Seen& seen, const Floats8& fromX, const Height& fromY, Floats8& depth, Ints8& isThere) {
    if constexpr (Kind == BodyPart::Kind::Ball) {
        Floats8 root = seen.bow - seen.bowYY * fromY * fromY - fromX * (seen.bowXY * fromY + seen.bowXX * fromX);
        isThere &= root >= 0;
        TakeRoot(root);
        depth = seen.depth + seen.slantY * fromY + seen.slantX * fromX - root;
        return;
    }
    const Vector3 perX = seen.perX, perY = seen.perY, ray = seen.perDepth;
    const Floats8 x = perY.x * fromY + perX.x * fromX, y = perY.y * fromY + perX.y * fromX,
                  z = perY.z * fromY + perX.z * fromX;
    const float radius = seen.radius, grows = seen.grows;
    if constexpr (Kind == BodyPart::Kind::Cone) {
        const Floats8 wide = radius + grows * y;
        const Floats8 half = ray.x * x + ray.z * z - grows * ray.y * wide;
        Floats8 root = half * half - seen.square * (x * x + z * z - wide * wide);
        isThere &= root >= 0;
        TakeRoot(root);
        depth = (seen.isTurned ? root - half : -half - root) * (1 / seen.square);
        const Floats8 height = y + ray.y * depth;
        isThere &= (height >= 0) & (height <= 1);
    } else if constexpr (Kind == BodyPart::Kind::Ring) {
        depth = -y / ray.y;
        const Floats8 atX = x + ray.x * depth, atZ = z + ray.z * depth, away = atX * atX + atZ * atZ;
        isThere &= (away <= radius * radius) & (away >= grows * grows);
    } else if constexpr (Kind == BodyPart::Kind::Box) {
        Floats8 leaves{};
        leaves += Nowhere;
        depth = -leaves;
        const auto pass = [&](const Floats8& at, float way) __attribute__((always_inline)) {
            const float side = way > 0 ? 1.0f : -1.0f;
            const Floats8 in = (-side - at) / way, out = (side - at) / way;
            depth = in > depth ? in : depth;
            leaves = out < leaves ? out : leaves;
        };
        pass(x, ray.x);
        pass(y, ray.y);
        pass(z, ray.z);
        isThere &= depth <= leaves;
    }
    depth += seen.depth;
}

// A row of so many pixels. The first one is that far from the middle of the part.
template <BodyPart::Kind Kind>
INLINED void AddRow(const Seen& given, float fromX, float fromY, int count, float* depths, int32_t* parts,
                    int32_t part) {
    const Seen seen = given;  // so that nothing that is written can change it
    for (int i = 0; i < count; i += Step) {
        const Floats8 along = Rising + static_cast<float>(i);
        Floats8 depth, nearest;
        Ints8 isThere = along < static_cast<float>(count), whose;
        Meet<Kind>(seen, along + fromX, fromY, depth, isThere);
        std::memcpy(&nearest, depths + i, sizeof nearest);
        std::memcpy(&whose, parts + i, sizeof whose);
        Keep(nearest, whose, depth, isThere, part);
        std::memcpy(depths + i, &nearest, sizeof nearest);
        std::memcpy(parts + i, &whose, sizeof whose);
    }
}

template <BodyPart::Kind Kind>
INLINED void AddRows(const Seen& seen, Sight& to, int32_t part) {
    const Area area = to.area;
    const int top = std::max(area.top, Floor(seen.top)), bottom = std::min(area.bottom, Ceil(seen.bottom));
    for (int y = top; y < bottom; ++y) {
        const float fromY = static_cast<float>(y) + 0.5f - seen.y;
        const auto [first, last] = seen.Reach(fromY);
        const int from = std::max(area.left, Floor(first)), end = std::min(area.right, Ceil(last) + 1);
        if (first >= last || from >= end) continue;
        auto& filled = to.filled[static_cast<size_t>(y - area.top)];
        filled = {std::min(filled.first, from - area.left), std::max(filled.last, end - area.left)};
        const size_t at = to.At(from, y);
        AddRow<Kind>(seen, static_cast<float>(from) + 0.5f - seen.x, fromY, end - from, to.depths.data() + at,
                     to.shapes.data() + at, part);
    }
}

FOR_EACH_PROCESSOR void AddPart(const Seen& seen, Sight& to, int32_t part) {
    switch (seen.kind) {
        case BodyPart::Kind::Ball: return AddRows<BodyPart::Kind::Ball>(seen, to, part);
        case BodyPart::Kind::Cone: return AddRows<BodyPart::Kind::Cone>(seen, to, part);
        case BodyPart::Kind::Ring: return AddRows<BodyPart::Kind::Ring>(seen, to, part);
        case BodyPart::Kind::Box: return AddRows<BodyPart::Kind::Box>(seen, to, part);
    }
}

// What is seen in a pixel: in its middle and in eight places around that.
struct Samples {
    static constexpr int Side = 3, Count = Side * Side, Middle = Count / 2;
    std::array<int32_t, Count> parts;
    std::array<float, Count> depths;

    // In pixels, from the pixel's corner.
    static Vector2 PlaceOf(int number) {
        return Vector2{static_cast<float>(number % Side) + 0.5f, static_cast<float>(number / Side) + 0.5f} / Side;
    }
};

// Looks in the eight places for those parts that are seen nearby.
FOR_EACH_PROCESSOR void LookAround(const std::vector<Seen>& all, const int32_t* nearby, size_t count, float x, float y,
                                   Samples& samples) {
    constexpr float Third = 1.0f / 3;
    constexpr Floats8 aside{-Third, 0, Third, -Third, Third, -Third, 0, Third},
        down{-Third, -Third, -Third, 0, 0, Third, Third, Third};
    Floats8 nearest{};
    nearest += Nowhere;
    Ints8 whose{};
    whose += None;
    for (size_t i = 0; i < count; ++i) {
        const Seen& seen = all[static_cast<size_t>(nearby[i])];
        const Floats8 fromX = aside + (x - seen.x), fromY = down + (y - seen.y);
        Floats8 depth;
        Ints8 isThere = ~Ints8{};
        switch (seen.kind) {
            case BodyPart::Kind::Ball: Meet<BodyPart::Kind::Ball>(seen, fromX, fromY, depth, isThere); break;
            case BodyPart::Kind::Cone: Meet<BodyPart::Kind::Cone>(seen, fromX, fromY, depth, isThere); break;
            case BodyPart::Kind::Ring: Meet<BodyPart::Kind::Ring>(seen, fromX, fromY, depth, isThere); break;
            case BodyPart::Kind::Box: Meet<BodyPart::Kind::Box>(seen, fromX, fromY, depth, isThere); break;
        }
        Keep(nearest, whose, depth, isThere, nearby[i]);
    }
    const auto put = [](auto& list, const auto& eight) {
        std::memcpy(list.data(), &eight, 16);
        std::memcpy(list.data() + 5, reinterpret_cast<const char*>(&eight) + 16, 16);
    };
    put(samples.depths, nearest);
    put(samples.parts, whose);
}

// ---- colours, in eight places at once ----

// Places on a figure, and how they look.
struct Spots {
    std::vector<int32_t> parts;
    std::vector<float> x, y, depths;  // in pixels and metres
    std::vector<float> reds, greens, blues;

    size_t count = 0;

    // With room for so many.
    void Begin(size_t most) {
        count = 0;
        if (parts.size() >= most + Step) return;
        parts.resize(most + Step);
        for (auto* list : {&x, &y, &depths, &reds, &greens, &blues}) list->resize(most + Step);
    }
    size_t Add(int32_t part, Vector2 at, float depth) {
        parts[count] = part;
        x[count] = at.x;
        y[count] = at.y;
        depths[count] = depth;
        return count++;
    }
    // Before they are coloured: the last one is repeated, until there are eight.
    void Fill() {
        for (const size_t last = count - 1; count % Step != 0;) Add(parts[last], {x[last], y[last]}, depths[last]);
    }
};

// What all of them have in common.
struct Surroundings {
    const std::vector<BodyPart>& shapes;
    const std::vector<Seen>& seen;
    float fine;  // pixels of that sight in one
    const Sight& rough;
    float step;                        // pixels in one of that sight
    float upPerX, upPerY, upPerDepth;  // how high a place is
};

template <class Get>
INLINED void Gather(Floats8& to, Get get) {
    to = Floats8{get(0), get(1), get(2), get(3), get(4), get(5), get(6), get(7)};
}

// Places of eight parts, or of one.
template <bool IsOne>
INLINED void ColorEight(const int32_t* numbers, const Floats8& x, const Floats8& y, const Floats8& depth,
                        const Surroundings& its, Floats8& red, Floats8& green, Floats8& blue) {
    const Seen* parts[Step];
    for (size_t i = 0; i < Step; ++i) parts[i] = &its.seen[static_cast<size_t>(numbers[IsOne ? 0 : i])];
    const auto gather = [](Floats8& to, auto get) __attribute__((always_inline)) {
        if constexpr (IsOne) to = Floats8{} + get(0);
        else Gather(to, get);
    };

    // Where the surface faces.
    Floats8 aside, down, behind;
    gather(aside, [&](int i) __attribute__((always_inline)) { return parts[i]->x; });
    gather(down, [&](int i) __attribute__((always_inline)) { return parts[i]->y; });
    gather(behind, [&](int i) __attribute__((always_inline)) { return parts[i]->depth; });
    aside = x * its.fine - aside;
    down = y * its.fine - down;
    behind = depth - behind;
    Floats8 normal[3];
    for (int axis = 0; axis < 3; ++axis) {
        Floats8 start, perX, perY, perDepth;
        gather(start, [&](int i) __attribute__((always_inline)) { return parts[i]->faces[axis]; });
        gather(perX, [&](int i) __attribute__((always_inline)) { return parts[i]->facesPerX[axis]; });
        gather(perY, [&](int i) __attribute__((always_inline)) { return parts[i]->facesPerY[axis]; });
        gather(perDepth, [&](int i) __attribute__((always_inline)) { return parts[i]->facesPerDepth[axis]; });
        normal[axis] = start + perX * aside + perY * down + perDepth * behind;
    }
    for (int i = 0; i < Step; ++i) {
        if (parts[i]->kind != BodyPart::Kind::Box) {
            if (IsOne) break;
            continue;
        }
        const Floats side = parts[i]->SideAt(aside[i], down[i], behind[i]);
        for (int axis = 0; axis < 3; ++axis) normal[axis][i] = side[axis];
    }
    const Floats8 length =
        __builtin_elementwise_sqrt(normal[0] * normal[0] + normal[1] * normal[1] + normal[2] * normal[2] + 1e-20f);
    const Floats8 up = normal[1] / length,
                  towardsSun = (normal[0] * ToSun.x + normal[1] * ToSun.y + normal[2] * ToSun.z) / length;

    // The light there, between four places of which it is known. What lies elsewhere has another one.
    const Floats8 roughX = x / its.step - 0.5f - static_cast<float>(its.rough.area.left),
                  roughY = y / its.step - 0.5f - static_cast<float>(its.rough.area.top);
    const Ints8 column = __builtin_convertvector(roughX, Ints8), row = __builtin_convertvector(roughY, Ints8);
    const Floats8 u = roughX - __builtin_convertvector(column, Floats8),
                  v = roughY - __builtin_convertvector(row, Floats8);
    const Ints8 first = row * its.rough.stride + column;
    Floats8 whole{}, sun{}, hidden{};
    whole += 1e-20f;
    for (int corner = 0; corner < 4; ++corner) {
        const Light* lights = its.rough.lights.data() + (corner / 2 * its.rough.stride + corner % 2);
        Floats8 itsDepth, itsSun, itsHidden;
        Gather(itsDepth, [&](int i) __attribute__((always_inline)) { return lights[first[i]][Depth]; });
        Gather(itsSun, [&](int i) __attribute__((always_inline)) { return lights[first[i]][Sun]; });
        Gather(itsHidden, [&](int i) __attribute__((always_inline)) { return lights[first[i]][Hidden]; });
        const Floats8 apart = itsDepth - depth, share = (corner % 2 ? u : 1 - u) * (corner / 2 ? v : 1 - v);
        const Floats8 much = (share + 1e-3f) / (1 + apart * apart * 2000);
        whole += much;
        sun += itsSun * much;
        hidden += itsHidden * much;
    }
    sun /= whole;
    hidden /= whole;

    const auto colorOf = [&](int i) __attribute__((always_inline)) -> const Color& {
        return its.shapes[static_cast<size_t>(numbers[i])].color;
    };
    gather(red, [&](int i) __attribute__((always_inline)) { return colorOf(i).r; });
    gather(green, [&](int i) __attribute__((always_inline)) { return colorOf(i).g; });
    gather(blue, [&](int i) __attribute__((always_inline)) { return colorOf(i).b; });
    const Floats8 height = x * its.upPerX + y * its.upPerY + depth * its.upPerDepth;
    PutInLight(red, green, blue, towardsSun, up, height, sun, hidden);
}

FOR_EACH_PROCESSOR void ColorSpots(Spots& spots, const Surroundings& its) {
    for (size_t from = 0; from < spots.count; from += Step) {
        Floats8 x, y, depth, red, green, blue;
        std::memcpy(&x, &spots.x[from], sizeof x);
        std::memcpy(&y, &spots.y[from], sizeof y);
        std::memcpy(&depth, &spots.depths[from], sizeof depth);
        ColorEight<false>(&spots.parts[from], x, y, depth, its, red, green, blue);
        std::memcpy(&spots.reds[from], &red, sizeof red);
        std::memcpy(&spots.greens[from], &green, sizeof green);
        std::memcpy(&spots.blues[from], &blue, sizeof blue);
    }
}

// Those pixels which, with their neighbours, are filled by one part. The others are listed, up to the end returned.
FOR_EACH_PROCESSOR int* DrawInside(const Sight& sight, int y, int first, int last, const Surroundings& its,
                                   uint32_t* pixels, int* others) {
    for (int from = first; from < last; from += Step) {
        const size_t at = sight.At(from, y), stride = static_cast<size_t>(sight.stride);
        Ints8 parts, isMixed{};
        std::memcpy(&parts, &sight.shapes[at], sizeof parts);
        for (size_t beside : {at - 1, at + 1, at - stride, at + stride}) {
            Ints8 neighbours;
            std::memcpy(&neighbours, &sight.shapes[beside], sizeof neighbours);
            isMixed |= parts != neighbours;
        }
        const Ints8 isInside = ~isMixed & (parts != None);
        const int count = std::min(Step, last - from);
        if (__builtin_reduce_or(isMixed)) {
            for (int i = 0; i < count; ++i) {
                if (isMixed[i]) *others++ = from + i;
            }
        }
        if (!__builtin_reduce_or(isInside)) continue;
        const int32_t one = __builtin_reduce_max(isInside ? parts : Ints8{});
        const Ints8 known = isInside ? parts : Ints8{} + one;
        int32_t numbers[Step];
        std::memcpy(numbers, &known, sizeof known);
        const Floats8 x = Rising + (static_cast<float>(from) + 0.5f),
                      below = Floats8{} + (static_cast<float>(y) + 0.5f);
        Floats8 depth, red, green, blue, opacity;
        std::memcpy(&depth, &sight.depths[at], sizeof depth);
        if (__builtin_reduce_or(known != one)) {
            ColorEight<false>(numbers, x, below, depth, its, red, green, blue);
            Gather(opacity, [&](int i) __attribute__((always_inline)) {
                return its.shapes[static_cast<size_t>(numbers[i])].color.a;
            });
        } else {
            ColorEight<true>(numbers, x, below, depth, its, red, green, blue);
            opacity = Floats8{} + its.shapes[static_cast<size_t>(one)].color.a;
        }
        opacity *= 255;
        Ints8 eight = __builtin_convertvector(opacity + 0.5f, Ints8);
        for (const Floats8* color : {&red, &green, &blue}) {
            const Floats8 some = *color > 0 ? *color : Floats8{}, inRange = some < 1 ? some : Floats8{} + 1;
            eight = eight << 8 | __builtin_convertvector(inRange * opacity + 0.5f, Ints8);
        }
        eight &= isInside;
        if (count == Step) std::memcpy(pixels + (from - first), &eight, sizeof eight);
        else std::memcpy(pixels + (from - first), &eight, static_cast<size_t>(count) * 4);
    }
    return others;
}

// ---- the painter ----

class FigurePainter {
public:
    FigurePainter(const std::vector<BodyPart>& given, float turn, const View& view, const Finish& finish)
        : shapes(given), view(view), finish(finish) {
        const float turnCos = Cos(turn * DegreesToRadians), turnSin = Sin(turn * DegreesToRadians);
        for (BodyPart& shape : shapes) {
            for (Vector3* way : {&shape.middle, &shape.right, &shape.up, &shape.ahead})
                *way = {way->x * turnCos + way->z * turnSin, way->y, way->z * turnCos - way->x * turnSin};
        }
    }

    FigurePicture Draw() {
        FigurePicture result;
        result.scale = view.scale;
        LookFromSun();
        DrawBody(result);
        if (finish.hasShadow) DrawShadow(result);
        return result;
    }

private:
    std::vector<Seen> SeeAll(const View& from) const {
        std::vector<Seen> all;
        all.reserve(shapes.size());
        for (const BodyPart& shape : shapes) all.emplace_back(shape, from);
        return all;
    }
    static Area AreaOf(const std::vector<Seen>& all, int margin) {
        Area area{1 << 20, 1 << 20, -1 << 20, -1 << 20};
        for (const Seen& seen : all) {
            area = {std::min(area.left, Floor(seen.left)), std::min(area.top, Floor(seen.top)),
                    std::max(area.right, Ceil(seen.right)), std::max(area.bottom, Ceil(seen.bottom))};
        }
        return {area.left - margin, area.top - margin, area.right + margin, area.bottom + margin};
    }
    static void Look(const std::vector<Seen>& all, const Area& area, Sight& sight, bool hasLights = false) {
        sight.Begin(area, hasLights);
        for (size_t i = 0; i < all.size(); ++i) {
            if (all[i].IsVisible()) AddPart(all[i], sight, static_cast<int32_t>(i));
        }
    }

    // Which parts lie in the shadow of others.
    void LookFromSun() {
        const View from{SunRight, SunUp, -ToSun, view.scale > 60 ? view.scale / 2 : view.scale};
        sunScale = from.scale;
        const std::vector<Seen> all = SeeAll(from);
        Look(all, AreaOf(all, 2), sights->fromSun);
    }
    float SunAt(Vector2 at, float depth) const {
        const Sight& sun = sights->fromSun;
        const int x = Floor(at.x), y = Floor(at.y);
        if (!sun.Has(x, y) || !sun.Has(x + 1, y + 1)) return 1;
        const float u = at.x - static_cast<float>(x), v = at.y - static_cast<float>(y);
        const float* upper = &sun.depths[sun.At(x, y)];
        const float* lower = upper + sun.stride;
        const auto lit = [depth](float there) { return there >= depth ? 1.0f : 0.0f; };
        return (lit(upper[0]) * (1 - u) + lit(upper[1]) * u) * (1 - v) +
               (lit(lower[0]) * (1 - u) + lit(lower[1]) * u) * v;
    }
    // 0 in the shadow, 1 in the sun. Seen from near, shadows are soft.
    float SunOn(Vector3 p) const {
        const Vector2 at = Vector2{Dot(p, SunRight), -Dot(p, SunUp)} * sunScale - Vector2{0.5f, 0.5f};
        const float depth = -Dot(p, ToSun) - bias * 0.8f, soft = sunScale * finish.reach * 0.05f;
        if (soft < 0.75f) return SunAt(at, depth);
        static constexpr Vector2 around[] = {{0, 0}, {0.8f, 0.3f}, {-0.3f, 0.8f}, {-0.8f, -0.3f}, {0.3f, -0.8f}};
        float sum = 0;
        for (Vector2 to : around) sum += SunAt(at + to * soft, depth);
        return sum / static_cast<float>(std::size(around));
    }

    // Where to look for what hides the sky.
    void ChooseTaps(float scale) {
        static constexpr Vector2 around[Taps] = {{0.2f, 0.06f}, {-0.1f, 0.28f},  {-0.36f, -0.1f}, {0.12f, -0.45f},
                                                 {0.5f, 0.25f}, {-0.3f, 0.6f},   {-0.72f, -0.3f}, {0.4f, -0.75f},
                                                 {0.9f, 0.2f},  {-0.05f, 0.97f}, {-0.95f, 0.2f},  {-0.35f, -0.9f}};
        for (size_t i = 0; i < Taps; ++i) {
            const int x = Floor(around[i].x * finish.reach * scale + 0.5f),
                      y = Floor(around[i].y * finish.reach * scale + 0.5f);
            taps[i] = y * sights->rough.stride + x;
            tapsX[i / 4][i % 4] = static_cast<float>(x) / scale;
            tapsY[i / 4][i % 4] = static_cast<float>(-y) / scale;
        }
    }
    // How much of the sky is hidden from a place by what stands around it.
    float HiddenAt(size_t at, Vector3 normal) const {
        const float x = Dot(normal, view.right), y = Dot(normal, view.up), z = Dot(normal, view.forward);
        const float* depth = &sights->rough.depths[at];
        Floats sum{};
        for (size_t i = 0; i < Taps / 4; ++i) {
            const int* four = &taps[i * 4];
            const Floats away = Floats{depth[four[0]], depth[four[1]], depth[four[2]], depth[four[3]]} - *depth;
            const Floats distance =
                __builtin_elementwise_sqrt(tapsX[i] * tapsX[i] + tapsY[i] * tapsY[i] + away * away) + 1e-4f;
            const Floats above = (tapsX[i] * x + tapsY[i] * y + away * z) / distance - 0.08f,
                         near = 1 - distance / (2 * finish.reach);
            sum += ((above > 0) & (near > 0)) ? above * near : Floats{};
        }
        return std::min(1.0f, (sum[0] + sum[1] + sum[2] + sum[3]) * 3.2f / Taps);
    }

    // Light changes slowly: it is found for one pixel of many, and spread from there.
    void FindLight(const Area& area) {
        step = std::clamp(RoundToInt(view.scale / 55), 1, 4);
        View from = view;
        from.scale /= static_cast<float>(step);
        const std::vector<Seen> all = SeeAll(from);
        const auto down = [this](int value) { return Floor(static_cast<float>(value) / static_cast<float>(step)); };
        const int reach = CeilToInt(finish.reach * from.scale), margin = reach + 2;
        Sight& rough = sights->rough;
        Look(all,
             {down(area.left) - margin, down(area.top) - margin, down(area.right) + margin, down(area.bottom) + margin},
             rough, true);
        ChooseTaps(from.scale);
        // What lies in the margin only keeps light away from the rest.
        const Area lit{rough.area.left + reach, rough.area.top + reach, rough.area.right - reach,
                       rough.area.bottom - reach};
        for (int y = lit.top; y < lit.bottom; ++y) {
            const auto [first, last] = rough.filled[static_cast<size_t>(y - rough.area.top)];
            for (int x = std::max(rough.area.left + first, lit.left); x < std::min(rough.area.left + last, lit.right);
                 ++x) {
                const size_t at = rough.At(x, y);
                const int32_t shape = rough.shapes[at];
                if (shape == None) continue;
                const Seen& seen = all[static_cast<size_t>(shape)];
                const Vector2 place{static_cast<float>(x) + 0.5f, static_cast<float>(y) + 0.5f};
                const float depth = rough.depths[at];
                const Vector3 normal = seen.NormalAt(place, depth);
                const Vector3 p =
                    view.right * (place.x / from.scale) - view.up * (place.y / from.scale) + view.forward * depth;
                rough.lights[at] = {Dot(normal, ToSun) > -0.2f ? SunOn(p + normal * bias) : 0, HiddenAt(at, normal),
                                    depth};
            }
        }
    }
    void DrawBody(FigurePicture& result) {
        constexpr int BandHeight = 32;
        View from = view;
        from.scale *= static_cast<float>(fine);
        seen = SeeAll(from);
        const auto down = [this](int value) { return Floor(static_cast<float>(value) / static_cast<float>(fine)); };
        const Area whole = AreaOf(seen, fine);
        const Area area =
            Area{down(whole.left), down(whole.top), down(whole.right) + 1, down(whole.bottom) + 1}.And(finish.window);
        if (area.IsEmpty()) return;
        FindLight(area);
        result.bodyX = area.left;
        result.bodyY = area.top;
        result.body = Bitmap(area.Width(), area.Height());
        const auto draw = [&](size_t band) {
            HelpOthers();
            static thread_local Sight sight;
            const int top = area.top + static_cast<int>(band) * BandHeight,
                      bottom = std::min(top + BandHeight, area.bottom);
            // With what borders on it.
            Look(seen, {(area.left - 1) * fine, (top - 1) * fine, (area.right + 1) * fine, (bottom + 1) * fine}, sight);
            for (int y = top; y < bottom; ++y) DrawRow(sight, y, result.body.Row(y - area.top), area);
        };
        const auto bands = static_cast<size_t>((area.Height() + BandHeight - 1) / BandHeight);
        if (finish.isAlone) Share(bands, draw);
        else
            for (size_t band = 0; band < bands; ++band) draw(band);
    }

    // False if it is filled by one part, or by nothing.
    bool IsMixed(const Sight& sight, int x, int y, Samples& samples) const {
        const size_t at = sight.At(x * fine, y * fine);
        const auto stride = static_cast<size_t>(sight.stride);
        const int32_t* parts = &sight.shapes[at];
        const float* depths = &sight.depths[at];
        if (fine == 1) {
            const int32_t middle = parts[0];
            samples.parts[Samples::Middle] = middle;
            samples.depths[Samples::Middle] = depths[0];
            const int32_t *above = parts - stride, *below = parts + stride;
            if (parts[-1] == middle && parts[1] == middle && *above == middle && *below == middle) return false;
            std::array<int32_t, Samples::Count> nearby;
            size_t count = 0;
            for (const int32_t* row : {parts, above, below}) {
                for (int32_t part : {row[0], row[-1], row[1]}) {
                    if (part != None && std::find(nearby.data(), nearby.data() + count, part) == nearby.data() + count)
                        nearby[count++] = part;
                }
            }
            LookAround(seen, nearby.data(), count, static_cast<float>(x) + 0.5f, static_cast<float>(y) + 0.5f, samples);
            return true;
        }
        bool isMixed = false;
        for (int row = 0, i = 0; row < Samples::Side; ++row, parts += stride, depths += stride) {
            for (int column = 0; column < Samples::Side; ++column, ++i) {
                samples.parts[static_cast<size_t>(i)] = parts[column];
                samples.depths[static_cast<size_t>(i)] = depths[column];
                isMixed |= parts[column] != samples.parts[0];
            }
        }
        return isMixed;
    }

    void DrawRow(const Sight& sight, int y, uint32_t* row, const Area& area) const {
        int first = sight.area.Width(), last = 0;
        for (int at = (y - 1) * fine; at < (y + 2) * fine; ++at) {
            const auto& [begin, end] = sight.filled[static_cast<size_t>(at - sight.area.top)];
            first = std::min(first, begin);
            last = std::max(last, end);
        }
        first = std::max(area.left, (sight.area.left + first) / fine - 1);
        last = std::min(area.right, (sight.area.left + last) / fine + 2);
        if (first >= last) return;
        const Surroundings its{.shapes = shapes,
                               .seen = seen,
                               .fine = static_cast<float>(fine),
                               .rough = sights->rough,
                               .step = static_cast<float>(step),
                               .upPerX = view.right.y / view.scale,
                               .upPerY = -view.up.y / view.scale,
                               .upPerDepth = view.forward.y};
        struct Share {
            int x;
            size_t spot;
            int samples;
        };
        static thread_local std::vector<int> columns;
        static thread_local std::vector<Share> shares;
        static thread_local Spots spots;
        columns.resize(static_cast<size_t>(last - first));
        std::iota(columns.begin(), columns.end(), first);
        if (fine == 1) {
            const int* end = DrawInside(sight, y, first, last, its, row + (first - area.left), columns.data());
            columns.resize(static_cast<size_t>(end - columns.data()));
        }
        shares.clear();
        spots.Begin(columns.size() * Samples::Count);
        Samples samples;
        for (int x : columns) {
            const Vector2 corner{static_cast<float>(x), static_cast<float>(y)};
            const auto add = [&](size_t i, int count) {
                const Vector2 at = corner + Samples::PlaceOf(static_cast<int>(i));
                shares.push_back({x, spots.Add(samples.parts[i], at, samples.depths[i]), count});
            };
            if (!IsMixed(sight, x, y, samples)) {
                if (samples.parts[Samples::Middle] != None) add(Samples::Middle, Samples::Count);
                continue;
            }
            // Each part is coloured once, and counts as far as it fills the pixel.
            const size_t own = shares.size();
            for (size_t i = 0; i < Samples::Count; ++i) {
                if (samples.parts[i] == None) continue;
                size_t k = own;
                while (k < shares.size() && spots.parts[shares[k].spot] != samples.parts[i]) ++k;
                if (k == shares.size()) add(i, 1);
                else ++shares[k].samples;
            }
        }
        if (shares.empty()) return;
        spots.Fill();
        ColorSpots(spots, its);
        for (size_t i = 0; i < shares.size();) {
            const int x = shares[i].x;
            Color sum{0, 0, 0, 0};
            for (; i < shares.size() && shares[i].x == x; ++i) {
                const size_t spot = shares[i].spot;
                const float much = shapes[static_cast<size_t>(spots.parts[spot])].color.a *
                                   static_cast<float>(shares[i].samples) / Samples::Count;
                sum = {sum.r + spots.reds[spot] * much, sum.g + spots.greens[spot] * much,
                       sum.b + spots.blues[spot] * much, sum.a + much};
            }
            if (sum.a > 0) row[x - area.left] = ToPixel({sum.r / sum.a, sum.g / sum.a, sum.b / sum.a, sum.a});
        }
    }

    // Both shadows are soft, so they are drawn small and then grown: the one that falls away from the sun, and the dark
    // around the feet.
    void DrawShadow(FigurePicture& result) const {
        if (std::abs(view.forward.y) < 0.05f) return;
        const int grown = std::clamp(RoundToInt(view.scale / 24), 1, 8);
        View small = view;
        small.scale /= static_cast<float>(grown);
        const View below{{1, 0, 0}, {0, 0, 1}, {0, 1, 0}, small.scale};
        const std::vector<Seen> fromBelow = SeeAll(below);
        const Sight& sun = sights->fromSun;
        Sight& feet = sights->fromBelow;
        Look(fromBelow, AreaOf(fromBelow, 1), feet);

        float tall = 0;
        Vector2 low{1e9f, 1e9f}, high{-1e9f, -1e9f};
        for (const BodyPart& shape : shapes) {
            for (Vector3 p : shape.Corners()) {
                tall = std::max(tall, p.y);
                for (Vector3 on : {p - ToSun * (p.y / ToSun.y), Vector3{p.x, 0, p.z}}) {
                    const Vector2 at = small.Project(on);
                    low = {std::min(low.x, at.x), std::min(low.y, at.y)};
                    high = {std::max(high.x, at.x), std::max(high.y, at.y)};
                }
            }
        }
        const int soft = std::max(1, RoundToInt(small.scale * 0.14f));
        const int wide = std::max(1, RoundToInt(small.scale * std::min(0.1f + tall * 0.15f, 0.6f)));
        const int margin = 2 * std::max(soft, wide);
        const int left = Floor(low.x) - margin, top = Floor(low.y) - margin;
        Bitmap falls(Ceil(high.x) + margin - left, Ceil(high.y) + margin - top), stands(falls.width, falls.height);
        for (int y = 0; y < falls.height; ++y) {
            for (int x = 0; x < falls.width; ++x) {
                const float aside = (static_cast<float>(x + left) + 0.5f) / small.scale,
                            up = -(static_cast<float>(y + top) + 0.5f) / small.scale;
                const float away = -(view.right.y * aside + view.up.y * up) / view.forward.y;
                const Vector3 ground = view.right * aside + view.up * up + view.forward * away;
                const int sunX = Floor(Dot(ground, SunRight) * sunScale), sunY = Floor(-Dot(ground, SunUp) * sunScale);
                if (sun.Has(sunX, sunY) && sun.shapes[sun.At(sunX, sunY)] != None) falls.Row(y)[x] = 0xFF000000;
                const int feetX = Floor(ground.x * below.scale), feetY = Floor(-ground.z * below.scale);
                if (feet.Has(feetX, feetY) && feet.depths[feet.At(feetX, feetY)] < 0.6f) stands.Row(y)[x] = 0xFF000000;
            }
        }
        Bitmap both = falls.Silhouette(Color::Hex(0x1C1530, 0.44f), soft);
        Brush(both).Draw(stands.Silhouette(Color::Hex(0x1C1420, 0.4f), wide), 0, 0);
        Area dark{both.width, both.height, 0, 0};
        for (int y = 0; y < both.height; ++y) {
            for (int x = 0; x < both.width; ++x) {
                if (both.Row(y)[x] >> 24 < 4) continue;
                dark = {std::min(dark.left, x - 1), std::min(dark.top, y), std::max(dark.right, x + 2), y + 1};
            }
        }
        dark = Area{dark.left, dark.top - 1, dark.right, dark.bottom + 1}.And({0, 0, both.width, both.height});
        if (dark.IsEmpty()) return;
        result.shadowX = (left + dark.left) * grown;
        result.shadowY = (top + dark.top) * grown;
        result.shadowGrows = grown;
        result.shadow = Bitmap(dark.Width(), dark.Height());
        Brush(result.shadow).Draw(both, -dark.left, -dark.top);
    }

    std::vector<BodyPart> shapes;
    const View view;
    const Finish finish;
    const float bias = std::min(0.05f, finish.reach * 0.05f);  // so that nothing shades itself
    // Small figures are looked at more closely, large ones only where their parts border on each other.
    static constexpr float Large = 110;  // pixels a metre
    const int fine = view.scale < Large ? Samples::Side : 1;
    std::vector<Seen> seen;
    OwnSights sights;
    static constexpr size_t Taps = 12;
    std::array<int, Taps> taps;
    std::array<Floats, Taps / 4> tapsX, tapsY;
    float sunScale = 1;
    int step = 1;
};

}  // namespace

FigurePicture DrawFigure(const std::vector<BodyPart>& shapes, float turn, const View& view, const Finish& finish) {
    if (shapes.empty()) {
        FigurePicture nothing;
        nothing.scale = view.scale;
        return nothing;
    }
    return FigurePainter(shapes, turn, view, finish).Draw();
}

}  // namespace dawn
