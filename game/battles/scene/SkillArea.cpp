/*
 * Builds the flat shape of a skill's area and paints it on the ground as a mark that fades.
 * Generate makes triangles for a sector of radius 1, ShowArea scales and colours them for a skill,
 * and the handler calls it when its effect plays and then counts the time down in Update. ShowArea
 * relies on the order in which Generate lists its vertices: 24 for each segment, then 12 for the
 * straight edges. Whoever changes one has to change the other.
 */
#include "game/battles/scene/SkillArea.h"

#include <algorithm>
#include <cmath>

#include "engine/frame/Frame.h"
#include "game/battles/Skills.h"

namespace dawn {

std::vector<MeshGenerator::Vertex> MeshGenerator::Generate(float angle, float b) {
    const float r0 = OFFSET_PERCENT_FROM_CENTER, r1 = b + r0, r2 = 1 - b, r3 = 1;
    // No segment is wider than 10 degrees: an angle of 65 makes 7 segments of about 9.3 degrees
    // each.
    const int segments = CeilToInt(angle / 10);
    // Half the angle lies on each side of +z, so 90 degrees run from -45 to 45. An angle of zero
    // has no segments, and the check avoids a division by zero.
    const float start = -angle / 2, n = static_cast<float>(segments), step = segments ? angle / n : 0;
    const auto turned = [](float degrees, Vector3 v) { return Quaternion::AngleAxis(degrees, {0, 1, 0}) * v; };
    const auto direction = [&](float degrees) { return turned(degrees, {0, 0, 1}); };

    std::vector<Vertex> all;
    // Three triangles of fill, three of inner border and two of outer border make 24 vertices a
    // segment. With the two edges, 60 degrees give 6 * 24 + 12 = 156.
    all.reserve(static_cast<size_t>(24 * segments + 12));
    for (int i = 0; i < segments; ++i) {
        const float at = start + step * static_cast<float>(i);
        const Vector3 d0 = direction(at), dm = direction(at + step / 2), d1 = direction(at + step);
        const float left = b + (1 - 2 * b) * static_cast<float>(i) / n, middle = left + (1 - b) / (2 * n),
                    right = left + (1 - b) / n;
        const Vertex ring[] = {
            // the fill
            {d0 * r1, {left, 1 - b}},
            {d0 * r2, {left, b}},
            {dm * r1, {middle, 1 - b}},
            {dm * r1, {middle, 1 - b}},
            {d0 * r2, {left, b}},
            {d1 * r2, {right, b}},
            {dm * r1, {middle, 1 - b}},
            {d1 * r2, {right, b}},
            {d1 * r1, {right, 1 - b}},
            // the inner border
            {d0 * r0, {left, 1 - b}},
            {d0 * r1, {left, 1}},
            {dm * r1, {middle, 1}},
            {d0 * r0, {left, 1 - b}},
            {dm * r1, {middle, 1}},
            {d1 * r0, {right, 1 - b}},
            {dm * r1, {middle, 1}},
            {d1 * r1, {right, 1}},
            {d1 * r0, {right, 1 - b}},
            // the outer border
            {d0 * r2, {left, 0}},
            {d0 * r3, {left, b}},
            {d1 * r3, {right, b}},
            {d0 * r2, {left, 0}},
            {d1 * r3, {right, b}},
            {d1 * r2, {right, 0}},
        };
        all.insert(all.end(), std::begin(ring), std::end(ring));
    }
    // Both straight edges, each on the inner side.
    const Vector3 from = direction(start), to = direction(start + angle);
    // Both vectors point to the same side as seen along their edge: out of the sector at the
    // first, into it at the second. So one is subtracted below and the other added.
    const Vector3 fromAside = turned(start, {-1, 0, 0}) * b, toAside = turned(start + angle, {-1, 0, 0}) * b;
    const Vertex edges[] = {
        {from * r0 - fromAside, {b, 1}},
        {from - fromAside, {b, 0}},
        {from * r0, {0, 1}},
        {from * r0, {0, 1}},
        {from - fromAside, {b, 0}},
        {from, {0, 0}},
        {to * r0, {1, 1}},
        {to, {1, 0}},
        {to * r0 + toAside, {1 - b, 1}},
        {to * r0 + toAside, {1 - b, 1}},
        {to, {1, 0}},
        {to + toAside, {1 - b, 0}},
    };
    all.insert(all.end(), std::begin(edges), std::end(edges));
    return all;
}

void ShowArea(GroundMark& mark, const AreaSelector& area, Color color) {
    constexpr float Border = 0.025f;
    // Cleared before the check, so an area of another shape leaves an empty mark, not the previous
    // one.
    mark.corners.clear();
    if (!area.IsCircleOrSector()) return;
    const std::vector<MeshGenerator::Vertex> vertices = MeshGenerator::Generate(area.ShownAngle(), Border);
    mark.isRound = area.areaType == AreaType::Circle;
    // A full circle has no straight edges, so the last 12 vertices are left out.
    const size_t edges = mark.isRound ? vertices.size() - 12 : vertices.size();
    for (size_t i = 0; i < edges; ++i) {
        const size_t part = i % 24;
        // The first 9 of each 24 are the fill. The edges need the other condition: in a sector of
        // 156 vertices they begin at 144, whose remainder is 0, and would pass for fill.
        const bool isFill = i < vertices.size() - 12 && part < 9;
        // The border grows with the radius: at a radius of 4 it is 0.1 wide.
        mark.corners.push_back({vertices[i].place * area.radius, color.WithAlpha(color.a * (isFill ? 0.35f : 0.9f))});
    }
}

void SkillAreaHandler::OnPlay(const IContext& context) {
    const SkillInfo* skill = context.Get<SkillInfo>();
    // Without a skill in the context, nothing is shown rather than the area of the last one.
    mark->corners.clear();
    if (skill) ShowArea(*mark, skill->area, color);
    left = duration;
}

void SkillAreaHandler::Update() {
    left = std::max(left - Frame::Get().Step(), 0.0f);
    constexpr float Steps = 16;  // it is large, and each of them is drawn anew
    // Falls from 0.5 to 0 in 16 steps: with 0.3 s left of 0.7, 6.9 steps are rounded up to 7,
    // which gives about 0.22. Rounding up means that 0 is reached only when no time is left.
    mark->own.numbers.Set("_Dissolve", std::ceil(left / duration * Steps) / Steps / 2);
}

void SkillAreaHandler::Describe(Fields& fields) {
    FIELDS(mark, color);
    // Update divides by the duration, so it can't be set to zero.
    FIELD(duration, AtLeast(0.01));
}

}  // namespace dawn
