/*
 * Takes the GiftPopup layout out of the documentation page, loads it as an asset and plays through
 * what the page promises: looks, transition and the time after which the popup goes. Changing the
 * example in the page therefore changes what this test runs.
 */
#include "engine/system/Files.h"
#include "framework/ui/ElementTransition.h"
#include "framework/ui/Screens.h"
#include "framework/ui/buttons/RadioButtons.h"
#include "framework/ui/testing/ScreenTest.h"

namespace dawn {

class GiftPopup : public UIElement<> {
public:
    Handle<Label> titleText;
    Handle<RadioButtonsGroup> tabs;
    Handle<Button> takeButton;
    void Describe(Fields& fields) override { FIELDS(titleText, tabs, takeButton); }

protected:
    void OnShow() override {
        tabs->SetCaptions({"For you", "For friends"});
        tabs->SetActiveButton(0);
        takeButton->SetInteractable(false);
    }
};

// The example of docs/screens.md does what the page says.
TEST_F(ScreenTest, AGiftLooksAsItsPageSays) {
    const std::string page = ReadFile("docs/screens.md").value_or(""), opening = "```json5\nLayout: {\n    GiftPopup";
    // Skips the fence "```json5" and its line break, 9 characters, so that the text starts at
    // "Layout:". The braces added below make an object of it.
    const size_t start = page.find(opening) + 9;
    Assets::Get().AddText("the page", "{" + page.substr(start, page.find("```", start) - start) + "}");
    AddScreen<GiftPopup>(Types::Get(), Screens::HowToPopup);

    UIElementBase& popup = *Open(Screens::HowToPopup);
    Pass(0.5);
    EXPECT_EQ(Find("tab0")->Get<Image>()->look->Name(), "Golden");
    EXPECT_EQ(Find("tab1")->Get<Image>()->look->Name(), "Box");
    EXPECT_FLOAT_EQ(Find("takeButton")->Get<CanvasGroup>()->alpha, 0.5f);
    popup.Hide(TransitionMode::Next);
    Pass(0.1);
    EXPECT_LT(popup.Owner().Rect()->anchoredPosition.x, -300);
    Open(Screens::HowToPopup);
    // With the half second in Open() this is 18.5 seconds after showing; the next check comes at
    // 21.
    Pass(18);
    EXPECT_TRUE(ui.IsShowing(Screens::HowToPopup));
    Pass(2.5);
    EXPECT_FALSE(ui.IsShowing(Screens::HowToPopup));
}

}  // namespace dawn
