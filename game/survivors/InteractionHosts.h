#pragma once

#include "engine/content/Asset.h"
#include "framework/movement/Interactions.h"
#include "framework/presentation/Effects.h"
#include "game/modules/IVirodaAgent.h"
#include "game/modules/ModuleBehaviour.h"

// The equipment that survivors use: workstations, beds and tables. Each stands beside an InteractionRoot, made if there
// is none, on the object of a ModuleObjectBehaviour; when that first appears, it offers itself to the module.
namespace dawn {

class CanteenModuleController;
class LivingModuleController;
class WorkModuleController;
class WorkstationSlot;

class InteractionHost : public Behaviour,
                        public IInteractable,
                        public IInteractionHandler,
                        public IModuleObjectHandler {
public:
    InteractionRoot& Root();
    bool IsInteractionAvailable(IAgent& agent, int index = -1) override {
        return Root().IsInteractionAvailable(agent, index);
    }
    StackState Interact(IAgent& agent, float seconds, int index = -1) override {
        return Root().Interact(agent, seconds, index);
    }
    void ForceFree(int index = -1) override { Root().ForceFree(index); }

    void OnStarted(IAgent&, InteractionInfo&) override {}
    void OnCompleted(IAgent&, InteractionInfo&) override {}
    void OnInterrupted(IAgent&, InteractionInfo&) override {}

protected:
    void OnWake() override { Root().AddHandler(*this); }

private:
    Handle<InteractionRoot> root;
};

// The input of a cycle is paid for when somebody asks whether he can work here. When he is interrupted, the next one
// goes on where he stopped, and pays nothing.
class WorkstationInteractionHost : public InteractionHost {
public:
    ComponentSource<Item> harvest;  // what the food module's workers carry away

    // How much of the cycle is done, from 0 to 1.
    float Progress() const;
    WorkstationSlot* Slot() const { return slot.get(); }

    void OnInitialized(ModuleController& initialized) override;
    bool IsInteractionAvailable(IAgent& agent, int index = -1) override;
    StackState Interact(IAgent& agent, float seconds, int index = -1) override;

    void OnStarted(IAgent& agent, InteractionInfo& info) override;
    void OnCompleted(IAgent& agent, InteractionInfo& info) override;
    void OnInterrupted(IAgent& agent, InteractionInfo& info) override;
    void Describe(Fields& fields) override { FIELDS(harvest); }

protected:
    virtual float MinInteractionTime() const { return 0; }
    Handle<WorkModuleController> module;
    float interactionTime = 1;

private:
    void ShowProduction();

    std::shared_ptr<WorkstationSlot> slot;
    float progressBefore = 0;       // how much those who were interrupted have done
    std::optional<double> started;  // in game time
    CanvasEffectInstance effect;
    bool showsAlways = false;
};

// How a vehicle leaves and comes back.
class ModuleObjectTransportConfig : public Asset {
public:
    struct TransportInteractionInfo {
        int centerIndex = 0;  // counts from this city on
        std::string startAnimation = "Start", finishAnimation = "Finish";
        float startInteractionTime = 2, finishInteractionTime = 2;
        void Describe(Fields& fields);
    };
    std::vector<TransportInteractionInfo> settings, eventSettings;

    // The settings that count in the loaded city.
    TransportInteractionInfo GetSettings() const;
    void Describe(Fields& fields) override;
};

// A place for a worker who rides. A ride that was interrupted is lost.
class TransportInteractionHost : public WorkstationInteractionHost {
public:
    Handle<Animator> transportAnimator;
    std::string idleAnimation = "Idle";
    Handle<SceneObject> transportSeat;
    Handle<ModuleObjectTransportConfig> interactionConfig;

    void OnInitialized(ModuleController& initialized) override;
    void OnStarted(IAgent& agent, InteractionInfo& info) override;
    void OnCompleted(IAgent& agent, InteractionInfo& info) override;
    void OnInterrupted(IAgent& agent, InteractionInfo& info) override;
    void Describe(Fields& fields) override;

protected:
    float MinInteractionTime() const override;

private:
    void Dismount(IAgent& agent);
    ModuleObjectTransportConfig::TransportInteractionInfo ride;
    Lifetime riding;
};

// A place that meets needs when a survivor has used it to the end.
class NeedsInteractionHost : public InteractionHost {
public:
    void OnStarted(IAgent& agent, InteractionInfo& info) override;
    void OnCompleted(IAgent& agent, InteractionInfo& info) override;
    void OnInterrupted(IAgent&, InteractionInfo&) override { changeEffects.clear(); }

protected:
    virtual std::vector<StatAmount> Needs() const = 0;
    virtual float InteractionTime() const = 0;
    virtual bool IsUsable(IAgent& agent) const { return true; }
    virtual void ShowReceived(IAgent& agent, const std::vector<StatAmount>& amounts) {}

private:
    std::vector<CanvasEffectInstance> changeEffects;
};

class BedInteractionHost : public NeedsInteractionHost {
public:
    void OnInitialized(ModuleController& initialized) override;
    // Lets somebody who is ill lie until he is cured, without rest. He gets the first place if all are taken.
    StackState HeatstrokeInteraction(IAgent& agent, int32_t layAnimation);

protected:
    std::vector<StatAmount> Needs() const override;
    float InteractionTime() const override;
    bool IsUsable(IAgent& agent) const override;

private:
    Handle<LivingModuleController> module;
};

class TableInteractionHost : public NeedsInteractionHost {
public:
    ComponentSource<Item> trayItem;

    void OnInitialized(ModuleController& initialized) override;
    // Lets the survivor carry the tray to his seat first.
    StackState Interact(IAgent& agent, float seconds, int index = -1) override;
    void OnInterrupted(IAgent& agent, InteractionInfo& info) override;
    void Describe(Fields& fields) override { FIELDS(trayItem); }

protected:
    std::vector<StatAmount> Needs() const override;
    float InteractionTime() const override;
    void ShowReceived(IAgent& agent, const std::vector<StatAmount>& amounts) override;

private:
    Handle<CanteenModuleController> module;
};

// A spot for those who have nothing to do.
class DecorInteractionHost : public Behaviour, public IModuleObjectHandler {
public:
    float time = 10;
    void OnInitialized(ModuleController& module) override;
    void Describe(Fields& fields) override;
};

}  // namespace dawn
