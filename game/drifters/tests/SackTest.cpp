/*
 * Checks the counts over whole fillings of a sack, and what happens to lots whose owner is
 * excluded for a while.
 */
#include "game/drifters/Sack.h"

#include <gtest/gtest.h>

#include <map>

#include "engine/frame/Frame.h"
#include "engine/random/Random.h"

namespace dawn {

TEST(SackTest, EachLotComesAsOftenAsItIsIn) {
    Frame frame;
    Random::SetSeed(3);
    // Four draws use up 3 + 1 + 0 lots, so each round ends with an empty sack and the next one
    // refills it.
    Sack sack = Sack::FromMaxes({3, 1, 0});
    for (int round = 0; round < 20; ++round) {
        std::map<int, int> drawn;
        for (int i = 0; i < 4; ++i) ++drawn[sack.Roll()];
        EXPECT_EQ(drawn, (std::map<int, int>{{0, 3}, {1, 1}})) << "before it is filled anew";
    }
    EXPECT_EQ(Sack::FromMaxes({0, 0}).Roll(), -1);
    EXPECT_EQ(Sack().Roll(), -1);
}

TEST(SackTest, WhoeverIsAwayKeepsHisLots) {
    Frame frame;
    struct Guest : ISackEntry {
        bool isAway = false;
        bool IsExcludedFromRoll() const override { return isAway; }
        int Max() const override { return 2; }
    };
    const auto first = std::make_shared<Guest>(), second = std::make_shared<Guest>();
    Sack sack({first, second});
    first->isAway = true;
    EXPECT_EQ(sack.Roll(), 1);
    EXPECT_EQ(sack.Roll(), 1);
    first->isAway = false;
    // The second guest has used both lots and the first still has two, so the weights are 2 and 0
    // and no refill takes place.
    EXPECT_EQ(sack.Roll(), 0);
    EXPECT_EQ(sack.Roll(), 0);
    first->isAway = second->isAway = true;
    EXPECT_EQ(sack.Roll(), -1);
}

}  // namespace dawn
