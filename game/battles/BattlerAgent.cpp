/*
 * Plays out what one unit does and suffers, in whatever steps of time it is given. Walking, blows
 * and skills are states that Advance carries forward: a blow or skill is a running time that has
 * its effect when it passes a set moment. Health, shield and energy are kept in the unit's info,
 * so they outlast the agent, while places, targets and timers are its own. Whoever shows the unit
 * learns of it through the events. SetBattle comes first, because without a battle no effects are
 * applied.
 */
#include "game/battles/BattlerAgent.h"

#include <algorithm>
#include <utility>

#include "game/battles/BattleInstance.h"

namespace dawn {

using Kind = BattlerAgentEvent::Kind;

// The members are set in the order of their declaration: `fighting` needs `unit`, and the two
// moves need `fighting`. The timings are looked up once, here.
BattlerAgent::BattlerAgent(std::shared_ptr<BattlerUnitInfo> info)
    : unit(std::move(info)), fighting(unit->Fighting()), attackMove(fighting.Attack()), skillMove(fighting.Skill()) {
    unit->CurrentEnergy = AGENT_START_ENERGY;
}

// ---- what happens to it. Nothing does any more once it is dead ----

void BattlerAgent::ReceiveDamage(float amount, float modifier, BattlerAgent* by) {
    if (!alive) return;
    // With a reduction of 25 percent, 40 becomes 30. At 100 percent or more nothing is left, but
    // never less than zero, which would heal.
    const float damage = std::max(1 - DamageReduction() / 100, 0.0f) * amount, shield = unit->CurrentShield;
    // Counts only what could be taken: 30 damage against a shield of 10 and health of 15 adds 25.
    // It must be read before both change.
    if (by) by->deeds.damage += std::min(damage, shield + unit->CurrentHealth);
    events.Emit({.kind = Kind::Damage, .amount = damage, .modifier = modifier});
    unit->CurrentShield = std::max(shield - damage, 0.0f);
    if (damage <= shield) return;
    unit->CurrentHealth = unit->CurrentHealth - (damage - shield);
    if (unit->CurrentHealth <= 0) Die();
}

void BattlerAgent::Heal(float amount, BattlerAgent* by) {
    if (!alive) return;
    // Healing beyond the maximum isn't credited.
    if (by) by->deeds.heal += std::min(amount, MaxHealth() - unit->CurrentHealth);
    events.Emit({.kind = Kind::Heal, .amount = amount});
    unit->CurrentHealth = std::min(unit->CurrentHealth + amount, MaxHealth());
}

void BattlerAgent::AddShield(float amount) {
    if (!alive) return;
    events.Emit({.kind = Kind::Shield, .amount = amount});
    // Shields add up, but to no more than the unit's maximum health.
    unit->CurrentShield = std::min(unit->CurrentShield + amount, MaxHealth());
}

void BattlerAgent::AddEnergy(float amount) {
    unit->CurrentEnergy = std::min(unit->CurrentEnergy + amount, AGENT_MAX_ENERGY);
}
void BattlerAgent::RemoveEnergy(float amount) { unit->CurrentEnergy = std::max(unit->CurrentEnergy - amount, 0.0f); }

void BattlerAgent::UpdateStunCounter(int delta) {
    // Stuns are counted because they can overlap: when one of two ends, the counter is still 1 and
    // the unit stays stunned.
    stunEffectsActive += delta;
    isStunned = stunEffectsActive > 0;
    if (!isStunned) return;
    StopMoving();
    // This also breaks off a blow under way. A skill that has begun goes on.
    SetTarget(nullptr);
}

void BattlerAgent::PushTo(Vector3 offset, float seconds) {
    // Without a duration the unit is moved at once, which also keeps the division below from a
    // zero.
    if (seconds <= 0) position += offset;
    else pushes.push_back({offset / seconds, seconds});
}

void BattlerAgent::Show(const WorldEffectInfo& effect, const SkillInfo* skill) {
    events.Emit({.kind = Kind::Effect, .place = position, .effect = &effect, .skill = skill});
}

void BattlerAgent::Die() {
    StopMoving();
    SetTarget(nullptr);
    skillTime.reset();
    pushes.clear();
    // Set last, because the battle listens to it and takes the unit off its team; by then the unit
    // is at rest. Projectiles are left to land.
    alive = false;
}

// ---- where it is ----

void BattlerAgent::PlaceAt(Vector3 place, Vector3 lookingTo) {
    position = standingPoint = place;
    facing = lookingTo;
    StopMoving();
}

Vector3 BattlerAgent::MoveTarget() const {
    const Vector3 to = Target() ? Target()->position : standingPoint;
    // Measured from the place in the row, not from where the unit is now, so it can't be lured
    // away step by step. With a range of 2, a target 4 away draws it 2 forward, and one 9 away
    // only 3.
    const float lacking = Distance(standingPoint, to) - fighting.attackRange;
    if (lacking <= 0) return standingPoint;
    return standingPoint + (to - standingPoint).Normalized() * std::min(lacking, MAX_OFFSET_FROM_TARGET);
}

void BattlerAgent::Walk(float seconds) {
    if (!pushes.empty()) {
        for (Push& push : pushes) {
            // The last step counts only the time that is left, so the push covers its offset and
            // no more.
            position += push.velocity * std::min(seconds, push.timeLeft);
            push.timeLeft -= seconds;
        }
        std::erase_if(pushes, [](const Push& push) { return push.timeLeft <= 1e-3f; });
        // A pushed unit doesn't walk. Its destination stays, and it goes on from there afterwards.
        return;
    }
    if (!destination) return;
    const float step = fighting.moveSpeed * seconds;
    const Vector3 way = *destination - position;
    // The last step would overshoot, so the unit is set down exactly on the spot.
    if (way.Length() <= step) {
        position = *destination;
        return StopMoving();
    }
    position += way.Normalized() * step;
    TurnTo(way, seconds);
}

void BattlerAgent::TurnTo(Vector3 direction, float seconds) {
    // Without a direction there is nothing to turn to.
    if (direction.SquaredLength() < 1e-6f) return;
    const Quaternion from = Quaternion::LookRotation(facing), to = Quaternion::LookRotation(direction);
    // Turns by a share of the angle that is left: half of it in a step of 0.05 seconds, all of it
    // from 0.1 seconds on.
    facing = Slerp(from, to, std::min(seconds * 10, 1.0f)) * Vector3{0, 0, 1};
}

// ---- what it does ----

void BattlerAgent::SetTarget(BattlerAgent* other) {
    // A blow belongs to its target, so it is dropped even if the same target is set again.
    attackTime.reset();
    target = other;
}

// Needs a living target, which Act has checked before.
void BattlerAgent::StartAttack() {
    attackTime = 0;
    events.Emit({.kind = Kind::Attack, .amount = AttackSpeed() / 100, .place = Target()->position});
}

void BattlerAgent::AdvanceAttack(float seconds) {
    if (!attackTime) return;
    if (!Target()) return SetTarget(nullptr);
    TurnTo(Target()->position - position, seconds);
    const float before = *attackTime;
    *attackTime += seconds * AttackSpeed() / 100;
    // Strikes in the one step that passes the moment: for 0.42 at usual speed, the step from 0.40
    // to 0.45.
    if (before < attackMove.at && *attackTime >= attackMove.at) OnHit();
    // Asked again, because the effects of the hit may have ended the blow.
    if (attackTime && *attackTime >= attackMove.seconds) attackTime.reset();
}

// Effects can read SkillTarget only while `apply` runs. It is null if the target has died or there
// is none.
template <class Apply>
void BattlerAgent::ApplyToTarget(Apply apply) {
    if (!battle) return;
    skillTarget = Target();
    apply(battle->Units());
    skillTarget = nullptr;
}

void BattlerAgent::OnHit() {
    events.Emit({.kind = Kind::Hit, .place = Target()->position});
    ApplyToTarget([this](const BattlerAgents& units) { unit->AutoAttack().ApplyEffects(*this, units); });
}

bool BattlerAgent::CanUseSkill() {
    // The order matters: the skill and the battle must be there before the search for a target
    // uses them.
    return unit->Skill() && battle && alive && unit->CurrentEnergy >= AGENT_MAX_ENERGY &&
           unit->Skill()->target.FindTarget(*this, battle->Units());
}

bool BattlerAgent::UseSkill() {
    if (!CanUseSkill()) return false;
    RemoveEnergy(AGENT_MAX_ENERGY);
    StartSkill(unit->Skill()->target.FindTarget(*this, battle->Units())->position);
    return true;
}

void BattlerAgent::StartSkill(Vector3 place) {
    // The aim is a place, not a unit, so it doesn't follow a target that moves on.
    aim = place;
    skillTime = 0;
    attackTime.reset();
    StopMoving();
    events.Emit({.kind = Kind::Skill, .place = aim, .skill = unit->Skill()});
}

void BattlerAgent::AdvanceSkill(float seconds) {
    if (!skillTime) return;
    TurnTo(aim - position, seconds);
    // The dash follows the facing, so the unit turns first.
    position += facing * (fighting.skillDash * seconds);
    const float before = *skillTime;
    *skillTime += seconds;
    if (before < skillMove.at && *skillTime >= skillMove.at) OnSkill();
    if (skillTime && *skillTime >= skillMove.seconds) skillTime.reset();
}

void BattlerAgent::OnSkill() {
    const SkillInfo* skill = unit->Skill();
    const bool flies = skill->castType == CastType::Projectile;
    const float distance = flies ? Distance(position, aim) : 0;
    // A projectile with 8 to fly at a speed of 16 needs 0.5 seconds. Other skills report 0 and
    // work at once.
    events.Emit({.kind = Kind::Cast, .amount = distance / fighting.projectileSpeed, .place = aim, .skill = skill});
    if (flies) return projectiles.push_back({aim, distance});
    ApplyToTarget([&](const BattlerAgents& units) { skill->ApplyEffects(*this, units); });
    events.Emit({.kind = Kind::SkillDone, .place = aim, .skill = skill});
}

// ---- for the battle ----

void BattlerAgent::SetBattle(BattleInstance* value) {
    battle = value;
    if (value) {
        // Cleared on entering, not on leaving, so the deeds can still be read after the battle.
        deeds = {};
        return;
    }
    // What was under way would strike in the next battle.
    const bool wasUsingSkill = skillTime || !projectiles.empty();
    attackTime.reset();
    skillTime.reset();
    projectiles.clear();
    pushes.clear();
    if (wasUsingSkill) events.Emit({.kind = Kind::SkillOver, .skill = unit->Skill()});
}

void BattlerAgent::OnUpdate(float seconds) {
    TemporaryEffects.OnUpdate(seconds);
    // Asked after the effects have run, so a stun that they change counts in this same step.
    if (!isStunned) AddEnergy(EnergyPerSecond() * seconds);
}

void BattlerAgent::Advance(float seconds) {
    for (Projectile& projectile : projectiles) projectile.distance -= fighting.projectileSpeed * seconds;
    // The small tolerance keeps a rounding remainder from costing another step.
    const auto hasLanded = [](const Projectile& projectile) { return projectile.distance <= 1e-5f; };
    // Searches from the start after each landing, since the effects may change the list.
    for (auto landed = projectiles.begin();
         (landed = std::ranges::find_if(projectiles, hasLanded)) != projectiles.end();) {
        const Vector3 place = landed->place;
        // Removed before its effects work, so that nothing they set off can land it again.
        projectiles.erase(landed);
        ApplyToTarget([&](const BattlerAgents& units) { unit->Skill()->ApplyEffects(*this, place, units); });
        events.Emit({.kind = Kind::SkillDone, .place = place, .skill = unit->Skill()});
    }
    if (!alive) return;
    Walk(seconds);
    AdvanceAttack(seconds);
    AdvanceSkill(seconds);
}

}  // namespace dawn
