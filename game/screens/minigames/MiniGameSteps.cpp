/*
 * Lets a scenario open either mini game. Each step carries a few described fields, and
 * PerformState replaces the step's state on the machine with one that shows the screen, handing it
 * a context made from those fields. Unless a scenario sets them otherwise, the player can neither
 * lose nor leave early.
 */
#include "engine/base/Types.h"
#include "framework/scenarios/ScenarioStep.h"
#include "framework/ui/UiStates.h"
#include "game/city/CenterController.h"
#include "game/city/CityScreenIds.h"
#include "game/city/RoadChaseContext.h"
#include "game/city/WallDefenceContext.h"
#include "game/minigames/MiniGameScreenIds.h"
#include "game/modes/VirodaMode.h"

namespace dawn {

namespace {

// These steps go on as soon as the game is there.
struct PlayRoadChaseStep : ScenarioStep {
    int centerIndex = 0;
    bool isImmortal = true, canExitManually = false;

    void Describe(Fields& fields) override { FIELDS(centerIndex, isImmortal, canExitManually); }
    void PerformState(IStackStateMachine& machine) override {
        // The cast gives null for a center of another kind. The screen then takes the current city
        // instead.
        auto* center = dynamic_cast<CenterController*>(VirodaMode::Get()->GetCenter(centerIndex));
        machine.ReplaceState(ShowUiElements(Screens::RoadChaseScreen,
                                            RoadChaseScreenContext{center, isImmortal, canExitManually}, true));
    }
};

struct PlayWallDefenceStep : ScenarioStep {
    bool isImmortal = true, canExitManually = false;

    void Describe(Fields& fields) override { FIELDS(isImmortal, canExitManually); }
    void PerformState(IStackStateMachine& machine) override {
        // The two empty members are the callbacks for won and lost, so nobody is told of the
        // result when the player leaves.
        machine.ReplaceState(ShowUiElements(Screens::WallDefenceScreen,
                                            WallDefenceScreenContext{{}, {}, isImmortal, canExitManually}, true));
    }
};

}  // namespace

void RegisterMiniGameSteps(Types& types) {
    types.Add<PlayRoadChaseStep>();
    types.Add<PlayWallDefenceStep>();
}

}  // namespace dawn
