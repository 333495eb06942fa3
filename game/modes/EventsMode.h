#pragma once

#include <vector>

#include "game/modes/Game.h"
#include "game/modes/SceneController.h"
#include "game/resources/EventID.h"
#include "game/resources/ResourceSkin.h"

namespace dawn {

#define EVENT_STATUSES(X) \
    X(None, 0) X(Scheduled, 10) X(ReadyToStart, 20) X(Active, 30) X(WaitingForComplete, 40) X(Finished, 50)
NAMED_ENUM(EventStatus, int32_t, EVENT_STATUSES)

// A timed event as its mode knows it: the main controller of its entity. Those that the player can enter have a city.
class IEventController : public MainController, public ISceneController {
public:
    virtual void SetIndex(int index) = 0;  // the event's place in the list of events
    virtual int Index() const = 0;

    virtual const Property<EventStatus>& Status() const = 0;
    // The time until the next status.
    virtual TimeSpan TimeLeft() const = 0;
    // Enters the status, also one that it has: its timers then run for the time as it is now.
    virtual void ApplyStatus(EventStatus status) = 0;
    // Comes each time that a mode was loaded, after its status was applied.
    virtual void OnStatusApplied() = 0;

    // Loads the event's city.
    virtual Task<> Load() = 0;
    virtual void Unload() = 0;
    virtual StackState SwitchTo() = 0;
    // Comes when the player has arrived in the event's city.
    virtual void OnRelocated() = 0;

    // How its chips look, as long as the player is there or looks at the event.
    virtual const ResourceSkin* ShownChips() const { return nullptr; }
};

// A controller on an event's entity that is a feature of it: its store, its table of rivals, its game of chance. As a
// part of the mode it is told when the event's city comes and goes.
class IEventPart : public IModePart {
public:
    // Comes when the player enters the event for the first time since it was announced.
    virtual void OnEventStarted() {}
    // Comes each time that any mode was loaded.
    virtual void OnStatusApplied() {}
    // Comes when the event is over, and the next one begins anew. Nothing of it is loaded.
    virtual void OnEventFinished() {}
};

// All timed events. Each feature that brings one adds it in a file of its own:
//
//     TimedEvents: { "+TimedEvents": { events: { Ranch: "RanchEvent" } } }
class TimedEvents : public Asset {
public:
    OrderedMap<EventID, AssetId> events;  // blueprints of their controllers
    void Describe(Fields& fields) override { FIELDS(events); }
};
struct EventsSettings : SettingsComponent {
    Handle<TimedEvents> events;
    void Describe(Fields& fields) override { FIELDS(events); }
};

// The player is in the city of a timed event.
class EventsMode : public IGameMode, public IChipsOfEvents {
public:
    static Found<EventsMode> Get() { return ServicesRegistry::Get<EventsMode>(); }

    // All events, each at the place that its index names.
    const std::vector<Handle<IEventController>>& Events() const { return events; }
    IEventController* GetEvent(int index) const;  // none where the game has none
    IEventController* CurrentEvent() const { return currentEvent.Get(); }
    // How screens that are met everywhere dress: 0 for the cities, and one more than its index for an event.
    static int SkinOfPlace();

    // Moves the player there, unless the event is not ready or anything loads.
    void LoadEvent(int index);
    // For developers: moves the player there, whether the event is ready or not.
    void CheatLoadEvent(int index);

    StackState Unload() override;
    StackState Load() override;
    StackState SwitchTo() override;

    // Events go on while the player is elsewhere: a step after the loading of every mode.
    static StackState ApplyEventsState();

    void SetEntity(Entity& e) override;
    const ResourceSkin* ChipsSkin() const override;

protected:
    void PrimeInitialization() override;

private:
    // Brings an event to life. One that lacks something doesn't take place, and waits in the save.
    Task<bool> Begin(Handle<IEventController> event);

    const EventsSettings* settings = nullptr;
    std::vector<Handle<IEventController>> events;
    Handle<IEventController> currentEvent;
    int toLoad = 0;
};

}  // namespace dawn
