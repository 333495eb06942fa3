#include "game/modules/RegisterModules.h"
#include "framework/core/TypeAliases.h"
#include "game/modules/CanteenModule.h"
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
    types.Add<ModuleNameSettings>(TypeAlias::ModuleNameSettings);
    types.Add<ModuleCommonSettings>(TypeAlias::ModuleCommonSettings);
    types.Add<ModulePreviewIconSettings>(TypeAlias::ModulePreviewIconSettings);
    types.Add<ModuleManagerSettings>(TypeAlias::ModuleManagerSettings);
    types.Add<ModuleConstructionSettings>(TypeAlias::ModuleConstructionSettings);
    types.Add<ModulePropertiesSettings>(TypeAlias::ModulePropertiesSettings);
    types.Add<ModuleProductionSettings>(TypeAlias::ModuleProductionSettings);
    types.Add<MainModuleSettings>(TypeAlias::MainModuleSettings);
    types.Add<CanteenDinnerSettings>(TypeAlias::CanteenDinnerSettings);
    types.Add<ConstructionControllerSettings>(TypeAlias::ConstructionControllerSettings);
    types.Add<CostInfo>();
    types.Add<UniversalCostInfo>();
    types.Add<ModuleObjectNamesConfig>();
    types.Add<ModuleObjectTierConfig>();
    types.Add<PropertyEffectSkins>();
    types.Add<ModuleManagersUIConfig>();
    types.Add<StatSkin>();
    types.Add<StatSkins>();
    // what is saved
    types.Add<ModuleStatus>(TypeAlias::ModuleStatus);
    types.Add<ModuleProductionStatus>(TypeAlias::ModuleProductionStatus);
    types.Add<MainModuleStatus>(TypeAlias::MainModuleStatus);
    types.Add<CanteenStatus>(TypeAlias::CanteenStatus);
    types.Add<CenterTemporaryEffectsStatus>(TypeAlias::CenterTemporaryEffectsStatus);
    // kinds of modules
    types.Add<GenericModuleController>(TypeAlias::GenericModuleController);
    types.Add<MainModuleController>(TypeAlias::MainModuleController);
    types.Add<WatchtowerModuleController>(TypeAlias::WatchtowerModuleController);
    types.Add<ProductionModuleController>(TypeAlias::ProductionModuleController);
    types.Add<FoodProductionModuleController>(TypeAlias::FoodProductionModuleController);
    types.Add<WaterModuleController>(TypeAlias::WaterModuleController);
    types.Add<OilModuleController>(TypeAlias::OilModuleController);
    types.Add<LivingModuleController>(TypeAlias::LivingModuleController);
    types.Add<CanteenModuleController>(TypeAlias::CanteenModuleController);
    // what else runs for them
    types.Add<ConstructionController>(TypeAlias::ConstructionController);
    types.Add<ProductionController>(TypeAlias::ProductionController);
    types.Add<CenterTemporaryEffectsController>(TypeAlias::CenterTemporaryEffectsController);
    types.Add<ModuleBehaviour>();
    types.Add<ModuleObjectBehaviour>();
}

}  // namespace dawn
