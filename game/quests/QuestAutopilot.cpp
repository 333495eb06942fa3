/*
 * Keeps one function for each kind of quest, which makes the action that brings such a quest
 * forward; GoOnWith claims a finished quest or performs that action.
 */
#include "game/quests/QuestAutopilot.h"

#include <typeindex>
#include <unordered_map>

#include "engine/base/Types.h"

namespace dawn {

namespace {

std::unordered_map<std::type_index, FulfilQuest>& Known() {
    // Made at the first call, so kinds can be registered in any order.
    static std::unordered_map<std::type_index, FulfilQuest> known;
    return known;
}

}  // namespace

void FulfilQuests(const std::type_info& kind, FulfilQuest how) { Known()[kind] = how; }

std::vector<std::string> QuestsNobodyFulfils() {
    std::vector<std::string> names;
    for (const auto& type : Types::Get().All()) {
        // A kind without a maker is passed over, as the test below needs an instance.
        if (Known().contains(type->info) || !type->make) continue;
        if (std::dynamic_pointer_cast<QuestInfo>(type->make())) names.push_back(type->name);
    }
    return names;
}

std::unique_ptr<IAutopilotAction> ActionFor(const Quest& quest) {
    const QuestInfo& info = quest.Info();
    // Looks up the exact class of the description: an entry for a base class doesn't cover the
    // classes derived from it.
    const auto how = Known().find(typeid(info));
    return how == Known().end() ? nullptr : how->second(quest, info);
}

bool GoOnWith(Quest& quest) {
    if (quest.State() == QuestState::AwaitingForClaim) {
        quest.Claim();
        return true;
    }
    // Kinds fulfilled by playing give a null action, so they return false here just like unknown
    // ones.
    const auto action = quest.State() == QuestState::Active ? ActionFor(quest) : nullptr;
    return action && action->Perform();
}

}  // namespace dawn
