/*
 * Turns a look and a pose into a list of simple solids: balls, limbs, boxes and turned outlines.
 * Build settles which tools are held and hands over to one of three methods of a Sculptor, which
 * set up joints and then add parts to them. At moves a current frame that stays in force until the
 * next At, so the order of calls decides where a part lands. A Sculptor serves for one figure, as
 * its list is moved out at the end.
 */
#include <span>

#include "engine/models/Mesh.h"
#include "engine/models/figures/FigureLook.h"

// How figures are modelled. All is in metres for somebody of common height, who looks to +z with his right hand at +x.
namespace dawn {

namespace {

constexpr Color Steel = Color::Hex(0x939CA6), Dark = Color::Hex(0x33302F), Wood = Color::Hex(0x9A6B3F),
                Brass = Color::Hex(0xCFA145), Leather = Color::Hex(0x6B4630), White = Color::Hex(0xF4EFE4),
                Red = Color::Hex(0xC23B2E), Black = Color::Hex(0x221D1C);

// A place on a body, and how what hangs there is turned.
struct Joint {
    Vector3 at;
    Quaternion turn;

    // The offset is measured along this joint's own axes, and the further turn is added at the new
    // place, so a chain of joints follows whatever its first one does. Standing upright, hips at
    // 0.8 give a spine at 0.9 and a skull at 1.52.
    Joint Then(Vector3 offset, Quaternion further = {}) const { return {at + turn * offset, turn * further}; }
};

Quaternion About(float degrees, Vector3 axis) { return Quaternion::AngleAxis(degrees, axis); }
constexpr Vector3 X{1, 0, 0}, Y{0, 1, 0}, Z{0, 0, 1};

// Fixed proportions live in the numbers of each method, while build and sex act through the
// factors waist, chest, arm and head. Joint positions are kept without the figure's height, which
// At multiplies in, so a joint must not be scaled by size beforehand.
class Sculptor {
public:
    // The tools are handed in apart from the look because Build may have replaced or dropped them.
    // Methods have to read tool and leftTool, not look.tool and look.leftTool.
    Sculptor(const FigureBody& look, const Pose& pose, FigureTool tool, FigureTool leftTool, bool isNear)
        : look(look), pose(pose), tool(tool), leftTool(leftTool), isNear(isNear) {
        // Room to start with, not a limit: a figure with more parts only makes the list grow.
        made.all.reserve(160);
    }

    std::vector<BodyPart> Person();
    std::vector<BodyPart> Animal();
    std::vector<BodyPart> PiggyBank();

private:
    // BodyParts at a joint.
    void At(const Joint& joint, Vector3 grown = {1, 1, 1}) { made.Place(joint.at * size, joint.turn, grown * size); }
    // Places and radii here and in the helpers below are measured in the frame of the last At. A
    // flattened frame therefore flattens them too.
    void Ball(Vector3 at, Vector3 radii, Color color) { made.AddBall(at, radii, color); }
    void Limb(Vector3 from, Vector3 to, float radius, float end, Color color) {
        made.AddLimb(from, to, radius, end, color);
    }
    void Rod(Vector3 from, Vector3 to, float radius, Color color) { made.AddLimb(from, to, radius, radius, color); }
    // Each point of the outline is a distance from the upright axis and a height above the given
    // place. The span points into the braces of the call, so it holds only until AddTurned
    // returns.
    void Turned(Vector3 at, std::initializer_list<Vector2> outline, Color color) {
        made.AddTurned(at, std::span(outline.begin(), outline.size()), color);
    }
    void Block(Vector3 at, Vector3 extents, Color color) { made.AddBox(at, extents, color); }

    void Torso();
    void AtSkirt(float flat);
    void Legs();
    void Arm(float side);
    void Head();
    void Eyes();
    void Hair();
    void Beard();
    void Hat();
    void FaceWear();
    void Back();
    void Hold(FigureTool held, const Joint& hand, float side);
    void HoldBefore(FigureTool held);

    // Look and pose are references, so both have to outlive the sculptor. Build keeps to that by
    // making and using it within one call.
    const FigureBody& look;
    const Pose& pose;
    const FigureTool tool, leftTool;
    const bool isNear;  // enough to see eyes
    BodyParts made;
    // Scales the whole figure, joints and parts alike. It has to be set before the first At, as
    // parts already placed are not scaled afterwards.
    float size = 1;

    float waist = 1, chest = 1, arm = 1, head = 1.1f;
    // Person sets all three and PiggyBank only hips and skull, while Animal uses hips alone.
    // Whatever hangs from the spine is thus for people.
    Joint hips, spine, skull;
};

// Both hands hold it, before the chest.
bool IsLarge(FigureTool tool) {
    using enum FigureTool;
    // These tools are drawn by HoldBefore and skipped by Hold. A new large tool needs its name
    // here and a case there, or it is not drawn before the chest.
    return tool == Rifle || tool == Minigun || tool == Guitar || tool == Box || tool == Drum || tool == Harpoon;
}

// Proportions come first and joints second, because the methods that add parts read both. Torso
// has to run before Head, which shifts the skull that the neck hangs from.
std::vector<BodyPart> Sculptor::Person() {
    size = look.height;
    switch (look.build) {
        case FigureBuild::Medium: break;
        case FigureBuild::Slim: waist = 0.8f, chest = 0.88f, arm = 0.85f, head = 1.06f; break;
        case FigureBuild::Strong: waist = 1.1f, chest = 1.32f, arm = 1.4f; break;
        case FigureBuild::Stout: waist = 1.7f, chest = 1.3f, arm = 1.2f, head = 1.12f; break;
        // The body shrinks by about a fifth while the head hardly does: its half height is 0.27 *
        // 1.3 * 0.78 = 0.274, against 0.27 * 1.1 = 0.297 for Medium. That gives a small build its
        // childlike proportions.
        case FigureBuild::Small: size *= 0.78f, waist = 0.95f, chest = 0.9f, head = 1.3f; break;
    }
    // These multiply what the build has set, so they must follow the switch. A strong woman has a
    // chest of 1.32 * 0.92, about 1.21, still wider than a Medium man's 1.
    if (look.female) waist *= 0.9f, chest *= 0.92f, arm *= 0.86f;
    const Vector3 turn = pose[Pose::Turn], bent = pose[Pose::Chest], nod = pose[Pose::Head];
    // The turn of the whole body sits at the hips, so all else follows it. Move is added before
    // scaling, so a tall figure also bobs or sinks further than a short one.
    hips = {Vector3{0, 0.8f, 0} + pose[Pose::Move], Quaternion::Euler(turn)};
    // A bend of the chest carries arms, neck and head along but leaves the legs, which hang from
    // the hips, where they are.
    spine = hips.Then({0, 0.1f, 0}, Quaternion::Euler(bent));
    skull = spine.Then({0, 0.62f, 0.01f}, Quaternion::Euler(nod));
    Legs();
    Torso();
    for (float side : {-1.0f, 1.0f}) Arm(side);
    // Only the right hand's tool is asked, since a large one is held once, in front, and not once
    // for each hand.
    if (IsLarge(tool)) HoldBefore(tool);
    Back();
    Head();
    return std::move(made.all);
}

// In a leg's pose x swings the thigh ahead, y spreads it outwards, and z bends the knee back.
// Standing straight, the sole lies at 0.8 - 0.02 - 0.36 - 0.36 - 0.07, about the ground. Whoever
// changes the height of the hips or the length of a leg has to keep that sum near zero.
void Sculptor::Legs() {
    using enum FigureClothes;
    const bool isBare = look.clothes == Dress, isPlated = look.clothes == Armour;
    const Color color = isBare ? look.skin : isPlated ? Shade(look.top, 0.8f) : look.trousers;
    const float thick = look.build == FigureBuild::Stout ? 0.12f : look.build == FigureBuild::Strong ? 0.115f : 0.1f;
    for (float side : {-1.0f, 1.0f}) {
        const Vector3 way = pose[side < 0 ? Pose::LeftLeg : Pose::RightLeg];
        // The spread is mirrored by side, so one value opens both legs. It is applied before the
        // swing, in the leg's own upright plane.
        const Joint thigh = hips.Then({side * 0.11f, -0.02f, 0}, About(-way.x, X) * About(side * way.y, Z));
        const Joint shin = thigh.Then({0, -0.36f, 0}, About(way.z, X));
        At(thigh);
        Limb({}, {0, -0.36f, 0}, thick, thick * 0.85f, color);
        At(shin);
        Limb({}, {0, -0.3f, 0}, thick * 0.85f, thick * 0.78f, color);
        const Color boot = isPlated ? look.top : Leather;
        // The top of the boot is wider than the end of the shin, 0.92 of the thickness against
        // 0.78, so the leg ends inside it without a gap.
        Limb({0, -0.3f, 0}, {0, -0.34f, 0}, thick * 0.92f, thick * 0.92f, boot);
        Ball({0, -0.36f, 0.05f}, {0.085f, 0.07f, 0.15f}, boot);
    }
}

// What hangs below the belt goes with the legs: it opens for a stride and lies over the lap of those who sit.
void Sculptor::AtSkirt(float flat) {
    // The mean of both thighs tells how far one sits, and their difference how wide one strides.
    // With legs at 30 and -30 the lean is 0 and open is 0.5, so the skirt hangs straight but is
    // half as deep again.
    const float left = pose[Pose::LeftLeg].x, right = pose[Pose::RightLeg].x;
    const float lean = (left + right) / 2, open = std::abs(left - right) / 120;
    const float lap = Clamp01(std::abs(lean) / 90);
    // Whoever sits with both thighs at 90 has a lean of 90 and a lap of 1: the skirt tips 81
    // degrees ahead, is 0.7 as long and a quarter flatter. It tips a little less than the thighs.
    // What follows hangs below the hips, at negative y.
    At(hips.Then({}, About(-lean * 0.9f, X)), {1, 1 - lap * 0.3f, flat * (1 + open) * (1 - lap * 0.25f)});
}

// First come hips, chest and neck, which everybody has, then what the clothes add over them. Most
// pieces are a little wider than what they cover, so that the inner surface does not show through.
// Each branch sets its own frame where it needs another, because the last one may have left it at
// the hips.
void Sculptor::Torso() {
    using enum FigureClothes;
    const FigureClothes clothes = look.clothes;
    const bool hasUndershirt =
        clothes == Overalls || clothes == Apron || clothes == Suit || clothes == Jacket || clothes == Coat;
    // Radii of waist and chest, and how deep the body is for its width. For Medium these are
    // 0.185, 0.2 and 0.8; a stout body is nearer to round.
    const float w = 0.185f * waist, c = 0.2f * chest, flat = look.build == FigureBuild::Stout ? 0.92f : 0.8f;
    At(hips, {1, 1, 0.9f});
    // A narrow waist does not narrow the hips below 0.95, since the legs stand 0.11 to each side
    // whatever the build. Robe and Dress bring their own cover, which reaches above the hips.
    if (clothes != Robe && clothes != Dress)
        Ball({0, 0.02f, 0}, {0.185f * std::max(waist, 0.95f), 0.13f, 0.17f * std::max(waist, 0.95f)}, look.trousers);
    // Flattening the frame makes an oval of the round limb, so chest and waist keep their width
    // but lose depth.
    At(spine, {1, 1, flat});
    Limb({0, 0.02f, 0}, {0, 0.26f, 0}, w, c, look.top);
    if (look.female && look.build != FigureBuild::Small) Ball({0, 0.25f, 0.1f}, {0.17f * chest, 0.1f, 0.13f}, look.top);
    // The neck hangs from the skull, so it follows a nod. This is still the skull's first place:
    // Head lifts it later by 0.024 for Medium and 0.072 for Small, and the neck would rise with it
    // if it were drawn after that.
    At(skull);
    Limb({0, -0.28f, -0.01f}, {0, -0.16f, -0.01f}, 0.085f, 0.08f, look.skin);

    // The frames below are mostly not flattened, so depth is multiplied by flat by hand. For
    // Medium this gives 0.2 * 0.8 = 0.16.
    const float front = c * flat;  // how far the chest reaches
    // A stout body reaches furthest at the waist: 0.185 * 1.7 is more than 0.2 * 1.3, so the belly
    // comes to about 0.29 where the chest comes to 0.24. The apron has to clear the larger one.
    const float belly = std::max(w, c) * flat;
    At(spine);
    if (hasUndershirt && clothes != Overalls && clothes != Apron) {
        Ball({0, 0.22f, front * 0.62f}, {0.08f, 0.2f, front * 0.5f}, look.trim);  // the shirt between its sides
    }
    if (clothes == Overalls) {
        // The lower part wraps the waist just outside the shirt. The bib is a second ball pushed
        // ahead, so the shirt stays visible at the sides and above.
        Ball({0, 0.06f, 0}, {w * 1.07f, 0.2f, w * flat * 1.1f}, look.trousers);
        Ball({0, 0.2f, front * 0.5f}, {0.115f * chest, 0.13f, front * 0.62f}, look.trousers);
        for (float side : {-1.0f, 1.0f}) {
            Rod({side * 0.1f * chest, 0.27f, front * 0.95f}, {side * 0.12f * chest, 0.44f, 0}, 0.026f, look.trousers);
            // The button lies a little further ahead than the end of its strap, 1.04 of the
            // chest's depth against 0.95, so it is not buried.
            if (isNear) Ball({side * 0.1f * chest, 0.27f, front * 1.04f}, {0.022f, 0.022f, 0.012f}, Brass);
        }
    }
    if (clothes == Apron) {
        // The width is capped so that the bib does not grow round the sides of a stout body: 0.17
        // * 1.7 would be 0.289, and 0.26 is used.
        Ball({0, 0.14f, belly * 0.35f}, {std::min(0.17f * waist, 0.26f), 0.26f, belly * 0.78f}, look.trim);
        // The bib above stays with the chest, while the lower half has to move with the legs, so
        // the frame changes between the two.
        AtSkirt(1);
        Turned({0, -0.32f, 0.02f}, {{0.23f * waist, 0}, {0.2f * waist, 0.36f}}, look.trim);
    }
    if (clothes == Vest || clothes == Jacket) {
        At(spine, {1, 1, flat});
        // It starts wider than the body at both ends, 1.14 of the waist and 1.1 of the chest, and
        // stops at the height where the torso's limb ends.
        Turned({0, -0.04f, 0}, {{w * 1.14f, 0}, {c * 1.1f, 0.26f}}, Shade(look.top, 0.86f));
    }
    if (clothes == Coat || clothes == Suit) {
        // The skirt of a coat runs from 0.42 below the hips to 0.08 above them. It so overlaps the
        // torso, which closes the gap when the chest bends.
        AtSkirt(0.85f);
        if (clothes == Coat) Turned({0, -0.42f, 0}, {{0.3f * std::max(waist, 0.9f), 0}, {w * 1.1f, 0.5f}}, look.top);
        else Limb({0, 0.02f, -0.16f}, {0, -0.34f, -0.2f}, 0.13f, 0.07f, look.top);
        if (clothes == Suit) {
            // AtSkirt left the frame at the hips, tilted by the legs. What sits at the collar has
            // to return to the spine first.
            At(spine);
            for (float side : {-1.0f, 1.0f}) Ball({side * 0.04f, 0.4f, front * 0.86f}, {0.05f, 0.035f, 0.03f}, Red);
        }
    }
    // The hem is widest and the upper end just wider than the waist, so the dress closes round the
    // torso. Its band starts a little lower and is slightly wider, 0.365 against 0.36, or both
    // surfaces would fall together and the band would be lost.
    if (clothes == Dress) {
        AtSkirt(0.9f);
        Turned({0, -0.34f, 0}, {{0.36f * std::max(waist, 0.85f), 0}, {0.3f * waist, 0.16f}, {w * 1.05f, 0.44f}},
               look.top);
        Turned({0, -0.36f, 0}, {{0.365f * std::max(waist, 0.85f), 0}, {0.35f * std::max(waist, 0.85f), 0.06f}},
               look.trim);
    }
    if (clothes == Robe) {
        // The robe hangs 0.72 below hips that are 0.8 high, so it ends about 0.08 above the ground
        // and leaves the boots in sight.
        AtSkirt(0.92f);
        Turned({0, -0.72f, 0}, {{0.36f * std::max(waist, 0.9f), 0}, {0.25f * waist, 0.5f}, {w * 1.05f, 0.86f}},
               look.top);
        Turned({0, -0.73f, 0}, {{0.365f * std::max(waist, 0.9f), 0}, {0.345f * std::max(waist, 0.9f), 0.08f}},
               look.trim);
    }
    if (clothes == Poncho) {
        // It hangs from the shoulders and not from the belt, so it follows the chest and takes no
        // notice of the legs. The last point, 0.1 wide, closes it round the neck.
        At(spine, {1, 1, 0.85f});
        Turned({0, -0.02f, 0}, {{0.42f * chest, 0}, {0.36f * chest, 0.16f}, {0.1f, 0.46f}}, look.top);
        Turned({0, 0.02f, 0}, {{0.42f * chest, 0}, {0.395f * chest, 0.07f}}, look.trim);
    }
    if (clothes == Armour) {
        At(spine);
        Block({0, 0.2f, front * 0.55f}, {0.3f * chest, 0.3f, front}, Shade(look.top, 1.12f));
        Block({0, 0.2f, -front * 0.5f}, {0.3f * chest, 0.3f, front}, look.top);
        // Unlike a skirt of cloth, this one is fixed to the hips and does not open with a stride.
        At(hips);
        Turned({0, -0.2f, 0}, {{0.25f * waist, 0}, {0.2f * waist, 0.26f}}, Shade(look.top, 0.85f));
    }
    // Clothes that cover the waist get no belt. For a waist of 1 the belt comes 0.19 * 0.88, about
    // 0.167, ahead and the buckle is centred at 0.17, so it sits on the leather. The frame is set
    // anew for the buckle, which must not be flattened.
    if (clothes != Robe && clothes != Dress && clothes != Poncho && clothes != Coat) {
        At(hips, {1, 1, 0.88f});
        Turned({0, 0.05f, 0}, {{0.19f * std::max(waist, 0.95f), 0}, {0.19f * std::max(waist, 0.95f), 0.06f}},
               Shade(Leather, 0.8f));
        if (isNear) {
            At(hips);
            Block({0, 0.08f, 0.17f * std::max(waist, 0.95f)}, {0.07f, 0.055f, 0.02f}, Brass);
        }
    }
}

// In an arm's pose x raises it ahead, y spreads it outwards and z bends the elbow. Shoulder, elbow
// and hand form one chain, whose last joint goes to Hold, so a tool follows the forearm.
void Sculptor::Arm(float side) {
    using enum FigureClothes;
    const FigureTool held = side > 0 ? tool : leftTool;
    Vector3 way = pose[side < 0 ? Pose::LeftArm : Pose::RightArm];
    // A large tool in the right hand takes over both arms, each unless it is raised to 70 or more,
    // as in a shot. HoldBefore compares with the same 70; if the two parted, an aiming arm could
    // go with a weapon that still lies across the body. For smaller tools the elbow is bent by at
    // least 48, so that the tool points ahead of the leg.
    if (IsLarge(tool) && way.x < 70)
        way = tool == FigureTool::Box ? Vector3{52, -10, 42} : side > 0 ? Vector3{22, -4, 66} : Vector3{48, -22, 46};
    else if (held != FigureTool::None && !IsLarge(held)) way.z = std::max(way.z, 48.0f);
    // The shoulder moves out with the chest: 0.22 for Medium and about 0.27 for Strong. The 7
    // degrees keep a hanging arm off the body even when the pose spreads it by nothing.
    const Joint shoulder =
        spine.Then({side * (0.17f * chest + 0.05f), 0.33f, 0}, About(-way.x, X) * About(side * (way.y + 7), Z));
    // The sign is opposite to that of the knee, as an elbow folds ahead and a knee folds back.
    const Joint elbow = shoulder.Then({0, -0.24f, 0}, About(-way.z, X));
    const float r = 0.07f * arm;
    // There are three kinds of sleeve: none, to the elbow, or to the wrist. Clothes named in
    // neither of the first two groups get long ones, so new clothes do as well until they are
    // added here.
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
    // On the right a claw replaces the hand: the forearm turns to steel and widens towards its
    // end, and the ball of the hand is left out further down.
    const bool isClaw = side > 0 && held == FigureTool::Claw;
    Limb({}, {0, -0.2f, 0}, isClaw ? r * 1.5f : r, isClaw ? r * 1.7f : r * 0.85f,
         isClaw   ? Steel
         : isLong ? sleeve
                  : look.skin);
    // A short cuff just round the elbow, wider than the forearm, hides where sleeve turns to skin.
    if (isRolled) Limb({0, 0.01f, 0}, {0, -0.02f, 0}, r * 1.12f, r * 1.1f, sleeve);
    const bool hasGloves =
        look.clothes == Armour || look.face == FigureFace::WeldingMask || look.face == FigureFace::GasMask;
    if (!isClaw) Ball({0, -0.26f, 0}, {0.072f, 0.08f, 0.072f}, hasGloves ? Leather : look.skin);
    // The joint lies at the hand's middle, within a centimetre, so handles that run through its
    // origin look gripped. Large tools are left to HoldBefore.
    if (held != FigureTool::None && !IsLarge(held)) Hold(held, elbow.Then({0, -0.27f, 0}), side);
}

// ---- heads ----

void Sculptor::Head() {
    const float h = head;
    // A larger head is lifted so that it does not sink into the shoulders: 0.024 for a factor of
    // 1.1 and 0.072 for 1.3. This changes skull itself, so Head must run only once for a figure.
    skull.at = skull.at + skull.turn * Vector3{0, 0.03f * (h - 1) * 8, 0};
    // All that follows, from the face to the hat, draws in this one frame and sets none of its
    // own. The numbers there are for a head of factor 1, with its middle at the origin.
    At(skull, {h, h, h});
    Ball({0, 0, 0}, {0.255f, 0.27f, 0.25f}, look.skin);
    for (float side : {-1.0f, 1.0f})
        Ball({side * 0.25f, -0.01f, -0.01f}, {0.035f, 0.06f, 0.045f}, Shade(look.skin, 0.94f));
    Eyes();
    Hair();
    Beard();
    FaceWear();
    Hat();
}

// The face is built from the top down and left early where something covers the rest. Far away it
// keeps only what reads at that distance: dark eyes, brows and nose.
void Sculptor::Eyes() {
    const bool isHidden = look.face == FigureFace::GasMask || look.face == FigureFace::WeldingMask;
    if (isHidden) return;
    // Burning hair would give burning brows, so those are taken from a dark colour instead.
    const Color brow = Shade(look.hair == FigureHair::Flames ? Dark : look.hairColor, 0.75f);
    for (float side : {-1.0f, 1.0f}) {
        if (isNear) {
            // Three balls lie one in the other, each reaching slightly further ahead: the white to
            // 0.245, the pupil to 0.252 and the glint to 0.255. Moving one back by a centimetre
            // would hide it in the one before.
            Ball({side * 0.092f, 0.02f, 0.205f}, {0.05f, 0.058f, 0.04f}, White);
            Ball({side * 0.09f, 0.016f, 0.226f}, {0.031f, 0.04f, 0.026f}, Black);
            // The glint is shifted to the same side in both eyes and not mirrored, as if one light
            // shone on them.
            Ball({side * 0.09f - 0.01f, 0.032f, 0.247f}, {0.0095f, 0.011f, 0.008f}, White);
            if (look.female) Rod({side * 0.055f, 0.072f, 0.228f}, {side * 0.142f, 0.056f, 0.196f}, 0.009f, Black);
        } else {
            // One dark ball stands for the whole eye. It reaches 0.255 ahead, as far as the near
            // eye does, so the eye does not jump when detail changes.
            Ball({side * 0.092f, 0.015f, 0.215f}, {0.04f, 0.052f, 0.04f}, Black);
        }
        Rod({side * 0.052f, 0.118f, 0.222f}, {side * 0.142f, 0.112f, 0.194f}, look.female ? 0.01f : 0.015f, brow);
    }
    // Either of these covers nose and mouth, while eyes and brows stay in sight.
    if (look.face == FigureFace::Scarf || look.face == FigureFace::Mask) return;
    Ball({0, -0.05f, 0.245f}, {0.032f, 0.034f, 0.035f}, Shade(look.skin, 0.95f));
    if (!isNear) return;
    const Color lips =
        look.female ? Lerp(look.skin, Color::Hex(0xB03A3A), 0.62f) : Lerp(look.skin, Color::Hex(0x6E2A20), 0.55f);
    // Each half of the mouth is two rods that share the point at 0.04, rising from -0.148 in the
    // middle to -0.118 at the corner, so the mouth smiles.
    for (float side : {-1.0f, 1.0f}) {
        Rod({0, -0.148f, 0.209f}, {side * 0.04f, -0.138f, 0.209f}, 0.012f, lips);
        Rod({side * 0.04f, -0.138f, 0.209f}, {side * 0.07f, -0.118f, 0.212f}, 0.011f, lips);
    }
    for (float side : {-1.0f, 1.0f})
        Ball({side * 0.135f, -0.07f, 0.19f}, {0.045f, 0.03f, 0.018f}, Lerp(look.skin, Color::Hex(0xD2603F), 0.2f));
}

// What covers the head decides how much hair is drawn, so that none pokes through a hat. The steps
// narrow it down: locks beside the face, then a return for closed hats, then the style itself,
// with or without its upper parts.
void Sculptor::Hair() {
    // These locks are added before the return below, so they show even with a hat that hides all
    // other hair.
    if (look.female && look.hat != FigureHat::None && look.hair != FigureHair::None &&
        look.face != FigureFace::GasMask) {
        for (float side : {-1.0f, 1.0f})
            Limb({side * 0.235f, 0.08f, 0.06f}, {side * 0.245f, -0.13f, 0.08f}, 0.05f, 0.025f, look.hairColor);
    }
    const bool isCovered = look.hat == FigureHat::Hood || look.hat == FigureHat::Diver ||
                           look.hat == FigureHat::Headscarf || look.hat == FigureHat::Bucket;
    const Color color = look.hairColor;
    // Only long hair and braids hang out below such a hat; any other style would be hidden or push
    // through.
    if (isCovered && look.hair != FigureHair::Long && look.hair != FigureHair::Braids) return;
    auto cap = [&] { Ball({0, 0.06f, -0.05f}, {0.278f, 0.275f, 0.26f}, color); };
    // A crown and a bow leave the hair on top free, so they count as no hat here.
    const bool isBelowHat = look.hat != FigureHat::None && look.hat != FigureHat::Crown && look.hat != FigureHat::Bow;
    auto fringe = [&] {
        if (isBelowHat) return;
        Ball({-0.08f, 0.205f, 0.125f}, {0.14f, 0.07f, 0.1f}, color);
        Ball({0.11f, 0.195f, 0.11f}, {0.11f, 0.075f, 0.1f}, color);
    };
    switch (look.hair) {
        case FigureHair::None: break;
        case FigureHair::Short: cap(), fringe(); break;
        case FigureHair::Long:
            cap(), fringe();
            // One broad limb behind and a thinner one on each side leave the face open.
            Limb({0, 0, -0.13f}, {0, -0.34f, -0.16f}, 0.22f, 0.15f, color);
            for (float side : {-1.0f, 1.0f})
                Limb({side * 0.22f, 0.05f, 0}, {side * 0.22f, -0.26f, 0.02f}, 0.07f, 0.05f, color);
            break;
        case FigureHair::Ponytail:
            cap(), fringe();
            Ball({0.16f, 0.02f, -0.25f}, {0.07f, 0.07f, 0.07f}, look.trim);
            Limb({0.22f, 0, -0.25f}, {0.3f, -0.22f, -0.08f}, 0.09f, 0.085f, color);  // over the shoulder
            // It begins where the last limb ended and with the same radius, 0.085, so the bend has
            // no step.
            Limb({0.3f, -0.22f, -0.08f}, {0.26f, -0.42f, 0.08f}, 0.085f, 0.03f, color);
            break;
        case FigureHair::Bun:
            cap(), fringe(),
                Ball(isBelowHat ? Vector3{0, 0.02f, -0.33f} : Vector3{0, 0.3f, -0.14f}, {0.13f, 0.12f, 0.13f}, color);
            break;
        case FigureHair::Bob:
            fringe();
            // This ball is larger than the common cap and takes its place.
            Ball({0, 0.02f, -0.06f}, {0.315f, 0.31f, 0.275f}, color);
            break;
        case FigureHair::Mohawk:
            for (int i = 0; i < 7; ++i) {
                // The angles run from -20 to 148 degrees in steps of 28, where 0 is straight up:
                // from above the forehead, over the top, down to the neck. The last tuft is
                // shorter.
                const float angle = (-20 + 28 * static_cast<float>(i)) * DegreesToRadians;
                const Vector3 out{0, Cos(angle), 0.25f - 0.25f + -Sin(angle)};
                Limb(out * 0.2f + Vector3{0, 0, 0.06f}, out * (i == 6 ? 0.36f : 0.44f) + Vector3{0, 0, 0.06f}, 0.055f,
                     0.03f, color);
            }
            break;
        // The ball sits well back: its front is at -0.15 + 0.34 = 0.19, behind the face at 0.25,
        // so it frames the face and does not swallow it.
        case FigureHair::Afro: Ball({0, 0.17f, -0.15f}, {0.43f, 0.38f, 0.34f}, color); break;
        case FigureHair::Dreads:
            cap(), fringe();
            for (int i = 0; i < 9; ++i) {
                // From 195 to 345 degrees the sine is negative, so all nine strands hang behind
                // the ears. Every second one is longer, and the shades alternate, or they would
                // melt into one sheet.
                const float around = (195 + 150 * static_cast<float>(i) / 8) * DegreesToRadians;
                const Vector3 out{Cos(around), 0, Sin(around)};
                Limb(out * 0.23f + Vector3{0, 0.08f, 0},
                     out * 0.31f + Vector3{0, -0.34f - 0.06f * static_cast<float>(i % 2), 0}, 0.05f, 0.04f,
                     Shade(color, i % 2 ? 1 : 0.85f));
            }
            break;
        case FigureHair::Wild:
        case FigureHair::Flames:
            cap();
            if (isBelowHat) break;
            for (int i = 0; i < 13; ++i) {
                // Steps of 137.5 degrees, each a little higher than the last, spread the tufts
                // over the head without rows. The height goes from 0.25 to 0.97; it must stay at 1
                // or below for the square root that follows.
                const float around = 137.5f * static_cast<float>(i) * DegreesToRadians,
                            up = 0.25f + 0.72f * static_cast<float>(i) / 12;
                const float flat = std::sqrt(1 - up * up);
                const Vector3 out{Cos(around) * flat, up, Sin(around) * flat - 0.15f};
                const bool burns = look.hair == FigureHair::Flames;
                // Leaves out tufts that would fall over the face. For i = 3 the height is 0.43 and
                // z comes to about 0.57, so that one is dropped.
                if (out.z > 0.55f) continue;
                // Flames are drawn upwards at their tips, while wild hair stands straight out from
                // the head.
                const Vector3 tip = out * (burns ? 0.4f : 0.42f) + (burns ? Vector3{0, 0.16f, 0} : Vector3{});
                Limb(out * 0.2f, tip, 0.1f, 0.018f, burns && i % 2 ? Lerp(color, Color::Hex(0xFFD23E), 0.7f) : color);
            }
            break;
        case FigureHair::Curls:
            cap();
            for (int i = 0; i < 12; ++i) {
                const float around = 2 * Pi * static_cast<float>(i) / 12;
                // In front, where the sine is above 0.4, the curls sit higher to keep the forehead
                // free. Those are the five from 30 to 150 degrees, and they are the ones a hat
                // would touch, so they are skipped beneath it.
                const float low = Sin(around) > 0.4f ? 0.17f : 0.02f;
                if (isBelowHat && low > 0.1f) continue;
                Ball({Cos(around) * 0.25f, low + 0.03f * static_cast<float>(i % 2), Sin(around) * 0.2f - 0.05f},
                     {0.095f, 0.095f, 0.095f}, color);
                // Every second step adds a curl to an inner ring on top, six in all, where no hat
                // lies.
                if (i % 2 && !isBelowHat)
                    Ball({Cos(around) * 0.16f, 0.25f, Sin(around) * 0.14f - 0.04f}, {0.1f, 0.09f, 0.1f}, color);
            }
            break;
        case FigureHair::Sides:
            // No cap here, so the top of the head stays bald.
            for (float side : {-1.0f, 1.0f}) Ball({side * 0.215f, 0.02f, -0.07f}, {0.07f, 0.12f, 0.15f}, color);
            Ball({0, -0.02f, -0.19f}, {0.2f, 0.13f, 0.09f}, color);
            break;
        case FigureHair::Braids:
            cap(), fringe();
            for (float side : {-1.0f, 1.0f}) {
                // Four balls, from 0.1 to 0.4 below the middle of the head and drifting outwards,
                // make the plait; the tie closes it at 0.47.
                for (int i = 0; i < 4; ++i)
                    Ball({side * (0.26f + 0.01f * static_cast<float>(i)), -0.1f - 0.1f * static_cast<float>(i), 0.05f},
                         {0.062f, 0.07f, 0.062f}, color);
                Ball({side * 0.3f, -0.47f, 0.05f}, {0.04f, 0.05f, 0.04f}, look.trim);
            }
            break;
    }
}

void Sculptor::Beard() {
    const Color color = look.hairColor;
    switch (look.beard) {
        case FigureBeard::None: break;
        case FigureBeard::Stubble:
            // It is skin with about a third of the hair's colour. It stands out mainly round the
            // chin, where it reaches 0.292 down and the head only 0.27.
            Ball({0, -0.12f, 0.035f}, {0.208f, 0.172f, 0.202f}, Lerp(look.skin, color, 0.32f));
            break;
        case FigureBeard::Full:
        case FigureBeard::Long:
            Ball({0, -0.18f, 0.07f}, {0.205f, 0.15f, 0.19f}, color);
            for (float side : {-1.0f, 1.0f}) Ball({side * 0.2f, -0.07f, 0.03f}, {0.06f, 0.12f, 0.09f}, color);
            if (look.beard == FigureBeard::Long) Limb({0, -0.24f, 0.13f}, {0, -0.52f, 0.2f}, 0.15f, 0.045f, color);
            // Full and long beards take the moustache as well, so this case has to stay right
            // after them.
            [[fallthrough]];
        case FigureBeard::Moustache:
            for (float side : {-1.0f, 1.0f})
                Limb({side * 0.03f, -0.1f, 0.245f}, {side * 0.13f, -0.125f, 0.2f}, 0.034f, 0.016f, color);
            break;
    }
}

void Sculptor::FaceWear() {
    // The glass is smaller than its frame by 0.014 and lies 0.012 further ahead, so a rim of the
    // frame shows round it. A larger radius widens both.
    auto lenses = [&](Color glass, Color frame, float radius) {
        for (float side : {-1.0f, 1.0f}) {
            Ball({side * 0.095f, 0.015f, 0.226f}, {radius + 0.014f, radius + 0.014f, 0.03f}, frame);
            Ball({side * 0.095f, 0.015f, 0.238f}, {radius, radius, 0.03f}, glass);
            Rod({side * 0.15f, 0.03f, 0.2f}, {side * 0.25f, 0.03f, 0.02f}, 0.013f, frame);
        }
        Rod({-0.04f, 0.03f, 0.25f}, {0.04f, 0.03f, 0.25f}, 0.013f, frame);
    };
    switch (look.face) {
        case FigureFace::None: break;
        case FigureFace::Glasses:
            for (float side : {-1.0f, 1.0f}) {
                // Ten rods make an open ring, so the eye behind it stays visible; a ball, as in
                // the other glasses, would hide it. The last rod ends at rim(10), which is rim(0)
                // again, and so closes the ring.
                for (int i = 0; i < 10; ++i) {
                    auto rim = [&](int k) {
                        const float a = 2 * Pi * static_cast<float>(k) / 10;
                        // Depth falls off with the distance from the nose, so the ring follows the
                        // round face: about 0.255 at its inner edge and 0.235 at its outer one.
                        return Vector3{side * 0.094f + Cos(a) * 0.072f, 0.015f + Sin(a) * 0.068f,
                                       0.258f - std::abs(side * 0.094f + Cos(a) * 0.072f) * 0.14f};
                    };
                    Rod(rim(i), rim(i + 1), 0.01f, Dark);
                }
                Rod({side * 0.165f, 0.03f, 0.23f}, {side * 0.255f, 0.03f, 0.02f}, 0.01f, Dark);
            }
            break;
        case FigureFace::Sunglasses: lenses(Black, Brass, 0.07f); break;
        case FigureFace::Goggles: lenses(Color::Hex(0x8FD0D8), Leather, 0.062f); break;
        case FigureFace::GasMask:
            // Eyes has drawn nothing for this face or the welding mask, so both must cover it from
            // brow to chin.
            Ball({0, -0.06f, 0.06f}, {0.235f, 0.235f, 0.215f}, Shade(look.trim, 0.8f));
            for (float side : {-1.0f, 1.0f}) {
                Ball({side * 0.1f, 0.02f, 0.245f}, {0.075f, 0.075f, 0.035f}, Dark);
                Ball({side * 0.1f, 0.02f, 0.262f}, {0.058f, 0.058f, 0.03f}, Color::Hex(0x9FE0D0));
                Limb({side * 0.12f, -0.17f, 0.21f}, {side * 0.17f, -0.2f, 0.29f}, 0.06f, 0.06f, Dark);
            }
            Limb({0, -0.13f, 0.24f}, {0, -0.15f, 0.3f}, 0.06f, 0.055f, Steel);
            break;
        case FigureFace::WeldingMask:
            Ball({0, -0.01f, 0.06f}, {0.27f, 0.3f, 0.25f}, Shade(look.hatColor, 0.8f));
            // The mask's own front is at 0.31, so the frame and the green pane are set at about
            // that depth, the pane further ahead to show inside the frame.
            Block({0, 0.035f, 0.295f}, {0.27f, 0.105f, 0.05f}, Dark);
            Block({0, 0.035f, 0.312f}, {0.22f, 0.065f, 0.035f}, Color::Hex(0x4FC07A));
            break;
        case FigureFace::Scarf:
            Ball({0, -0.13f, 0.04f}, {0.235f, 0.145f, 0.235f}, look.trim);
            Ball({0, -0.25f, 0}, {0.2f, 0.08f, 0.2f}, Shade(look.trim, 0.9f));
            break;
        case FigureFace::Monocle:
            // Positive x is his right, so this covers the right eye, as the patch does.
            Ball({0.093f, 0.015f, 0.24f}, {0.07f, 0.07f, 0.02f}, Brass);
            Ball({0.093f, 0.015f, 0.25f}, {0.055f, 0.055f, 0.02f}, Color::Hex(0xCFE6E4));
            Rod({0.15f, -0.03f, 0.22f}, {0.19f, -0.26f, 0.14f}, 0.008f, Brass);
            break;
        case FigureFace::EyePatch:
            Ball({0.093f, 0.015f, 0.226f}, {0.068f, 0.06f, 0.04f}, Black);
            Rod({0.1f, 0.05f, 0.24f}, {-0.18f, 0.17f, 0.16f}, 0.014f, Black);
            break;
        case FigureFace::Mask:
            Ball({0, -0.115f, 0.075f}, {0.18f, 0.11f, 0.19f}, White);
            for (float side : {-1.0f, 1.0f})
                Rod({side * 0.15f, -0.08f, 0.18f}, {side * 0.25f, 0, 0.01f}, 0.008f, White);
            break;
    }
}

// Draws round the origin of the current frame and sets none, which lets PiggyBank use it with a
// frame of its own. Measures are for a head about 0.27 in radius, and most hats start near y =
// 0.1, just above the brows.
void Sculptor::Hat() {
    const Color color = look.hatColor, band = look.trim;
    switch (look.hat) {
        case FigureHat::None: break;
        case FigureHat::Cap:
            Ball({0, 0.1f, -0.02f}, {0.29f, 0.22f, 0.285f}, color);
            Ball({0, 0.115f, 0.27f}, {0.2f, 0.025f, 0.16f}, Shade(color, 0.85f));
            Ball({0, 0.31f, -0.02f}, {0.03f, 0.02f, 0.03f}, band);
            break;
        // The lamp is a hard hat with a light added in front, so a change to the helmet shows in
        // both.
        case FigureHat::HardHat:
        case FigureHat::Lamp:
            Ball({0, 0.15f, -0.02f}, {0.3f, 0.23f, 0.3f}, color);
            Turned({0, 0.135f, 0}, {{0.37f, 0}, {0.36f, 0.03f}, {0.29f, 0.05f}}, color);
            Limb({0, 0.33f, 0.17f}, {0, 0.35f, -0.2f}, 0.035f, 0.035f, Shade(color, 1.12f));
            if (look.hat == FigureHat::Lamp) {
                Limb({0, 0.22f, 0.26f}, {0, 0.22f, 0.34f}, 0.075f, 0.08f, Dark);
                Ball({0, 0.22f, 0.385f}, {0.068f, 0.068f, 0.045f}, Color::Hex(0xFFF2B0));
            }
            break;
        case FigureHat::Brim:
        case FigureHat::Straw: {
            const float wide = look.hat == FigureHat::Straw ? 0.52f : 0.47f;
            // The outline goes out along the underside and comes back along the top, which gives
            // the brim a thickness of 0.03 at its edge.
            Turned({0, 0.1f, 0}, {{0.25f, 0.01f}, {wide, -0.015f}, {wide, 0.015f}, {0.27f, 0.045f}}, color);
            Turned({0, 0.13f, 0}, {{0.275f, 0}, {0.265f, 0.07f}}, band);
            // The last point lies at 0.18, below the 0.2 before it, so the top of the hat is
            // dented.
            Turned({0, 0.2f, 0}, {{0.268f, 0}, {0.235f, 0.16f}, {0.17f, 0.2f}, {0, 0.18f}}, color);
            break;
        }
        case FigureHat::TopHat:
            Turned({0, 0.12f, 0}, {{0.2f, 0}, {0.41f, 0}, {0.41f, 0.025f}, {0.25f, 0.03f}}, color);
            Turned({0, 0.14f, 0}, {{0.255f, 0}, {0.25f, 0.08f}}, band);
            Turned({0, 0.22f, 0}, {{0.25f, 0}, {0.275f, 0.33f}, {0, 0.34f}}, color);
            break;
        case FigureHat::Chef:
            Turned({0, 0.12f, -0.01f}, {{0.275f, 0}, {0.275f, 0.15f}}, White);
            for (int i = 0; i < 6; ++i) {
                // Six puffs, 60 degrees apart, overlap because each is 0.18 wide and only 0.16
                // from the middle.
                const float a = Pi * static_cast<float>(i) / 3;
                Ball({Cos(a) * 0.16f, 0.37f, Sin(a) * 0.16f}, {0.18f, 0.16f, 0.18f}, White);
            }
            break;
        case FigureHat::Police:
            Turned({0, 0.1f, 0}, {{0.28f, 0}, {0.28f, 0.09f}, {0.36f, 0.17f}, {0.33f, 0.24f}, {0, 0.26f}}, color);
            Ball({0, 0.105f, 0.25f}, {0.19f, 0.022f, 0.14f}, Black);
            Ball({0, 0.22f, 0.33f}, {0.055f, 0.065f, 0.03f}, Brass);
            break;
        case FigureHat::Hood:
            // The ball is set back, so its front at 0.225 stays behind the face at 0.25, and the
            // face looks out.
            Ball({0, 0.05f, -0.07f}, {0.335f, 0.335f, 0.295f}, color);
            Limb({0, 0.3f, -0.12f}, {0, 0.36f, -0.32f}, 0.12f, 0.04f, color);
            Ball({0, -0.25f, -0.03f}, {0.3f, 0.13f, 0.24f}, color);
            break;
        case FigureHat::Witch:
            Turned({0, 0.11f, 0}, {{0.24f, 0.02f}, {0.56f, -0.02f}, {0.56f, 0.01f}, {0.28f, 0.05f}}, color);
            Turned({0, 0.14f, 0}, {{0.285f, 0}, {0.262f, 0.08f}}, band);
            Turned({0, 0.22f, 0}, {{0.262f, 0}, {0.15f, 0.26f}}, color);
            // The bent tip starts at 0.46, just inside the end of the cone at 0.48 and nearly as
            // wide, so the bend shows no seam.
            Limb({0, 0.46f, 0}, {0.06f, 0.64f, -0.12f}, 0.145f, 0.03f, color);
            break;
        case FigureHat::Beanie:
            Ball({0, 0.12f, -0.03f}, {0.295f, 0.25f, 0.285f}, color);
            Turned({0, 0.09f, -0.02f}, {{0.295f, 0}, {0.31f, 0.045f}, {0.29f, 0.09f}}, band);
            Ball({0, 0.39f, -0.03f}, {0.065f, 0.06f, 0.065f}, band);
            break;
        case FigureHat::Bandana:
            Ball({0, 0.115f, -0.03f}, {0.288f, 0.22f, 0.275f}, color);
            Limb({-0.03f, 0.06f, -0.3f}, {-0.12f, -0.1f, -0.36f}, 0.05f, 0.035f, color);
            Limb({0.03f, 0.06f, -0.3f}, {0.06f, -0.12f, -0.38f}, 0.05f, 0.035f, color);
            break;
        case FigureHat::Crown:
            Turned({0, 0.2f, 0}, {{0.2f, 0}, {0.22f, 0.08f}}, color);
            for (int i = 0; i < 7; ++i) {
                // The quarter turn puts the first point at the front, straight above the red
                // stone.
                const float a = 2 * Pi * static_cast<float>(i) / 7 + Pi / 2;
                Limb({Cos(a) * 0.215f, 0.26f, Sin(a) * 0.215f}, {Cos(a) * 0.24f, 0.4f, Sin(a) * 0.24f}, 0.05f, 0.015f,
                     color);
            }
            Ball({0, 0.25f, 0.22f}, {0.035f, 0.035f, 0.025f}, Red);
            break;
        case FigureHat::Horns:
            Ball({0, 0.12f, -0.02f}, {0.295f, 0.24f, 0.285f}, color);
            Turned({0, 0.12f, -0.02f}, {{0.3f, 0}, {0.3f, 0.06f}}, Shade(color, 0.75f));
            for (float side : {-1.0f, 1.0f}) {
                Limb({side * 0.26f, 0.18f, 0}, {side * 0.44f, 0.24f, 0}, 0.08f, 0.06f, White);
                Limb({side * 0.44f, 0.24f, 0}, {side * 0.5f, 0.48f, 0}, 0.06f, 0.015f, White);
            }
            break;
        case FigureHat::Ears:
            Ball({0, 0.06f, -0.045f}, {0.29f, 0.285f, 0.27f}, color);
            for (float side : {-1.0f, 1.0f}) {
                Limb({side * 0.17f, 0.28f, -0.02f}, {side * 0.24f, 0.54f, -0.02f}, 0.1f, 0.025f, color);
                Limb({side * 0.17f, 0.29f, 0.05f}, {side * 0.225f, 0.46f, 0.03f}, 0.055f, 0.015f, band);
            }
            break;
        case FigureHat::Diver:
            // Shell, rim and glass reach 0.35, 0.39 and 0.41 ahead. Each has to pass the one
            // before, or the window would vanish in the helmet.
            Ball({0, 0, 0}, {0.36f, 0.36f, 0.35f}, color);
            Turned({0, -0.37f, 0}, {{0.33f, 0}, {0.34f, 0.08f}, {0.25f, 0.14f}}, Shade(color, 0.85f));
            Ball({0, 0.01f, 0.25f}, {0.21f, 0.21f, 0.14f}, Shade(color, 0.7f));
            Ball({0, 0.01f, 0.295f}, {0.17f, 0.17f, 0.115f}, Color::Hex(0x9FD8D6));
            for (float side : {-1.0f, 1.0f})
                Ball({side * 0.32f, 0.02f, 0.02f}, {0.06f, 0.1f, 0.1f}, Shade(color, 0.7f));
            break;
        case FigureHat::Headscarf:
            Ball({0, 0.04f, -0.045f}, {0.3f, 0.31f, 0.28f}, color);
            Ball({0, -0.24f, 0.06f}, {0.16f, 0.07f, 0.17f}, color);
            for (float side : {-1.0f, 1.0f})
                Limb({side * 0.02f, -0.28f, 0.2f}, {side * 0.1f, -0.38f, 0.2f}, 0.045f, 0.03f, color);
            break;
        case FigureHat::Bucket:
            // The bucket covers the whole face, so the slot, the glowing eyes and the bars beneath
            // are set on its front in place of the features inside.
            Turned({0, -0.3f, 0}, {{0.31f, 0}, {0.285f, 0.56f}, {0.2f, 0.64f}, {0, 0.66f}}, color);
            Block({0, 0.03f, 0.27f}, {0.34f, 0.075f, 0.06f}, Black);
            for (float side : {-1.0f, 1.0f})
                Ball({side * 0.08f, 0.03f, 0.3f}, {0.028f, 0.022f, 0.02f}, Color::Hex(0xFFD27A));
            for (int i = 0; i < 4; ++i)
                Block({0, -0.09f - 0.05f * static_cast<float>(i), 0.29f}, {0.16f, 0.018f, 0.03f}, Black);
            break;
        case FigureHat::Bow:
            for (float side : {-1.0f, 1.0f}) Ball({side * 0.12f, 0.3f, 0.04f}, {0.11f, 0.075f, 0.05f}, color);
            Ball({0, 0.3f, 0.05f}, {0.045f, 0.045f, 0.045f}, Shade(color, 0.8f));
            break;
    }
}

// ---- what they carry ----

void Sculptor::Back() {
    // The frame lies just behind the back, further out for a broader chest: 0.18 for Medium. In it
    // -z leads away from the body. Wings and cape set frames of their own from the spine instead.
    At(spine.Then({0, 0.2f, -0.16f * chest - 0.02f}));
    switch (look.back) {
        case FigureBack::None: break;
        case FigureBack::Backpack:
            Ball({0, 0.02f, -0.1f}, {0.21f, 0.26f, 0.14f}, Color::Hex(0x7A6A44));
            Ball({0, -0.06f, -0.2f}, {0.13f, 0.1f, 0.07f}, Color::Hex(0x5E5236));
            Limb({-0.2f, 0.29f, -0.08f}, {0.2f, 0.29f, -0.08f}, 0.07f, 0.07f, look.trim);
            break;
        case FigureBack::Tank:
            for (float side : {-1.0f, 1.0f}) {
                Limb({side * 0.11f, -0.16f, -0.1f}, {side * 0.11f, 0.2f, -0.1f}, 0.1f, 0.1f, look.trim);
                Rod({side * 0.11f, 0.28f, -0.1f}, {side * 0.11f, 0.36f, -0.1f}, 0.03f, Brass);
            }
            break;
        case FigureBack::Quiver:
            // It crosses the back from the right hip to the left shoulder. The arrows start at its
            // upper end and fan out, each tip a little higher than the last.
            Limb({0.14f, -0.2f, -0.06f}, {-0.14f, 0.2f, -0.06f}, 0.08f, 0.09f, Leather);
            for (int i = 0; i < 3; ++i) {
                const Vector3 tip{-0.26f + 0.05f * static_cast<float>(i), 0.44f + 0.02f * static_cast<float>(i),
                                  -0.07f};
                Rod({-0.14f, 0.24f, -0.06f}, tip, 0.014f, Wood);
                Ball(tip, {0.04f, 0.06f, 0.03f}, i == 1 ? White : Red);
            }
            break;
        case FigureBack::Wings:
            for (float side : {-1.0f, 1.0f}) {
                // The signs mirror the two wings. The upper one leans 34 degrees outwards from
                // upright, the lower one 105, which is slightly below level; both are swung by 24
                // as well, so they do not lie flat in one plane.
                At(spine.Then({side * 0.08f, 0.26f, -0.2f}, About(-side * 24, Y) * About(side * -34, Z)));
                Ball({0, 0.26f, 0}, {0.16f, 0.33f, 0.025f}, Color::Hex(0xD8F0F4));
                At(spine.Then({side * 0.08f, 0.2f, -0.2f}, About(-side * 24, Y) * About(side * -105, Z)));
                Ball({0, 0.2f, 0}, {0.11f, 0.22f, 0.025f}, Color::Hex(0xBFE0EC));
            }
            break;
        case FigureBack::Cape:
            At(spine.Then({0, 0.38f, -0.1f}, About(-9, X)), {1, 1, 0.4f});
            // The upper edge follows the chest, 0.2 of it and 0.05 more, while the hem is the same
            // for all builds. The frame's 0.4 presses the round shape into a cloth.
            Turned({0, -0.92f, -0.12f}, {{0.36f, 0}, {0.3f, 0.5f}, {0.2f * chest + 0.05f, 0.95f}}, look.trim);
            break;
        case FigureBack::Key:
            Rod({0, 0.04f, 0}, {0, 0.04f, -0.2f}, 0.03f, Brass);
            for (float side : {-1.0f, 1.0f}) {
                Ball({side * 0.13f, 0.04f, -0.23f}, {0.13f, 0.1f, 0.03f}, Brass);
                // The dark balls reach 0.28 back and the brass ones 0.26, so they show as holes in
                // the grip.
                Ball({side * 0.14f, 0.04f, -0.25f}, {0.06f, 0.045f, 0.03f}, Shade(Brass, 0.55f));
            }
            break;
        case FigureBack::Balloons: {
            static constexpr std::array<std::pair<Vector3, uint32_t>, 4> balloons{{{{-0.3f, 1.05f, -0.15f}, 0xD9483B},
                                                                                   {{0.26f, 1.12f, -0.2f}, 0x3F8FC4},
                                                                                   {{-0.02f, 1.32f, -0.25f}, 0xE8B53A},
                                                                                   {{0.02f, 0.98f, -0.42f}, 0x6FAF5A}}};
            // All strings start from the same point on the back, and each ends in the middle of
            // its balloon, which hides the end.
            for (const auto& [at, color] : balloons) {
                Rod({0, 0.05f, -0.05f}, at, 0.008f, Dark);
                Ball(at, {0.21f, 0.25f, 0.21f}, Color::Hex(color));
            }
            break;
        }
        case FigureBack::Coil:
            Ball({0, -0.02f, -0.1f}, {0.18f, 0.18f, 0.12f}, Dark);
            Limb({0, 0.1f, -0.12f}, {0, 0.62f, -0.16f}, 0.045f, 0.045f, Steel);
            for (int i = 0; i < 4; ++i)
                Turned({0, 0.18f + 0.1f * static_cast<float>(i), -0.13f}, {{0.1f, 0}, {0.12f, 0.03f}, {0.1f, 0.06f}},
                       Color::Hex(0xC9743A));
            Ball({0, 0.72f, -0.17f}, {0.12f, 0.12f, 0.12f}, Color::Hex(0x9FE4F4));
            break;
    }
}

// Its handle lies in the hand: +z is up for an arm that is held ahead, and -y goes on along the arm.
void Sculptor::Hold(FigureTool held, const Joint& hand, float side) {
    using enum FigureTool;
    At(hand);
    // A rod along z through the hand: below is how far it reaches under the grip, above how far
    // over it. Both are given as positive lengths.
    auto shaft = [&](float below, float above, Color color = Wood, float radius = 0.026f) {
        Rod({0, 0, -below}, {0, 0, above}, radius, color);
    };
    switch (held) {
        case Wrench:
            shaft(0.12f, 0.5f, Steel, 0.038f);
            Ball({0, 0, 0.55f}, {0.11f, 0.045f, 0.1f}, Steel);
            for (float jaw : {-1.0f, 1.0f})
                Limb({jaw * 0.085f, 0, 0.58f}, {jaw * 0.06f, 0, 0.73f}, 0.045f, 0.035f, Steel);
            break;
        case Hammer:
            shaft(0.1f, 0.42f);
            Limb({0, 0.13f, 0.44f}, {0, -0.13f, 0.44f}, 0.07f, 0.07f, Steel);
            break;
        case Axe:
            shaft(0.12f, 0.52f);
            Ball({0, -0.1f, 0.46f}, {0.025f, 0.13f, 0.13f}, Steel);
            break;
        case Club: Limb({0, 0, -0.08f}, {0, 0, 0.48f}, 0.035f, 0.1f, Wood); break;
        case Staff:
            shaft(0.7f, 0.75f);
            Ball({0, 0, 0.84f}, {0.1f, 0.1f, 0.1f}, look.trim);
            break;
        case Pistol:
            // The grip is short and upright, while the barrel runs along -y, so the pistol points
            // wherever the forearm does.
            Limb({0, 0, 0}, {0, -0.02f, 0.08f}, 0.035f, 0.035f, Wood);
            Limb({0, 0.02f, 0.1f}, {0, -0.26f, 0.1f}, 0.035f, 0.03f, Dark);
            break;
        case Bow:
            for (int i = 0; i < 8; ++i) {
                auto arc = [](int k) {
                    // Nine points from -60 to 60 degrees make eight rods. At the ends the curve is
                    // at y = 0.17 and z = 0.54 to both sides, where the string is tied; its
                    // middle, at y = -0.08, lies near the hand.
                    const float a = (-60 + 15 * static_cast<float>(k)) * DegreesToRadians;
                    return Vector3{0, -Cos(a) * 0.5f + 0.42f, Sin(a) * 0.62f};
                };
                Rod(arc(i), arc(i + 1), 0.026f, Wood);
            }
            Rod({0, 0.17f, -0.53f}, {0, 0.17f, 0.53f}, 0.007f, White);
            break;
        case Trident:
            shaft(0.7f, 0.6f, Brass);
            // The three prongs stand 0.09 apart and narrow to a point; the bar below joins them to
            // the shaft.
            for (int i = -1; i <= 1; ++i)
                Limb({0.09f * static_cast<float>(i), 0, 0.62f}, {0.09f * static_cast<float>(i), 0, 0.86f}, 0.024f,
                     0.008f, Brass);
            Rod({-0.09f, 0, 0.62f}, {0.09f, 0, 0.62f}, 0.024f, Brass);
            break;
        case Pan:
            shaft(0.05f, 0.22f, Dark, 0.024f);
            Ball({0, 0, 0.4f}, {0.19f, 0.035f, 0.19f}, Dark);
            Ball({0, -0.015f, 0.4f}, {0.155f, 0.035f, 0.155f}, Shade(Steel, 0.6f));
            break;
        case Broom:
            shaft(0.75f, 0.5f);
            Limb({0, 0, 0.5f}, {0, 0, 0.78f}, 0.05f, 0.13f, Color::Hex(0xCFA75A));
            break;
        case Megaphone:
            // Half a turn about X makes +y lead on along the arm, so the outline can be written
            // from the mouthpiece to the bell. The bell's last point turns inwards to give it a
            // lip.
            At(hand.Then({0, -0.02f, 0.06f}, About(180, X)));
            Turned({0, -0.08f, 0}, {{0.05f, 0}, {0.06f, 0.12f}, {0.17f, 0.34f}, {0.14f, 0.33f}}, White);
            Turned({0, 0.22f, 0}, {{0.155f, 0}, {0.178f, 0.05f}}, Red);
            break;
        case Baton: shaft(0.14f, 0.5f, Black, 0.035f); break;
        case Tray:
            // A quarter turn about X brings the upright axis of an outline onto the hand's +z,
            // which keeps the tray level for an arm that is held ahead. Mug and bowl do the same.
            At(hand.Then({0, -0.06f, 0.08f}, About(90, X)));
            Turned({0, 0, 0}, {{0.05f, 0}, {0.26f, 0.01f}, {0.28f, 0.04f}, {0, 0.02f}}, Color::Hex(0xD8DEE4));
            Ball({0, 0.07f, 0}, {0.16f, 0.13f, 0.16f}, Color::Hex(0xE8EDF0));
            break;
        case Torch:
            Limb({0, 0.06f, 0.02f}, {0, -0.3f, 0.06f}, 0.045f, 0.03f, Dark);
            Limb({0, -0.36f, 0.07f}, {0, -0.62f, 0.1f}, 0.07f, 0.015f, Color::Hex(0xFF9A2E));
            Limb({0, -0.35f, 0.07f}, {0, -0.48f, 0.085f}, 0.045f, 0.015f, Color::Hex(0xFFE98A));
            break;
        case Pitchfork:
            shaft(0.7f, 0.5f);
            for (int i = -1; i <= 1; ++i)
                Rod({0.08f * static_cast<float>(i), 0, 0.52f}, {0.08f * static_cast<float>(i), 0, 0.84f}, 0.016f,
                    Steel);
            Rod({-0.08f, 0, 0.52f}, {0.08f, 0, 0.52f}, 0.018f, Steel);
            break;
        case Shovel:
            shaft(0.5f, 0.5f);
            Ball({0, 0, 0.66f}, {0.13f, 0.025f, 0.18f}, Steel);
            break;
        case Pickaxe:
            shaft(0.2f, 0.56f);
            Limb({0, 0, 0.56f}, {0, -0.26f, 0.48f}, 0.04f, 0.012f, Steel);
            Limb({0, 0, 0.56f}, {0, 0.26f, 0.48f}, 0.04f, 0.012f, Steel);
            break;
        case Fork:
            shaft(0.02f, 0.2f);
            for (float way : {-1.0f, 1.0f}) Rod({0, 0, 0.2f}, {way * 0.2f, -0.05f, 0.62f}, 0.022f, Wood);
            break;
        case Mace:
            shaft(0.12f, 0.42f, Dark);
            Ball({0, 0, 0.54f}, {0.13f, 0.13f, 0.13f}, Steel);
            for (int i = 0; i < 8; ++i) {
                // Eight spikes, 45 degrees apart, all lie in one plane across the shaft. They
                // start inside the ball, so no gap shows at their roots.
                const float a = Pi / 4 * static_cast<float>(i);
                Limb({Cos(a) * 0.1f, Sin(a) * 0.1f, 0.54f}, {Cos(a) * 0.2f, Sin(a) * 0.2f, 0.54f}, 0.035f, 0.008f,
                     Steel);
            }
            break;
        case Microphone:
            shaft(0.08f, 0.14f, Dark, 0.03f);
            Ball({0, 0, 0.2f}, {0.065f, 0.065f, 0.065f}, Steel);
            break;
        case Wand:
            shaft(0.06f, 0.4f, White, 0.018f);
            for (int i = 0; i < 5; ++i) {
                // Five limbs from one middle make the star. The first has an angle of 0 and points
                // along the shaft.
                const float a = 2 * Pi * static_cast<float>(i) / 5;
                Limb({0, 0, 0.48f}, {Sin(a) * 0.13f, 0, 0.48f + Cos(a) * 0.13f}, 0.045f, 0.01f, Color::Hex(0xFFD95A));
            }
            break;
        case Ladle:
            shaft(0.1f, 0.4f, Wood, 0.022f);
            Ball({0, -0.03f, 0.47f}, {0.09f, 0.07f, 0.1f}, Wood);
            break;
        case Shield:
            // It is moved to the outside of the arm and tilted, both mirrored by side, so that it
            // shows its face on either hand.
            At(hand.Then({side * 0.08f, 0.06f, 0.02f}, About(90, X) * About(side * 14, Y)), {1, 1, 1});
            Ball({0, 0, 0.04f}, {0.27f, 0.36f, 0.055f}, Shade(look.trim, 0.9f));
            Ball({0, 0, 0.075f}, {0.1f, 0.1f, 0.05f}, Brass);
            break;
        case Book:
            Block({0, -0.02f, 0.12f}, {0.26f, 0.07f, 0.32f}, look.trim);
            // The pages are thinner than the cover and moved towards +x, so they show at that edge
            // while the cover closes over the other.
            Block({0.015f, -0.02f, 0.12f}, {0.25f, 0.045f, 0.3f}, White);
            break;
        case Bucket:
            At(hand.Then({0, -0.02f, 0}, About(90, X).Inverse()));
            Turned({0, -0.42f, 0}, {{0.11f, 0}, {0.15f, 0.26f}, {0.13f, 0.24f}, {0, 0.2f}}, Steel);
            for (float way : {-1.0f, 1.0f}) Rod({way * 0.14f, -0.17f, 0}, {0, 0, 0}, 0.01f, Dark);
            break;
        case Mug:
        case Bowl: {
            At(hand.Then({0, -0.07f, 0.02f}, About(90, X)));
            const float wide = held == Bowl ? 0.13f : 0.07f;
            // The outline climbs the outer wall, turns over the rim and comes down inside to the
            // middle, so the vessel looks hollow and partly filled. A bowl is wider and lower:
            // 0.13 across from the middle and 0.08 high, against 0.07 and 0.13 for a mug.
            Turned({0, -0.03f, 0},
                   {{wide * 0.6f, 0},
                    {wide, held == Bowl ? 0.08f : 0.13f},
                    {wide * 0.85f, held == Bowl ? 0.07f : 0.11f},
                    {0, 0.06f}},
                   held == Bowl ? Wood : Color::Hex(0x4E95C4));
            break;
        }
        case Knife:
            shaft(0.06f, 0.06f, Wood, 0.03f);
            Ball({0, -0.02f, 0.22f}, {0.014f, 0.055f, 0.17f}, Steel);
            break;
        case Corn:
            Limb({0, 0, 0.05f}, {0, 0, 0.42f}, 0.085f, 0.05f, Color::Hex(0xF2C53D));
            for (float way : {-1.0f, 1.0f})
                Limb({way * 0.03f, 0, -0.04f}, {way * 0.13f, 0, 0.26f}, 0.06f, 0.012f, Color::Hex(0x6E9A3F));
            break;
        case Syringe:
            shaft(0.02f, 0.34f, Color::Hex(0xBFEAD8), 0.055f);
            Rod({0, 0, -0.14f}, {0, 0, 0}, 0.02f, Steel);
            Rod({0, 0, 0.36f}, {0, 0, 0.58f}, 0.01f, Steel);
            Ball({0, 0, -0.15f}, {0.06f, 0.06f, 0.015f}, Steel);
            break;
        case Claw:
            Ball({0, 0, 0}, {0.13f, 0.11f, 0.13f}, Dark);
            // Each of the three fingers goes out to a knuckle and back in, from 0.13 to 0.05 off
            // the middle, so the claw looks ready to grip.
            for (int i = 0; i < 3; ++i) {
                const float a = 2 * Pi * static_cast<float>(i) / 3;
                const Vector3 knuckle{Cos(a) * 0.13f, -0.13f, Sin(a) * 0.13f};
                Limb({Cos(a) * 0.06f, -0.04f, Sin(a) * 0.06f}, knuckle, 0.045f, 0.04f, Steel);
                Limb(knuckle, {Cos(a) * 0.05f, -0.27f, Sin(a) * 0.05f}, 0.04f, 0.012f, Steel);
            }
            break;
        // Nothing for an empty hand, and nothing for the tools that HoldBefore draws. They are
        // named and not left to a default, so that a compiler can point out a new tool that has no
        // case.
        case None:
        case Rifle:
        case Minigun:
        case Harpoon:
        case Guitar:
        case Box:
        case Drum: break;
    }
}

void Sculptor::HoldBefore(FigureTool held) {
    using enum FigureTool;
    // How far the body reaches, so that the tool clears it. A stout waist counts for more than the
    // chest: 0.2 * 1.7 * 0.95 * 0.85 is about 0.27.
    const float front = 0.2f * std::max(chest, waist * 0.95f) * 0.85f;
    // A weapon points where the right arm does, once that is raised.
    const bool isAimed = pose[Pose::RightArm].x >= 70;
    // Both places hang from the spine, not from a hand, so the arms are posed to meet the tool.
    // Aimed, it lies at shoulder height along the chest's +z; otherwise it lies lower and slants
    // across the body, its front end to his left and slightly down.
    const Joint before = isAimed ? spine.Then({0.1f, 0.3f, front + 0.16f})
                                 : spine.Then({0.04f, 0.14f, front + 0.09f}, About(-52, Y) * About(14, X));
    // Rifle, minigun and harpoon use this frame. Guitar, box and drum replace it with their own,
    // so raising the arm does not aim them.
    At(before);
    switch (held) {
        case Rifle:
            Limb({0, -0.02f, -0.3f}, {0, 0, 0.02f}, 0.055f, 0.04f, Wood);
            Limb({0, 0.01f, 0}, {0, 0.02f, 0.6f}, 0.034f, 0.022f, Dark);
            Limb({0, 0.08f, 0.05f}, {0, 0.08f, 0.2f}, 0.025f, 0.025f, Steel);
            break;
        case Minigun:
            Limb({0, 0, -0.25f}, {0, 0, 0.08f}, 0.13f, 0.13f, look.trim);
            for (int i = 0; i < 5; ++i) {
                const float a = 2 * Pi * static_cast<float>(i) / 5;
                Rod({Cos(a) * 0.065f, Sin(a) * 0.065f, 0.1f}, {Cos(a) * 0.065f, Sin(a) * 0.065f, 0.66f}, 0.03f, Dark);
            }
            Limb({0, 0, 0.46f}, {0, 0, 0.5f}, 0.105f, 0.105f, Steel);
            break;
        case Harpoon:
            Limb({0, 0, -0.34f}, {0, 0, 0.36f}, 0.06f, 0.05f, Wood);
            Rod({0, 0.03f, 0.1f}, {0, 0.03f, 0.82f}, 0.022f, Steel);
            // The narrow end comes first here, so the point looks ahead and the thick end sits on
            // the rod.
            Limb({0, 0.03f, 0.94f}, {0, 0.03f, 0.78f}, 0.01f, 0.06f, Steel);
            Ball({0, -0.08f, 0}, {0.08f, 0.08f, 0.1f}, White);
            break;
        case Guitar:
            At(spine.Then({0, 0.08f, front + 0.09f}, About(-62, Z)));
            Ball({0, -0.12f, 0}, {0.2f, 0.18f, 0.05f}, look.trim);
            Ball({0, 0.1f, 0}, {0.15f, 0.13f, 0.05f}, look.trim);
            Ball({0, -0.02f, 0.035f}, {0.06f, 0.06f, 0.025f}, Dark);
            Rod({0, 0.14f, 0.03f}, {0, 0.66f, 0.03f}, 0.032f, Wood);
            Block({0, 0.72f, 0.03f}, {0.09f, 0.14f, 0.03f}, Dark);
            break;
        case Box:
            // The box stands further off than the others, as it is deep itself and would otherwise
            // cut into the chest.
            At(spine.Then({0, 0.16f, front + 0.24f}));
            Block({0, 0.02f, 0}, {0.46f, 0.34f, 0.36f}, Wood);
            Block({0, 0.02f, 0}, {0.48f, 0.06f, 0.38f}, Shade(Wood, 0.7f));
            break;
        case Drum:
            At(spine.Then({0, 0.02f, front + 0.14f}));
            Turned({0, -0.14f, 0}, {{0.15f, 0}, {0.2f, 0.24f}}, look.trim);
            Turned({0, 0.1f, 0}, {{0.205f, 0}, {0.205f, 0.03f}, {0, 0.035f}}, White);
            break;
        default: break;
    }
}

// ---- animals ----

std::vector<BodyPart> Sculptor::Animal() {
    // The measures from which one body plan makes all the animals, in metres at a height of 1.
    // Inside this method the name hides the outer BodyPart, which is still what the method
    // returns.
    struct BodyPart {
        float length, high, thick, legs, neck, headSize, snout, ear, tail;
    };
    // The rows follow the numbers of FigureKind, so row 1 is the camel and row 8 the rat. Row 0
    // belongs to Person and is empty. PiggyBank is 9 and has no row, so Build must not send it
    // here; a new kind needs its row in the same place.
    static constexpr std::array<BodyPart, 9> shapes{
        {{},
         {1.5f, 1.3f, 0.36f, 0.09f, 0.75f, 0.17f, 0.2f, 0.06f, 0.4f},
         {0.62f, 0.42f, 0.14f, 0.05f, 0.2f, 0.13f, 0.13f, 0.08f, 0.25f},
         {1.4f, 0.85f, 0.38f, 0.1f, 0.3f, 0.2f, 0.2f, 0.1f, 0.5f},
         {0.36f, 0.24f, 0.09f, 0.03f, 0.1f, 0.095f, 0.05f, 0.05f, 0.3f},
         {0.44f, 0.22f, 0.13f, 0.035f, 0.1f, 0.1f, 0.13f, 0.05f, 0.34f},
         {0.3f, 0.2f, 0.1f, 0.015f, 0.1f, 0.07f, 0.07f, 0, 0.1f},
         {0.22f, 0.2f, 0.12f, 0.015f, 0.12f, 0.06f, 0.05f, 0, 0.12f},
         {0.22f, 0.08f, 0.07f, 0.015f, 0.04f, 0.055f, 0.06f, 0.04f, 0.28f}}};
    const BodyPart& s = shapes[static_cast<size_t>(look.kind)];
    const bool isBird = look.kind == FigureKind::Gull || look.kind == FigureKind::Hen;
    size = look.height;
    // The hips are the middle of the trunk here, at the full height of the animal's back line, and
    // all other joints hang from them.
    hips = {Vector3{0, s.high, 0} + pose[Pose::Move], Quaternion::Euler(pose[Pose::Turn])};
    const Color coat = look.top, dark = Shade(look.top, 0.75f), light = look.trim;
    const float half = s.length / 2;
    // Two equal halves reach the ground from just under the trunk. For a dog the leg starts at
    // 0.42 - 0.042 = 0.378 and each half is 0.189; the lower one stops short by the leg's radius,
    // 0.05, so that its rounded end touches the ground and does not sink into it.
    auto leg = [&](float side, float ahead, Vector3 way) {
        const Joint upper = hips.Then({side * s.thick * 0.55f, -s.thick * 0.3f, ahead}, About(-way.x, X));
        const float length = (s.high - s.thick * 0.3f) / 2;
        At(upper);
        Limb({}, {0, -length, 0}, s.legs * 1.25f, s.legs, isBird ? Color::Hex(0xE09A3A) : coat);
        At(upper.Then({0, -length, 0}, About(way.z, X)));
        Limb({}, {0, -length + s.legs, 0}, s.legs, s.legs * 0.9f, isBird ? Color::Hex(0xE09A3A) : dark);
    };
    // The poses for arms move the forelegs, so clips that swing arms against legs make an animal
    // trot. A bird has only this pair, set under its middle, and takes its steps from the arms
    // too.
    leg(-1, isBird ? 0 : half * 0.72f, pose[Pose::LeftArm]);
    leg(1, isBird ? 0 : half * 0.72f, pose[Pose::RightArm]);
    if (!isBird) {
        leg(-1, -half * 0.72f, pose[Pose::LeftLeg]);
        leg(1, -half * 0.72f, pose[Pose::RightLeg]);
    }
    At(hips);
    Limb({0, 0, -half * 0.7f}, {0, s.thick * 0.1f, half * 0.66f}, s.thick, s.thick * 0.95f, coat);
    if (look.kind == FigureKind::Camel) {
        // Humps and load are written in plain metres and do not follow the row above, so a change
        // to the camel's length or thickness has to be matched here.
        for (float hump : {-0.28f, 0.26f}) Limb({0, 0.25f, hump}, {0, 0.52f, hump}, 0.24f, 0.12f, coat);
        Ball({0, 0.3f, 0}, {0.36f, 0.16f, 0.2f}, light);
        for (float side : {-1.0f, 1.0f})
            Limb({side * 0.4f, 0.05f, -0.12f}, {side * 0.4f, 0.05f, 0.12f}, 0.15f, 0.15f, Leather);
    }
    if (look.kind == FigureKind::Cow) {
        // The patches alternate sides from the rear to the front, the middle one on the right.
        for (int i = 0; i < 3; ++i)
            Ball({(i == 1 ? 1.0f : -1.0f) * 0.2f, 0.12f, -0.4f + 0.4f * static_cast<float>(i)}, {0.22f, 0.28f, 0.2f},
                 light);
    }
    // A bird's tail is a wedge that rises towards its end; other tails are thin and hang. Both
    // start behind the trunk's rounded end, at a distance that grows with its thickness.
    Limb({0, s.thick * 0.4f, -half * 0.7f - s.thick * 0.7f},
         {0, isBird ? s.thick * 0.6f : -s.tail * 0.35f, -half * 0.7f - s.thick * 0.7f - s.tail * 0.8f},
         isBird ? s.thick * 0.5f : s.legs * 0.7f, isBird ? 0.02f : s.legs * 0.4f,
         look.kind == FigureKind::Opossum || look.kind == FigureKind::Rat ? Color::Hex(0xD9A08C) : dark);
    if (isBird) {
        for (float side : {-1.0f, 1.0f})
            Ball({side * s.thick * 0.85f, 0.01f, -0.03f}, {s.thick * 0.3f, s.thick * 0.6f, half},
                 look.kind == FigureKind::Gull ? Shade(Steel, 1.05f) : dark);
    }
    const bool isTall = look.kind == FigureKind::Camel;
    const Vector3 nape{0, s.thick * 0.4f, half * 0.72f + s.thick * 0.5f};
    // The neck runs from the nape to the crown and does not move with the pose's nod. The head
    // turns about the crown, where the neck's end is covered by it.
    const Vector3 crown = nape + (isTall ? Vector3{0, s.neck, s.neck * 0.55f} : Vector3{0, s.neck, s.neck * 0.6f});
    Limb(nape, crown, s.thick * (isTall ? 0.5f : 0.7f), s.headSize * 0.8f, coat);
    At(hips.Then(crown, Quaternion::Euler(pose[Pose::Head])));
    const float h = s.headSize;
    Ball({0, 0.03f, 0.02f}, {h, h * 0.95f, h * 1.05f}, look.kind == FigureKind::Opossum ? White : coat);
    // The same limb makes beak and snout. For a bird it starts thin and ends in a point of 0.008;
    // for the others it stays blunt, and the nose is set on its end.
    Limb({0, -h * 0.2f, h * 0.6f}, {0, -h * 0.35f, h * 0.6f + s.snout}, h * (isBird ? 0.35f : 0.62f),
         isBird ? 0.008f : h * 0.42f, isBird ? Color::Hex(0xE8A53A) : light);
    if (!isBird) Ball({0, -h * 0.2f, h * 0.6f + s.snout + h * 0.36f}, {h * 0.2f, h * 0.16f, h * 0.14f}, Black);
    if (look.kind == FigureKind::Hen) Ball({0, h * 1.05f, 0.01f}, {h * 0.2f, h * 0.45f, h * 0.6f}, Red);
    for (float side : {-1.0f, 1.0f}) {
        Ball({side * h * 0.62f, h * 0.3f, h * 0.72f}, {h * 0.17f, h * 0.2f, h * 0.17f}, Black);
        // Gull and hen have an ear of 0 in their rows, which leaves it out.
        if (s.ear > 0)
            Limb({side * h * 0.75f, h * 0.7f, -h * 0.1f}, {side * h * 1.05f, h * 0.7f + s.ear, -h * 0.15f}, h * 0.28f,
                 h * 0.12f, dark);
    }
    return std::move(made.all);
}

// Of glazed clay, with a coin in its slot. It leans ahead, so that one sees its back.
std::vector<BodyPart> Sculptor::PiggyBank() {
    size = look.height;
    // The pose can stretch or squash the pig along each axis. At applies this to the shapes but
    // not to the places of joints, so each offset has to be multiplied by it as well.
    const Vector3 grown = pose[Pose::Size];
    // The hips sink with the squash, so the feet stay near the ground: at 0.8 they are 0.4 high
    // and the legs are 0.8 as long. The lean is applied inside the turn, so the pig leans the way
    // it faces.
    hips = {Vector3{0, 0.5f * grown.y, 0} + pose[Pose::Move],
            Quaternion::Euler(pose[Pose::Turn]) * Quaternion::Euler({14, 0, 0})};
    // Takes an offset for the pig at rest and stretches both the place and the part. Whatever is
    // hung from the hips without it, like the skull, has to do the same by hand.
    auto there = [&](Vector3 offset, Quaternion turned = {}) {
        At(hips.Then({offset.x * grown.x, offset.y * grown.y, offset.z * grown.z}, turned), grown);
    };
    const Color clay = look.top, dark = Shade(clay, 0.82f);
    for (float side : {-1.0f, 1.0f}) {
        for (float ahead : {-1.0f, 1.0f}) {
            // Forelegs read the arms and hind legs the legs, as with the other animals, so the
            // same clips can move both.
            const Vector3 way = pose[ahead > 0 ? (side < 0 ? Pose::LeftArm : Pose::RightArm)
                                               : (side < 0 ? Pose::LeftLeg : Pose::RightLeg)];
            there({side * 0.2f, -0.24f, ahead * 0.24f}, About(-way.x, X));
            Limb({}, {0, -0.17f, 0}, 0.12f, 0.1f, clay);
            Limb({0, -0.19f, 0}, {0, -0.21f, 0}, 0.1f, 0.09f, look.trousers);
        }
    }
    there({});
    Ball({}, {0.41f, 0.38f, 0.47f}, clay);
    Block({0, 0.365f, -0.08f}, {0.27f, 0.04f, 0.08f}, look.trousers);
    // The coin's middle is at 0.43 and its radius 0.12, so its lower edge reaches down to 0.31,
    // through the slot at 0.365 and into the body.
    Ball({0, 0.43f, -0.08f}, {0.12f, 0.12f, 0.025f}, Brass);
    for (int i = 0; i < 6; ++i) {
        // Six pieces of 1.1 radians make a little more than one full turn. Each ends 0.02 further
        // back, exactly where the next begins, so the tail is an unbroken curl.
        const float a = 1.1f * static_cast<float>(i), b = a + 1.1f, out = -0.46f - 0.02f * static_cast<float>(i);
        Limb({Sin(a) * 0.05f, 0.1f + Cos(a) * 0.05f, out}, {Sin(b) * 0.05f, 0.1f + Cos(b) * 0.05f, out - 0.02f}, 0.025f,
             0.022f, dark);
    }
    skull = hips.Then({0, 0.1f * grown.y, 0.34f * grown.z}, Quaternion::Euler(pose[Pose::Head]));
    At(skull, grown);
    Ball({}, {0.29f, 0.27f, 0.23f}, clay);
    Limb({0, -0.05f, 0.16f}, {0, -0.06f, 0.27f}, 0.12f, 0.115f, look.trim);
    for (float side : {-1.0f, 1.0f}) {
        Ball({side * 0.045f, -0.05f, 0.385f}, {0.02f, 0.032f, 0.012f}, look.trousers);
        Ball({side * 0.14f, 0.07f, 0.185f}, {0.036f, 0.046f, 0.03f}, Black);
        Ball({side * 0.128f, 0.088f, 0.21f}, {0.011f, 0.013f, 0.01f}, White);
        Ball({side * 0.2f, -0.04f, 0.155f}, {0.055f, 0.035f, 0.03f}, look.trim);
        Limb({side * 0.17f, 0.2f, 0.04f}, {side * 0.27f, 0.31f, 0.07f}, 0.075f, 0.025f, dark);
    }
    // Hat expects the middle of a person's head, so the frame is moved up, tipped and shrunk to
    // 0.72 to sit on the pig. This comes last, as what is drawn later would land in the hat's
    // frame.
    At(skull.Then({0, 0.12f * grown.y, -0.02f * grown.z}, About(-10, X)), grown * 0.72f);
    Hat();
    return std::move(made.all);
}

}  // namespace

// The one way in for all kinds. Nothing is kept between calls: each pose gets a new sculptor and a
// new list.
std::vector<BodyPart> FigureBody::Build(const Pose& pose, FigureTool carried, bool isNear, bool hasTools) const {
    hasTools = hasTools && std::abs(pose[Pose::Turn].x) < 60;  // whoever lies has let go of them
    if (carried == FigureTool::None && hasTools) carried = tool;
    Sculptor sculptor(*this, pose, carried, hasTools ? leftTool : FigureTool::None, isNear);
    // Any kind that is neither a person nor a piggy bank goes to Animal, whose table must then
    // have a row for it.
    return kind == FigureKind::Person      ? sculptor.Person()
           : kind == FigureKind::PiggyBank ? sculptor.PiggyBank()
                                           : sculptor.Animal();
}

}  // namespace dawn
