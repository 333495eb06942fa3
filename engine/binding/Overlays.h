#pragma once

#include "engine/binding/WidgetMaker.h"

namespace dawn {

// What takes no place beside the others: marks and outlines over a panel, backgrounds behind it, and helpers that
// nobody sees. `body` is where the panel's content is.
void MakeOverlay(WidgetField& item, BoundPanel& panel, const WidgetMaker& maker, SceneObject& body);

}  // namespace dawn
