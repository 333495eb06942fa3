#include "engine/frame/Frame.h"
#include "framework/scenarios/Scenarios.h"
#include "framework/scenarios/Tutorial.h"
#include "framework/session/IGameCycle.h"
#include "framework/session/IGameInstance.h"
#include "framework/time/TimeSystem.h"
#include "framework/ui/Screens.h"
#include "framework/ui/UiManager.h"

// The triggers that every scenario may use. Only content names them.
namespace dawn {

struct InstantTrigger : ScenarioTrigger {
    void OnEnable(Entity*) override { InvokeOnTrigger(); }
};

struct NeverTrigger : ScenarioTrigger {
    void OnEnable(Entity*) override {}
};

// Fires when all of these have been completed. Only one-shot scenarios ever are.
struct ScenarioCompletedTrigger : ScenarioTrigger {
    void Describe(Fields& fields) override { FIELDS(types); }
    void OnEnable(Entity*) override {
        Test();
        Message::Receive<ScenarioCompletedMessage>().Subscribe(enabled, [this] { Test(); });
    }
    void Test() {
        if (ServicesRegistry::Get<Tutorial>()->AllCompleted(types)) InvokeOnTrigger();
    }
    std::vector<AuxiliaryTutorialType> types;
};

// Fires after some server time, which counts anew after each load.
struct WaitTrigger : ScenarioTrigger {
    void Describe(Fields& fields) override { FIELD(time, AtLeast(0)); }
    void OnEnable(Entity*) override {
        TimeSystem::Get().AddTimer(enabled, time, [this] { InvokeOnTrigger(); });
    }
    float time = 5;
};

// Fires when its steps are done, and never if one of them fails.
struct SetupTrigger : ScenarioTrigger {
    void Describe(Fields& fields) override { FIELDS(steps); }
    void OnEnable(Entity* activator) override {
        auto sequence = std::make_shared<SequenceSSM>(activator);
        sequence->SetCallback([this, self = weak_from_this()](IStackStateMachine& machine) {
            auto keep = self.lock();
            if (keep && machine.IsCompleted()) InvokeOnTrigger();
        });
        sequence->PushStates(CopiesOf(steps));
        enabled.Add(Subscription([sequence] { sequence->Cancel(); }));
        sequence->Start();
    }
    std::vector<std::shared_ptr<ScenarioStep>> steps;
};

// Fires when the player has been welcomed back and is in the game.
struct InGameTrigger : ScenarioTrigger {
    void OnEnable(Entity*) override {
        ServicesRegistry::Get<IGameInstance>()->OnSessionState(SessionState::InGame, true).Subscribe(enabled, [this] {
            InvokeOnTrigger();
        });
    }
};

// Fires from that session on. The next load looks again.
struct SessionNumberTrigger : ScenarioTrigger {
    void Describe(Fields& fields) override { FIELDS(sessionNumber); }
    void OnEnable(Entity*) override {
        if (ServicesRegistry::Get<IGameInstance>()->SessionsCount() >= sessionNumber) InvokeOnTrigger();
    }
    int sessionNumber = 2;
};

// Fires when nothing stands between the player and the city.
struct OnGameViewScreenTrigger : ScenarioTrigger {
    void OnEnable(Entity*) override {
        Frame::Get().On(FrameStep::End).Subscribe(enabled, [this] {
            if (IsGameViewFree()) InvokeOnTrigger();
        });
    }
    static bool IsGameViewFree() {
        const auto* cycle = ServicesRegistry::Get<IGameCycle>();
        const auto* game = ServicesRegistry::Get<IGameInstance>();
        return cycle && cycle->GameCycleState() == GameCycleState::SessionActive && !cycle->IsSaveForbidden() && game &&
               game->SessionState() == SessionState::InGame && !UiManager::Get().LockedOrPreparing() &&
               UiManager::Get().IsShowing(Screens::GameView);
    }
};

// The same, once nothing has been told for a while: for whatever can wait until the player has tried the last thing.
struct LullTrigger : ScenarioTrigger {
    float seconds = 60;
    bool onlyFirst = false;  // of all that is told in this visit; or else it waits for another one
    float hours = 0;         // since the last one, also in other visits: for days that have nothing to tell
    void Describe(Fields& fields) override {
        FIELD(seconds, AtLeast(0));
        FIELDS(onlyFirst);
        FIELD(hours, AtLeast(0));
    }
    void OnEnable(Entity*) override {
        Frame::Get().On(FrameStep::End).Subscribe(enabled, [this] {
            const auto* tutorial = ServicesRegistry::Get<Tutorial>();
            if (OnGameViewScreenTrigger::IsGameViewFree() && tutorial && tutorial->Lull() >= seconds &&
                (!onlyFirst || WouldBeFirst(*tutorial)) && tutorial->Silence().TotalHours() >= hours)
                InvokeOnTrigger();
        });
    }
    // For somebody who never leaves, a quiet hour is as good as a new visit.
    static bool WouldBeFirst(const Tutorial& tutorial) { return !tutorial.HasTold() || tutorial.Lull() >= 3600; }
};

struct WaitForUiElementHideTrigger : ScenarioTrigger {
    void Describe(Fields& fields) override { FIELDS(elementType); }
    void OnEnable(Entity*) override {
        UiManager::Get().OnAfterHide().Subscribe(enabled, [this](const Handle<UIElementBase>& element) {
            if (element && element->Type() == elementType) InvokeOnTrigger();
        });
    }
    UiElementType elementType = UiElementType::Unknown;
};

void RegisterScenarioTriggers(Types& types) {
    types.Add<InGameTrigger>();
    types.Add<SessionNumberTrigger>();
    types.Add<OnGameViewScreenTrigger>();
    types.Add<LullTrigger>();
    types.Add<WaitForUiElementHideTrigger>();
    types.Add<InstantTrigger>();
    types.Add<NeverTrigger>();
    types.Add<ScenarioCompletedTrigger>();
    types.Add<WaitTrigger>();
    types.Add<SetupTrigger>();
}

}  // namespace dawn
