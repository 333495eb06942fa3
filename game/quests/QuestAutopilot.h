#pragma once

#include "framework/autopilot/AutopilotPlayer.h"
#include "game/quests/Quest.h"

// How the automated player fulfils quests. Whoever knows what a kind of quest asks for says so in the register function
// of his library:
//
//     FulfilQuests<HydrateAgentsQuestInfo>([](auto&, auto&) { return std::make_unique<HydrateAgentAction>(); });
//
// or else that it needs no help, because whatever else the player does fulfils it:
//
//     FulfilByPlaying<DinnerQuestInfo, SpendOilQuestInfo>();
//
// `./test game/app` names the kinds of which nobody has said either.
namespace dawn {

using FulfilQuest = std::unique_ptr<IAutopilotAction> (*)(const Quest& quest, const QuestInfo& info);

void FulfilQuests(const std::type_info& kind, FulfilQuest how);

template <class Info>
void FulfilQuests(std::unique_ptr<IAutopilotAction> (*how)(const Quest& quest, const Info& info)) {
    static auto known = how;
    FulfilQuests(typeid(Info), [](const Quest& quest, const QuestInfo& info) {
        return known(quest, static_cast<const Info&>(info));
    });
}

template <class... Infos>
void FulfilByPlaying() {
    (FulfilQuests(typeid(Infos), [](const Quest&, const QuestInfo&) { return std::unique_ptr<IAutopilotAction>(); }),
     ...);
}

// Kinds that the automated player can't fulfil yet, by their names.
std::vector<std::string> QuestsNobodyFulfils();

// Finds an action that brings the quest nearer to its end. None when nobody knows one, or nothing can be done.
std::unique_ptr<IAutopilotAction> ActionFor(const Quest& quest);

// Claims the quest when it is done, and else does what brings it nearer to that. False when there is nothing to do.
bool GoOnWith(Quest& quest);

}  // namespace dawn
