/*
 * Chooses how survivors look and builds their figures. Settings come from the city's blueprint or,
 * failing that, from the mode; a skin number then leads to a portrait or to a figure made
 * asynchronously. SkinController works later, on a finished figure: it blends an outfit with the
 * figure's first look and gives the result to the model.
 */
#include "game/survivors/AgentSkins.h"

#include <algorithm>

#include "engine/base/Fields.h"
#include "engine/models/figures/FigureModel.h"
#include "engine/random/Random.h"
#include "game/modes/VirodaMode.h"
#include "game/modules/Center.h"

namespace dawn {

void AgentSkin::Describe(Fields& fields) { FIELDS(picture, figure, female, portrait); }

void AgentSkinSettings::Describe(Fields& fields) {
    FIELDS(defaultFigure);
    // GetSkin relies on this: its fallback, number 0, must exist.
    FIELD(agentSkins, AtLeast(1));
    FIELDS(defaultMalePortrait, defaultFemalePortrait, firstSkinsToIgnoreInRandomization);
}

const AgentSkinSettings& AgentSkinSettings::Current() {
    const ICenter* center = ICenter::Current();
    if (const auto* own = center ? center->CenterEntity().GetStaticComponent<AgentSkinSettings>() : nullptr)
        return *own;
    const VirodaMode* mode = VirodaMode::Get();
    if (!mode) throw InvalidOperation("there are no cities, whose survivors have skins");
    return mode->GetEntity().Settings<AgentSkinSettings>();
}

const AgentSkin& AgentSkinSettings::GetSkin(int id) const {
    const bool exists = id >= 0 && id < static_cast<int>(agentSkins.size());
    // With 5 skins, both 7 and -1 give skin 0, so an old or odd number in a save still yields
    // somebody.
    return agentSkins[static_cast<size_t>(exists ? id : 0)];
}

SpriteSource AgentSkinSettings::GetPortrait(int id) const {
    const AgentSkin& skin = GetSkin(id);
    return skin.portrait.value_or(skin.female ? defaultFemalePortrait : defaultMalePortrait);
}

int AgentSkinSettings::RandomizeSkin() const {
    // With 3 skins to ignore, the numbers 0, 1 and 2 are not drawn.
    return Random::Engine().Int(firstSkinsToIgnoreInRandomization, static_cast<int>(agentSkins.size()));
}

Task<Handle<SceneObject>> AgentSkinSettings::CreateFigure(int id, Handle<SceneObject> parent,
                                                          CancellationToken cancel) const {
    const AgentSkin& skin = GetSkin(id);
    const bool hasOwn = !skin.figure.Reference().RuntimeKey().empty();
    GameObjectSource::Place place(parent);
    // The picture is copied into the lambda, as the figure may be made later. A template that
    // brings its own picture keeps it.
    place.prepare = [picture = skin.picture](SceneObject& figure) {
        FigureModel* model = figure.GetHereOrBelow<FigureModel>(true);
        if (model && !model->picture) model->picture = picture;
    };
    return (hasOwn ? skin.figure : defaultFigure).GetGameObjectAsync(place, cancel);
}

void SkinController::SkinEntry::Describe(Fields& fields) {
    FIELDS(skinType, hat, clothes, hatColor, top, trousers, skin);
}

void SkinController::Describe(Fields& fields) { FIELDS(skins); }

void SkinController::SetSkin(SkinType mask) {
    auto* model = Owner().GetHereOrBelow<FigureModel>(true);
    // Any common bit is a match: Patient_Sick_Any is 28, that is 4 + 8 + 16, and finds each of the
    // three degrees. When several outfits match, their order in skins decides.
    const auto entry = std::ranges::find_if(
        skins, [&](const SkinEntry& one) { return static_cast<int>(one.skinType) & static_cast<int>(mask); });
    if (!model || entry == skins.end()) return;
    // Kept from the first change on. Each outfit is built on this look and not on the last outfit,
    // so a hat from the last one goes when the next names none.
    if (!own) own = model->picture;
    if (!own) return;
    const FigureLook& look = FigureLook::Of(*own);
    auto dressed = std::make_shared<FigureLook>();
    // Copies just the body part of the look; what an outfit can change is set one by one below.
    static_cast<FigureBody&>(*dressed) = look;
    dressed->skeleton = look.skeleton;
    dressed->hat = entry->hat.value_or(look.hat);
    dressed->clothes = entry->clothes.value_or(look.clothes);
    dressed->hatColor = entry->hatColor.value_or(look.hatColor);
    dressed->top = entry->top.value_or(look.top);
    dressed->trousers = entry->trousers.value_or(look.trousers);
    // The alpha of the outfit's skin colour is its strength: 0.25 moves the skin a quarter of the
    // way to it. The target's alpha is set to 1 so that a weak tint does not make the skin
    // transparent.
    dressed->skin = entry->skin ? Lerp(look.skin, entry->skin->WithAlpha(1), entry->skin->a) : look.skin;
    model->picture = dressed.get();
    // The model gets a bare pointer, so worn keeps the look alive. It is replaced last, when the
    // model no longer points to the old one.
    worn = std::move(dressed);
}

}  // namespace dawn
