#pragma once

#include "game/modules/Module.h"

namespace dawn {

struct ConstructionControllerSettings : SettingsComponent {
    int maxConstructions = 2;        // builders, without what subscriptions add
    float speedUpPerMinuteCost = 2;  // in gems
    int ticketTimeInMinutesSmall = 3, ticketTimeInMinutesMedium = 5, ticketTimeInMinutesBig = 10;

    int TicketTimeInMinutes(Currency ticketCurrency) const;
    void Describe(Fields& fields) override;
};

// Knows the builders that the player has bought for a while.
class IAdditionalBuilders {
public:
    virtual ~IAdditionalBuilders() = default;
    virtual int AdditionalBuilders() const = 0;
};

// The modules under construction. Each has a builder and a timer on server time, which goes on while the game is
// closed; the module keeps the timer, and hands itself in again when its city is loaded.
class ConstructionController : public EntityController {
public:
    static ConstructionController& Get() { return *ServicesRegistry::Get<ConstructionController>(); }
    void SetEntity(Entity& e) override;
    void Disable() override { life.End(); }

    int MaxConstructions() const;
    const std::vector<Handle<ModuleController>>& ModulesConstructing() const { return modulesConstructing; }
    bool CanStartConstruction() const { return static_cast<int>(modulesConstructing.size()) < MaxConstructions(); }

    // Callers have asked whether the module can be built, and have paid.
    void StartConstruction(ModuleController& module);
    SingleCurrencyInstance SpeedUpCost(const ModuleController& construction) const;
    void SpeedUp(ModuleController& module) { OnConstructionFinished(module); }
    int TicketTimeInMinutes(Currency ticketCurrency) const { return settings->TicketTimeInMinutes(ticketCurrency); }
    void FastForward(ModuleController& construction, TimeSpan span);
    // Takes the seconds off the time that is left. A construction that is over thereby ends inside the call.
    void FastForwardSeconds(ModuleController& module, int seconds);
    // Gives the module its first level, at once and for nothing.
    void ConstructForce(ModuleController& module);

    void Load(ModuleController& module);
    void Unload(ModuleController& module);

private:
    void OnConstructionFinished(ModuleController& module);
    void Forget(ModuleController& module);

    const ConstructionControllerSettings* settings = nullptr;
    std::vector<Handle<ModuleController>> modulesConstructing;
    Lifetime life;
};

}  // namespace dawn
