#pragma once

#include "game/modules/ModuleSettings.h"

namespace dawn {

class ModuleController;

// The hero who manages a module. He multiplies what it makes, and his level opens its workstations.
class ModuleManagerInfo {
public:
    ModuleManagerInfo() = default;
    ModuleManagerInfo(ICharacterCard* manager, const ModuleManagerSettings* settings)
        : manager(manager), settings(settings), effectIcon(settings ? settings->effectIcon : SpriteSource()) {}

    // Gives none for a module without a hero.
    ICharacterCard* Manager() const { return manager; }
    bool IsManagerExists() const { return manager != nullptr; }
    int Level() const { return manager ? manager->Level() : 1; }
    BigNumber VirodaMultiplier() const { return manager ? manager->VirodaMultiplier() : BigNumber::One; }
    int RequiredLevelForSlot(int index) const { return settings ? settings->GetRequiredLevel(index) : 0; }
    // Tells at once, and when his level changes. Without a manager it tells nothing.
    Stream<Unit> ManagerChanged() const { return manager ? manager->Level().Stream().AsUnit() : Stream<Unit>(); }

    const SpriteSource& EffectIcon() const { return effectIcon; }
    void SetEffectIcon(SpriteSource icon) { effectIcon = std::move(icon); }

    void SetModule(IManagedModule& module) const {
        if (manager) manager->SetModule(&module);
    }
    void ClearModule() const {
        if (manager) manager->SetModule(nullptr);
    }

private:
    ICharacterCard* manager = nullptr;
    const ModuleManagerSettings* settings = nullptr;
    SpriteSource effectIcon;
};

// How screens put into words what a hero does for a module.
class ModuleManagersUIConfig : public Asset {
public:
    LocalizableText production, fuel, tower, hospital, canteen;

    std::string GetManagerLabel(ModuleType module) const;
    // Gives no text for the canteen, whose hero chooses the meal instead.
    std::string GetManagerEffect(const ICharacterCard& card, ModuleType module) const;
    static std::string FormatEffect(BigNumber effectValue, ModuleType module);
    // The module of the loaded city that he manages, if any.
    static ModuleController* FindModule(CardID card);

    void Describe(Fields& fields) override;
};

}  // namespace dawn
