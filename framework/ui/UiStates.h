#pragma once

#include "framework/core/SequenceSSM.h"
#include "framework/ui/UiElementType.h"

// What flows do about screens, as steps of a sequence.
namespace dawn {

struct UiElementInfo;

// Opens it as soon as that is possible, and goes on when nothing is being loaded any more.
StackState ShowUiElements(UiElementType type, Value context = {}, bool force = false);
// The same for one without an id.
StackState ShowUiElementInfo(UiElementInfo info, Value context = {});
StackState WaitForUiManagerReady();
// `All` refuses the requests that wait, too.
StackState HideUiState(UiElementType type = UiElementType::All);
// All of them, and none is left to fade away: what they show is about to go.
StackState RemoveUiState();

}  // namespace dawn
