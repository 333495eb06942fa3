/*
 * Keeps the numbers of a raid army and works out its power. Amounts and losses live in RaidArmy;
 * each RaidArmyTroops reaches them through its reference to the army and itself holds only the
 * modifiers. RaidMechanic gives the raw power by kind, level and number, which formation and
 * heroes then scale. Save leaves the modifiers out.
 */
#include "game/raids/RaidArmy.h"

#include <algorithm>

#include "game/raids/RaidMechanic.h"
#include "game/raids/RaidSkill.h"

namespace dawn {

// ---- one kind of troops ----

bool RaidArmyTroops::IsPlayer() const { return raidArmy.IsPlayer(); }
int RaidArmyTroops::GetAmount() const { return raidArmy.GetAmount(troopsType); }
void RaidArmyTroops::SetAmount(int amount) { raidArmy.SetAmount(troopsType, amount); }
int RaidArmyTroops::GetLosses() const { return raidArmy.GetLosses(troopsType); }
void RaidArmyTroops::SetLosses(int amount) { raidArmy.SetLosses(troopsType, amount); }

int RaidArmyTroops::TroopsLevel() const {
    const TroopsProduction* production = IsPlayer() ? RaidMechanic::Get()->GetProduction(troopsType) : nullptr;
    // Player troops without a production count as level 1, just like the enemy's.
    return production ? production->Level() : 1;
}

float RaidArmyTroops::GetHeroFactors() const {
    float all = 0;
    for (const auto& hero : heroModifierList) {
        // The sign flips here: a skill factor of 0.25 weakens by a quarter, one of -0.5
        // strengthens by half.
        if (hero) all -= RaidSkillInfo::Of(*hero)->GetFactor(hero->Level());
    }
    return all;
}
// The parts are added, not multiplied: a formation of 1.5 and heroes of -0.25 give 1.25.
float RaidArmyTroops::Factor() const { return (IsPlayer() ? formationModifier : 1) + GetHeroFactors(); }
TroopsModifier RaidArmyTroops::GetTroopsModifier() const {
    const float factor = Factor();
    return factor > 1 ? TroopsModifier::Strengthen : factor < 1 ? TroopsModifier::Weaken : TroopsModifier::None;
}

void RaidArmyTroops::AddHeroModifier(CharacterCard& card) {
    heroModifierList.emplace_back(&card);
    modifier = GetTroopsModifier();
}
void RaidArmyTroops::SetFormationModifier(float value) {
    formationModifier = value;
    modifier = GetTroopsModifier();
}
void RaidArmyTroops::ClearModifiers() {
    modifier = TroopsModifier::None;
    heroModifierList.clear();
    formationModifier = 1;
}

static int RawPower(const RaidArmyTroops& troops, int units) {
    return RaidMechanic::Get()->RawPower(troops.troopsType, troops.TroopsLevel(), units);
}
int RaidArmyTroops::RealPower(int units) const {
    const int raw = RawPower(*this, units);
    // Relies on the setters refreshing modifier after each change. Rounding happens once for the
    // whole group, so its power can differ from UnitRealPower times the amount.
    return modifier == TroopsModifier::None ? raw : RoundToInt(Factor() * static_cast<float>(raw));
}
// Unlike RealPower, this ignores formation and heroes.
int RaidArmyTroops::LossesPower() const { return RawPower(*this, GetLosses()); }
int RaidArmyTroops::StartRaidPrice() const {
    const RaidTroopsConfig* config = RaidMechanic::Get()->Settings().GetConfig(troopsType);
    return config ? config->raidCost * GetAmount() : 0;
}

// ---- an army ----

RaidArmy::RaidArmy() : troops(3), losses(3) {
    // Each group refers back to this very army, which is why armies must not be copied.
    for (TroopsType type : AllTroopsTypes) groups[Index(type)] = std::make_shared<RaidArmyTroops>(*this, type);
}

int RaidArmy::RealPower() const {
    int all = 0;
    for (const auto& group : groups) all += group->RealPower();
    return all;
}
int RaidArmy::LossesPower() const {
    int all = 0;
    for (const auto& group : groups) all += group->LossesPower();
    return all;
}
bool RaidArmy::IsAnyAssigned() const {
    return std::ranges::any_of(troops, [](int amount) { return amount >= 1; });
}
void RaidArmy::SetMaxLosses() { losses = troops; }
void RaidArmy::ClearModifiers() {
    for (const auto& group : groups) group->ClearModifiers();
}

void RaidArmy::Save(SaveStream& s) {
    for (std::vector<int32_t>* amounts : {&troops, &losses}) {
        s.List<uint8_t>(*amounts);
        // The accessors index without a check, so both lists must hold three entries whatever was
        // loaded.
        amounts->resize(3);
    }
}

float RaidEnemyArmy::GetEnemyModifier(TroopsType type) const {
    const int all = RealPower();
    // Powers of 30 out of 120 give 0.25. The check for 0 prevents a division by zero.
    return all == 0 ? 1 : static_cast<float>(GetTroops(type).RealPower()) / static_cast<float>(all);
}

// ---- the player's ----

bool RaidPlayerArmy::AreCardsAssigned() const {
    return std::ranges::none_of(cardIds, [](const auto& id) { return id == CardID::None; });
}
Stream<CardID> RaidPlayerArmy::OnAnyCardUpdated() const {
    return Merge(cardIds[0].Changes(), cardIds[1].Changes(), cardIds[2].Changes());
}

void RaidPlayerArmy::ReturnTroops() const {
    for (TroopsType type : AllTroopsTypes) {
        // With 10 sent and 4 lost, 6 return; losses above the amount give 0. The amounts stay as
        // they are, so a second call would pay again.
        if (GetAmount(type) > 0)
            Data(RaidsExtensions::ToCurrency(type))->Add(std::max(0, GetAmount(type) - GetLosses(type)));
    }
}

void RaidPlayerArmy::Save(SaveStream& s) {
    s(cardIds[0]);
    // Older saves hold only the first card. The order of the fields must stay as it is.
    if (s.Since(2200)) s(cardIds[1], cardIds[2]);
    RaidArmy::Save(s);
}

}  // namespace dawn
