#pragma once

#include "engine/canvas/ScrollView.h"

// Ways to find and reach items in a ScrollView that goes up and down. All of them scroll only as far as the content
// reaches.
namespace dawn {

class PanelsLayoutBase;

// Where an item lies, by its ends. Upper is also one that is in view as a whole; OnScreen reaches over both ends of the
// view.
enum class ElementScreenState { Upper, OnScreen, Lower };
ElementScreenState IsElementUpper(const ScrollView& view, const SceneObject& item);
bool IsElementVisible(const ScrollView& view, const SceneObject& item);  // as a whole

// Scrolls at once, until the item stands so far below the top.
void ScrollItemToSpecificOffset(ScrollView& view, const SceneObject& item, float specificOffset);
// Scrolls before the player's eyes, by that share of the way in each frame, until he moves it himself.
void ScrollToNormalizedPosition(ScrollView& view, float normalizedPosition, float share);
// Scrolls until the item stands in the middle. One that can be seen stays where it is.
void ScrollToItem(ScrollView& view, const SceneObject& item, bool instantly = false);
// Scrolls to one thing of a list, however far away: its panel need not be there yet.
void ScrollToItem(PanelsLayoutBase& list, size_t index, bool instantly = false);

}  // namespace dawn
