#include "engine/canvas/ScrollView.h"
#include "framework/camera/CameraController.h"
#include "framework/presentation/Effects.h"
#include "framework/scenarios/ScenarioStep.h"
#include "framework/ui/Taps.h"
#include "framework/ui/UiManager.h"
#include "game/modules/Center.h"
#include "game/modules/Module.h"
#include "game/modules/ModuleBehaviour.h"
#include "game/scenarios/GameScenarios.h"
#include "game/ui/Pointer.h"

namespace dawn {

// Shows the player where something is done: a line of text, a frame around the control, or a hand over the building as
// long as that is in sight. It holds nobody: whoever has other plans is left alone after a while.
struct GuideStep : ScenarioStep {
    LocalizableText message;
    RefContext module = RefContext::None;
    std::vector<std::string> controls;       // names of widgets; the first one that is open is framed
    std::shared_ptr<ScenarioTrigger> until;  // he has done it
    float patience = 60;

    void Describe(Fields& fields) override {
        fields.Add("message", message);
        fields.Add("module", module);
        fields.Add("controls", controls);
        fields.Add("until", until);
        fields.Add("patience", patience);
    }

    void PerformState(IStackStateMachine& machine) override {
        running.Add(Subscription([until = until, hand = hand]() mutable {
            if (until) until->Cancel();
            hand.Hide();
            UiManager::Get().HideUiElement(UiElementType::TutorialMessageScreen);
        }));
        const CancellationToken here(running);
        if (until) {
            until->OnTrigger().Subscribe(running, [this, &machine] { machine.StateCompleted(*this); });
            until->Enable(machine.GetContext<Entity>());
            if (here.IsCancelled()) return;  // it was done already
        }
        Frame::Get().After(running, patience, [this, &machine] { machine.StateCompleted(*this); });
        // As soon as he can read it: he may still be where the step before has led him.
        UiManager::Get().ShowUiElement(UiElementType::TutorialMessageScreen, message, {.persistent = true, .cancel = here});
        Frame::Get().Every(running, 0.3f, [this] { Point(); });
    }

private:
    SceneObject* Building() const {
        const ICenter* center = ICenter::Current();
        const ModuleController* found = center && module != RefContext::None ? center->FindModule(module) : nullptr;
        return found && found->InScene() ? &found->InScene()->Owner() : nullptr;
    }

    // All modules have the same screens.
    bool IsOfAnotherModule(const SceneObject& control) const {
        if (module == RefContext::None) return false;
        for (const auto* panel = control.GetHereOrAbove<UIElementBase>(); panel; panel = panel->Owner().GetAbove<UIElementBase>()) {
            if (panel->Context().Is<ModuleController>()) return panel->Context().Get<ModuleController>()->RefContext() != module;
        }
        return false;
    }

    void Point() {
        const bool isCityFree = !UiManager::Get().LockedOrPreparing();
        if (SceneObject* building = Building(); building && isCityFree != (hand.Get() != nullptr)) {
            hand.SetTarget(building);
            hand.Toggle(isCityFree);
            if (isCityFree && !std::exchange(wasShown, true)) {
                if (auto* camera = ServicesRegistry::Get<ICameraController>()) camera->Movement().FocusDurationBased(building->Position(), 0.8f);
            }
        }
        for (const std::string& name : controls) {
            SceneObject* control = FindOnScreen(name);
            if (!control || IsOfAnotherModule(*control)) continue;
            if (control->FindChild("pointer")) return;
            if (auto* view = control->GetAbove<ScrollView>()) view->Reveal(*control);
            return PointAtControl(control->Get<Behaviour>());
        }
    }

    bool wasShown = false;  // the camera goes there once; after that it is the player's
    CanvasEffectInstance hand{[] {
        CanvasEffectInfo info;
        info.releaseStrategy = ReleaseStrategy::Manual;
        info.positionMode = PositionMode::SnapToTarget;
        info.source = ComponentSource<CanvasEffect>(AssetReference("GuideHand"));
        return info;
    }()};
};

void RegisterGameScenarios(Types& types) {
    RegisterGameTriggers(types);
    RegisterSoundSteps(types);
    RegisterGameTutorialObjects(types);
    RegisterPointers(types);
    RegisterAgentSteps(types);
    RegisterSwitchSteps(types);
    RegisterFeatureSteps(types);
    RegisterWaitSteps(types);
    RegisterStoryTutorials(types);
    types.Add<GuideStep>();
}

}  // namespace dawn
