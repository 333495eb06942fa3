/*
 * Clears the way to another place by hiding everything but the game view and the active ground
 * screens, which are collected afresh on each call.
 */
#include "framework/ui/GiveWay.h"

namespace dawn {

void CloseWindows(TransitionMode mode) {
    std::vector<UiElementType> ground = {Screens::GameView};
    for (const auto& element : UiManager::Get().ActiveElements()) {
        if (As<IGroundScreen>(element.Get())) ground.push_back(element->Type());
    }
    UiManager::Get().HideElementsExcept(mode, ground);
}

void GoThere(Callback<void()> open) {
    CloseWindows();
    // The ground decides when `open` runs, which may be later.
    if (auto* ground = UiManager::Get().GetActiveUiElement<IGroundScreen>()) ground->LetThrough(std::move(open));
    else open();
}

void GiveWay() {
    if (UiManager::Get().IsLocked()) CloseWindows();
}

}  // namespace dawn
