#pragma once

#include <string>
#include <string_view>

#include "engine/canvas/Controls.h"
#include "engine/canvas/Layout.h"
#include "engine/canvas/ScrollView.h"

namespace dawn {

class Types;

// Widgets in the common looks, for those that are made by code. Screens get theirs by BindWidgets.
namespace Widgets {

// A column, with a surface when a look is named. Its settings are there to be changed.
SceneObject& Box(std::string name, SceneObject& parent, std::string_view look = {});
SceneObject& Row(std::string name, SceneObject& parent, std::string_view look = {});
Label& Text(std::string name, SceneObject& parent, std::string_view look = "Text");
Image& Picture(std::string name, SceneObject& parent, float size);
Button& TextButton(std::string name, SceneObject& parent, std::string_view look = "Button");
Toggle& Switch(std::string name, SceneObject& parent);
Slider& Bar(std::string name, SceneObject& parent);
Dropdown& Choice(std::string name, SceneObject& parent);
InputField& Input(std::string name, SceneObject& parent);
// Its content is a column.
ScrollView& Scroll(std::string name, SceneObject& parent);

// What a widget of another kind than these asks for.
void SetSize(SceneObject& object, Vector2 size);
void SetLook(SceneObject& object, std::string_view look);
void SetLetters(Label& label, std::string_view look);
// Over its parent rather than beside its other children; `anchor` is 0..1 of the parent's size.
RectTransform& Float(SceneObject& object, Vector2 anchor, Vector2 offset, Vector2 size);

}  // namespace Widgets

void RegisterCanvas(Types& types);

}  // namespace dawn
