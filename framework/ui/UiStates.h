#pragma once

#include "framework/core/SequenceSSM.h"
#include "framework/ui/UiElementType.h"

// What flows do about screens, as steps of a sequence.
namespace dawn {

struct UiElementInfo;

// Opens a screen as soon as that is possible, and goes on when nothing is being loaded any more.
StackState ShowUiElements(UiElementType type, Value context = {}, bool force = false);
// Shows a screen that has no id.
StackState ShowUiElementInfo(UiElementInfo info, Value context = {});
StackState WaitForUiManagerReady();
// `All` refuses the requests that wait, too.
StackState HideUiState(UiElementType type = UiElementType::All);
// Removes all screens without letting them fade, for what they show is about to go.
StackState RemoveUiState();

}  // namespace dawn
