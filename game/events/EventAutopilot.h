#pragma once

#include "engine/system/DateTime.h"
#include "framework/autopilot/AutopilotPlayer.h"

namespace dawn {

class BaseEventController;

// Goes to events as a person does: first he looks after his own city, and after a while he comes back to it.
class OutingState : public IAutopilotState {
public:
    OutingState(int ticksAtHome, int ticksThere) : ticksAtHome(ticksAtHome), ticksThere(ticksThere) {}
    AutopilotActionResult Perform() override;

protected:
    virtual bool IsMine(const BaseEventController& event) const = 0;
    virtual bool TakeRewards() = 0;  // takes those of events that are over, which would else cover the city
    virtual bool GoThere() = 0;
    virtual bool PlayThere(BaseEventController& event) = 0;
    int TicksHere() const { return ticks; }  // counted since he came, or opened the game

private:
    const int ticksAtHome, ticksThere;
    int ticks = 0;
    bool isThere = false;
};

// Spends the event's books on a skill.
bool LearnSkill();

// The settings of such a state.
template <class State>
struct OutingConfig : ActionConfig {
    int ticksAtHome = 45, ticksThere = 45;
    std::shared_ptr<IAutopilotState> InnerCreateState() const override {
        return std::make_shared<State>(ticksAtHome, ticksThere);
    }
    void Describe(Fields& fields) override {
        ActionConfig::Describe(fields);
        FIELD(ticksAtHome, AtLeast(0));
        FIELD(ticksThere, AtLeast(1));
    }
};

// Opens gates, buys trucks, reads books and plays with what chips there are.
class VisitEventsState : public OutingState {
public:
    using OutingState::OutingState;

private:
    bool IsMine(const BaseEventController& event) const override;
    bool TakeRewards() override;
    bool GoThere() override;
    bool PlayThere(BaseEventController& event) override;
    DateTime lastVisit;
};
struct VisitEvents : OutingConfig<VisitEventsState> {};

}  // namespace dawn
