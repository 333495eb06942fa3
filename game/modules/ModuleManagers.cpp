/*
 * Words what a hero does for a module, and finds the module that a hero manages. GetManagerEffect
 * hands the multiplier of the card to FormatEffect, which picks the notation by module type.
 * Modules are looked up in ICenter::Current(), which may be null, so both lookups test it first.
 */
#include "game/modules/ModuleManagers.h"

#include "framework/ui/values/UIHelper.h"
#include "game/modules/Center.h"
#include "game/modules/Module.h"
#include "game/modules/Places.h"

namespace dawn {

std::string ModuleManagersUIConfig::GetManagerLabel(ModuleType module) const {
    switch (module) {
        case ModuleType::OilModule: return fuel.Localize();
        case ModuleType::WatchTower: return tower.Localize();
        case ModuleType::Hospital: return hospital.Localize();
        case ModuleType::Canteen:
            if (ICenter::Current() && !ICenter::IsRoguelite()) {
                // The meal that it serves.
                if (auto* canteen = ICenter::Current()->FindModule(Places::Module_Canteen)) {
                    return canteen->ResourceSkin().Name();
                }
            }
            // Also reached outside roguelite when there is no current center or it has no canteen;
            // then the plain canteen text stands in for the meal.
            return (ICenter::IsRoguelite() ? production : canteen).Localize();
        default: return production.Localize();
    }
}

std::string ModuleManagersUIConfig::GetManagerEffect(const ICharacterCard& card, ModuleType module) const {
    if (module == ModuleType::Canteen && !ICenter::IsRoguelite()) return "";
    return FormatEffect(card.VirodaMultiplier(), module);
}

std::string ModuleManagersUIConfig::FormatEffect(BigNumber effectValue, ModuleType module) {
    switch (module) {
        case ModuleType::Hospital: return "+" + effectValue.ToString();
        // Here the value is a fraction of one: 0.25 becomes "25%".
        case ModuleType::WatchTower: return Format("{0}%", RoundToInt(effectValue.AsFloat() * 100));
        // Here the value is a multiplier, and only its part above 1 is shown: 1.5 is passed on as
        // 50.
        case ModuleType::OilModule: return UIHelper::FormatNumberDelta((effectValue - 1) * 100) + "%";
        default: return "×" + effectValue.ToString();
    }
}

ModuleController* ModuleManagersUIConfig::FindModule(CardID card) {
    if (!ICenter::Current()) return nullptr;
    for (ModuleController* module : ICenter::Current()->Modules()) {
        // Modules without a hero give null here and are passed over.
        const ICharacterCard* manager = module->ManagerInfo().Manager();
        if (manager && manager->ID() == card) return module;
    }
    return nullptr;
}

void ModuleManagersUIConfig::Describe(Fields& fields) { FIELDS(production, fuel, tower, hospital, canteen); }

}  // namespace dawn
