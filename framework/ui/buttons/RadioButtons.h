#pragma once

#include "engine/canvas/Controls.h"
#include "framework/ui/UIElement.h"
#include "framework/ui/skins/Appearance.h"

namespace dawn {

// One of several buttons of which one is chosen: a tab, a filter.
class RadioButton : public Button {
public:
    bool IsSelected() const { return isSelected; }
    void SetSelected(bool selected);
};

// Keeps exactly one of the buttons below it chosen.
class RadioButtonsGroup : public Behaviour {
public:
    std::vector<Handle<RadioButton>> radioButtons;
    std::optional<Appearance> on, off;  // how the chosen one looks, and the others; left out: as tabs

    // Makes one button for each caption.
    void SetCaptions(const std::vector<std::string>& captions);
    // Says behind which of the buttons something waits for the player.
    void SetBadges(const std::vector<bool>& waits);
    void SetLooks(const Appearance& chosen, const Appearance& others);
    // Chooses a button and tells nobody; -1 chooses none.
    void SetActiveButton(int index);
    int CurrentSelected() const { return current; }
    // The player's choices.
    Stream<int> OnRadioButtonSelected() const { return selected.Stream(); }

    void Describe(Fields& fields) override;

protected:
    void OnWake() override;
    void OnEnable() override;
    void OnDisable() override { fitting.Renew(); }

private:
    void Listen(RadioButton& button);
    void FitLetters();
    Lifetime fitting;
    float letters = 0;  // their size where there is room
    int current = -1;
    Subject<int> selected;
};

// A strip of tabs, shown with the one to begin with.
class TabsPanel : public UIElement<int> {
public:
    Handle<RadioButtonsGroup> radioButtonsGroup;

    void SetActiveTab(int index) { radioButtonsGroup->SetActiveButton(index); }
    Stream<int> OnTabSelected() const { return radioButtonsGroup->OnRadioButtonSelected(); }

    void Describe(Fields& fields) override;

protected:
    void OnShow(int index) override { SetActiveTab(index); }
};

}  // namespace dawn
