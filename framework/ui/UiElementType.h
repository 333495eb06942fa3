#pragma once

#include "engine/base/Enums.h"

namespace dawn {

// A screen or popup. Quests, tutorials and settings name them, and saves hold the numbers. Each feature declares its
// own in a header of its own: see game/clans/ClanScreenIds.h. `All` is for hiding.
#define SPECIAL_UI_ELEMENT_TYPES(X) X(Unknown, 0) X(All, 1000000)
OPEN_ENUM(UiElementType, int32_t, SPECIAL_UI_ELEMENT_TYPES)

}  // namespace dawn
