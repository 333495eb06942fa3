#pragma once

#include <algorithm>
#include <functional>
#include <vector>

#include "game/quests/Quest.h"

namespace dawn {

class QuestSystem;
using Quests = std::vector<std::shared_ptr<Quest>>;
inline bool Contains(const Quests& quests, const std::shared_ptr<Quest>& quest) {
    return std::ranges::find(quests, quest) != quests.end();
}

// One of the sources that a city's quests come from. Its kinds are in QuestLists.h.
class QuestProvider : public IQuestParent {
public:
    QuestProvider(QuestsStatus& status, IQuestClaimer& claimer) : status(status), claimer(claimer) {}

    virtual void Load() = 0;
    // Called when all sources are loaded: what belongs to the city from its beginning runs from now on.
    virtual void Begin() {}
    virtual void Unload() = 0;

    // Finds the first quest that waits to be paid for, but none of `except`.
    std::shared_ptr<Quest> GetAwaitingForClaim(const Quests& except) const;
    // Finds a quest that the player can do now. It may begin with this call.
    virtual std::shared_ptr<Quest> GetActive(const Quests& except);
    // All quests that are neither paid for nor yet to come, in their order.
    virtual Quests Current() const = 0;

    virtual int Total() const = 0;
    int AwaitingForClaim() const override { return static_cast<int>(awaitingForClaim.Count()); }
    // How many quests that count for the bonus were paid for.
    virtual int Claimed() const { return Completed(); }
    virtual bool AllQuestsCompleted() const = 0;
    // Tells once when all quests are claimed, and at once when that is over.
    Stream<Unit> OnAllQuestsCompleted() const;

    // Called when any quest of the city was claimed, but is not paid for yet.
    virtual void OnClaimed() {}
    virtual void OnPaid() {}
    // Completes all quests at once, for developers.
    virtual void CompleteAll() = 0;

    void OnQuestStateChanged(Quest& quest) override;

protected:
    std::shared_ptr<Quest> Make(const QuestInfo& info, int index) const;
    Quest::Owner Owner() const { return {status, const_cast<QuestProvider&>(*this), claimer}; }
    bool ActivationConditionMet(const QuestInfo& info) const;

    QuestsStatus& status;
    IQuestClaimer& claimer;
    OrderedMap<std::shared_ptr<Quest>, Unit> awaitingForClaim;
    Subject<Unit> allCompleted;
};

// The bonus for every ten quests, and for the last ones, until the city is completed. It needs no memory of its own.
class GigaQuest {
public:
    static constexpr int QuestsInGigaQuest = 10;

    GigaQuest(const QuestSystem& quests, const std::vector<RewardInfo>& rewards) : quests(quests), rewards(rewards) {}

    // The number of the present bonus; -1 for a city without one. The others then count all quests of the city.
    int Index() const;
    // Counts only the quests of the present ten.
    int Completed() const;
    int Total() const;
    float Progress() const;
    // Says which bonus comes next, of how many: "2/3".
    std::string PrintProgress() const;
    std::shared_ptr<IRewardInfo> CurrentRewardInfo() const;
    // Makes what the last claim brings, which has been counted already; none where that is nothing.
    std::shared_ptr<IReward> CreateReward() const;

private:
    const RewardInfo& RewardAt(int index) const;

    const QuestSystem& quests;
    const std::vector<RewardInfo>& rewards;
};

// The quests of a city. The screen has three places; each names the sources that it takes quests from, the best first.
class QuestSystem : public IQuestClaimer {
public:
    static constexpr int MaxActiveQuests = 3;

    explicit QuestSystem(QuestsStatus& status, const std::vector<RewardInfo>& bonus)
        : status(status), giga(*this, bonus) {}
    void Add(std::unique_ptr<QuestProvider> provider) { providers.push_back(std::move(provider)); }
    void SetOrder(std::vector<std::vector<int>> ofEachSlot) { listsOrder = std::move(ofEachSlot); }

    void Load(bool isFirstLoad);
    void Unload();

    // Finds what the screen's place shows: rather a quest that is done than one to do, and none of `except`.
    std::shared_ptr<Quest> GetMostPriorityQuest(int slotIndex, const Quests& except = {}) const;
    std::shared_ptr<Quest> GetQuest(const std::function<bool(const Quest&)>& accepts) const;
    bool IsCompleted(const QuestInfo& info) const { return status.IsCompleted({info.Id(), 0}); }

    int Total() const { return Sum(&QuestProvider::Total); }
    int Completed() const { return Sum(&QuestProvider::Completed); }
    int AwaitingForClaim() const { return Sum(&QuestProvider::AwaitingForClaim); }
    // Leaves out the quests that come again and again.
    int Claimed() const { return Sum(&QuestProvider::Claimed); }
    float Progress() const { return Total() < 1 ? 1 : static_cast<float>(Completed()) / static_cast<float>(Total()); }
    bool AllQuestsCompleted() const;
    // Tells whenever one of the sources is at its end.
    Stream<Unit> OnAllQuestsCompleted() const;
    const dawn::GigaQuest& GigaQuest() const { return giga; }

    void Claim(Quest& quest, SceneObject* sender) override;
    void ClaimAllDone();
    void CompleteAll();

private:
    int Sum(int (QuestProvider::*number)() const) const;

    QuestsStatus& status;
    dawn::GigaQuest giga;
    std::vector<std::unique_ptr<QuestProvider>> providers;
    std::vector<std::vector<int>> listsOrder;
};

}  // namespace dawn
