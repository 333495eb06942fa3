/*
 * Runs loads through a frame and checks when they finish, what they give and what those who wait
 * for them are told. Loads are scripted by name, and each call of frame.Run brings scripted ones a
 * step nearer to their end. The last test takes downloads through missing, broken, resumed and
 * deleted content.
 */
#include "engine/content/Loads.h"

#include <gtest/gtest.h>

#include "engine/content/Downloads.h"
#include "engine/frame/Frame.h"

namespace dawn {

class LoadsTest : public testing::Test {
protected:
    LoadHandle Load(const std::string& name) {
        // The result is the count of works done so far, so it tells which load ran when, and works
        // tells how often.
        return Loads::Get().Start(name, [this] { return Value(++works); });
    }
    // What became of waiting for it: "" as long as it goes on.
    static Task<> Wait(LoadHandle load, std::string& outcome) {
        // The waiting goes on after this call has returned, so the coroutine has its own copy of
        // the handle.
        try {
            co_await load.Done();
            outcome = "done";
        } catch (const std::exception& error) {
            outcome = error.what();
        }
    }

    Frame frame;
    int works = 0;
};

TEST_F(LoadsTest, FollowTheirScript) {
    Loads::Get().Script("late", {.frames = 2});
    Loads::Get().Script("broken", {.frames = 1, .fails = true});
    Loads::Get().Script("never", {.never = true});
    std::string now, late, broken, never;
    LoadHandle load = Load("now");
    (void)Wait(load, now);
    EXPECT_EQ(now, "done") << "without a frame";
    EXPECT_EQ(load.Result<int>(), 1);

    load = Load("late");
    LoadHandle failing = Load("broken");
    (void)Wait(load, late);
    (void)Wait(failing, broken);
    (void)Wait(Load("never"), never);
    // Without success there is no value, and Get gives 0 for it.
    EXPECT_EQ(load.Result<int>(), 0);
    frame.Run(0.1);
    EXPECT_FALSE(load.IsDone());
    EXPECT_TRUE(failing.IsDone());
    EXPECT_FALSE(failing.HasSucceeded());
    EXPECT_EQ(broken, "broken could not be loaded");
    EXPECT_EQ(failing.Result<int>(), 0);
    frame.Run(0.1);
    EXPECT_EQ(late, "done");
    // The first work gave 1 to now. A load scripted to fail runs a work that only throws, so
    // broken did not count and late gets 2.
    EXPECT_EQ(load.Result<int>(), 2);
    EXPECT_EQ(never, "");
}

TEST_F(LoadsTest, CanBeFinishedInsideTheCall) {
    Loads::Get().ScriptOthers({.frames = 5});
    LoadHandle load = Load("late");
    load.FinishNow();
    EXPECT_EQ(load.Result<int>(), 1);
    // The fifth frame would finish the load, finds it done already and leaves it.
    for (int i = 0; i < 6; ++i) frame.Run(0.1);
    EXPECT_EQ(works, 1) << "loaded once";

    Loads::Get().Script("never", {.never = true});
    // A load that never ends has no work to run, so it can't be finished at once.
    EXPECT_THROW(Load("never").FinishNow(), InvalidOperation);
}

TEST_F(LoadsTest, EndWithTheirLastHolder) {
    Loads::Get().ScriptOthers({.frames = 1});
    std::string outcome;
    LoadHandle load = Load("late");
    (void)Wait(load, outcome);
    // Holders go from 1 to 2, then back to 1 and to 0. The third release meets a handle that is no
    // longer valid and does nothing.
    load.Hold();
    load.Release();
    EXPECT_TRUE(load.IsValid());
    load.Release();
    EXPECT_FALSE(load.IsValid());
    load.Release();
    frame.Run(0.1);
    EXPECT_EQ(works, 0);
    EXPECT_EQ(outcome, "cancelled") << "nobody waits for ever";
}

TEST_F(LoadsTest, DownloadsComeAsTheNetworkGives) {
    Downloads& downloads = Downloads::Get();
    // SizeOf tells what is still missing. Nothing is at first, so the download succeeds at once.
    EXPECT_EQ(downloads.SizeOf("Audio").Result<int64_t>(), 0);
    EXPECT_TRUE(downloads.Start("Audio").HasSucceeded());

    downloads.SetMissing("Audio", 100);
    LoadHandle load = downloads.Start("Audio");
    downloads.Receive("Audio", 60);
    EXPECT_EQ(load.BytesLoaded(), 60);
    EXPECT_EQ(load.BytesTotal(), 100);
    downloads.Break("Audio");
    EXPECT_EQ(load.Error(), "the download of Audio broke off");
    load.Release();

    EXPECT_EQ(downloads.SizeOf("Audio").Result<int64_t>(), 40) << "what came stays";
    load = downloads.Start("Audio");
    // Released before anything came, so the 40 received next belong to no running download and the
    // missing size stays.
    load.Release();
    downloads.Receive("Audio", 40);
    EXPECT_EQ(downloads.SizeOf("Audio").Result<int64_t>(), 40) << "broken off";
    load = downloads.Start("Audio");
    // 40 are missing and 50 come, which is enough to finish.
    downloads.Receive("Audio", 50);
    EXPECT_TRUE(load.HasSucceeded());

    double now = RealTime::Now();
    // The source reads the local now by reference, so adding to it moves the clock.
    RealTime::SetSource([&] { return now; });
    now += 50;
    // After 50 without use the content stays. After 110, more than the limit of 100, it is deleted
    // and all 100 bytes are missing again.
    downloads.DeleteUnused(100);
    EXPECT_EQ(downloads.SizeOf("Audio").Result<int64_t>(), 0);
    now += 60;
    downloads.DeleteUnused(100);
    EXPECT_EQ(downloads.SizeOf("Audio").Result<int64_t>(), 100);
    // Needed before the test ends, since the source refers to a local variable.
    RealTime::UseDeviceClock();
}

}  // namespace dawn
