#include "engine/physics/Collider.h"
#include "framework/camera/CameraController.h"
#include "framework/entities/EntityReferences.h"
#include "framework/presentation/Effects.h"
#include "framework/scenarios/InputObjects.h"
#include "framework/scenarios/StoryScreens.h"
#include "framework/ui/Taps.h"
#include "framework/ui/UiManager.h"
#include "game/modules/Center.h"
#include "game/modules/Module.h"
#include "game/modules/ModuleBehaviour.h"
#include "game/scenarios/GameScenarios.h"
#include "game/ui/Pointer.h"

namespace dawn {

// Shows the player where something is done: a line of text, a frame around the control, or a hand over the building as
// long as that is in sight. It holds nobody: whoever has other plans is left alone after a while, unless the town can't
// do without it.
struct GuideStep : ScenarioStep {
    LocalizableText message;
    std::optional<UiElementType> screen;  // only there; anywhere if left out
    RefContext module = RefContext::None;
    std::vector<std::string> controls;       // names of widgets; the first one that is open is framed
    bool found = false;                      // or else what the scenario has found: something on a screen, a building
    std::shared_ptr<ScenarioTrigger> until;  // he has done it
    float patience = 60;                     // in seconds; 0 until it is done

    ~GuideStep() override { running.Renew(); }

    void Describe(Fields& fields) override { FIELDS(message, screen, module, controls, found, until, patience); }

    void PerformState(IStackStateMachine& machine) override {
        running.Add(Subscription([this, until = until] {
            if (until) until->Cancel();
            Silence();
            std::erase(guides, this);
        }));
        guides.push_back(this);
        if (found) {
            thing = ContextUiElement(machine);
            building = GetObjectRef(*machine.GetContext<Entity>(), RefContext::GameObject).Get<SceneObject>();
            // He hasn't gone where it is.
            if (!thing && !building && controls.empty()) return machine.StateCompleted(*this);
        }
        const CancellationToken here(running);
        if ((module != RefContext::None || patience <= 0) && UiManager::Get().IsLocked())
            wayOut = FindOnScreen("close");
        if (until) {
            until->OnTrigger().Subscribe(running, [this, &machine] { machine.StateCompleted(*this); });
            until->Enable(machine.GetContext<Entity>());
            if (here.IsCancelled()) return;  // it was done already
        }
        Frame::Get().Every(running, Tick, [this, &machine] {
            if (!IsItsTurn()) wasShown = false;  // whoever speaks now may lead him elsewhere
            if (!IsItsTurn() || IsOutOfReach()) return Silence();
            if ((heard += Tick) > patience && patience > 0) return machine.StateCompleted(*this);
            Show();
        });
        if (IsItsTurn() && !IsOutOfReach()) Show();
    }

protected:
    // Who leaves the city has read it by then.
    void Cancel(IStackStateMachine& machine) override {
        if (heard >= 3 && patience > 0) machine.StateCompleted(*this);
        else ScenarioStep::Cancel(machine);
    }

private:
    static constexpr float Tick = 0.3f;
    static inline std::vector<GuideStep*> guides;

    // One thing is shown at a time, the latest first, and nobody talks into a dialogue.
    bool IsItsTurn() const { return guides.back() == this && !UiManager::Get().IsShowing(Screens::Dialogue); }

    // The player is busy with a window that lies over all that this is about. It can wait until he is back.
    bool IsOutOfReach() const {
        if (screen || thing || wayOut || !UiManager::Get().IsLocked()) return false;
        return (module != RefContext::None || building || !controls.empty()) && !OpenControl();
    }

    void Show() {
        if (screen && !UiManager::Get().IsShowing(*screen)) return Silence();
        // What it speaks of isn't here: he has left, or does something else first.
        if (!Point() && (patience <= 0 || !controls.empty())) return Silence();
        if (std::exchange(isSpeaking, true)) return;
        for (GuideStep* other : guides) {
            if (other != this) other->Silence();
        }
        // As soon as he can read it: he may still be where the step before has led him.
        UiManager::Get().ShowUiElement(Screens::TutorialMessageScreen, message,
                                       {.persistent = true, .cancel = CancellationToken(speaking)});
    }

    void Silence() {
        if (!std::exchange(isSpeaking, false)) return;
        speaking.Renew();
        hand.Hide();
        // It may have come back while he held the control.
        if (SceneObject* frame = framed ? framed->FindChild("pointer") : nullptr) Destroy(frame);
        UiManager::Get().HideUiElement(Screens::TutorialMessageScreen);
    }

    SceneObject* Building() const {
        if (building) return building.Get();
        const ICenter* center = ICenter::Current();
        const ModuleController* found = center && module != RefContext::None ? center->FindModule(module) : nullptr;
        return found && found->InScene() ? &found->InScene()->Owner() : nullptr;
    }

    // Of what one sees: a building site is flat.
    static SceneObject& TopOf(SceneObject& building) {
        SceneObject* top = building.FindChild("GuidePlace");
        if (!top) top = &SceneObject::Create("GuidePlace", &building);
        const auto* collider = building.Get<BoxCollider>();
        top->SetLocalPosition({0, collider ? collider->size.y : 0, 0});
        return *top;
    }

    // All modules have the same screens, and others have such controls, too.
    bool IsOfAnotherModule(const SceneObject& control) const {
        if (module == RefContext::None) return false;
        for (const auto* panel = control.GetHereOrAbove<UIElementBase>(); panel;
             panel = panel->Owner().GetAbove<UIElementBase>()) {
            if (panel->Context().Is<ModuleController>())
                return panel->Context().Get<ModuleController>()->RefContext() != module;
        }
        return true;
    }

    static bool IsCovered(const SceneObject& control) {
        bool isAbove = false;  // ...what the control lies on
        for (const auto& open : UiManager::Get().ActiveElements()) {
            if (isAbove && !open->Info()->allowOther) return true;
            isAbove |= control.IsBelow(open->Owner());
        }
        return false;
    }

    SceneObject* OpenControl() const {
        for (const std::string& name : controls) {
            SceneObject* control = FindOnScreen(name);
            if (control && !IsOfAnotherModule(*control) && !IsCovered(*control)) return control;
        }
        return nullptr;
    }

    // False where there is nothing to point at.
    bool Point() {
        const bool isCityFree = !UiManager::Get().LockedOrPreparing();
        if (isCityFree) wayOut = {};
        if (SceneObject* building = Building(); building && isCityFree != (hand.Get() != nullptr)) {
            hand.SetTarget(&TopOf(*building));
            hand.Toggle(isCityFree);
            if (isCityFree && !std::exchange(wasShown, true)) {
                if (auto* camera = ServicesRegistry::Get<ICameraController>())
                    camera->Movement().FocusDurationBased(TopOf(*building).Position(), 0.8f);  // where the hand is
            }
        }
        if (SceneObject* control = OpenControl()) {
            PutInFrame(*control);
            return true;
        }
        if (thing) PutInFrame(thing->Owner());
        if (wayOut && !isCityFree) PutInFrame(*wayOut);
        return hand.Get() || thing || wayOut;
    }

    void PutInFrame(SceneObject& control) {
        framed = &control;
        if (!control.FindChild("pointer")) PointAtControl(control.Get<Behaviour>());
    }

    Handle<Behaviour> thing;
    Handle<SceneObject> building;
    Handle<SceneObject> framed;  // the control that is pointed at
    Handle<SceneObject> wayOut;  // of what still lay over the city when this began
    float heard = 0;
    bool isSpeaking = false;
    Lifetime speaking;
    bool wasShown = false;  // the camera goes there once; after that it is the player's, until somebody else speaks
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
