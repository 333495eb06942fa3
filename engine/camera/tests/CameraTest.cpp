/*
 * Checks the projection of a camera and the taps that go through it, with a frame, a world and
 * input at work. The fixture sets a camera 40 up that looks down at the origin; the tests go from
 * pixel to ground and back, then tap the middle of the window.
 */
#include "engine/camera/Camera.h"

#include <gtest/gtest.h>

#include "engine/frame/Application.h"
#include "engine/scene/World.h"

namespace dawn {
namespace {

struct CameraTest : testing::Test {
    CameraTest() {
        object.SetPosition({-30, 40, -30});
        object.LookAt({0, 0, 0});
        camera.orthographicSize = 10;
    }
    // Members are made from top to bottom: the object needs the world, and the world comes after
    // the frame.
    Frame frame;
    World world;
    SceneObject& object = SceneObject::Create("camera");
    Camera& camera = object.Add<Camera>();
};

TEST_F(CameraTest, WhatAPixelShowsIsDrawnAtThatPixel) {
    for (bool isOrthographic : {true, false}) {
        camera.isOrthographic = isOrthographic;
        const Vector3 middle = camera.WorldToScreen({0, 0, 0});
        // The origin is in the middle of the picture, so the window is 1080 by 2196 here.
        EXPECT_NEAR(middle.x, 540, 0.01f);
        EXPECT_NEAR(middle.y, 1098, 0.01f);
        for (Vector2 pixel : {Vector2{0, 0}, Vector2{1080, 0}, Vector2{200, 1800}}) {
            const auto ground = camera.GroundPoint(pixel);
            ASSERT_TRUE(ground);
            EXPECT_EQ(ground->y, 0);
            const Vector3 back = camera.WorldToScreen(*ground);
            EXPECT_NEAR(back.x, pixel.x, 0.1f);
            EXPECT_NEAR(back.y, pixel.y, 0.1f);
            EXPECT_GT(back.z, 0);
        }
    }
}

TEST_F(CameraTest, TheHeightShownIsTwiceItsSizeWhateverTheWindow) {
    Application::Get().windowSize = {400, 200};
    object.SetRotation({});
    // Half the height is 10 and half the width 20, as 400 by 200 has an aspect of 2; 10 up thus
    // meets the upper edge at 200.
    EXPECT_EQ(camera.WorldToScreen(object.Position() + Vector3{0, 10, 5}), (Vector3{200, 200, 5}));
    EXPECT_EQ(camera.WorldToScreen(object.Position() + Vector3{20, 0, 5}), (Vector3{400, 100, 5}));
    EXPECT_FALSE(camera.GroundPoint({200, 100})) << "it looks at the horizon";
}

TEST_F(CameraTest, TapsReachTheNearestColliderThatTheCameraShows) {
    struct House : Behaviour, IPointerClickHandler {
        int clicks = 0;
        void OnPointerClick(PointerEvent&) override { ++clicks; }
    };
    object.Add<SceneRaycaster>();
    SceneObject& house = SceneObject::Create("house");
    House& tapped = house.Add<House>();
    SceneObject& wall = SceneObject::Create("wall", &house);
    wall.Add<BoxCollider>();
    auto tap = [&] {
        Input::Get().Tap({540, 1098});
        frame.Run(0.01);
        return tapped.clicks;
    };
    EXPECT_EQ(tap(), 1);
    wall.SetLayer(3);
    camera.cullingMask = ~(1u << 3);
    // Clicks add up, so a count that stays at 1 means that this tap did not reach the house.
    EXPECT_EQ(tap(), 1);
    camera.cullingMask = AllLayers;
    camera.SetEnabled(false);
    EXPECT_EQ(tap(), 1);
    EXPECT_TRUE(Camera::All().empty());
}

}  // namespace
}  // namespace dawn
