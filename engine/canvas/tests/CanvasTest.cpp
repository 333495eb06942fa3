#include <gtest/gtest.h>

#include "engine/canvas/Canvas.h"
#include "engine/canvas/WidePlace.h"
#include "engine/canvas/Widgets.h"
#include "engine/content/Assets.h"
#include "engine/input/StandsStill.h"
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

TEST_F(CanvasTest, WhatFillsARowGivesItsRoomBack) {
    SceneObject& row = Widgets::Row("row", root);
    Widgets::SetSize(row, {800, 100});
    SceneObject& first = Widgets::Box("first", row);
    Widgets::SetSize(first, {100, 50});
    SceneObject& group = Widgets::Row("group", row);
    group.GetOrAdd<LayoutElement>().flexible = {1, -1};
    SceneObject& gap = SceneObject::Create("gap", &group);
    gap.MakeRect();
    gap.Add<LayoutElement>().flexible = {1, -1};
    Widgets::SetSize(Widgets::Box("last", group), {100, 50});
    Pass();
    const float right = group.Rect()->WorldRect().Right();
    Widgets::SetSize(first, {400, 50});
    Pass();
    EXPECT_NEAR(group.Rect()->WorldRect().Right(), right, 0.1f);
}

TEST_F(CanvasTest, AWideRoomHasColumnsSideBySide) {
    struct Case {
        const char* what;
        bool folds;
        std::vector<float> heights;
        std::vector<Vector2> places;  // of their upper left corners, downwards
    };
    for (const Case& each : {
             Case{"a list, line by line", false, {50, 80, 50}, {{0, 0}, {310, 0}, {0, 90}}},
             Case{"as in a newspaper", true, {100, 60, 150}, {{0, 0}, {0, 110}, {310, 0}}},
         }) {
        SceneObject& column = Widgets::Box("column", root);
        LayoutGroup& group = *column.Get<LayoutGroup>();
        group.SetPadding(0);
        group.spacing = {10, 10};
        group.align = {0, 1};
        group.page = 300;
        group.folds = each.folds;
        for (const float height : each.heights) {
            SceneObject& member = Widgets::Box("member", column);
            member.Add<LayoutElement>().preferred = {-1, height};
        }
        const auto placesIn = [&](float width) {
            column.MakeRect().SetSize({width, 400});
            RebuildLayout(column);
            std::vector<Vector2> places;
            const Rect room = column.Rect()->WorldRect();
            for (size_t i = 0; i < column.ChildCount(); ++i) {
                const Rect member = column.Child(i).Rect()->WorldRect();
                places.push_back({member.x - room.x, room.Top() - member.Top()});
            }
            return places;
        };
        EXPECT_EQ(placesIn(610), each.places) << each.what;
        EXPECT_EQ(placesIn(500)[2].x, 0) << "one column is enough for a narrow room";
    }
}

// A note below a title is the end of its part, and not the title of the next one.
TEST_F(CanvasTest, NoTitleStandsAloneAtTheFootOfAColumn) {
    SceneObject& column = Widgets::Box("column", root);
    LayoutGroup& group = *column.Get<LayoutGroup>();
    group.SetPadding(0);
    group.page = 300;
    group.folds = true;
    const auto add = [&](const char* name, float height, float letters) -> SceneObject& {
        SceneObject& member = letters > 0 ? Widgets::Text(name, column).Owner() : Widgets::Box(name, column);
        if (letters > 0) member.Get<Label>()->SetText(name);
        if (letters > 0) member.Get<Label>()->size = letters;
        member.GetOrAdd<LayoutElement>().preferred = {-1, height};
        return member;
    };
    add("picture", 200, 0);
    const SceneObject &title = add("What the town made", 40, 40), &note = add("Nothing", 30, 28);
    const SceneObject &next = add("Worth doing", 40, 40), &list = add("list", 150, 0);
    column.MakeRect().SetSize({620, 400});
    RebuildLayout(column);
    const auto left = [](const SceneObject& one) { return one.Rect()->WorldRect().x; };
    EXPECT_EQ(left(title), left(note));
    EXPECT_EQ(left(next), left(list));
    EXPECT_GT(left(list), left(title));
}

TEST_F(CanvasTest, AFrameFitsItsContentWithinItsLimits) {
    SceneObject& window = Widgets::Box("window", root);
    Widgets::Float(window, {0.5f, 0.5f}, {}, {600, 600});
    window.Get<LayoutGroup>()->SetPadding(10);
    auto& fitter = window.Add<SizeFitter>();
    fitter.width = true;
    fitter.most = {300, 300};
    auto& content = Widgets::Box("content", window).Add<LayoutElement>();
    struct Case {
        float least, content, expected;
    };
    for (const Case& c : {Case{0, 50, 70}, {100, 50, 100}, {100, 200, 220}, {100, 500, 300}, {400, 500, 400}}) {
        fitter.least = {c.least, c.least};
        content.preferred = {c.content, c.content};
        Pass();
        EXPECT_EQ(window.Rect()->Size(), (Vector2{c.expected, c.expected})) << c.least << " " << c.content;
    }
}

TEST_F(CanvasTest, AWindowFollowsTheShapeOfTheScreen) {
    SceneObject& window = Widgets::Box("window", root);
    Widgets::Float(window, {0.5f, 0.5f}, {}, {1036, 600});
    window.Add<SizeFitter>([](SizeFitter& fitter) { fitter.most = {0, 1930}, fitter.widest = 3000; });
    window.Get<LayoutGroup>()->page = 860;
    for (int i = 0; i < 4; ++i) Widgets::Box("member", window).Add<LayoutElement>().preferred = {-1, 400};
    const Vector2 before = Application::Get().windowSize;
    const auto sizeIn = [&](Vector2 screen) {
        Application::Get().windowSize = screen;
        Pass();
        return window.Rect()->Size();
    };
    const Vector2 onAPhone = sizeIn({1080, 2196}), onADesk = sizeIn({1920, 1080});
    EXPECT_EQ(onAPhone.x, 1036);
    EXPECT_GT(onADesk.x, onAPhone.x);
    EXPECT_LT(onADesk.y, onAPhone.y);
    EXPECT_EQ(sizeIn({1080, 2196}), onAPhone);
    Application::Get().windowSize = before;
}

TEST_F(CanvasTest, WhatHasAPlaceInWideWindowsComesBackFromThere) {
    SceneObject& row = Widgets::Row("row", root);
    SceneObject& first = Widgets::Box("first", row);
    Widgets::Box("second", row);
    first.Add(std::make_shared<WidePlace>(root, WideSpot{.at = Vector2{1, 0}, .by = Vector2{-20, 0}}));
    const Vector2 before = Application::Get().windowSize;
    Application::Get().windowSize = Vector2{1920, 1080};
    EXPECT_EQ(first.Parent(), &root);
    EXPECT_EQ(first.Rect()->anchorMin, Vector2(1, 0));
    Application::Get().windowSize = before;
    EXPECT_EQ(first.Parent(), &row);
    EXPECT_EQ(first.SiblingIndex(), 0u);
    EXPECT_FALSE(first.Get<LayoutElement>()->ignored);
}

TEST_F(CanvasTest, WhatAShapeHidesStaysHiddenWhoeverShowsIt) {
    SceneObject& onPhones = Widgets::Box("onPhones", root);
    SceneObject& onDesks = Widgets::Box("onDesks", root);
    onPhones.Add(std::make_shared<WidePlace>(root, WideSpot{.hidden = true}));
    onDesks.Add(std::make_shared<WidePlace>(root, WideSpot{.only = true}));
    const auto showAgain = [&] {
        for (SceneObject* part : {&onPhones, &onDesks}) {
            part->SetActive(false);
            part->SetActive(true);
        }
        return std::pair(onPhones.IsActive(), onDesks.IsActive());
    };
    const Vector2 before = Application::Get().windowSize;
    EXPECT_EQ(showAgain(), std::pair(true, false));
    Application::Get().windowSize = Vector2{1920, 1080};
    EXPECT_EQ(showAgain(), std::pair(false, true));
    onPhones.SetActive(false);
    Application::Get().windowSize = before;
    EXPECT_FALSE(onPhones.IsActive()) << "it was switched off meanwhile";
    EXPECT_EQ(showAgain(), std::pair(true, false));
}

// Writes down the colours of letters.
struct Writing : Painter {
    std::vector<Color> letters;

    void DrawText(const Placed&, const TextLayout&, Color color) override { letters.push_back(color); }
    void DrawLook(const Placed&, const Look&, Color) override {}
    void DrawSprite(const Placed&, const Sprite&, Color, FillWay, float) override {}
    void DrawMesh(const Placed&, std::span<const PaintVertex>, std::span<const uint16_t>, const Sprite*) override {}
    void DrawTarget(const Placed&, const std::string&, Color) override {}
    void PushClip(const Placed&) override {}
    void PopClip() override {}
};

TEST_F(CanvasTest, WindowsBesideTheGameLeaveTheRestFree) {
    SceneObject& window = Widgets::Box("window", root);
    window.Add<BesideGame>();
    const Vector2 before = Application::Get().windowSize;
    Application::Get().windowSize = Vector2{1920, 1080};
    const auto put = [&](Vector2 edge, Vector2 by, Vector2 size) {
        Widgets::Float(window, edge, by, size).pivot = edge;
        Pass();
    };
    put({1, 0.5f}, {-24, 0}, {1000, 800});
    const Rect free = Screen::Get().FreeArea();
    EXPECT_EQ(free.Size(), Vector2(1536, 1440)) << "a wide window is 2560 x 1440 units";
    EXPECT_EQ(free.x, -1280);
    window.SetActive(false);
    EXPECT_EQ(Screen::Get().FreeArea().width, 2560);

    // On a phone it stands below.
    window.SetActive(true);
    Application::Get().windowSize = before;
    put({0.5f, 0}, {}, {1080, 1000});
    EXPECT_EQ(Screen::Get().FreeArea().height, Screen::Get().Size().y - 1000);
}

TEST_F(CanvasTest, WhatCantBeUsedCanStillBeRead) {
    Look paper, green;
    green.top = green.bottom = Color::Hex(0x69AE3D);
    root.Add<Image>().look = &paper;
    Button& button = Widgets::TextButton("button", root);
    button.Owner().GetOrAdd<Image>().look = &green;
    button.SetText("Go");
    button.label->color = Color::White();
    button.SetInteractable(false);
    Pass();
    Writing writing;
    Screen::Get().Draw(writing);
    ASSERT_EQ(writing.letters.size(), 1u);
    const Color ink = writing.letters[0];
    EXPECT_GE(ink.a, 0.8f);
    EXPECT_LT(ink.r + ink.g + ink.b, 1) << "dark on a pale ground";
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

TEST_F(CanvasTest, SignsOverTheWorldLetItBeMoved) {
    int taps = 0, swipes = 0, pinches = 0;
    Button& sign = Widgets::TextButton("sign", root);
    Widgets::SetSize(sign.Owner(), {200, 100});
    sign.Clicks().Subscribe(life, [&taps] { ++taps; });
    const Gestures& gestures = Input::Get().gestures;
    gestures.SwipeStart().Subscribe(life, [&](const Gesture& swipe) { swipes += !swipe.isOverUI; });
    gestures.Pinch().Subscribe(life, [&](const Gesture& pinch) { pinches += !pinch.isOverUI; });
    const auto moveAndTap = [&] {
        Input& input = Input::Get();
        const Vector2 place = PixelOf(sign.Owner());
        input.PointerMove(place);
        input.Wheel(1);
        input.PointerDown(place);
        Pass();
        input.PointerMove(place + Vector2{40, 0});
        Pass();
        input.PointerUp(place + Vector2{40, 0});
        Pass();
        Tap(sign.Owner());
    };
    Pass();
    moveAndTap();
    EXPECT_EQ(std::tuple(taps, swipes, pinches), std::tuple(1, 1, 1)) << "whoever drags it doesn't tap it";
    SceneObject& board = Widgets::Box("board", root, "Board");
    board.GetOrAdd<Image>();
    board.Rect()->Stretch();
    board.SetSiblingIndex(0);
    moveAndTap();
    EXPECT_EQ(std::tuple(swipes, pinches), std::tuple(1, 1)) << "on a board the world stays where it is";
    Destroy(&board);
    root.Add<StandsStill>();
    taps = 0;
    moveAndTap();
    EXPECT_EQ(std::tuple(taps, swipes, pinches), std::tuple(2, 1, 2)) << "a hand may slip on a button of a screen";
}

TEST_F(CanvasTest, ALongTextLeavesTheButtonsBesideItTheirSize) {
    SceneObject& row = Widgets::Row("row", root);
    Widgets::SetSize(row, {800, 100});
    Label& text = Widgets::Text("text", row);
    Button& send = Widgets::TextButton("send", row);
    Widgets::SetSize(send.Owner(), {240, 84});
    send.Owner().Get<LayoutElement>()->least.x = 0;
    for (const int words : {1, 100}) {
        std::string written;
        for (int i = 0; i < words; ++i) written += "somebody ";
        text.SetText(written);
        Pass();
        EXPECT_EQ(send.Owner().Rect()->Size().x, 240) << words;
    }
}

TEST_F(CanvasTest, ANumberThatIsTooWideGetsNoSecondLine) {
    SceneObject& column = Widgets::Box("column", root);
    column.Rect()->Stretch();
    Widgets::SetSize(column, {120, 400});
    Label& number = Widgets::Text("number", column);
    const auto heightWith = [&](const char* text) {
        number.SetText(text);
        Pass();
        return number.Owner().Rect()->Size().y;
    };
    const float oneLine = heightWith("33");
    EXPECT_EQ(heightWith("12,345"), oneLine);
    EXPECT_GT(heightWith("1 and 2 and 3"), oneLine);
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
