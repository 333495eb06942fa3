#pragma once

#include <memory>

#include "game/cards/interface/Cards.h"
#include "game/resources/CurrencyInstance.h"
#include "game/resources/ResourceSkin.h"

// What lists of rewards show. None of this grants anything: see Reward.h.
namespace dawn {

class IRewardInfo : public Object, public IResourceSkin {
public:
    // Screens mark amounts that depend on the player's income.
    virtual dawn::AmountType AmountType() const { return dawn::AmountType::Absolute; }
    virtual std::string Amount() const = 0;
};
using RewardInfos = std::vector<std::shared_ptr<IRewardInfo>>;

class CurrencyRewardInfo : public IRewardInfo {
public:
    explicit CurrencyRewardInfo(const ManagedCurrencyInfo& info)
        : CurrencyRewardInfo(info.type, info.DisplayedValue(), info.amountType) {}
    CurrencyRewardInfo(Currency currency, std::string amount, dawn::AmountType type = dawn::AmountType::Absolute)
        : currency(currency), amountType(type), amount(std::move(amount)) {}

    const Currency currency;

    SpriteSource Icon() const override;
    std::string Name() const override;
    std::string Description(const TokenList& tokens = {}) const override;
    Callback<void()> RedirectAction() const override;
    dawn::AmountType AmountType() const override { return amountType; }
    std::string Amount() const override { return amount; }

private:
    const dawn::AmountType amountType;
    const std::string amount;
};

// The inventory knows how much there is in the boxes that it opens. It registers as this service.
class ISkipBoxes {
public:
    virtual ~ISkipBoxes() = default;
    virtual int GetNitraSkipInMinutes(Currency box) const = 0;
    // How much the box fills of the store's capacity, from 0 to 1.
    virtual float GetWaterOrOilSkipPercent(Currency box) const = 0;
};

// How cards of a rarity look, for no hero in particular.
struct RarityInfo {
    struct IconPair {
        SpriteSource simple, random;  // random: a card that is not chosen yet
        void Describe(Fields& fields);
    };
    IconPair shardIcons, fullIcons;
    LocalizableText title, description;

    void Describe(Fields& fields);
};
class CardRarityUiConfig : public Asset {
public:
    RarityInfo rare, epic;
    // Finds the looks of that rarity in the game's content.
    static const RarityInfo& Get(CardRarity rarity);
    void Describe(Fields& fields) override;
};

// Shows shards of a hero's card.
class CardRewardInfo : public IRewardInfo {
public:
    // `None` stands for any card of that rarity.
    CardRewardInfo(CardRarity rarity, CardID id, std::string amount)
        : rarity(rarity), id(id), amount(std::move(amount)) {}

    const CardRarity rarity;
    const CardID id;

    SpriteSource Icon() const override;
    std::string Name() const override;
    std::string Description(const TokenList& tokens = {}) const override;
    std::string Amount() const override { return amount; }

private:
    const std::string amount;
};
// Shows the hero himself.
class FullCardRewardInfo : public CardRewardInfo {
public:
    FullCardRewardInfo(CardRarity rarity, CardID id, int amount = 1)
        : CardRewardInfo(rarity, id, std::to_string(amount)) {}
    SpriteSource Icon() const override;
};

// A city, loaded or not, as far as rewards go into its own stores.
class ICityStores {
public:
    virtual ~ICityStores() = default;
    virtual std::string Name() const = 0;
    virtual ICurrencyData* GetStore(Currency currency) const = 0;              // may be none
    virtual const ResourceSkin* GetResourceSkin(Currency currency) const = 0;  // may be none
};

class CenterLocalResourceRewardInfo : public IRewardInfo {
public:
    CenterLocalResourceRewardInfo(const ICityStores& center, Currency currency, std::string amount)
        : skin(center.GetResourceSkin(currency)), center(center.Name()), amount(std::move(amount)) {}

    SpriteSource Icon() const override { return skin ? skin->icon : SpriteSource(); }
    std::string Name() const override { return skin ? skin->Name() : ""; }
    std::string Description(const TokenList& tokens = {}) const override;
    std::string Amount() const override { return amount; }

private:
    const Handle<const ResourceSkin> skin;
    const std::string center, amount;
};

// Dresses any skin as a reward.
class FakeRewardInfo : public IRewardInfo {
public:
    FakeRewardInfo(std::shared_ptr<const IResourceSkin> skin, std::string amount)
        : skin(std::move(skin)), amount(std::move(amount)) {}

    SpriteSource Icon() const override { return skin->Icon(); }
    std::string Name() const override { return skin->Name(); }
    std::string Description(const TokenList& tokens = {}) const override { return skin->Description(tokens); }
    Callback<void()> RedirectAction() const override { return skin->RedirectAction(); }
    std::string Amount() const override { return amount; }

private:
    const std::shared_ptr<const IResourceSkin> skin;
    const std::string amount;
};

}  // namespace dawn
