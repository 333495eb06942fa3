/*
 * Opens screens, lists, popups and smaller widgets in a test world, acts on them as a player would
 * with taps, drags and the Escape key, and checks their texts, places and states. Most tests build
 * on ScreenTest, whose Open, Tap, Text, Find and Pass they use; Pass takes a length of time here,
 * not a count of frames. A screen class is registered under an id before it is opened, and time
 * has to pass before layout and motion can be measured. A few tests check plain calculations
 * without that fixture.
 */
#include "engine/templates/Template.h"
#include "framework/ui/Highlight.h"
#include "framework/ui/ScreenTest.h"
#include "framework/ui/Screens.h"
#include "framework/ui/buttons/ArrowOptionsPanel.h"
#include "framework/ui/buttons/MessageSenders.h"
#include "framework/ui/lists/PanelsLayout.h"
#include "framework/ui/lists/Scrolling.h"
#include "framework/ui/lists/TabScroll.h"
#include "framework/ui/motions/Curtain.h"
#include "framework/ui/motions/Motions.h"
#include "framework/ui/popups/Bubble.h"
#include "framework/ui/popups/Confirmation.h"
#include "framework/ui/popups/Notifications.h"
#include "framework/ui/popups/TechMessages.h"
#include "framework/ui/skins/Shapes.h"
#include "framework/ui/skins/SkinSwitcher.h"
#include "framework/ui/values/ProgressBar.h"
#include "framework/ui/values/TimerText.h"

namespace dawn {

#define SCREENS_OF_TESTS(X) X(EventInfo, 33)
MORE_NAMES(UiElementType, Screens, SCREENS_OF_TESTS)

class NamePanel : public UIElement<std::string> {
public:
    Handle<Label> name;
    void Describe(Fields& fields) override { FIELDS(name); }

protected:
    void OnShow(const std::string& shown) override { name->SetText(shown); }
};

class NamesPopup : public UIElement<std::vector<std::string>> {
public:
    Handle<PanelsLayout<NamePanel>> names;
    Handle<Button> helpButton;
    void Describe(Fields& fields) override { FIELDS(names, helpButton); }

protected:
    void OnShow(const std::vector<std::string>& shown) override {
        names->ShowAll(shown);
        // The click subscription is tied to the current showing. OnShow runs again for a new list,
        // and a lasting subscription would then open one more bubble per tap.
        helpButton->Clicks().Subscribe(showing, [this] {
            ShowBubble(BubbleData::TitleMessage("Names", "Nobody has two"), AlignSettings(*helpButton));
        });
    }
};

class WidgetsTest : public ScreenTest {
protected:
    WidgetsTest() { AddScreen<NamesPopup>(Types::Get(), Screens::HowToPopup); }
    std::string Names() {
        std::string all;
        for (NamePanel* panel : ui.GetActiveUiElement<NamesPopup>()->names->Panels()) all += panel->name->Text() + " ";
        return all;
    }
};

TEST_F(WidgetsTest, AListHasOnePanelForEachThing) {
    ASSERT_TRUE(Open(Screens::HowToPopup, std::vector<std::string>{"Anna", "Boris", "Clara"}));
    EXPECT_EQ(Names(), "Anna Boris Clara ");
    Open(Screens::HowToPopup, std::vector<std::string>{"Dora"});
    EXPECT_EQ(Names(), "Dora ");
    EXPECT_EQ(Text("NamePanel"), "Dora");
    Open(Screens::HowToPopup, std::vector<std::string>{"Emil", "Fanny"});
    EXPECT_EQ(Names(), "Emil Fanny ");
}

TEST_F(WidgetsTest, OfALongListOnlyThereIsWhatCanBeSeen) {
    std::vector<std::string> many;
    // One thing in seven is three lines high, so heights cannot be derived from one fixed size.
    // The number comes first in the text, which lets std::stoi read it back and stop at the line
    // break.
    for (int i = 0; i < 10'000; ++i)
        many.push_back(i % 7 == 4 ? std::to_string(i) + "\nin\nthree lines" : std::to_string(i));
    Open(Screens::HowToPopup, many);
    auto& names = *ui.GetActiveUiElement<NamesPopup>()->names;
    ScrollView& view = *names.Owner().GetAbove<ScrollView>();
    const LayoutSettings around = *view.content->Get<LayoutGroup>();
    // Finds the first panel whose bottom edge lies more than 1 below the window's top, with y
    // growing upwards, and returns its number and the distance from the window's top down to the
    // panel's top. With the window's top at 1000, a panel from 950 to 1050 is taken, since 950 is
    // below 999, and the distance is -50: that much of it is cut off.
    auto firstInView = [&] {
        const Rect window = view.Owner().Rect()->WorldRect();
        for (NamePanel* panel : names.Panels()) {
            const Rect place = panel->Owner().Rect()->WorldRect();
            if (place.y < window.Top() - 1)
                return std::pair(std::stoi(panel->name->Text()), window.Top() - place.Top());
        }
        return std::pair(-1, 0.0f);
    };
    EXPECT_EQ(firstInView().first, 0);
    EXPECT_LT(names.Panels().size(), 60u);
    const Rect body = view.Owner().Rect()->WorldRect();

    // Moving on shows the next ones, and nothing jumps while lines turn out larger than expected.
    auto [seen, at] = firstInView();
    for (int i = 0; i < 60; ++i) {
        // Raising the content by 50 moves the reader down the list. If the same panel is still
        // first, it must have moved up by just those 50, however the list corrected its expected
        // heights; otherwise the new first one is at most two further on.
        view.content->Rect()->anchoredPosition.y += 50;
        Pass(0.02);
        const auto [next, nextAt] = firstInView();
        if (next == seen) EXPECT_NEAR(nextAt, at - 50, 1);
        else EXPECT_LE(next, seen + 2);
        std::tie(seen, at) = std::pair(next, nextAt);
    }
    EXPECT_GT(seen, 20);

    view.SetNormalizedPosition({0, 0});
    Pass();
    EXPECT_EQ(names.Panels().back()->name->Text(), "9999");
    EXPECT_NEAR(names.Panels().back()->Owner().Rect()->WorldRect().y, body.y + around.bottom, 1)
        << "the last one stands at the end";
    // Going back moves 60 times 50, or 3000 units. The first panel in view must then lie between
    // 9900 and 9980, so the way up neither sticks nor leaps.
    for (int i = 0; i < 60; ++i) {
        view.content->Rect()->anchoredPosition.y -= 50;
        Pass(0.02);
        EXPECT_LE(names.Panels().size(), 60u);
    }
    EXPECT_LT(firstInView().first, 9980);
    EXPECT_GT(firstInView().first, 9900);

    // Reveal has to have the panel ready when it returns, because its label is read before any
    // time passes.
    EXPECT_EQ(static_cast<NamePanel*>(names.Reveal(5000))->name->Text(), "5000");
    Pass();
    EXPECT_GE(5000, firstInView().first);
    EXPECT_LE(5000, firstInView().first + 60);

    // Another list begins where its things are.
    Open(Screens::HowToPopup, std::vector<std::string>{"Anna", "Boris"});
    EXPECT_EQ(Names(), "Anna Boris ");
    Pass();
    // The old list was scrolled to its middle. With the new one the first panel must stand at the
    // top again, just the upper padding below the window's edge.
    EXPECT_NEAR(names.Panels()[0]->Owner().Rect()->WorldRect().Top(),
                view.Owner().Rect()->WorldRect().Top() - around.top, 1);
}

TEST_F(WidgetsTest, ScreensCloseByTheirButtonAndTheBackButton) {
    Open(Screens::HowToPopup, std::vector<std::string>{"Anna"});
    Tap("close");
    EXPECT_FALSE(ui.IsShowing(Screens::HowToPopup));
    Open(Screens::HowToPopup, std::vector<std::string>{"Anna"});
    Input::Get().KeyDown(Key::Escape);
    Pass();
    EXPECT_FALSE(ui.IsShowing(Screens::HowToPopup));
}

TEST_F(WidgetsTest, ABubbleStaysUntilTheNextTap) {
    Open(Screens::HowToPopup, std::vector<std::string>{"Anna"});
    Tap("helpButton");
    ASSERT_TRUE(ui.IsShowing<Bubble>());
    EXPECT_EQ(Text("message"), "Nobody has two");
    const Rect bubble = ui.GetActiveUiElement<Bubble>()->Owner().MakeRect().WorldRect();
    const Rect button = Find("helpButton")->MakeRect().WorldRect();
    EXPECT_GT(bubble.height, 50);
    // The y of a rect is its lower edge, so the bubble begins 20 over the button's top.
    EXPECT_NEAR(bubble.y, button.Top() + 20, 1) << "above the button";
    Input::Get().Tap({5, 5});
    Pass(5);
    EXPECT_FALSE(ui.IsShowing<Bubble>());
    EXPECT_TRUE(ui.IsShowing(Screens::HowToPopup));

    int led = 0;
    ShowBubble(BubbleData::TitleMessageButton("Names", "More of them", [&] { ++led; }),
               AlignSettings(*Find("helpButton")->Get<Button>()));
    Pass();
    Tap("goText");
    EXPECT_EQ(led, 1);
    EXPECT_FALSE(ui.IsShowing<Bubble>());
}

TEST_F(WidgetsTest, NotificationsComeOverEverythingAndGo) {
    Open(Screens::HowToPopup, std::vector<std::string>{"Anna"});
    ShowWarning("Not yet");
    Pass();
    EXPECT_EQ(Text("message"), "Not yet");
    // The handle turns empty once its object is destroyed. Finding nothing by name could also mean
    // that the object is merely hidden, so both are checked.
    const Handle<SceneObject> message = Find("message");
    Pass(4);
    EXPECT_EQ(Find("message"), nullptr);
    EXPECT_FALSE(message) << "nothing is left of it";
}

TEST_F(WidgetsTest, NotificationsLeaveEachOtherToBeRead) {
    std::vector<Rect> places;
    for (const char* message : {"Not yet", "Nor now", "Thank you"}) {
        ShowWarning(message);
        Pass();
        places.push_back(Find("message")->Rect()->WorldRect());
        for (size_t i = 0; i + 1 < places.size(); ++i) EXPECT_FALSE(places[i].Overlaps(places.back())) << message;
    }
    Pass(4);
    ShowWarning("Again");
    Pass();
    EXPECT_EQ(Find("message")->Rect()->WorldRect().y, places[0].y);
}

TEST_F(WidgetsTest, QuestionsCloseBeforeTheirAnswerIsActedUpon) {
    ConfirmationScreenInfo info;
    info.title.defaultText = "Leave?";
    std::string answers;
    auto answer = [&](const char* text) {
        return [this, &answers, text] {
            answers += text;
            // The check runs inside the answer: the question must be closed by then, so that an
            // answer can open a screen of its own without being locked out.
            EXPECT_FALSE(ui.IsShowing(Screens::ConfirmationScreen));
        };
    };
    info.Show(answer("yes "), answer("no "));
    Pass();
    Tap("confirmButton");
    info.Show(answer("yes "), answer("no "));
    Pass();
    Tap("cancelButton");
    info.Show({});
    Pass();
    Tap("confirmButton");
    EXPECT_EQ(answers, "yes no ");
    EXPECT_FALSE(ui.IsShowing(Screens::ConfirmationScreen));
}

// What waits for the answer must go on, and only once.
TEST_F(WidgetsTest, QuestionsAreAnsweredOnceHoweverTheyClose) {
    std::string answers;
    const auto ask = [&](EHideButtonActionType closing) {
        StylizableConfirmationContext question;
        // This decides what Escape does to the question: answer no, answer yes, or nothing.
        question.hideButtonAction = closing;
        question.Show([&] { answers += "yes "; }, [&] { answers += "no "; });
        Pass();
    };
    const auto press = [&] {
        Input::Get().KeyDown(Key::Escape);
        Pass();
        return ui.IsShowing(Screens::StylizableConfirmationScreen);
    };
    ask(EHideButtonActionType::Cancel);
    EXPECT_FALSE(press() || press());
    ask(EHideButtonActionType::Confirm);
    EXPECT_FALSE(press());
    EXPECT_EQ(std::exchange(answers, ""), "no yes ");

    ask(EHideButtonActionType::None);
    EXPECT_TRUE(press()) << "this one needs an answer";
    ask(EHideButtonActionType::Confirm);
    EXPECT_EQ(std::exchange(answers, ""), "no ") << "another one has taken its place";
    // The exchange above emptied the text, so the no expected next comes from the second question.
    // Its Escape action is Confirm, but being closed by the manager counts as a no, just as being
    // replaced by another question does.
    ui.HideAllElements();
    EXPECT_EQ(answers, "no ") << "the game has closed it";
}

TEST_F(WidgetsTest, TheBackButtonConcernsTheTopmostWindow) {
    const auto open = [&] {
        std::string names;
        for (const auto& element : ui.ActiveElements()) names += NameOf(element->Type()) + " ";
        return names;
    };
    const auto press = [&] {
        Input::Get().KeyDown(Key::Escape);
        Pass();
        return open();
    };
    Open(Screens::MessageBox, MessageBoxInfo{"A", "B"}, {.force = true});
    Open(Screens::ConfirmationScreen, Confirmation{"C", "D"}, {.force = true});
    // The message box is a single window, so E and F take over the one that is open and bring it
    // to the top. One Escape then closes it and leaves the confirmation.
    Open(Screens::MessageBox, MessageBoxInfo{"E", "F"}, {.force = true});
    EXPECT_EQ(press(), "ConfirmationScreen ") << "it has come to the top again";
    Open(Screens::TechMessageScreen, TechMessageContext{}, {.force = true});
    EXPECT_EQ(press() + press(), "ConfirmationScreen TechMessageScreen ConfirmationScreen TechMessageScreen ")
        << "it has no way out";
    ui.HideUiElement(Screens::TechMessageScreen);
    EXPECT_EQ(press(), "");
}

TEST_F(WidgetsTest, TryingAgainHelpsAllThatWaitForTheNetwork) {
    SequenceSSM::CreateAndRun({TechMessageDaemon::Init()});
    Open(Screens::HowToPopup, std::vector<std::string>{"Anna"});
    int loaded = 0;
    struct Wait : InstantState {
        // Enter does not report an end, so the flow keeps waiting and stands for a load that
        // hangs.
        void Enter(IStackStateMachine&) override {}
    };
    std::vector<std::shared_ptr<SequenceSSM>> loads;
    for (int i = 0; i < 2; ++i) {
        loads.push_back(SequenceSSM::CreateAndRun({std::make_shared<Wait>()}));
        // The message carries the waiting flow and what to run on a retry. Two are sent, but they
        // share one screen, and a single tap must run both.
        Message::Publish(NoInternetMessage{loads.back(), {[&] { ++loaded; }}});
        Pass();
    }
    ASSERT_TRUE(ui.IsShowing(Screens::TechMessageScreen)) << "also over a screen that allows no others";
    ui.HideAllElements();
    Pass();
    ASSERT_TRUE(ui.IsShowing(Screens::TechMessageScreen)) << "it comes back while somebody waits";
    for (int i = 0; i < 2; ++i) {  // others take the input away, give it back, and take it again
        if (i > 0) input.SwitchToRegular();
        // The retry button has to answer although input was restricted after its screen had
        // opened. The restriction comes twice to show that lifting it a single time is not enough.
        input.SwitchToRestricted();
    }
    Tap("retryButton");
    Pass(2);
    EXPECT_EQ(loaded, 2);
    EXPECT_FALSE(ui.IsShowing(Screens::TechMessageScreen));
}

TEST_F(WidgetsTest, SkinsReachWhatIsBelowAPanel) {
    Assets::Get().AddText("skins", R"({ Template: { Panel: {
        with: ["SkinSwitcher"],
        children: {
            word: { with: ["Label", { class: "SkinReactor", skins: [{ color: "#FF0000" }, { color: "#00FF00", isActive: false }] }] },
            button: { size: [9, 9], with: ["Button", { class: "SkinReactor", skins: [{ position: [3, 4], size: [50, 60], alpha: 0.5, isInteractable: false }, { alpha: 1 }] }] },
            inner: { with: ["SkinSwitcher", "Label", { class: "SkinReactor", skins: [{ color: "#FF0000" }] }] },
        },
    } } })");
    RegisterTemplates(Types::Get());
    SceneObject& panel = Assets::Get().Find<Template>("Panel")->Instantiate();
    SceneObject& word = *panel.FindChild("word");
    // The index picks the entry at that place in the skins list of the reactors below the panel.
    // The reach ends at another switcher, which is why inner keeps its white.
    panel.Get<SkinSwitcher>()->ActivateSkin(0);
    EXPECT_EQ(word.Get<Label>()->color, Color::Hex(0xFF0000));
    EXPECT_EQ(panel.FindChild("inner")->Get<Label>()->color, Color::White()) << "it has a switcher of its own";
    SceneObject& button = *panel.FindChild("button");
    EXPECT_FALSE(button.Get<Button>()->IsInteractable());
    EXPECT_EQ(button.Get<CanvasGroup>()->alpha, 0.5f);
    panel.Get<SkinSwitcher>()->ActivateSkin(1);
    // No reactor has an entry 7, so the look of skin 1 must stay. For the button, skin 1 names
    // just alpha; position and size are still those of skin 0.
    panel.Get<SkinSwitcher>()->ActivateSkin(7);
    EXPECT_FALSE(word.IsActiveSelf());
    EXPECT_EQ(button.Get<CanvasGroup>()->alpha, 1);
    EXPECT_EQ(button.Rect()->anchoredPosition, Vector2(3, 4)) << "what a look leaves out stays";
    EXPECT_EQ(button.Rect()->sizeDelta, Vector2(50, 60));
}

TEST_F(WidgetsTest, BarsGrowAtAnEvenSpeed) {
    auto& bar = SceneObject::Create("bar").Add<ProgressBar>();
    bar.SetValue(0.8f);
    // A drop from 0.8 to 0.3 takes effect at once even with animation asked for. The rise to 0.9
    // is still under way after 0.45 seconds and has ended after 0.95.
    bar.SetValue(0.3f, true);
    EXPECT_FLOAT_EQ(bar.Shown(), 0.3f) << "losses are not animated";
    bar.SetValue(0.9f, true);
    Pass(0.45);
    EXPECT_GT(bar.Shown(), 0.3f);
    EXPECT_LT(bar.Shown(), 0.9f);
    Pass(0.5);
    EXPECT_FLOAT_EQ(bar.Shown(), 0.9f);
    bar.Follow(life, [] { return 0.25f; });
    EXPECT_FLOAT_EQ(bar.Shown(), 0.25f);
}

TEST_F(WidgetsTest, RingsFillWithinTheirRange) {
    auto& ring = SceneObject::Create("ring").Add<RadialProgressBar>();
    ring.fillAmountImage = &SceneObject::Create("fill").Add<Image>();
    ring.range = {0.1f, 0.9f};
    // The value is mapped into the range: 0.25 gives 0.1 + 0.25 * 0.8 = 0.3. Very close to the
    // ends the range is left aside, so an empty ring shows 0 instead of 0.1 and a full one 1
    // instead of 0.9.
    for (const auto& [value, fill] : {std::pair(0.25f, 0.3f), {0.0005f, 0.0f}, {0.9995f, 1.0f}}) {
        ring.SetValue(value);
        EXPECT_FLOAT_EQ(ring.fillAmountImage->fill, fill) << value;
    }
    // The third argument is where the motion starts. The ring stood near 1, but jumps to 0.25,
    // which is a fill of 0.3, and moves from there to 0.5, which is 0.1 + 0.5 * 0.8 = 0.5.
    ring.SetValue(0.5f, true, 0.25f);
    EXPECT_FLOAT_EQ(ring.fillAmountImage->fill, 0.3f);
    Pass(0.31);
    EXPECT_FLOAT_EQ(ring.fillAmountImage->fill, 0.5f);
}

TEST_F(WidgetsTest, CountdownsShowTheirTimeInsideAText) {
    auto& text = SceneObject::Create("timer").Add<TimerText>();
    text.pattern.defaultText = "Ready in [time]";
    text.pattern.key = "{test.readyIn}";
    text.SetTime(TimeSpan::FromMinutes(187));
    EXPECT_EQ(text.Text(), "Ready in 3h 07m");
    text.SetTime(TimeSpan::FromMinutes(-5));
    EXPECT_EQ(text.Text(), "Ready in 0s");
}

class ManualPopup : public UIElement<> {
public:
    Handle<ScrollView> scroll;
    Handle<RadioButtonsGroup> tabs;
    Handle<Button> nextArrow;
    TabScroll* pages = nullptr;
    void Describe(Fields& fields) override { FIELDS(tabs, scroll, nextArrow); }

protected:
    void OnWake() override {
        tabs->SetCaptions({"One", "Two", "Three"});
        Widgets::SetSize(scroll->Owner(), {800, 600});
        // The pages are 800 high together in a window of 600, so the last one, 100 high, cannot
        // reach the top. At the end of the list the selected tab therefore cannot follow from the
        // topmost page alone.
        for (const float height : {500.0f, 200.0f, 100.0f}) {
            SceneObject& page = SceneObject::Create("page", scroll->content.Get());
            Widgets::SetSize(page, {800, height});
        }
        pages = &scroll->Owner().Add<TabScroll>([this](TabScroll& added) {
            added.buttons = tabs;
            added.forwardArrow = nextArrow;
        });
    }
    void OnShow() override { pages->SetTab(0); }
};

TEST_F(WidgetsTest, TabsFollowThePageAndLeadThroughIt) {
    AddScreen<ManualPopup>(Types::Get(), Screens::EventInfo);
    Open(Screens::EventInfo);
    auto& popup = *ui.GetActiveUiElement<ManualPopup>();
    EXPECT_EQ(popup.tabs->CurrentSelected(), 0);
    popup.tabs->radioButtons[2]->Click();
    Pass();
    EXPECT_NEAR(popup.scroll->NormalizedPosition().y, 0, 0.01f) << "the last page ends the list";
    EXPECT_FALSE(popup.nextArrow->Owner().IsActiveSelf());
    EXPECT_EQ(popup.tabs->CurrentSelected(), 2) << "although the one before it can be seen too";
    popup.scroll->SetNormalizedPosition({0, 1});
    Pass();
    EXPECT_EQ(popup.tabs->CurrentSelected(), 0);
    Tap("nextArrow");
    EXPECT_EQ(popup.pages->VisibleIndex().Get(), 1);
    EXPECT_TRUE(popup.tabs->radioButtons[1]->IsSelected());
}

class PagesPopup : public UIElement<std::vector<std::string>> {
public:
    Handle<PanelsLayout<NamePanel>> names;
    TabScroll* pages = nullptr;
    void Describe(Fields& fields) override { FIELDS(names); }

protected:
    void OnWake() override { pages = &MakePages(*names); }
    void OnShow(const std::vector<std::string>& shown) override {
        names->ShowAll(shown);
        pages->SetTab(1);
    }
};

TEST_F(WidgetsTest, PagesAreTurnedBySwipesAndLeaveTheRestToTheScreen) {
    AddScreen<PagesPopup>(Types::Get(), Screens::EventInfo);
    std::string tall = "Boris";
    for (int i = 0; i < 80; ++i) tall += "\nand so on";
    Open(Screens::EventInfo, std::vector<std::string>{"Anna", tall, "Clara"});
    auto& popup = *ui.GetActiveUiElement<PagesPopup>();
    // Drags from the middle of the screen in two moves with time between them, as a finger would,
    // and returns the page that is current afterwards.
    const auto drag = [&](Vector2 way) {
        const Vector2 from = Screen::Get().PixelSize() / 2;
        Input::Get().PointerDown(from);
        host.Pass(0.05);
        for (const float share : {0.5f, 1.0f}) {
            Input::Get().PointerMove(from + way * share);
            host.Pass(0.05);
        }
        Input::Get().PointerUp(from + way);
        Pass();
        return popup.pages->CurrentIndex().Get();
    };
    ScrollView& around = *popup.pages->Owner().Parent()->GetAbove<ScrollView>();
    // The popup starts on page 1. A mostly vertical drag must not turn it; it goes to the scroll
    // view around, whose position leaves 1. A drag to the left turns to the next page, and on the
    // last one changes nothing.
    EXPECT_EQ(drag({10, 300}), 1);
    EXPECT_LT(around.NormalizedPosition().y, 1) << "it reads on";
    EXPECT_EQ(drag({-300, 20}), 2);
    EXPECT_EQ(drag({-300, 20}), 2) << "that was the last one";
    const Rect view = popup.pages->Owner().Rect()->WorldRect(),
               page = popup.names->Panels()[2]->Owner().Rect()->WorldRect();
    EXPECT_NEAR(page.x, view.x, 1);
    EXPECT_NEAR(page.width, view.width, 1);

    Open(Screens::EventInfo, std::vector<std::string>{"Dora", "Emil"});
    EXPECT_EQ(popup.pages->tabs.size(), 2u);
    EXPECT_FALSE(Find("forwardArrow"));
    Tap("backArrow");
    EXPECT_EQ(popup.pages->VisibleIndex().Get(), 0);
}

TEST_F(WidgetsTest, APageGlidesToWhatCannotBeSeen) {
    AddScreen<ManualPopup>(Types::Get(), Screens::EventInfo);
    Open(Screens::EventInfo);
    ScrollView& view = *ui.GetActiveUiElement<ManualPopup>()->scroll;
    for (int i = 0; i < 10; ++i) Widgets::SetSize(SceneObject::Create("row", view.content.Get()), {800, 200});
    Pass();
    // The children include the three pages that the popup made on waking, so rows[7] is the fifth
    // of the rows added here and rows[9] the seventh.
    const auto rows = view.content->Children();
    const auto top = [](const SceneObject& object) { return object.Rect()->WorldRect().Top(); };
    EXPECT_EQ(IsElementUpper(view, *rows[0]), ElementScreenState::Upper);
    EXPECT_EQ(IsElementUpper(view, *rows[9]), ElementScreenState::Lower);
    ScrollToItem(view, *rows[0]);
    Pass();
    EXPECT_EQ(view.NormalizedPosition().y, 1) << "it can be seen";

    ScrollToItem(view, *rows[7]);
    host.Pass(0.05);
    EXPECT_FALSE(IsElementVisible(view, *rows[7])) << "it takes some time";
    host.Pass(3);
    EXPECT_NEAR(rows[7]->Rect()->WorldRect().Center().y, view.Owner().Rect()->WorldRect().Center().y, 1);
    ScrollToItem(view, *rows[0]);
    host.Pass(0.05);
    // Moving the view by hand in mid-glide must end the glide. Otherwise the next 3 seconds would
    // carry it back up to the first child.
    view.SetNormalizedPosition({0, 0});
    host.Pass(3);
    EXPECT_EQ(view.NormalizedPosition().y, 0) << "who moves it meanwhile has his will";
    ScrollItemToSpecificOffset(view, *rows[5], 61);
    EXPECT_NEAR(top(view.Owner()) - top(*rows[5]), 61, 1);
}

TEST_F(WidgetsTest, HighlightsLieAboveEverything) {
    Open(Screens::HowToPopup, std::vector<std::string>{"Anna"});
    SceneObject& button = *Find("helpButton");
    Open(Screens::MessageBox, MessageBoxInfo{"Over it", "", ""}, {.force = true});
    const Vector2 pixel = Screen::Get().ToPixel(button.MakeRect().WorldRect().Center());
    // Find returns what lies topmost at the pixel. The forced message box covers the button, so
    // the hit is not within the button until that is placed on top.
    EXPECT_FALSE(Screen::Get().Find(pixel)->IsBelow(button));
    PlaceOnTop(button);
    EXPECT_TRUE(Screen::Get().Find(pixel)->IsBelow(button));
    CancelPlaceOnTop(button);
    EXPECT_FALSE(Screen::Get().Find(pixel)->IsBelow(button));
}

TEST_F(WidgetsTest, ATapHurriesALongAnimationOn) {
    Open(Screens::MessageBox, MessageBoxInfo{"Spin", "", ""});
    auto& element = *ui.GetActiveUiElement(Screens::MessageBox);
    float angle = 0;
    Sequence spin;
    // Ninety in 9 seconds at linear ease is 10 a second. The tap triples that: from 10 the next
    // second adds 30 and ends at 40.
    spin.Append(To([&] { return angle; }, [&](float now) { angle = now; }, 90, 9).SetEase(Ease::Linear));
    TweenAccelerator accelerator;
    accelerator.Setup(spin).Play(element.Showing());
    accelerator.OnShow(element);
    Pass(1);
    EXPECT_NEAR(angle, 10, 0.5f);
    accelerator.OnClick();
    Pass(1);
    EXPECT_NEAR(angle, 40, 0.5f);
}

TEST(VisibilityTest, OfASectionInAWindow) {
    struct Case {
        float start, end, windowStart, windowEnd;
        VisibilityInfo expected;
    };
    // The length is the overlap: 0 to 300 seen through 100 to 900 leaves 300 - 100 = 200. The flag
    // is false there, where the start is cut off and the end is inside; a section that reaches
    // past both ends has true and the window's 800. One that coincides with the window gives the
    // same empty result as one beyond it.
    for (const Case& c : {Case{0, 300, 100, 900, {false, 200}}, Case{200, 400, 100, 900, {true, 200}},
                          Case{0, 2000, 100, 900, {true, 800}}, Case{50, 250, 0, 800, {true, 200}},
                          Case{0, 800, 0, 800, {}}, Case{900, 1000, 0, 800, {}}}) {
        EXPECT_EQ(VisibilityInfo::Of(c.start, c.end, c.windowStart, c.windowEnd), c.expected) << c.start;
    }
}

TEST(AlignTest, ATipGoesWhereThereIsRoom) {
    Frame frame;
    World world;
    SceneObject& tip = SceneObject::Create("tip");
    tip.MakeRect().sizeDelta = {200, 100};
    const Rect screen{0, 0, 1000, 2000};
    struct Case {
        Rect anchor;
        AlignMode wanted, expected;
        Vector2 place;
    };
    // The place is the middle of the tip's edge next to the anchor. On top that is 900 + 100 + 20
    // = 1020. With the anchor at 1900 the tip would reach 2120 of 2000, so it goes below, to 1900
    // - 20 = 1880. Left of an anchor at 0 there is no room, so it goes on top, pushed right until
    // its left edge keeps the margin: 10 + 200 / 2 = 110.
    for (const Case& c : {Case{{400, 900, 100, 100}, AlignMode::Top, AlignMode::Top, {450, 1020}},
                          Case{{400, 1900, 100, 100}, AlignMode::Top, AlignMode::Bottom, {450, 1880}},
                          Case{{0, 900, 100, 100}, AlignMode::Left, AlignMode::Top, {110, 1020}},
                          Case{{0, 900, 100, 100}, AlignMode::Right, AlignMode::Right, {120, 950}}}) {
        EXPECT_EQ(AlignUtility::AlignElement(tip, screen, c.anchor, 20, 10, c.wanted), c.expected);
        EXPECT_EQ(Vector2(tip.Position().x, tip.Position().y), c.place);
    }
}

TEST(ShapesTest, CirclesAndGradientsHaveTheirPoints) {
    CircleGraphic circle;
    const Rect rect{-50, -50, 100, 100};
    EXPECT_EQ(circle.BuildMesh(rect, Color::White()).vertices.size(), 65u);
    circle.mode = CircleMode::Edge;
    // Three indices make a triangle, so the edge consists of 128 of them.
    EXPECT_EQ(circle.BuildMesh(rect, Color::White()).indices.size(), 3 * 128u);
    circle.mode = CircleMode::FillOutside;
    EXPECT_EQ(circle.BuildMesh(rect, Color::White()).vertices.size(), 72u);
    GradientGraphic gradient;
    // At angle 0 the share grows from the bottom to the top, at 90 towards the right.
    EXPECT_FLOAT_EQ(gradient.ShareAt(rect, {0, -50}), 0);
    EXPECT_FLOAT_EQ(gradient.ShareAt(rect, {0, 50}), 1);
    gradient.angle = 90;
    EXPECT_NEAR(gradient.ShareAt(rect, {50, 0}), 1, 1e-6);
}

TEST_F(WidgetsTest, DesignersHearOfTaps) {
    struct Listener : MessageReactor {
        void React(const IContextMessage& message) override {
            // Notes the type of the message and the x of its position, so one string tells which
            // sender spoke and what place it gave.
            heard +=
                Types::NameFor(typeid(message)) + " " + ToText(message.Get<Vector3>(ContextProperty::Position).x) + " ";
        }
        std::string heard;
    };
    Open(Screens::HowToPopup, std::vector<std::string>{"Anna"});
    auto& listener = SceneObject::Create("Listener").Add<Listener>();
    Find("helpButton")->Add<ButtonMessageSender>().gate.gate = &listener;
    Pass();
    Tap("helpButton");
    EXPECT_EQ(listener.heard, "ButtonClickMessage 0 ");
    listener.heard.clear();
    SceneObject::Create("Taps").Add<AnyClickAtAllReactor>().reactor = &listener;
    Input::Get().Tap({540, 1});
    Pass();
    EXPECT_EQ(listener.heard, "EmptyContextMessage 540 ");
}

TEST_F(WidgetsTest, BehindACurtainOnlyTheLastViewIsMade) {
    std::string views;
    auto curtain = std::make_unique<Curtain>();
    curtain->Change([&] { views += "city "; });
    // This is too early for the curtain to be closed: the city is not made yet, and the next
    // Change takes its place.
    Pass(0.1);
    curtain->Change([&] { views += "road "; });
    Pass(0.2);
    EXPECT_EQ(views, "road ");
    Pass(0.5);
    curtain->Change([&] { views += "yard "; });
    // Opening before the curtain has closed drops the pending change, so the yard is not made.
    curtain->Open();
    Pass(0.5);
    EXPECT_EQ(views, "road ") << "whoever turns back at once sees nothing new";
}

}  // namespace dawn
