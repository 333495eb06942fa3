/*
 * Gathers what a unit brings to a fight and keeps the units of one side. Stats are worked out once
 * from the card, while blow, figure settings and timings are looked up with fallbacks, so that a
 * card or figure that lacks them can still fight. A group holds units in slots, and whatever
 * changes the slots ends in UpdateInfo, which keeps amount and power in step with them.
 */
#include "game/battles/BattlerUnit.h"

#include <algorithm>

#include "engine/content/Assets.h"
#include "engine/system/Hash.h"
#include "framework/entities/EntityBuilder.h"

namespace dawn {

void FightingSettings::Describe(Fields& fields) {
    FIELD(moveSpeed, AtLeast(0));
    FIELD(attackRange, AtLeast(0));
    // A flight's time is a distance divided by this, so it can't be zero.
    FIELD(projectileSpeed, AtLeast(0.1));
    FIELDS(skillDash, moves);
}

AnimatorController* FightingSettings::Moves() const {
    return moves                               ? moves.Get()
           : Assets::Get().IsDefined("Person") ? Assets::Get().Find<AnimatorController>("Person")
                                               : nullptr;
}

FightingSettings::Move FightingSettings::Find(std::string_view state, std::string_view event, Move otherwise) const {
    const AnimatorController* controller = Moves();
    const auto* found = controller ? controller->Find(NameHash(state)) : nullptr;
    if (!found) return otherwise;
    const auto moment = std::ranges::find(found->clip.events, event, &ClipEvent::function);
    // A clip without the event has its effect halfway: at 0.6 seconds if it lasts 1.2.
    return {found->clip.seconds, moment == found->clip.events.end() ? found->clip.seconds / 2 : moment->seconds};
}

// The unit begins with full health. It keeps a reference to the config, which must outlive it.
BattlerUnitInfo::BattlerUnitInfo(const BaseCardConfig& config, int starLevel, int level, BattleSide side, bool isBoss)
    : CardConfig(config),
      Side(side),
      IsBoss(isBoss),
      StarLevel(starLevel),
      Level(level),
      Attack(config.Attack(starLevel, level).AsFloat()),
      Defence(config.Defence(starLevel, level).AsFloat()),
      Health(config.Health(starLevel, level).AsFloat()),
      Power(config.Power(starLevel, level).AsFloat()),
      CurrentHealth(Health),
      skill(As<SkillInfo>(config.skill.Get())) {}

const AutoAttackInfo& BattlerUnitInfo::AutoAttack() const {
    // Static, because a reference to it is returned.
    static const AutoAttackInfo none;
    const auto* attack = As<AutoAttackInfo>(CardConfig.autoAttack.Get());
    if (!attack && Assets::Get().IsDefined("Blow"))
        attack = Assets::Get().Find<AutoAttackInfo>("Blow");  // nobody stands about
    return attack ? *attack : none;
}

// Agents hold on to this reference for as long as they live, hence the static fallback for a
// figure without settings of its own.
const FightingSettings& BattlerUnitInfo::Fighting() const {
    static const FightingSettings usual;
    const auto* builder = CardConfig.config ? Assets::Get().Find<EntityBuilder>(CardConfig.config.value) : nullptr;
    const auto* found = builder ? builder->GetComponent<FightingSettings>() : nullptr;
    return found ? *found : usual;
}

// ---- a side ----

void UnitGroup::Setup(std::vector<Unit> members, float factor) {
    // Set before UpdateInfo, which multiplies by it: powers of 100 and 200 with a factor of 1.5
    // give 450.
    powerFactor = factor;
    units = std::move(members);
    UpdateInfo();
}

float UnitGroup::PowerOf(const std::vector<Unit>& units) {
    float sum = 0;
    for (const Unit& unit : units) sum += unit ? unit->Power : 0;
    return sum;
}

void UnitGroup::UpdateInfo() {
    // The dead count here, and in the power, until RemoveDead takes them out.
    amount = static_cast<int>(std::ranges::count_if(units, [](const Unit& unit) { return unit != nullptr; }));
    power = PowerOf(units) * powerFactor;
}

float UnitGroup::HealthShare() const {
    float current = 0, greatest = 0;
    for (const Unit& unit : units) {
        if (!unit) continue;
        // A last blow can leave health below zero, which mustn't lessen the others' share: -5 and
        // 50, of 100 each, give 0.25.
        current += std::max(unit->CurrentHealth.Get(), 0.0f);
        greatest += unit->Health;
    }
    return greatest > 0 ? current / greatest : 0;
}

void UnitGroup::SetUnit(int index, Unit unit) {
    // Slots in between stay empty: setting index 4 in a group of two makes five slots, with 2 and
    // 3 null. The index mustn't be negative.
    if (static_cast<size_t>(index) >= units.size()) units.resize(static_cast<size_t>(index) + 1);
    units[static_cast<size_t>(index)] = std::move(unit);
    UpdateInfo();
}

void UnitGroup::RemoveEmpty() {
    std::erase(units, nullptr);
    UpdateInfo();
}

void UnitGroup::RemoveDead() {
    // Empty slots stay, but the units behind a dead one move up, so earlier indices no longer
    // hold.
    std::erase_if(units, [](const Unit& unit) { return unit && unit->CurrentHealth <= 0; });
    UpdateInfo();
}

}  // namespace dawn
