#include "framework/ui/UiManager.h"
#include "game/screens/events/EventHub.h"
#include "game/ui/GameViewPanels.h"

namespace dawn {

void RegisterEventScreens(Types& types) {
    AddScreen<EventInfoScreen>(types, UiElementType::EventInfo);
    AddScreen<EventsHubScreen>(types, UiElementType::EventHubScreen);
    types.Add<RewardsClaimedPopup>();
    types.Add<EventOverPopup>();
    AddGameViewPanel<GameEventHubViewPanel>(types, GameViewSide::Right);
}

}  // namespace dawn
