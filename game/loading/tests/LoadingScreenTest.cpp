/*
 * Tests the state of LoadingScreen without its picture: a tip that is asked for before there are
 * texts, and the text of a download from its start until Hide. Content, translations and downloads
 * are fed in by hand, and time moves on with `frame.Run`.
 */
#include "game/loading/LoadingScreen.h"

#include <gtest/gtest.h>

#include "engine/base/Types.h"
#include "engine/content/Assets.h"
#include "engine/content/Downloads.h"
#include "engine/frame/Frame.h"
#include "framework/assets/StartUpAssets.h"
#include "framework/core/MessageService.h"
#include "framework/localization/Localization.h"

namespace dawn {
namespace {

struct LoadingScreenTest : testing::Test {
    LoadingScreenTest() {
        Types::Get().Add<LoadingTips>();
        ServicesRegistry::Register(life, messages);
    }
    // Declared before `screen`, since LoadingScreen::Get takes the screen from the present frame.
    // A new fixture thus begins with a new screen.
    Frame frame;
    Lifetime life;
    MessageService messages;
    LoadingScreen& screen = LoadingScreen::Get();
};

TEST_F(LoadingScreenTest, ATipIsShownAsSoonAsThereAreAnyAndStaysUntilTheNextIsAskedFor) {
    screen.Show(0.15f, true, true);
    EXPECT_TRUE(screen.BeginsAnew());
    EXPECT_EQ(screen.Tip().Get(), "");
    Assets::Get().AddText("tips", R"({ labels: ["Unique"], LoadingTips: { Tips: { tips: ["{tip}"] } } })");
    Localization::Get().AddText("tips.txt", "{tip}\nen: Drink water.\nru: Пейте воду.\n");
    // Asks for no tip, yet shows one: the wish of the first Show is still due, as there was
    // nothing to choose from then.
    screen.Show(0.5f, false, false);
    EXPECT_FALSE(screen.BeginsAnew());
    EXPECT_EQ(screen.Tip().Get(), "Drink water.");
}

TEST_F(LoadingScreenTest, ADownloadIsFollowedToItsEnd) {
    screen.Show(0.5f, false, false);
    Downloads::Get().SetMissing("Audio", 5'767'168);
    SequenceSSM::CreateAndRun({DownloadAddressablesState("Audio", 7)});
    Downloads::Get().Receive("Audio", 2'621'440);
    // The text is polled every 0.1 seconds, so it follows what was received only after frames have
    // run.
    frame.Run(0.1);
    frame.Run(0.1);
    EXPECT_EQ(screen.DownloadText().Get(), "45% (2/5Mb)");
    Downloads::Get().Receive("Audio", 5'767'168);
    frame.Run(0.1);
    frame.Run(0.1);
    EXPECT_EQ(screen.DownloadText().Get(), "100%");
    screen.Hide();
    EXPECT_EQ(screen.DownloadText().Get(), "");
    EXPECT_EQ(DownloadProgressText(2'621'440, 5'767'168, SizeFormat::Kilobytes), "45% (2560/5632Kb)");
}

}  // namespace
}  // namespace dawn
