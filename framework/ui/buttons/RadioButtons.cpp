#include "framework/ui/buttons/RadioButtons.h"

#include <algorithm>

#include "engine/base/Fields.h"
#include "engine/base/Types.h"
#include "engine/canvas/Widgets.h"
#include "engine/content/Assets.h"
#include "framework/ui/buttons/MessageSenders.h"
#include "framework/ui/buttons/WaysOfTaps.h"
#include "framework/ui/skins/ControlSkins.h"

namespace dawn {

void RadioButton::SetSelected(bool selected) {
    isSelected = selected;
    UpdateState();
}

void RadioButtonsGroup::OnWake() {
    if (radioButtons.empty()) {
        for (auto* button : Owner().GetAllHereAndBelow<RadioButton>(true)) radioButtons.emplace_back(button);
    }
    for (const Handle<RadioButton>& button : radioButtons) Listen(*button);
    // They stand on one line, and the chosen one is the highest.
    if (auto* row = Owner().Get<LayoutGroup>(); row && row->kind == LayoutKind::Row) {
        row->align = {0.5f, 0};
        row->stretches = false;
        row->spacing.x = 10;
    }
}

static Appearance Tab(std::string_view look, float height) {
    Appearance skin;
    skin.look = Assets::Get().Find<Look>(look);
    skin.size = {0, height};
    return skin;
}

void RadioButtonsGroup::Listen(RadioButton& button) {
    if (!button.Owner().Get<ControlSkins>()) {
        button.Owner().Add<ControlSkins>([this](ControlSkins& skins) {
            skins.normal = off ? off : Tab("Tab", 82);
            skins.selected = on ? on : Tab("TabOn", 104);
        });
    }
    button.Clicks().Subscribe(UntilDestroyed(), [this, clicked = Handle<RadioButton>(&button)] {
        if (clicked->IsSelected()) return;
        const auto place = std::ranges::find(radioButtons, clicked);
        if (place == radioButtons.end()) return;
        SetActiveButton(static_cast<int>(place - radioButtons.begin()));
        selected.Emit(current);
    });
}

void RadioButtonsGroup::SetCaptions(const std::vector<std::string>& captions) {
    WakeNow();
    while (radioButtons.size() < captions.size()) {
        auto& button = Widgets::TextButton<RadioButton>("tab" + std::to_string(radioButtons.size()), Owner(), "Tab");
        radioButtons.emplace_back(&button);
        Listen(button);
    }
    for (size_t i = 0; i < radioButtons.size(); ++i) {
        radioButtons[i]->Owner().SetActive(i < captions.size());
        if (i < captions.size()) radioButtons[i]->SetText(captions[i]);
    }
}

void RadioButtonsGroup::SetLooks(const Appearance& chosen, const Appearance& others) {
    on = chosen;
    off = others;
    for (const auto& button : radioButtons) {
        if (auto* skins = button->Owner().Get<ControlSkins>()) {
            skins->normal = off;
            skins->selected = on;
        }
        (button->IsSelected() ? chosen : others).Apply(button->Owner());
    }
}

void RadioButtonsGroup::SetBadges(const std::vector<bool>& waits) {
    for (size_t i = 0; i < std::min(waits.size(), radioButtons.size()); ++i) {
        SceneObject& button = radioButtons[i]->Owner();
        SceneObject* badge = button.FindChild("badge");
        if (!badge && waits[i]) {
            badge = &Widgets::Box("badge", button, "Badge");
            Widgets::Float(*badge, {1, 1}, {-8, -8}, {36, 36});
        }
        if (badge) badge->SetActive(waits[i]);
    }
}

void RadioButtonsGroup::SetActiveButton(int index) {
    WakeNow();
    for (size_t i = 0; i < radioButtons.size(); ++i) radioButtons[i]->SetSelected(static_cast<int>(i) == index);
    current = index;
}

void RadioButtonsGroup::Describe(Fields& fields) { FIELDS(radioButtons, on, off); }

void TabsPanel::Describe(Fields& fields) { FIELDS(radioButtonsGroup); }

void RegisterButtons(Types& types) {
    types.Add<AnyClickAtAllReactor>();
    types.Add<ButtonMessageSender>();
    types.Add<DragBlocker>();
    types.Add<TapForwarder>();
    types.Add<RadioButton>();
    types.Add<RadioButtonsGroup>();
}

}  // namespace dawn
