/*
 * Runs the download step as the one state of a sequence, with scripted sizes and downloads. What
 * the step tells the game is gathered from its messages in `problems` and `downloads`, and the
 * state of the machine shows whether start-up may go on. Time passes in frames of a tenth of a
 * second.
 */
#include "framework/assets/StartUpAssets.h"

#include <gtest/gtest.h>

#include "engine/content/Downloads.h"
#include "engine/frame/Frame.h"
#include "framework/core/Messages.h"

namespace dawn {
namespace {

struct StartUpAssetsTest : testing::Test {
    StartUpAssetsTest() {
        ServicesRegistry::Register(life, messages);
        messages.Receive<NoInternetMessage>().Subscribe(life, [this](auto& message) { problems.push_back(message); });
        messages.Receive<RemoteDownloadMessage>().Subscribe(life, [this] { ++downloads; });
    }
    void Pass(double seconds) {
        // The margin of 0.01 keeps rounding from adding a frame: 6.9 seconds are 69 frames.
        for (double passed = 0; passed < seconds - 0.01; passed += 0.1) frame.Run(0.1);
    }
    std::shared_ptr<SequenceSSM> Run() { return SequenceSSM::CreateAndRun({DownloadAddressablesState("Audio", 7)}); }

    Frame frame;
    Lifetime life;
    MessageService messages;
    std::vector<NoInternetMessage> problems;
    int downloads = 0;
};

TEST_F(StartUpAssetsTest, WhatIsThereIsNotFetched) {
    EXPECT_TRUE(Run()->IsCompleted());
    EXPECT_EQ(downloads, 0);
}

TEST_F(StartUpAssetsTest, ADownloadMayTakeLongButNotStandStill) {
    Downloads::Get().SetMissing("Audio", 1000);
    auto machine = Run();
    EXPECT_EQ(downloads, 1);
    // This takes 34.5 seconds in all, but each piece arrives within the 7 allowed and starts the
    // wait anew.
    for (int i = 0; i < 5; ++i) {
        Pass(6.9);
        Downloads::Get().Receive("Audio", 1);
    }
    EXPECT_TRUE(problems.empty());
    Pass(7.2);
    ASSERT_EQ(problems.size(), 1u);
    EXPECT_FALSE(machine->IsFinished());

    // Does what the player's retry would: the states sent with the message go back into the same
    // machine. Five pieces came before, so 995 complete the 1000.
    problems[0].loadingStateMachine->ReplaceStates(problems[0].retryStates);
    Downloads::Get().Receive("Audio", 995);
    Pass(0.1);
    EXPECT_TRUE(machine->IsCompleted()) << "only what was missing is fetched anew";
}

TEST_F(StartUpAssetsTest, NoAnswerAndABrokenDownloadAskThePlayerToTryAgain) {
    Loads::Get().Script("size of Audio", {.never = true});
    Run();
    Pass(7.2);
    EXPECT_EQ(problems.size(), 1u);
    Loads::Get().Script("size of Audio", {.fails = true});
    // A size that fails is reported inside the call, so no time has to pass.
    Run();
    EXPECT_EQ(problems.size(), 2u);
    Loads::Get().Script("size of Audio", {});
    Downloads::Get().SetMissing("Audio", 1000);
    Run();
    Downloads::Get().Break("Audio");
    Pass(0.1);
    EXPECT_EQ(problems.size(), 3u);
}

TEST_F(StartUpAssetsTest, InterruptingBreaksItOff) {
    Downloads::Get().SetMissing("Audio", 1000);
    auto machine = Run();
    machine->Cancel();
    EXPECT_TRUE(machine->IsFailed());
    // Longer than the timeout, yet a cancelled step neither complains nor takes what arrives: all
    // 1000 are still missing.
    Pass(10);
    Downloads::Get().Receive("Audio", 1000);
    EXPECT_TRUE(problems.empty());
    int64_t missing = Downloads::Get().SizeOf("Audio").Result<int64_t>();
    EXPECT_EQ(missing, 1000);
}

}  // namespace
}  // namespace dawn
