/*
 * Opens popups, lets frames pass and measures where panels, pages and buttons stand. NamesPopup
 * shows plain lists, while ManualPopup and PagesPopup are added under the GameTabs screen by the
 * tests that need them. Layout and scrolling settle while frames go by, so a change is mostly
 * followed by Pass before anything is measured. World coordinates grow upwards, so a rect's y is
 * its lower edge. A normalized scroll position of 1 is the beginning of a list and 0 its end. The
 * last test needs no screen and checks plain numbers.
 */
#include "framework/ui/lists/PanelsLayout.h"
#include "framework/ui/lists/Scrolling.h"
#include "framework/ui/lists/TabScroll.h"
#include "framework/ui/testing/NamesPopup.h"

namespace dawn {

class ListsTest : public NamesTest {};

TEST_F(ListsTest, AListHasOnePanelForEachThing) {
    ASSERT_TRUE(Open(Screens::HowToPopup, std::vector<std::string>{"Anna", "Boris", "Clara"}));
    EXPECT_EQ(Names(), "Anna Boris Clara ");
    // The popup is opened again with fewer names and then with more, so nothing may be left over
    // from the time before, and a list that shrank must grow again.
    Open(Screens::HowToPopup, std::vector<std::string>{"Dora"});
    EXPECT_EQ(Names(), "Dora ");
    EXPECT_EQ(Text("NamePanel"), "Dora");
    Open(Screens::HowToPopup, std::vector<std::string>{"Emil", "Fanny"});
    EXPECT_EQ(Names(), "Emil Fanny ");
}

// Nothing moves away below the player's finger while the next page of a table is on its way.
TEST_F(ListsTest, AnEmptiedListKeepsItsRoomUntilOthersCome) {
    for (const size_t count : {3u, 300u}) {
        const std::vector<std::string> page(count, "Anna");
        Open(Screens::HowToPopup, page);
        auto& names = *ui.GetActiveUiElement<NamesPopup>()->names;
        // The button lies below the list and stands for whatever the player may be about to tap
        // there.
        const Rect button = Find("helpButton")->Rect()->WorldRect();
        const float height = names.Owner().Rect()->Size().y;
        // The second round empties a list that is empty already. The room to keep must not be
        // measured anew then, or it would shrink to nothing.
        for (int click = 0; click < 2; ++click) {
            names.Empty();
            Pass();
            EXPECT_EQ(Names(), "");
            EXPECT_NEAR(names.Owner().Rect()->Size().y, height, 1);
            EXPECT_NEAR(Find("helpButton")->Rect()->WorldRect().y, button.y, 1);
        }
        names.ShowAll(page);
        Pass();
        EXPECT_NEAR(names.Owner().Rect()->Size().y, height, 1);
        // The names fill the kept room from its upper edge and are not put below it.
        EXPECT_NEAR(names.Panels()[0]->Owner().Rect()->WorldRect().Top(), names.Owner().Rect()->WorldRect().Top(), 1);
        // One name takes less room than three or three hundred, so this shows that the kept room
        // is given up as soon as others have come.
        names.ShowAll(std::vector<std::string>{"Boris"});
        Pass();
        EXPECT_LT(names.Owner().Rect()->Size().y, height);
    }
}

TEST_F(ListsTest, ALongListGetsColumnsWhenItsWindowBecomesWide) {
    Application::Get().windowSize = {1080, 2196};
    std::vector<std::string> many;
    for (int i = 0; i < 300; ++i) many.push_back(std::to_string(i));
    Open(Screens::HowToPopup, many);
    // The reference is kept over both changes of the window: the list isn't opened again, so the
    // same LayoutGroup has to change its columns there and back.
    const LayoutGroup& list = *ui.GetActiveUiElement<NamesPopup>()->names->Owner().Get<LayoutGroup>();
    EXPECT_EQ(list.PerLine(), 1u);
    Application::Get().windowSize = {1920, 1080};
    Pass();
    EXPECT_EQ(list.PerLine(), 2u);
    Application::Get().windowSize = {1080, 2196};
    Pass();
    EXPECT_EQ(list.PerLine(), 1u);
}

TEST_F(ListsTest, AWindowKeepsItsWidthWhereverItsListStands) {
    Application::Get().windowSize = {1920, 1080};
    for (const int count : {17, 18, 20, 21, 30, 50}) {
        Open(Screens::HowToPopup, std::vector<std::string>(static_cast<size_t>(count), "Anna"));
        auto& names = *ui.GetActiveUiElement<NamesPopup>()->names;
        const float width = Find("window")->Rect()->Size().x;
        // The end, the middle and the beginning of the list. Different panels may be in view at
        // each, yet the window's width is compared exactly, without a tolerance.
        for (const float place : {0.0f, 0.5f, 1.0f}) {
            names.Owner().GetAbove<ScrollView>()->SetNormalizedPosition({0, place});
            Pass();
            EXPECT_EQ(Find("window")->Rect()->Size().x, width) << count << " at " << place;
        }
    }
}

TEST_F(ListsTest, OfALongListOnlyThereIsWhatCanBeSeen) {
    std::vector<std::string> many;
    // One line in seven (4, 11, 18 and so on) is three lines high, so the place of a panel can't
    // be had by multiplying its index by one height.
    for (int i = 0; i < 10'000; ++i)
        many.push_back(i % 7 == 4 ? std::to_string(i) + "\nin\nthree lines" : std::to_string(i));
    Open(Screens::HowToPopup, many);
    auto& names = *ui.GetActiveUiElement<NamesPopup>()->names;
    ScrollView& view = *names.Owner().GetAbove<ScrollView>();
    const LayoutSettings around = *view.content->Get<LayoutGroup>();
    // Gives the number of the first panel that isn't wholly above the window, and how far its
    // upper edge lies below the window's. That distance is negative when the panel is partly
    // scrolled out. It counts on Panels() being in order from top to bottom.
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
    // Sixty steps of 50 move the content by 3000 in all, with a short frame after each, as a
    // steady swipe would.
    for (int i = 0; i < 60; ++i) {
        view.content->Rect()->anchoredPosition.y += 50;
        Pass(0.02);
        const auto [next, nextAt] = firstInView();
        // As long as the same panel is first, it must have risen by just the 50 of this step: from
        // 20 below the upper edge to 30 above it, say. Any correction for lines higher than
        // expected has to stay out of sight. When another panel becomes first, it may be two
        // further at most.
        if (next == seen) EXPECT_NEAR(nextAt, at - 50, 1);
        else EXPECT_LE(next, seen + 2);
        std::tie(seen, at) = std::pair(next, nextAt);
    }
    EXPECT_GT(seen, 20);

    // Jumps over thousands of lines that have not been shown yet, whose heights can only be
    // estimated.
    view.SetNormalizedPosition({0, 0});
    Pass();
    EXPECT_EQ(names.Panels().back()->name->Text(), "9999");
    EXPECT_NEAR(names.Panels().back()->Owner().Rect()->WorldRect().y, body.y + around.bottom, 1)
        << "the last one stands at the end";
    // Goes back up by the same 3000. Now panels are added above what is seen, and their number
    // must stay as small as on the way down.
    for (int i = 0; i < 60; ++i) {
        view.content->Rect()->anchoredPosition.y -= 50;
        Pass(0.02);
        EXPECT_LE(names.Panels().size(), 60u);
    }
    EXPECT_LT(firstInView().first, 9980);
    EXPECT_GT(firstInView().first, 9900);

    // The panel is asked for its text before any frame has passed, so Reveal itself has to make
    // it.
    EXPECT_EQ(static_cast<NamePanel*>(names.Reveal(5000))->name->Text(), "5000");
    Pass();
    // The panel may stand anywhere in the window, so its number is only held between the first one
    // in view and 60 more.
    EXPECT_GE(5000, firstInView().first);
    EXPECT_LE(5000, firstInView().first + 60);

    // Another list begins where its things are.
    Open(Screens::HowToPopup, std::vector<std::string>{"Anna", "Boris"});
    EXPECT_EQ(Names(), "Anna Boris ");
    Pass();
    EXPECT_NEAR(names.Panels()[0]->Owner().Rect()->WorldRect().Top(),
                view.Owner().Rect()->WorldRect().Top() - around.top, 1);
}

// Three sections, 500, 200 and 100 high, in a view of 600. Leaving gaps aside, the content is 800
// high and can be moved by 200 only, so neither the second nor the third section can reach the
// upper edge. The tests below need this.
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
        for (const float height : {500.0f, 200.0f, 100.0f}) {
            SceneObject& page = SceneObject::Create("page", scroll->content.Get());
            Widgets::SetSize(page, {800, height});
        }
        pages = &scroll->Owner().Add<TabScroll>([this](TabScroll& added) {
            added.buttons = tabs;
            added.forwardArrow = nextArrow;
        });
    }
    // Each opening begins at the first section, wherever the last one was left.
    void OnShow() override { pages->SetTab(0); }
};

TEST_F(ListsTest, TabsHaveLettersOfOneSize) {
    AddScreen<ManualPopup>(Types::Get(), Screens::GameTabs);
    Open(Screens::GameTabs);
    const auto& tabs = *ui.GetActiveUiElement<ManualPopup>()->tabs;
    const float usual = tabs.radioButtons[0]->label->size;
    // The first caption stays the same, so if its letters shrink, it is because of the long third
    // one.
    ui.GetActiveUiElement<ManualPopup>()->tabs->SetCaptions({"One", "Two", "The one with all that has no other place"});
    Pass();
    EXPECT_LT(tabs.radioButtons[0]->label->size, usual);
    EXPECT_EQ(tabs.radioButtons[0]->label->size, tabs.radioButtons[2]->label->size);
}

TEST_F(ListsTest, TabsFollowThePageAndLeadThroughIt) {
    AddScreen<ManualPopup>(Types::Get(), Screens::GameTabs);
    Open(Screens::GameTabs);
    auto& popup = *ui.GetActiveUiElement<ManualPopup>();
    EXPECT_EQ(popup.tabs->CurrentSelected(), 0);
    // The third section would begin at 700, but the content stops at 200. There a part of the
    // first section and the whole second one are in view as well, so the choice can't come from
    // what is seen most.
    popup.tabs->radioButtons[2]->Click();
    Pass();
    EXPECT_NEAR(popup.scroll->NormalizedPosition().y, 0, 0.01f) << "the last page ends the list";
    EXPECT_FALSE(popup.nextArrow->Owner().IsActiveSelf());
    EXPECT_EQ(popup.tabs->CurrentSelected(), 2) << "although the one before it can be seen too";
    // Moved by something other than a button, the page is no longer where it was led, and the
    // buttons follow what can be seen again.
    popup.scroll->SetNormalizedPosition({0, 1});
    Pass();
    EXPECT_EQ(popup.tabs->CurrentSelected(), 0);
    // The second section begins at 500, beyond the 200 that can be scrolled, so it ends up in the
    // same place as the third. The index must still be 1, the one that was led to.
    Tap("nextArrow");
    EXPECT_EQ(popup.pages->VisibleIndex().Get(), 1);
    EXPECT_TRUE(popup.tabs->radioButtons[1]->IsSelected());
}

// The list is turned into pages once, when the popup wakes. On showing, the names come first,
// since page 1 is there only after ShowAll.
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

TEST_F(ListsTest, PagesAreTurnedBySwipesAndLeaveTheRestToTheScreen) {
    AddScreen<PagesPopup>(Types::Get(), Screens::GameTabs);
    std::string tall = "Boris";
    // Makes the middle page higher than the screen, so that there is something to scroll up and
    // down.
    for (int i = 0; i < 80; ++i) tall += "\nand so on";
    Open(Screens::GameTabs, std::vector<std::string>{"Anna", tall, "Clara"});
    auto& popup = *ui.GetActiveUiElement<PagesPopup>();
    // Presses in the middle of the screen, moves in two halves with a frame's time after each,
    // lets go and returns the page chosen after that.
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
    // The search starts at the parent, because the pages' own object has a ScrollView too, and the
    // one wanted here lies around it.
    ScrollView& around = *popup.pages->Owner().Parent()->GetAbove<ScrollView>();
    // Mostly upwards: the page stays and the outer view takes the movement, so its position falls
    // below 1.
    EXPECT_EQ(drag({10, 300}), 1);
    EXPECT_LT(around.NormalizedPosition().y, 1) << "it reads on";
    EXPECT_EQ(drag({-300, 20}), 2);
    EXPECT_EQ(drag({-300, 20}), 2) << "that was the last one";
    const Rect view = popup.pages->Owner().Rect()->WorldRect(),
               page = popup.names->Panels()[2]->Owner().Rect()->WorldRect();
    EXPECT_NEAR(page.x, view.x, 1);
    EXPECT_NEAR(page.width, view.width, 1);

    // The popup opens at page 1 again, which is now the last of two, so only the arrow back is
    // there.
    Open(Screens::GameTabs, std::vector<std::string>{"Dora", "Emil"});
    EXPECT_EQ(popup.pages->tabs.size(), 2u);
    EXPECT_FALSE(Find("forwardArrow"));
    Tap("backArrow");
    EXPECT_EQ(popup.pages->VisibleIndex().Get(), 0);
}

TEST_F(ListsTest, APageGlidesToWhatCannotBeSeen) {
    AddScreen<ManualPopup>(Types::Get(), Screens::GameTabs);
    Open(Screens::GameTabs);
    ScrollView& view = *ui.GetActiveUiElement<ManualPopup>()->scroll;
    // Added below the three sections, which are children 0 to 2. Child 7 is thus the fifth of the
    // new rows and, without gaps, begins at 800 + 4 * 200 = 1600, far below the view of 600.
    for (int i = 0; i < 10; ++i) Widgets::SetSize(SceneObject::Create("row", view.content.Get()), {800, 200});
    Pass();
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
    // The row's middle is at 1700, which takes a scroll of 1400. The content of 2800 allows 2200,
    // so the row can really stand in the centre.
    EXPECT_NEAR(rows[7]->Rect()->WorldRect().Center().y, view.Owner().Rect()->WorldRect().Center().y, 1);
    ScrollToItem(view, *rows[0]);
    host.Pass(0.05);
    // Breaks into a glide that has just begun. If the glide went on, the position would have left
    // 0 three seconds later.
    view.SetNormalizedPosition({0, 0});
    host.Pass(3);
    EXPECT_EQ(view.NormalizedPosition().y, 0) << "who moves it meanwhile has his will";
    // Measured without a Pass, so this one has to take effect at once.
    ScrollItemToSpecificOffset(view, *rows[5], 61);
    EXPECT_NEAR(top(view.Owner()) - top(*rows[5]), 61, 1);
}

TEST(VisibilityTest, OfASectionInAWindow) {
    struct Case {
        float start, end, windowStart, windowEnd;
        VisibilityInfo expected;
    };
    // From 0 to 300 in a window from 100 to 900, the first 100 are cut off, which leaves 200 and
    // isn't full. From 0 to 2000 reaches past both ends and counts as fully visible, with the
    // window's own length of 800. What begins at 900 lies beyond a window that ends at 800 and
    // gives nothing.
    for (const Case& c : {Case{0, 300, 100, 900, {false, 200}}, Case{200, 400, 100, 900, {true, 200}},
                          Case{0, 2000, 100, 900, {true, 800}}, Case{50, 250, 0, 800, {true, 200}},
                          Case{0, 800, 0, 800, {}}, Case{900, 1000, 0, 800, {}}}) {
        EXPECT_EQ(VisibilityInfo::Of(c.start, c.end, c.windowStart, c.windowEnd), c.expected) << c.start;
    }
}

}  // namespace dawn
