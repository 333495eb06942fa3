#pragma once

#include "engine/content/Asset.h"
#include "engine/scene/Behaviour.h"

namespace dawn {

// Fills the widget fields of a class that lives on a canvas, and all panels below it. Each field takes the object of its
// name below `owner`. Where there is none, one is made with the common look: a text becomes a label, a button a button with
// the field's name on it, a list a column, a panel a box, in the order in which the class names them. So a screen works on
// the day its class is written, and its layout in content only says what should look different.
//
// Fields keep what content has already set.
void BindWidgets(Behaviour& owner);

// How a class of screen or panel looks, in content/layouts under the class's name.
class Layout : public Asset {};

}  // namespace dawn
