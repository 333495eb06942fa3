/*
 * Sets up a button that opens its screen, and switches it off at once if the game has no such
 * screen. The result of the condition goes into `isThere` before Refresh, which joins it with
 * IsOfUse; a subclass can thus keep the button away even while the condition is met.
 */
#include "game/screens/city/ScreenButton.h"

#include "framework/ui/UiManager.h"

namespace dawn {

void ScreenButton::OnShow() {
    if (!HasScreen(screen)) return Owner().SetActive(false);
    condition.Follow(showing, [this](bool isMet) {
        isThere = isMet;
        Refresh();
    });
    iconLoader.image = icon.Get();
    iconLoader.LoadImmediate(picture);
    text->Owner().SetActive(!caption.IsEmpty());
    text->SetKey(caption.Written());
    button->Clicks().Subscribe(showing, [this] { OnTap(); });
    if (attention) attention->ShowAt(Owner(), showing);
}

void ScreenButton::OnTap() { UiManager::Get().ShowUiElement(screen, {}, {.mode = mode}); }

void ScreenButton::Describe(Fields& fields) {
    FIELDS(screen, mode, condition, picture, caption, button, icon, text, attention);
}

}  // namespace dawn
