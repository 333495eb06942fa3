/*
 * Has a store keep one drawn picture in a folder and counts how often it calls draw. The store is
 * asked once before it has a folder, twice with one, and once more after the files there were cut
 * in half.
 */
#include <gtest/gtest.h>

#include <filesystem>

#include "player/paint/PictureStore.h"

namespace dawn {

TEST(PictureStore, GivesBackWhatWasDrawnUnlessItIsDamaged) {
    const std::string folder = testing::TempDir() + "PictureStore";
    std::filesystem::remove_all(folder);
    int drawn = 0;
    const auto draw = [&drawn] {
        ++drawn;
        SolidPicture picture{
            .body = Bitmap(5, 3), .light = Bitmap(2, 2, 0x80402010), .bodyX = -7, .poolY = 4, .scale = 20.5f};
        picture.body.Row(1)[2] = 0xFF112233;
        return picture;
    };
    PictureStore store;
    const PictureKey key('x', 1);
    store.Kept(key, draw);
    EXPECT_EQ(drawn, 1) << "it has no folder yet";
    store.Use(folder);
    const SolidPicture first = store.Kept(key, draw), second = store.Kept(key, draw);
    // The call without a folder drew once; of the next two only one drew, so the other was
    // answered from what was kept.
    EXPECT_EQ(drawn, 2);
    EXPECT_EQ(second.body.pixels, first.body.pixels);
    EXPECT_EQ(second.light.pixels, first.light.pixels);
    EXPECT_EQ(second.body.width, 5);
    EXPECT_EQ(second.bodyX, -7);
    EXPECT_EQ(second.poolY, 4);
    EXPECT_EQ(second.scale, 20.5f);

    // Half a file can't give back the whole picture, so the store has to notice this and draw a
    // third time.
    for (const auto& entry : std::filesystem::recursive_directory_iterator(folder)) {
        if (entry.is_regular_file()) std::filesystem::resize_file(entry.path(), entry.file_size() / 2);
    }
    EXPECT_EQ(store.Kept(key, draw).body.pixels, first.body.pixels);
    EXPECT_EQ(drawn, 3);
    std::filesystem::remove_all(folder);
}

}  // namespace dawn
