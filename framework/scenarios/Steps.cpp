/*
 * Turns steps that content names into work on the state machine. Some hand over to a state that
 * replaces them and reports the end in their stead, others act on the spot and call StateCompleted
 * themselves. Those that wait for a screen subscribe with `running`, so that a cancelled step
 * hears nothing more. Steps that concern the scenario reach its entity through the machine's
 * context, which may hold none.
 */
#include "framework/camera/CameraController.h"
#include "framework/camera/CameraTargets.h"
#include "framework/entities/Dimension.h"
#include "framework/entities/EntityReferences.h"
#include "framework/scenarios/Scenarios.h"
#include "framework/scenarios/StoryScreenIds.h"
#include "framework/scenarios/Tutorial.h"
#include "framework/session/IGameCycle.h"
#include "framework/time/TimeSystem.h"
#include "framework/time/WaitStates.h"
#include "framework/ui/UiManager.h"
#include "framework/ui/UiStates.h"

// The steps that every scenario may use. Only content names them.
namespace dawn {

// Its steps take its own place on the machine, so it never reports an end itself. CopiesOf skips
// empty entries and makes new objects, which leaves the steps listed here untouched.
struct CompositeStep : ScenarioStep {
    void Describe(Fields& fields) override { FIELDS(steps); }
    void PerformState(IStackStateMachine& machine) override { machine.ReplaceStates(CopiesOf(steps)); }
    std::vector<std::shared_ptr<ScenarioStep>> steps;
};

// Runs its steps at the same time.
struct WhenAllStep : ScenarioStep {
    void Describe(Fields& fields) override { FIELDS(branches); }
    void PerformState(IStackStateMachine& machine) override {
        machine.ReplaceState(std::make_shared<WhenAllState>(CopiesOf(branches)));
    }
    std::vector<std::shared_ptr<ScenarioStep>> branches;
};

struct WaitForFramesStep : ScenarioStep {
    void Describe(Fields& fields) override { FIELDS(frames); }
    void PerformState(IStackStateMachine& machine) override {
        machine.ReplaceState(std::make_shared<WaitForFramesState>(frames));
    }
    int frames = 1;
};

struct WaitInRealTimeScenarioStep : ScenarioStep {
    void Describe(Fields& fields) override { FIELDS(realSeconds); }
    void PerformState(IStackStateMachine& machine) override {
        machine.ReplaceState(std::make_shared<WaitState>(realSeconds));
    }
    // Fractions such as 0.5 are possible, while WaitForFramesStep counts whole frames.
    float realSeconds = 5;
};

// ---- the game around it ----

struct ForbidSaveStep : ScenarioStep {
    void PerformState(IStackStateMachine& machine) override {
        // Noted before saving is forbidden, so that a scenario cancelled at any later moment has
        // its undo. Scenario::Cancel runs it.
        WhenCutShort(machine, [] {  // one that ends because the player leaves has no say in it
            if (ServicesRegistry::Get<Tutorial>()->IsEnabled()) ServicesRegistry::Get<IGameCycle>()->AllowSave();
        });
        machine.ReplaceState(ForbidSave());
    }
};
// The counterpart of ForbidSaveStep on the regular way. A scenario that runs to its end undoes
// nothing, so it needs this step to have saving back.
struct AllowSaveStep : ScenarioStep {
    void PerformState(IStackStateMachine& machine) override { machine.ReplaceState(AllowSave()); }
};

// Lets timers fire, should they be held up.
struct RunTimeStep : ScenarioStep {
    void PerformState(IStackStateMachine& machine) override {
        TimeSystem::Get().RunTime();
        machine.StateCompleted(*this);
    }
};

// From here on, no other scenario starts until this one is over.
struct RestrictOtherScenariosActivationStep : ScenarioStep {
    void PerformState(IStackStateMachine& machine) override {
        Entity* entity = machine.GetContext<Entity>();
        auto* scenario = entity ? entity->MainController<Scenario>() : nullptr;
        // The Tutorial is told once for each scenario. One whose info restricts others from the
        // start has the flag already, and so has one that comes to a second step of this kind.
        if (scenario && !scenario->RestrictOthers()) {
            scenario->SetRestrictOthers();
            ServicesRegistry::Get<Tutorial>()->RestrictScenariosActivation();
        }
        // Without a scenario in the context there is nothing to restrict, and the sequence goes on
        // all the same.
        machine.StateCompleted(*this);
    }
};

// ---- screens ----

struct WaitForNoScreensOpened : ScenarioStep {
    void PerformState(IStackStateMachine& machine) override {
        // The lambda holds `this` and `machine` without owning them. That works because the
        // subscription ends with `running`, and goes for the waits below as well.
        UiManager::Get().OnNotLockedOrPreparing().Subscribe(running,
                                                            [this, &machine] { machine.StateCompleted(*this); });
    }
};

struct WaitForUiElementHideStep : ScenarioStep {
    void Describe(Fields& fields) override { FIELDS(elementType, completeIfAlreadyHidden); }
    void PerformState(IStackStateMachine& machine) override {
        // With the flag set, an element that isn't showing counts as hidden. Without it the step
        // waits for the next hiding, which suits an element that has yet to appear.
        if (completeIfAlreadyHidden && !UiManager::Get().IsShowing(elementType)) return machine.StateCompleted(*this);
        UiManager::Get().OnAfterHide().Subscribe(running, [this, &machine](const Handle<UIElementBase>& element) {
            if (element && element->Type() == elementType) machine.StateCompleted(*this);
        });
    }
    UiElementType elementType = UiElementType::Unknown;
    bool completeIfAlreadyHidden = false;
};

// Waits until a dialogue has been read. It comes after the step that shows it.
struct WaitForDialogueStep : WaitForUiElementHideStep {
    // The player may have closed the dialogue before this step gets its turn. Without the flag it
    // would then wait for another one to close, and hold up the scenario.
    WaitForDialogueStep() {
        elementType = Screens::Dialogue;
        completeIfAlreadyHidden = true;
    }
    // Leaves out the inherited fields, so that content can't change what the constructor has set.
    void Describe(Fields&) override {}
};

struct WaitForUIElementOpenStep : ScenarioStep {
    void Describe(Fields& fields) override { FIELDS(uiElement); }
    void PerformState(IStackStateMachine& machine) override {
        // Asked before subscribing, since an earlier step may have opened it already and no second
        // showing need follow.
        if (UiManager::Get().IsShowing(uiElement)) return machine.StateCompleted(*this);
        UiManager::Get().OnAfterShow().Subscribe(running, [this, &machine](const Handle<UIElementBase>& element) {
            if (element && element->Type() == uiElement) machine.StateCompleted(*this);
        });
    }
    UiElementType uiElement = UiElementType::Unknown;
};

struct ShowUiStep : ScenarioStep {
    void Describe(Fields& fields) override { FIELDS(uiElementType, context); }
    void PerformState(IStackStateMachine& machine) override {
        // The context is optional so that 0 can be told from nothing: a given 0 is passed on as
        // the number, a missing one as an empty Value.
        machine.ReplaceState(ShowUiElements(uiElementType, context ? Value(*context) : Value()));
    }
    UiElementType uiElementType = UiElementType::Unknown;
    std::optional<int> context;
};

struct HideUiStep : ScenarioStep {
    void Describe(Fields& fields) override { FIELDS(uiElementType); }
    // Content that names no type gets `UiElementType::All`.
    void PerformState(IStackStateMachine& machine) override { machine.ReplaceState(HideUiState(uiElementType)); }
    UiElementType uiElementType = UiElementType::All;
};

// For popups that have no id: content names their class.
struct ShowUiElementInfoStep : ScenarioStep {
    void Describe(Fields& fields) override {
        FIELD(element, Required());
        FIELDS(context);
    }
    void PerformState(IStackStateMachine& machine) override {
        machine.ReplaceState(ShowUiElementInfo(UiElementInfo::Named(element), context ? Value(*context) : Value()));
    }
    std::string element;
    std::optional<int> context;
};

// ---- the camera ----

struct StopFocusCamera : ScenarioStep {
    void PerformState(IStackStateMachine& machine) override {
        // No camera means nothing to stop. Failing instead would cancel the whole scenario.
        if (auto* camera = ServicesRegistry::Get<ICameraController>()) camera->Movement().StopFocusEveryFrame();
        machine.StateCompleted(*this);
    }
};

// Each mode decides which field of FocusCamera counts: `config`, `refContext` or `targetTag`. The
// other two are ignored.
#define GAME_OBJECT_SEARCH_MODES(X)                                     \
    X(EntityBuilder, 0)   /* of the first entity from that blueprint */ \
    X(RefContext, 1)      /* that the scenario's entity refers to */    \
    X(CameraTargetTag, 2) /* that designers marked */
NAMED_ENUM(GameObjectSearchMode, int32_t, GAME_OBJECT_SEARCH_MODES)

// Goes on when the camera has arrived.
struct FocusCamera : ScenarioStep {
    void Describe(Fields& fields) override {
        FIELDS(mode, config, refContext, targetTag);
        // Described into the same Fields, so content sets speeds and zoom beside the target, not
        // in an object of their own.
        settings.Describe(fields);
    }
    void PerformState(IStackStateMachine& machine) override {
        SceneObject* target = FindTarget(machine.GetContext<Entity>());
        // Without a target the camera could never arrive, so the step fails, and the scenario is
        // cancelled with it. FocusEveryFrameStep is more lenient and completes.
        if (!target) return machine.StateFailed(*this);
        machine.ReplaceState(std::make_shared<FocusCameraOnGameObjectState>(target, settings));
    }
    // Gives null as soon as a link is missing, be it the entity, the scenario, the controller or
    // the tag. The caller treats them all alike.
    SceneObject* FindTarget(Entity* scenario) const {
        switch (mode) {
            case GameObjectSearchMode::EntityBuilder: {
                const Entity* entity = DimensionsUtility::FindEntityByBlueprint(config);
                return entity ? entity->GameObject() : nullptr;
            }
            case GameObjectSearchMode::RefContext:
                return scenario ? GetObjectRef(*scenario, refContext).Get<SceneObject>() : nullptr;
            case GameObjectSearchMode::CameraTargetTag: {
                const auto* targets = ServicesRegistry::Get<CameraTargetsController>();
                const CameraTarget* target = targets ? targets->GetCameraTarget(targetTag) : nullptr;
                return target ? &target->Owner() : nullptr;
            }
        }
        // Every known mode has returned by now, so only a value outside the enum gets here. A new
        // mode needs its own case above.
        throw ArgumentOutOfRange("mode");
    }
    GameObjectSearchMode mode = GameObjectSearchMode::EntityBuilder;
    AssetId config;
    RefContext refContext = RefContext::None;
    std::string targetTag;
    // Starting values, which content may change one by one through Describe.
    FocusCameraOnGameObjectState::Settings settings{
        .focusSpeed = 30, .focusEase = Ease::OutQuart, .targetZoom = 30, .zoomSpeed = 20};
};

// The camera follows it from then on, until another step stops that.
struct FocusEveryFrameStep : ScenarioStep {
    void Describe(Fields& fields) override {
        FIELDS(refContext, offset, maxDistanceDelta, changeZoom, targetZoom, transitionDuration);
    }
    void PerformState(IStackStateMachine& machine) override {
        Entity* scenario = machine.GetContext<Entity>();
        // A handle, not a bare pointer, because the camera keeps the lambda below after this step
        // is over, and the object may vanish in the meantime.
        const Handle<SceneObject> target = scenario ? GetObjectRef(*scenario, refContext).Get<SceneObject>() : nullptr;
        auto* camera = ServicesRegistry::Get<ICameraController>();
        if (target && camera) {
            // Takes copies of `target` and `offset` and leaves `this` out, as the step completes
            // at once and may be gone when the position is asked for. A target at (10, 0, 5) with
            // an offset of (0, 2, 0) gives (10, 2, 5), and the point moves along with the target.
            camera->Movement().FocusEveryFrame(
                [target, offset = offset] { return target ? target->Position() + offset : Vector3(); },
                maxDistanceDelta);
            // The zoom is left alone unless content asks for it, so the 0 that `targetZoom` starts
            // with does nothing by itself.
            if (changeZoom) camera->Zoom().SetZoomDurationBased(targetZoom, transitionDuration);
        }
        // Doesn't wait for the camera to get there: later steps run while it follows. A missing
        // target or camera ends here too, with nothing changed.
        machine.StateCompleted(*this);
    }
    RefContext refContext = RefContext::GameObject;
    Vector3 offset;
    float maxDistanceDelta = -1;  // in a second
    bool changeZoom = false;
    float targetZoom = 0, transitionDuration = 0;
};

// Content can name a step only if its type is known, so a new one needs a line here. That goes for
// derived ones too, such as WaitForDialogueStep.
void RegisterScenarioSteps(Types& types) {
    types.Add<WaitForNoScreensOpened>();
    types.Add<WaitForUiElementHideStep>();
    types.Add<WaitForDialogueStep>();
    types.Add<WaitForUIElementOpenStep>();
    types.Add<ShowUiStep>();
    types.Add<ShowUiElementInfoStep>();
    types.Add<HideUiStep>();
    types.Add<StopFocusCamera>();
    types.Add<FocusCamera>();
    types.Add<FocusEveryFrameStep>();
    types.Add<CompositeStep>();
    types.Add<WhenAllStep>();
    types.Add<WaitForFramesStep>();
    types.Add<WaitInRealTimeScenarioStep>();
    types.Add<ForbidSaveStep>();
    types.Add<AllowSaveStep>();
    types.Add<RunTimeStep>();
    types.Add<RestrictOtherScenariosActivationStep>();
}

}  // namespace dawn
