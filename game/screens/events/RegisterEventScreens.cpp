#include "framework/ui/UiManager.h"
#include "game/screens/events/ChanceScreens.h"
#include "game/screens/events/EventCity.h"
#include "game/screens/events/EventHub.h"
#include "game/screens/events/EventOffersPanels.h"
#include "game/screens/events/EventProgress.h"
#include "game/screens/events/FtueEventScreen.h"
#include "game/screens/store/StoreScreen.h"
#include "game/ui/GameViewPanels.h"

namespace dawn {

void RegisterEventScreens(Types& types) {
    AddScreen<EventInfoScreen>(types, UiElementType::EventInfo);
    AddScreen<EventsHubScreen>(types, UiElementType::EventHubScreen);
    AddScreen<EventProgressPopup>(types, UiElementType::EventProgressPopup);
    AddScreen<EventLeaderboardPopup>(types, UiElementType::EventLeaderboardPopup);
    AddScreen<EventMilestonePopup>(types, UiElementType::EventMilestonesPopup);
    AddScreen<EventSkillsScreen>(types, UiElementType::EventSkills);
    AddScreen<StoreCurrencyPopup>(types, UiElementType::StoreCurrencyPopup);
    AddScreen<StorehouseScreen>(types, UiElementType::Storehouse);
    AddScreen<EventBlackjackScreen>(types, UiElementType::EventBlackjackScreen);
    AddScreen<EventRouletteScreen>(types, UiElementType::EventRouletteScreen);
    AddScreen<FTUEEventScreen>(types, UiElementType::FTUEEventScreen);
    AddGameViewPanel<FtueEventGameViewPanel>(types, GameViewSide::Left);
    AddScreen<EventOfferPopup>(types, UiElementType::EventX2OfferPopup);
    AddStoreSection<EventOffersCollection>(types, StoreTab::EventOffers);
    AddStoreSection<ResourcesCollection>(types, StoreTab::Resources);
    types.Add<EventOfferBehaviour>();
    types.Add<EventSkillResourceIndicator>();
    types.Add<EventChipMechanicIndicator>();
    types.Add<FreeChipsIndicator>();
    types.Add<EventOverPopup>();
    types.Add<BlackjackRewardTipsPopup>();
    // Never behind another button.
    AddGameViewPanel<GameEventHubViewPanel>(types, GameViewSide::Left, GameViewPriorities::Feature + 20);
    AddGameViewPanel<EventGameViewProgressPanel>(types, GameViewSide::Left, GameViewPriorities::City);
    AddGameViewPanel<EventStoreButton>(types, GameViewSide::Right, GameViewPriorities::City);
    AddGameViewPanel<EventSkillsButton>(types, GameViewSide::Right, GameViewPriorities::City);
    AddGameViewPanel<EventGamblingButton>(types, GameViewSide::Right, GameViewPriorities::City);
    AddGameViewPanel<EventHomeButton>(types, GameViewSide::Right, GameViewPriorities::City);
}

}  // namespace dawn
