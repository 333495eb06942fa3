#include "framework/core/TypeAliases.h"

#include "engine/base/Errors.h"
#include "engine/base/Log.h"

namespace dawn {

std::span<const EnumName> EnumNamesOf(TypeAlias) {
    static constexpr EnumName names[] = {TYPE_ALIASES(DAWN_ENUM_NAME)};
    return names;
}

const Type* TypeOf(TypeAlias alias) { return Types::Get().Find(static_cast<uint16_t>(alias)); }

TypeAlias TypeAliasOf(const std::type_info& info) {
    const Type* type = Types::Get().Find(std::type_index(info));
    return type ? static_cast<TypeAlias>(type->alias) : TypeAlias::None;
}

TypeAlias ParseTypeAlias(std::string_view name) {
    if (auto alias = ParseEnum<TypeAlias>(name)) return *alias;
    LogError("Для строкового обозначения типа [" + std::string(name) +
             "] нет аналога в перечислении TypeAlias. Значение строки должно в точности совпадать со значением из "
             "перечисления TypeAlias");
    return TypeAlias::None;
}

void detail::KnownAlias::Find() {
    alias = TypeAliasOf(info);
    if (alias == TypeAlias::None) {
        throw InvalidOperation("Тип " + Types::NameFor(info) + " не имеет атрибута TypeAliasAttribute");
    }
    asOf = Types::Get().Changes();
}

}  // namespace dawn
