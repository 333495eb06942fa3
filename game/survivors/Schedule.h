#pragma once

#include <vector>

#include "engine/reactive/Property.h"
#include "framework/core/ServicesRegistry.h"
#include "framework/entities/Component.h"
#include "framework/time/IntradayTime.h"

namespace dawn {

class IntradayTimeController;

#define PHASE_TYPES(X) X(Work, 0) X(Dinner_1st, 1) X(Dinner_2nd, 2) X(Sleep, 3)
NAMED_ENUM(PhaseType, int32_t, PHASE_TYPES)

// How the survivors of a city spend their day. The phases cover all of it; where two do, the first counts.
struct ScheduleSettings : SettingsComponent {
    struct PhaseInfo : TimeRangeInfo {
        PhaseType phaseType = PhaseType::Work;
        void Describe(Fields& fields);
    };
    std::vector<PhaseInfo> phases;

    // Gives none where no phase covers that time.
    const PhaseInfo* FindActivePhase(IntradayTime time) const;
    void Describe(Fields& fields) override;
};

class IScheduleHandler {
public:
    virtual ~IScheduleHandler() = default;
    virtual void OnPhaseStarted(PhaseType type) = 0;
    virtual void OnPhaseFinished(PhaseType type) = 0;
};

// Starts and finishes the phases by the city's clock.
class ScheduleController {
public:
    using PhaseInfo = ScheduleSettings::PhaseInfo;

    ScheduleController(IScheduleHandler& handler, const ScheduleSettings& settings)
        : scheduleHandler(handler), settings(settings) {}
    // The schedule of the loaded city.
    static ScheduleController* Current() { return ServicesRegistry::Get<ScheduleController>(); }

    const std::vector<PhaseInfo>& Phases() const { return settings.phases; }
    // There is none between two phases.
    const Property<const PhaseInfo*>& ActivePhase() const { return activePhase; }
    const PhaseInfo* FindPhaseForTime(const IntradayTimeController& clock) const;

    // Starts at once the phase that runs by then.
    void Activate(IntradayTimeController& clock);
    void Deactivate();

private:
    void StartPhase(const PhaseInfo& phase);
    void FinishPhase(const PhaseInfo& phase);

    IScheduleHandler& scheduleHandler;
    const ScheduleSettings& settings;
    Property<const PhaseInfo*> activePhase;
    Lifetime active;
};

}  // namespace dawn
