#include "engine/base/Fields.h"
#include "engine/base/Types.h"
#include "engine/frame/Frame.h"
#include "framework/core/MessageService.h"
#include "framework/scenarios/ScenarioStep.h"
#include "game/modules/Module.h"
#include "game/survivors/AgentsController.h"
#include "game/survivors/Happiness.h"
#include "game/survivors/Hydration.h"

// Triggers for scenarios and for what survivors say.
namespace dawn {

namespace {

// Fires when the average of a need over all survivors, from 0 to 1, is at least `above` and at most `below`.
struct AverageNeedTrigger : ScenarioTrigger, IPassingReason {
    StatType need = StatType::Food;
    float above = 0, below = 1;

    void OnEnable(Entity*) override {
        Frame::Get().Every(enabled, 3, [this] {
            if (IsStillSo()) InvokeOnTrigger();
        });
    }
    bool IsStillSo() const override {
        const auto* needs = ServicesRegistry::Get<IAverageNeeds>();
        const float now = needs ? needs->AveragePercent(need) : -1;
        return now >= above && now <= below;
    }
    void Describe(Fields& fields) override { FIELDS(need, above, below); }
};

struct DayPhaseTrigger : ScenarioTrigger, IPassingReason {
    PhaseType phase = PhaseType::Work;

    void OnEnable(Entity*) override {
        Message::Receive<PhaseStartedMessage>().Subscribe(enabled, [this](const PhaseStartedMessage& message) {
            if (message.Type == phase) InvokeOnTrigger();
        });
    }
    bool IsStillSo() const override {
        const auto agents = AgentsController::Current();
        return agents && agents->CurrentPhase() == phase;
    }
    void Describe(Fields& fields) override { FIELDS(phase); }
};

// Fires when the player gives somebody to drink.
struct DrinkTrigger : ScenarioTrigger {
    void OnEnable(Entity*) override {
        Message::Receive<AgentHydratedMessage>().Subscribe(enabled, [this] { InvokeOnTrigger(); });
    }
};

}  // namespace

void RegisterSurvivorTriggers(Types& types) {
    types.Add<DrinkTrigger>();
    types.Add<AverageNeedTrigger>();
    types.Add<DayPhaseTrigger>();
}

}  // namespace dawn
