/*
 * Answers what the layouts say of one panel and turns the names in their columns, rows and grids
 * into trees of nodes. The constructor gathers the panel's own layout and those it is like,
 * nearest first, and collects the fields; lookups then go along that chain, some of them ending at
 * the layout common to the shape. Arranged and Floating build nodes that point into the caller's
 * list of fields, while Apply and ApplyWhole hand settings on to objects. Mistake follows the same
 * names without building anything, to describe those that lead nowhere.
 */
#include "engine/binding/LayoutReader.h"

#include <algorithm>
#include <set>
#include <utility>

#include "engine/binding/ApplyPart.h"
#include "engine/content/Assets.h"
#include "engine/scene/SceneObject.h"
#include "engine/text/Format.h"

namespace dawn {

namespace {

// A layout that is like itself, in circles, ends here.
constexpr size_t MostLayouts = 8;

// What other panels are made of stands in their own layouts.
bool CanHold(const WidgetField* item) { return !item || !item->made || item->kind == ItemKind::Scroll; }

}  // namespace

LayoutReader::LayoutReader(Behaviour& panel, PanelShape shape, std::vector<WidgetField>& items)
    : panel(panel),
      items(items),
      own(Assets::Get().Find<Layout>(ClassNameOf(panel))),
      common(Assets::Get().Find<Layout>("Any" + NameOf(shape))) {
    // Without an own layout the chain stays empty. Two layouts that are like each other alternate
    // until there are eight entries, which does no harm to lookups, since they stop at the first
    // match.
    for (const Layout* one = own; one && layouts.size() < MostLayouts; one = one->like.Get()) layouts.push_back(one);
    static const OrderedMap<std::string, LayoutPart> none;
    items = CollectItems(panel, own ? own->parts : none);
    for (WidgetField& item : items) {
        // The part may come from any layout of the chain or from the common one, although only the
        // own parts were given to CollectItems.
        item.part = Part(item.name);
        for (WidgetField& member : item.members) member.part = Part(member.name);
    }
}

// The nearest layout that has the name wins with its whole part; parts are not merged. If the own
// layout gives a title only a color, a look for it in a layout further along is not returned here.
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

// A layout further along the chain counts as well, but the one common to the shape is not asked.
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
        // The first layout that puts something into the tree settles the arrangement; lists of
        // those after it are ignored, not appended.
        if (top.children.empty()) AddPlaced(one->whole, top);
    }
    return top;
}

// Flattens nested lists, so [["a", "b"], "c"] gives a, b and c, and a name listed twice is kept
// once.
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
        // Only parts of the own layout are looked at. One that a list names is left to whatever
        // holds it, even if it has a place of its own.
        if (!part.at || part.hidden || inside.contains(name)) continue;
        const WidgetField* item = Find(name);
        // A name without a field still gets a node, with no item in it. A field that is already
        // placed must not be made a second time.
        if (!item || !item->isPlaced) floating.push_back(Named(name));
    }
    return floating;
}

// Members of lists are found by their own names too. The pointer goes into the items and holds
// only until that list changes.
WidgetField* LayoutReader::Find(const std::string& name) const {
    for (WidgetField& item : items) {
        if (item.name == name) return &item;
        for (WidgetField& member : item.members) {
            if (member.name == name) return &member;
        }
    }
    return nullptr;
}

// A name that is no field becomes a node without an item, which can still hold others. Its part's
// lists are followed from here, so boxes nest as deep as the layout names them.
Node LayoutReader::Named(const std::string& name) {
    Node node{.name = name};
    if (WidgetField* item = Find(name)) node = NodeOf(*item);
    if (const LayoutPart* part = Part(name)) {
        if (CanHold(node.item)) AddPlaced(*part, node);
        if (part->grow) node.grow = *part->grow;
    }
    return node;
}

Node LayoutReader::Listed(const Json& json, LayoutKind kind) {
    if (json.GetKind() != Json::Kind::List) return Named(json.AsText());
    Node node = kind == LayoutKind::Row ? Node::Row("row", {}) : Node::Column("column", {});
    // Direction alternates with each level: in a column, ["playerAvatar", "playerName"] becomes a
    // row, and a list within that row a column again.
    const LayoutKind inner = kind == LayoutKind::Row ? LayoutKind::Column : LayoutKind::Row;
    for (const Json& one : json) node.children.push_back(Listed(one, inner));
    return node;
}

void LayoutReader::AddPlaced(const LayoutPart& part, Node& node) {
    auto add = [&](const std::vector<Json>& names, LayoutKind kind) {
        if (names.empty()) return;
        // A grid starts from the settings of a row as well and differs only in its kind. If a part
        // fills several lists, their children share one node and the last list that isn't empty
        // decides the kind.
        if (kind != LayoutKind::Column) node.group = Node::Row("", {}).group;
        node.group.kind = kind;
        const LayoutKind inner = kind == LayoutKind::Row ? LayoutKind::Column : LayoutKind::Row;
        for (const Json& name : names) node.children.push_back(Listed(name, inner));
    };
    add(part.column, LayoutKind::Column);
    add(part.row, LayoutKind::Row);
    add(part.grid, LayoutKind::Grid);
    // A number of columns overrides the kind from above: six names in a column with columns set to
    // 3 become a grid of three columns.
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
    // Goes from the general to the particular, so that the nearest layout is applied last: the
    // common one, then the chain from its far end. With two layouts, index 1 comes before index 0,
    // the own one.
    if (common) Apply(common->whole, panel.Owner(), &panel);
    for (size_t i = layouts.size(); i-- > 0;) Apply(layouts[i]->whole, panel.Owner(), &panel);
}

// ---- mistakes ----

// Those that a layout puts somewhere.
class LayoutReader::Names {
public:
    // Starts where Arranged does, at the first layout with lists, and adds the own parts that have
    // a place over the others. The panel must have its own layout.
    explicit Names(const LayoutReader& reader) : reader(reader) {
        const auto arranges = [](const Layout* one) { return IsArranged(one->whole); };
        const auto first = std::ranges::find_if(reader.layouts, arranges);
        if (first != reader.layouts.end()) PlaceInside((*first)->whole);
        for (const auto& [name, part] : reader.own->parts) {
            if (part.at) Place(name);
        }
    }

    std::set<std::string> placed;
    std::vector<const WidgetField*> full;  // and yet something is to be put into them

private:
    static bool IsArranged(const LayoutPart& part) {
        return !part.column.empty() || !part.row.empty() || !part.grid.empty();
    }
    void PlaceInside(const LayoutPart& part) {
        std::set<std::string> names;
        for (const auto* list : {&part.column, &part.row, &part.grid}) Collect(*list, names);
        for (const std::string& name : names) Place(name);
    }
    void Place(const std::string& name) {
        // Only the first visit to a name looks up its part, so boxes that name each other come to
        // an end here.
        const LayoutPart* part = placed.insert(name).second ? reader.Part(name) : nullptr;
        if (!part || !IsArranged(*part)) return;
        const WidgetField* item = reader.Find(name);
        if (CanHold(item)) PlaceInside(*part);
        else full.push_back(item);
    }

    const LayoutReader& reader;
};

// Returns an empty string if nothing is wrong. It reads the own layout without asking whether
// there is one, so the panel must have it.
std::string LayoutReader::Mistake() const {
    CheckPart(own->whole, &panel, *own);
    for (const auto& [name, part] : own->parts) {
        const WidgetField* item = Find(name);
        Behaviour* made = item ? item->made.get() : nullptr;
        if (made && !part.set.IsNull()) (void)CollectItems(*made, own->parts);  // its lists are as long as they must be
        CheckPart(part, made, *own);
    }
    const Names names(*this);
    std::string missing, problem;
    const auto miss = [&missing](const std::string& name) { missing += (missing.empty() ? "" : ", ") + name; };
    const auto isField = [this](const std::string& name) { return name == "close" || Find(name); };
    for (const auto& [name, part] : own->parts) {
        // Parts that nothing places are tested here and placed names below, so no name is listed
        // twice. Two of them read "there is no part first, second".
        if (!isField(name) && !names.placed.contains(name)) miss(name);
    }
    for (const std::string& name : names.placed) {
        if (!isField(name) && !Part(name)) miss(name);
    }
    if (!missing.empty()) problem = "there is no part " + missing;
    for (const WidgetField* item : names.full) {
        problem +=
            Format("{0}nothing can be put into {1}, for it is a {2}; what that is made of stands in its own layout",
                   problem.empty() ? "" : "; ", item->name, ClassNameOf(*item->made));
    }
    return problem;
}

}  // namespace dawn
