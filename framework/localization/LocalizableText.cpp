/*
 * Turns the written form of a text, a key in braces with an optional default after it, into its
 * two parts and back, and leaves the lookup to Localization.
 */
#include "framework/localization/LocalizableText.h"

#include "engine/content/Assets.h"
#include "framework/core/TextFormatter.h"
#include "framework/localization/Localization.h"

namespace dawn {

Token Token::Formatted(const TextFormatter& formatter) const {
    // Value and formatter are copied into the function, which may outlive this token. The value is
    // read when the text is built.
    return {key, [value = value, formatter](const TokenList& tokens) { return formatter.Format(value.Read(tokens)); }};
}

std::string LocalizableText::Localize(const TokenList& tokens) const {
    return Localization::Get().Localize(key, tokens, defaultText);
}

std::string LocalizableText::Written() const { return defaultText.empty() ? key : key + " " + defaultText; }

std::string TextForm<LocalizableText>::Write(const LocalizableText& text) { return text.Written(); }

bool TextForm<LocalizableText>::Read(std::string_view written, LocalizableText& text) {
    // "{a} Kitchen" gives the key "{a}" and the default "Kitchen", without the spaces between
    // them. An empty string is accepted and clears both parts.
    const size_t end = written.find('}');
    if (!written.empty() && (written[0] != '{' || end == written.npos)) return false;
    text.key = written.substr(0, end == written.npos ? end : end + 1);
    const size_t start = written.find_first_not_of(' ', text.key.size());
    text.defaultText = start == written.npos ? "" : written.substr(start);
    return true;
}

// Without any texts, as in most tests, none is missed.
bool TextForm<LocalizableText>::IsThere(std::string_view written) {
    LocalizableText text;
    Read(written, text);
    const Localization& texts = Localization::Get();
    return text.IsEmpty() || !text.defaultText.empty() || texts.IsEmpty() || texts.Knows(text.key);
}

}  // namespace dawn
