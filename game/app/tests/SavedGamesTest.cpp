#include "engine/system/Files.h"
#include "framework/saves/AllSavesController.h"
#include "game/app/tests/AppTest.h"

namespace dawn {
namespace {

// A game that was saved by an earlier version. Nobody changes that file.
TEST_F(AppTest, AThirdMonthOfAnEarlierVersionGoesOn) {
    const std::string save = *ReadFile("benchmarks/ThirdMonth.sve");
    ASSERT_TRUE(ReplaceFile(Saves() + "autosave.sve", save));
    Start();
    EXPECT_FALSE(FileExists(Saves() + "autosave.sve.unreadable-1"));
    EXPECT_EQ(Instance().SessionState(), SessionState::InGame);
    EXPECT_GT(Instance().SessionsCount(), 1);

    // It is read to the last byte: whoever reads less or more than was written reads something else.
    constexpr size_t checksum = 12;
    const auto cut = SaveMeta::FromCloud(SaveMeta::WithChecksum(save.substr(0, save.size() - checksum - 1)));
    EXPECT_TRUE(cut->ReadSaveData().error);
}

}  // namespace
}  // namespace dawn
