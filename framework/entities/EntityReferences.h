#pragma once

#include <string>
#include <vector>

#include "engine/base/Value.h"
#include "framework/entities/Entity.h"

// Entities point to others by role. What points to an entity is saved with it; what points to anything else lasts as
// long as the game runs.
//
//     AddRef(city, kitchen, Places::Module_Food);
//     Entity* kitchen = GetRef(city, Places::Module_Food);
namespace dawn {

#define OBJECT_CONTEXTS(X) X(None, 0) X(InteractionPositions, 1) X(UiElement, 2) X(GameObject, 3) X(Object, 4)
OPEN_ENUM(RefContext, int32_t, OBJECT_CONTEXTS)

struct EntityReference {
    RefContext context = RefContext::None;
    EntityId entityId;
    void Save(SaveStream& s) {
        s(context);
        s.Object(entityId);
    }
};
struct ReferencesComponent : Component {
    void Save(SaveStream& s) override { s.ObjectList<uint8_t>(references); }
    std::vector<EntityReference> references;
};
struct MultiReferencesComponent : Component {
    void Save(SaveStream& s) override {
        s.Map(references, [&s](RefContext& context, std::vector<EntityId>& ids) {
            s(context);
            s.ObjectList(ids);
        });
    }
    OrderedMap<RefContext, std::vector<EntityId>> references;
};
struct ObjectReferences : Component {
    void Save(SaveStream&) override {}
    OrderedMap<RefContext, Value> refs;
};

// These keep one for each context. Adding a second replaces it, with an error in the log; ReplaceRef does so silently.
void AddRef(Entity& entity, const Entity* reference, RefContext context);
void ReplaceRef(Entity& entity, const Entity* reference, RefContext context);
void RemoveRef(Entity& entity, RefContext context);
Entity* GetRef(const Entity& entity, RefContext context);
// Gives the main controller of the entity that is referred to.
template <class T>
T* GetRefMain(const Entity& entity, RefContext context) {
    Entity* reference = GetRef(entity, context);
    return reference ? reference->MainController<T>() : nullptr;
}

void AddObjectRef(Entity& entity, Value reference, RefContext context);
void ReplaceObjectRef(Entity& entity, Value reference, RefContext context);
void RemoveObjectRef(Entity& entity, RefContext context);
// Gives none where there is no such reference.
Value GetObjectRef(const Entity& entity, RefContext context);

// These keep any number for each context, the same one twice if you like.
std::vector<EntityId>& GetContextReferences(Entity& entity, RefContext context);
void AddMultiRef(Entity& entity, const Entity* reference, RefContext context);
void AddMultiRefs(Entity& entity, const std::vector<Entity*>& references, RefContext context);
// Removes a reference once, where it is there twice.
void RemoveMultiRef(Entity& entity, const Entity* reference, RefContext context);

// One entity can hold another, as long as no third one does. Whoever follows its LockComponent is told.
void Lock(Entity& entity, const Entity* lockSource);
void Unlock(Entity& entity, const Entity* lockSource, bool forceUnlock = false);

}  // namespace dawn
