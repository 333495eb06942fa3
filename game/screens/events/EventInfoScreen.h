#pragma once

#include "engine/canvas/Controls.h"
#include "engine/motion/Tween.h"
#include "framework/core/HierarchyMessage.h"
#include "framework/input/InputController.h"
#include "framework/ui/lists/PanelsLayout.h"
#include "framework/ui/skins/SkinSwitcher.h"
#include "framework/ui/values/ProgressBar.h"
#include "game/events/BaseEventController.h"
#include "game/screens/rewards/RewardPanel.h"

// The screen of a timed event, and the parts that the screens of other events are made of too.
namespace dawn {

class Types;

// Shows how long an event goes on, or when it begins.
class EventCycleTimerPanel : public UIElement<BaseEventController> {
public:
    Handle<SkinSwitcher> cycleSkins;  // 0: it is on; 1: it will be
    Handle<ProgressBar> timeProgress;
    Handle<Label> timeText;
    LocalizableText ends, begins;  // words around the time; without them it stands alone
    LocalizableText notYet;        // for an event that begins with the first visit
    LocalizableText results;       // for one that is over, and whose rewards wait
    void Describe(Fields& fields) override;

protected:
    void OnShow(BaseEventController& event) override;
    void OnHide() override { cycle = nullptr; }

private:
    std::unique_ptr<IEventCycle> cycle;
};

// Shows the reward of a milestone in the colours of its event, and whether the player has it.
class EventInfoRewardPanel : public UIElement<MilestoneController> {
public:
    Handle<RewardPanel> reward;
    Handle<SceneObject> reachedState;
    Handle<SkinSwitcher> rewardSkin;      // 0 ahead, 1 reached, 2 taken, 3 missed
    Handle<SkinSwitcher> colorStyleSkin;  // by the event's number
    void Describe(Fields& fields) override;

protected:
    void OnShow(MilestoneController& milestone) override;
};
using EventInfoRewardLayout = PanelsLayout<EventInfoRewardPanel>;

// The milestones, shown as a way from left to right.
struct MilestonesOnTheWay {
    int eventIndex = 0, count = 0, reached = 0;
    std::optional<int> marked;  // the milestone where the player is, from 0; -1: he has not begun
    RewardInfos rewards;        // one for each milestone; they may be left out
};
struct EventMilestoneProgressData {
    int eventIndex = 0;
    bool isComplete = false;
    std::shared_ptr<IRewardInfo> reward;
};
class SmallRewardPanel : public RewardPanel {};
class EventMilestoneProgressElem : public UIElement<EventMilestoneProgressData> {
public:
    Handle<SmallRewardPanel> reward;
    Handle<SceneObject> reachedPanel;
    Handle<SkinSwitcher> styleSwitcher;  // by the event's number
    void Describe(Fields& fields) override;

protected:
    void OnShow(const EventMilestoneProgressData& milestone) override;
};
class MilestoneMarker : public UIElement<int> {
public:
    Handle<Label> text;
    Handle<SkinSwitcher> skin;  // 0 to 2: a better one after each five; 3: before the start
    void Describe(Fields& fields) override;

protected:
    void OnShow(int milestone) override;
};
class EventMilestoneProgressLayout : public UIElement<MilestonesOnTheWay> {
public:
    Handle<PanelsGrid<EventMilestoneProgressElem>> progressPanelItems;
    Handle<MilestoneMarker> currentProgressItem;
    void Describe(Fields& fields) override;

protected:
    void OnShow(const MilestonesOnTheWay& milestones) override;

private:
    void PlaceMarker(int milestone);
};

// What the event is about, and the way there.
class EventInfoMain : public UIElement<BaseEventController> {
public:
    Handle<EventCycleTimerPanel> cycleTimerPanel;
    Handle<Label> aboutText, milestoneProgress, offlineTimeDescription, leaderboardTitle;
    Handle<EventMilestoneProgressLayout> milestoneTrack;
    Handle<EventInfoRewardLayout> styledRewards;  // the best reward: that of the last milestones
    Handle<RewardLayout> leaderboardRewards;      // the rewards of the first place
    Handle<Button> milestonesButton, leaderboardInfoButton, goButton;
    Handle<Label> waitText;
    LocalizableText startEventText, offlineTimeNotCappedText, offlineTimeCappedText;
    void Describe(Fields& fields) override;

protected:
    void OnShow(BaseEventController& event) override;

private:
    std::string StateText(const BaseEventController& event) const;
};

// Shows what the player has earned in an event that is over.
class EventInfoClaimReward : public UIElement<BaseEventController> {
public:
    Handle<Label> overText, milestoneProgress, leaderboardPositionText;
    Handle<EventInfoRewardLayout> styledRewards;
    Handle<RewardLayout> leaderboardRewards;
    Handle<SkinSwitcher> leaderboardRewardsSkin;  // 0 to 2 for the first places, 3 for all others
    Handle<Button> claimButton;
    void Describe(Fields& fields) override;

protected:
    void OnShow(BaseEventController& event) override;
};

// The parts above send these two up to their screen.
struct EventRunMessage {
    BaseEventController* EventController;
};
struct EventClaimRewardMessage {
    BaseEventController* EventController;
};

class EventInfoScreen : public UIElement<EventInfoScreenArgs>,
                        public IBackButtonHandler,
                        public IHierarchyHandler<EventRunMessage>,
                        public IHierarchyHandler<EventClaimRewardMessage> {
public:
    Handle<SkinSwitcher> colorSkinSwitcher;  // by the event's number
    Handle<Label> titleText;
    SpriteLoader icon, picture;
    Handle<Button> closeButton;
    Handle<EventInfoMain> eventInfoMain;
    Handle<EventInfoClaimReward> eventInfoClaimReward;

    void OnBackButton() override;
    void OnMessage(const EventRunMessage& message) override;
    void OnMessage(const EventClaimRewardMessage& message) override;
    void Describe(Fields& fields) override;

protected:
    void OnShow(const EventInfoScreenArgs& args) override;
    void OnHide() override;

private:
    void ShowStateContent(EventStatus status);
    Handle<BaseEventController> event;
};

// The event ended while the player was in its city. Nothing there is of use any more: each way out of this leads home.
class EventOverPopup : public UIElement<BaseEventController>, public IBackButtonHandler {
public:
    Handle<Label> aboutText;
    Handle<Button> homeButton;
    void OnBackButton() override { Game::LoadGameMode(*VirodaMode::Get()); }
    void Describe(Fields& fields) override;

protected:
    void OnShow(BaseEventController& event) override;
};

}  // namespace dawn
