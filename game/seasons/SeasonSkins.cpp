/*
 * Passes the season's theme down a panel: a switcher on the panel hands it to the reactors below,
 * and each applies the appearance listed for that theme. DressForSeason repeats this when the
 * theme changes, for as long as the panel is shown.
 */
#include "game/seasons/SeasonSkins.h"

#include "framework/core/SceneExtensions.h"
#include "game/seasons/SkinableEvent.h"

namespace dawn {

void SkinableEventSkinSwitcher::ActivateSkin(SkinableEventType type) {
    for (const auto& reactor :
         GetComponentsInHierarchyBelow<SkinableEventSkinReactor, SkinableEventSkinSwitcher>(Owner())) {
        if (reactor) reactor->ActivateSkin(type);
    }
}

void DressForSeason(SceneObject& panel, Lifetime& showing) {
    auto* switcher = panel.Get<SkinableEventSkinSwitcher>();
    // A panel that is shown again reuses its switcher instead of getting a second one.
    if (!switcher) switcher = &panel.Add<SkinableEventSkinSwitcher>();
    if (const auto* season = ServicesRegistry::Get<ISeason>()) {
        season->CurrentEventType().Subscribe(showing, [switcher] { switcher->ActivateCurrentSkin(); });
    }
}

void SkinableEventSkinReactor::ActivateSkin(SkinableEventType type) {
    if (const auto* skin = skins.Find(type)) skin->Apply(Owner());
}

void RegisterSeasonSkins(Types& types) {
    types.Add<SkinableEventSkinSwitcher>();
    types.Add<SkinableEventSkinReactor>();
}

}  // namespace dawn
