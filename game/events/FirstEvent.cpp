/*
 * Drives an event through its statuses, with ApplyStatus as the one place where they change. With
 * None it waits for the trigger, with Scheduled for the travel truck, and with Active it fixes the
 * time window and starts the timer towards WaitingForComplete. SetEntity has to come first, as it
 * fetches the settings that the later steps read. What a status waits for hangs on the lifetime
 * `waiting`, which the next accepted status renews, so no two waits run side by side.
 */
#include "game/events/FirstEvent.h"

#include "framework/entities/EntityRx.h"
#include "framework/localization/Tokens.h"
#include "framework/localization/UnitWords.h"
#include "framework/scenarios/Tutorial.h"
#include "framework/session/IGameCycle.h"
#include "game/city/LeavingCity.h"
#include "game/events/EventMessages.h"
#include "game/modules/Module.h"
#include "game/modules/ModuleMessages.h"
#include "game/truck/TravelTruck.h"

namespace dawn {

// The trigger settings are taken as a reference, while the scenarios may be missing: ApplyStatus
// tests for them before it plays or marks one.
void FirstEventController::SetEntity(Entity& e) {
    BaseEventController::SetEntity(e);
    trigger = &e.Settings<EventTriggerSettings>();
    scenarios = e.GetStaticComponent<EventScenariosSettings>();
}

// Who leaves the city for the next one has had his chance.
Task<bool> FirstEventController::Initialize(CancellationToken cancel) {
    Message::Receive<CenterCompletingMessage>().Subscribe(UntilDisabled(GetEntity()), [this] {
        if (Status() == EventStatus::Finished || Status() == EventStatus::WaitingForComplete) return;
        // An empty start time means that the event was never entered, so there is nothing to wind
        // up and it goes straight to Finished.
        if (instance->startTime == DateTime()) return ApplyStatus(EventStatus::Finished);
        ApplyStatus(EventStatus::WaitingForComplete);
    });
    Message::Receive<LeavingCityMessage>().Subscribe(
        UntilDisabled(GetEntity()), [this](const LeavingCityMessage& message) {
            if (!IsVisible() || !IsActive()) return;
            const LocalizableText text{Status() == EventStatus::Active ? "{fair.staysBehind}" : "{fair.neverSeen}"};
            message.ends.push_back(text.Localize({Tokens::Time(TwoSectionsTime(TimeLeft()))}));
        });
    return BaseEventController::Initialize(std::move(cancel));
}

bool FirstEventController::IsVisible() const {
    return ICenter::Current() && ICenter::Current()->Index() >= Settings().minCenterLevel;
}

// The truck's level counts just in the city of minCenterLevel. With minCenterLevel 3, a truck of
// level 0 locks the event in city 3 but not in city 4. Without a truck it is locked anywhere.
bool FirstEventController::IsLocked() const {
    const auto* truck = CenterTravelTruckController::Current();
    return !truck || (ICenter::Current()->Index() == Settings().minCenterLevel && truck->Level() < TrackTargetLevel);
}

bool FirstEventController::IsVisibleForWidget() const {
    return IsVisible() && Status() != EventStatus::Finished && Status() != EventStatus::None;
}

// The argument is ignored: the window begins now and lasts for the trigger's duration, whatever
// was there before.
void FirstEventController::CalculateNextEventInterval(bool) {
    instance->startTime = TimeSystem::Get().DateTimeNow();
    instance->finishTime = instance->startTime + trigger->duration.ToTimeSpan();
}

// While the event is invisible, the call is dropped and the status stays as it is. Otherwise the
// old timer and subscriptions go before the new status sets up its own.
void FirstEventController::ApplyStatus(EventStatus status) {
    if (!IsVisible()) return;
    PurgeTimer();
    waiting.Renew();
    switch (status) {
        case EventStatus::None: return WaitForTrigger();
        case EventStatus::Scheduled:
            SetStatus(status);
            if (scenarios) Play(scenarios->scenarioForScheduled, scenarios->scenarioForScheduledId);
            return WaitForTruck();
        case EventStatus::ReadyToStart:
            if (scenarios) Play(scenarios->scenarioForReadyToStart, scenarios->scenarioForReadyToStartId);
            return SetStatus(status);
        case EventStatus::Active: {
            // Has to be read before CalculateNextEventInterval fills in the start time. If the
            // saved start is 12:00 and the clock says 10:00, the window is drawn anew from 10:00,
            // but isFirst is false, so the start message isn't published again.
            const bool isFirst = instance->startTime == DateTime();
            if (isFirst || instance->startTime > TimeSystem::Get().DateTimeNow())
                CalculateNextEventInterval(false);  // or the clock was ahead
            if (isFirst) Message::Publish(EventStartTimerMessage{ID()});
            // Who has found it by himself need not be invited.
            if (auto* tutorial = ServicesRegistry::Get<Tutorial>(); isFirst && scenarios && tutorial) {
                Tutorial::MarkOneShotTutorialAsCompleted(
                    tutorial->GetEntity().GetDimension(),
                    std::array{scenarios->scenarioForScheduledId, scenarios->scenarioForReadyToStartId});
            }
            // Uses the dates that were settled above, so it can't move before them.
            StartStatusTimer(ActiveEventStartDate(), ActiveEventFinishDate(), EventStatus::WaitingForComplete);
            StartSendReports();
            return SetStatus(status);
        }
        case EventStatus::WaitingForComplete:
            SetStatus(status);
            StopSendReports();
            return OnWindowClosed();
        case EventStatus::Finished:
            PurgeEntireEvent();
            StopSendReports();
            return SetStatus(status);
    }
    throw ArgumentOutOfRange("status");
}

// An unset scenario is passed over quietly, so designers may fill in one of the two and leave the
// other empty.
void FirstEventController::Play(const AssetId& scenario, AuxiliaryTutorialType id) {
    if (scenario && !ServicesRegistry::Get<IGameCycle>()->SkipScenarios()) PlayScenario(scenario, id);
}

void EventScenariosSettings::Describe(Fields& fields) {
    FIELDS(scenarioForScheduled, scenarioForScheduledId, scenarioForReadyToStart, scenarioForReadyToStartId);
}

void FirstEventController::WaitForTrigger() {
    trigger->triggers.Trigger().Subscribe(waiting, [this] {
        if (Status() == EventStatus::None) ApplyStatus(EventStatus::Scheduled);
    });
}

// What is already fulfilled is looked at first and moves the event on at once; otherwise the
// truck's level is watched until it reaches TrackTargetLevel. Without a truck nothing is
// subscribed, and the status remains Scheduled.
void FirstEventController::WaitForTruck() {
    if (!IsLocked() && EventsCompleted() < 1) return ApplyStatus(EventStatus::ReadyToStart);
    const auto* truck = CenterTravelTruckController::Current();
    if (!truck) return;
    truck->Level().Changes().Subscribe(waiting, [this](int level) {
        if (level >= TrackTargetLevel && Status() == EventStatus::Scheduled) ApplyStatus(EventStatus::ReadyToStart);
    });
}

}  // namespace dawn
