/*
 * Runs a row of buttons of which one is chosen. OnWake gathers the buttons and SetCaptions adds to
 * them; Listen gives each its looks and its click handler. A click goes through SetActiveButton
 * and is then emitted, while a choice made by code reaches no listener. The place in
 * `radioButtons` is the index used throughout, so new buttons go to the end and surplus ones are
 * switched off, not removed. While the group is enabled, FitLetters keeps the default tabs within
 * its width.
 */
#include "framework/ui/buttons/RadioButtons.h"

#include <algorithm>
#include <cmath>

#include "engine/base/Fields.h"
#include "engine/base/Types.h"
#include "engine/canvas/Widgets.h"
#include "engine/content/Assets.h"
#include "engine/frame/Frame.h"
#include "engine/scene/RectTransform.h"
#include "framework/ui/buttons/ButtonActions.h"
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

void RadioButtonsGroup::OnEnable() {
    Frame::Get().On(FrameStep::Late).Subscribe(fitting, [this] { FitLetters(); });
}

// Where there is little room, the letters of all tabs are smaller, and not only those of the longest.
void RadioButtonsGroup::FitLetters() {
    const auto* row = Owner().Get<LayoutGroup>();
    const float width = Owner().Rect()->Size().x;
    // Groups with looks of their own, other layouts and rows that have no width yet are left
    // alone.
    if (on || off || !row || row->kind != LayoutKind::Row || width <= 0) return;
    constexpr float roomy = 30, tight = 12;  // beside the words
    std::vector<Label*> labels;
    float words = 0;
    for (const Handle<RadioButton>& button : radioButtons) {
        if (!button->Owner().IsActive() || !button->label) continue;
        labels.push_back(button->label.Get());
        // The labels are shrunk below, so the largest size seen is remembered; without it they
        // could not grow back when there is room again.
        letters = std::max(letters, labels.back()->size);
        words += labels.back()->PreferredSize().x / labels.back()->size;
    }
    if (words <= 0) return;
    const float count = static_cast<float>(labels.size());
    const float room = width - row->left - row->right - (count - 1) * row->spacing.x;
    // The space beside the words gives way first, then the letters. With room 580, words 14,
    // letters 40 and three tabs, side would be 3.3 and becomes 12; size is then floor((580 - 72) /
    // 14) = 36. Below 0.6 of the full size the letters shrink no further, even if the words don't
    // fit.
    const float side = std::clamp((room - words * letters) / count / 2, tight, roomy);
    const float size = std::clamp(std::floor((room - 2 * side * count) / words), letters * 0.6f, letters);
    for (Label* label : labels) {
        if (label->size != size) label->size = size;
        auto* around = label->Owner().GetAbove<LayoutGroup>();
        if (around && around != row && around->left != side) around->left = around->right = side;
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
        // A click on the chosen button changes nothing, so listeners aren't told of it.
        if (clicked->IsSelected()) return;
        const auto place = std::ranges::find(radioButtons, clicked);
        if (place == radioButtons.end()) return;
        SetActiveButton(static_cast<int>(place - radioButtons.begin()));
        selected.Emit(current);
    });
}

void RadioButtonsGroup::SetCaptions(const std::vector<std::string>& captions) {
    // OnWake has to come first: it would otherwise find the list filled, miss the buttons of the
    // layout and listen to the new ones a second time.
    WakeNow();
    while (radioButtons.size() < captions.size()) {
        auto& button = Widgets::TextButton<RadioButton>("tab" + std::to_string(radioButtons.size()), Owner(), "Tab");
        radioButtons.emplace_back(&button);
        Listen(button);
    }
    for (size_t i = 0; i < radioButtons.size(); ++i) {
        // Surplus buttons are kept: after five captions, three leave the last two hidden until
        // they are needed again.
        radioButtons[i]->Owner().SetActive(i < captions.size());
        if (i < captions.size()) radioButtons[i]->SetText(captions[i]);
    }
}

void RadioButtonsGroup::SetLooks(const Appearance& chosen, const Appearance& others) {
    // Kept for buttons that SetCaptions makes later; those that exist get the looks below, both at
    // once and for later changes of state.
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
        // A badge is made the first time it is needed; later calls just switch it on and off.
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
    RegisterButtonActions(types);
}

}  // namespace dawn
