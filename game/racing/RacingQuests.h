#pragma once

#include "game/quests/HeroQuests.h"

// Quests about races. `requiredValue` is how many of them.
namespace dawn {

// To be among the first three.
class ReachRacingPrizePlaceQuestInfo : public LaterQuestInfo {
public:
    void Follow(Quest& quest) const override;
    Callback<void()> HelperAction() const override;

protected:
    virtual int WorstPlace() const { return 3; }
};
class ReachRacingPrizeFirstPlaceQuestInfo : public ReachRacingPrizePlaceQuestInfo {
    int WorstPlace() const override { return 1; }
};

}  // namespace dawn
