#include <algorithm>

#include "engine/canvas/Canvas.h"
#include "engine/physics/Collider.h"
#include "framework/camera/CameraController.h"
#include "framework/entities/EntityReferences.h"
#include "framework/presentation/Effects.h"
#include "framework/scenarios/InputObjects.h"
#include "framework/scenarios/Scenario.h"
#include "framework/scenarios/StoryScreenIds.h"
#include "framework/ui/Screens.h"
#include "framework/ui/TakenPlaces.h"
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
    std::optional<UiElementType> screen;  // the words only stand there; if left out, where he is when they begin
    RefContext module = RefContext::None;
    std::vector<std::string> controls;  // names of widgets; the first one that is open is framed
    bool found = false;  // or else it is what the scenario has found: something on a screen, or a building
    std::shared_ptr<ScenarioTrigger> until;  // fires when he has done it
    float patience = 60;                     // so many seconds; 0: until it is done

    ~GuideStep() override { running.Renew(); }

    void Describe(Fields& fields) override { FIELDS(message, screen, module, controls, found, until, patience); }

    void PerformState(IStackStateMachine& machine) override {
        running.Add(Subscription([this, until = until] {
            if (until) until->Cancel();
            Silence();
            if (scenario) scenario->SetWaiting(false);
            std::erase(guides, this);
        }));
        guides.push_back(this);
        scenario = machine.GetContext<Entity>()->MainController<Scenario>();
        if (found) {
            thing = ContextUiElement(machine);
            building = GetObjectRef(*machine.GetContext<Entity>(), RefContext::GameObject).Get<SceneObject>();
            // The player hasn't gone where the control is.
            if (!thing && !building && controls.empty()) return machine.StateCompleted(*this);
        }
        foundInWindow = thing && UiManager::Get().IsLocked();
        const CancellationToken here(running);
        beganInCity = !UiManager::Get().IsLocked();
        if ((module != RefContext::None || patience <= 0) && UiManager::Get().IsLocked())
            wayOut = FindOnScreen("close");
        if (until) {
            until->OnTrigger().Subscribe(running, [this, &machine] { machine.StateCompleted(*this); });
            until->Enable(machine.GetContext<Entity>());
            if (here.IsCancelled()) return;  // it was done already
        }
        Frame::Get().Every(running, Tick, [this, &machine] {
            // What was found there has gone with its screen.
            if (found && (screen ? !UiManager::Get().IsShowing(*screen)
                                 : foundInWindow && !UiManager::Get().LockedOrPreparing()))
                return machine.StateCompleted(*this);
            if (LetOthersSpeak()) return Silence();
            if ((heard += Tick) > patience && patience > 0) return machine.StateCompleted(*this);
            Show();
        });
        if (!LetOthersSpeak()) Show();
    }

private:
    static constexpr float Tick = 0.3f;
    static inline std::vector<GuideStep*> guides;

    // Only the latest guide shows something, and nobody talks into a dialogue.
    bool LetOthersSpeak() {
        const auto latest = std::find_if(guides.rbegin(), guides.rend(),
                                         [this](const GuideStep* guide) { return guide == this || !guide->isMissing; });
        if (*latest != this || UiManager::Get().IsShowing(Screens::Dialogue)) {
            wasShown = false;  // whoever speaks now may lead him elsewhere
            return true;
        }
        isMissing = IsMissing();
        if (scenario) scenario->SetWaiting(isMissing);
        return isMissing || IsOutOfReach();
    }

    // A button may be hidden for days, and a screen closed again. One that holds others up can't wait for that.
    bool IsMissing() const {
        if (scenario && scenario->RestrictOthers()) return false;
        if (screen && !UiManager::Get().IsShowing(*screen)) return true;
        if (Thing() || wayOut || Building() || UiManager::Get().LockedOrPreparing()) return false;
        return !controls.empty() && !OpenControl();
    }

    // Whether the player is busy with a window that lies over all that this is about. It can wait until he is back.
    bool IsOutOfReach() const {
        if (thing && !isSpeaking && UiManager::Get().IsPreparingElement()) return true;  // that may lie over it
        if (Thing() || wayOut || !UiManager::Get().IsLocked()) return false;
        // Whoever has heard of it already may have opened that window because of it: time goes on.
        if (IsThingCovered()) return heard <= 0 && !OpenControl();
        const bool isOfCity = module != RefContext::None || building || !controls.empty() ||
                              (screen ? *screen == Screens::GameView : beganInCity);
        return isOfCity && !OpenControl();
    }

    void Show() {
        if (screen && !UiManager::Get().IsShowing(*screen)) return Silence();
        // What it speaks of isn't here: he has left, or does something else first.
        if (!Point() && (patience <= 0 || !controls.empty() || thing)) return Silence();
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

    // He has all the time he likes to look around. Where a window or somebody else has led him away, and where he is
    // lost, the camera comes back.
    void LeadTo(const SceneObject& place) {
        auto* camera = ServicesRegistry::Get<ICameraController>();
        if (!camera) return;
        const Vector3 now = camera->Movement().Owner().Position() + Vector3{0, camera->Camera().orthographicSize, 0};
        const bool rests = !Input::Get().IsPointerDown() && Distance(now, std::exchange(view, now)) < 0.01f;
        rested = rests ? rested + Tick : 0;
        if (wasShown) {
            constexpr float HasArrived = 0.5f, IsLost = 6;
            if (rested < (isBack ? HasArrived : IsLost) || (!isBack && patience > 0)) return;
            isBack = false;
            if (IsInSight(place, *camera)) return;
        }
        wasShown = true;
        rested = 0;
        camera->Movement().FocusDurationBased(place.Position(), 0.8f);  // where the hand is
    }

    bool IsInSight(const SceneObject& place, const ICameraController& camera) const {
        constexpr float Hand = 150;
        const Vector2 at = Screen::Get().FromPixel(camera.Camera().WorldToScreen(place.Position()).XY());
        const Rect area{at.x - Hand / 2, at.y, Hand, Hand}, free = Screen::Get().FreeArea();
        return area.x > free.x && area.Right() < free.Right() && area.y > free.y && area.Top() < free.Top() &&
               !LiesUnderControls(area, hand.Get() ? &hand.Get()->Owner() : nullptr);
    }

    // None when its screen has closed, or another window lies over it.
    Behaviour* Thing() const { return thing && thing->Owner().IsActive() && !IsThingCovered() ? thing.Get() : nullptr; }
    bool IsThingCovered() const { return thing && IsCovered(thing->Owner()); }

    SceneObject* Building() const {
        if (building) return building.Get();
        const ICenter* center = ICenter::Current();
        const ModuleController* found = center && module != RefContext::None ? center->FindModule(module) : nullptr;
        return found && found->InScene() ? &found->InScene()->Owner() : nullptr;
    }

    // The top of what one sees of a building: a site is flat.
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

    // "Store" stands on more than one.
    bool IsOnAnotherScreen(const SceneObject& control) const {
        if (!screen) return false;
        const auto* panel = control.GetHereOrAbove<UIElementBase>();
        while (panel && panel->Type() != *screen) panel = panel->Owner().GetAbove<UIElementBase>();
        return !panel;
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
            if (control && !IsOfAnotherModule(*control) && !IsOnAnotherScreen(*control) && !IsCovered(*control))
                return control;
        }
        return nullptr;
    }

    // Points at the control or the building. False where there is nothing to point at.
    bool Point() {
        const bool isCityFree = !UiManager::Get().LockedOrPreparing();
        if (isCityFree) wayOut = {};
        if (SceneObject* building = Building()) {
            SceneObject& top = TopOf(*building);
            if (isCityFree != (hand.Get() != nullptr)) {
                hand.SetTarget(&top);
                hand.Toggle(isCityFree);
                isBack = isCityFree;
            }
            if (isCityFree) LeadTo(top);
        }
        if (SceneObject* control = OpenControl()) {
            PutInFrame(*control);
            return true;
        }
        if (Behaviour* thing = Thing()) PutInFrame(thing->Owner());
        if (wayOut && !isCityFree) PutInFrame(*wayOut);
        return hand.Get() || Thing() || wayOut;
    }

    void PutInFrame(SceneObject& control) {
        framed = &control;
        if (!control.FindChild("pointer")) PointAtControl(control.Get<Behaviour>());
    }

    Handle<Behaviour> thing;
    Handle<SceneObject> building;
    Handle<SceneObject> framed;  // the control that is pointed at
    Handle<SceneObject> wayOut;  // leads out of what still lay over the city when this began
    float heard = 0;
    bool beganInCity = false;  // there was no window over the city then
    bool foundInWindow = false;
    bool isSpeaking = false;
    Lifetime speaking;
    bool wasShown = false;   // the place was shown since somebody else spoke
    bool isBack = false;     // the player is back from a window
    Vector3 view;            // where the camera was, and how near
    float rested = 0;        // for so many seconds it hasn't moved
    bool isMissing = false;  // what this is about is missing
    Handle<Scenario> scenario;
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
