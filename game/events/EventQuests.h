#pragma once

#include "game/quests/Quest.h"
#include "game/resources/EventID.h"

// Quests about timed events and their cities. Each comment says what `requiredValue` counts.
namespace dawn {

class OneEventQuestInfo : public QuestInfo {
public:
    EventID eventID = EventID::Ranch;
    TokenList DescriptionTokens(const Quest& quest) const override;
    void Describe(Fields& fields) override;
};
// Visits to the event's city.
class EnterEventQuestInfo : public OneEventQuestInfo {
    void Follow(Quest& quest) const override;
};
// Milestones reached in one event.
class ReachEventMilestoneQuestInfo : public OneEventQuestInfo {
    void Follow(Quest& quest) const override;
};
// Chips that are spent on games of chance in one event.
class SpendEventChipsQuestInfo : public OneEventQuestInfo {
    void Follow(Quest& quest) const override;
    SpriteSource Icon() const override;
};
// Chips that are spent on games of chance in any of these events.
class SpendChipsAtEventsQuestInfo : public QuestInfo {
public:
    std::vector<EventID> events;
    void Follow(Quest& quest) const override;
    Callback<void()> HelperAction() const override;
    bool CreationConditionMet() const override;
    bool IsPossibleWithin(TimeSpan time) const override;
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
// The number of the storehouse's trucks.
class StorehouseBuyTrucksQuestInfo : public QuestInfo {
    bool BelongsToCity() const override { return true; }
    void Follow(Quest& quest) const override;
    Callback<void()> HelperAction() const override;
    std::string UiEntry() const override;
};

void RegisterEventQuests(Types& types);

}  // namespace dawn
