/*
 * Answers for all quests of a city by asking a row of providers, and pays for those that are
 * claimed. For the screen, each slot has its own order in which providers are tried. Providers
 * follow the state changes of their quests, and totals are summed over them anew with each call. A
 * claim goes into the saved status first, then the providers react, and then the reward and a
 * bonus are paid.
 */
#include "game/quests/QuestSystem.h"

#include "framework/core/MessageService.h"
#include "game/modules/Center.h"

namespace dawn {

// ---- a source ----

std::shared_ptr<Quest> QuestProvider::GetAwaitingForClaim(const Quests& except) const {
    for (const auto& [quest, _] : awaitingForClaim) {
        if (!Contains(except, quest)) return quest;
    }
    return nullptr;
}

std::shared_ptr<Quest> QuestProvider::GetActive(const Quests& except) {
    for (const auto& quest : Current()) {
        if (quest->State() == QuestState::Active && !Contains(except, quest)) return quest;
    }
    return nullptr;
}

Stream<Unit> QuestProvider::OnAllQuestsCompleted() const {
    return AllQuestsCompleted() ? Stream<Unit>::Of({}) : allCompleted.Stream().First();
}

void QuestProvider::OnQuestStateChanged(Quest& quest) {
    const auto shared = quest.shared_from_this();
    if (quest.State() == QuestState::AwaitingForClaim) awaitingForClaim.Set(shared, {});
    else awaitingForClaim.Remove(shared);
}

std::shared_ptr<Quest> QuestProvider::Make(const QuestInfo& info, int index) const {
    return std::make_shared<Quest>(info, index, Owner());
}

bool QuestProvider::ActivationConditionMet(const QuestInfo& info) const {
    // Only copy 0 of the required quest counts: where a list names it twice, claiming the first
    // copy is enough.
    if (info.requiredQuest && !status.IsCompleted({info.requiredQuest->Id(), 0})) return false;
    return info.InnerActivationConditionMet(*this);
}

// ---- the bonus ----

// Nobody completes a city before he has had all of them.
static bool AreAllPaid() { return ICenter::Current() && ICenter::Current()->IsCompleted(); }

// With 25 quests and 23 claimed this gives 2, the third bonus. Completed() is then 3, and Total()
// is 5, because 2 is not below 25 / 10.
int GigaQuest::Index() const { return rewards.empty() ? -1 : quests.Claimed() / QuestsInGigaQuest; }

int GigaQuest::Completed() const { return rewards.empty() ? quests.Completed() : quests.Claimed() % QuestsInGigaQuest; }

int GigaQuest::Total() const {
    if (rewards.empty()) return quests.Total();
    return Index() < quests.Total() / QuestsInGigaQuest ? QuestsInGigaQuest : quests.Total() % QuestsInGigaQuest;
}

float GigaQuest::Progress() const {
    // With 20 of 20 claimed, Total() is 20 % 10 = 0, so this shows full progress instead of
    // dividing by zero.
    return Total() < 1 ? 1 : static_cast<float>(Completed()) / static_cast<float>(Total());
}

std::string GigaQuest::PrintProgress() const {
    if (rewards.empty()) return "";
    return Format("{0}/{1}", Index() + 1, (quests.Total() + QuestsInGigaQuest - 1) / QuestsInGigaQuest);
}

const RewardInfo& GigaQuest::RewardAt(int index) const {
    // Past the end the last reward repeats: with two rewards, index 4 gives rewards[1]. The list
    // must not be empty, or size() - 1 wraps around; both callers check that first.
    return rewards[std::min(static_cast<size_t>(index), rewards.size() - 1)];
}

std::shared_ptr<IRewardInfo> GigaQuest::CurrentRewardInfo() const {
    return rewards.empty() || AreAllPaid() ? nullptr : RewardAt(Index()).AsRewardInfo();
}

std::shared_ptr<IReward> GigaQuest::CreateReward() const {
    const int claimed = quests.Claimed();
    // Of 25 quests, claims 10, 20 and 25 bring a bonus. This claim is counted already, so one is
    // taken off below: (10 - 1) / 10 picks reward 0, where 10 / 10 would pick the next.
    const bool isFull = claimed % QuestsInGigaQuest == 0 || claimed == quests.Total();
    if (rewards.empty() || !isFull || AreAllPaid()) return nullptr;
    return RewardAt((claimed - 1) / QuestsInGigaQuest).CreateReward();
}

// ---- all of a city ----

void QuestSystem::Load(bool isFirstLoad) {
    for (const auto& provider : providers) provider->Load();
    for (const auto& provider : providers) provider->Begin();
    if (!isFirstLoad) return;
    // Those that the player will see first begin at once.
    for (int slot = 0; slot < MaxActiveQuests; ++slot) GetMostPriorityQuest(slot);
}

void QuestSystem::Unload() {
    for (const auto& provider : providers) provider->Unload();
}

std::shared_ptr<Quest> QuestSystem::GetMostPriorityQuest(int slotIndex, const Quests& except) const {
    const std::vector<int>& order = listsOrder.at(static_cast<size_t>(slotIndex));
    // A done quest in any of the slot's lists beats an active one in the best list. The second
    // pass runs only when none is done, since GetActive may begin a quest.
    for (int list : order) {
        if (auto quest = providers.at(static_cast<size_t>(list))->GetAwaitingForClaim(except)) return quest;
    }
    for (int list : order) {
        if (auto quest = providers.at(static_cast<size_t>(list))->GetActive(except)) return quest;
    }
    return nullptr;
}

std::shared_ptr<Quest> QuestSystem::GetQuest(const std::function<bool(const Quest&)>& accepts) const {
    for (const auto& provider : providers) {
        for (const auto& quest : provider->Current()) {
            if (accepts(*quest)) return quest;
        }
    }
    return nullptr;
}

// Hidden ones may still run.
bool QuestSystem::AllQuestsCompleted() const { return AwaitingForClaim() == 0 && Completed() == Total(); }

Stream<Unit> QuestSystem::OnAllQuestsCompleted() const {
    std::vector<detail::Source> sources;
    for (const auto& provider : providers) sources.push_back(provider->OnAllQuestsCompleted().Untyped());
    return Stream<Unit>(detail::Merge(std::move(sources)));
}

// The order counts: what a quest pays must not count for those that begin after it.
void QuestSystem::Claim(Quest& quest, SceneObject* sender) {
    // Holds the quest through the steps below: a provider may drop its pointer, while the name and
    // the message still need it.
    const auto keep = quest.shared_from_this();
    const int claimedBefore = Claimed();
    const std::shared_ptr<IReward> reward = quest.CreateReward();
    status.Complete(quest.ID);
    quest.Deactivate();
    // A quest from a hidden list leaves the count unchanged. Without the comparison, claiming one
    // while the count stands at 10 would pay the first bonus again.
    const std::shared_ptr<IReward> bonus = Claimed() > claimedBefore ? giga.CreateReward() : nullptr;
    for (const auto& provider : providers) provider->OnClaimed();

    reward->Claim(CurrencyAddContext::QuestReward(quest.Info().Name()));
    reward->OnAfterClaimed(sender);
    for (const auto& provider : providers) provider->OnPaid();
    if (bonus) {
        bonus->Claim();
        bonus->OnAfterClaimed();
    }
    Message::Publish(QuestClaimedMessage{keep});
}

void QuestSystem::ClaimAllDone() {
    for (const auto& provider : providers) {
        // Walks a fixed copy, because a claim may change the provider's list.
        for (const auto& quest : Quests(provider->Current())) quest->Claim();
    }
}

void QuestSystem::CompleteAll() {
    for (const auto& provider : providers) provider->CompleteAll();
}

int QuestSystem::Sum(int (QuestProvider::*number)() const) const {
    int sum = 0;
    for (const auto& provider : providers) sum += (provider.get()->*number)();
    return sum;
}

}  // namespace dawn
