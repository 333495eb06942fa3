#include "game/screens/shell/RegisterShellScreens.h"

#include "framework/ui/UiManager.h"
#include "game/screens/shell/ConsentPopup.h"
#include "game/screens/shell/PersonalAccountPopup.h"
#include "game/screens/shell/RateScreens.h"
#include "game/screens/shell/SettingsScreen.h"
#include "game/screens/shell/TutorialMessageScreen.h"

namespace dawn {

void RegisterShellScreens(Types& types) {
    AddScreen<SettingsScreen>(types, UiElementType::Settings);
    AddScreen<PersonalAccountPopup>(types, UiElementType::PersonalAccountPopup);
    AddScreen<ConsentPopup>(types, UiElementType::ConsentPopup, {.closesOnBack = false});
    AddScreen<RateScreen>(types, UiElementType::Rate);
    AddScreen<RateFeedbackScreen>(types, UiElementType::RateFeedback);
    AddScreen<TutorialMessageScreen>(types, UiElementType::TutorialMessageScreen, {.allowOther = true});
}

}  // namespace dawn
