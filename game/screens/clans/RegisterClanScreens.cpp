/*
 * Makes the clan screens, popups and panels known to the UI. Most are tied to an id from Screens,
 * which is what ShowUiElement is given to open them; MyClanSettings, for instance, is opened that
 * way from the clan's info screen. A new clan screen needs its line here before its id can be
 * used.
 */
#include "framework/ui/UiManager.h"
#include "game/clans/ClanScreenIds.h"
#include "game/screens/clans/ClanInfoScreens.h"
#include "game/screens/clans/ClanSearchScreens.h"
#include "game/screens/clans/ClansGameViewPanel.h"
#include "game/screens/clans/CreateOrChangeClanScreen.h"
#include "game/screens/clans/MyClanScreens.h"
#include "game/ui/GameViewPanels.h"

namespace dawn {

void RegisterClanScreens(Types& types) {
    // Added by type alone, like the four further down, so there is no id in this list to open it
    // with.
    types.Add<ClanBannerPopup>();
    AddScreen<SearchClanScreen>(types, Screens::SearchClansScreen);
    AddScreen<ClanInfoScreen>(types, Screens::ClanInfoScreen);
    AddScreen<ClanMembersScreen>(types, Screens::ClanMembersScreen);
    AddScreen<MyClanSettings>(types, Screens::MyClanSettings);
    AddScreen<ClanNotificationPopup>(types, Screens::ClanNotificationPopup);
    AddScreen<ClanSupportScreen>(types, Screens::ClanSupportScreen);
    AddScreen<ClanRaidEventScreen>(types, Screens::ClanRaidEventScreen);
    AddScreen<WelcomeClansScreen>(types, Screens::WelcomeClansScreen);
    AddScreen<CreateOrChangeClanScreen>(types, Screens::CreateOrChangeClanScreen);
    AddScreen<MyClanInfoScreen>(types, Screens::MyClanInfoScreen);
    AddScreen<ClanEventRewardsPopup>(types, Screens::ClanEventRewardsPopup);
    AddScreen<ClansLeaderboardScreen>(types, Screens::ClansLeaderboardScreen);
    AddScreen<ClanChatScreen>(types, Screens::ClanChatScreen);
    AddScreen<MembersLeaderboardScreen>(types, Screens::MembersLeaderboardScreen);
    types.Add<ClanEventRewardsClaimedScreen>();
    types.Add<ClanRaidRewardsClaimedScreen>();
    types.Add<ClanRewardsScreen>();
    types.Add<ClanMemberActionBubble>();
    // This one is a panel of the game view and not a screen, so it is given a place there.
    AddGameViewPanel<ClansGameViewPanel>(types, GameViewPlace::Token);
}

}  // namespace dawn
