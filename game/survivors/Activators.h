#pragma once

#include "engine/content/AssetReference.h"
#include "framework/entities/EntityController.h"

namespace dawn {

class CommonAgentController;
class HangAroundBehaviour;
class ModuleController;

// Figures that belong to a place and hang around there: a camel, a guard, the hero who manages the module. An activator
// stands beside a ModuleBehaviour. Nobody saves its figure.
//
//     Generator: { with: [{ class: "ModuleBehaviour", ... }, { class: "CommonAgentActivator", agentConfig: "Camel" }] }
class AgentActivator : public EntityBehaviour {
public:
    AssetId agentConfig;  // the figure's blueprint
    bool outdoors = true;
    Handle<HangAroundBehaviour> hangAroundBehaviour;  // the module's own, unless another is set

    CommonAgentController* Agent() const { return agent.Get(); }
    // The figure stands still while it is not activated.
    void ToggleAgentActivation(bool activate);

    Task<bool> Initialize(CancellationToken cancel) override;
    void Disable() override { Deactivate(); }
    void Describe(Fields& fields) override;

protected:
    // The figure comes when this is true for the first time, and stays until the city is left.
    virtual Stream<bool> ActivityStatus() = 0;
    virtual void OnAgentActivated(CommonAgentController& figure) {}
    void OnDestroy() override { Deactivate(); }

private:
    HangAroundBehaviour& Places();
    Task<> Activate(CancellationToken whileEnabled);
    void Deactivate();

    Handle<CommonAgentController> agent;
    bool isActive = false, hangsAround = true;
    Lifetime enabled;
};

class CommonAgentActivator : public AgentActivator {
    Stream<bool> ActivityStatus() override { return Stream<bool>::Of(true); }
};

// The hero appears once the player has him and the module is built.
class ModuleManagerActivator : public AgentActivator {
public:
    // For a module with a hero whose scene names no place for him: he hangs around near it.
    static void AddWhereMissing(ModuleController& module);

private:
    Stream<bool> ActivityStatus() override;
    void OnAgentActivated(CommonAgentController& figure) override;
};

}  // namespace dawn
