/*
 * Builds a city's quest system from its settings and ties it to the city's loading and unloading.
 * SetEntity must come first: it fetches the saved status and makes the system, which Load and
 * Unload then use. While loaded, the controller is registered as a service and listens for the
 * city's completion.
 */
#include "game/quests/QuestsController.h"

#include "engine/content/Assets.h"
#include "framework/core/MessageService.h"
#include "game/modes/GameMode.h"

namespace dawn {

void QuestsSettings::Describe(Fields& fields) {
    FIELDS(mode, quests, repeatableQuests, lists, slotPriorities, gigaQuestRewards);
}

std::unique_ptr<QuestSystem> QuestsSettings::CreateQuestSystem(Entity& e, QuestsStatus& status) const {
    auto system = std::make_unique<QuestSystem>(status, gigaQuestRewards);
    if (mode == QuestsMode::Legacy) {
        system->Add(std::make_unique<LegacyQuestProvider>(quests, repeatableQuests, status, *system));
        system->SetOrder({{0}, {0}, {0}});
        return system;
    }
    // Each list adds one provider, hidden ones too, so a number in slotPriorities is also the
    // list's place in lists.
    for (const auto& list : lists) {
        if (list->hidden) {
            system->Add(std::make_unique<HiddenListQuestProvider>(*list, status, *system));
        } else if (list->endless) {
            auto& endless = e.GetOrAddComponent<EndlessQuestListStatus>();
            system->Add(std::make_unique<EndlessListQuestProvider>(*list, endless, status, *system));
        } else {
            auto& listStatus = e.GetOrAddComponent<QuestListStatus>();
            system->Add(std::make_unique<ListQuestProvider>(*list, listStatus, status, *system));
        }
    }
    system->SetOrder(slotPriorities);
    return system;
}

void QuestsController::SetEntity(Entity& e) {
    EntityController::SetEntity(e);
    // Static, because the quest system keeps references into its settings and would outlive a
    // local object.
    static const QuestsSettings none;
    const auto* settings = e.GetStaticComponent<QuestsSettings>();
    status = &e.GetOrAddComponent<QuestsStatus>();
    questSystem = (settings ? *settings : none).CreateQuestSystem(e, *status);
}

Task<> QuestsController::Load(bool isFirstLoad) {
    whileLoaded.Renew();
    ServicesRegistry::Register(whileLoaded, *this);
    questSystem->Load(isFirstLoad);
    // Hidden ones don't keep the player in the city. What they owe him goes along.
    Message::Receive<CenterCompletingMessage>().Subscribe(whileLoaded, [this] { questSystem->ClaimAllDone(); });
    return Task<>::From();
}

void QuestsController::Unload(bool isCompleted) {
    // Ends the subscription first, so that no completing message reaches a system that is being
    // unloaded.
    whileLoaded.End();
    questSystem->Unload();
    if (!isCompleted) return;
    // The city begins anew with each visit. What the player takes along from it is paid once.
    status->Wipe([](QuestID id) {
        const auto* info = Assets::Get().Find<QuestInfo>(id.id);
        return info && (info->OutlivesCity() || info->reward.OutlivesCity());
    });
}

bool QuestsController::TryGrantReward() {
    // The flag is set before the message goes out, so a receiver that calls back gets false and no
    // second message follows.
    if (std::exchange(status->rewardGranted, true)) return false;
    Message::Publish(AllQuestCompleted{});
    return true;
}

void QuestsController::CompleteAll() {
    questSystem->CompleteAll();
    TryGrantReward();
}

}  // namespace dawn
