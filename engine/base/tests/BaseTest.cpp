#include <gtest/gtest.h>

#include "engine/base/Callback.h"
#include "engine/base/Enums.h"
#include "engine/base/Fields.h"
#include "engine/base/OrderedMap.h"
#include "engine/base/Types.h"
#include "engine/base/Value.h"

namespace dawn {
namespace {

#define WEATHERS(X) X(Clear, 0) X(Unknown, -1) X(Sandstorm, 5)
NAMED_ENUM(Weather, int32_t, WEATHERS)

#define GOODS(X) X(Water, 0) X(Oil, 3)
OPEN_ENUM(Good, int32_t, GOODS)
#define GOODS_OF_BAKERS(X) X(Flour, 7)
MORE_NAMES(Good, BakersGoods, GOODS_OF_BAKERS)

struct Named {
    virtual ~Named() = default;
    virtual std::string Name() const = 0;
};

struct House : Mortal, Named {
    using Mortal::EndLife;
    std::string Name() const override { return "house"; }
    void Describe(Fields& fields) override {
        FIELD(rooms, AtLeast(1));
        FIELDS(weather, prices);
    }
    int rooms = 2;
    Weather weather = Weather::Clear;
    OrderedMap<std::string, float> prices;
};

struct Person : Object, Named {
    Person() : age(18) {}
    explicit Person(Blank) : age(0) {}
    std::string Name() const override { return "person"; }
    int age;
};

TEST(OpenEnum, FeaturesAndContentAddNamesButNoneTwice) {
    EXPECT_EQ(NameOf(BakersGoods::Flour), "Flour");
    OpenNames& goods = *OpenNames::Find("Good");
    EXPECT_TRUE(goods.Add("Shells", 20));
    EXPECT_TRUE(goods.Add("Shells", 20)) << "the same once more does no harm";
    EXPECT_EQ(ParseEnum<Good>("Shells"), static_cast<Good>(20));

    const size_t before = OpenNames::Clashes().size();
    EXPECT_FALSE(goods.Add("Pearls", 7));
    EXPECT_FALSE(goods.Add("Oil", 21));
    ASSERT_EQ(OpenNames::Clashes().size(), before + 2);
    EXPECT_EQ(OpenNames::Clashes()[before], "Good: Pearls claims the number 7, and Flour has the number 7");
    EXPECT_EQ(NameOf(static_cast<Good>(7)), "Flour");
    EXPECT_EQ(OpenNames::Find("Weather"), nullptr) << "a closed one";

    Types types;
    types.Add<House>(7);
    EXPECT_THROW(types.Add<Person>(7), InvalidOperation);
}

TEST(Handle, ReadsAsNoneOnceItsTargetIsDestroyed) {
    auto house = std::make_unique<House>();
    Handle<House> handle(house.get());
    Handle<Named> named = handle;
    Value boxed = house.get();
    EXPECT_EQ(named->Name(), "house");

    house->EndLife();  // the memory is still there
    EXPECT_FALSE(handle);
    EXPECT_EQ(named.Get(), nullptr);
    EXPECT_TRUE(boxed.IsNone());
    EXPECT_EQ(Handle<House>(house.get()), nullptr) << "no new life by asking again";
    house.reset();
    EXPECT_FALSE(handle);
}

TEST(Handle, WhoUsesNothingIsToldWhatIsMissing) {
    const Handle<const Mortal> none;
    try {
        (void)none->IsDestroyed();
        FAIL();
    } catch (const InvalidOperation& error) {
        EXPECT_EQ(error.Message().substr(0, 20), "there is no Mortal: ");
    }
}

TEST(Found, IsAPointerForWhoeverAsksFirstAndAnErrorForTheOthers) {
    Mortal house;
    const auto search = [&](bool succeeds) -> Found<Mortal> { return succeeds ? &house : nullptr; };
    EXPECT_EQ(search(true), &house);
    EXPECT_FALSE(search(true)->IsDestroyed());
    if (Mortal* found = search(false)) FAIL() << found;
    EXPECT_THROW((void)search(false)->IsDestroyed(), InvalidOperation);
}

TEST(Callback, ThatIsEmptyRaisesAnErrorWhenCalled) {
    EXPECT_THROW(Callback<void()>()(), InvalidOperation);
    EXPECT_THROW(Callback<int(int)>(nullptr)(5), InvalidOperation);
}

// It is remembered for each class where its parts lie. Asked twice, the second answer comes from there.
TEST(As, FindsAnInterfaceWhereverItLiesInItsClass) {
    struct Front : Named, Object {
        std::string Name() const override { return "front"; }
    };
    struct Twice : House, Person {  // has the interface in two places
        std::string Name() const override { return "twice"; }
    };
    House house;
    Person person;
    Front front;
    Twice twice;
    for (int i = 0; i < 2; ++i) {
        EXPECT_EQ(As<Named>(static_cast<Object*>(&house)), &house);
        EXPECT_EQ(As<const Named>(static_cast<const Object*>(&person)), &person);
        EXPECT_EQ(As<Named>(static_cast<Object*>(&front)), &front);
        EXPECT_EQ(As<Named>(static_cast<Object*>(static_cast<House*>(&twice))), nullptr) << "which of both?";
        EXPECT_EQ(As<Person>(static_cast<Named*>(static_cast<House*>(&twice))), &twice);
        EXPECT_EQ(As<House>(static_cast<Named*>(static_cast<Person*>(&twice))), &twice);
        EXPECT_EQ(As<House>(static_cast<Object*>(&person)), nullptr);
        EXPECT_EQ(As<House>(static_cast<Object*>(nullptr)), nullptr);
    }
}

TEST(Value, IsAskedForByClassBaseOrInterface) {
    auto person = std::make_shared<Person>();
    Value value = person;
    EXPECT_EQ(value.Get<Named>()->Name(), "person");
    EXPECT_EQ(value.GetShared<Person>(), person);
    EXPECT_THROW(value.Get<House>(), InvalidCast);
    EXPECT_THROW(value.Get<int>(), InvalidCast);
    EXPECT_EQ(value, Value(person));

    EXPECT_EQ(Value(5).Get<int>(), 5);
    EXPECT_EQ(Value("text"), Value(std::string("text")));
    EXPECT_NE(Value(5), Value(5.0f));
    EXPECT_EQ(Value().Get<int>(), 0);
    EXPECT_EQ(Value().Get<Person>(), nullptr);
}

TEST(Enums, NamesAreDataAndUnnamedValuesAreNumbers) {
    EXPECT_EQ(NameOf(Weather::Sandstorm), "Sandstorm");
    EXPECT_EQ(NameOf(static_cast<Weather>(7)), "7");
    EXPECT_EQ(ParseEnum<Weather>("Sandstorm"), Weather::Sandstorm);
    EXPECT_EQ(ParseEnum<Weather>("sandstorm"), std::nullopt);
    EXPECT_EQ(ValuesOf<Weather>(), (std::vector{Weather::Clear, Weather::Sandstorm, Weather::Unknown}));
}

TEST(Types, MakeBlankSkipsTheClassesOwnDefaults) {
    Types types;
    types.Add<Person>(uint16_t{42});
    const Type* type = types.Find(uint16_t{42});
    ASSERT_NE(type, nullptr);
    EXPECT_EQ(type->BareName(), "Person");
    EXPECT_EQ(types.Find(type->name), type);
    EXPECT_EQ(As<Person>(type->make())->age, 18);
    EXPECT_EQ(As<Person>(type->makeBlank())->age, 0);
}

TEST(Fields, CanBeReadAndSetWithoutKnowingTheClass) {
    House house;
    house.prices = {{"door", 2.5f}};
    std::string seen;
    EachField walk([&](const Field& field) {
        seen += std::string(field.name) + " ";
        if (field.type.kind == FieldKind::Whole) field.type.setWhole(field.value, 7);
        if (field.type.kind == FieldKind::Enum)
            field.type.setWhole(field.value, *ParseEnum(field.type.names(), "Sandstorm"));
        if (field.type.kind == FieldKind::Map) {
            std::string key = "roof";
            field.type.element->setReal(field.type.addKey(field.value, &key), 9);
        }
    });
    house.Describe(walk);
    EXPECT_EQ(seen, "rooms weather prices ");
    EXPECT_EQ(house.rooms, 7);
    EXPECT_EQ(house.weather, Weather::Sandstorm);
    EXPECT_EQ(house.prices.GetOr("roof", 0), 9);
}

TEST(OrderedMap, ANewMemberTakesTheGapMadeLast) {
    OrderedMap<int, std::string> map{{1, "a"}, {2, "b"}, {3, "c"}, {4, "d"}};
    map.Remove(1);
    map.Remove(3);
    map.Set(5, "e");
    map.Set(4, "D");
    std::string order;
    for (const auto& [key, value] : map) order += value;
    EXPECT_EQ(order, "beD");
    map.Set(6, "f");
    map.Set(7, "g");
    order.clear();
    for (const auto& [key, value] : map) order += value;
    EXPECT_EQ(order, "fbeDg");
}

}  // namespace
}  // namespace dawn
