/*
 * Gives the colour of a kind of ground at a spot. ColorOf mixes a dark and a light tone by the
 * broad value, lays details such as joints, cracks, tufts or stones over it in the order written,
 * and at last applies the fine grain; clouds alone leave before that step. The details come from
 * noise and from the grains of whole cells, so neighbouring places fit together without a stored
 * picture. FromCrack and CloudsOver keep the cells they last looked at for each thread, which
 * saves work and doesn't change the colour.
 */
#include "engine/models/ground/GroundKinds.h"

#include <algorithm>
#include <cmath>
#include <utility>
#include <vector>

#include "engine/models/Mesh.h"

namespace dawn {

using ground::Mix;
using ground::Within;

namespace {

// Stones lie about, at most one in each cell, lit from the left.
void AddStones(Color& color, Vector2 at, float cells, float share, float own = 0.35f) {
    // Lengths are counted in cells from here on, so a larger `cells` gives smaller stones that lie
    // closer together.
    const Vector2 p = at * cells;
    const int x = CellOf(p.x), y = CellOf(p.y);
    const float chance = Grain(x + 71, y - 13);
    // One grain decides both whether there is a stone and how large it is: with a share of 0.16, a
    // grain of 0.08 gives a radius of 0.14 + 0.2 * 0.5 = 0.24 cells, and a grain of 0.2 gives no
    // stone.
    if (chance > share) return;
    const float radius = 0.14f + 0.2f * chance / share;
    // The middle stays between 0.35 and 0.65 of its cell and the radius is at most 0.34, so a
    // stone doesn't reach into the next cell and looking at one cell is enough for it.
    const Vector2 from = p - Vector2{static_cast<float>(x) + 0.35f + 0.3f * Grain(x, y + 5),
                                     static_cast<float>(y) + 0.35f + 0.3f * Grain(x + 9, y)};
    const float away = from.Length() / radius;
    // `own` is how much of the ground's colour the stone keeps. The sum of x and y tells the side:
    // below 0 it is brighter, above 0 darker, and only there does the shadow reach out to 1.5
    // radii.
    if (away < 1) color = Shade(Lerp(Color::Hex(0xB7A48A), color, own), 1 - 0.3f * (from.x + from.y) / radius);
    else if (away < 1.5f && from.x + from.y > 0) color = Shade(color, 0.86f);
}

// Blades that stand together where the ground is a little wetter.
Color WithTufts(Color color, const GroundSpot& spot, Color blades, float from) {
    // Growth begins where the noise passes `from` and is full 0.2 above that: with 0.55, a noise
    // of 0.65 gives one half.
    const float much =
        Clamp01((Noise(spot.at * 0.21f + Vector2{40, 7}) * 0.7f + Noise(spot.at * 1.7f) * 0.3f - from) * 5);
    const float blade = Noise({spot.at.x * 7, spot.at.y * 7});
    // Brighter blades also stand closer: a blade of 0 covers 0.35 of `much`, and one above about
    // 0.81 covers all of it.
    return Lerp(color, Shade(blades, 0.8f + 0.45f * blade), much * Clamp01(0.35f + blade * 0.8f));
}

// What lies in a cell and in those around it. Whoever paints goes from one place to the next, so it mostly is what it
// was for the last one.
template <class Thing>
class Around {
public:
    // `add` adds what one cell has to a list.
    template <class AddCell>
    const std::vector<Thing>& Of(Vector2 place, AddCell add) {
        const int px = CellOf(place.x), py = CellOf(place.y);
        // Only the cell is compared, not `add`, so whatever is passed to the same object must
        // yield the same things for the same cell each time. The returned list is filled anew as
        // soon as a place in another cell is asked for.
        if (isThere && px == x && py == y) return things;
        isThere = true;
        x = px;
        y = py;
        things.clear();
        for (int j = y - 1; j <= y + 1; ++j) {
            for (int i = x - 1; i <= x + 1; ++i) add(i, j, things);
        }
        return things;
    }

private:
    // Needed because cell 0, 0 is like any other and would otherwise pass for one that has been
    // filled.
    bool isThere = false;
    int x = 0, y = 0;
    std::vector<Thing> things;
};

// Where the ground has dried into plates: how near the next crack is, 0 in it and growing away from it.
float FromCrack(Vector2 p) {
    // Each thread has its own list, or two of them would refill it under each other.
    thread_local Around<Vector2> plates;
    // More than any distance within three by three cells, which stays below 3.
    float first = 9, second = 9;
    for (Vector2 middle : plates.Of(p, [](int i, int j, std::vector<Vector2>& middles) {
             middles.push_back({static_cast<float>(i) + Grain(i, j + 31), static_cast<float>(j) + Grain(i + 17, j)});
         })) {
        const float far = (middle - p).Length();
        // A new nearest middle pushes the former one into second place.
        if (far < first) second = std::exchange(first, far);
        else second = std::min(second, far);
    }
    // On the border between two plates both middles are equally far, so the difference is 0;
    // distances of 0.50 and 0.54 give 0.04. It is counted in the scaled units of `p`, not in
    // metres.
    return second - first;
}

// Heaped clouds: balls of several sizes that melt into each other, as the view of a city shows them. They are lit from
// above.
Color CloudsOver(Color color, Vector2 place) {
    constexpr float Sizes[] = {13.0f, 7.0f, 4.0f, 2.3f};
    struct Ball {
        Vector2 middle;
        float radius;
    };
    // Each size has a list of its own, because its cells and its `add` differ from those of the
    // others.
    thread_local Around<Ball> around[std::size(Sizes)];
    // Turned by 45 degrees and halved in depth, so that balls which are round here look round in a
    // view that slants the same way.
    const Vector2 seen{(place.x - place.y) * 0.70711f, (place.x + place.y) * 0.35355f};
    float thick = 0, lit = 0, weight = 0;
    for (size_t number = 0; number < std::size(Sizes); ++number) {
        const float size = Sizes[number];
        // The shift lets each size read other cells, or balls of different sizes would repeat one
        // pattern around the origin.
        const Vector2 shift{size * 3, size}, p = seen / size + shift;
        float field = 0;
        Vector2 leans;
        const auto add = [&](int i, int j, std::vector<Ball>& balls) {
            const Vector2 middle{static_cast<float>(i) + 0.1f + 0.8f * Grain(i, j + 31),
                                 static_cast<float>(j) + 0.1f + 0.8f * Grain(i + 17, j)};
            // With the shift taken off again this is a place in the seen plane, so all sizes ask
            // the same sky and heap up in the same regions.
            const Vector2 there = (middle - shift) * size;
            // Two of them, or one would see their squares.
            const float sky = 0.6f * Noise({there.x * 0.028f + 11, there.y * 0.05f + 4}) +
                              0.4f * Noise({there.x * 0.04f + there.y * 0.07f, there.y * 0.07f - there.x * 0.04f});
            // Smaller balls need a thicker sky: the limit is about 0.48 for size 13 and 0.52 for
            // size 2.3.
            if (sky < 0.47f + 0.12f / size) return;
            // The middle lies between 0.1 and 0.9 of its cell and the radius stays below 1, so a
            // ball reaches no farther than the next cell, which is as far as Around looks.
            balls.push_back({middle, 0.6f + 0.36f * Grain(i + 5, j + 9)});
        };
        for (const Ball& ball : around[number].Of(p, add)) {
            const Vector2 from = (p - ball.middle) / ball.radius;
            // This is 1 in the middle and 0 at the rim. Its square ends softly there, and summed
            // over the balls it lets them melt together.
            const float up = 1 - from.SquaredLength();
            if (up <= 0) continue;
            field += up * up;
            leans = leans + from * (up * up);
        }
        if (field <= 0) continue;
        thick = std::max(thick, field * std::min(size, 6.0f));
        const float much = std::min(field * 3, 1.0f) * std::sqrt(size);
        // Dividing by the field turns the sum into a mean offset from the middles, and the 0.02
        // weakens it at thin rims. More y is brighter, more x darker.
        lit += much * (leans.y - 0.35f * leans.x) / (field + 0.02f);
        weight += much;
    }
    const float bright = weight > 0 ? Clamp01(0.66f + 0.95f * lit / (weight + 0.3f)) : 0;
    return Lerp(color, Lerp(Color::Hex(0x86A9D0), Color::Hex(0xFFFEFA), bright), Clamp01(thick * 1.3f) * 0.95f);
}

}  // namespace

Color ColorOf(GroundKind kind, const GroundSpot& spot) {
    // Stretched around its middle for contrast, so `t` can leave the range from 0 to 1: a broad
    // value of 0.2 gives 0.05, and 0.9 gives 1.1.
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
            // The noise passes 0.5 along winding lines, so a value very close to it marks a thin
            // crack.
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
            // Folding the ripple makes it run from 1 to 0 and back, so the shade doesn't jump
            // where Within falls from 1 to 0.
            color = Shade(Mix(0xCDB48A, 0xEAD6AE, t), 0.97f + 0.07f * std::abs(ripple * 2 - 1));
            color = Lerp(color, Color::Hex(0x86A39A), damp * 0.6f);
            if (Grain(CellOf(spot.at.x * 6), CellOf(spot.at.y * 6) + 3) > 0.991f) color = Color::Hex(0xF7EFE2);
            // Stones come after the shells and can lie on them.
            AddStones(color, spot.at, 0.9f, 0.05f);
            break;
        }
        case GroundKind::Slag: {
            const float crack = FromCrack(spot.at * 0.5f),
                        heat = Clamp01((Noise(spot.at * 0.07f + Vector2{9, 50}) - 0.66f) * 9);
            color = Lerp(Mix(0x51443F, 0x7A6458, t), Color::Hex(0x7E5140),
                         Clamp01((Noise(spot.at * 0.05f + Vector2{80, 4}) - 0.5f) * 4) * 0.6f);
            // The same crack is dark where `heat` is 0 and glows where it is 1; the noise gets
            // there between 0.66 and about 0.77.
            if (crack < 0.07f) color = Lerp(Shade(color, 0.75f), Color::Hex(0xFF7A2C), heat);
            AddStones(color, spot.at, 1.3f, 0.14f, 0.78f);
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
        case GroundKind::Paving: {
            // Large slabs, worn and swept by the wind.
            const float row = spot.at.y / 1.3f, along = spot.at.x / 2.1f + 0.5f * static_cast<float>(CellOf(row) & 1);
            const bool isJoint = Within(row) < 0.07f || Within(along) < 0.045f;
            color = Shade(Mix(0xB5A88F, 0xCFC2A6, t),
                          (isJoint ? 0.8f : 1) * (0.94f + 0.12f * Grain(CellOf(along), CellOf(row))));
            break;
        }
        case GroundKind::Planks: {
            // Boards are half a metre wide and run along y. Their grain is asked with the board's
            // number and a fixed 3, so the shade is the same over the whole length of a board.
            const float board = spot.at.x / 0.5f;
            color =
                Shade(Mix(0x8A6A48, 0xA98A60, t), Within(board) < 0.12f ? 0.7f : 0.9f + 0.2f * Grain(CellOf(board), 3));
            break;
        }
        case GroundKind::Cinder: {
            // Trodden flat, with coal dust and rust in it.
            const float rust = Clamp01((Noise(spot.at * 0.13f + Vector2{12, 60}) - 0.5f) * 4);
            color = Lerp(Mix(0x85705F, 0xA88F78, t), Mix(0x9E6A4C, 0xB98562, t), rust * 0.6f);
            AddStones(color, spot.at, 0.8f, 0.07f, 0.6f);
            break;
        }
        case GroundKind::Bricks: {
            // Every second row is moved by half a brick, or the upright joints would stand in one
            // line.
            const float row = spot.at.y / 0.42f, along = spot.at.x / 0.95f + 0.5f * static_cast<float>(CellOf(row) & 1);
            const bool isJoint = Within(row) < 0.14f || Within(along) < 0.07f;
            color = Shade(Mix(0x8E5440, 0xB47258, Grain(CellOf(along), CellOf(row)) * 0.6f + t * 0.4f),
                          isJoint ? 0.72f : 1);
            break;
        }
        case GroundKind::Rails: color = Mix(0x6E6258, 0x87796B, t); break;
        case GroundKind::Leaves: {
            color = WithTufts(Mix(0x3A3226, 0x574A36, t), spot, Color::Hex(0x4A5A30), 0.56f);
            const float leaf = Grain(CellOf(spot.at.x * 3.4f), CellOf(spot.at.y * 3.4f) + 11);
            if (leaf > 0.93f) color = Lerp(color, Color::Hex(leaf > 0.975f ? 0xB0672E : 0x8A6A3A), 0.6f);
            break;
        }
        case GroundKind::Clouds: {
            const Vector2 p = spot.at;
            const Color plain =
                Lerp(Mix(0x9A8468, 0xB89C78, Noise(p * 0.3f)), Color::Hex(0x5C9CD6), 0.72f);  // far below
            // Returns at once, so the fine grain at the end doesn't roughen the clouds.
            return CloudsOver(plain, p);
        }
        case GroundKind::Scorched: {
            // Dust that the wind has combed, and between it earth that has burst into plates.
            const float bare = Clamp01((Noise(spot.at * 0.05f + Vector2{14, 33}) - 0.5f) * 7),
                        crack = FromCrack(spot.at * 0.3f);
            const float comb = Within(spot.at.x * 0.42f - spot.at.y * 0.2f + Noise(spot.at * 0.11f) * 5);
            color = Shade(Mix(0xD49E62, 0xF0C78C, t), 0.96f + 0.07f * std::abs(comb * 2 - 1));
            // `bare` blends from the combed dust to the burst earth, so the cracks show only where
            // it is above 0.
            color = Lerp(color,
                         Shade(Mix(0xC27E4C, 0xDDA268, t), crack < 0.045f ? 0.72f
                                                           : crack < 0.1f ? 1.06f
                                                                          : 1),
                         bare);
            color = WithTufts(color, spot, Color::Hex(0xA8964E), 0.62f);
            AddStones(color, spot.at, 1.0f, 0.08f);
            break;
        }
        case GroundKind::Lawn:  // moss that somebody tends
            color = Lerp(Mix(0x5A6B34, 0x7F8F42, t), Mix(0x6F5F42, 0x857250, t),
                         Clamp01((Noise(spot.at * 0.13f + Vector2{60, 2}) - 0.52f) * 5));
            color = WithTufts(color, spot, Color::Hex(0x587A30), 0.4f);
            if (Grain(CellOf(spot.at.x * 4), CellOf(spot.at.y * 4) + 7) > 0.993f) color = Color::Hex(0xDDEBC8);
            break;
    }
    return Shade(color, grain);
}

}  // namespace dawn
