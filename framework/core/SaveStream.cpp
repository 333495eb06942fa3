/*
 * Holds the parts of the stream that need no templates: checks, texts, class numbers and whole
 * streams. The same functions write and read, switched by `loading`, and both directions move `at`
 * forward, so the order of calls is the format. GetBytes() writes a header and then each object
 * behind the number of its class. ReadType() turns such a number back into the class from which a
 * blank object is made. Data that does not fit ends in an exception.
 */
#include "framework/core/SaveStream.h"

#include <algorithm>

#include "engine/content/FieldsJson.h"
#include "framework/core/ServicesRegistry.h"
#include "framework/core/TypeAlias.h"
#include "framework/core/VersionsController.h"

namespace dawn {

void SaveStream::RaiseEndOfData() { throw EndOfData("the saved data ends too early"); }

bool SaveStream::Since(int needed) const {
    if (loading) return version >= needed;
    // The data would say that it lacks what is written now.
    if (version < needed) {
        throw SerializationError("fields of version " + std::to_string(needed) + " cannot be saved by version " +
                                 std::to_string(version));
    }
    return true;
}

int SaveStream::CheckedCount(int64_t count, int64_t most) const {
    if (count < 0 || count > most) throw SerializationError("a list of " + std::to_string(count) + " cannot be saved");
    // Counts on at least one byte for each item, so a list of 3 with 2 bytes left is refused
    // before anything is read into it.
    if (loading && static_cast<size_t>(count) > data.size() - at) RaiseEndOfData();
    return static_cast<int>(count);
}

void SaveStream::CheckNamed(std::span<const EnumName> names, int64_t value, const std::type_info& type) const {
    if (!loading || std::ranges::find(names, value, &EnumName::value) != names.end()) return;
    throw SerializationError(std::to_string(value) + " is no " + Types::NameFor(type));
}

// The length stands in front, seven bits a byte, the lowest first.
void SaveStream::Composed(std::string& text) {
    if (!loading) {
        size_t length = text.size();
        // Bit 128 says that another byte follows. A length of 300 becomes 172 (its low seven bits,
        // 44, plus 128) and then 2.
        for (; length > 127; length >>= 7) *Room(1) = static_cast<char>(length | 128);
        *Room(1) = static_cast<char>(length);
        std::memcpy(Room(text.size()), text.data(), text.size());
        return;
    }
    uint64_t length = 0;
    for (int shift = 0;; shift += 7) {
        const auto byte = static_cast<uint8_t>(*Take(1));
        length |= static_cast<uint64_t>(byte & 127) << shift;
        if (byte < 128) break;
        // The fifth byte, at shift 28, must be the last one. Without this limit, bad data could
        // push the shift past the width of `length`.
        if (shift == 28) throw SerializationError("a text with a length of more than five bytes");
    }
    // Take() raises if fewer bytes are left than the length claims, so no text of that size is
    // allocated first.
    text.assign(Take(length), length);
}

void SaveStream::Json(dawn::Object& object) {
    std::string text = loading ? std::string() : ToJson(object).Write();
    Composed(text);
    if (loading) FromJson(dawn::Json::Parse(text), object);
}

// ---- objects ----

void SaveStream::WriteObject(IBinarySerializable* object) {
    if (!object) throw SerializationError("an object that must be saved does not exist");
    // Asks for the class of the object itself, not of the pointer, so a derived object is saved
    // under its own number. The null check has to come before this, since typeid would throw on a
    // null pointer.
    TypeAlias alias = TypeAliasOf(typeid(*object));
    if (alias == TypeAlias::None) {
        throw SerializationError(Types::NameFor(typeid(*object)) +
                                 " has no number for saves; it gets one where it is registered");
    }
    Raw(alias);
    object->Save(*this);
}

const Type& SaveStream::ReadType(const std::type_info& wanted) {
    TypeAlias alias{};
    Raw(alias);
    if (const Type* type = TypeOf(alias)) {
        // Set only once the number is known, so the error below can name the last object that was
        // recognised.
        lastRead = alias;
        return *type;
    }
    // Names the object that was read last: it is where more or less was read than had been written.
    throw SerializationError(NameOf(lastRead == TypeAlias::None ? TypeAlias::SerializationContext : lastRead) +
                             " was read otherwise than it was saved, or there is no number for saves of " +
                             (wanted == typeid(dawn::Object) ? "what follows it" : Types::NameFor(wanted)));
}

void SaveStream::RaiseOtherType(const Type& type, const std::type_info& wanted) {
    throw InvalidCast(type.name + " is not a " + Types::NameFor(wanted));
}

// ---- whole streams ----

// The first record of every stream. The program that wrote it is all that it tells.
void SaveStream::Header() {
    // Set beforehand for writing; when loading, Raw() replaces it, and the check below tests what
    // was read.
    TypeAlias alias = TypeAlias::SerializationContext;
    Raw(alias);
    if (alias != TypeAlias::SerializationContext) throw InvalidCast("the data does not begin with its version");
    Unused<int32_t>();
    // Until this is read, a loading stream has INT_MAX as its version, so Since() gives useful
    // answers only after the header.
    Raw(version);
}

std::string SaveStream::GetBytes(std::initializer_list<IBinarySerializable*> objects) {
    auto* versions = ServicesRegistry::Get<VersionsController>();
    if (!versions) throw InvalidOperation("the version of the program is not known yet");
    // No count of the objects is stored: the reader must ask for them in the same order.
    return Write(versions->Version(), [&](SaveStream& s) {
        s.Header();
        for (IBinarySerializable* object : objects) s.WriteObject(object);
    });
}

std::shared_ptr<Object> SaveStream::CloneObject(IBinarySerializable& object) {
    // Both sides use INT_MAX, so each Since() is true in both directions and all of the newest
    // form is copied. Without a header, no VersionsController is needed.
    const std::string bytes = Write(INT_MAX, [&](SaveStream& s) { s.WriteObject(&object); });
    std::shared_ptr<dawn::Object> clone;
    Read(bytes, INT_MAX, [&](SaveStream& s) { s.Object(clone); });
    return clone;
}

}  // namespace dawn
