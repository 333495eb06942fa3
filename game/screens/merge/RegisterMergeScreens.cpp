#include "framework/ui/UiManager.h"
#include "game/screens/merge/MergeLeaderboard.h"
#include "game/screens/merge/MergeTwoScreen.h"
#include "game/screens/merge/MergeTwoTrailer.h"

namespace dawn {

void RegisterMergeScenarios(Types& types);
void RegisterMergeTutorial(Types& types);

void RegisterMergeScreens(Types& types) {
    RegisterMergeScenarios(types);
    RegisterMergeTutorial(types);
    AddScreen<MergeTwoScreen>(types, UiElementType::MergeTwoScreen);
    AddScreen<MergeLeaderboardScreen>(types, UiElementType::MergeLeaderboardScreen);
    AddScreen<MergeLeaderboardRewardPopup>(types, UiElementType::MergeLeaderboardRewardPopup);
    types.Add<MergeLeaderboardRewardIndicator>();
    AddGameViewPanel<MergeLeaderboardButton>(types, GameViewPlace::Token);
    types.Add<MergeTwoTrailerBehaviour>();
    types.Add<RandomSpriteSwitcher>();
    types.Add<MergeTwoElementInfoPopup>();
    types.Add<MergeTwoStoragePopup>();
    types.Add<MergeTwoStorePopup>();
}

}  // namespace dawn
