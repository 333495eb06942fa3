/*
 * Checks painting by its pixels: first a Brush on small bitmaps, then a ScreenPainter on a small
 * scene with a camera, objects and canvases. Draw(true) gives the finished picture and often
 * serves as the measure, while Draw() gives what can be shown now and lets the rest follow in
 * later calls. Several tests therefore compare Draw() with a sharp picture, or repeat it with
 * pauses until it changes. Scene time moves on through frame.Run, so two draws without it between
 * them show the same moment.
 */
#include <gtest/gtest.h>
#if __has_feature(address_sanitizer)
#include <sanitizer/allocator_interface.h>
#endif

#include <algorithm>
#include <chrono>
#include <thread>

#include "engine/camera/Camera.h"
#include "engine/canvas/Canvas.h"
#include "engine/canvas/GradientTint.h"
#include "engine/canvas/Graphic.h"
#include "engine/canvas/ImageEffect.h"
#include "engine/canvas/Look.h"
#include "engine/frame/Frame.h"
#include "engine/graphics/ParticleSystem.h"
#include "engine/models/SolidModel.h"
#include "engine/models/figures/FigureModel.h"
#include "engine/models/ground/GroundModel.h"
#include "engine/scene/RectTransform.h"
#include "engine/scene/World.h"
#include "player/paint/ScreenPainter.h"

namespace dawn {
namespace {

TEST(Brush, MixesTransparentColorsWithWhatIsThere) {
    Bitmap picture(9, 1, 0xFF0000FF);
    Brush brush(picture);
    // Half of red is rounded up to 0x80, and the blue below keeps the other 0x7F, while the
    // picture stays opaque.
    brush.Fill({0, 0, 9, 1}, Color{1, 0, 0, 0.5f});
    for (uint32_t pixel : picture.pixels) EXPECT_EQ(pixel, 0xFF80007Fu);
    // A clip is given by its edges, not by a width: from 2 up to, but without, 4. That is why
    // pixel 4 keeps its colour below.
    brush.SetClip({2, 0, 4, 1});
    brush.Fill({0, 0, 9, 1}, Color::White());
    EXPECT_EQ(picture.pixels[1], 0xFF80007Fu);
    EXPECT_EQ(picture.pixels[2], 0xFFFFFFFFu);
    EXPECT_EQ(picture.pixels[4], 0xFF80007Fu);

    // Tinted, and partly outside.
    brush.SetClip({0, 0, 9, 1});
    // The picture covers the columns -5 to 14 and the rows -1 to 1, so pixel 8 comes from its
    // column 13. White multiplied by the tint becomes pure green.
    brush.Draw(Bitmap(20, 3, 0xFFFFFFFF), -5, -1, Color{0, 1, 0, 1});
    EXPECT_EQ(picture.pixels[8], 0xFF00FF00u);
}

TEST(Brush, StretchesWithoutMovingColors) {
    Bitmap small(2, 1);
    small.pixels = {0xFFFF0000, 0xFF00FF00};
    Bitmap picture(40, 10, 0xFF000000);
    // Each of the two pixels becomes 20 wide, with its middle at 10 and at 30. Colours may mix
    // only between these middles, so column 8 is still pure red and column 32 already pure green.
    Brush(picture).Draw(small, {0, 0}, {40, 0}, {0, 10});
    EXPECT_EQ(picture.Row(5)[8], 0xFFFF0000u);
    EXPECT_EQ(picture.Row(5)[32], 0xFF00FF00u);
    EXPECT_EQ(small.Resized(4, 4).Row(2)[3], 0xFF00FF00u);
    // Shrinking an even, half transparent picture must not lose anything by rounding.
    EXPECT_EQ(Bitmap(64, 64, 0x80402010).Resized(7, 5).Row(3)[3], 0x80402010u);
}

TEST(Brush, AThinTurnedPictureIsNoPictureOrFits) {
    const Bitmap picture(200, 200, 0xFFFFFFFF);
    for (float thin : {1e-5f, 1e-3f, 0.01f, 0.5f}) {
        Bitmap target(40, 40);
        // The picture is turned: its width runs down from 5 to 35, and its height goes left from
        // column 20 by less than a pixel. For 1e-5 a step of one pixel would pass 20 million of
        // its rows. Column 30 lies well beside it and has to stay empty.
        Brush(target).Draw(picture, {20, 5}, {0, 30}, {-thin, 0});
        EXPECT_EQ(target.Row(20)[30], 0u) << thin;
    }
}

TEST(Brush, RepeatsTheColumnInTheMiddle) {
    Bitmap narrow(3, 2), wide(8, 2);
    narrow.pixels = {0xFFFF0000, 0x80008000, 0xFF0000FF, 0xFF102030, 0xFF405060, 0x40101010};
    for (int y = 0; y < 2; ++y) {
        // The wide picture is what the narrow one should look like with its middle column repeated
        // 5 more times: 3 + 5 = 8 columns, six of them from the middle.
        for (int x = 0; x < 8; ++x) wide.Row(y)[x] = narrow.Row(y)[x == 0 ? 0 : x == 7 ? 2 : 1];
    }
    for (Color tint : {Color::White(), Color{1, 0.5f, 0.2f, 0.6f}}) {
        // The picture starts at x = 1, so these clips show all of it, a piece from within the
        // repeated columns, the left edge in the lower row, and the last repeated column with the
        // right edge. Starting inside the repetition must give the same as starting before it.
        for (const Area& clip : {Area{0, 0, 20, 5}, {3, 0, 5, 5}, {0, 1, 2, 5}, {7, 0, 20, 2}}) {
            Bitmap pictures[4] = {{20, 5, 0xFF336699}, {20, 5, 0xFF336699}, {20, 5, 0xFF336699}, {20, 5, 0xFF336699}};
            Brush repeated(pictures[0]), drawn(pictures[1]), repeatedWider(pictures[2]), drawnWider(pictures[3]);
            for (Brush* brush : {&repeated, &drawn, &repeatedWider, &drawnWider}) brush->SetClip(clip);
            repeated.Draw(narrow, 1, 0, tint, 5);
            drawn.Draw(wide, 1, 0, tint);
            EXPECT_EQ(pictures[0].pixels, pictures[1].pixels);
            // The same at twice the size: 8 columns on 16 pixels and 2 rows on 4.
            repeatedWider.Draw(narrow, {1, 0}, {16, 0}, {0, 4}, tint, 5);
            drawnWider.Draw(wide, {1, 0}, {16, 0}, {0, 4}, tint);
            EXPECT_EQ(pictures[2].pixels, pictures[3].pixels);
        }
    }
}

struct ScreenPainterTest : testing::Test {
    ScreenPainterTest() {
        Application::Get().windowSize = Vector2{300, 600};
        SceneObject& eye = SceneObject::Create("camera");
        eye.SetRotation(Quaternion::Euler({35, 45, 0}));
        // The place is worked out from the rotation, which therefore has to be set first. Going
        // back 80 along its own line of sight keeps the origin in the middle of the picture.
        eye.SetPosition(eye.Rotation() * Vector3{0, 0, -80});
        eye.Add<Camera>().orthographicSize = 20;
    }
    SceneObject& At(Vector3 place) {
        SceneObject& object = SceneObject::Create("thing");
        object.SetPosition(place);
        return object;
    }
    // How much of the picture changes with that object.
    int PixelsOf(SceneObject& object) {
        // Counts the pixels that differ between two sharp pictures, with the object and without
        // it. What something else hides does not count, but a shadow does. The object is active
        // again afterwards, whatever it was before.
        ScreenPainter painter;
        // This has to be a copy, to stay as it is while the same painter draws again.
        const Bitmap with = painter.Draw(true);
        object.SetActive(false);
        const Bitmap& without = painter.Draw(true);
        object.SetActive(true);
        int changed = 0;
        for (size_t i = 0; i < with.pixels.size(); ++i) changed += with.pixels[i] != without.pixels[i];
        return changed;
    }

    // Members are made before the body of the constructor runs, so the world is there when the
    // camera is created. They go in reverse order: the world first, then the frame.
    Frame frame;
    World world;
};

TEST_F(ScreenPainterTest, PeopleWalkBehindAndBeforeBuildings) {
    Sprite face;
    face.glyph = "👷";
    SceneObject& person = At({0, 0, 0});
    person.Add<FigureModel>().picture = &face;
    // Measured while the person stands alone, as the measure for all counts below.
    const int all = PixelsOf(person);
    EXPECT_GT(all, 200);
    struct Case {
        Vector3 place;
        bool isSeen;
    };
    auto expect = [&](std::initializer_list<Case> cases) {
        for (const Case& c : cases) {
            person.SetPosition(c.place);
            const int seen = PixelsOf(person);
            // Between half and three fifths neither answer passes, so a person who is half hidden
            // fails the test both ways.
            EXPECT_TRUE(c.isSeen ? seen > all * 3 / 5 : seen < all / 2)
                << c.place.x << " " << c.place.z << ": " << seen << " of " << all;
        }
    };
    SceneObject& house = At({0, 0, 0});
    house.Add<BuildingModel>().size = {8, 9, 8};
    // The camera looks towards growing x and z, so a larger x + z is further away. The first two
    // stand outside the walls that face the camera, the third behind the far corner.
    expect({{{-5, 0, 3}, true}, {{3, 0, -5}, true}, {{5.5f, 0, 5.5f}, false}});
    Destroy(&house);

    // A long wall hides those behind each of its ends, and nobody before it.
    At({0, 0, 6}).Add<PropModel>([](PropModel& prop) {
        prop.shape = PropShape::Wall;
        prop.size = {14, 5, 1};
    });
    // One depth for the whole wall would not do. Its middle has x + z = 6, but the person at (5,
    // 5) with 10 stands before it, and the one at (-5, 7) with 2 stands behind it.
    expect({{{-5, 0, 5}, true}, {{5, 0, 5}, true}, {{-5, 0, 7}, false}, {{5, 0, 7}, false}});
}

TEST_F(ScreenPainterTest, WhatPassesAnEyeWithPerspectiveIsCutThere) {
    Camera& camera = *Camera::All()[0];
    camera.isOrthographic = false;
    camera.Owner().SetPosition({0, 2, 0});
    camera.Owner().SetRotation({});
    At({}).Add<GroundModel>();
    SceneObject& passing = At({});
    passing.Add<BuildingModel>().size = {12, 9, 12};
    // The driver and the dust are children of the building, so they are carried past the eye with
    // it.
    SceneObject& driver = SceneObject::Create("driver", &passing);
    driver.Add<FigureModel>();
    SceneObject& dust = SceneObject::Create("dust", &passing);
    dust.Add<ParticleSystem>([](ParticleSystem& cloud) {
        cloud.rate = 100;
        cloud.size = {8, 8};
    });
    // Time has to pass first, or the cloud would have no particles to draw.
    frame.Run(0.5);
    ScreenPainter painter;
    // Whatever its distance, it takes no more memory than a few screens.
    for (float ahead = 14; ahead > -14; ahead -= 0.9f) {
        passing.SetPosition({1, 0, ahead});
        // Nothing is compared on the way, not even where the eye is within the building: each of
        // these pictures just has to be finished.
        painter.Draw(true);
    }
    passing.SetPosition({1, 0, 20});
    EXPECT_GT(PixelsOf(passing), 1000);
    passing.SetPosition({1, 0, -20});
    // Behind the eye not a single pixel may change.
    EXPECT_EQ(PixelsOf(passing), 0);
}

TEST_F(ScreenPainterTest, TheFirstPictureWaitsForNothing) {
    At({}).Add<GroundModel>();
    SceneObject& eye = Camera::All()[0]->Owner();
    eye.SetPosition(eye.Position() * 3);
    ScreenPainter painter;
    // No sharp picture is asked for, and nothing was drawn before: even so the first call gives
    // one as wide as the window.
    EXPECT_EQ(painter.Draw().width, 300);
}

TEST_F(ScreenPainterTest, FiguresMoveInTheWorldAndOnScreens) {
    Skeleton body;
    body.clips = {{{.name = "Wave", .seconds = 1, .loop = true}}};
    body.clips[0].keys.resize(2);
    // The second key lies at half a second, which is how far the test lets time run. The pose is
    // then the one furthest from the first key.
    body.clips[0].keys[1] = {0.5f, {}};
    body.clips[0].keys[1].pose.parts[Pose::RightArm] = {160, 40, 0};
    FigureLook look;
    look.skeleton = &body;
    Sprite lock;
    lock.glyph = "🔒";

    FigureModel& person = At({}).Add<FigureModel>();
    person.picture = &look;
    SkeletalAnimation& told = person.Play("Wave", true);
    Canvas& canvas = Canvas::Create("pictures");
    auto show = [&](Sprite& sprite, float x) -> SkeletalAnimation& {
        SceneObject& object = SceneObject::Create("picture", &canvas.Owner());
        object.MakeRect().sizeDelta = {200, 300};
        object.Rect()->anchoredPosition = {x, 500};
        object.Add<Image>().sprite = &sprite;
        SkeletalAnimation& animation = object.Add<SkeletalAnimation>();
        animation.skeleton = &body;
        return animation;
    };
    body.clips[0].keys[1].pose.parts[Pose::Turn] = {0, 0, 30};  // what is no figure leans as a whole
    // The three are a figure in the world, a figure on a canvas and a plain sign on a canvas. Each
    // is cleared after its turn, so that a later difference comes from the one being tested.
    for (SkeletalAnimation* animation : {&told, &show(look, -200), &show(lock, 200)}) {
        ScreenPainter painter;
        animation->Play("Wave", true);
        const Bitmap before = painter.Draw(true);
        EXPECT_EQ(painter.Draw(true).pixels, before.pixels) << "time stands still";
        frame.Run(0.5);
        EXPECT_NE(painter.Draw(true).pixels, before.pixels);
        animation->Clear();
    }
}

TEST_F(ScreenPainterTest, RingsFillClockwiseFromTheTop) {
    Sprite disc;
    disc.shape = SpriteShape::Circle;
    SceneObject& object = SceneObject::Create("ring", &Canvas::Create("rings").Owner());
    object.MakeRect().sizeDelta = {600, 600};
    Image& ring = object.Add<Image>();
    ring.sprite = &disc;
    ring.way = FillWay::Around;
    // The ring is 600 * 300 / 1080 = 167 pixels wide, with a radius of 83. A point 40 off both
    // ways is 57 from the middle, well inside. Rows count downwards, so the upper ones have the
    // smaller number.
    const int right = 150 + 40, left = 150 - 40, upper = 300 - 40, lower = 300 + 40;
    ScreenPainter painter;
    ring.fill = 0;
    const Bitmap empty = painter.Draw(true);
    // Each call draws anew with the present fill, and compares with the picture in which nothing
    // was filled.
    const auto isFilled = [&](int x, int y) {
        return painter.Draw(true).Row(y)[x] != empty.pixels[static_cast<size_t>(y * empty.width + x)];
    };
    ring.fill = 0.25f;
    EXPECT_TRUE(isFilled(right, upper));
    EXPECT_FALSE(isFilled(right, lower));
    // Three quarters, clockwise from the top, leave out just the upper left one.
    ring.fill = 0.75f;
    EXPECT_TRUE(isFilled(left, lower));
    EXPECT_FALSE(isFilled(left, upper));
}

TEST_F(ScreenPainterTest, APictureCanBeGreyOrStandSideBySide) {
    Sprite disc;
    disc.shape = SpriteShape::Circle;
    disc.color = Color::Hex(0xE02010);
    disc.size = {200, 200};
    SceneObject& object = SceneObject::Create("disc", &Canvas::Create("discs").Owner());
    object.MakeRect().sizeDelta = {600, 600};
    object.Add<Image>().sprite = &disc;
    ImageEffect& effect = object.Add<ImageEffect>();
    ScreenPainter painter;
    // So many of the tiles' widths from the middle, to the right and down.
    const auto isRed = [&painter](float tiles) {
        // A tile is 200 * 300 / 1080 = 56 pixels wide. For 0.5 this goes 28 to the right and 28
        // down, for 1 to the middle of the next disc on the diagonal.
        const int away = RoundToInt(tiles * 200 * 300 / 1080);
        const uint32_t pixel = painter.Draw(true).Row(300 + away)[150 + away];
        // The disc's red is far above its blue, 0xE0 against 0x10. In grey the two come together,
        // and the margin of 60 is missed.
        return (pixel >> 16 & 255) > (pixel & 255) + 60;
    };
    EXPECT_TRUE(isRed(0) && isRed(0.5f)) << "one large disc";
    effect.mode = ImageEffectMode::Grey;
    EXPECT_FALSE(isRed(0));
    effect.mode = ImageEffectMode::Tiles;
    EXPECT_TRUE(isRed(0) && isRed(1));
    // The point is 39 pixels from the middles of the four nearest discs, which have a radius of
    // 28. In the one large disc, with 83, it was still red.
    EXPECT_FALSE(isRed(0.5f)) << "between four";
    effect.mode = ImageEffectMode::Outline;
    const Bitmap seen = painter.Draw(true);
    // Walks to the right from the middle, over the red and over the softened pixels at its edge
    // that are still reddish. The first pixel after them has to be the outline.
    const uint32_t *middle = seen.Row(300) + 150, *edge = middle;
    while (*edge == *middle || (*edge >> 16 & 255) > (*edge & 255) + 20) ++edge;
    EXPECT_EQ(*edge & 0xFFFFFF, 0xFFFFFFu) << "white follows the red";
}

TEST_F(ScreenPainterTest, ColorsRunOverPicturesAndLettersAlike) {
    Look white;
    // With a plain white surface, no border and no round corners, the colours seen are those of
    // the gradient.
    white.top = white.bottom = Color::White();
    white.borderWidth = white.radius = 0;
    SceneObject& canvas = Canvas::Create("colours").Owner();
    SceneObject& surface = SceneObject::Create("surface", &canvas);
    surface.MakeRect().sizeDelta = {600, 600};
    surface.Add<Image>().look = &white;
    SceneObject& text = SceneObject::Create("text", &canvas);
    text.MakeRect().sizeDelta = {1000, 600};
    text.MakeRect().anchoredPosition = {0, 700};
    text.Add<Label>([](Label& label) {
        label.size = 600;
        label.SetText("I");
    });
    for (SceneObject* object : {&surface, &text}) {
        object->Add<GradientTint>([](GradientTint& tint) {
            tint.gradient.keys = {{.time = 0, .color = Color::Hex(0xFF0000)},
                                  {.time = 1, .color = Color::Hex(0x0000FF)}};
        });
    }
    ScreenPainter painter;
    const Bitmap picture = painter.Draw(true);
    const auto isRed = [&picture](int y) {
        const uint32_t pixel = picture.Row(y)[150];
        return (pixel >> 16 & 255) > (pixel & 255);
    };
    // The text is 700 higher on the canvas, which is 700 * 300 / 1080 = 194 pixels here.
    const int middle = 300, above = 300 - 194;
    // The gradient starts at the bottom with red and ends at the top with blue, so the larger row
    // has to be the red one.
    EXPECT_TRUE(isRed(middle + 60));
    EXPECT_FALSE(isRed(middle - 60));
    EXPECT_TRUE(isRed(above + 40));
    EXPECT_FALSE(isRed(above - 30));
}

TEST_F(ScreenPainterTest, DrawsTheSameToTheByte) {
    At({}).Add<GroundModel>();
    At({2, 0, 1}).Add<BuildingModel>().shape = BuildingShape::Hospital;
    Canvas& canvas = Canvas::Create("texts");
    SceneObject& text = SceneObject::Create("text", &canvas.Owner());
    text.MakeRect().sizeDelta = {900, 200};
    text.Add<Label>().SetText("Dawn · Рассвет 💧");
    // Makes sure that the text is seen at all: without it two equal pictures would say nothing
    // about letters.
    EXPECT_GT(PixelsOf(text), 300);
    const Bitmap first = ScreenPainter().Draw(true);
    // Both pictures come from painters of their own, so nothing kept from an earlier picture can
    // make them equal.
    EXPECT_EQ(ScreenPainter().Draw(true).pixels, first.pixels);
}

TEST_F(ScreenPainterTest, LargeCloudsDriftInFewSteps) {
    At({}).Add<ParticleSystem>([](ParticleSystem& cloud) {
        cloud.shape = EmitterShape::Box;
        cloud.lifetime = {18, 28};
        cloud.speed = {0.1f, 0.3f};
        cloud.size = {6, 13};
        cloud.color = Color::White().WithAlpha(0.25f);
    });
    frame.Run(1);
    ScreenPainter painter;
    // The first picture is drawn before the counting, as it is new as a whole.
    painter.Draw();
    int steps = 0;
    for (int i = 0; i < 60; ++i) {
        frame.Run(1.0 / 60);
        painter.Draw();
        // Counts the pictures in which anything changed. Of 60 within a second it must be 2 to 9:
        // the cloud moves, but not with each picture.
        steps += !painter.Changed().empty();
    }
    EXPECT_GT(steps, 1);
    EXPECT_LT(steps, 10);
}

TEST_F(ScreenPainterTest, LampsStayLitWhileTheZoomChanges) {
    At({}).Add<BuildingModel>([](BuildingModel& house) { house.own.colors.Set("_TintColor", Color::Hex(0x303048)); });
    ScreenPainter painter;
    auto countLit = [](const Bitmap& picture) {
        // The hour has a red of 0x30, which is 48. What is merely multiplied by it stays far below
        // 170, so such bright pixels come from the lamps.
        return std::ranges::count_if(picture.pixels, [](uint32_t pixel) { return (pixel >> 16 & 255) > 170; });
    };
    const auto lit = countLit(painter.Draw(true));
    EXPECT_GT(lit, 100);
    Camera::All()[0]->orthographicSize *= 0.97f;
    // The zoom has just changed by 3 percent and the picture is not asked to be sharp. Half of the
    // lit pixels is enough, as stretching softens small windows.
    EXPECT_GT(countLit(painter.Draw()), lit / 2);
}

TEST_F(ScreenPainterTest, LampsLightUpTheGroundOnlyInTheDark) {
    At({}).Add<GroundModel>([](GroundModel& ground) { ground.size = {60, 60}; });
    auto& house = At({}).Add<BuildingModel>();
    ScreenPainter painter;
    const auto pixelsThatShine = [&](Color hour) {
        house.own.colors.Set("_TintColor", hour);
        house.own.numbers.Set("_Glow", 0);
        // Copied, since the painter goes on to draw the lit one. The hour is the same in both, so
        // the glow alone makes the difference.
        const Bitmap dark = painter.Draw(true);
        house.own.numbers.Set("_Glow", 1);
        const Bitmap& lit = painter.Draw(true);
        int shining = 0;
        for (size_t i = 0; i < lit.pixels.size(); ++i) shining += lit.pixels[i] != dark.pixels[i];
        return shining;
    };
    const int windows = pixelsThatShine(Color::White());
    EXPECT_GT(windows, 100);
    // By day the light shows in the windows. In the dark more than twice as many pixels change, as
    // the ground around is lit too.
    EXPECT_GT(pixelsThatShine(Color::Hex(0x303048)), windows * 2);
}

TEST_F(ScreenPainterTest, EverythingStaysInItsPlaceWhileTheZoomChanges) {
    At({2, 0, 1}).Add<BuildingModel>().shape = BuildingShape::Hospital;
    At({-9, 0, 3}).Add<BuildingModel>().shape = BuildingShape::Tanks;
    const auto difference = [](const Bitmap& a, const Bitmap& b, int shift) {
        int64_t sum = 0;
        // The shift counts pixels in one long row: 3 is sideways, 3 * width is three rows down.
        // The bounds keep i + shift inside the picture: for -3 it starts at 3, for 900 it ends 900
        // earlier.
        for (int i = std::max(0, -shift); i < static_cast<int>(a.pixels.size()) - std::max(0, shift); ++i) {
            const auto green = [i](const Bitmap& picture, int by) {
                return static_cast<int>(picture.pixels[static_cast<size_t>(i + by)] >> 8 & 255);
            };
            sum += std::abs(green(a, 0) - green(b, shift));
        }
        return sum;
    };
    for (float size : {10.0f, 18.0f, 23.0f, 37.0f, 70.0f}) {
        // A new painter for each size, so that the picture to be stretched was drawn at 20. The
        // sizes go from half of that to three and a half times as much.
        ScreenPainter painter;
        Camera::All()[0]->orthographicSize = 20;
        painter.Draw(true);
        Camera::All()[0]->orthographicSize = size;
        const Bitmap passing = painter.Draw(), sharp = ScreenPainter().Draw(true);
        for (int shift : {-3, 3, -3 * sharp.width, 3 * sharp.width}) {
            // If things were out of place, a shifted picture would fit better. Without a shift
            // more pixels are summed up, so the comparison is not made easier for it.
            EXPECT_LT(difference(passing, sharp, 0), difference(passing, sharp, shift)) << size << " " << shift;
        }
    }
    // It slides there, too: on the way most of the last picture stays.
    SceneObject& eye = Camera::All()[0]->Owner();
    for (const float grows : {0.95f, 1.05f}) {
        eye.SetPosition(eye.Rotation() * Vector3{-6, -4, -80});
        Camera::All()[0]->orthographicSize = 20;
        ScreenPainter painter;
        painter.Draw(true);
        for (int step = 0; step < 12; ++step) {
            // The eye drifts across its own line of sight, from (-6, -4) to (3.6, 3.2) in twelve
            // steps, while the size goes from 20 to about 10.8 or 35.9. The painter stays the
            // same, so small errors would add up from picture to picture.
            eye.SetPosition(eye.Position() + eye.Rotation() * Vector3{0.8f, 0.6f, 0});
            Camera::All()[0]->orthographicSize *= grows;
            const Bitmap passing = painter.Draw(), sharp = ScreenPainter().Draw(true);
            for (int shift : {-3, 3, -3 * sharp.width, 3 * sharp.width}) {
                EXPECT_LT(difference(passing, sharp, 0), difference(passing, sharp, shift)) << grows << " " << step;
            }
        }
    }
}

TEST_F(ScreenPainterTest, WhatIsDrawnInPassingBecomesAsSharpAsItCan) {
    At({}).Add<GroundModel>();
    SceneObject& house = At({2, 0, 1});
    house.Add<BuildingModel>().shape = BuildingShape::Hospital;
    const Bitmap sharp = ScreenPainter().Draw(true);
    ScreenPainter painter;
    const auto end = std::chrono::steady_clock::now() + std::chrono::seconds(30);
    while (painter.Draw().pixels != sharp.pixels && std::chrono::steady_clock::now() < end) {
        // The sharp parts are drawn beside the game, so the loop has to give them time. If they do
        // not come within 30 seconds, the comparison after it fails.
        std::this_thread::sleep_for(std::chrono::milliseconds(5));
    }
    EXPECT_EQ(painter.Draw().pixels, sharp.pixels);

    // What changes keeps its old look until the new one is there.
    house.Get<BuildingModel>()->tier = 4;
    EXPECT_EQ(painter.Draw().pixels, sharp.pixels);
}

TEST_F(ScreenPainterTest, GroundThatWasSeenIsThereAtOnce) {
    GroundPlan plan;
    for (float x = -40; x <= 40; x += 10) plan.roads.push_back({.points = {{x, -60}, {x, 60}}, .width = 4});
    At({}).Add<GroundModel>().SetPlan(plan);
    ScreenPainter painter;
    Camera& camera = *Camera::All()[0];
    const Bitmap sharp = painter.Draw(true);
    // The ground is drawn in another size in between, so that the painter has to come back to the
    // one it had before.
    camera.orthographicSize = 8;
    painter.Draw(true);
    camera.orthographicSize = 20;
    const auto green = [](uint32_t pixel) { return static_cast<int64_t>(pixel >> 8 & 255); };
    int64_t sum = 0, wrong = 0, contrast = 0;
    for (uint32_t pixel : sharp.pixels) sum += green(pixel);
    const int64_t mean = sum / static_cast<int64_t>(sharp.pixels.size());
    const Bitmap& passing = painter.Draw();
    for (size_t i = 0; i < sharp.pixels.size(); ++i) {
        wrong += std::abs(green(passing.pixels[i]) - green(sharp.pixels[i]));
        // This is how far a picture of one even colour, the mean, would be from the sharp one.
        // Being wrong by less than half of it takes roads in their places.
        contrast += std::abs(mean - green(sharp.pixels[i]));
    }
    EXPECT_LT(wrong, contrast / 2) << "one sees where the roads are";
}

#if __has_feature(address_sanitizer)
TEST_F(ScreenPainterTest, WhatWasSeenInManySizesTakesLittleMemory) {
    At({}).Add<BuildingModel>().size = {32, 0.5f, 0.5f};  // there is little to draw in its large picture
    ScreenPainter painter;
    painter.Draw(true);
    // Measured after the first picture, so that what the painter needs anyway is not counted.
    const size_t before = __sanitizer_get_current_allocated_bytes();
    for (int i = 0; i < 7; ++i) {  // of 9 MB each
        Camera::All()[0]->orthographicSize = 8 + static_cast<float>(i) * 0.05f;
        painter.Draw(true);
    }
    for (int i = 0; i < 40; ++i) painter.Draw();
    // Seven pictures of 9 MB make 63, so keeping them all would be over the limit of 50. The 40
    // pictures before this give the painter the occasion to let go of old ones.
    EXPECT_LT(__sanitizer_get_current_allocated_bytes() - before, size_t{50} << 20);
}
#endif

TEST_F(ScreenPainterTest, ACoverStaysUntilTheWorldBehindItIsDrawn) {
    At({}).Add<GroundModel>();
    Look plain;
    plain.radius = 0;
    Canvas& cover = Canvas::Create("cover");
    cover.Owner().Add<Image>().look = &plain;
    ScreenPainter painter;
    const Bitmap covered = painter.Draw();
    cover.Owner().SetActive(false);
    int putOff = 0;
    // As long as the picture is the same as the covered one, the cover is still shown, although
    // its object is no longer active. After 100 rounds the test gives up.
    while (painter.Draw().pixels == covered.pixels) {
        ASSERT_LT(++putOff, 100);
        std::this_thread::sleep_for(std::chrono::milliseconds(5));
    }
    // At least one picture has to be put off, or the test would not have seen any waiting.
    EXPECT_GT(putOff, 0);
    const auto countBare = [](const Bitmap& picture) {
        return std::ranges::count(picture.pixels, ToPixel(Color::Hex(0x8A7350)));
    };
    // The first picture after the cover may have at most 999 more pixels of exactly this colour,
    // out of 180000: ground in one flat colour would have far more.
    EXPECT_LT(countBare(painter.Draw()), countBare(covered) + 1000);
}

TEST_F(ScreenPainterTest, AWindowHasTheWorldBehindItInEachSize) {
    At({}).Add<GroundModel>();
    Look city;
    city.radius = 0;
    city.details = LookDetails::City;
    ScreenPainter painter;
    painter.Draw(true);
    Canvas::Create("window").Owner().Add<Image>().look = &city;
    // The window gets smaller, then wider than high, then small again, with the same painter
    // throughout.
    for (const Vector2 size : {Vector2{300, 600}, {280, 500}, {500, 400}, {200, 300}}) {
        Application::Get().windowSize = size;
        frame.Run(0.02);
        // The first picture after a change of size is not judged, but the second one is.
        painter.Draw();
        const Bitmap& picture = painter.Draw();
        const auto black = std::ranges::count_if(picture.pixels, [](uint32_t pixel) {
            return (pixel & 0xFF) < 8 && (pixel >> 8 & 0xFF) < 8 && (pixel >> 16 & 0xFF) < 8;
        });
        // Where there is no world behind the window the pixels would be black. Some dark ones are
        // allowed, up to a tenth of the picture.
        EXPECT_LT(black, std::ssize(picture.pixels) / 10) << size.x;
    }
}

// A window that opens over a world that has just come shows it out of focus, and some time later what has come since.
TEST_F(ScreenPainterTest, AWindowShowsAgainWhatLiesBehindIt) {
    At({}).Add<GroundModel>();
    Look city;
    city.radius = 0;
    Canvas& window = Canvas::Create("window");
    window.Owner().Add<Image>().look = &city;
    ScreenPainter painter;
    painter.Draw();
    window.Owner().SetActive(false);
    // Taken before the sharp picture is drawn, so that the time this takes is part of what is
    // measured below.
    const auto came = std::chrono::steady_clock::now();
    painter.Draw(true);
    // The details are set while the window is closed, so it opens with the world behind it already
    // drawn.
    city.details = LookDetails::City;
    window.Owner().SetActive(true);
    const Bitmap before = painter.Draw();
    At({}).Add<BuildingModel>().tier = 4;
    const bool isSame = painter.Draw().pixels == before.pixels;
    // A busy machine may have taken so long that it is time for what has come.
    EXPECT_TRUE(isSame || std::chrono::steady_clock::now() - came > std::chrono::milliseconds(700));
    // The building stands there already, and has to show at some time without anything else being
    // changed: the test waits for up to 400 pauses.
    for (int i = 0; painter.Draw().pixels == before.pixels; ++i) {
        ASSERT_LT(i, 400);
        std::this_thread::sleep_for(std::chrono::milliseconds(10));
    }
}

}  // namespace
}  // namespace dawn
