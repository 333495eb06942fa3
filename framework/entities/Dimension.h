#pragma once

#include <functional>
#include <memory>
#include <unordered_map>
#include <vector>

#include "engine/base/OrderedMap.h"
#include "framework/core/MessageService.h"
#include "framework/entities/Entity.h"

namespace dawn {

// The entities of a dimension. It owns them, and gives them ids that never come back.
class EntityManager {
public:
    int EntitiesCount() const { return static_cast<int>(entitiesByInts.Count()); }
    // The entities that there are now. One destroyed during the walk stays readable to the end of the frame.
    std::vector<Entity*> GetAllEntities() const;
    std::vector<Entity*> GetEntitiesByType(TypeAlias type) const;
    Entity* GetEntityById(int guid) const;

    int NextGuid();
    void Add(std::shared_ptr<Entity> entity);
    void DestroyEntity(Entity& entity);

    void Save(SaveStream& s);

private:
    int entityIdCounter = 10000;
    OrderedMap<int, std::shared_ptr<Entity>> entitiesByInts;
    // The entities by the type that they had when they came.
    std::unordered_map<TypeAlias, std::vector<Entity*>> entitiesByType;
};

// What runs for the entities of a dimension, by their ids. Never saved.
struct EntityBindings {
    OrderedMap<int, std::shared_ptr<MainController>> mainControllers;
    std::unordered_map<int, std::vector<std::shared_ptr<IEntityController>>> otherControllers;
    std::unordered_map<int, Handle<SceneObject>> gameObjects;
};

// A world of entities: the application's, the player's, one for each city and for each timed event.
//
//     Entity* city = Dimension::Current()->CreateEntity(cityConfig);
class Dimension final : public Mortal, public IBinarySerializable {
public:
    explicit Dimension(DimensionName name = DimensionName::None) : name(name) {}
    ~Dimension() override;

    DimensionName Name() const { return name; }

    // The dimension where entities go when none is named. There is none at first.
    static Dimension* Current();
    static void SetCurrent(Dimension* dimension);
    // Sets the current dimension for a while. Only one dimension is remembered to go back to.
    static void SetTempDimension(Dimension* dimension);
    static void RestorePrevious();

    // Gives none where there is no creator.
    Entity* CreateEntity(const IEntityCreator* creator);
    Entity* CreateEntity(int entityBuilderId);
    // Gives the entity a new id. One that lives in a dimension already stays where it is.
    Entity& AddEntity(std::shared_ptr<Entity> entity);
    // Adds an entity with the id it has, which must be free here.
    Entity& AddExistingEntity(std::shared_ptr<Entity> entity);
    Entity& CopyWithNewGuid(const Entity& entity) { return AddEntity(entity.Clone()); }
    // Its controllers are not told: see EntityDisableUtility.
    void DestroyEntity(Entity& entity) { entities.DestroyEntity(entity); }

    std::vector<Entity*> GetAllEntities() const { return entities.GetAllEntities(); }
    std::vector<Entity*> GetEntitiesByType(TypeAlias type) const { return entities.GetEntitiesByType(type); }
    Entity* GetEntityById(int guid) const { return entities.GetEntityById(guid); }
    // Gives the first entity made from that blueprint; for 0 the first made from none.
    Entity* GetEntityByBlueprint(int blueprintId) const;

    // Drops everything. Its controllers are not told.
    void Purge();

    // The main controllers in the order in which they were linked.
    std::vector<MainController*> GetAllMainControllers() const;

    std::string ToString() const;
    void Save(SaveStream& s) override;

private:
    friend class Entity;
    DimensionName name;
    EntityManager entities;
    EntityBindings bindings;
};

// Finds dimensions by name. The application says how.
class DimensionsUtility {
public:
    struct Getters {
        std::function<Dimension*(DimensionName)> dimension;
        std::function<MessageService*(DimensionName)> messages;  // the service for entities in there
        std::function<std::vector<Dimension*>()> allDimensions;  // where to look for blueprints
    };
    static void Configure(Getters getters);

    static Dimension& GetDimension(DimensionName name);
    static MessageService* GetDimensionBroker(const Entity& entity);
    static Entity* FindEntityByBlueprint(int blueprintId);
    // The copy is new to its controllers. Gives none, with an error in the log, for the dimension that it is in.
    static Entity* CopyToDimension(const Entity& entity, DimensionName name);
};

}  // namespace dawn
