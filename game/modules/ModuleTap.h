#pragma once

#include "framework/ui/UiManager.h"
#include "game/modules/MainModule.h"

namespace dawn {

// A module whose screen is like no other.
class IOwnModuleScreen {
public:
    virtual ~IOwnModuleScreen() = default;
    virtual UiElementType BuiltScreen() const = 0;
};

// To build it, or to bring it to its next level. Also over other screens.
inline void OpenModuleUpgrade(ModuleController& module) {
    const bool isMain = dynamic_cast<MainModuleController*>(&module) != nullptr;
    UiManager::Get().ShowUiElement(isMain ? UiElementType::MainModule_Upgrade : UiElementType::ModuleScreen_NotBuilt,
                                   &module, {.force = true});
}

// The screen that a tap on its building opens.
inline UiElementType ScreenOf(const ModuleController& module) {
    const bool isMain = dynamic_cast<const MainModuleController*>(&module) != nullptr;
    const auto* own = dynamic_cast<const IOwnModuleScreen*>(&module);
    if (!module.IsBuilt()) return isMain ? UiElementType::MainModule_Upgrade : UiElementType::ModuleScreen_NotBuilt;
    return own ? own->BuiltScreen() : isMain ? UiElementType::MainModule_Built : UiElementType::ModuleScreen_Built;
}
inline void OpenModule(ModuleController& module) {
    module.HasSomethingNew() = false;
    if (!module.TakeTap()) UiManager::Get().ShowUiElement(ScreenOf(module), &module);
}

// From another screen, which closes.
inline void GoToModule(ModuleController* module) {
    UiManager::Get().HideElementsExcept(TransitionMode::Force, {UiElementType::GameView});
    if (module) OpenModule(*module);
}

}  // namespace dawn
