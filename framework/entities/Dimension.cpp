/*
 * Keeps the entities of a dimension, and finds them by number, type or blueprint. The map by
 * number owns them; the lists by type hold plain pointers, so both are changed together on adding,
 * destroying and loading. A dimension stamps a new entity with a number and its own name, files
 * it, and then sets the pointer back to itself. The current dimension and the getters for lookups
 * by name belong to the frame, and GetDimension needs Configure to have run before it.
 */
#include "framework/entities/Dimension.h"

#include "engine/base/Errors.h"
#include "engine/base/Log.h"
#include "engine/frame/Frame.h"
#include "engine/text/Format.h"
#include "framework/core/TypeAlias.h"
#include "framework/entities/Components.h"

namespace dawn {

// ---- the entities ----

std::vector<Entity*> EntityManager::GetAllEntities() const {
    std::vector<Entity*> all;
    for (const auto& [guid, entity] : entitiesByInts) all.push_back(entity.get());
    return all;
}

std::vector<Entity*> EntityManager::GetEntitiesByType(TypeAlias type) const {
    auto found = entitiesByType.find(type);
    return found == entitiesByType.end() ? std::vector<Entity*>() : found->second;
}

Entity* EntityManager::GetEntityById(int guid) const {
    auto* found = entitiesByInts.Find(guid);
    return found ? found->get() : nullptr;
}

// Skips numbers that are taken, as AddExistingEntity can bring in its own. With the counter at
// 10000, and 10000 and 10001 in use, it gives 10002 and leaves the counter at 10003.
int EntityManager::NextGuid() {
    while (entitiesByInts.Contains(entityIdCounter)) ++entityIdCounter;
    return entityIdCounter++;
}

void EntityManager::Add(std::shared_ptr<Entity> entity) {
    // The plain pointer is taken first, for the shared one is moved into the map before the type
    // is read. A number in use raises before either index is touched.
    Entity* added = entity.get();
    if (entitiesByInts.Contains(added->Guid())) {
        throw ArgumentError("entity", Format("there is an entity {0} already", added->Guid()));
    }
    entitiesByInts.Add(added->Guid(), std::move(entity));
    auto* type = added->GetInstanceComponent<TypeComponent>();
    entitiesByType[type ? type->alias : TypeAlias::None].push_back(added);
}

void EntityManager::DestroyEntity(Entity& entity) {
    auto* found = entitiesByInts.Find(entity.Guid());
    // Another entity with the same number, such as a clone, must not remove the one that lives
    // here.
    if (!found || found->get() != &entity) return;
    // Looks through the lists of all types, because the entity's type may have changed since it
    // was filed.
    for (auto& [type, entities] : entitiesByType) std::erase(entities, &entity);
    Frame::Get().Bury(*found);
    entitiesByInts.Remove(entity.Guid());
}

void EntityManager::Save(SaveStream& s) {
    // The counter is saved so that numbers of destroyed entities stay used: if 10004 was the last
    // one given and is gone, the next after loading is still 10005.
    s(entityIdCounter);
    std::vector<std::shared_ptr<Entity>> entities;
    for (const auto& [guid, entity] : entitiesByInts) entities.push_back(entity);
    s.List(entities, [&s](std::shared_ptr<Entity>& entity) {
        if (s.IsLoading()) entity = std::make_shared<Entity>();
        entity->Save(s);
    });
    // Loading files the entities anew through Add, so the lists by type come from the loaded
    // components and need no place in the save.
    if (!s.IsLoading()) return;
    entitiesByInts.Clear();
    entitiesByType.clear();
    for (auto& entity : entities) Add(std::move(entity));
}

// ---- a dimension ----

namespace {
// Handles, for a game that ends takes its dimensions along.
struct CurrentDimension {
    Handle<Dimension> current, previous;
};
CurrentDimension& Currently() { return Frame::Get().Own<CurrentDimension>(); }
}  // namespace

Dimension* Dimension::Current() { return Currently().current.Get(); }
void Dimension::SetCurrent(Dimension* dimension) { Currently().current = dimension; }

// From A, a switch to B remembers A; a further one to C remembers B, and A is lost.
void Dimension::SetTempDimension(Dimension* dimension) {
    Currently().previous = std::exchange(Currently().current, dimension);
}

void Dimension::RestorePrevious() {
    if (!Currently().previous) return LogError("Предыдущее измерение не задано");
    Currently().current = std::exchange(Currently().previous, nullptr);
}

Dimension::~Dimension() = default;

Entity* Dimension::CreateEntity(const IEntityCreator* creator) {
    std::shared_ptr<Entity> made = creator ? creator->CreateEntity() : nullptr;
    return made ? &AddEntity(std::move(made)) : nullptr;
}

Entity* Dimension::CreateEntity(int entityBuilderId) { return CreateEntity(EntityBuilder::Find(entityBuilderId)); }

Entity& Dimension::AddEntity(std::shared_ptr<Entity> entity) {
    // The pointer back is not enough, as a destroyed entity still has it: the dimension must hold
    // this very object under its number. Otherwise the entity gets a new one.
    if (entity->dimension && entity->dimension->GetEntityById(entity->Guid()) == entity.get()) return *entity;
    entity->id = {entities.NextGuid(), name};
    return AddExistingEntity(std::move(entity));
}

Entity& Dimension::AddExistingEntity(std::shared_ptr<Entity> entity) {
    Entity& added = *entity;
    entities.Add(std::move(entity));
    added.dimension = this;
    return added;
}

Entity* Dimension::GetEntityByBlueprint(int blueprintId) const {
    for (Entity* entity : GetAllEntities()) {
        if (entity->BlueprintId() == blueprintId) return entity;
    }
    return nullptr;
}

void Dimension::Purge() {
    // A new manager also starts its counter at 10000 again.
    entities = {};
    bindings = {};
}

std::vector<MainController*> Dimension::GetAllMainControllers() const {
    std::vector<MainController*> all;
    for (const auto& [guid, controller] : bindings.mainControllers) all.push_back(controller.get());
    return all;
}

std::string Dimension::ToString() const { return Format("{0}, {1} Entities", name, entities.EntitiesCount()); }

void Dimension::Save(SaveStream& s) {
    s.Byte(name);
    s.Object(entities);
    if (!s.IsLoading()) return;
    // What was bound belongs to the entities from before loading.
    bindings = {};
    for (Entity* entity : GetAllEntities()) {
        entity->dimension = this;
        entity->id.dimensionName = name;
    }
}

// ---- all dimensions ----

void DimensionsUtility::Configure(Getters getters) { Frame::Get().Own<Getters>() = std::move(getters); }

Dimension& DimensionsUtility::GetDimension(DimensionName name) {
    auto& getter = Frame::Get().Own<Getters>().dimension;
    if (!getter) throw InvalidOperation("nobody said where the dimensions are");
    Dimension* found = getter(name);
    if (!found) throw ArgumentError("name", "there is no dimension " + NameOf(name));
    return *found;
}

MessageService* DimensionsUtility::GetDimensionBroker(const Entity& entity) {
    auto& getter = Frame::Get().Own<Getters>().messages;
    return getter ? getter(entity.GetDimensionName()) : ServicesRegistry::Get<MessageService>();
}

Entity* DimensionsUtility::FindEntityByBlueprint(int blueprintId) {
    auto& all = Frame::Get().Own<Getters>().allDimensions;
    // Unlike GetDimension, this finds nothing rather than raising when no getter is set.
    if (!all) return nullptr;
    for (Dimension* dimension : all()) {
        if (Entity* found = dimension->GetEntityByBlueprint(blueprintId)) return found;
    }
    return nullptr;
}

Entity* DimensionsUtility::CopyToDimension(const Entity& entity, DimensionName name) {
    Dimension& target = GetDimension(name);
    if (&target == &entity.GetDimension()) {
        LogError(Format("Нельзя скопировать {0} в {1}, исходная сущность уже там", entity.ToString(), name));
        return nullptr;
    }
    Entity& copy = target.CopyWithNewGuid(entity);
    // The clone brings along the original's InitializedComponent, if there is one, with its flag
    // as it was then.
    if (auto* initialized = copy.GetInstanceComponent<InitializedComponent>())
        initialized->firstTimeInitialization = true;
    return &copy;
}

}  // namespace dawn
