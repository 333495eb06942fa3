/*
 * Brings a loaded game up to date by running, in the order of the config, the patches that are
 * newer than its save, and holds the edits that patches share. They change entities in place, and
 * where the dimension, entity or component is missing they leave the game as it is.
 */
#include "framework/saves/Patches.h"

#include "engine/base/Log.h"
#include "engine/content/Assets.h"
#include "framework/core/TypeAlias.h"
#include "framework/entities/Components.h"
#include "framework/saves/SaveGameHideHandler.h"
#include "framework/saves/SaveMeta.h"

namespace dawn {

void PatchGameState(GameState& game, int saveVersion) {
    auto* config = Assets::Get().FindUnique<PatchesConfig>();
    if (!config) return;
    for (const Handle<Patch>& patch : config->patches) {
        // A patch for 10002 runs on a save of version 10001, but not on one of 10002. Empty
        // entries are skipped.
        if (patch && saveVersion < patch->patchVersion) patch->PatchGameState(game);
    }
}

void Inde7DPatch::PatchGameState(GameState& game) {
    // GetDimension would make the missing dimension and so add an empty one to the save.
    Dimension* general = game.GetExistingDimension(DimensionName::General);
    if (!general) return;
    for (Entity* quest : general->GetEntitiesByType(TypeNamed("EverQuest"))) {
        general->DestroyEntity(*quest);
        LogMessage("destroyed everquest!");
    }
}

void RefContextSubstitution::Describe(Fields& fields) { FIELDS(previousContext, newContext); }

void SubstituteOilModuleMainController(Dimension& dimension, int previousModuleConfig) {
    Entity* module = dimension.GetEntityByBlueprint(previousModuleConfig);
    auto* type = module ? module->GetInstanceComponent<TypeComponent>() : nullptr;
    // Only the alias of its type changes. The entity keeps its other components.
    if (type) type->alias = TypeNamed("OilModuleController");
}

void UpdateRefContext(Dimension& dimension, int blueprintId, const std::vector<RefContextSubstitution>& substitutions) {
    Entity* entity = dimension.GetEntityByBlueprint(blueprintId);
    auto* component = entity ? entity->GetInstanceComponent<ReferencesComponent>() : nullptr;
    if (!component) return;
    for (EntityReference& reference : component->references) {
        for (const RefContextSubstitution& substitution : substitutions) {
            if (reference.context != substitution.previousContext) continue;
            reference.context = substitution.newContext;
            // Stops at the first match, so with A to B and B to C in the list a reference A
            // becomes B and is not carried on to C.
            break;
        }
    }
}

void RegisterSaves(Types& types) {
    types.Add<GameState>(1010);
    types.Add<ApplicationState>(1009);
    types.Add<ChoiceComponent>(5024);
    types.Add<PatchesConfig>();
    types.Add<Inde7DPatch>();
    types.Add<SaveGameHideHandler>();
}

}  // namespace dawn
