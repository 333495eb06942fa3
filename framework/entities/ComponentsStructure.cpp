#include "framework/entities/ComponentsStructure.h"

#include <algorithm>

namespace dawn {

void ComponentsStructure::Save(SaveStream& s) {
    // It stands in one byte; how many there are is what counts.
    int capacity = std::min(Capacity(), 255);
    s.Byte(capacity);
    std::vector<std::shared_ptr<Component>> components(begin(), end());
    s.ObjectList<uint8_t>(components);
    if (!s.IsLoading()) return;
    Clear();
    SetCapacity(capacity);
    if (static_cast<int>(components.size()) > capacity) throw IndexError("more components than the capacity");
    for (auto& component : components) AddOrReplace(TypeAliasOf(*component), component);
}

}  // namespace dawn
