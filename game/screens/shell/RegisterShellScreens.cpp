#include "game/screens/shell/RegisterShellScreens.h"

#include "engine/base/Fields.h"
#include "engine/canvas/Controls.h"
#include "engine/system/Device.h"
#include "framework/localization/Tokens.h"
#include "framework/scenarios/StoryScreenIds.h"
#include "framework/ui/UiManager.h"
#include "framework/ui/popups/Notifications.h"
#include "game/account/AccountScreenIds.h"
#include "game/rating/RatingScreenIds.h"
#include "game/screens/shell/ConsentPopup.h"
#include "game/screens/shell/PersonalAccountPopup.h"
#include "game/screens/shell/RateScreens.h"
#include "game/screens/shell/SettingsScreen.h"
#include "game/screens/shell/TutorialMessageScreen.h"

namespace dawn {

namespace {

// Stands on a button that leads out of the game. Without an address, the button is not there.
class UrlButton : public Behaviour {
public:
    std::string url;
    void Describe(Fields& fields) override { FIELDS(url); }

protected:
    void OnStart() override {
        if (url.empty()) return Owner().SetActive(false);
        if (auto* button = Owner().Get<Button>())
            button->Clicks().Subscribe(UntilDestroyed(), [this] {
                Device::Get().openLink(url);
                // The browser may stay behind the game, or there may be none.
                const std::string address = url.substr(url.find("//") == url.npos ? 0 : url.find("//") + 2);
                ShowSuccess(LocalizableText{"{ui.address}"}.Localize({Tokens::Name(address)}));
            });
    }
};

}  // namespace

void RegisterShellScreens(Types& types) {
    types.Add<UrlButton>();
    types.Add<GuideSpeaksAt>();
    AddScreen<SettingsScreen>(types, Screens::Settings);
    AddScreen<PersonalAccountPopup>(types, Screens::PersonalAccountPopup);
    AddScreen<ConsentPopup>(types, Screens::ConsentPopup, {.closesOnBack = false});
    AddScreen<RateScreen>(types, Screens::Rate);
    AddScreen<RateFeedbackScreen>(types, Screens::RateFeedback);
    AddScreen<TutorialMessageScreen>(types, Screens::TutorialMessageScreen, {.allowOther = true});
}

}  // namespace dawn
