/*
 * Turns the city's clock into calls to the schedule handler, with one active phase at most.
 * Activate books the start and finish of each phase and joins the one already running.
 */
#include "game/survivors/Schedule.h"

#include "engine/base/Fields.h"
#include "framework/clock/IntradayTimeController.h"

namespace dawn {

void ScheduleSettings::PhaseInfo::Describe(Fields& fields) {
    TimeRangeInfo::Describe(fields);
    FIELDS(phaseType);
}

void ScheduleSettings::Describe(Fields& fields) { FIELD(phases, AtLeast(1)); }

const ScheduleSettings::PhaseInfo* ScheduleSettings::FindActivePhase(IntradayTime time) const {
    for (const PhaseInfo& phase : phases) {
        if (phase.IsValidTime(time)) return &phase;
    }
    return nullptr;
}

const ScheduleSettings::PhaseInfo* ScheduleController::FindPhaseForTime(const IntradayTimeController& clock) const {
    const TimeSpan time = clock.CenterTimeOfDay();
    return settings.FindActivePhase({time.Hours(), time.Minutes()});
}

void ScheduleController::Activate(IntradayTimeController& clock) {
    active.Renew();
    ServicesRegistry::Register<ScheduleController>(active, *this);
    for (const PhaseInfo& phase : settings.phases) {
        // The callbacks keep references into settings.phases, so that list must not change while
        // the schedule is active.
        clock.Schedule(active, phase.startTime, [this, &phase] { StartPhase(phase); });
        clock.Schedule(active, phase.finishTime, [this, &phase] { FinishPhase(phase); });
    }
    if (const PhaseInfo* phase = FindPhaseForTime(clock)) StartPhase(*phase);
}

void ScheduleController::Deactivate() {
    // Drops the bookings and the registration together; the handler gets no OnPhaseFinished.
    active.Renew();
    activePhase = nullptr;
}

void ScheduleController::StartPhase(const PhaseInfo& phase) {
    if (activePhase) FinishPhase(*activePhase.Get());
    activePhase = &phase;
    scheduleHandler.OnPhaseStarted(phase.phaseType);
}

void ScheduleController::FinishPhase(const PhaseInfo& phase) {
    // If one phase ends at 12:00 as the next starts, and the start comes first, StartPhase has
    // already finished the old one. Its own finish then stops here.
    if (activePhase != &phase) return;
    scheduleHandler.OnPhaseFinished(phase.phaseType);
    activePhase = nullptr;
}

}  // namespace dawn
