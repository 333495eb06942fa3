#pragma once

#include <optional>

#include "framework/presentation/Effects.h"
#include "game/battles/BattleEffects.h"
#include "game/battles/BattlerUnit.h"

namespace dawn {

class BattleInstance;

// Something that can be seen or heard of a unit.
struct BattlerAgentEvent {
    enum class Kind {
        Attack,     // a blow begins, at `amount` times its usual speed
        Hit,        // the blow lands
        Skill,      // aimed at `place`
        Cast,       // its projectile, where it has one, needs `amount` seconds to `place`
        SkillDone,  // its effects have worked at `place`
        SkillOver,  // the battle was over first: they never will
        Damage,
        Heal,
        Shield,  // it gets a shield of `amount`
        Effect,  // `effect` shows on it
    };
    Kind kind;
    float amount = 0;
    float modifier = 1;  // of damage: how the factions do against each other
    Vector3 place;
    const WorldEffectInfo* effect = nullptr;
    const SkillInfo* skill = nullptr;
};

// A unit on the field: where it stands, what it does at present and what it suffers. Nothing of it depends on frames or
// on being seen; whoever shows it follows its events.
class BattlerAgent : public Mortal {
public:
    static constexpr float AGENT_START_ENERGY = 25, AGENT_MAX_ENERGY = 100;
    static constexpr float MAX_OFFSET_FROM_TARGET = 3;

    explicit BattlerAgent(std::shared_ptr<BattlerUnitInfo> unit);

    BattlerUnitInfo& Info() const { return *unit; }
    const std::shared_ptr<BattlerUnitInfo>& Unit() const { return unit; }
    BattleSide Side() const { return unit->Side; }
    const Property<bool>& Alive() const { return alive; }
    Stream<BattlerAgentEvent> Events() const { return events.Stream(); }

    // ---- what it is worth at present ----

    float Attack() const { return AtLeastZero(BattleStat::Attack, unit->Attack); }
    float Defence() const { return AtLeastZero(BattleStat::Defence, unit->Defence); }
    float MaxHealth() const { return AtLeastZero(BattleStat::Health, unit->Health); }
    float EnergyPerSecond() const { return AtLeastZero(BattleStat::EnergyPerSecond, unit->EnergyPerSecond()); }
    float DamageReduction() const { return Stat(BattleStat::DamageReduction, 0); }   // percent
    float AttackSpeed() const { return AtLeastZero(BattleStat::AttackSpeed, 100); }  // percent
    float CurrentHealth() const { return unit->CurrentHealth; }
    float HealthShare() const { return MaxHealth() > 0 ? CurrentHealth() / MaxHealth() : 0; }
    BattlerAgentStatModifiers StatModifiers;
    BattlerAgentEffectsContainer TemporaryEffects{*this};

    // ---- what happens to it ----

    // `modifier` is only shown. `by` is told how much damage it has done.
    void ReceiveDamage(float amount, float modifier, BattlerAgent* by = nullptr);
    void Heal(float amount, BattlerAgent* by = nullptr);
    void AddShield(float amount);
    void AddEnergy(float amount);
    void RemoveEnergy(float amount);
    void UpdateStunCounter(int delta);
    const Property<bool>& IsStunned() const { return isStunned; }
    void PushTo(Vector3 offset, float seconds);
    void Show(const WorldEffectInfo& effect, const SkillInfo* skill);

    // What it has done in this battle.
    struct Deeds {
        float damage = 0, heal = 0;
    };
    Deeds deeds;

    // ---- where it is ----

    Vector3 Position() const { return position; }
    Vector3 Facing() const { return facing; }
    void PlaceAt(Vector3 place, Vector3 lookingTo);
    void MoveTo(Vector3 place) { destination = place; }
    void StopMoving() { destination.reset(); }
    bool IsMoving() const { return destination && pushes.empty(); }
    // Sets the place in its row where the unit stands.
    void SetMoveTarget(Vector3 place) { standingPoint = place; }
    // Where the unit goes: its place in the row, or a few steps from there towards a target that it can't reach.
    Vector3 MoveTarget() const;
    bool IsBeyondMoveTarget() const { return Distance(position, MoveTarget()) > MAX_OFFSET_FROM_TARGET; }

    // ---- what it does ----

    // The unit that this one attacks; none once that is dead.
    BattlerAgent* Target() const { return target && target->Alive() ? target.Get() : nullptr; }
    void SetTarget(BattlerAgent* unit);
    void StartAttack();
    bool IsAttacking() const { return attackTime.has_value(); }

    // Whether it is alive, has energy enough, and somebody is there to use the skill on.
    bool CanUseSkill();
    // Uses the skill and takes the energy for it. False, and nothing happens, when it can't.
    bool UseSkill();
    void StartSkill(Vector3 place);  // whatever energy it has
    bool IsUsingSkill() const { return skillTime.has_value(); }
    // Whom the attack or skill is aimed at whose effects work at this moment.
    BattlerAgent* SkillTarget() const { return skillTarget; }

    // ---- for the battle ----

    void SetBattle(BattleInstance* value);
    // Lets time pass for its effects and its energy.
    void OnUpdate(float seconds);
    // Moves it, and what it has thrown, which flies on after its death.
    void Advance(float seconds);

private:
    struct Push {
        Vector3 velocity;
        float timeLeft;
    };
    struct Projectile {
        Vector3 place;
        float distance;
    };
    float Stat(BattleStat stat, float base) const { return StatModifiers[static_cast<size_t>(stat)].GetValue(base); }
    float AtLeastZero(BattleStat stat, float base) const { return std::max(0.0f, Stat(stat, base)); }
    void Die();
    void Walk(float seconds);
    void TurnTo(Vector3 direction, float seconds);
    void AdvanceAttack(float seconds);
    void AdvanceSkill(float seconds);
    void OnHit();
    void OnSkill();
    template <class Apply>
    void ApplyToTarget(Apply apply);

    const std::shared_ptr<BattlerUnitInfo> unit;
    const FightingSettings& fighting;
    const FightingSettings::Move attackMove, skillMove;
    Handle<BattleInstance> battle;
    Property<bool> alive{true}, isStunned{false};
    int stunEffectsActive = 0;

    Vector3 position, facing{0, 0, 1}, standingPoint;
    std::optional<Vector3> destination;
    std::vector<Push> pushes;

    Handle<BattlerAgent> target;
    BattlerAgent* skillTarget = nullptr;
    std::optional<float> attackTime, skillTime;  // since the attack or the skill began
    Vector3 aim;
    std::vector<Projectile> projectiles;
    Subject<BattlerAgentEvent> events;
};

}  // namespace dawn
