/*
 * Checks that painting only what changed gives the same pixels as painting everything. Scene makes
 * up random things, changes one of them or moves many, and plays them into a Strokes between Begin
 * and Finish. The tests then compare the bitmap with Anew, ask Changed which areas were touched,
 * lay one Strokes on another and count the pixels that small changes cost.
 */
#include <gtest/gtest.h>

#include "engine/random/Random.h"
#include "player/paint/Strokes.h"

namespace dawn {
namespace {

// All kinds of strokes, of which some change, come, go or swap places, or all of which are moved as when a player
// scrolls.
class Scene {
public:
    Scene() {
        for (int i = 0; i < 6; ++i) {
            Bitmap& picture = pictures.emplace_back(8 + 30 * i, 12 + 17 * i);
            for (uint32_t& pixel : picture.pixels) {
                // Int leaves out its upper bound, as the index in Draw needs, so alpha is 0, 0.5
                // or 1: clear, half clear and solid pixels in one picture.
                const auto alpha = static_cast<float>(random.Int(0, 3)) / 2;
                pixel = ToPixel({random.Float(0, 1), random.Float(0, 1), random.Float(0, 1), alpha});
            }
        }
        for (int i = 0; i < 40; ++i) things.push_back(Another());
    }
    void Change() {
        const auto any = [this] { return things.begin() + random.Int(0, static_cast<int>(things.size())); };
        // Int gives 0 to 6, and 6 has no case, so some frames change nothing.
        switch (random.Int(0, 7)) {
            case 0: *any() = Another(); break;
            case 1: things.insert(any(), Another()); break;
            case 2: things.erase(any()); break;
            case 3: std::iter_swap(any(), any()); break;
            case 4: any()->place += Vector2{1, -2}; break;
            case 5: {
                // Whole steps keep the fraction of each place: a picture that moves from 10.3 by 7
                // goes from pixel 10 to 17, by just as much as its neighbours.
                const auto way = [this] { return static_cast<float>(random.Int(-25, 25)); };
                const Vector2 moved{way(), way()};
                for (Thing& thing : things) thing.place += thing.isOnScreen ? Vector2{} : moved;
                break;
            }
        }
    }
    void Draw(Strokes& strokes) const {
        strokes.Begin();
        const Area whole = strokes.Clip();
        for (const Thing& thing : things) {
            const auto& [place, size, color, picture, kind, isOnScreen] = thing;
            const int x = RoundToInt(place.x), y = RoundToInt(place.y);
            const auto& drawn = pictures[static_cast<size_t>(picture)];
            // A slanted frame: a size of 70 x 45 gives right {70, 5} and down {-10, 45}. Kinds 4,
            // 12 and 13 use straight ones instead.
            const Vector2 right{size.x, size.y / 9}, down{-size.x / 7, size.y};
            if (kind == 0) strokes.SetClip({x, y, x + 60, y + 60});
            switch (kind) {
                case 0:
                case 1: strokes.Draw(drawn, x, y, color); break;
                case 2: strokes.Draw(drawn, x, y, Color::White(), 33); break;
                case 3: strokes.Draw(drawn, place, right, down, color); break;
                case 4: strokes.Draw(drawn, place, {size.x, 0}, {0, size.y}, color, 20); break;
                case 5: strokes.Shine(drawn, x, y, color.a); break;
                case 6: strokes.Shine(drawn, place, right, down, color.a); break;
                case 7: strokes.Fill({x, y, x + RoundToInt(size.x), y + 9}, color); break;
                case 8: strokes.Saturate(0.9f + color.a / 10); break;
                case 9: strokes.Fill(strokes.Clip(), color.WithAlpha(color.a / 9)); break;
                case 10:
                    strokes.Triangle({place, color, {0, 0}}, {place + right, Color::White(), {1, 0}},
                                     {place + down, Color::Black(), {0.4f, 1}}, picture % 2 ? &drawn : nullptr);
                    break;
                case 11: strokes.DrawGrown(drawn, 2 + picture, x, y); break;
                case 12: strokes.Draw(drawn, place, {size.x, 0}, {0, size.y}, color); break;
                case 13:
                    strokes.Triangle({place, color, {0, 0}}, {place + Vector2{size.x, 0}, color, {1, 0}},
                                     {place + Vector2{0, size.y}, color, {0, 1}}, &drawn);
                    break;
            }
            // Kind 0 has narrowed the clip to 60 x 60 pixels; left so, it would cut off the things
            // that follow.
            strokes.SetClip(whole);
        }
    }

private:
    struct Thing {
        Vector2 place, size;
        Color color;
        int picture, kind;
        bool isOnScreen;
    };
    Thing Another() {
        return {.place = {random.Float(-80, 300), random.Float(-80, 200)},
                .size = {random.Float(2, 300), random.Float(2, 200)},
                .color = {random.Float(0, 1), random.Float(0, 1), 1, random.Float(0, 1)},
                .picture = random.Int(0, 6),
                .kind = random.Int(0, 14),
                .isOnScreen = random.Int(0, 4) == 0};
    }

    // A fixed seed, so that a build meets the same scenes on each run and a failure at step i can
    // be found again.
    Random random{5};
    std::vector<Bitmap> pictures;
    std::vector<Thing> things;
};

TEST(Strokes, WhatIsKeptLooksLikeWhatIsDrawnAnew) {
    Scene scene;
    Bitmap picture(300, 200), before = picture;
    Strokes strokes(picture);
    for (int i = 0; i < 2000; ++i) {
        scene.Change();
        scene.Draw(strokes);
        strokes.Finish();
        ASSERT_EQ(picture.pixels, strokes.Anew().pixels) << i;
        // Only the reported areas are copied into before, so a pixel that changed outside of them
        // stays old there and fails the comparison below. Right and bottom lie just past the area.
        for (const Area& area : strokes.Changed()) {
            for (int y = area.top; y < area.bottom; ++y)
                std::copy(picture.Row(y) + area.left, picture.Row(y) + area.right, before.Row(y) + area.left);
        }
        ASSERT_EQ(picture.pixels, before.pixels) << i << ": it changed elsewhere";
    }
}

TEST(Strokes, LieOnWhatAnotherHasDrawn) {
    Scene scene;
    Random random{3};
    Bitmap below(300, 200), picture(300, 200);
    const Bitmap button(90, 40, 0x80808080);
    Strokes world(below), strokes(picture);
    for (int i = 0; i < 300; ++i) {
        // The world shows in about 8 of 9 frames. Half of the others still draw it, roughly, so
        // that a later Lay meets a world that has moved on unseen.
        const bool isWorldSeen = random.Int(0, 9) > 0;
        if (isWorldSeen || random.Int(0, 2) == 0) {
            scene.Change();
            scene.Draw(world);
            world.Finish(!isWorldSeen);  // roughly, and the next one as sharp as ever
            const Bitmap sharp = world.Anew();
            // Row(64) to Row(65) is a single row, number 64, which has to be exact even after a
            // rough Finish.
            ASSERT_TRUE(std::equal(below.Row(64), below.Row(65), sharp.Row(64)))
                << i << ": its first rows are the real ones";
        }
        // About one frame in 5 ends here, so the next Lay may have to catch up with more than one
        // Finish of the world.
        if (random.Int(0, 5) == 0) continue;  // there was no time for the rest
        strokes.Begin();
        if (isWorldSeen) strokes.Lay(world);
        strokes.Draw(button, 20 + random.Int(0, 2), 30);
        strokes.Finish();
        ASSERT_EQ(picture.pixels, strokes.Anew().pixels) << i;
    }
}

TEST(Strokes, DrawOnlyWhatChanged) {
    Bitmap picture(300, 200);
    const Bitmap ground(280, 180, 0xFF336699), man(10, 20, 0xFFFFFFFF);
    Strokes strokes(picture);
    const auto draw = [&](int x, int shift) {
        strokes.Begin();
        strokes.Draw(ground, shift, 0);
        strokes.Draw(man, x + shift, 30);
        strokes.Finish();
        int pixels = 0;
        for (const Area& area : strokes.Changed()) pixels += area.Width() * area.Height();
        return pixels;
    };
    EXPECT_EQ(draw(100, 0), 300 * 200);
    EXPECT_EQ(draw(100, 0), 0);
    // The man covered columns 100 to 109 and now covers 101 to 110: together 11 columns of 20
    // rows.
    EXPECT_EQ(draw(101, 0), 11 * 20);
    // What moves as a whole is drawn only where it comes in.
    int drawn = 0;
    strokes.whenChanged = [&](const SceneObject*, const Area& area) { drawn += area.Width() * area.Height(); };
    // Both pictures move by the same 5 pixels each time, and the callback must not hear of a
    // single changed pixel.
    for (int shift = 5; shift <= 50; shift += 5) draw(101, shift);
    EXPECT_EQ(drawn, 0);
    draw(101, 0);
    // The strokes have to notice that their bitmap has another size and paint it whole.
    picture = Bitmap(400, 300);
    EXPECT_EQ(draw(101, 0), 400 * 300);
}

}  // namespace
}  // namespace dawn
