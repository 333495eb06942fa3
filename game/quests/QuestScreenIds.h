/*
 * Adds the quest screens and their numbers to the element types.
 */
#pragma once

#include "framework/ui/UiElementType.h"

namespace dawn {

#define QUEST_SCREENS(X) X(Quests, 21) X(EverQuest, 1003) X(DailyQuestsScreen, 15002)
MORE_NAMES(UiElementType, Screens, QUEST_SCREENS)

}  // namespace dawn
