/*
 * Pairs each way of giving totems with a reward that is claimed and an info that is shown.
 * TotemList makes its own pair in CreateReward and AsRewardInfo, and Reveal turns a random reward
 * into certain ones of one totem each. Rewards and infos keep references to the configs or lists
 * and do not own them, so that content must outlive them.
 */
#pragma once

#include "game/totems/Totem.h"

// Totems as rewards: a certain one, or so many from a list by chance.
namespace dawn {

// One reward of { item: "AncientTotems", amount: 3 } is three draws.
class TotemList : public Asset, public IRewardItem {
public:
    SpriteSource previewIcon;
    std::vector<Handle<TotemConfig>> configs;
    LocalizableText title, description;
    // The preview cannot know what will be drawn, so type and rarity are set apart from the
    // configs; these defaults name no real type or rarity.
    TotemType previewType = TotemType::Random;
    TotemRarity previewRarity = TotemRarity::Default;

    // Needs at least one config, which Describe demands of content.
    const TotemConfig& GetRandom() const;

    dawn::RewardType RewardType() const override { return dawn::RewardType::Totem; }
    std::shared_ptr<IReward> CreateReward(int amount, bool silent) const override;
    std::shared_ptr<IRewardInfo> AsRewardInfo(int amount) const override;

    void Describe(Fields& fields) override;
};

class SpecificTotemReward : public IReward {
public:
    SpecificTotemReward(const TotemConfig& totem, int amount) : totem(totem), amount(amount) {}
    const TotemConfig& totem;

    Currency RewardId() const override { return Currency::TotemItem; }
    BigNumber RewardAmount() const override { return amount; }
    void Claim(CurrencyAddContext context = {}) override;
    // Shows one entry with the whole amount, unlike the random reward, which shows one for each
    // draw.
    RewardClaimedSkins ClaimedSkin() const override;
    const IRewardItem* Item() const override { return &totem; }

private:
    const int amount;
};

class RandomTotemReward : public IReward {
public:
    RandomTotemReward(const TotemList& list, int amount) : totemList(list), amount(amount) {}
    const TotemList& totemList;

    Currency RewardId() const override { return Currency::TotemItem; }
    BigNumber RewardAmount() const override { return amount; }
    // Draws anew on each call, and grants what it draws.
    void Claim(CurrencyAddContext context = {}) override;
    RewardClaimedSkins ClaimedSkin() const override;
    const IRewardItem* Item() const override { return &totemList; }
    // Each pair holds a reward and an info for the same drawn totem.
    std::vector<std::pair<std::shared_ptr<IReward>, std::shared_ptr<IRewardInfo>>> Reveal() const override;

private:
    const int amount;
    // What the last Claim drew, in order and with duplicates. Before the first claim it is empty,
    // and so is ClaimedSkin.
    std::vector<const TotemConfig*> claimed;
};

// ---- as lists show them ----

class ITotemRewardInfo : public IRewardInfo {
public:
    virtual const ITotemSkin& TotemSkin() const = 0;
};

// Is its own skin, so a list can show icon, type and rarity without a Totem that the player owns.
class SpecificTotemRewardInfo : public ITotemRewardInfo, public ITotemSkin {
public:
    SpecificTotemRewardInfo(const TotemConfig& config, std::string amount)
        : config(config), amount(std::move(amount)) {}

    SpriteSource Icon() const override { return config.Icon(); }
    std::string Name() const override { return config.Name(); }
    std::string Description(const TokenList& tokens = {}) const override { return config.Description(tokens); }
    std::string Amount() const override { return amount; }
    const ITotemSkin& TotemSkin() const override { return *this; }
    // The rarity of the kind, which is also the one that GrantTotem gives.
    TotemRarity Rarity() const override { return config.rarity; }
    TotemType Type() const override { return config.type; }

private:
    const TotemConfig& config;
    // Kept as text, ready to show; nothing is counted with it.
    const std::string amount;
};

// Shows the list's preview only, so it tells nothing about the coming draw.
class RandomTotemRewardInfo : public ITotemRewardInfo, public ITotemSkin {
public:
    RandomTotemRewardInfo(const TotemList& list, std::string amount) : list(list), amount(std::move(amount)) {}

    SpriteSource Icon() const override { return list.previewIcon; }
    std::string Name() const override { return list.title.Localize(); }
    std::string Description(const TokenList& tokens = {}) const override { return list.description.Localize(tokens); }
    std::string Amount() const override { return amount; }
    const ITotemSkin& TotemSkin() const override { return *this; }
    TotemRarity Rarity() const override { return list.previewRarity; }
    TotemType Type() const override { return list.previewType; }

private:
    const TotemList& list;
    const std::string amount;
};

}  // namespace dawn
