/*
 * Checks where a bubble lands beside its anchor, which arrow it shows, when it is asked for and
 * what happens when its parts are gone. The placing tests tap an invoker that only keeps the
 * callback, then hand it the bubble and read the resulting place. The anchor is 100 by 100, the
 * bubble 200 by 100 unless a case says otherwise, with 20 between them and 10 to the edge of the
 * screen.
 */
#include "framework/legacy/Bubbles.h"

#include <gtest/gtest.h>

#include "engine/content/Assets.h"
#include "engine/content/FieldsJson.h"
#include "engine/frame/Frame.h"
#include "engine/scene/World.h"

namespace dawn::utilities {

// Its bubble comes when the test says so.
struct SlowInvoker : BubbleInvoker {
    void ShowBubble(const Value& context, Callback<void(SceneObject&)> shown) override {
        asked.push_back(context);
        come = std::move(shown);
    }
    std::vector<Value> asked;
    Callback<void(SceneObject&)> come;
};

class OldBubbles : public testing::Test {
protected:
    OldBubbles() {
        // The table of types is global, so it is emptied before and after each test.
        Types::Get().Clear();
        RegisterBubbles(Types::Get());
        Assets::Get().AddText("bubbles.json5", R"({ "utilities.BubbleService": {
            BubbleService: { anchorOffset: 20, screenEdgeOffset: 10 } } })");
        InitializeServices(life);
    }
    ~OldBubbles() override { Types::Get().Clear(); }

    static SceneObject& Put(SceneObject& object, Rect place) {
        // With the pivot at the lower left corner, position and corner are the same point.
        object.MakeRect().pivot = {0, 0};
        object.MakeRect().sizeDelta = place.Size();
        object.SetPosition({place.x, place.y, 0});
        return object;
    }
    void Tap() {
        PointerEvent event;
        invoker.OnPointerClick(event);
    }
    // Its lower left corner.
    Vector2 PlaceBeside(Vector2 anchor, AlignMode mode, Vector2 size = {200, 100}) {
        Put(invoker.Owner(), {anchor.x, anchor.y, 100, 100});
        Put(bubble, {0, 0, size.x, size.y});
        invoker.mode = mode;
        // The tap makes the invoker store its callback in come; calling that places the bubble, so
        // both rectangles are set before.
        Tap();
        invoker.come(bubble);
        return {bubble.Rect()->WorldRect().x, bubble.Rect()->WorldRect().y};
    }

    Frame frame;
    World world;
    Lifetime life;
    Behaviour& master = Put(SceneObject::Create("screen"), {0, 0, 1000, 2000}).Add<BubbleMasterFrameBehaviour>();
    SlowInvoker& invoker = SceneObject::Create("anchor").Add<SlowInvoker>();
    SceneObject& bubble = SceneObject::Create("bubble");
    BubbleAlignBehaviour& aligned = bubble.Add<BubbleAlignBehaviour>();
};

TEST_F(OldBubbles, StandWhereThereIsRoom) {
    struct Case {
        const char* what;
        Vector2 anchor;
        AlignMode mode;
        Vector2 expected, size{200, 100};
        float height = 2000;  // of the screen
    };
    using enum AlignMode;
    // In the first case x is 400 + 50 - 100 = 350 and y is 900 + 100 + 20 = 1020. From 1770 the
    // bubble would need 1770 + 100 + 20 + 100 + 10 = 2000, exactly the height, so it goes below,
    // to 1770 - 20 - 100 = 1650. One wider than the screen keeps its distance from the edge where
    // its anchor is: at the right, 1000 - 10 - 1200 = -210.
    for (const Case& c : {Case{"above", {400, 900}, Top, {350, 1020}},
                          {"at the left", {400, 900}, Left, {180, 900}},
                          {"at the right, within the lower edge", {400, 0}, Right, {520, 10}},
                          {"no room above", {400, 1900}, Top, {350, 1780}},
                          {"just as much room as it needs is too little", {400, 1770}, Top, {350, 1650}},
                          {"as much below as at the left", {880, 880}, Top, {790, 760}, {200, 100}, 1000},
                          {"too wide, anchor at the left", {0, 900}, Top, {10, 1020}, {1200, 100}},
                          {"too wide, anchor at the right", {900, 900}, Top, {-210, 1020}, {1200, 100}}}) {
        Put(master.Owner(), {0, 0, 1000, c.height});
        EXPECT_EQ(PlaceBeside(c.anchor, c.mode, c.size), c.expected) << c.what;
    }
    // With no frame the bubble is neither pushed inwards nor turned over: 50 - 100 = -50 and 2000
    // + 20 = 2020.
    master.SetEnabled(false);
    EXPECT_EQ(PlaceBeside({0, 1900}, Top), (Vector2{-50, 2020})) << "anywhere without a frame";
    master.SetEnabled(true);
    FromJson(Json::Parse(R"([{"class": "utilities.AnchorOffsetModifier", "value": 5},
                             {"class": "utilities.ScreenEdgeOffsetModifier", "value": 50}])"),
             invoker.modifiers);
    // The modifiers take the place of the service's 20 and 10: y is 900 + 100 + 5, and x stops at
    // 50.
    EXPECT_EQ(PlaceBeside({0, 900}, Top), (Vector2{50, 1005}));
}

TEST_F(OldBubbles, PointAtTheirAnchor) {
    FromJson(Json::Parse(R"(["utilities.ArrowPositionHandler"])"), aligned.handlers);
    // Gives each field of the handler a child named after it, so that an arrow can be found by its
    // field's name.
    EachField makeArrows([&](const Field& field) {
        field.type.setLink(field.value, &Put(SceneObject::Create(std::string(field.name), &bubble), {}));
    });
    aligned.handlers[0]->Describe(makeArrows);
    using enum AlignMode;
    for (auto [mode, name] :
         {std::pair(Top, "bottomArrow"), {Bottom, "upperArrow"}, {Left, "rightArrow"}, {Right, "leftArrow"}}) {
        const bool isBeside = mode == Left || mode == Right;
        // These anchors lie at an edge, which pushes the bubble off their middle: its own middle
        // is at 60 or 110, while the arrow must stay at the anchor's 50.
        PlaceBeside(isBeside ? Vector2{400, 0} : Vector2{0, 900}, mode);
        for (const auto& arrow : bubble.Children()) EXPECT_EQ(arrow->IsActive(), arrow->Name() == name) << name;
        const Vector3 place = bubble.FindChild(name)->Position();
        EXPECT_EQ(isBeside ? place.y : place.x, 50) << name;
    }
}

TEST_F(OldBubbles, ComeWhenThereIsSomethingToSay) {
    struct Silent : NoContextGenerator {
        bool IsValid() const override { return false; }
    };
    Tap();
    invoker.data = std::make_shared<Silent>();
    Tap();
    invoker.SetCustomContext(7);
    Tap();
    // Three taps ask twice: the first without data, the last with 7, and the one whose generator
    // is not valid not at all.
    EXPECT_EQ(invoker.asked, (std::vector<Value>{Value(), Value(7)}));
}

TEST_F(OldBubbles, StayWhereTheyAreWhenNobodyCanPlaceThem) {
    std::string told;
    const LogReader before = SetLogReader([&](LogLevel, const std::string& text) { told += text; });
    Destroy(&aligned);
    EXPECT_EQ(PlaceBeside({400, 900}, AlignMode::Top), Vector2());
    // Copied, because the invoker that holds it is destroyed before the late call. That call must
    // add nothing to the one message logged so far.
    const auto come = invoker.come;
    Destroy(&invoker.Owner());
    frame.Run(0.02);
    come(bubble);
    SetLogReader(before);
    EXPECT_EQ(told, "не найден BubbleAlignBehaviour на бабле!");
}

}  // namespace dawn::utilities
