/*
 * Checks how a blackjack combination is matched against a hand of three cards, and the joker flag
 * that comes back with the answer.
 */
#include "game/events/ChipGames.h"

#include <gtest/gtest.h>

namespace dawn {

TEST(BlackjackTest, AJokerStandsInForOneOfThree) {
    using enum CardSuit;
    struct Case {
        std::vector<CardSuit> required, hand;
        bool matches, hasJoker;
    };
    // One joker may fill one gap, so Star, Joker, Joker does not make three stars. Cash, Cash is
    // found in Cash, Star, Cash: neighbours don't matter and a spare card does no harm. Three
    // required jokers met by three real ones leave the flag false.
    for (const Case& one : std::initializer_list<Case>{
             {{Star, Star, Star}, {Star, Star, Joker}, true, true},
             {{Star, Star, Star}, {Star, Joker, Joker}, false, false},
             {{Star, Star, Star}, {Star, Joker, Cash}, false, false},
             {{Joker, Star, Star}, {Joker, Star, Cash}, true, true},
             {{Joker, Joker, Joker}, {Joker, Joker, Joker}, true, false},
             {{Cash, Cash}, {Cash, Joker, Star}, false, false},
             {{Cash, Cash}, {Cash, Star, Cash}, true, false},
             {{}, {Chip, Star, Cash}, true, false},
         }) {
        BlackjackCombinationInfo combination;
        combination.requiredSuits = one.required;
        bool hasJoker = false;
        const bool matches = combination.IsMatch(one.hand, hasJoker);
        EXPECT_EQ(matches, one.matches) << one.required.size() << NameOf(one.hand[0]) << NameOf(one.hand[1])
                                        << NameOf(one.hand[2]);
        EXPECT_EQ(hasJoker, one.hasJoker);
    }
}

}  // namespace dawn
