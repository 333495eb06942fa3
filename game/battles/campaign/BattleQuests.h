#pragma once

#include "game/quests/LaterQuest.h"

namespace dawn {

// Battles won in the campaign, from its beginning.
class BattlerLevelQuestInfo : public LaterQuestInfo {
public:
    std::vector<std::shared_ptr<ScenarioStep>> helpScenario;

    void Follow(Quest& quest) const override;
    bool OutlivesCity() const override { return true; }
    Callback<void()> HelperAction() const override;
    void Describe(Fields& fields) override;
};

// Battles to win from now on.
class WinBattleQuestInfo : public QuestInfo {
public:
    void Follow(Quest& quest) const override;
};

}  // namespace dawn
