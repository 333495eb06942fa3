/*
 * Makes the screens, popups and panels of the roguelite mode known to the type registry. Screens
 * are tied to an ID, the store section to its tab, and the panels over the game view to a place
 * there. What has none of these is added by its type alone.
 */
#include "framework/ui/UiManager.h"
#include "game/roguelite/RogueliteScreenIds.h"
#include "game/screens/roguelite/RogueliteCity.h"
#include "game/screens/roguelite/RogueliteDraw.h"
#include "game/screens/roguelite/RogueliteMap.h"
#include "game/screens/roguelite/RogueliteOffers.h"
#include "game/screens/roguelite/RogueliteTechnologies.h"
#include "game/screens/store/StoreScreen.h"
#include "game/ui/GameViewPanels.h"

namespace dawn {

void RegisterRogueliteSteps(Types& types);

void RegisterRogueliteScreens(Types& types) {
    types.Add<RogueliteRewardBubble>();
    // The ID is how other code opens a screen: a tap on the progress panel over the city, for one,
    // asks for Screens::RogueliteMilestonesScreen and names no class.
    AddScreen<RogueliteMapScreen>(types, Screens::RogueliteMapScreen);
    AddScreen<RogueliteDifficultyPopup>(types, Screens::RogueliteDifficultyPopup);
    AddScreen<RogueliteFinalRewardPopup>(types, Screens::RogueliteFinalRewardPopup);
    AddScreen<RogueliteMutatorsScreen>(types, Screens::RogueliteMutatorsInfo);
    AddScreen<EventTechnologiesScreen>(types, Screens::RogueliteTechnologies);
    AddScreen<EventGamblingScreen>(types, Screens::EventGamblingScreen);
    AddScreen<EventRogueliteMilestonesScreen>(types, Screens::RogueliteMilestonesScreen);
    AddScreen<EventRogueliteSkillsScreen>(types, Screens::RogueliteEventSkillsScreen);
    AddStoreSection<RogueliteOffersCollection>(types, StoreTab::RogueliteOffers);
    types.Add<TechnologiesUiConfig>();
    types.Add<RogueliteFinishedPopup>();
    types.Add<RogueliteGamblingTipsPopup>();
    types.Add<TechnologyButtonIndicator>();
    types.Add<RogueliteFinalRewardIndicator>();
    RegisterRogueliteSteps(types);
    AddGameViewPanel<RogueliteResourcesPanel>(types, GameViewPlace::Status);
    // Besides its place, this panel is given a priority.
    AddGameViewPanel<RogueliteGameViewProgressPanel>(types, GameViewPlace::Board, GameViewPriorities::City);
    AddGameViewPanel<GameViewMutatorSetPanel>(types, GameViewPlace::Token);
    AddGameViewPanel<RogueliteTechnologiesButton>(types, GameViewPlace::Belt);
}

}  // namespace dawn
