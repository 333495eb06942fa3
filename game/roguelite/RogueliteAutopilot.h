#pragma once

#include "game/events/EventAutopilot.h"

namespace dawn {

// Plays runs: builds, looks in again later, and takes home what it has earned.
class PlayRunsState : public OutingState {
public:
    using OutingState::OutingState;

private:
    bool IsMine(const BaseEventController& event) const override;
    bool TakeRewards() override;
    bool GoThere() override;
    bool PlayThere(BaseEventController& event) override;
    DateTime lastVisit;
};
struct PlayRuns : OutingConfig<PlayRunsState> {};

}  // namespace dawn
