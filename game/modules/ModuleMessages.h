#pragma once

#include "game/analytics/AnalyticsMessages.h"
#include "game/modules/Module.h"

// What modules tell the rest of the game.
namespace dawn {

// A construction is paid for, and has begun.
struct ModuleStartConstructionMessage {
    ModuleController* Module;
};
// The module has its new level.
struct ConstructionFinishedMessage {
    ModuleController* Constructable;
};
// The first level of a module.
struct ModuleBuiltMessage {
    ModuleController* module;
};
// A property has reached the end of a tier.
struct ModuleFacilityUpgradedMessage {
    ModuleController* Module;
};

// ---- for analytics ----

class ModuleAnalyticMessage : public IEverywhereAnalyticsMessage {
public:
    explicit ModuleAnalyticMessage(const ModuleController& module) : module(&module) {}
    const ModuleController* const module;

protected:
    void AddIndex(EventParameters& parameters) const;
};

class ModuleCreateOrUpgradeAnalyticMessage : public ModuleAnalyticMessage {
public:
    ModuleCreateOrUpgradeAnalyticMessage(const ModuleController& module, bool isFinished, bool isBuild)
        : ModuleAnalyticMessage(module), IsFinished(isFinished), IsBuild(isBuild) {}
    std::string Id() const override { return "module_create"; }
    void FillInParameters(EventParameters& parameters) const override;
    const bool IsFinished, IsBuild;
};

class ModuleSpeedUpAnalyticMessage : public ModuleAnalyticMessage {
public:
    ModuleSpeedUpAnalyticMessage(const ModuleController& module, int leftMinutes, bool isTicket)
        : ModuleAnalyticMessage(module), LeftMinutes(leftMinutes), IsTicket(isTicket) {}
    std::string Id() const override { return "module_instant_create"; }
    void FillInParameters(EventParameters& parameters) const override;
    const int LeftMinutes;
    const bool IsTicket;
};

class ModuleFacilityUpgradeAnalyticMessage : public ModuleAnalyticMessage {
public:
    using ModuleAnalyticMessage::ModuleAnalyticMessage;
    std::string Id() const override { return "module_upgrade"; }
    void FillInParameters(EventParameters& parameters) const override;
};

}  // namespace dawn
