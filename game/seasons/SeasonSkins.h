#pragma once

#include "engine/motion/Curve.h"
#include "framework/ui/skins/SkinSwitcher.h"
#include "game/resources/Season.h"

// What looks different in each season. Content says how, and code only that there is a season:
//
//     parts: { header: { with: [{ class: "SkinableEventSkinReactor", skins: { Halloween: { look: "Pumpkin", color:
//     "#FFFFFF" } } }] } }
namespace dawn {

class ISkinableEventSkinReactor {
public:
    virtual ~ISkinableEventSkinReactor() = default;
    virtual void ActivateSkin(SkinableEventType type) = 0;
};

// On a panel: all reactors below it follow, except those of a panel that has a switcher of its own.
class SkinableEventSkinSwitcher : public Behaviour {
public:
    void ActivateSkin(SkinableEventType type);
    void ActivateCurrentSkin() { ActivateSkin(ISeason::Current()); }
};
// The same for the object of a screen or panel, as long as it is shown, whatever season comes.
void DressForSeason(SceneObject& panel, Lifetime& showing);

// A theme that isn't listed changes nothing.
class SkinableEventSkinReactor : public Behaviour, public ISkinableEventSkinReactor {
public:
    OrderedMap<SkinableEventType, SkinReactor::Skin> skins;
    void ActivateSkin(SkinableEventType type) override;
    void Describe(Fields& fields) override { FIELDS(skins); }
};

// Is there in these seasons only, or in all others.
class SkinableEventGameObjectReactor : public Behaviour, public ISkinableEventSkinReactor {
public:
    std::vector<SkinableEventType> entries;
    bool defaultState = false;
    void ActivateSkin(SkinableEventType type) override;
    void Describe(Fields& fields) override;
};

// What flies in the air.
class SkinableEventParticleReactor : public Behaviour, public ISkinableEventSkinReactor {
public:
    OrderedMap<SkinableEventType, Handle<Sprite>> sprites;
    OrderedMap<SkinableEventType, Color> colors;
    void ActivateSkin(SkinableEventType type) override;
    void Describe(Fields& fields) override;
};

// The colours of a GradientGraphic.
class SkinableEventGradientReactor : public Behaviour, public ISkinableEventSkinReactor {
public:
    OrderedMap<SkinableEventType, Gradient> gradients;
    void ActivateSkin(SkinableEventType type) override;
    void Describe(Fields& fields) override { FIELDS(gradients); }
};

}  // namespace dawn
