/*
 * Drives the input code through simulated keys, taps and frames, and compares what was reached.
 * Screens and tiles write their names into one shared string, which Run hands over and empties
 * after each frame, so an expectation sees only what happened since the last one. The fixture
 * brings its own world and raycaster, and tests of the click streams count clicks instead.
 */
#include "framework/input/InputController.h"

#include <gtest/gtest.h>

#include "engine/scene/RectTransform.h"
#include "engine/scene/World.h"
#include "framework/input/Clicks.h"

namespace dawn {
namespace {

std::string calls;

struct Screen : Behaviour, IBackButtonHandler {
    // When set, the screen puts itself back on the stack during its own call, as one that stays
    // open would.
    InputController* stays = nullptr;
    void OnBackButton() override {
        calls += Owner().Name() + " ";
        if (stays) stays->AddBackButtonHandler(*this);
    }
};
struct Tile : Behaviour, IPointerClickHandler, IRestricted {
    void OnPointerClick(PointerEvent&) override { calls += Owner().Name() + " "; }
    void OnAllowed() override { calls += "+" + Owner().Name() + " "; }
    void OnRestricted() override { calls += "-" + Owner().Name() + " "; }
};

// All objects with a rectangle are controls.
struct Controls : IRaycaster {
    PointerHit Raycast(Vector2 pixel) override {
        for (const auto& root : World::Get().CurrentScene().Roots()) {
            SceneObject* found = nullptr;
            root->Walk([&](SceneObject& object) {
                // The walk goes on after a match, so a later object, such as a child over its
                // parent, replaces an earlier one.
                if (object.Rect() && object.Rect()->WorldRect().Contains(pixel)) found = &object;
                return true;
            });
            // Among the roots the first with a match wins, so the tests keep their objects apart
            // by x.
            if (found) return {found};
        }
        return {};
    }
    bool IsUI() const override { return true; }
};

struct InputControllerTest : testing::Test {
    InputControllerTest() {
        calls.clear();
        Input::Get().Add(life, controls);
        controller.Initialize();
    }
    SceneObject& Make(const char* name, float x, SceneObject* parent = nullptr) {
        SceneObject& object = SceneObject::Create(name, parent);
        object.MakeRect();
        // Everything lies at a height of 50, which is also where Tap presses; only x tells objects
        // apart.
        object.SetPosition({x, 50, 0});
        return object;
    }
    std::string Run(double seconds = 0.01) {
        frame.Run(seconds);
        return std::exchange(calls, {});
    }
    std::string Back() { return Input::Get().KeyDown(Key::Escape), Run(); }
    std::string Tap(float x) { return Input::Get().Tap({x, 50}), Run(); }

    Frame frame;
    World world;
    Controls controls;
    // Declared after `controls`, so it ends first and the raycaster is no longer registered when
    // it is destroyed.
    Lifetime life;
    InputController& controller = SceneObject::Create("input").Add<InputController>();
};

TEST_F(InputControllerTest, TheBackButtonReachesTheTopScreenOnce) {
    Screen& a = SceneObject::Create("a").Add<Screen>();
    Screen& b = SceneObject::Create("b").Add<Screen>();
    Screen& gone = SceneObject::Create("gone").Add<Screen>();
    int presses = 0;
    controller.OnBackButton().Subscribe(life, [&] { ++presses; });
    // The second `a` keeps its first place, so the stack is a, b, gone.
    for (Screen* screen : {&a, &b, &a, &gone}) controller.AddBackButtonHandler(*screen);
    Destroy(&gone.Owner());
    controller.SwitchToRestricted();
    // The handlers stay on the stack for later, but the press still counts for the stream.
    EXPECT_EQ(Back(), "");
    controller.SwitchToRegular();
    EXPECT_EQ(Back(), "b ");
    a.stays = &controller;
    EXPECT_EQ(Back() + Back(), "a a ");
    a.stays = nullptr;
    // The first press calls `a`, which doesn't come back, and the second finds an empty stack.
    EXPECT_EQ(Back() + Back(), "a ");
    // One press while restricted, one for b and two pairs for a.
    EXPECT_EQ(presses, 6);
}

TEST_F(InputControllerTest, RestrictedInputReachesOnlyWhatIsAllowed) {
    SceneObject& panel = Make("panel", 100);
    Make("inside", 100, &panel).Add<Tile>();
    Make("outside", 300).Add<Tile>();
    controller.regularBehaviours = {&Make("scroll", 500).Add<Tile>()};
    controller.SwitchToRestricted();
    EXPECT_EQ(Tap(100) + Tap(300) + Tap(500), "");
    controller.AddAllowed(&panel);
    // Allowing it twice tells the tile once, so "+inside" stands only once below.
    controller.AddAllowed(&panel);
    EXPECT_EQ(Tap(100) + Tap(300), "+inside inside ");
    controller.RemoveAllowed(&panel);
    EXPECT_EQ(Tap(100), "-inside ");
    controller.AddAllowed(&panel);
    controller.SwitchToRegular();
    // Allowed again, the tile notes it, and in regular mode the tap on "outside" arrives without
    // being allowed. "scroll" answers too, since the switch enabled it again.
    EXPECT_EQ(Tap(300) + Tap(500), "+inside outside scroll ");
    controller.SwitchToRestricted();
    EXPECT_EQ(Tap(100), "") << "what was allowed is forgotten";
}

TEST_F(InputControllerTest, AClickThatTravelledTooFarIsNone) {
    SceneObject& house = Make("house", 50);
    int clicks = 0;
    OnClickWithinThresholdAsObservable(&house).Subscribe(life, [&] { ++clicks; });
    // The limit has to lie between the two: a shorter side of 1080 pixels gives 21.6. The first
    // counts and the second adds nothing, so the count stays at 1.
    for (float travelled : {21.0f, 22.0f}) {
        Input::Get().PointerDown({50, 50});
        Input::Get().PointerUp({50 + travelled, 50});
        Run();
        EXPECT_EQ(clicks, 1);
    }
}

TEST_F(InputControllerTest, HoldingClicksFasterAndFaster) {
    int clicks = 0;
    OnStickClickAsObservable(&Make("plus", 50)).Subscribe(life, [&] { ++clicks; });
    Input::Get().PointerDown({50, 50});
    Run();  // from here on it is held
    std::vector<int> perHalfSecond;
    for (int half = 0; half < 8; ++half) {
        for (int i = 0; i < 50; ++i) Run(0.01);
        perHalfSecond.push_back(std::exchange(clicks, 0));
    }
    // The first 2 are the press itself and one repeat. The gap stays at 0.3 until the fourth
    // repeat and then shrinks. At its smallest, 0.06, it takes about seven frames of 0.01 to pass,
    // which makes 7 clicks in 50 frames.
    EXPECT_EQ(perHalfSecond, (std::vector{2, 2, 2, 2, 5, 7, 7, 7}));
    Input::Get().PointerMove({500, 50});
    Run();
    // Clicks up to the frame in which the pointer left don't matter, so the count starts anew.
    clicks = 0;
    Run(1);
    EXPECT_EQ(clicks, 0) << "the finger has left it";
}

TEST_F(InputControllerTest, ATapAfterALongFrameIsNotHeld) {
    int clicks = 0;
    OnStickClickAsObservable(&Make("plus", 50)).Subscribe(life, [&] { ++clicks; });
    Input::Get().PointerDown({50, 50});
    // Were this frame counted, 0.25 and the next 0.1 would make 0.35, more than the 0.3 of the
    // first gap, and a second click would come.
    Run(0.25);
    Run(0.1);
    Input::Get().PointerUp({50, 50});
    // The release has to be heard before the trigger's update, or 0.1 and 0.25 would pass the gap
    // as well.
    Run(0.25);
    EXPECT_EQ(clicks, 1);
}

TEST_F(InputControllerTest, WhatIsNoLongerAllowedIsNoLongerHeld) {
    SceneObject& plus = Make("plus", 50);
    int clicks = 0;
    OnStickClickAsObservable(&plus).Subscribe(life, [&] {
        // Withdrawn from within its own click, while the pointer is still down. The later
        // PointerUp can't reach it, so RemoveAllowed itself must end the hold.
        if (++clicks == 3) controller.RemoveAllowed(&plus);  // the tutorial has what it wanted
    });
    controller.SwitchToRestricted();
    controller.AddAllowed(&plus);
    Input::Get().PointerDown({50, 50});
    // Three seconds, enough for many more than three clicks if the hold went on.
    for (int i = 0; i < 300; ++i) Run(0.01);
    Input::Get().PointerUp({50, 50});
    Run(1);
    EXPECT_EQ(clicks, 3);
}

TEST_F(InputControllerTest, AChildsClickGoesToTheNearestHandlerThatIsOn) {
    struct Taker : Behaviour, IChildClickHandler<IClickDispatcher> {
        void OnChildClick(IClickDispatcher&) override { calls += Owner().Name() + " "; }
    };
    SceneObject& module = SceneObject::Create("module");
    module.Add<Taker>();
    SceneObject& floor = SceneObject::Create("floor", &module);
    Taker& nearer = floor.Add<Taker>();
    // "between" has no handler, so the click has to pass over it to reach "floor".
    SceneObject& wall = Make("wall", 100, &SceneObject::Create("between", &floor));
    wall.Add<ClickWithinThresholdDispatcher>();
    EXPECT_EQ(Tap(100), "floor ");
    // A disabled handler doesn't stop the click, which climbs on to "module".
    nearer.SetEnabled(false);
    EXPECT_EQ(Tap(100), "module ");
}

}  // namespace
}  // namespace dawn
