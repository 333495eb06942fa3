#pragma once

#include <cstdint>
#include <memory>
#include <optional>
#include <span>
#include <string>
#include <string_view>
#include <type_traits>
#include <typeinfo>
#include <vector>

#include "engine/base/Callback.h"
#include "engine/base/Enums.h"
#include "engine/base/Errors.h"
#include "engine/base/Math.h"
#include "engine/base/Object.h"
#include "engine/base/OrderedMap.h"

// The one description of what designers set on a class:
//
//     void PropertyPanel::Describe(Fields& fields) {
//         UIElement::Describe(fields);
//         FIELDS(title, timer);
//         FIELD(costs, AtLeast(4));
//     }
//
// Everything that reads, writes, checks, copies or binds fields is a Fields that walks over this description.
// A field can be a number, a bool, a text, a named enumeration, a vector or colour, a Handle to a scene object,
// component or asset, a std::shared_ptr to an object of any fitting class, a record (a struct with its own
// `void Describe(Fields&)`), an std::optional, a std::vector or an OrderedMap of those. A type that is written as one
// text, such as a colour, has a TextForm.
namespace dawn {

class Fields;

std::string ReadableName(const char* compilerName);

// How a value reads and writes as one text. Specialise it for types with a natural text form. One whose text names
// something else may have `static bool IsThere(std::string_view text)`: content that names what isn't there is told so.
template <class T>
struct TextForm {
    static constexpr bool exists = false;
};

template <>
struct TextForm<Color> {  // #RRGGBB or #RRGGBBAA
    static constexpr bool exists = true;
    static constexpr const char* expected = "a colour such as #FFAA00";
    static std::string Write(const Color& color);
    static bool Read(std::string_view text, Color& color);
};

enum class FieldKind { Bool, Whole, Real, Text, Enum, Formed, Record, List, Map, Optional, Object, Link };

// What can be done with a field's value when only its address is known. Members that name kinds are set for those only.
struct FieldType {
    FieldKind kind;
    std::string expected;                                    // "a whole number", for errors
    void (*assign)(void* to, const void* from) = nullptr;    // none for types that cannot be copied
    std::shared_ptr<void> (*copyOf)(const void*) = nullptr;  // a copy of the value, to be assigned back later

    int64_t low = 0, high = 0;                   // Whole
    int64_t (*getWhole)(const void*) = nullptr;  // Whole, Enum, Bool
    void (*setWhole)(void*, int64_t) = nullptr;
    bool isSingle = false;  // Real: a float
    double (*getReal)(const void*) = nullptr;
    void (*setReal)(void*, double) = nullptr;
    std::string (*getText)(const void*) = nullptr;       // Text, Formed
    bool (*setText)(void*, std::string_view) = nullptr;  // false: not in the form expected
    bool canBeNumber = false;                            // Formed: a plain number is in that form too
    bool (*isThere)(std::string_view) = nullptr;         // Formed, where it names something: whether that exists
    std::span<const EnumName> (*names)() = nullptr;      // Enum

    void (*describe)(void*, Fields&) = nullptr;  // Record

    const FieldType* element = nullptr;  // List, Map, Optional: the type of one member
    size_t (*count)(const void*) = nullptr;
    void (*resize)(void*, size_t) = nullptr;  // List, Optional
    void* (*at)(void*, size_t) = nullptr;     // the member at that place
    const FieldType* key = nullptr;           // Map: always a Text, Whole or Enum
    const void* (*keyAt)(const void*, size_t) = nullptr;
    void* (*addKey)(void*, const void* key) = nullptr;  // gives the address of the member's value
    void (*removeKey)(void*, const void* key) = nullptr;
    void (*clear)(void*) = nullptr;
    // Makes a blank key to fill in before addKey.
    std::shared_ptr<void> (*makeKey)() = nullptr;

    const std::type_info* wanted = nullptr;  // Object, Link: the class or interface asked for
    Object* (*getObject)(const void*) = nullptr;
    bool (*setObject)(void*, const std::shared_ptr<Object>&) = nullptr;  // Object; false: not of the class wanted
    bool (*setLink)(void*, Mortal*) = nullptr;                           // Link; false: not of the class wanted
    Object* (*makeTarget)() = nullptr;                                   // Link; none where the class is abstract
};

template <class T>
const FieldType& FieldTypeOf();

// What a field's value must be like. The limits of a list are those of the number of its members.
struct FieldRule {
    std::optional<double> least, most;
    bool required = false;
};
inline FieldRule AtLeast(double least) { return {.least = least}; }
inline FieldRule AtMost(double most) { return {.most = most}; }
inline FieldRule Between(double least, double most) { return {.least = least, .most = most}; }
inline FieldRule Required() { return {.required = true}; }

struct Field {
    std::string_view name;
    const FieldType& type;
    void* value;
    FieldRule rule;
};

class Fields {
public:
    virtual ~Fields() = default;

    template <class T>
    void Add(std::string_view name, T& value, FieldRule rule = {}) {
        Visit({name, FieldTypeOf<T>(), &value, rule});
    }
    // Adds something that the object can do, for designers to have it done when something happens elsewhere.
    void AddAction(std::string_view name, const Callback<void()>& action) { VisitAction(name, action); }
    // Tells designers of values of which each can be read, and which still make no sense. Call it below the fields that
    // it looks at: if they have just been read from content and `isSo` is false, it says what was expected. It gives
    // `isSo`, for whoever puts the values right then.
    bool Expect(bool isSo, std::string_view what) {
        if (!isSo) VisitMistake(what);
        return isSo;
    }

protected:
    virtual void Visit(const Field& field) = 0;
    virtual void VisitAction(std::string_view name, const Callback<void()>& action) {}
    virtual void VisitMistake(std::string_view expected) {}
};

// Fields that are called like their members. `fields.Add` is for those that are called otherwise.
#define FIELD(member, ...) fields.Add(#member, member __VA_OPT__(, ) __VA_ARGS__)
#define FIELDS(...) DAWN_UNFOLD(DAWN_EACH_FIELD(__VA_ARGS__))

// Writes `FIELD(a), FIELD(b), ...`: a macro can't call itself, so each reading of the result unfolds one more.
#define DAWN_EACH_FIELD(member, ...) FIELD(member) __VA_OPT__(, DAWN_NEXT_FIELD DAWN_NO_ARGUMENTS(__VA_ARGS__))
#define DAWN_NEXT_FIELD() DAWN_EACH_FIELD
#define DAWN_NO_ARGUMENTS ()
#define DAWN_UNFOLD(...) DAWN_UNFOLD_3(DAWN_UNFOLD_3(DAWN_UNFOLD_3(DAWN_UNFOLD_3(__VA_ARGS__))))
#define DAWN_UNFOLD_3(...) DAWN_UNFOLD_2(DAWN_UNFOLD_2(DAWN_UNFOLD_2(DAWN_UNFOLD_2(__VA_ARGS__))))
#define DAWN_UNFOLD_2(...) DAWN_UNFOLD_1(DAWN_UNFOLD_1(DAWN_UNFOLD_1(DAWN_UNFOLD_1(__VA_ARGS__))))
#define DAWN_UNFOLD_1(...) __VA_ARGS__

// A Fields made of one function.
template <class Visitor>
class EachField : public Fields {
public:
    explicit EachField(Visitor visitor) : visitor(std::move(visitor)) {}

protected:
    void Visit(const Field& field) override { visitor(field); }

private:
    Visitor visitor;
};

// ---- how each C++ type answers ----

namespace detail {

template <class T>
constexpr bool isVector = false;
template <class T>
constexpr bool isVector<std::vector<T>> = true;
template <class T>
constexpr bool isOptional = false;
template <class T>
constexpr bool isOptional<std::optional<T>> = true;
template <class T>
constexpr bool isMap = false;
template <class K, class V, class H>
constexpr bool isMap<OrderedMap<K, V, H>> = true;
template <class T>
constexpr bool isShared = false;
template <class T>
constexpr bool isShared<std::shared_ptr<T>> = true;
template <class T>
constexpr bool isHandle = false;
template <class T>
constexpr bool isHandle<Handle<T>> = true;

template <class T>
constexpr bool canBeNumber = requires { TextForm<T>::canBeNumber; };

template <class T>
T& At(void* p) {
    return *static_cast<T*>(p);
}
template <class T>
const T& At(const void* p) {
    return *static_cast<const T*>(p);
}

template <class T>
void DescribeRecord(void* p, Fields& fields) {
    T& value = At<T>(p);
    if constexpr (std::is_same_v<T, Vector2>) {
        fields.Add("x", value.x);
        fields.Add("y", value.y);
    } else if constexpr (std::is_same_v<T, Vector3>) {
        fields.Add("x", value.x);
        fields.Add("y", value.y);
        fields.Add("z", value.z);
    } else if constexpr (std::is_same_v<T, Quaternion>) {
        fields.Add("x", value.x);
        fields.Add("y", value.y);
        fields.Add("z", value.z);
        fields.Add("w", value.w);
    } else {
        value.Describe(fields);
    }
}

template <class T>
constexpr bool CanCopy() {
    if constexpr (isVector<T>) return CanCopy<typename T::value_type>();
    else if constexpr (isMap<T>) return CanCopy<typename T::Entry::second_type>();
    else return std::is_copy_assignable_v<T>;
}

template <class T>
constexpr Object* (*MakeTarget())() {
    if constexpr (std::is_base_of_v<Object, T> && std::is_default_constructible_v<T>) {
        return []() -> Object* { return new T; };
    } else {
        return nullptr;
    }
}

template <class T>
FieldType MakeFieldType() {
    if constexpr (std::is_same_v<T, bool>) {
        return {.kind = FieldKind::Bool,
                .expected = "true or false",
                .getWhole = [](const void* p) -> int64_t { return At<T>(p); },
                .setWhole = [](void* p, int64_t v) { At<T>(p) = v != 0; }};
    } else if constexpr (std::is_integral_v<T>) {
        return {.kind = FieldKind::Whole,
                .expected = "a whole number",
                .low = static_cast<int64_t>(std::numeric_limits<T>::min()),
                .high = sizeof(T) == 8 ? INT64_MAX : static_cast<int64_t>(std::numeric_limits<T>::max()),
                .getWhole = [](const void* p) { return static_cast<int64_t>(At<T>(p)); },
                .setWhole = [](void* p, int64_t v) { At<T>(p) = static_cast<T>(v); }};
    } else if constexpr (std::is_floating_point_v<T>) {
        return {.kind = FieldKind::Real,
                .expected = "a number",
                .isSingle = std::is_same_v<T, float>,
                .getReal = [](const void* p) -> double { return At<T>(p); },
                .setReal = [](void* p, double v) { At<T>(p) = static_cast<T>(v); }};
    } else if constexpr (std::is_same_v<T, std::string>) {
        return {.kind = FieldKind::Text,
                .expected = "a text",
                .getText = [](const void* p) { return At<T>(p); },
                .setText =
                    [](void* p, std::string_view text) {
                        At<T>(p) = text;
                        return true;
                    }};
    } else if constexpr (std::is_enum_v<T>) {
        static_assert(NamedEnum<T>, "an enumeration in a field needs names: see NAMED_ENUM");
        return {.kind = FieldKind::Enum,
                .expected = "a name of " + ReadableName(typeid(T).name()),
                .getWhole = [](const void* p) { return static_cast<int64_t>(At<T>(p)); },
                .setWhole = [](void* p, int64_t v) { At<T>(p) = static_cast<T>(v); },
                .names = [] { return EnumNamesOf(T{}); }};
    } else if constexpr (TextForm<T>::exists) {
        return {.kind = FieldKind::Formed,
                .expected = TextForm<T>::expected,
                .getText = [](const void* p) { return TextForm<T>::Write(At<T>(p)); },
                .setText = [](void* p, std::string_view text) { return TextForm<T>::Read(text, At<T>(p)); },
                .canBeNumber = canBeNumber<T>};
    } else if constexpr (isOptional<T>) {
        using Item = typename T::value_type;
        return {.kind = FieldKind::Optional,
                .expected = FieldTypeOf<Item>().expected,
                .element = &FieldTypeOf<Item>(),
                .count = [](const void* p) -> size_t { return At<T>(p).has_value(); },
                .resize = [](void* p, size_t n) { n ? (void)At<T>(p).emplace() : At<T>(p).reset(); },
                .at = [](void* p, size_t) -> void* { return &*At<T>(p); }};
    } else if constexpr (isVector<T>) {
        using Item = typename T::value_type;
        static_assert(!std::is_same_v<Item, bool>, "std::vector<bool> has no addressable members; use uint8_t");
        return {.kind = FieldKind::List,
                .expected = "a list",
                .element = &FieldTypeOf<Item>(),
                .count = [](const void* p) { return At<T>(p).size(); },
                .resize = [](void* p, size_t n) { At<T>(p).resize(n); },
                .at = [](void* p, size_t i) -> void* { return &At<T>(p)[i]; }};
    } else if constexpr (isMap<T>) {
        using Key = std::remove_const_t<typename T::Entry::first_type>;
        using Item = typename T::Entry::second_type;
        return {.kind = FieldKind::Map,
                .expected = "names with their values",
                .element = &FieldTypeOf<Item>(),
                .count = [](const void* p) { return At<T>(p).Count(); },
                .at = [](void* p, size_t i) -> void* { return &At<T>(p).At(i).second; },
                .key = &FieldTypeOf<Key>(),
                .keyAt = [](const void* p, size_t i) -> const void* { return &At<T>(p).At(i).first; },
                .addKey = [](void* p, const void* key) -> void* { return &At<T>(p)[At<Key>(key)]; },
                .removeKey = [](void* p, const void* key) { At<T>(p).Remove(At<Key>(key)); },
                .clear = [](void* p) { At<T>(p).Clear(); },
                .makeKey = []() -> std::shared_ptr<void> { return std::make_shared<Key>(); }};
    } else if constexpr (isShared<T>) {
        using Item = std::remove_const_t<typename T::element_type>;
        return {.kind = FieldKind::Object,
                .expected = "an object of a kind of " + ReadableName(typeid(Item).name()),
                .wanted = &typeid(Item),
                .getObject = [](const void* p) -> Object* { return As<Object>(const_cast<Item*>(At<T>(p).get())); },
                .setObject =
                    [](void* p, const std::shared_ptr<Object>& object) {
                        std::shared_ptr<Item> cast = std::dynamic_pointer_cast<Item>(object);
                        if (object && !cast) return false;
                        At<T>(p) = std::move(cast);
                        return true;
                    }};
    } else if constexpr (isHandle<T>) {
        using Item = std::remove_const_t<std::remove_pointer_t<decltype(std::declval<T>().Get())>>;
        return {.kind = FieldKind::Link,
                .expected = "the name of a " + ReadableName(typeid(Item).name()),
                .wanted = &typeid(Item),
                .getObject = [](const void* p) -> Object* { return As<Object>(const_cast<Item*>(At<T>(p).Get())); },
                .setLink =
                    [](void* p, Mortal* mortal) {
                        Item* cast = As<Item>(mortal);
                        if (mortal && !cast) return false;
                        At<T>(p) = cast;
                        return true;
                    },
                .makeTarget = MakeTarget<Item>()};
    } else {
        return {.kind = FieldKind::Record,
                .expected = "the fields of a " + ReadableName(typeid(T).name()),
                .describe = &DescribeRecord<T>};
    }
}

}  // namespace detail

template <class T>
const FieldType& FieldTypeOf() {
    static const FieldType type = [] {
        FieldType made = detail::MakeFieldType<T>();
        if constexpr (detail::CanCopy<T>()) {
            made.assign = [](void* to, const void* from) { detail::At<T>(to) = detail::At<T>(from); };
            if constexpr (std::is_copy_constructible_v<T>) {
                made.copyOf = [](const void* from) -> std::shared_ptr<void> {
                    return std::make_shared<T>(detail::At<T>(from));
                };
            }
        }
        if constexpr (requires { TextForm<T>::IsThere(""); }) made.isThere = &TextForm<T>::IsThere;
        return made;
    }();
    return type;
}

}  // namespace dawn
