#pragma once

#include "game/events/BaseEventController.h"
#include "game/offers/OfferTriggers.h"

namespace dawn {

#define FIRST_EVENT_TUTORIALS(X) X(Ranch_First_Scheduled, 253) X(Ranch_First_ReadyToStart, 254)
MORE_NAMES(AuxiliaryTutorialType, Tutorials, FIRST_EVENT_TUTORIALS)

// What the first event waits for, and how long it lasts.
struct EventTriggerSettings : SettingsComponent {
    ComplexTrigger triggers;
    TimeInterval duration{2};
    void Describe(Fields& fields) override { FIELDS(triggers, duration); }
};

// The scenarios that tell the player of the first event.
struct EventScenariosSettings : SettingsComponent {
    AssetId scenarioForScheduled, scenarioForReadyToStart;
    AuxiliaryTutorialType scenarioForScheduledId = Tutorials::Ranch_First_Scheduled;
    AuxiliaryTutorialType scenarioForReadyToStartId = Tutorials::Ranch_First_ReadyToStart;
    void Describe(Fields& fields) override;
};

// The event by which players get to know events. It comes when they are ready for it, its time begins when they first
// enter it, and it never comes back.
class FirstEventController : public BaseEventController {
public:
    static constexpr int TrackTargetLevel = 1;  // the travel truck's level that the event waits for

    EventID ID() const override { return EventID::First; }
    void ApplyStatus(EventStatus status) override;
    bool IsVisible() const override;
    bool IsLocked() const override;
    bool IsVisibleForWidget() const override;

    void SetEntity(Entity& e) override;
    Task<bool> Initialize(CancellationToken cancel = {}) override;

protected:
    void CalculateNextEventInterval(bool skipActiveEvent) override;

private:
    void WaitForTrigger();
    void WaitForTruck();
    static void Play(const AssetId& scenario, AuxiliaryTutorialType id);
    const EventTriggerSettings* trigger = nullptr;
    const EventScenariosSettings* scenarios = nullptr;
    Lifetime waiting;
};

}  // namespace dawn
