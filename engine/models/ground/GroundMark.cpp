/*
 * Builds lists of coloured triangles, three corners each, in the space of their object. SetDisc
 * replaces the list, while AddQuad and the OnWake methods of the beam and the horizon add to it.
 * Those two work from their fields as they are on waking, so a later change of a field doesn't
 * move any corner.
 */
#include "engine/models/ground/GroundMark.h"

#include <algorithm>

#include "engine/base/Fields.h"
#include "engine/scene/SceneObject.h"

namespace dawn {

void GroundMark::SetDisc(Vector2 radius, Color middle, Color edge) {
    constexpr int Sides = 24;
    isRound = true;
    const auto at = [&](int side) {
        // The last side ends at a full turn, where the first began, so the ring closes.
        const float angle = static_cast<float>(side) * 2 * Pi / Sides;
        return Corner{{Cos(angle) * radius.x, 0, Sin(angle) * radius.y}, edge};
    };
    corners.clear();
    for (int side = 0; side < Sides; ++side) {
        for (const Corner& corner : {Corner{{}, middle}, at(side), at(side + 1)}) corners.push_back(corner);
    }
}

void GroundMark::AddQuad(const Corner& a, const Corner& b, const Corner& c, const Corner& d) {
    // Cut along the line from a to c. The list copies the corners before the insertion, so they
    // may come from `corners` itself.
    corners.insert(corners.end(), {a, b, c, a, c, d});
}

void GroundMark::Describe(Fields& fields) {
    Renderer::Describe(fields);
    FIELDS(isInAir, isLight);
}

Bounds GroundMark::WorldBounds() const {
    // Without corners the limits below would stay turned inside out.
    if (corners.empty()) return {Owner().Position(), {}};
    Vector3 low{1e9f, 1e9f, 1e9f}, high = -low;
    for (const Corner& corner : corners) {
        const Vector3 p = Owner().ToWorld(corner.place);
        low = {std::min(low.x, p.x), std::min(low.y, p.y), std::min(low.z, p.z)};
        high = {std::max(high.x, p.x), std::max(high.y, p.y), std::max(high.z, p.z)};
    }
    return Bounds::Between(low, high);
}

void LightBeam::OnWake() {
    Renderer::OnWake();
    isInAir = isLight = true;
    for (int side = 0; side < sides; ++side) {
        const float ahead = 2 * Pi * static_cast<float>(side) / static_cast<float>(sides);
        // Three fans lie over each other and add up: with a spread of 16 they reach 2.8, 5.2 and 8
        // degrees to each side.
        for (const float part : {0.35f, 0.65f, 1.0f}) {  // brighter in its middle
            const auto end = [&](float aside) {
                const float angle = ahead + aside * part * spread / 2 * DegreesToRadians;
                return Corner{{Sin(angle) * length, 0, Cos(angle) * length}, color.WithAlpha(0)};
            };
            for (const Corner& corner : {Corner{{}, color}, end(-1), end(1)}) corners.push_back(corner);
        }
    }
}

void LightBeam::Describe(Fields& fields) {
    GroundMark::Describe(fields);
    FIELDS(length, spread, sides, color);
}

void Horizon::OnWake() {
    Renderer::OnWake();
    const float side = size.x / 2;
    const auto add = [&](Vector3 from, Color first, Vector3 to, Color second) {
        const Vector3 left{-side, 0, 0}, right{side, 0, 0};
        AddQuad({from + left, first}, {from + right, first}, {to + right, second}, {to + left, second});
    };
    // There is one band fewer than colours: four colours over 24 metres give bands of 8. A single
    // colour would divide by 0, hence the AtLeast(2) in Describe.
    const float step = size.y / static_cast<float>(sky.size() - 1);
    for (size_t i = 0; i + 1 < sky.size(); ++i)
        add({0, step * static_cast<float>(i), 0}, sky[i], {0, step * static_cast<float>(i + 1), 0}, sky[i + 1]);
    add({0, 0, -mist}, sky[0].WithAlpha(0), {}, sky[0].WithAlpha(0.8f));
}

void Horizon::Describe(Fields& fields) {
    GroundMark::Describe(fields);
    FIELDS(size, mist);
    FIELD(sky, AtLeast(2));
}

}  // namespace dawn
