/*
 * Draws what a figure wears on its back, or carries in a hand or before its body, picked by
 * switches on the look and the tool. Back and front pieces hang on `spine` and follow its turns;
 * hand pieces hang on the given hand joint. A case that needs another place calls `At` again,
 * which starts anew from that joint and does not build on the former place. What is held before
 * the body is skipped by `Hold` and drawn by `HoldBefore`, and the other way round, so one tool
 * value can go to both.
 */
#include "engine/models/figures/Sculptor.h"

namespace dawn {

void Sculptor::Back() {
    // Moves back with the breadth of the chest: 0.16 * 1 + 0.02 = 0.18 for a chest of 1. The wings
    // and the cape set places of their own.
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
            Limb({0.14f, -0.2f, -0.06f}, {-0.14f, 0.2f, -0.06f}, 0.08f, 0.09f, Leather);
            // Three shafts start at one point in the mouth and fan out: their ends lie at x -0.26,
            // -0.21 and -0.16, each 0.02 higher than the one before.
            for (int i = 0; i < 3; ++i) {
                const Vector3 tip{-0.26f + 0.05f * static_cast<float>(i), 0.44f + 0.02f * static_cast<float>(i),
                                  -0.07f};
                Rod({-0.14f, 0.24f, -0.06f}, tip, 0.014f, Wood);
                Ball(tip, {0.04f, 0.06f, 0.03f}, i == 1 ? White : Red);
            }
            break;
        case FigureBack::Wings:
            for (float side : {-1.0f, 1.0f}) {
                // The upper wing leans 34 degrees outwards; the lower one, at 105, points 15 below
                // level. `side` mirrors both turns, and each starts from the spine, so the second
                // is not added to the first.
                At(spine.Then({side * 0.08f, 0.26f, -0.2f}, About(-side * 24, Y) * About(side * -34, Z)));
                Ball({0, 0.26f, 0}, {0.16f, 0.33f, 0.025f}, Color::Hex(0xD8F0F4));
                At(spine.Then({side * 0.08f, 0.2f, -0.2f}, About(-side * 24, Y) * About(side * -105, Z)));
                Ball({0, 0.2f, 0}, {0.11f, 0.22f, 0.025f}, Color::Hex(0xBFE0EC));
            }
            break;
        case FigureBack::Cape:
            // The stretch of 0.4 flattens the round cloth from front to back. It also shortens the
            // offset below, whose -0.12 counts as -0.048.
            At(spine.Then({0, 0.38f, -0.1f}, About(-9, X)), {1, 1, 0.4f});
            Turned({0, -0.92f, -0.12f}, {{0.36f, 0}, {0.3f, 0.5f}, {0.2f * chest + 0.05f, 0.95f}}, look.trim);
            break;
        case FigureBack::Key:
            Rod({0, 0.04f, 0}, {0, 0.04f, -0.2f}, 0.03f, Brass);
            for (float side : {-1.0f, 1.0f}) {
                Ball({side * 0.13f, 0.04f, -0.23f}, {0.13f, 0.1f, 0.03f}, Brass);
                // Its back reaches -0.28 and that of the brass -0.26, so the dark spot shows from
                // behind and looks like a hole.
                Ball({side * 0.14f, 0.04f, -0.25f}, {0.06f, 0.045f, 0.03f}, Shade(Brass, 0.55f));
            }
            break;
        case FigureBack::Balloons: {
            static constexpr std::array<std::pair<Vector3, uint32_t>, 4> balloons{{{{-0.3f, 1.05f, -0.15f}, 0xD9483B},
                                                                                   {{0.26f, 1.12f, -0.2f}, 0x3F8FC4},
                                                                                   {{-0.02f, 1.32f, -0.25f}, 0xE8B53A},
                                                                                   {{0.02f, 0.98f, -0.42f}, 0x6FAF5A}}};
            for (const auto& [at, color] : balloons) {
                Rod({0, 0.05f, -0.05f}, at, 0.008f, Dark);
                Ball(at, {0.21f, 0.25f, 0.21f}, Color::Hex(color));
            }
            break;
        }
        case FigureBack::Coil:
            Ball({0, -0.02f, -0.1f}, {0.18f, 0.18f, 0.12f}, Dark);
            Limb({0, 0.1f, -0.12f}, {0, 0.62f, -0.16f}, 0.045f, 0.045f, Steel);
            // Each ring is 0.06 high and they stand 0.1 apart, which leaves 0.04 of the rod bare
            // between two. The last one ends at 0.48 + 0.06 = 0.54, below the rod's top at 0.62.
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
    // Upright, the heads of these would be before his face.
    const bool isLeaning = held == Wrench || held == Hammer || held == Axe || held == Shovel || held == Pickaxe;
    // Turning about y, the way of the arm, tips the shaft to the hand's outer side. With 32
    // degrees, a head 0.55 up the shaft moves out by 0.55 * sin 32 = 0.29.
    At(hand.Then({}, About(isLeaning ? side * 32 : 0, Y)));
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
            Limb({0, 0, 0}, {0, -0.02f, 0.08f}, 0.035f, 0.035f, Wood);
            // The barrel follows -y, along the arm, so the pistol points where the arm does,
            // unlike the shafts, which lie along z.
            Limb({0, 0.02f, 0.1f}, {0, -0.26f, 0.1f}, 0.035f, 0.03f, Dark);
            break;
        case Bow:
            // The angles go from -60 to 60 degrees in steps of 15, so eight rods use nine points.
            // The ends fall at y -0.25 + 0.42 = 0.17 and about 0.54 up and down, where the string
            // meets them.
            for (int i = 0; i < 8; ++i) {
                auto arc = [](int k) {
                    const float a = (-60 + 15 * static_cast<float>(k)) * DegreesToRadians;
                    return Vector3{0, -Cos(a) * 0.5f + 0.42f, Sin(a) * 0.62f};
                };
                Rod(arc(i), arc(i + 1), 0.026f, Wood);
            }
            Rod({0, 0.17f, -0.53f}, {0, 0.17f, 0.53f}, 0.007f, White);
            break;
        case Trident:
            shaft(0.7f, 0.6f, Brass);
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
            // An outline grows along +y, but the arm goes on along -y, so half a turn about x
            // points the wide end ahead.
            At(hand.Then({0, -0.02f, 0.06f}, About(180, X)));
            Turned({0, -0.08f, 0}, {{0.05f, 0}, {0.06f, 0.12f}, {0.17f, 0.34f}, {0.14f, 0.33f}}, White);
            Turned({0, 0.22f, 0}, {{0.155f, 0}, {0.178f, 0.05f}}, Red);
            break;
        case Baton: shaft(0.14f, 0.5f, Black, 0.035f); break;
        case Tray:
            // A quarter turn lays the outline's y on the hand's z, which is up for an arm held
            // ahead, so the tray lies level there.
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
                // Starts from the angle 0, so that one point of the star goes on along the shaft;
                // the others follow in steps of 72 degrees.
                const float a = 2 * Pi * static_cast<float>(i) / 5;
                Limb({0, 0, 0.48f}, {Sin(a) * 0.13f, 0, 0.48f + Cos(a) * 0.13f}, 0.045f, 0.01f, Color::Hex(0xFFD95A));
            }
            break;
        case Ladle:
            shaft(0.1f, 0.4f, Wood, 0.022f);
            Ball({0, -0.03f, 0.47f}, {0.09f, 0.07f, 0.1f}, Wood);
            break;
        case Shield:
            At(hand.Then({side * 0.08f, 0.06f, 0.02f}, About(90, X) * About(side * 14, Y)), {1, 1, 1});
            Ball({0, 0, 0.04f}, {0.27f, 0.36f, 0.055f}, Shade(look.trim, 0.9f));
            Ball({0, 0, 0.075f}, {0.1f, 0.1f, 0.05f}, Brass);
            break;
        case Book:
            Block({0, -0.02f, 0.12f}, {0.26f, 0.07f, 0.32f}, look.trim);
            // Moved 0.015 aside, the pages reach x 0.14 and show past the cover's 0.13. Their
            // other edge, at -0.11, stays inside the cover, which looks like the spine there.
            Block({0.015f, -0.02f, 0.12f}, {0.25f, 0.045f, 0.3f}, White);
            break;
        case Bucket:
            At(hand.Then({0, -0.02f, 0}, About(90, X).Inverse()));
            Turned({0, -0.42f, 0}, {{0.11f, 0}, {0.15f, 0.26f}, {0.13f, 0.24f}, {0, 0.2f}}, Steel);
            // Both halves of the handle start just under the rim, which is at -0.42 + 0.26 =
            // -0.16, and meet in the hand at 0.
            for (float way : {-1.0f, 1.0f}) Rod({way * 0.14f, -0.17f, 0}, {0, 0, 0}, 0.01f, Dark);
            break;
        case Mug:
        case Bowl: {
            At(hand.Then({0, -0.07f, 0.02f}, About(90, X)));
            const float wide = held == Bowl ? 0.13f : 0.07f;
            // The outline goes up outside, over the rim and down inside. As it ends at radius 0,
            // it closes the vessel, 0.06 above its foot in the middle.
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
            for (int i = 0; i < 3; ++i) {
                const float a = 2 * Pi * static_cast<float>(i) / 3;
                // Shared by both pieces of a finger: it spreads to 0.13 here and closes to 0.05 at
                // the tip, so the three make a grip.
                const Vector3 knuckle{Cos(a) * 0.13f, -0.13f, Sin(a) * 0.13f};
                Limb({Cos(a) * 0.06f, -0.04f, Sin(a) * 0.06f}, knuckle, 0.045f, 0.04f, Steel);
                Limb(knuckle, {Cos(a) * 0.05f, -0.27f, Sin(a) * 0.05f}, 0.04f, 0.012f, Steel);
            }
            break;
        // None of these is drawn in the hand: the six after `None` belong to `HoldBefore`. Without
        // a default, a compiler that checks enum switches can point out a tool that has no case.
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
    // The belly may reach further than the chest, so the larger counts: a chest of 1 and a waist
    // of 1.4 give 0.2 * 1.33 * 0.85 = 0.226, against 0.17 for a waist of 1.
    const float front = 0.2f * std::max(chest, waist * 0.95f) * 0.85f;
    // A weapon points where the right arm does, once that is raised.
    const bool isAimed = pose[Pose::RightArm].x >= 70;
    // Aimed, the joint keeps the spine's direction, and a barrel along +z points straight ahead.
    // Otherwise the weapon hangs across the body, its muzzle turned 52 degrees to the left and
    // dipped by 14.
    const Joint before = isAimed ? spine.Then({0.1f, 0.3f, front + 0.16f})
                                 : spine.Then({0.04f, 0.14f, front + 0.09f}, About(-52, Y) * About(14, X));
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
            // Wider than the barrels, which reach 0.065 + 0.03 = 0.095 from the middle, so it
            // closes round them as a band.
            Limb({0, 0, 0.46f}, {0, 0, 0.5f}, 0.105f, 0.105f, Steel);
            break;
        case Harpoon:
            Limb({0, 0, -0.34f}, {0, 0, 0.36f}, 0.06f, 0.05f, Wood);
            Rod({0, 0.03f, 0.1f}, {0, 0.03f, 0.82f}, 0.022f, Steel);
            Limb({0, 0.03f, 0.94f}, {0, 0.03f, 0.78f}, 0.01f, 0.06f, Steel);
            Ball({0, -0.08f, 0}, {0.08f, 0.08f, 0.1f}, White);
            break;
        case Guitar:
            // Replaces the place chosen above, as the box and the drum do too, so raising the arm
            // does not move these three.
            At(spine.Then({0, 0.08f, front + 0.09f}, About(-62, Z)));
            Ball({0, -0.12f, 0}, {0.2f, 0.18f, 0.05f}, look.trim);
            Ball({0, 0.1f, 0}, {0.15f, 0.13f, 0.05f}, look.trim);
            Ball({0, -0.02f, 0.035f}, {0.06f, 0.06f, 0.025f}, Dark);
            Rod({0, 0.14f, 0.03f}, {0, 0.66f, 0.03f}, 0.032f, Wood);
            Block({0, 0.72f, 0.03f}, {0.09f, 0.14f, 0.03f}, Dark);
            break;
        case Box:
            At(spine.Then({0, 0.16f, front + 0.24f}));
            Block({0, 0.02f, 0}, {0.46f, 0.34f, 0.36f}, Wood);
            // Stands out 0.01 at each side of the box, so it shows as a band and their faces do
            // not coincide.
            Block({0, 0.02f, 0}, {0.48f, 0.06f, 0.38f}, Shade(Wood, 0.7f));
            break;
        case Drum:
            At(spine.Then({0, 0.02f, front + 0.14f}));
            Turned({0, -0.14f, 0}, {{0.15f, 0}, {0.2f, 0.24f}}, look.trim);
            // Starts at -0.14 + 0.24 = 0.1, the shell's upper edge, and is 0.005 wider, so the
            // skin laps over it.
            Turned({0, 0.1f, 0}, {{0.205f, 0}, {0.205f, 0.03f}, {0, 0.035f}}, White);
            break;
        default: break;
    }
}

}  // namespace dawn
