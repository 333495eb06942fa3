#pragma once

#include "engine/canvas/ScrollView.h"

namespace dawn {

// Moves the view before the player's eyes until the item stands in the middle, as far as the content reaches. One that can
// be seen stays where it is, and so does all when the player moves it meanwhile. In a long list an item may have to be
// revealed to be there at all: then `from` says where the view was before.
void ScrollToItem(ScrollView& view, SceneObject& item, Vector2 from);

}  // namespace dawn
