#include "game/rewards/RewardDisplay.h"

#include "framework/core/ServicesRegistry.h"
#include "framework/localization/Tokens.h"
#include "framework/ui/UIHelper.h"

namespace dawn {

namespace {

// Shards of a rarity look like the currency that stands for them.
const ResourceSkin* CardSkin(CardRarity rarity) {
    return Skin(rarity == CardRarity::Rare ? Currency::CardRare : Currency::CardEpic);
}

}  // namespace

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
    if (IsNitraSkip(currency)) {
        int minutes = boxes ? boxes->GetNitraSkipInMinutes(currency) : 0;
        return skin->Description(Tokens::Append(tokens, Tokens::Amount(minutes)));
    }
    if (IsWaterSkip(currency) || IsOilSkip(currency)) {
        float share = boxes ? boxes->GetWaterOrOilSkipPercent(currency) : 0;
        return skin->Description(Tokens::Append(tokens, Tokens::Amount(UIHelper::AsIntPercent(share))));
    }
    return skin->Description(tokens);
}

SpriteSource CardRewardInfo::Icon() const {
    const ResourceSkin* skin = CardSkin(rarity);
    return skin ? skin->icon : SpriteSource();
}
std::string CardRewardInfo::Name() const {
    const ResourceSkin* skin = CardSkin(rarity);
    return skin ? skin->Name() : "";
}
std::string CardRewardInfo::Description(const TokenList&) const {
    const ResourceSkin* skin = CardSkin(rarity);
    return skin ? skin->Description() : "";
}

std::string CenterLocalResourceRewardInfo::Description(const TokenList& tokens) const {
    return skin ? skin->Description(Tokens::Append(tokens, Tokens::Module(center))) : "";
}

}  // namespace dawn
