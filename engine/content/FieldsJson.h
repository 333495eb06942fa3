#pragma once

#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "engine/base/Fields.h"
#include "engine/content/Json.h"

// The JSON form of what a class describes, for saves, servers and content alike:
//
//     struct HelpInfo {
//         void Describe(Fields& fields) { FIELDS(module, level); }
//         std::string module;
//         int level = 0;
//     };
//     ToJson(info).Write();                                  // {"module":"Kitchen","level":2}
//     HelpInfo info = FromJson<HelpInfo>(Json::Parse(text));
//
// Enumerations are numbers, assets their names; an object whose class is chosen carries its name under "class".
namespace dawn {

struct Type;

Json ToJson(const FieldType& type, const void* value);
template <class T>
Json ToJson(const T& value) {
    return ToJson(FieldTypeOf<T>(), &value);
}

// Reads the fields into `value`. Names that no field has are ignored; fields that are absent or null keep their value.
// Raises FormatError, which names the field and what was expected.
template <class T>
void FromJson(const Json& json, T& value);
template <class T>
T FromJson(const Json& json) {
    T value{};
    FromJson(json, value);
    return value;
}

// A field may also hold JSON as it stands, for a class that reads it later in its own way.
template <>
struct TextForm<Json> {
    static constexpr bool exists = true;
    static constexpr const char* expected = "JSON";
    static std::string Write(const Json& json) { return json.Write(); }
    static bool Read(std::string_view text, Json& json);
};

// How FromJson reads. Whoever reads for people derives from it and tells them more.
class FieldsReader {
public:
    virtual ~FieldsReader() = default;

    // Gives false for a value that can't be used: it could not be read, or is an object that lacks what it needs.
    // Lists and maps go on without such a member.
    virtual bool Read(const Json& json, const FieldType& type, void* value);
    template <class T>
    bool Read(const Json& json, T& value) {
        return Read(json, FieldTypeOf<T>(), &value);
    }

protected:
    // The field being read: "steps[2].seconds".
    std::string Place() const;

    // Is told of a value that can't be read. If it returns, the field keeps its value and reading goes on.
    virtual void OnUnreadable(const Json& json, const std::string& expected);
    virtual void OnUnknownName(const Json& json) {}
    // Is told when the values of `object` can be read and make no sense together.
    virtual void OnMistake(const Json& object, std::string_view expected) {}
    // Reads one field of `object`; `given` is none where it is left out. False when the object can't do without it.
    virtual bool ReadField(const Field& field, const Json* given, const Json& object);
    virtual std::shared_ptr<Object> Make(const Type& type);
    // Finds what a link leads to; none where there is nothing of that name.
    virtual Mortal* FindLinked(const Json& name, const FieldType& type);

private:
    // A part of Place() while it lives.
    struct Step;

    class EachOf;

    bool Refuse(const Json& json, const std::string& expected);
    bool ReadFields(const Json& json, const FieldType& type, void* value, std::string_view alsoKnown = {});
    bool ReadWhole(const Json& json, const FieldType& type, void* value);
    bool ReadReal(const Json& json, const FieldType& type, void* value);
    bool ReadEnum(const Json& json, const FieldType& type, void* value);
    bool ReadList(const Json& json, const FieldType& type, void* value);
    bool ReadMap(const Json& json, const FieldType& type, void* value);
    bool ReadObject(const Json& json, const FieldType& type, void* value);

    const Step* innermost = nullptr;
};

template <class T>
void FromJson(const Json& json, T& value) {
    FieldsReader().Read(json, value);
}

}  // namespace dawn
