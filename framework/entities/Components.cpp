#include "framework/entities/Components.h"

#include "engine/text/Format.h"
#include "framework/core/TypeAliases.h"
#include "framework/entities/Dimension.h"
#include "framework/entities/EntityReferences.h"
#include "framework/entities/EntityRx.h"
#include "framework/entities/SceneObjectLinks.h"

namespace dawn {

void InitializedComponent::Describe(Fields& fields) { FIELDS(initializedControllers, involveGameObject, mode); }

void PictureComponent::Describe(Fields& fields) { FIELDS(picture, pictures); }

std::string VersionComponent::ToString() const { return Format("{0}-{1}-{2}", major, minor, build); }

void RegisterEntities(Types& types) {
    types.Add<Dimension>(TypeAlias::Dimension);
    types.Add<Entity>(TypeAlias::Entity);
    types.Add<EntityId>(TypeAlias::EntityId);
    types.Add<EntityManager>(TypeAlias::EntityManager);
    types.Add<EntityReference>(TypeAlias::EntityReference);
    types.Add<ComponentsStructure>(TypeAlias::ComponentsStructure);
    types.Add<PreDestroy>(TypeAlias::PreDestroy);

    types.Add<RxController>(TypeAlias::RxController);
    types.Add<DisposableController>(TypeAlias::DisposableController);

    types.Add<TypeComponent>(TypeAlias::TypeComponent);
    types.Add<BlueprintComponent>(TypeAlias::BlueprintComponent);
    types.Add<InitializedComponent>(TypeAlias::InitializedComponent);
    types.Add<ReferencesComponent>(TypeAlias::ReferencesComponent);
    types.Add<MultiReferencesComponent>(TypeAlias::MultiReferencesComponent);
    types.Add<ObjectReferences>(TypeAlias::ObjectReferences);
    types.Add<InterruptionComponent>(TypeAlias::InterruptionComponent);
    types.Add<VersionComponent>(TypeAlias::VersionComponent);
    types.Add<DateTimeComponent>(TypeAlias::DateTimeComponent);
    types.Add<DescriptionComponent>(TypeAlias::DescriptionComponent);
    types.Add<LockComponent>(TypeAlias::LockComponent);
    types.Add<PictureComponent>(TypeAlias::PictureComponent);
    types.Add<SceneObjectLink>(TypeAlias::SceneObjectLink);
    types.Add<SceneObjectLinkComponent>(TypeAlias::SceneObjectLinkComponent);
    types.Add<TimeSpanComponent>(TypeAlias::TimeSpanComponent);
    types.Add<GameObjectSourceComponent>(TypeAlias::GameObjectSourceComponent);

    types.Add<EntityBuilder>();
    types.Add<GameConfig>();
    types.Add<GlobalGameConfigs>();
    types.Add<SceneObjectLinkBehaviour>();
    types.Add<SceneObjectId>();
}

}  // namespace dawn
