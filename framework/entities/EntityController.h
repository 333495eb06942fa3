#pragma once

#include <memory>
#include <string>
#include <vector>

#include "engine/content/Asset.h"
#include "engine/scene/Behaviour.h"
#include "engine/tasks/Task.h"
#include "framework/core/InstantiationInfo.h"
#include "framework/entities/Components.h"
#include "framework/entities/Entity.h"

// What an entity does is up to its controllers: one main controller, whose class its kind tells, and any number of
// others. They are made anew in each session; what must last is in the entity's components.
//
//     class CanteenController : public EntityController {
//     public:
//         void SetEntity(Entity& e) override {
//             EntityController::SetEntity(e);
//             status = &e.GetOrAddComponent<CanteenStatus>();
//             settings = &e.Settings<CanteenDinnerSettings>();
//         }
//         Task<bool> Initialize(CancellationToken cancel) override;
//         void Disable() override;
//     ...
//     types.Add<CanteenController>(21039, "CanteenModuleController");
//
// A controller lives until it is unlinked from its entity, and longer while a coroutine of its own runs. Others refer
// to it by Handle.
namespace dawn {

class IEntityController : public std::enable_shared_from_this<IEntityController> {
public:
    virtual ~IEntityController() = default;

    Entity& GetEntity() const { return *entity; }
    // The first call it gets, once. The place to take its components.
    virtual void SetEntity(Entity& e) { entity = e.shared_from_this(); }
    // Called for all controllers of the entity before any of them is waited for.
    virtual Task<bool> Initialize(CancellationToken cancel = {}) { return Task<bool>::From(true); }
    // The first is called once in the life of the entity, the second after every load.
    virtual void OnAfterCreated() {}
    virtual void OnAfterLoaded() {}

    // Those with the highest are disabled first.
    virtual int DisablePriority() const { return 50; }
    virtual void Disable() {}

    virtual SceneObject* GameObject() const { return entity->GameObject(); }

protected:
    std::shared_ptr<Entity> entity;
};

class EntityController : public Mortal, public IEntityController {
public:
    // Tells those who wait for a T: see OnInitialized in EntityRx.h.
    template <class T>
    void PublishInitialized(T& inited);
};

// A controller that is a behaviour of the entity's scene object.
class EntityBehaviour : public Behaviour, public IEntityController {
public:
    int DisablePriority() const override { return 98; }
    SceneObject* GameObject() const override { return &Owner(); }
};

// A controller whose fields designers set. Each entity gets a copy of its own.
class EntityLogic : public Asset, public IEntityController {
public:
    int DisablePriority() const override { return 99; }
};

// The controller by which an entity is known. It brings up the entity's scene object and its other controllers, and
// takes them down again.
class MainController : public EntityController {
public:
    void SetEntity(Entity& e) override;

    // In this order: the controllers that the entity must have, its scene object, PrimeInitialization, Initialize of
    // the other controllers, the created or the loaded hooks, FinishInitialization. False when it was disabled while it
    // waited for the scene object.
    Task<bool> Initialize(CancellationToken cancel = {}) override;

    // Ends the other controllers, gives back the scene object, and unlinks itself. The entity stays.
    void Disable() override;
    void DestroyEntity();

    // Whoever makes the scene object himself gives it here, before the entity is initialised.
    void InjectGameObject(SceneObject& object);

protected:
    virtual void PrimeInitialization() {}
    virtual void FinishInitialization() {}
    virtual void OnBeforeCreated() {}
    virtual void OnBeforeLoaded() {}

    // Where its scene object is made.
    virtual dawn::InstantiationInfo InstantiationInfo() const { return {}; }
    // Makes the scene object in the mode `Custom`.
    virtual Task<Handle<SceneObject>> CustomGameObjectInit(CancellationToken cancel) {
        return Task<Handle<SceneObject>>::From();
    }
    // Gives true when it took care of the object.
    virtual bool CustomGameObjectDisabling(SceneObject& object) { return false; }

    virtual void DisableSendMessages();
    virtual void DisableClearEvents() {}
    virtual void DisableMainController();

    InitializedComponent* initializedComponent = nullptr;

private:
    template <class Receiver, class Call>
    void Tell(Call call) const;
    Task<Handle<SceneObject>> GetGameObject(CancellationToken cancel);
    const GameObjectSource& Source() const;
    void GiveBackGameObject(SceneObject& object);

    bool isDisabling = false;
};

// Makes entities with their main controllers, which are linked but not initialised yet. Where no dimension is given,
// they go to the current one.
class ECF {
public:
    // None, with an error in the log, for an alias whose class is not there.
    static MainController* CreateWithNewEntity(TypeAlias type, Dimension* dimension = nullptr);
    template <class T>
    static T& CreateWithNewEntity(Dimension* dimension = nullptr) {
        return static_cast<T&>(Create(std::make_shared<T>(), dimension));
    }

    static MainController* CreateWithEntityBuilder(int entityBuilderId, Dimension* dimension = nullptr);
    static MainController* CreateWithEntityCreator(const IEntityCreator* creator, Dimension* dimension = nullptr);
    template <class T>
    static T* CreateWithEntityBuilder(int entityBuilderId, Dimension* dimension = nullptr) {
        return As<T>(CreateWithEntityBuilder(entityBuilderId, dimension));
    }

private:
    static MainController& Create(std::shared_ptr<MainController> controller, Dimension* dimension);
};

class EntityDisableUtility {
public:
    static void DisableControllersExceptMain(Entity& entity);
    static void DestroyEntity(Entity& entity);
    static void DisableAndDestroy(MainController& controller);
};

// ---- what an entity knows of its controllers ----

template <class T>
T* Entity::MainController() {
    dawn::MainController* main = MainController();
    T* found = As<T>(main);
    if (main && !found) LogOtherMainController(typeid(T));
    return found;
}

template <class T>
T* Entity::ExistingMainController() const {
    dawn::MainController* main = ExistingMainController();
    T* found = As<T>(main);
    if (main && !found) throw InvalidCast("the main controller of " + ToString() + " is of another class");
    return found;
}

template <class T>
T* Entity::GetExistingController() const {
    for (const auto& controller : OtherControllers()) {
        if (T* found = As<T>(controller.get())) return found;
    }
    return nullptr;
}

template <class T>
T& Entity::GetOrCreateController() {
    if (T* found = GetExistingController<T>()) return *found;
    auto made = std::make_shared<T>();
    Attach(made);
    return *made;
}

template <std::derived_from<EntityLogic> T>
T& Entity::GetOrCreateController(const T& source) {
    if (T* found = GetExistingController<T>()) return *found;
    return static_cast<T&>(CreateController(source));
}

template <class T>
T& Entity::GetOrCreateBehaviourController() {
    if (T* found = GetExistingController<T>()) return *found;
    SceneObject* object = GameObject();
    if (!object) throw InvalidOperation(ToString() + " has no scene object");
    T& behaviour = object->GetOrAdd<T>();
    RegisterBehaviourController(behaviour);
    return behaviour;
}

template <class T>
std::vector<T*> Entity::GetControllersExceptMain() const {
    std::vector<T*> all;
    for (const auto& controller : OtherControllers()) {
        if (T* found = As<T>(controller.get())) all.push_back(found);
    }
    return all;
}

}  // namespace dawn
