#pragma once

#include <string>
#include <string_view>
#include <type_traits>
#include <vector>

#include "engine/base/Callback.h"
#include "engine/base/Fields.h"
#include "engine/text/Format.h"

// Every text that players read:
//
//     LocalizableText name, goal;                  // in content: name: "{kitchen.name}", goal: "{kitchen.goal}"
//     name.Localize()                              // "Kitchen"
//     goal.Localize({Tokens::Amount(5), Tokens::Level(2)})
//
// What a key says stands in content/texts, once for each language: see docs/content.md.
namespace dawn {

struct TextFormatter;
class Token;
using TokenList = std::vector<Token>;

// What stands in place of a token: whatever Format takes, or a function that says it when the text is built. Such a
// function may ask for the other tokens of that text.
class TokenValue {
public:
    template <class T>
    TokenValue(T value) : read(Reader(std::move(value))) {}
    std::string Read(const TokenList& tokens) const { return read(tokens); }

private:
    using ReadValue = Callback<std::string(const TokenList&)>;
    template <class T>
    static ReadValue Reader(T value) {
        if constexpr (std::is_invocable_v<T&, const TokenList&>) {
            return [value = std::move(value)](const TokenList& tokens) mutable { return ToText(value(tokens)); };
        } else if constexpr (std::is_invocable_v<T&>) {
            return [value = std::move(value)](const TokenList&) mutable { return ToText(value()); };
        } else if constexpr (std::is_convertible_v<T, std::string_view>) {
            return [text = std::string(value)](const TokenList&) { return text; };
        } else {
            return [value = std::move(value)](const TokenList&) { return ToText(value); };
        }
    }

    ReadValue read;
};

// A placeholder with its value: "[amount]". Tokens.h has those that texts of all features use.
class Token {
public:
    Token(std::string key, TokenValue value) : key(std::move(key)), value(std::move(value)) {}

    const std::string& Key() const { return key; }
    std::string Localize(const TokenList& tokens = {}) const { return value.Read(tokens); }
    // This token with marks around its value.
    Token Formatted(const TextFormatter& formatter) const;

private:
    std::string key;
    TokenValue value;
};

struct LocalizableText {
    std::string key;
    // What it says as long as its key has no text: "{kitchen.name} Kitchen" in content.
    std::string defaultText;

    std::string Localize(const TokenList& tokens = {}) const;
    std::string ToString() const { return Localize(); }
    bool IsEmpty() const { return key.empty(); }
    // The text as content has it, for labels that follow the language.
    std::string Written() const;
    bool operator==(const LocalizableText&) const = default;
};

template <>
struct TextForm<LocalizableText> {
    static constexpr bool exists = true;
    static constexpr const char* expected = "the key of a text, such as \"{kitchen.name}\"";
    static std::string Write(const LocalizableText& text);
    static bool Read(std::string_view written, LocalizableText& text);
    static bool IsThere(std::string_view written);
};

}  // namespace dawn
