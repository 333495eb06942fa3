/*
 * Checks that binding fills the fields of a class with working widgets, and that layouts can
 * rearrange, change and add to them. The small behaviours below declare their fields through
 * Describe; each test binds one of them on a canvas, most often through Open, and looks at the
 * fields, the scene tree or the places on screen. Layouts are given as text before binding, and
 * mistakes in them are read back from Assets.
 */
#include "engine/binding/Binding.h"

#include <gtest/gtest.h>

#include "engine/base/Fields.h"
#include "engine/base/Types.h"
#include "engine/canvas/Canvas.h"
#include "engine/canvas/Controls.h"
#include "engine/canvas/Look.h"
#include "engine/canvas/Widgets.h"
#include "engine/content/Assets.h"
#include "engine/scene/RectTransform.h"
#include "engine/scene/World.h"

namespace dawn {
namespace {

// A record inside a behaviour, asking for an interface and not a certain widget. Binding has to
// reach `image` through the `icon` of RewardCard.
struct PictureField {
    Handle<ISpriteView> image;
    void Describe(Fields& fields) { FIELDS(image); }
};

struct RewardCard : Behaviour {
    PictureField icon;
    Handle<Label> amount;
    void Describe(Fields& fields) override { FIELDS(icon, amount); }
};

// Has no widget fields, just a setting, and counts how often it wakes.
struct ReadyMark : Behaviour {
    int wakes = 0;
    std::string color;
    void Describe(Fields& fields) override { FIELDS(color); }
    void OnWake() override { ++wakes; }
};

// Mixes single widgets, a list, a plain object, nested panels and a number. "cancelText" and
// "cancelButton" share the subject "cancel", which is what brings the text into the button.
struct TraderScreen : Behaviour {
    Handle<Label> title, cancelText;
    Handle<Button> closeButton, buyButton, cancelButton;
    Handle<Toggle> musicToggle;
    Handle<SceneObject> soldOut;
    std::vector<Handle<RewardCard>> rewards;
    Handle<ReadyMark> mark;
    int level = 0;
    Handle<RewardCard> favourite;
    bool wasReadyAtWake = false;

    // Looks into the last of the four cards, so it holds only if nested panels are bound before
    // the screen wakes. The size is checked first to keep the index in range.
    void OnWake() override { wasReadyAtWake = rewards.size() == 4 && rewards[3]->amount; }
    void Describe(Fields& fields) override {
        FIELDS(title, closeButton, buyButton, cancelButton, cancelText, musicToggle, soldOut);
        FIELD(rewards, AtLeast(4));
        FIELDS(mark, level, favourite);
    }
};

struct OfferCard : Behaviour {
    Handle<Label> note;
    Handle<Button> buyButton;
    void Describe(Fields& fields) override { FIELDS(note, buyButton); }
};

struct Shelf : Behaviour {
    Handle<ScrollView> scroll;
    Handle<Label> goods;
    Handle<SceneObject> newState;
    void Describe(Fields& fields) override { FIELDS(scroll, goods, newState); }
};

struct BindingTest : testing::Test {
    BindingTest() {
        RegisterCanvas(Types::Get());
        RegisterBinding(Types::Get());
        Types::Get().Add<TraderScreen>();
    }
    Frame frame;
    World world;

    // The object has to be inactive before the component is added, or OnWake could run with empty
    // fields. A layout meant for the screen must be added before this call.
    TraderScreen& Open() {
        SceneObject& object = SceneObject::Create("screen", &Canvas::Create("canvas").Owner());
        object.SetActive(false);
        TraderScreen& screen = object.Add<TraderScreen>();
        BindWidgets(screen);
        object.SetActive(true);
        return screen;
    }
    static Rect Place(const SceneObject& object) { return object.Rect()->WorldRect(); }
};

TEST_F(BindingTest, AClassGetsAllItsWidgetsBeforeItWakes) {
    TraderScreen& screen = Open();
    EXPECT_TRUE(screen.wasReadyAtWake);
    for (const auto& reward : screen.rewards) EXPECT_TRUE(reward->icon.image && reward->amount);
    ASSERT_TRUE(screen.mark);
    // Binding switches objects off and on, yet the mark may wake just once.
    EXPECT_EQ(screen.mark->wakes, 1);
    EXPECT_EQ(screen.title->Text(), "");
    EXPECT_EQ(screen.buyButton->label->Text(), "Buy");
    // What the class says on a button takes the place of that.
    EXPECT_EQ(screen.cancelButton->label.Get(), screen.cancelText.Get());
    for (auto& reward : screen.rewards) reward->amount->SetText("5");
    frame.Run(0.02);
    // Y grows upwards and `y` is the lower edge, so this says that the title lies wholly above the
    // cards, and the next line that the cards lie wholly above the button.
    EXPECT_GT(Place(screen.title->Owner()).y, Place(screen.rewards[0]->Owner()).Top());
    EXPECT_GT(Place(screen.rewards[0]->Owner()).y, Place(screen.buyButton->Owner()).Top());
    EXPECT_EQ(Place(screen.rewards[0]->Owner()).y, Place(screen.rewards[1]->Owner()).y);

    int taps = 0;
    screen.closeButton->Clicks().Subscribe(screen.UntilDestroyed(), [&] { ++taps; });
    // Taps are given in pixels, so the place on the canvas is converted first.
    Input::Get().Tap(Screen::Get().ToPixel(Place(screen.closeButton->Owner()).Center()));
    frame.Run(0.02);
    frame.Run(0.02);
    EXPECT_EQ(taps, 1);
}

TEST_F(BindingTest, ALayoutSaysWhatIsDifferent) {
    Assets::Get().SetStandIn<Sprite>(Sprite::Named);
    // `note` is no field of the class: the layout alone brings it into being, so the test finds it
    // by name. `favourite` is set to an existing card, and `soldOut` gets a sprite without a look,
    // which makes it a picture.
    Assets::Get().AddText("layouts", R"({
        Layout: { TraderScreen: {
            shape: "Popup",
            column: [["rewards[1]", "rewards[0]"], "note"],
            set: { level: 3, favourite: "rewards[2]" },
            parts: {
                note: { text: "{trader.note} Come again" },
                musicToggle: { hidden: true },
                soldOut: { at: [0, 1], by: [10, -10], size: [300, 100], sprite: "🔒" },
            },
        } },
    })");
    TraderScreen& screen = Open();
    for (auto& reward : screen.rewards) reward->amount->SetText("5");
    frame.Run(0.02);
    EXPECT_EQ(Assets::Get().Check(), std::vector<std::string>());
    EXPECT_LT(Place(screen.rewards[1]->Owner()).x, Place(screen.rewards[0]->Owner()).x);
    // Hidden parts are still made and linked; just their objects are inactive.
    EXPECT_FALSE(screen.musicToggle->Owner().IsActive());
    EXPECT_EQ(screen.level, 3);
    EXPECT_EQ(screen.favourite, screen.rewards[2]);
    const SceneObject* note = screen.Owner().FindBelow("note");
    ASSERT_TRUE(note);
    EXPECT_EQ(note->Get<Label>()->Text(), "Come again");
    EXPECT_LT(Place(*note).Top(), Place(screen.rewards[0]->Owner()).y);
    EXPECT_EQ(screen.soldOut->Rect()->Size(), (Vector2{300, 100}));
    EXPECT_FALSE(screen.soldOut->GetHereOrBelow<Label>()) << "its picture says it";
}

TEST_F(BindingTest, ABehaviourOfTheFieldsOwnClassIsThatOfTheField) {
    // The layout names this class in `with`, so it is registered by itself here.
    Types::Get().Add<ReadyMark>();
    Assets::Get().AddText("layouts", R"({ Layout: { TraderScreen: { parts: {
        mark: { with: [{ class: "ReadyMark", color: "green" }] },
    } } } })");
    const TraderScreen& screen = Open();
    EXPECT_EQ(screen.mark->color, "green");
    // The colour has to reach the component the field already refers to, not a second one beside
    // it.
    EXPECT_EQ(screen.mark->Owner().GetAll<ReadyMark>().size(), 1u);
}

// `stamp` is listed in the row of `box` but also has a place of its own through `at`. It must be
// made once, below the box, and not again on the screen.
TEST_F(BindingTest, WhatLiesOverABoxIsNowhereElse) {
    Assets::Get().AddText("layouts", R"({ Layout: { TraderScreen: { column: ["box"], parts: {
        box: { column: [["note", "stamp"]] }, note: { text: "Closed" },
        stamp: { at: [1, 1], size: [40, 40], text: "!" },
    } } } })");
    TraderScreen& screen = Open();
    int stamps = 0;
    screen.Owner().Walk([&](const SceneObject& object) {
        stamps += object.Name() == "stamp";
        return true;
    });
    EXPECT_EQ(stamps, 1);
    EXPECT_TRUE(screen.Owner().FindBelow("box")->FindBelow("stamp"));
}

TEST_F(BindingTest, TheButtonOfACardStandsAtItsBottom) {
    // The card is made by hand with a fixed height of 600, far more than its contents need, so a
    // button merely placed after the note would not come within 20 of the lower edge.
    SceneObject& card = SceneObject::Create("card", &Canvas::Create("canvas").Owner());
    card.MakeRect().SetSize({300, 600});
    OfferCard& offer = card.Add<OfferCard>();
    BindWidgets(offer);
    offer.note->SetText("Only today");
    frame.Run(0.02);
    EXPECT_LT(Place(offer.buyButton->Owner()).y, Place(card).y + 20);
    EXPECT_GT(Place(offer.note->Owner()).Top(), Place(card).Top() - 20);
}

TEST_F(BindingTest, PanelsScrollAndMarksHaveASurface) {
    // `goods` stands in the column of `scroll`, so it must end up below the view's content.
    // `newState` has both a look and a text, which takes an image on the object and a child called
    // "label".
    Assets::Get().AddText("layouts", R"({
        Look: { Badge: {} },
        Layout: { Shelf: { column: ["scroll"], parts: { scroll: { column: ["goods"] },
            newState: { at: [1, 1], look: "Badge", text: "!" } } } },
    })");
    SceneObject& object = SceneObject::Create("shelf", &Canvas::Create("canvas").Owner());
    Shelf& shelf = object.Add<Shelf>();
    BindWidgets(shelf);
    EXPECT_TRUE(shelf.goods->Owner().IsBelow(*shelf.scroll->content));
    EXPECT_EQ(dynamic_cast<Image&>(*shelf.newState->Get<Graphic>()).look->Name(), "Badge");
    EXPECT_EQ(shelf.newState->FindBelow("label")->Get<Label>()->Text(), "!");
}

// Whoever misspells a name in a layout is told so before anybody opens that screen.
TEST_F(BindingTest, ALayoutNamesOnlyWhatIsThere) {
    // `box` is no field either, but its entry in `parts` makes it known. `note` has no such entry
    // and is named just in a row, so it counts as missing.
    Assets::Get().AddText("layouts", R"({ Layout: {
        TraderScreen: {
            column: ["titel", "box"], set: { levl: 3, favourite: "rewards[2]" },
            parts: {
                musikToggle: { hidden: true }, box: { row: ["note"], look: "Bocks" },
                mark: { set: { colour: "green" } },
            },
        },
        RewardCard: { parts: { amuont: { letters: "" } } },
        TradingScreen: {},
        Card: {}, OfferCard: { like: "Card" },
    } })");
    // Loads everything without opening a screen, so the problems come from the layouts and the
    // registered types alone.
    while (Assets::Get().LoadNext()) {}
    // The messages count rows from the opening brace of the text above, so moving an entry there
    // changes what is expected here. OfferCard is reported because this fixture does not register
    // it, while RewardCard is known as a field of TraderScreen.
    EXPECT_EQ(Assets::Get().Problems(),
              (std::vector<std::string>{
                  "layouts: line 2: TraderScreen: expected the name of a Look for box, not Bocks",
                  "layouts: line 3: TraderScreen.levl: there is no such field",
                  "layouts: line 6: TraderScreen.colour: there is no such field",
                  "layouts: line 2: TraderScreen: there is no part musikToggle, note, titel",
                  "layouts: line 9: RewardCard: there is no part amuont",
                  "layouts: line 10: TradingScreen: there is no screen or panel of that name",
                  "layouts: line 11: OfferCard: there is no screen or panel of that name",
              }));
}

TEST_F(BindingTest, NothingIsPutIntoAPanelFromOutside) {
    // `favourite` is a RewardCard, which has its own layout. The wrong column must not cost
    // anything: the card keeps its amount, and the title is still made.
    Assets::Get().AddText(
        "layouts",
        R"({ Layout: { TraderScreen: { column: ["favourite"], parts: { favourite: { column: ["title"] } } } } })");
    TraderScreen& screen = Open();
    EXPECT_TRUE(screen.favourite && screen.favourite->amount && screen.title);
    EXPECT_EQ(Assets::Get().Check(),
              (std::vector<std::string>{"layouts: line 1: TraderScreen: nothing can be put into favourite, for it is a "
                                        "RewardCard; what that is made of stands in its own layout"}));
}

}  // namespace
}  // namespace dawn
