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
// Tells the screen when it is tapped.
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
    Handle<SkinSwitcher> stateSwitcher;  // 0 to have, 2 taken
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
    Handle<RadioButtonsGroup> tabs;  // quests, packs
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

    int selectedTab = 0;  // stays from one showing to the next
    int selectedDay = 0;
};

// Over the city, as long as they last. The screen opens by itself once a day.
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
