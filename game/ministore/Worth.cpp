/*
 * Estimates in gems what rewards are worth, and how many gems a sum of money buys. A reward is
 * split by kind into chests, time skips, totems, cards and currencies, and OfOne prices one unit
 * of a currency. Chests and boxes lead back into WorthInGems for their contents, so the functions
 * call each other in turn. A result of 0 also stands for a price that nobody could tell.
 */
#include "game/ministore/Worth.h"

#include <algorithm>

#include "engine/content/Assets.h"
#include "game/cards/CharacterCardCollection.h"
#include "game/chests/Chests.h"
#include "game/inventory/InventoryService.h"
#include "game/ministore/MiniStore.h"
#include "game/modules/ConstructionController.h"
#include "game/purchases/PurchaseConfigs.h"
#include "game/totems/TotemRewards.h"

namespace dawn {

namespace {

// Zero means unknown here, so it must not win as the lowest price: 3 and 5 give 3, but 0 and 5
// give 5, because the sum is then just the known one.
double Cheaper(double known, double other) { return known > 0 && other > 0 ? std::min(known, other) : known + other; }

// A minute of all that the city makes, as the large boxes of supplies have it.
double MinuteOfWork() {
    // A box that costs 60 for 30 minutes makes a minute worth 2 gems; the best rate of all boxes
    // is taken.
    double least = 0;
    for (const TimeSkipConfig* box : Assets::Get().FindAll<TimeSkipConfig>())
        least = Cheaper(least, static_cast<double>(box->cost) / std::max(1, box->minutesToSkip));
    return least;
}

std::vector<ProductPanelInfo> SoldFor(Currency currency) {
    const auto* store = MiniInventoryController::Get();
    // GetOffers reads the amount at once, so a currency without data must be sorted out before.
    const ICurrencyData* isKept = Data(currency);
    return store && isKept ? store->GetOffers(currency).products : std::vector<ProductPanelInfo>();
}

double OfChest(const ChestConfig& chest) {
    // Totem chests go by their price, not by their drops. OfTotem derives a totem's worth from its
    // chest, and going through the drops would lead back there without end.
    if (IsTotem(chest.Type())) {
        const auto price = ServicesRegistry::Get<ChestMechanicController>()->GetGemPrice(chest);
        return price ? price->amount.AsFloat() : 0;
    }
    double all = 0;
    // Weighs each drop by its rate: 10 gems' worth at a rate of 0.5 adds 5.
    for (const ChestDropRate& drop : chest.DropRates()) all += WorthInGems(drop.reward) * drop.rate;
    return all;
}
double OfChest(ChestType type) {
    const ChestConfig* chest = ServicesRegistry::Get<ChestMechanicController>()->Settings().GetChest(type);
    return chest ? OfChest(*chest) : 0;
}

// They come in chests only.
double OfTotem() {
    const ChestConfig* chest =
        ServicesRegistry::Get<ChestMechanicController>()->Settings().GetChest(ChestType::TotemRare);
    double count = 0;
    for (const ChestDropRate& drop : chest ? chest->DropRates() : std::vector<ChestDropRate>())
        count += drop.reward.amount * drop.rate;
    // A chest for 100 gems that drops 4 totems on average makes each worth 25. A missing chest
    // leaves the count at 0, so it is never dereferenced.
    return count > 0 ? OfChest(*chest) / count : 0;
}

double OfCard(const RewardInfo& reward) {
    const RewardInfo card = reward.AsItComes();
    const CharacterCard* hero = card.card == CardID::None ? nullptr : &FindHero(card.card);
    // A card without a hero goes by the rarity in the reward, and by Rare where none is given.
    const CardRarity rarity = hero ? hero->Rarity() : card.rarity.value_or(CardRarity::Rare);
    const int shards = !card.isFullCharacter ? card.amount
                       : hero                ? hero->ShardsToStarLevel()
                                             : ICardCollection::OfAccount()->FullCharacterToShards();
    return shards * ResourceCoefSettings::RarityCoef(rarity);
}

double OfOne(Currency currency);

// A box costs what the small store asks, or what is in it.
double OfBox(const CurrencyConsumableItem& box) {
    for (const ProductPanelInfo& sold : SoldFor(box.ResourceCurrency())) {
        // A box that is sold for money has no price in gems, so it falls through to its contents.
        if (sold.rewardParentCurrency == box.Id() && sold.priceHard > 0) return sold.priceHard.AsFloat();
    }
    return WorthInGems(box.Contents(box.GetOneItemResourceAmount()));
}

double OfOne(Currency currency) {
    if (currency == Currency::Gems) return 1;
    if (IsConstructionTicket(currency))
        return MinuteOfWork() * ConstructionController::Get().TicketTimeInMinutes(currency);
    if (currency == Currency::JokerRare) return ResourceCoefSettings::RarityCoef(CardRarity::Rare);
    if (currency == Currency::JokerEpic) return ResourceCoefSettings::RarityCoef(CardRarity::Epic);
    if (currency == Currency::KeyChestEpic) return OfChest(ChestType::Epic);
    if (currency == Currency::KeyChestLegendary) return OfChest(ChestType::Legendary);
    const auto* inventory = InventoryService::Get();
    if (const auto* box = inventory ? As<CurrencyConsumableItem>(inventory->GetItem(currency)) : nullptr)
        return OfBox(*box);
    if (IsProductionResource(currency) && !IsWaterOrOil(currency)) {
        // Income is scaled by 60 to a minute's worth. If a minute is worth 2 gems and brings 300
        // units, one unit is worth 2 / 300. Without income there is nothing to divide by, and the
        // worth is 0.
        const BigNumber inMinute = Income(currency).maxIncome * 60;
        return inMinute > 0 ? (BigNumber(static_cast<float>(MinuteOfWork())) / inMinute).AsFloat() : 0;
    }
    double least = 0;
    for (const ProductPanelInfo& sold : SoldFor(currency)) {
        // Takes the best price per unit: 100 for 50 gems and 300 for 120 give 0.4. Packs without a
        // price in gems count as 0, which Cheaper passes over.
        if (sold.reward.amount > 0) least = Cheaper(least, (sold.priceHard / sold.reward.amount).AsFloat());
    }
    return least;
}

}  // namespace

double WorthInGems(const SingleCurrencyInstance& amount) { return amount.amount.AsFloat() * OfOne(amount.type); }

double WorthInGems(const RewardInfo& reward) {
    // Chests and time skips are told by their item, before the type of the reward is asked.
    if (const auto* chest = As<const ChestConfig>(reward.item.Get())) return reward.amount * OfChest(*chest);
    if (const auto* box = As<const TimeSkipConfig>(reward.item.Get())) return reward.amount * box->cost;
    if (reward.RewardType() == RewardType::Totem) return reward.amount * OfTotem();
    if (reward.IsCard()) return OfCard(reward);
    if (!reward.IsCurrency()) return 0;
    // One that is random is not drawn.
    if (reward.amountType == AmountType::AbsoluteRandom)
        return OfOne(reward.type) * (reward.minAmount + reward.maxAmount) / 2;
    return WorthInGems(reward.GetValue());
}

double WorthInGems(const std::vector<RewardInfo>& rewards) {
    double all = 0;
    for (const RewardInfo& reward : rewards) all += WorthInGems(reward);
    return all;
}

// As many of the largest pack as the money buys, then of the next one.
double GemsForMoney(int cents) {
    auto packs = Assets::Get().FindAll<GemsPurchaseConfig>();
    std::ranges::stable_sort(packs, std::greater(), &GemsPurchaseConfig::segmentationPrice);
    double gems = 0;
    for (const GemsPurchaseConfig* pack : packs) {
        // With 1099 cents and packs at 499 and 99, the first fits twice and leaves 101, the second
        // once and leaves 2. The 5 cents of grace can push the rest below zero, but not under -5,
        // so the next count doesn't turn negative.
        const int times = (cents + 5) / std::max(1, pack->segmentationPrice);  // $1.99 is twice $0.99
        gems += times * pack->gems;
        cents -= times * pack->segmentationPrice;
    }
    return gems;
}

}  // namespace dawn
