#pragma once

#include <memory>
#include <type_traits>
#include <vector>

#include "engine/content/Asset.h"
#include "framework/core/SaveStream.h"
#include "framework/legacy/ClassID.h"

// The older generation's entities: a list of components with one controller, made from a blueprint. They are in no
// dimension. Whoever uses one keeps it, and saves it with SaveObject:
//
//     std::shared_ptr<utilities::Entity> entity = blueprint->Generate();
//     auto* review = entity->GetController<InAppReviewController>();
namespace dawn::utilities {

// Configuration that a blueprint holds.
class Component : public Object {};

// A piece of an entity's own state, saved with it.
class EntityComponent : public Component, public IBinarySerializable {};

class Entity;

class EntityController : public Mortal {
public:
    // The entity has its components, whether new or loaded.
    virtual void OnCreate() {}
    virtual void OnDestroy() {}

protected:
    Entity& GetEntity() const { return *entity; }

private:
    friend class Entity;
    Entity* entity = nullptr;
};

class EntityBlueprint : public Asset {
public:
    std::vector<std::shared_ptr<Component>> components;
    ClassID controller{};

    std::shared_ptr<Entity> Generate() const;
    // The first component of exactly that class.
    template <class T>
    T* GetComponent() const {
        return FindExactly<T>(components);
    }

    void Describe(Fields& fields) override;

private:
    friend class Entity;
    template <class T, class Item>
    static T* FindExactly(const std::vector<std::shared_ptr<Item>>& components) {
        for (const std::shared_ptr<Item>& component : components) {
            if (component && typeid(*component) == typeid(T)) return static_cast<T*>(component.get());
        }
        return nullptr;
    }
};

class Entity : public Object, public IBinarySerializable {
public:
    ~Entity() override { Destroy(); }

    template <class T>
    T* GetController() const {
        return As<T>(controller.get());
    }
    // Gives the component of exactly that class, which lives as long as the entity.
    template <class T>
    T* GetComponent() const {
        return EntityBlueprint::FindExactly<T>(components);
    }
    template <class T>
    T& GetOrAddComponent() {
        if (T* found = GetComponent<T>()) return *found;
        return static_cast<T&>(*components.emplace_back(std::make_shared<T>()));
    }
    // Settings, which all entities of the blueprint share.
    template <class T>
        requires(!std::is_base_of_v<EntityComponent, T>)
    const T* GetBlueprintComponent() const {
        return blueprint ? blueprint->GetComponent<T>() : nullptr;
    }

    // Ends its controller. Letting go of the entity does the same.
    void Destroy();

    void Save(SaveStream& s) override;

private:
    friend class EntityBlueprint;
    void CreateController();

    int32_t blueprintId = 0;
    Handle<EntityBlueprint> blueprint;
    std::vector<std::shared_ptr<EntityComponent>> components;
    std::shared_ptr<EntityController> controller;
};

}  // namespace dawn::utilities

namespace dawn {
void RegisterLegacy(Types& types);
}
