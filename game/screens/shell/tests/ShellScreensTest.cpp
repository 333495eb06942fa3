#include "engine/canvas/Widgets.h"
#include "engine/models/figures/FigureModel.h"
#include "framework/audio/AudioService.h"
#include "framework/presentation/EffectHandlers.h"
#include "framework/scenarios/StoryScreenIds.h"
#include "framework/ui/testing/ScreenTest.h"
#include "framework/ui/values/TemperatureSettings.h"
#include "game/account/AccountScreenIds.h"
#include "game/rating/RatingScreenIds.h"
#include "game/screens/shell/ConsentPopup.h"
#include "game/screens/shell/RateScreens.h"
#include "game/screens/shell/RegisterShellScreens.h"
#include "game/screens/shell/SettingsScreen.h"

namespace dawn {

class ShellScreensTest : public ScreenTest {
protected:
    ShellScreensTest() {
        RegisterFigures(Types::Get());
        RegisterPresentation(Types::Get());
        RegisterShellScreens(Types::Get());
        Assets::Get().AddFolder("content/figures");
    }
};

TEST_F(ShellScreensTest, SettingsAreAppliedAtOnceAndKept) {
    RegisterAudio(Types::Get());
    RegisterAudioService(Types::Get());
    Assets::Get().AddFolder("content/audio");
    SequenceSSM::CreateAndRun({AudioService::InitAudioService()});
    SettingsGroup& music = ServicesRegistry::Get<AudioService>()->GetGroup(SettingsGroupId::Music);
    const bool wasMuted = music.IsMuted();
    Open(Screens::Settings);
    EXPECT_EQ(Text("versionText").substr(0, 1), "v");
    Tap("musicToggle");
    EXPECT_NE(music.IsMuted(), wasMuted);
    EXPECT_EQ(host.device.settings.Get("Music", 1), wasMuted ? 1 : 0);

    const TemperatureMode mode = TemperatureSettings::Mode();
    Tap("temperatureToggle");
    EXPECT_NE(TemperatureSettings::Mode(), mode);
    DoubleClick("temperatureToggle");
    EXPECT_EQ(TemperatureSettings::Mode(), mode) << "it switches once";

    auto* screen = ui.GetActiveUiElement<SettingsScreen>();
    screen->languageDropdown->Set(1);
    EXPECT_EQ(Localization::Get().Language().Get(), "ru");
    screen->languageDropdown->Set(0);
}

TEST_F(ShellScreensTest, AStartThatNeedsTheTermsAcceptedWaitsForThatOnce) {
    host.device.settings.Set("cnsnt", 0);
    input.SwitchToRestricted();
    const auto gate = std::make_shared<ConsentPopupState>();
    const auto start = SequenceSSM::CreateAndRun({gate});
    Pass(1);
    for (int press = 0; press < 2; ++press) {
        Input::Get().KeyDown(Key::Escape);
        Pass();
    }
    gate->Retry();
    Pass(2);
    EXPECT_EQ(gate->GetConsentStatus(), ConsentStatus::Required);
    EXPECT_FALSE(start->IsFinished());
    Tap("accept");
    Pass(1);
    EXPECT_TRUE(start->IsCompleted());
    EXPECT_FALSE(ui.IsShowing(Screens::ConsentPopup));
    EXPECT_TRUE(input.RestrictedMode().Get());

    const auto next = std::make_shared<ConsentPopupState>();
    EXPECT_TRUE(SequenceSSM::CreateAndRun({next})->IsCompleted());
    EXPECT_EQ(next->GetConsentStatus(), ConsentStatus::ConsentedAlready);
}

TEST_F(ShellScreensTest, AHintLeavesFreeWhatItSpeaksOf) {
    struct Meant : UIElement<> {
        void OnShow() override {}
    };
    Types::Get().Add<Meant>();
    const Vector2 phone = Application::Get().windowSize;
    for (Vector2 size : {phone, Vector2{1920, 1080}}) {
        Application::Get().windowSize = size;
        Open(Screens::TutorialMessageScreen, LocalizableText("The thing is here."));
        const Rect usual = Find("box")->Rect()->WorldRect();
        ui.ShowUiElement(UiElementInfo::Of<Meant>({.allowOther = true}));
        Pass();
        SceneObject& control = Widgets::Box("pointer", ui.GetActiveUiElement<Meant>()->Owner(), "Outline");
        const Vector2 middle = usual.Center();
        Widgets::Float(control, {0.5f, 0.5f}, middle, {200, 120});
        Pass(1);
        EXPECT_FALSE(Find("box")->Rect()->WorldRect().Overlaps(control.Rect()->WorldRect())) << size.x;
        ui.HideAllElements();
        Pass();
    }
    Application::Get().windowSize = phone;
}

TEST_F(ShellScreensTest, TheRatingIsToldWhenTheScreenCloses) {
    struct Controller : Mortal, IRateAppController {
        std::string told;
        void OnRateResolved(int rating) override { told += std::to_string(rating) + " "; }
        void OnFeedbackResolved(bool gave) override { told += gave ? "yes " : "no "; }
        std::string Discord() const override { return "https://example.com/chat"; }
        std::string Email() const override { return "help@example.com"; }
    } controller;
    std::string copied;
    host.device.copyToClipboard = [&](const std::string& text) { copied = text; };

    Open(Screens::Rate, &controller);
    Input::Get().KeyDown(Key::Escape);
    Pass();
    Open(Screens::Rate, &controller);
    ui.GetActiveUiElement<RateScreen>()->stars[3]->Click();
    EXPECT_EQ(controller.told, "0 4 ");
    Open(Screens::RateFeedback, &controller);
    Tap("mailButton");
    Tap("close");
    EXPECT_EQ(controller.told, "0 4 yes ");
    EXPECT_EQ(copied, "help@example.com");
}

}  // namespace dawn
