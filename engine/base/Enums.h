#pragma once

#include <cstdint>
#include <deque>
#include <optional>
#include <span>
#include <string>
#include <string_view>
#include <type_traits>
#include <vector>

// Enumerations whose names are data: they stand in content files, saves and analytics.
//
//     #define WEATHERS(X) X(Clear, 0) X(Sandstorm, 5)
//     NAMED_ENUM(Weather, int32_t, WEATHERS)
//
//     NameOf(Weather::Sandstorm)       "Sandstorm"; a bare number for a value without a name
//     ParseEnum<Weather>("Clear")      Weather::Clear; nothing for an unknown name
//     ValuesOf<Weather>()              all values, ascending as unsigned numbers
//
// An enumeration to which many add is open. Features declare their entries beside their classes, and designers name
// more in content:
//
//     OPEN_ENUM(Weather, int32_t, WEATHERS)
//
//     #define DESERT_WEATHERS(X) X(Sandstorm, 5) X(Heat, 6)
//     MORE_NAMES(Weather, Weathers, DESERT_WEATHERS)        // Weathers::Heat
//
//     names: { Weather: { Drizzle: 20 } },                  // in a content file
namespace dawn {

struct EnumName {
    std::string_view name;
    int64_t value;
};

std::string NameOf(std::span<const EnumName> names, int64_t value);
// Takes an exact name, or a decimal number as the value itself.
std::optional<int64_t> ParseEnum(std::span<const EnumName> names, std::string_view text);
std::vector<int64_t> ValuesOf(std::span<const EnumName> names);

// The names of an open enumeration.
class OpenNames {
public:
    explicit OpenNames(std::string_view ofWhat);
    // Finds them by the name of the enumeration. None for one that is closed or unknown.
    static OpenNames* Find(std::string_view ofWhat);
    // One sentence for each name or number that two entries of an enumeration claim.
    static const std::vector<std::string>& Clashes();

    // False where another entry has that name or number, which is a clash. An entry may be added twice.
    bool Add(std::string_view name, int64_t value);
    bool Add(std::initializer_list<EnumName> more);
    std::span<const EnumName> All() const { return names; }

private:
    std::string ofWhat;
    std::deque<std::string> texts;
    std::vector<EnumName> names;
};

template <class E>
concept NamedEnum = std::is_enum_v<E> && requires(E e) { EnumNamesOf(e); };

template <NamedEnum E>
std::string NameOf(E value) {
    return NameOf(EnumNamesOf(value), static_cast<int64_t>(value));
}

template <NamedEnum E>
std::optional<E> ParseEnum(std::string_view text) {
    std::optional<int64_t> value = ParseEnum(EnumNamesOf(E{}), text);
    return value ? std::optional<E>(static_cast<E>(*value)) : std::nullopt;
}

template <NamedEnum E>
std::vector<E> ValuesOf() {
    std::vector<E> values;
    for (int64_t value : ValuesOf(EnumNamesOf(E{}))) values.push_back(static_cast<E>(value));
    return values;
}

}  // namespace dawn

#define DAWN_ENUM_VALUE(name, value) name = value,
#define DAWN_ENUM_NAME(name, value) ::dawn::EnumName{#name, value},
#define NAMED_ENUM(Name, Underlying, LIST)                                    \
    enum class Name : Underlying { LIST(DAWN_ENUM_VALUE) };                   \
    inline std::span<const ::dawn::EnumName> EnumNamesOf(Name) {              \
        static constexpr ::dawn::EnumName names[] = {LIST(DAWN_ENUM_NAME)};   \
        return names;                                                         \
    }

#define OPEN_ENUM(Name, Underlying, LIST)                                                  \
    enum class Name : Underlying { LIST(DAWN_ENUM_VALUE) };                                \
    inline ::dawn::OpenNames& OpenNamesOf(Name) {                                          \
        static ::dawn::OpenNames names(#Name);                                             \
        return names;                                                                      \
    }                                                                                      \
    inline std::span<const ::dawn::EnumName> EnumNamesOf(Name) { return OpenNamesOf(Name{}).All(); } \
    inline const bool LIST##AreKnown = OpenNamesOf(Name{}).Add({LIST(DAWN_ENUM_NAME)});

#define DAWN_ENUM_CONSTANT(name, value) inline constexpr Entry name{value};
#define MORE_NAMES(Name, Space, LIST)        \
    namespace Space {                        \
    using Entry = Name;                      \
    LIST(DAWN_ENUM_CONSTANT)                 \
    }                                        \
    inline const bool LIST##AreKnown = OpenNamesOf(Name{}).Add({LIST(DAWN_ENUM_NAME)});
