#pragma once

#include "engine/scene/Behaviour.h"
#include "framework/ui/skins/Appearance.h"
#include "game/resources/Season.h"

// What looks different in each season. Content says how, and code only that there is a season:
//
//     parts: { header: { with: [{ class: "SkinableEventSkinReactor", skins: { Halloween: { look: "Pumpkin", color:
//     "#FFFFFF" } } }] } }
namespace dawn {

// Stands on a panel: all reactors below it follow, except those of a panel that has a switcher of its own.
class SkinableEventSkinSwitcher : public Behaviour {
public:
    void ActivateSkin(SkinableEventType type);
    void ActivateCurrentSkin() { ActivateSkin(ISeason::Current()); }
};
// Dresses the object of a screen or panel for the season, as long as it is shown, whatever season comes.
void DressForSeason(SceneObject& panel, Lifetime& showing);

// Dresses its object as the season says. A theme that isn't listed changes nothing.
class SkinableEventSkinReactor : public Behaviour {
public:
    OrderedMap<SkinableEventType, Appearance> skins;
    void ActivateSkin(SkinableEventType type);
    void Describe(Fields& fields) override { FIELDS(skins); }
};

}  // namespace dawn
