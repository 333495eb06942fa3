/*
 * Builds the scene objects of one panel from a tree of layout nodes. A group node becomes a
 * container whose children come back through Make, while a single field passes through MakeWidget,
 * which picks the widget by kind, then MakeInside, which fills it with what belongs in it, and
 * Finish, which links the field and applies the layout's settings. Components already held in an
 * item's `made` are handed to the widget being built. MakePanel starts a whole new binding one
 * level deeper.
 */
#include "engine/binding/WidgetMaker.h"

#include <algorithm>

#include "engine/canvas/Widgets.h"
#include "engine/content/Assets.h"
#include "engine/input/QuickTaps.h"
#include "engine/scene/RectTransform.h"

namespace dawn {

namespace {

// Panels of a class that has itself inside end here.
constexpr int DeepestPanel = 8;
constexpr float BetweenButtons = 24;

std::string CaptionOf(const WidgetField& item) {
    return item.part && !item.part->text.empty() ? item.part->text : CaptionOf(item.words);
}

// A surface with a text on it.
void AddCaption(const LayoutPart& part, SceneObject& object) {
    LayoutGroup& group = object.Add<LayoutGroup>();
    group.align = {0.5f, 0.5f};
    group.SetPadding(12);
    Widgets::Text("label", object, part.letters.empty() ? "BodyText" : part.letters).SetKey(part.text);
}

// For a group node without children, which may still be a text or a picture. With a look the
// object itself is the surface, so its text goes into a child; without one the label sits on the
// object.
void MakeDecoration(const LayoutPart* part, SceneObject& object) {
    if (!part) return;
    if (!part->text.empty() && part->look.empty()) Widgets::SetLetters(object.Add<Label>(), "BodyText");
    else if (!part->text.empty()) AddCaption(*part, object);
    else if (part->sprite && part->look.empty()) Widgets::SetSize(object, {120, 120});
}

SceneObject& MakePlain(const WidgetField& item, SceneObject& parent, Vector2 size) {
    SceneObject& object = SceneObject::Create(item.name, &parent);
    Widgets::SetSize(object, size);
    if (item.made) object.Add(item.made);
    return object;
}

// The whole row can be tapped.
SceneObject& MakeToggle(const WidgetField& item, SceneObject& parent) {
    SceneObject& row = Widgets::Row(item.name, parent, "Inner");
    Label& text = Widgets::Text("caption", row);
    text.align = Align::Left;
    text.wraps = false;
    text.SetKey(CaptionOf(item));
    text.Owner().Add<LayoutElement>().flexible = {1, -1};
    auto made = As<Toggle>(item.made);
    Toggle& shown = Widgets::Switch("switch", row);
    // Both must be taken over before the spare Toggle goes. Destroy gets the component, not its
    // object, so the drawn switch stays in the row.
    made->on = shown.on;
    made->off = shown.off;
    Destroy(&shown);
    row.Add(made);
    row.Add<QuickTaps>().areTaken = false;  // who double-clicks means to switch it once
    return row;
}

// Gives back the bar even when a row is built round it, so Finish works on the bar.
SceneObject& MakeSlider(const WidgetField& item, SceneObject& parent) {
    const auto make = [&](SceneObject& place) -> SceneObject& {
        SceneObject& bar = Widgets::Bar(item.name, place, As<Slider>(item.made)).Owner();
        bar.Get<LayoutElement>()->flexible = {1, 0};
        return bar;
    };
    // "volumeSlider" has the key "volume" and gets a row with a caption. A field called just
    // "slider" keeps that word as its key, says nothing more, and stands alone.
    if (item.words.Key() == "slider") return make(parent);
    SceneObject& row = Widgets::Row(item.name + " row", parent, "Inner");
    row.Get<LayoutGroup>()->spacing.x = 42;  // the knob stands out at both ends
    row.GetOrAdd<LayoutElement>().flexible = {1, -1};
    Widgets::Text("caption", row).SetKey(CaptionOf(item));
    return make(row);
}

// An object that code switches on and off: what it says or shows follows from its name.
SceneObject& MakeObject(const WidgetField& item, SceneObject& parent) {
    const LayoutPart* part = item.part;
    // The part's sprite counts if the part gives no look; otherwise the name may still yield a
    // pictogram. Names ending in "text" or "label" pass over both.
    Sprite* sprite = part && part->sprite && part->look.empty() ? part->sprite.Get() : PictogramOf(item.words);
    if (sprite && !item.words.EndsWith({"text", "label"})) {
        Image& image = Widgets::Picture(item.name, parent, 56);
        image.sprite = sprite;
        return image.Owner();
    }
    // A rect is enough here, for Finish applies the part afterwards. The look "None" falls through
    // to the cases by name.
    if (part && !part->look.empty() && part->look != "None") {
        SceneObject& object = SceneObject::Create(item.name, &parent);
        object.MakeRect();
        if (!part->text.empty()) AddCaption(*part, object);
        return object;
    }
    const bool isFrame = item.words.EndsWith({"root", "panel", "parent", "group", "container", "holder"});
    if (isFrame) return Widgets::Box(item.name, parent);
    Label& label = Widgets::Text(item.name, parent, "SmallText");
    label.SetKey(CaptionOf(item.words));
    return label.Owner();
}

}  // namespace

// A node that is no group must have its item set. Children of a scroll view go into its content,
// not onto the view itself.
SceneObject& WidgetMaker::Make(Node& node, SceneObject& parent) {
    if (!node.IsGroup()) {
        SceneObject& object = Make(*node.item, parent, {}, node.isSmall);
        if (node.grow >= 0) object.GetOrAdd<LayoutElement>().flexible = {node.grow, node.grow};
        return object;
    }
    if (!node.item || node.item->kind != ItemKind::Scroll) return MakeGroup(node, parent);
    SceneObject& object = Make(*node.item, parent);
    for (Node& child : node.children) Make(child, *object.Get<ScrollView>()->content);
    return object;
}

// The LayoutGroup is added before the children are made, because MakeText reads it from its parent
// to align the text. The part's settings come last, when the children are there.
SceneObject& WidgetMaker::MakeGroup(Node& node, SceneObject& parent) {
    const LayoutPart* part = node.item ? node.item->part : panel.layout.Part(node.name);
    SceneObject& object = SceneObject::Create(node.name, &parent);
    object.MakeRect();
    if (!node.look.empty()) Widgets::SetLook(object, node.look);
    if (node.children.empty()) {
        MakeDecoration(part, object);
    } else {
        // Direct children count, not those in nested groups: "buyButton" beside "cancelButton"
        // makes two, so the spacing given in the node is replaced by 24.
        const auto areTapped = [](const Node& child) { return child.item && IsButton(*child.item); };
        if (std::ranges::count_if(node.children, areTapped) > 1) node.group.spacing = {BetweenButtons, BetweenButtons};
        // Copies just the settings; the rest of the new component keeps its own state.
        static_cast<LayoutSettings&>(object.Add<LayoutGroup>()) = node.group;
        if (node.group.kind == LayoutKind::Row && node.group.fills) {
            object.GetOrAdd<LayoutElement>().flexible = {1, -1};
        }
    }
    if (node.grow >= 0) object.GetOrAdd<LayoutElement>().flexible = {node.grow, -1};
    for (Node& child : node.children) Make(child, object);
    if (node.item && node.item->type) Finish(*node.item, object);
    else if (part) panel.layout.Apply(*part, object, nullptr);
    return object;
}

// `letters` comes from MakeInside when the item goes into another widget; empty lets MakeText
// choose. MakeInside finds contents by the item's address, so a copy of the item would stay empty.
SceneObject& WidgetMaker::Make(WidgetField& item, SceneObject& parent, std::string_view letters, bool isSmall) {
    item.isPlaced = true;
    SceneObject& object = MakeWidget(item, parent, letters, isSmall);
    MakeInside(item, object);
    Finish(item, object);
    return object;
}

void WidgetMaker::Finish(WidgetField& item, SceneObject& object) const {
    if (item.type) item.Link(object);
    // What has no widgets of its own may still have settings.
    const bool isHelper = item.kind == ItemKind::Helper && item.made;
    // The layout of the helper's own class is applied first and the surrounding panel's part
    // second, so a panel can differ from the class.
    if (const Layout* own = isHelper ? Assets::Get().Find<Layout>(ClassNameOf(*item.made)) : nullptr) {
        panel.layout.Apply(own->whole, object, item.made.get());
    }
    if (item.part) panel.layout.Apply(*item.part, object, item.made.get());
}

// What goes into others has no place of its own: a caption takes that of the button's, a text on a bar covers it.
void WidgetMaker::MakeInside(const WidgetField& item, SceneObject& object) {
    auto found = panel.inside.find(&item);
    if (found == panel.inside.end()) return;
    Button* button = object.GetHereOrBelow<Button>(true);
    for (WidgetField* one : found->second) {
        // "buyText" in a button replaces its label, while "priceText" is added beside it.
        const bool isCaption = button && one->kind == ItemKind::Text && !one->words.Has({"cost", "price"});
        // Has to precede the new assignment to `label`, or the new caption would be destroyed
        // instead.
        if (isCaption && button->label) Destroy(&button->label->Owner());
        SceneObject& made = Make(*one, object, button ? "ButtonText" : "SmallText");
        Label* label = made.Get<Label>();
        if (isCaption) button->label = label;
        // Taken out of the layout, the text adds nothing to the size of what it covers.
        if (!button && label) {
            made.GetOrAdd<LayoutElement>().ignored = true;
            made.Rect()->Stretch(2);
            label->outlined = label->bold = true;
            label->color = Color::White();
        }
        if (!label && made.Get<Image>()) made.Get<Image>()->look = nullptr;
    }
}

// The object stays inactive until its fields are bound, so its component finds its widgets when it
// wakes. At depth 8 the object and its component are still made, but nothing is bound inside.
SceneObject& WidgetMaker::MakePanel(WidgetField& item, SceneObject& parent) const {
    SceneObject& object = SceneObject::Create(item.name, &parent);
    object.SetActive(false);
    object.MakeRect();
    object.Add(item.made);
    if (panel.depth < DeepestPanel) BindPanel(*item.made, &item, panel.depth + 1);
    object.SetActive(true);
    return object;
}

// ---- one kind after the other ----

SceneObject& WidgetMaker::MakeWidget(WidgetField& item, SceneObject& parent, std::string_view letters,
                                     bool isSmall) const {
    switch (item.kind) {
        case ItemKind::Text: return MakeText(item, parent, letters);
        case ItemKind::Picture: return MakePicture(item, parent, isSmall);
        case ItemKind::Button: {
            Button& button = Widgets::AddButton(As<Button>(item.made), item.name, parent, LookOfButton(item.words));
            button.label->SetKey(CaptionOf(item.words));
            return button.Owner();
        }
        case ItemKind::Toggle: return MakeToggle(item, parent);
        case ItemKind::Slider: return MakeSlider(item, parent);
        case ItemKind::Choice: return Widgets::Choice(item.name, parent, As<Dropdown>(item.made)).Owner();
        case ItemKind::Input: {
            InputField& input = Widgets::Input(item.name, parent, As<InputField>(item.made));
            input.hint->SetKey(CaptionOf(item.words));
            return input.Owner();
        }
        case ItemKind::Scroll: {
            ScrollView& scroll = Widgets::Scroll(item.name, parent, As<ScrollView>(item.made));
            scroll.Owner().GetOrAdd<LayoutElement>().flexible = {1, 1};
            return scroll.Owner();
        }
        case ItemKind::Panel: return MakePanel(item, parent);
        case ItemKind::Object: return MakeObject(item, parent);
        default: return MakePlain(item, parent, {});
    }
}

// Letters handed in win over those chosen from the name and the panel's shape.
SceneObject& WidgetMaker::MakeText(WidgetField& item, SceneObject& parent, std::string_view letters) const {
    if (letters.empty()) letters = LettersOf(item.words, panel.shape);
    Label& label = Widgets::Text(item.name, parent, letters, As<Label>(item.made));
    const LayoutGroup* group = parent.Get<LayoutGroup>();
    if (group && group->kind == LayoutKind::Column && group->align.x == 0) label.align = Align::Left;
    return label.Owner();
}

// A field whose component is no Image, or that has none, gets a plain object of the same size.
SceneObject& WidgetMaker::MakePicture(WidgetField& item, SceneObject& parent, bool isSmall) const {
    const float size = PictureSize(item, isSmall);
    auto made = As<Image>(item.made);
    if (!made) return MakePlain(item, parent, {size, size});
    made->sprite = PictogramOf(item.words);
    return Widgets::Picture(item.name, parent, size, made).Owner();
}

// `isSmall` beats the shape: "itemPreview" is 420 on a Screen, 150 on a Card and 56 when small.
// "itemIcon" on a Popup is 180.
float WidgetMaker::PictureSize(const WidgetField& item, bool isSmall) const {
    const PanelShape shape = panel.shape;
    if (isSmall || shape == PanelShape::Chip || shape == PanelShape::Button) return 56;
    if (shape == PanelShape::Screen || shape == PanelShape::Popup) {
        return item.words.EndsWith({"picture", "art", "preview"}) ? 420 : 180;
    }
    return shape == PanelShape::Card ? 150 : 130;
}

}  // namespace dawn
