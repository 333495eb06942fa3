/*
 * Ties the framework's classes to the numbers by which they are known, and holds the few component
 * methods that are not inline. TypeComponent and InitializedComponent write such aliases into
 * saves, so a changed number would make earlier saves name another class or none.
 */
#include "framework/entities/Components.h"

#include "engine/text/Format.h"
#include "framework/core/TypeAlias.h"
#include "framework/entities/Dimension.h"
#include "framework/entities/EntityReferences.h"
#include "framework/entities/EntityRx.h"
#include "framework/entities/SceneObjectLinks.h"

namespace dawn {

// Leaves out firstTimeInitialization, which Save does write: it starts as true and is state of the
// single entity, not something to describe.
void InitializedComponent::Describe(Fields& fields) { FIELDS(initializedControllers, involveGameObject, mode); }

void PictureComponent::Describe(Fields& fields) { FIELDS(picture, pictures); }

// Version 1, 2, 3 reads "1-2-3" here, while AppVersion makes 10203 of it.
std::string VersionComponent::ToString() const { return Format("{0}-{1}-{2}", major, minor, build); }

void RegisterEntities(Types& types) {
    types.Add<Dimension>(1000);
    types.Add<Entity>(1001);
    types.Add<EntityId>(1002);
    types.Add<EntityManager>(1003);
    types.Add<EntityReference>(1004);
    types.Add<ComponentsStructure>(1006);
    types.Add<PreDestroy>(1008);

    types.Add<RxController>(3000);
    types.Add<DisposableController>(3001);

    types.Add<TypeComponent>(5000);
    types.Add<BlueprintComponent>(5001);
    types.Add<InitializedComponent>(5002);
    types.Add<ReferencesComponent>(5003);
    types.Add<MultiReferencesComponent>(5004);
    types.Add<ObjectReferences>(5005);
    types.Add<InterruptionComponent>(5006);
    types.Add<VersionComponent>(5007);
    types.Add<DateTimeComponent>(5009);
    types.Add<DescriptionComponent>(5010);
    types.Add<LockComponent>(5011);
    types.Add<PictureComponent>(5012);
    types.Add<SceneObjectLink>(5008);
    types.Add<SceneObjectLinkComponent>(5017);
    types.Add<TimeSpanComponent>(5018);
    types.Add<GameObjectSourceComponent>(5020);

    types.Add<EntityBuilder>();
    types.Add<GameConfig>();
    types.Add<GlobalGameConfigs>();
    types.Add<SceneObjectLinkBehaviour>();
    types.Add<SceneObjectId>();
    types.Add<SceneObjectEntityCreator>();
}

}  // namespace dawn
