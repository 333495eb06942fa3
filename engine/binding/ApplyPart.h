#pragma once

#include "engine/binding/Layouts.h"

namespace dawn {

// Gives a widget what designers say of it. `behaviour` is the one whose fields `part.set` names, if any; names in it
// lead to what `panel` is made of. Mistakes are reported as the layout's.
void ApplyPart(const LayoutPart& part, SceneObject& object, Behaviour* behaviour, const Layout* layout,
               SceneObject& panel);

// Tells designers what is wrong with the behaviours that a layout gives a part, and with what it sets on the part's
// own, before any panel has it.
void CheckPart(const LayoutPart& part, Behaviour* behaviour, const Layout& layout);

}  // namespace dawn
