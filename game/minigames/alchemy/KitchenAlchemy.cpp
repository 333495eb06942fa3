/*
 * Ties the canteen in the city to the alchemy service: a sign that shows while there is something
 * to cook, a quest that counts dishes, and an autopilot that cooks by itself. The sign listens to
 * fuel, level and construction, and looks at the recipes only when one of these reports. The
 * autopilot cooks through AlchemyService and then publishes AlchemyCookedMessage, which is what
 * the quest counts. RegisterAlchemy makes these types known, together with the config, settings,
 * status and service they rest on.
 */
#include <algorithm>

#include "engine/base/Types.h"
#include "engine/canvas/Controls.h"
#include "framework/autopilot/AutopilotPlayer.h"
#include "framework/core/TypeAlias.h"
#include "framework/presentation/Effects.h"
#include "framework/session/IGameInstance.h"
#include "game/minigames/alchemy/Alchemy.h"
#include "game/modes/VirodaMode.h"
#include "game/modules/Module.h"
#include "game/modules/ModuleTap.h"
#include "game/modules/Places.h"
#include "game/quests/LaterQuest.h"
#include "game/quests/Quest.h"
#include "game/quests/QuestAutopilot.h"
#include "game/quests/QuestHelper.h"

// Where the city and its quests meet the kitchen's book.
namespace dawn {

// The sign over the canteen: there is fuel, and something left to find.
class KitchenAlchemyInfoEffectHandler : public VisualEffectHandler {
public:
    Handle<SceneObject> sign;

    void OnPlay(const IContext& context) override;
    void OnRelease() override { playing.Renew(); }
    void Describe(Fields& fields) override { FIELD(sign, Required()); }

private:
    void UpdateState(const ModuleController& module);
    Lifetime playing;
};

void KitchenAlchemyInfoEffectHandler::OnPlay(const IContext& context) {
    // Ends what an earlier play subscribed, so that one click does not open the module twice.
    playing.Renew();
    // Hidden before the checks below, so that an early return leaves no sign standing.
    sign->SetActive(false);
    const Handle<ModuleController> module = context.Get<ModuleController>();
    const auto* game = ServicesRegistry::Get<IGameInstance>();
    auto* alchemy = AlchemyService::Get();
    if (!game || !module || !alchemy) return;
    sign->Get<Button>()->Clicks().Subscribe(playing, [module] {
        if (module) OpenModule(*module);
    });
    // First lets this run once a play; a later InGame would otherwise add a second set of
    // subscriptions beside the first.
    game->OnSessionState(SessionState::InGame, true).First().Subscribe(playing, [this, module, alchemy] {
        if (!module) return;
        Merge(alchemy->AvailableFuel().Stream().AsUnit(), module->Level().Stream().AsUnit(),
              module->IsConstructing().Stream().AsUnit())
            .Subscribe(playing, [this, module] {
                if (module) UpdateState(*module);
            });
    });
}

void KitchenAlchemyInfoEffectHandler::UpdateState(const ModuleController& module) {
    const auto* alchemy = AlchemyService::Get();
    // A module still at level 0 counts as soon as it is under construction.
    const bool isModuleActive = module.Level() >= 1 || module.IsConstructing();
    sign->SetActive(alchemy && alchemy->AvailableFuel() >= 1 && isModuleActive && Game::IsIn<VirodaMode>() &&
                    std::ranges::any_of(alchemy->Recipes(), [](const auto& recipe) { return !recipe->resolved; }));
}

// Dishes to cook by the book.
struct AlchemyQuestInfo : LaterQuestInfo {
    // The message names no recipe, so a dish cooked before counts as much as a new one.
    void Follow(Quest& quest) const override { quest.Count(Message::Receive<AlchemyCookedMessage>()); }
    Callback<void()> HelperAction() const override {
        return WayToModule(Places::Module_Canteen, QuestContext::Alchemy);
    }
    bool IsAlwaysActive() const override { return false; }
    void ModifyRequiredValues(float modifier, int number) override { RaiseRequiredValue(modifier, number); }
};

// The automated player cooks what he has not cooked yet, and in the end what he has.
struct CookState : IAutopilotState {
    AutopilotActionResult Perform() override {
        auto* alchemy = AlchemyService::Get();
        const ModuleController* canteen =
            ICenter::Current() ? ICenter::Current()->FindModule(Places::Module_Canteen) : nullptr;
        if (!alchemy || alchemy->AvailableFuel() == 0 || !canteen || !canteen->IsBuilt()) return {false};
        const auto canCook = [](const auto& recipe) {
            return recipe->first.isDisplayable && recipe->second.isDisplayable;
        };
        const auto& recipes = alchemy->Recipes();
        // Both ingredients must be known, but the result need not be.
        auto next =
            std::ranges::find_if(recipes, [&](const auto& recipe) { return !recipe->resolved && canCook(recipe); });
        if (next == recipes.end()) next = std::ranges::find_if(recipes, canCook);
        if (next == recipes.end()) return {false};
        AlchemyEquation equation;
        // Only the ingredients are filled in here; CalculateEquation gets the equation to work on
        // before ResolveRecipe reads it.
        equation.first = &(*next)->first, equation.second = &(*next)->second;
        alchemy->CalculateEquation(equation);
        alchemy->ResolveRecipe(equation);
        // ResolveRecipe leaves the fuel to its caller. The sign listens to fuel and not to
        // recipes, so taking the fuel last lets it look again once the dish is done.
        alchemy->ConsumeFuel();
        Message::Publish(AlchemyCookedMessage{});
        return {true};
    }
};
struct CookAlchemy : SimpleActionConfig<CookState> {};

void RegisterAlchemy(Types& types) {
    types.Add<AlchemyConfig>();
    types.Add<AlchemySettings>(35001);
    types.Add<AlchemyStatus>(35002);
    types.Add<AlchemyService>(35000);
    types.Add<KitchenAlchemyInfoEffectHandler>();
    types.Add<AlchemyQuestInfo>();
    FulfilByPlaying<AlchemyQuestInfo>();
    types.Add<CookAlchemy>();
}

}  // namespace dawn
