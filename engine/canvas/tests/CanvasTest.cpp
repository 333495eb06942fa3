#include <gtest/gtest.h>

#include "engine/canvas/Canvas.h"
#include "engine/canvas/Widgets.h"
#include "engine/content/Assets.h"
#include "engine/scene/RectTransform.h"
#include "engine/scene/World.h"

namespace dawn {
namespace {

struct CanvasTest : testing::Test {
    Frame frame;
    World world;
    Lifetime life;
    SceneObject& root = Canvas::Create("canvas").Owner();

    void Pass(int frames = 1) {
        for (int i = 0; i < frames; ++i) frame.Run(0.02);
    }
    static Vector2 PixelOf(const SceneObject& object) {
        return Screen::Get().ToPixel(object.Rect()->WorldRect().Center());
    }
    void Tap(const SceneObject& object) {
        Input::Get().Tap(PixelOf(object));
        Pass(2);
    }
};

TEST_F(CanvasTest, AColumnGivesItsChildrenRoomAndClosesGaps) {
    SceneObject& column = Widgets::Box("column", root);
    column.Rect()->Stretch();
    Label& text = Widgets::Text("text", column);
    text.SetText(
        "A long text that needs several lines on a screen which is as narrow as this one is, and then some more");
    SceneObject& first = Widgets::Box("first", column);
    Widgets::SetSize(first, {100, 200});
    SceneObject& second = Widgets::Box("second", column);
    Widgets::SetSize(second, {100, 300});
    Pass();
    EXPECT_EQ(text.Owner().Rect()->Size().x, 1080);
    EXPECT_GT(text.Owner().Rect()->Size().y, text.size * 2.5f);
    const float below = second.Rect()->WorldRect().Top();
    EXPECT_NEAR(below, first.Rect()->WorldRect().y - 16, 0.1f);
    first.SetActive(false);
    Pass();
    EXPECT_NEAR(second.Rect()->WorldRect().Top(), below + 216, 0.1f);
}

TEST_F(CanvasTest, TapsReachTheTopmostControl) {
    std::string taps;
    auto add = [&](const char* name, SceneObject& parent) -> Button& {
        Button& button = Widgets::TextButton(name, parent);
        Widgets::SetSize(button.Owner(), {200, 100});
        button.Clicks().Subscribe(life, [&taps, name] { taps += name; });
        return button;
    };
    Button& low = add("a", root);
    Canvas& above = Canvas::Create("above", 5);
    Button& high = add("b", above.Owner());
    Pass();
    Tap(low.Owner());
    high.SetInteractable(false);
    Tap(low.Owner());
    above.Owner().SetActive(false);
    Tap(low.Owner());
    EXPECT_EQ(taps, "ba");
    EXPECT_FALSE(Screen::Get().Find({5, 5}));
}

TEST_F(CanvasTest, KnowsWhatCanBeRead) {
    SceneObject& window = Widgets::Box("window", root);
    window.Add<Mask>();
    Widgets::SetSize(window, {400, 200});
    auto write = [&](const char* text, Vector2 place) -> SceneObject& {
        Label& label = Widgets::Text("text", window);
        label.SetText(text);
        Widgets::Float(label.Owner(), {0.5f, 0.5f}, place, {300, 150});
        return label.Owner();
    };
    write("<b>Two</b> words and 💧, so long that they need several lines", {});
    write("scrolled away", {0, 900});
    write("faded", {}).Add<CanvasGroup>().alpha = 0;
    write("hidden", {}).SetActive(false);
    write("Рассвет", {10, 0});
    EXPECT_EQ(Screen::Get().Texts(),
              (std::vector<std::string>{"Two words and 💧, so long that they need several lines", "Рассвет"}));
}

}  // namespace
}  // namespace dawn
