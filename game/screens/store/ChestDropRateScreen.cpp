/*
 * Lists the chances of rewards in one section per store chest, with the weightiest rewards on top.
 * The screen picks the StoreChestConfig entries out of the chest settings, a section sorts its
 * chest's drop rates by Importance, and an item panel draws one reward with its percentage. If a
 * chest came with the context, the screen scrolls to its section a frame later.
 */
#include "game/screens/store/ChestDropRateScreen.h"

#include <algorithm>

#include "engine/base/Fields.h"
#include "engine/frame/Timing.h"
#include "framework/core/ServicesRegistry.h"
#include "framework/ui/lists/Scrolling.h"
#include "framework/ui/values/UIHelper.h"
#include "game/cards/CharacterCardCollection.h"
#include "game/totems/TotemRewards.h"

namespace dawn {

void ChestDropRateItemPanel::OnShow(const ChestDropRate& item) {
    rewardPanel->Show(item.reward.AsRewardInfo());
    rateText->SetText(UIHelper::AsFloatPercent(item.rate, "F1"));
    const bool isHero = item.reward.isFullCharacter && item.reward.card != CardID::None;
    // Stays null unless the reward is a full character with a definite card. Both icons then get
    // an empty source instead of keeping the one set before.
    const CharacterCardConfig* hero = isHero ? &FindHero(item.reward.card).Config() : nullptr;
    factionIcon.LoadImmediate(hero && hero->faction ? hero->faction->icon : SpriteSource());
    roleIcon.LoadImmediate(hero && hero->Role() ? hero->Role()->icon : SpriteSource());
}

void ChestDropRateItemPanel::Describe(Fields& fields) { FIELDS(rewardPanel, rateText, factionIcon, roleIcon); }

// The most important rewards are listed first: the larger the number, the further up.
static int Importance(const RewardInfo& reward) {
    constexpr int MoreThanHeroes = 100000;
    const auto info = reward.AsRewardInfo();
    if (const auto* totem = dynamic_cast<const ITotemRewardInfo*>(info.get()))
        return MoreThanHeroes + static_cast<int>(totem->TotemSkin().Rarity());
    if (!reward.IsCard()) return reward.HasCurrency(Currency::CardStarLevelResource) ? 1 : 0;
    const CardRarity rarity =
        reward.card == CardID::None ? reward.rarity.value_or(CardRarity::Rare) : FindHero(reward.card).Rarity();
    // Rarity weighs most, then being a full hero, then the card's number. For rarity 2 and card 7
    // a full hero gets 20000 + 1000 + 7 = 21007, anything less 20008.
    return static_cast<int>(rarity) * 10000 + (reward.isFullCharacter ? 1000 : 1) + static_cast<int>(reward.card);
}

void ChestDropRateSectionPanel::OnShow(ChestConfig& chest) {
    const auto* sold = As<StoreChestConfig>(&chest);
    header->SetText(sold && sold->isFree ? LocalizableText{"{chest.free}"}.Localize() : chest.Name());
    auto rates = chest.DropRates();
    // Stable, so that rewards of equal importance, such as those at 0, keep the order that
    // DropRates gave them.
    std::ranges::stable_sort(rates, std::greater(), [](const ChestDropRate& item) { return Importance(item.reward); });
    layout->ShowAll(rates);
}

void ChestDropRateSectionPanel::Describe(Fields& fields) { FIELDS(header, layout); }

void ChestDropRateScreen::OnShow() {
    std::vector<ChestConfig*> chests;
    for (const auto& chest : ServicesRegistry::Get<ChestMechanicController>()->Settings().chests) {
        if (As<StoreChestConfig>(chest.Get())) chests.push_back(chest.Get());
    }
    sections->ShowAll(chests);
    // Finds nothing when the screen was opened without a chest, and the list then stays where it
    // is.
    const auto chosen = std::ranges::find(chests, Context().Get<ChestConfig>());
    if (chosen == chests.end()) return;
    // The index is copied because the local list of chests is gone when this runs.
    AfterFrames(1).Subscribe(showing, [this, index = static_cast<size_t>(chosen - chests.begin())] {
        const auto* section = dynamic_cast<ChestDropRateSectionPanel*>(sections->Reveal(index));
        if (section)
            ScrollItemToSpecificOffset(*sections->Owner().GetAbove<ScrollView>(), section->header->Owner(), 61);
    });
}

void ChestDropRateScreen::Describe(Fields& fields) { FIELDS(sections); }

}  // namespace dawn
