/*
 * Stores the links between entities, and from entities to other objects, in components of the
 * entity that points. Links to entities are kept as ids and resolved when asked for, so a target
 * may vanish without leaving a dangling pointer. Functions that write create the component they
 * need, while the single-reference lookups and removals leave an entity without one as it is.
 * Locking works in the same way, with the holder's id in a LockComponent, and followers are told
 * after the id has changed.
 */
#include "framework/entities/EntityReferences.h"

#include <algorithm>

#include "engine/base/Log.h"
#include "engine/text/Format.h"
#include "framework/entities/Components.h"
#include "framework/entities/Dimension.h"
#include "framework/entities/EntityRx.h"

namespace dawn {

namespace {

// One lookup serves readers and writers, hence the cast. The result points into the vector, so it
// must not be kept across an insertion or removal.
EntityReference* Find(const ReferencesComponent* component, RefContext context) {
    if (!component) return nullptr;
    auto& references = const_cast<ReferencesComponent*>(component)->references;
    auto found = std::find_if(references.begin(), references.end(), [=](auto& r) { return r.context == context; });
    return found == references.end() ? nullptr : &*found;
}

void LogReplaced(RefContext context, const Entity& entity, const std::string& reference) {
    LogError(
        Format("Уже есть связь с контекстом {0} между {1} и {2}"
               " возможно это нормально, связь заменена на новую",
               context, entity.ToString(), reference));
}

// Gives a name for the log: a scene object's own name, the runtime class of another object, and
// "Value" for anything else, a null object included.
std::string Called(const Value& reference) {
    if (reference.Is<SceneObject>()) return reference.Get<SceneObject>()->Name();
    const Object* object = reference.Is<Object>() ? reference.Get<Object>() : nullptr;
    return object ? Types::NameFor(typeid(*object)) : "Value";
}

}  // namespace

void AddRef(Entity& entity, const Entity* reference, RefContext context) {
    if (!reference) return;
    // Compares contexts only, so adding the same entity again is logged too. A null reference
    // leaves the present link in place; RemoveRef is what clears it.
    if (Find(entity.GetInstanceComponent<ReferencesComponent>(), context)) {
        LogReplaced(context, entity, reference->ToString());
    }
    ReplaceRef(entity, reference, context);
}

void ReplaceRef(Entity& entity, const Entity* reference, RefContext context) {
    if (!reference) return;
    auto& component = entity.GetOrAddComponent<ReferencesComponent>();
    // An existing entry is overwritten where it stands, which keeps one entry per context and the
    // order of the list.
    if (auto* found = Find(&component, context)) found->entityId = reference->Id();
    else component.references.push_back({context, reference->Id()});
}

void RemoveRef(Entity& entity, RefContext context) {
    auto* component = entity.GetInstanceComponent<ReferencesComponent>();
    if (auto* found = Find(component, context)) {
        // Turns the pointer back into an index: a match in the third element gives 2, and begin()
        // + 2 is erased. A match also implies that the component is not null.
        component->references.erase(component->references.begin() + (found - component->references.data()));
    }
}

Entity* GetRef(const Entity& entity, RefContext context) {
    auto* found = Find(entity.GetInstanceComponent<ReferencesComponent>(), context);
    // Null means either that there is no link or that its entity no longer exists. The entry
    // itself stays in the list in the second case.
    return found ? found->entityId.Find() : nullptr;
}

void AddObjectRef(Entity& entity, Value reference, RefContext context) {
    if (!reference) return;
    if (entity.GetOrAddComponent<ObjectReferences>().refs.Contains(context))
        LogReplaced(context, entity, Called(reference));
    ReplaceObjectRef(entity, std::move(reference), context);
}

void ReplaceObjectRef(Entity& entity, Value reference, RefContext context) {
    // Unlike AddObjectRef, this passes on an empty value as well.
    entity.GetOrAddComponent<ObjectReferences>().refs.Set(context, std::move(reference));
}

void RemoveObjectRef(Entity& entity, RefContext context) {
    if (auto* component = entity.GetInstanceComponent<ObjectReferences>()) component->refs.Remove(context);
}

Value GetObjectRef(const Entity& entity, RefContext context) {
    auto* component = entity.GetInstanceComponent<ObjectReferences>();
    return component ? component->refs.GetOr(context, {}) : Value();
}

std::vector<EntityId>& GetContextReferences(Entity& entity, RefContext context) {
    // Makes the component and the list if they are missing, so even asking for a context, or
    // removing from it, can leave an empty list behind. Callers change the stored list directly.
    return entity.GetOrAddComponent<MultiReferencesComponent>().references[context];
}

void AddMultiRef(Entity& entity, const Entity* reference, RefContext context) {
    if (reference) GetContextReferences(entity, context).push_back(reference->Id());
}

void AddMultiRefs(Entity& entity, const std::vector<Entity*>& references, RefContext context) {
    for (const Entity* reference : references) AddMultiRef(entity, reference, context);
}

void RemoveMultiRef(Entity& entity, const Entity* reference, RefContext context) {
    if (!reference) return;
    std::vector<EntityId>& ids = GetContextReferences(entity, context);
    if (const auto found = std::ranges::find(ids, reference->Id()); found != ids.end()) ids.erase(found);
}

void Lock(Entity& entity, const Entity* lockSource) {
    if (!lockSource) return;
    auto& lock = entity.GetOrAddComponent<LockComponent>();
    // The present holder may lock again, which publishes once more. Locks are not counted: after
    // two by the same holder, a single Unlock frees the entity.
    if (lock.IsLocked() && lock.lockSource != lockSource->Id()) {
        return LogError(Format("{0} уже заблокирована объектом {1}, пытается", entity.ToString(), lock.lockSource) +
                        Format("заблокировать объект {0}", lockSource->ToString()));
    }
    lock.lockSource = lockSource->Id();
    PublishChanged(lock, entity);
}

void Unlock(Entity& entity, const Entity* lockSource, bool forceUnlock) {
    if (!lockSource) return;
    auto& lock = entity.GetOrAddComponent<LockComponent>();
    // Only the holder gets past this unless forced, but an entity that is not locked passes too
    // and is still published as changed. Even a forced call needs a lockSource, since null returns
    // above.
    if (!forceUnlock && lock.IsLocked() && lock.lockSource != lockSource->Id()) {
        return LogError(
            Format("{0} заблокирована объектом {1}, пытается разблокировать", entity.ToString(), lock.lockSource) +
            Format("объект {0}", lockSource->ToString()));
    }
    lock.lockSource = {};
    PublishChanged(lock, entity);
}

}  // namespace dawn
