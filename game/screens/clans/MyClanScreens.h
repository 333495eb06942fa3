/*
 * Declares the panel and the two screens about the player's own clan. The info screen holds the
 * info panel and shows it together with the two event panels, while the settings lead on to
 * changing, leaving or closing the clan.
 */
#pragma once

#include "framework/ui/popups/Confirmation.h"
#include "game/screens/clans/ClanChatScreen.h"
#include "game/screens/clans/ClanEventScreens.h"
#include "game/screens/clans/ClanSupportScreens.h"

namespace dawn {

// The player's clan at a glance. Its leader writes the news.
class MyClanInfoPanel : public UIElement<> {
public:
    Handle<LoadIndicator> loadIndicator;
    Handle<ClanBannerPanel> bannerPanel;
    Handle<Label> nameText, leaderText, memberText, pointsText, clanRaitingText;
    Handle<Label> newsText;
    Handle<TextInputPanel> newsInputPanel;
    Handle<Button> editButton;
    Handle<SkinSwitcher> savingSkin;  // 1 sending, 2 saved, 3 failed
    void Describe(Fields& fields) override;

protected:
    void OnShow() override;
    // Ends the subscription to the input, so text that changes while the panel is hidden is not
    // sent.
    void OnHide() override { editing.Renew(); }

private:
    void ShowNews(const std::string& news);
    void Prepare();
    Task<> UpdateClanInfo(CancellationToken cancel);
    Task<> UpdateClanNews(std::string news, CancellationToken cancel);

    // Stays true until a load succeeds, and outlasts hiding, so reopening does not bring the
    // indicator back.
    bool isFirstLoad = true;
    // Ends sooner than showing: it is renewed whenever the leader's input is filled anew.
    Lifetime editing;
};

class MyClanInfoScreen : public UIElement<> {
public:
    Handle<MyClanInfoPanel> infoPanel;
    Handle<ClanEventPanel> clashPanel;
    Handle<ClanRaidEventPanel> raidPanel;
    Handle<Button> chatButton, clanSupportButton, openMembersButton, rankingsButton, leaderboardButton,
        openSettingsButton;
    void Describe(Fields& fields) override;

protected:
    void OnShow() override;

private:
    void ShowContent();
};

class MyClanSettings : public UIElement<> {
public:
    Handle<Button> clanListButton, clanManagement, leaveClanButton, deleteClanButton;
    // The last of these appears when the server refuses because members remain.
    StylizableConfirmationContext leaveClanConfirmation, disbandClanConfirmation, needKickMembers;
    void Describe(Fields& fields) override;

protected:
    void OnShow() override;

private:
    void Leave();
};

}  // namespace dawn
