#pragma once

#include "engine/base/Enums.h"
#include "engine/reactive/Property.h"
#include "game/numbers/BigNumber.h"

namespace dawn {

class LivingModuleController;
class ModuleController;
class WorkModuleController;

#define STAT_TYPES(X) X(Temperature, 0) X(Food, 1) X(Rest, 2)
NAMED_ENUM(StatType, int32_t, STAT_TYPES)

// How well the survivors of the loaded city are, on the average and from 0 to 1. Whoever looks after them registers as
// this service.
class IAverageNeeds {
public:
    virtual ~IAverageNeeds() = default;
    virtual float AveragePercent(StatType need) const = 0;
};

// How much the survivors of the loaded city hurry: 0 walks, 1 runs. Without this service they run.
class IAgentSpeedMechanic {
public:
    virtual ~IAgentSpeedMechanic() = default;
    virtual float SpeedPercentValue() const = 0;
};

// A need, from 0 to 100, and an amount of it.
struct StatAmount {
    StatType type;
    BigNumber amount;
};

#define WORK_STATUSES(X)                                               \
    X(Working, 0)                                                      \
    X(Pending, 1) /* would work, but something is missing */           \
    X(Protesting, 2) X(Unassigned, 3) X(Heatstroke, 4)
NAMED_ENUM(WorkStatus, int32_t, WORK_STATUSES)

// A survivor, as modules know him.
class IVirodaAgent {
public:
    virtual ~IVirodaAgent() = default;

    virtual Property<dawn::WorkStatus>& WorkStatus() = 0;
    bool Working() { return WorkStatus() == dawn::WorkStatus::Working; }
    // Nobody can work while he has a heatstroke.
    virtual bool CanWork() const = 0;
    // How long he takes for a cycle of so many seconds.
    virtual float ProductionTime(float baseTime) const = 0;

    virtual LivingModuleController* Home() const = 0;
    virtual WorkModuleController* CurrentWork() const = 0;
    virtual void SetWork(WorkModuleController* work) = 0;
    // The module that he went into last; none while he is on his way.
    virtual ModuleController* CurrentModule() const = 0;
    virtual void SetCurrentModule(ModuleController* module) = 0;

    // Adds to a need.
    virtual void AddToStat(StatType type, float amount) = 0;
    // Whether he has had dinner in this phase of the day.
    virtual bool DinnerReceived() const = 0;
    virtual void SetDinnerReceived(bool received) = 0;
};

}  // namespace dawn
