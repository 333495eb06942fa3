#include "framework/ui/PanelsLayout.h"

#include "framework/ui/ScreenParts.h"

namespace dawn {

void PanelsLayoutBase::OnShow(const std::vector<Value>& items) {
    for (size_t i = 0; i < items.size(); ++i) {
        if (i == panels.size()) panels.emplace_back(&BuildPanel(Make(), Owner()));
        panels[i]->Show(items[i]);
    }
    for (size_t i = items.size(); i < panels.size(); ++i) panels[i]->Hide(TransitionMode::Force);
}

void PanelsLayoutBase::OnHide() {
    for (auto panel = panels.rbegin(); panel != panels.rend(); ++panel) (*panel)->Hide();
}

}  // namespace dawn
