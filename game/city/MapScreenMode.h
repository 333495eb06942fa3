#pragma once

#include "engine/base/Enums.h"

namespace dawn {

// What the world map is opened for. Without one it decides for itself.
#define MAP_SCREEN_MODES(X)                                                                                       \
    X(EverythingUnlocked, 1) X(EverythingUnlockedSuburbs, 2) /* the same, beginning with the suburbs */             \
    X(CitiesOnly, 3) X(SuburbsOnly, 4)                                                                             \
    X(RelocationBeforeRoadChase, 5) X(IntroAnimation, 6) X(RelocationAfterRoadChase, 7) /* these play by themselves */
NAMED_ENUM(MapScreenMode, int32_t, MAP_SCREEN_MODES)

}  // namespace dawn
