/*
 * Checks by the clock that a tap speeds a sequence up and that a curtain drops a change which
 * another call has overtaken.
 */
#include "framework/ui/Screens.h"
#include "framework/ui/motions/Curtain.h"
#include "framework/ui/motions/Motions.h"
#include "framework/ui/popups/Confirmation.h"
#include "framework/ui/testing/ScreenTest.h"

namespace dawn {

class MotionsTest : public ScreenTest {};

TEST_F(MotionsTest, ATapHurriesALongAnimationOn) {
    Open(Screens::MessageBox, MessageBoxInfo{"Spin", "", ""});
    auto& element = *ui.GetActiveUiElement(Screens::MessageBox);
    float angle = 0;
    Sequence spin;
    // 90 degrees in 9 seconds are 10 in the first second. After the tap it runs three times as
    // fast, and 30 more make 40.
    spin.Append(To([&] { return angle; }, [&](float now) { angle = now; }, 90, 9).SetEase(Ease::Linear));
    TweenAccelerator accelerator;
    accelerator.Setup(spin).Play(element.Showing());
    accelerator.OnShow(element);
    Pass(1);
    EXPECT_NEAR(angle, 10, 0.5f);
    accelerator.OnClick();
    Pass(1);
    EXPECT_NEAR(angle, 40, 0.5f);
}

TEST_F(MotionsTest, BehindACurtainOnlyTheLastViewIsMade) {
    std::string views;
    auto curtain = std::make_unique<Curtain>();
    curtain->Change([&] { views += "city "; });
    // Shorter than the curtain's transition of 0.15 seconds, so the first change is still waiting
    // for the dark.
    Pass(0.1);
    curtain->Change([&] { views += "road "; });
    Pass(0.2);
    EXPECT_EQ(views, "road ");
    Pass(0.5);
    curtain->Change([&] { views += "yard "; });
    curtain->Open();
    Pass(0.5);
    EXPECT_EQ(views, "road ") << "whoever turns back at once sees nothing new";
}

}  // namespace dawn
