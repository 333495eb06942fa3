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
    template <class T>
    T* Get(TypeAlias alias = TypeAliasOf<T>()) const {
        Component* found = Get(alias);
        if (found && !As<T>(found)) throw InvalidCast(NameOf(alias) + " is no " + Types::NameFor(typeid(T)));
        return As<T>(found);
    }
    // Raises IndexError for a place that it doesn't have.
    Component& operator[](int index) const;

    // Adds a component under its own alias, unless another is given.
    using TypeAliasCollection::Add;
    Component& Add(const std::shared_ptr<Component>& component) { return *Add(TypeAliasOf(*component), component); }
    template <class T>
    T& Add(TypeAlias alias = TypeAliasOf<T>()) {
        return static_cast<T&>(*Add(alias, std::make_shared<T>()));
    }

    void Save(SaveStream& s);
};

// Makes a component of the class with that alias. Raises an error where that is none.
std::shared_ptr<Component> MakeComponent(TypeAlias alias);

}  // namespace dawn
