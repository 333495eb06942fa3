/*
 * Shows and hides windows and looks at what the handlers on their objects do to the camera or to
 * the object itself. The fixture builds a camera rig with a zoom of 50, the value that the zoom
 * tests expect back, and Run moves time on in frames of 0.02 seconds, so short delays can be met
 * from both sides.
 */
#include "framework/presentation/ShowHideHandlers.h"

#include <gtest/gtest.h>

#include "engine/scene/World.h"
#include "framework/camera/CameraController.h"
#include "framework/presentation/TweenComponents.h"

namespace dawn {
namespace {

// Does nothing itself when shown, so each effect seen is that of a handler.
struct Window : UIElement<> {
    void OnShow() override {}
};

struct ShowHideHandlersTest : testing::Test {
    ShowHideHandlersTest() {
        SceneObject& rig = SceneObject::Create("rig");
        view = &SceneObject::Create("eye", &rig).Add<Camera>();
        rig.Add<CameraMovementController>();
        rig.Add<OrthographicCameraZoomController>([](auto& zoom) { zoom.elasticZoom = {1, 100}; });
        camera = &rig.Add<CameraController>();
        camera->Zoom().SetZoom(50);
        Run(0.02);
    }
    void Run(double seconds) {
        // 0.3 seconds make 15 frames; a part of a frame would count as a whole one.
        for (int i = 0; i < seconds * 50; ++i) frame.Run(0.02);
    }
    Frame frame;
    World world;
    Camera* view;
    CameraController* camera;
    SceneObject& object = SceneObject::Create("window");
    Window& window = object.Add<Window>();
};

TEST_F(ShowHideHandlersTest, TheCameraRestsBehindAWindowThatStays) {
    object.Add<CameraToggleShowHideHandler>();
    window.Show();
    Run(0.3);
    window.Hide();
    Run(0.3);
    // Hidden after 0.3 seconds, the window was gone before the camera went to rest, and the time
    // after that must not count.
    EXPECT_TRUE(view->IsEnabled());
    window.Show();
    Run(0.5);
    EXPECT_FALSE(view->IsEnabled());
    window.Hide();
    // No frame lies between, so the camera has to be back at once.
    EXPECT_TRUE(view->IsEnabled());
}

TEST_F(ShowHideHandlersTest, TheZoomComesBack) {
    object.Add<RestoreZoomHideHandler>().restoreDelay = 0.1f;
    window.Show();
    camera->Zoom().SetZoom(20);
    window.Hide();
    // Four frames make 0.08 seconds, just short of the delay of 0.1.
    Run(0.08);
    EXPECT_EQ(view->orthographicSize, 20);
    Run(0.5);
    EXPECT_EQ(view->orthographicSize, 50);
}

TEST_F(ShowHideHandlersTest, TheZoomIsThePlayersHoweverFastWindowsFollow) {
    SceneObject& other = SceneObject::Create("other");
    auto& next = other.Add<Window>();
    object.Add<RestoreZoomHideHandler>();
    other.Add<RestoreZoomHideHandler>();
    window.Show();
    camera->Zoom().SetZoom(20);
    // The second window opens before the first one closes, so the zoom has to stay until that one
    // is hidden too.
    next.Show();
    window.Hide();
    Run(1);
    EXPECT_EQ(view->orthographicSize, 20);
    next.Hide();
    Run(0.1);  // on the way back
    // The view is between 20 and 50 now. Taking this size for the player's own would end somewhere
    // short of 50.
    window.Show();
    camera->Zoom().SetZoom(20);
    window.Hide();
    Run(1);
    EXPECT_EQ(view->orthographicSize, 50);
}

TEST_F(ShowHideHandlersTest, WhoOpensAWindowWhileTheCameraComesHasItNearAfterwards) {
    struct NearWindow : UIElement<> {
        CameraController* camera = nullptr;
        void OnShow() override { camera->Zoom().SetZoomDurationBased(20, 0.3f); }
    };
    SceneObject& other = SceneObject::Create("near");
    auto& near = other.Add<NearWindow>();
    near.camera = camera;
    other.Add<RestoreZoomHideHandler>();
    camera->Zoom().SetZoom(80);
    camera->Zoom().SetZoomDurationBased(50, 2);
    Run(0.3);
    // The camera is still moving from 80 to 50. What must come back is the 50 it was heading for,
    // not the size at this moment.
    near.Show();
    Run(0.5);
    EXPECT_EQ(view->orthographicSize, 20);
    near.Hide();
    Run(1);
    EXPECT_EQ(view->orthographicSize, 50);
}

TEST_F(ShowHideHandlersTest, TheLastFittingAnimationPlays) {
    auto scaleTo = [&](float size, TransitionMode mode) {
        auto scale = std::make_shared<ScaleTweenComponent>();
        scale->target = &object;
        scale->targetScale = {size, size, size};
        TweenConstructorShowHideHandler::Transition transition{.mode = mode};
        transition.tweenConstructor.steps = {{.tweenComponent = scale}};
        return transition;
    };
    auto& handler = object.Add<TweenConstructorShowHideHandler>();
    handler.showTransitions = {scaleTo(2, TransitionMode::Any), scaleTo(3, TransitionMode::Any),
                               scaleTo(4, TransitionMode::Next)};
    window.Show();
    Run(0.3);
    // Of the two for Any the later wins; the one to 4 is for Next and does not fit.
    EXPECT_EQ(object.LocalScale().x, 3);
    EXPECT_FALSE(handler.CanHandleHide(TransitionMode::Any));
}

}  // namespace
}  // namespace dawn
