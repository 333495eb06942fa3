/*
 * Builds the widgets of a behaviour from its fields and, where there is one, from the layout named
 * after its class. The Builder collects the fields, links those whose objects exist already,
 * gathers the rest into a tree of nodes and turns that into scene objects inside a frame that
 * depends on the shape. The mark isPlaced keeps an item from being made twice, part holds what a
 * layout says of it, and floating and inside hold what goes over or into others. A panel among the
 * fields gets a Builder of its own, one level deeper.
 */
#include "engine/canvas/Binding.h"

#include <algorithm>
#include <set>
#include <unordered_map>
#include <utility>

#include "engine/canvas/Arrangement.h"
#include "engine/canvas/Canvas.h"
#include "engine/canvas/Look.h"
#include "engine/canvas/Widgets.h"
#include "engine/content/Assets.h"
#include "engine/content/ContentReader.h"
#include "engine/scene/RectTransform.h"
#include "engine/text/Format.h"

namespace dawn {

void LayoutPart::Describe(Fields& fields) {
    FIELDS(text, sprite, look, letters, color, size, at, by, grow, column, row, grid, align, spacing, padding, count,
           columns, with, set, hidden, wide);
}

void Layout::Describe(Fields& fields) {
    FIELDS(like, shape);
    // The settings of the whole stand at the same level as like and shape, while those of the
    // parts are nested under their names.
    whole.Describe(fields);
    FIELDS(parts);
}

void Pictograms::Describe(Fields& fields) { FIELDS(words); }

namespace {

// A panel is filled only while its owner lies less deep than this. A class that holds itself as a
// field thus ends in an empty panel instead of going on for ever.
constexpr int DeepestPanel = 8;
constexpr float ScreenWidth = 1080, WindowWidth = 1036, TallestWindow = 1930, TallestSheet = 1330;
// The wood around the canvas, and what of it can be seen below the sign.
constexpr float Frame = 28, NarrowFrame = 14, BelowSign = 52;
// Of a column in a wide window, and as many of them as one can read.
constexpr float PageWidth = 860, WidestScreen = 3 * ScreenWidth;
constexpr float SignHeight = 132, RoundSize = 108, MainHeight = 136;

// Reads what a layout sets on a behaviour. Its links lead to the widgets around it, by their names.
class PartReader : public ContentReader {
public:
    PartReader(const Layout* layout, SceneObject& root)
        : ContentReader(layout ? Assets::Get().FileOf(layout->Name()) : "", layout ? layout->Name() : ""), root(root) {}

    void Read(const Json& json, const FieldType& type, void* value) override {
        // A text given for a link is first tried as the name of a widget here. When there is none,
        // or nothing on it fits the field, the base class reads the text in its own way.
        const bool isName = type.kind == FieldKind::Link && json.GetKind() == Json::Kind::Text;
        if (!isName || !FindInside(json.AsText(), type, value)) ContentReader::Read(json, type, value);
    }
    using ContentReader::Read;

private:
    bool FindInside(const std::string& name, const FieldType& type, void* value) const {
        SceneObject* object = root.Name() == name ? &root : root.FindBelow(name);
        if (!object) return false;
        // setLink tells whether the target fits the type of the field. The object itself is tried
        // first, then its behaviours in turn until one fits.
        auto fits = [&](const Handle<Behaviour>& behaviour) { return type.setLink(value, behaviour.Get()); };
        return type.setLink(value, object) || std::ranges::any_of(object->Behaviours(), fits);
    }

    SceneObject& root;
};

class Builder {
public:
    Builder(Behaviour& owner, const WidgetField* outer, int depth)
        : owner(owner),
          root(owner.Owner()),
          outer(outer),
          depth(depth),
          layout(Assets::Get().Find<Layout>(ClassNameOf(owner))),
          shape(ShapeOf(owner)) {
        const bool isWhole = shape == PanelShape::Screen || shape == PanelShape::Popup || shape == PanelShape::Sheet ||
                             shape == PanelShape::View;
        // Only the outermost panel may take the whole screen. A class shaped as a popup becomes a
        // plain panel when it is a field of another, or when it already lies in a layout group.
        if (depth > 0 && isWhole) shape = PanelShape::Panel;
        // The nearest layout comes first, so the front one is the class's own. The limit of eight
        // also ends a circle of layouts that are like each other.
        for (const Layout* one = layout; one && layouts.size() < 8; one = one->like.Get()) layouts.push_back(one);
        // This comes after the shape may have changed, so a nested popup takes the common layout
        // of panels and not that of popups.
        common = Assets::Get().Find<Layout>("Any" + NameOf(shape));
    }

    // The order of the steps matters. Nodes and the map of paired items keep the addresses of
    // items, so the list must neither grow nor shrink once TakeWhatIsThere is done. Placing by the
    // layout comes before pairing and arranging, which deal with what is left, and the settings of
    // the whole come last, when every widget they may name exists.
    void Build() {
        static const OrderedMap<std::string, LayoutPart> none;
        items = CollectItems(owner, layout ? layout->parts : none);
        // The names are noted before items that exist already are dropped from the list, or their
        // parts would be reported as unknown.
        for (const WidgetField& item : items) {
            known.insert(item.name);
            for (const WidgetField& member : item.members) known.insert(member.name);
        }
        TakeWhatIsThere();
        for (WidgetField& item : items) {
            item.part = PartOf(item.name);
            for (WidgetField& member : item.members) member.part = PartOf(member.name);
        }
        for (WidgetField& item : items) {
            if (!item.isPlaced && IsOwnButton(item, shape)) TakeOwnButton(item);
        }
        // This column is never made itself. It collects what the layout places, and later hands
        // its children to the body and its settings to the group of the frame.
        Node top = Node::Column("", {});
        const LayoutPart* whole = layout ? &layout->whole : nullptr;
        if (whole) AddPlaced(*whole, top);
        // The first layout in the chain that places anything decides alone; arrangements of
        // several layouts are not mixed.
        for (size_t i = 1; i < layouts.size() && top.children.empty(); ++i) AddPlaced(layouts[i]->whole, top);
        const bool isArranged = !top.children.empty();
        for (WidgetField& item : items) {
            // An item with members counts as placed once the layout has placed each of them by
            // name. It is left alone when even one is missing.
            if (!item.members.empty()) item.isPlaced |= std::ranges::all_of(item.members, &WidgetField::isPlaced);
        }
        for (WidgetField& item : items) {
            // Hidden items are made here, ahead of pairing and arranging, and count as placed from
            // then on.
            if (item.part && item.part->hidden) Hide(item);
        }
        MakeFloatingParts();
        if (shape == PanelShape::Bar) MakeBar();
        // This has to come before Arrange, for a text that goes onto a button or a bar must not
        // get a place of its own as well.
        Pairing();
        Arrangement arrangement = Arrange(items, shape);
        if (isArranged) {
            // What the layout names comes first, and what Arrange found for the remaining fields
            // follows it.
            std::ranges::move(arrangement.body, std::back_inserter(top.children));
            arrangement.body = std::move(top.children);
        }
        SceneObject& body = MakeFrame(arrangement);
        if (isArranged && body.Get<LayoutGroup>()) Settle(*body.Get<LayoutGroup>(), top.group);
        for (Node& node : arrangement.body) {
            // The spring goes in just before the last node, so it takes the spare height and
            // pushes the button to the lower edge. A card that ends with something else gets none.
            if (shape == PanelShape::Card && &node == &arrangement.body.back() && IsButton(node)) MakeSpring(body);
            Make(node, body);
        }
        // Backgrounds went in when the frame was made; the rest follow after the body and so lie
        // over it. Windows and views have dealt with theirs already and leave this null.
        if (under) MakeFloating(*under);
        // Overlays wait until the body stands, because a helper looks for the finished widget that
        // it is named after.
        for (WidgetField& item : items) {
            if (IsOverlay(item) && !item.isPlaced) MakeOverlay(item, body);
        }
        // The settings go from the general to the particular, and later ones win. If A is like B
        // and B is like C, the order is the common layout, C, B and then A.
        if (common) Apply(common->whole, root, &owner);
        for (size_t i = layouts.size(); i-- > 1;) Apply(layouts[i]->whole, root, &owner);
        if (whole) Apply(*whole, root, &owner);
        // The mark stays on the layout, so its mistakes are reported once and not for each panel
        // that is built from it.
        if (layout && !std::exchange(layout->isChecked, true)) ReportUnknownParts();
    }

private:
    // Names that are neither fields of the class nor boxes of the layout.
    void ReportUnknownParts() {
        const auto report = [this](const std::string& name) {
            Assets::Get().Report(
                Format("{0}: {1}: there is no part {2}", Assets::Get().FileOf(layout->Name()), layout->Name(), name));
        };
        for (const auto& [name, part] : layout->parts) {
            // A part with a place of its own needs no field and no box that names it, since it
            // floats.
            if (!known.contains(name) && !named.contains(name) && !part.at) report(name);
        }
        // This is the other direction: a box names something that is neither a field nor described
        // as a part.
        for (const std::string& name : named) {
            if (!known.contains(name) && !PartOf(name)) report(name);
        }
    }

    // Cards side by side have their buttons on one line, whatever they say above them.
    static bool IsButton(const Node& node) {
        return node.item && (node.item->kind == ItemKind::Button ||
                             (node.item->kind == ItemKind::Panel && node.item->shape == PanelShape::Button));
    }
    static void MakeSpring(SceneObject& column) {
        SceneObject& spring = SceneObject::Create("spring", &column);
        spring.MakeRect();
        spring.Add<LayoutElement>([](LayoutElement& element) {
            // The spring wants no room of its own and takes all the height that is left over. The
            // -1 leaves the width unsaid.
            element.preferred = {0, 0};
            element.flexible = {-1, 1};
        });
    }

    void Refuse(const WidgetField& item) const {
        // The mark is set at the end of Build, so this still speaks during the first build from a
        // layout and is silent afterwards.
        if (!layout || layout->isChecked) return;
        const std::string kind = ClassNameOf(*item.made);
        Assets::Get().Report(Format(
            "{0}: {1}: nothing can be put into {2}, for it is a {3}; what that is made of stands in its own layout",
            Assets::Get().FileOf(layout->Name()), layout->Name(), item.name, kind));
    }

    // ---- what is there already ----

    void TakeWhatIsThere() {
        // Links fields to objects that stand below the root before anything is made, matched by
        // name. A field without a behaviour takes the object itself; another takes the first
        // behaviour on it that fits. If none fits, the item stays in the list and is made like the
        // others.
        if (root.ChildCount() == 0) return;
        for (WidgetField& item : items) {
            SceneObject* object = item.type ? root.FindBelow(item.name) : nullptr;
            if (!object) continue;
            if (!item.made) {
                item.type->setLink(item.value, object);
                item.isPlaced = true;
                continue;
            }
            for (const Handle<Behaviour>& behaviour : object->Behaviours()) {
                if (!item.isPlaced) item.isPlaced = item.type->setLink(item.value, behaviour.Get());
            }
        }
        // Linked items leave the list altogether, so no later step makes, moves or restyles them.
        // No address of an item has been kept up to here.
        std::erase_if(items, [](const WidgetField& item) { return item.isPlaced; });
    }

    // ---- layouts ----

    const LayoutPart* PartOf(const std::string& name) const {
        // The nearest layout that has the part gives all of it; its settings are not filled up
        // from layouts farther away. The common layout is asked only when the whole chain has
        // nothing.
        for (const Layout* one : layouts) {
            if (const LayoutPart* part = one->parts.Find(name)) return part;
        }
        return common ? common->parts.Find(name) : nullptr;
    }

    WidgetField* Find(const std::string& name) {
        for (WidgetField& item : items) {
            if (item.name == name) return &item;
            for (WidgetField& member : item.members) {
                if (member.name == name) return &member;
            }
        }
        return nullptr;
    }

    Node Named(const std::string& name) {
        // Each name that is used is noted, whether it exists or not, for ReportUnknownParts to
        // check at the end.
        named.insert(name);
        Node node{.name = name};
        if (WidgetField* item = Find(name)) node = NodeOf(*item);
        if (const LayoutPart* part = PartOf(name)) {
            // Children can go into a mere box, an object without a behaviour, or a scroll view.
            // Other widgets bring their own contents, so a list for them is refused with a report.
            if (!node.item || !node.item->made || node.item->kind == ItemKind::Scroll) AddPlaced(*part, node);
            else if (!part->column.empty() || !part->row.empty() || !part->grid.empty()) Refuse(*node.item);
            if (part->grow) node.grow = *part->grow;
        }
        return node;
    }

    Node Listed(const Json& json, LayoutKind kind) {
        // A list inside a list turns the direction. In a column, the entry [a, [b, c]] becomes a
        // row with a on the left and a column of b above c beside it; a plain name ends the
        // descent.
        if (json.GetKind() != Json::Kind::List) return Named(json.AsText());
        Node node = kind == LayoutKind::Row ? Node::Row("row", {}) : Node::Column("column", {});
        for (const Json& inner : json) {
            node.children.push_back(Listed(inner, kind == LayoutKind::Row ? LayoutKind::Column : LayoutKind::Row));
        }
        return node;
    }

    void AddPlaced(const LayoutPart& part, Node& node) {
        auto add = [&](const std::vector<Json>& names, LayoutKind kind) {
            if (names.empty()) return;
            // The node may have begun as a column, whose settings don't suit a row or a grid. It
            // takes those of a fresh row first, and then the kind that was asked for.
            if (kind != LayoutKind::Column) node.group = Node::Row("", {}).group;
            node.group.kind = kind;
            // Lists in a row become columns, and lists in a column or a grid become rows.
            const LayoutKind inner = kind == LayoutKind::Row ? LayoutKind::Column : LayoutKind::Row;
            for (const Json& name : names) node.children.push_back(Listed(name, inner));
        };
        add(part.column, LayoutKind::Column);
        add(part.row, LayoutKind::Row);
        add(part.grid, LayoutKind::Grid);
        // A number of columns is enough to make a grid, even when the names were given as a column
        // or a row. This comes last so that it overrides their kind.
        if (part.columns > 0) {
            node.group.kind = LayoutKind::Grid;
            node.group.columns = part.columns;
            node.group.cell.y = 0;
            node.group.stretches = true;
        }
    }

    // Parts that are no fields and that nothing else names, and those that lie over the others.
    void MakeFloatingParts() {
        if (!layout) return;
        for (const auto& [name, part] : layout->parts) {
            // Only parts that say where they are float. A hidden one was dealt with before, if it
            // is a field, and is otherwise not made at all.
            if (!part.at || part.hidden) continue;
            WidgetField* item = Find(name);
            // The layout has put it into a box already; floating it too would make it twice.
            if (item && item->isPlaced) continue;
            Node node = Named(name);
            floating.push_back(std::move(node));
        }
    }

    // Puts the settings of a part on an object that exists. What the part leaves out stays as it
    // was, which lets several layouts be applied one over the other. The behaviour may be null, as
    // for a box that exists only in the layout.
    void Apply(const LayoutPart& part, SceneObject& object, Behaviour* behaviour) {
        if (!part.look.empty()) Widgets::SetLook(object, part.look);
        Label* label = object.Get<Label>();
        // The text of a button stands on an object below it, so the button's link leads to it.
        if (auto* button = object.Get<Button>()) label = button->label.Get();
        if (label && !part.letters.empty()) Widgets::SetLetters(*label, part.letters);
        if (label && !part.text.empty()) label->SetKey(part.text);
        if (part.sprite) ShowSprite(object, *part.sprite);
        if (part.color) {
            if (auto* graphic = object.Get<Graphic>()) graphic->color = *part.color;
        }
        // A side of zero or less is left alone. With {0, 80}, an object of 300 by 50 becomes 300
        // by 80; its preferred height is 80 and it no longer grows upwards, while its width goes
        // on as before.
        if (part.size) {
            const Vector2 size = *part.size;
            object.MakeRect().SetSize(
                {size.x > 0 ? size.x : object.Rect()->Size().x, size.y > 0 ? size.y : object.Rect()->Size().y});
            LayoutElement& element = object.GetOrAdd<LayoutElement>();
            if (label) element.least.x = 0;  // its letters shrink
            // The least size is only ever lowered here: a button that needs 104 can be made 80
            // high, but one that needs 60 still needs 60. The huge number stands for a side that
            // wasn't given.
            element.least = {std::min(element.least.x, size.x > 0 ? size.x : 1e9f),
                             std::min(element.least.y, size.y > 0 ? size.y : 1e9f)};
            if (size.x > 0) element.preferred.x = size.x, element.flexible.x = 0;
            if (size.y > 0) element.preferred.y = size.y, element.flexible.y = 0;
        }
        // This follows the size, so a part that sets both starts from that size and still grows.
        if (part.grow) object.GetOrAdd<LayoutElement>().flexible = {*part.grow, *part.grow};
        if (LayoutGroup* group = object.Get<LayoutGroup>()) {
            if (part.align) group->align = *part.align;
            if (part.columns > 0 && group->kind == LayoutKind::Grid)
                group->columns = part.columns, group->stretches = true;
            if (part.spacing) group->spacing = {*part.spacing, *part.spacing};
            if (part.padding) group->SetPadding(*part.padding);
        }
        if (part.at) {
            // A group above must not move what has a place of its own.
            object.GetOrAdd<LayoutElement>().ignored = true;
            RectTransform& rect = object.MakeRect();
            // Anchor and pivot are the same point, so {1, 1} lays the upper right corner on that
            // of the parent, and by moves it from there.
            rect.anchorMin = rect.anchorMax = rect.pivot = *part.at;
            rect.anchoredPosition = part.by.value_or(Vector2{});
            // A negative width means the width of the parent less that much: the anchors go to
            // both sides, and -40 leaves 40 free between them.
            if (part.size && part.size->x < 0) {
                rect.anchorMin.x = 0;
                rect.anchorMax.x = 1;
                rect.sizeDelta.x = part.size->x;
            }
            // No group gives a floating box its size, so it fits itself to its contents, but only
            // along the sides for which the part gives no positive size.
            if (object.Get<LayoutGroup>() && !object.Get<SizeFitter>()) {
                object.Add<SizeFitter>([&](SizeFitter& fitter) {
                    fitter.width = !part.size || part.size->x <= 0;
                    fitter.height = !part.size || part.size->y <= 0;
                });
            }
        }
        if (part.wide) object.Add(std::make_shared<WidePlace>(root, *part.wide));
        PartReader reader(layout, root);
        for (const Json& json : part.with) {
            std::shared_ptr<Behaviour> more;
            reader.Read(json, more);
            // An entry that couldn't be read leaves this null and is passed over.
            if (more) object.Add(std::move(more));
        }
        // The reader gets a bare pointer and takes it for an Object, so the cast has to come
        // before the type is lost.
        if (!part.set.IsNull() && behaviour)
            reader.Read(part.set, FieldTypeOf<Object>(), static_cast<Object*>(behaviour));
    }

    static void ShowSprite(SceneObject& object, Sprite& sprite) {
        Button* button = object.Get<Button>();
        Image* image = object.Get<Image>();
        // A button, or a surface that has a look, needs its image for that look. The sprite goes
        // into a picture of its own on top, and a plain image shows it directly.
        if (button || (image && image->look)) {
            // An icon that a button has already just changes its sprite. Otherwise the picture is
            // made in the condition for both cases, and a button also keeps a link to it.
            if (button && button->icon) image = button->icon.Get();
            else if (image = &Widgets::Picture("icon", object, 72); button) button->icon = image;
            // As the first child it stands before the caption.
            image->Owner().SetSiblingIndex(0);
        }
        if (!image) image = &object.GetOrAdd<Image>();
        image->sprite = &sprite;
    }

    // Code may still use it, and nobody sees it.
    void Hide(WidgetField& item) {
        // What the layout has placed stays visible even if its part is hidden.
        if (item.isPlaced) return;
        SceneObject* nowhere = root.FindChild("hidden");
        // All hidden items of a panel share one inactive object, made when the first of them needs
        // it.
        if (!nowhere) {
            nowhere = &SceneObject::Create("hidden", &root);
            nowhere->SetActive(false);
        }
        Node node = NodeOf(item);
        Make(node, *nowhere);
    }

    // ---- what goes into others ----

    // "cancelText" is what "cancelButton" says, "progressText" stands on the bar, a single price on the button that
    // pays it.
    void Pairing() {
        // A text that has a part in the layout stands by that part's rules and is not paired by
        // its name.
        auto isFree = [](const WidgetField& item) { return !item.isPlaced && !item.part; };
        for (WidgetField& text : items) {
            if (text.kind != ItemKind::Text || !isFree(text) || !text.words.EndsWith({"text", "label"})) continue;
            for (WidgetField& button : items) {
                const bool isButton = button.kind == ItemKind::Button || button.shape == PanelShape::Button;
                // An empty subject would match any other empty one, so it pairs with nothing.
                if (isButton && !text.words.Subject().empty() && button.words.Subject() == text.words.Subject()) {
                    inside[&button].push_back(&text);
                    text.isPlaced = true;
                    // The first button that fits takes the text, and several texts can go to the
                    // same button.
                    break;
                }
            }
        }
        if (shape == PanelShape::Bar) return;
        WidgetField* bar = nullptr;
        for (WidgetField& item : items) {
            if (item.kind == ItemKind::Panel && item.shape == PanelShape::Bar) bar = bar ? nullptr : &item;
        }
        for (WidgetField& text : items) {
            if (!bar || text.kind != ItemKind::Text || !isFree(text)) continue;
            if (text.words.Has({"progress", "percent", "xp", "experience"}) ||
                text.words.First() == bar->words.First()) {
                inside[bar].push_back(&text);
                text.isPlaced = true;
                break;
            }
        }
        WidgetField* paying = nullptr;
        int buttons = 0;
        for (WidgetField& item : items) {
            const bool isButton = item.kind == ItemKind::Button || item.shape == PanelShape::Button;
            // A button that has an owner was made before, such as the one that is the whole panel.
            // MakeInside won't run for it again, so nothing may be handed to it.
            const bool isThere = item.made && item.made->HasOwner();
            if (!isButton || isThere || LookOfButton(item.words) != "ButtonGreen") continue;
            paying = &item;
            ++buttons;
        }
        for (WidgetField& price : items) {
            const bool isPrice =
                (price.kind == ItemKind::Text || (price.kind == ItemKind::Panel && price.shape == PanelShape::Chip)) &&
                price.words.Has({"cost", "price"});
            // With two green buttons it wouldn't be clear which one the price belongs to, so it
            // stays where it is. With none there is no button to hand it to, and the same test
            // keeps the null pointer from being used.
            if (buttons != 1 || !isPrice || !isFree(price)) continue;
            inside[paying].push_back(&price);
            price.isPlaced = true;
        }
    }

    void MakeInside(const WidgetField& item, SceneObject& object) {
        // The map is keyed by the address of the item, so only the very item from the list finds
        // its texts, not a copy.
        auto found = inside.find(&item);
        if (found == inside.end()) return;
        Button* button = object.Get<Button>();
        // A panel shaped as a button may carry its Button on an object further down.
        if (!button) button = object.GetHereOrBelow<Button>(true);
        for (WidgetField* one : found->second) {
            // A text replaces the caption that the button was made with, so that field and button
            // share one label. A price is added beside the caption.
            const bool isCaption = button && one->kind == ItemKind::Text && !one->words.Has({"cost", "price"});
            if (isCaption && button->label) Destroy(&button->label->Owner());
            SceneObject& made = Make(*one, object, button ? "ButtonText" : "SmallText");
            Label* label = made.Get<Label>();
            if (isCaption) button->label = label;
            // Without a button this is a bar. Its text leaves the layout, covers the bar but for a
            // margin of 2, and is white with an outline over both the filled and the empty part.
            if (!button && label) {
                made.GetOrAdd<LayoutElement>().ignored = true;
                made.Rect()->Stretch(2);
                label->outlined = label->bold = true;
                label->color = Color::White();
            }
            // A price can be a chip with a surface of its own; on a button that surface is taken
            // away.
            if (!label && made.Get<Image>()) made.Get<Image>()->look = nullptr;
        }
    }

    // ---- the frame ----

    static void Settle(LayoutSettings& group, const LayoutSettings& wanted) {
        group.kind = wanted.kind;
        group.columns = wanted.columns;
        group.cell = wanted.cell;
        // For a column, the frame keeps its own alignment and stretching. Spacing and padding are
        // kept for each kind.
        if (wanted.kind != LayoutKind::Column) {
            group.align = wanted.align;
            group.stretches = wanted.stretches;
        }
    }

    // Makes the surroundings that belong to the shape and returns the object that Build fills with
    // the body, which may be the root or lie deep inside a window. Title, footer, tabs and round
    // buttons are made here, and tabs leave the body, so Build must go through the body only
    // afterwards.
    SceneObject& MakeFrame(Arrangement& arrangement) {
        switch (shape) {
            case PanelShape::Screen: {
                // A column in the middle; what would have to scroll has more where there is room.
                root.MakeRect().Stretch();
                LayoutGroup& middle = root.GetOrAdd<LayoutGroup>();
                middle.kind = LayoutKind::Row;
                // The sign needs room above the window: 132 / 2 + 20 = 86.
                middle.top = SignHeight / 2 + 20;
                middle.align = {0.5f, 0.5f};
                // One layout in the chain that sets grow for the whole is enough, whatever its
                // value.
                middle.stretches =
                    std::ranges::any_of(layouts, [](const Layout* one) { return one->whole.grow.has_value(); });
                MakeScenery();
                SceneObject& window = Widgets::Box("window", root, "Wood");
                LayoutElement& element = window.Add<LayoutElement>();
                element.preferred = {ScreenWidth, -1};
                element.widest = WidestScreen;
                return MakeWindow(window, arrangement, NarrowFrame);
            }
            case PanelShape::Popup: {
                root.MakeRect().Stretch();
                MakeScenery();
                SceneObject& window = Widgets::Box("window", root, "Wood");
                Widgets::Float(window, {0.5f, 0.5f}, {0, -20}, {WindowWidth, 600});
                window.Add<SizeFitter>([](SizeFitter& fitter) {
                    fitter.most = {0, TallestWindow};
                    fitter.widest = WidestScreen;
                });
                return MakeWindow(window, arrangement, Frame);
            }
            case PanelShape::Sheet: {
                root.MakeRect().Stretch();
                Widgets::SetLook(root, "Veil");
                SceneObject& window = Widgets::Box("window", root, "Wood");
                // The sheet rests on the lower edge and reaches 24 below it. MakeWindow makes up
                // for that with 24 more at the bottom, 14 + 24 = 38.
                Widgets::Float(window, {0.5f, 0}, {0, -24}, {ScreenWidth, 600}).pivot = {0.5f, 0};
                window.Add<SizeFitter>().most = {0, TallestSheet};
                // Beside what it is about, where there is room.
                window.Add(std::make_shared<WidePlace>(root, WideSpot{.at = Vector2{1, 0}, .by = Vector2{-60, -24}}));
                return MakeWindow(window, arrangement, NarrowFrame);
            }
            case PanelShape::View:
                root.MakeRect().Stretch();
                // A view has no group that could arrange anything, so the floating parts go
                // straight onto the root.
                MakeFloating(root);
                return root;
            case PanelShape::Bubble: {
                SceneObject& box = Group(root, LayoutKind::Column, "Bubble", 28);
                box.Add<SizeFitter>([](SizeFitter& fitter) {
                    fitter.width = true;
                    fitter.most = {760, 0};
                });
                return box;
            }
            case PanelShape::Card: {
                SceneObject& card = Group(root, LayoutKind::Column, IsOnPaper() ? "" : "Card", 14);
                card.GetOrAdd<LayoutElement>().least = {200, 0};
                card.Get<LayoutGroup>()->spacing = {8, 8};
                return card;
            }
            case PanelShape::Chip: {
                // A chip deep inside other panels, or on paper, is a bare row without surface or
                // padding.
                const bool isBare = depth > 1 || IsOnPaper();
                return Group(root, LayoutKind::Row, isBare ? "" : "Chip", isBare ? 0 : 10);
            }
            case PanelShape::Bar: return root;
            case PanelShape::Button: return MakeButton();
            case PanelShape::List: {
                SceneObject& list = Group(root, LayoutKind::Column, "", 0);
                if (arrangement.body.empty()) list.Get<LayoutGroup>()->page = PageWidth;  // code fills it
                return list;
            }
            case PanelShape::Grid: {
                SceneObject& grid = Group(root, LayoutKind::Grid, "", 0);
                grid.Get<LayoutGroup>()->cell = {290, 0};
                // Only the class's own layout is asked here; those that it is like set their
                // columns later, in Apply.
                if (layout && layout->whole.columns > 0) {
                    grid.Get<LayoutGroup>()->columns = layout->whole.columns;
                    grid.Get<LayoutGroup>()->stretches = true;
                }
                return grid;
            }
            case PanelShape::Tabs: {
                SceneObject& tabs = Group(root, LayoutKind::Row, "", 0);
                tabs.Get<LayoutGroup>()->fills = true;
                return tabs;
            }
            case PanelShape::Panel: break;
        }
        // One single widget needs no box around it and gets neither a look nor padding. Two nodes,
        // or one that is a group, get both.
        const bool isRich = arrangement.body.size() > 1 || (!arrangement.body.empty() && arrangement.body[0].IsGroup());
        // Code has put this panel into a group by itself, for only BindWidgets starts at depth 1
        // without an outer field.
        const bool isInList = depth == 1 && !outer;
        return Group(root, LayoutKind::Column,
                     !isRich       ? ""
                     : IsOnPaper() ? "Inner"
                     : isInList    ? "Note"
                                   : "Box",
                     isRich ? 22 : 0);
    }

    // Paper lies on canvas, and not on other paper.
    bool IsOnPaper() const {
        // The nearest surface that is at least half opaque decides, and fainter ones are passed
        // over. Wood and the city are no paper. This relies on the frames above having their looks
        // before what lies in them is built.
        for (const SceneObject* above = root.Parent(); above; above = above->Parent()) {
            const Image* image = above->Get<Image>();
            if (!image || !image->look || image->look->bottom.a < 0.5f) continue;
            const Look& look = *image->look;
            return !look.Has(LookDetails::Planks) && !look.Has(LookDetails::Nails) && !look.Has(LookDetails::City);
        }
        return false;
    }

    SceneObject& Group(SceneObject& object, LayoutKind kind, std::string_view look, float padding) {
        object.MakeRect();
        // The look from the nearest layout that has one replaces the look of the shape. A frame
        // that asks for none gets none here, and a layout's look reaches it later through Apply.
        for (const Layout* one : layouts) {
            if (one->whole.look.empty() || look.empty()) continue;
            look = one->whole.look;  // at once, for what lies on it
            break;
        }
        // An object that shows something already keeps it.
        if (!look.empty() && !object.Get<Graphic>()) Widgets::SetLook(object, look);
        LayoutGroup& group = object.GetOrAdd<LayoutGroup>();
        group.kind = kind;
        group.SetPadding(padding);
        if (kind == LayoutKind::Row) {
            group.align = {0.5f, 0.5f};
            group.stretches = false;
        }
        // The first group of the frame becomes the one that floating parts lie over. Its
        // backgrounds are made at once, while it is still empty, and so end up under the body.
        if (!under) MakeFloating(*(under = &object), true);
        return object;
    }

    // Before all others come those that lie under them.
    void MakeFloating(SceneObject& parent, bool onlyBackgrounds = false) {
        std::vector<Node> later;
        // The list is emptied before the loop, so what has been made can't be made again by a
        // later call. What is no background returns to the list and waits for that call.
        for (Node& node : std::exchange(floating, {})) {
            if (onlyBackgrounds && !Words(node.item ? node.item->name : node.name).Has({"background"}))
                later.push_back(std::move(node));
            else Make(node, parent);
        }
        floating = std::move(later);
    }

    // The city out of focus, below a string of bulbs.
    void MakeScenery() {
        Widgets::SetLook(root, "City");
        SceneObject& bulbs = SceneObject::Create("bulbs", &root);
        Widgets::SetLook(bulbs, "BulbString");
        // It hangs over the upper edge and must not catch taps.
        bulbs.Get<Image>()->takesTaps = false;
        RectTransform& rect = Widgets::Float(bulbs, {0, 1}, {}, {0, 230});
        // The anchors reach from the left to the right edge, so it is as wide as the screen and
        // 230 high.
        rect.anchorMax = {1, 1};
        rect.pivot = {0.5f, 1};
    }

    // Wood with a sign at its upper edge; on it, tabs and the canvas with a body that scrolls and buttons at the
    // bottom.
    SceneObject& MakeWindow(SceneObject& window, Arrangement& arrangement, float frame) {
        // The order in which the pieces are made is the order in which they lie over each other:
        // tabs, canvas with its scrolling body and footer, header, and floating parts on top. The
        // returned content is what scrolls, and Build puts the body there.
        const bool hasSign = shape != PanelShape::Sheet;
        LayoutGroup& wood = *window.Get<LayoutGroup>();
        wood.SetPadding(frame);
        wood.spacing = {};
        if (hasSign) wood.top = BelowSign;
        if (!hasSign) wood.bottom = frame + 24;  // it goes on below the screen's edge
        // The tabs are taken out of the body here, so that Build doesn't make them a second time
        // inside what scrolls.
        if (std::optional<Node> tabs = TakeTabs(arrangement)) {
            // With tabs the wood begins lower, 132 / 2 + 22 = 88, so that they clear the sign.
            wood.top = SignHeight / 2 + 22;
            SceneObject& strip = Widgets::Row("strip", window);
            strip.Get<LayoutGroup>()->left = strip.Get<LayoutGroup>()->right = 16;
            strip.Get<LayoutGroup>()->fills = true;
            KeepNarrow(strip);
            Make(*tabs, strip).GetOrAdd<LayoutElement>().flexible.x = 1;
        }
        SceneObject& canvas = Widgets::Box("canvas", window, "Canvas");
        canvas.Add<LayoutElement>().flexible = {1, 1};
        LayoutGroup& group = *canvas.Get<LayoutGroup>();
        group.SetPadding(4);  // what scrolls stays inside its seam
        group.spacing = {};
        // Half the sign is 66 high and 52 of that lies on the wood, so the canvas leaves 66 - 52 +
        // 16 = 30 free instead of 4. With tabs the top is 88, and a sheet has no sign, so both
        // keep the 4.
        if (wood.top == BelowSign) group.top = SignHeight / 2 - BelowSign + 16;
        // Backgrounds have to be there before the body that scrolls, to lie under it.
        MakeFloating(canvas, true);

        ScrollView& scroll = Widgets::Scroll("body", canvas, TakeScroll());
        scroll.Owner().GetOrAdd<LayoutElement>().flexible = {1, 1};
        SceneObject& content = *scroll.content;
        content.Get<LayoutGroup>()->SetPadding(22);
        content.Get<LayoutGroup>()->spacing = {20, 20};
        content.Get<LayoutGroup>()->page = PageWidth;
        content.Get<LayoutGroup>()->folds = true;

        if (!arrangement.footer.empty()) MakeFooter(arrangement.footer, canvas);
        if (hasSign) MakeHeader(window, arrangement);
        else if (arrangement.close) Round(*arrangement.close, window, {1, 1}, {-70, 0}, "×");
        else MakeClose(window, {1, 1}, {-70, 0});
        // Only parts that are no backgrounds are left by now, and they lie over header and canvas
        // alike.
        MakeFloating(window);
        return content;
    }

    // However wide the window becomes.
    static void KeepNarrow(SceneObject& row) {
        LayoutElement& element = row.GetOrAdd<LayoutElement>();
        // This is 1080 - 2 * 14 = 1052, and without any growth it stays so in a wider window.
        element.preferred.x = ScreenWidth - 2 * NarrowFrame;
        element.least.x = 0;
        element.flexible.x = 0;
    }

    // They stand on the wood when they come before all else.
    std::optional<Node> TakeTabs(Arrangement& arrangement) const {
        if (arrangement.body.empty()) return {};
        const WidgetField* first = arrangement.body[0].item;
        // Tabs further down belong to the body and stay there, and so does a first node of another
        // kind.
        if (!first || first->kind != ItemKind::Panel || first->shape != PanelShape::Tabs || !first->words.Has({"tabs"}))
            return {};
        Node tabs = std::move(arrangement.body[0]);
        arrangement.body.erase(arrangement.body.begin());
        return tabs;
    }

    // The main button is the largest, and the others stand beside it.
    void MakeFooter(std::vector<Node>& buttons, SceneObject& canvas) {
        SceneObject& footer = Widgets::Row("footer", canvas);
        KeepNarrow(footer);
        LayoutGroup& row = *footer.Get<LayoutGroup>();
        row.left = row.right = 22;
        row.top = 10;
        row.bottom = 30;
        row.spacing = {24, 28};
        row.fills = row.stretches = true;
        // Up to two buttons share a row. More go into two columns, so five buttons take three
        // rows.
        if (buttons.size() > 2) {
            row.kind = LayoutKind::Grid;
            row.columns = 2;
            row.cell = {400, 0};
        }
        for (Node& node : buttons) {
            const bool isMain = node.item && LookOfButton(node.item->words) == "ButtonGreen";
            SceneObject& made = Make(node, footer);
            LayoutElement& element = made.GetOrAdd<LayoutElement>();
            // The layout was applied within Make, so this has the last word: a button set to 100
            // high there is still at least 136.
            element.least.y = std::max(element.least.y, MainHeight);
            // A growth that the layout has set is kept; the main button takes its 1.7 only when
            // none was given.
            if (isMain && element.flexible.x < 0) element.flexible.x = 1.7f;
            Button* button = made.Get<Button>();
            if (isMain && button && button->label) button->label->size = std::max(button->label->size, 54.0f);
        }
    }

    void MakeHeader(SceneObject& window, Arrangement& arrangement) {
        SceneObject& header = Widgets::Row("header", window);
        RectTransform& rect = Widgets::Float(header, {0, 1}, {}, {0, SignHeight});
        rect.anchorMax = {1, 1};
        header.Get<LayoutGroup>()->left = header.Get<LayoutGroup>()->right = 150;
        SceneObject& sign = Widgets::Row("sign", header, "Sign");
        sign.Get<LayoutGroup>()->left = sign.Get<LayoutGroup>()->right = 68;
        sign.GetOrAdd<LayoutElement>().least = {500, SignHeight};
        if (arrangement.title) {
            Make(*arrangement.title, sign, "TitleText").Get<Label>()->wraps = false;
        } else {
            // Without a field for it, the title comes from the name of the class, as a key with
            // the readable words after it.
            Label& title = Widgets::Text("title", sign, "TitleText");
            const Words name(ClassNameOf(owner));
            title.SetKey("{title." + name.Key() + "} " + name.Readable());
            title.wraps = false;
        }
        if (arrangement.help) Round(*arrangement.help, header, {0, 0.5f}, {72, 0}, "i", "Arrow");
        if (arrangement.close) {
            // A field for closing is used where there is one. Otherwise a screen gets a button of
            // its own in any case, and other windows get one when the arrangement has nothing to
            // refuse with.
            Round(*arrangement.close, header, {1, 0.5f}, {-72, 0}, "×");
        } else if (shape == PanelShape::Screen || !arrangement.canRefuse) {
            MakeClose(header, {1, 0.5f}, {-72, 0});
        }
    }

    // Screens that have no field for it can be closed too.
    void MakeClose(SceneObject& parent, Vector2 anchor, Vector2 by) {
        // A layout can hide or restyle this button under the name "close", though no field has
        // that name. This is why the known names start with it.
        const LayoutPart* part = PartOf("close");
        if (part && part->hidden) return;
        auto made = std::make_shared<Button>();
        MakeRound(made, "close", parent, anchor, by, "×", "Close");
        if (part) Apply(*part, made->Owner(), made.get());
    }

    void Round(WidgetField& item, SceneObject& parent, Vector2 anchor, Vector2 by, const char* text,
               std::string_view look = "Close") {
        // A panel that serves as a button is made in the usual way, and then gets the round look
        // and place. For that path Make has called Finish already.
        if (item.kind != ItemKind::Button) {
            SceneObject& object = Make(item, parent);
            Widgets::SetLook(object, look);
            Widgets::Float(object, anchor, by, {RoundSize, RoundSize});
            return;
        }
        MakeRound(As<Button>(item.made), item.name, parent, anchor, by, text, look);
        // The button was made without Make, so its field is linked and its part applied here.
        Finish(item, item.made->Owner());
    }

    static void MakeRound(const std::shared_ptr<Button>& made, const std::string& name, SceneObject& parent,
                          Vector2 anchor, Vector2 by, const char* text, std::string_view look) {
        SceneObject& object = Widgets::AddButton(made, name, parent, look).Owner();
        object.Get<LayoutGroup>()->SetPadding(0);
        Widgets::Float(object, anchor, by, {RoundSize, RoundSize});
        made->label->SetText(text);
        Widgets::SetLetters(*made->label, "CloseText");
    }

    std::shared_ptr<ScrollView> TakeScroll() {
        // The first free scroll field becomes the body of the window itself, so that there are not
        // two scrolling areas, one inside the other. One that has an owner stands elsewhere
        // already. If no field is left, the window gets a scroll view that no field links to.
        for (WidgetField& item : items) {
            if (item.kind != ItemKind::Scroll || (item.isPlaced && !item.part)) continue;
            item.isPlaced = true;
            auto made = As<ScrollView>(item.made);
            if (made->HasOwner()) continue;
            item.type->setLink(item.value, made.get());
            return made;
        }
        return std::make_shared<ScrollView>();
    }

    // ---- panels that are tapped as a whole ----

    void TakeOwnButton(WidgetField& item) {
        // The button sits on the root itself, so the whole panel can be tapped. It counts as
        // placed and gets no node.
        item.isPlaced = true;
        ownButton = As<Button>(item.made);
        item.type->setLink(item.value, ownButton.get());
        root.Add(ownButton);
    }

    SceneObject& MakeButton() {
        // The name of the field says more than the class, as several fields can share one class.
        // The class name serves when there is no field around it.
        const Words words = outer ? outer->words : Words(ClassNameOf(owner));
        if (!root.Get<Image>()) Widgets::SetLook(root, ownButton && words.Has({"view"}) ? "Tile" : LookOfButton(words));
        SceneObject& face = Group(root, words.Has({"view"}) ? LayoutKind::Column : LayoutKind::Row, "", 12);
        face.Get<LayoutGroup>()->left = face.Get<LayoutGroup>()->right = 24;
        face.GetOrAdd<LayoutElement>().least = {150, 104};
        const bool hasText =
            std::ranges::any_of(items, [](const WidgetField& item) { return item.kind == ItemKind::Text; });
        // One without any words is called by its name, unless designers say what is on it.
        if (!hasText && (!layout || (layout->whole.column.empty() && layout->whole.row.empty()))) {
            Label& label = Widgets::Text("label", face, "ButtonText");
            label.wraps = false;
            label.SetKey(CaptionOf(words));
            // The panel's button has to know its caption, or changes to the button's label would
            // go nowhere.
            if (ownButton) ownButton->label = &label;
        }
        return face;
    }

    static std::string CaptionOf(const Words& words) { return "{ui." + words.Key() + "} " + words.Readable(); }

    void MakeBar() {
        SceneObject& object = root;
        object.MakeRect();
        Widgets::SetLook(object, "Bar");
        LayoutElement& element = object.GetOrAdd<LayoutElement>();
        element.preferred = {300, 40};
        element.least.x = 120;
        element.flexible = {1, 0};
        for (WidgetField& item : items) {
            // The first free object or picture becomes the part that fills, and the loop ends
            // there. Marking it as placed keeps Arrange from making it again.
            if (item.isPlaced || (item.kind != ItemKind::Object && item.kind != ItemKind::Picture)) continue;
            item.isPlaced = true;
            SceneObject& filled = SceneObject::Create(item.name, &object);
            Image& image = Widgets::AsImage(filled, As<Image>(item.made));
            image.takesTaps = false;
            if (!item.part || !item.part->sprite) Widgets::SetLook(filled, "BarFill");
            filled.Add<LayoutElement>().ignored = true;
            // It lies 5 inside the edge of the bar, outside the order of any group.
            filled.Rect()->Stretch(5);
            // Only a picture is filled by its image, from the left to the right; for an object the
            // code behind it sees to that.
            if (item.kind == ItemKind::Picture) image.way = FillWay::Right;
            Finish(item, filled);
            break;
        }
    }

    // ---- widgets ----

    SceneObject& Make(Node& node, SceneObject& parent) {
        // Makes a node and all below it. A node that is no group is one widget; a scroll view gets
        // its children inside its content; what remains becomes a box with a group, or a
        // decoration if it has no children.
        if (!node.IsGroup()) {
            SceneObject& object = Make(*node.item, parent, {}, node.isSmall);
            if (node.grow >= 0) object.GetOrAdd<LayoutElement>().flexible = {node.grow, node.grow};
            return object;
        }
        if (node.item && node.item->kind == ItemKind::Scroll) {
            SceneObject& object = Make(*node.item, parent);
            for (Node& child : node.children) Make(child, *object.Get<ScrollView>()->content);
            return object;
        }
        const LayoutPart* part = node.item ? node.item->part : PartOf(node.name);
        const bool isBare = node.children.empty();
        SceneObject& object = SceneObject::Create(node.name, &parent);
        object.MakeRect();
        if (!node.look.empty()) Widgets::SetLook(object, node.look);
        if (isBare) {
            MakeDecoration(node.name, part, object);
        } else {
            // The cast copies only the settings that both types share and leaves the rest of the
            // new group alone. They must be set before the children are made, because a text looks
            // at the group of its parent for its alignment.
            static_cast<LayoutSettings&>(object.Add<LayoutGroup>()) = node.group;
            if (node.group.kind == LayoutKind::Row && node.group.fills) {
                object.GetOrAdd<LayoutElement>().flexible = {1, -1};
            }
        }
        if (node.grow >= 0) object.GetOrAdd<LayoutElement>().flexible = {node.grow, -1};
        for (Node& child : node.children) Make(child, object);
        // The settings of the part come after the children, so they win over those of the node and
        // can name the children in their links. A box without a field has nothing to link and only
        // gets its part.
        if (node.item && node.item->type) Finish(*node.item, object);
        else if (part) Apply(*part, object, nullptr);
        return object;
    }

    static void MakeDecoration(const std::string& name, const LayoutPart* part, SceneObject& object) {
        if (!part) return;
        // A text alone becomes a label on the object itself, and Apply sets its words afterwards.
        // With a look it stands on an object of its own upon the surface, where Apply wouldn't
        // find it, so AddCaption sets the words at once.
        if (!part->text.empty() && part->look.empty()) Widgets::SetLetters(object.Add<Label>(), "BodyText");
        else if (!part->text.empty()) AddCaption(*part, object);
        else if (part->sprite && part->look.empty()) Widgets::SetSize(object, {120, 120});
    }
    static void AddCaption(const LayoutPart& part, SceneObject& object) {
        // A surface with a text on it.
        LayoutGroup& group = object.Add<LayoutGroup>();
        group.align = {0.5f, 0.5f};
        group.SetPadding(12);
        Widgets::Text("label", object, part.letters.empty() ? "BodyText" : part.letters).SetKey(part.text);
    }

    SceneObject& Make(WidgetField& item, SceneObject& parent, std::string_view letters = {}, bool isSmall = false) {
        // Widget, paired texts and settings come in this order, so that the layout has the last
        // word on what the steps before it chose.
        item.isPlaced = true;
        SceneObject& object = MakeWidget(item, parent, letters, isSmall);
        MakeInside(item, object);
        Finish(item, object);
        return object;
    }

    void Finish(WidgetField& item, SceneObject& object) {
        // The link comes first, then the layout of a helper's own class, then the part from the
        // layout around it, so the nearer setting wins. Panels don't need the second step, for
        // their own Builder applies their layout.
        if (item.type) item.Link(object);
        // What has no widgets of its own may still have settings.
        const bool isHelper = item.kind == ItemKind::Helper && item.made;
        if (const Layout* own = isHelper ? Assets::Get().Find<Layout>(ClassNameOf(*item.made)) : nullptr)
            Apply(own->whole, object, item.made.get());
        if (item.part) Apply(*item.part, object, item.made.get());
    }

    SceneObject& MakeWidget(WidgetField& item, SceneObject& parent, std::string_view letters, bool isSmall) {
        const std::string caption = CaptionOf(item.words);
        switch (item.kind) {
            case ItemKind::Text: {
                auto made = As<Label>(item.made);
                Label& label =
                    Widgets::Text(item.name, parent, letters.empty() ? LettersOf(item.words, shape) : letters, made);
                const LayoutGroup* group = parent.Get<LayoutGroup>();
                // In a column that is aligned to the left, the lines of the text begin at the left
                // too.
                if (group && group->kind == LayoutKind::Column && group->align.x == 0) label.align = Align::Left;
                return label.Owner();
            }
            case ItemKind::Picture: {
                auto made = As<Image>(item.made);
                // A picture field whose behaviour is no Image gets a plain square object that
                // carries that behaviour.
                if (!made) return MakePlain(item, parent, {PictureSize(item, isSmall), PictureSize(item, isSmall)});
                // The sprite found by name is only a start; one from the layout replaces it in
                // Finish.
                made->sprite = Pictogram(item.words);
                return Widgets::Picture(item.name, parent, PictureSize(item, isSmall), made).Owner();
            }
            case ItemKind::Button: {
                Button& button = Widgets::AddButton(As<Button>(item.made), item.name, parent, LookOfButton(item.words));
                button.label->SetKey(caption);
                return button.Owner();
            }
            case ItemKind::Toggle: {
                SceneObject& row = Widgets::Row(item.name, parent, "Inner");
                Label& text = Widgets::Text("caption", row);
                text.align = Align::Left;
                text.wraps = false;
                text.SetKey(item.part && !item.part->text.empty() ? item.part->text : caption);
                text.Owner().Add<LayoutElement>().flexible = {1, -1};
                // The whole row can be tapped.
                auto made = As<Toggle>(item.made);
                // A finished switch is made for its two pictures. They are handed to the toggle of
                // the field, and then the switch's own behaviour is destroyed, not its object, so
                // that the pictures stay and just one toggle answers.
                Toggle& shown = Widgets::Switch("switch", row);
                made->on = shown.on;
                made->off = shown.off;
                Destroy(&shown);
                row.Add(made);
                return row;
            }
            case ItemKind::Slider: {
                const auto lengthen = [](Slider& slider) -> SceneObject& {
                    slider.Owner().Get<LayoutElement>()->flexible = {1, 0};
                    return slider.Owner();
                };
                // A field that is only called "slider" has no words that could serve as a caption,
                // so it stands without a row.
                if (item.words.Key() == "slider")
                    return lengthen(Widgets::Bar(item.name, parent, As<Slider>(item.made)));
                // The row gets a name with an addition, so that a search for the name of the field
                // leads to the slider itself.
                SceneObject& row = Widgets::Row(item.name + " row", parent, "Inner");
                row.Get<LayoutGroup>()->spacing.x = 42;  // the knob stands out at both ends
                row.GetOrAdd<LayoutElement>().flexible = {1, -1};
                Label& text = Widgets::Text("caption", row);
                text.SetKey(item.part && !item.part->text.empty() ? item.part->text : caption);
                return lengthen(Widgets::Bar(item.name, row, As<Slider>(item.made)));
            }
            case ItemKind::Choice: return Widgets::Choice(item.name, parent, As<Dropdown>(item.made)).Owner();
            case ItemKind::Input: {
                InputField& input = Widgets::Input(item.name, parent, As<InputField>(item.made));
                input.hint->SetKey(caption);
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

    float PictureSize(const WidgetField& item, bool isSmall) const {
        if (isSmall || shape == PanelShape::Chip || shape == PanelShape::Button) return 56;
        // On a screen or a popup, a name that ends in "art" gives 420, and one without such an
        // ending gives 180.
        if (shape == PanelShape::Screen || shape == PanelShape::Popup) {
            return item.words.EndsWith({"picture", "art", "preview"}) ? 420 : 180;
        }
        return shape == PanelShape::Card ? 150 : 130;
    }

    static Sprite* Pictogram(const Words& words) {
        const auto* pictograms = Assets::Get().FindUnique<Pictograms>();
        if (!pictograms) return nullptr;
        // The words are tried in the order of the name, and the first that has a pictogram
        // decides. Without any match the picture stays without a sprite.
        for (const std::string& word : words) {
            if (const Handle<Sprite>* found = pictograms->words.Find(word)) return found->Get();
        }
        return nullptr;
    }

    SceneObject& MakePlain(WidgetField& item, SceneObject& parent, Vector2 size) {
        SceneObject& object = SceneObject::Create(item.name, &parent);
        Widgets::SetSize(object, size);
        if (item.made) object.Add(item.made);
        return object;
    }

    SceneObject& MakePanel(WidgetField& item, SceneObject& parent) {
        SceneObject& object = SceneObject::Create(item.name, &parent);
        // The object stays off while its widgets are made, so that the panel isn't switched on
        // before its fields are linked.
        object.SetActive(false);
        object.MakeRect();
        object.Add(item.made);
        // The item goes along as the outer field, so that a panel shaped as a button can take its
        // words. Past the greatest depth the panel stays empty.
        if (depth < DeepestPanel) Builder(*item.made, &item, depth + 1).Build();
        object.SetActive(true);
        return object;
    }

    // An object that code switches on and off: what it says or shows follows from its name.
    SceneObject& MakeObject(WidgetField& item, SceneObject& parent) {
        Sprite* sprite =
            item.part && item.part->sprite && item.part->look.empty() ? item.part->sprite.Get() : Pictogram(item.words);
        // A sprite comes first, then a surface from the layout, then a box for names that hold
        // others, and last a small label. A name that ends in "text" is never shown as a picture.
        if (sprite && !item.words.EndsWith({"text", "label"})) {
            Image& image = Widgets::Picture(item.name, parent, 56);
            image.sprite = sprite;
            return image.Owner();
        }
        // The look "None" counts as no surface, so such an object goes on to the box or the label.
        if (item.part && !item.part->look.empty() && item.part->look != "None") {
            SceneObject& object = SceneObject::Create(item.name, &parent);
            object.MakeRect();
            if (!item.part->text.empty()) AddCaption(*item.part, object);
            return object;
        }
        const bool isFrame = item.words.EndsWith({"root", "panel", "parent", "group", "container", "holder"});
        if (isFrame) return Widgets::Box(item.name, parent);
        Label& label = Widgets::Text(item.name, parent, "SmallText");
        label.SetKey(CaptionOf(item.words));
        return label.Owner();
    }

    // ---- what lies over or behind the rest ----

    void MakeOverlay(WidgetField& item, SceneObject& body) {
        item.isPlaced = true;
        if (item.kind == ItemKind::Helper) return MakeHelper(item);
        // These names mean objects that the frame has already, so nothing new is made: "content"
        // leads to the body and the others to the root.
        if (item.kind == ItemKind::Object && item.words.EndsWith({"frame", "content", "window"})) {
            return Finish(item, item.words.EndsWith({"content"}) ? body : root);
        }
        // The filling that a bar here already has is linked instead of making another. If none is
        // found or none fits, the item goes on as an ordinary overlay.
        if (item.words.Has({"filler", "fill"})) {
            // The part of a bar that fills.
            for (auto* image : root.GetAllHereAndBelow<Image>(true)) {
                if (image->look && image->look->Name() == "BarFill" && item.type->setLink(item.value, image)) return;
            }
        }
        SceneObject& object =
            item.kind == ItemKind::Panel ? MakePanel(item, root) : SceneObject::Create(item.name, &root);
        object.MakeRect();
        object.GetOrAdd<LayoutElement>().ignored = true;
        Image* image = item.kind == ItemKind::Panel ? nullptr : &Widgets::AsImage(object, As<Image>(item.made));
        // An Image has its owner by now through AsImage, and a panel through MakePanel; adding it
        // once more would be wrong, so only other behaviours are added here.
        if (item.made && !item.made->HasOwner()) object.Add(item.made);
        if (image) image->takesTaps = false;
        const bool isAround = item.words.Has({"outline", "selected", "frame", "highlight"});
        const bool isBehind = item.words.Has({"background", "back", "backdrop", "bg"});
        if (isAround || isBehind) {
            // An outline reaches 4 beyond each edge, and a background covers the object exactly.
            object.Rect()->Stretch(isAround ? -4 : 0);
            if (isAround) Widgets::SetLook(object, "Outline");
            if (isBehind) object.SetSiblingIndex(0);
        } else if (!item.words.Has(
                       {"effect", "effects", "particle", "particles", "glow", "vfx", "anim", "animation"})) {
            // What is neither around, behind nor an effect becomes a mark of 52 by 52 at the upper
            // right corner, 18 inwards from both edges. It shows the pictogram for its name or,
            // without one, the look of a badge.
            Widgets::Float(object, {1, 1}, {-18, -18}, {52, 52});
            if (!image) image = &object.GetOrAdd<Image>();
            image->sprite = Pictogram(item.words);
            if (!image->sprite) Widgets::SetLook(object, "Badge");
        }
        Finish(item, object);
        // Code switches it on when it applies; pictures and panels are left on.
        if (item.kind == ItemKind::Object) object.SetActive(false);
    }

    // What can't be seen works on the widget that it is named after, or on the whole panel. What takes taps lies over
    // it.
    void MakeHelper(WidgetField& item) {
        SceneObject* target = &root;
        const std::string subject = item.words.Subject();
        for (const WidgetField& other : items) {
            // A widget without an owner has not been made, and a helper has no place of its own to
            // offer, so neither can be the target.
            if (&other == &item || !other.made || !other.made->HasOwner() || other.kind == ItemKind::Helper) continue;
            // Several widgets can share the subject, and then the last one in the list is taken.
            if (!subject.empty() && other.words.Subject() == subject) target = &other.made->Owner();
        }
        const bool takesTaps = As<IPointerClickHandler>(item.made.get()) || As<IPointerDownHandler>(item.made.get());
        // Taps need something to hit, so the helper gets a transparent image over the whole
        // target, which no group moves.
        if (takesTaps) {
            SceneObject& area = SceneObject::Create(item.name, target);
            area.MakeRect().Stretch();
            area.Add<LayoutElement>().ignored = true;
            area.Add<Image>().color = Color::Clear();
            // Where the panel has controls the area goes behind them, or it would take their taps.
            // Without controls it stays on top and catches everything.
            if (root.GetHereOrBelow<Control>(true)) {
                area.SetSiblingIndex(0);
                LetTapsThrough(*target, area);
            }
            target = &area;
        }
        target->Add(item.made);
        Finish(item, *target);
    }

    // What only shows something doesn't keep them from the area behind it.
    static void LetTapsThrough(const SceneObject& shown, const SceneObject& area) {
        shown.Walk([&](SceneObject& object) {
            // The object itself is passed over unchanged. The area, controls and whatever takes
            // clicks keep their taps, and other graphics lose theirs.
            if (&object == &shown) return true;
            if (&object == &area || object.Get<Control>() || object.Get<IPointerClickHandler>()) return false;
            if (auto* graphic = object.Get<Graphic>()) graphic->takesTaps = false;
            return true;
        });
    }

    Behaviour& owner;
    SceneObject& root;
    const WidgetField* outer;
    int depth;
    std::set<std::string> known{"close"},
        named;  // its fields with the button of its frame; what its layout puts somewhere
    // It is not const, because Build marks it as checked.
    Layout* layout;
    std::vector<const Layout*> layouts;  // its own, and those that it is like
    const Layout* common = nullptr;
    PanelShape shape;
    std::vector<WidgetField> items;
    std::vector<Node> floating;
    SceneObject* under = nullptr;  // what they lie over
    // Both sides point into items, and so rely on that list staying as it is.
    std::unordered_map<const WidgetField*, std::vector<WidgetField*>> inside;
    std::shared_ptr<Button> ownButton;
};

}  // namespace

// The owner must already stand below its parent when this is called. If that parent has a group,
// the panel counts as lying inside another: a popup then becomes a plain panel, and a rich panel
// gets the look of a note where it isn't on paper.
void BindWidgets(Behaviour& owner) {
    const bool isInside = owner.Owner().Parent() && owner.Owner().Parent()->Get<LayoutGroup>();
    Builder(owner, nullptr, isInside ? 1 : 0).Build();
}

}  // namespace dawn
