#pragma once

#include "framework/scenarios/Scenario.h"

namespace dawn {

// Gives the player something, once: a scenario that was cut short begins anew, but gives nothing again.
class GiftStep : public InstantStep {
protected:
    virtual void Give() = 0;

private:
    void Do(IStackStateMachine& machine) final {
        Entity* entity = machine.GetContext<Entity>();
        auto* scenario = entity ? entity->MainController<Scenario>() : nullptr;
        if (!scenario || scenario->TakeGift()) Give();
    }
};

struct ScenarioGiftMessage {
    int blueprint;  // of the scenario
    int gift;       // which of its gifts, from 0
};

}  // namespace dawn
