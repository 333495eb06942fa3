#pragma once

#include "game/totems/Totem.h"

namespace dawn {

// A totem of the player's, and the module where it stands, if any.
struct TotemUnit {
    Handle<Totem> totem;
    Handle<ModuleController> module;
};

// Melts totems. The first that the player chooses says what comes out, and what else fits:
//
//     for (size_t i : {0, 4, 5}) equation.TryAdd(i);
//     Totem* better = equation.Upgrade();
class TotemEquation {
public:
    enum class State { Available, Selected, Unavailable, Hidden };

    TotemEquation();  // begins with all totems that the player has, the rarest first

    const std::vector<TotemUnit>& Units() const { return units; }
    size_t Needed() const { return needed; }
    // The indices of the chosen units, in the order in which they were chosen.
    const std::vector<size_t>& Chosen() const { return chosen; }
    State StateOf(size_t unit) const;
    Totem* Evolving() const { return chosen.empty() ? nullptr : units[chosen.front()].totem.Get(); }
    // The totem that will come out.
    Totem* Result() const;

    bool TryAdd(size_t unit);
    // Removing the first one removes all, as no other has a reason to be there then.
    void Remove(size_t place);
    bool CanUpgrade() const { return chosen.size() == needed; }
    // Melts the chosen totems and gives the new one. None while some are missing. The units are read anew.
    Totem* Upgrade();

private:
    void Load();
    bool Fits(const Totem& totem) const;

    std::vector<TotemUnit> units;
    std::vector<size_t> chosen;
    size_t needed = 0;
};

}  // namespace dawn
