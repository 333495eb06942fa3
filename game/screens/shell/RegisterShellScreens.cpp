#include "game/screens/shell/RegisterShellScreens.h"

#include "engine/base/Fields.h"
#include "engine/canvas/Controls.h"
#include "engine/system/Device.h"
#include "framework/ui/UiManager.h"
#include "game/screens/shell/ConsentPopup.h"
#include "game/screens/shell/PersonalAccountPopup.h"
#include "game/screens/shell/RateScreens.h"
#include "game/screens/shell/SettingsScreen.h"
#include "game/screens/shell/TutorialMessageScreen.h"

namespace dawn {

namespace {

// On a button that leads out of the game.
class UrlButton : public Behaviour {
public:
    std::string url;
    void Describe(Fields& fields) override { FIELD(url, Required()); }

protected:
    void OnStart() override {
        if (auto* button = Owner().Get<Button>())
            button->Clicks().Subscribe(UntilDestroyed(), [this] { Device::Get().openLink(url); });
    }
};

}  // namespace

void RegisterShellScreens(Types& types) {
    types.Add<UrlButton>();
    AddScreen<SettingsScreen>(types, UiElementType::Settings);
    AddScreen<PersonalAccountPopup>(types, UiElementType::PersonalAccountPopup);
    AddScreen<ConsentPopup>(types, UiElementType::ConsentPopup, {.closesOnBack = false});
    AddScreen<RateScreen>(types, UiElementType::Rate);
    AddScreen<RateFeedbackScreen>(types, UiElementType::RateFeedback);
    AddScreen<TutorialMessageScreen>(types, UiElementType::TutorialMessageScreen, {.allowOther = true});
}

}  // namespace dawn
