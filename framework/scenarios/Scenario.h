#pragma once

#include "framework/core/ServicesRegistry.h"
#include "framework/entities/EntityController.h"
#include "framework/scenarios/ScenarioData.h"

namespace dawn {

class Tutorial;

// A scripted sequence: a tutorial, a moment of the story, a first hint. Designers describe it as the blueprint of an
// entity of the type `Scenario`, with a ScenarioStepsComponent. Once its triggers have fired, the Tutorial starts it as
// soon as no other scenario restricts it. One that is cut short, by a failed step or because the player leaves, begins
// anew when its city or battle is loaded again.
class Scenario : public MainController {
public:
    void SetEntity(Entity& e) override;

    AuxiliaryTutorialType TutorialType() const { return Info().type; }
    const ScenarioInfo& Info() const { return scenarioSteps->info; }
    int Priority() const { return scenarioSteps->priority; }
    bool IgnoreRestriction() const { return Info().ignoreRestriction; }
    ScenarioStatus Status() const { return scenarioStatusComponent->status; }
    // Whether its status is one of those.
    bool InStatus(ScenarioStatus mask) const;

    // A step may let it restrict others from then on.
    bool RestrictOthers() const { return restrictOthers; }
    void SetRestrictOthers() { restrictOthers = true; }

    // Says that what a step tells of isn't there: nobody is listening, and others may speak.
    void SetWaiting(bool now) { isWaiting = now; }
    bool IsWaiting() const { return isWaiting; }
    bool IsActive() const { return Status() == ScenarioStatus::InProgress && !isWaiting; }

    // What a step leaves behind on purpose, such as a stopped clock, is put right if the scenario never gets to the
    // step that would do so.
    void WhenCutShort(Callback<void()> undo) { leftBehind.push_back(std::move(undo)); }

    // Whether the gift that its steps have come to is to be given now. Each GiftStep asks once.
    bool TakeGift();

    // Ends it, whatever it is doing. A finished one goes for good.
    void Disable() override;

private:
    friend class Tutorial;
    void Enable();
    void Activate();
    void SetStatus(ScenarioStatus status);
    void OnTrigger();
    void OnStatesFinished(bool completed);
    void Complete();
    void Cancel();
    void FinishInitialization() override { PublishInitialized(*this); }

    const ScenarioStepsComponent* scenarioSteps = nullptr;
    ScenarioStatusComponent* scenarioStatusComponent = nullptr;
    std::shared_ptr<TriggersQueue> triggers;
    std::shared_ptr<SequenceSSM> stateMachine;
    std::vector<Callback<void()>> leftBehind;  // the last one is undone first
    int nextGift = 0;
    bool restrictOthers = false, isEnding = false, isWaiting = false;
};

// A player that is a program. While one is registered, nothing waits for a person, and it says what becomes of a
// triggered scenario: `InProgress` or `Finished`.
class IAutoPilot {
public:
    static bool IsActive() { return ServicesRegistry::Get<IAutoPilot>() != nullptr; }
    // Nobody flees from him, the ill get well, and prices take nothing from his merge board.
    static bool IsFavoured() { return IsActive() && ServicesRegistry::Get<IAutoPilot>()->TakesFavours(); }
    virtual ~IAutoPilot() = default;
    virtual ScenarioStatus ResolveTriggeredScenario(const Scenario& scenario, const ScenarioStepsComponent& steps) = 0;
    virtual bool TakesFavours() const { return true; }
};

}  // namespace dawn
