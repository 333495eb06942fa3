#pragma once

#include "game/quests/QuestSystem.h"

// Quests that pay several things at once. Each does what an ordinary quest says, whose own reward counts for nothing.
namespace dawn {

struct MultiRewardsQuest {
    Handle<const QuestInfo> actionQuest;
    std::vector<RewardInfo> reward;
    void Describe(Fields& fields);
};
// The quests of one day.
class MultiRewardsQuestList : public Asset {
public:
    std::vector<MultiRewardsQuest> customRewardQuests;
    std::string Mistake() const override;
    void Describe(Fields& fields) override { FIELD(customRewardQuests, AtLeast(1)); }
};

struct MultiplyRewardQuest {
    std::shared_ptr<Quest> quest;
    std::vector<RewardInfo> rewards;
};

class QuestListSource : public IQuestParent {
public:
    std::vector<MultiplyRewardQuest> quests;

    std::string ParentId() const override { return "Event7DService"; }
    void OnQuestStateChanged(Quest&) override {}
    int Completed() const override { return Count(QuestState::RewardTaken); }
    int AwaitingForClaim() const override { return Count(QuestState::AwaitingForClaim); }

private:
    int Count(QuestState state) const;
};

class MultiRewardsQuestsAggregator : public IQuestClaimer {
public:
    // No quest may stand in two of the lists, or twice in one.
    MultiRewardsQuestsAggregator(std::vector<Handle<const MultiRewardsQuestList>> days, QuestsStatus& status);

    // Begins the quests of all days at once: those of later days get ahead as well.
    void Load();
    void Unload();

    // Gives no quests for a day that there isn't.
    const std::vector<MultiplyRewardQuest>& OfDay(int index) const;
    bool IsAllCompleted() const;
    // How many quests of the days up to that one wait to be claimed.
    int GetAwaitingForTheClaim(int maxDayIndex) const;
    void Claim(Quest& quest, SceneObject* sender) override;
    // Claims all quests that are done. The caller grants what they bring.
    std::vector<RewardInfo> TakeAll();

private:
    std::vector<RewardInfo> Take(Quest& quest);
    const std::vector<Handle<const MultiRewardsQuestList>> days;
    QuestsStatus& status;
    std::vector<std::unique_ptr<QuestListSource>> sources;
};

}  // namespace dawn
