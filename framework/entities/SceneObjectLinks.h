#pragma once

#include <vector>

#include "engine/content/AssetReference.h"
#include "engine/scene/Behaviour.h"
#include "framework/entities/Entity.h"

// Entities whose scene object was placed in the scene by designers: both sides carry the same kind and number.
namespace dawn {

constexpr int CalculateSceneObjectId(TypeAlias alias, int number) { return number + 23 * static_cast<int>(alias); }

// Stands in the entity's blueprint.
struct SceneObjectLinkComponent : SettingsComponent {
    explicit SceneObjectLinkComponent(TypeAlias typeAlias = {}, int number = 0)
        : typeAlias(typeAlias), number(number) {}
    int SceneObjectId() const { return CalculateSceneObjectId(typeAlias, number); }
    void Describe(Fields& fields) override { FIELDS(typeAlias, number); }
    TypeAlias typeAlias;
    int number;
};

// Older saves may hold one.
struct SceneObjectLink : Component {
    void Save(SaveStream& s) override { s(sceneObjectId); }
    std::string sceneObjectId;
};

// Stands on the scene object. It can be found while it is enabled.
class SceneObjectLinkBehaviour : public Behaviour {
public:
    int SceneObjectId() const { return CalculateSceneObjectId(typeAlias, number); }
    // The first one that was enabled, for two of the same id.
    static SceneObjectLinkBehaviour* Find(int sceneObjectId);
    void Describe(Fields& fields) override { FIELDS(typeAlias, number); }
    TypeAlias typeAlias{};
    int number = 0;

protected:
    void OnEnable() override;
    void OnDisable() override;
};

// Every scene object of an entity carries it. The blank id stands for none.
class SceneObjectId : public Behaviour {
public:
    void SetEntity(const Entity& entity) { eId = entity.Id(); }
    void ClearEntity() { eId = {}; }
    EntityId eId;
};

// Brings the entity of an object that designers placed, into the current dimension. The entity gets the kind and
// number of the SceneObjectLinkBehaviour beside it, where there is one.
class SceneObjectEntityCreator : public Behaviour, public IEntityCreator {
public:
    AssetId config;  // its blueprint
    // Says which kind of entity it makes, to whoever goes through a scene's creators.
    TypeAlias entityType{};
    int creationPriority = 0;

    std::shared_ptr<Entity> CreateEntity() const override;
    void Describe(Fields& fields) override;
};

}  // namespace dawn
