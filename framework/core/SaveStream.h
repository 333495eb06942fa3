#pragma once

#include <bit>
#include <climits>
#include <cstdint>
#include <cstring>
#include <initializer_list>
#include <limits>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <tuple>
#include <type_traits>
#include <vector>

#include "engine/base/Enums.h"
#include "engine/base/Errors.h"
#include "engine/base/OrderedMap.h"
#include "engine/reactive/Property.h"
#include "framework/core/TypeAlias.h"

// The saved form of a class is one function, which both writes and reads it:
//
//     void RaidInstanceData::Save(SaveStream& s) {
//         s(tierIndex, templateIndex, mapRaidIndex);  // each in its own width
//         s.Byte(view, status);                       // in one byte
//         if (s.Since(2100)) s.ObjectIfExists(timer);  // older data does not have it...
//         else s(finishTime);                          // ...but this
//         s.Objects(playerArmy, enemyArmy);
//     }
//
// There are no names, lengths or marks in the data: what is read must be exactly what was written. The newest form is
// always written; Since() tells what the data at hand holds.
//
// Nothing in the data is trusted: what does not fit raises an error before memory is taken for it. So does a value
// that a closed enumeration has no name for.
namespace dawn {

class SaveStream;

// An enumeration that has a name for each value. Flags and ranges of numbers don't, and say so beside their names:
//
//     void HasUnnamedValues(DimensionName);
template <class E>
concept ClosedEnum = NamedEnum<E> && !requires(E e) { OpenNamesOf(e); } && !requires(E e) { HasUnnamedValues(e); };

// An object that is saved under its number: see TypeAlias.h. It is read into a blank one.
class IBinarySerializable {
public:
    virtual ~IBinarySerializable() = default;
    virtual void Save(SaveStream& s) = 0;
};

class SaveStream {
public:
    // Values one after the other: numbers, bools, enumerations, texts, dates, structs with a Save of their own, and
    // lists, maps, optional and reactive ones of these.
    template <class... Values>
    void operator()(Values&... values) {
        (Value(values), ...);
    }

    // Whole numbers and enumerations in one byte.
    template <class... Values>
    void Byte(Values&... values) {
        (Narrow<uint8_t>(values), ...);
    }

    // Objects, each with the number of its class in front. A shared_ptr must point to one, perhaps of a derived class.
    template <class... Values>
    void Object(Values&... values) {
        (OneObject(values), ...);
    }
    // The same for a shared_ptr that may be empty.
    template <class... Objects>
    void ObjectIfExists(std::shared_ptr<Objects>&... objects) {
        (OneObjectIfExists(objects), ...);
    }

    // A list, with its count in the width given: s.List<uint8_t>(flags). `each` saves one item.
    template <class Count = int32_t, class Item, class Each>
    void List(std::vector<Item>& items, Each each);
    template <class Count = int32_t, class Item>
    void List(std::vector<Item>& items) {
        List<Count>(items, [this](Item& item) { Value(item); });
    }
    // Reads or writes a list of objects, each with the number of its class in front.
    template <class Count = int32_t, class Item>
    void ObjectList(std::vector<Item>& items) {
        List<Count>(items, [this](Item& item) { OneObject(item); });
    }

    // A map, in its order. `each` saves one key with its value.
    template <class Count = int32_t, class Key, class Item, class Hash, class Each>
    void Map(OrderedMap<Key, Item, Hash>& map, Each each);
    template <class Count = int32_t, class Key, class Item, class Hash>
    void Map(OrderedMap<Key, Item, Hash>& map) {
        Map<Count>(map, [this](Key& key, Item& item) { (*this)(key, item); });
    }
    // A map with a mark in front that says whether there is one. Without it, it reads as empty.
    template <class Key, class Item, class Hash>
    void Dictionary(OrderedMap<Key, Item, Hash>& map) {
        if (Exists(true)) Map(map);
        else map.Clear();
    }

    // A place that holds nothing any more: zero is written, anything read.
    template <class T>
    void Unused() {
        T nothing{};
        Value(nothing);
    }

    // The described fields of an object as one JSON text, for classes without a form of their own.
    void Json(dawn::Object& object);

    // Whether the data was written by that version or a later one: 2600 is 0.26.0. Always true when writing.
    bool Since(int version) const;  // for a new field, raise `version` in CMakeLists.txt and ask for that one
    bool IsLoading() const { return loading; }

    // ---- whole streams: a header with the version of the program, then objects ----

    static std::string GetBytes(std::initializer_list<IBinarySerializable*> objects);
    // Reads the first objects and leaves the rest.
    //
    //     auto [meta, state] = SaveStream::LoadFromBytes<Entity, GameState>(bytes);
    template <class... Objects>
    static std::tuple<std::shared_ptr<Objects>...> LoadFromBytes(std::string_view bytes) {
        SaveStream s(bytes);
        s.Header();
        std::tuple<std::shared_ptr<Objects>...> objects;
        std::apply([&s](auto&... each) { s.Object(each...); }, objects);
        return objects;
    }
    // A copy that shares nothing with the object.
    template <class T>
    static std::shared_ptr<T> Clone(const T& object) {
        return std::dynamic_pointer_cast<T>(CloneObject(const_cast<T&>(object)));  // writing changes nothing
    }

    // ---- bytes without that header, written by a program of the version given ----

    //     SaveStream::Write(2603, [&](SaveStream& s) { s(count, name); });
    template <class Body>
    static std::string Write(int version, Body body) {
        SaveStream s(version);
        body(s);
        s.written.resize(s.at);
        return std::move(s.written);
    }
    template <class Body>
    static void Read(std::string_view data, int version, Body body) {
        SaveStream s(data);
        s.version = version;
        body(s);
    }

private:
    explicit SaveStream(int version) : version(version) {}
    explicit SaveStream(std::string_view data) : loading(true), data(data) {}
    void Header();
    static std::shared_ptr<dawn::Object> CloneObject(IBinarySerializable& object);

    // ---- bytes ----

    template <class T>
    void Raw(T& value) {
        static_assert(std::endian::native == std::endian::little);
        if (loading) std::memcpy(&value, Take(sizeof(T)), sizeof(T));
        else std::memcpy(Room(sizeof(T)), &value, sizeof(T));
    }
    const char* Take(size_t size) {
        if (size > data.size() - at) RaiseEndOfData();
        return data.data() + std::exchange(at, at + size);
    }
    char* Room(size_t size) {
        if (size > written.size() - at) written.resize(std::max(written.size() * 2, at + size + 64));
        return written.data() + std::exchange(at, at + size);
    }
    [[noreturn]] static void RaiseEndOfData();

    // ---- values ----

    template <class T>
    void Value(T& value) {
        if constexpr (std::is_same_v<T, bool>) {
            Narrow<uint8_t>(value);
        } else if constexpr (std::is_arithmetic_v<T> || std::is_enum_v<T>) {
            Raw(value);
            CheckNamed(value);
        } else if constexpr (requires { value.Save(*this); }) {
            value.Save(*this);
        } else if constexpr (requires { T(value.Ticks()); }) {  // DateTime, TimeSpan
            int64_t ticks = value.Ticks();
            Raw(ticks);
            if (loading) value = T(ticks);
        } else {
            Composed(value);
        }
    }
    template <class T>
    void Composed(Property<T>& property) {
        Reactive(property, [this](T& value) { Value(value); });
    }
    template <class T>
    void Composed(std::optional<T>& optional) {
        if (!Exists(optional.has_value())) return optional.reset();
        if (loading) optional = Blank<T>();
        Value(*optional);
    }
    template <class T>
    void Composed(std::vector<T>& items) {
        List(items);
    }
    template <class Key, class Item, class Hash>
    void Composed(OrderedMap<Key, Item, Hash>& map) {
        Map(map);
    }
    void Composed(std::string& text);
    template <class T>
    void Composed(std::shared_ptr<T>& object) = delete;  // say whether it must exist: Object or ObjectIfExists

    template <class Stored, class T>
    void Narrow(T& value) {
        auto stored = static_cast<Stored>(value);
        Raw(stored);
        if (loading) value = std::is_same_v<T, bool> ? static_cast<T>(stored != 0) : static_cast<T>(stored);
        CheckNamed(value);
    }
    template <class Stored, class T>
    void Narrow(Property<T>& property) {
        Reactive(property, [this](T& value) { Narrow<Stored>(value); });
    }
    template <class T, class Each>
    void Reactive(Property<T>& property, Each each) {
        T value = loading ? Blank<T>() : property.Get();
        each(value);
        if (loading) property = std::move(value);
    }

    template <class T>
    void CheckNamed(T value) const {
        if constexpr (ClosedEnum<T>) CheckNamed(EnumNamesOf(value), static_cast<int64_t>(value), typeid(T));
    }
    void CheckNamed(std::span<const EnumName> names, int64_t value, const std::type_info& type) const;

    bool Exists(bool exists) {
        Value(exists);
        return exists;
    }
    template <class T>
    static T Blank() {
        if constexpr (std::is_constructible_v<T, dawn::Blank>) return T(dawn::Blank{});
        else return T{};
    }
    // Raises an error for a count that the width does not hold, or that the data left cannot hold.
    int CheckedCount(int64_t count, int64_t most) const;
    template <class Count>
    int SaveCount(size_t size) {
        constexpr int64_t most = std::numeric_limits<Count>::max();
        Count count = static_cast<Count>(loading ? 0 : CheckedCount(static_cast<int64_t>(size), most));
        Raw(count);
        return CheckedCount(count, most);
    }

    // ---- objects ----

    void WriteObject(IBinarySerializable* object);
    // The class of the next object, which must be known.
    const Type& ReadType(const std::type_info& wanted);
    [[noreturn]] static void RaiseOtherType(const Type& type, const std::type_info& wanted);

    template <class T>
    void OneObject(T& value) {
        if (loading) {
            const Type& type = ReadType(typeid(T));
            if (type.info != typeid(T)) RaiseOtherType(type, typeid(T));
        } else {
            TypeAlias alias = TypeAliasOf<T>();
            Raw(alias);
        }
        Value(value);
    }
    template <class T>
    void OneObject(Property<T>& property) {
        Reactive(property, [this](T& value) { OneObject(value); });
    }
    template <class T>
    void OneObject(std::shared_ptr<T>& object) {
        if (!loading) return WriteObject(As<IBinarySerializable>(object.get()));
        const Type& type = ReadType(typeid(T));
        object = std::dynamic_pointer_cast<T>(type.makeBlank());
        auto* saved = As<IBinarySerializable>(object.get());
        if (!saved) RaiseOtherType(type, typeid(T));
        saved->Save(*this);
    }
    template <class T>
    void OneObjectIfExists(std::shared_ptr<T>& object) {
        if (Exists(object != nullptr)) OneObject(object);
        else object = nullptr;
    }

    bool loading = false;
    int version = INT_MAX;
    TypeAlias lastRead{};  // none yet: it was the beginning
    std::string_view data;
    std::string written;  // what lies after `at` is room to write
    size_t at = 0;
};

template <class Count, class Item, class Each>
void SaveStream::List(std::vector<Item>& items, Each each) {
    const int count = SaveCount<Count>(items.size());
    if (loading) items.clear();
    for (int i = 0; i < count; ++i) {
        if (loading) {
            Item item = Blank<Item>();
            each(item);
            items.push_back(std::move(item));
        } else if constexpr (std::is_same_v<Item, bool>) {
            bool item = items[i];
            each(item);
        } else {
            each(items[i]);
        }
    }
}

template <class Count, class Key, class Item, class Hash, class Each>
void SaveStream::Map(OrderedMap<Key, Item, Hash>& map, Each each) {
    const int count = SaveCount<Count>(map.Count());
    if (!loading) {
        for (auto& [key, item] : map) each(const_cast<Key&>(key), item);
        return;
    }
    map.Clear();
    for (int i = 0; i < count; ++i) {
        Key key{};
        Item item = Blank<Item>();
        each(key, item);
        map.Set(key, std::move(item));
    }
}

}  // namespace dawn
