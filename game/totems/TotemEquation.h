#pragma once

#include "game/totems/Totem.h"

namespace dawn {

// One of the player's totems, in a module or in none.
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

    TotemEquation();  // over all that he has, the rarest first

    const std::vector<TotemUnit>& Units() const { return units; }
    size_t Needed() const { return needed; }
    // By their places among the units, in the order in which they were chosen.
    const std::vector<size_t>& Chosen() const { return chosen; }
    State StateOf(size_t unit) const;
    Totem* Evolving() const { return chosen.empty() ? nullptr : units[chosen.front()].totem.Get(); }
    // What will come out.
    Totem* Result() const;

    bool TryAdd(size_t unit);
    // Removing the first one removes all, as no other has a reason to be there then.
    void Remove(size_t place);
    bool CanUpgrade() const { return chosen.size() == needed; }
    // Gives none while some are missing. The units are read anew.
    Totem* Upgrade();

private:
    void Load();
    bool Fits(const Totem& totem) const;

    std::vector<TotemUnit> units;
    std::vector<size_t> chosen;
    size_t needed = 0;
};

}  // namespace dawn
