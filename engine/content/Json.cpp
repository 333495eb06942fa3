/*
 * Reads JSON text into trees of Json values, writes such trees as text, and gives checked access
 * to them. JsonReader goes through the text once with a single position, and its methods call each
 * other as the values nest; the first error ends it with FormatError and the line reached.
 * JsonWriter walks a tree the same way and appends to one string. An object keeps its values in
 * `items` and its names in `names` at the same index, so whatever adds to one must add to the
 * other.
 */
#include "engine/content/Json.h"

#include <cctype>
#include <charconv>
#include <cmath>
#include <cstdio>

#include "engine/base/Errors.h"
#include "engine/text/Text.h"

namespace dawn {

namespace {

constexpr int deepest = 500;  // levels; what comes from outside must not exhaust the stack

std::string ShortestText(double value) {
    // JSON has no way to write infinity or NaN.
    if (!std::isfinite(value)) return "null";
    char text[40];
    double size = std::fabs(value);
    // Sizes in common use are written without an exponent, the rest in whichever form is shorter,
    // such as 1e+20. A real without a fraction loses its point: 2.0 is written as 2 and read back
    // as a whole number.
    bool isPlain = size == 0 || (size >= 1e-5 && size < 1e15);
    auto end = isPlain ? std::to_chars(text, text + sizeof text, value, std::chars_format::fixed).ptr
                       : std::to_chars(text, text + sizeof text, value).ptr;
    return std::string(text, end);
}

}  // namespace

// Holds pointers into the text without owning it, so the text must outlive the reader. Made for
// one pass: the position never returns to the start.
class JsonReader {
public:
    explicit JsonReader(std::string_view text) : at(text.data()), end(text.data() + text.size()) {}

    Json ReadAll() {
        Json value = ReadValue();
        SkipSpace();
        // Space and comments may follow the value, but "1 2" is an error.
        if (at != end) RaiseExpected("nothing more");
        return value;
    }

private:
    Json ReadValue() {
        SkipSpace();
        int startLine = line;
        Json value = ReadBare();
        value.line = startLine;
        return value;
    }

    Json ReadBare() {
        // At the end of the text this falls through to an empty word, and so to the error at the
        // bottom.
        char next = at == end ? '\0' : *at;
        if (next == '"') return Json(ReadText());
        if (next == '{' || next == '[') {
            // Counted before going deeper, so the level after `deepest` raises an error instead of
            // using more stack.
            if (++depth > deepest) RaiseExpected("fewer levels");
            Json value = next == '{' ? ReadObject() : ReadList();
            --depth;
            return value;
        }
        if (next == '-' || (next >= '0' && next <= '9')) return ReadNumber();
        const char* start = at;
        std::string_view word = ReadWord();
        if (word == "true") return Json(true);
        if (word == "false") return Json(false);
        if (word == "null") return Json();
        at = start;
        RaiseExpected("a value (texts stand in quotes)");
    }

    Json ReadObject() {
        Json object = Json::Object();
        ++at;
        // Looking for the end before each member is what permits a comma after the last one, and
        // an empty object.
        while (!Take('}')) {
            std::string name = at != end && *at == '"' ? ReadText() : std::string(ReadWord());
            // An empty name is allowed in quotes. The character just passed tells the two cases
            // apart: a quote after "", something else where no name stood at all.
            if (name.empty() && at[-1] != '"') RaiseExpected("a name or '}'");
            if (!Take(':')) RaiseExpected("':' after a name");
            object.names.push_back(std::move(name));
            object.items.push_back(ReadValue());
            // Sees leaves the '}' where it is, for the loop to take.
            if (!Take(',') && !Sees('}')) RaiseExpected("',' or '}'");
        }
        return object;
    }

    Json ReadList() {
        Json list = Json::List();
        ++at;
        while (!Take(']')) {
            // A comma needs a value before it, so [1,] is a list of one and [,] an error.
            list.items.push_back(ReadValue());
            if (!Take(',') && !Sees(']')) RaiseExpected("',' or ']'");
        }
        return list;
    }

    Json ReadNumber() {
        int64_t whole = 0;
        auto [wholeEnd, wholeError] = std::from_chars(at, end, whole);
        // Tried as a whole number first, since a double can't hold every int64_t exactly. 2.5 and
        // 2E3 stop at the '.' or the 'E', which `| 32` makes lower case, and are read again as
        // reals. So is a number too large for int64_t, which loses its last digits that way.
        bool isWhole = wholeError == std::errc() && (wholeEnd == end || (*wholeEnd != '.' && (*wholeEnd | 32) != 'e'));
        if (isWhole) {
            at = wholeEnd;
            return Json(whole);
        }
        double real = 0;
        auto [realEnd, realError] = std::from_chars(at, end, real);
        if (realError != std::errc()) RaiseExpected("a number");
        at = realEnd;
        return Json(real);
    }

    // Gives an empty view and stays where it is if no word starts here.
    std::string_view ReadWord() {
        const char* start = at;
        while (at != end && (std::isalnum(static_cast<unsigned char>(*at)) || *at == '_' || *at == '$')) ++at;
        return {start, at};
    }

    std::string ReadText() {
        std::string text;
        ++at;
        while (true) {
            const char* start = at;
            while (at != end && *at != '"' && *at != '\\' && *at != '\n') ++at;
            // Copies whole stretches between escapes, so characters beyond ASCII pass through
            // unchanged.
            text.append(start, at);
            if (at == end || *at == '\n') RaiseExpected("'\"' at the end of the text");
            // Steps over the mark in either case: a quote ends the text, a backslash leads to
            // ReadEscape.
            if (*at++ == '"') return text;
            ReadEscape(text);
        }
    }

    void ReadEscape(std::string& text) {
        // Two lists in step: 'n' is at index 5 in the first, and the line break at index 5 in the
        // second.
        constexpr std::string_view marks = "\"\\/bfnrt", meanings = "\"\\/\b\f\n\r\t";
        char mark = at == end ? '\0' : *at++;
        if (size_t found = marks.find(mark); mark != '\0' && found != marks.npos) {
            text += meanings[found];
        } else if (mark == 'u') {
            uint32_t character = ReadUnit();
            bool isFirstHalf = character >= 0xD800 && character < 0xDC00;
            if (isFirstHalf && end - at >= 6 && at[0] == '\\' && at[1] == 'u') {
                at += 2;
                uint32_t second = ReadUnit();
                if (second >= 0xDC00 && second < 0xE000) {
                    character = 0x10000 + ((character - 0xD800) << 10) + (second - 0xDC00);
                } else {
                    // The second escape is no second half, so the position goes back to its
                    // backslash and it is read again as a character of its own.
                    at -= 6;
                }
            }
            // A half left alone is no character, and U+FFFD takes its place.
            bool isHalf = character >= 0xD800 && character < 0xE000;
            AppendCharacter(text, isHalf ? 0xFFFD : character);
        } else {
            RaiseExpected("one of \\\" \\\\ \\/ \\b \\f \\n \\r \\t \\uXXXX");
        }
    }

    uint32_t ReadUnit() {
        uint32_t unit = 0;
        // from_chars stops at the first character that isn't a hexadecimal digit, so fewer than
        // four digits leave its end short of `at + 4`.
        if (end - at < 4 || std::from_chars(at, at + 4, unit, 16).ptr != at + 4) RaiseExpected("four digits after \\u");
        at += 4;
        return unit;
    }

    // The only place that counts lines. That is enough, because a text in quotes can't contain a
    // line break. A comment stops before its line break, which is then counted like any other.
    void SkipSpace() {
        for (; at != end; ++at) {
            if (*at == '/' && end - at > 1 && at[1] == '/') {
                while (at != end && *at != '\n') ++at;
                if (at == end) return;
            }
            if (*at == '\n') ++line;
            else if (*at != ' ' && *at != '\t' && *at != '\r') return;
        }
    }

    bool Sees(char mark) {
        SkipSpace();
        return at != end && *at == mark;
    }
    // Passes over space even when the mark isn't there, and over the mark only when it is.
    bool Take(char mark) {
        bool sees = Sees(mark);
        if (sees) ++at;
        return sees;
    }

    [[noreturn]] void RaiseExpected(const std::string& what) const {
        throw FormatError("line " + std::to_string(line) + ": expected " + what);
    }

    const char* at;
    const char* end;
    int line = 1;
    int depth = 0;
};

class JsonWriter {
public:
    JsonWriter(std::string& out, JsonLayout layout) : out(out), layout(layout) {}

    void Write(const Json& value) {
        switch (value.GetKind()) {
            case Json::Kind::Null: out += "null"; break;
            case Json::Kind::Bool: out += value.AsBool() ? "true" : "false"; break;
            case Json::Kind::Whole: out += std::to_string(value.AsWhole()); break;
            case Json::Kind::Real: out += ShortestText(value.AsReal()); break;
            case Json::Kind::Text: WriteText(value.AsText()); break;
            case Json::Kind::List: WriteMembers(value, '[', ']'); break;
            case Json::Kind::Object: WriteMembers(value, '{', '}'); break;
        }
    }

private:
    void WriteMembers(const Json& value, char open, char close) {
        bool isObject = value.GetKind() == Json::Kind::Object;
        // Lists of plain values stay on one line.
        bool breaks = false;
        if (layout == JsonLayout::Indented) {
            // Depends on List and Object being the last of the kinds. Without members nothing
            // breaks, so an empty object stays {} on one line.
            for (const Json& item : value) breaks |= isObject || item.GetKind() >= Json::Kind::List;
        }
        out += open;
        ++depth;
        for (size_t i = 0; i < value.Count(); ++i) {
            if (i > 0) out += layout == JsonLayout::Indented && !breaks ? ", " : ",";
            if (breaks) BreakLine();
            if (isObject) {
                WriteText(value.NameAt(i));
                out += layout == JsonLayout::Indented ? ": " : ":";
            }
            Write(value[i]);
        }
        // Lowered before the last break, so that the closing mark lines up with the line that
        // opened.
        --depth;
        if (breaks) BreakLine();
        out += close;
    }

    void BreakLine() {
        out += '\n';
        out.append(2 * depth, ' ');
    }

    void WriteText(std::string_view text) {
        out += '"';
        for (size_t i = 0; i < text.size();) {
            char next = text[i];
            constexpr std::string_view escaped = "\"\\\b\f\n\r\t", marks = "\"\\bfnrt";
            bool isFormMark = next == '&' || next == '=' || static_cast<uint8_t>(next) >= 0x80;
            if (size_t found = escaped.find(next); found != escaped.npos) {
                out += '\\';
                out += marks[found];
                ++i;
            } else if (static_cast<uint8_t>(next) < 0x20 || (layout == JsonLayout::FormSafe && isFormMark)) {
                WriteEscaped(NextCharacter(text, i));
            } else {
                out += next;
                ++i;
            }
        }
        out += '"';
    }

    void WriteEscaped(uint32_t character) {
        if (character >= 0x10000) {
            WriteUnit(0xD800 + ((character - 0x10000) >> 10));
            character = 0xDC00 + ((character - 0x10000) & 0x3FF);
        }
        WriteUnit(character);
    }
    void WriteUnit(uint32_t unit) {
        char text[8];
        std::snprintf(text, sizeof text, "\\u%04x", unit & 0xFFFF);
        out += text;
    }

    std::string& out;
    JsonLayout layout;
    int depth = 0;
};

// By way of its shortest text, so that 0.1f is written as 0.1.
Json::Json(float value) : kind(Kind::Real), real(value) {
    // `real` already holds the value, and ShortestText writes it as null.
    if (!std::isfinite(value)) return;
    char shortest[40];
    auto end = std::to_chars(shortest, shortest + sizeof shortest, value).ptr;
    // Widened directly, 0.1f would be 0.10000000149011612. Reading "0.1" gives the double nearest
    // to 0.1 instead.
    std::from_chars(shortest, end, real);
}

Json Json::Parse(std::string_view text) { return JsonReader(text).ReadAll(); }

std::string Json::Write(JsonLayout layout) const {
    std::string out;
    JsonWriter(out, layout).Write(*this);
    return out;
}

void Json::RaiseExpected(const char* what) const {
    // `line` is 0 for a value that was built in code, and then there is no line to name.
    throw FormatError((line > 0 ? "line " + std::to_string(line) + ": " : "") + "expected " + what);
}

bool Json::AsBool() const {
    if (kind != Kind::Bool && kind != Kind::Null) RaiseExpected("true or false");
    // Null leaves `whole` at 0, which makes it false here and 0 as a number.
    return whole != 0;
}

int64_t Json::AsWhole() const {
    if (kind == Kind::Whole || kind == Kind::Null) return whole;
    // The cast below is only defined for what fits into int64_t. 3.0 gives 3, while 2.5 raises the
    // error.
    if (kind != Kind::Real || real != std::floor(real) || std::fabs(real) >= 0x1p63) RaiseExpected("a whole number");
    return static_cast<int64_t>(real);
}

double Json::AsReal() const {
    if (kind == Kind::Real) return real;
    if (kind != Kind::Whole && kind != Kind::Null) RaiseExpected("a number");
    // Beyond 2 to the 53rd the result may be rounded.
    return static_cast<double>(whole);
}

const std::string& Json::AsText() const {
    if (kind != Kind::Text && kind != Kind::Null) RaiseExpected("a text");
    return text;
}

Json& Json::Add(Json value) {
    if (kind != Kind::List) throw InvalidOperation("only lists take members without names");
    items.push_back(std::move(value));
    return *this;
}

const Json* Json::Find(std::string_view name) const {
    // Of two with one name the later counts.
    for (size_t i = names.size(); i-- > 0;) {
        if (names[i] == name) return &items[i];
    }
    return nullptr;
}

const Json& Json::operator[](std::string_view name) const {
    // Shared and lasting, so the reference stays good and a chain like json["a"]["b"] gives null
    // when "a" is missing.
    static const Json none{};
    const Json* found = Find(name);
    return found ? *found : none;
}

Json& Json::Add(std::string_view name, Json value) {
    if (kind != Kind::Object) throw InvalidOperation("only objects take members with names");
    names.emplace_back(name);
    items.push_back(std::move(value));
    return *this;
}

Json& Json::Set(std::string_view name, Json value) {
    const Json* found = Find(name);
    if (!found) return Add(name, std::move(value));
    // Find gives a const pointer, so its index is worked out to reach the changeable value. The
    // name keeps its position.
    items[found - items.data()] = std::move(value);
    return *this;
}

// {"a":1,"b":[1]} joined with {"b":[2],"c":3} becomes {"a":1,"b":[1,2],"c":3}. A list or object
// that grows keeps its own line and source; what is replaced or added takes those of the other
// text.
void Json::Join(const Json& other, int otherSource) {
    const bool isGrowing = kind == other.kind && (kind == Kind::List || kind == Kind::Object);
    if (!isGrowing) {
        *this = other;
        source = static_cast<uint16_t>(otherSource);
        if (kind != Kind::List && kind != Kind::Object) return;
        // The copied members are dropped and joined again one by one, because each of them, at
        // every depth, has to get `otherSource` too.
        items.clear();
        names.clear();
    }
    for (size_t i = 0; i < other.Count(); ++i) {
        const Json* same = kind == Kind::Object ? Find(other.names[i]) : nullptr;
        // A new place starts as null, so the Join below replaces it with the other's value.
        Json& place = same ? items[same - items.data()] : items.emplace_back();
        if (!same && kind == Kind::Object) names.push_back(other.names[i]);
        place.Join(other[i], otherSource);
    }
}

}  // namespace dawn
