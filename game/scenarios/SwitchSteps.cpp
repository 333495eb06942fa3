/*
 * Switches parts of the running game on and off in single instant steps: the clock, a sandstorm,
 * gestures, the camera, an outline, popups and features. A step that departs from the normal state
 * first registers its undo with WhenCutShort and then makes the change; one that goes back to
 * normal registers nothing. The sandstorm and currency steps register no undo in either direction.
 * Targets are looked up anew when the step or its undo runs, or kept as a Handle, and one that is
 * absent is passed over. The lock on the time of day is shared through the Frame, since the step
 * that opens it is another object than the one that closed it.
 */
#include "engine/graphics/Renderer.h"
#include "engine/input/Gestures.h"
#include "engine/input/Input.h"
#include "framework/camera/CameraController.h"
#include "framework/clock/IntradayTimeController.h"
#include "framework/daynight/DayNight.h"
#include "framework/scenarios/ScenarioStep.h"
#include "framework/session/IGameCycle.h"
#include "game/city/CityEvents.h"
#include "game/events/ChipGames.h"
#include "game/events/FtueEvent.h"
#include "game/modules/Center.h"
#include "game/offers/AdsOffers.h"
#include "game/resources/CurrencyProviders.h"
#include "game/scenarios/GameScenarios.h"
#include "game/scenarios/HoldTheTown.h"
#include "game/ui/NoInternetPopup.h"

// Steps that hold the city still while something is explained, and set it up for the lesson. What they switch stays so
// until another step, or the scenario's early end, switches it back. Only content names them.
namespace dawn {

namespace {

// ---- the day ----

void ToggleTime(bool isRunning) {
    // The first argument says whether to hold, so it is the opposite of isRunning. The callback
    // leads back here with true, which lifts the hold and starts the clock.
    HoldTheTown<IntradayTimeController>(!isRunning, [] { ToggleTime(true); });
    auto* clock = IntradayTimeController::Current();
    if (clock && isRunning) clock->RunTime();
    else if (clock) clock->PauseTime();
}
void RunTime() { ToggleTime(true); }

struct ToggleGameTimeStep : InstantStep {
    bool shouldRun = false;

    void Describe(Fields& fields) override { FIELDS(shouldRun); }
    void Do(IStackStateMachine& machine) override {
        // Only a pause needs an undo. Letting the time run is already what the undo would do.
        if (!shouldRun) WhenCutShort(machine, RunTime);
        ToggleTime(shouldRun);
    }
};

// Lets the day go on to that time and no further. There is one lock at most.
struct ToggleLockTimeStep : InstantStep {
    // Owned by the Frame and not by a step, so all steps of this kind share one lifetime. Renewing
    // it drops the pause that was scheduled under it.
    struct Lock {
        Lifetime life;
    };
    bool shouldLock = false;
    IntradayTime time;

    void Describe(Fields& fields) override { FIELDS(shouldLock, time); }
    // Drops the pending pause before it starts the clock. Otherwise the clock would run, but still
    // stop when the old time came.
    static void Unlock() {
        Frame::Get().Own<Lock>().life.Renew();
        RunTime();
    }
    void Do(IStackStateMachine& machine) override {
        Lifetime& lock = Frame::Get().Own<Lock>().life;
        // An older lock ends here in every case, so two locks never wait side by side.
        lock.Renew();
        auto* clock = IntradayTimeController::Current();
        if (!clock || !shouldLock) return Unlock();
        WhenCutShort(machine, Unlock);
        // With time at 18:00 and the clock at 12:00, the day runs on for six hours and is then
        // paused. A clock that already stands still isn't started here. ToggleGameTimeStep doesn't
        // touch this lifetime, so a pause scheduled here outlasts it.
        clock->ScheduleOnce(lock, time, [] { ToggleTime(false); });
    }
};

struct ToggleSandstormStep : InstantStep {
    bool isActive = false;

    void Describe(Fields& fields) override { FIELDS(isActive); }
    void Do(IStackStateMachine&) override {
        const ICenter* center = ICenter::Current();
        auto* storm = center ? center->CenterEntity().GetExistingController<SandStormMechanicController>() : nullptr;
        // Starts or finishes the storm only on a real change, so repeating the step has no effect.
        // A city without the controller is left as it is.
        if (!storm || storm->IsActive() == isActive) return;
        if (isActive) storm->StartEvent();
        else storm->FinishEvent();
    }
};

// ---- what the player can do and see ----

struct ToggleTouchGestures : InstantStep {
    bool isActive = false;

    void Describe(Fields& fields) override { FIELDS(isActive); }
    void Do(IStackStateMachine& machine) override {
        // The undo turns gestures on, whatever they were before the step.
        if (!isActive) WhenCutShort(machine, [] { Input::Get().gestures.isOn = true; });
        Input::Get().gestures.isOn = isActive;
    }
};

struct SetCameraAngleStep : InstantStep {
    Vector3 eulers;

    void Describe(Fields& fields) override { FIELDS(eulers); }
    void Do(IStackStateMachine& machine) override {
        auto* camera = ServicesRegistry::Get<ICameraController>();
        if (!camera) return;
        SceneObject& rig = camera->Movement().Owner();
        // The rotation is read while the lambda is made, before the line below changes it, so the
        // undo returns to the angle that this step found. The Handle covers a rig that is
        // destroyed in the meantime.
        WhenCutShort(machine, [rig = Handle(&rig), before = rig.LocalRotation()] {
            if (rig) rig->SetLocalRotation(before);
        });
        rig.SetLocalRotation(Quaternion::Euler(eulers));
    }
};

// Outlines what the scenario holds as its `GameObject`.
struct ToggleContextObjectOutline : InstantStep {
    Handle<Material> outlineMaterial;
    bool active = false;

    void Describe(Fields& fields) override { FIELDS(outlineMaterial, active); }
    static void Toggle(SceneObject& target, const Handle<Material>& outline, bool isOn) {
        for (Renderer* renderer : target.GetAllHereAndBelow<Renderer>()) {
            // Removing first keeps the outline single and last: switching on twice turns {body}
            // into {body, outline} and leaves it so, and switching off gives {body} again.
            std::erase(renderer->materials, outline);
            if (isOn) renderer->materials.push_back(outline);
        }
    }
    void Do(IStackStateMachine& machine) override {
        Entity* scenario = machine.GetContext<Entity>();
        const Value kept = scenario ? GetObjectRef(*scenario, RefContext::GameObject) : Value();
        // An empty material would be added to the renderers as an empty entry, so the step ends
        // here, as it does when the scenario holds no scene object.
        if (!outlineMaterial || !kept.Is<SceneObject>()) return;
        SceneObject& target = *kept.Get<SceneObject>();
        if (active) {
            // Takes the material along by value, so the undo removes the same outline that was
            // added and doesn't need the step.
            WhenCutShort(machine, [target = Handle(&target), outline = outlineMaterial] {
                if (target) Toggle(*target, outline, false);
            });
        }
        Toggle(target, outlineMaterial, active);
    }
};

struct SetConnectionPopupAvailableStep : InstantStep {
    bool available = false;

    void Describe(Fields& fields) override { FIELDS(available); }
    void Do(IStackStateMachine& machine) override {
        NoInternetPopup::available = available;
        if (available) return;
        // Captures nothing, so it can outlive the step. It serves both the early end and the
        // closing of the session, whichever comes first; running it twice does no harm.
        const auto allow = [] { NoInternetPopup::available = true; };
        WhenCutShort(machine, allow);
        // The popup may come again in the next game.
        if (auto* cycle = ServicesRegistry::Get<IGameCycle>())
            cycle->OnSessionClosed().First().Subscribe(Lifetime::Forever(), allow);
    }
};

// ---- features ----

struct ToggleAdsFeaturesActive : InstantStep {
    bool isActive = false;

    static void Toggle(bool isActive) {
        // Without a controller the wish is lost: it isn't kept for one that appears later.
        if (auto* offers = AdsOfferController::Current()) offers->adsFeaturesActive = isActive;
    }
    void Describe(Fields& fields) override { FIELDS(isActive); }
    void Do(IStackStateMachine& machine) override {
        if (!isActive) WhenCutShort(machine, [] { Toggle(true); });
        Toggle(isActive);
    }
};

struct ToggleFtueEventStep : InstantStep {
    bool isVisible = false;

    static void Toggle(bool isVisible) {
        if (auto* event = CenterFtueEventController::Current()) event->ToggleVisibility(isVisible);
    }
    void Describe(Fields& fields) override { FIELDS(isVisible); }
    void Do(IStackStateMachine& machine) override {
        if (!isVisible) WhenCutShort(machine, [] { Toggle(true); });
        Toggle(isVisible);
    }
};

struct SetTutorialGambleStep : InstantStep {
    bool isTutorialMode = false;

    static void Set(bool isTutorialMode) {
        if (auto* game = ServicesRegistry::Get<IChipMechanic>()) game->isTutorial = isTutorialMode;
    }
    void Describe(Fields& fields) override { FIELDS(isTutorialMode); }
    void Do(IStackStateMachine& machine) override {
        // The other way round than in the steps above: here true is the exceptional state, so it
        // is the one that needs an undo.
        if (isTutorialMode) WhenCutShort(machine, [] { Set(false); });
        Set(isTutorialMode);
    }
};

// Adds so much of a currency.
struct SetCurrencyCount : InstantStep {
    dawn::Currency Currency = dawn::Currency::Gems;
    BigNumber Count;

    void Describe(Fields& fields) override { FIELDS(Currency, Count); }
    // Adds to the amount and doesn't replace it: with 20 in store and a Count of 50 there are 70
    // afterwards, and 120 if the step runs again.
    void Do(IStackStateMachine&) override { Data(Currency)->Add(Count); }
};

}  // namespace

// Content refers to the steps by type, so a new one has to be added here as well.
void RegisterSwitchSteps(Types& types) {
    types.Add<ToggleGameTimeStep>();
    types.Add<ToggleLockTimeStep>();
    types.Add<ToggleSandstormStep>();
    types.Add<ToggleTouchGestures>();
    types.Add<SetCameraAngleStep>();
    types.Add<ToggleContextObjectOutline>();
    types.Add<SetConnectionPopupAvailableStep>();
    types.Add<ToggleAdsFeaturesActive>();
    types.Add<ToggleFtueEventStep>();
    types.Add<SetTutorialGambleStep>();
    types.Add<SetCurrencyCount>();
}

}  // namespace dawn
