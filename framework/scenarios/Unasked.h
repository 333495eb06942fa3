#pragma once

#include "framework/ui/UiManager.h"

namespace dawn {

// Opens a screen that nobody asked for, such as an offer, once the player has had a look at his town, and then a quiet
// second. Only one comes a visit: of those that wait, the one with the highest priority. The others come at a later
// visit, if they are asked for again:
//
//     if (isNew || WasHeldBack(Screens::Rate)) ShowUnasked(Screens::Rate, controller);
//
// While it waits, the player may open it himself: the screen, or the object that it shows on any other one. Then it
// doesn't come any more. What answers the player, or brings him what is his, opens with `ShowUiElement`.
void ShowUnasked(UiElementType screen, Value context = {}, UiCommand command = {});
// Asks for a screen that has no id. Whoever asks remembers himself whether it was seen.
void ShowUnasked(UiElementInfo screen, Value context = {}, UiCommand command = {});

// For a screen that has just come by itself: who taps in that moment has aimed at what lay there. It stays, and so does
// what lies below: a building that opened now would close it before it was seen.
void IgnoreFirstTaps(UIElementBase& shown);

// Priorities of what the player has seen before. It comes when there is nothing else.
struct ReminderPriorities {
    static constexpr int Event = -30, Offer = -31;
};

// Lets such screens come, or not. In games without tutorials, where somebody taps by a list, only a test wants them.
void AllowUnasked(bool isAllowed);
bool IsUnaskedAllowed();

// Whether none has come in this visit.
bool CanShowUnasked();
// Whether it was to be shown, now or in an earlier visit, and the player hasn't seen it since.
bool WasHeldBack(UiElementType screen);

}  // namespace dawn
