#include "engine/base/Types.h"
#include "framework/ui/UiManager.h"
#include "game/screens/minigames/RoadChaseScreen.h"
#include "game/screens/minigames/WallDefenceScreen.h"

namespace dawn {

void RegisterMiniGameSteps(Types& types);
void RegisterWallDefenceAutopilot(Types& types);

void RegisterMiniGameScreens(Types& types) {
    AddScreen<WallDefenceStarterScreen>(types, UiElementType::WallDefenceStarterScreen);
    AddScreen<WallDefenceScreen>(types, UiElementType::WallDefenceScreen);
    AddScreen<RoadChaseScreen>(types, UiElementType::RoadChaseScreen);
    AddGameViewPanel<WallDefenceButton>(types, GameViewPlace::Token);
    types.Add<WallDefenceIndicator>();
    RegisterMiniGameSteps(types);
    RegisterWallDefenceAutopilot(types);
}

}  // namespace dawn
