/*
 * Builds the meshes of raider vehicles, a loose wheel and a mounted gun out of boxes, beams, drums
 * and balls. RaiderModel holds shape, paint and burnt state; Build hands them to a Builder, whose
 * constructor draws the whole shape into its mesh. In these shapes x runs across, y upwards from
 * the ground or mount, and z forwards. LookId and Size describe the same model without building
 * it, so they have to be kept in step with the shapes.
 */
#include "game/minigames/road/RaiderModel.h"

#include "engine/base/Fields.h"

namespace dawn {
namespace {

constexpr Color Rubber = Color::Hex(0x2B2A2C), Steel = Color::Hex(0x9AA0A6), Iron = Color::Hex(0x4A4846);
constexpr Color Bone = Color::Hex(0xE9DFC6), Lamp = Color::Hex(0xFFE08A), Skin = Color::Hex(0xD9A27C),
                Soot = Color::Hex(0x2C2624);

class Builder {
public:
    // A burnt model swaps its paint for Soot at once, so all burnt vehicles of one shape look
    // alike, whatever their paint was.
    Builder(RaiderShape shape, Color color, bool isBurnt) : paint(isBurnt ? Soot : color), isBurnt(isBurnt) {
        switch (shape) {
            case RaiderShape::Buggy: Buggy(); break;
            case RaiderShape::Bike: Bike(); break;
            case RaiderShape::Pickup: Pickup(); break;
            case RaiderShape::Ram: Ram(); break;
            case RaiderShape::Wheel: Wheel({0, 0.4f, 0}, 0.4f, 0.3f); break;
            case RaiderShape::Gun: Gun(); break;
            case RaiderShape::Hauler: Hauler(); break;
        }
    }
    Mesh mesh;

private:
    // Other colours go three quarters of the way to Soot and are then darkened a little, so that
    // steel and bone can still be told apart on a wreck.
    Color Burnt(Color color) const { return isBurnt ? Shade(Lerp(color, Soot, 0.75f), 0.9f) : color; }
    // The y of the position is the underside, while x and z are the middle. So parts are stacked
    // by adding heights: in Pickup a box at 0.55, 0.35 high, carries the next at 0.9. The last
    // argument is how much lighter the top is than the sides.
    void Box(Vector3 at, Vector3 size, Color color, float top = 1.15f) {
        mesh.AddBox(at, size, Burnt(color), Shade(Burnt(color), top));
    }
    void Bar(Vector3 from, Vector3 to, float thickness, Color color = Steel) {
        mesh.AddBeam(from, to, thickness, Burnt(color));
    }

    void Wheel(Vector3 at, float radius, float width) {
        // A drum grows along its own y axis. The turn by -90 degrees lays that axis along x, and
        // the shift by half the width puts the wheel's middle at the given point.
        mesh.Place(at + Vector3{-width / 2, 0, 0}, Quaternion::AngleAxis(-90, {0, 0, 1}));
        mesh.AddDrum({}, radius, width, Rubber, Shade(Rubber, 1.3f), -1, 16);
        // The hub starts 0.02 before the tyre and is 0.04 longer, so it stands out by 0.02 on both
        // sides and does not flicker against the rubber.
        mesh.AddDrum({0, -0.02f, 0}, radius * 0.5f, width + 0.04f, Burnt(Steel), Burnt(Steel), -1, 10);
        // Placement stays with the mesh until it is set again; without this reset, the parts that
        // follow would be laid on their side too.
        mesh.Place({});
    }
    void Wheels(float x, float front, float back, float radius, float width) {
        for (float side : {-x, x}) {
            // The radius is also the height of the axle, so the wheels touch the ground at y = 0.
            Wheel({side, radius, front}, radius, width);
            Wheel({side, radius, back}, radius, width);
        }
    }
    void Driver(Vector3 at, Color clothes) {
        // Nobody sits in a wreck. This holds for the gunner in Gun as well.
        if (isBurnt) return;
        mesh.AddBall(at + Vector3{0, 0.28f, 0}, {0.26f, 0.34f, 0.2f}, clothes, 10);
        mesh.AddBall(at + Vector3{0, 0.78f, 0.02f}, {0.17f, 0.19f, 0.17f}, Skin, 10);
        mesh.AddBall(at + Vector3{0, 0.86f, -0.02f}, {0.19f, 0.15f, 0.19f}, Shade(clothes, 0.6f), 10);  // a helmet
        for (float side : {-0.24f, 0.24f})
            mesh.AddLimb(at + Vector3{side, 0.42f, 0}, at + Vector3{side * 0.8f, 0.36f, 0.5f}, 0.07f, 0.06f, Skin, 7);
    }
    void Lamps(float x, float y, float z) {
        for (float side : {-x, x}) {
            // The panes stay on a wreck, sooted, but it gets a default colour where the others
            // pass Lamp a second time.
            mesh.AddQuad({side - 0.12f, y, z}, {side + 0.12f, y, z}, {side + 0.12f, y + 0.2f, z},
                         {side - 0.12f, y + 0.2f, z}, Burnt(Lamp), isBurnt ? Color() : Lamp);
        }
    }
    void Spikes(float width, float y, float z) {
        for (int i = 0; i < 5; ++i) {
            // Spreads five spikes evenly from edge to edge: at a width of 1.5 they stand at -0.75,
            // -0.375, 0, 0.375 and 0.75. The cast matters, as whole-number division by 4 would put
            // the first four in one place.
            const float x = (static_cast<float>(i) / 4 - 0.5f) * width;
            Bar({x, y, z}, {x, y + 0.06f, z + 0.4f}, 0.09f, Bone);
        }
    }

    // Pipes, an engine, and somebody in between.
    void Buggy() {
        Wheels(0.95f, 1.25f, -1.25f, 0.48f, 0.42f);
        Box({0, 0.42f, 0}, {1.15f, 0.18f, 3.2f}, Iron);
        Box({0, 0.6f, 1.15f}, {0.95f, 0.32f, 0.95f}, paint);
        Box({0, 0.6f, -1.25f}, {1, 0.55f, 0.8f}, Iron);
        for (float x : {-0.3f, 0.0f, 0.3f}) Bar({x, 1.1f, -1.2f}, {x, 1.5f, -1.75f}, 0.11f);
        for (float x : {-0.6f, 0.6f}) {
            // Each side of the cage leans inwards, from x = 0.6 at the bottom to 0.51 at the top,
            // where the two crossbars at 1.6 join both sides.
            Bar({x, 0.6f, 0.7f}, {x * 0.85f, 1.6f, 0.1f}, 0.09f, paint);
            Bar({x * 0.85f, 1.6f, 0.1f}, {x * 0.85f, 1.6f, -0.7f}, 0.09f, paint);
            Bar({x * 0.85f, 1.6f, -0.7f}, {x, 0.6f, -1.5f}, 0.09f, paint);
        }
        Bar({-0.5f, 1.6f, 0.1f}, {0.5f, 1.6f, 0.1f}, 0.09f, paint);
        Bar({-0.5f, 1.6f, -0.7f}, {0.5f, 1.6f, -0.7f}, 0.09f, paint);
        Driver({0, 0.6f, -0.25f}, Color::Hex(0x5A6B3A));
        // The nose ends at 1.15 + 0.95 / 2 = 1.625, so the lamps lie just in front of it. The
        // other lamps are set the same way; move them along with the body.
        Lamps(0.35f, 0.72f, 1.64f);
        Spikes(1.5f, 0.45f, 1.7f);
    }

    void Bike() {
        Wheel({0, 0.42f, 0.85f}, 0.42f, 0.24f);
        Wheel({0, 0.42f, -0.8f}, 0.42f, 0.3f);
        Box({0, 0.5f, 0}, {0.36f, 0.4f, 0.9f}, Iron);
        Box({0, 0.86f, 0.15f}, {0.34f, 0.24f, 0.62f}, paint);
        Bar({0, 0.45f, 0.85f}, {0, 1.1f, 0.5f}, 0.09f);
        Bar({-0.42f, 1.12f, 0.42f}, {0.42f, 1.12f, 0.42f}, 0.07f);
        for (float x : {-0.22f, 0.22f}) Bar({x, 0.45f, -0.2f}, {x, 0.6f, -1.2f}, 0.1f);
        Driver({0, 0.9f, -0.3f}, Color::Hex(0x2F4858));
        Bar({0, 1, -0.75f}, {0, 2.5f, -0.9f}, 0.05f);
        // The flag hangs from the top half unit of the pole and trails backwards; on a wreck only
        // the pole is left.
        if (!isBurnt) mesh.AddTriangle({0, 2.5f, -0.9f}, {0, 2, -0.87f}, {0, 2.25f, -1.6f}, Shade(paint, 1.2f));
    }

    void Pickup() {
        Wheels(1, 1.45f, -1.4f, 0.5f, 0.4f);
        Box({0, 0.55f, 0}, {1.8f, 0.35f, 4.3f}, Shade(paint, 0.8f));
        Box({0, 0.9f, 1.55f}, {1.7f, 0.4f, 1.2f}, paint);
        Box({0, 0.9f, 0.35f}, {1.75f, 0.45f, 1.2f}, paint);
        // Added directly, because Box would lighten the top, and glass is to have one colour all
        // round.
        mesh.AddBox({0, 1.35f, 0.35f}, {1.5f, 0.45f, 1}, Burnt(Color::Hex(0x5E8CA3)), Burnt(Color::Hex(0x5E8CA3)));
        Box({0, 1.8f, 0.35f}, {1.6f, 0.1f, 1.15f}, Shade(paint, 1.1f));
        // The side walls run from z = -2.15 to -0.25, where the cab begins, and with the tailboard
        // they leave an open bed.
        for (float x : {-0.85f, 0.85f}) Box({x, 0.9f, -1.2f}, {0.12f, 0.4f, 1.9f}, paint);
        Box({0, 0.9f, -2.1f}, {1.8f, 0.4f, 0.12f}, paint);
        Lamps(0.6f, 0.95f, 2.17f);
        Spikes(1.8f, 0.6f, 2.2f);
        for (float x : {-0.55f, 0.55f}) Bar({x, 0.62f, 2.2f}, {x, 1.3f, 2.1f}, 0.1f);
    }

    // Whoever sits in it does not need to see much.
    void Ram() {
        Wheels(1.25f, 1.5f, -1.6f, 0.62f, 0.55f);
        Box({0, 0.6f, 0}, {2.2f, 0.5f, 4.6f}, Iron);
        Box({0, 1.1f, -0.4f}, {2.3f, 1.3f, 3.2f}, paint);
        Box({0, 2.4f, -0.4f}, {2.1f, 0.14f, 3}, Shade(paint, 0.85f));
        // A slit to look through. It is 0.06 deep and centred at 1.21, just before the hull's
        // front at 1.2, so that it shows.
        mesh.AddBox({0, 1.75f, 1.21f}, {1.5f, 0.22f, 0.06f}, Soot, Soot);
        for (float z : {-1.5f, -0.4f, 0.7f}) {
            for (float x : {-1.17f, 1.17f}) Box({x, 1.25f, z}, {0.1f, 0.9f, 0.7f}, Steel);
        }
        for (float side : {-1.0f, 1.0f}) {  // the plough
            // The two halves meet in one edge at x = 0. One is darker, so that the ridge between
            // them can be seen.
            mesh.AddQuad({0, 0.2f, 3.3f}, {side * 1.5f, 0.2f, 2.3f}, {side * 1.45f, 1.5f, 2.1f}, {0, 1.3f, 2.8f},
                         Burnt(Shade(Steel, side > 0 ? 1 : 0.82f)));
        }
        Spikes(2.4f, 1.1f, 2.4f);
        for (float x : {-0.7f, 0.7f}) Bar({x, 2.4f, -1.6f}, {x, 3.1f, -1.75f}, 0.2f, Iron);
        mesh.AddBall({0, 2.75f, 0.9f}, {0.3f, 0.3f, 0.3f}, Burnt(Bone), 10);  // of something that had horns
        for (float side : {-1.0f, 1.0f}) Bar({side * 0.25f, 2.8f, 0.9f}, {side * 0.95f, 3.2f, 1.05f}, 0.13f, Bone);
    }

    void Gun() {
        mesh.AddDrum({0, 0, 0}, 0.42f, 0.2f, Iron, Shade(Iron, 1.2f), -1, 14);
        Box({0, 0.2f, -0.1f}, {0.36f, 0.34f, 0.7f}, Iron);
        for (float x : {-0.09f, 0.09f}) Bar({x, 0.4f, 0.2f}, {x, 0.42f, 1.35f}, 0.1f);
        Box({0, 0.16f, 0.28f}, {0.95f, 0.6f, 0.06f}, Shade(Steel, 0.8f));
        Driver({0, 0.05f, -0.55f}, Color::Hex(0x7A3A2A));
    }

    // The one that gives the orders.
    void Hauler() {
        for (float z : {2.7f, 0.4f, -1.4f, -3.0f}) Wheels(1.45f, z, z, 0.7f, 0.55f);
        Box({0, 0.8f, -0.2f}, {2.5f, 0.5f, 7.6f}, Iron);
        Box({0, 1.3f, 2.6f}, {2.5f, 1.1f, 1.9f}, paint);
        Box({0, 1.3f, 1}, {2.6f, 2, 1.5f}, paint);
        mesh.AddBox({0, 2.4f, 1.77f}, {2.1f, 0.6f, 0.05f}, Soot, Soot);
        Box({0, 1.3f, -1.9f}, {2.7f, 1.5f, 4}, Shade(paint, 0.7f));
        // The load's top is at 1.3 + 1.5 = 2.8, and the four slats lie on it at z = -3.4, -2.4,
        // -1.4 and -0.4.
        for (int i = 0; i < 4; ++i) Box({0, 2.8f, -3.4f + static_cast<float>(i)}, {2.8f, 0.14f, 0.24f}, Steel);
        for (float x : {-1.2f, 1.2f}) {
            // The pipes start at 3.3, the top of the cab: 1.3 + 2.
            Bar({x, 3.3f, 0.6f}, {x, 4.6f, 0.3f}, 0.26f);
            Bar({x * 0.6f, 1.5f, 3.6f}, {x, 1.9f, 4.5f}, 0.18f, Bone);
        }
        for (float side : {-1.0f, 1.0f}) {
            mesh.AddQuad({0, 0.3f, 4.9f}, {side * 1.7f, 0.3f, 3.8f}, {side * 1.65f, 1.7f, 3.6f}, {0, 1.5f, 4.3f},
                         Burnt(Shade(Steel, side > 0 ? 1 : 0.82f)));
        }
        Lamps(0.8f, 1.8f, 3.58f);
    }

    const Color paint;
    const bool isBurnt;
};

}  // namespace

// The mesh is complete once the constructor returns, and is moved out before the temporary builder
// goes.
Mesh RaiderModel::Build() const { return std::move(Builder(shape, paint, isBurnt).mesh); }
std::function<Mesh()> RaiderModel::Plan() const {
    // These are the three fields that Build reads. Another one read there belongs in this list and
    // in LookId too.
    return PlanWith(&RaiderModel::shape, &RaiderModel::paint, &RaiderModel::isBurnt);
}

uint64_t RaiderModel::LookId() const {
    // Rounds a channel to one of 256 steps, so paints that differ by less share an id. The mask
    // keeps a value outside 0 to 1 from spilling into the neighbouring bits.
    const auto byte = [](float value) { return static_cast<uint64_t>(RoundToInt(value * 255) & 255); };
    // From the top: a fixed number in the upper 32 bits, then 8 bits each for shape with burnt
    // state, red, green and blue. A shape of value 2 gives 4 when whole and 5 when burnt.
    return 0x52414944ULL << 32 | static_cast<uint64_t>(static_cast<int>(shape) * 2 + isBurnt) << 24 |
           byte(paint.r) << 16 | byte(paint.g) << 8 | byte(paint.b);
}

Vector3 RaiderModel::Size() const {
    // Written by hand, not measured from the mesh, so a changed shape needs a new size here. Thin
    // parts may reach beyond it: the bike is given 1.8 in height, though its flagpole ends at 2.5.
    // The default serves the buggy.
    switch (shape) {
        case RaiderShape::Bike: return {0.9f, 1.8f, 2.5f};
        case RaiderShape::Pickup: return {2.2f, 1.9f, 4.6f};
        case RaiderShape::Ram: return {3, 2.6f, 5.6f};
        case RaiderShape::Wheel: return {0.3f, 0.8f, 0.8f};
        case RaiderShape::Gun: return {1, 1.2f, 1.8f};
        case RaiderShape::Hauler: return {3.4f, 4, 8.6f};
        default: return {2.3f, 1.7f, 3.7f};
    }
}

void RaiderModel::Describe(Fields& fields) {
    SolidModel::Describe(fields);
    FIELDS(shape, paint, isBurnt);
}

}  // namespace dawn
