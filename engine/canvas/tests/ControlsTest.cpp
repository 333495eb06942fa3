/*
 * Plays canvas controls through simulated pointer and key input and checks what they report. Each
 * test builds a control under the shared canvas root, runs frames, sends input, runs frames again
 * and compares what its subscriptions gathered. Pixels are worked out from world rects, so a
 * control needs its frames before anything taps it.
 */
#include <gtest/gtest.h>

#include "engine/canvas/Canvas.h"
#include "engine/canvas/ScrollView.h"
#include "engine/canvas/Widgets.h"
#include "engine/scene/RectTransform.h"
#include "engine/scene/World.h"
#include "engine/system/Device.h"

namespace dawn {
namespace {

// Played with the pointer and the keys, as a player does.
struct ControlsTest : testing::Test {
    Frame frame;
    World world;
    Lifetime life;
    SceneObject& root = Canvas::Create("canvas").Owner();
    Input& input = Input::Get();

    void Pass(int frames = 1) {
        for (int i = 0; i < frames; ++i) frame.Run(0.02);
    }
    // The part is a share of the object's rect: {0.5, 0.5} is its centre, and 1.04 lies a little
    // beyond its far edge.
    static Vector2 PixelOf(const SceneObject& object, Vector2 part = {0.5f, 0.5f}) {
        const Rect rect = object.Rect()->WorldRect();
        return Screen::Get().ToPixel({rect.x + rect.width * part.x, rect.y + rect.height * part.y});
    }
    // Takes a few frames, as a hand does.
    void Drag(Vector2 from, Vector2 to) {
        // The press has a frame to itself before the first move. The pointer stays down at the
        // end, so a test can look at the control while it is held.
        input.PointerDown(from);
        Pass();
        for (int i = 1; i <= 5; ++i) {
            input.PointerMove(Lerp(from, to, static_cast<float>(i) / 5));
            Pass();
        }
    }
};

// A window 1000 high shows a column 3000 high with ten buttons in it. Each tapped row adds its
// digit to taps, so an empty string means that no button was pressed.
struct ScrollingTest : ControlsTest {
    SceneObject& window = Widgets::Box("window", root);
    ScrollView& view = window.Add<ScrollView>();
    std::vector<Handle<Button>> rows;
    std::string taps;

    ScrollingTest() {
        window.MakeRect().sizeDelta = {600, 1000};
        SceneObject& column = Widgets::Box("column", window);
        // Anchors and pivot are all at {0.5, 1}, so the column hangs from the window's upper edge
        // and the list starts at a normalized position of 1.
        column.MakeRect().anchorMin = column.MakeRect().anchorMax = {0.5f, 1};
        column.MakeRect().pivot = {0.5f, 1};
        column.MakeRect().sizeDelta = {600, 3000};
        view.content = &column;
        for (int i = 0; i < 10; ++i) {
            Button& row = Widgets::TextButton("row", column);
            Widgets::SetSize(row.Owner(), {600, 280});
            row.Clicks().Subscribe(life, [this, i] { taps += std::to_string(i); });
            rows.emplace_back(&row);
        }
        Pass(2);
    }
};

TEST_F(ScrollingTest, ADragMovesTheListAndPressesNothingInIt) {
    std::vector<float> heights;
    view.Positions().Subscribe(life, [&](Vector2 position) { heights.push_back(position.y); });
    EXPECT_EQ(heights, std::vector{1.0f}) << "the first value comes at once";
    const Vector2 start = PixelOf(rows[1]->Owner());
    const float before = rows[1]->Owner().Rect()->WorldRect().y;
    Drag(start, start + Vector2{0, 400});
    input.PointerUp(start + Vector2{0, 400});
    EXPECT_NEAR(rows[1]->Owner().Rect()->WorldRect().y, before + 400 / Screen::Get().PixelsPerUnit(), 40);
    Pass(200);  // it rolls on, and comes to rest
    EXPECT_LT(heights.back(), 0.9f);
    EXPECT_EQ(taps, "");
    // Shows that rows do answer once the list is at rest; otherwise the empty string above would
    // prove nothing.
    input.Tap(PixelOf(window));
    Pass();
    EXPECT_EQ(taps.size(), 1u);
}

TEST_F(ScrollingTest, ATapStopsAListThatRuns) {
    const Vector2 start = PixelOf(window), end = start + Vector2{0, 400};
    const auto place = [this] { return rows[0]->Owner().Rect()->WorldRect().y; };
    Drag(start, end);
    input.PointerUp(end);
    Pass(3);
    input.Tap(start);
    Pass();
    const float stopped = place();
    Pass(20);
    EXPECT_EQ(place(), stopped);
    EXPECT_EQ(taps, "") << "it was not meant for what passed there";
    input.Tap(start);
    Pass();
    EXPECT_EQ(taps.size(), 1u);

    Drag(start, end);
    // The pointer stays down and still for 50 frames, so the speed of the drag is gone before the
    // release.
    Pass(50);
    const float held = place();
    input.PointerUp(end);
    Pass(20);
    EXPECT_NEAR(place(), held, 1) << "the finger had come to rest";
}

TEST_F(ScrollingTest, ASwipeThatMovesNothingLeavesTheNextTapAlone) {
    // The swipe goes only sideways, and the column is as wide as its window, so the list has
    // nowhere to go. The tap after it must reach a row, unlike one that stops a rolling list.
    const Vector2 start = PixelOf(window), end = start + Vector2{250, 0};
    Drag(start, end);
    input.PointerUp(end);
    Pass(3);
    input.Tap(start);
    Pass();
    EXPECT_EQ(taps.size(), 1u);
}

TEST_F(ScrollingTest, SpringsBackFromBeyondItsEnds) {
    const Vector2 start = PixelOf(window);
    Drag(start, start - Vector2{0, 500});
    // Checked while the pointer still holds the list past its start, where the position exceeds 1.
    // The spring is given its time only after PointerUp.
    EXPECT_GT(view.NormalizedPosition().y, 1.05f);
    input.PointerUp(start - Vector2{0, 500});
    Pass(100);
    EXPECT_NEAR(view.NormalizedPosition().y, 1, 1e-3f);

    view.movement = ScrollMovement::Clamped;
    Drag(start, start - Vector2{0, 500});
    EXPECT_NEAR(view.NormalizedPosition().y, 1, 1e-3f);
}

TEST_F(ScrollingTest, TurnsWithTheWheelAndReveals) {
    input.PointerMove(PixelOf(window));
    input.Wheel(-2);
    Pass(2);
    EXPECT_LT(view.NormalizedPosition().y, 0.95f);
    // The last row starts out below the window, so the tap can only press it if Reveal has brought
    // it in.
    view.Reveal(rows[9]->Owner());
    Pass();
    input.Tap(PixelOf(rows[9]->Owner()));
    Pass();
    EXPECT_EQ(taps, "9");
}

TEST_F(ControlsTest, ASliderFollowsThePointer) {
    Slider& slider = Widgets::Bar("slider", root);
    slider.Owner().MakeRect().sizeDelta = {500, 60};
    slider.high = 10;
    slider.isWhole = true;
    std::string values;
    slider.Changes().Subscribe(life, [&](float value) { values += std::to_string(static_cast<int>(value)) + " "; });
    Pass();
    // With ten steps over the bar, 0.31 gives 3 and 0.51 gives 5. On the way 4 is heard once,
    // though several moves fall on it, since only a new whole value is told.
    Drag(PixelOf(slider.Owner(), {0.31f, 0.5f}), PixelOf(slider.Owner(), {0.51f, 0.5f}));
    input.PointerMove({100000, 0});
    Pass();
    input.PointerUp({100000, 0});
    Pass();
    EXPECT_EQ(values, "3 4 5 10 ");
    const Vector2 end = PixelOf(slider.Owner(), {0.21f, 0.5f});
    // Relies on the value 10 from the drag before: the knob stands at the right end and reaches
    // past the bar, so a press 20 units outside (0.04 of 500) takes hold.
    Drag(PixelOf(slider.Owner(), {1.04f, 0.5f}), end);
    input.PointerUp(end);
    Pass();
    EXPECT_EQ(slider.Value(), 2) << "the outer half of its knob can be held, too";
    slider.SetInteractable(false);
    input.Tap(PixelOf(slider.Owner(), {0.1f, 0.5f}));
    Pass();
    EXPECT_EQ(slider.Value(), 2);
}

TEST_F(ControlsTest, WritingGoesWhereThePlayerTapped) {
    InputField& name = Widgets::Input("name", root);
    name.Owner().MakeRect().sizeDelta = {500, 80};
    name.limit = 6;
    name.allowed = "[\\p{L}]";
    std::string heard;
    name.Changes().Subscribe(life, [&](const std::string& text) { heard += text + " "; });
    name.Ended().Subscribe(life, [&](const std::string& text) { heard += "= " + text; });
    Pass();
    input.Type("lost");
    input.Tap(PixelOf(name.Owner()));
    // The digit is not allowed and drops out, which leaves four letters. Backspace leaves three,
    // and of the next four only three fit the limit of 6. So the limit counts letters, not their
    // bytes.
    input.Type("Ан1на");
    input.KeyDown(Key::Backspace);
    input.Type("ушка");
    input.KeyDown(Key::Enter);
    input.Type("lost");
    Pass();
    EXPECT_EQ(heard, "Анна Анн Аннушк = Аннушк");
    name.SetText("");
    input.Tap(PixelOf(name.Owner()));
    input.Tap({5, 5});  // beside it
    input.Type("lost");
    Pass();
    EXPECT_EQ(name.Text(), "");
}

TEST_F(ControlsTest, WhoeverWritesMovesSelectsAndConfirms) {
    InputField& name = Widgets::Input("name", root);
    name.Owner().MakeRect().sizeDelta = {900, 80};
    name.limit = 12;
    Device device(testing::TempDir());
    std::string copied;
    device.copyToClipboard = [&](const std::string& text) { copied = text; };
    int confirmed = 0;
    name.Confirmed().Subscribe(life, [&] { ++confirmed; });
    Pass();
    // Each case starts with the cursor at the end of the text, presses its keys in order, then
    // types. The emoji is several code points, yet one Backspace removes it whole.
    struct Case {
        std::vector<Key> keys;
        std::string typed, text;
    };
    for (const Case& c : std::initializer_list<Case>{
             {{Key::Home}, "x", "xодна 👩‍⚕️ вода"},
             {{Key::WordLeft, Key::Backspace, Key::Backspace}, "", "одна вода"},
             {{Key::Left, Key::Delete}, "ы", "одна 👩‍⚕️ воды"},
             {{Key::SelectWordLeft}, "суп", "одна 👩‍⚕️ суп"},
             {{Key::Home, Key::SelectRight, Key::SelectRight, Key::Cut}, "", "на 👩‍⚕️ вода"},
             {{Key::SelectAll, Key::Right}, "!", "одна 👩‍⚕️ вода!"},
             {{Key::SelectAll, Key::Left, Key::WordDelete}, "", "👩‍⚕️ вода"},
             {{Key::SelectAll}, "longer than there is room", "longer than "},
             {{Key::WordBackspace, Key::WordBackspace, Key::WordBackspace}, "", ""},
         }) {
        // Without a limit the starting text goes in whole; only the case that ends as "longer than
        // ", exactly 12 characters, gets a limit back.
        name.limit = 0;
        name.SetText("одна 👩‍⚕️ вода");
        name.limit = c.text.starts_with("longer") ? 12 : 0;
        name.Focus();
        for (Key key : c.keys) input.KeyDown(key);
        input.Type(c.typed);
        Pass();
        EXPECT_EQ(name.Text(), c.text);
    }
    EXPECT_EQ(copied, "од");
    name.SetText("first second");
    input.Tap(PixelOf(name.Owner(), {0.05f, 0.5f}));  // into the first word
    input.Type("-");
    Pass();
    EXPECT_NE(name.Text().find('-'), name.Text().npos);
    EXPECT_LT(name.Text().find('-'), 6u);
    const std::string written = name.Text();
    input.KeyDown(Key::Enter);
    input.Type("lost");
    Pass();
    EXPECT_EQ(confirmed, 1);
    EXPECT_EQ(name.Text(), written);
}

TEST_F(ControlsTest, AListOfChoicesClosesAfterOne) {
    Dropdown& languages = Widgets::Choice("language", root);
    languages.Owner().MakeRect().sizeDelta = {400, 80};
    languages.options = {"English", "Русский"};
    int chosen = -1;
    languages.Changes().Subscribe(life, [&](int index) { chosen = index; });
    Pass();
    input.Tap(PixelOf(languages.Owner()));
    Pass(2);
    SceneObject* list = languages.Owner().FindChild("options");
    ASSERT_TRUE(list);
    input.Tap(PixelOf(list->Child(1)));
    Pass(2);
    EXPECT_EQ(chosen, 1);
    // The list is a child only while it is open, so its absence is how the test sees that the
    // choice closed it.
    EXPECT_FALSE(languages.Owner().FindChild("options"));
    input.Tap(PixelOf(languages.Owner()));
    Pass(2);
    EXPECT_TRUE(languages.Owner().FindChild("options"));
    input.Tap({5, 5});
    Pass(2);
    EXPECT_FALSE(languages.Owner().FindChild("options"));
}

TEST_F(ControlsTest, AButtonMayGoInItsOwnClick) {
    Button& button = Widgets::TextButton("button", root);
    button.Owner().MakeRect().sizeDelta = {200, 100};
    int clicks = 0;
    button.Clicks().Subscribe(life, [&] {
        ++clicks;
        // The button goes while its click is still being told, and the second subscriber must be
        // called all the same.
        Destroy(&button.Owner());
    });
    button.Clicks().Subscribe(life, [&] { ++clicks; });
    Pass();
    input.Tap(PixelOf(button.Owner()));
    input.Tap(PixelOf(button.Owner()));
    Pass(2);
    EXPECT_EQ(clicks, 2) << "of one click, all are told";
}

}  // namespace
}  // namespace dawn
