/*
 * Measures progress of two quests about survivors and leads the player to a dormitory where that
 * progress can be made. Both helper actions share one search through the current center's modules,
 * each with its own test, and give an empty callback when no dormitory passes.
 */
#include "game/survivors/SurvivorQuests.h"

#include "framework/core/MessageService.h"
#include "game/modules/LivingModule.h"
#include "game/quests/QuestHelper.h"
#include "game/survivors/AgentsController.h"
#include "game/survivors/Hydration.h"

namespace dawn {

// Takes the first match in the order of the center's modules, so earlier dormitories win. Without
// a center the result is null, as when nothing matches.
template <class Accepts>
static LivingModuleController* FindDormitory(Accepts accepts) {
    if (!ICenter::Current()) return nullptr;
    for (ModuleController* module : ICenter::Current()->Modules()) {
        auto* dormitory = dynamic_cast<LivingModuleController*>(module);
        if (dormitory && accepts(*dormitory)) return dormitory;
    }
    return nullptr;
}

LivingModuleController* AgentsAmountQuestInfo::Module() const {
    // Looks at the first property only: a dormitory where that one is at its top level is passed
    // over, whatever its other properties are.
    return FindDormitory([](const LivingModuleController& each) {
        return !each.Properties().empty() && !each.Properties()[0]->IsMaxLevel();
    });
}

void AgentsAmountQuestInfo::Follow(Quest& quest) const {
    // The controller is used unchecked here, so the quest relies on CreationConditionMet having
    // found one.
    quest.Measure(AgentsController::Current()->Agents().CountStream());
}

Callback<void()> AgentsAmountQuestInfo::HelperAction() const {
    const LivingModuleController* dormitory = Module();
    return dormitory ? WayToModule(dormitory->RefContext(), QuestContext::Property1) : Callback<void()>();
}

bool AgentsAmountQuestInfo::CreationConditionMet() const { return AgentsController::Current() != nullptr; }

void HydrateAgentsQuestInfo::Follow(Quest& quest) const { quest.Count(Message::Receive<AgentHydratedMessage>()); }

Callback<void()> HydrateAgentsQuestInfo::HelperAction() const {
    const LivingModuleController* dormitory = FindDormitory([](const LivingModuleController& each) {
        // Without a hydration mechanic every dormitory fails the test, and the helper action stays
        // empty.
        return HydrationMechanic::Current() && HydrationMechanic::Current()->GetPossibleDrinkVolume(each) > 0;
    });
    return dormitory ? WayToModule(dormitory->RefContext(), QuestContext::HydrateAgents) : Callback<void()>();
}

}  // namespace dawn
