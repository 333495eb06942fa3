/*
 * Makes the mini games known to the type registry: their screens under the matching ids, the
 * wall's button as a panel of the game view, and the scenario steps and autopilot action.
 */
#include "engine/base/Types.h"
#include "framework/ui/UiManager.h"
#include "game/city/CityScreenIds.h"
#include "game/minigames/MiniGameScreenIds.h"
#include "game/screens/minigames/RoadChaseScreen.h"
#include "game/screens/minigames/WallDefenceScreen.h"
#include "game/ui/GameViewPanels.h"

namespace dawn {

// Defined beside the types they add, which are known only in those source files.
void RegisterMiniGameSteps(Types& types);
void RegisterWallDefenceAutopilot(Types& types);

void RegisterMiniGameScreens(Types& types) {
    AddScreen<WallDefenceStarterScreen>(types, Screens::WallDefenceStarterScreen);
    AddScreen<WallDefenceScreen>(types, Screens::WallDefenceScreen);
    AddScreen<RoadChaseScreen>(types, Screens::RoadChaseScreen);
    AddGameViewPanel<WallDefenceButton>(types, GameViewPlace::Token);
    types.Add<WallDefenceIndicator>();
    RegisterMiniGameSteps(types);
    RegisterWallDefenceAutopilot(types);
}

}  // namespace dawn
