/*
 * Checks the reading and writing of JSON text, the errors with their line numbers, the order of
 * keys, and the layouts. Reading accepts more than writing gives: comments, names without quotes
 * and a comma after the last member are all gone from the compact form.
 */
#include "engine/content/Json.h"

#include <gtest/gtest.h>

#include "engine/base/Errors.h"

namespace dawn {

TEST(Json, WritesWhatItReads) {
    // What is read, and what is expected in compact form: the same text where none is given.
    struct Case {
        const char* text;
        const char* compact = nullptr;
    };
    for (Case c : {
             Case{R"({"b":1,"a":[true,false,null,"x"],"c":{}})"},
             {"9223372036854775807"},
             {"-9223372036854775808"},
             {"9223372036854775808", "9223372036854775808"},  // beyond 64 bits: as a real number
             {"0.1"},
             {"1e3", "1000"},
             {"-0.25"},
             {"1e+300"},
             {"0.00001"},
             {"1.5E-7", "1.5e-07"},
             {R"("\u0416\uD83D\uDE00\ud800!")", "\"Ж😀\uFFFD!\""},
             {R"("a\/\"\\\n\t\u0001")", R"("a/\"\\\n\t\u0001")"},
             {"{ // sizes\n  width: 5, \"a b\": [1, 2,], // both\n}", R"({"width":5,"a b":[1,2]})"},
         }) {
        EXPECT_EQ(Json::Parse(c.text).Write(), c.compact ? c.compact : c.text);
    }
}

TEST(Json, SaysWhereAndWhatWasExpected) {
    struct Case {
        const char* text;
        const char* error;
    };
    for (Case c : {
             Case{"{\n  a: 1\n  b: 2\n}", "line 3: expected ',' or '}'"},
             {"{a: Anna}", "line 1: expected a value (texts stand in quotes)"},
             {"{a 1}", "line 1: expected ':' after a name"},
             {"{,}", "line 1: expected a name or '}'"},
             {"[1, 2", "line 1: expected ',' or ']'"},
             {"[\"abc\n\"]", "line 1: expected '\"' at the end of the text"},
             {"[\"\\u12\"]", "line 1: expected four digits after \\u"},
             {"1 2", "line 1: expected nothing more"},
             {"", "line 1: expected a value (texts stand in quotes)"},
             {"-", "line 1: expected a number"},
         }) {
        try {
            Json::Parse(c.text);
            ADD_FAILURE() << "accepted: " << c.text;
        } catch (const FormatError& error) {
            EXPECT_EQ(error.Message(), c.error) << c.text;
        }
    }
    // Nesting this deep must end in a FormatError and not use up the stack.
    EXPECT_THROW(Json::Parse(std::string(1000000, '[')), FormatError) << "the stack must hold";
}

TEST(Json, KeepsTheOrderOfKeysAndReplacesInPlace) {
    Json json = Json::Object();
    // Setting hero a second time replaces the value but keeps its place in front of level.
    json.Set("hero", "Anna").Set("level", 5).Set("speed", 0.1f).Set("hero", Json::Object().Set("id", int64_t{1} << 60));
    EXPECT_EQ(json.Write(), R"({"hero":{"id":1152921504606846976},"level":5,"speed":0.1})");
    EXPECT_EQ(json["level"].AsWhole(), 5);
    // A key that is absent reads as an empty text, whereas one that is there with the wrong kind
    // raises an error.
    EXPECT_EQ(json["none"].AsText(), "");
    EXPECT_THROW(json["level"].AsText(), FormatError);

    json.Set("places", Json::List().Add(1).Add(2)).Set("empty", Json::List());
    // A list of plain values stays on one line, and an empty one is written as [].
    EXPECT_EQ(json.Write(JsonLayout::Indented), R"({
  "hero": {
    "id": 1152921504606846976
  },
  "level": 5,
  "speed": 0.1,
  "places": [1, 2],
  "empty": []
})");
}

TEST(Json, CanTravelInsideAForm) {
    Json json("a&b=Ж😀");
    // In a form & and = separate the fields, so they are escaped, as is all beyond ASCII. The last
    // character needs a surrogate pair.
    EXPECT_EQ(json.Write(JsonLayout::FormSafe), R"("a\u0026b\u003d\u0416\ud83d\ude00")");
    EXPECT_EQ(Json("\xff"
                   "a\xd0")
                  .Write(JsonLayout::FormSafe),
              R"("\ufffda\ufffd")")
        << "broken UTF-8";
}

}  // namespace dawn
