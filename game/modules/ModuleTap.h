#pragma once

#include "framework/ui/GiveWay.h"
#include "game/modules/MainModule.h"
#include "game/modules/ModuleScreenIds.h"

namespace dawn {

// A module whose screen is like no other.
class IOwnModuleScreen {
public:
    virtual ~IOwnModuleScreen() = default;
    virtual UiElementType BuiltScreen() const = 0;
};

// Opens the screen where the module is built or brought to its next level, also over other screens.
inline void OpenModuleUpgrade(ModuleController& module) {
    const bool isMain = dynamic_cast<MainModuleController*>(&module) != nullptr;
    UiManager::Get().ShowUiElement(isMain ? Screens::MainModule_Upgrade : Screens::ModuleScreen_NotBuilt, &module,
                                   {.force = true, .persistent = true});
}

// The screen that a tap on its building opens.
inline UiElementType ScreenOf(const ModuleController& module) {
    const bool isMain = dynamic_cast<const MainModuleController*>(&module) != nullptr;
    const auto* own = dynamic_cast<const IOwnModuleScreen*>(&module);
    if (!module.IsBuilt()) return isMain ? Screens::MainModule_Upgrade : Screens::ModuleScreen_NotBuilt;
    return own ? own->BuiltScreen() : isMain ? Screens::MainModule_Built : Screens::ModuleScreen_Built;
}

inline void OpenModule(ModuleController& module) {
    module.HasSomethingNew() = false;
    if (!module.TakeTap()) UiManager::Get().ShowUiElement(ScreenOf(module), &module);
}

// Closes the screen that the player is on, and opens that of the module.
inline void GoToModule(ModuleController* module) {
    GoThere([module = Handle(module)] {
        if (module) OpenModule(*module);
    });
}

inline void OnBuildingTapped(ModuleController& module) {
    const auto isAboutIt = [&module](const Handle<UIElementBase>& screen) {
        return screen->Context().Is<ModuleController>() && screen->Context().Get<ModuleController>() == &module;
    };
    if (std::ranges::none_of(UiManager::Get().ActiveElements(), isAboutIt)) GiveWay();
    OpenModule(module);
}

}  // namespace dawn
