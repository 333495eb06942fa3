#include "framework/core/TypeAliases.h"
#include "game/survivors/Activators.h"
#include "game/survivors/AgentsController.h"
#include "game/survivors/Happiness.h"
#include "game/survivors/Hydration.h"
#include "game/survivors/InteractionHosts.h"
#include "game/survivors/SurvivorPlaces.h"
#include "game/survivors/SurvivorQuests.h"

namespace dawn {

// Those whose classes stand where they are used.
void RegisterAgentEffects(Types& types);
void RegisterHospital(Types& types);
void RegisterSurvivorTriggers(Types& types);

void RegisterSurvivors(Types& types) {
    // those of a city
    types.Add<AgentsSettings>(TypeAlias::AgentsSettings);
    types.Add<AgentsStatus>(TypeAlias::AgentsStatus);
    types.Add<InitialAgentsStatus>(TypeAlias::InitialAgentsStatus);
    types.Add<AgentsController>(TypeAlias::AgentsController);
    types.Add<ScheduleSettings>(TypeAlias::ScheduleSettings);
    types.Add<HappySettings>(TypeAlias::HappySettings);
    types.Add<HappyController>(TypeAlias::HappyController);
    types.Add<HappyReplicaConfig>();
    types.Add<HydrationSettingsComponent>(TypeAlias::HydrationSettingsComponent);
    types.Add<HydrationMechanicStatus>(TypeAlias::HydrationMechanicStatus);
    // each of them
    types.Add<VirodaAgentController>(TypeAlias::VirodaAgentController);
    types.Add<CommonAgentController>(TypeAlias::CommonAgentController);
    types.Add<MovementSettings>(TypeAlias::MovementSettings);
    types.Add<AgentStatus>(TypeAlias::AgentStatus);
    types.Add<AgentSkinSettings>(TypeAlias::AgentSkinSettings);
    types.Add<AgentSkinStatus>(TypeAlias::AgentSkinStatus);
    types.Add<SkinController>();
    types.Add<HydrationStatusComponent>(TypeAlias::HydrationStatusComponent);
    types.Add<AgentHydrationController>(TypeAlias::AgentHydrationController);
    // places in the scene
    types.Add<CommonAgentActivator>(TypeAlias::CommonAgentActivator);
    types.Add<ModuleManagerActivator>(TypeAlias::ModuleManagerActivator);
    types.Add<SpawnPoints>();
    types.Add<HangAroundBehaviour>();
    types.Add<CamelHangAroundBehaviour>();
    types.Add<CanteenPlaces>();
    types.Add<FoodModulePlaces>();
    types.Add<WorkstationInteractionHost>();
    types.Add<ModuleObjectTransportConfig>();
    types.Add<TransportInteractionHost>();
    types.Add<BedInteractionHost>();
    types.Add<TableInteractionHost>();
    types.Add<DecorInteractionHost>();

    // quests about them
    types.Add<AgentsAmountQuestInfo>();
    types.Add<HydrateAgentsQuestInfo>();

    RegisterAgentEffects(types);
    RegisterHospital(types);
    RegisterSurvivorTriggers(types);
}

}  // namespace dawn
