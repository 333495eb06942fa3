/*
 * Turns a picture of a prop into a mesh and a number for its look. A picture with parts is built
 * here, solid by solid, into one Mesh; one without parts is handed to a PropModel that carries its
 * thing, extent, paint and variant. Plan and LookId make the same choice, so the number and the
 * mesh come from the same source.
 */
#include "engine/models/PropPicture.h"

#include <algorithm>

#include "engine/base/Fields.h"

namespace dawn {

template <class Use>
static auto AsModel(const PropPicture& picture, Use use) {
    // The model lives only until `use` returns, so nothing in the result may point into it.
    PropModel model;
    model.shape = picture.thing;
    model.size = picture.extent;
    model.color = picture.paint;
    model.variant = picture.variant;
    return use(model);
}

// ---- signs ----

static void AddPlate(Mesh& mesh, std::vector<Vector2> outline, Vector3 size, Color color) {
    // Twice the signed area of the outline. It is negative when the points run clockwise, and then
    // they are reversed, so that the faces are wound alike whichever way the outline was given.
    float area = 0;
    for (size_t i = 0; i < outline.size(); ++i) {
        const Vector2 a = outline[i], b = outline[(i + 1) % outline.size()];
        area += a.x * b.y - a.y * b.x;
    }
    if (area < 0) std::ranges::reverse(outline);
    const float deep = size.z / 2;
    // Its edge is cut off, so that it catches the light.
    const auto at = [&](size_t i, float grown, float z) {
        const Vector2 p = outline[i % outline.size()];
        return Vector3{p.x * size.x * grown, p.y * size.y * grown, z};
    };
    // With a depth of 0.2 the face lies at z -0.1, the cut edge reaches full size at -0.04 and the
    // rim ends at 0.1, with no back. The face is a fan from the origin, so the outline must
    // surround it and be visible from there in full.
    for (size_t i = 0; i < outline.size(); ++i) {
        mesh.AddTriangle({0, 0, -deep}, at(i + 1, 0.86f, -deep), at(i, 0.86f, -deep), color);
        mesh.AddQuad(at(i + 1, 0.86f, -deep), at(i + 1, 1, -deep * 0.4f), at(i, 1, -deep * 0.4f), at(i, 0.86f, -deep),
                     Shade(color, 1.15f));
        mesh.AddQuad(at(i + 1, 1, -deep * 0.4f), at(i + 1, 1, deep), at(i, 1, deep), at(i, 1, -deep * 0.4f),
                     Shade(color, 0.8f));
    }
}

static void AddRing(Mesh& mesh, Vector3 size, Color color) {
    constexpr int Steps = 24;
    // `size.x` is the radius of the ring, `size.y` that of its tube and `size.z` the share of a
    // full turn: 0.5 makes a half ring of 24 limbs, 7.5 degrees each. Zero or less closes it.
    const float all = 2 * Pi * (size.z > 0 ? size.z : 1);
    for (int i = 0; i < Steps; ++i) {
        const float a = all * static_cast<float>(i) / Steps, b = all * static_cast<float>(i + 1) / Steps;
        mesh.AddLimb({Cos(a) * size.x, Sin(a) * size.x, 0}, {Cos(b) * size.x, Sin(b) * size.x, 0}, size.y, size.y,
                     color, 10);
    }
}

static Mesh BuildParts(const std::vector<PropPicture::Part>& parts, Vector3 turned) {
    Mesh mesh;
    const Quaternion facing = Quaternion::Euler(turned);
    for (const PropPicture::Part& part : parts) {
        // The whole picture's turn moves each part's place as well as turning it, so the parts
        // keep together.
        mesh.Place(facing * part.at, facing * Quaternion::Euler(part.turned));
        // Boxes and drums stand on the point they are given, so they are lowered by half their
        // height to centre them on `at` like the other solids.
        const Vector3 size = part.size, below{0, -size.y / 2, 0};
        switch (part.solid) {
            case PictureSolid::Box: mesh.AddBox(below, size, part.color, Shade(part.color, 1.12f)); break;
            case PictureSolid::Drum:
                // For a drum, `size.z` is the top radius: 0 makes a cone and a negative one
                // straight sides.
                mesh.AddDrum(below, size.x, size.y, part.color, Shade(part.color, 1.12f), size.z);
                break;
            case PictureSolid::Ball: mesh.AddBall({}, size, part.color, 24); break;
            case PictureSolid::Ring: AddRing(mesh, size, part.color); break;
            case PictureSolid::Plate: AddPlate(mesh, part.outline, size, part.color); break;
        }
    }
    return mesh;
}

void PropPicture::Part::Describe(Fields& fields) { FIELDS(solid, at, size, color, turned, outline); }

// ---- all of them ----

std::function<Mesh()> PropPicture::Plan() const {
    // Captures copies, so the plan can still be run after the picture has changed or gone.
    if (!parts.empty()) return [parts = parts, turned = turned] { return BuildParts(parts, turned); };
    return AsModel(*this, [](const PropModel& model) { return model.Plan(); });
}

// A sign's parts are no part of the number, so its name tells it from others.
uint64_t PropPicture::LookId() const {
    // std::hash promises equal results only within one run of the program, so this number should
    // not be saved.
    if (!parts.empty()) return Sprite::LookId() * 31 + std::hash<std::string>()(Name());
    return Sprite::LookId() * 31 + AsModel(*this, [](const PropModel& model) { return model.LookId(); });
}

void PropPicture::Describe(Fields& fields) {
    Sprite::Describe(fields);
    FIELDS(thing, extent, paint, variant, parts, turned);
}

}  // namespace dawn
