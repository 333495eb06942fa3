#pragma once

#include "framework/ui/UiManager.h"
#include "game/modules/Module.h"

namespace dawn {

// Opens the module's screen, as a tap on its building does.
inline void OpenModule(ModuleController& module) {
    module.HasSomethingNew() = false;
    const auto screen = module.IsBuilt() ? UiElementType::ModuleScreen_Built : UiElementType::ModuleScreen_NotBuilt;
    UiManager::Get().ShowUiElement(screen, &module);
}

// From another screen, which closes.
inline void GoToModule(ModuleController* module) {
    UiManager::Get().HideElementsExcept(TransitionMode::Force, {UiElementType::GameView});
    if (module) OpenModule(*module);
}

}  // namespace dawn
