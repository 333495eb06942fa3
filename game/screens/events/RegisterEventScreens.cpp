/*
 * Makes the event UI known to a registry of types, in one function that does nothing else. Each
 * class is added in one of four ways: as a screen under a Screens id, as a panel at a place in the
 * game view, as a section of a store tab, or by its type alone. The id given here is the one by
 * which other code must ask for the screen.
 */
#include "framework/ui/UiManager.h"
#include "game/events/EventScreenIds.h"
#include "game/screens/events/BlackjackScreen.h"
#include "game/screens/events/EventCity.h"
#include "game/screens/events/EventHub.h"
#include "game/screens/events/EventOffersPanels.h"
#include "game/screens/events/EventProgress.h"
#include "game/screens/events/FtueEventScreen.h"
#include "game/screens/events/RouletteScreen.h"
#include "game/screens/store/StoreScreen.h"
#include "game/ui/GameViewPanels.h"

namespace dawn {

void RegisterEventScreens(Types& types) {
    AddScreen<EventInfoScreen>(types, Screens::EventInfo);
    AddScreen<EventsHubScreen>(types, Screens::EventHubScreen);
    AddScreen<EventProgressPopup>(types, Screens::EventProgressPopup);
    AddScreen<EventLeaderboardPopup>(types, Screens::EventLeaderboardPopup);
    AddScreen<EventMilestonePopup>(types, Screens::EventMilestonesPopup);
    AddScreen<EventSkillsScreen>(types, Screens::EventSkills);
    AddScreen<StoreCurrencyPopup>(types, Screens::StoreCurrencyPopup);
    AddScreen<StorehouseScreen>(types, Screens::Storehouse);
    AddScreen<EventBlackjackScreen>(types, Screens::EventBlackjackScreen);
    AddScreen<EventRouletteScreen>(types, Screens::EventRouletteScreen);
    AddScreen<FTUEEventScreen>(types, Screens::FTUEEventScreen);
    // Gives no priority, unlike the hub panel below, which goes to the same Token place with one
    // above Feature.
    AddGameViewPanel<FtueEventGameViewPanel>(types, GameViewPlace::Token);
    AddScreen<EventOfferPopup>(types, Screens::EventX2OfferPopup);
    AddStoreSection<EventOffersCollection>(types, StoreTab::EventOffers);
    AddStoreSection<ResourcesCollection>(types, StoreTab::Resources);
    // From here to the sounds, types are added without an id, a place or a tab.
    types.Add<EventOfferBehaviour>();
    types.Add<EventSkillResourceIndicator>();
    types.Add<EventChipMechanicIndicator>();
    types.Add<FreeChipsIndicator>();
    types.Add<EventOverPopup>();
    types.Add<BlackjackRewardTipsPopup>();
    types.Add<BlackjackSoundsConfig>();
    types.Add<RouletteSoundsConfig>();
    // Never behind another button.
    AddGameViewPanel<GameEventHubViewPanel>(types, GameViewPlace::Token, GameViewPriorities::Feature + 20);
    AddGameViewPanel<EventGameViewProgressPanel>(types, GameViewPlace::Board, GameViewPriorities::City);
    // The four Belt buttons share one priority, so these calls don't rank them among themselves.
    AddGameViewPanel<EventStoreButton>(types, GameViewPlace::Belt, GameViewPriorities::City);
    AddGameViewPanel<EventSkillsButton>(types, GameViewPlace::Belt, GameViewPriorities::City);
    AddGameViewPanel<EventGamblingButton>(types, GameViewPlace::Belt, GameViewPriorities::City);
    AddGameViewPanel<EventHomeButton>(types, GameViewPlace::Belt, GameViewPriorities::City);
}

}  // namespace dawn
