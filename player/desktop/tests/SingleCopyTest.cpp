/*
 * Checks that one SingleCopy per folder is the first, that others can call it once it listens, and
 * that the folder is free after its end.
 */
#include "player/desktop/SingleCopy.h"

#include <gtest/gtest.h>

#include <filesystem>

namespace dawn {

TEST(SingleCopyTest, TheSecondOneCallsTheFirst) {
    const std::string folder = testing::TempDir() + "copies";
    std::filesystem::remove_all(folder);
    {
        SingleCopy first(folder);
        const SingleCopy second(folder), elsewhere(folder + "/other");
        EXPECT_TRUE(first.IsFirst());
        EXPECT_TRUE(elsewhere.IsFirst());
        ASSERT_FALSE(second.IsFirst());
        EXPECT_FALSE(second.CallTheFirst()) << "it has no window yet";
        first.ListenForCalls();
        EXPECT_TRUE(second.CallTheFirst());
        EXPECT_TRUE(SingleCopy::TakeCall());
        // The line above has used up the single call.
        EXPECT_FALSE(SingleCopy::TakeCall());
    }
    EXPECT_TRUE(SingleCopy(folder).IsFirst()) << "the first has ended";
}

}  // namespace dawn
