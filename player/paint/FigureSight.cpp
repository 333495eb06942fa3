/*
 * Finds which part of a figure lies nearest in a pixel, and how deep, by solving a small equation
 * for a part instead of drawing a mesh. The constructor of Seen prepares a part for one view: it
 * turns the shape's axes into steps per pixel and per metre of depth. AddPart then walks the rows
 * the part covers, lets Reach narrow them, and keeps the nearer depth and part number in the
 * Sight. LookAround asks the same equations, through Meet, at eight places within a single pixel.
 * A Seen fits just the view and scale it was made with.
 */
#include "player/paint/FigureSight.h"

#include <cstring>

namespace dawn::figures {

namespace {

Floats ToFloats(Vector3 v) { return {v.x, v.y, v.z, 0}; }

// The three directions in which each of a shape's own coordinates grows, and nothing else does.
std::array<Vector3, 3> Inverse(const BodyPart& shape) {
    // The cross of two axes is at right angles to both, so a dot with it ignores them. Divided by
    // the volume it gives 1 for the remaining axis, even if the axes are skewed or stretched.
    const Vector3 right = Cross(shape.up, shape.ahead), up = Cross(shape.ahead, shape.right),
                  ahead = Cross(shape.right, shape.up);
    const float volume = Dot(shape.right, right);
    // A shape pressed flat has no inverse. The zeros make perDepth zero, by which the constructor
    // knows that it has to hide the part.
    if (std::abs(volume) < 1e-15f) return {};
    return {right / volume, up / volume, ahead / volume};
}

}  // namespace

Seen::Seen(const BodyPart& shape, const View& view)
    : kind(shape.kind), isTurned(shape.isTurned), depth(Dot(shape.middle, view.forward)), radius(shape.radius) {
    const auto [rowX, rowY, rowZ] = Inverse(shape);
    const auto own = [&, x = rowX, y = rowY, z = rowZ](Vector3 way) {
        return Vector3{Dot(x, way), Dot(y, way), Dot(z, way)};
    };
    // With perpendicular axes, right being 0.2 metres long and along view.right, at 100 pixels a
    // metre this is 1 / 0.2 / 100 = 0.05: a ball's edge is reached after 20 pixels.
    perX = own(view.right / view.scale);
    // Negative because pixels count downwards, while view.up points up.
    perY = own(view.up / -view.scale);
    perDepth = own(view.forward);
    const float grown = kind == BodyPart::Kind::Cone ? shape.endRadius - shape.radius : 0, way = isTurned ? -1 : 1;
    // Turns a change of place in own coordinates into a change of the normal. The side of a cone
    // obeys x² + z² = (radius + grown * y)², whose gradient is x, -grown * (radius + grown * y),
    // z. The part with y belongs here, the constant one goes into faces. Summing the inverse rows,
    // not the axes, keeps normals upright on stretched shapes.
    const auto facing = [&, x = rowX, y = rowY, z = rowZ](Vector3 its) {
        if (kind == BodyPart::Kind::Cone) its = Vector3{its.x, -grown * grown * its.y, its.z} * way;
        return ToFloats(x * its.x + y * its.y + z * its.z);
    };
    if (kind == BodyPart::Kind::Box) {
        // A box has no changing normal: these three hold the normals of its sides, and SideAt
        // chooses one and its sign.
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
    // How far a circle of radius 1 around up reaches on the screen. If aside.x is 3 and ahead.x is
    // 4, it reaches 5 pixels to either side.
    const Vector2 flat{std::sqrt(aside.x * aside.x + ahead.x * ahead.x),
                       std::sqrt(aside.y * aside.y + ahead.y * ahead.y)};
    const auto reach = [&](Vector2 least, Vector2 most) {
        left = x + least.x;
        top = y + least.y;
        right = x + most.x;
        bottom = y + most.y;
    };
    // Makes IsVisible false. It has to come after reach, which would set right again.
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
            // Where a ray meets a ball is a quadratic in depth. Its solution is split into a
            // plane, the slants, and a root, the bow, so that Meet needs few steps for a pixel.
            // For a ball of 0.2 metres seen straight on, square is 25 and bow 0.04, so its middle
            // pixel lies 0.2 metres before its middle.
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
            // The middle of a cone is the centre of its lower end, and up leads to the other. The
            // box around both end circles holds all between them.
            reach({std::min(-low.x, up.x - high.x), std::min(-low.y, up.y - high.y)},
                  {std::max(low.x, up.x + high.x), std::max(low.y, up.y + high.y)});
            // Leaves x² + z² - grows² * y² of the ray, the factor of depth² in the cone's
            // equation. Near 0 the ray runs along the side, and Meet would divide by nothing.
            square -= perDepth.y * perDepth.y * (1 + grows * grows);
            if (std::abs(square) < 1e-6f) hide();
            break;
        }
        case BodyPart::Kind::Ring:
            reach(-flat * radius, flat * radius);
            // A ring does not grow: the field holds the radius of its hole, and Meet reads it so.
            grows = shape.endRadius;
            // Seen from its edge or from behind, a ring is hidden. Unturned, its up must point
            // against the ray. This also keeps Meet from dividing by a ray.y of 0.
            if (std::abs(perDepth.y) < 1e-4f || (perDepth.y > 0) != isTurned) hide();
            break;
        case BodyPart::Kind::Box: {
            const Vector2 half{std::abs(aside.x) + std::abs(up.x) + std::abs(ahead.x),
                               std::abs(aside.y) + std::abs(up.y) + std::abs(ahead.y)};
            reach(-half, half);
            // Meet divides by all three, so a ray along a side gets a tiny slope instead of 0.
            for (float* along : {&perDepth.x, &perDepth.y, &perDepth.z}) {
                if (std::abs(*along) < 1e-5f) *along = 1e-5f;
            }
            break;
        }
    }
}

Vector3 Seen::NormalAt(Vector2 place, float itsDepth) const {
    // The place must be in pixels of the view this was made for, and the depth in metres along its
    // forward.
    const float fromX = place.x - x, fromY = place.y - y, fromDepth = itsDepth - depth;
    const Floats normal = kind == BodyPart::Kind::Box
                              ? SideAt(fromX, fromY, fromDepth)
                              : faces + facesPerX * fromX + facesPerY * fromY + facesPerDepth * fromDepth;
    return Vector3{normal[0], normal[1], normal[2]}.Normalized();
}

// Between which pixels the bow of a row is above 0.
INLINED Span<float> Seen::Reach(float fromY) const {
    // The same root that Meet takes, as a function of the pixels from the middle. A ball of 20
    // pixels radius, 12 pixels above its middle, gives 16 to either side.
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
    // If it does not bend down, the pixels above 0 are not one closed stretch, so the whole width
    // is tried.
    if (bend > -1e-12f) return {left, right};
    const float under = half * half - bend * start;
    // The row misses the part; AddRows skips a span whose ends are equal.
    if (under <= 0) return {0, 0};
    const float reach = std::sqrt(under) / -bend, middle = x - half / bend;
    return {std::max(left, middle - reach), std::min(right, middle + reach)};
}

// ---- rows, eight pixels at once ----

namespace {

INLINED void Keep(Floats8& nearest, Ints8& whose, const Floats8& depth, const Ints8& isThere, int32_t part) {
    // Strictly nearer: at equal depth the part that was added first stays.
    const Ints8 isNearer = isThere & (depth < nearest);
    nearest = isNearer ? depth : nearest;
    whose = isNearer ? Ints8{} + part : whose;
}

// Places that miss the part have a negative root. It becomes 0 here, and isThere already leaves
// them out.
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
        // Where square is positive, a part that is not turned shows its near wall, and a turned
        // one the far wall, seen from inside.
        depth = (seen.isTurned ? root - half : -half - root) * (1 / seen.square);
        const Floats8 height = y + ray.y * depth;
        // The equation describes an endless double cone; this cuts out the piece between its ends,
        // which stay open.
        isThere &= (height >= 0) & (height <= 1);
    } else if constexpr (Kind == BodyPart::Kind::Ring) {
        depth = -y / ray.y;
        const Floats8 atX = x + ray.x * depth, atZ = z + ray.z * depth, away = atX * atX + atZ * atZ;
        isThere &= (away <= radius * radius) & (away >= grows * grows);
    } else if constexpr (Kind == BodyPart::Kind::Box) {
        Floats8 leaves{};
        leaves += Nowhere;
        depth = -leaves;
        // The box is what lies between three pairs of planes at -1 and 1. The ray is inside from
        // the last entry to the first exit; if the exit comes earlier, it misses.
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
    // The last step may touch up to seven places past count. They are written back unchanged, and
    // the stride of a Sight leaves room for them.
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
        // A pixel too many does no harm, since Meet tests each one; one too few would leave a gap
        // in the edge.
        const int from = std::max(area.left, Floor(first)), end = std::min(area.right, Ceil(last) + 1);
        if (first >= last || from >= end) continue;
        auto& filled = to.filled[static_cast<size_t>(y - area.top)];
        // Begin clears just this span for the next picture, so whatever is written must lie within
        // it.
        filled = {std::min(filled.first, from - area.left), std::max(filled.last, end - area.left)};
        const size_t at = to.At(from, y);
        AddRow<Kind>(seen, static_cast<float>(from) + 0.5f - seen.x, fromY, end - from, to.depths.data() + at,
                     to.shapes.data() + at, part);
    }
}

}  // namespace

FOR_EACH_PROCESSOR void AddPart(const Seen& seen, Sight& to, int32_t part) {
    switch (seen.kind) {
        case BodyPart::Kind::Ball: return AddRows<BodyPart::Kind::Ball>(seen, to, part);
        case BodyPart::Kind::Cone: return AddRows<BodyPart::Kind::Cone>(seen, to, part);
        case BodyPart::Kind::Ring: return AddRows<BodyPart::Kind::Ring>(seen, to, part);
        case BodyPart::Kind::Box: return AddRows<BodyPart::Kind::Box>(seen, to, part);
    }
}

FOR_EACH_PROCESSOR void LookAround(const std::vector<Seen>& all, const int32_t* nearby, size_t count, float x, float y,
                                   Samples& samples) {
    constexpr float Third = 1.0f / 3;
    // A third of a pixel around the middle, row by row, in the order of Samples with its middle
    // left out.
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
    // Four values go to places 0 to 3 and four to 5 to 8. Place 4 is the middle, which the caller
    // has to fill.
    const auto put = [](auto& list, const auto& eight) {
        std::memcpy(list.data(), &eight, 16);
        std::memcpy(list.data() + 5, reinterpret_cast<const char*>(&eight) + 16, 16);
    };
    put(samples.depths, nearest);
    put(samples.parts, whose);
}

}  // namespace dawn::figures
