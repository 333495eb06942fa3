#pragma once

#include <memory>

#include "framework/core/TypeAliasCollection.h"
#include "framework/entities/Component.h"

namespace dawn {

// An entity's own components, in the order of their aliases.
class ComponentsStructure : public TypeAliasCollection<std::shared_ptr<Component>> {
public:
    explicit ComponentsStructure(int capacity = 20) : TypeAliasCollection(capacity) {}

    Component* Get(TypeAlias alias) const {
        const auto* found = Find(alias);
        return found ? found->get() : nullptr;
    }

    void Save(SaveStream& s);
};

}  // namespace dawn
