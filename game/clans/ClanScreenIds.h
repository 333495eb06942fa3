/*
 * Pairs the clan screens with fixed numbers in one list, from which MORE_NAMES adds them to
 * UiElementType, and holds what a notice about the player's clan shows. The numbers have gaps, and
 * a new screen needs one not yet taken.
 */
#pragma once

#include "framework/localization/LocalizableText.h"
#include "framework/ui/UiElementType.h"

namespace dawn {

#define CLAN_SCREENS(X) \
    X(SearchClansScreen, 16003) X(ClanInfoScreen, 16004) X(ClanMembersScreen, 16005) \
    X(MyClanSettings, 16006) X(ClanNotificationPopup, 16007) X(ClanSupportScreen, 16008) \
    X(ClanRaidEventScreen, 16009) X(WelcomeClansScreen, 17002) X(CreateOrChangeClanScreen, 17003) \
    X(MyClanInfoScreen, 17005) X(ClanEventRewardsPopup, 17006) X(ClansLeaderboardScreen, 17007) \
    X(ClanChatScreen, 17008) X(MembersLeaderboardScreen, 17009)
MORE_NAMES(UiElementType, Screens, CLAN_SCREENS)

// The player has lost his clan, or leads it from now on.
struct ClanNotice {
    LocalizableText text;
    std::string name, banner;
    bool isBad = false;
};

}  // namespace dawn
