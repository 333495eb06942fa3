#include "engine/binding/LayoutReader.h"

#include <algorithm>

#include <utility>

#include "engine/binding/ApplyPart.h"
#include "engine/content/Assets.h"
#include "engine/scene/SceneObject.h"
#include "engine/text/Format.h"

namespace dawn {

namespace {

// A layout that is like itself, in circles, ends here.
constexpr size_t MostLayouts = 8;

}  // namespace

LayoutReader::LayoutReader(Behaviour& panel, PanelShape shape, std::vector<WidgetField>& items)
    : panel(panel),
      items(items),
      own(Assets::Get().Find<Layout>(ClassNameOf(panel))),
      common(Assets::Get().Find<Layout>("Any" + NameOf(shape))) {
    for (const Layout* one = own; one && layouts.size() < MostLayouts; one = one->like.Get()) layouts.push_back(one);
    static const OrderedMap<std::string, LayoutPart> none;
    items = CollectItems(panel, own ? own->parts : none);
    const auto take = [this](WidgetField& item) {
        if (IsUnchecked()) fields.insert(item.name);
        item.part = Part(item.name);
    };
    for (WidgetField& item : items) {
        take(item);
        for (WidgetField& member : item.members) take(member);
    }
}

const LayoutPart* LayoutReader::Part(const std::string& name) const {
    for (const Layout* one : layouts) {
        if (const LayoutPart* part = one->parts.Find(name)) return part;
    }
    return common ? common->parts.Find(name) : nullptr;
}

const LayoutPart& LayoutReader::Whole() const {
    static const LayoutPart nothing{};
    return own ? own->whole : nothing;
}

bool LayoutReader::Grows() const {
    return std::ranges::any_of(layouts, [](const Layout* one) { return one->whole.grow.has_value(); });
}

std::string_view LayoutReader::LookOfWhole(std::string_view usual) const {
    for (const Layout* one : layouts) {
        if (!one->whole.look.empty()) return one->whole.look;
    }
    return usual;
}

// ---- where things go ----

Node LayoutReader::Arranged() {
    Node top = Node::Column("", {});
    for (const Layout* one : layouts) {
        if (top.children.empty()) AddPlaced(one->whole, top);
    }
    return top;
}

static void Collect(const std::vector<Json>& names, std::set<std::string>& found) {
    for (const Json& name : names) {
        if (name.GetKind() == Json::Kind::List) Collect({name.begin(), name.end()}, found);
        else found.insert(name.AsText());
    }
}

std::vector<Node> LayoutReader::Floating() {
    std::vector<Node> floating;
    if (!own) return floating;
    std::set<std::string> inside;  // these lie over what names them, not over the whole panel
    const auto collect = [&inside](const LayoutPart& part) {
        for (const auto* names : {&part.column, &part.row, &part.grid}) Collect(*names, inside);
    };
    collect(own->whole);
    for (const auto& [name, part] : own->parts) collect(part);
    for (const auto& [name, part] : own->parts) {
        if (!part.at || part.hidden || inside.contains(name)) continue;
        const WidgetField* item = Find(name);
        if (!item || !item->isPlaced) floating.push_back(Named(name));
    }
    return floating;
}

WidgetField* LayoutReader::Find(const std::string& name) const {
    for (WidgetField& item : items) {
        if (item.name == name) return &item;
        for (WidgetField& member : item.members) {
            if (member.name == name) return &member;
        }
    }
    return nullptr;
}

Node LayoutReader::Named(const std::string& name) {
    if (IsUnchecked()) placed.insert(name);
    Node node{.name = name};
    if (WidgetField* item = Find(name)) node = NodeOf(*item);
    if (const LayoutPart* part = Part(name)) {
        if (!node.item || !node.item->made || node.item->kind == ItemKind::Scroll) AddPlaced(*part, node);
        else if (!part->column.empty() || !part->row.empty() || !part->grid.empty()) Refuse(*node.item);
        if (part->grow) node.grow = *part->grow;
    }
    return node;
}

Node LayoutReader::Listed(const Json& json, LayoutKind kind) {
    if (json.GetKind() != Json::Kind::List) return Named(json.AsText());
    Node node = kind == LayoutKind::Row ? Node::Row("row", {}) : Node::Column("column", {});
    const LayoutKind inner = kind == LayoutKind::Row ? LayoutKind::Column : LayoutKind::Row;
    for (const Json& one : json) node.children.push_back(Listed(one, inner));
    return node;
}

void LayoutReader::AddPlaced(const LayoutPart& part, Node& node) {
    auto add = [&](const std::vector<Json>& names, LayoutKind kind) {
        if (names.empty()) return;
        if (kind != LayoutKind::Column) node.group = Node::Row("", {}).group;
        node.group.kind = kind;
        const LayoutKind inner = kind == LayoutKind::Row ? LayoutKind::Column : LayoutKind::Row;
        for (const Json& name : names) node.children.push_back(Listed(name, inner));
    };
    add(part.column, LayoutKind::Column);
    add(part.row, LayoutKind::Row);
    add(part.grid, LayoutKind::Grid);
    if (part.columns > 0) {
        node.group.kind = LayoutKind::Grid;
        node.group.columns = part.columns;
        node.group.cell.y = 0;
        node.group.stretches = true;
    }
}

// ---- how things are ----

void LayoutReader::Apply(const LayoutPart& part, SceneObject& object, Behaviour* behaviour) const {
    ApplyPart(part, object, behaviour, own, panel.Owner());
}

void LayoutReader::ApplyWhole() const {
    if (common) Apply(common->whole, panel.Owner(), &panel);
    for (size_t i = layouts.size(); i-- > 0;) Apply(layouts[i]->whole, panel.Owner(), &panel);
}

// ---- mistakes ----

void LayoutReader::Report(const std::string& what) const { Assets::Get().Report(*own, what); }

void LayoutReader::Refuse(const WidgetField& item) const {
    if (!IsUnchecked()) return;
    Report(Format("nothing can be put into {0}, for it is a {1}; what that is made of stands in its own layout",
                  item.name, ClassNameOf(*item.made)));
}

void LayoutReader::Check() {
    if (!IsUnchecked()) return;
    own->isChecked = true;
    for (const auto& [name, part] : own->parts) {
        if (!fields.contains(name) && !placed.contains(name) && !part.at) Report("there is no part " + name);
    }
    for (const std::string& name : placed) {
        if (!fields.contains(name) && !Part(name)) Report("there is no part " + name);
    }
}

}  // namespace dawn
