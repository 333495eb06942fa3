/*
 * Adds masts, rotors, wires and sails to a mesh that the caller owns. AddTowerThing picks the
 * function by the shape of the model and says whether the shape was one of its own, so a caller
 * can go on to another family. The parts are placed around the origin from model.size, and variant
 * changes some of them. Only the antenna draws from the caller's Random; the others look the same
 * for the same model.
 */
#include <algorithm>
#include <cmath>

#include "engine/models/Landmarks.h"
#include "engine/models/Paints.h"
#include "engine/models/SolidModel.h"
#include "engine/random/Random.h"

namespace dawn {

using namespace paints;

namespace {

void AddAntenna(Mesh& mesh, const PropModel& model, Random& random) {
    const float w = model.size.x, h = model.size.y;
    AddLattice(mesh, {}, w * 0.22f, w * 0.05f, h * 0.9f, model.color);
    mesh.AddBeam({0, h * 0.9f, 0}, {0, h, 0}, 0.12f, model.color);
    AddLamp(mesh, {0, h - 0.2f, 0}, 0.35f, Color::Hex(0xFF4A3A));
    for (int i = 0; i < 3; ++i) {
        // The angle is drawn before the size, two draws for each dish. Another order or count
        // would change this antenna and whatever is drawn from the same Random after it.
        const float up = h * (0.5f + 0.13f * static_cast<float>(i)), around = random.Float(0, 2 * Pi),
                    r = w * random.Float(0.12f, 0.2f);
        const Vector3 out{Cos(around), 0, Sin(around)};
        // The dish stands its own radius and 0.3 more from the axis, so a larger one doesn't cut
        // into the mast.
        AddDish(mesh, Vector3{0, up, 0} + out * (r + 0.3f), r);
    }
    for (int i = 0; i < 3; ++i) {
        const float around = 2 * Pi * static_cast<float>(i) / 3 + 0.4f;
        mesh.AddBeam({0, h * 0.7f, 0}, {Cos(around) * w / 2, 0, Sin(around) * w / 2}, 0.05f, Dark);
    }
}

void AddTurbine(Mesh& mesh, const PropModel& model) {
    // With h = 20 the hub is at 12.4 and a blade is 8 long. A blade that points up ends at 20.5, a
    // little above h.
    const float h = model.size.y, blade = h * 0.4f, hub = h * 0.62f;
    mesh.AddDrum({}, h * 0.035f, hub, model.color, model.color, h * 0.02f, 14);
    mesh.AddBox({0, hub - 0.3f, 0}, {1, 0.9f, 2}, Shade(model.color, 0.9f), model.color);
    const Vector3 middle{0, hub + 0.1f, -1.15f};
    for (int i = 0; i < 3; ++i) {
        // The blades are a third of a turn apart. Each variant turns all three by half a radian,
        // so that turbines in a row don't stand alike.
        const float a = 2 * Pi * static_cast<float>(i) / 3 + 0.3f + static_cast<float>(model.variant) * 0.5f;
        // At a = 0, out points straight up. aside is at a right angle to it in the same plane and
        // gives the blade its width.
        const Vector3 out{Sin(a), Cos(a), 0}, aside{Cos(a), -Sin(a), 0};
        // Four corners make the blade: narrow at the hub, widest at a quarter of its length, and a
        // point at the tip.
        mesh.AddQuad(middle + aside * 0.12f, middle + out * blade * 0.25f + aside * 0.5f, middle + out * blade,
                     middle - aside * 0.2f, Shade(model.color, 1.08f));
    }
    mesh.AddDrum(middle - Vector3{0, 0.3f, -0.1f}, 0.35f, 0.6f, Color::Hex(0xC2502F), Color::Hex(0xC2502F), -1, 12);
}

void AddPylon(Mesh& mesh, const PropModel& model) {
    const float w = model.size.x, h = model.size.y;
    AddLattice(mesh, {}, w * 0.24f, w * 0.05f, h, model.color);
    for (float up : {0.66f, 0.84f}) {
        // The lower arm is the longer one: 0.5 of w against 0.38.
        const float reach = w * (up < 0.7f ? 0.5f : 0.38f);
        for (float side : {-1.0f, 1.0f}) {
            mesh.AddBeam({0, h * up, 0}, {side * reach, h * up, 0}, 0.14f, model.color);
            mesh.AddBeam({0, h * (up + 0.07f), 0}, {side * reach, h * up, 0}, 0.1f, model.color);
            mesh.AddBeam({side * reach, h * up, 0}, {side * reach, h * up - 0.8f, 0}, 0.16f, Color::Hex(0x5F8A8C));
            // The wire ends in the air, at about a third of the height of its arm.
            mesh.AddBeam({side * reach, h * up - 0.8f, 0}, {side * reach * 1.06f, h * up * 0.35f, 0.3f}, 0.05f,
                         Dark);  // torn
        }
    }
}

// From one mast to the next, so much higher there as it is deep. Variant 1 has lamps on it, 2 has them in all colours.
void AddWire(Mesh& mesh, const PropModel& model) {
    static constexpr uint32_t colors[] = {0xFFC25C, 0xFF7A4A, 0x7FE0D0, 0xFFE9A8, 0xB08AFF};
    // A wire that hangs below 10 is taken for a small one: thinner, with less sag and smaller
    // lamps.
    const bool isLow = model.size.y < 10;
    const float w = model.size.x, sag = w * (isLow ? 0.07f : 0.1f), drop = model.size.z;
    const int parts = std::max(8, RoundToInt(w / 2));
    // t runs from 0 to 1 along the wire. size.y is the height halfway between the two ends, not at
    // one of them, and size.z is how much higher the far end is. The last term is 0 at both ends
    // and 1 in the middle. With w = 40, size.y = 12, drop = 4 and a sag of 4, the ends are at 10
    // and 14 and the middle at 8.
    const auto at = [&](float t) {
        return Vector3{(t - 0.5f) * w, model.size.y + (t - 0.5f) * drop - sag * (1 - (2 * t - 1) * (2 * t - 1)), 0};
    };
    for (int i = 0; i < parts; ++i) {
        const float a = static_cast<float>(i) / static_cast<float>(parts),
                    b = static_cast<float>(i + 1) / static_cast<float>(parts);
        mesh.AddBeam(at(a), at(b), isLow ? 0.06f : 0.1f, Dark);
        // Lamps hang where two parts meet. The first point is a mast and is left out, and the loop
        // never hangs one at the last.
        if (i == 0 || model.variant == 0) continue;
        const Color color = Color::Hex(colors[model.variant == 1 ? 0 : i % 5]);
        AddLamp(mesh, at(a) - Vector3{0, 0.42f, 0}, isLow ? 0.3f : 0.42f, color);
    }
}

// Four sails of whatever there was, around the middle of their hub, with a lamp at the end of each.
void AddSails(Mesh& mesh, const PropModel& model) {
    const float sail = model.size.x / 2;
    mesh.AddBox({0, -0.35f, 0}, {0.7f, 0.7f, 0.6f}, Dark);
    for (int i = 0; i < 4; ++i) {
        const float a = Pi / 2 * static_cast<float>(i);
        const Vector3 out{Sin(a), Cos(a), 0}, aside{Cos(a), -Sin(a), 0}, front{0, 0, -0.1f};
        mesh.AddBeam({}, out * sail, 0.2f, Wood);
        // The cloth covers 0.22 to 0.97 of the arm and lies 0.1 before it.
        const Vector3 p = out * (sail * 0.22f) + front, q = out * (sail * 0.97f) + front;
        for (int part = 0; part < 4; ++part) {
            // Each strip fills 0.9 of its quarter, which leaves a gap to the next.
            const Vector3 from = p + (q - p) * (static_cast<float>(part) / 4),
                          to = p + (q - p) * ((static_cast<float>(part) + 0.9f) / 4);
            mesh.AddQuad(from, to, to + aside * (sail * 0.26f), from + aside * (sail * 0.26f),
                         part == 2 ? model.color : Color::Hex(0xEFE6D0));
        }
        AddLamp(mesh, out * sail - Vector3{0, 0.2f, 0.2f}, 0.42f, Color::Hex(0xFFE0A0));
    }
}

}  // namespace

bool AddTowerThing(Mesh& mesh, const PropModel& model, Random& random) {
    switch (model.shape) {
        case PropShape::Antenna: AddAntenna(mesh, model, random); break;
        case PropShape::Turbine: AddTurbine(mesh, model); break;
        case PropShape::Pylon: AddPylon(mesh, model); break;
        case PropShape::Wire: AddWire(mesh, model); break;
        case PropShape::Sails: AddSails(mesh, model); break;
        // The mesh and the Random are untouched here, so the caller may try the next family with
        // both.
        default: return false;
    }
    return true;
}

}  // namespace dawn
