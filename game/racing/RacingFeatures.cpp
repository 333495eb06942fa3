/*
 * Ties races to quests, scenarios and the autopilot: quests count finished races by the player's
 * place, a scenario step starts a race, and an autopilot action starts races and collects their
 * results. Apart from the counting, which listens to messages, everything goes through
 * RacingEventController::Current(). That can be null, so each use checks it first.
 * RegisterRacingFeatures adds the types to the registry.
 */
#include "framework/autopilot/AutopilotPlayer.h"
#include "framework/core/MessageService.h"
#include "framework/scenarios/ScenarioStep.h"
#include "framework/ui/UiManager.h"
#include "framework/ui/popups/Notifications.h"
#include "game/quests/LaterQuest.h"
#include "game/quests/QuestAutopilot.h"
#include "game/racing/RacingEvent.h"
#include "game/racing/RacingScreenIds.h"

// What quests, scenarios and the automated player have to do with races.
namespace dawn {

// Asks for races that end among the first three.
struct ReachRacingPrizePlaceQuestInfo : LaterQuestInfo {
    void Follow(Quest& quest) const override {
        // The virtual WorstPlace sets the limit, so the first-place quest inherits this filter:
        // second place counts with a limit of 3, but not with 1.
        quest.Count(Message::Receive<RacingEventFinishedMessage>().Where(
            [this](const auto& race) { return race.PlayerPlace() <= WorstPlace(); }));
    }
    bool IsPossibleWithin(TimeSpan time) const override {
        const auto* races = RacingEventController::Current();
        return CreationConditionMet() && races && races->IsRaceWithin(time);
    }
    Callback<void()> HelperAction() const override {
        return [] {
            const auto* races = RacingEventController::Current();
            // Without a running race there is no instance to hand to the start screen, so a
            // warning appears instead.
            if (!races || !races->Instance().Get()) return ShowWarning(LocalizableText{"{quests.noRace}"}.Localize());
            UiManager::Get().ShowUiElement(Screens::RacingEventStartScreen, races->Instance().Get());
        };
    }
    virtual int WorstPlace() const { return 3; }
};
// Asks for races that the player wins.
struct ReachRacingPrizeFirstPlaceQuestInfo : ReachRacingPrizePlaceQuestInfo {
    int WorstPlace() const override { return 1; }
};

// Begins the race of that entry, whatever the time.
struct StartRacingEventStep : ScenarioStep {
    void Describe(Fields& fields) override { FIELDS(index, showScreen); }
    void PerformState(IStackStateMachine& machine) override {
        if (auto* races = RacingEventController::Current()) {
            races->ForceStart(index);
            // Checked again after ForceStart, since the instance can still be empty.
            if (showScreen && races->Instance().Get())
                UiManager::Get().ShowUiElement(Screens::RacingEventStartScreen, races->Instance().Get());
        }
        // Reported even when there is no controller, so that the scenario does not wait here
        // forever.
        machine.StateCompleted(*this);
    }
    int index = 0;
    bool showScreen = true;
};

// Whatever else the automated player does brings it forward.
struct RaceState : IAutopilotState {
    AutopilotActionResult Perform() override {
        auto* races = RacingEventController::Current();
        if (!races) return AutopilotActionResult::Fail();
        // TryFinish only asks whether a result is waiting; FinishEvent below does the finishing.
        // With none waiting, the outcome of TryStart becomes the result of this action.
        if (!races->TryFinish()) return {races->TryStart(true)};
        races->FinishEvent();
        return AutopilotActionResult::Success();
    }
};
struct Race : SimpleActionConfig<RaceState> {};

void RegisterRacingFeatures(Types& types) {
    types.Add<ReachRacingPrizePlaceQuestInfo>();
    types.Add<ReachRacingPrizeFirstPlaceQuestInfo>();
    FulfilByPlaying<ReachRacingPrizePlaceQuestInfo, ReachRacingPrizeFirstPlaceQuestInfo>();
    types.Add<StartRacingEventStep>();
    types.Add<Race>();
}

}  // namespace dawn
