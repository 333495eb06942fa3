/*
 * Pins down the saved format byte by byte and checks that reading gives back what was written,
 * refuses bad data and copes with older versions. Most tests go through Record, whose static form
 * is set before each save or load and does the work of its Save. The same form serves both
 * directions, so the order of its calls is the format. The stream takes the version from the
 * registered VersionsController and the classes from the global Types, both filled in by the
 * fixture.
 */
#include "framework/core/SaveStream.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <functional>

#include "framework/core/ServicesRegistry.h"
#include "framework/core/TypeAlias.h"
#include "framework/core/VersionsController.h"

namespace {
size_t largestAllocation = 0;
}
// Called by the address sanitizer.
extern "C" void __sanitizer_malloc_hook(const volatile void*, size_t size) {
    // Keeps the largest single request, not the sum. Without the sanitizer it stays 0, and the
    // check for more than 0 in tryToRead fails.
    largestAllocation = std::max(largestAllocation, size);
}

namespace dawn {

#define SIDES(X) X(None, -1) X(Left, 1) X(Right, 2)
// The three enumerations share their values but differ in strictness: Side refuses a number
// without a name, while Sides, through the declaration of HasUnnamedValues, and AnySide accept it.
NAMED_ENUM(Side, int32_t, SIDES)
NAMED_ENUM(Sides, int32_t, SIDES)
void HasUnnamedValues(Sides);
OPEN_ENUM(AnySide, int32_t, SIDES)

namespace {

struct Amount {
    float base = 0;
    int grade = 0;
    void Save(SaveStream& s) { s(base, grade); }
    bool operator==(const Amount&) const = default;
};

enum class Mood : int32_t { Calm, Angry = 7 };

// One saved class whose form the test sets.
struct Record : Object, IBinarySerializable {
    void Save(SaveStream& s) override { form(s); }
    static inline std::function<void(SaveStream&)> form;
};
// Inherits Save and shares the one static form with Record, so a form that saves an OtherRecord is
// entered again for it.
struct OtherRecord : Record {};

std::string Bytes(std::initializer_list<int> bytes) { return {bytes.begin(), bytes.end()}; }

struct SaveStreamTest : testing::Test {
    Lifetime life;
    VersionsController versions{"0.26.3"};

    // Types is shared by the whole process, so it is emptied before and after each test. The
    // numbers given here appear in the bytes: 20000 is 0x4E20, written as 20 4E.
    SaveStreamTest() {
        Types::Get().Clear();
        Types::Get().Add<Record>(20000, "TestComponent");
        Types::Get().Add<OtherRecord>(10004, "Tutorial");
        Types::Get().Add<Amount>(20001, "BigNumber");
        ServicesRegistry::Register(life, versions);
    }
    ~SaveStreamTest() { Types::Get().Clear(); }

    // The bytes of the form, without what stands before it.
    static std::string Written(std::function<void(SaveStream&)> form) {
        Record::form = std::move(form);
        Record record;
        std::string bytes = SaveStream::GetBytes({&record});
        std::string text;
        // The first 12 bytes are the header and the type number of the record. The cast to uint8_t
        // keeps bytes from 0x80 up at two digits, as digits has room for just two, a space and the
        // terminator.
        for (size_t i = 12; i < bytes.size(); ++i) {
            char digits[4];
            std::snprintf(digits, sizeof digits, "%02X ", static_cast<uint8_t>(bytes[i]));
            text += digits;
        }
        // Drops the last space; an empty text has none, and there the subtraction is 0.
        return text.substr(0, text.size() - !text.empty());
    }
    static void Load(std::string_view bytes, std::function<void(SaveStream&)> form) {
        Record::form = std::move(form);
        SaveStream::LoadFromBytes<Record>(bytes);
    }
};

TEST_F(SaveStreamTest, IsExactToTheByte) {
    Record record;
    Record::form = [](SaveStream&) {};
    // Numbers are little-endian: type number EF 03, four zero bytes, version 2603 as 2B 0A 00 00,
    // then type number 20000 of the record.
    EXPECT_EQ(SaveStream::GetBytes({&record}), Bytes({0xEF, 3, 0, 0, 0, 0, 0x2B, 0x0A, 0, 0, 0x20, 0x4E}));

    int number = -2;
    int64_t ticks = 1;
    bool yes = true;
    float half = 0.5f;
    Mood mood = Mood::Angry;
    Property<int> level{3};
    EXPECT_EQ(Written([&](SaveStream& s) { s(number, ticks, yes, half, mood, level); }),
              "FE FF FF FF 01 00 00 00 00 00 00 00 01 00 00 00 3F 07 00 00 00 03 00 00 00");
    // Byte keeps the low byte alone, so -2, FE FF FF FF above, becomes FE.
    EXPECT_EQ(Written([&](SaveStream& s) { s.Byte(mood, level, number); }), "07 03 FE");
    EXPECT_EQ(Written([&](SaveStream& s) { s.Unused<bool>(); }), "00");

    std::string text = "abc";
    EXPECT_EQ(Written([&](SaveStream& s) { s(text); }), "03 61 62 63");
    text.assign(200, 'x');
    // The length takes seven bits a byte, low bits first, with the top bit set when more follow:
    // 200 is 0x48 with that bit, so C8, then 01.
    EXPECT_EQ(Written([&](SaveStream& s) { s(text); }).substr(0, 8), "C8 01 78");

    std::vector<int> none;
    EXPECT_EQ(Written([&](SaveStream& s) { s(none); }), "00 00 00 00");
    EXPECT_EQ(Written([&](SaveStream& s) { s.List<uint8_t>(none); }), "00");
    std::vector<std::optional<std::string>> texts{"abc", std::nullopt};
    // The count is one byte wide here; then each optional has a presence byte, 01 before its text
    // and 00 for nothing.
    EXPECT_EQ(Written([&](SaveStream& s) { s.List<uint8_t>(texts); }), "02 01 03 61 62 63 00");
    std::vector<bool> flags{true, false};
    EXPECT_EQ(Written([&](SaveStream& s) { s(flags); }), "02 00 00 00 01 00");

    OrderedMap<int, int> prices{{5, 1}, {2, 9}};
    // Entries keep the order they were added in, so 5 comes before 2.
    EXPECT_EQ(Written([&](SaveStream& s) { s.Dictionary(prices); }),
              "01 02 00 00 00 05 00 00 00 01 00 00 00 02 00 00 00 09 00 00 00");

    Amount amount{0.5f, 1};
    EXPECT_EQ(Written([&](SaveStream& s) { s(amount); }), "00 00 00 3F 01 00 00 00");
    // Object puts the type number, 20001 as 21 4E, before the fields; the plain call above leaves
    // it out.
    EXPECT_EQ(Written([&](SaveStream& s) { s.Object(amount); }), "21 4E 00 00 00 3F 01 00 00 00");
    std::shared_ptr<Record> absent;
    EXPECT_EQ(Written([&](SaveStream& s) { s.ObjectIfExists(absent); }), "00");
    EXPECT_THROW(Written([&](SaveStream& s) { s.Object(absent); }), SerializationError);
}

// Something of everything.
struct Basket {
    int count = 0;
    std::string name;
    Property<std::string> title;
    std::vector<Amount> amounts;
    std::vector<std::vector<std::string>> rows;
    std::vector<std::shared_ptr<OtherRecord>> records;
    std::shared_ptr<OtherRecord> first, second;
    OrderedMap<Mood, Amount> moods;
    std::optional<float> left;

    // First must not be null, since Object refuses that; second may be, as ObjectIfExists writes a
    // presence byte.
    void Save(SaveStream& s) {
        s(count, name, title, rows, moods, left);
        s.ObjectList<uint8_t>(amounts);
        s.ObjectList(records);
        s.Object(first);
        s.ObjectIfExists(second);
    }
};

TEST_F(SaveStreamTest, ReadsWhatItWrote) {
    Basket basket;
    basket.count = 5;
    basket.name = "abc";
    basket.title = "Title";
    basket.amounts = {{1, 2}, {3, 4}};
    basket.rows = {{"a", "b"}, {}, {"c"}};
    basket.moods = {{Mood::Angry, {5, 6}}, {Mood::Calm, {7, 8}}};
    basket.left = 0.5f;
    basket.first = std::make_shared<OtherRecord>();
    basket.records = {basket.first, basket.first};

    // The records inside hold nothing.
    auto form = [](Basket& basket) {
        // The records in the basket call this same form. Only the first call, for the outer
        // record, saves the basket; without the counter the records would save the basket again
        // without end. The counter is used up by one pass, so every save or load needs a new form.
        return [&basket, depth = 0](SaveStream& s) mutable {
            if (depth++ == 0) basket.Save(s);
        };
    };
    Record record;
    Record::form = form(basket);
    const std::string bytes = SaveStream::GetBytes({&record});

    Basket read;
    Load(bytes, form(read));
    EXPECT_EQ(read.title.Get(), "Title");
    EXPECT_EQ(read.amounts, basket.amounts);
    EXPECT_EQ(read.rows, basket.rows);
    EXPECT_EQ(read.records.size(), 2u);
    EXPECT_EQ(read.second, nullptr);
    Record::form = form(read);
    // Equal bytes also cover the fields not compared above, such as count, moods and left.
    EXPECT_EQ(SaveStream::GetBytes({&record}), bytes);

    // Cut or changed anywhere, it raises an error, or reads as something else; but it takes no memory for what is not
    // there.
    NameOf(TypeAlias::None);  // the names for errors are made once
    auto tryToRead = [&](std::string_view damaged) {
        Basket other;
        largestAllocation = 0;
        try {
            Load(damaged, form(other));
        } catch (const Error&) {}
        // More than 0 shows that the hook is at work; the limit shows that a huge count in damaged
        // data is not believed before its elements are read.
        EXPECT_GT(largestAllocation, 0u);
        EXPECT_LT(largestAllocation, 1000u);
    };
    for (size_t i = 0; i < bytes.size(); ++i) {
        // No shorter piece may pass as complete, not even an empty one.
        EXPECT_THROW(Load(bytes.substr(0, i), form(read)), Error) << i;
        for (uint32_t count : {0xFFFFFFFFu, 0x7FFFFFFFu, 0x00010000u}) {
            std::string changed = bytes;
            // Overwrites up to four bytes, low byte first, and stops at the end of the data. Every
            // position is tried, so each count in the format is hit whatever its width.
            for (size_t j = 0; j < 4 && i + j < bytes.size(); ++j) changed[i + j] = static_cast<char>(count >> (8 * j));
            tryToRead(changed);
        }
    }
}

TEST_F(SaveStreamTest, OlderDataLacksWhatCameLater) {
    int first = 1, second = 2;
    auto form = [&](SaveStream& s) {
        s(first);
        if (s.Since(2600)) s(second);
        else second = -1;
    };
    Record record;
    Record::form = form;
    std::string bytes = SaveStream::GetBytes({&record});
    EXPECT_EQ(bytes.size(), 20u);
    Load(bytes, form);
    EXPECT_EQ(second, 2);
    bytes[6] = 0x27;  // 2599
    // Sixteen bytes are the 12 before the form and the first number. Since(2600) is false for
    // 2599, so second is not read and gets its substitute.
    bytes.resize(16);
    Load(bytes, form);
    EXPECT_EQ(second, -1);

    VersionsController old{"0.25.9"};
    // Registered later, it counts instead of the fixture's 0.26.3.
    ServicesRegistry::Register(life, old);
    EXPECT_THROW(SaveStream::GetBytes({&record}), SerializationError) << "it would not be read back";
}

TEST_F(SaveStreamTest, OnlyAClosedEnumerationRefusesWhatItHasNoNameFor) {
    const auto read = [](int32_t number, auto value) {
        // Read and Write handle bare bytes without a header. The value passed in picks the type to
        // read and is overwritten.
        SaveStream::Read(SaveStream::Write(0, [&](SaveStream& s) { s(number); }), 0, [&](SaveStream& s) { s(value); });
        return value;
    };
    EXPECT_EQ(read(-1, Side::Left), Side::None);
    EXPECT_THROW(read(3, Side::Left), SerializationError);
    EXPECT_EQ(read(3, Sides::Left), Sides{3});
    EXPECT_EQ(read(3, AnySide::Left), AnySide{3});

    Property<Side> side{Side::Left};
    const auto inOneByte = [&](SaveStream& s) { s.Byte(side); };
    EXPECT_THROW(SaveStream::Read(Bytes({3}), 0, inOneByte), SerializationError);
    SaveStream::Read(Bytes({2}), 0, inOneByte);
    EXPECT_EQ(side.Get(), Side::Right);
}

TEST_F(SaveStreamTest, AnUnknownObjectNamesTheOneBeforeIt) {
    auto message = [](std::string_view bytes, std::function<void(SaveStream&)> form) -> std::string {
        try {
            Load(bytes, std::move(form));
        } catch (const SerializationError& error) {
            return error.what();
        }
        return "";
    };
    const std::string header = Bytes({0xEF, 3, 0, 0, 0, 0, 0x2B, 0x0A, 0, 0}), record = Bytes({0x20, 0x4E});
    const std::string unknown = Bytes({1, 0});
    // The form may be empty because reading fails at the type number 1, before a record is there
    // to call it. Only the header's context came before, so the error names that.
    EXPECT_EQ(message(header + unknown, {}),
              "SerializationContext was read otherwise than it was saved, or there is no number for saves of " +
                  Types::NameFor(typeid(Record)));
    std::shared_ptr<Object> any;
    EXPECT_EQ(message(header + record + unknown, [&](SaveStream& s) { s.Object(any); }),
              "TestComponent was read otherwise than it was saved, or there is no number for saves of what follows it");

    std::shared_ptr<OtherRecord> other;
    // Number 20000 is known but makes a Record, which is no OtherRecord. Below, the same number
    // stands where the header should and fails likewise.
    EXPECT_THROW(Load(header + record + record, [&](SaveStream& s) { s.Object(other); }), InvalidCast);
    EXPECT_THROW(Load(record, {}), InvalidCast);
}

TEST(Versions, AreThreeNumbersAndOneMadeOfThem) {
    VersionsController running("0.26.3");
    // The number is major * 10000 + minor * 100 + build: 26 * 100 + 3 is 2603, and 1.0.2 gives
    // 10002. A fourth part does not count, and a missing build reads as -1.
    EXPECT_EQ(running.Version(), 2603);
    EXPECT_TRUE(running.IsCompatibleSaveVersion(2603));
    EXPECT_FALSE(running.IsCompatibleSaveVersion(2604));
    EXPECT_EQ(VersionsController("1.0.2.77").Version(), 10002);
    EXPECT_EQ(VersionsController("0.27").Build(), -1);
    for (const char* wrong : {"", "1", "1.", "1.2.", "1.x", "1.2.3.4.5", "-1.2"}) {
        EXPECT_THROW(VersionsController{wrong}, FormatError) << wrong;
    }
    EXPECT_GT(VersionsController().Version(), 0);
}

}  // namespace
}  // namespace dawn
