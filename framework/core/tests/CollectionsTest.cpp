/*
 * Checks that stepping forward and back through a list wraps round at its ends, and what comes
 * back when the current element or the whole list is missing.
 */
#include "framework/core/Collections.h"

#include <gtest/gtest.h>

namespace dawn {

TEST(Collections, StepsThroughAListInACircle) {
    const std::vector<char> list{'a', 'b', 'c'};
    struct Case { char current, next, previous; };
    // From 'a' a step back wraps to 'c', and from 'c' a step on wraps to 'a'. The 'x' is not in
    // the list, and both directions then give the first element, even PreviousOrLast.
    for (auto [current, next, previous] : {Case{'a', 'b', 'c'}, {'c', 'a', 'b'}, {'x', 'a', 'a'}}) {
        EXPECT_EQ(NextOrFirst(list, current), next) << current;
        EXPECT_EQ(PreviousOrLast(list, current), previous) << current;
    }
    // The empty braces say nothing of the element type, so the 5 makes it int; with nothing to
    // choose from, the result is a zero value.
    EXPECT_EQ(NextOrFirst({}, 5), 0);
}

}  // namespace dawn
