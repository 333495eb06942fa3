#pragma once

#include "framework/entities/EntityController.h"
#include "framework/movement/Brain.h"
#include "framework/presentation/Effects.h"
#include "game/modules/IVirodaAgent.h"
#include "game/survivors/AgentSkins.h"
#include "game/survivors/Needs.h"

namespace dawn {

enum class FigureTool : int32_t;
class AgentHeatstrokeController;
class AgentHydrationController;

// These speeds are in metres a second.
struct MovementSettings : SettingsComponent {
    float moveSpeed = 2, runSpeed = 4;
    void Describe(Fields& fields) override;
};

// A survivor. What he does is up to his brain: see PhaseTasks.h.
class VirodaAgentController : public MainController, public IVirodaAgent, public IAgent {
public:
    // Any agent with a survivor's brain is a survivor.
    static VirodaAgentController& Of(IAgent& agent) { return static_cast<VirodaAgentController&>(agent); }
    static VirodaAgentController& Of(IVirodaAgent& agent) { return static_cast<VirodaAgentController&>(agent); }

    // ---- where he belongs ----

    LivingModuleController* Home() const override { return home.Get(); }
    void SetHome(LivingModuleController* newHome);
    WorkModuleController* CurrentWork() const override { return currentWork.Get(); }
    // He goes to his new work, or to rest, at once, unless what he does must be finished first.
    void SetWork(WorkModuleController* work) override;
    ModuleController* CurrentModule() const override { return currentModule.Get(); }
    void SetCurrentModule(ModuleController* module) override;

    // ---- how he is ----

    Property<dawn::WorkStatus>& WorkStatus() override { return workStatus; }
    bool CanWork() const override;
    float ProductionTime(float baseTime) const override;
    AgentStatus::StatInfo& Stat(StatType type) const { return status->GetStat(type); }
    const OrderedMap<StatType, std::shared_ptr<AgentStatus::StatInfo>>& Stats() const { return status->Stats(); }
    void AddToStat(StatType type, float amount) override { Stat(type).Update(amount); }
    int Complaints() const;
    bool DinnerReceived() const override { return dinnerReceived; }
    void SetDinnerReceived(bool received) override { dinnerReceived = received; }
    const Property<bool>& IsTired() const { return isTired; }
    // Changes how tired he is. Below 0 he is fresh again.
    void ToggleTired(float value);
    AgentHeatstrokeController& Heatstroke() const { return *heatstroke; }
    AgentHydrationController& Hydration() const { return *hydration; }

    // ---- his figure ----

    SceneObject* GameObject() const override { return MainController::GameObject(); }
    dawn::Brain& Brain() override { return brain; }
    float WalkSpeed() const override { return movementSettings->moveSpeed; }
    float RunSpeed() const override;
    int SkinId() const { return skinStatus->id; }
    // He keeps this name for good.
    std::string Name() const;
    // He holds it in both hands until he is told otherwise.
    void Carry(FigureTool what);
    SpriteSource Portrait() const { return AgentSkinSettings::Current().GetPortrait(SkinId()); }
    // Puts him there at once, without a walk.
    void PlaceAt(Vector3 position, bool outdoors);

    // ---- his end ----

    void OnBeforeFlee();
    void OnBeforeKilled();

    void SetEntity(Entity& e) override;
    void OnAfterCreated() override;
    void OnAfterLoaded() override;
    void Disable() override;

protected:
    void PrimeInitialization() override;

private:
    void ShowHowHeIs();
    void FollowExtraWork();

    const MovementSettings* movementSettings = nullptr;
    AgentStatus* status = nullptr;
    AgentSkinStatus* skinStatus = nullptr;
    AgentHeatstrokeController* heatstroke = nullptr;
    AgentHydrationController* hydration = nullptr;

    Property<dawn::WorkStatus> workStatus{dawn::WorkStatus::Unassigned};
    Handle<LivingModuleController> home;
    Handle<WorkModuleController> currentWork;
    Handle<ModuleController> currentModule;
    bool dinnerReceived = false;
    Property<bool> isTired{false};
    dawn::Brain brain{*this};
    Lifetime whileAtWork;
    std::vector<CanvasEffectInstance> shownEffects;
    WorldEffectInstance hydrationEffect;
};

// Somebody who only lives in the scene: no needs, no home, no job. His blueprint may say what he looks like
// (PictureComponent), and who he is (DescriptionComponent): that is read over his head.
class CommonAgentController : public MainController, public IAgent {
public:
    SceneObject* GameObject() const override { return MainController::GameObject(); }
    dawn::Brain& Brain() override { return brain; }
    float WalkSpeed() const override { return movementSettings->moveSpeed; }
    float RunSpeed() const override { return movementSettings->runSpeed; }

    void SetInitialPosition(dawn::InstantiationInfo place) { instantiationInfo = std::move(place); }
    void SetEntity(Entity& e) override;
    void Disable() override;

protected:
    void PrimeInitialization() override;
    dawn::InstantiationInfo InstantiationInfo() const override { return instantiationInfo; }

private:
    void ShowWhoHeIs();

    const MovementSettings* movementSettings = nullptr;
    dawn::InstantiationInfo instantiationInfo;
    dawn::Brain brain{*this};
    CanvasEffectInstance name;
};

}  // namespace dawn
