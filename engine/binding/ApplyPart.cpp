#include "engine/binding/ApplyPart.h"

#include <algorithm>

#include "engine/base/CopyFields.h"
#include "engine/canvas/Widgets.h"
#include "engine/content/Assets.h"
#include "engine/content/ContentReader.h"
#include "engine/scene/RectTransform.h"

namespace dawn {

namespace {

// Reads what a layout sets on a behaviour. Its links lead to the widgets around it, by their names.
class PartReader : public ContentReader {
public:
    // Without a root nothing is around it yet: it reads for the mistakes only.
    PartReader(const Layout* layout, SceneObject* root)
        : ContentReader(layout ? Assets::Get().FileOf(layout->Name()) : "", layout ? layout->Name() : ""), root(root) {}

    bool Read(const Json& json, const FieldType& type, void* value) override {
        const bool isName = type.kind == FieldKind::Link && json.GetKind() == Json::Kind::Text;
        if (isName && (root ? FindInside(json.AsText(), type, value) : !IsForAssets(type))) return true;
        return ContentReader::Read(json, type, value);
    }
    using ContentReader::Read;

private:
    static bool IsForAssets(const FieldType& link) {
        const std::shared_ptr<Object> sample(link.makeTarget ? link.makeTarget() : nullptr);
        return As<Asset>(sample) != nullptr;
    }
    bool FindInside(const std::string& name, const FieldType& type, void* value) const {
        SceneObject* object = root->Name() == name ? root : root->FindBelow(name);
        if (!object) return false;
        auto fits = [&](const Handle<Behaviour>& behaviour) { return type.setLink(value, behaviour.Get()); };
        return type.setLink(value, object) || std::ranges::any_of(object->Behaviours(), fits);
    }

    SceneObject* root;
};

Label* LabelOf(const SceneObject& object) {
    const auto* button = object.Get<Button>();
    return button ? button->label.Get() : object.Get<Label>();
}

void ShowSprite(SceneObject& object, Sprite& sprite) {
    Button* button = object.Get<Button>();
    Image* image = object.Get<Image>();
    if (button || (image && image->look)) {
        if (button && button->icon) image = button->icon.Get();
        else if (image = &Widgets::Picture("icon", object, 72); button) button->icon = image;
        image->Owner().SetSiblingIndex(0);
    }
    if (!image) image = &object.GetOrAdd<Image>();
    image->sprite = &sprite;
}

void ApplyLook(const LayoutPart& part, SceneObject& object) {
    if (!part.look.empty()) Widgets::SetLook(object, part.look);
    if (Label* label = LabelOf(object)) {
        if (!part.letters.empty()) Widgets::SetLetters(*label, part.letters);
        if (!part.text.empty()) label->SetKey(part.text);
    }
    if (part.sprite) ShowSprite(object, *part.sprite);
    auto* graphic = object.Get<Graphic>();
    if (part.color && graphic) graphic->color = *part.color;
}

void ApplySize(const LayoutPart& part, SceneObject& object) {
    if (part.size) {
        const Vector2 size = *part.size;
        object.MakeRect().SetSize(
            {size.x > 0 ? size.x : object.Rect()->Size().x, size.y > 0 ? size.y : object.Rect()->Size().y});
        LayoutElement& element = object.GetOrAdd<LayoutElement>();
        if (LabelOf(object)) element.least.x = 0;  // its letters shrink
        element.least = {std::min(element.least.x, size.x > 0 ? size.x : 1e9f),
                         std::min(element.least.y, size.y > 0 ? size.y : 1e9f)};
        if (size.x > 0) element.preferred.x = size.x, element.flexible.x = 0;
        if (size.y > 0) element.preferred.y = size.y, element.flexible.y = 0;
    }
    if (part.grow) object.GetOrAdd<LayoutElement>().flexible = {*part.grow, *part.grow};
}

void ApplyGroup(const LayoutPart& part, LayoutGroup& group) {
    if (part.align) group.align = *part.align;
    if (part.columns > 0 && group.kind == LayoutKind::Grid) group.columns = part.columns, group.stretches = true;
    if (part.cell > 0) group.cell = {part.cell, 0}, group.stretches = true;
    if (part.spacing) group.spacing = {*part.spacing, *part.spacing};
    if (part.padding) group.SetPadding(*part.padding);
}

void ApplyPlace(const LayoutPart& part, SceneObject& object) {
    if (!part.at) return;
    object.GetOrAdd<LayoutElement>().ignored = true;
    RectTransform& rect = object.MakeRect();
    rect.anchorMin = rect.anchorMax = rect.pivot = *part.at;
    rect.anchoredPosition = part.by.value_or(Vector2{});
    if (part.size && part.size->x < 0) {
        rect.anchorMin.x = 0;
        rect.anchorMax.x = 1;
        rect.sizeDelta.x = part.size->x;
    }
    if (object.Get<LayoutGroup>() && !object.Get<SizeFitter>()) {
        object.Add<SizeFitter>([&](SizeFitter& fitter) {
            fitter.width = !part.size || part.size->x <= 0;
            fitter.height = !part.size || part.size->y <= 0;
        });
    }
}

}  // namespace

void ApplyPart(const LayoutPart& part, SceneObject& object, Behaviour* behaviour, const Layout* layout,
               SceneObject& panel) {
    ApplyLook(part, object);
    ApplySize(part, object);
    if (auto* group = object.Get<LayoutGroup>()) ApplyGroup(part, *group);
    ApplyPlace(part, object);
    if (part.wide) object.Add(std::make_shared<WidePlace>(panel, *part.wide));
    if (part.with.empty() && part.set.IsNull()) return;
    PartReader reader(layout, &panel);
    for (const Json& json : part.with) {
        std::shared_ptr<Behaviour> more;
        if (!reader.Read(json, more) || !more) continue;
        const Behaviour& read = *more;
        if (behaviour && typeid(read) == typeid(*behaviour)) CopyFields(read, *behaviour);  // that of the field itself
        else object.Add(std::move(more));
    }
    if (!behaviour) behaviour = LabelOf(object);  // it is there for its look only
    if (!part.set.IsNull() && behaviour) {
        reader.Read(part.set, FieldTypeOf<Object>(), static_cast<Object*>(behaviour));
    }
}

void CheckPart(const LayoutPart& part, Behaviour* behaviour, const Layout& layout) {
    PartReader reader(&layout, nullptr);
    for (const Json& json : part.with) {
        std::shared_ptr<Behaviour> more;
        reader.Read(json, more);
    }
    if (!part.set.IsNull() && behaviour) reader.Read(part.set, FieldTypeOf<Object>(), static_cast<Object*>(behaviour));
}

}  // namespace dawn
