#pragma once

#include "framework/ui/motions/Motions.h"
#include "game/clans/ClanRaid.h"
#include "game/screens/clans/ClanParts.h"
#include "game/screens/clans/ClanRankingScreens.h"
#include "game/screens/rewards/RewardPanel.h"

namespace dawn {

// How the player stands among the members in an event.
class ClanEventMyProgressPanel : public UIElement<ClanEventType> {
public:
    SpriteLoader avatar;
    Handle<Label> nameText, positionText, currentPointText;
    void Describe(Fields& fields) override;

protected:
    void OnShow(ClanEventType type) override;
};

// An event of the player's clan: its time, the next reward, and what is missing to it.
class ClanEventPanel : public UIElement<ClanEventType> {
public:
    Handle<SceneObject> runningState;
    Handle<Label> noEventText;  // shown in its place while no event runs
    SpriteLoader icon;
    Handle<Label> nameText, descriptionText;
    Handle<TimerText> timeLeftText;
    Handle<ProgressBar> timeLeftProgress, currentProgress;
    Handle<SkinSwitcher> progressBarSkin;  // 1 when the next reward is reached
    Handle<Label> currentPointText;
    SpriteLoader rewardPicture;
    Handle<SceneObject> rewardIndicator;
    Handle<Button> claimButton;
    Handle<ClanEventMyProgressPanel> myProgressPanel;
    void Describe(Fields& fields) override;

protected:
    void OnShow(ClanEventType type) override;
    void Follow(ClanEventType type);
    // Shows what is new of a running event.
    virtual void ShowEvent(GenericClanEvent& event);
    void ShowProgress(int value, int target);
    void ClaimReward(ClanEventType type);
    static GenericClanEvent* Event(ClanEventType type) {
        return ClanEventsController::Get()->TryGetClanEventForType(type);
    }

    Lifetime following;

private:
    int followed = -1;  // the id of the event that is shown
};

// Opens the clan's raid, or says why it doesn't.
void OpenClanRaid();

// The clan's raid goes from stage to stage. An army that was sent lets the bar run.
class ClanRaidEventPanel : public ClanEventPanel {
public:
    SpriteLoader stagePicture;
    Handle<Label> stageText, stageNumText;
    Handle<Button> raidButton;
    void Describe(Fields& fields) override;

protected:
    void OnShow(ClanEventType type) override;
    void ShowEvent(GenericClanEvent& event) override;

private:
    void ShowStage(const ClanEventSettings& settings, int index);
    void AnimateAddPlayerPower(int power);
    void CountUp(int from, int power, int index);
};

// One of the rewards of an event.
struct ClanEventRewardContext {
    int state = 0;  // 0 the next one, 1 a later one, 2 claimed
    int target = 0, currentProgress = 0;
    SpriteSource pointIcon;
    std::vector<RewardInfo> rewards;
    bool isRepeated = false;  // it comes after the last reward, again and again
};
class ClanEventRewardPanel : public UIElement<ClanEventRewardContext> {
public:
    SpriteLoader pointIcon;
    Handle<Label> targetText, progressText;
    Handle<ProgressBar> progressBar;  // only for the next reward
    Handle<RewardLayout> rewardItemLayout;
    Handle<SkinSwitcher> skinSwitcher;
    void Describe(Fields& fields) override;

protected:
    void OnShow(const ClanEventRewardContext& reward) override;
};
class ClanEventRewardsPopup : public UIElement<ClanEventType> {
public:
    Handle<PanelsLayout<ClanEventRewardPanel>> rewardLayout;
    void Describe(Fields& fields) override;

protected:
    void OnShow(ClanEventType type) override;
};

// Shows what an event brought when it was over.
class ClanEventRewardsClaimedScreen : public UIElement<ClanEventRewardsClaimedContext> {
public:
    static constexpr size_t itemLimit = 9;
    Handle<Label> dates;
    Handle<ClansLeaderboardUnitPanel> panel;
    Handle<PanelsGrid<RewardPanel>> grid;
    Handle<Label> limitText;  // says how many more rewards there are
    Handle<Button> okButton;
    Handle<SkinSwitcher> skins;  // by the clan's place, 3 from the fourth on
    void Describe(Fields& fields) override;

protected:
    void OnShow(const ClanEventRewardsClaimedContext& event) override;
    void OnHide() override;

private:
    void Open();
    Sequence opening;
    TweenAccelerator accelerator;
    Rewards rewards;
};
class ClanRaidRewardsClaimedScreen : public ClanEventRewardsClaimedScreen {};
// Shows the rewards to those who have no clan any more.
class ClanRewardsScreen : public UIElement<Rewards> {
public:
    Handle<PanelsGrid<RewardPanel>> grid;
    Handle<Button> okButton;
    void Describe(Fields& fields) override;

protected:
    void OnShow(const Rewards& given) override;
    void OnHide() override;

private:
    Rewards rewards;
};

// The screen where the player joins his clan's raid.
class ClanRaidEventScreen : public UIElement<> {
public:
    Handle<LoadIndicator> loadIndicator;
    Handle<ClanRaidEventPanel> raidPanel;
    Handle<Label> countText;
    Handle<TimerText> timerText;
    Handle<ProgressBar> timeProgress;
    Handle<Button> sendArmyButton;
    void Describe(Fields& fields) override;

protected:
    void OnShow() override;

private:
    void Prepare();
    Task<> Load(CancellationToken cancel);
};

}  // namespace dawn
