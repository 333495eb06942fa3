/*
 * Saves and loads an entity's components together with their capacity, and makes new components by
 * alias. One Save serves both directions.
 */
#include "framework/entities/ComponentsStructure.h"

#include <algorithm>

namespace dawn {

Component& ComponentsStructure::operator[](int index) const {
    if (index < 0 || index >= Count()) throw IndexError("there is no component " + std::to_string(index));
    return *begin()[index];
}

void ComponentsStructure::Save(SaveStream& s) {
    // It stands in one byte; how many there are is what counts.
    int capacity = std::min(Capacity(), 255);
    s.Byte(capacity);
    std::vector<std::shared_ptr<Component>> components(begin(), end());
    s.ObjectList<uint8_t>(components);
    if (!s.IsLoading()) return;
    // Only loading gets here. The capacity is set before the components are added again one by
    // one, each under the alias of its class.
    Clear();
    SetCapacity(capacity);
    if (static_cast<int>(components.size()) > capacity) throw IndexError("more components than the capacity");
    for (auto& component : components) AddOrReplace(TypeAliasOf(*component), component);
}

std::shared_ptr<Component> MakeComponent(TypeAlias alias) {
    const Type* type = TypeOf(alias);
    // An unknown alias and a class that is no component both end as null, hence in the same error.
    auto component = std::dynamic_pointer_cast<Component>(type ? type->make() : nullptr);
    if (!component) throw InvalidOperation(NameOf(alias) + " is no component");
    return component;
}

}  // namespace dawn
