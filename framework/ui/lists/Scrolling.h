#pragma once

#include "engine/canvas/ScrollView.h"

// Up and down to something that lies in a ScrollView: that is how items are looked for. All go as far as the content
// reaches.
namespace dawn {

class PanelsLayoutBase;

// Where an item lies, by its ends. Upper is also one that is in view as a whole; OnScreen reaches over both ends of the
// view.
enum class ElementScreenState { Upper, OnScreen, Lower };
ElementScreenState IsElementUpper(const ScrollView& view, const SceneObject& item);
bool IsElementVisible(const ScrollView& view, const SceneObject& item);  // as a whole

// At once, until it stands so far below the top.
void ScrollItemToSpecificOffset(ScrollView& view, const SceneObject& item, float specificOffset);
// Before the player's eyes, by that share of the way in each frame. When he moves it meanwhile, he has his will.
void ScrollToNormalizedPosition(ScrollView& view, float normalizedPosition, float share);
// The same until the item stands in the middle. One that can be seen stays where it is.
void ScrollToItem(ScrollView& view, const SceneObject& item, bool instantly = false);
// To one thing of a list, however far away: its panel need not be there yet.
void ScrollToItem(PanelsLayoutBase& list, size_t index, bool instantly = false);

}  // namespace dawn
