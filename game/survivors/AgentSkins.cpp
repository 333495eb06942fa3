#include "game/survivors/AgentSkins.h"

#include "engine/base/Fields.h"
#include "engine/models/FigureModel.h"
#include "engine/random/Random.h"
#include "game/modes/VirodaMode.h"
#include "game/modules/Center.h"

namespace dawn {

void AgentSkin::Describe(Fields& fields) {
    fields.Add("picture", picture);
    fields.Add("figure", figure);
    fields.Add("female", female);
    fields.Add("portrait", portrait);
}

void AgentSkinSettings::Describe(Fields& fields) {
    fields.Add("defaultFigure", defaultFigure);
    fields.Add("agentSkins", agentSkins, AtLeast(1));
    fields.Add("defaultMalePortrait", defaultMalePortrait);
    fields.Add("defaultFemalePortrait", defaultFemalePortrait);
    fields.Add("firstSkinsToIgnoreInRandomization", firstSkinsToIgnoreInRandomization);
}

const AgentSkinSettings& AgentSkinSettings::Current() {
    const ICenter* center = ICenter::Current();
    if (const auto* own = center ? center->CenterEntity().GetStaticComponent<AgentSkinSettings>() : nullptr) return *own;
    const VirodaMode* mode = VirodaMode::Get();
    if (const auto* common = mode ? mode->GetEntity().GetStaticComponent<AgentSkinSettings>() : nullptr) return *common;
    throw InvalidOperation("the city has no skins for its survivors");
}

const AgentSkin& AgentSkinSettings::GetSkin(int id) const {
    const bool exists = id >= 0 && id < static_cast<int>(agentSkins.size());
    return agentSkins[static_cast<size_t>(exists ? id : 0)];
}

SpriteSource AgentSkinSettings::GetPortrait(int id) const {
    const AgentSkin& skin = GetSkin(id);
    return skin.portrait.value_or(skin.female ? defaultFemalePortrait : defaultMalePortrait);
}

int AgentSkinSettings::RandomizeSkin() const {
    return Random::Engine().Int(firstSkinsToIgnoreInRandomization, static_cast<int>(agentSkins.size()));
}

Task<Handle<SceneObject>> AgentSkinSettings::CreateFigure(int id, Handle<SceneObject> parent,
                                                          CancellationToken cancel) const {
    const AgentSkin& skin = GetSkin(id);
    const bool hasOwn = !skin.figure.Reference().RuntimeKey().empty();
    GameObjectSource::Place place(parent);
    place.prepare = [picture = skin.picture](SceneObject& figure) {
        FigureModel* model = figure.GetHereOrBelow<FigureModel>(true);
        if (model && !model->picture) model->picture = picture;
    };
    return (hasOwn ? skin.figure : defaultFigure).GetGameObjectAsync(place, cancel);
}

void SkinController::SkinEntry::Describe(Fields& fields) {
    fields.Add("skinType", skinType);
    fields.Add("picture", picture);
}

void SkinController::Describe(Fields& fields) { fields.Add("skins", skins); }

void SkinController::SetSkin(SkinType mask) {
    FigureModel* model = Owner().GetHereOrBelow<FigureModel>(true);
    for (const SkinEntry& entry : skins) {
        if (!(static_cast<int>(entry.skinType) & static_cast<int>(mask))) continue;
        if (model) model->picture = entry.picture;
        return;
    }
}

}  // namespace dawn
