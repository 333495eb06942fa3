/*
 * Drives a complete camera rig frame by frame with simulated pointers, wheel turns and direct
 * calls, then checks where the rig stands, how large the view is and where world points land on
 * the screen. The fixture assembles the rig from separate clamp, movement and zoom components and
 * reaches them through the registered camera service. Tests send input or start a tween, let
 * frames pass and compare, so the length of each run is part of what is tested. The figures rest
 * on a screen of 1080 by 2196 pixels and a view pitched down by 30 degrees.
 */
#include "framework/camera/CameraController.h"

#include <gtest/gtest.h>

#include "engine/canvas/Canvas.h"
#include "engine/scene/RectTransform.h"
#include "engine/scene/World.h"
#include "framework/camera/BesideWindows.h"
#include "framework/camera/CameraTargets.h"
#include "framework/camera/UiActionViewCamera.h"
#include "framework/core/ServicesRegistry.h"
#include "framework/input/InputController.h"

namespace dawn {
namespace {

// The rig stands at the point looked at and carries the rotation, while its child, the eye, sits
// 300 units behind it. Moving the rig therefore slides the view, and rig.Position() is the place
// shown at the centre of the screen.
struct CameraControllerTest : testing::Test {
    CameraControllerTest() {
        input.Initialize();
        ServicesRegistry::Register(life, input);
        rig.SetRotation(Quaternion::Euler({30, 45, 0}));
        eye.SetLocalPosition({0, 0, -300});
        eye.Add<Camera>().orthographicSize = 50;
        rig.Add<OrthographicCameraClamp>();
        rig.Add<CameraMovementController>();
        // After a pinch or a turn of the wheel the zoom comes to rest between 40 and 100. The
        // elastic range is how far it may go in the meantime.
        rig.Add<OrthographicCameraZoomController>([](auto& zoom) {
            zoom.defaultZoom = {40, 100};
            zoom.elasticZoom = {25, 175};
        });
        rig.Add<CameraController>();
        camera = ServicesRegistry::Get<ICameraController>();
    }
    // Rounds a fraction of a frame up: 0.02 seconds are 1.2 frames, so two are run.
    void Run(double seconds) {
        for (int i = 0; i < seconds * 60; ++i) frame.Run(1.0 / 60);
    }
    // Leaves the finger down, so a caller that wants a glide or a second swipe has to send
    // PointerUp itself.
    void Swipe(Vector2 from, Vector2 to) {
        Input::Get().PointerDown(from);
        Run(0.02);
        Input::Get().PointerMove(to);
        Run(0.02);
    }
    SceneObject& At(Vector3 position) {
        SceneObject& object = SceneObject::Create("place");
        object.SetPosition(position);
        return object;
    }
    Vector3 PlaceOnScreen(Vector3 point) { return camera->Camera().WorldToScreen(point); }

    // Members are initialised from top to bottom, so the frame and the world must stay above the
    // members that create scene objects.
    Frame frame;
    World world;
    Lifetime life;
    InputController& input = SceneObject::Create("input").Add<InputController>();
    SceneObject& rig = SceneObject::Create("rig");
    SceneObject& eye = SceneObject::Create("eye", &rig);
    ICameraController* camera = nullptr;
};

TEST_F(CameraControllerTest, TheGroundFollowsTheFingerAndGlidesOn) {
    // Remembers the spot of ground under the finger, which has to be under it again, to the pixel,
    // once the swipe has been followed.
    const Vector3 grabbed = *camera->Camera().GroundPoint({300, 1000});
    Swipe({300, 1000}, {500, 1300});
    Run(1);
    EXPECT_NEAR(PlaceOnScreen(grabbed).x, 500, 1);
    EXPECT_NEAR(PlaceOnScreen(grabbed).y, 1300, 1);

    // A quick move of 200 pixels right before the release gives the view the speed with which it
    // glides on.
    Input::Get().PointerMove({700, 1300});
    frame.Run(1.0 / 60);
    Input::Get().PointerUp({700, 1300});
    frame.Run(1.0 / 60);
    const Vector3 released = rig.Position();
    Run(0.1);
    EXPECT_GT(Distance(rig.Position(), released), 1);
    Run(3);
    const Vector3 rested = rig.Position();
    Run(0.1);
    // Exact equality demands that the glide has stopped, not merely become slow.
    EXPECT_EQ(rig.Position(), rested);
}

TEST_F(CameraControllerTest, ASwipeGoesAsFarWhateverItsFramesTake) {
    // Swipes 400 pixels with frames of the given lengths and returns how far the rig got from the
    // origin, glide included. The last length is repeated once the list is used up.
    const auto glide = [this](std::vector<double> frames) {
        rig.SetPosition({});
        const auto run = [&](size_t i) { frame.Run(frames[std::min(i, frames.size() - 1)]); };
        // 1,000 pixels a second for 0.4 seconds.
        Input::Get().PointerDown({300, 1000});
        run(0);
        double time = 0;
        size_t i = 0;
        // The small margin keeps rounding in the summed time from adding another step: frames of
        // 1/60 make 24 moves, frames of 0.2 make two.
        for (; time < 0.4 - 1e-6; ++i) {
            time += frames[std::min(i, frames.size() - 1)];
            Input::Get().PointerMove({300 + static_cast<float>(time * 1000), 1000});
            run(i);
        }
        Input::Get().PointerUp(Input::Get().PointerPosition());
        // Goes on through the same list, so in the case of four frames of 0.1 the swipe is slow
        // and the glide already runs at 1/60.
        for (int rest = 0; rest < 60; ++rest) run(i + static_cast<size_t>(rest));
        Run(3);
        return rig.Position().Length();
    };
    const float usual = glide({1.0 / 60});
    EXPECT_GT(usual, 20);
    for (const auto& frames : {std::vector{1.0 / 30}, {1.0 / 120}, {0.1, 0.1, 0.1, 0.1, 1.0 / 60}, {0.2}})
        EXPECT_NEAR(glide(frames), usual, usual * 0.25f) << frames[0] << " " << frames.size();

    rig.SetPosition({});
    // The same 400 pixels, but pressed, moved and released before a single frame has run, so there
    // are no earlier frames to take a speed from.
    Input::Get().PointerDown({300, 1000});
    Input::Get().PointerMove({700, 1000});
    Input::Get().PointerUp({700, 1000});
    frame.Run(0.25);
    Run(3);
    EXPECT_GT(rig.Position().Length(), usual / 2) << "all of it within one frame";
}

TEST_F(CameraControllerTest, RestrictedInputStopsSwipesAlsoWhenAPinchEndsMeanwhile) {
    Input::Get().Wheel(1);
    Run(0.02);
    input.SwitchToRestricted();
    Run(0.5);
    Swipe({300, 1000}, {500, 1300});
    Input::Get().Wheel(1);
    Run(1);
    EXPECT_EQ(rig.Position(), Vector3{});
    EXPECT_EQ(camera->Zoom().CurrentZoom(), 40) << "the first turn of the wheel sprang back, the second did nothing";
    input.SwitchToRegular();
    // The finger of the first swipe is still down. It has to be lifted before the next swipe can
    // start as a new one.
    Input::Get().PointerUp({500, 1300});
    Swipe({300, 1000}, {500, 1300});
    EXPECT_NE(rig.Position(), Vector3{});
}

TEST_F(CameraControllerTest, APinchMayGoFurtherThanTheZoomStays) {
    // The fingers start 400 pixels apart at a size of 50. At 250 pixels the size is 50 * 400 / 250
    // = 80, which is still within the default range.
    Input::Get().PointerDown({500, 1000}, 0);
    Input::Get().PointerDown({500, 1400}, 1);
    Run(0.02);
    Input::Get().PointerMove({500, 1250}, 1);
    Run(0.02);
    EXPECT_FLOAT_EQ(camera->Zoom().CurrentZoom(), 80);
    Input::Get().PointerMove({500, 1050}, 1);
    Run(0.5);
    EXPECT_FLOAT_EQ(camera->Zoom().CurrentZoom(), 120);
    // The share is measured over the elastic range from 25 to 175: (120 - 25) / 150.
    EXPECT_FLOAT_EQ(camera->Zoom().ZoomReactivePercent(), 95.0f / 150);
    Input::Get().PointerUp({500, 1050}, 1);
    Run(0.1);
    // Shortly after one finger is lifted the zoom is still on its way back; 0.4 seconds after the
    // release it rests at the default maximum.
    EXPECT_GT(camera->Zoom().CurrentZoom(), 100);
    Run(0.3);
    EXPECT_FLOAT_EQ(camera->Zoom().CurrentZoom(), 100);
}

TEST_F(CameraControllerTest, TheViewStaysInsideItsBounds) {
    // In the camera's own directions: 400 wide, 800 deep.
    const Quaternion turn = Quaternion::Euler({0, 45, 0});
    camera->Movement().SetBounds(&At(turn * Vector3{-200, 0, -400}), &At(turn * Vector3{200, 0, 400}));
    // Half of what the view covers on the ground. The width follows from the aspect ratio, about
    // 24.6. The depth is the half height of 50 divided by the sine of the 30 degree pitch, which
    // gives 100.
    const float halfWidth = 50 * 1080.0f / 2196, halfDepth = 100;
    camera->Movement().FocusOnWorldPoint(turn * Vector3{500, 0, -500});
    Run(0.02);
    // The rig is kept half a view away from each edge: x stops at 200 - 24.6 = 175.4 and z at -400
    // + 100 = -300, both in the camera's directions.
    EXPECT_LT(Distance(rig.Position(), turn * Vector3{200 - halfWidth, 0, -400 + halfDepth}), 0.01f);
    // Tweens aim at the place inside at once.
    camera->Movement().FocusDurationBased(turn * Vector3{0, 0, 900}, 0.1f);
    Run(0.2);
    EXPECT_LT(Distance(rig.Position(), turn * Vector3{0, 0, 400 - halfDepth}), 0.01f);
}

// One with perspective comes nearer, and its bounds are those of its rig.
TEST_F(CameraControllerTest, AViewWithPerspectiveHasItsOwnWays) {
    // These hide the fixture's rig and eye, so the orthographic camera plays no part in the checks
    // below.
    SceneObject& rig = SceneObject::Create("Other");
    SceneObject& eye = SceneObject::Create("Eye", &rig);
    eye.SetLocalPosition({0, 0, -40});
    eye.Add<Camera>().isOrthographic = false;
    auto& zoom = rig.Add<PerspectiveCameraZoomController>([](auto& added) {
        added.defaultZoom = {20, 60};
        added.elasticZoom = {10, 80};
    });
    // With perspective the zoom is the distance of the eye from the rig, not a size, so 25 puts
    // the eye at z = -25. A direct call is held to the elastic range, hence 10 for the 5 asked for
    // below.
    zoom.SetZoom(25);
    EXPECT_EQ(eye.LocalPosition(), Vector3(0, 0, -25));
    zoom.SetZoom(5);
    EXPECT_EQ(zoom.CurrentZoom(), 10);

    SceneObject &near = SceneObject::Create("Near"), &far = SceneObject::Create("Far");
    near.SetPosition({-10, 0, -20});
    far.SetPosition({10, 0, 20});
    auto& clamp = rig.Add<PerspectiveCameraClamp>();
    // Without bounds the position comes back unchanged.
    EXPECT_EQ(clamp.CalculateClampedPosition({50, 1, 0}, 10), Vector3(50, 1, 0));
    clamp.SetBounds(&near, &far);
    // Only x and z are clamped, and up to the very corners, without a margin for the size of the
    // view. The height of 1 is kept.
    EXPECT_EQ(clamp.CalculateClampedPosition({50, 1, -90}, 10), Vector3(10, 1, -20));
    clamp.SetBounds(&far, &near);
    EXPECT_EQ(clamp.CalculateClampedPosition({50, 1, 0}, 10), Vector3(50, 1, 0)) << "in the wrong order";
}

TEST_F(CameraControllerTest, ARaisedThingIsShownWhereItWasAskedFor) {
    const Vector3 roof{40, 25, -10};
    camera->Movement().FocusOnWorldPoint(roof);
    // The roof is 25 above the ground, yet it has to appear at the screen centre (540, 1098)
    // itself, not above it.
    EXPECT_NEAR(PlaceOnScreen(roof).y, 1098, 0.1f);
    EXPECT_NEAR(PlaceOnScreen(roof).x, 540, 0.1f);
    // Aims for another pixel than the centre while the size changes as well. The 402 pixels
    // between 1098 and 1500 are about 18 units of the view at a size of 50 but 22 at 60, so the
    // place has to fit the size at the end.
    camera->Movement().FocusDurationBased(roof, 0.1f, {540, 1500}, 60);
    camera->Zoom().SetZoomDurationBased(60, 0.1f);
    Run(0.2);
    EXPECT_TRUE(camera->PositionIsVisible(roof));
    EXPECT_NEAR(PlaceOnScreen(roof).x, 540, 0.1f);
}

TEST_F(CameraControllerTest, FollowsAPointUntilToldToStop) {
    Vector3 truck{30, 0, 0};
    camera->Movement().FocusEveryFrame([&] { return truck; }, 60);
    Run(0.25);
    // At 60 units a second, 15 frames cover 15 units. The tolerance leaves room for one frame more
    // or less.
    EXPECT_NEAR(rig.Position().x, 15, 1.01f);
    Run(0.5);
    EXPECT_EQ(rig.Position(), truck);
    camera->Movement().StopFocusEveryFrame();
    // The callback reads truck by reference, so a rig that still followed would leave 30 now.
    truck.x = 100;
    Run(0.1);
    EXPECT_EQ(rig.Position().x, 30);
}

TEST_F(CameraControllerTest, ShowingAnObjectEndsWhenTheCameraArrives) {
    struct Case {
        InterruptionMode mode;
        bool completed;
        float x;
    };
    SceneObject& house = At({60, 0, 0});
    // The rig needs one second for the 70 units to the house and its offset, the zoom two seconds
    // from 50 to 90. Completing early puts the rig at the house itself, at 60, while cancelling
    // leaves it where half a second brought it, at 35.
    for (const Case& c : {Case{InterruptionMode::NotInterrupted, true, 70}, Case{InterruptionMode::Complete, true, 60},
                          Case{InterruptionMode::Cancel, false, 35}}) {
        camera->Movement().FocusOnWorldPoint({});
        camera->Zoom().SetZoom(50);
        bool wentOn = false;
        auto machine = SequenceSSM::CreateAndRun({
            std::make_shared<FocusCameraOnGameObjectState>(
                &house, FocusCameraOnGameObjectState::Settings{.offset = {10, 0},
                                                               .focusSpeed = 70,
                                                               .focusEase = Ease::Linear,
                                                               .changeZoom = true,
                                                               .targetZoom = 90,
                                                               .zoomSpeed = 20}),
            [&] { wentOn = true; },
        });
        // The sequence has to go on while game time stands still, so the frames below move the
        // camera at a time scale of 0.
        frame.SetTimeScale(0);
        Run(0.5);
        EXPECT_FALSE(machine->IsFinished());
        if (c.mode != InterruptionMode::NotInterrupted) machine->Interrupt(c.mode);
        // Together with the first half second this makes 2.1 seconds, just enough for the slower
        // zoom to end.
        Run(1.6);
        frame.SetTimeScale(1);
        EXPECT_EQ(machine->IsCompleted(), c.completed);
        EXPECT_EQ(wentOn, c.completed) << "a cancelled sequence goes no further";
        EXPECT_NEAR(rig.Position().x, c.x, 2);
    }
    auto nothing = SequenceSSM::CreateAndRun(
        {std::make_shared<FocusCameraOnGameObjectState>(nullptr, FocusCameraOnGameObjectState::Settings{})});
    // With no object to show, the state fails instead of waiting for an arrival.
    EXPECT_TRUE(nothing->IsFailed());
}

TEST_F(CameraControllerTest, WhatLiesAtTheEdgeIsFoundFromFarUp) {
    const Quaternion turn = Quaternion::Euler({0, 45, 0});
    camera->Movement().SetBounds(&At(turn * Vector3{-200, 0, -400}), &At(turn * Vector3{200, 0, 400}));
    // At a size of 170 half the view is 84 wide and 340 deep, so the bounds keep the rig from
    // getting here. At 40 it is 20 and 80, and the house comes within reach. The target must
    // therefore not be settled for good by the clamp at the start.
    SceneObject& house = At(turn * Vector3{-150, 0, -300});
    // The zoom takes about 2.2 seconds for 130 units. The way of about 335 units takes 11 seconds
    // at a speed of 30 and a third of a second at 1000.
    for (const float speed : {30.0f, 1000.0f}) {  // the zoom is there first, or the place
        camera->Movement().FocusOnWorldPoint({});
        camera->Zoom().SetZoom(170);
        auto machine = SequenceSSM::CreateAndRun({std::make_shared<FocusCameraOnGameObjectState>(
            &house, FocusCameraOnGameObjectState::Settings{
                        .focusSpeed = speed, .changeZoom = true, .targetZoom = 40, .zoomSpeed = 60})});
        Run(15);
        EXPECT_TRUE(machine->IsCompleted());
        EXPECT_LT(Distance(rig.Position(), house.Position()), 1) << speed;
    }
}

// The player taps a building while the story shows him another: before the camera is there, or while it comes nearer.
TEST_F(CameraControllerTest, WhoeverSendsItLastHasIt) {
    SceneObject &stage = At({40, 0, 40}), &house = At({-30, 0, 10});
    // The stage is 57 units away and reached after 0.6 seconds, the zoom from 90 to 40 takes 2.5.
    // So 0.1 interrupts both, and 1.0 just the zoom.
    for (const double after : {0.1, 1.0}) {
        camera->Movement().FocusOnWorldPoint({});
        camera->Zoom().SetZoom(90);
        auto story = SequenceSSM::CreateAndRun({std::make_shared<FocusCameraOnGameObjectState>(
            &stage, FocusCameraOnGameObjectState::Settings{
                        .focusSpeed = 100, .changeZoom = true, .targetZoom = 40, .zoomSpeed = 20})});
        Run(after);
        camera->Movement().FocusDurationBased(house.Position(), 0.3f);
        camera->Zoom().SetZoomDurationBased(50, 0.3f);
        Run(1);
        // A story that lost the camera to a later call must still complete, or whatever follows in
        // its sequence would wait for an arrival that does not come.
        EXPECT_TRUE(story->IsCompleted()) << after;
        EXPECT_LT(Distance(rig.Position(), house.Position()), 1) << after;
    }
}

TEST_F(CameraControllerTest, TurnedOffItNeitherMovesNorZooms) {
    camera->TurnOff();
    Swipe({300, 1000}, {500, 1300});
    Input::Get().Wheel(2);
    Run(0.5);
    EXPECT_EQ(rig.Position(), Vector3{});
    // Had the swipe or the wheel been stored up, position or size would differ here.
    EXPECT_EQ(camera->Zoom().CurrentZoom(), 50);
    EXPECT_TRUE(Camera::All().empty());
    camera->TurnOn();
    EXPECT_EQ(Camera::All().size(), 1u);
}

TEST_F(CameraControllerTest, ItStaysOffAsLongAsThePlayerSeesSomethingElse) {
    Lifetime map, yard;
    camera->TurnOffWhile(map);
    camera->TurnOffWhile(yard);
    camera->TurnOn();  // as when a chest is closed that was opened there
    EXPECT_TRUE(Camera::All().empty());
    yard.End();
    EXPECT_TRUE(Camera::All().empty());
    map.End();
    EXPECT_EQ(Camera::All().size(), 1u);
}

TEST_F(CameraControllerTest, LayersDependOnTheZoom) {
    rig.Add<CameraCullingMaskSwitcher>([](auto& switcher) { switcher.entries = {{60, 1}, {90, 2}, {120, 4}}; });
    Run(0.02);
    // The first entry whose limit lies above the zoom counts, so 60 already belongs to the second
    // one. Beyond the highest limit the last entry stays in force. No frame runs in between: the
    // mask changes within SetZoom.
    for (auto [zoom, mask] : {std::pair{59.0f, 1u}, {60.0f, 2u}, {100.0f, 4u}, {150.0f, 4u}}) {
        camera->Zoom().SetZoom(zoom);
        EXPECT_EQ(camera->Camera().cullingMask, mask) << zoom;
    }
}

TEST_F(CameraControllerTest, FindsTheFirstTargetWithATag) {
    auto& targets = SceneObject::Create("targets").Add<CameraTargetsController>();
    SceneObject& first = At({1, 0, 0});
    for (SceneObject* object : {&first, &At({2, 0, 0})}) object->Add<CameraTarget>().cameraTargetTag = "gate";
    Run(0.02);
    EXPECT_EQ(&targets.GetCameraTarget("gate")->Owner(), &first);
    Destroy(&first);
    // No frame has run since the removal, so the second target has to take over at once.
    EXPECT_EQ(targets.GetCameraTarget("gate")->Owner().Position().x, 2);
    EXPECT_EQ(targets.GetCameraTarget("Gate"), nullptr);
}

TEST_F(CameraControllerTest, WhatItStandsAtIsSeenBesideWindows) {
    eye.Add<BesideWindows>([](BesideWindows& beside) { beside.isAbove = true; });
    SceneObject& screen = Canvas::Create("screen").Owner();
    SceneObject& window = SceneObject::Create("window", &screen);
    window.Add<BesideGame>();
    const Vector2 phone = Application::Get().windowSize, wide{1920, 1080};
    struct Case {
        Vector2 size, anchor, window, seen;  // the last as a share of the screen
    };
    // The place looked at moves to the middle of what the window leaves free. A window over the
    // right half gives 0.25, one over the left quarter gives (0.25 + 1) / 2 = 0.625, and one over
    // the lower half of the phone gives 0.75.
    for (const Case& c :
         {Case{wide, {1, 0.5f}, {1280, 1000}, {0.25f, 0.5f}}, Case{wide, {0, 0.5f}, {640, 1000}, {0.625f, 0.5f}},
          Case{phone, {0.5f, 0}, {1080, 1098}, {0.5f, 0.75f}}}) {
        Application::Get().windowSize = c.size;
        RectTransform& rect = window.MakeRect();
        // With both anchors and the pivot on one point the window keeps its given size and grows
        // inward from that edge.
        rect.anchorMin = rect.anchorMax = rect.pivot = c.anchor;
        rect.SetSize(c.window);
        Run(2);
        const Vector3 place = camera->Camera().WorldToViewport(rig.Position());
        EXPECT_NEAR(place.x, c.seen.x, 0.01f);
        EXPECT_NEAR(place.y, c.seen.y, 0.01f);
    }
    window.SetActive(false);
    Run(2);
    EXPECT_NEAR(camera->Camera().WorldToViewport(rig.Position()).y, 0.5f, 0.01f);
}

TEST_F(CameraControllerTest, TheActionViewSlidesOverTheGround) {
    SceneObject& object = At({0, 80, 0});
    object.SetRotation(Quaternion::Euler({40, 10, 0}));
    Camera& view = object.Add<Camera>();
    auto& action = object.Add<UiActionViewCamera>();
    Run(0.02);
    action.Activate({7, 0, 9}, 12);
    EXPECT_EQ(view.orthographicSize, 12);
    // The middle of the screen must meet the ground at the given point, and the camera must stand
    // 50 from it, however high it was before.
    EXPECT_LT(Distance(*view.GroundPoint({540, 1098}), {7, 0, 9}), 0.01f);
    EXPECT_NEAR(Distance(object.Position(), {7, 0, 9}), 50, 0.01f);
}

}  // namespace
}  // namespace dawn
