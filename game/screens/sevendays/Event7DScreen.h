#pragma once

#include "game/screens/quests/PeriodicQuestScreen.h"
#include "game/screens/store/ChainOfOffersScreens.h"
#include "game/sevendays/Event7D.h"

// The first seven days: what there is to do and to take on each of them.
namespace dawn {

struct DayOfEvent {
    int index = 0;
    bool isOpen = false, isSelected = false, hasSomethingToTake = false;
};
// The player has tapped a day. Its screen receives this.
struct DayOfEventChosen {
    int index = 0;
};
class DayOfEventPanel : public UIElement<DayOfEvent> {
public:
    Handle<Button> button;
    Handle<Label> dayText;
    Handle<SkinSwitcher> stateSwitcher;  // 0 not open yet, 1 open, 2 selected
    Handle<Image> badge;
    void Describe(Fields& fields) override;

protected:
    void OnShow(const DayOfEvent& day) override;
};

class MultiplyRewardQuestPanel : public UIElement<MultiplyRewardQuest> {
public:
    SpriteLoader icon;
    Handle<Label> description, progressValue;
    Handle<ProgressBar> progressBar;
    Handle<RewardLayout> rewardLayout;
    Handle<Button> goButton, claimButton;
    Handle<SkinSwitcher> stateSwitcher;  // 0 to do, 1 to claim, 2 paid, 3 not possible yet
    void Describe(Fields& fields) override;

protected:
    void OnShow(const MultiplyRewardQuest& shown) override;
};

class Event7dPackPanel : public UIElement<PackConfig> {
public:
    Handle<Label> description, progress;
    Handle<RewardLayout> rewardLayout;
    Handle<AnyPricePanel> price;
    Handle<SkinSwitcher> stateSwitcher;  // 0: it can be had, 2: it is taken
    void Describe(Fields& fields) override;

protected:
    void OnShow(PackConfig& pack) override;
};

class Event7DScreen : public UIElement<>,
                      public IHierarchyHandler<DayOfEventChosen>,
                      public IHierarchyHandler<PeriodicQuestClaimed> {
public:
    Handle<TimerText> eventTimeLeftText;
    Handle<PeriodicQuestProgressPanel> progressPanel;
    Handle<RadioButtonsGroup> tabs;  // for quests and packs
    Handle<PanelsLayout<DayOfEventPanel>> days;
    Handle<PanelsLayout<MultiplyRewardQuestPanel>> quests;
    Handle<PanelsLayout<Event7dPackPanel>> packs;
    LocalizableText dayNotOpenText;

    void OnMessage(const DayOfEventChosen& day) override;
    void OnMessage(const PeriodicQuestClaimed&) override { UpdateView(); }
    void Describe(Fields& fields) override;

protected:
    void OnShow() override;

private:
    void UpdateView();
    void NameTabs();
    std::vector<MultiplyRewardQuest> QuestsOfDay() const;
    std::vector<PackConfig*> PacksOfDay() const;

    int selectedTab = 0;  // keeps its value from one showing to the next
    int selectedDay = 0;
};

// The button over the city, as long as the seven days last. The screen opens by itself once a day.
class Event7dPanel : public ScreenButton {
public:
    Handle<TimerText> timerText;
    void Describe(Fields& fields) override;

protected:
    void OnShow() override;
    bool IsOfUse() const override { return Event7DService::Get() && Event7DService::Get()->IsEventRunning(); }
};
struct Event7dIndicator : AttentionIndicator {
    void Follow(Lifetime& showing, Callback<void(bool)> tell) const override;
};

}  // namespace dawn
