#include "engine/binding/Overlays.h"

#include <algorithm>

#include "engine/canvas/Look.h"
#include "engine/canvas/Widgets.h"
#include "engine/scene/RectTransform.h"

namespace dawn {

namespace {

// What only shows something doesn't keep taps from the area behind it.
void LetTapsThrough(const SceneObject& shown, const SceneObject& area) {
    shown.Walk([&](SceneObject& object) {
        if (&object == &shown) return true;
        if (&object == &area || object.Get<Control>() || object.Get<IPointerClickHandler>()) return false;
        if (auto* graphic = object.Get<Graphic>()) graphic->takesTaps = false;
        return true;
    });
}

// It works on the widget that it is named after, or on the whole panel. What takes taps lies over it.
SceneObject& PlaceHelper(const WidgetField& item, const BoundPanel& panel) {
    SceneObject* target = &panel.root;
    const std::string subject = item.words.Subject();
    for (const WidgetField& other : panel.items) {
        if (&other == &item || !other.made || !other.made->HasOwner() || other.kind == ItemKind::Helper) continue;
        if (!subject.empty() && other.words.Subject() == subject) target = &other.made->Owner();
    }
    const bool takesTaps = As<IPointerClickHandler>(item.made.get()) || As<IPointerDownHandler>(item.made.get());
    if (!takesTaps) return *target;
    SceneObject& area = SceneObject::Create(item.name, target);
    area.MakeRect().Stretch();
    area.Add<LayoutElement>().ignored = true;
    area.Add<Image>().color = Color::Clear();
    if (panel.root.GetHereOrBelow<Control>(true)) {
        area.SetSiblingIndex(0);
        LetTapsThrough(*target, area);
    }
    return area;
}

// The part of a bar that fills.
bool LinkFiller(const WidgetField& item, const SceneObject& root) {
    if (!item.words.Has({"filler", "fill"})) return false;
    return std::ranges::any_of(root.GetAllHereAndBelow<Image>(true), [&](Image* image) {
        return image->look && image->look->Name() == "BarFill" && item.type->setLink(item.value, image);
    });
}

void PlaceOver(const Words& words, SceneObject& object, Image* image) {
    const bool isAround = words.Has({"outline", "selected", "frame", "highlight"});
    const bool isBehind = words.Has({"background", "back", "backdrop", "bg"});
    if (isAround || isBehind) {
        object.Rect()->Stretch(isAround ? -4 : 0);
        if (isAround) Widgets::SetLook(object, "Outline");
        if (isBehind) object.SetSiblingIndex(0);
    } else if (!words.Has({"effect", "effects", "particle", "particles", "glow", "vfx", "anim", "animation"})) {
        Widgets::Float(object, {1, 1}, {-18, -18}, {52, 52});
        if (!image) image = &object.GetOrAdd<Image>();
        image->sprite = PictogramOf(words);
        if (!image->sprite) Widgets::SetLook(object, "Badge");
    }
}

}  // namespace

void MakeOverlay(WidgetField& item, BoundPanel& panel, const WidgetMaker& maker, SceneObject& body) {
    item.isPlaced = true;
    if (item.kind == ItemKind::Helper) {
        SceneObject& target = PlaceHelper(item, panel);
        target.Add(item.made);
        return maker.Finish(item, target);
    }
    if (item.kind == ItemKind::Object && item.words.EndsWith({"frame", "content", "window"})) {
        return maker.Finish(item, item.words.EndsWith({"content"}) ? body : panel.root);
    }
    if (LinkFiller(item, panel.root)) return;
    const bool isPanel = item.kind == ItemKind::Panel;
    SceneObject& object = isPanel ? maker.MakePanel(item, panel.root) : SceneObject::Create(item.name, &panel.root);
    object.MakeRect();
    object.GetOrAdd<LayoutElement>().ignored = true;
    Image* image = isPanel ? nullptr : &Widgets::AsImage(object, As<Image>(item.made));
    if (item.made && !item.made->HasOwner()) object.Add(item.made);
    if (image) image->takesTaps = false;
    PlaceOver(item.words, object, image);
    maker.Finish(item, object);
    if (item.kind == ItemKind::Object) object.SetActive(false);
}

}  // namespace dawn
