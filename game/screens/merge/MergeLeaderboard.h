#pragma once

#include "framework/ui/values/ProgressBar.h"
#include "framework/ui/values/TimerText.h"
#include "game/screens/city/ScreenButton.h"
#include "game/screens/rewards/RewardPanel.h"
#include "game/screens/rewards/RewardsClaimedScreen.h"
#include "game/server/Leaderboards.h"

// The table of who merges most in a week.
namespace dawn {

// Shows somebody with his place, and what that place is worth.
class MergeLeaderboardUnitPanel : public UIElement<LeaderboardUserData> {
public:
    Handle<Label> place;
    SpriteLoader avatar;
    Handle<Label> nickname, points;
    Handle<RewardLayout> rewardContent;
    Handle<SkinSwitcher> placeSkinSwitcher;  // 0 to 2 for the first three, 3 for all others, 4 for the player
    void Describe(Fields& fields) override;

protected:
    void OnShow(const LeaderboardUserData& row) override;
};

// The player's own row goes into the page at the place that he has, and the others follow it. Pages after the first
// come with one row more in front.
std::vector<LeaderboardUserData> FormatUsers(std::vector<LeaderboardUserData> rows, const LeaderboardUserData& player,
                                             int fromPlace, int amount);

// Shows what the next points bring. It glows as long as something waits to be taken.
struct PointsReward {
    SpriteSource picture;
    bool waits = false;
};
class PointsRewardPanel : public UIElement<PointsReward> {
public:
    SpriteLoader picture;
    Handle<SceneObject> glow;
    void Describe(Fields& fields) override;

protected:
    void OnShow(const PointsReward& reward) override;
};

class MergeLeaderboardScreen : public UIElement<> {
public:
    int usersPerPage = 100;
    float minTransitionTime = 0.5f;
    Handle<ProgressBar> timerProgress, pointsProgressbar;
    Handle<TimerText> timerText;
    Handle<PointsRewardPanel> containerPicture;
    Handle<Label> containerName, pointsProgress, rewardsAmount, loadingText, currentPageText;
    Handle<RewardLayout> container;
    Handle<Button> goButton, claimButton;
    Handle<MergeLeaderboardUnitPanel> player;
    Handle<PanelsLayout<MergeLeaderboardUnitPanel>> users;
    Handle<Button> firstButton, prevButton, nextButton;
    void Describe(Fields& fields) override;

protected:
    void OnShow() override;
    void OnHide() override { showingPage.Renew(); }

private:
    int LastPage() const { return (MergeLeaderboardController::LEADERBOARD_USERS + usersPerPage - 1) / usersPerPage; }
    void ShowReward();
    void Prepare();
    void SetPage(int number, bool focusOnPlayer);
    Task<> ShowPage(int index, bool focusOnPlayer, CancellationToken cancel);

    int currentPageNumber = 1;
    Lifetime showingPage;
};

// Shows after the end of a week what the player's place was worth. He gets it when he closes the popup.
class MergeLeaderboardRewardPopup : public UIElement<LeaderboardRewardActionData> {
public:
    SpriteLoader avatar;
    Handle<Label> nickname, place;
    Handle<RewardLayout> rewardContent;
    Handle<Button> claimButton;
    void Describe(Fields& fields) override;

protected:
    void OnShow(const LeaderboardRewardActionData& data) override;
    void OnHide() override;

private:
    std::optional<LeaderboardRewardActionData> rewardData;
};

// Shows after the end of a week what the player's points had still to bring.
class MergeWeekOverPopup : public RewardsClaimedScreen {};

// Waits while points have earned something.
class MergeLeaderboardRewardIndicator : public AttentionIndicator {
    void Follow(Lifetime& showing, Callback<void(bool)> tell) const override;
};

// The button over the city. It also sees to it that the player hears of a week that is over.
class MergeLeaderboardButton : public ScreenButton {
public:
    Handle<Label> pointsText;
    Handle<TimerText> timerText;
    void Describe(Fields& fields) override;

protected:
    void OnShow() override;

private:
    void TellOfRewards();
    std::vector<LeaderboardRewardActionData> told;
};

}  // namespace dawn
