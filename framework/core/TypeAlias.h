#pragma once

#include <typeinfo>

#include "engine/base/Enums.h"
#include "engine/base/Types.h"

// Each class that is saved, each component and each controller has a number, by which saves and blueprints name it.
// Numbers never change their meaning. One line in the register function of its library ties a class to its number:
//
//     types.Add<CanteenStatus>(21040);
namespace dawn {

enum class TypeAlias : uint16_t { None = 0, SerializationContext = 1007, SaveController = 3006 };
std::span<const EnumName> EnumNamesOf(TypeAlias);

// Gives the class that has this number, or nothing.
const Type* TypeOf(TypeAlias alias);

// Gives `None` for a class without a number.
TypeAlias TypeAliasOf(const std::type_info& info);
inline TypeAlias TypeAliasOf(const Object& object) { return TypeAliasOf(typeid(object)); }

// Gives the number of a class that may stand in a library above, or `None` when it is not in the game at all.
TypeAlias TypeNamed(std::string_view name);

namespace detail {
struct KnownAlias {
    const std::type_info& info;
    TypeAlias alias{};
    int asOf = -1;
    void Find();
};
}  // namespace detail

// Raises an error for a class without a number.
template <class T>
TypeAlias TypeAliasOf() {
    static detail::KnownAlias known{typeid(T)};
    if (known.asOf != Types::Get().Changes()) known.Find();
    return known.alias;
}

}  // namespace dawn
