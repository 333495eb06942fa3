#pragma once

#include <string>
#include <string_view>

#include "engine/canvas/Controls.h"
#include "engine/canvas/Layout.h"
#include "engine/canvas/ScrollView.h"

namespace dawn {

class Types;

// Widgets in the common looks, for those that are made by code. Screens get theirs by BindWidgets. A widget of a
// derived class can be handed in; it must not be on an object yet.
namespace Widgets {

// Makes a column, with a surface when a look is named. The caller may change its settings.
SceneObject& Box(std::string name, SceneObject& parent, std::string_view look = {});
SceneObject& Row(std::string name, SceneObject& parent, std::string_view look = {});
Label& Text(std::string name, SceneObject& parent, std::string_view letters = "BodyText",
            std::shared_ptr<Label> made = std::make_shared<Label>());
Image& Picture(std::string name, SceneObject& parent, float size,
               std::shared_ptr<Image> made = std::make_shared<Image>());
Button& AddButton(std::shared_ptr<Button> made, std::string name, SceneObject& parent, std::string_view look);
template <class T = Button>
T& TextButton(std::string name, SceneObject& parent, std::string_view look = "Button") {
    return static_cast<T&>(AddButton(std::make_shared<T>(), std::move(name), parent, look));
}
Toggle& Switch(std::string name, SceneObject& parent, std::shared_ptr<Toggle> made = std::make_shared<Toggle>());
Slider& Bar(std::string name, SceneObject& parent, std::shared_ptr<Slider> made = std::make_shared<Slider>());
Dropdown& Choice(std::string name, SceneObject& parent, std::shared_ptr<Dropdown> made = std::make_shared<Dropdown>());
InputField& Input(std::string name, SceneObject& parent,
                  std::shared_ptr<InputField> made = std::make_shared<InputField>());
// Makes a view that scrolls, whose content is a column.
ScrollView& Scroll(std::string name, SceneObject& parent,
                   std::shared_ptr<ScrollView> made = std::make_shared<ScrollView>());

// Sets the size that a widget asks for.
void SetSize(SceneObject& object, Vector2 size);
void SetLook(SceneObject& object, std::string_view look);
// Puts the image handed in on the object. Without one, it takes or makes the object's own.
Image& AsImage(SceneObject& object, std::shared_ptr<Image> made);
void SetLetters(Label& label, std::string_view look);
// Lets an object lie over its parent and not beside its other children; `anchor` is 0..1 of the parent's size.
RectTransform& Float(SceneObject& object, Vector2 anchor, Vector2 offset, Vector2 size);

}  // namespace Widgets

void RegisterCanvas(Types& types);

}  // namespace dawn
