/*
 * Brings an entity's main controller up and down, and makes entities that have one. ECF puts a new
 * entity into a dimension and returns its main controller; Initialize then obtains the scene
 * object, starts the other controllers and runs the created or loaded hooks; Disable undoes this
 * in reverse, controllers before scene object, main controller last. The InitializedComponent,
 * fetched in SetEntity, steers both ways: its mode decides how the scene object is obtained and
 * how it is given back. SetEntity must therefore come before any other call.
 */
#include "framework/entities/EntityController.h"

#include <algorithm>

#include "engine/base/Errors.h"
#include "engine/base/Log.h"
#include "engine/text/Format.h"
#include "framework/core/TypeAlias.h"
#include "framework/entities/Dimension.h"
#include "framework/entities/EntityRx.h"

namespace dawn {

// ---- to life ----

void MainController::SetEntity(Entity& e) {
    // The base call stores the entity. The component pointer taken next is not refreshed later, so
    // that component has to stay on the entity while this controller is in use.
    EntityController::SetEntity(e);
    initializedComponent = &e.GetOrAddComponent<InitializedComponent>();
}

Task<bool> MainController::Initialize(CancellationToken cancel) {
    auto self = shared_from_this();  // it may be disabled and unlinked while it waits
    // The size is read anew at each step and the alias is copied out, so the loop stays valid if
    // making a controller appends to this list.
    for (size_t i = 0; i < initializedComponent->initializedControllers.size(); ++i) {
        const TypeAlias alias = initializedComponent->initializedControllers[i];
        if (TypeOf(alias)) entity->GetOrCreateController(alias);
        else LogError(Format("Нет контроллера в фабрике для {0} на {1}", alias, entity->ToString()));
    }
    if (initializedComponent->involveGameObject) {
        const Handle<SceneObject> object = co_await GetGameObject(cancel);
        // Disable can run during the wait, and it gives back only an object that is already
        // linked. One that arrives afterwards is given back here.
        if (isDisabling) {
            if (object) GiveBackGameObject(*object);
            co_return false;
        }
        if (object) {
            // In the modes Injected and LinkToExistingSceneObject the object is already the
            // entity's own, so it is not linked a second time.
            if (object != entity->GameObject()) entity->LinkGameObject(*object);
            for (EntityBehaviour* behaviour : object->GetAll<EntityBehaviour>())
                entity->RegisterBehaviourController(*behaviour);
        }
    }
    // Runs with the scene object linked but before the list of other controllers is taken, so
    // controllers attached here are still initialized and get their hooks below.
    PrimeInitialization();

    // Those that come meanwhile belong to whoever brought them.
    std::vector<std::shared_ptr<IEntityController>> others = entity->OtherControllers();
    std::vector<Task<bool>> initializing;
    for (const auto& other : others) initializing.push_back(other->Initialize(cancel));
    co_await WhenAll(std::move(initializing));

    // The flag sits in the component because controllers are made anew each session. It is cleared
    // after the hooks, so if one of them throws, the entity still counts as not yet created.
    if (initializedComponent->firstTimeInitialization) {
        OnBeforeCreated();
        Tell<IOnAfterCreatedCallbackReceiver>([&](auto& component) { component.OnAfterCreated(*entity); });
        for (const auto& other : others) other->OnAfterCreated();
        OnAfterCreated();
        initializedComponent->firstTimeInitialization = false;
    } else {
        OnBeforeLoaded();
        Tell<IOnAfterLoadedCallbackReceiver>([&](auto& component) { component.OnAfterLoaded(*entity); });
        for (const auto& other : others) other->OnAfterLoaded();
        OnAfterLoaded();
    }
    FinishInitialization();
    co_return true;
}

template <class Receiver, class Call>
void MainController::Tell(Call call) const {
    // Works on a copy of the list: a receiver may add or replace components of the entity without
    // upsetting the loop, and the shared pointers keep each one alive through its call. Components
    // added meanwhile are not told.
    const std::vector<std::shared_ptr<Component>> components(entity->Components().begin(), entity->Components().end());
    for (const auto& component : components) {
        if (auto* receiver = As<Receiver>(component.get())) call(*receiver);
    }
}

Task<Handle<SceneObject>> MainController::GetGameObject(CancellationToken cancel) {
    switch (initializedComponent->mode) {
        case GameObjectInitializationMode::Custom: return CustomGameObjectInit(cancel);
        case GameObjectInitializationMode::LinkToExistingSceneObject:
            entity->LinkToExistingSceneObject();
            [[fallthrough]];
        case GameObjectInitializationMode::Injected: return Task<Handle<SceneObject>>::From(entity->GameObject());
        case GameObjectInitializationMode::Prefab:
        case GameObjectInitializationMode::Addressable:
        case GameObjectInitializationMode::GameObjectSource:
            return Source().GetGameObjectAsync(InstantiationInfo(), cancel);
    }
    // Reached only when the mode holds a number that matches none of the cases above.
    throw ArgumentOutOfRange("mode");
}

const GameObjectSource& MainController::Source() const {
    auto* component = entity->GetStaticComponent<GameObjectSourceComponent>();
    if (!component) throw InvalidOperation(entity->ToString() + " does not say where its scene object comes from");
    return component->gameObjectSource;
}

// Setting both fields makes Initialize pick up the linked object instead of making one, and makes
// GiveBackGameObject leave it alone, so it remains with whoever made it.
void MainController::InjectGameObject(SceneObject& object) {
    initializedComponent->involveGameObject = true;
    initializedComponent->mode = GameObjectInitializationMode::Injected;
    entity->LinkGameObject(object);
}

// ---- and to its end ----

void MainController::Disable() {
    // A second call, even one made from within a controller that is being disabled, returns at
    // once. The self pointer below keeps this object alive after it is unlinked from the entity.
    if (std::exchange(isDisabling, true)) return;
    auto self = shared_from_this();
    DisableSendMessages();
    EntityDisableUtility::DisableControllersExceptMain(*entity);
    // The other controllers are gone by now, since some are behaviours that live on this object.
    // It is unlinked before it is given back, so the entity does not point to an object that is
    // being destroyed.
    if (SceneObject* object = GameObject()) {
        entity->UnlinkGameObject();
        GiveBackGameObject(*object);
    }
    DisableClearEvents();
    DisableMainController();
}

void MainController::DisableSendMessages() { PublishPreDestroy(*entity, this); }
void MainController::DisableMainController() { entity->UnlinkMainController(); }
void MainController::DestroyEntity() { EntityDisableUtility::DestroyEntity(*entity); }

void MainController::GiveBackGameObject(SceneObject& object) {
    // An object that was linked without the component asking for one is destroyed, unless the hook
    // says it took care of it. In the mode Custom below, the hook's answer is ignored and the
    // object is left to it entirely.
    if (!initializedComponent->involveGameObject) {
        if (!CustomGameObjectDisabling(object)) Destroy(&object);
        return;
    }
    switch (initializedComponent->mode) {
        case GameObjectInitializationMode::Custom: CustomGameObjectDisabling(object); return;
        case GameObjectInitializationMode::LinkToExistingSceneObject:
        case GameObjectInitializationMode::Injected: return;
        case GameObjectInitializationMode::Prefab:
        case GameObjectInitializationMode::Addressable:
        case GameObjectInitializationMode::GameObjectSource: Source().Release(&object); return;
    }
}

void EntityDisableUtility::DisableControllersExceptMain(Entity& entity) {
    std::vector<std::shared_ptr<IEntityController>> others = entity.OtherControllers();
    // Highest priority first: EntityLogic at 99, EntityBehaviour at 98, then the default 50. The
    // stable sort keeps equal ones in their listed order. Unlinking waits until all have been
    // disabled, so they are not unlinked here while others still run Disable.
    std::stable_sort(others.begin(), others.end(),
                     [](auto& a, auto& b) { return a->DisablePriority() > b->DisablePriority(); });
    // One that fails does not keep the others alive.
    for (const auto& other : others) Guarded("Disable", [&] { other->Disable(); });
    entity.UnlinkAllControllersExceptMain();
}

void EntityDisableUtility::DestroyEntity(Entity& entity) { entity.GetDimension().DestroyEntity(entity); }

void EntityDisableUtility::DisableAndDestroy(MainController& controller) {
    // The entity is fetched first because Disable unlinks the controller, which may not outlive
    // that call.
    Entity& entity = controller.GetEntity();
    controller.Disable();
    DestroyEntity(entity);
}

// ---- the factory ----

namespace {
Dimension& Or(Dimension* dimension) {
    Dimension* chosen = dimension ? dimension : Dimension::Current();
    if (!chosen) throw InvalidOperation("there is no current dimension");
    return *chosen;
}
}  // namespace

MainController& ECF::Create(std::shared_ptr<MainController> controller, Dimension* dimension) {
    auto entity = std::make_shared<Entity>();
    // The kind is recorded before the entity enters the dimension, so whatever looks at it there
    // already finds its type.
    entity->AddInstanceComponent(std::make_shared<TypeComponent>(TypeAliasOf(*controller)));
    Or(dimension).AddEntity(std::move(entity)).Attach(controller);
    return *controller;
}

MainController* ECF::CreateWithNewEntity(TypeAlias alias, Dimension* dimension) {
    const Type* type = TypeOf(alias);
    if (!type) {
        LogError("Нет контроллера в фабрике для " + NameOf(alias));
        return nullptr;
    }
    auto controller = std::dynamic_pointer_cast<MainController>(type->make());
    // An alias without a class is logged and gives null, but a class that is not a MainController
    // throws. Both happen before an entity is made, so the dimension is left untouched.
    if (!controller) throw InvalidCast(type->name + " is no MainController");
    return &Create(std::move(controller), dimension);
}

MainController* ECF::CreateWithEntityBuilder(int entityBuilderId, Dimension* dimension) {
    return CreateWithEntityCreator(EntityBuilder::Find(entityBuilderId), dimension);
}

MainController* ECF::CreateWithEntityCreator(const IEntityCreator* creator, Dimension* dimension) {
    auto entity = creator ? creator->CreateEntity() : nullptr;
    if (!entity) return nullptr;
    // Checked before AddEntity, so an entity whose class is missing does not enter the dimension.
    // The kind None passes and the entity is added all the same.
    if (entity->Type() != TypeAlias::None && !TypeOf(entity->Type())) {
        LogError("Нет контроллера в фабрике для " + entity->ToString());
        return nullptr;
    }
    return Or(dimension).AddEntity(std::move(entity)).MainController();
}

}  // namespace dawn
