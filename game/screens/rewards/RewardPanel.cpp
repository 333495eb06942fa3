#include "game/screens/rewards/RewardPanel.h"

#include "framework/core/ServicesRegistry.h"
#include "framework/localization/Tokens.h"
#include "framework/ui/ScreenParts.h"
#include "framework/ui/UiManager.h"
#include "game/cards/CharacterCard.h"
#include "game/ui/ResourcePanels.h"

namespace dawn {

// ---- one reward ----

namespace {

const CharacterCard* FindCard(CardID id) {
    const auto* cards = ServicesRegistry::Get<ICardCollectionForRewards>();
    return cards && id != CardID::None ? dynamic_cast<const CharacterCard*>(cards->GetCard(id)) : nullptr;
}

}  // namespace

void RewardPanel::OnShow(IRewardInfo& reward) {
    const auto* cardReward = dynamic_cast<const CardRewardInfo*>(&reward);
    const CharacterCard* card = cardReward ? FindCard(cardReward->id) : nullptr;
    pictureLoader.image = picture.Get();
    portraitLoader.image = portrait.Get();
    if (const SpriteSource icon = reward.Icon(); !icon.IsEmpty()) pictureLoader.LoadImmediate(icon);
    portrait->Owner().SetActive(card != nullptr);
    if (card) portraitLoader.LoadImmediate(card->Config().portrait);

    label->SetText((plusAmountSign ? "+" : "") + reward.Amount());
    const AmountType type = reward.AmountType();
    if (temporaryRewardIcon) {
        temporaryRewardIcon->SetActive(type == AmountType::Timed || type == AmountType::TimedRougelite);
    }
}

void RewardPanel::OnPointerClick(PointerEvent&) {
    const auto reward = IsShowing() ? Context().GetShared<IRewardInfo>() : nullptr;
    if (!reward) return;
    if (onTap) return onTap();
    if (const auto* chest = dynamic_cast<const ChestRewardInfo*>(reward.get())) {
        auto* config = const_cast<ChestConfig*>(chest->config.Get());
        UiManager::Get().ShowUiElement(UiElementInfo::Of<ChestContentBubble>({.allowOther = true}), config,
                                       {.force = true, .align = AlignSettings(*this)});
    } else if (const auto* cardReward = dynamic_cast<const CardRewardInfo*>(reward.get())) {
        const CharacterCard* card = FindCard(cardReward->id);
        if (!card) return;
        const bool isHero = dynamic_cast<const FullCardRewardInfo*>(cardReward) != nullptr;
        const int shards = ServicesRegistry::Get<ICardCollectionForRewards>()->FullCharacterToShards();
        const LocalizableText about{isHero ? "{rewards.hero.about}" : "{rewards.shards.about}", ""};
        ShowBubble(BubbleData::TitleMessage(card->Config().name.Localize(), about.Localize({Tokens::Amount(shards)})),
                   AlignSettings(*this));
    } else {
        ShowBubble(ResourceBubble(reward.get()), AlignSettings(*this));
    }
}

void RewardPanel::Describe(Fields& fields) {
    fields.Add("picture", picture);
    fields.Add("portrait", portrait);
    fields.Add("temporaryRewardIcon", temporaryRewardIcon);
    fields.Add("label", label);
    fields.Add("plusAmountSign", plusAmountSign);
}

// ---- what is in a chest ----

RewardInfos GetChestRewards(const ChestConfig& chest) {
    RewardInfos all;
    for (const ManagedCurrencyInfo& currency : chest.currencies) all.push_back(std::make_shared<CurrencyRewardInfo>(currency));

    struct Shards {
        CardRarity rarity;
        CardID card;
        int amount = 0;
    };
    std::vector<Shards> cards;
    for (const CardInfo& info : chest.cards) {
        const CardID shown = info.type == CardRollType::Selected ? info.card : CardID::None;
        const CardRarity rarity = info.GetCardRarity();
        auto same = std::ranges::find_if(cards, [&](const Shards& s) { return s.card == shown && s.rarity == rarity; });
        if (same == cards.end()) same = cards.insert(same, {rarity, shown});
        ++same->amount;
    }
    for (const Shards& shards : cards) {
        all.push_back(std::make_shared<CardRewardInfo>(shards.rarity, shards.card, std::to_string(shards.amount)));
    }

    for (const RewardInfo& reward : chest.rewards) all.push_back(reward.AsRewardInfo());
    if (chest.possibleReward) all.push_back(chest.possibleReward->AsRewardInfo());
    return all;
}

void ChestContentBubble::OnShow(ChestConfig& chest) {
    title->SetText(chest.Name());
    content->ShowAll(GetChestRewards(chest));
    HideOnAnyClick(*this);
}

void ChestContentBubble::Describe(Fields& fields) {
    fields.Add("title", title);
    fields.Add("content", content);
}

}  // namespace dawn
