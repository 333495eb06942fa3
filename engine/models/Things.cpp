#include "engine/models/Things.h"

#include <algorithm>
#include <array>

#include "engine/random/Random.h"

namespace dawn {

namespace {

constexpr Color Bark = Color::Hex(0x7A5638), Leaf = Color::Hex(0x6C9442), Needle = Color::Hex(0x3F7A4E),
                Straw = Color::Hex(0xE0B24A), Steel = Color::Hex(0x939CA6), Clay = Color::Hex(0xB8683F),
                Ember = Color{1.5f, 0.72f, 0.2f, 1}, Flame = Color{1.7f, 1.3f, 0.5f, 1};
constexpr int Sides = 10;

// All in shares of the height; random by it too, so that no two sizes of a plant are alike.
class Maker {
public:
    explicit Maker(float height) : h(height), random(static_cast<uint64_t>(height * 100)) {}

    void Ball(Vector3 at, Vector3 radii, Color color) { mesh.AddBall(at * h, radii * h, color, Sides); }
    void Limb(Vector3 from, Vector3 to, float radius, float end, Color color) {
        mesh.AddLimb(from * h, to * h, radius * h, end * h, color, Sides);
    }
    void Turned(Vector3 at, std::initializer_list<Vector2> outline, Color color) {
        std::vector<Vector2> grown(outline);
        for (Vector2& p : grown) p = p * h;
        mesh.AddTurned(at * h, grown, color, Sides + 2);
    }
    Color Like(Color color, float by = 0.12f) { return Shade(color, random.Float(1 - by, 1 + by)); }
    // All that was added since then shines.
    void Shine(size_t since, Color light) {
        for (; since < mesh.triangles.size(); ++since) mesh.triangles[since].light = light;
    }

    void Tree() {
        Limb({}, {0.03f, 0.42f, 0}, 0.055f, 0.04f, Bark);
        Limb({0.02f, 0.36f, 0}, {0.16f, 0.54f, 0.06f}, 0.03f, 0.02f, Bark);
        Limb({0.02f, 0.34f, 0}, {-0.15f, 0.52f, -0.05f}, 0.03f, 0.02f, Bark);
        for (int i = 0; i < 9; ++i) {
            const float around = 2.4f * static_cast<float>(i), out = i == 8 ? 0 : 0.2f,
                        up = 0.55f + 0.3f * static_cast<float>(i) / 8;
            const float wide = random.Float(0.15f, 0.2f);
            Ball({Cos(around) * out, up, Sin(around) * out}, {wide, wide * 0.85f, wide},
                 Like(Shade(Leaf, 0.85f + 0.3f * static_cast<float>(i) / 8)));
        }
    }
    void Fir() {
        Limb({}, {0, 0.3f, 0}, 0.045f, 0.035f, Bark);
        for (int i = 0; i < 4; ++i) {
            const float low = 0.16f + 0.19f * static_cast<float>(i), wide = 0.27f - 0.055f * static_cast<float>(i);
            Turned({0, low, 0}, {{wide * 0.5f, 0.02f}, {wide, 0}, {0.02f, 0.3f}},
                   Like(Shade(Needle, 0.85f + 0.1f * static_cast<float>(i))));
        }
    }
    void Palm() {
        Vector3 at;
        for (int i = 0; i < 6; ++i) {
            const Vector3 next = at + Vector3{0.012f * static_cast<float>(i), 0.125f, 0.008f * static_cast<float>(i)};
            Limb(at, next, 0.04f, 0.03f, Shade(Color::Hex(0xA87B4A), i % 2 ? 0.9f : 1.05f));
            at = next;
        }
        for (int i = 0; i < 8; ++i) {
            const float around = 2 * Pi * static_cast<float>(i) / 8 + random.Float(-0.15f, 0.15f),
                        lift = i % 2 ? 0.1f : 0.03f;
            const Vector3 out{Cos(around), 0, Sin(around)};
            const Color green = Like(Leaf);
            Limb(at, at + out * 0.17f + Vector3{0, lift, 0}, 0.022f, 0.038f, green);
            Limb(at + out * 0.17f + Vector3{0, lift, 0}, at + out * 0.33f + Vector3{0, lift - 0.14f, 0}, 0.038f, 0.008f,
                 green);
        }
        for (float side : {-1.0f, 1.0f})
            Ball(at + Vector3{side * 0.035f, -0.02f, -0.03f}, {0.03f, 0.03f, 0.03f}, Color::Hex(0x6B4A2C));
    }
    void Cactus() {
        const Color green = Like(Color::Hex(0x5C9A4A));
        auto ribbed = [&](Vector3 from, Vector3 to, float radius) {
            Limb(from, to, radius, radius * 0.92f, green);
            const Vector3 along = (to - from).Normalized(),
                          aside =
                              Cross(along, std::abs(along.y) > 0.9f ? Vector3{0, 0, 1} : Vector3{0, 1, 0}).Normalized();
            const Vector3 other = Cross(along, aside);
            for (int i = 0; i < 7; ++i) {
                const float around = 2 * Pi * static_cast<float>(i) / 7;
                const Vector3 out = (aside * Cos(around) + other * Sin(around)) * radius * 0.86f;
                Limb(from + out, to + out * 0.9f, radius * 0.22f, radius * 0.18f, Shade(green, 1.16f));
            }
        };
        ribbed({}, {0, 0.88f, 0}, 0.105f);
        ribbed({-0.06f, 0.38f, 0}, {-0.25f, 0.4f, 0}, 0.06f);
        ribbed({-0.25f, 0.4f, 0}, {-0.27f, 0.68f, 0}, 0.062f);
        ribbed({0.06f, 0.5f, 0}, {0.22f, 0.52f, 0}, 0.055f);
        ribbed({0.22f, 0.52f, 0}, {0.24f, 0.74f, 0}, 0.055f);
        Ball({0.02f, 0.99f, 0}, {0.045f, 0.035f, 0.045f}, Color::Hex(0xE8567A));
    }
    // Blades that bend outwards, with something at their tips or not.
    void Blades(int count, float wide, Color color, Color tip, float tipSize) {
        for (int i = 0; i < count; ++i) {
            const float around = 2.4f * static_cast<float>(i),
                        out = wide * std::sqrt(static_cast<float>(i) / static_cast<float>(count));
            const Vector3 way{Cos(around), 0, Sin(around)},
                root = way * (out * 0.4f), top = way * out + Vector3{0, random.Float(0.7f, 0.95f) - out * 0.5f, 0};
            Limb(root, top, 0.022f, 0.012f, Like(color));
            if (tipSize > 0) Limb(top, top + way * 0.05f + Vector3{0, 0.13f, 0}, tipSize, tipSize * 0.5f, Like(tip));
        }
    }
    void Herb() {
        for (int i = 0; i < 11; ++i) {
            const float around = 2.4f * static_cast<float>(i), lift = 0.25f + 0.06f * static_cast<float>(i);
            const Vector3 way{Cos(around), 0, Sin(around)}, middle = way * 0.26f + Vector3{0, lift, 0};
            const Color green = Like(Leaf, 0.2f);
            Limb({}, middle, 0.025f, 0.085f, green);
            Limb(middle, way * 0.5f + Vector3{0, lift * 0.8f, 0}, 0.085f, 0.015f, green);
        }
    }
    void Stump() {
        Turned({}, {{0.52f, 0}, {0.44f, 0.16f}, {0.42f, 0.8f}}, Bark);
        Turned({0, 0.8f, 0}, {{0.42f, 0}, {0.36f, 0.03f}, {0, 0.03f}}, Color::Hex(0xD9AE74));
        Turned({0, 0.84f, 0}, {{0.24f, 0}, {0.2f, 0.005f}, {0.2f, 0}}, Color::Hex(0xA8773F));
        for (int i = 0; i < 4; ++i) {
            const float around = 1.6f * static_cast<float>(i) + 0.4f;
            Limb({Cos(around) * 0.36f, 0.12f, Sin(around) * 0.36f}, {Cos(around) * 0.66f, 0, Sin(around) * 0.66f},
                 0.12f, 0.06f, Shade(Bark, 0.9f));
        }
    }
    void Campfire() {
        for (int i = 0; i < 9; ++i) {
            const float around = 2 * Pi * static_cast<float>(i) / 9;
            Ball({Cos(around) * 0.42f, 0.04f, Sin(around) * 0.42f}, {0.1f, 0.08f, 0.1f}, Like(Color::Hex(0x8F8A82)));
        }
        for (int i = 0; i < 5; ++i) {
            const float around = 2 * Pi * static_cast<float>(i) / 5;
            Limb({Cos(around) * 0.32f, 0.05f, Sin(around) * 0.32f}, {0, 0.32f, 0}, 0.055f, 0.04f, Shade(Bark, 0.7f));
        }
        const size_t before = mesh.triangles.size();
        for (int i = 0; i < 6; ++i) {
            const float around = 2 * Pi * static_cast<float>(i) / 6;
            const Vector3 root{Cos(around) * 0.13f, 0.14f, Sin(around) * 0.13f};
            Limb(root, root * 0.6f + Vector3{0, random.Float(0.28f, 0.5f), 0}, 0.1f, 0.012f, Ember);
        }
        Limb({0, 0.14f, 0}, {0, 0.78f, 0}, 0.13f, 0.012f, Ember);
        Limb({0.02f, 0.12f, -0.12f}, {0.01f, 0.5f, -0.1f}, 0.085f, 0.01f, Flame);
        Shine(before, Color::Hex(0xFFA040));
    }
    void Seedlings(Color flower) {
        Turned({}, {{0.62f, 0}, {0.55f, 0.12f}, {0, 0.16f}}, Color::Hex(0x6B4A30));
        for (int i = 0; i < 7; ++i) {
            const float around = 2.4f * static_cast<float>(i), out = 0.4f * std::sqrt(static_cast<float>(i) / 7);
            const Vector3 root{Cos(around) * out, 0.12f, Sin(around) * out},
                top = root + Vector3{0, random.Float(0.35f, 0.6f), 0};
            Limb(root, top, 0.03f, 0.025f, Leaf);
            for (float side : {-1.0f, 1.0f})
                Ball(top + Vector3{side * 0.1f, -0.02f, 0}, {0.11f, 0.04f, 0.07f}, Like(Leaf));
            if (flower.a > 0)
                Ball(top + Vector3{0, 0.07f, 0}, {0.11f, 0.09f, 0.11f},
                     i % 3 == 0   ? flower
                     : i % 3 == 1 ? Straw
                                  : Color::Hex(0xE8567A));
        }
    }
    void PotPlant() {
        Turned({}, {{0.2f, 0}, {0.28f, 0.34f}, {0.24f, 0.34f}, {0, 0.3f}}, Clay);
        for (int i = 0; i < 7; ++i) {
            const float around = 2.4f * static_cast<float>(i);
            const Vector3 top{Cos(around) * 0.24f, 0.62f + 0.05f * static_cast<float>(i % 4), Sin(around) * 0.24f};
            Limb({0, 0.32f, 0}, top, 0.03f, 0.1f, Like(Leaf));
        }
    }
    void Mushroom() {
        for (const Vector3 at : {Vector3{0, 1, 0}, Vector3{0.4f, 0.6f, 0.15f}, Vector3{-0.32f, 0.5f, -0.2f}}) {
            const float s = at.y;
            Limb({at.x, 0, at.z}, {at.x, 0.55f * s, at.z}, 0.12f * s, 0.09f * s, Color::Hex(0xF0E4CC));
            Turned(
                {at.x, 0.5f * s, at.z},
                {{0.1f * s, 0}, {0.36f * s, 0.02f * s}, {0.28f * s, 0.26f * s}, {0.12f * s, 0.38f * s}, {0, 0.4f * s}},
                Color::Hex(0xC2402F));
        }
    }
    void Snail() {
        Limb({0, 0.12f, -0.4f}, {0, 0.16f, 0.42f}, 0.1f, 0.14f, Color::Hex(0xC9A878));
        for (int i = 0; i < 5; ++i) {
            const float s = 0.4f - 0.07f * static_cast<float>(i);
            Ball({0.06f * static_cast<float>(i), 0.46f, -0.08f}, {0.2f, s, s},
                 i % 2 ? Color::Hex(0x8A4E2E) : Color::Hex(0xC27A42));
        }
        for (float side : {-1.0f, 1.0f}) {
            Limb({side * 0.06f, 0.24f, 0.48f}, {side * 0.12f, 0.5f, 0.56f}, 0.03f, 0.02f, Color::Hex(0xC9A878));
            Ball({side * 0.12f, 0.53f, 0.57f}, {0.04f, 0.04f, 0.04f}, Color::Hex(0x2A211E));
        }
    }
    void Gear() {
        mesh.Place({0, 0.5f * h, 0}, Quaternion::AngleAxis(90, {1, 0, 0}));
        Turned({0, -0.1f, 0}, {{0, 0}, {0.36f, 0}, {0.36f, 0.2f}, {0.14f, 0.2f}, {0.14f, 0.14f}, {0, 0.14f}}, Steel);
        for (int i = 0; i < 8; ++i) {
            const float around = 2 * Pi * static_cast<float>(i) / 8;
            Limb({Cos(around) * 0.32f, 0, Sin(around) * 0.32f}, {Cos(around) * 0.46f, 0, Sin(around) * 0.46f}, 0.09f,
                 0.07f, Steel);
        }
    }
    void Bulb() {
        Limb({}, {0, 0.4f, 0}, 0.09f, 0.09f, Steel);
        const size_t before = mesh.triangles.size();
        Ball({0, 0.68f, 0}, {0.28f, 0.32f, 0.28f}, Color::Hex(0xFFE9A0));
        Shine(before, Color::Hex(0xFFD98A));
    }
    void Candle() {
        Turned({}, {{0.3f, 0}, {0.34f, 0.08f}, {0.14f, 0.1f}}, Color::Hex(0xCFA145));
        Limb({0, 0.1f, 0}, {0, 0.55f, 0}, 0.13f, 0.12f, Color::Hex(0xF4EBD6));
        const size_t before = mesh.triangles.size();
        Limb({0, 0.74f, 0}, {0, 0.98f, 0}, 0.07f, 0.015f, Flame);
        Shine(before, Color::Hex(0xFFB050));
    }
    void Bucket() {
        Turned({}, {{0, 0.01f}, {0.28f, 0}, {0.38f, 0.7f}, {0.34f, 0.7f}, {0.32f, 0.6f}}, Steel);
        Turned({0, 0.58f, 0}, {{0.34f, 0}, {0, 0.01f}}, Color::Hex(0x4FA3D1));
        for (float side : {-1.0f, 1.0f}) Limb({side * 0.36f, 0.7f, 0}, {0, 0.98f, 0}, 0.02f, 0.02f, Shade(Steel, 0.7f));
    }
    void Flag() {
        Limb({}, {0, 0.95f, 0}, 0.03f, 0.025f, Bark);
        mesh.AddBox(Vector3{0.26f, 0.58f, 0} * h, Vector3{0.5f, 0.34f, 0.03f} * h, Color::Hex(0xC9382B));
    }
    void Pan() {
        Turned({}, {{0, 0.02f}, {0.4f, 0}, {0.5f, 0.2f}, {0.46f, 0.2f}, {0.38f, 0.07f}, {0, 0.07f}},
               Color::Hex(0x3A3838));
        Limb({0.5f, 0.17f, 0}, {0.98f, 0.26f, 0}, 0.05f, 0.05f, Bark);
        Ball({0, 0.09f, 0}, {0.26f, 0.04f, 0.22f}, Color::Hex(0xF8F4EA));
        Ball({0.03f, 0.13f, 0}, {0.1f, 0.06f, 0.1f}, Straw);
    }
    void Bear() {
        const Color fur = Color::Hex(0xA8713F);
        Ball({0, 0.28f, 0}, {0.25f, 0.28f, 0.2f}, fur);
        Ball({0, 0.7f, 0.02f}, {0.24f, 0.22f, 0.22f}, fur);
        Ball({0, 0.64f, 0.22f}, {0.11f, 0.09f, 0.08f}, Color::Hex(0xE4C49A));
        for (float side : {-1.0f, 1.0f}) {
            Ball({side * 0.19f, 0.88f, 0}, {0.09f, 0.09f, 0.05f}, fur);
            Ball({side * 0.09f, 0.73f, 0.21f}, {0.03f, 0.035f, 0.03f}, Color::Hex(0x221A16));
            Limb({side * 0.2f, 0.4f, 0.04f}, {side * 0.32f, 0.24f, 0.14f}, 0.08f, 0.08f, fur);
            Limb({side * 0.12f, 0.1f, 0.1f}, {side * 0.18f, 0.08f, 0.34f}, 0.1f, 0.1f, fur);
        }
    }
    // Who sits on it looks to -z.
    void Chair() {
        const Color wood = Color::Hex(0xC98F52), seat = Color::Hex(0xC9402F);
        for (float x : {-0.24f, 0.24f}) {
            Box({x, 0, -0.22f}, {0.07f, 0.42f, 0.07f}, wood);
            Limb({x, 0, 0.24f}, {x, 0.46f, 0.21f}, 0.04f, 0.04f, wood);
            Limb({x, 0.46f, 0.21f}, {x, 0.97f, 0.3f}, 0.04f, 0.035f, wood);
        }
        Box({0, 0.4f, 0}, {0.58f, 0.06f, 0.54f}, wood);
        Box({0, 0.46f, -0.02f}, {0.52f, 0.06f, 0.46f}, seat);
        mesh.Place(Vector3{0, 0.62f, 0.25f} * h, Quaternion::AngleAxis(10, {1, 0, 0}));
        Box({}, {0.46f, 0.32f, 0.06f}, seat);
        mesh.Place({});
    }
    // A tree is painted on it.
    void Placard() {
        Box({0, 0, 0.04f}, {0.08f, 0.97f, 0.05f}, Bark);
        Box({0, 0.42f, 0}, {0.9f, 0.56f, 0.05f}, Color::Hex(0xFFF6E0));
        Box({0, 0.46f, -0.03f}, {0.08f, 0.24f, 0.02f}, Bark);
        for (float x : {-0.12f, 0.12f}) Ball({x, 0.72f, -0.025f}, {0.14f, 0.11f, 0.02f}, Leaf);
        Ball({0, 0.82f, -0.025f}, {0.15f, 0.11f, 0.02f}, Leaf);
    }
    void Rocket() {
        const Color red = Color::Hex(0xC9402F), tin = Color::Hex(0xE6DCC6);
        Turned({}, {{0.09f, 0}, {0.05f, 0.12f}}, Color::Hex(0x3A3838));
        Turned({0, 0.1f, 0}, {{0, 0}, {0.1f, 0}, {0.14f, 0.12f}, {0.15f, 0.3f}, {0.13f, 0.5f}, {0.11f, 0.6f}}, tin);
        Turned({0, 0.22f, 0}, {{0.14f, 0}, {0.152f, 0}, {0.156f, 0.06f}, {0.14f, 0.06f}}, Straw);
        Turned({0, 0.69f, 0}, {{0.12f, 0}, {0.122f, 0.02f}, {0.085f, 0.14f}, {0.04f, 0.25f}, {0, 0.3f}}, red);
        for (int i = 0; i < 4; ++i) {  // flat fins, on which it stands
            mesh.Place({}, Quaternion::AngleAxis(90 * static_cast<float>(i), {0, 1, 0}), {1, 1, 0.3f});
            Limb({0.11f, 0.24f, 0}, {0.23f, 0.06f, 0}, 0.09f, 0.06f, red);
        }
        mesh.Place({});
        Ball({0, 0.55f, -0.11f}, {0.075f, 0.075f, 0.04f}, Steel);
        Ball({0, 0.55f, -0.135f}, {0.05f, 0.05f, 0.03f}, Color::Hex(0x4FA3D1));
    }

    // ---- vehicles: they drive to +z ----

    void Box(Vector3 at, Vector3 size, Color color) { mesh.AddBox(at * h, size * h, color, Shade(color, 1.12f)); }
    void Wheel(Vector3 at, float radius, float wide = 0.16f) {
        mesh.Place(at * h, Quaternion::AngleAxis(90, {0, 0, 1}));
        Turned({0, -wide / 2, 0},
               {{0, 0},
                {radius * 0.9f, 0},
                {radius, wide * 0.2f},
                {radius, wide * 0.8f},
                {radius * 0.9f, wide},
                {0, wide}},
               Color::Hex(0x2B2827));
        Turned({0, -wide / 2 - 0.01f, 0},
               {{0, 0}, {radius * 0.5f, 0}, {radius * 0.5f, wide + 0.02f}, {0, wide + 0.02f}}, Steel);
        mesh.Place({});
    }
    void Wheels(float aside, float front, float back, float radius) {
        for (float side : {-aside, aside}) {
            Wheel({side, radius, front}, radius);
            Wheel({side, radius, back}, radius);
        }
    }
    void Lamps(float aside, float up, float front) {
        const size_t before = mesh.triangles.size();
        for (float side : {-aside, aside}) Ball({side, up, front}, {0.06f, 0.05f, 0.03f}, Color::Hex(0xFFF0C0));
        Shine(before, Color::Hex(0xFFE0A0));
    }
    // A nose or none, a cabin, and what it carries behind.
    void Lorry(Color cabin, Color load, float length, bool isOpen) {
        Box({0, 0.2f, -length * 0.1f}, {0.66f, 0.08f, length}, Color::Hex(0x4A4644));
        const float front = length * 0.4f;
        Box({0, 0.26f, front - 0.24f}, {0.7f, 0.62f, 0.48f}, cabin);
        Box({0, 0.55f, front - 0.23f}, {0.71f, 0.24f, 0.48f}, Color::Hex(0x2F4654));
        Box({0, 0.78f, front - 0.24f}, {0.68f, 0.06f, 0.44f}, cabin);
        const float back = length - 0.6f, middle = front - 0.56f - back / 2;
        if (isOpen) {
            for (float side : {-0.34f, 0.34f}) Box({side, 0.28f, middle}, {0.05f, 0.26f, back}, load);
            for (float end : {-0.5f, 0.5f}) Box({0, 0.28f, middle + end * back}, {0.7f, 0.26f, 0.05f}, load);
            for (int i = 0; i < 4; ++i)
                Ball({random.Float(-0.18f, 0.18f), 0.42f, middle + (static_cast<float>(i) - 1.5f) * back * 0.22f},
                     {0.16f, 0.14f, 0.16f}, Like(Color::Hex(0xB89A6A)));
        } else {
            Box({0, 0.28f, middle}, {0.74f, 0.7f, back}, load);
            for (int i = 0; i < 4; ++i)
                Box({0, 0.3f, middle + (static_cast<float>(i) - 1.5f) * back * 0.27f}, {0.76f, 0.66f, 0.03f},
                    Shade(load, 0.85f));
        }
        Wheels(0.3f, front - 0.22f, middle - back * 0.3f, 0.16f);
        Lamps(0.25f, 0.38f, front + 0.01f);
    }
    void Van(Color color, Color stripe, float length) {
        Box({0, 0.17f, 0}, {0.72f, 0.36f, length}, color);
        Box({0, 0.53f, -length * 0.06f}, {0.7f, 0.3f, length * 0.86f}, Color::Hex(0x2F4654));
        for (int i = 0; i < 4; ++i)
            Box({0, 0.53f, (static_cast<float>(i) / 3 - 0.5f) * length * 0.84f - length * 0.06f}, {0.71f, 0.3f, 0.07f},
                color);
        Box({0, 0.83f, -length * 0.06f}, {0.68f, 0.07f, length * 0.86f}, color);
        Box({0, 0.4f, 0}, {0.73f, 0.07f, length * 1.005f}, stripe);
        Wheels(0.3f, length * 0.32f, -length * 0.3f, 0.16f);
        Lamps(0.26f, 0.3f, length / 2 + 0.01f);
    }
    void Tractor() {
        const Color red = Color::Hex(0xC2402F);
        Box({0, 0.32f, 0.35f}, {0.34f, 0.26f, 0.66f}, red);
        Box({0, 0.3f, -0.22f}, {0.46f, 0.2f, 0.5f}, red);
        for (float x : {-0.2f, 0.2f})
            for (float z : {-0.42f, 0.0f}) Limb({x, 0.5f, z}, {x, 0.95f, z}, 0.02f, 0.02f, Steel);
        Box({0, 0.94f, -0.2f}, {0.5f, 0.05f, 0.54f}, red);
        Limb({0.1f, 0.56f, 0.5f}, {0.1f, 0.84f, 0.5f}, 0.03f, 0.03f, Steel);
        for (float side : {-0.34f, 0.34f}) {
            Wheel({side, 0.32f, -0.28f}, 0.32f, 0.18f);
            Wheel({side * 0.8f, 0.17f, 0.52f}, 0.17f, 0.12f);
        }
    }
    void Motorbike() {
        Wheel({0, 0.27f, 0.52f}, 0.27f, 0.13f);
        Wheel({0, 0.27f, -0.5f}, 0.27f, 0.16f);
        Limb({0, 0.3f, 0.52f}, {0, 0.78f, 0.3f}, 0.04f, 0.035f, Steel);
        Limb({0, 0.56f, 0.2f}, {0, 0.52f, -0.3f}, 0.12f, 0.09f, Color::Hex(0xC9662E));
        Limb({0, 0.6f, -0.1f}, {0, 0.62f, -0.5f}, 0.09f, 0.07f, Color::Hex(0x2B2624));
        Ball({0, 0.34f, 0}, {0.13f, 0.15f, 0.2f}, Steel);
        Limb({-0.26f, 0.84f, 0.2f}, {0.26f, 0.84f, 0.2f}, 0.03f, 0.03f, Color::Hex(0x2B2624));
        Lamps(0, 0.68f, 0.42f);
    }
    void Buggy() {
        const Color rust = Color::Hex(0xB0683A), bar = Color::Hex(0x5A5450);
        Box({0, 0.24f, 0}, {0.8f, 0.16f, 1.7f}, rust);
        Box({0, 0.4f, 0.52f}, {0.66f, 0.14f, 0.56f}, rust);
        Box({0, 0.4f, -0.6f}, {0.5f, 0.24f, 0.34f}, Steel);
        for (float x : {-0.36f, 0.36f}) {
            Limb({x, 0.4f, 0.25f}, {x, 0.94f, 0}, 0.03f, 0.03f, bar);
            Limb({x, 0.94f, 0}, {x, 0.94f, -0.4f}, 0.03f, 0.03f, bar);
            Limb({x, 0.94f, -0.4f}, {x, 0.4f, -0.55f}, 0.03f, 0.03f, bar);
            Box({x * 0.5f, 0.38f, -0.18f}, {0.26f, 0.3f, 0.12f}, Color::Hex(0x3A3432));
        }
        for (float z : {0.0f, -0.4f}) Limb({-0.36f, 0.94f, z}, {0.36f, 0.94f, z}, 0.03f, 0.03f, bar);
        for (int i = 0; i < 5; ++i)
            Limb({-0.32f + 0.16f * static_cast<float>(i), 0.32f, 0.84f},
                 {-0.32f + 0.16f * static_cast<float>(i), 0.36f, 1.06f}, 0.05f, 0.01f, Steel);
        Wheels(0.46f, 0.56f, -0.56f, 0.27f);
        Lamps(0.22f, 0.48f, 0.81f);
    }

    // ---- what is shown on a screen in the dark ----

    void Lit(Vector3 at, Vector3 size, Color color, bool isRound = false) {
        const size_t since = mesh.triangles.size();
        if (isRound) mesh.AddBall(at * h, size * h, color, 24);
        else Box(at, size, color);
        Shine(since, Shade(color, 0.8f));
    }
    // The hero of a film: a washing machine in its room.
    void WashingMachine() {
        constexpr float Flat = 0.004f;
        Lit({0, 0, 0}, {2.02f, 1, Flat}, Color::Hex(0x7FB2C9));
        Lit({0, 0, -0.006f}, {2.02f, 0.16f, Flat}, Color::Hex(0x4F6E80));
        Lit({0, 0.06f, -0.012f}, {0.78f, 0.86f, Flat}, Color::Hex(0xF4F6F8));
        Lit({0, 0.76f, -0.018f}, {0.72f, 0.12f, Flat}, Color::Hex(0xC3D0DA));
        Lit({-0.24f, 0.82f, -0.024f}, {0.035f, 0.035f, Flat}, Color::Hex(0xE0533A), true);
        Lit({0.22f, 0.82f, -0.024f}, {0.045f, 0.045f, Flat}, Color::Hex(0x5A6B78), true);
        Lit({0, 0.41f, -0.024f}, {0.3f, 0.3f, Flat}, Color::Hex(0x8FA2B2), true);
        Lit({0, 0.41f, -0.032f}, {0.245f, 0.245f, Flat}, Color::Hex(0x1F4766), true);
    }
    // Around its middle, for it turns.
    void Laundry() {
        Lit({0.2f, 0.12f, 0}, {0.24f, 0.15f, 0.01f}, Color::Hex(0xF08A3C), true);
        Lit({-0.2f, 0.08f, 0}, {0.16f, 0.24f, 0.01f}, Color::Hex(0xFBEBC8), true);
        Lit({0.02f, -0.24f, 0}, {0.27f, 0.14f, 0.01f}, Color::Hex(0x62C3DE), true);
    }

    Mesh mesh;

private:
    const float h;
    Random random;
};

struct Thing {
    std::string_view glyph;
    void (*make)(Maker&);
};

constexpr std::array Things{
    Thing{"🌳", [](Maker& m) { m.Tree(); }},
    Thing{"🌲", [](Maker& m) { m.Fir(); }},
    Thing{"🌴", [](Maker& m) { m.Palm(); }},
    Thing{"🌵", [](Maker& m) { m.Cactus(); }},
    Thing{"🌿", [](Maker& m) { m.Herb(); }},
    Thing{"🪵", [](Maker& m) { m.Stump(); }},
    Thing{"🌾", [](Maker& m) { m.Blades(15, 0.42f, Shade(Straw, 0.85f), Straw, 0.042f); }},
    Thing{"🍂", [](Maker& m) { m.Blades(9, 0.5f, Bark, Color::Hex(0xC2662E), 0.08f); }},
    Thing{"🌱", [](Maker& m) { m.Seedlings({}); }},
    Thing{"💐", [](Maker& m) { m.Seedlings(Color::Hex(0xF4F0E4)); }},
    Thing{"🪴", [](Maker& m) { m.PotPlant(); }},
    Thing{"🍄", [](Maker& m) { m.Mushroom(); }},
    Thing{"🐌", [](Maker& m) { m.Snail(); }},
    Thing{"🔥", [](Maker& m) { m.Campfire(); }},
    Thing{"⚙️", [](Maker& m) { m.Gear(); }},
    Thing{"💡", [](Maker& m) { m.Bulb(); }},
    Thing{"🕯️", [](Maker& m) { m.Candle(); }},
    Thing{"🪣", [](Maker& m) { m.Bucket(); }},
    Thing{"🚩", [](Maker& m) { m.Flag(); }},
    Thing{"🍳", [](Maker& m) { m.Pan(); }},
    Thing{"🧸", [](Maker& m) { m.Bear(); }},
    Thing{"🪑", [](Maker& m) { m.Chair(); }},
    Thing{"🪧", [](Maker& m) { m.Placard(); }},
    Thing{"🚀", [](Maker& m) { m.Rocket(); }},
    Thing{"🚚", [](Maker& m) { m.Lorry(Color::Hex(0xC2502F), Color::Hex(0xE0A93A), 1.9f, false); }},
    Thing{"🚛", [](Maker& m) { m.Lorry(Color::Hex(0x3F749F), Color::Hex(0x8C7A62), 2.6f, true); }},
    Thing{"🚐", [](Maker& m) { m.Van(Color::Hex(0xE4DCC8), Color::Hex(0xB5483A), 1.7f); }},
    Thing{"🚑", [](Maker& m) { m.Van(Color::Hex(0xF2F0EA), Color::Hex(0xD23B32), 1.7f); }},
    Thing{"🚌", [](Maker& m) { m.Van(Color::Hex(0xE0A32E), Color::Hex(0x3A3634), 2.7f); }},
    Thing{"🚜", [](Maker& m) { m.Tractor(); }},
    Thing{"🏍️", [](Maker& m) { m.Motorbike(); }},
    Thing{"🏎️", [](Maker& m) { m.Buggy(); }},
    Thing{"🫧", [](Maker& m) { m.WashingMachine(); }},
    Thing{"🧦", [](Maker& m) { m.Laundry(); }}};

const Thing* Find(std::string_view glyph) {
    const auto found = std::ranges::find(Things, glyph, &Thing::glyph);
    return found == Things.end() ? nullptr : &*found;
}

}  // namespace

bool IsThing(std::string_view glyph) { return Find(glyph) != nullptr; }

Mesh BuildThing(std::string_view glyph, float height) {
    Maker maker(height);
    if (const Thing* thing = Find(glyph)) thing->make(maker);
    return std::move(maker.mesh);
}

}  // namespace dawn
