#pragma once

#include <optional>

#include "game/rewards/Reward.h"

// Rewards as designers write them:
//
//     rewards: [
//         ["Gems", 50],                                             // so much of a currency
//         { type: "CenterFood", amountType: "Timed", minutes: 30 }, // what the player earns in half an hour
//         { item: "RareChest", amount: 2 },                         // an asset that can be given
//         { card: "Cook", amount: 10 },                             // shards of a hero's card
//         { card: "Cook", isFullCharacter: true },                  // the hero himself
//         { rarity: "Epic", amount: 3 },                            // shards of random heroes
//     ]
namespace dawn {

#define REWARD_TYPES(X)                                                                                              \
    X(Currency, 0) X(Chest, 1) X(TimeSkip, 2) X(Card, 3) X(ModuleSkin, 4) X(Production, 5) X(MergeTwo, 6) X(Totem, 7) \
    X(EventSkill, 8)
NAMED_ENUM(RewardType, int32_t, REWARD_TYPES)

#define CHEST_TYPES(X)                                                                                              \
    X(Common, 0) X(Rare, 1) X(Epic, 2) X(Legendary, 3) X(TotemRare, 10) X(TotemEpic, 11) X(RogueliteBronze, 20)     \
    X(RogueliteSilver, 21) X(RogueliteGold, 22)
NAMED_ENUM(ChestType, int32_t, CHEST_TYPES)

// The currency that stands for such a chest in rewards. Raises an error for chests of the roguelite, which have none.
Currency ToCurrency(ChestType type);

// An asset that can be given as a reward: a chest, a time skip, a totem, a module's skin.
class IRewardItem {
public:
    virtual ~IRewardItem() = default;
    virtual dawn::RewardType RewardType() const = 0;
    // A reward that is `silent` does not open a screen when it is claimed.
    virtual std::shared_ptr<IReward> CreateReward(int amount, bool silent) const = 0;
    virtual std::shared_ptr<IRewardInfo> AsRewardInfo(int amount) const = 0;
};
// Features offer the items that have a currency of their own, such as ChestRare or TimeSkip0.
using RewardItemProvider = Provider<const IRewardItem*>;
using IRewardItemSubProvider = ISubProvider<const IRewardItem*>;

struct RewardInfo : ManagedCurrencyInfo {
    Handle<const IRewardItem> item;
    CardID card = CardID::None;
    std::optional<CardRarity> rarity;  // for random cards
    bool isFullCharacter = false;
    // A random card is drawn when the reward is shown, and shown.
    bool showPortrait = false;
    mutable CardID rolledCard = CardID::None;
    // Who has joined by it. He is still seen on its card when that is paid.
    mutable std::shared_ptr<Handle<const ICard>> joined;

    RewardInfo() { amount = 1; }
    RewardInfo(const ManagedCurrencyInfo& currency) : ManagedCurrencyInfo(currency) {}

    static RewardInfo AbsoluteResource(Currency currency, BigNumber amount, bool round);
    static RewardInfo Card(CardRarity rarity, int amount, bool showPortrait);
    static RewardInfo Card(CardID card, int amount);
    static RewardInfo Chest(ChestType type, int amount) { return Item(ToCurrency(type), amount); }
    // Makes a reward of the item that the currency stands for, such as a chest for ChestRare.
    static RewardInfo Item(Currency id, int amount);
    // Makes a reward of whatever the currency stands for.
    static RewardInfo CreateFromId(Currency id, BigNumber amount);

    dawn::RewardType RewardType() const;
    bool IsCurrency() const { return RewardType() == dawn::RewardType::Currency; }
    bool IsCard() const { return RewardType() == dawn::RewardType::Card; }
    bool HasCurrency(Currency currency) const { return IsCurrency() && type == currency; }
    BigNumber GetCurrencyValue(Currency currency) const;
    // Whether screens write how many there are.
    bool HasAmount() const;
    // The amount. A random one is drawn anew.
    BigNumber GetAmount() const;
    // False for what only other cities make.
    bool ExistsInCurrentCenter() const;
    // Whether the player takes it along: it goes into no store of the city.
    bool OutlivesCity() const;
    bool IsSameTypeAs(const RewardInfo& other) const;

    std::shared_ptr<IReward> CreateReward(bool silent = false) const;
    // Each call may draw another card for the portrait. The reward that is created next gives the one drawn last.
    std::shared_ptr<IRewardInfo> AsRewardInfo() const;
    // Fixes an amount of currency at what it is now.
    RewardInfo AsAbsolute() const;
    // Gives the reward as the player would get it: a hero who has joined already comes as shards.
    RewardInfo AsItComes() const;

    void Describe(Fields& fields);
};

// Makes one reward of each kind, with the amounts added up.
std::vector<RewardInfo> JoinReward(const std::vector<RewardInfo>& rewards);

Rewards CreateRewards(const std::vector<RewardInfo>& rewards, bool silent = false);
RewardInfos AsRewardInfos(const std::vector<RewardInfo>& rewards);

}  // namespace dawn
