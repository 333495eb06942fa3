/*
 * Supplies the pictures, names and descriptions that lists of rewards show. Currencies take them
 * from the skin found for their id, cards from the content's settings for their rarity, and goods
 * of one city from the skin that this city gave. Without a skin, texts and pictures come out empty
 * and nothing throws.
 */
#include "game/rewards/RewardDisplay.h"

#include "engine/content/Assets.h"
#include "framework/core/ServicesRegistry.h"
#include "framework/localization/Tokens.h"
#include "framework/localization/UnitWords.h"
#include "framework/ui/values/UIHelper.h"

namespace dawn {

SpriteSource CurrencyRewardInfo::Icon() const {
    const IResourceSkin* skin = ProductionOrResourceSkin(currency);
    return skin ? skin->Icon() : SpriteSource();
}
std::string CurrencyRewardInfo::Name() const {
    const IResourceSkin* skin = ProductionOrResourceSkin(currency);
    return skin ? skin->Name() : "";
}
Callback<void()> CurrencyRewardInfo::RedirectAction() const {
    const IResourceSkin* skin = ProductionOrResourceSkin(currency);
    return skin ? skin->RedirectAction() : IRewardInfo::RedirectAction();
}

std::string CurrencyRewardInfo::Description(const TokenList& tokens) const {
    const IResourceSkin* skin = ProductionOrResourceSkin(currency);
    if (!skin) return "";
    auto* boxes = ServicesRegistry::Get<ISkipBoxes>();
    // The minutes go in both as a number and as a formatted time, so the text may use either.
    // Without the box service both are made from 0.
    if (IsNitraSkip(currency)) {
        int minutes = boxes ? boxes->GetNitraSkipInMinutes(currency) : 0;
        const std::string time = TwoSectionsTime(TimeSpan::FromMinutes(minutes), false);
        return skin->Description(Tokens::Append(Tokens::Append(tokens, Tokens::Amount(minutes)), Tokens::Time(time)));
    }
    if (IsWaterSkip(currency) || IsOilSkip(currency)) {
        // The service gives a share from 0 to 1, while the text gets whole per cent: 0.25 becomes
        // 25.
        float share = boxes ? boxes->GetWaterOrOilSkipPercent(currency) : 0;
        return skin->Description(Tokens::Append(tokens, Tokens::Amount(UIHelper::AsIntPercent(share))));
    }
    return skin->Description(tokens);
}

// ---- cards ----

void RarityInfo::IconPair::Describe(Fields& fields) { FIELDS(simple, random); }
void RarityInfo::Describe(Fields& fields) { FIELDS(shardIcons, fullIcons, title, description); }
void CardRarityUiConfig::Describe(Fields& fields) { FIELDS(rare, epic); }

const RarityInfo& CardRarityUiConfig::Get(CardRarity rarity) {
    // Handed out by reference when the content has no such config, so it has to outlive the call.
    static const RarityInfo plain;
    const auto* config = Assets::Get().FindUnique<CardRarityUiConfig>();
    if (!config) return plain;
    return rarity == CardRarity::Rare ? config->rare : config->epic;
}

static SpriteSource IconFor(CardID id, const RarityInfo::IconPair& icons) {
    return id == CardID::None ? icons.random : icons.simple;
}
SpriteSource CardRewardInfo::Icon() const { return IconFor(id, CardRarityUiConfig::Get(rarity).shardIcons); }
SpriteSource FullCardRewardInfo::Icon() const { return IconFor(id, CardRarityUiConfig::Get(rarity).fullIcons); }
// Only the hero himself is called one: so many shards may be of so many heroes.
std::string CardRewardInfo::Name() const {
    // The base class asks for its own subclass here, because FullCardRewardInfo overrides nothing
    // but the icon.
    if (dynamic_cast<const FullCardRewardInfo*>(this)) return CardRarityUiConfig::Get(rarity).title.Localize();
    // The key contains the name of the enum value, so renaming a rarity also means renaming its
    // text.
    return LocalizableText{"{rewards.shards." + NameOf(rarity) + "}"}.Localize();
}
std::string CardRewardInfo::Description(const TokenList&) const {
    return CardRarityUiConfig::Get(rarity).description.Localize();
}

std::string CenterLocalResourceRewardInfo::Description(const TokenList& tokens) const {
    // The city's name was copied when this was made, so the city itself is not needed any more.
    return skin ? skin->Description(Tokens::Append(tokens, Tokens::Module(center))) : "";
}

}  // namespace dawn
