#pragma once

#include <concepts>
#include <cstdint>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

namespace dawn {

enum class JsonLayout {
    Compact,
    Indented,
    // Compact, with `&`, `=` and everything beyond ASCII as \uXXXX, for texts that travel inside a form.
    FormSafe,
};

// A JSON value. Objects keep their keys in order, and whole numbers are exact.
//
//     Json hero = Json::Object();
//     hero.Set("name", "Anna").Set("level", 5);
//     hero.Write();                            // {"name":"Anna","level":5}
//     Json::Parse(text)["level"].AsWhole();    // 5
//
// To read or write the fields of a class, use FieldsJson.h instead.
class Json {
public:
    enum class Kind : uint8_t { Null, Bool, Whole, Real, Text, List, Object };

    Json() = default;
    Json(std::nullptr_t) {}
    template <std::integral T>
    Json(T value) : kind(std::same_as<T, bool> ? Kind::Bool : Kind::Whole), whole(static_cast<int64_t>(value)) {}
    Json(float value);
    Json(double value) : kind(Kind::Real), real(value) {}
    Json(std::string value) : kind(Kind::Text), text(std::move(value)) {}
    Json(std::string_view value) : Json(std::string(value)) {}
    Json(const char* value) : Json(std::string(value)) {}
    static Json List() { return Json(Kind::List); }
    static Json Object() { return Json(Kind::Object); }

    // Also takes what people like to write: `//` comments, names without quotes, a comma after the last member.
    // Raises FormatError, which names the line and what was expected.
    static Json Parse(std::string_view text);
    std::string Write(JsonLayout layout = JsonLayout::Compact) const;

    Kind GetKind() const { return kind; }
    bool IsNull() const { return kind == Kind::Null; }
    // Where it stood in the text it was read from, from 1.
    int Line() const { return line; }
    // Which text that was, when several were put together: 0 for the first.
    int Source() const { return source; }

    // Null gives false, 0 or "". Another kind raises FormatError.
    bool AsBool() const;
    int64_t AsWhole() const;
    double AsReal() const;
    const std::string& AsText() const;

    // The members of a list, or the values of an object.
    size_t Count() const { return items.size(); }
    const Json& operator[](size_t index) const { return items[index]; }
    auto begin() const { return items.begin(); }
    auto end() const { return items.end(); }
    Json& Add(Json value);

    const std::string& NameAt(size_t index) const { return names[index]; }
    const Json* Find(std::string_view name) const;
    // Gives null where there is no such name.
    const Json& operator[](std::string_view name) const;
    // Adds a value without looking whether the name is there already.
    Json& Add(std::string_view name, Json value);
    // Replaces a value in its place, and adds a new one at the end.
    Json& Set(std::string_view name, Json value);

    // Joins what another text says of the same thing to this: lists and objects grow, all else is replaced.
    void Join(const Json& other, int otherSource);

private:
    friend class JsonReader;
    explicit Json(Kind kind) : kind(kind) {}
    [[noreturn]] void RaiseExpected(const char* what) const;

    Kind kind = Kind::Null;
    uint16_t source = 0;
    int line = 0;
    union {
        int64_t whole = 0;
        double real;
    };
    std::string text;
    std::vector<Json> items;
    std::vector<std::string> names;  // of an object's items
};

}  // namespace dawn
