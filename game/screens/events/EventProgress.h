#pragma once

#include "framework/ui/buttons/RadioButtons.h"
#include "game/events/Leaderboard.h"
#include "game/screens/events/EventInfoScreen.h"

// How far the player is in an event: its milestones, and the table with his rivals.
namespace dawn {

// Shows how much is missing to the next milestone.
class EventProgressPanel : public UIElement<> {
public:
    SpriteLoader icon;
    Handle<Label> milestoneProgress;
    Handle<ProgressBar> objectiveProgress;
    LocalizableText maxText;  // shown when all are reached
    void Describe(Fields& fields) override;

protected:
    void OnShow() override;
};

class EventMilestoneStatePanel : public UIElement<MilestoneController> {
public:
    SpriteLoader icon, requirementIcon;
    Handle<Label> ordinalNumber, requirement;
    Handle<RewardPanel> reward;
    Handle<Button> claimButton;
    Handle<Label> placeText;    // says where the reward can be taken, while he is elsewhere
    Handle<SkinSwitcher> skin;  // 0 ahead, 1 the next one, 2 reached, 3 taken
    void Describe(Fields& fields) override;

protected:
    void OnShow(MilestoneController& milestone) override;
};

// Lists what the milestones bring. It is shown with the event's number.
class MilestoneRewards : public UIElement<int> {
public:
    Handle<PanelsLayout<EventMilestoneStatePanel>> milestonePanels;
    void Describe(Fields& fields) override { FIELDS(milestonePanels); }

protected:
    void OnShow(int eventIndex) override;
};

// Shows the milestones, and what the player works for.
class MilestoneTab : public UIElement<int> {
public:
    Handle<EventProgressPanel> progress;
    Handle<RewardPanel> nextReward;
    Handle<MilestoneRewards> milestoneRewards;
    void Describe(Fields& fields) override;

protected:
    void OnShow(int eventIndex) override;
};

struct LeaderboardRow {
    Handle<BaseEventController> event;
    EventRankedUnit* unit;
    int place;  // the place that is shown: rivals make way one by one
};
class LeaderboardUnitPanel : public UIElement<LeaderboardRow> {
public:
    Handle<Label> placeNumberText, nameText, resourceText;
    SpriteLoader icon, resourceIcon;
    Handle<RewardLayout> rewardContent;
    Handle<SkinSwitcher> angleSkinSwitcher;  // 0 to 2 for the first places, 3 for the others
    Handle<SceneObject> playerFrame;         // around the player
    void Describe(Fields& fields) override;

protected:
    void OnShow(const LeaderboardRow& row) override;
};

// The player's own row. A tap leads to where it stands.
class LeaderboardPlayerRow : public LeaderboardUnitPanel, public IPointerClickHandler {
public:
    Subject<Unit> taps;
    void OnPointerClick(PointerEvent&) override { taps.Emit(); }
};

// What one sees of the player's move in the table: nothing, only where he is now, or the way since he last looked.
enum class LeaderboardMoveType { None, Short, Long };
struct LeaderboardArgs {
    int eventIndex = 0;
    LeaderboardMoveType animationType = LeaderboardMoveType::None;
};
class LeaderboardTab : public UIElement<LeaderboardArgs> {
public:
    Handle<Label> playerPlace;
    Handle<PanelsLayout<LeaderboardUnitPanel>> content;
    Handle<LeaderboardPlayerRow> playerRow;  // shown at the edge, while his place is out of sight
    void Describe(Fields& fields) override;

protected:
    void OnShow(const LeaderboardArgs& args) override;
    void OnHide() override { StopMoving(); }

private:
    void ShowRows(size_t player);
    void ScrollToPlayer();
    void Move(size_t from, size_t to);
    void PassRivals();
    void StayOnTheWay();
    void StayInSight();
    void StopMoving();
    LeaderboardUnitPanel* OwnPanel() const;  // none while it is far out of sight
    std::vector<LeaderboardRow> rows;
    size_t mine = 0;
    float at = 0;  // between which rows the player's own is on its way
    bool isMoving = false;
    Lifetime moving;
};

class EventProgressPopup : public UIElement<> {
public:
    Handle<EventCycleTimerPanel> timer;
    Handle<RadioButtonsGroup> tabs;  // shown once there are rivals
    Handle<LeaderboardTab> leaderboardTab;
    Handle<MilestoneTab> milestonesTab;
    void Describe(Fields& fields) override;

protected:
    void OnShow() override;

private:
    void SelectTab(int index, LeaderboardMoveType animation = LeaderboardMoveType::None);
};

class EventLeaderboardPopup : public UIElement<int> {
public:
    Handle<LeaderboardTab> leaderboardTab;
    void Describe(Fields& fields) override { FIELDS(leaderboardTab); }

protected:
    void OnShow(int eventIndex) override;
};
class EventMilestonePopup : public UIElement<int> {
public:
    Handle<MilestoneRewards> milestoneRewards;
    void Describe(Fields& fields) override { FIELDS(milestoneRewards); }

protected:
    void OnShow(int eventIndex) override;
};

}  // namespace dawn
