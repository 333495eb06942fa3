#include "framework/core/TypeAliases.h"
#include "game/city/CenterController.h"
#include "game/city/CenterOfflineController.h"
#include "game/city/CityEvents.h"
#include "game/city/CityLandscape.h"
#include "game/city/Supplies.h"
#include "game/city/SupplyQuests.h"
#include "game/city/Traffic.h"

namespace dawn {

void RegisterCity(Types& types) {
    types.Add<CenterCommonSettings>(TypeAlias::CenterCommonSettings);
    types.Add<CenterModulesSettings>(TypeAlias::CenterModulesSettings);
    types.Add<CenterCameraInitialSettings>(TypeAlias::CenterCameraInitialSettings);
    types.Add<CenterAgentSpeedSettings>(TypeAlias::CenterAgentSpeedSettings);
    types.Add<CenterStatus>(TypeAlias::CenterStatus);
    types.Add<CenterController>(TypeAlias::CenterController);
    types.Add<CenterBehaviour>();
    types.Add<Landscape>();
    types.Add<CityLandscape>();
    types.Add<Traffic>();
    types.Add<NightMechanicSettings>(TypeAlias::NightMechanicSettings);
    types.Add<NightMechanicController>(TypeAlias::NightMechanicController);
    types.Add<SandStormMechanicSettings>(TypeAlias::SandStormMechanicSettings);
    types.Add<SandStormMechanicStatus>(TypeAlias::SandStormMechanicStatus);
    types.Add<SandStormMechanicController>(TypeAlias::SandStormMechanicController);
    types.Add<CenterOfflineSettings>(TypeAlias::CenterOfflineSettings);
    types.Add<OfflineStatus>(TypeAlias::OfflineStatus);
    types.Add<CenterOfflineController>(TypeAlias::CenterOfflineController);
    types.Add<SuppliesSettings>(TypeAlias::SuppliesSettings);
    types.Add<WaterSuppliesStatus>(TypeAlias::WaterSuppliesStatus);
    types.Add<OilSuppliesStatus>(TypeAlias::OilSuppliesStatus);
    types.Add<SuppliesController>(TypeAlias::SuppliesController);
    types.Add<GatherSuppliesQuestInfo>();
}

}  // namespace dawn
