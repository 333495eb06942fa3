/*
 * Checks how pointer, wheel and key reports turn into handler calls and gestures. A test places
 * named rectangles in one of two raycasters, reports input, and runs a real frame; only then do
 * the handlers fire and write into one shared string. Running a frame also hands that string back
 * and empties it, so an expectation covers what happened since the last run, in order. The gesture
 * tests use the same setup and write stream events into the same string.
 */
#include "engine/input/Input.h"

#include <gtest/gtest.h>

#include "engine/input/QuickTaps.h"
#include "engine/scene/RectTransform.h"
#include "engine/scene/World.h"

namespace dawn {
namespace {

// The handlers add words that end in a space, while OnText adds the bare text. The fixture has to
// clear this string, since it outlives a single test.
std::string calls;

// A rectangle of 100 x 100 pixels that writes down what happens to it.
struct Tapped : Behaviour, IPointerDownHandler, IPointerUpHandler, IPointerClickHandler {
    void Note(const char* what) { calls += Owner().Name() + "." + what + " "; }
    void OnPointerDown(PointerEvent&) override { Note("down"); }
    void OnPointerUp(PointerEvent&) override { Note("up"); }
    // The count goes on past two while taps follow quickly, so the third and fourth read as
    // "click" again.
    void OnPointerClick(PointerEvent& event) override { Note(event.clicks == 2 ? "double" : "click"); }
};
struct Hovered : Behaviour, IPointerEnterHandler, IPointerExitHandler {
    void OnPointerEnter(PointerEvent&) override { calls += Owner().Name() + ".enter "; }
    void OnPointerExit(PointerEvent&) override { calls += Owner().Name() + ".exit "; }
};
struct Dragged : Behaviour, IDragBeginHandler, IDragHandler, IDragEndHandler {
    void OnDragBegin(PointerEvent&) override { calls += Owner().Name() + ".begin "; }
    void OnDrag(PointerEvent&) override { calls += Owner().Name() + ".drag "; }
    void OnDragEnd(PointerEvent&) override { calls += Owner().Name() + ".end "; }
};
struct DropPlace : Behaviour, IDropHandler {
    // The name tells what was dragged, which may be a parent of what was pressed: "box.drop:list"
    // comes from a press on the button in the list.
    void OnDrop(PointerEvent& event) override { calls += Owner().Name() + ".drop:" + event.dragged->Name() + " "; }
};
struct Field : Behaviour, ISelectHandler, IDeselectHandler, ITypingHandler, ISubmitHandler {
    void OnSelect() override { calls += "select "; }
    void OnDeselect() override { calls += "deselect "; }
    void OnText(std::string_view text) override { calls += text; }
    // Backspace is used up here and leaves no trace in the string. Enter is refused, and Input
    // then turns it into OnSubmit.
    bool OnKey(Key key) override { return key == Key::Backspace; }
    void OnSubmit() override { calls += "submit "; }
};

// A hit carries only the object, so its own isUI stays false even for controls; the layer is told
// by IsUI().
struct Rectangles : IRaycaster {
    explicit Rectangles(bool isUI) : isUI(isUI) {}
    PointerHit Raycast(Vector2 pixel) override {
        // Whatever was made last lies on top. A child is made after its parent, so it is found
        // first where both cover the pixel.
        for (auto object = objects.rbegin(); object != objects.rend(); ++object) {
            // Handles of destroyed objects stay in the list, so the handle must be tested before
            // it is used.
            if (*object && (*object)->IsActive() && (*object)->Rect()->WorldRect().Contains(pixel)) return {*object};
        }
        return {};
    }
    bool IsUI() const override { return isUI; }
    bool isUI;
    std::vector<Handle<SceneObject>> objects;
};

struct InputTest : testing::Test {
    InputTest() {
        calls.clear();
        // The world is added first on purpose of no test: controls are asked before it whatever
        // the order here.
        input.Add(life, world2D);
        input.Add(life, controls);
    }
    // The center is in the pixels of the pointer, also below a parent. With {100, 100} the
    // rectangle reaches from 50 to 150 both ways.
    SceneObject& Make(Rectangles& where, const char* name, Vector2 center, SceneObject* parent = nullptr) {
        SceneObject& object = SceneObject::Create(name, parent);
        object.MakeRect();
        object.SetPosition({center.x, center.y, 0});
        where.objects.emplace_back(&object);
        return object;
    }
    std::string Run(double seconds = 0.01) {
        frame.Run(seconds);
        return std::exchange(calls, {});
    }
    std::string Press(Vector2 at) { return input.PointerDown(at), Run(); }
    std::string MoveTo(Vector2 at) { return input.PointerMove(at), Run(); }
    std::string Release(Vector2 at) { return input.PointerUp(at), Run(); }

    // The order of these members matters. Input belongs to the frame, so the frame must exist
    // before Input::Get(). The lifetime comes last and so ends first, while the raycasters that
    // Input points to still exist.
    Frame frame;
    World world;
    Input& input = Input::Get();
    Rectangles world2D{false}, controls{true};
    Lifetime life;
};

TEST_F(InputTest, AClickNeedsItsPressAndControlsCoverTheWorld) {
    Make(controls, "button", {100, 100}).Add<Tapped>();
    Make(world2D, "house", {100, 100}).Add<Tapped>();
    Make(world2D, "tree", {300, 100}).Add<Tapped>();
    input.Tap({100, 100});
    EXPECT_EQ(Run(), "button.down button.up button.click ");
    input.Tap({100, 100});
    EXPECT_EQ(Run(), "button.down button.up button.double ");
    EXPECT_EQ(Press({300, 100}), "tree.down ");
    // The release goes to what was pressed, wherever the pointer is by then. Neither object gets a
    // click, as press and release must meet on the same one.
    EXPECT_EQ(Release({100, 100}), "tree.up ");
    EXPECT_EQ(Press({900, 900}) + Release({100, 100}), "");
}

TEST_F(InputTest, ADragOfTheListBelowEndsThePressOfItsButton) {
    SceneObject& list = Make(controls, "list", {100, 100});
    list.Add<Dragged>();
    Make(controls, "button", {100, 100}, &list).Add<Tapped>();
    Make(controls, "box", {300, 100}).Add<DropPlace>();
    EXPECT_EQ(Press({100, 100}), "button.down ");
    EXPECT_EQ(MoveTo({120, 100}), "") << "a hand slips";
    // 20 pixels from the press still count as resting, 25 do not. The button can't be dragged, so
    // its parent takes over, and the button gets its "up" without a click.
    EXPECT_EQ(MoveTo({125, 100}), "list.begin button.up list.drag ");
    EXPECT_EQ(Release({100, 100}), "list.drag list.end ");
    Press({100, 100});
    // No movement was reported here. The release itself brings the pointer 200 pixels further, so
    // the drag begins, moves, drops and ends within one frame, with the drop before the end.
    EXPECT_EQ(Release({300, 100}), "list.begin button.up list.drag box.drop:list list.end ");
}

// A frame may take so long that the player taps twice in it, or while the next picture is made.
TEST_F(InputTest, ATapCountsForWhatWasThereWhenItWasMade) {
    struct Closing : Behaviour, IPointerClickHandler {
        void OnPointerClick(PointerEvent&) override { Owner().SetActive(false); }
    };
    // The button stays where it is, but its list is declared to mean something else, and that
    // covers the button below it.
    struct Changing : Behaviour, IPointerClickHandler {
        void OnPointerClick(PointerEvent&) override { Input::Get().StandsForAnother(*Owner().Parent()); }
    };
    const std::string click = "button.down button.up button.click ", second = "button.down button.up button.double ";
    struct Case {
        const char* what;
        Callback<void(SceneObject&)> add;
        std::string both, inTheNextFrame, later;
    };
    // When the button closes itself, the second tap is lost and doesn't fall through to the house;
    // only the later tap reaches that. Lost taps don't count as clicks either: after the sale, the
    // later tap is still the "double" of the first one. QuickTaps outweighs StandsForAnother, so
    // there all four taps count.
    const Case cases[] = {
        {"the same button", [](SceneObject&) {}, click + second, click, click},
        {"the first one closes it", [](SceneObject& button) { button.Add<Closing>(); }, click, "",
         "house.down house.up house.click "},
        {"it sells something else now", [](SceneObject& button) { button.Add<Changing>(); }, click, "", second},
        {"it leads to the next thing", [](SceneObject& button) { button.Add<Changing>(), button.Add<QuickTaps>(); },
         click + second, click, click},
    };
    Make(world2D, "house", {100, 100}).Add<Tapped>();
    for (const Case& c : cases) {
        SceneObject& list = SceneObject::Create("list");
        SceneObject& button = Make(controls, "button", {100, 100}, &list);
        button.Add<Tapped>();
        c.add(button);
        const auto tap = [this] { return input.Tap({100, 100}), Run(); };
        input.Tap({100, 100});
        // Two taps are waiting by now, one from the line above and one from the lambda, and both
        // are handled in the same frame.
        EXPECT_EQ(tap(), c.both) << c.what;
        EXPECT_EQ(tap(), c.inTheNextFrame) << c.what;
        Run(0.1);
        EXPECT_EQ(tap(), c.later) << c.what;
        Destroy(&list);
        // A second of rest keeps the first tap of the next case from being counted as a
        // double-click.
        Run(1);
    }
}

// The first click of a hand closes a button or brings one, and the second one comes too soon to be meant for what is
// there now.
TEST_F(InputTest, ADoubleClickTapsNothingThatItsFirstClickHasBrought) {
    struct Changing : Behaviour, IPointerClickHandler {
        Handle<SceneObject> other;
        void OnPointerClick(PointerEvent&) override { other->SetActive(!other->IsActive()); }
    };
    const Vector2 there{100, 100};
    // The moments are the hand's clock and are independent of the frames, which advance by 0.01
    // for the press and again for the release. The hand lets go after 0.02, so with 0.12 between
    // the clicks, 0.1 passes from the release to the next press.
    const auto click = [this](Vector2 at, double moment) {
        input.PointerDown(at, 0, moment);
        const std::string down = Run();
        input.PointerUp(at, 0, moment + 0.02);
        return down + Run();
    };
    SceneObject& button = Make(controls, "button", there);
    button.Add<Tapped>();
    const std::string tapped = "button.down button.up button.click ", again = "button.down button.up button.double ";
    const std::string paid = "buy.down buy.up buy.click ";
    struct Case {
        const char* what;
        bool opensSomething;
        double between, frame;  // between the clicks by the hand's clock, and by that of the frames
        Vector2 first, second;
        std::string calls;
        bool isPrice = false;
    };
    // The hand's clock decides: 0.12 is too soon even if the frames took 0.25, and 0.4 is enough
    // even if they took 0.01. A shift of {2, 1} is still the same place. {145, 145} is another
    // place, though still inside the window, which ends at 150.
    const Case cases[] = {
        {"the same button", false, 0.12, 0.12, there, there, tapped + again},
        {"the same price", false, 0.12, 0.12, there, there, tapped, true},
        {"the same price, slowly", false, 0.25, 0.25, there, there, tapped, true},
        {"what has come", true, 0.12, 0.12, there, there, tapped},
        {"the mouse trembles", true, 0.25, 0.25, there, {102, 101}, tapped},
        {"a frame took long", true, 0.12, 0.25, there, there, tapped},
        {"somebody has read it", true, 0.4, 0.01, there, there, tapped + paid},
        {"another place", true, 0.12, 0.12, there, {145, 145}, tapped + paid},
    };
    double now = 100;
    for (const Case& c : cases) {
        SceneObject& window = Make(controls, "buy", there);
        window.Add<Tapped>();
        window.SetActive(false);
        auto& changing = button.Add<Changing>();
        // This concerns the button alone. The window has no QuickTaps, so it follows the ordinary
        // rule for what has newly appeared.
        button.GetOrAdd<QuickTaps>().areTaken = !c.isPrice;
        // The handler switches its object without a test, so it needs one even where nothing shall
        // open.
        changing.other = c.opensSomething ? &window : &SceneObject::Create("nothing");
        std::string all = click(c.first, now);
        Run(0.02);
        Run(c.frame);
        all += click(c.second, now + c.between);
        EXPECT_EQ(all, c.calls) << c.what;
        Destroy(&changing);
        Destroy(&window);
        Run(1);
        now += 10;
    }

    // Whoever buys on and on loses one tap and no more; the next double-click elsewhere buys once.
    const auto buys = [&](int taps, Vector2 where) {
        std::string all;
        // Presses are 0.25 apart by the hand's clock. The second one is lost, and whoever goes on
        // after that is taken to mean it, so six taps give five.
        for (int i = 0; i < taps; ++i, now += 0.25) all += click(where, now), Run(0.2);
        size_t count = 0;
        for (size_t at = 0; (at = all.find(".up", at)) != all.npos; ++at) ++count;
        return count;
    };
    SceneObject& other = Make(controls, "other", {200, 200});
    other.Add<Tapped>();
    other.Add<QuickTaps>().areTaken = false;
    button.Get<QuickTaps>()->areTaken = false;
    EXPECT_EQ(buys(6, there), 5u);
    // The first of these comes only 0.25 after the last tap on the button. It counts, yet the
    // second is lost again: the patience shown there doesn't carry over to another control.
    EXPECT_EQ(buys(2, {200, 200}), 1u);
    now += 10;
    Run(1);

    // It can be dragged at once, and what flies past is caught by whoever has just missed it.
    SceneObject& list = Make(controls, "list", {300, 100});
    list.Add<Dragged>();
    SceneObject& row = Make(controls, "row", {300, 100}, &list);
    row.Add<Tapped>();
    list.SetActive(false);
    // Nothing was hit here, so the quick click that follows is no second half of a double-click
    // and the row takes it.
    EXPECT_EQ(click({300, 100}, now), "");
    list.SetActive(true);
    EXPECT_EQ(click({300, 100}, now + 0.1), "row.down row.up row.click ");
    row.SetActive(false);
    Make(controls, "next", {300, 100}, &list).Add<Tapped>();
    // Only 0.08 has passed since the release on the row, too soon for what now lies there, so
    // "next" gets no "down". The press still serves the list, which is dragged over 30 pixels.
    input.PointerDown({300, 100}, 0, now + 0.2);
    EXPECT_EQ(Run() + MoveTo({330, 100}) + Release({330, 100}), "list.begin list.drag list.end ");
}

TEST_F(InputTest, EntersAndLeavesAlsoWhenThingsMoveUnderTheMouse) {
    SceneObject& panel = Make(controls, "panel", {100, 100});
    panel.Add<Hovered>();
    SceneObject& button = Make(controls, "button", {100, 100}, &panel);
    button.Add<Hovered>();
    // The innermost object is entered first, then those above it.
    EXPECT_EQ(MoveTo({100, 100}), "button.enter panel.enter ");
    button.SetActive(false);
    // The mouse stays over the panel, so that is neither left nor entered again. Hidden objects
    // get no exit call. The next step shows that a frame looks under the mouse without any report
    // of movement.
    EXPECT_EQ(Run(), "");
    button.SetActive(true);
    EXPECT_EQ(Run(), "button.enter ");
    EXPECT_EQ(MoveTo({500, 100}), "button.exit panel.exit ");
}

TEST_F(InputTest, OnlyWhatIsAllowedGetsPresses) {
    SceneObject& allowed = Make(controls, "allowed", {100, 100});
    allowed.Add<Tapped>();
    Make(controls, "other", {300, 100}).Add<Tapped>();
    Press({300, 100});
    // IsBelow also holds for the object itself, or the allowed one could not be tapped below.
    input.Restrict([&](const SceneObject& object) { return object.IsBelow(allowed); });
    EXPECT_EQ(Run(), "other.up ") << "a press from before is let go";
    EXPECT_EQ(Release({300, 100}), "");
    EXPECT_EQ(Press({300, 100}) + Release({100, 100}), "");
    input.Tap({100, 100});
    EXPECT_EQ(Run(), "allowed.down allowed.up allowed.click ");
    input.Restrict({});
    input.Tap({300, 100});
    EXPECT_EQ(Run(), "other.down other.up other.click ");
}

TEST_F(InputTest, AHandlerMayDestroyWhatIsPressed) {
    struct Bomb : Behaviour, IPointerDownHandler, IPointerClickHandler {
        // The object is gone when the release comes. Input keeps it by a handle, which then finds
        // nothing, so no click may follow.
        void OnPointerDown(PointerEvent&) override { Destroy(&Owner()); }
        void OnPointerClick(PointerEvent&) override { calls += "click"; }
    };
    Make(controls, "bomb", {100, 100}).Add<Bomb>();
    EXPECT_EQ(Press({100, 100}) + Release({100, 100}), "");
}

TEST_F(InputTest, TheSelectedFieldGetsTheKeysUntilAPressElsewhere) {
    SceneObject& field = Make(controls, "field", {100, 100});
    field.Add<Field>();
    input.Select(&field);
    input.Type("abc ");
    input.KeyDown(Key::Backspace);
    input.KeyDown(Key::Enter);
    EXPECT_EQ(Run(), "select abc submit ");
    // The answer holds until the next frame, so it can be asked after Run. The press below counts
    // as well, which is why one more empty frame is needed before it turns false.
    EXPECT_TRUE(input.DidAnythingGoDown());
    EXPECT_EQ(Press({500, 500}), "deselect ");
    Run();
    EXPECT_FALSE(input.DidAnythingGoDown());
}

struct GestureTest : InputTest {
    GestureTest() {
        Follow("start", input.gestures.SwipeStart());
        Follow("swipe", input.gestures.Swipe());
        Follow("end", input.gestures.SwipeEnd());
        Follow("in", input.gestures.PinchIn());
        Follow("out", input.gestures.PinchOut());
        Follow("rest", input.gestures.PinchEnd());
    }
    void Follow(std::string name, const Stream<Gesture>& stream) {
        // The name is copied because the subscription outlasts this call; it ends with the
        // fixture's lifetime.
        stream.Subscribe(life, [name](const Gesture& gesture) {
            last = gesture;
            calls += name + (gesture.isOverUI ? "(UI) " : " ");
        });
    }
    static Gesture last;
};
Gesture GestureTest::last;

TEST_F(GestureTest, OneFingerSwipesOnceItReallyMoves) {
    Make(controls, "button", {100, 100});
    EXPECT_EQ(Press({500, 500}), "");
    EXPECT_EQ(MoveTo({505, 500}), "");
    EXPECT_EQ(MoveTo({520, 500}), "start ");
    // The first delta covers the whole way from the press, 520 - 500, and not just the 15 pixels
    // of the last movement.
    EXPECT_EQ(last.delta, (Vector2{20, 0}));
    EXPECT_EQ(MoveTo({100, 100}), "swipe ") << "it began beside the button";
    EXPECT_EQ(Release({100, 100}), "end ");
    // Whether a gesture is over the UI is settled where it begins, so it stays so after leaving
    // the button. The release adds no "swipe", as the pointer hasn't moved since.
    EXPECT_EQ(Press({100, 100}) + MoveTo({500, 100}) + Release({500, 100}), "start(UI) end(UI) ");
    input.gestures.ignoresUI = true;
    EXPECT_EQ(Press({100, 100}) + MoveTo({500, 100}) + Release({500, 100}), "start end ");
    input.gestures.isOn = false;
    EXPECT_EQ(Press({100, 100}) + MoveTo({500, 100}) + Release({500, 100}), "");
}

TEST_F(GestureTest, ASecondFingerPinchesAndTheLastOneBeginsAnew) {
    Press({500, 500});
    MoveTo({530, 500});
    input.PointerDown({730, 500}, 1);
    Run();
    input.PointerMove({700, 500}, 1);
    // The fingers are 200 apart at first and 170 now. The pinch is told before the end of the
    // swipe that it replaces.
    EXPECT_EQ(Run(), "in end ");
    input.PointerMove({830, 500}, 1);
    EXPECT_EQ(Run(), "out ");
    // The distance grew from 170 to 300.
    EXPECT_EQ(last.pinch, 130);
    input.PointerUp({830, 500}, 1);
    EXPECT_EQ(Run(), "rest ");
    EXPECT_EQ(MoveTo({560, 500}), "start ");
    // The remaining finger starts a new swipe from where it was during the pinch, not from its
    // press at 500.
    EXPECT_EQ(last.start, (Vector2{530, 500}));
}

TEST_F(GestureTest, TheWheelPinchesUntilItRests) {
    input.Wheel(1);
    EXPECT_EQ(Run(0.1), "out ");
    input.Wheel(-1);
    // Another 0.1 without a turn is not yet a rest; the pinch ends only in the frame after that.
    EXPECT_EQ(Run(0.1) + Run(0.1), "in ");
    EXPECT_EQ(Run(0.11), "rest ");
}

}  // namespace
}  // namespace dawn
