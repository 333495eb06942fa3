#include "framework/ui/UiManager.h"
#include "game/screens/roguelite/RogueliteCity.h"
#include "game/screens/roguelite/RogueliteMap.h"
#include "game/screens/roguelite/RogueliteOffers.h"
#include "game/screens/roguelite/RogueliteTechnologies.h"
#include "game/screens/store/StoreScreen.h"

namespace dawn {

void RegisterRogueliteSteps(Types& types);

void RegisterRogueliteScreens(Types& types) {
    AddScreen<RogueliteMapScreen>(types, UiElementType::RogueliteMapScreen);
    AddScreen<RogueliteDifficultyPopup>(types, UiElementType::RogueliteDifficultyPopup);
    AddScreen<RogueliteFinalRewardPopup>(types, UiElementType::RogueliteFinalRewardPopup);
    AddScreen<RogueliteMutatorsScreen>(types, UiElementType::RogueliteMutatorsInfo);
    AddScreen<EventTechnologiesScreen>(types, UiElementType::RogueliteTechnologies);
    AddScreen<EventGamblingScreen>(types, UiElementType::EventGamblingScreen);
    AddScreen<EventRogueliteMilestonesScreen>(types, UiElementType::RogueliteMilestonesScreen);
    AddScreen<EventRogueliteSkillsScreen>(types, UiElementType::RogueliteEventSkillsScreen);
    AddStoreSection<RogueliteOffersCollection>(types, StoreTab::RogueliteOffers);
    types.Add<TechnologiesUiConfig>();
    types.Add<RogueliteFinishedPopup>();
    types.Add<RogueliteGamblingTipsPopup>();
    types.Add<TechnologyButtonIndicator>();
    types.Add<RogueliteFinalRewardIndicator>();
    RegisterRogueliteSteps(types);
    AddGameViewPanel<RogueliteResourcesPanel>(types, GameViewPlace::Status);
    AddGameViewPanel<RogueliteGameViewProgressPanel>(types, GameViewPlace::Board, GameViewPriorities::City);
    AddGameViewPanel<GameViewMutatorSetPanel>(types, GameViewPlace::Token);
    AddGameViewPanel<RogueliteTechnologiesButton>(types, GameViewPlace::Belt);
}

}  // namespace dawn
