#pragma once

#include <concepts>
#include <memory>
#include <source_location>
#include <span>
#include <string>
#include <string_view>
#include <vector>

#include "engine/base/Object.h"
#include "framework/entities/ComponentsStructure.h"
#include "framework/entities/EntityId.h"

namespace dawn {

class Dimension;
class Entity;
class EntityBehaviour;
class EntityBuilder;
class EntityLogic;
class IEntityController;
class MainController;
class SceneObject;

// A feature of an entity, named by its controller. It comes where the game has it; and where it is given settings, only
// to an entity whose blueprint has them.
struct EntityFeature {
    std::string_view controller;
    std::string_view settings{};
    std::source_location where = std::source_location::current();
};

class IEntityCreator {
public:
    virtual ~IEntityCreator() = default;
    // Makes an entity that is in no dimension yet, unless its maker had to put it into one.
    virtual std::shared_ptr<Entity> CreateEntity() const = 0;
};

// Something of the game that has a state: a city, a module, a survivor, a quest list. It holds components by their
// alias; what it does is up to its controllers (EntityController.h).
//
//     auto& status = entity.GetOrAddComponent<CanteenStatus>();       // its own, saved with it
//     auto& settings = entity.Settings<CanteenDinnerSettings>();      // its blueprint's, the same for all
//
// A dimension owns it (Dimension.h). A pointer to a component is good as long as the entity, unless it is replaced.
class Entity final : public Mortal,
                     public IEntityCreator,
                     public IBinarySerializable,
                     public std::enable_shared_from_this<Entity> {
public:
    explicit Entity(int componentsCapacity = 20) : components(componentsCapacity) {}

    // The dimension that it is added to gives it this number, which is unique in there.
    int Guid() const { return id.guid; }
    DimensionName GetDimensionName() const { return id.dimensionName; }
    const EntityId& Id() const { return id; }
    Dimension& GetDimension() const;

    // Its kind, which is the alias of its main controller.
    TypeAlias Type() const;
    // What it was built from, if anything.
    EntityBuilder* Blueprint() const;
    int BlueprintId() const;
    // Whether another entity holds it: see Lock in EntityReferences.h.
    bool IsLocked() const;
    std::string ToString() const;

    // ---- its own components ----

    template <class T>
    T* GetInstanceComponent() const {
        return Cast<T>(GetInstanceComponent(TypeAliasOf<T>()));
    }
    Component* GetInstanceComponent(TypeAlias alias) const { return components.Get(alias); }
    bool HasInstanceComponent(TypeAlias alias) const { return components.HasElement(alias); }

    // Makes the component where there is none. Never looks at the blueprint.
    template <class T>
    T& GetOrAddComponent() {
        T* found = GetInstanceComponent<T>();
        return found ? *found : AddInstanceComponent<T>();
    }
    Component& GetOrAddComponent(TypeAlias alias);

    // These raise an error when there is one already.
    template <class T>
    T& AddInstanceComponent() {
        return static_cast<T&>(AddInstanceComponent(std::make_shared<T>()));
    }
    Component& AddInstanceComponent(TypeAlias alias);
    Component& AddInstanceComponent(std::shared_ptr<Component> component);

    Component& AddOrReplace(std::shared_ptr<Component> component);
    // Nothing happens when the source is none or has no such component.
    void AddOrReplaceCopy(TypeAlias alias, const Entity* source);
    // The entity's own component, or else a copy of the source's, which must have one then.
    template <class T>
    T& GetOrCopyFrom(const Entity& source) {
        return *Cast<T>(&GetOrCopyFrom(TypeAliasOf<T>(), source));
    }
    Component& GetOrCopyFrom(TypeAlias alias, const Entity& source);

    const ComponentsStructure& Components() const { return components; }

    // ---- its blueprint's ----

    // None where it has no such component.
    template <class T>
    const T* GetStaticComponent() const;
    const Component* GetStaticComponent(TypeAlias alias) const;
    // Settings that the entity can't do without: where they are left out, an error tells designers so.
    template <class T>
    const T& Settings() const {
        if (const T* found = GetStaticComponent<T>()) return *found;
        RaiseNoSettings(typeid(T));
    }

    // ---- either: settings are the blueprint's, all others its own ----

    template <class T>
    auto GetComponent() const {
        if constexpr (std::is_base_of_v<SettingsComponent, T>) return GetStaticComponent<T>();
        else return GetInstanceComponent<T>();
    }
    const Component* GetComponent(TypeAlias alias) const;

    // ---- its controllers, while the game runs ----

    // Makes the controller of its kind where there is none. Gives none, with an error in the log, when it is not a T.
    template <class T>
    T* MainController();
    dawn::MainController* MainController();
    dawn::MainController* ExistingMainController() const;
    // Raises InvalidCast when it is not a T.
    template <class T>
    T* ExistingMainController() const;

    // Finds another controller, of T or a class derived from it, or of exactly that alias.
    template <class T>
    T* GetExistingController() const;
    IEntityController* GetExistingController(TypeAlias alias) const;
    // Where there is none, this makes and links one, but doesn't initialise it.
    template <class T>
    T& GetOrCreateController();
    IEntityController& GetOrCreateController(TypeAlias alias);
    // The same for a copy of an asset, and for a behaviour of its scene object, which it must have.
    template <std::derived_from<EntityLogic> T>
    T& GetOrCreateController(const T& source);
    template <class T>
    T& GetOrCreateBehaviourController();
    void RegisterBehaviourController(EntityBehaviour& behaviour);
    // Makes the features in their order, as later ones may need those before them.
    void CreateFeatures(std::span<const EntityFeature> features);
    // Makes a controller that came up while the game runs: it is initialised here, and made again after each load.
    template <class T>
    T& GetOrInitController() {
        return static_cast<T&>(GetOrInitController(TypeAliasOf<T>()));
    }
    IEntityController& GetOrInitController(TypeAlias alias);
    // The controllers besides the main one, in the order in which they were linked.
    const std::vector<std::shared_ptr<IEntityController>>& OtherControllers() const;
    template <class T>
    std::vector<T*> GetControllersExceptMain() const;

    // Gives false, with an error in the log, when there is a main controller or one of its class already.
    bool LinkController(std::shared_ptr<IEntityController> controller);
    void UnlinkMainController();
    void UnlinkAllControllersExceptMain();
    void UnlinkAllControllersIncludingMain();

    SceneObject* GameObject() const;
    // Gives false, with an error in the log, when it has one already.
    bool LinkGameObject(SceneObject& object);
    void UnlinkGameObject();
    // Links it to the object that designers placed in the scene for it: see SceneObjectLinks.h.
    bool LinkToExistingSceneObject();

    // ---- life ----

    // A copy has the same id, until a dimension gives it another.
    std::shared_ptr<Entity> Clone() const { return SaveStream::Clone(*this); }
    std::shared_ptr<Entity> CreateEntity() const override { return Clone(); }
    // Ends its controllers. Without a main controller, it also leaves its dimension.
    void Disable();

    void Save(SaveStream& s) override;

private:
    friend class Dimension;
    friend class ECF;
    // Gives a new controller its entity, and links it.
    void Attach(const std::shared_ptr<IEntityController>& controller);
    template <class T>
    static T* Cast(Component* component) {
        if (!component || typeid(*component) == typeid(T)) return static_cast<T*>(component);
        if (T* cast = As<T>(component)) return cast;
        RaiseInvalidCast(*component, typeid(T));
    }
    [[noreturn]] static void RaiseInvalidCast(const Component& component, const std::type_info& wanted);
    [[noreturn]] void RaiseNoSettings(const std::type_info& wanted) const;
    void LogOtherMainController(const std::type_info& wanted) const;
    EntityLogic& CreateController(const EntityLogic& source);

    EntityId id;
    Handle<Dimension> dimension;
    ComponentsStructure components;
    mutable Handle<EntityBuilder> blueprint;
};

// A copy that shares nothing with the original.
std::shared_ptr<Component> CopyOfComponent(const Component& component);

}  // namespace dawn

#include "framework/entities/EntityBuilder.h"
#include "framework/entities/EntityController.h"
