/*
 * Shows a list of strings, one NamePanel for each, and lets a test read them back. NamesTest
 * registers the popup as Screens::HowToPopup when it is built, so tests open it by that name, with
 * a vector of strings as context.
 */
#pragma once

#include "framework/ui/Screens.h"
#include "framework/ui/lists/PanelsLayout.h"
#include "framework/ui/popups/Bubble.h"
#include "framework/ui/testing/ScreenTest.h"

// A popup with a list and a button that explains it, for tests of what goes on in and around one.
namespace dawn {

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
        // Tied to this showing, as OnShow() subscribes anew each time it runs.
        helpButton->Clicks().Subscribe(showing, [this] {
            ShowBubble(BubbleData::TitleMessage("Names", "Nobody has two"), AlignSettings(*helpButton));
        });
    }
};

class NamesTest : public ScreenTest {
protected:
    NamesTest() { AddScreen<NamesPopup>(Types::Get(), Screens::HowToPopup); }
    std::string Names() {
        std::string all;
        // A space follows the last name too: "Anna" and "Ben" give "Anna Ben ".
        for (NamePanel* panel : ui.GetActiveUiElement<NamesPopup>()->names->Panels()) all += panel->name->Text() + " ";
        return all;
    }
};

}  // namespace dawn
