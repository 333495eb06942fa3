/*
 * Runs a fight between two sides in fixed steps. The controller puts agents on the field and sets
 * the game's speed, and the battle takes its own copy of that list and sorts the living into
 * teams. A tick lets time pass for the units, gives one of them its turn, then looks whether the
 * fight is over. Deaths and blows come back through subscriptions that end with the battle. Start
 * is needed only for a battle that runs on the game's clock.
 */
#include "game/battles/BattleInstance.h"

#include <algorithm>
#include <utility>

#include "engine/content/Assets.h"

namespace dawn {

// ---- who lets them fight ----

const BattleFieldLayout& IBattleController::Layout() const {
    static const BattleFieldLayout usual;
    const auto* unique = Assets::Get().FindUnique<BattleFieldLayout>();
    return unique ? *unique : usual;
}

// A pause wins over the chosen mode. Otherwise X2 gives 1.2 * 2 = 2.4 and X4 gives 4.8.
float IBattleController::TimeScale() const {
    if (realPause) return 0;
    switch (TimeScaleMode()) {
        case BattlerTimeScaleMode::X2: return TIME_SCALE_GLOBAL_MULTIPLIER * 2;
        case BattlerTimeScaleMode::X4: return TIME_SCALE_GLOBAL_MULTIPLIER * 4;
        default: return TIME_SCALE_GLOBAL_MULTIPLIER;
    }
}

void IBattleController::ToggleRealPause(bool isPause) {
    realPause = isPause;
    // Outside an active battle the chosen mode doesn't count: the game runs at 1, or at 0 while
    // paused.
    Frame::Get().SetTimeScale(currentState == BattleState::Active ? TimeScale() : isPause ? 0 : 1);
}

void IBattleController::Field(std::initializer_list<const UnitGroup*> sides) {
    // Agents that are found again move from `before` back into the list, so what remains in
    // `before` at the end has left the field.
    BattlerAgents before = std::exchange(agents, {}), added;
    for (const UnitGroup* side : sides) {
        for (const auto& unit : side->Units()) {
            if (!unit) continue;
            const auto found = std::ranges::find(before, unit, &BattlerAgent::Unit);
            const bool isNew = found == before.end();
            agents.push_back(isNew ? std::make_shared<BattlerAgent>(unit) : *found);
            if (isNew) added.push_back(agents.back());
            else before.erase(found);
        }
    }
    BattleRows::LineUp(agents, Layout());
    currentState = BattleState::NotActive;
    realPause = false;
    // Told last, so that listeners find the new line-up, places and state complete.
    for (const auto& agent : before) agentRemoved.Emit(agent);
    for (const auto& agent : added) agentAdded.Emit(agent);
}

// ---- the fight ----

BattleInstance::BattleInstance(IBattleController& controller)
    : controller(controller), units(controller.Agents()), rows(units, controller.Layout()) {
    for (const auto& unit : units) {
        // The dead stay in `units` but join no team, so they get no turn and don't keep their side
        // in the fight.
        if (!unit->Alive()) continue;
        Team& team = TeamOf(unit->Side());
        team.agents.push_back(unit.get());
        team.count = static_cast<int>(team.agents.size());
        unit->SetBattle(this);
        unit->Alive().Changes().Subscribe(life, [this, agent = unit.get()] { OnDied(*agent); });
        unit->Events().Subscribe(life, [this](const BattlerAgentEvent& event) {
            // The amount is what was dealt before the shield took its part, so a blow that a
            // shield swallows whole still ends the peace.
            if (event.kind == BattlerAgentEvent::Kind::Damage && event.amount > 0) lastBlow = ticks;
        });
    }
}

void BattleInstance::Start() {
    if (isDisposed || std::exchange(isSeen, true)) return;
    Frame::Get().AfterAndEvery(life, 0, TICK_TIME, [this] { Tick(); });
    controller.TimeScaleMode().Subscribe(life, [this] { controller.ResumeTime(); });
    controller.currentState = BattleState::Active;
}

void BattleInstance::Dispose() {
    if (std::exchange(isDisposed, true)) return;
    // Both end before the units are released, so nothing that SetBattle sets off comes back to
    // this battle.
    onFinished.End();
    life.End();
    for (const auto& unit : units) unit->SetBattle(nullptr);
    if (isSeen) Frame::Get().SetTimeScale(1);
}

void BattleInstance::OnDied(BattlerAgent& agent) {
    Team& team = TeamOf(agent.Side());
    const auto found = std::ranges::find(team.agents, &agent);
    const int index = static_cast<int>(found - team.agents.begin());
    team.agents.erase(found);
    // Keeps the turn with the same unit when one before it falls: with three units and the counter
    // at 2, the first one's death makes it 1.
    if (team.nextAgentIndex >= index) --team.nextAgentIndex;
    team.count = static_cast<int>(team.agents.size());
    rows.Update();
}

void BattleInstance::Tick() {
    if (isDisposed) return;
    ++ticks;
    // Effects and energy come before movement and blows, and only for the living. Advance below
    // also runs for the dead, whose projectiles fly on.
    for (size_t i = units.size(); i-- > 0;) {
        if (units[i]->Alive()) units[i]->OnUpdate(TICK_TIME);
    }
    for (const auto& unit : units) unit->Advance(TICK_TIME);
    if (BattlerAgent* agent = GetNextAgent()) Act(*agent);
    // If both sides are empty, the player has won. A stalemate with enemies left counts as lost.
    if (enemy.agents.empty() || player.agents.empty() || IsStalemate()) Finish(enemy.agents.empty());
}

bool BattleInstance::IsStalemate() const {
    // At 0.05 seconds a tick, that is 6000 ticks in all, or 600 since the last blow or the start.
    return Seconds() >= Longest || static_cast<float>(ticks - lastBlow) * TICK_TIME >= LongestPeace;
}

// The sides take turns, also when one has nobody left.
BattlerAgent* BattleInstance::GetNextAgent() {
    // The player's side begins. With three units on a side, each has its turn every sixth tick, or
    // 0.3 seconds.
    Team& team = std::exchange(isEnemyTurn, !isEnemyTurn) ? enemy : player;
    if (team.agents.empty()) return nullptr;
    const int index = team.nextAgentIndex++ % static_cast<int>(team.agents.size());
    // The counter can be -1 after a death, and % keeps the sign.
    return team.agents[static_cast<size_t>(std::max(index, 0))];
}

void BattleInstance::Act(BattlerAgent& agent) {
    const bool isStunned = agent.IsStunned();
    if (!isStunned && !agent.Target()) {
        const TargetSelector closest{SkillTargetType::Closest, SideType::Enemy};
        agent.SetTarget(closest.FindTarget(agent, units));
    }
    const bool mayUseSkill = controller.PlayerSkills() || (!isStunned && agent.Side() == BattleSide::Enemy);
    if (mayUseSkill && !agent.IsAttacking()) agent.UseSkill();
    if (isStunned || agent.IsAttacking() || agent.IsUsingSkill()) return;
    // Set anew at each turn, since the target may have moved or changed.
    agent.MoveTo(agent.MoveTarget());
    if (!agent.Target() || agent.IsBeyondMoveTarget()) return;
    agent.StartAttack();
    agent.StopMoving();
}

void BattleInstance::Finish(bool success) {
    // A listener may destroy the battle while it is told the result. The handle is empty then, and
    // no member may be touched.
    const auto self = Handle(this);
    if (isSeen) controller.currentState = BattleState::Finished;
    onFinished.Emit(success);
    if (self) Dispose();
}

}  // namespace dawn
