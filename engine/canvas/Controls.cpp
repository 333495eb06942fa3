#include "engine/canvas/Controls.h"

#include <algorithm>
#include <cmath>

#include "engine/base/Fields.h"
#include "engine/canvas/Canvas.h"
#include "engine/canvas/Layout.h"
#include "engine/canvas/Widgets.h"
#include "engine/frame/Frame.h"
#include "engine/graphics/Font.h"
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

// Shows the list below the control, over everything else of the screen.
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
    // A press beside it closes it.
    Frame::Get().On(FrameStep::Update).Subscribe(column.Get<LayoutElement>()->UntilDestroyed(), [this] {
        const Input& input = Input::Get();
        if (!input.DidPointerGoDown()) return;
        const Handle<SceneObject> pressed = input.Pick(input.PointerPosition()).object;
        if (!pressed || !pressed->IsBelow(Owner())) Destroy(list);
    });
}

void Dropdown::OnDisable() {
    Control::OnDisable();
    Destroy(list);
}

// ---- InputField ----

void InputField::Describe(Fields& fields) {
    Control::Describe(fields);
    FIELDS(limit, allowed, label, hint);
    fields.Add("text", typed.text);
}

// Where the cursor can stand: at the left end of each character, and after the last one.
struct CursorStop {
    size_t place;
    Vector2 at;  // on the line, from the upper left corner of the label
    float size;  // of the letters there
};

static std::vector<CursorStop> StopsOf(const Label& label, const std::string& text, Vector2 area) {
    const TextLook look{.size = label.size, .bold = label.bold, .wraps = label.wraps, .align = label.align};
    const TextLayout layout = TextLayout::Fit(text.empty() ? "|" : Literal(text), look, area, label.shrinks);
    std::vector<CursorStop> stops;
    size_t place = 0;
    Vector2 end;
    for (const TextLayout::Piece& piece : layout.pieces) {
        end = piece.place;
        for (size_t at = 0; at < piece.text.size() && place < text.size();) {
            // Spaces at the end of a line are not drawn.
            for (; text[place] == ' ' && piece.text[at] != ' '; ++place) stops.push_back({place, end, piece.size});
            stops.push_back({place, end, piece.size});
            bool isPicture = false;
            const size_t next = EndOfGlyph(piece.text, at, isPicture);
            size_t character = at;
            end.x += isPicture ? piece.width : piece.font->WidthOf(NextCharacter(piece.text, character)) * piece.size;
            place = EndOfGlyph(text, place, isPicture);
            at = next;
        }
    }
    const float size = layout.pieces.empty() ? label.size : layout.pieces.back().size;
    const float space = Font::Get(label.bold).WidthOf(' ') * size;
    for (; place < text.size(); ++place, end.x += space) stops.push_back({place, end, size});
    stops.push_back({text.size(), end, size});
    return stops;
}

// The selection, and a cursor that blinks.
class InputField::Marks : public Graphic {
public:
    explicit Marks(InputField& field) : input(&field) { takesTaps = false; }

    void Draw(Painter& painter, const Placed& place, Color tint) const override {
        if (!input || !input->isSelected || !input->label) return;
        const InputField& field = *input;
        const TypedText& typed = field.typed;
        const Image* paper = field.Owner().Get<Image>();
        Ground ground;
        if (paper && paper->look) ground.fill = Lerp(paper->look->top, paper->look->bottom, 0.5f);
        const std::vector<CursorStop> stops = StopsOf(*field.label, typed.text, place.rect.Size());
        for (size_t i = 0; i < stops.size(); ++i) {
            const auto& [at, from, size] = stops[i];
            const bool isLast = i + 1 == stops.size();
            if (!isLast && at >= typed.From() && at < typed.To()) {
                const bool isLineEnd = stops[i + 1].at.y != from.y;
                Fill(painter, place, from, isLineEnd ? size * 0.3f : stops[i + 1].at.x - from.x, size,
                     Color::Hex(0x4C8DD6, 0.55f) * tint);
            }
            const double since = Frame::Get().UnscaledTime() - field.movedAt;
            if (at == typed.Cursor() && std::fmod(since, 1.0) < 0.5)
                Fill(painter, place, from - Vector2{1.5f, 0}, 3, size, ground.Readable(field.label->color) * tint);
        }
    }

private:
    static void Fill(Painter& painter, const Placed& place, Vector2 from, float width, float size, Color color) {
        const float left = place.rect.x + from.x, line = place.rect.Top() + from.y;
        const float low = line - size * Font::Descent, high = line + size * Font::Ascent * 0.9f;
        const PaintVertex corners[] = {{{left, low}, color, {}},
                                       {{left, high}, color, {}},
                                       {{left + width, high}, color, {}},
                                       {{left + width, low}, color, {}}};
        const uint16_t triangles[] = {0, 1, 2, 0, 2, 3};
        painter.DrawMesh(place, corners, triangles, nullptr);
    }

    Handle<InputField> input;
};

void InputField::OnWake() {
    if (label) {
        SceneObject& marks = SceneObject::Create("marks", &label->Owner());
        marks.MakeRect().Stretch();
        marks.Add(std::make_shared<Marks>(*this));
    }
    typed.Set(Text());
    Show();
}

void InputField::Show() {
    if (label) label->SetText(Literal(Text()));
    if (hint) hint->Owner().SetActive(Text().empty() && !isSelected);
    movedAt = Frame::Get().UnscaledTime();
}

size_t InputField::LengthOf(std::string_view text) const {
    if (!countsEmojiOnce) return TextLength(text);
    size_t length = 0;
    for (size_t place = 0; place < text.size(); ++length) NextCharacter(text, place);
    return length;
}

std::string InputField::Fitting(std::string_view text, size_t others) const {
    if (limit <= 0) return std::string(text);
    size_t place = 0;
    for (size_t end = 0; end < text.size(); place = end) {
        NextCharacter(text, end);
        others += LengthOf(text.substr(place, end - place));
        if (others > static_cast<size_t>(limit)) break;
    }
    return std::string(text.substr(0, place));
}

void InputField::SetSilently(std::string value) {
    typed.Set(Fitting(value, 0));
    Show();
}

void InputField::Tell(const std::string& before) {
    Show();
    if (Text() != before) changes.Emit(Text());
}

void InputField::SetText(std::string value) {
    const std::string before = Text();
    SetSilently(std::move(value));
    Tell(before);
}

void InputField::Focus() {
    if (IsActiveAndEnabled() && IsInteractable()) Input::Get().Select(&Owner());
}

void InputField::EndEdit() {
    if (isSelected) Input::Get().Select(nullptr);
}

size_t InputField::PlaceAt(Vector2 pixel) const {
    if (!label) return Text().size();
    const Placed place = PlaceOf(label->Owner());
    const Vector2 point = Screen::Get().FromPixel(pixel) - place.At({place.rect.x, place.rect.Top()});
    const auto distance = [&](const CursorStop& stop) {
        const float line = stop.at.y + stop.size * 0.35f;  // the middle of its letters
        return std::abs(point.x - stop.at.x) + 100 * std::floor(std::abs(point.y - line) / stop.size * 1.4f);
    };
    return std::ranges::min(StopsOf(*label, Text(), place.rect.Size()), {}, distance).place;
}

void InputField::OnPointerDown(PointerEvent& event) {
    Control::OnPointerDown(event);
    Focus();
    if (!isSelected) return;
    typed.MoveTo(PlaceAt(event.position), false);
    Show();
}

void InputField::OnDrag(PointerEvent& event) {
    if (!isSelected) return;
    typed.MoveTo(PlaceAt(event.position), true);
    Show();
}

void InputField::OnPointerClick(PointerEvent& event) {
    Focus();
    if (event.clicks == 2) typed.SelectWordAt(PlaceAt(event.position));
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
    ended.Emit(Text());
}

void InputField::OnSubmit() {
    if (!isSelected) return;
    EndEdit();
    confirmed.Emit();
}

void InputField::OnText(std::string_view written) {
    std::string fitting;
    for (size_t place = 0; place < written.size();) {
        const size_t start = place;
        const char32_t character = NextCharacter(written, place);
        const std::string_view one = written.substr(start, place - start);
        if (character >= ' ' && (allowed.empty() || Matches(one, allowed))) fitting += one;
    }
    fitting = Fitting(fitting, LengthOf(Text()) - LengthOf(typed.Selected()));
    if (fitting.empty()) return;
    const std::string before = Text();
    typed.Type(fitting);
    Tell(before);
}

bool InputField::OnKey(Key key) {
    const std::string before = Text();
    if ((key == Key::Copy || key == Key::Cut) && typed.From() != typed.To())
        Device::Get().copyToClipboard(typed.Selected());
    if (key == Key::Cut && typed.From() != typed.To()) key = Key::Delete;
    if (typed.Press(key)) Tell(before);
    return key != Key::Enter && key != Key::Escape;
}

}  // namespace dawn
