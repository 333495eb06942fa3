#include "engine/canvas/Widgets.h"

#include "engine/base/Types.h"
#include "engine/canvas/Canvas.h"
#include "engine/canvas/GradientTint.h"
#include "engine/canvas/ImageEffect.h"
#include "engine/canvas/Look.h"
#include "engine/content/Assets.h"
#include "engine/scene/RectTransform.h"

namespace dawn::Widgets {

namespace {

constexpr float ButtonHeight = 104;

SceneObject& Make(std::string name, SceneObject& parent) {
    SceneObject& object = SceneObject::Create(std::move(name), &parent);
    object.MakeRect();
    return object;
}

SceneObject& MakeFloating(std::string name, SceneObject& parent, Vector2 anchor, Vector2 size, std::string_view look) {
    SceneObject& object = Make(std::move(name), parent);
    Float(object, anchor, {}, size);
    SetLook(object, look);
    object.Get<Image>()->takesTaps = false;
    return object;
}

}  // namespace

void SetSize(SceneObject& object, Vector2 size) {
    object.MakeRect().SetSize(size);
    object.GetOrAdd<LayoutElement>().preferred = size;
}

void SetLook(SceneObject& object, std::string_view look) {
    if (look.empty() && !object.Get<Image>()) return;
    object.GetOrAdd<Image>().look = look.empty() ? nullptr : Assets::Get().Find<Look>(look);
}

Image& AsImage(SceneObject& object, std::shared_ptr<Image> made) {
    if (!made) return object.GetOrAdd<Image>();
    object.MakeRect();
    object.Add(made);
    return *made;
}

void SetLetters(Label& label, std::string_view look) {
    const auto* letters = Assets::Get().Find<LetterLook>(look);
    if (!letters) return;
    label.size = letters->size;
    label.color = letters->color;
    label.bold = letters->bold;
    label.heading = letters->heading;
    label.outlined = letters->outlined;
    label.upperCase = letters->upperCase;
}

RectTransform& Float(SceneObject& object, Vector2 anchor, Vector2 offset, Vector2 size) {
    object.GetOrAdd<LayoutElement>().ignored = true;
    RectTransform& rect = object.MakeRect();
    rect.anchorMin = rect.anchorMax = anchor;
    rect.anchoredPosition = offset;
    rect.sizeDelta = size;
    return rect;
}

SceneObject& Box(std::string name, SceneObject& parent, std::string_view look) {
    SceneObject& object = Make(std::move(name), parent);
    SetLook(object, look);
    LayoutGroup& group = object.Add<LayoutGroup>();
    if (!look.empty()) group.SetPadding(20);
    return object;
}

SceneObject& Row(std::string name, SceneObject& parent, std::string_view look) {
    SceneObject& object = Box(std::move(name), parent, look);
    LayoutGroup& group = *object.Get<LayoutGroup>();
    group.kind = LayoutKind::Row;
    group.align = {0.5f, 0.5f};
    group.stretches = false;
    return object;
}

Label& Text(std::string name, SceneObject& parent, std::string_view letters, std::shared_ptr<Label> made) {
    SetLetters(*made, letters);
    Make(std::move(name), parent).Add(made);
    return *made;
}

Image& Picture(std::string name, SceneObject& parent, float size, std::shared_ptr<Image> made) {
    SceneObject& object = Make(std::move(name), parent);
    SetSize(object, {size, size});
    object.Add(made);
    return *made;
}

Button& AddButton(std::shared_ptr<Button> made, std::string name, SceneObject& parent, std::string_view look) {
    SceneObject& object = Row(std::move(name), parent, look);
    LayoutGroup& group = *object.Get<LayoutGroup>();
    group.left = group.right = 32;
    group.top = group.bottom = 12;
    object.GetOrAdd<LayoutElement>().least = {ButtonHeight * 1.5f, ButtonHeight};
    Label& label = Text("label", object, "ButtonText");
    label.wraps = false;
    made->label = &label;
    object.Add(made);
    return *made;
}

Toggle& Switch(std::string name, SceneObject& parent, std::shared_ptr<Toggle> made) {
    SceneObject& object = Make(std::move(name), parent);
    SetSize(object, {132, 72});
    SceneObject& off = MakeFloating("off", object, {0.5f, 0.5f}, {132, 72}, "SwitchOff");
    MakeFloating("knob", off, {0.27f, 0.5f}, {60, 60}, "Knob");
    SceneObject& on = MakeFloating("on", object, {0.5f, 0.5f}, {132, 72}, "SwitchOn");
    MakeFloating("knob", on, {0.73f, 0.5f}, {60, 60}, "Knob");
    made->on = &on;
    made->off = &off;
    object.Add(made);
    return *made;
}

Slider& Bar(std::string name, SceneObject& parent, std::shared_ptr<Slider> made) {
    SceneObject& object = Make(std::move(name), parent);
    SetSize(object, {400, 72});
    RectTransform& track = *MakeFloating("track", object, {}, {}, "Bar").Rect();
    track.anchorMin = {0, 0.5f};
    track.anchorMax = {1, 0.5f};
    track.sizeDelta = {0, 28};
    SceneObject& filled = MakeFloating("filled", object, {}, {}, "BarFill");
    filled.Rect()->anchorMin = {0, 0.5f};
    filled.Rect()->anchorMax = {0, 0.5f};
    filled.Rect()->sizeDelta = {0, 28};
    SceneObject& knob = MakeFloating("knob", object, {0, 0.5f}, {60, 60}, "Knob");
    knob.Get<Image>()->takesTaps = true;  // half of it stands out at either end
    made->filled = &filled;
    made->knob = &knob;
    object.Add(made);
    return *made;
}

Dropdown& Choice(std::string name, SceneObject& parent, std::shared_ptr<Dropdown> made) {
    SceneObject& object = Row(std::move(name), parent, "Input");
    object.GetOrAdd<LayoutElement>().least = {260, 84};
    Label& label = Text("label", object);
    Label& arrow = Text("arrow", object);
    arrow.SetText("🔽");
    made->label = &label;
    object.Add(made);
    return *made;
}

InputField& Input(std::string name, SceneObject& parent, std::shared_ptr<InputField> made) {
    SceneObject& object = Box(std::move(name), parent, "Input");
    object.GetOrAdd<LayoutElement>().least = {300, 84};
    Label& hint = Text("hint", object, "HintText");
    Label& label = Text("label", object);
    label.align = hint.align = Align::Left;
    made->label = &label;
    made->hint = &hint;
    object.Add(made);
    return *made;
}

ScrollView& Scroll(std::string name, SceneObject& parent, std::shared_ptr<ScrollView> made) {
    SceneObject& object = Make(std::move(name), parent);
    object.Add<Mask>();
    SceneObject& content = Box("content", object);
    content.Add<SizeFitter>();
    RectTransform& rect = *content.Rect();
    rect.anchorMin = {0, 1};
    rect.anchorMax = {1, 1};
    rect.pivot = {0.5f, 1};
    rect.sizeDelta = rect.anchoredPosition = {};
    made->content = &content;
    object.Add(made);
    return *made;
}

}  // namespace dawn::Widgets

namespace dawn {

void RegisterCanvas(Types& types) {
    types.Add<Canvas>();
    types.Add<CanvasGroup>();
    types.Add<BesideGame>();
    types.Add<Mask>();
    types.Add<GradientTint>();
    types.Add<ImageEffect>();
    types.Add<Image>();
    types.Add<Label>();
    types.Add<Button>();
    types.Add<Toggle>();
    types.Add<Slider>();
    types.Add<Dropdown>();
    types.Add<InputField>();
    types.Add<ScrollView>();
    types.Add<LayoutGroup>();
    types.Add<LayoutElement>();
    types.Add<SizeFitter>();
    types.Add<Look>();
    types.Add<LetterLook>();
}

}  // namespace dawn
