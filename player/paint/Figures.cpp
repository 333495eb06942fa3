#include "player/paint/Figures.h"

#include <algorithm>
#include <array>
#include <cmath>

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

    Seen(const BodyPart& shape, const View& view);
    bool IsVisible() const { return right > left; }
    Span<float> Reach(float fromY) const;
    Vector3 At(float fromX, float fromY, float fromDepth) const {
        return perX * fromX + perY * fromY + perDepth * fromDepth;
    }
};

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

// Which shape is seen in each pixel, and how far away.
struct Sight {
    Area area;
    int stride = 0;
    std::vector<float> depths;
    std::vector<int32_t> shapes;
    std::vector<Span<int>> filled;  // of each row

    void Begin(const Area& next) {
        area = next;
        stride = (area.Width() + 2 * Step - 1) / Step * Step;
        const size_t count = static_cast<size_t>(stride) * static_cast<size_t>(area.Height());
        depths.assign(count, Nowhere);
        shapes.assign(count, None);
        filled.assign(static_cast<size_t>(area.Height()), {area.Width(), 0});
    }
    size_t At(int x, int y) const {
        return static_cast<size_t>(y - area.top) * static_cast<size_t>(stride) + static_cast<size_t>(x - area.left);
    }
    bool Has(int x, int y) const { return x >= area.left && y >= area.top && x < area.right && y < area.bottom; }
};

// ---- rows, eight pixels at once ----

INLINED void Keep(float* depths, int32_t* shapes, const Floats8& depth, const Ints8& isThere, int32_t shape) {
    Floats8 before;
    Ints8 whose;
    std::memcpy(&before, depths, sizeof before);
    std::memcpy(&whose, shapes, sizeof whose);
    const Ints8 isNearer = isThere & (depth < before);
    before = isNearer ? depth : before;
    whose = isNearer ? Ints8{} + shape : whose;
    std::memcpy(depths, &before, sizeof before);
    std::memcpy(shapes, &whose, sizeof whose);
}

constexpr Floats8 Rising{0, 1, 2, 3, 4, 5, 6, 7};

INLINED void TakeRoot(Floats8& value) { value = __builtin_elementwise_sqrt(value > 0 ? value : Floats8{}); }

// A row of so many pixels. The first one is that far from the middle of the part.
template <BodyPart::Kind Kind>
INLINED void AddRow(const Seen& seen, float fromX, float fromY, int count, float* depths, int32_t* parts,
                    int32_t part) {
    const Vector3 start = seen.perX * fromX + seen.perY * fromY, ray = seen.perDepth, perX = seen.perX;
    const float bow = seen.bow - seen.bowYY * fromY * fromY, bowX = seen.bowXY * fromY, bowXX = seen.bowXX,
                slantX = seen.slantX, far = seen.depth + seen.slantY * fromY;
    const float radius = seen.radius, grows = seen.grows, square = seen.square, inSquare = 1 / square;
    const bool isTurned = seen.isTurned;
    for (int i = 0; i < count; i += Step) {
        const Floats8 along = Rising + static_cast<float>(i);
        Floats8 depth;
        Ints8 isThere = along < static_cast<float>(count);
        if constexpr (Kind == BodyPart::Kind::Ball) {
            const Floats8 aside = along + fromX;
            Floats8 root = bow - aside * (bowX + bowXX * aside);
            isThere &= root >= 0;
            TakeRoot(root);
            depth = far + slantX * aside - root;
        } else {
            const Floats8 x = start.x + perX.x * along, y = start.y + perX.y * along, z = start.z + perX.z * along;
            if constexpr (Kind == BodyPart::Kind::Cone) {
                const Floats8 wide = radius + grows * y;
                const Floats8 half = ray.x * x + ray.z * z - grows * ray.y * wide;
                Floats8 root = half * half - square * (x * x + z * z - wide * wide);
                isThere &= root >= 0;
                TakeRoot(root);
                depth = (isTurned ? root - half : -half - root) * inSquare;
                const Floats8 height = y + ray.y * depth;
                isThere &= (height >= 0) & (height <= 1);
            } else if constexpr (Kind == BodyPart::Kind::Ring) {
                depth = -y / ray.y;
                const Floats8 atX = x + ray.x * depth, atZ = z + ray.z * depth, away = atX * atX + atZ * atZ;
                isThere &= (away <= radius * radius) & (away >= grows * grows);
            } else {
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
        Keep(depths + i, parts + i, depth, isThere, part);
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

// ---- the painter ----

class FigurePainter {
public:
    FigurePainter(const std::vector<BodyPart>& given, float turn, const View& view, const Finish& finish)
        : shapes(given), view(view), finish(finish) {
        const float turnCos = Cos(turn * DegreesToRadians), turnSin = Sin(turn * DegreesToRadians);
        for (BodyPart& shape : shapes) {
            for (Vector3* way : {&shape.middle, &shape.right, &shape.up, &shape.ahead})
                *way = {way->x * turnCos + way->z * turnSin, way->y, way->z * turnCos - way->x * turnSin};
            inverses.push_back(Inverse(shape));
        }
    }

    SolidPicture Draw() {
        SolidPicture result{.scale = view.scale};
        LookFromSun();
        DrawBody(result);
        if (finish.hasShadow) DrawShadow(result);
        return result;
    }

private:
    static constexpr int Fine = 3;  // each pixel is the mean of so many in both directions

    struct Light {
        float sun = 0, hidden = 0;
    };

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
    static void Look(const std::vector<Seen>& all, const Area& area, Sight& sight) {
        sight.Begin(area);
        for (size_t i = 0; i < all.size(); ++i) {
            if (all[i].IsVisible()) AddPart(all[i], sight, static_cast<int32_t>(i));
        }
    }

    Vector3 NormalAt(int32_t number, Vector3 own) const {
        const BodyPart& shape = shapes[static_cast<size_t>(number)];
        const auto& [x, y, z] = inverses[static_cast<size_t>(number)];
        switch (shape.kind) {
            case BodyPart::Kind::Ball: break;
            case BodyPart::Kind::Cone: {
                const float grows = shape.endRadius - shape.radius;
                own.y = -grows * (shape.radius + grows * own.y);
                if (shape.isTurned) own = -own;
                break;
            }
            case BodyPart::Kind::Ring: own = {0, shape.isTurned ? -1.0f : 1.0f, 0}; break;
            case BodyPart::Kind::Box: {
                const Vector3 far{std::abs(own.x), std::abs(own.y), std::abs(own.z)};
                own = far.x >= far.y && far.x >= far.z ? Vector3{std::copysign(1.0f, own.x), 0, 0}
                      : far.y >= far.z                 ? Vector3{0, std::copysign(1.0f, own.y), 0}
                                                       : Vector3{0, 0, std::copysign(1.0f, own.z)};
                break;
            }
        }
        const Vector3 normal = x * own.x + y * own.y + z * own.z;
        return normal / std::sqrt(normal.SquaredLength() + 1e-20f);
    }

    // Which parts lie in the shadow of others.
    void LookFromSun() {
        const View from{SunRight, SunUp, -ToSun, view.scale > 60 ? view.scale / 2 : view.scale};
        sunScale = from.scale;
        const std::vector<Seen> all = SeeAll(from);
        Look(all, AreaOf(all, 2), sun);
    }
    float SunAt(Vector2 at, float depth) const {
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
            taps[i] = y * rough.stride + x;
            tapsX[i / 4][i % 4] = static_cast<float>(x) / scale;
            tapsY[i / 4][i % 4] = static_cast<float>(-y) / scale;
        }
    }
    // How much of the sky is hidden from a place by what stands around it.
    float Hidden(size_t at, Vector3 normal) const {
        const float x = Dot(normal, view.right), y = Dot(normal, view.up), z = Dot(normal, view.forward);
        const float* depth = &rough.depths[at];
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
        Look(all,
             {down(area.left) - margin, down(area.top) - margin, down(area.right) + margin, down(area.bottom) + margin},
             rough);
        ChooseTaps(from.scale);
        suns.assign(rough.depths.size(), 0);
        hidden.assign(rough.depths.size(), 0);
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
                const Vector3 normal = NormalAt(shape, seen.At(place.x - seen.x, place.y - seen.y, depth - seen.depth));
                const Vector3 p =
                    view.right * (place.x / from.scale) - view.up * (place.y / from.scale) + view.forward * depth;
                suns[at] = Dot(normal, ToSun) > -0.2f ? SunOn(p + normal * bias) : 0;
                hidden[at] = Hidden(at, normal);
            }
        }
    }
    Light LightAt(Vector2 pixel, float depth) const {
        const Vector2 at = pixel / static_cast<float>(step) - Vector2{0.5f, 0.5f};
        const int x = Floor(at.x), y = Floor(at.y);
        const float u = at.x - static_cast<float>(x), v = at.y - static_cast<float>(y);
        const size_t first = rough.At(x, y), next = static_cast<size_t>(rough.stride);
        const Floats shares{(1 - u) * (1 - v), u * (1 - v), (1 - u) * v, u * v};
        const std::array<size_t, 4> from{first, first + 1, first + next, first + next + 1};
        const auto all = [&from](const std::vector<float>& values) {
            return Floats{values[from[0]], values[from[1]], values[from[2]], values[from[3]]};
        };
        // What lies elsewhere has another light.
        const Floats apart = all(rough.depths) - depth, much = (shares + 1e-3f) / (1 + apart * apart * 2000);
        const auto sum = [](Floats four) { return four[0] + four[1] + four[2] + four[3]; };
        const float whole = sum(much) + 1e-20f;
        return {sum(all(suns) * much) / whole, sum(all(hidden) * much) / whole};
    }

    void DrawBody(SolidPicture& result) {
        constexpr int BandHeight = 8;
        View from = view;
        from.scale *= Fine;
        fine = SeeAll(from);
        const auto down = [](int value) { return Floor(static_cast<float>(value) / Fine); };
        const Area whole = AreaOf(fine, Fine);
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
            Look(fine, {area.left * Fine, top * Fine, area.right * Fine, bottom * Fine}, sight);
            for (int y = top; y < bottom; ++y) DrawRow(sight, y, result.body.Row(y - area.top));
        };
        const auto bands = static_cast<size_t>((area.Height() + BandHeight - 1) / BandHeight);
        if (finish.isAlone) Share(bands, draw);
        else
            for (size_t band = 0; band < bands; ++band) draw(band);
    }

    Color ColorAt(int32_t shape, int x, int y, float depth) const {
        const Seen& seen = fine[static_cast<size_t>(shape)];
        const Vector2 place{static_cast<float>(x) + 0.5f, static_cast<float>(y) + 0.5f};
        const Vector3 normal = NormalAt(shape, seen.At(place.x - seen.x, place.y - seen.y, depth - seen.depth));
        const Light light = LightAt(place / Fine, depth);
        const float height =
            (view.right.y * place.x - view.up.y * place.y) / (view.scale * Fine) + view.forward.y * depth;
        return InLight(shapes[static_cast<size_t>(shape)].color, normal, height, light.sun, light.hidden);
    }

    void DrawRow(const Sight& sight, int y, uint32_t* row) const {
        constexpr int All = Fine * Fine;
        int first = sight.area.Width(), last = 0;
        for (int i = 0; i < Fine; ++i) {
            const auto& [begin, end] = sight.filled[static_cast<size_t>(y * Fine + i - sight.area.top)];
            first = std::min(first, begin);
            last = std::max(last, end);
        }
        last = std::min(last, sight.area.Width());
        for (int x = first / Fine; x * Fine < last; ++x) {
            const int left = sight.area.left + x * Fine;
            const size_t at = sight.At(left, y * Fine);
            const auto sample = [&](int i) { return at + static_cast<size_t>(i / Fine * sight.stride + i % Fine); };
            const int32_t middle = sight.shapes[sample(All / 2)];
            bool isWhole = true;
            for (int i = 0; i < All; ++i) isWhole &= sight.shapes[sample(i)] == middle;
            if (isWhole) {
                if (middle != None)
                    row[x] = ToPixel(ColorAt(middle, left + 1, y * Fine + 1, sight.depths[sample(All / 2)]));
                continue;
            }
            // Each shape is coloured once, and counts as far as it fills the pixel.
            std::array<int32_t, All> found;
            std::array<Color, All> colors;
            size_t count = 0;
            Color sum{0, 0, 0, 0};
            for (int i = 0; i < All; ++i) {
                const int32_t shape = sight.shapes[sample(i)];
                if (shape == None) continue;
                size_t k = 0;
                while (k < count && found[k] != shape) ++k;
                if (k == count) {
                    found[count] = shape;
                    colors[count++] = ColorAt(shape, left + i % Fine, y * Fine + i / Fine, sight.depths[sample(i)]);
                }
                const Color& color = colors[k];
                sum = {sum.r + color.r * color.a, sum.g + color.g * color.a, sum.b + color.b * color.a,
                       sum.a + color.a};
            }
            if (sum.a > 0) row[x] = ToPixel({sum.r / sum.a, sum.g / sum.a, sum.b / sum.a, sum.a / All});
        }
    }

    // Both shadows are soft, so they are drawn small and then grown: the one that falls away from the sun, and the dark
    // around the feet.
    void DrawShadow(SolidPicture& result) const {
        if (std::abs(view.forward.y) < 0.05f) return;
        const int grown = std::clamp(RoundToInt(view.scale / 24), 1, 8);
        View small = view;
        small.scale /= static_cast<float>(grown);
        const View below{{1, 0, 0}, {0, 0, 1}, {0, 1, 0}, small.scale};
        const std::vector<Seen> fromBelow = SeeAll(below);
        static thread_local Sight feet;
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
        result.shadow = Bitmap(dark.Width() * grown, dark.Height() * grown);
        const auto reach = [grown](int pixels) { return static_cast<float>(pixels * grown); };
        Brush(result.shadow)
            .Draw(both, {-reach(dark.left), -reach(dark.top)}, {reach(both.width), 0}, {0, reach(both.height)});
    }

    std::vector<BodyPart> shapes;
    std::vector<std::array<Vector3, 3>> inverses;
    const View view;
    const Finish finish;
    const float bias = std::min(0.05f, finish.reach * 0.05f);  // so that nothing shades itself
    std::vector<Seen> fine;
    Sight sun, rough;
    static constexpr size_t Taps = 12;
    std::array<int, Taps> taps;
    std::array<Floats, Taps / 4> tapsX, tapsY;
    std::vector<float> suns, hidden;  // the light in each pixel of the rough sight
    float sunScale = 1;
    int step = 1;
};

}  // namespace

SolidPicture DrawFigure(const std::vector<BodyPart>& shapes, float turn, const View& view, const Finish& finish) {
    if (shapes.empty()) return {.scale = view.scale};
    return FigurePainter(shapes, turn, view, finish).Draw();
}

}  // namespace dawn
