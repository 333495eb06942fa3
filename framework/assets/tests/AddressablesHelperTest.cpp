/*
 * Checks how requests for one asset share a load, how long its result stays, and what cancelling,
 * failing and preloading do to it. Loads are scripted to take a number of frames, so a test asks,
 * runs frames and looks whether the task is done. Whether a later request is done at once shows if
 * someone still held the asset in between.
 */
#include "framework/assets/AddressablesHelper.h"

#include <gtest/gtest.h>

#include "engine/base/Types.h"
#include "engine/frame/Frame.h"

namespace dawn {

struct Picture : Asset {};

class AddressablesHelperTest : public testing::Test {
protected:
    AddressablesHelperTest() {
        Types::Get().Clear();
        Types::Get().Add<Picture>();
        Assets::Get().AddText("pictures", R"({ Picture: { Anna: {} } })");
        Loads::Get().Script("Anna", {.frames = 2});
    }
    ~AddressablesHelperTest() override { Types::Get().Clear(); }

    Task<Loaded<Picture>> Ask(CancellationToken cancel = {}) {
        return AddressablesHelper::Get().GetAssetAsync<Picture>(anna, cancel);
    }
    void PassFrames(int count) {
        for (int i = 0; i < count; ++i) frame.Run(0.01);
    }

    Frame frame;
    const AssetReference anna{"Anna"};
};

TEST_F(AddressablesHelperTest, AllShareOneLoadUntilTheLastLetsGo) {
    {
        Task<Loaded<Picture>> first = Ask();
        PassFrames(1);
        // Asked one frame later, yet done together with the first after two frames in all: it
        // joined the running load.
        Task<Loaded<Picture>> second = Ask();
        EXPECT_FALSE(first.IsDone());
        PassFrames(1);
        ASSERT_TRUE(first.IsDone() && second.IsDone());
        EXPECT_EQ(first.Result()->Name(), "Anna");
    }
    Loaded<Picture> kept;
    {
        Task<Loaded<Picture>> again = Ask();
        EXPECT_FALSE(again.IsDone()) << "nobody held it";
        PassFrames(2);
        kept = again.Result();
    }
    // `again` is gone, so `kept` alone holds the asset here.
    EXPECT_TRUE(Ask().IsDone());
}

TEST_F(AddressablesHelperTest, BeingCancelledOrFailingLeavesNothingBehind) {
    Lifetime showing;
    Task<Loaded<Picture>> dropped = Ask(showing);
    Task<Loaded<Picture>> kept = Ask();
    // Ends the first request alone; the load goes on for the second.
    showing.End();
    PassFrames(2);
    EXPECT_THROW((void)dropped.Result(), Cancelled);
    EXPECT_TRUE(kept.Result());

    Loads::Get().Script("Boris", {.fails = true});
    const AssetReference boris{"Boris"};
    Assets::Get().AddText("more", R"({ Picture: { Boris: {} } })");
    Task<Loaded<Picture>> failed = AddressablesHelper::Get().GetAssetAsync<Picture>(boris);
    // No frame has passed: a script without frames fails inside the call.
    EXPECT_TRUE(failed.HasFailed());
    EXPECT_FALSE(AddressablesHelper::Get().GetAssetSync<Picture>(boris));
    Loads::Get().Script("Boris", {});
    EXPECT_TRUE(AddressablesHelper::Get().GetAssetSync<Picture>(boris)) << "the next request loads anew";
}

TEST_F(AddressablesHelperTest, PreloadsWaitForWhoeverTakesThem) {
    AddressablesHelper::Get().PreloadAsset<Picture>(anna);
    PassFrames(2);
    // The temporary task takes the preloaded asset and drops it at the end of the statement, so
    // the next request has to load again.
    EXPECT_TRUE(Ask().IsDone());
    EXPECT_FALSE(Ask().IsDone()) << "taken and given back";

    AddressablesHelper::Get().PreloadAsset<Picture>(anna);
    PassFrames(2);
    AddressablesHelper::Get().UnloadUnusedAssets();
    EXPECT_FALSE(Ask().IsDone());
    EXPECT_TRUE(AddressablesHelper::Get().GetAssetSync<Picture>(anna)) << "finished inside the call";
}

}  // namespace dawn
