#pragma once

#include "framework/core/Context.h"
#include "game/rewards/RewardDisplay.h"

// Rewards that can be claimed. RewardInfo.h describes them in content and makes them.
//
//     std::shared_ptr<IReward> reward = info.CreateReward();   // amounts and random cards are fixed here
//     reward->Modify(bonus);
//     reward->Claim(CurrencyAddContext::QuestReward(quest.Name()));
//     reward->OnAfterClaimed(&button);                         // it flies from there to where it is kept
namespace dawn {

class IRewardItem;
class RewardSummary;
class SceneObject;

// The places on the screen that rewards fly to.
#define REWARD_TARGETS(X)                                                                                            \
    X(Gems, 0) X(Cards, 1) X(Store, 2) X(Agents, 3) X(Other, 4) X(Event1Chips, 5) X(EverQuestResource, 6) X(Water, 7) \
    X(Oil, 8) X(ArmyMoto, 9) X(ArmyCars, 10) X(ArmyTrucks, 11) X(Inventory, 12) X(Gears, 13) X(MergeTwoEnergy, 14)    \
    X(DailyQuestsCoin, 15) X(BattlePassExp, 16) X(Skills, 17)
NAMED_ENUM(TargetType, int32_t, REWARD_TARGETS)
TargetType ToTargetType(Currency currency);

// One reward on its way: a picture, or for cards what lists show.
struct RewardClaimedSkin {
    TargetType targetType = TargetType::Other;
    SpriteSource sprite;
    std::shared_ptr<IRewardInfo> rewardInfo;
    BigNumber amount;
};
using RewardClaimedSkins = std::vector<RewardClaimedSkin>;
// Shows the amount with the currency's own picture.
RewardClaimedSkin ClaimedSkinOf(const SingleCurrencyInstance& amount);

// Makes rewards fly. They start at the sender, where there is one.
struct RewardsClaimedMessage : BaseContextMessage {
    RewardsClaimedMessage(SceneObject* sender, RewardClaimedSkins rewards, bool instantShow = false);

    const RewardClaimedSkins rewards;
    const bool instantShow;  // the rewards do not wait for those that fly already
};

class IReward : public Object {
public:
    // Analytics and summaries know the reward by these two.
    virtual Currency RewardId() const = 0;
    virtual BigNumber RewardAmount() const = 0;
    // Multiplies the amount, before it is claimed.
    virtual void Modify(float factor) {}
    // What claiming it would bring now.
    virtual Gain Brings() const { return {}; }
    // Grants the reward. Each call grants it again.
    virtual void Claim(CurrencyAddContext context = {}) = 0;
    // Shows the player what he got.
    virtual void OnAfterClaimed(SceneObject* sender = nullptr);
    virtual RewardClaimedSkins ClaimedSkin() const { return {}; }
    virtual void AddToSummary(RewardSummary& summary) const {}
    // What lists show of it where a summary knows nothing of such things: a chest, a totem.
    virtual const IRewardItem* Item() const { return nullptr; }
    // Says what a surprise turned out to be, each part with how it is shown. Nothing for what is known already.
    virtual std::vector<std::pair<std::shared_ptr<IReward>, std::shared_ptr<IRewardInfo>>> Reveal() const { return {}; }
};
using Rewards = std::vector<std::shared_ptr<IReward>>;

class ResourceReward : public IReward {
public:
    explicit ResourceReward(SingleCurrencyInstance reward) : reward(std::move(reward)) {}

    Currency RewardId() const override { return reward.type; }
    BigNumber RewardAmount() const override { return reward.amount; }
    void Modify(float factor) override { reward.amount *= factor; }
    Gain Brings() const override { return reward.Brings(); }
    void Claim(CurrencyAddContext context = {}) override { reward.Grant(std::move(context)); }
    RewardClaimedSkins ClaimedSkin() const override { return {ClaimedSkinOf(reward)}; }
    void AddToSummary(RewardSummary& summary) const override;

protected:
    SingleCurrencyInstance reward;
};

// A reward that goes to one city's own store, wherever the player is. A city without such a store gets nothing.
class CenterLocalResourceReward : public ResourceReward {
public:
    CenterLocalResourceReward(const ICityStores& center, SingleCurrencyInstance reward)
        : ResourceReward(std::move(reward)), center(center) {}

    Gain Brings() const override { return RoomFor(reward.amount, center.GetStore(reward.type)); }
    void Claim(CurrencyAddContext context = {}) override;
    void OnAfterClaimed(SceneObject* sender = nullptr) override;
    RewardClaimedSkins ClaimedSkin() const override;

private:
    const ICityStores& center;
};

// Shards: so many for one hero, or one each for so many random ones.
class CardReward : public IReward {
public:
    CardReward(CardRarity rarity, CardID id, int amount)
        : rarity(rarity), singleCardMode(true), amount(amount), types{id} {}
    CardReward(CardRarity rarity, int amount) : rarity(rarity), singleCardMode(false), amount(amount) { RollCards(); }

    const std::vector<CardID>& Types() const { return types; }

    Currency RewardId() const override;
    BigNumber RewardAmount() const override { return amount; }
    void Modify(float factor) override;
    void Claim(CurrencyAddContext context = {}) override;
    RewardClaimedSkins ClaimedSkin() const override;
    void AddToSummary(RewardSummary& summary) const override;

private:
    void RollCards();

    const CardRarity rarity;
    const bool singleCardMode;
    int amount;
    std::vector<CardID> types;
};

// A hero, who is introduced at once. Players who have him get shards instead.
class FullCardReward : public IReward {
public:
    FullCardReward(CardRarity rarity, CardID id) : rarity(rarity), card(id) {}
    // Gives a random hero of that rarity.
    explicit FullCardReward(CardRarity rarity);

    CardID Card() const { return card; }

    Currency RewardId() const override;
    BigNumber RewardAmount() const override { return 1; }
    void Claim(CurrencyAddContext context = {}) override;
    RewardClaimedSkins ClaimedSkin() const override;
    void AddToSummary(RewardSummary& summary) const override;

private:
    const CardRarity rarity;
    const CardID card;
    bool hasBeenUnlocked = false;
};

// Draws a hero whom random rewards may give; `None` when there is none of that rarity yet.
CardID RollCard(CardRarity rarity);

}  // namespace dawn
