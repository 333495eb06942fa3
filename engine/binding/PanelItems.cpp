#include "engine/binding/PanelItems.h"

#include <algorithm>
#include <typeindex>
#include <unordered_map>

#include "engine/base/Types.h"
#include "engine/canvas/Canvas.h"
#include "engine/canvas/Controls.h"
#include "engine/canvas/Layout.h"
#include "engine/content/Assets.h"

namespace dawn {

namespace {

// The panels of lists that grow while the game runs.
constexpr size_t MostMembers = 24;

bool IsPictureType(const std::type_info& wanted) { return wanted == typeid(ISpriteView) || wanted == typeid(Graphic); }

std::shared_ptr<Behaviour> MakeTarget(const FieldType& type) {
    if (IsPictureType(*type.wanted)) return std::make_shared<Image>();
    if (!type.makeTarget) return nullptr;
    return As<Behaviour>(std::shared_ptr<Object>(type.makeTarget()));
}

bool HasWidgetsAnew(Behaviour& panel) {
    bool has = false;
    std::function<void(const Field&)> look = [&](const Field& field) {
        const FieldType* type = &field.type;
        while (type->kind == FieldKind::List) type = type->element;
        if (type->kind == FieldKind::Record && field.type.kind != FieldKind::List) {
            EachField inner(look);
            type->describe(field.value, inner);
        } else if (type->kind == FieldKind::Link && !has) {
            has = *type->wanted == typeid(SceneObject) || MakeTarget(*type) != nullptr;
        }
    };
    EachField fields(look);
    panel.Describe(fields);
    return has;
}

// Whether a panel has widgets, which is the same for all of its class.
bool HasWidgets(Behaviour& panel) {
    static std::unordered_map<std::type_index, bool> known;
    const std::type_index type = typeid(panel);
    const auto found = known.find(type);
    return found != known.end() ? found->second : known[type] = HasWidgetsAnew(panel);
}

ItemKind KindOf(Behaviour& made) {
    if (As<Label>(&made)) return ItemKind::Text;
    if (As<Graphic>(&made)) return ItemKind::Picture;
    if (As<Button>(&made)) return ItemKind::Button;
    if (As<Toggle>(&made)) return ItemKind::Toggle;
    if (As<Slider>(&made)) return ItemKind::Slider;
    if (As<Dropdown>(&made)) return ItemKind::Choice;
    if (As<InputField>(&made)) return ItemKind::Input;
    if (As<ScrollView>(&made)) return ItemKind::Scroll;
    if (As<CanvasGroup>(&made) || As<Canvas>(&made) || As<LayoutGroup>(&made) || As<LayoutElement>(&made)) {
        return ItemKind::Helper;
    }
    return ItemKind::Panel;
}

class Collector {
public:
    explicit Collector(const OrderedMap<std::string, LayoutPart>& parts) : parts(parts) {}

    void Add(const Field& field, const std::string& name, std::vector<WidgetField>& items) {
        const FieldType& type = field.type;
        if (type.kind == FieldKind::Link) {
            AddLink(type, field.value, name, items);
        } else if (type.kind == FieldKind::Record) {
            std::vector<WidgetField> inner;
            EachField each([&](const Field& below) { Add(below, std::string(below.name), inner); });
            type.describe(field.value, each);
            if (inner.size() == 1) {
                inner[0].name = name;
                inner[0].words = Words(name);
                items.push_back(std::move(inner[0]));
            } else if (!inner.empty()) {
                items.push_back(
                    {.name = name, .words = Words(name), .kind = ItemKind::List, .members = std::move(inner)});
            }
        } else if (type.kind == FieldKind::List) {
            AddList(field, name, items);
        }
    }

private:
    void AddLink(const FieldType& type, void* value, const std::string& name, std::vector<WidgetField>& items) {
        if (type.getObject(value)) return;
        WidgetField item{.name = name, .words = Words(name), .type = &type, .value = value};
        if (*type.wanted != typeid(SceneObject)) {
            item.made = MakeTarget(type);
            if (!item.made) return;
            item.kind = KindOf(*item.made);
            if (item.kind == ItemKind::Panel) {
                item.shape = ShapeOf(*item.made);
                const bool isShown = item.shape != PanelShape::Panel || item.words.Has({"indicator", "badge", "mark"});
                if (!isShown && !HasWidgets(*item.made)) item.kind = ItemKind::Helper;
            }
        }
        items.push_back(std::move(item));
    }

    void AddList(const Field& field, const std::string& name, std::vector<WidgetField>& items) {
        const FieldType& type = field.type;
        if (type.element->kind != FieldKind::Link && type.element->kind != FieldKind::Record) return;
        const LayoutPart* part = parts.Find(name);
        size_t count = type.count(field.value);
        count = std::max({count, static_cast<size_t>(field.rule.least.value_or(0)),
                          static_cast<size_t>(part ? std::max(0, part->count) : 0)});
        if (count == 0 || count > MostMembers) return;
        if (type.count(field.value) < count) type.resize(field.value, count);
        WidgetField list{.name = name, .words = Words(name), .kind = ItemKind::List};
        for (size_t i = 0; i < count; ++i) {
            const std::string member = name + "[" + std::to_string(i) + "]";
            Add({member, *type.element, type.at(field.value, i), {}}, member, list.members);
        }
        if (!list.members.empty()) items.push_back(std::move(list));
    }

    const OrderedMap<std::string, LayoutPart>& parts;
};

PanelShape GuessShapeAnew(const std::string& className) {
    const size_t open = className.find('<');
    const Words words(className.substr(0, open));
    const Words inner(open == className.npos ? "" : className.substr(open + 1));
    if (words.EndsWith({"screen"})) {
        return words.Has({"confirmation", "message", "rate", "dialog"}) ? PanelShape::Popup : PanelShape::Screen;
    }
    if (words.EndsWith({"popup", "dialog", "window", "box"})) return PanelShape::Popup;
    if (words.EndsWith({"bubble", "tooltip", "notification"})) return PanelShape::Bubble;
    if (words.EndsWith({"view"})) return PanelShape::View;
    if (words.Has({"bar"}) && words.Has({"progress", "bar"})) return PanelShape::Bar;
    if (words.EndsWith({"button"})) return PanelShape::Button;
    if ((words.Has({"radio"}) && words.Has({"group"})) || words.EndsWith({"tabs"})) return PanelShape::Tabs;
    const Words& members = open == className.npos ? words : inner;
    const bool holdsCards =
        members.Has({"card", "cards", "item", "items", "slot", "cell", "product", "reward", "rewards", "chest",
                     "chests", "unit", "units", "hero", "heroes", "totem", "totems"});
    if (words.EndsWith({"grid"})) return PanelShape::Grid;
    if (words.EndsWith({"layout", "list"})) return holdsCards ? PanelShape::Grid : PanelShape::List;
    if (words.Has({"game"}) && words.Has({"view"})) return PanelShape::Button;
    if (words.Has({"cost", "price", "timer", "counter", "currency"})) return PanelShape::Chip;
    if (holdsCards) return PanelShape::Card;
    return PanelShape::Panel;
}

PanelShape GuessShape(const std::string& className) {
    static std::unordered_map<std::string, PanelShape> guessed;
    const auto found = guessed.find(className);
    return found != guessed.end() ? found->second : guessed[className] = GuessShapeAnew(className);
}

}  // namespace

std::vector<WidgetField> CollectItems(Behaviour& owner, const OrderedMap<std::string, LayoutPart>& parts) {
    std::vector<WidgetField> items;
    Collector collector(parts);
    EachField each([&](const Field& field) { collector.Add(field, std::string(field.name), items); });
    owner.Describe(each);
    return items;
}

std::string ClassNameOf(const Behaviour& behaviour) {
    const std::string name = Types::NameFor(typeid(behaviour));
    const size_t dot = name.substr(0, name.find('<')).rfind('.');
    return dot == name.npos ? name : name.substr(dot + 1);
}

PanelShape ShapeOf(Behaviour& behaviour) {
    const std::string name = ClassNameOf(behaviour);
    const auto* layout = Assets::Get().Find<Layout>(name);
    for (int i = 0; i < 8 && layout && !layout->shape && layout->like; ++i) layout = layout->like.Get();
    return layout && layout->shape ? *layout->shape : GuessShape(name);
}

}  // namespace dawn
