/*
 * Checks the scene tree with a real frame loop: order of callbacks, destruction from within them,
 * searches, reparenting, layout and the life of scenes. Behaviours append to one static string,
 * which is compared whole, so a missing, doubled or misplaced call shows up. Steps run only where
 * a test calls frame.Run.
 */
#include <gtest/gtest.h>

#include "engine/base/Errors.h"
#include "engine/frame/Frame.h"
#include "engine/scene/RectTransform.h"
#include "engine/scene/World.h"

namespace dawn {
namespace {

struct SceneTest : testing::Test {
    // Declared before the world, which subscribes to it when built and, as members go in reverse,
    // ends before it.
    Frame frame;
    World world;
    static std::string calls;
    void SetUp() override { calls.clear(); }
};
std::string SceneTest::calls;

struct Noted : Behaviour, IUpdated {
    std::string name = "a";
    std::function<void()> onDisable;
    void Note(const char* what) { SceneTest::calls += name + what + " "; }
    void OnWake() override { Note("wake"); }
    void OnEnable() override { Note("on"); }
    void OnStart() override { Note("start"); }
    void Update() override { Note("update"); }
    void OnDisable() override {
        Note("off");
        if (onDisable) onDisable();
    }
    void OnDestroy() override { Note("destroy"); }
};

struct Blocking : Behaviour {};

TEST_F(SceneTest, CallbacksFollowTheActivityOfAllAbove) {
    SceneObject& parent = SceneObject::Create("parent");
    parent.SetActive(false);
    SceneObject& child = SceneObject::Create("child", &parent);
    Noted& noted = child.Add<Noted>();
    EXPECT_EQ(calls, "");
    parent.SetActive(true);
    frame.Run(0.01);
    // Notes \"off\" at once. Switching the parent off and enabling the behaviour below it then
    // note nothing; \"on\" waits for the parent. The second frame brings no second start.
    noted.SetEnabled(false);
    parent.SetActive(false);
    noted.SetEnabled(true);
    parent.SetActive(true);
    frame.Run(0.01);
    EXPECT_EQ(calls, "awake aon astart aupdate aoff aon aupdate ");
}

TEST_F(SceneTest, ADestroyedTreeIsReadableForItsCallbacksAndThenNone) {
    SceneObject& parent = SceneObject::Create("parent");
    SceneObject& child = SceneObject::Create("child", &parent);
    Handle<SceneObject> handle(&child);
    Noted& noted = child.Add<Noted>();
    Lifetime subscriptions;
    bool ended = false;
    parent.WhileActive().Add(Subscription([&] { ended = true; }));
    std::string seen;
    noted.onDisable = [&] {
        seen = handle->Parent()->Name();
        Destroy(&parent);  // twice is harmless
        // Only the top is marked so far, so this call does end the child, inside its own callback.
        // The outer one then finds its handle empty, and \"destroy\" is noted once.
        Destroy(handle);
    };
    calls.clear();
    Destroy(&parent);
    EXPECT_EQ(seen, "parent");
    EXPECT_TRUE(ended);
    EXPECT_FALSE(handle);
    EXPECT_EQ(calls, "aoff adestroy ");
    frame.Run(0.01);
}

TEST_F(SceneTest, ABehaviourMayDestroyItsOwnObject) {
    struct Bomb : Behaviour, IUpdated {
        int value = 7;
        void Update() override {
            Destroy(&Owner());
            // Reads a member after the object's end, so the memory must last until the end of the
            // frame. The second frame adds nothing, as the bomb has left the walk.
            SceneTest::calls += std::to_string(value);
        }
    };
    SceneObject::Create("bomb").Add<Bomb>();
    frame.Run(0.01);
    frame.Run(0.01);
    EXPECT_EQ(calls, "7");
}

TEST_F(SceneTest, FindsBehavioursByInterfaceInTreeOrder) {
    SceneObject& root = SceneObject::Create("root");
    SceneObject& first = SceneObject::Create("first", &root);
    SceneObject& inner = SceneObject::Create("inner", &first);
    SceneObject& second = SceneObject::Create("second", &root);
    inner.Add<Noted>([](Noted& n) { n.name = "inner"; });
    second.Add<Noted>([](Noted& n) { n.name = "second"; });
    EXPECT_EQ(root.GetHereOrBelow<Noted>()->name, "inner");
    first.SetActive(false);
    // `inner` would come first in depth, but it is inactive through `first`, so the search goes on
    // to `second`.
    EXPECT_EQ(root.GetHereOrBelow<IUpdated>(), second.Get<Noted>());
    EXPECT_EQ(root.GetAllHereAndBelow<Noted>(true).size(), 2u);
    EXPECT_EQ(world.Find<Noted>()->name, "second");
    EXPECT_EQ(root.FindChild("first/inner"), &inner);
    EXPECT_EQ(root.FindBelow("inner"), &inner);
    EXPECT_EQ(root.FindChild("inner"), nullptr);
    EXPECT_THROW(root.SetParent(&inner), InvalidOperation);
}

TEST_F(SceneTest, ReparentingKeepsThePlaceInTheWorld) {
    SceneObject& parent = SceneObject::Create("parent");
    parent.SetPosition({10, 0, 0});
    parent.SetLocalRotation(Quaternion::Euler({0, 90, 0}));
    parent.SetLocalScale({2, 2, 2});
    SceneObject& child = SceneObject::Create("child");
    child.SetPosition({10, 0, -4});
    child.SetParent(&parent);
    EXPECT_LT(Distance(child.Position(), {10, 0, -4}), 1e-4f);
    // (2, 0, 0) scaled by 2 is (4, 0, 0), turned by 90 degrees about y it is (0, 0, -4), and the
    // parent's place makes it (10, 0, -4).
    EXPECT_LT(Distance(child.LocalPosition(), {2, 0, 0}), 1e-4f);
    EXPECT_EQ(child.WorldScale(), (Vector3{1, 1, 1}));
}

TEST_F(SceneTest, RectanglesFollowTheirParentsSize) {
    SceneObject& canvas = SceneObject::Create("canvas");
    canvas.MakeRect().sizeDelta = {1000, 2000};
    SceneObject& panel = SceneObject::Create("panel", &canvas);
    RectTransform& rect = *panel.Rect();
    rect.anchorMin = {0, 0.5f};
    rect.anchorMax = {1, 1};
    rect.sizeDelta = {-100, 0};
    rect.pivot = {0.5f, 0};
    EXPECT_EQ(rect.Size(), (Vector2{900, 1000}));
    EXPECT_EQ(rect.WorldRect(), (Rect{-450, 0, 900, 1000}));
    rect.SetOffsetMin({0, 100});
    // The lower left anchor lies at (-500, 0), so the corner moves to (-500, 100). The upper right
    // one stays at (450, 1000), which leaves 950 by 900.
    EXPECT_EQ(rect.WorldRect(), (Rect{-500, 100, 950, 900}));
}

TEST_F(SceneTest, ASceneTakesItsObjectsWithItButNotTheKeptOnes) {
    Scene& city = world.AddScene("city");
    world.SetCurrentScene(city);
    Handle<SceneObject> house(&SceneObject::Create("house"));
    Handle<SceneObject> manager(&SceneObject::Create("manager"));
    world.KeepAcrossScenes(*manager);
    world.SetCurrentScene(*world.Scenes()[1]);
    // Takes the scene of the house, not the current one, and stays in it without a parent, so it
    // goes with the city.
    Handle<SceneObject> flying(&SceneObject::Create("flying", house.Get()));
    flying->SetParent(nullptr);
    world.RemoveScene(&city);
    EXPECT_FALSE(house || flying);
    EXPECT_TRUE(manager);
}

}  // namespace
}  // namespace dawn
