#pragma once

#include <memory>
#include <unordered_map>
#include <vector>

#include "engine/binding/LayoutReader.h"

namespace dawn {

class Button;

// The widgets that go into others of the same panel: "cancelText" is what "cancelButton" says, "progressText" stands on
// the bar, a single price on the button that pays it.
using InsideOthers = std::unordered_map<const WidgetField*, std::vector<WidgetField*>>;
InsideOthers FindInsideOthers(std::vector<WidgetField>& items, PanelShape shape);

// A panel while its fields get their widgets. WidgetMaker makes single ones, PanelFrame what is around them, and
// MakeOverlay what lies over them.
struct BoundPanel {
    BoundPanel(Behaviour& owner, const WidgetField* outer, int depth);
    BoundPanel(const BoundPanel&) = delete;

    Behaviour& owner;
    SceneObject& root;
    const WidgetField* outer;  // the field that will refer to it; none for a screen
    int depth;
    PanelShape shape;
    std::vector<WidgetField> items;
    LayoutReader layout;
    InsideOthers inside;
    std::shared_ptr<Button> ownButton;  // of a panel that is tapped as a whole
};

// Fills the fields of a panel that lies in others. The same as BindWidgets for the outermost one.
void BindPanel(Behaviour& owner, const WidgetField* outer, int depth);

}  // namespace dawn
