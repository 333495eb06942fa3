#pragma once

#include "engine/canvas/ScrollView.h"
#include "game/screens/clans/ClanParts.h"

namespace dawn {

class ClansLeaderboardUnitPanel : public UIElement<LeaderboardClanData> {
public:
    Handle<Label> place;
    Handle<ClanBannerPanel> banner;
    Handle<Label> nickname, points;
    Handle<Button> openClanInfoButton;
    Handle<SkinSwitcher> playerSkinSwitcher;  // 0 for the player's own clan
    Handle<SkinSwitcher> placeSkinSwitcher;   // 0 to 2 for the first three, 3 for all others
    void Describe(Fields& fields) override;

protected:
    void OnShow(const LeaderboardClanData& clan) override;
};

// The server's table is behind what the clan has done last, so the player's own goes where its points belong, and the
// places around it follow. `list` begins with the last one before the page, unless that is the first. Gives his place.
int FormatClans(std::vector<LeaderboardClanData>& list, const LeaderboardClanData& mine, int fromPlace, int amount,
                bool isTop);

// Lists all clans by their points, page by page.
class ClansLeaderboardScreen : public UIElement<> {
public:
    static constexpr int LEADERBOARD_CLANS = 250;
    int clansPerPage = 50;
    float minTransitionTime = 0.5f;
    Handle<LoadIndicator> loadIndicator;
    std::vector<Handle<ClansLeaderboardUnitPanel>> top3Clans;
    Handle<PanelsLayout<ClansLeaderboardUnitPanel>> clansLayout;
    Handle<ClansLeaderboardUnitPanel> myClan;
    Handle<Button> firstPageArrow, previousArrow;
    Handle<Label> currentPageText;
    Handle<Button> nextArrow;
    void Describe(Fields& fields) override;

protected:
    void OnShow() override;
    void OnHide() override { showingPage.Renew(); }

private:
    int LastPage() const { return (LEADERBOARD_CLANS + clansPerPage - 1) / clansPerPage; }
    void Prepare();
    void SetPage(int number, bool focusOnPlayer);
    Task<> ShowPage(int index, bool focusOnClan, CancellationToken cancel);

    int currentPageNumber = 1;
    Lifetime showingPage;
};

class MembersLeaderboardUnitPanel : public UIElement<LeaderboardUserData> {
public:
    Handle<Label> place;
    SpriteLoader avatar;
    Handle<Label> nickname, leader, points;
    Handle<SkinSwitcher> memberSkinSwitcher;  // 1 for the player
    Handle<SkinSwitcher>
        placeSkinSwitcher;  // 0 to 2 for the first three, 3 for all others, 4 for the player among those
    void Describe(Fields& fields) override;

protected:
    void OnShow(const LeaderboardUserData& member) override;
};

// Lists who did how much for the clash that is on.
class MembersLeaderboardScreen : public UIElement<> {
public:
    Handle<LoadIndicator> loadIndicator;
    Handle<TimerText> timeLeftText;
    Handle<ProgressBar> timeLeftProgress;
    Handle<Label> clanMembersCount;
    Handle<ClansLeaderboardUnitPanel> myClanPanel;
    Handle<MembersLeaderboardUnitPanel> mePanel;  // always in sight, however long the list is
    Handle<PanelsLayout<MembersLeaderboardUnitPanel>> membersLayout;
    Handle<Button> tipsButton;
    void Describe(Fields& fields) override;

protected:
    void OnShow() override;

private:
    void LoadMembers();
    Task<> Load(CancellationToken cancel);
};

// Explains what counts in the clash.
class ClansLeaderboardTipsPopup : public UIElement<> {
public:
    SpriteLoader picture;
    Handle<Label> name, description;
    void Describe(Fields& fields) override;

protected:
    void OnShow() override;
};

}  // namespace dawn
