#pragma once

#include <set>
#include <string>
#include <string_view>
#include <vector>

#include "engine/binding/Arrangement.h"
#include "engine/binding/Layouts.h"

namespace dawn {

// All that designers say of one panel: in its own layout, in those that it is like, and in the one for its shape.
class LayoutReader {
public:
    // Collects the panel's fields that still refer to nothing into `items`, each with what is said of it.
    LayoutReader(Behaviour& panel, PanelShape shape, std::vector<WidgetField>& items);

    const LayoutPart* Part(const std::string& name) const;
    // What the panel's own layout says of it as a whole.
    const LayoutPart& Whole() const;
    // Whether the panel takes all the room there is, however little it holds.
    bool Grows() const;
    std::string_view LookOfWhole(std::string_view usual) const;

    // The widgets in the columns, rows and grids that are named; the node is empty where there are none.
    Node Arranged();
    // The widgets that lie over the others.
    std::vector<Node> Floating();

    void Apply(const LayoutPart& part, SceneObject& object, Behaviour* behaviour) const;
    void ApplyWhole() const;

    // Reports names that are neither fields of the class nor boxes of the layout, once for each layout.
    void Check();

private:
    Node Named(const std::string& name);
    Node Listed(const Json& json, LayoutKind kind);
    void AddPlaced(const LayoutPart& part, Node& node);
    // Each layout is checked once: names are only collected for that.
    bool IsUnchecked() const { return own && !own->isChecked; }
    void Refuse(const WidgetField& item) const;
    void Report(const std::string& what) const;

    WidgetField* Find(const std::string& name) const;

    Behaviour& panel;
    std::vector<WidgetField>& items;
    Layout* own;
    std::vector<const Layout*> layouts;  // its own, and those that it is like
    const Layout* common;                // of all panels of its shape
    // Known names: its fields with the button of its frame, and what the layout puts somewhere.
    std::set<std::string> fields{"close"}, placed;
};

}  // namespace dawn
