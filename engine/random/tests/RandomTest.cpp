/*
 * Pins down the exact draws of the generator, their bounds and the order in which the picks use
 * them. Most cases script the draws, so that one expected result follows from the code. Changing
 * how many draws a function takes, or from which end a shuffle starts, breaks these tests.
 */
#include "engine/random/Random.h"

#include <gtest/gtest.h>

#include <string>

#include "engine/base/Errors.h"
#include "engine/base/Math.h"
#include "engine/random/Picks.h"

namespace dawn {
namespace {

TEST(Random, OneSeedGivesTheSameDrawsForEver) {
    // From the generator's published numbers for this seed.
    Random random(1234567);
    EXPECT_EQ(random.Int(0, 1000), 350);
    EXPECT_EQ(random.Int(-500, 500), -327);
    EXPECT_EQ(random.Float(), 0.53220731f);
    EXPECT_EQ(random.Float(1, 3), 2 * 0.24900766f + 1);

    // The shifts turn 1 into 270369, and dropping 9 bits leaves 528 of 2^23.
    EXPECT_EQ(XorShiftFraction(1), 528 / 8388608.0f);
    EXPECT_LT(XorShiftFraction(0xDEADBEEF), 1);
}

TEST(Random, DrawsKeepTheirBounds) {
    Random random(1);
    bool seen[3] = {};
    for (int i = 0; i < 1000; ++i) {
        seen[random.Int(7, 10) - 7] = true;
        // The distance between these bounds does not fit an int, so it must be reckoned in 64
        // bits.
        int wide = random.Int(INT32_MIN, INT32_MAX);
        EXPECT_LT(wide, INT32_MAX);
        float fraction = random.Fraction();
        EXPECT_TRUE(fraction >= 0 && fraction < 1);
        EXPECT_NEAR(random.Direction().Length(), 1, 1e-5);
        EXPECT_NEAR((random.Rotation() * Vector3{0, 0, 1}).Length(), 1, 1e-5);
    }
    EXPECT_TRUE(seen[0] && seen[1] && seen[2]);
    EXPECT_EQ(random.Int(5, 5), 5);
    EXPECT_THROW(random.Int(5, 4), ArgumentOutOfRange);
}

TEST(Random, ARunWithASetSeedRepeats) {
    auto run = [] {
        Random::SetSeed(7);
        std::string draws;
        for (int i = 0; i < 3; ++i) {
            // Made anew in each round, so it takes the next seed of the run and differs from the
            // one before.
            Random own;
            for (Random* random : {&own, &Random::Engine(), &Random::Picks()}) {
                draws += std::to_string(random->Int(0, 1000000)) + " ";
            }
        }
        return draws + NewGuid();
    };
    std::string first = run();
    EXPECT_EQ(run(), first);
}

TEST(Random, ATestCanWriteTheDraws) {
    Random random(1);
    random.Script({2, 0.5, 1, 3, 0.5});
    EXPECT_EQ(random.Int(0, 3), 2);
    EXPECT_EQ(random.Float(), 0.5f);
    EXPECT_THROW(random.Fraction(), InvalidOperation) << "1 never comes up";
    // The 3 is outside 0 to 2, and the 0.5 after it is not whole. Each failure uses up its draw.
    EXPECT_THROW(random.Int(0, 3), InvalidOperation);
    EXPECT_THROW(random.Int(0, 3), InvalidOperation);
    EXPECT_LT(random.Int(0, 3), 3) << "used up, so chance goes on";
}

class Picks : public testing::Test {
protected:
    // Also replaces the shared generators, so no script is left over from another test.
    void SetUp() override { Random::SetSeed(1); }
    std::vector<std::string> list{"a", "b", "c", "d"};
};

TEST_F(Picks, AnElementThatFitsIsFoundFromARandomPlaceOnAndAround) {
    auto early = [](const std::string& s) { return s < "c"; };
    Random::Engine().Script({3, 2, 1});
    EXPECT_EQ(RandomElement(list), "d");
    // Starts at place 2: "c" and "d" do not fit, and the search goes around to "a".
    EXPECT_EQ(RandomElement(list, early), "a");
    EXPECT_EQ(RandomElement(list, early), "b");
    EXPECT_EQ(RandomElement(list, [](auto&) { return false; }), "");
    EXPECT_EQ(RandomElement(std::vector<int>{}), 0);
}

TEST_F(Picks, WeightsDecideAndTiesGoToTheEarlier) {
    struct Case {
        std::vector<float> weights;
        double drawn;
        int place;
    };
    // With weights 1 and 3 the running sums are 1 and 4. A draw of exactly 1 still belongs to the
    // first, 1.01 to the second.
    for (const Case& c : std::vector<Case>{{{1, 3}, 1, 0}, {{1, 3}, 1.01, 1}, {{0, 5}, 5, 1}, {{2}, 0, 0}}) {
        Random::Engine().Script({c.drawn});
        EXPECT_EQ(RandomIndexByWeight(c.weights), c.place) << c.drawn;
    }
    int asked = 0;
    auto weigh = [&asked](int weight) { return ++asked, static_cast<float>(weight); };
    EXPECT_EQ(RandomElementByWeight(std::vector{1, -1, 5}, weigh), 0);
    // Weighing stops at the first weight below 0, so the 5 is not asked for.
    EXPECT_EQ(asked, 2);
    EXPECT_EQ(RandomElementByWeight(std::vector{0, 0}, weigh), 0);
}

TEST_F(Picks, ShufflesDrawFromTheirOwnEnds) {
    // Goes from the back: 0 swaps "d" and "a", 2 leaves "c" in place, and 0 swaps the first two.
    Random::Picks().Script({0, 2, 0});
    Shuffle(list);
    EXPECT_EQ(list, (std::vector<std::string>{"b", "d", "c", "a"}));

    list = {"a", "b", "c", "d"};
    Random::Picks().Script({1});
    Shuffle(list, 1, 2);
    EXPECT_EQ(list, (std::vector<std::string>{"a", "c", "b", "d"}));

    list = {"a", "b", "c", "d"};
    // Goes from the front and takes four draws, the last of which can only be 3.
    Random::Engine().Script({3, 1, 3, 3});
    ShuffleFromStart(list);
    EXPECT_EQ(list, (std::vector<std::string>{"d", "b", "a", "c"}));
}

TEST_F(Picks, ChoosingAllKeepsTheOrder) {
    EXPECT_EQ(ChooseRandomElements(list, 4), list);
    Random::Picks().Script({0, 0, 0});
    // Three swaps with the first place give b, c, d, a, of which the first two are kept.
    EXPECT_EQ(ChooseRandomElements(list, 2), (std::vector<std::string>{"b", "c"}));
    EXPECT_THROW(ChooseRandomElements(list, -1), ArgumentOutOfRange);
}

}  // namespace
}  // namespace dawn
