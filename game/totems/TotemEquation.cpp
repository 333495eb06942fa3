/*
 * Lists the player's totems as single units and lets some of them be chosen for melting. Load
 * makes the units, TryAdd and Remove change the choice, and Upgrade hands the melting to
 * TotemsMechanic and loads again. The choice is kept as indices into the units, so both are reset
 * together, and indices held by a caller mean nothing after Upgrade.
 */
#include "game/totems/TotemEquation.h"

#include <algorithm>

#include "game/modules/Module.h"
#include "game/totems/TotemsMechanic.h"

namespace dawn {

// The mechanic must exist already, as its pointer is used without a check.
TotemEquation::TotemEquation() : needed(static_cast<size_t>(TotemsMechanic::Get()->MinTotemsToUpgrade())) { Load(); }

void TotemEquation::Load() {
    units.clear();
    chosen.clear();
    auto totems = TotemsMechanic::Get()->GetExistingTotems();
    std::ranges::stable_sort(totems, std::greater(), [](const Totem* totem) { return totem->Rarity(); });
    for (Totem* totem : totems) {
        // With a total of 3 and one in a module, this gives one unit with that module and two
        // without.
        for (const auto& module : totem->Modules()) units.push_back({totem, module});
        for (int i = 0; i < totem->AvailableAmount(); ++i) units.push_back({totem, {}});
    }
}

bool TotemEquation::Fits(const Totem& totem) const {
    const Totem& first = *Evolving();
    // One Totem object stands for one kind in one rarity, so comparing addresses compares both.
    if (GetUpgradeRules(first.Rarity()) == TotemUpgradeRules::Strict) return &totem == &first;
    return totem.Type() == first.Type() && totem.Rarity() == first.Rarity();
}

TotemEquation::State TotemEquation::StateOf(size_t unit) const {
    if (chosen.empty()) return State::Available;
    if (std::ranges::count(chosen, unit)) return State::Selected;
    const Totem& totem = *units[unit].totem;
    // Another type is hidden; the right type that breaks the rules for the first totem's rarity is
    // shown, but cannot be chosen.
    return totem.Type() != Evolving()->Type() ? State::Hidden : Fits(totem) ? State::Available : State::Unavailable;
}

Totem* TotemEquation::Result() const {
    const Totem* first = Evolving();
    // This may add an entry with an amount of 0 to the mechanic. GetNextRarity does not raise
    // here, since TryAdd refuses Legendary.
    return first ? &TotemsMechanic::Get()->GetExistingTotem(first->Config(), GetNextRarity(first->Rarity())) : nullptr;
}

bool TotemEquation::TryAdd(size_t unit) {
    if (CanUpgrade() || StateOf(unit) != State::Available || !CanBeUpgraded(units[unit].totem->Rarity())) return false;
    chosen.push_back(unit);
    return true;
}

void TotemEquation::Remove(size_t place) {
    if (place == 0) chosen.clear();
    else if (place < chosen.size()) chosen.erase(chosen.begin() + static_cast<ptrdiff_t>(place));
}

Totem* TotemEquation::Upgrade() {
    if (!CanUpgrade()) return nullptr;
    Totem* result = TotemsMechanic::Get()->TryEvolveTotem(*Evolving());
    // Names the module of the chosen unit, so that this very place is emptied and not another one
    // with the same totem.
    for (size_t unit : chosen) TotemsMechanic::Get()->TryRemoveTotem(*units[unit].totem, 1, {units[unit].module});
    // Must come last, as it clears the indices that the lines above still use.
    Load();
    return result;
}

}  // namespace dawn
