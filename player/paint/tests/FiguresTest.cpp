/*
 * Builds small bodies out of balls, limbs, boxes and turned outlines, has DrawFigure draw them,
 * and asks At what shows at chosen places in space. At projects a place with the same view that
 * drew the picture, so the two must agree. Many places lie just inside or just outside an edge, so
 * that a wrong size, or a wrong choice of what is nearer, changes a letter.
 */
#include "player/paint/Figures.h"

#include <gtest/gtest.h>

namespace dawn {
namespace {

constexpr Color Red{1, 0, 0, 1}, Green{0, 1, 0, 1};
// Above looks straight down: x still runs to the right, z runs up the picture, and the y of a
// place makes no difference to where it shows.
const View Level{{1, 0, 0}, {0, 1, 0}, {0, 0, 1}, 100}, Above{{1, 0, 0}, {0, 0, 1}, {0, -1, 0}, 100};

// 'r' and 'g' for what is seen there, '-' for nothing.
char At(const SolidPicture& picture, const View& view, Vector3 place) {
    const Vector2 at = view.Project(place);
    // The picture has its corner at bodyX and bodyY, and a place beside it counts as nothing.
    const int x = FloorToInt(at.x) - picture.bodyX, y = FloorToInt(at.y) - picture.bodyY;
    if (x < 0 || y < 0 || x >= picture.body.width || y >= picture.body.height) return '-';
    const uint32_t pixel = picture.body.Row(y)[x];
    return pixel >> 24 < 128 ? '-' : (pixel >> 16 & 255) > (pixel >> 8 & 255) ? 'r' : 'g';
}

TEST(Figures, LookLikeTheirParts) {
    struct Case {
        const char* what;
        std::function<void(BodyParts&)> build;
        View view;
        std::vector<std::pair<Vector3, char>> seen;
    };
    constexpr Vector3 Middle{0, 1, 0};
    // The ball's last place is 0.16 off both ways, thus 0.23 from the middle: a square would show
    // there, a ball of 0.2 does not.
    const Case cases[] = {
        {"a ball is round",
         [=](BodyParts& parts) { parts.AddBall(Middle, {0.2f, 0.2f, 0.2f}, Red); },
         Level,
         {{{0, 1, 0}, 'r'}, {{0.18f, 1, 0}, 'r'}, {{0.22f, 1, 0}, '-'}, {{0.16f, 1.16f, 0}, '-'}}},
        {"what is near hides what is far",
         [=](BodyParts& parts) {
             // The near ball is added first, so the order of adding must not decide what hides
             // what.
             parts.AddBall({0, 1, -1}, {0.1f, 0.1f, 0.1f}, Green);
             parts.AddBall(Middle, {0.2f, 0.2f, 0.2f}, Red);
         },
         Level,
         {{{0, 1, 0}, 'g'}, {{0.15f, 1, 0}, 'r'}}},
        {"a limb gets thicker",
         [=](BodyParts& parts) { parts.AddLimb({0, 0.5f, 0}, {0, 1.5f, 0}, 0.1f, 0.3f, Red); },
         Level,
         {{{0, 1, 0}, 'r'}, {{0.24f, 1.4f, 0}, 'r'}, {{0.24f, 0.7f, 0}, '-'}, {{0, 1.78f, 0}, 'r'}}},
        {"one may look along a limb",
         [=](BodyParts& parts) { parts.AddLimb({0, 1, 1}, {0, 1, -1}, 0.2f, 0.1f, Red); },
         Level,
         {{{0.18f, 1, 0}, 'r'}, {{0.22f, 1, 0}, '-'}}},
        {"a turned box reaches to its corners",
         [=](BodyParts& parts) {
             parts.Place(Middle, Quaternion::Euler({0, 0, 45}));
             // Half a side is 0.2 and half a diagonal 0.28: turned by 45 degrees the box covers
             // 0.26 to the right, but no longer the place of its old corner.
             parts.AddBox({}, {0.4f, 0.4f, 0.4f}, Red);
         },
         Level,
         {{{0.26f, 1, 0}, 'r'}, {{0.2f, 1.2f, 0}, '-'}}},
        {"through a brim one sees the head",
         [=](BodyParts& parts) {
             parts.AddBall(Middle, {0.3f, 0.1f, 0.3f}, Green);
             constexpr Vector2 brim[] = {{0.4f, 0}, {0.2f, 0}};
             parts.AddTurned({0, 1.2f, 0}, brim, Red);
         },
         Above,
         {{{0, 1, 0}, 'g'}, {{0.3f, 1, 0}, 'r'}, {{0.42f, 1, 0}, '-'}}},
        {"one looks into an open cup, and not through its walls",
         [=](BodyParts& parts) {
             // At 0.25 from the axis the inside is 0.28 high and the outside 0.2, so from above
             // red is nearer. Neither outline comes closer to the axis than 0.18, which leaves the
             // middle open.
             constexpr Vector2 outside[] = {{0.2f, 0}, {0.3f, 0.4f}}, inside[] = {{0.28f, 0.4f}, {0.18f, 0}};
             parts.AddTurned({0, 1, 0}, outside, Green);
             parts.AddTurned({0, 1, 0}, inside, Red);
         },
         Above,
         {{{0.25f, 1, 0}, 'r'}, {{0, 1, 0}, '-'}}},
    };
    for (const Case& one : cases) {
        BodyParts parts;
        one.build(parts);
        const SolidPicture picture = DrawFigure(parts.all, 0, one.view);
        for (const auto& [place, expected] : one.seen)
            EXPECT_EQ(At(picture, one.view, place), expected) << one.what << ", at " << place.x << ", " << place.y;
    }
}

}  // namespace
}  // namespace dawn
