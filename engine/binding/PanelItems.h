#pragma once

#include <memory>
#include <string>
#include <vector>

#include "engine/base/Fields.h"
#include "engine/binding/Layouts.h"
#include "engine/binding/Words.h"
#include "engine/scene/SceneObject.h"

namespace dawn {

enum class ItemKind { Text, Picture, Button, Toggle, Slider, Choice, Input, Scroll, Object, Panel, Helper, List };

// A widget field of a class, or several in a list or a record.
struct WidgetField {
    std::string name;
    Words words;
    ItemKind kind = ItemKind::Object;
    PanelShape shape = PanelShape::Panel;  // of a Panel
    std::shared_ptr<Behaviour> made;       // what the field will refer to; none for plain objects
    const FieldType* type = nullptr;
    void* value = nullptr;
    std::vector<WidgetField> members;  // of a List
    const LayoutPart* part = nullptr;
    bool isPlaced = false;

    void Link(SceneObject& object) const { type->setLink(value, made ? static_cast<Mortal*>(made.get()) : &object); }
};

// Collects the fields that still refer to nothing. `parts` says how long lists are to be.
std::vector<WidgetField> CollectItems(Behaviour& owner, const OrderedMap<std::string, LayoutPart>& parts);

// The name of its class without the namespace, such as "QuestPanel".
std::string ClassNameOf(const Behaviour& behaviour);
PanelShape ShapeOf(Behaviour& behaviour);

}  // namespace dawn
