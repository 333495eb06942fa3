/*
 * Makes the component types for walking, doors, interactions, equipment, reactors and paths known
 * to the registry it is given.
 */
#include "engine/base/Types.h"
#include "framework/movement/AnimationReactors.h"
#include "framework/movement/Doors.h"
#include "framework/movement/InteractionPositions.h"
#include "framework/movement/Interactions.h"
#include "framework/movement/MovementBehaviour.h"
#include "framework/movement/Paths.h"

namespace dawn {

// Each class is added by its own call, so a new component needs its own line here. MovementSystem
// is not in the list because Frame owns it, and it is reached through its Get().
void RegisterMovement(Types& types) {
    types.Add<MovementBehaviour>();
    types.Add<InteractionRoot>();
    types.Add<InteractionOverride>();
    types.Add<AnimationInteractionHandler>();
    types.Add<ParticlesInteractionHandler>();
    types.Add<ToggleGameObjectInteractionHandler>();
    types.Add<EquipItemsInteractionHandler>();
    types.Add<Item>();
    types.Add<EquipmentController>();
    types.Add<HingedDoor>();
    types.Add<Gates>();
    types.Add<SlidingDoor>();
    types.Add<OutdoorsTrigger>();
    types.Add<AnimationEventReactor>();
    types.Add<AnimationAssetReactor>();
    types.Add<PathCreator>();
    types.Add<BezierPathAgent>();
    types.Add<RectAreas>();
    types.Add<TransformInteractionPositions>();
    types.Add<RadiusInteractionPositions>();
    types.Add<NearestOnNavMeshPositions>();
}

}  // namespace dawn
