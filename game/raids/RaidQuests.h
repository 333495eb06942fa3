#pragma once

#include "game/quests/LaterQuest.h"
#include "game/quests/QuestHelper.h"

// Quests about raids and their troops. Each comment says what `requiredValue` counts.
namespace dawn {

// Raids that are won, once the player takes what they brought.
class ClaimRaidQuestInfo : public LaterQuestInfo {
public:
    void Follow(Quest& quest) const override;
    Callback<void()> HelperAction() const override;
    bool IsAlwaysActive() const override { return false; }
};

// Batches of trained troops to take.
class TroopsUpgradeQuestInfo : public LaterQuestInfo {
public:
    void Follow(Quest& quest) const override;
    Callback<void()> HelperAction() const override;
    bool IsAlwaysActive() const override { return false; }
    void ModifyRequiredValues(float modifier, int number) override { RaiseRequiredValue(modifier, number); }
};

// The base of quests that look at how the player stands, whatever brought him there.
class RaidProgressQuestInfo : public LaterQuestInfo {
public:
    std::vector<std::shared_ptr<ScenarioStep>> helpScenario;

    void Follow(Quest& quest) const override;
    bool OutlivesCity() const override { return true; }
    Callback<void()> HelperAction() const override { return WayByScenario(helpScenario); }
    void Describe(Fields& fields) override;

protected:
    // Gives none while nobody can tell how far the player is.
    virtual std::optional<BigNumber> Measure() const = 0;
};

// The tier of raids to reach.
class OpenRaidLevelQuestInfo : public RaidProgressQuestInfo {
public:
    TokenList DescriptionTokens(const Quest& quest) const override;

protected:
    std::optional<BigNumber> Measure() const override;
};

// The power of all troops that wait for orders.
class TroopsPowerQuestInfo : public RaidProgressQuestInfo {
protected:
    std::optional<BigNumber> Measure() const override;
};

// How many kinds of troops must have that level: always all three.
class AllTroopsUpgradeQuestInfo : public RaidProgressQuestInfo {
public:
    int AllTroopsLevel = 2;

    AllTroopsUpgradeQuestInfo() { requiredValue = 3; }
    TokenList DescriptionTokens(const Quest& quest) const override;
    void Describe(Fields& fields) override;

protected:
    std::optional<BigNumber> Measure() const override;
};

void RegisterRaidQuests(Types& types);

}  // namespace dawn
