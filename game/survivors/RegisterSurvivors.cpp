/*
 * Adds the classes for survivors to the given type table: those of the city, of each survivor, of
 * places in the scene and of quests. Some are added with a number and some by class alone. The
 * numbers differ from one another, and a new one has to keep to that.
 */
#include "framework/core/TypeAlias.h"
#include "game/survivors/Activators.h"
#include "game/survivors/AgentsController.h"
#include "game/survivors/Happiness.h"
#include "game/survivors/Hydration.h"
#include "game/survivors/InteractionHosts.h"
#include "game/survivors/SurvivorPlaces.h"
#include "game/survivors/SurvivorQuests.h"

namespace dawn {

// These classes stand where they are used.
void RegisterAgentEffects(Types& types);
void RegisterHospital(Types& types);
void RegisterSurvivorTriggers(Types& types);

void RegisterSurvivors(Types& types) {
    // those of a city
    types.Add<AgentsSettings>(21035);
    types.Add<AgentsStatus>(21065);
    types.Add<InitialAgentsStatus>(21031);
    types.Add<AgentsController>(21030);
    types.Add<ScheduleSettings>(21036);
    types.Add<HappySettings>(45024);
    types.Add<HappyController>(45023);
    // Goes in without a number, as do SkinController and the scene classes from SpawnPoints on.
    types.Add<HappyReplicaConfig>();
    types.Add<HydrationSettingsComponent>(30029);
    types.Add<HydrationMechanicStatus>(30032);
    // each of them
    types.Add<VirodaAgentController>(21034);
    types.Add<CommonAgentController>(35032);
    types.Add<MovementSettings>(21008);
    types.Add<AgentStatus>(21037);
    types.Add<AgentSkinSettings>(21032);
    types.Add<AgentSkinStatus>(21033);
    types.Add<SkinController>();
    types.Add<HydrationStatusComponent>(30030);
    types.Add<AgentHydrationController>(30031);
    // places in the scene
    types.Add<CommonAgentActivator>(35033);
    types.Add<ModuleManagerActivator>(21064);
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

    // These three are defined beside the classes they add, so those classes need no header here. A
    // class that is visible just in its own source file has to be added in such a function,
    // declared above and called here.
    RegisterAgentEffects(types);
    RegisterHospital(types);
    RegisterSurvivorTriggers(types);
}

}  // namespace dawn
