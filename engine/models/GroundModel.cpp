#include "engine/models/GroundModel.h"

#include <algorithm>
#include <cmath>
#include <utility>

#include "engine/base/Fields.h"
#include "engine/models/Mesh.h"
#include "engine/models/Noise.h"

namespace dawn {

namespace {

// A place with what differs from one to the next there, 0 to 1: over some metres, and from hand to hand.
struct Spot {
    Vector2 at;
    float broad, fine;
};

Color Mix(uint32_t dark, uint32_t light, float t) { return Lerp(Color::Hex(dark), Color::Hex(light), t); }
float Within(float value) { return value - static_cast<float>(CellOf(value)); }

// Stones lie about, at most one in each cell, lit from the left.
void AddStones(Color& color, Vector2 at, float cells, float share) {
    const Vector2 p = at * cells;
    const int x = CellOf(p.x), y = CellOf(p.y);
    const float chance = Grain(x + 71, y - 13);
    if (chance > share) return;
    const float radius = 0.14f + 0.2f * chance / share;
    const Vector2 from = p - Vector2{static_cast<float>(x) + 0.35f + 0.3f * Grain(x, y + 5),
                                     static_cast<float>(y) + 0.35f + 0.3f * Grain(x + 9, y)};
    const float away = from.Length() / radius;
    if (away < 1) color = Shade(Lerp(Color::Hex(0xB7A48A), color, 0.35f), 1 - 0.3f * (from.x + from.y) / radius);
    else if (away < 1.5f && from.x + from.y > 0) color = Shade(color, 0.86f);
}

// Blades that stand together where the ground is a little wetter.
Color WithTufts(Color color, const Spot& spot, Color blades, float from) {
    const float much =
        Clamp01((Noise(spot.at * 0.21f + Vector2{40, 7}) * 0.7f + Noise(spot.at * 1.7f) * 0.3f - from) * 5);
    const float blade = Noise({spot.at.x * 7, spot.at.y * 7});
    return Lerp(color, Shade(blades, 0.8f + 0.45f * blade), much * Clamp01(0.35f + blade * 0.8f));
}

// Where the ground has dried into plates: how near the next crack is, 0 in it and growing away from it.
float FromCrack(Vector2 p) {
    const int x = CellOf(p.x), y = CellOf(p.y);
    float first = 9, second = 9;
    for (int i = x - 1; i <= x + 1; ++i) {
        for (int j = y - 1; j <= y + 1; ++j) {
            const Vector2 way =
                Vector2{static_cast<float>(i) + Grain(i, j + 31), static_cast<float>(j) + Grain(i + 17, j)} - p;
            const float far = way.Length();
            if (far < first) second = std::exchange(first, far);
            else second = std::min(second, far);
        }
    }
    return second - first;
}

Color ColorOf(GroundKind kind, const Spot& spot) {
    const float t = (spot.broad - 0.5f) * 1.5f + 0.5f, grain = 1 + (spot.fine - 0.5f) * 0.11f;
    Color color;
    switch (kind) {
        case GroundKind::Desert:
            color = WithTufts(Mix(0xCAA268, 0xE8C48A, t), spot, Color::Hex(0x93984C), 0.55f);
            AddStones(color, spot.at, 1.1f, 0.16f);
            break;
        case GroundKind::Grass:
            color = WithTufts(Mix(0x7C9A45, 0x9DB45A, t), spot, Color::Hex(0x5F8A3A), 0.42f);
            if (Grain(CellOf(spot.at.x * 5), CellOf(spot.at.y * 5)) > 0.985f) color = Color::Hex(0xF4E7A8);  // flowers
            break;
        case GroundKind::Snow: color = Mix(0xCBDAE8, 0xF4F8FC, t); break;
        case GroundKind::Ash:
            color = Mix(0x4C4744, 0x6F6862, t);
            AddStones(color, spot.at, 1.1f, 0.2f);
            break;
        case GroundKind::Concrete: {
            const bool isJoint = Within(spot.at.x / 2.4f) < 0.035f || Within(spot.at.y / 2.4f) < 0.035f;
            color = Shade(Mix(0xA39C8F, 0xB9B2A4, t), isJoint ? 0.82f : 1);
            break;
        }
        case GroundKind::Asphalt: {
            const float crack = std::abs(Noise(spot.at * 0.45f + Vector2{3, 90}) - 0.5f);
            color = Shade(Mix(0x6C6868, 0x807B7A, t), crack < 0.008f ? 0.78f : 1);
            break;
        }
        case GroundKind::Water:
            color = Mix(0x35728F, 0x5BA3BD, t + 0.5f * (Noise({spot.at.x * 0.8f, spot.at.y * 2.6f}) - 0.5f));
            break;
        case GroundKind::Soil:
            color = Mix(0x735238, 0x93704F, t);
            AddStones(color, spot.at, 1.4f, 0.1f);
            break;
        case GroundKind::Salt: {
            const float crack = FromCrack(spot.at * 0.62f);
            color = Shade(Mix(0xE2D9CC, 0xFBF6EC, t), crack < 0.05f ? 0.84f : crack < 0.1f ? 1.04f : 1);
            break;
        }
        case GroundKind::Seabed: {
            // Ripples that the last water left, damp places, and shells.
            const float wave = Noise(spot.at * 0.2f) * 7 + spot.at.x * 1.1f + spot.at.y * 0.4f, ripple = Within(wave);
            const float damp = Clamp01((Noise(spot.at * 0.09f + Vector2{31, 8}) - 0.56f) * 7);
            color = Shade(Mix(0xBFAF93, 0xDCCDB0, t), 0.97f + 0.07f * std::abs(ripple * 2 - 1));
            color = Lerp(color, Color::Hex(0x8E9A94), damp * 0.75f);
            if (Grain(CellOf(spot.at.x * 6), CellOf(spot.at.y * 6) + 3) > 0.991f) color = Color::Hex(0xF7EFE2);
            AddStones(color, spot.at, 0.9f, 0.05f);
            break;
        }
        case GroundKind::Slag: {
            const float crack = FromCrack(spot.at * 0.5f),
                        heat = Clamp01((Noise(spot.at * 0.07f + Vector2{9, 50}) - 0.66f) * 9);
            color = Mix(0x4A3F3C, 0x6E5A50, t);
            if (crack < 0.07f) color = Lerp(Shade(color, 0.75f), Color::Hex(0xFF7A2C), heat);
            AddStones(color, spot.at, 1.3f, 0.14f);
            break;
        }
        case GroundKind::Moss:
            color = WithTufts(Mix(0x57513C, 0x736A4A, t), spot, Color::Hex(0x5F7A3C), 0.4f);
            if (Grain(CellOf(spot.at.x * 4), CellOf(spot.at.y * 4) + 7) > 0.992f)
                color = Color::Hex(0xCFE0C8);  // mushrooms
            break;
        case GroundKind::Stone: {
            const float layer = Within(spot.at.x * 0.24f + spot.at.y * 0.13f + Noise(spot.at * 0.16f) * 1.6f);
            color = Shade(Mix(0x98918A, 0xB9B1A4, t), layer < 0.06f ? 0.82f : 0.96f + layer * 0.08f);
            color = WithTufts(color, spot, Color::Hex(0x7F8F58), 0.6f);
            AddStones(color, spot.at, 1.0f, 0.1f);
            break;
        }
    }
    return Shade(color, grain);
}

// How far a place lies from the road's middle line, and how far along it.
struct OnRoad {
    float aside, along;
};
OnRoad Nearest(const GroundPlan::Road& road, Vector2 place) {
    OnRoad nearest{1e9f, 0};
    float before = 0;
    for (size_t i = 1; i < road.points.size(); ++i) {
        const Vector2 from = road.points[i - 1], way = road.points[i] - from;
        const float length = way.Length();
        if (length <= 0) continue;
        const float t = Clamp01(Dot(place - from, way) / (length * length));
        const float aside = Distance(place, from + way * t);
        if (aside < nearest.aside) nearest = {aside, before + t * length};
        before += length;
    }
    return nearest;
}

}  // namespace

Color GroundPlan::At(Vector2 place) const {
    if (repeats <= 0) return Once(place);
    // The beginning grows out of what lies behind the end.
    const float along = place.y - std::floor(place.y / repeats) * repeats, seam = repeats * 0.15f;
    const Color color = Once({place.x, along});
    return along < seam ? Lerp(Once({place.x, along + repeats}), color, along / seam) : color;
}

Color GroundPlan::Once(Vector2 place) const {
    const Spot spot{place, Noise(place * 0.11f) * 0.6f + Noise(place * 0.37f) * 0.4f,
                    Noise(place * 2.3f) * 0.5f + Grain(CellOf(place.x * 9), CellOf(place.y * 9)) * 0.5f};
    Color color = ColorOf(kind, spot);

    const float ragged = (Noise(place * 0.9f) - 0.5f) * 1.4f;
    for (const Patch& patch : patches) {
        const Vector2 half = patch.size * 0.5f, from = place - patch.at;
        float inside;  // metres from its edge
        if (patch.isRound) {
            const float out = Vector2{from.x / half.x, from.y / half.y}.Length();
            inside = (1 - out) * std::min(half.x, half.y);
        } else {
            inside = std::min(half.x - std::abs(from.x), half.y - std::abs(from.y));
        }
        const bool isBuilt = patch.kind == GroundKind::Concrete || patch.kind == GroundKind::Asphalt;
        if (!isBuilt) inside += ragged;
        if (inside <= 0) continue;
        Color own = ColorOf(patch.kind, spot);
        if (isBuilt && inside < 0.3f) own = Shade(own, 1.18f);
        color = Lerp(color, own, inside * (isBuilt ? 8.0f : 1.6f));
    }
    return WithRoads(color, spot.broad, spot.fine, place);
}

Color GroundPlan::WithRoads(Color below, float broad, float fine, Vector2 place) const {
    constexpr float Kerb = 0.16f, Pavement = 1.15f;
    float first = -1e9f, second = -1e9f;  // metres into the two nearest roads
    OnRoad on{};
    bool isMarked = false;
    for (const Road& road : roads) {
        const OnRoad nearest = Nearest(road, place);
        const float inside = road.width / 2 - nearest.aside;
        if (inside > first) {
            second = std::exchange(first, inside);
            on = nearest;
            isMarked = road.isMarked;
        } else {
            second = std::max(second, inside);
        }
    }
    if (road != GroundKind::Asphalt) return WithTrack(below, broad, fine, place, first, on.aside);
    if (first < -Pavement) return first < -Pavement - 0.12f ? below : Shade(below, 0.8f);
    // Nobody sweeps: sand lies on the pavement and along the kerbs.
    const float sand = Noise(place * 0.33f) * 0.6f + Noise(place * 1.4f) * 0.4f;
    if (first < 0) {
        const bool isJoint = Within(place.x / 1.2f) < 0.06f || Within(place.y / 1.2f) < 0.06f;
        const Color slab = Shade(Mix(0xB3A48C, 0xC9BA9F, broad), (isJoint ? 0.87f : 1) + (fine - 0.5f) * 0.08f);
        if (first > -Kerb) return Shade(slab, first > -0.05f ? 0.62f : 1.12f);
        return Lerp(slab, below, (sand - 0.52f) * 5);
    }
    Color color = ColorOf(GroundKind::Asphalt, {place, broad, fine});
    const Color paint = Color::Hex(0xEBD9AE);
    const float worn = 0.85f - 0.5f * Clamp01((sand - 0.45f) * 4);
    if (isMarked && second < 0) {
        const bool isCrossing = second > -2.1f && second < -0.6f;  // where people cross, beside another road
        const bool isLine = isCrossing ? Within((on.aside + 0.24f) / 0.96f) < 0.5f && first > 0.3f
                                       : second < -2.8f && on.aside < 0.1f && std::fmod(on.along, 3.2f) < 1.7f;
        // Most crossings have long been worn away.
        const float left = isCrossing ? Clamp01((Noise(place * 0.06f + Vector2{5, 5}) - 0.5f) * 6) * 0.8f : 1;
        if (isLine) color = Lerp(color, paint, worn * left);
    }
    const float drift = Clamp01((sand - 0.3f - first * 0.45f) * 3) * (second > 0 ? 0 : 0.7f);
    return Lerp(color, Shade(below, 0.94f), drift);
}

Color GroundPlan::WithTrack(Color below, float broad, float fine, Vector2 place, float inside, float aside) const {
    const float edge = inside - 0.5f + (Noise(place * 0.8f) - 0.5f) * 1.5f;
    if (edge <= 0) return below;
    const bool isRut = std::abs(aside - 0.95f) < 0.28f && Noise(place * 0.5f + Vector2{4, 4}) > 0.32f;
    return Lerp(below, Shade(ColorOf(road, {place, broad, fine}), isRut ? 0.86f : 1), edge * 1.3f);
}

GroundPlan GroundPlan::Near(Rect area) const {
    if (repeats > 0) return *this;
    constexpr float Around = 3;  // pavements, crossings and ragged edges
    const Rect wide{area.x - Around, area.y - Around, area.width + 2 * Around, area.height + 2 * Around};
    GroundPlan near{.kind = kind, .road = road};
    for (const Patch& patch : patches) {
        const Vector2 low = patch.at - patch.size * 0.5f;
        if (Rect{low.x, low.y, patch.size.x, patch.size.y}.Overlaps(wide)) near.patches.push_back(patch);
    }
    for (const Road& road : roads) {
        for (size_t i = 1; i < road.points.size(); ++i) {
            const Vector2 a = road.points[i - 1], b = road.points[i];
            const float half = road.width / 2;
            const Rect frame{std::min(a.x, b.x) - half, std::min(a.y, b.y) - half, std::abs(a.x - b.x) + road.width,
                             std::abs(a.y - b.y) + road.width};
            if (!frame.Overlaps(wide)) continue;
            near.roads.push_back(road);
            break;
        }
    }
    return near;
}

void GroundModel::SetPlan(GroundPlan value) {
    plan = std::move(value);
    look = NextLook();
}

int GroundModel::NextLook() {
    static int last = 0;
    return ++last;
}

Bounds GroundModel::WorldBounds() const { return {Owner().Position(), {size.x / 2, 0, size.y / 2}}; }

void GroundPlan::Road::Describe(Fields& fields) { FIELDS(points, width, isMarked); }
void GroundPlan::Patch::Describe(Fields& fields) { FIELDS(at, size, kind, isRound); }
void GroundModel::Describe(Fields& fields) {
    Renderer::Describe(fields);
    FIELDS(size);
    fields.Add("kind", plan.kind);
    fields.Add("road", plan.road);
    fields.Add("roads", plan.roads);
    fields.Add("patches", plan.patches);
    fields.Add("repeats", plan.repeats);
}

}  // namespace dawn
