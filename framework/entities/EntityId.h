#pragma once

#include <cstdint>
#include <functional>
#include <string>

#include "engine/base/Enums.h"

namespace dawn {

class Entity;
class SaveStream;

// The worlds that entities live in.
#define DIMENSION_NAMES(X)                                                                                       \
    X(None, 0)                                                                                                   \
    X(Application, 10) /* what the application keeps */                                                          \
    X(AppTemp, 20)     /* never saved */                                                                         \
    X(General, 30)     /* what the player has everywhere */                                                      \
    X(GameTemp, 35)    /* never saved */                                                                         \
    X(Realm_First, 40) X(Realm_Last, 139)  /* one for each city: see RealmDimension */                           \
    X(Event_First, 140) X(Event_Last, 239) /* one for each timed event: see EventDimension */
NAMED_ENUM(DimensionName, int32_t, DIMENSION_NAMES)
void HasUnnamedValues(DimensionName);

constexpr DimensionName RealmDimension(int cityIndex) {
    return static_cast<DimensionName>(static_cast<int>(DimensionName::Realm_First) + cityIndex);
}
constexpr DimensionName EventDimension(int eventIndex) {
    return static_cast<DimensionName>(static_cast<int>(DimensionName::Event_First) + eventIndex);
}

// How entities refer to each other, and how saves do. The blank one stands for none.
struct EntityId {
    int guid = 0;
    DimensionName dimensionName = DimensionName::None;

    bool operator==(const EntityId&) const = default;
    bool IsNone() const { return *this == EntityId(); }
    // The entity, while it exists.
    Entity* Find() const;
    // The name by which the entity calls itself.
    std::string ToString() const;
    void Save(SaveStream& s);
};

}  // namespace dawn

template <>
struct std::hash<dawn::EntityId> {
    size_t operator()(const dawn::EntityId& id) const noexcept {
        return static_cast<uint32_t>(id.guid) + (static_cast<uint32_t>(id.dimensionName) & 255) * 1'000'000u;
    }
};
