#pragma once

#include <map>
#include <string>
#include <unordered_map>

#include "engine/content/Asset.h"
#include "engine/reactive/Property.h"
#include "framework/localization/LocalizableText.h"

namespace dawn {

class Types;
struct Translations;

// Which languages there are. The game runs without this asset too: in English and Russian.
class LocalizationSettings : public Asset {
public:
    // The languages' own names, by their two letters. The first one also serves where another lacks a text.
    OrderedMap<std::string, std::string> languages{{"en", "English"}, {"ru", "Русский"}};
    // What to speak on devices whose language is none of those.
    OrderedMap<std::string, std::string> insteadOf;
    // The language to speak whatever player and device say; "" for none.
    std::string overridenLanguage;

    void Describe(Fields& fields) override;
};

// The game's texts in all languages, and the one that it speaks.
//
//     Localization::Get().SetLanguage("ru");
//     Localization::Get().Language().Subscribe(showing, [this] { ShowTexts(); });
class Localization {
public:
    static Localization& Get();  // of the running game

    Localization();
    ~Localization();

    // Reads all texts below the folder and chooses the language: the player's, or else the device's.
    void Initialize(const std::string& folder);
    // Adds the text of one file. Tests write theirs here.
    void AddText(const std::string& file, const std::string& text);

    const OrderedMap<std::string, std::string>& Languages() const { return settings->languages; }
    const Property<std::string>& Language() const { return language; }
    // Sets the player's choice, which later starts keep.
    void SetLanguage(const std::string& chosen);

    // Gives what a LocalizableText says. A key that has no text gives the default, or shows itself.
    std::string Localize(const std::string& key, const TokenList& tokens = {},
                         std::string_view defaultText = {}) const {
        return Localize(key, tokens, defaultText, 0);
    }
    bool Knows(const std::string& key) const { return Find(key, language) != nullptr; }
    bool IsEmpty() const { return tables.empty(); }

    // Adds a token for all texts. Where a text is given another one of its key, that one counts.
    void RegisterToken(Token token);

private:
    using Table = std::unordered_map<std::string, std::string>;

    void TellWhatIsMissing(const std::string& file, const std::vector<Translations>& all);
    void ReportUnknownKeys() const;
    std::string DetectLanguage() const;
    void Speak(const std::string& spoken);
    // The text in that language, or else in the first one.
    const std::string* Find(const std::string& key, const std::string& spoken) const;
    std::string Localize(const std::string& key, const TokenList& tokens, std::string_view defaultText,
                         int depth) const;
    std::string Fill(std::string_view text, const TokenList& tokens, int depth) const;
    const Token* FindToken(std::string_view key, const TokenList& tokens) const;

    const LocalizationSettings* settings;
    std::unordered_map<std::string, Table> tables;  // by language
    std::map<std::string, int> untranslated;        // how many texts a new language lacks
    TokenList globalTokens;
    Property<std::string> language;
};

void RegisterLocalization(Types& types);

}  // namespace dawn
