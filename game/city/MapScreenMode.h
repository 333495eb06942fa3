#pragma once

#include "engine/base/Enums.h"
#include "framework/scenarios/Scenario.h"
#include "framework/ui/UiManager.h"
#include "game/city/CityScreenIds.h"

namespace dawn {

// What the world map is opened for. Without one it decides for itself.
#define MAP_SCREEN_MODES(X)                                                                                       \
    X(EverythingUnlocked, 1) X(EverythingUnlockedSuburbs, 2) /* the same, beginning with the suburbs */             \
    X(CitiesOnly, 3) X(SuburbsOnly, 4)                                                                             \
    X(RelocationBeforeRoadChase, 5) X(IntroAnimation, 6) X(RelocationAfterRoadChase, 7) /* these play by themselves */
NAMED_ENUM(MapScreenMode, int32_t, MAP_SCREEN_MODES)

// Shows the truck on its way to the next city. The map tells by a message of its own when it is there; false where
// nobody looks.
inline bool ShowWayOnMap(MapScreenMode part) {
    if (IAutoPilot::IsActive() || !HasScreen(Screens::MapScreen)) return false;
    UiManager::Get().ShowUiElement(Screens::MapScreen, part, {.force = true, .persistent = true});
    return true;
}

}  // namespace dawn
