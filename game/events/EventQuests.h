#pragma once

#include "game/quests/Quest.h"
#include "game/resources/EventID.h"

// Quests about timed events and their cities. The comments say what `requiredValue` is.
namespace dawn {

class OneEventQuestInfo : public QuestInfo {
public:
    EventID eventID = EventID::Ranch;
    TokenList DescriptionTokens(const Quest& quest) const override;
    void Describe(Fields& fields) override;
};
// Visits to its city.
class EnterEventQuestInfo : public OneEventQuestInfo {
    void Follow(Quest& quest) const override;
};
// Milestones reached in one event.
class ReachEventMilestoneQuestInfo : public OneEventQuestInfo {
    void Follow(Quest& quest) const override;
};
// Chips played away there...
class SpendEventChipsQuestInfo : public OneEventQuestInfo {
    void Follow(Quest& quest) const override;
    SpriteSource Icon() const override;
};
// ...or at any of these.
class SpendChipsAtEventsQuestInfo : public QuestInfo {
public:
    std::vector<EventID> events;
    void Follow(Quest& quest) const override;
    Callback<void()> HelperAction() const override;
    bool CreationConditionMet() const override;
    void Describe(Fields& fields) override;
};

// The level of one of the storehouse's gates.
class StorehouseGateQuestInfo : public QuestInfo {
public:
    int gateIndex = 0;
    bool BelongsToCity() const override { return true; }
    void Follow(Quest& quest) const override;
    TokenList DescriptionTokens(const Quest& quest) const override;
    Callback<void()> HelperAction() const override;
    std::string UiEntry() const override;
    void Describe(Fields& fields) override;
};
// How many trucks it has.
class StorehouseBuyTrucksQuestInfo : public QuestInfo {
    bool BelongsToCity() const override { return true; }
    void Follow(Quest& quest) const override;
    Callback<void()> HelperAction() const override;
    std::string UiEntry() const override;
};

void RegisterEventQuests(Types& types);

}  // namespace dawn
