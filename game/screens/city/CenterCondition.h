#pragma once

#include <optional>

#include "engine/base/Enums.h"
#include "engine/reactive/Lifetime.h"
#include "framework/scenarios/ScenarioData.h"
#include "game/modules/Center.h"

namespace dawn {

#define UI_ELEMENT_SHOW_TYPES(X) X(Viroda, 0) /* in cities */ X(Event, 1) /* in those of events */ X(Always, 2)
NAMED_ENUM(UIElementShowType, int32_t, UI_ELEMENT_SHOW_TYPES)

// When a part of the game view is there for the player.
struct CenterCondition {
    UIElementShowType showType = UIElementShowType::Always;
    std::optional<EventID> eventID;  // none: in all cities; else only in that event's city
    int minCenterIndex = 0;          // the index that the farthest city must have, wherever the player is
    bool showInCompletedCenter = true;
    // This scenario must be completed first, where the farthest city has it.
    std::optional<AuxiliaryTutorialType> scenario;

    // Tells at once whether the condition is met, and once more when the scenario is completed.
    void Follow(Lifetime& showing, Callback<void(bool)> tell) const;
    void Describe(Fields& fields);
};

}  // namespace dawn
