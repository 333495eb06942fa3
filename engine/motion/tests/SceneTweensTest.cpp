/*
 * Checks the tweens that move, turn and scale scene objects, and the Path that movement can
 * follow. The fixture's Play makes a tween linear, so the expected places can be worked out by
 * hand, and leaves it running after the given number of frames of a tenth of a second. Tests that
 * stop half way renew the lifetime to get rid of what still runs.
 */
#include "engine/motion/SceneTweens.h"

#include <gtest/gtest.h>

#include "engine/scene/World.h"

namespace dawn {
namespace {

void ExpectNear(Vector3 a, Vector3 b, float tolerance = 1e-3f) {
    EXPECT_NEAR(Distance(a, b), 0, tolerance)
        << a.x << " " << a.y << " " << a.z << " is not " << b.x << " " << b.y << " " << b.z;
}

struct SceneTweensTest : testing::Test {
    Frame frame;
    World world;
    Lifetime life;
    SceneObject& parent = SceneObject::Create("parent");
    SceneObject& object = SceneObject::Create("object", &parent);

    void Play(Tween tween, int frames = 10) {
        tween.SetEase(Ease::Linear).Play(life);
        frame.Run(0);
        for (int i = 0; i < frames; ++i) frame.Run(0.1);
    }
};

TEST_F(SceneTweensTest, MovesTurnsAndGrows) {
    parent.SetPosition({0, 0, 5});
    // MoveTo works in world space: half way from (0, 0, 5) to (2, 0, 0). MoveLocalTo below counts
    // from the parent, which adds 5 to z.
    Play(MoveTo(&object, {2, 0, 0}, 1), 5);
    ExpectNear(object.Position(), {1, 0, 2.5f});
    life.Renew();
    Play(MoveLocalTo(&object, {1, 2, 3}, 1));
    ExpectNear(object.Position(), {1, 2, 8});
    Play(ScaleTo(&object, 3, 1), 5);
    ExpectNear(object.LocalScale(), {2, 2, 2});

    object.SetLocalRotation(Quaternion::Euler({0, 350, 0}));
    // RotateLocalTo takes the shorter way, 40 degrees from 350 to 30, so half of it ends at 10.
    Play(RotateLocalTo(&object, {0, 30, 0}, 1), 5);
    ExpectNear(object.Forward(), Quaternion::Euler({0, 10, 0}) * Vector3{0, 0, 1});
    life.Renew();
    object.SetLocalRotation({});
    // SpinLocalTo goes the whole way round instead; half of 360 degrees leaves the object looking
    // back.
    Play(SpinLocalTo(&object, {0, 360, 0}, 1), 5);
    ExpectNear(object.Forward(), {0, 0, -1});
    life.Renew();
    object.SetLocalRotation(Quaternion::Euler({0, 90, 0}));
    // Two incremental loops of 90 degrees add up to half a turn. The scale tween from above has
    // run on to 3 meanwhile, so the expected axis is multiplied by the scale.
    Play(SpinLocalBy(&object, {0, 0, 90}, 1).SetLoops(2, LoopMode::Incremental), 20);
    ExpectNear(object.ToWorld({1, 0, 0}) - object.Position(), Vector3{0, 0, 1} * object.LocalScale().x);
}

TEST_F(SceneTweensTest, FollowsASmoothPathAndLooksAhead) {
    Play(MoveThrough(&object, {{1, 1, 0}, {2, 0, 0}}, 1, 0.01f), 5);
    ExpectNear(object.Position(), {1, 1, 0});
    EXPECT_GT(object.Forward().x, 0.95f);
    // An empty tween moves nothing; this just runs ten more frames for the path to finish.
    Play(Tween());
    EXPECT_EQ(object.Position(), (Vector3{2, 0, 0}));
}

TEST_F(SceneTweensTest, EndsWithItsObject) {
    bool ended = false;
    Play(RectTo(&object, &RectTransform::anchoredPosition, {10, 0}, 1).OnEnded([&] { ended = true; }), 5);
    EXPECT_NEAR(object.Rect()->anchoredPosition.x, 5, 1e-3f);
    Destroy(&object);
    frame.Run(0.1);
    EXPECT_TRUE(ended);
}

TEST(Path, IsWalkedByDistance) {
    const Path corner({{0, 0, 0}, {3, 0, 0}, {3, 0, 4}});
    EXPECT_EQ(corner.Length(), 7);
    // The path is 3 + 4 = 7 long. Loop takes 9 to 2 and -1 to 6; Reverse mirrors 9 to 14 - 9 = 5,
    // and 15 has come back to the start and stands at 1.
    struct Case {
        float distance;
        PathEnd end;
        Vector3 point;
    } cases[] = {
        {-1, PathEnd::Stop, {0, 0, 0}},    {5, PathEnd::Stop, {3, 0, 2}},    {9, PathEnd::Stop, {3, 0, 4}},
        {9, PathEnd::Loop, {2, 0, 0}},     {-1, PathEnd::Loop, {3, 0, 3}},   {9, PathEnd::Reverse, {3, 0, 2}},
        {15, PathEnd::Reverse, {1, 0, 0}}, {3, PathEnd::Reverse, {3, 0, 0}},
    };
    for (const Case& c : cases) ExpectNear(corner.PointAt(c.distance, c.end), c.point, 1e-5f);
    ExpectNear(corner.RotationAt(5) * Vector3{0, 0, 1}, {0, 0, 1});
    ExpectNear(corner.DirectionAt(1), {1, 0, 0});

    const Path curve = BezierPath{{{0, 0, 0}, {0, 0, 1}, {1, 0, 2}, {2, 0, 2}}}.ToPath();
    // A Bezier curve leaves along the line to its second point and arrives along the line from its
    // third.
    ExpectNear(curve.DirectionAt(0), {0, 0, 1}, 0.06f);
    ExpectNear(curve.DirectionAt(curve.Length()), {1, 0, 0}, 0.06f);
    EXPECT_EQ(curve.PointAt(99), (Vector3{2, 0, 2}));
    // A path without points answers with the origin.
    EXPECT_EQ(Path().PointAt(3), Vector3{});
}

}  // namespace
}  // namespace dawn
