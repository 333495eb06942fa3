#include "framework/scenarios/Scenario.h"

#include <algorithm>

#include "engine/base/Log.h"
#include "framework/entities/EntityRx.h"
#include "framework/scenarios/GiftStep.h"
#include "framework/scenarios/Scenarios.h"
#include "framework/scenarios/Tutorial.h"

namespace dawn {

// Beside the steps of a scenario that teaches something: whoever has done this of his own accord, one after the other,
// before his turn came isn't told any more.
struct KnownAlready : SettingsComponent {
    std::vector<std::shared_ptr<ScenarioTrigger>> triggers;
    void Describe(Fields& fields) override { FIELDS(triggers); }
};

// Beside steps and triggers that many scenarios have in common: what this one waits for before those.
struct ComesAfter : SettingsComponent {
    std::vector<std::shared_ptr<ScenarioTrigger>> triggers;
    void Describe(Fields& fields) override { FIELDS(triggers); }
};

// The gifts of a scenario are numbered as its steps come to them. The tutorial knows those of all scenarios by their
// blueprint plus that number: an event's city comes again with scenarios that have forgotten theirs.
struct ScenarioGiftsStatus : Component {
    void Save(SaveStream& s) override { s(given); }
    std::vector<int> given;
};

// Older saves may hold one.
struct HintReadStatus : Component {
    void Save(SaveStream&) override {}
};

void RegisterScenarioConditions(Types& types) {
    types.Add<ScenarioGiftsStatus>(20012);
    types.Add<HintReadStatus>(20013);
    types.Add<KnownAlready>();
    types.Add<ComesAfter>();
}

void Scenario::SetEntity(Entity& e) {
    MainController::SetEntity(e);
    scenarioSteps = &e.Settings<ScenarioStepsComponent>();
    scenarioStatusComponent = &e.GetOrAddComponent<ScenarioStatusComponent>();
    restrictOthers = Info().restrictOtherScenarios;
    // Older saves don't tell of gifts, but one that was running has given what it begins with.
    const auto& steps = scenarioSteps->steps;
    const bool hasGiven =
        Status() == ScenarioStatus::InProgress && !steps.empty() && dynamic_cast<const GiftStep*>(steps[0].get());
    if (hasGiven && !e.GetComponent<ScenarioGiftsStatus>()) e.GetOrAddComponent<ScenarioGiftsStatus>().given = {0};
}

bool Scenario::TakeGift() {
    std::vector<int>& given = entity->GetOrAddComponent<ScenarioGiftsStatus>().given;
    const int gift = nextGift++;
    if (std::ranges::count(given, gift)) return false;
    given.push_back(gift);
    if (const auto* tutorial = ServicesRegistry::Get<Tutorial>()) {
        std::vector<int>& ever = tutorial->GetEntity().GetOrAddComponent<ScenarioGiftsStatus>().given;
        if (std::ranges::count(ever, entity->BlueprintId() + gift)) return false;
        ever.push_back(entity->BlueprintId() + gift);
    }
    Message::Publish(ScenarioGiftMessage{entity->BlueprintId(), gift});
    return true;
}

bool Scenario::InStatus(ScenarioStatus mask) const {
    return (static_cast<int32_t>(Status()) & static_cast<int32_t>(mask)) != 0;
}

void Scenario::SetStatus(ScenarioStatus status) {
    if (Status() == status) return;
    scenarioStatusComponent->status = status;
    PublishChanged(*scenarioStatusComponent, *entity);
}

void Scenario::Enable() {
    if (Status() == ScenarioStatus::Triggered) return;
    if (Status() == ScenarioStatus::Finished) return Disable();
    SetStatus(ScenarioStatus::WaitForTrigger);
    const Handle<Scenario> self = this;
    if (const auto* component = entity->GetStaticComponent<KnownAlready>()) {
        const auto known = std::make_shared<TriggersQueue>(component->triggers);
        Lifetime& waiting = UntilDisabled(*entity);
        waiting.Add(Subscription([known] { known->Cancel(); }));
        known->OnTrigger().Subscribe(waiting, [this] {
            if (!InStatus(ScenarioStatus::WaitForTrigger) && !InStatus(ScenarioStatus::Triggered)) return;
            restrictOthers = false;  // it never did
            OnStatesFinished(true);
        });
        known->Enable(entity.get());
        if (!self || isEnding) return;
    }
    std::vector<std::shared_ptr<ScenarioTrigger>> all;
    if (const auto* component = entity->GetStaticComponent<ComesAfter>()) all = component->triggers;
    all.insert(all.end(), scenarioSteps->triggers.begin(), scenarioSteps->triggers.end());
    triggers = std::make_shared<TriggersQueue>(std::move(all));
    triggers->OnTrigger().Subscribe(UntilDisabled(*entity), [this] { OnTrigger(); });
    triggers->Enable(entity.get());
}

void Scenario::OnTrigger() {
    if (Status() == ScenarioStatus::None || Status() == ScenarioStatus::WaitForTrigger) {
        SetStatus(ScenarioStatus::Triggered);
    }
}

void Scenario::Activate() {
    const auto* tutorial = ServicesRegistry::Get<Tutorial>();
    if (Info().oneShot && tutorial && tutorial->IsCompleted(Info().type))
        return OnStatesFinished(true);  // while it waited for its turn
    if (auto* autoPilot = ServicesRegistry::Get<IAutoPilot>()) {
        switch (autoPilot->ResolveTriggeredScenario(*this, *scenarioSteps)) {
            case ScenarioStatus::Finished: return OnStatesFinished(true);
            case ScenarioStatus::InProgress: break;
            default: throw ArgumentOutOfRange("status");
        }
    }
    SetStatus(ScenarioStatus::InProgress);
    stateMachine = std::make_shared<SequenceSSM>(entity.get());
    stateMachine->SetCallback([this, self = Handle<Scenario>(this)](IStackStateMachine& machine) {
        if (self) OnStatesFinished(machine.IsCompleted());
    });
    stateMachine->PushStates(CopiesOf(scenarioSteps->steps));
    stateMachine->Start();
}

void Scenario::OnStatesFinished(bool completed) {
    if (isEnding) return;
    if (completed) {
        if (auto* tutorial = ServicesRegistry::Get<Tutorial>()) tutorial->OnCompleted(*this);
        SetStatus(ScenarioStatus::Finished);
    }
    Disable();
}

void Scenario::Disable() {
    if (std::exchange(isEnding, true)) return;
    const bool isOver = InStatus(ScenarioStatus::CompletedSomehow);
    if (!isOver) Cancel();
    Entity& own = *entity;
    MainController::Disable();
    if (isOver) EntityDisableUtility::DestroyEntity(own);
}

void Scenario::Cancel() {
    if (Status() == ScenarioStatus::InProgress) {
        // For what its steps left running.
        auto interruption = std::make_shared<InterruptionComponent>();
        interruption->interruptionContext = InterruptionComponent::Cancel;
        PublishChanged(entity->AddOrReplace(interruption), *entity);
        if (stateMachine) stateMachine->Cancel();
    }
    if (triggers) triggers->Cancel();
    while (!leftBehind.empty()) {
        const Callback<void()> undo = std::move(leftBehind.back());
        leftBehind.pop_back();
        Guarded("scenario", undo);
    }
    SetStatus(ScenarioStatus::Canceled);
}

}  // namespace dawn
