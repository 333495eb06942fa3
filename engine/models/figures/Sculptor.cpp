/*
 * Builds the body of a person as a list of coloured parts, and picks how a figure of a given kind
 * is built. Build settles what the hands hold and hands over to a Sculptor. Person turns look and
 * pose into proportions and a chain of joints, hips to spine to skull, from which legs, torso and
 * arms hang their parts. At sets a placement that lasts until the next call, so the methods place
 * anew whenever they move to another joint or need another scale.
 */
#include "engine/models/figures/Sculptor.h"

namespace dawn {

namespace {

// Both hands hold it, before the chest.
bool IsLarge(FigureTool tool) {
    using enum FigureTool;
    // For these, Arm sets both arms to a carrying pose, and Person adds the thing once through
    // HoldBefore rather than once per hand.
    return tool == Rifle || tool == Minigun || tool == Guitar || tool == Box || tool == Drum || tool == Harpoon;
}

}  // namespace

std::vector<BodyPart> Sculptor::Person() {
    // Joints stay in unscaled metres; At multiplies places and parts by size. A small build of
    // height 1 thus gets size 0.78, but with a head of 1.3 it keeps a childlike look.
    size = look.height;
    switch (look.build) {
        case FigureBuild::Medium: break;
        case FigureBuild::Slim: waist = 0.8f, chest = 0.88f, arm = 0.85f, head = 1.06f; break;
        case FigureBuild::Strong: waist = 1.1f, chest = 1.32f, arm = 1.4f; break;
        case FigureBuild::Stout: waist = 1.7f, chest = 1.3f, arm = 1.2f, head = 1.12f; break;
        case FigureBuild::Small: size *= 0.78f, waist = 0.95f, chest = 0.9f, head = 1.3f; break;
    }
    // Multiplies what the build has set, so it must come after the switch: a slim woman has a
    // waist of 0.8 * 0.9 = 0.72.
    if (look.female) waist *= 0.9f, chest *= 0.92f, arm *= 0.86f;
    const Vector3 turn = pose[Pose::Turn], bent = pose[Pose::Chest], nod = pose[Pose::Head];
    // Each joint is derived from the one before, so turning the hips carries everything and
    // bending the chest takes arms and head along.
    hips = {Vector3{0, 0.8f, 0} + pose[Pose::Move], Quaternion::Euler(turn)};
    spine = hips.Then({0, 0.1f, 0}, Quaternion::Euler(bent));
    skull = spine.Then({0, 0.62f, 0.01f}, Quaternion::Euler(nod));
    Legs();
    Torso();
    for (float side : {-1.0f, 1.0f}) Arm(side);
    if (IsLarge(tool)) HoldBefore(tool);
    Back();
    Head();
    // The list is a member, so it would be copied without the move. Afterwards this Sculptor has
    // given its parts away and is done.
    return std::move(made.all);
}

void Sculptor::Legs() {
    using enum FigureClothes;
    const bool isBare = look.clothes == Dress, isPlated = look.clothes == Armour;
    const Color color = isBare ? look.skin : isPlated ? Shade(look.top, 0.8f) : look.trousers;
    const float thick = look.build == FigureBuild::Stout ? 0.12f : look.build == FigureBuild::Strong ? 0.115f : 0.1f;
    for (float side : {-1.0f, 1.0f}) {
        const Vector3 way = pose[side < 0 ? Pose::LeftLeg : Pose::RightLeg];
        // The side factor mirrors the spread, so equal angles move both legs outwards alike. The
        // knee turns with the opposite sign to the hip, so it folds against the swing of the
        // thigh.
        const Joint thigh = hips.Then({side * 0.11f, -0.02f, 0}, About(-way.x, X) * About(side * way.y, Z));
        const Joint shin = thigh.Then({0, -0.36f, 0}, About(way.z, X));
        At(thigh);
        Limb({}, {0, -0.36f, 0}, thick, thick * 0.85f, color);
        At(shin);
        Limb({}, {0, -0.3f, 0}, thick * 0.85f, thick * 0.78f, color);
        const Color boot = isPlated ? look.top : Leather;
        Limb({0, -0.3f, 0}, {0, -0.34f, 0}, thick * 0.92f, thick * 0.92f, boot);
        // Standing straight, the sole ends at 0.8 - 0.02 - 0.36 - 0.36 - 0.07 = -0.01, about on
        // the ground. Change a leg length and the hip height in Person must change with it.
        Ball({0, -0.36f, 0.05f}, {0.085f, 0.07f, 0.15f}, boot);
    }
}

// What hangs below the belt goes with the legs: it opens for a stride and lies over the lap of those who sit.
void Sculptor::AtSkirt(float flat) {
    const float left = pose[Pose::LeftLeg].x, right = pose[Pose::RightLeg].x;
    // Legs at 30 and -30 give lean 0 and open 0.5, so the skirt is half as deep again. Sitting
    // with both at 90 tilts it by 81 degrees, and it shrinks to 0.7 of its height and 0.75 of its
    // depth.
    const float lean = (left + right) / 2, open = std::abs(left - right) / 120;
    const float lap = Clamp01(std::abs(lean) / 90);
    At(hips.Then({}, About(-lean * 0.9f, X)), {1, 1 - lap * 0.3f, flat * (1 + open) * (1 - lap * 0.25f)});
}

// Layers clothes outwards from one trunk, with radii taken from w and c so that they fit every
// build. The layer that must show reaches slightly further than the one beneath.
void Sculptor::Torso() {
    using enum FigureClothes;
    const FigureClothes clothes = look.clothes;
    const bool hasUndershirt =
        clothes == Overalls || clothes == Apron || clothes == Suit || clothes == Jacket || clothes == Coat;
    const float w = 0.185f * waist, c = 0.2f * chest, flat = look.build == FigureBuild::Stout ? 0.92f : 0.8f;
    At(hips, {1, 1, 0.9f});
    // Trousers would show through a robe or dress. The lower bound of 0.95 keeps hips from
    // narrowing with a thin waist.
    if (clothes != Robe && clothes != Dress)
        Ball({0, 0.02f, 0}, {0.185f * std::max(waist, 0.95f), 0.13f, 0.17f * std::max(waist, 0.95f)}, look.trousers);
    At(spine, {1, 1, flat});
    Limb({0, 0.02f, 0}, {0, 0.26f, 0}, w, c, look.top);
    if (look.female && look.build != FigureBuild::Small) Ball({0, 0.25f, 0.1f}, {0.17f * chest, 0.1f, 0.13f}, look.top);
    At(skull);
    Limb({0, -0.28f, -0.01f}, {0, -0.16f, -0.01f}, 0.085f, 0.08f, look.skin);

    // The trunk was flattened by its placement, but later parts are placed at the unscaled spine,
    // so the depth is worked out here: 0.2 * 0.8 = 0.16 for a medium build.
    const float front = c * flat;  // how far the chest reaches
    const float belly = std::max(w, c) * flat;
    At(spine);
    if (hasUndershirt && clothes != Overalls && clothes != Apron) {
        // Reaches 1.12 * front, just past the 1.1 of a jacket, so a strip of shirt stays visible.
        Ball({0, 0.22f, front * 0.62f}, {0.08f, 0.2f, front * 0.5f}, look.trim);  // the shirt between its sides
    }
    if (clothes == Overalls) {
        Ball({0, 0.06f, 0}, {w * 1.07f, 0.2f, w * flat * 1.1f}, look.trousers);
        Ball({0, 0.2f, front * 0.5f}, {0.115f * chest, 0.13f, front * 0.62f}, look.trousers);
        for (float side : {-1.0f, 1.0f}) {
            Rod({side * 0.1f * chest, 0.27f, front * 0.95f}, {side * 0.12f * chest, 0.44f, 0}, 0.026f, look.trousers);
            if (isNear) Ball({side * 0.1f * chest, 0.27f, front * 1.04f}, {0.022f, 0.022f, 0.012f}, Brass);
        }
    }
    if (clothes == Apron) {
        Ball({0, 0.14f, belly * 0.35f}, {std::min(0.17f * waist, 0.26f), 0.26f, belly * 0.78f}, look.trim);
        // The lower half of the apron follows the legs, while the bib above stays with the spine.
        AtSkirt(1);
        Turned({0, -0.32f, 0.02f}, {{0.23f * waist, 0}, {0.2f * waist, 0.36f}}, look.trim);
    }
    if (clothes == Vest || clothes == Jacket) {
        At(spine, {1, 1, flat});
        Turned({0, -0.04f, 0}, {{w * 1.14f, 0}, {c * 1.1f, 0.26f}}, Shade(look.top, 0.86f));
    }
    if (clothes == Coat || clothes == Suit) {
        AtSkirt(0.85f);
        if (clothes == Coat) Turned({0, -0.42f, 0}, {{0.3f * std::max(waist, 0.9f), 0}, {w * 1.1f, 0.5f}}, look.top);
        else Limb({0, 0.02f, -0.16f}, {0, -0.34f, -0.2f}, 0.13f, 0.07f, look.top);
        if (clothes == Suit) {
            At(spine);
            for (float side : {-1.0f, 1.0f}) Ball({side * 0.04f, 0.4f, front * 0.86f}, {0.05f, 0.035f, 0.03f}, Red);
        }
    }
    if (clothes == Dress) {
        AtSkirt(0.9f);
        Turned({0, -0.34f, 0}, {{0.36f * std::max(waist, 0.85f), 0}, {0.3f * waist, 0.16f}, {w * 1.05f, 0.44f}},
               look.top);
        // The hem is slightly wider than the skirt, so the trim is not hidden inside it.
        Turned({0, -0.36f, 0}, {{0.365f * std::max(waist, 0.85f), 0}, {0.35f * std::max(waist, 0.85f), 0.06f}},
               look.trim);
    }
    if (clothes == Robe) {
        AtSkirt(0.92f);
        Turned({0, -0.72f, 0}, {{0.36f * std::max(waist, 0.9f), 0}, {0.25f * waist, 0.5f}, {w * 1.05f, 0.86f}},
               look.top);
        Turned({0, -0.73f, 0}, {{0.365f * std::max(waist, 0.9f), 0}, {0.345f * std::max(waist, 0.9f), 0.08f}},
               look.trim);
    }
    if (clothes == Poncho) {
        At(spine, {1, 1, 0.85f});
        Turned({0, -0.02f, 0}, {{0.42f * chest, 0}, {0.36f * chest, 0.16f}, {0.1f, 0.46f}}, look.top);
        Turned({0, 0.02f, 0}, {{0.42f * chest, 0}, {0.395f * chest, 0.07f}}, look.trim);
    }
    if (clothes == Armour) {
        At(spine);
        Block({0, 0.2f, front * 0.55f}, {0.3f * chest, 0.3f, front}, Shade(look.top, 1.12f));
        Block({0, 0.2f, -front * 0.5f}, {0.3f * chest, 0.3f, front}, look.top);
        At(hips);
        Turned({0, -0.2f, 0}, {{0.25f * waist, 0}, {0.2f * waist, 0.26f}}, Shade(look.top, 0.85f));
    }
    // The four left out hang over the waist and would hide the belt or be pierced by it.
    if (clothes != Robe && clothes != Dress && clothes != Poncho && clothes != Coat) {
        At(hips, {1, 1, 0.88f});
        Turned({0, 0.05f, 0}, {{0.19f * std::max(waist, 0.95f), 0}, {0.19f * std::max(waist, 0.95f), 0.06f}},
               Shade(Leather, 0.8f));
        if (isNear) {
            // Drops the flattening of the belt: its front lies at 0.19 * 0.88 = 0.167, so the
            // buckle at 0.17 sits right on it for a medium build.
            At(hips);
            Block({0, 0.08f, 0.17f * std::max(waist, 0.95f)}, {0.07f, 0.055f, 0.02f}, Brass);
        }
    }
}

void Sculptor::Arm(float side) {
    using enum FigureClothes;
    const FigureTool held = side > 0 ? tool : leftTool;
    Vector3 way = pose[side < 0 ? Pose::LeftArm : Pose::RightArm];
    // A large tool overrides the posed arm unless that arm is raised to 70 or more. Other tools
    // just keep the elbow bent by at least 48 degrees.
    if (IsLarge(tool) && way.x < 70)
        way = tool == FigureTool::Box ? Vector3{52, -10, 42} : side > 0 ? Vector3{22, -4, 66} : Vector3{48, -22, 46};
    else if (held != FigureTool::None && !IsLarge(held)) way.z = std::max(way.z, 48.0f);
    // Shoulders move out with the chest, and the added 7 degrees keep a resting arm off the body.
    const Joint shoulder =
        spine.Then({side * (0.17f * chest + 0.05f), 0.33f, 0}, About(-way.x, X) * About(side * (way.y + 7), Z));
    const Joint elbow = shoulder.Then({0, -0.24f, 0}, About(-way.z, X));
    const float r = 0.07f * arm;
    const bool isBare = look.clothes == Vest, isRolled = look.clothes == Shirt || look.clothes == Overalls ||
                                                         look.clothes == Apron || look.clothes == Dress;
    const bool isLong = !isBare && !isRolled;
    const Color sleeve = look.clothes == Overalls || look.clothes == Apron ? look.top
                         : look.clothes == Armour                          ? Shade(look.top, 0.8f)
                                                                           : look.top;
    At(shoulder);
    Limb({}, {0, -0.24f, 0}, r * 1.12f, r, isBare ? look.skin : sleeve);
    if (look.clothes == Armour) Ball({side * 0.02f, 0.03f, 0}, {0.14f * arm, 0.11f, 0.14f}, Shade(look.top, 1.15f));
    At(elbow);
    // A claw replaces the right forearm and hand: the forearm thickens towards a steel end and the
    // ball for the hand is left out.
    const bool isClaw = side > 0 && held == FigureTool::Claw;
    Limb({}, {0, -0.2f, 0}, isClaw ? r * 1.5f : r, isClaw ? r * 1.7f : r * 0.85f,
         isClaw   ? Steel
         : isLong ? sleeve
                  : look.skin);
    if (isRolled) Limb({0, 0.01f, 0}, {0, -0.02f, 0}, r * 1.12f, r * 1.1f, sleeve);
    const bool hasGloves =
        look.clothes == Armour || look.face == FigureFace::WeldingMask || look.face == FigureFace::GasMask;
    if (!isClaw) Ball({0, -0.26f, 0}, {0.072f, 0.08f, 0.072f}, hasGloves ? Leather : look.skin);
    // The grip lies 0.27 below the elbow, within the hand, and turns with the forearm.
    if (held != FigureTool::None && !IsLarge(held)) Hold(held, elbow.Then({0, -0.27f, 0}), side);
}

std::vector<BodyPart> FigureBody::Build(const Pose& pose, FigureTool carried, bool isNear, bool hasTools) const {
    hasTools = hasTools && std::abs(pose[Pose::Turn].x) < 60;  // whoever lies has let go of them
    // A tool passed in takes the place of the figure's own in the right hand; the left one depends
    // on hasTools alone.
    if (carried == FigureTool::None && hasTools) carried = tool;
    // Keeps references to this look and pose, which is fine as it lives no longer than this call.
    Sculptor sculptor(*this, pose, carried, hasTools ? leftTool : FigureTool::None, isNear);
    return kind == FigureKind::Person      ? sculptor.Person()
           : kind == FigureKind::PiggyBank ? sculptor.PiggyBank()
                                           : sculptor.Animal();
}

}  // namespace dawn
