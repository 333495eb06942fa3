/*
 * Draws the star row, keeps the star and shard displays up to date, and puts a hero's faction,
 * role, rarity and work into pictures and words. The two elements subscribe to the card and redo
 * their contents when its values change, with `showing` bounding the subscription. FactionAndRole
 * and the free functions read the card once, so their callers have to ask again after a change.
 * Profession builds its text on the module that ModuleOf picks.
 */
#include "game/screens/heroes/HeroParts.h"

#include <algorithm>

#include "engine/base/Fields.h"
#include "engine/content/Assets.h"
#include "framework/entities/EntityBuilder.h"
#include "framework/localization/Tokens.h"
#include "framework/ui/popups/Bubble.h"
#include "game/cards/BattleRowsUIConfig.h"
#include "game/modules/Center.h"
#include "game/modules/Module.h"
#include "game/modules/ModuleManagers.h"
#include "game/rewards/RewardDisplay.h"

namespace dawn {

void StarsGraphic::Draw(Painter& painter, const Placed& place, Color tint) const {
    constexpr int inRow = 5, corners = 10;
    constexpr uint32_t tiers[] = {0xD98A4E, 0x8FB4E0, 0xFFD34E};
    // Levels 1 to 5 give tier 0, 6 to 10 tier 1 and 11 to 15 tier 2. The clamp keeps higher levels
    // on the last colour instead of reading past the array.
    const int tier = std::clamp((starLevel - 1) / inRow, 0, 2);
    // Counts from 1 within a tier, so that a full row stays full: level 5 gives 4 % 5 + 1 = 5,
    // level 6 starts again with 1, and level 7 gives 2. Level 0 lights none.
    const int lit = starLevel > 0 ? (starLevel - 1) % inRow + 1 : 0;
    const float step = place.rect.width / inRow, radius = std::min(step, place.rect.height) * 0.48f;
    std::vector<PaintVertex> vertices;
    std::vector<uint16_t> indices;
    // Appends one star as a fan of ten triangles: a vertex in the middle and ten around it.
    // Indices count from `first`, because all stars share one mesh.
    const auto add = [&](Vector2 center, Color color, float size) {
        const auto first = static_cast<uint16_t>(vertices.size());
        vertices.push_back({center, color, {}});
        for (int corner = 0; corner < corners; ++corner) {
            const float angle = Pi / 2 + 2 * Pi * static_cast<float>(corner) / corners;
            // Even corners are the tips, odd ones the notches between them, at 45 percent of the
            // reach.
            const float reach = size * (corner % 2 ? 0.45f : 1);
            vertices.push_back({center + Vector2{Cos(angle), Sin(angle)} * reach, color, {}});
            // The last corner joins the first again: for corner 9, next is 0. Without this the
            // star would have a gap.
            const int next = (corner + 1) % corners;
            for (int index : {0, 1 + next, 1 + corner}) indices.push_back(static_cast<uint16_t>(first + index));
        }
    };
    for (int star = 0; star < inRow; ++star) {
        const Vector2 center{place.rect.x + step * (static_cast<float>(star) + 0.5f), place.rect.Center().y};
        const bool isLit = star < lit;
        // The dark star goes in first and is larger, 1.1 against 0.8, so its edge stays visible as
        // an outline around the coloured one.
        if (isLit) add(center, Color::Hex(0x4A2C19) * tint, radius * 1.1f);
        add(center, Color::Hex(isLit ? tiers[tier] : 0xB59C72) * tint, radius * (isLit ? 0.8f : 0.9f));
    }
    painter.DrawMesh(place, vertices, indices, nullptr);
}

void CardStarsProgress::OnShow(CharacterCard& card) {
    // The flag counts as 0 or 1: with 4 stars and the flag set, five are lit. The card is captured
    // by reference and has to live as long as the subscription.
    card.StarLevel().Subscribe(showing,
                               [this, &card] { stars->starLevel = card.CurrentStarLevel() + incremectFakeLevel; });
}

void CardStarsProgress::Describe(Fields& fields) { FIELDS(stars, incremectFakeLevel); }

void ShardUnlockProgressBar::OnShow(CharacterCard& card) {
    // Both streams are needed, since the number after the slash depends on the star level and the
    // one before it on the shards.
    Merge(card.Shards().Stream(), card.StarLevel().Stream()).Subscribe(showing, [this, &card] {
        progressValue->SetText(Format("{0}/{1}", card.Shards().Get(), card.ShardsToStarLevel()));
        // Only the bar stops at full; the text goes on showing the real number of shards.
        progressBar->SetValue(std::min(card.Progress(), 1.0f));
    });
}

void ShardUnlockProgressBar::Describe(Fields& fields) { FIELDS(progressBar, progressValue); }

static void Explain(const SpriteLoader& picture, const std::string& text) {
    // The bubble is looked up on the object that carries the image. A sign without a BubbleInvoker
    // just stays without an explanation.
    SceneObject& sign = As<Behaviour>(picture.image.Get())->Owner();
    if (auto* bubble = sign.Get<BubbleInvoker>()) bubble->Show(BubbleData::MessageOnly(text));
}

void FactionAndRole::Show(const CharacterCard& card) {
    const CharacterCardConfig& hero = card.Config();
    factionBackground.loadedColor = Color::White().WithAlpha(0.14f);
    // Without a faction an empty source is loaded, so that the picture of a hero shown earlier
    // doesn't stay.
    factionBackground.LoadImmediate(hero.faction ? hero.faction->backgroundIcon : SpriteSource());
    factionIcon.LoadImmediate(hero.faction ? hero.faction->icon : SpriteSource());
    roleIcon.LoadImmediate(BattleRowsUIConfig::GetBattleRowIcon(hero.possibleRow));
    if (hero.faction) Explain(factionIcon, hero.faction->label.Localize());
    if (hero.Role()) {
        // The key is made from the name of the row, so renaming a row means renaming its text too.
        const std::string row = LocalizableText{"{heroes.row." + NameOf(hero.possibleRow) + "}"}.Localize();
        Explain(roleIcon, Format("{0}. {1}", hero.Role()->label.Localize(), row));
    }
}

void FactionAndRole::AddTo(Fields& fields) { FIELDS(factionBackground, factionIcon, roleIcon); }

bool IsReadyForStar(const CharacterCard& card) {
    return card.CanStarLevelUp() && card.AdditionalResourcesToLevel().CanSpend();
}

std::string RarityTitle(const CharacterCard& card) { return CardRarityUiConfig::Get(card.Rarity()).title.Localize(); }

const ModuleCommonSettings* ModuleOf(const CharacterCard& card) {
    // A module found through the managers comes first; the default one from the card's config is
    // only the fallback.
    if (const ModuleController* module = ModuleManagersUIConfig::FindModule(card.ID()))
        return &module->CommonSettings();
    const AssetId own = card.Config().defaultModule;
    // The settings are read from the blueprint itself, so no module has to be created for this.
    const EntityBuilder* blueprint = own ? EntityBuilder::Find(own) : nullptr;
    return blueprint ? blueprint->GetComponent<ModuleCommonSettings>() : nullptr;
}

std::string Profession(const CharacterCard& card) {
    const ModuleCommonSettings* module = ModuleOf(card);
    if (!module) {
        // A hero who isn't unlocked also counts as here when NeedUnlockOrUpgrade says so; others
        // without a module are somewhere else.
        const bool isHere = card.IsUnlocked() || card.NeedUnlockOrUpgrade();
        return LocalizableText{isHere ? "{heroes.noWork}" : "{heroes.somewhere}"}.Localize();
    }
    const auto& words = *Assets::Get().FindUnique<ModuleManagersUIConfig>();
    const ModuleType type = module->moduleType;
    const bool isSaid = !words.GetManagerEffect(card, type).empty();
    // For a hero who isn't unlocked the multiplier comes from his config, asked for 1, and not
    // from the card.
    const BigNumber effect = card.IsUnlocked() ? card.VirodaMultiplier() : card.Config().VirodaMultiplier(1);
    const std::string work = Format("{0}. {1} {2}", module->name.Localize(), words.GetManagerLabel(type),
                                    isSaid ? ModuleManagersUIConfig::FormatEffect(effect, type) : "");
    const LockedMode place = card.GetLockedMode();
    if (place.mode != LockedMode::Center) return work;
    return Format("{0}: {1}", LocalizableText{"{heroes.city}"}.Localize({Tokens::Amount(place.centerIndex)}), work);
}

}  // namespace dawn
