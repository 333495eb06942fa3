#pragma once

#include "engine/graphics/Sprite.h"
#include "framework/localization/LocalizableText.h"
#include "framework/utilities/Services.h"

// Texts of the older generation, in tables that are assets. The game itself speaks by framework/localization.
namespace dawn::utilities {

// One language. Its name is what its speakers call it.
class LocalizationSourceConfig : public Asset {
public:
    OrderedMap<std::string, std::string> entries;  // by key, "{kitchen.name}"
    void Describe(Fields& fields) override { FIELDS(entries); }
};

class LocalizationSettings : public AssetService<LocalizationSettings> {
public:
    Handle<LocalizationSourceConfig> defaultSource;      // also where another one lacks a text
    Handle<LocalizationSourceConfig> overridenLanguage;  // whatever the device says
    OrderedMap<std::string, Handle<LocalizationSourceConfig>>
        languageSources;  // by the two letters of the device's language
    // For all texts. Where both have a token, the text counts.
    Handle<GlyphTokens> glyphTokens;
    OrderedMap<std::string, std::string> globalTokens;
    void Describe(Fields& fields) override;
};

// Speaks one language for its whole life. Whoever makes one lets others find it:
//
//     LocalizationController texts;
//     ServicesRegistry::Register(life, texts);
class LocalizationController {
public:
    LocalizationController();

    const std::string& CurrentLanguage() const { return source->Name(); }
    // A key that neither its table nor the default one has gives the default text, or shows itself.
    std::string Localize(const std::string& key, const TokenList& tokens = {}, std::string_view defaultText = {}) const;

private:
    const std::string* Find(const std::string& key) const;
    std::string Fill(std::string_view text, const TokenList& tokens, int depth) const;

    Handle<const LocalizationSettings> settings;
    Handle<const LocalizationSourceConfig> source;
    OrderedMap<std::string, std::string> globalTokens;
};

}  // namespace dawn::utilities
