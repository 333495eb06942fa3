/*
 * Gives scripted scenarios their steps around the roguelite, technology and gambling screens. Two
 * of them pick an element out of a screen for their base step, and the other two hold the scenario
 * until a state is reached and then report to the state machine. RegisterRogueliteSteps adds all
 * four to the registry of types.
 */
#include "engine/frame/Frame.h"
#include "framework/scenarios/InputObjects.h"
#include "game/screens/roguelite/RogueliteDraw.h"
#include "game/screens/roguelite/RogueliteMap.h"
#include "game/screens/roguelite/RogueliteTechnologies.h"

namespace dawn {

namespace {

struct FindRogueliteDifficultyStep : FindUiElementAndSetAsContext<RogueliteMapScreen> {
    Behaviour* GetElement(RogueliteMapScreen& screen) const override { return screen.startFooter.Get(); }
};

struct FindTechnologyButtonStep : FindUiElementAndSetAsContext<EventTechnologiesScreen> {
    int index = 0;
    void Describe(Fields& fields) override { FIELDS(index); }
    Behaviour* GetElement(EventTechnologiesScreen& screen) const override {
        // An index past the last button gives null here, and that null is passed on rather than
        // read through.
        const TechnologyInfoMiniPanel* panel = screen.GetPanel(index);
        return panel ? panel->button.Get() : nullptr;
    }
};

struct WaitForRogueliteFinalRewardClaimedStep : ScenarioStep {
    void PerformState(IStackStateMachine& machine) override {
        const auto* reward = ServicesRegistry::Get<RogueliteFinalRewardController>();
        // Without the controller no status could ever arrive, so the step completes at once and
        // the scenario goes on.
        if (!reward) return machine.StateCompleted(*this);
        reward->FinalRewardStatus()
            .Stream()
            .First([](auto status) { return status == FinalRewardControllerStatus::Empty; })
            .Subscribe(running, [this, &machine] { machine.StateCompleted(*this); });
    }
};

// Waits until the card that is meant lies open, or the player has left.
struct WaitForTargetGambleCardOpenedStep : ScenarioStep {
    void PerformState(IStackStateMachine& machine) override {
        // True means that the step has completed. Only an open screen without its card keeps it
        // waiting; a closed screen counts as done.
        const auto look = [this, &machine] {
            const auto* screen = UiManager::Get().GetActiveUiElement<EventGamblingScreen>();
            if (screen && !screen->GetTutorialCard()) return false;
            machine.StateCompleted(*this);
            return true;
        };
        // The first look happens at once, so the step may complete within this very call and never
        // subscribe to the frame.
        if (!look()) Frame::Get().On(FrameStep::Late).Subscribe(running, look);
    }
};

}  // namespace

void RegisterRogueliteSteps(Types& types) {
    types.Add<FindRogueliteDifficultyStep>();
    types.Add<FindTechnologyButtonStep>();
    types.Add<WaitForRogueliteFinalRewardClaimedStep>();
    types.Add<WaitForTargetGambleCardOpenedStep>();
}

}  // namespace dawn
