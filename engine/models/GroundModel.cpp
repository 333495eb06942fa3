#include "engine/models/GroundModel.h"

#include <algorithm>

#include "engine/base/Fields.h"
#include "engine/models/Mesh.h"

namespace dawn {

namespace {

float Grain(int x, int y) {
    uint32_t hash = static_cast<uint32_t>(x) * 0x9E3779B1u ^ static_cast<uint32_t>(y) * 0x85EBCA77u;
    hash = (hash ^ (hash >> 15)) * 0x2C1B3C6Du;
    hash = (hash ^ (hash >> 12)) * 0x297A2D39u;
    return static_cast<float>((hash ^ (hash >> 15)) & 0xFFFF) / 65535.0f;
}

int Floor(float value) {
    const int cut = static_cast<int>(value);
    return cut - (static_cast<float>(cut) > value);
}

// Smooth, from 0 to 1, about one hill a metre.
float Noise(Vector2 p) {
    const int x = Floor(p.x), y = Floor(p.y);
    float u = p.x - static_cast<float>(x), v = p.y - static_cast<float>(y);
    u = u * u * (3 - 2 * u);
    v = v * v * (3 - 2 * v);
    const float low = Grain(x, y) + (Grain(x + 1, y) - Grain(x, y)) * u;
    const float high = Grain(x, y + 1) + (Grain(x + 1, y + 1) - Grain(x, y + 1)) * u;
    return low + (high - low) * v;
}

struct Surface {
    uint32_t light, dark;
    float rough;  // how much it differs from place to place
};

Surface SurfaceOf(GroundKind kind) {
    switch (kind) {
        case GroundKind::Desert: return {0xC2A56F, 0xA8875A, 1};
        case GroundKind::Grass: return {0x8E9B55, 0x6D8245, 1};
        case GroundKind::Snow: return {0xEEF4FA, 0xCBDAE8, 0.8f};
        case GroundKind::Ash: return {0x6B6460, 0x4C4744, 1};
        case GroundKind::Concrete: return {0xAAA498, 0x989186, 0.5f};
        case GroundKind::Asphalt: return {0x625D59, 0x524E4B, 0.7f};
        case GroundKind::Water: return {0x4E93AD, 0x35728F, 0.8f};
        case GroundKind::Soil: return {0x85654A, 0x6B4F39, 1};
    }
    return {0xFF00FF, 0xFF00FF, 0};
}

Color ColorOf(GroundKind kind, Vector2 place, float broad, float fine) {
    const Surface surface = SurfaceOf(kind);
    Color color = Lerp(Color::Hex(surface.dark), Color::Hex(surface.light), (broad - 0.5f) * 1.6f * surface.rough + 0.5f);
    return Shade(color, 1 + (fine - 0.5f) * 0.12f * surface.rough);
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
    const float broad = Noise(place * 0.11f) * 0.6f + Noise(place * 0.37f) * 0.4f;
    const float fine = Noise(place * 2.3f) * 0.5f + Grain(Floor(place.x * 9), Floor(place.y * 9)) * 0.5f;
    Color color = ColorOf(kind, place, broad, fine);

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
        Color own = ColorOf(patch.kind, place, broad, fine);
        if (isBuilt && inside < 0.3f) own = Shade(own, 1.18f);
        color = Lerp(color, own, inside * (isBuilt ? 8.0f : 1.6f));
    }

    float onAny = -1e9f;  // metres from the edge of the nearest road
    bool isLine = false;
    for (const Road& road : roads) {
        const OnRoad nearest = Nearest(road, place);
        const float inside = road.width / 2 - nearest.aside;
        if (inside > 0 && onAny > 0) isLine = false;  // none where roads cross
        else if (inside > 0) isLine = road.isMarked && nearest.aside < 0.11f && std::fmod(nearest.along, 3.2f) < 1.6f;
        onAny = std::max(onAny, inside);
    }
    if (onAny > 0) {
        const Color road = ColorOf(GroundKind::Asphalt, place, broad, fine);
        // Nobody sweeps them: what lies beside a road drifts onto it.
        const float drift = Noise(place * 0.31f) + 0.45f * Noise(place * 1.3f) - Clamp01(onAny / 2.2f) * 0.35f;
        const Color paved = isLine ? Lerp(road, Color::Hex(0xE3C98A), 0.8f) : road;
        color = Lerp(paved, ColorOf(kind, place, broad, fine), Clamp01((drift - 0.62f) * 1.6f) * 0.75f);
    } else if (onAny > -0.45f) {
        color = Lerp(Color::Hex(0x9A9184), Color::Hex(0x857C70), fine);  // the kerb
        if (onAny > -0.08f) color = Shade(color, 0.7f);
    }
    return color;
}

GroundPlan GroundPlan::Near(Rect area) const {
    constexpr float Around = 2;  // kerbs and ragged edges
    const Rect wide{area.x - Around, area.y - Around, area.width + 2 * Around, area.height + 2 * Around};
    GroundPlan near{.kind = kind};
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
    ++changes;
}

Bounds GroundModel::WorldBounds() const { return {Owner().Position(), {size.x / 2, 0, size.y / 2}}; }

void GroundPlan::Road::Describe(Fields& fields) {
    fields.Add("points", points);
    fields.Add("width", width);
    fields.Add("isMarked", isMarked);
}
void GroundPlan::Patch::Describe(Fields& fields) {
    fields.Add("at", at);
    fields.Add("size", size);
    fields.Add("kind", kind);
    fields.Add("isRound", isRound);
}
void GroundModel::Describe(Fields& fields) {
    Renderer::Describe(fields);
    fields.Add("size", size);
    fields.Add("kind", plan.kind);
    fields.Add("roads", plan.roads);
    fields.Add("patches", plan.patches);
}

}  // namespace dawn
