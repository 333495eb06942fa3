#pragma once

namespace dawn {

class Behaviour;
class Types;

// Fills the widget fields of a class that lives on a canvas, and all panels below it. Each field takes the object of
// its name below `owner`. Where there is none, one is made, with a look and at a place that suit its kind and its name:
// so a screen works on the day its class is written, and its layout in content only says what should be different.
// docs/screens.md tells what comes of which name.
//
// Fields keep what content has already set.
void BindWidgets(Behaviour& owner);

void RegisterBinding(Types& types);

}  // namespace dawn
