#pragma once

#include <memory>
#include <vector>

#include "engine/motion/Animator.h"
#include "framework/entities/Component.h"
#include "game/battles/Skills.h"

namespace dawn {

#define BATTLE_SIDES(X) X(Player, 0) X(Enemy, 1)
NAMED_ENUM(BattleSide, int32_t, BATTLE_SIDES)

// How a unit fights, set on its figure's blueprint. A figure without it has these values.
struct FightingSettings : SettingsComponent {
    float moveSpeed = 4;  // units a second
    float attackRange = 2;
    float projectileSpeed = 16;        // of what its skill throws
    float skillDash = 0;               // how fast it storms ahead while it uses its skill
    Handle<AnimatorController> moves;  // without one, it moves as all people do

    // How long it takes, and when it has its effect: what the figure's clips say.
    struct Move {
        float seconds, at;
    };
    Move Attack() const { return Find("Attack", "OnHit", {0.9f, 0.42f}); }
    Move Skill() const { return Find("Skill", "OnSkill", {1.2f, 0.6f}); }
    AnimatorController* Moves() const;
    void Describe(Fields& fields) override;

private:
    Move Find(std::string_view state, std::string_view event, Move otherwise) const;
};

// A hero or an enemy as he fights. His wounds are his own: in the arena he takes them from one battle to the next.
class BattlerUnitInfo : public Mortal {
public:
    BattlerUnitInfo(const BaseCardConfig& config, int starLevel, int level, BattleSide side, bool isBoss = false);

    const BaseCardConfig& CardConfig;
    const BattleSide Side;
    const bool IsBoss;
    const int StarLevel, Level;
    const float Attack, Defence, Health, Power;
    Property<float> CurrentHealth, CurrentShield, CurrentEnergy;

    const SkillInfo* Skill() const { return skill; }  // may be none
    int SkillLevel() const { return skill ? skill->CurrentLevel(Level) : 1; }
    const AutoAttackInfo& AutoAttack() const;
    // A full bar of 100 for each use of his skill.
    float EnergyPerSecond() const { return skill ? 100 / skill->cooldown : 0; }
    float Scale() const { return IsBoss ? 1.3f : 1; }
    const FightingSettings& Fighting() const;

private:
    const SkillInfo* const skill;
};

// The units of one side, by the slots in which they stand. Some may be empty.
class UnitGroup : public Mortal {
public:
    using Unit = std::shared_ptr<BattlerUnitInfo>;

    static float PowerOf(const std::vector<Unit>& units);
    const std::vector<Unit>& Units() const { return units; }
    const Property<int>& Amount() const { return amount; }
    const Property<float>& Power() const { return power; }
    // How much health they have left, as a share of the most they could have.
    float HealthShare() const;

    // Replaces all units of this side.
    void Setup(std::vector<Unit> members, float factor = 1);
    void SetUnit(int index, Unit unit);
    void AddUnit(Unit unit) { SetUnit(static_cast<int>(units.size()), std::move(unit)); }
    void RemoveEmpty();
    void RemoveDead();

private:
    void UpdateInfo();

    std::vector<Unit> units;
    float powerFactor = 1;
    Property<int> amount;
    Property<float> power;
};

}  // namespace dawn
