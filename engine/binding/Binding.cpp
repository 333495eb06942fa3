/*
 * Links the widget fields of a panel to objects below its root. BindPanel drives the work over one
 * BoundPanel: objects that exist are linked first, then the layout's tree is read, hidden widgets
 * are set aside, names arrange the rest, and frame, body, floating widgets and overlays follow.
 * The steps share the list of fields and its isPlaced flags, by which later steps leave alone what
 * earlier ones have settled. Nodes and pairings point into that list, so it must not change size
 * once they exist.
 */
#include "engine/binding/Binding.h"

#include <algorithm>

#include "engine/base/Types.h"
#include "engine/binding/Overlays.h"
#include "engine/binding/PanelFrame.h"
#include "engine/canvas/Widgets.h"

namespace dawn {

namespace {

// A template may already have widgets of these names.
void TakeWhatIsThere(BoundPanel& panel) {
    if (panel.root.ChildCount() == 0) return;
    for (WidgetField& item : panel.items) {
        SceneObject* object = item.type ? panel.root.FindBelow(item.name) : nullptr;
        if (!object) continue;
        if (!item.made) {
            item.type->setLink(item.value, object);
            item.isPlaced = true;
            continue;
        }
        // The object's behaviours are offered one after the other until setLink accepts one; if
        // none fits, the field stays in the list and gets a widget of its own later.
        for (const Handle<Behaviour>& behaviour : object->Behaviours()) {
            if (!item.isPlaced) item.isPlaced = item.type->setLink(item.value, behaviour.Get());
        }
    }
    // Erasing shifts the elements, so this has to come before any node or pairing points to one.
    std::erase_if(panel.items, [](const WidgetField& item) { return item.isPlaced; });
}

void TakeOwnButton(BoundPanel& panel) {
    for (WidgetField& item : panel.items) {
        if (item.isPlaced || !IsOwnButton(item, panel.shape)) continue;
        item.isPlaced = true;
        panel.ownButton = As<Button>(item.made);
        item.type->setLink(item.value, panel.ownButton.get());
        panel.root.Add(panel.ownButton);
    }
}

// Code may still use them, and nobody sees them.
void MakeHidden(BoundPanel& panel, WidgetMaker& maker) {
    for (WidgetField& item : panel.items) {
        if (item.isPlaced || !item.part || !item.part->hidden) continue;
        // All hidden widgets of a panel share one inactive child, made when the first of them
        // needs it.
        SceneObject* nowhere = panel.root.FindChild("hidden");
        if (!nowhere) {
            nowhere = &SceneObject::Create("hidden", &panel.root);
            nowhere->SetActive(false);
        }
        Node node = NodeOf(item);
        maker.Make(node, *nowhere);
    }
}

void Settle(LayoutSettings& group, const LayoutSettings& wanted) {
    group.kind = wanted.kind;
    group.columns = wanted.columns;
    group.cell = wanted.cell;
    // A column keeps the align and stretches that the body's group already has; a row or a grid
    // brings its own.
    if (wanted.kind != LayoutKind::Column) {
        group.align = wanted.align;
        group.stretches = wanted.stretches;
    }
}

// Cards side by side have their buttons on one line, whatever they say above them.
void MakeSpring(SceneObject& column) {
    SceneObject& spring = SceneObject::Create("spring", &column);
    spring.MakeRect();
    spring.Add<LayoutElement>([](LayoutElement& element) {
        element.preferred = {0, 0};
        element.flexible = {-1, 1};
    });
}

void MakeBody(std::vector<Node>& nodes, SceneObject& body, PanelShape shape, WidgetMaker& maker) {
    for (Node& node : nodes) {
        const bool isLast = &node == &nodes.back();
        // With a picture, a name and a button as nodes, the spring goes between name and button
        // and takes the spare height. A last node that is a row of buttons has no item and gets no
        // spring.
        if (shape == PanelShape::Card && isLast && node.item && IsButton(*node.item)) MakeSpring(body);
        maker.Make(node, body);
    }
}

}  // namespace

void BindPanel(Behaviour& owner, const WidgetField* outer, int depth) {
    BoundPanel panel(owner, outer, depth);
    WidgetMaker maker(panel);
    TakeWhatIsThere(panel);
    TakeOwnButton(panel);

    // Layouts come first, names arrange the rest.
    Node top = panel.layout.Arranged();
    // Must be read now, for names add further children to the tree below.
    const bool isArranged = !top.children.empty();
    for (WidgetField& item : panel.items) {
        // A list counts as placed once all its members are. The check for empty matters, as all_of
        // is true for no members.
        if (!item.members.empty()) item.isPlaced |= std::ranges::all_of(item.members, &WidgetField::isPlaced);
    }
    MakeHidden(panel, maker);
    PanelFrame frame(panel, maker);
    if (panel.shape == PanelShape::Bar) MakeBar(panel, maker);
    panel.inside = FindInsideOthers(panel.items, panel.shape);
    Arrangement arrangement = Arrange(panel.items, panel.shape);
    if (isArranged) {
        // The layout's own nodes stay in front and the rest follow; then each node goes to the
        // head or back to the emptied body.
        std::ranges::move(std::exchange(arrangement.body, {}), std::back_inserter(top.children));
        for (Node& node : top.children) {
            const LayoutPart* part = panel.layout.Part(node.name);
            (part && part->head ? arrangement.head : arrangement.body).push_back(std::move(node));
        }
    }

    SceneObject& body = frame.Make(arrangement);
    if (LayoutGroup* group = body.Get<LayoutGroup>(); group && isArranged) Settle(*group, top.group);
    MakeBody(arrangement.body, body, panel.shape, maker);
    frame.MakeFloating();
    for (WidgetField& item : panel.items) {
        if (IsOverlay(item) && !item.isPlaced) MakeOverlay(item, panel, maker, body);
    }
    // Comes last, so that what layouts say of the whole is applied over what the steps above have
    // set.
    panel.layout.ApplyWhole();
}

void BindWidgets(Behaviour& owner) {
    // Below a parent that arranges its children, depth 1 makes a class shaped as a Screen or Popup
    // count as a Panel.
    const bool isInside = owner.Owner().Parent() && owner.Owner().Parent()->Get<LayoutGroup>();
    BindPanel(owner, nullptr, isInside ? 1 : 0);
}

void RegisterBinding(Types& types) {
    types.Add<Layout>();
    types.Add<Pictograms>();
}

}  // namespace dawn
