#pragma once

#include "framework/input/Clicks.h"
#include "framework/presentation/Effects.h"
#include "framework/ui/SkinSwitcher.h"
#include "game/quests/Quest.h"

// Where the city and its quests meet the kitchen's book.
namespace dawn {

class ModuleController;
class Types;

// Over the canteen: there is fuel, and something left to find.
class KitchenAlchemyInfoEffectHandler : public VisualEffectHandler {
public:
    Handle<SceneObject> sign;

    void OnPlay(const IContext& context) override;
    void OnRelease() override { playing.Renew(); }
    void Describe(Fields& fields) override;

private:
    void UpdateState(const ModuleController& module);
    Lifetime playing;
};

// Dishes to cook by the book.
class AlchemyQuestInfo : public QuestInfo {
public:
    void Follow(Quest& quest) const override;
    Callback<void()> HelperAction() const override;
    bool IsAlwaysActive() const override { return false; }
    void ModifyRequiredValues(float modifier, int number) override { RaiseRequiredValue(modifier, number); }
};

}  // namespace dawn
