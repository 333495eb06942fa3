/*
 * Chooses one language table when a controller is built, then looks texts up there and, failing
 * that, in the default table. A text that is found goes through Fill, which puts in tokens and
 * resolves nested keys through the same Find, so a nested key can fall back by itself. The
 * settings asset must be registered as a service before a controller is built, or the constructor
 * throws.
 */
#include "framework/utilities/Localization.h"

#include <algorithm>

#include "engine/system/Device.h"
#include "framework/localization/FillIn.h"

namespace dawn::utilities {

void LocalizationSettings::Describe(Fields& fields) {
    FIELD(defaultSource, Required());
    FIELDS(overridenLanguage, languageSources, glyphTokens, globalTokens);
}

LocalizationController::LocalizationController() : settings(ServicesRegistry::Get<LocalizationSettings>()) {
    if (!settings || !settings->defaultSource)
        throw InvalidOperation("content has no languages of the older generation");
    // A listed language may still have an empty handle, hence the second test of ofDevice. Both
    // cases go on to the default table.
    const auto* ofDevice = settings->languageSources.Find(Device::Get().language);
    source = settings->overridenLanguage ? settings->overridenLanguage
             : ofDevice && *ofDevice     ? *ofDevice
                                         : settings->defaultSource;
    // The number is the token's place in the glyph table, from 0: the third token becomes
    // <sprite=2>. Reordering the table therefore changes the tags.
    int number = 0;
    if (settings->glyphTokens) {
        for (const auto& [token, sprite] : settings->glyphTokens->tokens)
            globalTokens.Set(token, Format("<sprite={0}>", number++));
    }
    for (const auto& [token, text] : settings->globalTokens) globalTokens.Set(token, text);
}

const std::string* LocalizationController::Find(const std::string& key) const {
    const std::string* text = source->entries.Find(key);
    // An entry that merely repeats its key counts as untranslated: "{c}" with the text "{c}" is
    // taken from the default table. The result is null if that has no entry either.
    return text && *text != key ? text : settings->defaultSource->entries.Find(key);
}

std::string LocalizationController::Localize(const std::string& key, const TokenList& tokens,
                                             std::string_view defaultText) const {
    if (const std::string* text = Find(key)) return Fill(*text, tokens, 0);
    // The bare key is returned unfilled, while a default text gets its tokens like one from a
    // table.
    return defaultText.empty() ? key : Fill(defaultText, tokens, 0);
}

std::string LocalizationController::Fill(std::string_view text, const TokenList& tokens, int depth) const {
    constexpr int maxDepth = 8;  // one that contains itself must end somewhere
    return FillIn(text, [&](std::string_view name) -> std::optional<std::string> {
        // A name with a brace is a nested key. It is filled with the same tokens one level deeper,
        // and at depth 8 the lookup stops.
        if (name[0] == '{') {
            const std::string* inner = depth < maxDepth ? Find(std::string(name)) : nullptr;
            return inner ? std::optional(Fill(*inner, tokens, depth + 1)) : std::nullopt;
        }
        // The caller's tokens come before the global ones, so a call can replace a global token
        // for its own text.
        const auto given = std::ranges::find(tokens, name, &Token::Key);
        if (given != tokens.end()) return given->Localize(tokens);
        const std::string* global = globalTokens.Find(std::string(name));
        return global ? std::optional(*global) : std::nullopt;
    });
}

}  // namespace dawn::utilities
