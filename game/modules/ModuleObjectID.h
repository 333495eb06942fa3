#pragma once

#include <functional>
#include <string>

#include "engine/base/Fields.h"

namespace dawn {

// A piece of a module's equipment that changes with a property, such as the third bed: its kind, and which of that
// kind.
struct ModuleObjectIndexedID {
    std::string id;
    int index = 0;

    bool operator==(const ModuleObjectIndexedID&) const = default;
    void Describe(Fields& fields) { FIELDS(id, index); }
};

}  // namespace dawn

template <>
struct std::hash<dawn::ModuleObjectIndexedID> {
    size_t operator()(const dawn::ModuleObjectIndexedID& object) const noexcept {
        return std::hash<std::string>()(object.id) * 31 + static_cast<size_t>(object.index);
    }
};
