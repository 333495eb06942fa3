/*
 * Makes the settings, states, controllers and behaviours of the city known to the type registry.
 * Many are added with a number, which no two of them share here; the others are added without one.
 */
#include "framework/core/TypeAlias.h"
#include "game/city/CameraPerfectZoom.h"
#include "game/city/CenterController.h"
#include "game/city/CenterOfflineController.h"
#include "game/city/CityEvents.h"
#include "game/city/CityLandscape.h"
#include "game/city/Supplies.h"
#include "game/city/SupplyQuests.h"
#include "game/city/Traffic.h"

namespace dawn {

void RegisterCity(Types& types) {
    types.Add<CenterCommonSettings>(21046);
    types.Add<CenterModulesSettings>(21015);
    types.Add<CenterCameraInitialSettings>(21066);
    types.Add<CenterAgentSpeedSettings>(21068);
    types.Add<CenterStatus>(21058);
    types.Add<CenterController>(21014);
    types.Add<CenterBehaviour>();
    types.Add<CameraPerfectZoomBehaviour>();
    types.Add<RestorePerfectZoomHandler>();
    types.Add<Landscape>();
    types.Add<CityLandscape>();
    types.Add<Traffic>();
    types.Add<NightMechanicSettings>(21072);
    types.Add<NightMechanicController>(21071);
    types.Add<SandStormMechanicSettings>(21053);
    types.Add<SandStormMechanicStatus>(21054);
    types.Add<SandStormMechanicController>(21052);
    types.Add<CenterOfflineSettings>(21056);
    types.Add<OfflineStatus>(21057);
    types.Add<CenterOfflineController>(21055);
    types.Add<SuppliesSettings>(30039);
    // Water and oil have a status type each, though both only inherit SupplyStatus:
    // SuppliesController gets them from the same entity by type, and with one type for both they
    // would be the same component.
    types.Add<WaterSuppliesStatus>(30040);
    types.Add<OilSuppliesStatus>(30043);
    types.Add<SuppliesController>(30041);
    types.Add<GatherSuppliesQuestInfo>();
}

}  // namespace dawn
