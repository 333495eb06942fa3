#include "engine/canvas/Controls.h"

#include <algorithm>

#include "engine/base/Fields.h"
#include "engine/canvas/Canvas.h"
#include "engine/canvas/Layout.h"
#include "engine/canvas/Widgets.h"
#include "engine/input/Input.h"
#include "engine/scene/RectTransform.h"
#include "engine/system/Device.h"
#include "engine/text/Markup.h"
#include "engine/text/Regex.h"
#include "engine/text/Text.h"

namespace dawn {

// ---- Control ----

void Control::Describe(Fields& fields) { FIELDS(interactable, showsState); }

bool Control::IsInteractable() const {
    if (!interactable) return false;
    for (const SceneObject* object = &Owner(); object; object = object->Parent()) {
        const CanvasGroup* group = object->Get<CanvasGroup>();
        if (group && group->IsEnabled() && !group->interactable) return false;
    }
    return true;
}

void Control::SetInteractable(bool value) {
    interactable = value;
    UpdateState();
}

void Control::UpdateState() {
    if (!interactable) state = ControlState::Disabled;
    else if (isPressed) state = ControlState::Pressed;
    else if (isSelected) state = ControlState::Selected;
    else state = isUnderPointer ? ControlState::Highlighted : ControlState::Normal;
}

Color Control::Tint() const {
    return Color::White().WithAlpha(showsState && state.Get() == ControlState::Disabled ? 0.55f : 1);
}

float Control::Pressed() const {
    constexpr double Seconds = 0.07;
    if (!showsState || pressedAt < 0) return 0;
    const double since = Frame::Get().UnscaledTime() - (isPressed ? pressedAt : releasedAt);
    const float share = Clamp01(static_cast<float>(since / Seconds));
    return isPressed ? share : 1 - share;
}

void Control::OnPointerDown(PointerEvent&) {
    if (!IsInteractable()) return;
    isPressed = true;
    pressedAt = Frame::Get().UnscaledTime();
    UpdateState();
}

void Control::OnPointerUp(PointerEvent&) {
    if (!std::exchange(isPressed, false)) return;
    releasedAt = Frame::Get().UnscaledTime();
    UpdateState();
}

void Control::OnPointerEnter(PointerEvent&) {
    isUnderPointer = true;
    UpdateState();
}

void Control::OnPointerExit(PointerEvent& event) {
    isUnderPointer = false;
    UpdateState();
}

void Control::OnDisable() {
    isPressed = isUnderPointer = false;
    pressedAt = -1;
    UpdateState();
}

// ---- Button ----

void Button::Describe(Fields& fields) {
    Control::Describe(fields);
    FIELDS(label, icon);
}

static Subject<Handle<Control>>& Uses() { return Frame::Get().Own<Subject<Handle<Control>>>(); }
Stream<Handle<Control>> ControlUses() { return Uses().Stream(); }

void Button::Click() {
    if (!IsActiveAndEnabled() || !IsInteractable()) return;
    Uses().Emit(this);
    clicks.Emit();
}

void Button::SetText(const std::string& text) {
    if (label) label->SetText(text);
}

// ---- Toggle ----

void Toggle::Describe(Fields& fields) {
    Control::Describe(fields);
    FIELDS(on, off, isOn);
}

void Toggle::Show() {
    if (on) on->SetActive(isOn);
    if (off) off->SetActive(!isOn);
}

void Toggle::SetSilently(bool value) {
    isOn = value;
    Show();
}

void Toggle::Set(bool value) {
    if (isOn == value) return;
    SetSilently(value);
    changes.Emit(value);
}

void Toggle::OnPointerClick(PointerEvent&) {
    if (!IsInteractable()) return;
    Uses().Emit(this);
    Set(!isOn);
}

// ---- Slider ----

void Slider::Describe(Fields& fields) {
    Control::Describe(fields);
    FIELDS(low, high, isWhole, filled, knob, value);
}

void Slider::SetSilently(float wanted) {
    value = Clamp(isWhole ? static_cast<float>(RoundToInt(wanted)) : wanted, low, std::max(low, high));
    const float share = high > low ? (value - low) / (high - low) : 0;
    if (filled) filled->MakeRect().anchorMax.x = share;
    if (knob) knob->MakeRect().anchorMin.x = knob->MakeRect().anchorMax.x = share;
}

void Slider::Set(float wanted) {
    const float before = value;
    SetSilently(wanted);
    if (value != before) changes.Emit(value);
}

void Slider::Follow(const PointerEvent& event) {
    const Rect rect = Owner().MakeRect().LocalRect();
    const Vector2 point = Screen::Get().FromPixel(event.position);
    const float x = Owner().ToLocal({point.x, point.y, 0}).x;
    if (rect.width > 0) Set(low + (high - low) * Clamp01((x - rect.x) / rect.width));
}

void Slider::OnPointerDown(PointerEvent& event) {
    Control::OnPointerDown(event);
    if (IsInteractable()) Follow(event);
}

void Slider::OnDrag(PointerEvent& event) {
    if (IsInteractable()) Follow(event);
}

// ---- Dropdown ----

void Dropdown::Describe(Fields& fields) {
    Control::Describe(fields);
    FIELDS(options, label, chosen);
}

void Dropdown::SetSilently(int index) {
    chosen = std::clamp(index, 0, std::max(0, static_cast<int>(options.size()) - 1));
    if (label) label->SetText(options.empty() ? "" : options[chosen]);
}

void Dropdown::Set(int index) {
    const int before = chosen;
    SetSilently(index);
    if (chosen != before) changes.Emit(chosen);
}

void Dropdown::OnPointerClick(PointerEvent&) {
    if (list) Destroy(list);
    else if (IsInteractable()) Open();
}

// Below itself, over everything else of the screen.
void Dropdown::Open() {
    SceneObject& column = Widgets::Box("options", Owner(), "Board");
    list = &column;
    column.Add<Canvas>([](Canvas& canvas) {
        canvas.order = 1'000'000;
        canvas.overridesOrder = true;
    });
    column.Add<LayoutElement>().ignored = true;
    column.Add<SizeFitter>();
    RectTransform& rect = column.MakeRect();
    rect.anchorMin = {0, 0};
    rect.anchorMax = {1, 0};
    rect.pivot = {0.5f, 1};
    rect.sizeDelta = rect.anchoredPosition = {};
    for (size_t i = 0; i < options.size(); ++i) {
        Button& option = Widgets::TextButton("option", column, static_cast<int>(i) == chosen ? "ButtonOn" : "Button");
        option.SetText(options[i]);
        option.Clicks().Subscribe(option.UntilDestroyed(), [this, i] {
            Destroy(list);
            Set(static_cast<int>(i));
        });
    }
}

void Dropdown::OnDisable() {
    Control::OnDisable();
    Destroy(list);
}

// ---- InputField ----

void InputField::Describe(Fields& fields) {
    Control::Describe(fields);
    FIELDS(limit, allowed, label, hint, text);
}

void InputField::Show() {
    if (label) label->SetText(Literal(text) + (isSelected ? "|" : ""));
    if (hint) hint->Owner().SetActive(text.empty() && !isSelected);
}

void InputField::SetSilently(std::string value) {
    text = limit > 0 ? Substring(value, 0, limit) : std::move(value);
    Show();
}

void InputField::SetText(std::string value) {
    const std::string before = text;
    SetSilently(std::move(value));
    if (text != before) changes.Emit(text);
}

void InputField::Focus() {
    if (IsActiveAndEnabled() && IsInteractable()) Input::Get().Select(&Owner());
}

void InputField::EndEdit() {
    if (isSelected) Input::Get().Select(nullptr);
}

void InputField::OnSelect() {
    isSelected = true;
    UpdateState();
    Show();
    focusChanges.Emit(true);
}

void InputField::OnDeselect() {
    if (!std::exchange(isSelected, false)) return;
    UpdateState();
    Show();
    focusChanges.Emit(false);
    ended.Emit(text);
}

void InputField::OnText(std::string_view typed) {
    std::string fitting;
    for (size_t place = 0; place < typed.size();) {
        const size_t start = place;
        const char32_t character = NextCharacter(typed, place);
        const std::string_view one = typed.substr(start, place - start);
        if (character >= ' ' && (allowed.empty() || Matches(one, allowed))) fitting += one;
    }
    SetText(text + fitting);
}

bool InputField::OnKey(Key key) {
    if (key == Key::Backspace) {
        size_t last = 0;
        for (size_t place = 0; place < text.size(); NextCharacter(text, place)) last = place;
        SetText(text.substr(0, last));
        return true;
    }
    if (key == Key::Copy) Device::Get().copyToClipboard(text);
    return key != Key::Enter && key != Key::Escape;
}

}  // namespace dawn
