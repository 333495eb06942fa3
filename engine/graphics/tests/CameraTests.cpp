/*
 * Checks that a camera's ways between world, viewport, screen and ground agree. Each test gets a
 * new frame, world and camera.
 */
#include "engine/graphics/Camera.h"

#include <gtest/gtest.h>

#include "engine/frame/Frame.h"
#include "engine/scene/World.h"

namespace dawn {
namespace {

class CameraTest : public testing::Test {
protected:
    Frame frame;
    World world;
    // Declared last, for members are made in order: the world is there before an object is
    // created.
    Camera& camera = SceneObject::Create("camera").Add<Camera>();
};

void ExpectNear(Vector3 a, Vector3 b) { EXPECT_LT(Distance(a, b), 0.01f) << a.x << " " << a.y << " " << a.z; }

TEST_F(CameraTest, FindsTheGroundUnderWhatItShows) {
    for (bool isOrthographic : {true, false}) {
        camera.isOrthographic = isOrthographic;
        camera.Owner().SetPosition({-30, 40, -30});
        camera.Owner().SetRotation(Quaternion::Euler({40, 45, 0}));
        const Vector3 place{3, 0, -2};
        const Vector3 seen = camera.ToScreen(place);
        EXPECT_GT(seen.z, 0);
        // Without a hit the origin stands in, which is more than 3 away from the place and so
        // fails.
        ExpectNear(camera.GroundUnder(seen.XY()).value_or(Vector3{}), place);
    }
}

TEST_F(CameraTest, SeesNoGroundAboveTheHorizon) {
    camera.isOrthographic = false;
    camera.Owner().SetPosition({0, 2, 0});
    EXPECT_FALSE(camera.GroundUnder({540, 1098}));
    EXPECT_FALSE(camera.GroundUnder({540, 2000}));
    EXPECT_TRUE(camera.GroundUnder({540, 100}));
}

TEST_F(CameraTest, ShowsItsHeightOnTheWholeScreen) {
    camera.orthographicSize = 5;
    // orthographicSize is half the height shown: 5 above the middle is the upper edge.
    ExpectNear(camera.ToViewport({0, 5, 1}), {0.5f, 1, 1});
    ExpectNear(camera.ToScreen({0, -5, 1}), {540, 0, 1});
}

}  // namespace
}  // namespace dawn
