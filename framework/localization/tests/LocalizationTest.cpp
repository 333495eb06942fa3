/*
 * Tests the path from translators' files to shown text. Texts come in as strings through AddText
 * or from a folder through Initialize, and Localize or assets.Check() shows what became of them.
 * The fixture sets up the shared type registry before each test and clears it afterwards.
 */
#include "framework/localization/Localization.h"

#include <gtest/gtest.h>

#include <filesystem>

#include "engine/base/Log.h"
#include "engine/base/Types.h"
#include "engine/content/Assets.h"
#include "engine/frame/Frame.h"
#include "engine/graphics/Sprite.h"
#include "engine/system/DateTime.h"
#include "engine/system/Device.h"
#include "engine/system/Files.h"
#include "engine/text/Markup.h"
#include "framework/core/TextFormatter.h"
#include "framework/localization/Tokens.h"
#include "framework/localization/UnitWords.h"

namespace dawn {

struct Module : Asset {
    void Describe(Fields& fields) override { FIELDS(name); }
    LocalizableText name;
};

class LocalizationTest : public testing::Test {
protected:
    LocalizationTest() {
        Types::Get().Clear();
        RegisterLocalization(Types::Get());
        RegisterGraphics(Types::Get());
        assets.SetStandIn<Sprite>(Sprite::Named);
        SetLogLevel(LogLevel::Error);
    }
    // Drops types that a test added, such as Module, so the next one starts without them.
    ~LocalizationTest() override { Types::Get().Clear(); }

    // Runs before the device is built, so that no settings.txt of an earlier test is there when it
    // gets the folder.
    static std::string EmptyFolder() {
        std::string folder = testing::TempDir() + "texts";
        EXPECT_TRUE(DeleteFile(folder + "/settings.txt"));
        return folder;
    }

    Device device{EmptyFolder()};
    Frame frame;
    Assets& assets = Assets::Get();
    Localization& texts = Localization::Get();
};

TEST_F(LocalizationTest, FillsTextsInsideTextsAndTokens) {
    texts.AddText("file.txt", R"(
// A comment
{kitchen}
en: Kitchen
ru: Кухня

{goal}
en: Build a {kitchen}: [amount] of [amount]
    Needs [gold]
ru: Постройте: {kitchen}: [amount] из [amount]
    Нужно: [gold]

{odd}
en: [see [amount]] {nowhere} [ {
ru: [see [amount]]

{circle}
en: a{circle}
ru: a

{new}
en: Only here
ru:
)");
    int reads = 0;
    // The function counts its calls: one Localize asks it once for both [amount]s, and the second
    // token of that name, 99, is not used.
    const TokenList tokens = {Tokens::Amount([&] { return ++reads; }), Tokens::Amount(99)};
    EXPECT_EQ(LocalizableText{"{goal}"}.Localize(tokens), "Build a Kitchen: 1 of 1\nNeeds [gold]");
    texts.RegisterToken({"[gold]", "5 g"});
    texts.RegisterToken({"[gold]", "7 g"});
    // A registered token is the fallback: {goal} below still shows the amount that its caller
    // passes, 2, and not "any".
    texts.RegisterToken({"[amount]", "any"});
    EXPECT_EQ(LocalizableText{"{odd}"}.Localize(), "[see any] {nowhere} [ {");
    EXPECT_EQ(LocalizableText{"{Kitchen}"}.Localize(), "{Kitchen}") << "a key that has no text shows itself";
    // Putting texts into texts ends after eight rounds, and the key left over shows.
    EXPECT_EQ(LocalizableText{"{circle}"}.Localize(), "aaaaaaaa{circle}");

    texts.SetLanguage("ru");
    EXPECT_EQ(LocalizableText{"{goal}"}.Localize(tokens), "Постройте: Кухня: 2 из 2\nНужно: 7 g");
    EXPECT_EQ(LocalizableText{"{new}"}.Localize(), "Only here");

    const LocalizableText early{"{early}", "Soon: [amount]"};
    EXPECT_EQ(early.Localize({Tokens::Amount(3)}), "Soon: 3");
}

TEST_F(LocalizationTest, WhatPlayersWriteStaysALetterForLetterText) {
    texts.AddText("file.txt", "{hello}\nen: <b>[name]</b> has [amount]\nru: <b>[name]</b>: [amount]");
    const LocalizableText hello{"{hello}"};
    // The name carries a tag, a token and a key, and none may take effect: the 5 belongs where the
    // translator put [amount], not inside the name.
    const std::string shown = hello.Localize({Tokens::Name("<size=900>[amount]{hello}"), Tokens::Amount(5)});
    std::vector<TextRun> runs = ParseMarkup(shown);
    ASSERT_EQ(runs.size(), 2u);
    EXPECT_EQ(runs[0].text, "<size=900>[amount]{hello}");
    EXPECT_TRUE(runs[0].style.bold);
    EXPECT_FALSE(runs[0].style.size);
}

TEST_F(LocalizationTest, TokensTakeAnythingAndPassTokensOn) {
    texts.AddText("file.txt", R"(
{list}
en: [module] [level] [facility] [source]
ru: [module] [level] [facility] [source]
{kitchen}
en: Kitchen [level]
ru: Кухня [level]
)");
    const LocalizableText kitchen{"{kitchen}"};
    const std::string text = LocalizableText{"{list}"}.Localize({
        Tokens::Module(kitchen),
        Tokens::Level(2.5f),
        Tokens::Facility([&](const TokenList& tokens) { return kitchen.Localize(tokens); }),
        Tokens::Source("a").Formatted({.prefix = "(", .suffix = ")", .bold = true}),
    });
    // [module] is given the text itself, which gets no tokens, so its [level] stays; the function
    // for [facility] hands the list on and gets 2.5.
    EXPECT_EQ(text, "Kitchen [level] 2.5 Kitchen 2.5 <b>(a)</b>");
}

TEST_F(LocalizationTest, SpeaksWhatThePlayerChoseOrTheDeviceSays) {
    assets.AddText("settings", R"({ labels: ["Unique"], LocalizationSettings: { Localization: {
        languages: { en: "English", ru: "Русский", de: "Deutsch" }, insteadOf: { uk: "ru", xx: "yy" } } } })");
    auto spoken = [&](const std::string& deviceLanguage) {
        device.language = deviceLanguage;
        texts.Initialize("/nowhere");
        return texts.Language().Get();
    };
    EXPECT_EQ(spoken("de"), "de");
    EXPECT_EQ(spoken("uk"), "ru");
    // insteadOf leads to yy, which is not among the languages, so English is spoken.
    EXPECT_EQ(spoken("xx"), "en");
    EXPECT_EQ(spoken("fr"), "en");

    std::string heard;
    Lifetime life;
    texts.Language().Subscribe(life,
                               [&](const std::string& now) { heard += now + UnitWords::Current().daysShort + " "; });
    texts.AddText("words", "{words.daysShort}\nen: d\nru: д\nde: T");
    texts.SetLanguage("ru");
    // Subscribing calls at once with "en" and "d". The change then brings "ru" with "д", so the
    // unit words must be renewed before listeners hear of the language.
    EXPECT_EQ(heard, "end ruд ");
    // The player's choice outranks the device.
    EXPECT_EQ(spoken("de"), "ru");
    EXPECT_THROW(texts.SetLanguage("fr"), ArgumentOutOfRange);
}

TEST_F(LocalizationTest, MistakesOfTranslatorsAreTold) {
    texts.AddText("a.txt", "\xEF\xBB\xBF{a}\r\nen: One [amount]\r\nru: Один\r\n{b}\nfr: Un\n{a}\nen: x\nru: {a}");
    texts.AddText("b.txt", "{c}\nen: See\nЧто\nru: Смотри");
    std::string problems;
    for (const std::string& problem : assets.Check()) problems += problem + "\n";
    EXPECT_EQ(problems, R"(a.txt: line 1: {a} has other tokens in ru
a.txt: line 4: {b} is in fr, which the game doesn't speak
a.txt: line 6: {a} is there already
a.txt: line 4: {b} has no text in English
a.txt: line 4: {b} has no text in Русский
b.txt: line 3: expected a key such as {kitchen.name}, or a language with its text, such as "en: Kitchen"
)");
    EXPECT_EQ(LocalizableText{"{c}"}.Localize(), "See");
}

TEST_F(LocalizationTest, ANewLanguageIsOneLine) {
    assets.AddText("settings", R"({ labels: ["Unique"], LocalizationSettings: { Localization: {
        languages: { en: "English", de: "Deutsch" } } } })");
    const std::string folder = testing::TempDir() + "new-language";
    std::filesystem::create_directories(folder);
    ASSERT_TRUE(ReplaceFile(folder + "/begun.txt", "{a}\nen: One\nde: Eins\n{b}\nen: Two"));
    ASSERT_TRUE(ReplaceFile(folder + "/later.txt", "{c}\nen: Three\n{d}\nen: Four"));
    std::string logged;
    const LogReader before = SetLogReader([&](LogLevel, const std::string& text) { logged += text + "\n"; });
    texts.Initialize(folder);
    // The reader writes to a local string, so it must be gone before that is.
    SetLogReader(before);
    // {b} is told with its line because begun.txt has some German; later.txt has none, so {c} and
    // {d} are just counted: 2.
    EXPECT_EQ(logged, folder + "/begun.txt: line 4: {b} has no text in Deutsch\n2 texts are missing in Deutsch\n");
}

TEST_F(LocalizationTest, ContentNamesTextsByTheirKeys) {
    Types::Get().Add<Module>();
    texts.AddText("texts", "{kitchen}\nen: Kitchen\nru: Кухня");
    assets.AddText("modules", R"({ Module: {
        Kitchen: { name: "{kitchen}" }, Hall: { name: "{hall} Big hall" }, Tower: { name: "{tower}" },
        Plain: { name: "Plain" }, Empty: { name: "" },
    } })");
    EXPECT_EQ(assets.Find<Module>("Kitchen")->name.Localize(), "Kitchen");
    // This key has no text either, but the words after it stand in, so Check has no complaint
    // about Hall.
    EXPECT_EQ(assets.Find<Module>("Hall")->name.Localize(), "Big hall");
    EXPECT_EQ(assets.Find<Module>("Tower")->name.Localize(), "{tower}");
    EXPECT_TRUE(assets.Find<Module>("Empty")->name.IsEmpty());
    EXPECT_EQ(
        assets.Check(),
        (std::vector<std::string>{
            R"(modules: line 2: Tower.name: there is no "{tower}")",
            R"(modules: line 3: Plain.name: expected the key of a text, such as "{kitchen.name}", found "Plain")"}));
}

// The texts that the game comes with.
TEST_F(LocalizationTest, AllTextsAreThereInBothLanguages) {
    assets.AddText("localization", *ReadFile("content/localization.json5"));
    texts.Initialize("content/texts");
    texts.SetLanguage("ru");
    EXPECT_EQ(TwoSectionsTime(TimeSpan(1, 5, 0, 0)), "1д 05ч");
    // The test passes no [gems], so the token has to come from what was loaded; its sprite is the
    // second run, after the "5".
    EXPECT_EQ(ParseMarkup(LocalizableText{"{x}", "5 [gems]"}.Localize())[1].sprite, 0);
    EXPECT_EQ(assets.Check(), std::vector<std::string>());
}

}  // namespace dawn
