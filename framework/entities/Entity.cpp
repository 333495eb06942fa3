/*
 * Gives an entity its identity, its components, its controllers and its scene object. Its own
 * components live in the entity and are saved with it, while settings are read from the blueprint,
 * which is looked up when first needed. Controllers and the scene object sit in the dimension's
 * bindings under the entity's number, so calls on them go through GetDimension. A controller made
 * here by alias is told its entity first and linked after that, the main one apart from the
 * others.
 */
#include "framework/entities/Entity.h"

#include <algorithm>

#include "engine/base/Log.h"
#include "engine/content/Assets.h"
#include "engine/frame/Frame.h"
#include "engine/text/Format.h"
#include "framework/core/TypeAlias.h"
#include "framework/entities/Components.h"
#include "framework/entities/Dimension.h"
#include "framework/entities/EntityRx.h"
#include "framework/entities/SceneObjectLinks.h"

namespace dawn {

// ---- who it is ----

Dimension& Entity::GetDimension() const {
    // An entity that was not added yet has no pointer to a dimension; it is looked up by the name
    // in the id, which raises where there is none.
    return dimension ? *dimension : DimensionsUtility::GetDimension(id.dimensionName);
}

TypeAlias Entity::Type() const {
    auto* type = GetInstanceComponent<TypeComponent>();
    if (!type) return TypeAlias::None;
    // No component means an entity without a kind, while a component with a blank alias is an
    // error.
    if (type->alias == TypeAlias::None) throw ArgumentError("alias", "Не задан TypeAlias");
    return type->alias;
}

int Entity::BlueprintId() const {
    auto* component = GetInstanceComponent<BlueprintComponent>();
    return component ? component->blueprintHash : 0;
}

EntityBuilder* Entity::Blueprint() const {
    if (!blueprint && BlueprintId() != 0) blueprint = const_cast<EntityBuilder*>(EntityBuilder::Find(BlueprintId()));
    return blueprint.Get();
}

bool Entity::IsLocked() const {
    auto* lock = GetInstanceComponent<LockComponent>();
    return lock && lock->IsLocked();
}

std::string Entity::ToString() const {
    std::string name = BlueprintId() != 0 ? Assets::Get().NameOf(BlueprintId()) : "NoBlueprint";
    // Not Type(), which raises for a blank alias: this text also goes into error messages.
    auto* type = GetInstanceComponent<TypeComponent>();
    return Format("{0} {1} {2}", name, type ? type->alias : TypeAlias::None, id.dimensionName);
}

Entity* EntityId::Find() const {
    return IsNone() ? nullptr : DimensionsUtility::GetDimension(dimensionName).GetEntityById(guid);
}

std::string EntityId::ToString() const {
    Entity* entity = Find();
    return entity ? entity->ToString() : Format("{0}, {1}", dimensionName, guid);
}

void EntityId::Save(SaveStream& s) {
    s(guid);
    s.Byte(dimensionName);
}

// ---- components ----

Component& Entity::GetOrAddComponent(TypeAlias alias) {
    Component* found = GetInstanceComponent(alias);
    return found ? *found : AddInstanceComponent(alias);
}

Component& Entity::AddInstanceComponent(TypeAlias alias) { return AddInstanceComponent(MakeComponent(alias)); }

Component& Entity::AddInstanceComponent(std::shared_ptr<Component> component) { return components.Add(component); }

Component& Entity::AddOrReplace(std::shared_ptr<Component> component) {
    // Read before the call, as its arguments have no fixed order and the pointer might be emptied
    // first.
    TypeAlias alias = TypeAliasOf(*component);
    return *components.AddOrReplace(alias, std::move(component));
}

void Entity::AddOrReplaceCopy(TypeAlias alias, const Entity* source) {
    if (Component* original = source ? source->GetInstanceComponent(alias) : nullptr) {
        AddOrReplace(CopyOfComponent(*original));
    }
}

Component& Entity::GetOrCopyFrom(TypeAlias alias, const Entity& source) {
    if (Component* found = GetInstanceComponent(alias)) return *found;
    AddOrReplaceCopy(alias, &source);
    if (Component* found = GetInstanceComponent(alias)) return *found;
    throw InvalidOperation(
        Format("{0} – нет такого компонента для копирования на {1} с {2}", alias, ToString(), source.ToString()));
}

const Component* Entity::GetStaticComponent(TypeAlias alias) const {
    EntityBuilder* builder = Blueprint();
    return builder ? builder->GetComponent(alias) : nullptr;
}

const Component* Entity::GetComponent(TypeAlias alias) const {
    const Component* found = GetStaticComponent(alias);
    // A component of the blueprint counts only when it is read-only; otherwise the entity's own is
    // given, which may be none.
    return found && found->IsReadOnly() ? found : GetInstanceComponent(alias);
}

void Entity::RaiseInvalidCast(const Component& component, const std::type_info& wanted) {
    throw InvalidCast(Types::NameFor(typeid(component)) + " is no " + Types::NameFor(wanted));
}

void Entity::RaiseNoSettings(const std::type_info& wanted) const {
    if (const EntityBuilder* from = Blueprint()) from->RaiseNoSettings(wanted);
    throw UnusableBlueprint(Assets::Get().ReportAbout(ToString(), "it has no " + Types::NameFor(wanted)));
}

void Entity::Save(SaveStream& s) {
    s(id);
    // Holds a place for a bool between the id and the components. The order here is the layout of
    // the saves, so dropping it would shift what follows.
    s.Unused<bool>();
    s.Object(components);
}

std::shared_ptr<Component> CopyOfComponent(const Component& component) { return SaveStream::Clone(component); }

// ---- controllers ----

MainController* Entity::ExistingMainController() const {
    auto* found = GetDimension().bindings.mainControllers.Find(Guid());
    return found ? found->get() : nullptr;
}

MainController* Entity::MainController() {
    if (auto* existing = ExistingMainController()) return existing;
    TypeAlias type = Type();
    // Here the TypeComponent is missing altogether, as Type() raises for a blank one.
    if (type == TypeAlias::None) {
        const std::string problem = Format("Невозможно создать IMainController, не указан тип для {0}", ToString());
        if (const EntityBuilder* from = Blueprint()) Assets::Get().Report(*from, problem);
        throw UnusableBlueprint(problem);
    }
    const dawn::Type* known = TypeOf(type);
    // A kind that the game has no class for is only logged, and callers must expect none. A class
    // that is no MainController raises.
    if (!known) {
        LogError("Нет контроллера в фабрике для " + ToString());
        return nullptr;
    }
    auto made = std::dynamic_pointer_cast<dawn::MainController>(known->make());
    if (!made) throw InvalidCast(known->name + " is no MainController");
    Attach(made);
    return made.get();
}

void Entity::LogOtherMainController(const std::type_info& wanted) const {
    LogError(Format("Главный контроллер для {0} не является типом {1} , он является типом {2}", ToString(),
                    Types::NameFor(wanted), Types::NameFor(typeid(*ExistingMainController()))));
}

const std::vector<std::shared_ptr<IEntityController>>& Entity::OtherControllers() const {
    // Shared by entities without such controllers, so that a reference can be given. Don't link
    // controllers while walking the result, as that may move the list's elements.
    static const std::vector<std::shared_ptr<IEntityController>> none;
    auto& all = GetDimension().bindings.otherControllers;
    auto found = all.find(Guid());
    return found == all.end() ? none : found->second;
}

IEntityController* Entity::GetExistingController(TypeAlias alias) const {
    for (const auto& controller : OtherControllers()) {
        if (TypeAliasOf(typeid(*controller)) == alias) return controller.get();
    }
    return nullptr;
}

IEntityController& Entity::GetOrCreateController(TypeAlias alias) {
    if (auto* found = GetExistingController(alias)) return *found;
    const dawn::Type* type = TypeOf(alias);
    // An unknown alias gives a null pointer here, and so ends in the same error as a class that is
    // no controller.
    auto made = std::dynamic_pointer_cast<IEntityController>(type ? type->make() : nullptr);
    if (!made) throw InvalidCast(NameOf(alias) + " is no controller");
    Attach(made);
    return *made;
}

void Entity::CreateFeatures(std::span<const EntityFeature> features) {
    for (const EntityFeature& feature : features) {
        const auto find = [&](std::string_view name) {
            const TypeAlias alias = TypeNamed(name);
            if (!TypeOf(alias))
                LogError(Format("{0}:{1}: a feature of {2} is missing, for there is no class {3}",
                                feature.where.file_name(), feature.where.line(), ToString(), name));
            return alias;
        };
        const TypeAlias controller = find(feature.controller);
        // A feature without settings needs nothing from the blueprint. One with controller A and
        // settings B is left out when the blueprint has no B, or when the game has no class B.
        const bool isWanted = feature.settings.empty() || GetStaticComponent(find(feature.settings));
        // The class is checked again, since GetOrCreateController would raise without one and stop
        // the features after it.
        if (isWanted && TypeOf(controller)) GetOrCreateController(controller);
    }
}

IEntityController& Entity::GetOrInitController(TypeAlias alias) {
    if (auto* found = GetExistingController(alias)) return *found;
    IEntityController& made = GetOrCreateController(alias);
    // Nobody waits for the task here, so OnAfterCreated may run while Initialize is still under
    // way.
    Start(UntilDisabled(*this), [&made](CancellationToken) -> Task<> { co_await made.Initialize(); });
    made.OnAfterCreated();
    auto& required = GetOrAddComponent<InitializedComponent>().initializedControllers;
    // This list is saved with the entity, so after loading it may have the alias already.
    if (std::find(required.begin(), required.end(), alias) == required.end()) required.push_back(alias);
    return made;
}

EntityLogic& Entity::CreateController(const EntityLogic& source) {
    const std::shared_ptr<EntityLogic> made = Assets::Copy(source, source.Name());
    Attach(made);
    return *made;
}

// Links without Attach, so an error from SetEntity goes straight to the caller. A shared pointer
// must own the behaviour already, for shared_from_this.
void Entity::RegisterBehaviourController(EntityBehaviour& behaviour) {
    behaviour.SetEntity(*this);
    LinkController(behaviour.shared_from_this());
}

// One that raises half way is not linked, but must outlive what it has subscribed to by then.
void Entity::Attach(const std::shared_ptr<IEntityController>& controller) {
    try {
        controller->SetEntity(*this);
    } catch (...) {
        // The lambda's copy of the pointer keeps the controller alive until the entity's
        // controllers are disabled.
        UntilDisabled(*this).Add(Subscription([controller] { Frame::Get().Bury(controller); }));
        // Without a main controller, nobody else would end that.
        if (As<dawn::MainController>(controller.get())) EntityDisableUtility::DisableControllersExceptMain(*this);
        throw;
    }
    LinkController(controller);
}

bool Entity::LinkController(std::shared_ptr<IEntityController> controller) {
    EntityBindings& bindings = GetDimension().bindings;
    // A main controller goes by its base class into a map with one place for each entity; the rest
    // go into a list.
    if (auto main = std::dynamic_pointer_cast<dawn::MainController>(controller)) {
        if (bindings.mainControllers.Add(Guid(), std::move(main))) return true;
        LogError("Уже есть IMainController для сущности " + ToString());
        return false;
    }
    for (const auto& other : OtherControllers()) {
        // Compares the exact class, so a controller and one of a class derived from it can both be
        // linked.
        if (typeid(*other) != typeid(*controller)) continue;
        LogError(Format("Контроллер типа {0} уже есть на Entity {1}", Types::NameFor(typeid(*controller)), ToString()));
        return false;
    }
    bindings.otherControllers[Guid()].push_back(std::move(controller));
    return true;
}

// Control may still return into what is unlinked.
void Entity::UnlinkMainController() {
    auto& all = GetDimension().bindings.mainControllers;
    if (auto* found = all.Find(Guid())) {
        Frame::Get().Bury(*found);
        all.Remove(Guid());
    }
}

void Entity::UnlinkAllControllersExceptMain() {
    auto& all = GetDimension().bindings.otherControllers;
    auto found = all.find(Guid());
    if (found == all.end()) return;
    for (auto& controller : found->second) Frame::Get().Bury(std::move(controller));
    all.erase(found);
}

void Entity::UnlinkAllControllersIncludingMain() {
    UnlinkAllControllersExceptMain();
    UnlinkMainController();
}

// ---- scene object ----

SceneObject* Entity::GameObject() const {
    auto& all = GetDimension().bindings.gameObjects;
    auto found = all.find(Guid());
    // The handle is empty once the object is gone, which counts as not linked, though the entry
    // remains.
    return found == all.end() ? nullptr : found->second.Get();
}

bool Entity::LinkGameObject(SceneObject& object) {
    if (SceneObject* linked = GameObject()) {
        LogError(Format("{0} – уже связан с {1}, пытаемся связать с {2}", ToString(), linked->Name(), object.Name()));
        return false;
    }
    // Linked both ways: the object gets a stamp that leads to the entity, and the bindings get a
    // handle to the object.
    object.GetOrAdd<SceneObjectId>().SetEntity(*this);
    GetDimension().bindings.gameObjects[Guid()] = &object;
    return true;
}

void Entity::UnlinkGameObject() {
    SceneObject* linked = GameObject();
    // The object may be gone or bear no stamp; the entry is dropped either way.
    if (auto* stamp = linked ? linked->Get<SceneObjectId>() : nullptr) stamp->ClearEntity();
    GetDimension().bindings.gameObjects.erase(Guid());
}

bool Entity::LinkToExistingSceneObject() {
    auto* link = GetStaticComponent<SceneObjectLinkComponent>();
    if (!link) {
        LogError(Format("Нет SceneObjectLinkComponent в конфиге {0}", ToString()));
        return false;
    }
    auto* placed = SceneObjectLinkBehaviour::Find(link->SceneObjectId());
    if (!placed) {
        LogError(Format("Нет объекта в сцене с id = {0} для {1}", link->SceneObjectId(), ToString()));
        return false;
    }
    return LinkGameObject(placed->Owner());
}

void Entity::Disable() {
    // Only looks for a main controller and doesn't make one; where there is one, the whole ending
    // is left to it.
    if (auto* main = ExistingMainController()) return main->Disable();
    // Published first, while the controllers are still linked; the entity leaves its dimension
    // last, once they have ended.
    PublishPreDestroy(*this);
    EntityDisableUtility::DisableControllersExceptMain(*this);
    EntityDisableUtility::DestroyEntity(*this);
}

}  // namespace dawn
