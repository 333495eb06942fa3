#pragma once

#include "game/quests/LaterQuest.h"
#include "game/totems/Totem.h"

namespace dawn {

// Totems to melt into better ones.
class TotemUpgradeQuestInfo : public LaterQuestInfo {
public:
    void Follow(Quest& quest) const override;
    bool IsPossibleWithin(TimeSpan time) const override;
    Callback<void()> HelperAction() const override;
    bool IsAlwaysActive() const override { return false; }
};
// Asks for the same, and shows the player where to do it.
class EvolveSomeTotemsQuestInfo : public TotemUpgradeQuestInfo {
public:
    Callback<void()> HelperAction() const override;
};
// Counts only totems that are melted into that rarity.
class TotemEvolveQuestInfo : public EvolveSomeTotemsQuestInfo {
public:
    TotemRarity TargetRarity = TotemRarity::CommonPlus;

    void Follow(Quest& quest) const override;
    TokenList DescriptionTokens(const Quest& quest) const override;
    void ModifyRequiredValues(float modifier, int number) override { RaiseRequiredValue(modifier, number); }
    void Describe(Fields& fields) override;
};

}  // namespace dawn
