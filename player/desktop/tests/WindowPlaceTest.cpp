/*
 * Checks that WindowPlace::On moves a kept area to where it can be seen, and that Keep and Last
 * agree across two devices on the same folder.
 */
#include "player/desktop/WindowPlace.h"

#include <gtest/gtest.h>

#include <filesystem>

#include "engine/system/Device.h"

namespace dawn {

// GoogleTest finds this through the namespace of Area and prints readable numbers when a case
// fails.
static void PrintTo(const Area& area, std::ostream* out) {
    *out << area.left << " " << area.top << " " << area.right << " " << area.bottom;
}

TEST(WindowPlaceTest, TheWindowComesBackWhereItCanBeSeen) {
    // The laptop's upper 30 rows are taken; the second screen begins at its right edge.
    const Area laptop{0, 30, 1366, 768}, beside{1366, 0, 3286, 1080};
    struct Case {
        const char* what;
        Area left;
        std::vector<Area> screens;
        Area found;
    };
    // In the third case 1700 by 950 is more than the laptop's 1366 by 738, so it shrinks to the
    // whole room.
    const Case cases[] = {
        {"as it was", {100, 100, 900, 700}, {laptop, beside}, {100, 100, 900, 700}},
        {"on the other screen", {1500, 50, 3200, 1000}, {laptop, beside}, {1500, 50, 3200, 1000}},
        {"that one is gone", {1500, 50, 3200, 1000}, {laptop}, laptop},
        {"half of it was outside", {-300, 500, 500, 1100}, {laptop}, {0, 168, 800, 768}},
        {"nobody knows the screens", {5, 5, 505, 505}, {}, {5, 5, 505, 505}},
    };
    for (const Case& c : cases) EXPECT_EQ(WindowPlace{.area = c.left}.On(c.screens), c.found) << c.what;
}

TEST(WindowPlaceTest, IsKeptForTheNextStart) {
    const std::string folder = testing::TempDir() + "window-place";
    std::filesystem::remove_all(folder);
    {
        // Ends with its block, so that the second device has to find the place in the folder.
        const Device first(folder);
        EXPECT_FALSE(WindowPlace::Last());
        WindowPlace{.area = {-20, 0, 800, 600}, .frameHeight = 25, .isMaximized = true}.Keep();
    }
    const Device next(folder);
    const auto last = WindowPlace::Last();
    ASSERT_TRUE(last);
    EXPECT_EQ(last->area, (Area{-20, 0, 800, 600}));
    EXPECT_EQ(last->frameHeight, 25);
    EXPECT_TRUE(last->isMaximized);
    EXPECT_FALSE(last->fillsScreen);
}

}  // namespace dawn
