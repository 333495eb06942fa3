/*
 * Keeps a slider, two buttons and a text on the same number. Whatever the player uses ends in
 * Choose, which limits the number, updates the controls and reports it.
 */
#include "game/ui/CountPanel.h"

#include <algorithm>

#include "engine/base/Fields.h"
#include "framework/ui/values/UIHelper.h"

namespace dawn {

void CountPanel::OnShow(const CountChoice& choice) {
    most = choice.most;
    const bool canChoose = most > 1;
    for (Control* control : {static_cast<Control*>(slider.Get()), static_cast<Control*>(minusButton.Get()),
                             static_cast<Control*>(plusButton.Get())}) {
        control->SetInteractable(canChoose);
    }
    // The bar is full where there is only one.
    slider->low = canChoose ? 1 : 0;
    slider->high = static_cast<float>(std::max(most, 1));
    slider->isWhole = true;
    slider->Changes().Subscribe(showing, [this](float value) { Choose(RoundToInt(value)); });
    minusButton->Clicks().Subscribe(showing, [this] { Choose(count - 1); });
    plusButton->Clicks().Subscribe(showing, [this] { Choose(count + 1); });
    // No valid count equals -1, so Choose(1) fills in the text and reports even if the last
    // showing also ended at 1.
    count = -1;
    Choose(1);
}

void CountPanel::Choose(int chosen) {
    // With most 5, a 6 becomes 5 and a 0 becomes 1. With most 0 the result is 0, which is shown
    // but not reported.
    chosen = std::clamp(chosen, std::min(1, most), most);
    if (chosen == count) return;
    count = chosen;
    // Silent, so that the slider doesn't call Choose again.
    slider->SetSilently(static_cast<float>(count));
    amountText->SetText(most > 0 ? UIHelper::FormatNumber(count) + " / " + UIHelper::FormatNumber(most) : "0");
    const auto onChosen = Context().Get<CountChoice>().onChosen;
    if (onChosen && count > 0) onChosen(count);
}

void CountPanel::Describe(Fields& fields) { FIELDS(minusButton, slider, plusButton, amountText); }

}  // namespace dawn
