#pragma once

#include "engine/canvas/Controls.h"
#include "framework/ui/UIElement.h"

namespace dawn {

// Asks how many. Says the number at once, and whenever the player chooses another one:
//
//     count->Show(CountChoice{owned, [this](int chosen) { Refresh(chosen); }});
struct CountChoice {
    int most = 1;  // the player chooses from 1 to this; 0 where there is nothing to choose
    Callback<void(int)> onChosen;
};
class CountPanel : public UIElement<CountChoice> {
public:
    Handle<Button> minusButton, plusButton;
    Handle<Slider> slider;
    Handle<Label> amountText;

    int Count() const { return count; }
    void Describe(Fields& fields) override;

protected:
    void OnShow(const CountChoice& choice) override;

private:
    void Choose(int chosen);
    int count = 0, most = 1;
};

}  // namespace dawn
