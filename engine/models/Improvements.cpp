#include <algorithm>
#include <array>
#include <utility>

#include "engine/models/BuildingParts.h"

namespace dawn {

using namespace paints;

namespace {

// How a place dresses its houses.
struct Dress {
    Color cloth, second, lamp, leaves, walls, roof;
    bool hasDomes = false;
};

constexpr Dress Dresses[] = {
    {Red, Color::Hex(0xF1E4C3), Lamp, Color::Hex(0x6F9A4A), Color::Hex(0xD9A55C), Color::Hex(0xB5453C)},  // Desert
    {Color::Hex(0x2F6F9A), Color::Hex(0xF4F0E4), Color::Hex(0xFFE0A0), Color::Hex(0x8FB08A), Color::Hex(0xEDE6D6),
     Color::Hex(0x2F6F9A)},  // Harbour
    {Color::Hex(0x2E2A2A), Color::Hex(0xE8862E), Fire, Color::Hex(0xE8862E), Color::Hex(0x8A4F3C),
     Color::Hex(0x4E4A4C)},  // Foundry
    {Color::Hex(0x2F7F6F), Color::Hex(0xE0A83A), Cold, Color::Hex(0x5F8A46), Color::Hex(0x7E8474), Color::Hex(0x5E7A44),
     true},  // Forest
    {Color::Hex(0x7A5AA8), Color::Hex(0xF4F0E4), Color::Hex(0xB8D8FF), Color::Hex(0x7FB06A), Color::Hex(0xE4DCCB),
     Color::Hex(0x3F6F9A), true},  // Clouds
    {Color::Hex(0xC23B6A), Color::Hex(0xFFD45A), Color::Hex(0xFFD08A), Color::Hex(0x6FAF5A), Color::Hex(0xF1E4C3),
     Color::Hex(0x7A4A96)},  // Fair
    {Color::Hex(0x3F7FA8), Color::Hex(0xF6F0DE), Lamp, Color::Hex(0x6FAF4A), Color::Hex(0xB5483A),
     Color::Hex(0xEDE3CC)},  // Ranch
};

// A house that is improved gets things one after the other, wherever its roof may be.
class Improver : BuildingParts {
public:
    Improver(const BuildingModel& model, const Mesh& house)
        : BuildingParts(model), house(house), dress(Dresses[static_cast<size_t>(model.style)]) {}

    Mesh Build() {
        static constexpr void (Improver::* signs[])() = {
            &Improver::Lanterns,   &Improver::Garden,     &Improver::RoofFlag, &Improver::Awning,
            &Improver::Floor,      &Improver::Pennants,   &Improver::Crane,    &Improver::SecondFloor,
            &Improver::LightChain, &Improver::RoofGarden, &Improver::Turret,   &Improver::Banners,
            &Improver::Crown,
        };
        static_assert(std::size(signs) == BuildingModel::MaxTier - 1);
        for (int i = 0; i < model.tier - 1; ++i) (this->*signs[i])();
        return std::move(mesh);
    }

private:
    // How high the house is at a place.
    float Top(float x, float z) const {
        float top = 0.2f;
        for (const Mesh::Triangle& triangle : house.triangles) {
            const auto& [a, b, c] = triangle.corners;
            const float area = (b.x - a.x) * (c.z - a.z) - (c.x - a.x) * (b.z - a.z);
            if (std::abs(area) < 1e-4f) continue;
            const float u = ((x - a.x) * (c.z - a.z) - (c.x - a.x) * (z - a.z)) / area,
                        v = ((b.x - a.x) * (z - a.z) - (x - a.x) * (b.z - a.z)) / area;
            if (u >= 0 && v >= 0 && u + v <= 1) top = std::max(top, a.y + u * (b.y - a.y) + v * (c.y - a.y));
        }
        return top;
    }

    void Cloth(Vector3 a, Vector3 b, Vector3 c, Vector3 d, int stripes) {
        for (int i = 0; i < stripes; ++i) {
            const float from = static_cast<float>(i) / static_cast<float>(stripes),
                        to = static_cast<float>(i + 1) / static_cast<float>(stripes);
            mesh.AddQuad(Lerp(a, b, from), Lerp(a, b, to), Lerp(d, c, to), Lerp(d, c, from),
                         i % 2 ? dress.second : dress.cloth);
        }
    }

    void Plant(Vector3 at, float size) {
        switch (model.style) {
            case BuildingStyle::Foundry:  // nothing grows there but fire
                mesh.AddDrum(at, size * 0.3f, size * 0.4f, Dark, Dark, size * 0.5f, 8);
                Shining(Fire.WithAlpha(0.12f), [&] {
                    mesh.AddDrum(at + Vector3{0, size * 0.4f, 0}, size * 0.4f, size * 0.6f, Fire, Fire, 0, 7);
                });
                break;
            case BuildingStyle::Forest:  // many together light up enough
                mesh.AddBeam(at, at + Vector3{0, size * 0.6f, 0}, size * 0.2f, White);
                Shining(Cold.WithAlpha(0.02f),
                        [&] { mesh.AddDome(at + Vector3{0, size * 0.5f, 0}, size * 0.5f, size * 0.45f, Cold); });
                break;
            case BuildingStyle::Desert:
                mesh.AddLimb(at, at + Vector3{0, size * 1.1f, 0}, size * 0.22f, size * 0.18f, dress.leaves, 8);
                mesh.AddLimb(at + Vector3{0, size * 0.5f, 0}, at + Vector3{size * 0.42f, size * 0.8f, 0}, size * 0.13f,
                             size * 0.12f, dress.leaves, 6);
                mesh.AddBall(at + Vector3{0, size * 1.25f, 0}, Vector3{0.16f, 0.12f, 0.16f} * size,
                             Color::Hex(0xE8628A), 6);
                break;
            default:
                mesh.AddDome(at, size * 0.5f, size * 0.85f, dress.leaves);
                mesh.AddBall(at + Vector3{size * 0.2f, size * 0.75f, -size * 0.25f},
                             Vector3{0.16f, 0.16f, 0.16f} * size, dress.cloth, 6);
        }
    }

    void Planter(Vector3 at, Vector3 size, int plants) {
        mesh.surface = Surface::Planks;
        mesh.AddBox(at, size, Wood, Color::Hex(0x5B4030));
        mesh.surface = Surface::Plain;
        for (int i = 0; i < plants; ++i) {
            const float share = (static_cast<float>(i) + 0.5f) / static_cast<float>(plants) - 0.5f;
            const Vector3 along =
                size.x > size.z ? Vector3{share * size.x, size.y, 0} : Vector3{0, size.y, share * size.z};
            Plant(at + along, i % 2 ? 0.9f : 1.15f);
        }
    }

    // A storey with lights on all sides; gives its top.
    float Storey(Vector3 at, float side, float high, Color color) {
        const Vector3 size{side, high, side};
        Walls(at, size, color, Surface::Plaster);
        const float low = at.y + std::max(high - 2.1f, 0.3f);
        for (const float out : {-1.0f, 1.0f}) {
            Shining(dress.lamp, [&] {
                mesh.AddBox({at.x, low, at.z + out * side / 2}, {side * 0.62f, 1.2f, 0.14f}, Glass);
                mesh.AddBox({at.x + out * side / 2, low, at.z}, {0.14f, 1.2f, side * 0.62f}, Glass);
            });
        }
        mesh.AddBox(at + Vector3{0, high, 0}, {side + 0.6f, 0.22f, side + 0.6f}, dress.second, Shade(dress.roof, 1.1f));
        return at.y + high + 0.22f;
    }

    void Roof(Vector3 at, float side) {
        mesh.surface = Surface::Tiles;
        if (dress.hasDomes) mesh.AddDome(at, side * 0.52f, side * 0.5f, dress.roof);
        else mesh.AddPyramid(at, {side + 0.5f, side * 0.5f, side + 0.5f}, dress.roof);
        mesh.surface = Surface::Plain;
    }

    float Side() const { return std::clamp(std::min(w, d) * 0.36f, 2.0f, 3.4f); }

    // ---- the signs, in their order ----

    void Lanterns() {
        for (const float side : {-1.0f, 1.0f}) {
            const Vector3 foot{side * (w / 2 + 0.25f), 0.2f, -d / 2 - 0.25f};
            mesh.AddBeam(foot, foot + Vector3{0, 3.1f, 0}, 0.24f, Dark);
            Bulb(foot + Vector3{0, 3.1f, 0}, 0.85f, dress.lamp);
            mesh.AddDrum(foot + Vector3{0, 3.95f, 0}, 0.75f, 0.4f, dress.roof, dress.roof, 0, 8);
        }
    }

    void Garden() {
        for (const float side : {-1.0f, 1.0f}) Planter({side * (w / 2 + 0.45f), 0.2f, 0}, {0.8f, 0.5f, d * 0.72f}, 4);
        Planter({w * 0.24f, 0.2f, -d / 2 - 0.5f}, {w * 0.38f, 0.5f, 0.8f}, 4);
    }

    Vector3 FlagTop() const { return {w * 0.36f, Top(w * 0.36f, d * 0.3f) + 4.2f, d * 0.3f}; }

    void RoofFlag() {
        const Vector3 top = FlagTop();
        mesh.AddBeam(top - Vector3{0, 4.4f, 0}, top, 0.16f, Steel);
        const Vector3 low = top - Vector3{0, 1.5f, 0}, out{2.4f, -0.25f, -0.6f};
        Cloth(top, low, low + out, top + out, 3);
    }

    void Awning() {
        const float wide = w * 0.36f, x = -w * 0.22f, front = -d / 2 - 1.15f;
        Cloth({x - wide / 2, 3.1f, -d / 2}, {x + wide / 2, 3.1f, -d / 2}, {x + wide / 2, 2.4f, front},
              {x - wide / 2, 2.4f, front}, 7);
        for (const float side : {-0.5f, 0.5f})
            mesh.AddBeam({x + side * wide, 0.2f, front}, {x + side * wide, 2.4f, front}, 0.12f, Wood);
    }

    // How high the house is where a tower would stand, from its lowest place to its highest.
    std::array<float, 9> Under(Vector2 middle, float side) const {
        std::array<float, 9> tops;
        for (size_t i = 0; i < tops.size(); ++i) {
            const Vector2 out{static_cast<float>(i / 3) - 1, static_cast<float>(i % 3) - 1};
            const Vector2 place = middle + out * (side / 2);
            tops[i] = Top(place.x, place.y);
        }
        std::ranges::sort(tops);
        return tops;
    }

    // On the roof, or from the ground where there is none; gives its top.
    Vector3 AddTower(float x, float z, float side, Color color) {
        const auto isLevel = [](const auto& tops) { return tops.back() - tops.front() < 4; };
        Vector2 at{x, z};
        auto tops = Under(at, side);
        if (tops[2] < 2 && !isLevel(tops)) {
            // It would stand inside. There may be room further back, or else on the roof nearer to its middle.
            at.y = (d - side) / 2;
            for (float out = 0.9f; !isLevel(tops = Under(at, side)) && out > 0; out -= 0.1f) at = Vector2{x, z} * out;
        }
        const float low = tops.front(), high = std::min(tops.back(), low + 3);  // a chimney may go through it
        return {at.x, Storey({at.x, low - 0.1f, at.y}, side, high - low + 2.5f, color), at.y};
    }

    void Floor() {
        floor = AddTower(-w * 0.28f, d * 0.2f, Side(), dress.walls);
        if (model.tier < 9) Roof(floor, Side());
    }

    void Pennants() {
        const Vector3 from = floor + Vector3{0, 0.6f, 0}, to = FlagTop() - Vector3{0, 1.7f, 0};
        mesh.AddBeam(from, to, 0.06f, Dark);
        for (int i = 0; i < 8; ++i) {
            const Vector3 at = Lerp(from, to, (static_cast<float>(i) + 0.5f) / 8);
            mesh.AddTriangle(at - Vector3{0.36f, 0, 0}, at + Vector3{0.36f, 0, 0}, at - Vector3{0, 0.95f, 0},
                             i % 2 ? dress.second : dress.cloth);
        }
    }

    void Crane() {
        const Color yellow = Color::Hex(0xE8B02E);
        const Vector3 foot{w / 2 + 0.3f, 0.2f, d * 0.42f};
        const float high = std::clamp(h * 1.1f, 6.0f, 9.0f) + 2;
        const Vector3 top = foot + Vector3{0, high, 0}, tip = top + Vector3{-w * 0.42f, 1.2f, -d * 0.35f};
        for (const float side : {-0.3f, 0.3f})
            mesh.AddBeam(foot + Vector3{side, 0, 0}, top + Vector3{side, 0, 0}, 0.18f, yellow);
        for (int i = 0; i < 6; ++i) {
            const float a = high * static_cast<float>(i) / 6, b = high * static_cast<float>(i + 1) / 6;
            mesh.AddBeam(foot + Vector3{i % 2 ? -0.3f : 0.3f, a, 0}, foot + Vector3{i % 2 ? 0.3f : -0.3f, b, 0}, 0.1f,
                         yellow);
        }
        mesh.AddBeam(top - (tip - top) * 0.35f, tip, 0.28f, yellow);
        mesh.AddBox(top - (tip - top) * 0.35f - Vector3{0, 0.6f, 0}, {0.9f, 0.9f, 0.9f}, Dark, Steel);
        const Vector3 load = tip - Vector3{0, 2, 0};
        mesh.AddBeam(tip, load, 0.06f, Dark);
        mesh.AddBox(load - Vector3{0, 0.9f, 0}, {1.1f, 0.9f, 1.1f}, Wood, Shade(Wood, 1.2f));
    }

    void SecondFloor() {
        const float side = Side() * 0.78f;
        floor.y = Storey(floor, side, 2.4f, Shade(dress.walls, 1.08f));
        Roof(floor, side);
        floor.y += side * 0.5f;
    }

    void LightChain() {
        const float y = 3.4f;
        const Vector3 corners[] = {{-w / 2 - 0.25f, y, -d / 2 - 0.25f},
                                   {w / 2 + 0.25f, y, -d / 2 - 0.25f},
                                   FlagTop(),
                                   {floor.x, floor.y, floor.z}};
        for (const auto& [a, b] : {std::pair(corners[0], corners[3]), std::pair(corners[1], corners[2])}) {
            for (int i = 1; i < 9; ++i) {
                const float share = static_cast<float>(i) / 9;
                Bulb(Lerp(a, b, share) - Vector3{0, 3 * share * (1 - share), 0}, 0.34f, i % 2 ? dress.lamp : Lamp);
            }
        }
        for (int i = 0; i < 10; ++i) {
            const float share = static_cast<float>(i) / 9;
            Bulb(Lerp(corners[0], corners[1], share) - Vector3{0, 2.4f * share * (1 - share), 0}, 0.34f,
                 i % 2 ? dress.lamp : Lamp);
        }
    }

    void RoofGarden() {
        for (int i = 0; i < 4; ++i) {
            const float x = (static_cast<float>(i) - 1.2f) * w * 0.19f, z = -d * 0.3f;
            Planter({x, Top(x, z) - 0.1f, z}, {w * 0.17f, 0.45f, 0.9f}, 2);
        }
    }

    void Turret() {
        const float side = Side() * 0.72f;
        Roof(AddTower(w * 0.3f, -d * 0.02f, side, dress.cloth), side);
    }

    void Banners() {
        for (const float side : {-1.0f, 1.0f}) {
            const Vector3 pole{side * (w / 2 + 0.25f), 0.2f, -d / 2 - 0.25f},
                top = pole + Vector3{0, 7, 0}, out{-side * 1.5f, 0, -0.1f}, down{0, -3.2f, 0};
            mesh.AddBeam(pole, top, 0.2f, Color::Hex(0xE0B04A));
            mesh.AddBeam(top, top + out, 0.14f, Color::Hex(0xE0B04A));
            Cloth(top, top + out, top + out + down, top + down, 3);
        }
    }

    void Crown() {
        const Color gold = Color::Hex(0xFFC83A);
        const Vector3 at = floor + Vector3{0, 1.3f, 0};
        mesh.AddBeam(floor - Vector3{0, 0.4f, 0}, at, 0.2f, gold);
        Shining(gold, [&] {
            for (int i = 0; i < 10; ++i) {  // a star, seen from all sides
                const auto point = [&](int corner) {
                    const float angle = Pi / 5 * static_cast<float>(corner) + Pi / 2, out = corner % 2 ? 0.5f : 1.25f;
                    return at + Vector3{Cos(angle) * out, Sin(angle) * out + 0.8f, 0};
                };
                for (const float thick : {-0.3f, 0.3f})
                    mesh.AddTriangle(at + Vector3{0, 0.8f, thick}, point(i), point(i + 1),
                                     i % 2 ? gold : Shade(gold, 0.85f));
            }
        });
    }

    const Mesh& house;
    const Dress& dress;
    Vector3 floor;  // where the highest one ends
};

}  // namespace

Mesh BuildImprovements(const BuildingModel& model, const Mesh& house) { return Improver(model, house).Build(); }

}  // namespace dawn
