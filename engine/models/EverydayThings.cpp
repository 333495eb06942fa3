/*
 * Builds common props by appending boxes, beams, drums and rocks to a caller's mesh.
 * AddEverydayThing makes a Thing for a single call, and Build picks one method by the model's
 * shape. The methods share the model's size and colour, measure up from y = 0 and outward from the
 * middle in x and z, and mostly use shares of that size. Methods that switch mesh.surface set it
 * back to Plain before they end, because it applies to the parts added after it. Some also draw
 * from the random source, so the order of draws shapes the result.
 */
#include <algorithm>

#include "engine/models/Landmarks.h"
#include "engine/models/Paints.h"
#include "engine/models/SolidModel.h"
#include "engine/random/Random.h"

// What stands about everywhere: crates, fences, lamps, wrecks.
namespace dawn {

using namespace paints;

namespace {

// Lives for one build. It holds references to the mesh, the model and the random source, so all
// three must outlive it.
class Thing {
public:
    Thing(Mesh& mesh, const PropModel& model, Random& random) : mesh(mesh), model(model), random(random) {}

    // An unlisted shape returns false before anything is added or drawn, so the caller can tell
    // that nothing was built.
    bool Build() {
        switch (model.shape) {
            case PropShape::Rock: Rock(); break;
            case PropShape::Container: Container(); break;
            case PropShape::Crates: Crates(); break;
            case PropShape::Barrels: Barrels(); break;
            case PropShape::Wall: Wall(); break;
            case PropShape::Fence: Fence(); break;
            case PropShape::Lamp: LampPost(); break;
            case PropShape::Ruin: Ruin(); break;
            case PropShape::Rubble: Rubble(); break;
            case PropShape::Pipe: Pipe(); break;
            case PropShape::HandPump: HandPump(); break;
            case PropShape::Stove: Stove(); break;
            case PropShape::Gate: Gate(); break;
            case PropShape::Tent: Tent(); break;
            case PropShape::Table: Table(); break;
            case PropShape::Bed: Bed(); break;
            case PropShape::Barricade: Barricade(); break;
            case PropShape::Car: Car(); break;
            case PropShape::Billboard: Billboard(); break;
            case PropShape::Block: Block(); break;
            case PropShape::Fan: Fan(); break;
            default: return false;
        }
        return true;
    }

private:
    void Stand(Vector3 at, float height) { mesh.AddBeam(at, at + Vector3{0, height, 0}, 0.15f, color); }

    void Rock() {
        // No random draws here: the variant alone numbers both stones, and the offsets 1 and 9
        // keep the two numbers apart within one model.
        mesh.AddRock({}, size, color, static_cast<uint32_t>(model.variant) + 1);
        mesh.AddRock({w * 0.42f, 0, -d * 0.35f}, size * 0.45f, Shade(color, 0.92f),
                     static_cast<uint32_t>(model.variant) + 9);
    }

    void Container() {
        mesh.surface = Surface::Sheet;
        // The body runs from 0.15 up to h - 0.05 and ends 0.05 inside the nominal sides, so the
        // frame, centred on the edges, stands out around it.
        mesh.AddBox({0, 0.15f, 0}, {w - 0.1f, h - 0.2f, d - 0.1f}, color, Shade(color, 1.1f));
        mesh.surface = Surface::Plain;
        for (float x : {-0.5f, 0.5f}) {  // the frame that it hangs in
            for (float z : {-0.5f, 0.5f}) mesh.AddBox({x * w, 0, z * d}, {0.18f, h, 0.18f}, Shade(color, 0.8f));
            for (float y : {0.0f, h - 0.15f}) mesh.AddBox({x * w, y, 0}, {0.16f, 0.16f, d}, Shade(color, 0.8f));
        }
        for (float z : {-0.5f, 0.5f}) {
            for (float y : {0.0f, h - 0.15f}) mesh.AddBox({0, y, z * d}, {w, 0.16f, 0.16f}, Shade(color, 0.8f));
        }
        for (float x : {-0.3f, -0.1f, 0.1f, 0.3f}) {  // the bars of its doors
            mesh.AddBeam({x * w, 0.2f, -d / 2 - 0.03f}, {x * w, h - 0.2f, -d / 2 - 0.03f}, 0.08f, Steel);
        }
    }

    void Crates() {
        for (int i = 0; i < 5; ++i) {
            // Edges come from w alone, so the crates stay cubes whatever h is. With w = 2 they
            // measure 0.6 to 0.84. The first three stand on the ground, the last two start at 0.38
            // * w.
            const float s = w * random.Float(0.3f, 0.42f);
            const Vector3 at{(static_cast<float>(i % 3) - 1) * w * 0.36f, i < 3 ? 0 : w * 0.38f,
                             (i % 2 ? 0.2f : -0.2f) * d};
            mesh.AddBox(at, {s, s, s}, Shade(color, random.Float(0.85f, 1.1f)), Shade(color, 1.2f));
        }
    }

    void Barrels() {
        for (int i = 0; i < 4; ++i) {
            // i % 2 picks the column and i / 2 the row, which gives two by two. Columns lie 0.48 *
            // w apart and a drum is 0.44 * w wide, so a narrow gap stays between them. Rows are
            // spaced by d instead, so a prop much shallower than it is wide would push them into
            // each other.
            const Vector3 at{(i % 2 ? 0.24f : -0.24f) * w, 0, (i / 2 ? 0.26f : -0.22f) * d};
            mesh.AddDrum(at, w * 0.22f, h, Shade(color, random.Float(0.8f, 1.1f)), Shade(color, 1.3f), -1, 16);
        }
    }

    void Wall() {
        mesh.AddBox({}, size, color, Shade(color, 1.15f));
        // Cuts the top into slots of 1.4 and fills every second one. With w = 7 there are five
        // slots, and blocks stand at -2.8, 0 and 2.8. They rise 0.5 above the model's height. A
        // wall too short for one slot by rounding stays bare.
        for (int i = 0; i < RoundToInt(w / 1.4f); i += 2) {
            mesh.AddBox({-w / 2 + 0.7f + 1.4f * static_cast<float>(i), h, 0}, {1.3f, 0.5f, d}, color,
                        Shade(color, 1.15f));
        }
    }

    void Fence() {
        // Counts the gaps, not the posts: w = 8 gives 5 gaps and six posts, 1.6 apart, with one at
        // each end. The minimum of 1 keeps the division below from dividing by zero on a very
        // short fence.
        const int posts = std::max(1, RoundToInt(w / 1.6f));
        for (int i = 0; i <= posts; ++i)
            Stand({-w / 2 + w * static_cast<float>(i) / static_cast<float>(posts), 0, 0}, h);
        for (float up : {0.4f, 0.85f}) mesh.AddBeam({-w / 2, h * up, 0}, {w / 2, h * up, 0}, 0.1f, Shade(color, 0.9f));
    }

    void LampPost() {
        Stand({}, h);
        mesh.AddBeam({0, h, 0}, {-0.9f, h, 0}, 0.14f, color);
        mesh.AddBox({-0.9f, h - 0.35f, 0}, {0.5f, 0.3f, 0.35f}, Lamp);
        // Must come straight after the lamp box: it lights the last ten triangles of the mesh, so
        // a part added in between would glow instead. The ten has to match what AddBox appends for
        // one box.
        for (size_t i = mesh.triangles.size() - 10; i < mesh.triangles.size(); ++i) mesh.triangles[i].light = Lamp;
    }

    void Rubble() {
        // Stones differ by the loop index as well as by their draws. One factor s scales all three
        // sides, so a stone is between 0.35 and 0.84 of h high.
        for (int i = 0; i < 9; ++i) {
            const float s = random.Float(0.25f, 0.6f);
            mesh.AddRock({random.Float(-0.35f, 0.35f) * w, 0, random.Float(-0.35f, 0.35f) * d},
                         {w * s, h * s * 1.4f, d * s}, Shade(color, random.Float(0.75f, 1.1f)),
                         static_cast<uint32_t>(i));
        }
    }

    void Pipe() {
        // Here h is the height of the pipe's axis and d its thickness, so the room below is about
        // h - d / 2, not h.
        mesh.AddBeam({-w / 2, h, 0}, {w / 2, h, 0}, d, color);
        for (float side : {-0.45f, 0.45f}) Stand({side * w, 0, 0}, h);  // something may pass below it
    }

    void HandPump() {
        // The parts are stacked by shares of h: the slab ends at 0.08, the body at 0.68 and the
        // head at 0.82, where the handle begins. Changing one height means moving all that rests
        // on it.
        mesh.AddBox({}, {w * 0.7f, h * 0.08f, d * 0.7f}, Concrete, Shade(Concrete, 1.2f));
        mesh.AddDrum({0, h * 0.08f, 0}, w * 0.13f, h * 0.6f, color, Shade(color, 1.2f));
        mesh.AddDrum({0, h * 0.68f, 0}, w * 0.2f, h * 0.14f, Shade(color, 1.15f), Shade(color, 1.3f), w * 0.15f);
        // The spout is two limbs that share the point at 0.5 * h, just as the two limbs of the
        // handle share theirs. Move both ends together or the joint opens.
        mesh.AddLimb({0, h * 0.56f, 0}, {0, h * 0.5f, -d * 0.42f}, w * 0.08f, w * 0.08f, color, 12);
        mesh.AddLimb({0, h * 0.5f, -d * 0.42f}, {0, h * 0.4f, -d * 0.46f}, w * 0.08f, w * 0.07f, color, 12);
        mesh.AddLimb({-w * 0.06f, h * 0.82f, 0}, {w * 0.45f, h * 0.96f, 0}, w * 0.04f, w * 0.04f, Steel, 10);
        mesh.AddLimb({w * 0.45f, h * 0.96f, 0}, {w * 0.47f, h * 0.62f, 0}, w * 0.04f, w * 0.05f, Steel, 10);
    }

    void Stove() {
        // The stove itself takes 0.72 of the height. The flue fills the remaining h - top, so the
        // whole prop ends at h.
        const float top = h * 0.72f;
        mesh.AddBox({}, {w, top, d}, color, Steel);
        for (float side : {-0.25f, 0.25f})
            mesh.AddDrum({side * w, top, -0.05f}, w * 0.16f, 0.04f, Color::Hex(0x2E2A30), Color::Hex(0x3F3A42));
        mesh.AddBox({0, top * 0.2f, -d / 2}, {w * 0.56f, top * 0.5f, 0.06f}, Color::Hex(0x2E2A30));
        // Set 0.02 further out than the door and smaller than it, so the glow shows in front with
        // a dark rim around it.
        mesh.AddBox({0, top * 0.28f, -d / 2 - 0.02f}, {w * 0.44f, top * 0.3f, 0.06f}, Color::Hex(0xFF9A3C));
        mesh.AddDrum({w * 0.36f, top, d * 0.3f}, w * 0.09f, h - top, Steel, Shade(Steel, 1.2f));
    }

    void Gate() {
        // The pillars are centred on the edges and 0.8 thick, so the opening is w - 0.8 wide, and
        // the crossbar leaves h - 0.7 of height. With w = 6 and h = 4 that is 5.2 by 3.3.
        for (float side : {-0.5f, 0.5f})
            mesh.AddBox({side * w, 0, 0}, {0.8f, h, 0.8f}, Concrete, Shade(Concrete, 1.2f));
        mesh.AddBox({0, h - 0.7f, 0}, {w, 0.6f, 0.5f}, color, Shade(color, 1.2f));
    }

    void Tent() {
        AddTent(mesh, {}, size, color);
        const bool alongX = w >= d;
        const float end = (alongX ? w : d) / 2, half = (alongX ? d : w) / 2;
        // Lets the poles be written once for both directions: along follows the longer side, aside
        // the shorter. For w = 3 and d = 4, point(2.06, 0, 1.5) becomes x = 1.5, z = 2.06. A
        // square tent counts as lying along x.
        const auto point = [&](float along, float up, float aside) {
            return alongX ? Vector3{along, up, aside} : Vector3{aside, up, along};
        };
        for (const float along : {-end - 0.06f, end + 0.06f}) {  // crossed poles at both ends
            // Each pole starts at one side and ends 0.15 of the half width past the middle, at
            // 1.15 * h. It therefore passes the middle at 1 / 1.15 of its length, which is exactly
            // height h, and the pair crosses there.
            for (const float side : {-half, half})
                mesh.AddBeam(point(along, 0, side), point(along, h * 1.15f, side * -0.15f), 0.13f, Wood);
        }
    }

    void Table() {
        for (float x : {-0.42f, 0.42f}) {
            for (float z : {-0.38f, 0.38f}) Stand({x * w, 0, z * d}, h - 0.14f);
        }
        mesh.AddBox({0, h - 0.14f, 0}, {w, 0.14f, d}, color, Shade(color, 1.2f));
    }

    void Bed() {
        mesh.AddBox({0, 0.2f, 0}, {w, h * 0.5f, d}, Wood, Color::Hex(0xE9E4D6));
        // The blanket covers z from -0.5 * d to 0.2 * d, and the pillow starts at 0.26 * d, so a
        // strip of sheet shows between them. The head of the bed is at +z.
        mesh.AddBox({0, 0.2f + h * 0.5f, -d * 0.15f}, {w, 0.12f, d * 0.7f}, color);
        mesh.AddBox({0, 0.2f + h * 0.5f, d * 0.36f}, {w * 0.76f, 0.16f, d * 0.2f}, Color::White());
    }

    void Barricade() {
        for (int i = 0; i < 3; ++i) {
            const float x = (static_cast<float>(i) - 1) * w * 0.33f;
            mesh.AddBeam({x - 0.6f, 0, -d / 2}, {x + 0.6f, h, d / 2}, 0.26f, color);
            mesh.AddBeam({x + 0.6f, 0, -d / 2}, {x - 0.6f, h, d / 2}, 0.26f, Shade(color, 0.85f));
        }
        // Both beams of a cross pass through its centre at h / 2 and z = 0, so this rail runs
        // through all three crossings and ties them together.
        mesh.AddBeam({-w / 2, h / 2, 0}, {w / 2, h / 2, 0}, 0.26f, Shade(color, 1.1f));
    }

    void Billboard() {
        for (float side : {-0.35f, 0.35f}) mesh.AddBeam({side * w, 0, 0}, {side * w, h, 0}, 0.25f, Steel);
        mesh.surface = Surface::Planks;
        mesh.AddBox({0, h * 0.45f, 0}, {w, h * 0.55f, 0.25f}, color, Shade(color, 1.2f));
        mesh.surface = Surface::Plain;
        // The board's face lies at -0.125, so the picture floats 0.035 in front of it. Flush with
        // the board, the two would fight for the same depth.
        const float z = -0.16f;  // what is left of the picture: a sun over hills
        // Takes corners as shares of w and h. Keep x0 below x1 and y0 below y1, since swapping one
        // pair turns the quad's winding round.
        auto paint = [&](float x0, float y0, float x1, float y1, uint32_t own) {
            mesh.AddQuad({x0 * w, y0 * h, z}, {x1 * w, y0 * h, z}, {x1 * w, y1 * h, z}, {x0 * w, y1 * h, z},
                         Color::Hex(own));
        };
        paint(-0.46f, 0.49f, 0.3f, 0.96f, 0x8CC7D6);
        paint(-0.46f, 0.49f, 0.42f, 0.64f, 0xD98F4E);
        paint(-0.3f, 0.72f, -0.12f, 0.88f, 0xFFE08A);
    }

    void Block() { mesh.AddBox({}, size, color, Shade(color, 1.2f)); }

    void Fan() {
        for (int i = 0; i < 4; ++i) {
            // Place turns what is added after it, so each blade is built along +x and swung to 20,
            // 110, 200 or 290 degrees.
            mesh.Place({}, static_cast<float>(i) * 90 + 20);
            // A blade reaches from 0.07 * w to 0.47 * w. The hub's radius is 0.1 * w, so the roots
            // are buried in it and no gap shows.
            mesh.AddBox({w * 0.27f, h * 0.4f, 0}, {w * 0.4f, h * 0.2f, d * 0.2f}, color, Shade(color, 1.2f));
        }
        mesh.AddDrum({}, w * 0.1f, h, Shade(color, 0.7f), color, -1, 12);
    }

    // What is left of a house: its walls, its skeleton or only a corner.
    void Ruin() {
        mesh.AddBox({}, {w, 0.15f, d}, Shade(color, 0.8f), Shade(color, 0.95f));
        mesh.surface = Surface::Bricks;
        // The variant modulo 3 picks the kind: 1 is the skeleton of pillars, 2 has walls on all
        // sides, and 0 has high walls on two sides with low, broken ones opposite.
        if (model.variant % 3 == 1) {
            // Floors on pillars, each smaller than the one below.
            mesh.surface = Surface::Plaster;
            // One storey is 2.6 high, so h = 6 gives 2 floors. The clamp keeps at least one, and
            // at most three.
            const int floors = std::clamp(RoundToInt(h / 2.6f), 1, 3);
            for (int floor = 0; floor < floors; ++floor) {
                // part shrinks from 1 to 0.7 to 0.4, and middle moves towards +x and +z as it
                // does. The second floor is centred at 0.135 * w and reaches 0.485 * w, so it
                // stays over the first.
                const float low = 0.1f + 2.6f * static_cast<float>(floor), part = 1 - 0.3f * static_cast<float>(floor);
                const Vector3 middle{w * 0.45f * (1 - part), low, d * 0.45f * (1 - part)};
                for (float x : {-0.44f, 0.0f, 0.44f}) {
                    for (float z : {-0.44f, 0.0f, 0.44f}) {
                        mesh.AddBox(middle + Vector3{x * w * part, 0, z * d * part}, {0.5f, 2.4f, 0.5f},
                                    Shade(color, 1.1f));
                    }
                }
                if (floor == floors - 1 && floors > 1) continue;  // those of the last one carry nothing any more
                // The slab spans 2.3 to 2.6 above the floor's foot: the pillars run 0.1 into it,
                // and the next floor starts right on its top. A single floor keeps its slab, since
                // the test above needs more than one.
                mesh.AddBox(middle + Vector3{0, 2.3f, 0}, {w * part, 0.3f, d * part}, Shade(color, 1.05f),
                            Shade(color, 1.25f));
            }
        } else {
            const bool isWhole = model.variant % 3 == 2;
            const int pieces = 7;
            // Sides 0 and 1 stand at +z and +x and may reach full height. Sides 2 and 3 stand
            // opposite and are kept low.
            for (int side = 0; side < 4; ++side) {
                const bool isFront = side >= 2;  // where one looks in
                for (int i = 0; i < pieces; ++i) {
                    const float along = (static_cast<float>(i) + 0.5f) / pieces - 0.5f;
                    const float most = isFront ? (isWhole ? 0.42f : 0.22f) : 1;
                    // Leaves out pieces 2 and 5 of the front sides. It comes before the draw
                    // below, so a missing piece uses up no random number.
                    if (isFront && !isWhole && i % 3 == 2) continue;
                    const float high = h * most * random.Float(0.35f, 1);
                    const bool alongX = side == 0 || side == 2;
                    const float place = side < 2 ? 0.46f : -0.46f;
                    const Vector3 at =
                        alongX ? Vector3{along * w, 0.1f, place * d} : Vector3{place * w, 0.1f, along * d};
                    // Pieces are a little narrower than their spacing. With w = 7 the centres lie
                    // 1 apart and a piece is 0.95 wide, which leaves a slit of 0.05.
                    const Vector3 piece = alongX ? Vector3{w * 0.93f / pieces + 0.02f, high, 0.55f}
                                                 : Vector3{0.55f, high, d * 0.93f / pieces + 0.02f};
                    mesh.AddBox(at, piece, color, Shade(color, 1.15f));
                }
            }
        }
        mesh.surface = Surface::Plain;
        for (int i = 0; i < 12; ++i) {
            const float s = random.Float(0.4f, 1.3f);
            mesh.AddRock({random.Float(-0.4f, 0.32f) * w, 0.1f, random.Float(-0.36f, 0.32f) * d}, {s, s * 0.6f, s},
                         Shade(color, random.Float(0.85f, 1.15f)), static_cast<uint32_t>(i));
        }
        for (float x : {-0.2f, 0.1f}) {
            mesh.AddBeam({x * w, 0.2f, -d * 0.2f}, {(x + 0.25f) * w, h * 0.35f, d * 0.4f}, 0.28f, Wood);
        }
    }

    // Nobody will drive it any more.
    void Car() {
        const float deck = h * 0.55f;
        for (float x : {-0.42f, 0.42f}) {
            for (float z : {-0.3f, 0.32f}) {
                // Odd variants lack the wheel at -x and -z, which is a front one, as the bumper
                // and headlights are at -z.
                if (model.variant % 2 && x < 0 && z < 0) continue;  // somebody needed that one
                mesh.AddBeam({x * w - 0.12f, h * 0.2f, z * d}, {x * w + 0.12f, h * 0.2f, z * d}, h * 0.42f, Dark);
            }
        }
        mesh.AddBox({0, h * 0.18f, 0}, {w, deck - h * 0.18f, d}, color, Shade(color, 1.12f));
        const float front = -0.2f * d, back = 0.36f * d, in = w * 0.4f, roof = w * 0.34f;
        // Every third variant, starting with 0, gets glass of half brightness. As the missing
        // wheel depends on odd variants, variant 3 shows both.
        const Color glass = Shade(Glass, model.variant % 3 ? 1 : 0.5f);
        // low and top list the cabin's corners in the same order round, so equal indices belong to
        // one pillar. The top ring is smaller, which slants the windows.
        const Vector3 low[] = {{-in, deck, front}, {in, deck, front}, {in, deck, back}, {-in, deck, back}};
        const Vector3 top[] = {{-roof, h, front + d * 0.13f},
                               {roof, h, front + d * 0.13f},
                               {roof, h, back - d * 0.08f},
                               {-roof, h, back - d * 0.08f}};
        mesh.surface = Surface::Glass;
        // The modulo closes the ring: for i = 3 the window runs from corner 3 back to corner 0.
        for (int i = 0; i < 4; ++i) mesh.AddQuad(low[i], low[(i + 1) % 4], top[(i + 1) % 4], top[i], glass);
        mesh.surface = Surface::Plain;
        for (int i = 0; i < 4; ++i) mesh.AddBeam(low[i], top[i], 0.12f, color);
        mesh.AddQuad(top[0], top[1], top[2], top[3], Shade(color, 1.12f));
        mesh.AddBox({0, h * 0.2f, -d / 2 - 0.05f}, {w * 1.02f, h * 0.13f, 0.14f}, Steel);
        mesh.AddBox({w * 0.12f, deck, -d * 0.36f}, {w * 0.4f, 0.03f, d * 0.14f}, Rust, Shade(Rust, 0.9f));
        for (float x : {-0.34f, 0.34f})
            mesh.AddBox({x * w, h * 0.36f, -d / 2 - 0.04f}, {0.26f, 0.16f, 0.08f}, Color::Hex(0xF3EAD0));
    }

    Mesh& mesh;
    const PropModel& model;
    Random& random;
    // These initialisers read model, and w, h and d read size. Members are initialised in the
    // order they are declared, so keep model first, then size, then the rest.
    const Vector3 size = model.size;
    const float w = size.x, h = size.y, d = size.z;
    const Color color = model.color;
};

}  // namespace

bool AddEverydayThing(Mesh& mesh, const PropModel& model, Random& random) { return Thing(mesh, model, random).Build(); }

}  // namespace dawn
