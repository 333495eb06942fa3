/*
 * Keeps the sign over a narrative module in step with that module. OnInGame subscribes to the
 * module's state, and its changes lead to SkinOf, which works out the skin afresh from the module
 * alone, so no earlier skin has to be remembered. Subscriptions bound to level last until the next
 * level change or the release of the badge.
 */
#include "game/narrative/NarrativeBadge.h"

#include "engine/base/Fields.h"
#include "game/modules/Center.h"
#include "game/modules/ModuleTap.h"
#include "game/narrative/NarrativeModule.h"

namespace dawn {

void NarrativeModuleInfoEffectHandler::OnRelease() {
    ModuleBadge::OnRelease();
    level.Renew();
}

void NarrativeModuleInfoEffectHandler::OnInGame(ModuleController& module) {
    auto* narrative = As<NarrativeModuleController>(&module);
    if (!narrative) return;
    const auto update = [this, narrative] { skinSwitcher->ActivateSkin(SkinOf(*narrative)); };
    narrative->IsConstructing().Subscribe(playing, [this, narrative, update] {
        FollowConstruction(*narrative, constructionProgress, constructionTimeLeft);
        update();
    });
    narrative->Level().Subscribe(playing, [this, narrative, update] {
        // Cost and requirement are those of one level. Without this renewal the subscriptions of
        // past levels would pile up and go on calling update.
        level.Renew();
        Merge(narrative->ConstructionCost().CurrencyChangedSub(), narrative->RequirementChanged())
            .Subscribe(level, update);
        update();
    });
    for (const auto& sign : {bring, gift}) {
        sign->Clicks().Subscribe(playing, [narrative] { OpenModule(*narrative); });
    }
    narrative->CanBeUpgraded().Changes().Subscribe(playing, update);
    narrative->NarrativeState().Changes().Subscribe(playing, update);
    narrative->OnSpendResource().Subscribe(playing, update);
}

NarrativeModuleInfoEffectHandler::Skin NarrativeModuleInfoEffectHandler::SkinOf(
    const NarrativeModuleController& module) {
    if (module.NarrativeState() != ENarrativeState::Construction) return ToClaim;
    // An unmet requirement empties the sign at level 0 only. From level 1 on the same case goes
    // further down and ends as Waiting or CanBring.
    if (module.IsMaxLevel() || (module.Level() == 0 && module.HasConstructionRequirement())) return Nothing;
    if (module.IsConstructing()) return Waiting;
    return module.CanStartConstruction(true) || module.CanSpendAnyResource() ? CanBring : Waiting;
}

void NarrativeModuleInfoEffectHandler::Describe(Fields& fields) {
    FIELDS(skinSwitcher, constructionProgress, constructionTimeLeft, bring, gift);
}

}  // namespace dawn
