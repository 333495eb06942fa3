/*
 * Gives needs their looks and dormitories their effect on rest. StatSkins finds the skin of a
 * need, and a skin finds its need again through the same lookup to open the right page. A
 * dormitory adds up its properties to say what one sleep gives.
 */
#include "game/modules/LivingModule.h"

#include "engine/content/Assets.h"
#include "framework/ui/GiveWay.h"
#include "framework/ui/Screens.h"
#include "framework/ui/UiManager.h"
#include "game/modules/Center.h"
#include "game/modules/ModuleScreenIds.h"

namespace dawn {

void StatSkin::Describe(Fields& fields) {
    ResourceSkin::Describe(fields);
    FIELDS(color);
}

Callback<void()> StatSkin::RedirectAction() const {
    for (StatType need : ValuesOf<StatType>()) {
        // A skin does not know its need, so it looks for itself by address among the normal and
        // the low skins. One that belongs to no need gets an empty action.
        if (&StatSkins::Of(need) != this && &StatSkins::Of(need, true) != this) continue;
        return [need] {
            GoThere([need] {
                const bool isEvent = ICenter::Current() && ICenter::Current()->EventId();
                const auto screen = isEvent ? Screens::EventStatInfo : Screens::StatInfo;
                UiManager::Get().ShowUiElement(screen, static_cast<int>(need), {.force = true});
            });
        };
    }
    return {};
}

const StatSkin& StatSkins::Of(StatType type, bool isLow) {
    static const StatSkin none;
    const auto* all = Assets::Get().FindUnique<StatSkins>();
    const auto* skin = all ? (isLow ? all->lowSkins : all->skins).Find(type) : nullptr;
    // A missing entry and an empty handle both end at the shared blank skin, so callers always get
    // a valid reference.
    return skin && *skin ? **skin : none;
}

void StatSkins::Describe(Fields& fields) { FIELDS(skins, lowSkins); }

std::string LivingModuleController::Name() const {
    const bool hasOwnNumber = GetEntity().GetStaticComponent<ModuleNameSettings>();
    // Index counts from 0, so the first room is shown with a 1.
    return hasOwnNumber ? BaseName() : Format("{0} {1}", BaseName(), Index() + 1);
}

std::vector<StatAmount> LivingModuleController::Needs() const {
    float sum = 0;
    // Properties that give 10 and 15 make 25 Rest for a sleep.
    for (const auto& property : Properties()) sum += property->Effect().AsFloat();
    return {{StatType::Rest, sum}};
}

Stream<Unit> LivingModuleController::OnNeedsChanged() const {
    return Merge(occupants.CountChanges().AsUnit(), beds.CountStream().AsUnit(), PropertyLevels());
}

}  // namespace dawn
