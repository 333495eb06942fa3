/*
 * Enters the types that the city's modules need in the registry it is handed, in four groups:
 * settings, saved statuses, module controllers, and the controllers and behaviours that run beside
 * them. Some types are added with a number and others without; the numbers given here all differ,
 * across the groups too. The function holds no state and only fills `types`.
 */
#include "game/modules/RegisterModules.h"
#include "framework/core/TypeAlias.h"
#include "game/modules/CanteenModule.h"
#include "game/modules/ConstructionBehaviour.h"
#include "game/modules/ConstructionController.h"
#include "game/modules/MainModule.h"
#include "game/modules/ModuleBehaviour.h"
#include "game/modules/OtherModules.h"
#include "game/modules/Production.h"
#include "game/modules/StorageModules.h"
#include "game/modules/TemporaryEffects.h"

namespace dawn {

void RegisterModules(Types& types) {
    // what designers set
    types.Add<ModuleNameSettings>(30023);
    types.Add<ModuleCommonSettings>(21026);
    types.Add<ModulePreviewIconSettings>(21070);
    types.Add<ModuleManagerSettings>(21042);
    types.Add<ModuleConstructionSettings>(21023);
    types.Add<ModulePropertiesSettings>(21027);
    types.Add<ModuleProductionSettings>(21029);
    types.Add<MainModuleSettings>(21050);
    types.Add<CanteenDinnerSettings>(21047);
    types.Add<ConstructionControllerSettings>(21022);
    // Both derive from ICostInfo, which is not in the list itself: its Get is pure virtual, so no
    // object of it can be made.
    types.Add<CostInfo>();
    types.Add<UniversalCostInfo>();
    types.Add<ModuleObjectNamesConfig>();
    types.Add<ModuleObjectTierConfig>();
    types.Add<PropertyEffectSkins>();
    types.Add<ModuleManagersUIConfig>();
    types.Add<StatSkin>();
    types.Add<StatSkins>();
    // what is saved
    types.Add<ModuleStatus>(21019);
    types.Add<ModuleProductionStatus>(21059);
    types.Add<GatheringStatus>(46211);
    types.Add<MainModuleStatus>(21051);
    types.Add<CanteenStatus>(21040);
    types.Add<CenterTemporaryEffectsStatus>(21119);
    // kinds of modules
    types.Add<GenericModuleController>(21017);
    types.Add<MainModuleController>(21049);
    types.Add<WatchtowerModuleController>(21067);
    types.Add<ProductionModuleController>(21028);
    types.Add<FoodProductionModuleController>(21041);
    // Their common base, StorageModuleController, is left out because it leaves StoredCurrency,
    // Cap and CapChanged to these two and so stays abstract.
    types.Add<WaterModuleController>(30028);
    types.Add<OilModuleController>(30042);
    types.Add<LivingModuleController>(21038);
    types.Add<CanteenModuleController>(21039);
    // what else runs for them
    types.Add<ConstructionController>(21021);
    types.Add<ProductionController>(30000);
    types.Add<CenterTemporaryEffectsController>(21118);
    types.Add<ModuleBehaviour>();
    types.Add<ConstructionBehaviour>(21018);
    types.Add<ModuleObjectBehaviour>();
}

}  // namespace dawn
