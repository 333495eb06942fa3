#pragma once

#include <memory>
#include <string>
#include <vector>

#include "engine/base/Fields.h"
#include "engine/content/Asset.h"
#include "engine/reactive/Lifetime.h"
#include "framework/scenarios/ScenarioData.h"

// A player that is a program: on every tick it goes through its list of states until one of them does something. What
// they can do is up to the game.
namespace dawn {

struct AutopilotActionResult {
    bool IsSuccess = false;
    static AutopilotActionResult Success() { return {true}; }
    static AutopilotActionResult Fail() { return {false}; }
    explicit operator bool() const { return IsSuccess; }
};

// One attempt at one thing that players do.
class IAutopilotAction {
public:
    virtual ~IAutopilotAction() = default;
    virtual AutopilotActionResult Perform() = 0;
};

// One entry of the player's list. It decides on each tick whether to act, and how.
class IAutopilotState {
public:
    virtual ~IAutopilotState() = default;
    virtual void Init() {}
    virtual AutopilotActionResult Perform() = 0;
    virtual void Stop() {}
    // What it does, as lists name it: "BuyChest".
    virtual std::string Name() const;
};

// Tells that the player has done something.
struct AutopilotActedMessage {
    std::string what;
};

// Acts on every so many-th call only. Other calls count as failed, which leaves the tick to those after it.
class CounterAutopilotStateDecorator : public IAutopilotState {
public:
    CounterAutopilotStateDecorator(std::shared_ptr<IAutopilotState> state, int ticksInterval)
        : state(std::move(state)), ticksInterval(ticksInterval) {}
    void Init() override { state->Init(); }
    AutopilotActionResult Perform() override;
    void Stop() override { state->Stop(); }
    std::string Name() const override { return state->Name(); }

private:
    const std::shared_ptr<IAutopilotState> state;
    const int ticksInterval;
    int ticksCounter = 0;
};

class IAutopilotConfig {
public:
    virtual ~IAutopilotConfig() = default;
    virtual const std::string& Name() const = 0;
    virtual float TimeScale() const = 0;
    virtual float TickTime() const = 0;
    virtual std::vector<std::shared_ptr<IAutopilotState>> CreateStates() const = 0;
};

// An entry of the list as content names it. Each feature has entries of its own, and adds them to the list.
class ActionConfig : public Object {
public:
    int ticksInterval = 1;
    int priority = 0;  // those with a higher one are tried before those with a lower one
    AuxiliaryTutorialType after = AuxiliaryTutorialType::None;  // the lesson before which nobody has told him of it
    std::shared_ptr<IAutopilotState> CreateState() const;
    void Describe(Fields& fields) override;

protected:
    virtual std::shared_ptr<IAutopilotState> InnerCreateState() const = 0;
};

// An entry without anything to set, for a state that needs nothing:
//
//     struct BuyChest : SimpleActionConfig<BuyChestAutopilotState> {};
template <class State>
struct SimpleActionConfig : ActionConfig {
    std::shared_ptr<IAutopilotState> InnerCreateState() const override { return std::make_shared<State>(); }
};

// All that he tries. Of actions with the same priority, the first one is tried first.
class AutopilotActionsConfig : public Asset {
public:
    std::vector<std::shared_ptr<ActionConfig>> actions;
    void Describe(Fields& fields) override { FIELDS(actions); }
};

class AutopilotConfig : public Asset, public IAutopilotConfig {
public:
    float timeScale = 10, tickTime = 2;  // in seconds of the game
    Handle<const AutopilotActionsConfig> actions;

    const std::string& Name() const override { return Asset::Name(); }
    float TimeScale() const override { return timeScale; }
    float TickTime() const override { return tickTime; }
    std::vector<std::shared_ptr<IAutopilotState>> CreateStates() const override;
    void Describe(Fields& fields) override;
};

class AutopilotPlayer {
public:
    explicit AutopilotPlayer(const IAutopilotConfig& config) : config(config), states(config.CreateStates()) {}
    virtual ~AutopilotPlayer() = default;

    virtual void Start() = 0;
    virtual void Stop() = 0;

protected:
    virtual void SetTimeScale(float scale) = 0;
    virtual void StartProcessing();
    virtual void StopProcessing();

    const IAutopilotConfig& config;

private:
    void PerformAction();

    const std::vector<std::shared_ptr<IAutopilotState>> states;
    Lifetime processing;
};

class Types;
void RegisterAutopilot(Types& types);

}  // namespace dawn
