#include "framework/ui/UiManager.h"
#include "game/screens/clans/ClanInfoScreens.h"
#include "game/screens/clans/ClanSearchScreens.h"
#include "game/screens/clans/ClansGameViewPanel.h"
#include "game/screens/clans/CreateOrChangeClanScreen.h"
#include "game/screens/clans/MyClanScreens.h"
#include "game/ui/GameViewPanels.h"

namespace dawn {

void RegisterClanScreens(Types& types) {
    AddScreen<SearchClanScreen>(types, UiElementType::SearchClansScreen);
    AddScreen<ClanInfoScreen>(types, UiElementType::ClanInfoScreen);
    AddScreen<ClanMembersScreen>(types, UiElementType::ClanMembersScreen);
    AddScreen<MyClanSettings>(types, UiElementType::MyClanSettings);
    AddScreen<ClanNotificationPopup>(types, UiElementType::ClanNotificationPopup);
    AddScreen<ClanSupportScreen>(types, UiElementType::ClanSupportScreen);
    AddScreen<ClanRaidEventScreen>(types, UiElementType::ClanRaidEventScreen);
    AddScreen<WelcomeClansScreen>(types, UiElementType::WelcomeClansScreen);
    AddScreen<CreateOrChangeClanScreen>(types, UiElementType::CreateOrChangeClanScreen);
    AddScreen<MyClanInfoScreen>(types, UiElementType::MyClanInfoScreen);
    AddScreen<ClanEventRewardsPopup>(types, UiElementType::ClanEventRewardsPopup);
    AddScreen<ClansLeaderboardScreen>(types, UiElementType::ClansLeaderboardScreen);
    AddScreen<ClanChatScreen>(types, UiElementType::ClanChatScreen);
    AddScreen<MembersLeaderboardScreen>(types, UiElementType::MembersLeaderboardScreen);
    types.Add<ClanEventRewardsClaimedScreen>();
    types.Add<ClanRewardsScreen>();
    types.Add<ClanMemberActionBubble>();
    AddGameViewPanel<ClansGameViewPanel>(types, GameViewPlace::Token);
}

}  // namespace dawn
