/*
 * Turns a figure's kind, colours and pose into the body parts of a four-legged animal, a bird or a
 * coin bank. Both builders first set the `hips` joint from the pose, then hang legs, body, tail
 * and head on it. `At` picks the joint that the following shapes are measured from, so its order
 * among the drawing calls matters. The parts gather in `made`, whose list is moved out at the end,
 * so one round of building gives one figure.
 */
#include "engine/models/figures/Sculptor.h"

namespace dawn {

std::vector<BodyPart> Sculptor::Animal() {
    struct Proportions {
        float length, high, thick, legs, neck, headSize, snout, ear, tail;
    };
    // Read by the number of the kind, so the rows have to keep the order of `FigureKind`, and a
    // kind above 8 must not get here, as [] does not check. Row 0 is all zeros and holds the place
    // of the first value.
    static constexpr std::array<Proportions, 9> shapes{
        {{},
         {1.5f, 1.3f, 0.36f, 0.09f, 0.75f, 0.17f, 0.2f, 0.06f, 0.4f},
         {0.62f, 0.42f, 0.14f, 0.05f, 0.2f, 0.13f, 0.13f, 0.08f, 0.25f},
         {1.4f, 0.85f, 0.38f, 0.1f, 0.3f, 0.2f, 0.2f, 0.1f, 0.5f},
         {0.36f, 0.24f, 0.09f, 0.03f, 0.1f, 0.095f, 0.05f, 0.05f, 0.3f},
         {0.44f, 0.22f, 0.13f, 0.035f, 0.1f, 0.1f, 0.13f, 0.05f, 0.34f},
         {0.3f, 0.2f, 0.1f, 0.015f, 0.1f, 0.07f, 0.07f, 0, 0.1f},
         {0.22f, 0.2f, 0.12f, 0.015f, 0.12f, 0.06f, 0.05f, 0, 0.12f},
         {0.22f, 0.08f, 0.07f, 0.015f, 0.04f, 0.055f, 0.06f, 0.04f, 0.28f}}};
    const Proportions& s = shapes[static_cast<size_t>(look.kind)];
    const bool isBird = look.kind == FigureKind::Gull || look.kind == FigureKind::Hen;
    size = look.height;
    hips = {Vector3{0, s.high, 0} + pose[Pose::Move], Quaternion::Euler(pose[Pose::Turn])};
    const Color coat = look.top, dark = Shade(look.top, 0.75f), light = look.trim;
    const float half = s.length / 2;
    // `way.x` swings the whole leg about the hip, and `way.z` bends its lower half at the knee;
    // `way.y` is not read. The knee is built on `upper`, so it follows the swing.
    auto leg = [&](float side, float ahead, Vector3 way) {
        const Joint upper = hips.Then({side * s.thick * 0.55f, -s.thick * 0.3f, ahead}, About(-way.x, X));
        const float length = (s.high - s.thick * 0.3f) / 2;
        At(upper);
        Limb({}, {0, -length, 0}, s.legs * 1.25f, s.legs, isBird ? Color::Hex(0xE09A3A) : coat);
        At(upper.Then({0, -length, 0}, About(way.z, X)));
        // Stops short by one leg radius, as the round foot adds 0.9 of it: with legs of 0.09, a
        // straight leg ends 0.009 above the ground.
        Limb({}, {0, -length + s.legs, 0}, s.legs, s.legs * 0.9f, isBird ? Color::Hex(0xE09A3A) : dark);
    };
    // The arms of the pose move the front legs. A bird has just this pair, set under its middle,
    // so its steps come from the arms too.
    leg(-1, isBird ? 0 : half * 0.72f, pose[Pose::LeftArm]);
    leg(1, isBird ? 0 : half * 0.72f, pose[Pose::RightArm]);
    if (!isBird) {
        leg(-1, -half * 0.72f, pose[Pose::LeftLeg]);
        leg(1, -half * 0.72f, pose[Pose::RightLeg]);
    }
    At(hips);
    Limb({0, 0, -half * 0.7f}, {0, s.thick * 0.1f, half * 0.66f}, s.thick, s.thick * 0.95f, coat);
    if (look.kind == FigureKind::Camel) {
        for (float hump : {-0.28f, 0.26f}) Limb({0, 0.25f, hump}, {0, 0.52f, hump}, 0.24f, 0.12f, coat);
        Ball({0, 0.3f, 0}, {0.36f, 0.16f, 0.2f}, light);
        for (float side : {-1.0f, 1.0f})
            Limb({side * 0.4f, 0.05f, -0.12f}, {side * 0.4f, 0.05f, 0.12f}, 0.15f, 0.15f, Leather);
    }
    if (look.kind == FigureKind::Cow) {
        for (int i = 0; i < 3; ++i)
            Ball({(i == 1 ? 1.0f : -1.0f) * 0.2f, 0.12f, -0.4f + 0.4f * static_cast<float>(i)}, {0.22f, 0.28f, 0.2f},
                 light);
    }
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
    const Vector3 crown = nape + (isTall ? Vector3{0, s.neck, s.neck * 0.55f} : Vector3{0, s.neck, s.neck * 0.6f});
    Limb(nape, crown, s.thick * (isTall ? 0.5f : 0.7f), s.headSize * 0.8f, coat);
    // The head turns about the end of the neck, while the neck itself stays stiff on the hips.
    At(hips.Then(crown, Quaternion::Euler(pose[Pose::Head])));
    const float h = s.headSize;
    Ball({0, 0.03f, 0.02f}, {h, h * 0.95f, h * 1.05f}, look.kind == FigureKind::Opossum ? White : coat);
    Limb({0, -h * 0.2f, h * 0.6f}, {0, -h * 0.35f, h * 0.6f + s.snout}, h * (isBird ? 0.35f : 0.62f),
         isBird ? 0.008f : h * 0.42f, isBird ? Color::Hex(0xE8A53A) : light);
    if (!isBird) Ball({0, -h * 0.2f, h * 0.6f + s.snout + h * 0.36f}, {h * 0.2f, h * 0.16f, h * 0.14f}, Black);
    if (look.kind == FigureKind::Hen) Ball({0, h * 1.05f, 0.01f}, {h * 0.2f, h * 0.45f, h * 0.6f}, Red);
    for (float side : {-1.0f, 1.0f}) {
        Ball({side * h * 0.62f, h * 0.3f, h * 0.72f}, {h * 0.17f, h * 0.2f, h * 0.17f}, Black);
        if (s.ear > 0)
            Limb({side * h * 0.75f, h * 0.7f, -h * 0.1f}, {side * h * 1.05f, h * 0.7f + s.ear, -h * 0.15f}, h * 0.28f,
                 h * 0.12f, dark);
    }
    // A plain return does not move a member out, so without std::move the whole list would be
    // copied.
    return std::move(made.all);
}

// Of glazed clay, with a coin in its slot. It leans ahead, so that one sees its back.
std::vector<BodyPart> Sculptor::PiggyBank() {
    size = look.height;
    const Vector3 grown = pose[Pose::Size];
    // The height grows with the body: squashed to 0.8, its middle sinks to 0.4. The lean is
    // applied before the turn, so it goes towards the figure's own front whichever way that faces.
    hips = {Vector3{0, 0.5f * grown.y, 0} + pose[Pose::Move],
            Quaternion::Euler(pose[Pose::Turn]) * Quaternion::Euler({14, 0, 0})};
    // The stretch given to `At` acts on the shapes about their joint but does not move the joint.
    // The offset is therefore stretched here as well: at half height, a leg's -0.24 becomes -0.12,
    // and the leg stays on the body.
    auto there = [&](Vector3 offset, Quaternion turned = {}) {
        At(hips.Then({offset.x * grown.x, offset.y * grown.y, offset.z * grown.z}, turned), grown);
    };
    const Color clay = look.top, dark = Shade(clay, 0.82f);
    for (float side : {-1.0f, 1.0f}) {
        for (float ahead : {-1.0f, 1.0f}) {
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
    Ball({0, 0.43f, -0.08f}, {0.12f, 0.12f, 0.025f}, Brass);
    // A curl of six pieces, 1.1 radians each, which makes 6.6 and so a little more than a full
    // turn. Each piece ends 0.02 further back, just where the next begins, so no gaps show.
    for (int i = 0; i < 6; ++i) {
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
    At(skull.Then({0, 0.12f * grown.y, -0.02f * grown.z}, About(-10, X)), grown * 0.72f);
    Hat();
    return std::move(made.all);
}

}  // namespace dawn
