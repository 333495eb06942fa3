/*
 * Adds up rewards by card, currency and time skip, and turns the totals into entries for a screen.
 * A reward chooses its own overload of Add through AddToSummary, and GetAll later walks the maps
 * that were filled that way. ListTogether does both in one go on a temporary summary, and counts
 * items such as chests beside it. Save writes the same maps, so the totals outlast a reload.
 */
#include "game/rewards/RewardSummary.h"

#include "framework/core/ServicesRegistry.h"
#include "framework/core/TypeAlias.h"
#include "game/rewards/RewardContainer.h"
#include "game/rewards/TimeSkips.h"

namespace dawn {

void RewardSummary::Add(const IReward& reward) { reward.AddToSummary(*this); }

void RewardSummary::Clear() {
    cards.Clear();
    fullCards.Clear();
    currencies.Clear();
    timeSkips.Clear();
}

RewardInfos RewardSummary::GetAll(const ICityStores* lastUnlockedCity) const {
    RewardInfos all;
    auto* collection = ServicesRegistry::Get<ICardCollectionForRewards>();
    auto rarityOf = [&](CardID id) {
        const ICard* card = collection ? collection->GetCard(id) : nullptr;
        // A card that cannot be found is still listed, as Rare.
        return card ? card->Rarity() : CardRarity::Rare;
    };
    for (const auto& [id, amount] : fullCards) {
        all.push_back(std::make_shared<FullCardRewardInfo>(rarityOf(id), id, amount));
    }
    for (const auto& [id, amount] : cards) {
        all.push_back(std::make_shared<CardRewardInfo>(rarityOf(id), id, std::to_string(amount)));
    }
    for (const auto& [id, amount] : currencies) {
        // Without a city, resources of a center take the plain currency entry below.
        if (IsCenterResource(id) && lastUnlockedCity) {
            all.push_back(
                std::make_shared<CenterLocalResourceRewardInfo>(*lastUnlockedCity, id, WholePieces(amount).ToString()));
        } else {
            all.push_back(std::make_shared<CurrencyRewardInfo>(id, WholePieces(amount).ToString()));
        }
    }
    auto* skips = ServicesRegistry::Get<TimeSkipController>();
    for (const auto& [type, amount] : timeSkips) {
        const TimeSkipConfig* config = skips ? skips->GetConfig(type) : nullptr;
        all.push_back(std::make_shared<TimeSkipRewardInfo>(config, std::to_string(amount)));
    }
    return all;
}

RewardInfos ListTogether(const Rewards& rewards, RewardSummary&& others) {
    OrderedMap<const IRewardItem*, int> items;
    for (const auto& reward : rewards) {
        others.Add(*reward);
        // Items are told apart by address, so two rewards of 2 and 3 of the same asset make one
        // entry of 5.
        if (const IRewardItem* item = reward->Item()) items[item] += reward->RewardAmount().AsInt();
    }
    RewardInfos all = others.GetAll(nullptr);
    for (const auto& [item, amount] : items) all.push_back(item->AsRewardInfo(amount));
    return all;
}

void RewardSummary::Save(SaveStream& s) {
    s.Map(cards);
    s.Map(currencies, [&](Currency& id, BigNumber& amount) {
        s(id);
        s.Object(amount);
    });
    s.Map(timeSkips);
    // Comes last and only since 2600: older data has no such map, and reading one would take bytes
    // that belong to something else.
    if (s.Since(2600)) s.Map(fullCards);
}

void RegisterRewards(Types& types) {
    types.Add<RewardSummary>(21114);
    types.Add<CardRarityUiConfig>();
    types.Add<RewardContainerConfig>();
    types.Add<TimeSkipConfig>();
    types.Add<TimeSkipSettings>(25015);
    types.Add<TimeSkipStatus>(25014);
    types.Add<TimeSkipController>(25013);
}

}  // namespace dawn
