#pragma once

#include "framework/entities/EntityReferences.h"
#include "framework/scenarios/ScenarioStep.h"
#include "game/modules/Places.h"
#include "game/quests/Quest.h"
#include "game/quests/QuestHelper.h"

// Quests about the city: its modules, resources and survivors. Each comment says what `requiredValue` counts.
namespace dawn {

class ModuleController;
class ModulePropertyController;
class Types;

// A quest about one module of the city.
class ModuleQuestInfo : public QuestInfo {
public:
    RefContext module = Places::Module_Main;

    // Gives none when the city has no such module.
    ModuleController* Module() const;
    bool BelongsToCity() const override { return true; }
    void Describe(Fields& fields) override;
};

// The level that the module must reach.
class ModuleLevelQuestInfo : public ModuleQuestInfo {
public:
    void Follow(Quest& quest) const override;
    TokenList DescriptionTokens(const Quest& quest) const override;
    SpriteSource Icon() const override;
    std::string UiEntry() const override;
    Callback<void()> HelperAction() const override;
    bool CreationConditionMet() const override;
    bool OutlivesCity() const override { return module == Places::Module_Canteen; }
    void ModifyRequiredValues(float modifier, int number) override { RaiseRequiredValue(modifier, number); }
};

// The level that one piece of its equipment must reach.
class ModulePropertyLevelQuestInfo : public ModuleQuestInfo {
public:
    int propertyIndex = 0;

    ModulePropertyController* Property() const;
    void Follow(Quest& quest) const override;
    TokenList DescriptionTokens(const Quest& quest) const override;
    SpriteSource Icon() const override;
    bool ShowPreview(TargetImage& place) const override;
    Callback<void()> HelperAction() const override;
    bool CreationConditionMet() const override;
    bool OutlivesCity() const override { return module == Places::Module_Canteen; }
    void Describe(Fields& fields) override;
    void ModifyRequiredValues(float modifier, int number) override { RaiseRequiredValue(modifier, number); }
};

// How many survivors must work in the module.
class AssignWorkersQuestInfo : public ModuleQuestInfo {
public:
    void Follow(Quest& quest) const override;
    TokenList DescriptionTokens(const Quest& quest) const override;
    Callback<void()> HelperAction() const override { return WayToModule(module, QuestContext::AssignWorker); }
    bool CreationConditionMet() const override;
    void ModifyRequiredValues(float modifier, int number) override { RaiseRequiredValue(modifier, number); }
};

// Constructions to finish, of any module. Only the newest city and those of events count.
class UpgradeAnyModuleQuestInfo : public QuestInfo {
public:
    void Follow(Quest& quest) const override;
    Callback<void()> HelperAction() const override;
};

// The index of the city to arrive in.
class FinishCityCenter : public QuestInfo {
public:
    std::vector<std::shared_ptr<ScenarioStep>> helpScenario;

    void Follow(Quest& quest) const override;
    TokenList DescriptionTokens(const Quest& quest) const override;
    Callback<void()> HelperAction() const override;
    void Describe(Fields& fields) override;
};

// An amount of a resource, which is drawn when the quest begins. `requiredValue` has no meaning here.
class AmountQuestInfo : public ModuleQuestInfo {
public:
    ManagedCurrencyInfo requirement;

    std::optional<BigNumber> DrawRequiredValue() const override { return requirement.GetValue().amount; }
    TokenList DescriptionTokens(const Quest& quest) const override;
    SpriteSource Icon() const override;
    bool IsAlwaysActive() const override { return false; }
    // It ends with the city unless the account keeps what is asked for, such as gems.
    bool BelongsToCity() const override { return !RewardInfo(requirement).OutlivesCity(); }
    void Describe(Fields& fields) override;
    void ModifyRequiredValues(float modifier, int number) override;
};

// Asks the player to earn a resource. The module is where it is made.
class ResourceQuestInfo : public AmountQuestInfo {
public:
    void Follow(Quest& quest) const override;
    Callback<void()> HelperAction() const override;
    bool InnerActivationConditionMet(const IQuestParent& parent) const override;

private:
    bool IsStarsFromEventModule() const;
};

// Asks the player to spend a resource other than oil.
class SpendResourceQuestInfo : public AmountQuestInfo {
public:
    std::vector<std::shared_ptr<ScenarioStep>> helpScenario;

    void Follow(Quest& quest) const override;
    Callback<void()> HelperAction() const override;
    void Describe(Fields& fields) override;
};

// An amount of oil to spend.
class SpendOilQuestInfo : public QuestInfo {
public:
    void Follow(Quest& quest) const override;
    TokenList DescriptionTokens(const Quest& quest) const override;
    SpriteSource Icon() const override;
    Callback<void()> HelperAction() const override;
    bool IsAlwaysActive() const override { return false; }
};

// Dinners that survivors eat.
class DinnerQuestInfo : public QuestInfo {
public:
    void Follow(Quest& quest) const override;
    bool IsAlwaysActive() const override { return false; }
    void ModifyRequiredValues(float modifier, int number) override { RaiseRequiredValue(modifier, number); }
};

// Rewards taken for a video, also those that came without one.
class WatchAdsQuestInfo : public QuestInfo {
public:
    void Follow(Quest& quest) const override;
};

void RegisterQuests(Types& types);

}  // namespace dawn
