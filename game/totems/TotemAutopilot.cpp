/*
 * Makes the automated player melt totems and put them into modules. Each Perform does at most one
 * melt or one placing, and reports whether it did anything, so the larger work is done over
 * repeated calls. The quests about melting get an action that only melts, while TendTotems also
 * places totems once there is nothing to melt.
 */
#include "game/totems/TotemAutopilot.h"

#include "engine/base/Types.h"
#include "game/modules/Center.h"
#include "game/modules/Module.h"
#include "game/quests/QuestAutopilot.h"
#include "game/totems/TotemEquation.h"
#include "game/totems/TotemQuests.h"
#include "game/totems/TotemsMechanic.h"
#include "game/totems/TotemsModuleController.h"

namespace dawn {

namespace {

bool MeltTotems() {
    const TotemsMechanic* totems = TotemsMechanic::Get();
    if (!totems || !totems->IsEvolvingAvailable() || !totems->HasTotemsToEvolve()) return false;
    TotemEquation equation;
    // The units come rarest first, so each round begins its search one unit later. With 3 needed
    // and the units Legendary, Rare, and three of one Common kind, rounds 0 and 1 choose only the
    // Rare one; round 2 chooses the three Common ones and melts them.
    for (size_t first = 0; first < equation.Units().size(); ++first) {
        // Drops the choice of the last round; without this, a group that could not be filled would
        // block the rest.
        equation.Remove(0);
        for (size_t i = first; i < equation.Units().size() && !equation.CanUpgrade(); ++i) equation.TryAdd(i);
        if (equation.Upgrade()) return true;
    }
    return false;
}

// Puts a totem into the first place that is empty, or has a lesser one.
bool PlaceTotem() {
    TotemsMechanic* totems = TotemsMechanic::Get();
    if (!totems || !totems->IsAvailable()) return false;
    for (Totem* totem : totems->GetExistingTotems()) {
        // Totems are tried in the order in which the mechanic keeps them, not by rarity.
        for (const ModuleController* module : ICenter::Current()->Modules()) {
            auto* places = totem->IsAvailable() && module->IsBuilt() ? TotemsModuleController::Of(*module) : nullptr;
            const Totem* there = places ? places->InSlot(totem->Type()) : nullptr;
            // Only a strictly rarer totem replaces another: Rare takes the place of Common, but
            // not of Rare, so equal ones do not take turns.
            if (!places || (there && there->Rarity() >= totem->Rarity()) || places->Brings(*totem).IsNothing())
                continue;
            return places->BookAndApply(*totem);
        }
    }
    return false;
}

struct MeltTotemsState : IAutopilotState, IAutopilotAction {
    AutopilotActionResult Perform() override { return {MeltTotems()}; }
};
struct TendTotemsState : IAutopilotState {
    // Placing is tried only when nothing was melted.
    AutopilotActionResult Perform() override { return {MeltTotems() || PlaceTotem()}; }
};
struct TendTotems : SimpleActionConfig<TendTotemsState> {};

template <class Info>
void Fulfil() {
    FulfilQuests<Info>([](const Quest&, const Info&) -> std::unique_ptr<IAutopilotAction> {
        return std::make_unique<MeltTotemsState>();
    });
}

}  // namespace

void RegisterTotemAutopilot(Types& types) {
    types.Add<TendTotems>();
    Fulfil<TotemUpgradeQuestInfo>();
    Fulfil<EvolveSomeTotemsQuestInfo>();
    Fulfil<TotemEvolveQuestInfo>();
}

}  // namespace dawn
