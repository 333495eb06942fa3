#pragma once

#include "framework/core/HierarchyMessage.h"
#include "framework/ui/buttons/RadioButtons.h"
#include "framework/ui/values/TimerText.h"
#include "game/dailyquests/PeriodicQuests.h"
#include "game/quests/QuestHelper.h"
#include "game/screens/city/GameView.h"
#include "game/screens/rewards/RewardPanel.h"

// Quests of the day and of the week, and the boxes that their coins open.
namespace dawn {

// The button over the city. It counts what waits to be claimed, and boxes to open.
class DailyTasksPanel : public QuestsButton {
public:
    int AwaitingForClaim() const override;
    bool Lists(const QuestCompletedAnalyticMessage& quest) const override { return !QuestsButton::Lists(quest); }

protected:
    void OnShow() override;
    // False during the first seven days, which have quests enough.
    bool IsOfUse() const override;
};

class PeriodicQuestPanel : public UIElement<Quest> {
public:
    SpriteLoader icon;
    Handle<Label> description, progressValue;
    Handle<ProgressBar> progressBar;
    Handle<RewardPanel> rewardPanel;
    Handle<Button> goButton, claimButton;
    Handle<SkinSwitcher> skin;  // 0 to do, 1 to claim, 2 paid, 3 not possible yet

    void Describe(Fields& fields) override;

protected:
    void OnShow(Quest& quest) override;
};
// A quest was claimed. Its list receives this.
struct PeriodicQuestClaimed {};

// Shows a box, and the coins from the one before it to this one.
struct QuestBox {
    std::shared_ptr<PeriodicQuestsRewardsModel> reward;
    Currency currency = Currency::DailyQuestsCoin;
    int coinsBefore = 0;
};
class PeriodicQuestsRewardPanel : public UIElement<QuestBox> {
public:
    Handle<RadialProgressBar> progressBar;
    Handle<Label> requiredText;
    Handle<Button> button;
    Handle<SkinSwitcher> skin;  // 0 closed, 1 to open, 2 empty

    void Describe(Fields& fields) override;

protected:
    void OnShow(const QuestBox& box) override;
};
// Shows how many coins there are.
class QuestCoinsPanel : public CurrencyInfoPanel {};
// Shows a row of boxes, for everything that has such ones.
class PeriodicQuestProgressPanel : public UIElement<IPeriodicQuestsService> {
public:
    Handle<QuestCoinsPanel> coins;
    Handle<PanelsLayout<PeriodicQuestsRewardPanel>> rewardsLayout;

    void Describe(Fields& fields) override;

protected:
    void OnShow(IPeriodicQuestsService& service) override;
};
class PeriodicQuestRewardBubble : public UIElement<PeriodicQuestsRewardsModel> {
public:
    Handle<RewardLayout> content;
    Handle<Label> claimedText;  // shown once the box is empty
    void Describe(Fields& fields) override { FIELDS(content, claimedText); }

protected:
    void OnShow(PeriodicQuestsRewardsModel& reward) override;
};

class PeriodicQuestsPanel : public UIElement<PeriodicQuestsService>, public IHierarchyHandler<PeriodicQuestClaimed> {
public:
    Handle<TimerText> timer;
    Handle<PeriodicQuestProgressPanel> progressPanel;
    Handle<PanelsLayout<PeriodicQuestPanel>> questsLayout;

    void OnMessage(const PeriodicQuestClaimed&) override;
    void Describe(Fields& fields) override;

protected:
    void OnShow(PeriodicQuestsService& service) override;

private:
    void ShowQuests();
};

// The screen of these quests. The number of a tab to open may come with it.
class PeriodicQuestScreen : public UIElement<>, public IQuestHelper {
public:
    Handle<RadioButtonsGroup> tabs;  // for the day and the week
    Handle<PeriodicQuestsPanel> questsPanel;

    void ShowHelper(QuestContext context) override;
    void Describe(Fields& fields) override;

protected:
    void OnShow() override;

private:
    void ShowTab(int tab);
    void NameTabs();
};

}  // namespace dawn
