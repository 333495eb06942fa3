#pragma once

#include <memory>
#include <vector>

#include "engine/content/Asset.h"
#include "framework/entities/Entity.h"

namespace dawn {

// A blueprint, which designers fill with components. An entity made from it gets copies of the statuses in it; the
// settings stay here, and are the same for all of them. What its ancestors have counts too, unless it is here as well;
// of two ancestors that have it, the first counts.
class EntityBuilder : public Asset, public IEntityCreator {
public:
    // Finds a blueprint by the id that entities and saves hold. An unknown one gives none, and is logged.
    static const EntityBuilder* Find(int id);

    std::shared_ptr<Entity> CreateEntity() const override;

    // These belong to everybody: nobody changes them.
    template <class T>
    const T* GetComponent() const {
        for (const auto& component : components) {
            if (auto* found = As<const T>(component.get())) return found;
        }
        for (const auto& ancestor : ancestors) {
            const T* found = ancestor ? ancestor->GetComponent<T>() : nullptr;
            if (found) return found;
        }
        return nullptr;
    }
    const Component* GetComponent(TypeAlias alias) const;

    // For tools: the JSON form of those of its own components that have one, without its ancestors'.
    //
    //     [{"component":"TypeComponent","value":{"alias":21039}}]
    std::string ToJson() const;
    // Reads into the components that it has; others are left out, with an error in the log. Raises SerializationError
    // at a name that no class has.
    void FromJson(std::string_view json);

    void Describe(Fields& fields) override;

private:
    void AddStatuses(Entity& entity) const;

    std::vector<Handle<EntityBuilder>> ancestors;
    std::vector<std::shared_ptr<Component>> components;
};

// One of the entities that a new game begins with.
struct EntityCreationInfo {
    Handle<EntityBuilder> config;
    DimensionName dimensionName = DimensionName::None;

    void Describe(Fields& fields);
};

class GameConfig : public Asset {
public:
    std::vector<EntityCreationInfo> entityCreationInfos;  // in the order of their making
    void Describe(Fields& fields) override { FIELDS(entityCreationInfos); }
};

// A new game takes the first of these.
class GlobalGameConfigs : public Asset {
public:
    std::vector<Handle<GameConfig>> gameConfigs;
    void Describe(Fields& fields) override { FIELDS(gameConfigs); }
};

template <class T>
const T* Entity::GetStaticComponent() const {
    const EntityBuilder* builder = Blueprint();
    return builder ? builder->GetComponent<T>() : nullptr;
}

}  // namespace dawn
