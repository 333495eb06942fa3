/*
 * Keeps the texts in one table per language and builds from them what players read. Initialize
 * takes the settings, reads the files, checks the keys that texts name and then chooses the
 * language. Localize and Fill call each other through FillIn: names in braces are looked up as
 * further texts, names in square brackets among the tokens. Changing the language also renews the
 * unit words and the texts shown by key.
 */
#include "framework/localization/Localization.h"

#include <algorithm>
#include <set>

#include "engine/base/Log.h"
#include "engine/base/Types.h"
#include "engine/content/Assets.h"
#include "engine/frame/Frame.h"
#include "engine/graphics/KeyedTexts.h"
#include "engine/graphics/Sprite.h"
#include "engine/system/Device.h"
#include "engine/system/Files.h"
#include "engine/system/Hash.h"
#include "framework/localization/FillIn.h"
#include "framework/localization/TextsFile.h"
#include "framework/localization/UnitWords.h"

namespace dawn {

// Texts inside texts. One that contains itself must end somewhere.
constexpr int MaxDepth = 8;

void LocalizationSettings::Describe(Fields& fields) {
    // At least one, because the constructor, Find and DetectLanguage fall back on the first
    // language without checking that there is one.
    FIELD(languages, AtLeast(1));
    FIELDS(insteadOf, overridenLanguage);
}

void RegisterLocalization(Types& types) { types.Add<LocalizationSettings>(); }

Localization& Localization::Get() { return Frame::Get().Own<Localization>(); }

Localization::Localization() {
    // Static, since settings keeps pointing to it when content has no asset of its own.
    static const LocalizationSettings usual;
    settings = &usual;
    language = settings->languages.At(0).first;
}

// The unit words live outside this object, so those of its language are taken back here.
Localization::~Localization() { UnitWords::SetCurrent({}); }

void Localization::Initialize(const std::string& folder) {
    // Comes before the files, because AddText checks their languages against these settings.
    if (auto* found = Assets::Get().FindUnique<LocalizationSettings>()) settings = found;
    for (const std::string& file : ListFiles(folder, ".txt")) AddText(file, ReadFile(file).value_or(""));
    // Waits until all files are read, as a text may name a key from a later file.
    ReportUnknownKeys();
    // The exchange empties the counts, so another call doesn't report them again. A file without
    // any keys adds a count of 0, which isn't worth a warning.
    for (const auto& [name, missing] : std::exchange(untranslated, {})) {
        if (missing > 0) LogWarning(Format("{0:N0} texts are missing in {1}", missing, name));
    }

    if (auto* glyphs = Assets::Get().FindUnique<GlyphTokens>()) {
        int number = 0;
        // The number is the token's place in the asset, starting with "<sprite=0>", so reordering
        // the entries changes which number a token gets.
        for (const auto& [token, sprite] : glyphs->tokens) RegisterToken({token, Format("<sprite={0}>", number++)});
    }
    Speak(DetectLanguage());
}

// ---- reading ----

namespace {

// The tokens or the keys that it names: "[amount]", "{kitchen}".
std::set<std::string> NamesIn(std::string_view text, const char (&brackets)[3]) {
    // As a set, so translations may order or repeat their tokens differently. The search goes on
    // right after each opening bracket: "[a [b]" gives both "[a [b]" and "[b]".
    std::set<std::string> names;
    for (size_t open = 0; (open = text.find(brackets[0], open)) != text.npos; ++open) {
        const size_t close = text.find(brackets[1], open);
        if (close != text.npos) names.emplace(text.substr(open, close - open + 1));
    }
    return names;
}

}  // namespace

void Localization::AddText(const std::string& file, const std::string& text) {
    auto reportLine = [&](int line, const std::string& problem) {
        Assets::Get().Report(Format("{0}: line {1}: {2}", file, line, problem));
    };
    auto onUnreadable = [&](int line) {
        reportLine(line, "expected a key such as {kitchen.name}, or a language with its text, such as \"en: Kitchen\"");
    };
    const std::vector<Translations> all = ReadTexts(text, onUnreadable);
    for (const Translations& translations : all) {
        auto report = [&](const std::string& problem) {
            reportLine(translations.line, translations.key + " " + problem);
        };
        // A key that comes twice is reported, and its later text then replaces the earlier one.
        if (Knows(translations.key)) report("is there already");
        for (const auto& [spoken, said] : translations.texts) {
            if (!Languages().Contains(spoken)) report(Format("is in {0}, which the game doesn't speak", spoken));
            // The language that stands first under the key in the file sets the tokens for the
            // others.
            const std::string& first = translations.texts.At(0).second;
            if (NamesIn(said, "[]") != NamesIn(first, "[]")) report("has other tokens in " + spoken);
            // Not translated yet: another language helps out.
            if (!said.empty() && said != translations.key) tables[spoken][translations.key] = said;
        }
    }
    TellWhatIsMissing(file, all);
}

// A language that a file doesn't have at all is new: its texts are only counted.
void Localization::TellWhatIsMissing(const std::string& file, const std::vector<Translations>& all) {
    // Of ten keys in a file, three without Russian give three reports, each with its line. If all
    // ten lack it, ten is added to that language's count instead. An empty text counts as lacking.
    for (const auto& [spoken, name] : Languages()) {
        const auto lacks = [&spoken](const Translations& one) { return one.texts.GetOr(spoken, "").empty(); };
        const auto missing = std::ranges::count_if(all, lacks);
        if (missing == std::ssize(all)) {
            untranslated[name] += static_cast<int>(missing);
            continue;
        }
        for (const Translations& one : all) {
            if (lacks(one))
                Assets::Get().Report(Format("{0}: line {1}: {2} has no text in {3}", file, one.line, one.key, name));
        }
    }
}

void Localization::ReportUnknownKeys() const {
    for (const auto& [spoken, table] : tables) {
        for (const auto& [key, text] : table) {
            for (const std::string& inner : NamesIn(text, "{}")) {
                if (!Knows(inner)) Assets::Get().Report(Format("{0} names {1}, which has no text", key, inner));
            }
        }
    }
}

// ---- the language ----

std::string Localization::DetectLanguage() const {
    if (Languages().Contains(settings->overridenLanguage)) return settings->overridenLanguage;
    // Settings hold a hash, not the name, so the language is found by hashing each one. A saved
    // language that the game no longer has matches none, and the device decides.
    const int chosen = Device::Get().settings.Get("Language", 0);
    for (const auto& [spoken, name] : Languages()) {
        if (NameHash(spoken) == chosen) return spoken;
    }
    const std::string& device = Device::Get().language;
    // A device language without a substitute stands for itself. With "uk" mapped to "ru", a "uk"
    // device gets "ru", while an unmapped "fr" that isn't spoken ends with the first language.
    const std::string nearest = settings->insteadOf.GetOr(device, device);
    return Languages().Contains(nearest) ? nearest : Languages().At(0).first;
}

void Localization::SetLanguage(const std::string& chosen) {
    // Thrown before anything is saved, so a wrong name leaves the player's earlier choice in
    // place.
    if (!Languages().Contains(chosen)) throw ArgumentOutOfRange("chosen", "the game doesn't speak " + chosen);
    Device::Get().settings.Set("Language", NameHash(chosen));
    Speak(chosen);
}

void Localization::Speak(const std::string& spoken) {
    UnitWords words;
    EachField translate([&](const Field& word) {
        // A field named "hour" takes the text of "{words.hour}"; without one it keeps its built-in
        // word. The language is passed along because the member still holds the old one.
        const std::string* text = Find(Format("{{words.{0}}}", word.name), spoken);
        if (text) word.type.setText(word.value, *text);
    });
    words.Describe(translate);
    UnitWords::SetCurrent(words);
    // Subscribers hear of the change here, so the unit words must already be the new ones. The
    // keyed texts follow, since Localize reads this member.
    language = spoken;
    KeyedTexts::Get().Use([](const std::string& written) {
        LocalizableText text;
        return TextForm<LocalizableText>::Read(written, text) ? text.Localize() : written;
    });
}

// ---- texts ----

const std::string* Localization::Find(const std::string& key, const std::string& spoken) const {
    // The pointer leads into the table, so adding a text for the same key later changes what it
    // shows.
    for (const std::string& wanted : {spoken, Languages().At(0).first}) {
        auto table = tables.find(wanted);
        if (table == tables.end()) continue;
        auto text = table->second.find(key);
        if (text != table->second.end()) return &text->second;
    }
    return nullptr;
}

std::string Localization::Localize(const std::string& key, const TokenList& tokens, std::string_view defaultText,
                                   int depth) const {
    // At depth 8 no text is looked up any more. Inner keys come without a default, so a text that
    // contains itself ends with its bare key.
    const std::string* text = depth < MaxDepth ? Find(key, language) : nullptr;
    if (text) return Fill(*text, tokens, depth);
    return defaultText.empty() ? key : Fill(defaultText, tokens, depth);
}

std::string Localization::Fill(std::string_view text, const TokenList& tokens, int depth) const {
    return FillIn(text, [&](std::string_view name) -> std::optional<std::string> {
        // A key always gets some answer, at worst itself, whereas an unknown token gives none and
        // stays as written.
        if (name[0] == '{') return Localize(std::string(name), tokens, {}, depth + 1);
        const Token* token = FindToken(name, tokens);
        return token ? std::optional(token->Localize(tokens)) : std::nullopt;
    });
}

const Token* Localization::FindToken(std::string_view key, const TokenList& tokens) const {
    // The caller's tokens are searched first and so win over global ones of the same key.
    for (const TokenList* list : {&tokens, &globalTokens}) {
        auto found = std::ranges::find(*list, key, &Token::Key);
        if (found != list->end()) return &*found;
    }
    return nullptr;
}

void Localization::RegisterToken(Token token) {
    // Keeps one global token per key: registering it again replaces the old value.
    std::erase_if(globalTokens, [&](const Token& other) { return other.Key() == token.Key(); });
    globalTokens.push_back(std::move(token));
}

}  // namespace dawn
