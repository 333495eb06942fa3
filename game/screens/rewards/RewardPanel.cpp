/*
 * Fills the panel of one reward and explains the reward when it is tapped. OnShow sets the
 * picture, a hero's portrait or a totem, and the amount. OnPointerClick picks the bubble by the
 * type of the reward: the contents of a chest, a text about a hero or his shards, or the general
 * one for resources. Both find the hero through FindCard, and both take the reward from the
 * panel's context.
 */
#include "game/screens/rewards/RewardPanel.h"

#include "engine/canvas/Layout.h"
#include "engine/scene/RectTransform.h"
#include "framework/core/ServicesRegistry.h"
#include "framework/localization/Tokens.h"
#include "framework/ui/ScreenParts.h"
#include "framework/ui/UiManager.h"
#include "game/cards/CharacterCard.h"
#include "game/screens/rewards/ChestContents.h"
#include "game/screens/totems/TotemPanels.h"
#include "game/totems/TotemRewards.h"
#include "game/ui/ResourcePanels.h"

namespace dawn {

// ---- one reward ----

namespace {

// Gives null when there is no card collection, when the ID is None, as for cards known only by
// rarity, or when the collection's card is not a CharacterCard.
CharacterCard* FindCard(CardID id) {
    const auto* cards = ServicesRegistry::Get<ICardCollectionForRewards>();
    return cards && id != CardID::None ? dynamic_cast<CharacterCard*>(cards->GetCard(id)) : nullptr;
}

// Shows a totem in place of the picture, as large as that is. Few rewards are totems, so it is made for the first one.
void ShowTotem(Image& picture, const std::shared_ptr<IRewardInfo>& reward) {
    // The panel is looked for under the picture each time, so one made for an earlier totem is
    // used again, or hidden if the new reward is no totem.
    auto* panel = picture.Owner().GetHereOrBelow<TotemPanel>(true);
    if (!dynamic_cast<const ITotemRewardInfo*>(reward.get())) {
        if (panel) panel->Hide(TransitionMode::Force);
        return;
    }
    if (!panel) {
        constexpr float size = 140;
        panel = static_cast<TotemPanel*>(&BuildPanel(std::make_shared<TotemPanel>(), picture.Owner()));
        const auto* element = picture.Owner().Get<LayoutElement>();
        // The width comes from the layout element if it asks for one, otherwise from the rectangle
        // itself. The totem keeps its own size of 140 and is scaled to fit: a room of 70 gives a
        // scale of 0.5.
        const float room =
            element && element->preferred.x > 0 ? element->preferred.x : picture.Owner().Rect()->sizeDelta.x;
        panel->Owner().MakeRect().sizeDelta = {size, size};
        panel->Owner().SetLocalScale({room / size, room / size, 1});
    }
    // The picture is made transparent and not switched off, since the totem panel sits below it
    // and would disappear too.
    picture.color.a = 0;
    panel->Show(reward);
}

}  // namespace

void RewardPanel::OnShow(IRewardInfo& reward) {
    const auto* cardReward = dynamic_cast<const CardRewardInfo*>(&reward);
    const CharacterCard* card = cardReward ? FindCard(cardReward->id) : nullptr;
    // The loaders need their images before anything is loaded into them.
    pictureLoader.image = picture.Get();
    portraitLoader.image = portrait.Get();
    if (const SpriteSource icon = reward.Icon(); !icon.IsEmpty()) pictureLoader.LoadImmediate(icon);
    portrait->Owner().SetActive(card != nullptr);
    if (card) portraitLoader.LoadImmediate(card->Config().portrait);
    ShowTotem(*picture, Context().GetShared<IRewardInfo>());

    label->SetText((plusAmountSign ? "+" : "") + reward.Amount());
    const AmountType type = reward.AmountType();
    if (temporaryRewardIcon) {
        temporaryRewardIcon->SetActive(type == AmountType::Timed || type == AmountType::TimedRougelite);
    }
}

// The amount in the text is the number of shards that a whole hero is worth. A card collection
// must be registered; in OnPointerClick a found card already proves that.
void ExplainHero(const CharacterCard& card, bool isWhole, const UIElementBase& shown) {
    const int shards = ServicesRegistry::Get<ICardCollectionForRewards>()->FullCharacterToShards();
    const LocalizableText about{isWhole ? "{rewards.hero.about}" : "{rewards.shards.about}", ""};
    ShowBubble(BubbleData::TitleMessage(card.Config().name.Localize(), about.Localize({Tokens::Amount(shards)})),
               AlignSettings(shown));
}

void RewardPanel::OnPointerClick(PointerEvent&) {
    // Holding the shared pointer keeps the reward alive until the end of the tap, even if the
    // panel is given another one meanwhile.
    const auto reward = IsShowing() ? Context().GetShared<IRewardInfo>() : nullptr;
    if (!reward) return;
    if (onTap) return onTap();
    if (const auto* chest = dynamic_cast<const ChestRewardInfo*>(reward.get())) {
        // The bubble is a UIElement of a non-const ChestConfig, hence the cast.
        auto* config = const_cast<ChestConfig*>(chest->config.Get());
        UiManager::Get().ShowUiElement(
            UiElementInfo::Of<ChestContentBubble>({.allowOther = true, .closesOnBack = true}), config,
            {.force = true, .align = AlignSettings(*this)});
    } else if (const auto* cardReward = dynamic_cast<const CardRewardInfo*>(reward.get())) {
        // Without a hero to name, as for a card known only by rarity, the tap shows nothing.
        if (CharacterCard* card = FindCard(cardReward->id))
            ExplainHero(*card, dynamic_cast<const FullCardRewardInfo*>(cardReward), *this);
    } else {
        ShowBubble(ResourceBubble(reward.get()), AlignSettings(*this));
    }
}

void RewardPanel::Describe(Fields& fields) { FIELDS(picture, portrait, temporaryRewardIcon, label, plusAmountSign); }

}  // namespace dawn
