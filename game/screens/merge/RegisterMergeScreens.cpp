/*
 * Enters the merge game's screens, popups, panels and behaviours in the type table that the caller
 * hands over. Scenarios and tutorial come first, each through a function of its own. Screens go in
 * together with an id from Screens, the leaderboard button with its place in the game view, and
 * the rest by type alone.
 */
#include "framework/ui/UiManager.h"
#include "game/merge/MergeScreenIds.h"
#include "game/screens/merge/MergeLeaderboard.h"
#include "game/screens/merge/MergeTwoScreen.h"
#include "game/screens/merge/MergeTwoTrailer.h"
#include "game/ui/GameViewPanels.h"

namespace dawn {

// Declared here and not through a header, so name, namespace and parameter must match the
// definitions exactly, or linking fails.
void RegisterMergeScenarios(Types& types);
void RegisterMergeTutorial(Types& types);

void RegisterMergeScreens(Types& types) {
    RegisterMergeScenarios(types);
    RegisterMergeTutorial(types);
    AddScreen<MergeTwoScreen>(types, Screens::MergeTwoScreen);
    AddScreen<MergeLeaderboardScreen>(types, Screens::MergeLeaderboardScreen);
    AddScreen<MergeLeaderboardRewardPopup>(types, Screens::MergeLeaderboardRewardPopup);
    types.Add<MergeWeekOverPopup>();
    types.Add<MergeLeaderboardRewardIndicator>();
    AddGameViewPanel<MergeLeaderboardButton>(types, GameViewPlace::Token);
    types.Add<MergeTwoTrailerBehaviour>();
    types.Add<RandomSpriteSwitcher>();
    types.Add<MergeVisitor>();
    types.Add<MergeTwoElementInfoPopup>();
    types.Add<MergeTwoStoragePopup>();
    types.Add<MergeTwoStorePopup>();
}

}  // namespace dawn
