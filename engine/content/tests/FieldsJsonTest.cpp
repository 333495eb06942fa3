/*
 * Writes records with many kinds of fields to JSON and reads them back, through the Describe
 * methods that list the fields. The tests cover the full round trip, what absent or unknown
 * entries leave alone, and the path and wording of errors. The fixture registers CoinPrice, since
 * an object behind a pointer is made from the class name in its text.
 */
#include "engine/content/FieldsJson.h"

#include <gtest/gtest.h>

#include "engine/base/Types.h"

namespace dawn {
namespace {

// Storm and Night are 1 and 2, so both together make 3, a value without a name of its own.
#define WEATHERS(X) X(Clear, 0) X(Storm, 1) X(Night, 2)
NAMED_ENUM(Weather, int32_t, WEATHERS)

struct Place {
    int x = 0, y = 0;
    void Describe(Fields& fields) { FIELDS(x, y); }
};

struct Price : Object {};
// Made the usual way it has 5 coins and made blank it has 0, which lets a test see which
// constructor the reading used.
struct CoinPrice : Price {
    CoinPrice() : coins(5) {}
    explicit CoinPrice(Blank) : coins(0) {}
    void Describe(Fields& fields) override { FIELDS(coins); }
    int coins;
};

struct Everything {
    bool flag = true;
    uint8_t small = 7;
    int64_t large = INT64_MIN;
    float real = 0.1f;
    // A float widened to double, which is no longer the double nearest to 0.1. It is written as
    // 0.10000000149011612, while the float above is written as 0.1.
    double precise = 0.1f;
    std::string text = "Ж";
    Weather weather = Weather::Storm;
    Color color = Color::White();
    Place place{1, 2};
    std::vector<Place> places{{3, 4}, {5, 6}};
    OrderedMap<Weather, std::string> names{{Weather::Night, "night"}, {Weather::Clear, "day"}};
    OrderedMap<int, std::vector<int>> tables{{-3, {1, 2}}};
    std::optional<int> none, some = 3;
    std::shared_ptr<Price> price = std::make_shared<CoinPrice>(), free;
    Json raw = Json::List().Add(1).Add("a");

    void Describe(Fields& fields) {
        FIELDS(flag, small, large, real, precise, text, weather, color, place, places, names, tables, none, some, price,
               free, raw);
    }
};

class FieldsJson : public testing::Test {
protected:
    FieldsJson() {
        Types::Get().Clear();
        Types::Get().Add<CoinPrice>();
    }
    ~FieldsJson() override { Types::Get().Clear(); }
    // Set before the constructor's body runs, so the name is asked for before the class is
    // registered.
    const std::string className = Types::NameFor(typeid(CoinPrice));
};

TEST_F(FieldsJson, EveryKindOfFieldComesBackAsItWas) {
    std::string text = ToJson(Everything()).Write();
    // An enum is written as its number when it is a value, but by its name when it is a key. Keys
    // stay in the order they were put in, Night before Clear.
    EXPECT_EQ(text, R"({"flag":true,"small":7,"large":-9223372036854775808,"real":0.1,"precise":0.10000000149011612,)"
                    R"("text":"Ж","weather":1,"color":"#FFFFFF","place":{"x":1,"y":2},)"
                    R"("places":[{"x":3,"y":4},{"x":5,"y":6}],"names":{"Night":"night","Clear":"day"},)"
                    R"("tables":{"-3":[1,2]},"none":null,"some":3,"price":{"class":")" +
                        className +
                        R"(","coins":5},)"
                        R"("free":null,"raw":[1,"a"]})");

    // The fields given here start with other values than the text has. With none at 8 and free
    // holding an object, null must really empty both.
    Everything read{.flag = false, .small = 0, .large = 0, .real = 0, .precise = 0, .none = 8};
    read.free = std::make_shared<CoinPrice>();
    FromJson(Json::Parse(text), read);
    EXPECT_EQ(ToJson(read).Write(), text);
}

TEST_F(FieldsJson, WhatIsAbsentOrUnknownChangesNothing) {
    Everything read;
    std::string price = R"({"class": ")" + className + R"("})";
    // The two old places are replaced, not filled up: the second comes from {} and has x = 0,
    // where 5 stood before. A null for the text leaves it as it was.
    FromJson(Json::Parse(R"({"new": 1, "text": null, "places": [[7], {}], "price": )" + price + "}"), read);
    EXPECT_EQ(read.text, "Ж");
    EXPECT_EQ(As<CoinPrice>(read.price)->coins, 0) << "saves make blank objects";
    ASSERT_EQ(read.places.size(), 2u);
    EXPECT_EQ(read.places[0].x, 7) << "a record may be a list of its values";
    EXPECT_EQ(read.places[1].x, 0);
}

TEST_F(FieldsJson, ErrorsNameTheFieldAndWhatWasExpected) {
    struct Case {
        const char* text;
        const char* error;
    };
    for (Case c : {
             // 256 is one more than a uint8_t holds. In the last case the whole record is a list,
             // so its second value goes to small, the second field described.
             Case{R"({"small": 256})", "small: expected a whole number from 0 to 255"},
             {R"({"small": 1.5})", "small: expected a whole number"},
             {R"({"real": 1e300})", "real: expected a smaller number"},
             {R"({"places": [[1, 2], {"x": "a"}]})", "places[1].x: expected a whole number"},
             {R"({"tables": {"a": []}})", "tables.a: expected a whole number before ':'"},
             {R"({"tables": {"1": [1, true]}})", "tables.1[1]: expected a whole number"},
             {R"({"color": "red"})", "color: expected a colour such as #FFAA00"},
             {R"({"flag": 1})", "flag: expected true or false"},
             {R"({"place": 5})", "place: expected fields with their values"},
             {R"({"price": {"class": "None"}})", "price: expected an object"},
             {"[true, [2]]", "small: expected a whole number"},
         }) {
        try {
            FromJson<Everything>(Json::Parse(c.text));
            ADD_FAILURE() << "accepted: " << c.text;
        } catch (const FormatError& error) {
            // Compares only as many characters as are expected, so a message may go on after them.
            EXPECT_EQ(error.Message().substr(0, std::string(c.error).size()), c.error) << c.text;
        }
    }
    // A list of names is joined bit by bit: Storm is 1, Night is 2, and 1 | 2 gives 3.
    EXPECT_EQ(FromJson<Everything>(Json::Parse(R"({"weather": ["Storm", "Night"]})")).weather, static_cast<Weather>(3));
}

}  // namespace
}  // namespace dawn
