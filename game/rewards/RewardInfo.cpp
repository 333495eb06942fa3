/*
 * Turns rewards as content describes them into rewards to claim, into what lists show, and into
 * shorter lists with like entries joined. An entry with an item is that item; otherwise a hero or
 * a rarity makes it a card, and the rest is currency. Showing and claiming are tied together by
 * two values that const methods write: rolledCard, the random hero who was shown, and joined, the
 * hero who came through this description.
 */
#include "game/rewards/RewardInfo.h"

#include <algorithm>

#include "framework/core/ServicesRegistry.h"

namespace dawn {

// ---- making them ----

Currency ToCurrency(ChestType type) {
    switch (type) {
        case ChestType::Common: return Currency::ChestCommon;
        case ChestType::Rare: return Currency::ChestRare;
        case ChestType::Epic: return Currency::ChestEpic;
        case ChestType::Legendary: return Currency::ChestLegendary;
        case ChestType::TotemRare: return Currency::ChestTotemsRare;
        case ChestType::TotemEpic: return Currency::ChestTotemsEpic;
        // A chest type without a currency of its own throws, so a new type needs a case here.
        default: throw ArgumentOutOfRange("chestType");
    }
}

RewardInfo RewardInfo::AbsoluteResource(Currency currency, BigNumber amount, bool round) {
    return Absolute(currency, amount, round);
}
RewardInfo RewardInfo::Card(CardRarity rarity, int amount, bool showPortrait) {
    RewardInfo info;
    info.rarity = rarity;
    info.amount = amount;
    info.showPortrait = showPortrait;
    return info;
}
// Leaves the rarity unset; RarityOf later asks the hero's card for it.
RewardInfo RewardInfo::Card(CardID card, int amount) {
    RewardInfo info;
    info.card = card;
    info.amount = amount;
    return info;
}
RewardInfo RewardInfo::Item(Currency id, int amount) {
    RewardInfo info;
    // Looked up at once, so an id that nobody supplies fails here and not when the reward is
    // claimed.
    info.item = RewardItemProvider::Get().Get(id);
    if (!info.item) throw InvalidOperation("nobody has a " + NameOf(id) + " to give");
    info.amount = amount;
    return info;
}

// Sorts ids by their number, so the ranges must follow the Currency enum. An id that fits nowhere
// becomes 10 gems, whatever amount was asked for.
RewardInfo RewardInfo::CreateFromId(Currency id, BigNumber amount) {
    if (IsBetween(id, 0, 17) || IsBetween(id, 50, 62) || IsArmy(id)) return AbsoluteResource(id, amount, true);
    if (IsBetween(id, 500, 502) || IsTimeSkip(id)) return Item(id, amount.AsInt());
    if (id == Currency::CardRare) return Card(CardRarity::Rare, amount.AsInt(), true);
    if (id == Currency::CardEpic) return Card(CardRarity::Epic, amount.AsInt(), true);
    return AbsoluteResource(Currency::Gems, 10, true);
}

// ---- what they are ----

dawn::RewardType RewardInfo::RewardType() const {
    if (item) return item->RewardType();
    return card != CardID::None || rarity ? dawn::RewardType::Card : dawn::RewardType::Currency;
}

BigNumber RewardInfo::GetCurrencyValue(Currency currency) const {
    return HasCurrency(currency) ? GetValue().amount : BigNumber::Zero;
}

bool RewardInfo::HasAmount() const {
    switch (RewardType()) {
        case dawn::RewardType::Currency:
        case dawn::RewardType::ModuleSkin:
        case dawn::RewardType::Production: return false;
        case dawn::RewardType::Card: return !isFullCharacter;
        default: return true;
    }
}

// Currency has to be asked first, because HasAmount denies it an amount too. What has none counts
// as 1: a whole hero is 1, while 5 shards are 5.
BigNumber RewardInfo::GetAmount() const { return IsCurrency() ? GetValue().amount : HasAmount() ? amount : 1; }

bool RewardInfo::ExistsInCurrentCenter() const {
    // Only what cities produce can be missing. Without a city, such a resource counts as missing.
    if (!IsCurrency() || !IsProductionResource(type)) return true;
    auto* city = ServicesRegistry::Get<IProductionResources>();
    return city && city->FindResource(type);
}

namespace {

// Returns null without a collection, where Cards() in Reward.cpp throws, so descriptions can still
// be made.
const ICard* FindCard(CardID id) {
    const auto* cards = ServicesRegistry::Get<ICardCollectionForRewards>();
    return cards ? cards->GetCard(id) : nullptr;
}
CardRarity RarityOf(CardID id, CardRarity otherwise) {
    const ICard* card = FindCard(id);
    return card ? card->Rarity() : otherwise;
}
// The hero's own rarity wins over the one written in content, and Rare is the last resort.
CardRarity RarityOf(const RewardInfo& info) { return RarityOf(info.card, info.rarity.value_or(CardRarity::Rare)); }

}  // namespace

bool RewardInfo::OutlivesCity() const {
    // Items and cards do not depend on the city; of the currencies, those named here do.
    return !IsCurrency() || !(IsCenterResource(type) || IsWaterOrOil(type) || type == Currency::CenterFood);
}

bool RewardInfo::IsSameTypeAs(const RewardInfo& other) const {
    if (RewardType() != other.RewardType()) return false;
    switch (RewardType()) {
        case dawn::RewardType::Currency: return type == other.type;
        // Compares the rarity alone: shards of two different Epic heroes are alike, which is why
        // JoinReward turns them into cards of no particular hero.
        case dawn::RewardType::Card: return RarityOf(*this) == RarityOf(other);
        case dawn::RewardType::Totem: return false;
        default: return item == other.item;
    }
}

// ---- what they become ----

namespace {

// Notes for the description it came from which hero joined. They share the handle, so AsItComes
// can go on showing him as a hero after the claim.
class HeroReward : public FullCardReward {
public:
    HeroReward(CardRarity rarity, CardID id, std::shared_ptr<Handle<const ICard>> joined)
        : FullCardReward(rarity, id), joined(std::move(joined)) {}
    void Claim(CurrencyAddContext context) override {
        // Has to come before the base class claims, since afterwards he is unlocked in either
        // case. Claiming again sets the note back to null.
        const ICard* hero = FindCard(Card());
        *joined = hero && !hero->IsUnlocked() ? hero : nullptr;
        FullCardReward::Claim(std::move(context));
    }

private:
    const std::shared_ptr<Handle<const ICard>> joined;
};

}  // namespace

std::shared_ptr<IReward> RewardInfo::CreateReward(bool silent) const {
    if (item) return item->CreateReward(amount, silent);
    if (!IsCard()) return std::make_shared<ResourceReward>(GetValue());
    // A hero named in content comes first, then the one whom AsRewardInfo drew, so that the player
    // gets whom he was shown. Otherwise the reward draws for itself.
    CardID known = card != CardID::None ? card : showPortrait ? rolledCard : CardID::None;
    CardRarity rolledFrom = RarityOf(*this);
    if (isFullCharacter) {
        // No note is needed here, because AsItComes looks only at heroes named in content.
        if (known == CardID::None) return std::make_shared<FullCardReward>(rolledFrom);
        // Made once and kept, so all rewards created from this description report to the same
        // handle.
        if (!joined) joined = std::make_shared<Handle<const ICard>>();
        return std::make_shared<HeroReward>(rolledFrom, known, joined);
    }
    return known != CardID::None ? std::make_shared<CardReward>(rolledFrom, known, amount)
                                 : std::make_shared<CardReward>(rolledFrom, amount);
}

std::shared_ptr<IRewardInfo> RewardInfo::AsRewardInfo() const {
    if (item) return item->AsRewardInfo(amount);
    if (!IsCard()) return std::make_shared<CurrencyRewardInfo>(*this);
    // A hero who had joined before is shown as the shards he brings. Those are no full character,
    // so this calls itself only once.
    if (const RewardInfo coming = AsItComes(); isFullCharacter && !coming.isFullCharacter) return coming.AsRewardInfo();
    CardID shown = card;
    // Without a named hero it was the rarity that made this a card, so it is set. Each call draws
    // again and replaces rolledCard, so the reward should be created after the last showing.
    if (card == CardID::None && showPortrait) shown = rolledCard = RollCard(*rarity);
    CardRarity shownRarity = RarityOf(*this);
    if (isFullCharacter) return std::make_shared<FullCardRewardInfo>(shownRarity, shown);
    return std::make_shared<CardRewardInfo>(shownRarity, shown, std::to_string(amount));
}

RewardInfo RewardInfo::AsAbsolute() const {
    return IsCurrency() ? RewardInfo(ManagedCurrencyInfo::AsAbsolute()) : *this;
}

RewardInfo RewardInfo::AsItComes() const {
    const ICard* hero = isFullCharacter && card != CardID::None ? FindCard(card) : nullptr;
    // He stays a hero while he has not joined, and also when it was this description that brought
    // him. Otherwise the list would turn into shards right after the claim.
    if (!hero || !hero->IsUnlocked() || (joined && joined->Get() == hero)) return *this;
    // The service needs no check, because FindCard has just found the hero through it.
    return Card(card, ServicesRegistry::Get<ICardCollectionForRewards>()->FullCharacterToShards());
}

void RewardInfo::Describe(Fields& fields) {
    ManagedCurrencyInfo::Describe(fields);
    // rolledCard and joined are left out, since they arise only while the game runs.
    FIELDS(item, card, rarity, isFullCharacter, showPortrait);
}

// ---- lists of them ----

std::vector<RewardInfo> JoinReward(const std::vector<RewardInfo>& rewards) {
    // Keeps the first entry of each kind in its place and gives it the sum: 5 water, 10 gems and 3
    // water become 8 water and 10 gems.
    std::vector<RewardInfo> joined;
    for (size_t i = 0; i < rewards.size(); ++i) {
        const RewardInfo& reward = rewards[i];
        // A totem is not of the same type even as itself, so the address is compared as well. Each
        // totem keeps its own entry.
        auto isSame = [&](const RewardInfo& other) { return &other == &reward || other.IsSameTypeAs(reward); };
        // Skips a kind that an earlier entry has already summed up.
        if (std::find_if(rewards.begin(), rewards.begin() + i, isSame) != rewards.begin() + i) continue;

        double sum = 0;
        for (const RewardInfo& other : rewards) {
            if (isSame(other)) sum += other.GetAmount().AsFloat();
        }
        BigNumber total = static_cast<float>(sum);
        switch (reward.RewardType()) {
            case RewardType::Currency: joined.push_back(RewardInfo::AbsoluteResource(reward.type, total, false)); break;
            case RewardType::Chest:
            case RewardType::TimeSkip:
                joined.push_back(reward);
                joined.back().amount = total.AsInt();
                break;
            case RewardType::Card: joined.push_back(RewardInfo::Card(RarityOf(reward), total.AsInt(), false)); break;
            case RewardType::Totem: joined.push_back(reward); break;
            default: joined.push_back(RewardInfo::AbsoluteResource(Currency::Gems, 10, true));
        }
    }
    return joined;
}

// Keeps the order, one reward for each entry, so results match those of AsRewardInfos by index.
Rewards CreateRewards(const std::vector<RewardInfo>& rewards, bool silent) {
    Rewards created;
    for (const RewardInfo& reward : rewards) created.push_back(reward.CreateReward(silent));
    return created;
}

// Random heroes shown here are remembered in the entries themselves. CreateRewards has to get the
// same list, not a copy made earlier, to give those heroes.
RewardInfos AsRewardInfos(const std::vector<RewardInfo>& rewards) {
    RewardInfos infos;
    for (const RewardInfo& reward : rewards) infos.push_back(reward.AsRewardInfo());
    return infos;
}

}  // namespace dawn
