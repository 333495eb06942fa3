/*
 * Models the head of a person: skull and ears, then features, hair, beard, face wear and hat. Head
 * places the skull joint once and the other methods add their parts under that placement, so their
 * coordinates count from the middle of the skull, before scaling, with +z towards the face. They
 * pass nothing to one another but agree through the look: Eyes leaves out what a mask will cover,
 * and Hair holds back for a hat that Hat adds later. Parts overlap freely, and the one that
 * reaches further out is the one that shows.
 */
#include "engine/models/figures/Sculptor.h"

namespace dawn {

// Must run once and after Torso: it moves the skull joint, from which Torso hangs the neck, and a
// second call would lift the head again.
void Sculptor::Head() {
    const float h = head;
    // A large head is lifted along its own up axis, so it grows upwards rather than into the neck.
    // The lift comes to 0.24 * (h - 1): at h = 1.3 that is 0.072, and the underside of the skull
    // lies 0.351 - 0.072 = 0.279 below the old joint, against 0.27 at h = 1.
    skull.at = skull.at + skull.turn * Vector3{0, 0.03f * (h - 1) * 8, 0};
    // This placement serves the whole head. A call to At inside one of the methods below would
    // misplace whatever is added after it.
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

// Works down the face from eyes and brows to nose, mouth and cheeks, and returns as soon as face
// wear or distance leaves nothing more to add.
void Sculptor::Eyes() {
    const bool isHidden = look.face == FigureFace::GasMask || look.face == FigureFace::WeldingMask;
    if (isHidden) return;
    // Burning hair does not lend its colour to the brows, which start from Dark instead.
    const Color brow = Shade(look.hair == FigureHair::Flames ? Dark : look.hairColor, 0.75f);
    for (float side : {-1.0f, 1.0f}) {
        if (isNear) {
            Ball({side * 0.092f, 0.02f, 0.205f}, {0.05f, 0.058f, 0.04f}, White);
            Ball({side * 0.09f, 0.016f, 0.226f}, {0.031f, 0.04f, 0.026f}, Black);
            // The glint is moved by -0.01 on both sides, not mirrored, so both eyes catch the
            // light from the same direction: x is -0.1 on one side and 0.08 on the other.
            Ball({side * 0.09f - 0.01f, 0.032f, 0.247f}, {0.0095f, 0.011f, 0.008f}, White);
            if (look.female) Rod({side * 0.055f, 0.072f, 0.228f}, {side * 0.142f, 0.056f, 0.196f}, 0.009f, Black);
        } else {
            // From afar one black ball stands for white, pupil and glint, which saves two parts an
            // eye, or three where there are lashes.
            Ball({side * 0.092f, 0.015f, 0.215f}, {0.04f, 0.052f, 0.04f}, Black);
        }
        Rod({side * 0.052f, 0.118f, 0.222f}, {side * 0.142f, 0.112f, 0.194f}, look.female ? 0.01f : 0.015f, brow);
    }
    // The nose reaches z = 0.28, further than the scarf at 0.275 or the mask at 0.265, and would
    // stick out through them.
    if (look.face == FigureFace::Scarf || look.face == FigureFace::Mask) return;
    Ball({0, -0.05f, 0.245f}, {0.032f, 0.034f, 0.035f}, Shade(look.skin, 0.95f));
    if (!isNear) return;
    const Color lips =
        look.female ? Lerp(look.skin, Color::Hex(0xB03A3A), 0.62f) : Lerp(look.skin, Color::Hex(0x6E2A20), 0.55f);
    // Half the mouth for each side. It rises from y = -0.148 in the middle to -0.118 at the
    // corner, so the face smiles a little.
    for (float side : {-1.0f, 1.0f}) {
        Rod({0, -0.148f, 0.209f}, {side * 0.04f, -0.138f, 0.209f}, 0.012f, lips);
        Rod({side * 0.04f, -0.138f, 0.209f}, {side * 0.07f, -0.118f, 0.212f}, 0.011f, lips);
    }
    for (float side : {-1.0f, 1.0f})
        Ball({side * 0.135f, -0.07f, 0.19f}, {0.045f, 0.03f, 0.018f}, Lerp(look.skin, Color::Hex(0xD2603F), 0.2f));
}

// The hat decides before the style does: it may drop the hair altogether, or just the parts that
// would come through it.
void Sculptor::Hair() {
    // These locks beside the face come before the return for covering hats, so a woman gets them
    // with a hood as well. A crown or a bow counts as a hat here, unlike in isBelowHat.
    if (look.female && look.hat != FigureHat::None && look.hair != FigureHair::None &&
        look.face != FigureFace::GasMask) {
        for (float side : {-1.0f, 1.0f})
            Limb({side * 0.235f, 0.08f, 0.06f}, {side * 0.245f, -0.13f, 0.08f}, 0.05f, 0.025f, look.hairColor);
    }
    const bool isCovered = look.hat == FigureHat::Hood || look.hat == FigureHat::Diver ||
                           look.hat == FigureHat::Headscarf || look.hat == FigureHat::Bucket;
    const Color color = look.hairColor;
    // Long hair and braids hang down past a covering hat, so they go on; other styles would be
    // lost inside it or poke through.
    if (isCovered && look.hair != FigureHair::Long && look.hair != FigureHair::Braids) return;
    // A shell slightly larger than the skull but set back, so that its front ends at z = 0.21
    // where the skull reaches 0.25, and the face stays free.
    auto cap = [&] { Ball({0, 0.06f, -0.05f}, {0.278f, 0.275f, 0.26f}, color); };
    // A crown and a bow leave the top of the head open, so the styles below treat them as no hat.
    const bool isBelowHat = look.hat != FigureHat::None && look.hat != FigureHat::Crown && look.hat != FigureHat::Bow;
    // Two uneven tufts above the brow, left out where they could come through the front of a hat.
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
            Limb({0, 0, -0.13f}, {0, -0.34f, -0.16f}, 0.22f, 0.15f, color);
            for (float side : {-1.0f, 1.0f})
                Limb({side * 0.22f, 0.05f, 0}, {side * 0.22f, -0.26f, 0.02f}, 0.07f, 0.05f, color);
            break;
        case FigureHair::Ponytail:
            cap(), fringe();
            Ball({0.16f, 0.02f, -0.25f}, {0.07f, 0.07f, 0.07f}, look.trim);
            // This limb and the next share an end point and the radius 0.085 there, so the tail
            // bends without a gap.
            Limb({0.22f, 0, -0.25f}, {0.3f, -0.22f, -0.08f}, 0.09f, 0.085f, color);  // over the shoulder
            Limb({0.3f, -0.22f, -0.08f}, {0.26f, -0.42f, 0.08f}, 0.085f, 0.03f, color);
            break;
        case FigureHair::Bun:
            // The bun sits on top at y = 0.3, where a hat would swallow it, so under a hat it
            // moves to the back of the head at y = 0.02.
            cap(), fringe(),
                Ball(isBelowHat ? Vector3{0, 0.02f, -0.33f} : Vector3{0, 0.3f, -0.14f}, {0.13f, 0.12f, 0.13f}, color);
            break;
        case FigureHair::Bob:
            fringe();
            // Takes the place of the cap: it is wider and reaches down to y = -0.29, just below
            // the skull, where the cap ends at -0.215.
            Ball({0, 0.02f, -0.06f}, {0.315f, 0.31f, 0.275f}, color);
            break;
        case FigureHair::Mohawk:
            for (int i = 0; i < 7; ++i) {
                // Seven spikes go from the brow over the top to the nape in steps of 28 degrees.
                // Angle -20 points up and forward, 8 almost straight up, and 148 down and back.
                const float angle = (-20 + 28 * static_cast<float>(i)) * DegreesToRadians;
                const Vector3 out{0, Cos(angle), 0.25f - 0.25f + -Sin(angle)};
                // The last spike, at the nape, is shorter than the others.
                Limb(out * 0.2f + Vector3{0, 0, 0.06f}, out * (i == 6 ? 0.36f : 0.44f) + Vector3{0, 0, 0.06f}, 0.055f,
                     0.03f, color);
            }
            break;
        case FigureHair::Afro: Ball({0, 0.17f, -0.15f}, {0.43f, 0.38f, 0.34f}, color); break;
        case FigureHair::Dreads:
            cap(), fringe();
            for (int i = 0; i < 9; ++i) {
                // Angles run from 195 to 345 degrees, where the sine is negative, so the nine
                // strands hang around the back and sides and keep clear of the face. The middle
                // one, i = 4, is at 270, straight behind.
                const float around = (195 + 150 * static_cast<float>(i) / 8) * DegreesToRadians;
                const Vector3 out{Cos(around), 0, Sin(around)};
                // Odd strands hang down to y = -0.4 and even ones to -0.34 in another shade, so
                // that neighbours can be told apart.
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
                // Steps of the golden angle scatter the tufts without visible rows while up climbs
                // from 0.25 to 0.97. Keep up within 1, or the root below has no real value.
                const float around = 137.5f * static_cast<float>(i) * DegreesToRadians,
                            up = 0.25f + 0.72f * static_cast<float>(i) / 12;
                const float flat = std::sqrt(1 - up * up);
                const Vector3 out{Cos(around) * flat, up, Sin(around) * flat - 0.15f};
                const bool burns = look.hair == FigureHair::Flames;
                // Skips tufts that would stand out over the face. For i = 3, up is 0.43, flat
                // about 0.90 and z about 0.57, so it goes; i = 6 goes too and eleven remain.
                if (out.z > 0.55f) continue;
                // Flames bend upwards by a fixed 0.16, while wild hair stands straight out from
                // the head.
                const Vector3 tip = out * (burns ? 0.4f : 0.42f) + (burns ? Vector3{0, 0.16f, 0} : Vector3{});
                Limb(out * 0.2f, tip, 0.1f, 0.018f, burns && i % 2 ? Lerp(color, Color::Hex(0xFFD23E), 0.7f) : color);
            }
            break;
        case FigureHair::Curls:
            cap();
            for (int i = 0; i < 12; ++i) {
                const float around = 2 * Pi * static_cast<float>(i) / 12;
                // Curls at the front, i = 1 to 5, are raised to 0.17 to clear the eyes. Those are
                // the ones a hat would cover, so with a hat the other seven remain.
                const float low = Sin(around) > 0.4f ? 0.17f : 0.02f;
                if (isBelowHat && low > 0.1f) continue;
                Ball({Cos(around) * 0.25f, low + 0.03f * static_cast<float>(i % 2), Sin(around) * 0.2f - 0.05f},
                     {0.095f, 0.095f, 0.095f}, color);
                if (i % 2 && !isBelowHat)
                    Ball({Cos(around) * 0.16f, 0.25f, Sin(around) * 0.14f - 0.04f}, {0.1f, 0.09f, 0.1f}, color);
            }
            break;
        case FigureHair::Sides:
            // With no cap beneath, the top of the skull stays bald between these and the ball at
            // the back.
            for (float side : {-1.0f, 1.0f}) Ball({side * 0.215f, 0.02f, -0.07f}, {0.07f, 0.12f, 0.15f}, color);
            Ball({0, -0.02f, -0.19f}, {0.2f, 0.13f, 0.09f}, color);
            break;
        case FigureHair::Braids:
            cap(), fringe();
            for (float side : {-1.0f, 1.0f}) {
                // Four beads, 0.1 apart from y = -0.1 to -0.4, drift outwards by 0.01 each; their
                // radius of 0.07 makes them overlap into one braid.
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
            // Skin with about a third of the hair colour. It comes through the skull just at the
            // front: at y = -0.12 the skull reaches z = 0.224 and this ball 0.237.
            Ball({0, -0.12f, 0.035f}, {0.208f, 0.172f, 0.202f}, Lerp(look.skin, color, 0.32f));
            break;
        case FigureBeard::Full:
        case FigureBeard::Long:
            Ball({0, -0.18f, 0.07f}, {0.205f, 0.15f, 0.19f}, color);
            for (float side : {-1.0f, 1.0f}) Ball({side * 0.2f, -0.07f, 0.03f}, {0.06f, 0.12f, 0.09f}, color);
            // Starts inside the full beard, so the long one grows out of it without a seam.
            if (look.beard == FigureBeard::Long) Limb({0, -0.24f, 0.13f}, {0, -0.52f, 0.2f}, 0.15f, 0.045f, color);
            [[fallthrough]];
        case FigureBeard::Moustache:
            for (float side : {-1.0f, 1.0f})
                Limb({side * 0.03f, -0.1f, 0.245f}, {side * 0.13f, -0.125f, 0.2f}, 0.034f, 0.016f, color);
            break;
    }
}

// Eyes has already left out the features that the closed masks, the scarf and the cloth mask hide;
// the other kinds lie over a finished face and must reach further forward than the eyes.
void Sculptor::FaceWear() {
    // The frame is 0.014 wider than the glass but ends at z = 0.256 against 0.268, so it shows as
    // a rim around it.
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
                for (int i = 0; i < 10; ++i) {
                    // A point on a ring of ten corners, k being the corner. Depth falls with the
                    // distance from the middle of the face, from about 0.255 beside the nose to
                    // 0.235 at the temple, so the frame follows the curve of the head.
                    auto rim = [&](int k) {
                        const float a = 2 * Pi * static_cast<float>(k) / 10;
                        return Vector3{side * 0.094f + Cos(a) * 0.072f, 0.015f + Sin(a) * 0.068f,
                                       0.258f - std::abs(side * 0.094f + Cos(a) * 0.072f) * 0.14f};
                    };
                    // For i = 9 the end is corner 10, a full turn, which closes the ring at corner
                    // 0.
                    Rod(rim(i), rim(i + 1), 0.01f, Dark);
                }
                Rod({side * 0.165f, 0.03f, 0.23f}, {side * 0.255f, 0.03f, 0.02f}, 0.01f, Dark);
            }
            break;
        case FigureFace::Sunglasses: lenses(Black, Brass, 0.07f); break;
        case FigureFace::Goggles: lenses(Color::Hex(0x8FD0D8), Leather, 0.062f); break;
        case FigureFace::GasMask:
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
            Block({0, 0.035f, 0.295f}, {0.27f, 0.105f, 0.05f}, Dark);
            // The window ends further forward than its dark frame, or the frame would hide it.
            Block({0, 0.035f, 0.312f}, {0.22f, 0.065f, 0.035f}, Color::Hex(0x4FC07A));
            break;
        case FigureFace::Scarf:
            Ball({0, -0.13f, 0.04f}, {0.235f, 0.145f, 0.235f}, look.trim);
            Ball({0, -0.25f, 0}, {0.2f, 0.08f, 0.2f}, Shade(look.trim, 0.9f));
            break;
        case FigureFace::Monocle:
            Ball({0.093f, 0.015f, 0.24f}, {0.07f, 0.07f, 0.02f}, Brass);
            Ball({0.093f, 0.015f, 0.25f}, {0.055f, 0.055f, 0.02f}, Color::Hex(0xCFE6E4));
            Rod({0.15f, -0.03f, 0.22f}, {0.19f, -0.26f, 0.14f}, 0.008f, Brass);
            break;
        case FigureFace::EyePatch:
            // Covers the eye that Eyes has drawn at this place: the glint reaches z = 0.255 and
            // the patch 0.266.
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

// The pairs given to Turned are a radius and a height above the starting point. An outline that
// ends at radius 0 closes the hat at the top; open ones are bands, brims and rings.
void Sculptor::Hat() {
    const Color color = look.hatColor, band = look.trim;
    switch (look.hat) {
        case FigureHat::None: break;
        case FigureHat::Cap:
            Ball({0, 0.1f, -0.02f}, {0.29f, 0.22f, 0.285f}, color);
            Ball({0, 0.115f, 0.27f}, {0.2f, 0.025f, 0.16f}, Shade(color, 0.85f));
            Ball({0, 0.31f, -0.02f}, {0.03f, 0.02f, 0.03f}, band);
            break;
        case FigureHat::HardHat:
        case FigureHat::Lamp:
            Ball({0, 0.15f, -0.02f}, {0.3f, 0.23f, 0.3f}, color);
            Turned({0, 0.135f, 0}, {{0.37f, 0}, {0.36f, 0.03f}, {0.29f, 0.05f}}, color);
            Limb({0, 0.33f, 0.17f}, {0, 0.35f, -0.2f}, 0.035f, 0.035f, Shade(color, 1.12f));
            // The lamp is a hard hat with a light on its front, so helmet changes affect both.
            if (look.hat == FigureHat::Lamp) {
                Limb({0, 0.22f, 0.26f}, {0, 0.22f, 0.34f}, 0.075f, 0.08f, Dark);
                Ball({0, 0.22f, 0.385f}, {0.068f, 0.068f, 0.045f}, Color::Hex(0xFFF2B0));
            }
            break;
        case FigureHat::Brim:
        case FigureHat::Straw: {
            const float wide = look.hat == FigureHat::Straw ? 0.52f : 0.47f;
            Turned({0, 0.1f, 0}, {{0.25f, 0.01f}, {wide, -0.015f}, {wide, 0.015f}, {0.27f, 0.045f}}, color);
            // The band fills y = 0.13 to 0.2, and the crown starts where it ends; move one and the
            // other must follow.
            Turned({0, 0.13f, 0}, {{0.275f, 0}, {0.265f, 0.07f}}, band);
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
                // Six puffs, 60 degrees apart, overlap into one soft top.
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
            // Set back so that its front ends at z = 0.225, behind the face at 0.25, which leaves
            // the face open while the sides are covered.
            Ball({0, 0.05f, -0.07f}, {0.335f, 0.335f, 0.295f}, color);
            Limb({0, 0.3f, -0.12f}, {0, 0.36f, -0.32f}, 0.12f, 0.04f, color);
            Ball({0, -0.25f, -0.03f}, {0.3f, 0.13f, 0.24f}, color);
            break;
        case FigureHat::Witch:
            Turned({0, 0.11f, 0}, {{0.24f, 0.02f}, {0.56f, -0.02f}, {0.56f, 0.01f}, {0.28f, 0.05f}}, color);
            Turned({0, 0.14f, 0}, {{0.285f, 0}, {0.262f, 0.08f}}, band);
            Turned({0, 0.22f, 0}, {{0.262f, 0}, {0.15f, 0.26f}}, color);
            // The bent tip starts 0.02 below the end of the cone with nearly the same radius,
            // which hides the joint.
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
                // The quarter turn puts the first point at the front, right above the red stone.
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
                // Both halves of a horn meet at the same point with radius 0.06, so it curves up
                // without a step.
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
            // Wide enough to enclose the whole face, nose included, so the eyes and slots that
            // follow are set on its outside.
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

}  // namespace dawn
