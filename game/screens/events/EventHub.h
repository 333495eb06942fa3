#pragma once

#include "game/quests/QuestHelper.h"
#include "game/screens/events/EventInfoScreen.h"
#include "game/ui/TimedToken.h"

// The events that are on or will be: as buttons over the city, and as a screen.
namespace dawn {

// Knows which events players are shown: those that are on first, then the one with the least time left.
struct EventsAggregator {
    static std::vector<BaseEventController*> GetEnabledOrderedEvents();
    // Leaves out the events that can't be entered now.
    static std::vector<BaseEventController*> GetEnabledOrderedEventsWidgets();
    // Calls back whenever the status of any event changes, or something can be taken there.
    static void Follow(Lifetime& life, Callback<void()> onAnyEventChange);
};

// Opens the event's screen, or says why it doesn't.
void OpenEvent(BaseEventController& event);

// Shows only the time, as its button has no room for more.
class EventTokenTimer : public EventCycleTimerPanel {};

class EventGameView : public UIElement<BaseEventController> {
public:
    SpriteLoader picture;
    Handle<Button> button;
    Handle<SceneObject> alertIndicator;
    Handle<EventTokenTimer> cycleTimerPanel;
    Handle<SkinSwitcher> eventStyle;  // by the event's number
    void Describe(Fields& fields) override;

protected:
    void OnShow(BaseEventController& event) override;

private:
    Lifetime beating;
};

// The events' place over a regular city. It also opens the screen of an event whose rewards wait.
class GameEventHubViewPanel : public UIElement<>, public ITimedToken {
public:
    Handle<PanelsLayout<EventGameView>> events;
    Handle<Button> hubButton;
    // The time of the event that ends first. One that the player has not tried yet comes before all else.
    std::optional<TimeSpan> TimeLeft() const override;
    void Describe(Fields& fields) override;

protected:
    void OnShow() override;

private:
    void UpdateView();
    void OfferRewards();
};

class EventHubElemPanel : public UIElement<BaseEventController> {
public:
    Handle<Label> eventName, aboutText;
    SpriteLoader picture, icon;
    Handle<SkinSwitcher> eventActionSkin;  // 0: locked, 1: not on yet, 2: on
    Handle<SkinSwitcher> eventStyle;       // by the event's number
    Handle<EventCycleTimerPanel> cycleTimerPanel;
    Handle<SceneObject> alertIndicator;
    Handle<Button> eventActionButton;
    void Describe(Fields& fields) override;

protected:
    void OnShow(BaseEventController& event) override;
};

class EventsHubScreen : public UIElement<>, public IQuestHelper {
public:
    Handle<PanelsLayout<EventHubElemPanel>> eventsLayout;
    void ShowHelper(QuestContext context) override;
    void Describe(Fields& fields) override;

protected:
    void OnShow() override;
};

}  // namespace dawn
