#pragma once

#include <initializer_list>

#include "engine/frame/Frame.h"
#include "framework/core/ServicesRegistry.h"
#include "game/battles/BattleField.h"

// One fight:
//
//     BattleInstance battle(controller);
//     battle.OnFinished().Subscribe(life, [](bool won) { ... });
//     battle.Start();                         // on the game's clock, as fast as the controller says
//     while (battle.IsRunning()) battle.Tick();  // or at once, unseen
//
// It counts in steps of its own, so the same units fight the same battle at every speed, seen or not.
namespace dawn {

#define BATTLER_TIME_SCALE_MODES(X) X(X1, 0) X(X2, 1) X(X4, 2)
NAMED_ENUM(BattlerTimeScaleMode, uint8_t, BATTLER_TIME_SCALE_MODES)

#define BATTLE_STATES(X) X(NotActive, 0) /* both sides line up */ X(Active, 1) X(Finished, 2)
NAMED_ENUM(BattleState, int32_t, BATTLE_STATES)

// Who lets units fight: the campaign, the arena. ServicesRegistry::Get<IBattleController>() is the one whose field is
// open.
class IBattleController {
public:
    static constexpr float TIME_SCALE_GLOBAL_MULTIPLIER = 1.2f;
    virtual ~IBattleController() = default;

    virtual const Property<BattlerTimeScaleMode>& TimeScaleMode() const = 0;
    // Whether the player's units use their skills by themselves.
    virtual const Property<bool>& PlayerSkills() const = 0;
    virtual const BattleFieldLayout& Layout() const;
    // The state of the battle that is to be seen.
    const Property<BattleState>& CurrentState() const { return currentState; }

    // All on the field, in the order in which they came.
    const BattlerAgents& Agents() const { return agents; }
    Stream<std::shared_ptr<BattlerAgent>> AgentAdded() const { return agentAdded.Stream(); }
    Stream<std::shared_ptr<BattlerAgent>> AgentRemoved() const { return agentRemoved.Stream(); }

    // How fast the game runs while they fight.
    float TimeScale() const;
    // A screen over the battle holds it up, and lets it go on.
    void ToggleRealPause(bool isPause);
    void ResumeTime() { Frame::Get().SetTimeScale(TimeScale()); }

protected:
    // Puts exactly these units on the field, lined up for the next battle. Who was there already stays the same agent.
    void Field(std::initializer_list<const UnitGroup*> sides);

private:
    friend class BattleInstance;
    Property<BattleState> currentState{BattleState::NotActive};
    BattlerAgents agents;
    Subject<std::shared_ptr<BattlerAgent>> agentAdded, agentRemoved;
    bool realPause = false;
};

// What fills a stage of the arena: a battle, or a walk to the flag.
class IStageInstance {
public:
    virtual ~IStageInstance() = default;
    // Tells once, when it is over, whether the player has won.
    virtual Stream<bool> OnFinished() const = 0;
    virtual void Start() = 0;
    virtual void Dispose() = 0;
};

class BattleInstance : public Mortal, public IStageInstance {
public:
    static constexpr float TICK_TIME = 0.05f;
    // In seconds. The player has lost when he hasn't won by then, or when nobody was hurt for so long.
    static constexpr float Longest = 300, LongestPeace = 30;

    // Begins with all units that are on the controller's field now.
    explicit BattleInstance(IBattleController& controller);
    ~BattleInstance() override { Dispose(); }

    // Does nothing once the battle has been disposed of.
    void Start() override;
    void Dispose() override;
    Stream<bool> OnFinished() const override { return onFinished.Stream(); }
    bool IsRunning() const { return !isDisposed; }

    void Tick();
    // How long the battle has lasted, in its own time.
    float Seconds() const { return static_cast<float>(ticks) * TICK_TIME; }

    const BattlerAgents& Units() const { return units; }
    const Property<int>& PlayerUnits() const { return player.count; }
    const Property<int>& EnemyUnits() const { return enemy.count; }

private:
    // The units of one side that are alive, and whose turn it is.
    struct Team {
        std::vector<BattlerAgent*> agents;
        Property<int> count;
        int nextAgentIndex = 0;
    };
    Team& TeamOf(BattleSide side) { return side == BattleSide::Player ? player : enemy; }
    void OnDied(BattlerAgent& agent);
    BattlerAgent* GetNextAgent();
    void Act(BattlerAgent& agent);
    bool IsStalemate() const;
    void Finish(bool success);

    IBattleController& controller;
    const BattlerAgents units;
    Team player, enemy;
    BattleRows rows;
    bool isEnemyTurn = false, isSeen = false, isDisposed = false;
    int ticks = 0, lastBlow = 0;
    Subject<bool> onFinished;
    Lifetime life;
};

}  // namespace dawn
