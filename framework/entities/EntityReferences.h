#pragma once

#include <string>
#include <vector>

#include "engine/base/Value.h"
#include "framework/entities/Entity.h"

// Entities point to others by role. What points to an entity is saved with it; what points to anything else lasts as
// long as the game runs.
//
//     AddRef(city, kitchen, RefContext::Module_Food);
//     Entity* kitchen = GetRef(city, RefContext::Module_Food);
namespace dawn {

// Rooms are 50 and their index, production halls 150 and theirs; few of those have a name.
#define REF_CONTEXTS(X)                                                                                              \
    X(None, 0) X(InteractionPositions, 1) X(UiElement, 2) X(GameObject, 3) X(Object, 4)                              \
    X(Module_Main, 10) X(Module_Food, 11) X(Module_Canteen, 12) X(OBSOLETE_1, 13) X(Module_Watchtower, 14)           \
    X(Module_Storehouse, 15) X(Module_Hospital, 16)                                                                  \
    X(Module_Room_1, 50) X(Module_Room_2, 51) X(Module_Room_3, 52) X(Module_Room_4, 53) X(Module_Room_5, 54)         \
    X(Module_Room_6, 55) X(Module_Room_7, 56) X(Module_Room_8, 57) X(Module_Room_9, 58) X(Module_Room_10, 59)        \
    X(Module_Room_11, 60) X(Module_Room_12, 61) X(Module_Room_13, 62) X(Module_Room_14, 63) X(Module_Room_Last, 149) \
    X(Module_Resource_1, 150) X(Module_Resource_2, 151) X(Module_Resource_3, 152) X(Module_Resource_4, 153)          \
    X(Module_Resource_5, 154) X(Module_Resource_6, 155) X(Module_Resource_7, 156) X(Module_Resource_8, 157)          \
    X(Module_Resource_9, 158) X(Module_Resource_10, 159) X(Module_Resource_11, 160) X(Module_Resource_12, 161)       \
    X(Module_Resource_13, 162) X(Module_Resource_14, 163) X(Module_Water, 197) X(Module_Oil, 198)                    \
    X(Module_Resource_Last, 199)                                                                                     \
    X(Module_Other_1, 200) X(Module_Other_3, 201) X(Module_Other_4, 202) X(Module_Other_5, 203)                      \
    X(Module_Other_Last, 249)                                                                                        \
    X(Module_Narrative_1, 250) X(Module_Narrative_2, 251) X(Module_Narrative_3, 252) X(Module_Narrative_4, 253)      \
    X(Module_Narrative_5, 254) X(Module_Narrative_6, 255) X(Module_Narrative_7, 256) X(Module_Narrative_8, 257)      \
    X(Module_Narrative_9, 258) X(Module_Narrative_10, 259) X(Module_Narrative_Last, 299)
NAMED_ENUM(RefContext, int32_t, REF_CONTEXTS)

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

// One for each context. Adding a second one replaces it, with an error in the log; ReplaceRef does so silently.
void AddRef(Entity& entity, const Entity* reference, RefContext context);
void ReplaceRef(Entity& entity, const Entity* reference, RefContext context);
void RemoveRef(Entity& entity, RefContext context);
Entity* GetRef(const Entity& entity, RefContext context);
template <class T>
T* GetRefMain(const Entity& entity, RefContext context) {
    Entity* found = GetRef(entity, context);
    return found ? found->MainController<T>() : nullptr;
}

void AddObjectRef(Entity& entity, Value reference, RefContext context);
void ReplaceObjectRef(Entity& entity, Value reference, RefContext context);
void RemoveObjectRef(Entity& entity, RefContext context);
// None where there is none.
Value GetObjectRef(const Entity& entity, RefContext context);

// Any number for each context, the same one twice if you like.
std::vector<EntityId>& GetContextReferences(Entity& entity, RefContext context);
void AddMultiRef(Entity& entity, const Entity* reference, RefContext context);
void RemoveMultiRef(Entity& entity, const Entity* reference, RefContext context);

// One entity can hold another, as long as no third one does. Whoever follows its LockComponent is told.
void Lock(Entity& entity, const Entity* lockSource);
void Unlock(Entity& entity, const Entity* lockSource, bool forceUnlock = false);

}  // namespace dawn
