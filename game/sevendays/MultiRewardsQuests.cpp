/*
 * Runs the quests of several days, each of which pays a list of rewards. Load turns the day lists
 * into live quests, kept in one source per day; Unload deactivates them and leaves the sources
 * empty for the next Load. Load appends, so an Unload has to come between two loads. Paying goes
 * through Take, which completes the quest in the shared status and looks up its rewards. Claim
 * grants these itself, while TakeAll hands them to its caller.
 */
#include "game/sevendays/MultiRewardsQuests.h"

#include <set>

#include "framework/core/MessageService.h"

namespace dawn {

void MultiRewardsQuest::Describe(Fields& fields) {
    FIELD(actionQuest, Required());
    FIELD(reward, AtLeast(1));
}

std::string MultiRewardsQuestList::Mistake() const {
    for (const MultiRewardsQuest& one : customRewardQuests) {
        if (one.actionQuest && one.actionQuest->BelongsToCity())
            return one.actionQuest->Name() + " belongs to a city, so it can't be asked for in the first seven days";
    }
    return "";
}

int QuestListSource::Count(QuestState state) const {
    return static_cast<int>(
        std::ranges::count_if(quests, [state](const auto& one) { return one.quest->State() == state; }));
}

MultiRewardsQuestsAggregator::MultiRewardsQuestsAggregator(std::vector<Handle<const MultiRewardsQuestList>> lists,
                                                           QuestsStatus& status)
    : days(std::move(lists)), status(status) {
    // One set for all days, compared by address, so the same quest info is refused within a day as
    // well as across two.
    std::set<const QuestInfo*> known;
    for (const auto& day : days) {
        for (const MultiRewardsQuest& one : day->customRewardQuests) {
            if (!known.insert(one.actionQuest.Get()).second)
                throw InvalidOperation(one.actionQuest->Name() + " is there twice");
        }
    }
}

void MultiRewardsQuestsAggregator::Load() {
    for (size_t day = 0; day < days.size(); ++day) {
        // Sources are held by pointer, so each keeps its address while the vector grows; the
        // quests are given it as their parent.
        if (day == sources.size()) sources.push_back(std::make_unique<QuestListSource>());
        QuestListSource& source = *sources[day];
        int place = -1;
        for (const MultiRewardsQuest& one : days[day]->customRewardQuests) {
            ++place;  // saves know the quest by it
            // The place is counted before this skip, so that leaving a quest out doesn't move the
            // others: after a city quest at 0, the next one still has place 1.
            if (one.actionQuest->BelongsToCity()) continue;
            const auto quest = std::make_shared<Quest>(*one.actionQuest, place, Quest::Owner{status, source, *this});
            source.quests.push_back({quest, one.reward});
            // Resumed only once it stands in the source, so that a count made meanwhile includes
            // it.
            quest->Resume();
        }
    }
}

void MultiRewardsQuestsAggregator::Unload() {
    for (const auto& source : sources) {
        // The list is taken out first, so whatever Deactivate sets off finds the source already
        // empty.
        for (const auto& one : std::exchange(source->quests, {})) one.quest->Deactivate();
    }
}

const std::vector<MultiplyRewardQuest>& MultiRewardsQuestsAggregator::OfDay(int index) const {
    static const std::vector<MultiplyRewardQuest> none;
    // The sources decide, not the configured days, so before the first Load each index gives the
    // empty list. The result refers to the live list: copy it before claiming anything in a loop.
    return index >= 0 && index < static_cast<int>(sources.size()) ? sources[static_cast<size_t>(index)]->quests : none;
}

bool MultiRewardsQuestsAggregator::IsAllCompleted() const {
    return std::ranges::all_of(
        sources, [](const auto& day) { return day->Completed() == static_cast<int>(day->quests.size()); });
}

int MultiRewardsQuestsAggregator::GetAwaitingForTheClaim(int maxDayIndex) const {
    int waiting = 0;
    // The last day is included: 2 counts days 0, 1 and 2. A negative index gives 0, and one past
    // the end stops at the last source.
    for (int day = 0; day <= maxDayIndex && day < static_cast<int>(sources.size()); ++day)
        waiting += sources[static_cast<size_t>(day)]->AwaitingForClaim();
    return waiting;
}

std::vector<RewardInfo> MultiRewardsQuestsAggregator::Take(Quest& quest) {
    // Keeps the quest alive through Complete and Resume, and is what the search below compares
    // with.
    const auto keep = quest.shared_from_this();
    status.Complete(quest.ID);
    quest.Resume();  // it is shown as paid, and knows what it was about
    for (const auto& source : sources) {
        const auto found = std::ranges::find(source->quests, keep, &MultiplyRewardQuest::quest);
        if (found != source->quests.end()) return found->rewards;
    }
    return {};
}

void MultiRewardsQuestsAggregator::Claim(Quest& quest, SceneObject* sender) {
    const auto keep = quest.shared_from_this();
    for (const RewardInfo& info : Take(quest)) {
        const auto reward = info.CreateReward();
        reward->Claim(CurrencyAddContext::QuestReward(quest.Info().Name()));
        reward->OnAfterClaimed(sender);
    }
    Message::Publish(QuestIndicatorMessage{});
}

std::vector<RewardInfo> MultiRewardsQuestsAggregator::TakeAll() {
    std::vector<RewardInfo> all;
    for (const auto& source : sources) {
        // A copy, so that the loop holds even if Take leads to a change in the source's list.
        for (const auto& one : std::vector(source->quests)) {
            // Take doesn't look at the state; this check is what keeps unfinished and already paid
            // quests out.
            if (one.quest->State() != QuestState::AwaitingForClaim) continue;
            const auto rewards = Take(*one.quest);
            all.insert(all.end(), rewards.begin(), rewards.end());
        }
    }
    return all;
}

}  // namespace dawn
