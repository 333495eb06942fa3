/*
 * Ties the class numbers of older records to the shared table of types, and writes and reads
 * objects with that number in front. Saving goes from the object's type to its number and then to
 * its own Save; loading reads the number, makes a new object from it and has the same Save fill
 * it. The file functions put a header of context and version before one such object.
 */
#include "framework/legacy/ClassID.h"

#include "engine/base/Types.h"
#include "engine/system/Files.h"
#include "framework/core/SaveStream.h"
#include "framework/core/VersionsController.h"

namespace dawn::utilities {

namespace {

constexpr ClassID First = ClassID::SerializationContext, Last = ClassID::QuillonInAppReviewStatus;

// Their lower halves are the numbers just below 65,000, which no TypeAlias has.
ClassID ClassIDOf(const Object& object) {
    const Type* type = Types::Get().Of(object);
    // The table keeps 16 bits: Entity's -899 is stored as 64637, and the cast to int16_t brings
    // -899 back. A type without an entry gives 0, which lies above Last and is refused below.
    auto id = static_cast<ClassID>(type ? static_cast<int16_t>(type->alias) : 0);
    if (id < First || id > Last) {
        throw SerializationError("Couldn't find ClassID for Type " + Types::NameFor(typeid(object)) +
                                 "! Make sure to add a ClassIDAttribute to the type!");
    }
    return id;
}

}  // namespace

std::shared_ptr<Object> Make(ClassID id) {
    // The range is checked on the full number, since the cast drops the upper half: 64637 read
    // from a file would otherwise pass for Entity.
    const Type* type = id < First || id > Last ? nullptr : Types::Get().Find(static_cast<uint16_t>(id));
    if (!type) {
        throw SerializationError("Couldn't find Type by ClassID " + NameOf(id) +
                                 "! Make sure to add a ClassIDAttribute to the type!");
    }
    return type->make();
}

void SaveObject(SaveStream& s, std::shared_ptr<Object>& object) {
    if (!s.IsLoading() && !object) throw SerializationError("an object that must be saved does not exist");
    ClassID id = s.IsLoading() ? ClassID{} : ClassIDOf(*object);
    s(id);
    if (s.IsLoading()) object = Make(id);
    auto* saved = As<IBinarySerializable>(object.get());
    if (!saved) throw SerializationError(NameOf(id) + " has no saved form");
    saved->Save(s);
}

// The version of the program that wrote it stands in front.
bool SerializeToFile(const std::string& path, std::shared_ptr<Object> object) {
    int version = VersionsController().Version();
    return ReplaceFile(path, SaveStream::Write(version, [&](SaveStream& s) {
                           ClassID context = ClassID::SerializationContext;
                           s(context, version);
                           SaveObject(s, object);
                       }));
}

std::shared_ptr<Object> DeserializeFromFile(const std::string& path) {
    const auto bytes = ReadFile(path);
    if (!bytes) return nullptr;
    ClassID context{};
    int version = 0;
    // The header is read first, as the object must be read with the version that wrote it. Its two
    // numbers of four bytes are the 8 skipped below.
    SaveStream::Read(*bytes, 0, [&](SaveStream& s) { s(context, version); });
    if (context != ClassID::SerializationContext) throw SerializationError(path + " does not begin with its version");
    std::shared_ptr<Object> object;
    SaveStream::Read(std::string_view(*bytes).substr(8), version, [&](SaveStream& s) { SaveObject(s, object); });
    return object;
}

}  // namespace dawn::utilities
