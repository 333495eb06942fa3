#include "game/seasons/SeasonSkins.h"

#include "engine/graphics/ParticleSystem.h"
#include "framework/core/SceneExtensions.h"
#include "framework/ui/skins/Shapes.h"
#include "game/seasons/SkinableEvent.h"

namespace dawn {

void SkinableEventSkinSwitcher::ActivateSkin(SkinableEventType type) {
    for (const auto& reactor :
         GetComponentsInHierarchyBelow<ISkinableEventSkinReactor, SkinableEventSkinSwitcher>(Owner())) {
        if (reactor) reactor->ActivateSkin(type);
    }
}

void DressForSeason(SceneObject& panel, Lifetime& showing) {
    auto* switcher = panel.Get<SkinableEventSkinSwitcher>();
    if (!switcher) switcher = &panel.Add<SkinableEventSkinSwitcher>();
    if (const auto* season = ServicesRegistry::Get<ISeason>()) {
        season->CurrentEventType().Subscribe(showing, [switcher] { switcher->ActivateCurrentSkin(); });
    }
}

void SkinableEventSkinReactor::ActivateSkin(SkinableEventType type) {
    if (const auto* skin = skins.Find(type)) skin->Apply(Owner());
}

void SkinableEventGameObjectReactor::ActivateSkin(SkinableEventType type) {
    const bool isListed = std::ranges::find(entries, type) != entries.end();
    Owner().SetActive(isListed != defaultState);
}
void SkinableEventGameObjectReactor::Describe(Fields& fields) { FIELDS(entries, defaultState); }

void SkinableEventParticleReactor::ActivateSkin(SkinableEventType type) {
    auto* particles = Owner().Get<ParticleSystem>();
    if (const auto* sprite = sprites.Find(type); sprite && particles) particles->sprite = *sprite;
    if (const Color* color = colors.Find(type); color && particles) particles->color = *color;
}
void SkinableEventParticleReactor::Describe(Fields& fields) { FIELDS(sprites, colors); }

void SkinableEventGradientReactor::ActivateSkin(SkinableEventType type) {
    auto* graphic = Owner().Get<GradientGraphic>();
    if (const Gradient* gradient = gradients.Find(type); gradient && graphic) graphic->gradient = *gradient;
}

void RegisterSeasonSkins(Types& types) {
    types.Add<SkinableEventSkinSwitcher>();
    types.Add<SkinableEventSkinReactor>();
    types.Add<SkinableEventGameObjectReactor>();
    types.Add<SkinableEventParticleReactor>();
    types.Add<SkinableEventGradientReactor>();
}

}  // namespace dawn
