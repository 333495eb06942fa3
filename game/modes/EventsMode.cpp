/*
 * Brings the timed events to life and moves the player into the city of one of them.
 * PrimeInitialization() creates a controller for each event that has a blueprint, then begins
 * them. LoadEvent() checks the status and asks for a relocation, in which toLoad is set; Load()
 * and SwitchTo() go by toLoad, so it must name an existing event by then. currentEvent is set by
 * the first step of Load() and cleared while unloading.
 */
#include "game/modes/EventsMode.h"

#include <algorithm>

#include "engine/base/Errors.h"
#include "engine/text/Format.h"
#include "framework/core/MessageService.h"
#include "framework/core/TypeAlias.h"
#include "framework/entities/EntityRx.h"
#include "framework/entities/EntityStates.h"
#include "game/loading/LoadingScreen.h"

namespace dawn {

void EventsMode::SetEntity(Entity& e) {
    IGameMode::SetEntity(e);
    settings = e.GetStaticComponent<EventsSettings>();
    ServicesRegistry::Register(UntilDisabled(e), *this);
    ServicesRegistry::Register<IChipsOfEvents>(UntilDisabled(e), *this);
}

const ResourceSkin* EventsMode::ChipsSkin() const {
    for (const auto& event : events) {
        // The first event in the list that shows chips decides.
        if (const ResourceSkin* chips = event ? event->ShownChips() : nullptr) return chips;
    }
    return nullptr;
}

void EventsMode::PrimeInitialization() {
    CreateController(TypeNamed("ConstructionController"));
    // Without settings or a list of events the map is empty, and the mode starts with no events.
    auto blueprints = settings && settings->events ? settings->events->events : OrderedMap<EventID, AssetId>();
    for (const EnumName& id : EnumNamesOf(EventID())) {
        const AssetId* blueprint = blueprints.Find(static_cast<EventID>(id.value));
        if (!blueprint) continue;
        try {
            auto& event = GetOrCreate<IEventController>(GetEntity().GetDimension(), *blueprint);
            // The index is the number of the EventID, not the position in the vector. Events
            // without a blueprint leave gaps, which is why GetEvent() searches.
            event.SetIndex(static_cast<int>(id.value));
            events.push_back(&event);
        } catch (const UnusableBlueprint&) {}  // the other events take place
    }
    // Events look at each other, so all of them are there before the first one begins.
    for (const Handle<IEventController>& event : std::vector(events)) initializing.push_back(Begin(event));
    CreateController(TypeNamed("InAppsController"));
}

Task<bool> EventsMode::Begin(Handle<IEventController> event) {
    try {
        co_return co_await event->Initialize();
    } catch (const UnusableBlueprint&) {
        // This changes the list while events are begun, so PrimeInitialization() walks over a copy
        // of it.
        std::erase(events, event);
        event->Disable();
    }
    // An event that was dropped answers true as well, so its failure goes no further. Other
    // exceptions are passed on.
    co_return true;
}

int EventsMode::SkinOfPlace() {
    const IEventController* event = Get() ? Get()->CurrentEvent() : nullptr;
    return event ? event->Index() + 1 : 0;
}
IEventController* EventsMode::GetEvent(int index) const {
    const auto found =
        std::ranges::find_if(events, [index](const auto& event) { return event && event->Index() == index; });
    return found == events.end() ? nullptr : found->Get();
}

void EventsMode::LoadEvent(int index) {
    if (currentEvent && currentEvent->Index() == index) return;
    IEventController* event = GetEvent(index);
    // An event that is only scheduled, waits for completion or is finished can't be entered.
    if (!event || (event->Status() != EventStatus::ReadyToStart && event->Status() != EventStatus::Active)) return;
    // toLoad is set in the callback and not here, so it keeps its value as long as Relocate()
    // doesn't run that.
    Game::Relocate(*this, [this, index] { toLoad = index; }, [event] { event->OnRelocated(); });
}

void EventsMode::CheatLoadEvent(int index) {
    IEventController* event = GetEvent(index);
    if (!event) throw ArgumentOutOfRange(Format("event {0}", index));
    // Any other status is forced to ReadyToStart, since LoadEvent() would turn most of them away.
    // An active event goes on as it is.
    if (event->Status() != EventStatus::Active) event->ApplyStatus(EventStatus::ReadyToStart);
    LoadEvent(index);
}

StackState EventsMode::Load() {
    // Looked up once, when the stack is built, and shared by the steps below. The event becomes
    // Active only after its city has loaded.
    IEventController* event = GetEvent(toLoad);
    const DimensionName dimension = EventDimension(toLoad);
    BeforeLoad();
    return StackStates{
        [this, event] { currentEvent = event; },
        LoadSceneState(*event),
        SetLoadingState(LoadingStates::SceneLoaded),
        std::make_shared<SetCurrentDimension>(dimension),
        [event] { return event->Load(); },
        [event] { event->ApplyStatus(EventStatus::Active); },
        Game::LoadTutorialState(dimension),
        [this] {
            // Loaded before the message goes out, so that its listeners find the part in place.
            LoadPart(TypeNamed("InAppsController"));
            Message::Publish(LoadGameModeMessage{this, toLoad});
        },
    };
}

StackState EventsMode::Unload() {
    // Held in a local, because a step below clears currentEvent while later ones still need the
    // event.
    IEventController* event = currentEvent.Get();
    if (!event) return StackStates{};
    AfterUnload();
    return Game::InAnyCase({
        SetLoadingState(LoadingStates::JustStarted, true, true),
        [this] {
            UnloadPart(TypeNamed("InAppsController"));
            currentEvent = nullptr;
        },
        Game::UnloadTutorialState(EventDimension(event->Index())),
        [event] { event->Unload(); },
        std::make_shared<SetCurrentDimension>(DimensionName::General),
        UnloadSceneState(*event),
        [this] { Message::Publish(UnloadGameModeMessage{this, toLoad}); },
    });
}

StackState EventsMode::SwitchTo() { return GetEvent(toLoad)->SwitchTo(); }

StackState EventsMode::ApplyEventsState() {
    return [] {
        // Asked when the step runs, not when the stack is built. Without this mode there is
        // nothing to do.
        if (!Get()) return;
        for (const Handle<IEventController>& event : std::vector(Get()->events)) {
            // Entering the same status again sets the timers by the present time. Each event is
            // told at once, before the next one in the list has had its turn.
            event->ApplyStatus(event->Status());
            event->OnStatusApplied();
        }
    };
}

}  // namespace dawn
