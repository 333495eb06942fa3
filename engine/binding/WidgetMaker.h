#pragma once

#include <string_view>

#include "engine/binding/BoundPanel.h"

namespace dawn {

// Makes the widgets of a panel where no template has them.
class WidgetMaker {
public:
    explicit WidgetMaker(BoundPanel& panel) : panel(panel) {}

    SceneObject& Make(Node& node, SceneObject& parent);
    SceneObject& Make(WidgetField& item, SceneObject& parent, std::string_view letters = {}, bool isSmall = false);
    SceneObject& MakePanel(WidgetField& item, SceneObject& parent) const;
    // Lets the field refer to its widget, and gives that what designers say of it.
    void Finish(WidgetField& item, SceneObject& object) const;

private:
    SceneObject& MakeGroup(Node& node, SceneObject& parent);
    void MakeInside(const WidgetField& item, SceneObject& object);
    SceneObject& MakeWidget(WidgetField& item, SceneObject& parent, std::string_view letters, bool isSmall) const;
    SceneObject& MakeText(WidgetField& item, SceneObject& parent, std::string_view letters) const;
    SceneObject& MakePicture(WidgetField& item, SceneObject& parent, bool isSmall) const;
    float PictureSize(const WidgetField& item, bool isSmall) const;

    BoundPanel& panel;
};

}  // namespace dawn
