#include "game/screens/rewards/RewardPanel.h"

#include "framework/core/ServicesRegistry.h"
#include "framework/localization/Tokens.h"
#include "framework/ui/UiManager.h"
#include "game/cards/CardInfo.h"
#include "game/cards/interface/HeroScreens.h"
#include "game/screens/rewards/ChestContents.h"
#include "game/ui/ResourcePanels.h"

namespace dawn {

// ---- one reward ----

namespace {

CharacterCard* FindCard(CardID id) {
    const auto* cards = ServicesRegistry::Get<ICardCollectionForRewards>();
    return cards && id != CardID::None ? dynamic_cast<CharacterCard*>(cards->GetCard(id)) : nullptr;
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

void ExplainHero(CharacterCard& card, bool isWhole, const UIElementBase& shown) {
    const int shards = ServicesRegistry::Get<ICardCollectionForRewards>()->FullCharacterToShards();
    const LocalizableText about{isWhole ? "{rewards.hero.about}" : "{rewards.shards.about}", ""};
    ShowBubble(BubbleData::TitleMessageButton(card.Config().name.Localize(), about.Localize({Tokens::Amount(shards)}),
                                              [&card] {
                                                  UiManager::Get().ShowUiElement(
                                                      Screens::CardInfo, CardInfoScreenContext::PreviewOpen(card),
                                                      {.force = true});
                                              }),
               AlignSettings(shown));
}

void RewardPanel::OnPointerClick(PointerEvent&) {
    const auto reward = IsShowing() ? Context().GetShared<IRewardInfo>() : nullptr;
    if (!reward) return;
    if (onTap) return onTap();
    if (const auto* chest = dynamic_cast<const ChestRewardInfo*>(reward.get())) {
        auto* config = const_cast<ChestConfig*>(chest->config.Get());
        UiManager::Get().ShowUiElement(
            UiElementInfo::Of<ChestContentBubble>({.allowOther = true, .closesOnBack = true}), config,
            {.force = true, .align = AlignSettings(*this)});
    } else if (const auto* cardReward = dynamic_cast<const CardRewardInfo*>(reward.get())) {
        if (CharacterCard* card = FindCard(cardReward->id))
            ExplainHero(*card, dynamic_cast<const FullCardRewardInfo*>(cardReward), *this);
    } else {
        ShowBubble(ResourceBubble(reward.get()), AlignSettings(*this));
    }
}

void RewardPanel::Describe(Fields& fields) { FIELDS(picture, portrait, temporaryRewardIcon, label, plusAmountSign); }

}  // namespace dawn
