#pragma once

#include "game/cards/CharacterCard.h"
#include "game/modules/Module.h"
#include "game/rewards/RewardInfo.h"
#include "game/rewards/TimeSkips.h"
#include "game/totems/Totem.h"

// What the inventory lists. None of these has amounts of its own: they stand in the currencies' stores and with the
// features behind them.
namespace dawn {

#define ITEM_TYPES(X) X(Consumable, 0) X(Items, 1) X(Shards, 2) X(TotemsA, 20) X(TotemsB, 21) X(TotemsC, 22)
NAMED_ENUM(ItemType, int32_t, ITEM_TYPES)

constexpr ItemType ToItemType(TotemType type) { return static_cast<ItemType>(static_cast<int>(type) + 20); }
constexpr bool IsTotem(ItemType type) { return type >= ItemType::TotemsA && type <= ItemType::TotemsC; }

// One kind of thing that the player has: as many as the store of its currency holds, unless its feature counts them.
class IInventoryItem : public Object {
public:
    explicit IInventoryItem(Currency id, int priority = 0) : id(id), priority(priority) {}
    Currency Id() const { return id; }
    int Priority() const { return priority; }  // the smallest comes first
    virtual dawn::ItemType ItemType() const { return dawn::ItemType::Items; }
    virtual BigNumber Amount() const;
    // Gives none for totems, which have views of their own.
    virtual std::shared_ptr<IRewardInfo> RewardInfo() const;
    bool IsDisplayable() const { return Amount() > 0; }

private:
    const Currency id;
    const int priority;
};

class CurrencyItem : public IInventoryItem {
public:
    using IInventoryItem::IInventoryItem;
};

class CardShardsInventoryItem : public IInventoryItem {
public:
    explicit CardShardsInventoryItem(const CharacterCard& card)
        : IInventoryItem(card.Rarity() == CardRarity::Rare ? Currency::CardRare : Currency::CardEpic), card(&card) {}
    dawn::ItemType ItemType() const override { return dawn::ItemType::Shards; }
    BigNumber Amount() const override { return card->Shards().Get(); }
    std::shared_ptr<IRewardInfo> RewardInfo() const override;

private:
    const Handle<const CharacterCard> card;
};

// `Set` stands in the place that is being changed, `Available` in none, `Locked` in a module.
#define TOTEM_STATE_MODES(X) X(Set, 0) X(Available, 1) X(Locked, 2)
NAMED_ENUM(TotemStateMode, int32_t, TOTEM_STATE_MODES)

class TotemInventoryItem : public IInventoryItem {
public:
    explicit TotemInventoryItem(Totem& totem, TotemStateMode mode, ModuleController* module = nullptr)
        : IInventoryItem(Currency::TotemItem), totem(&totem), mode(mode), module(module) {}
    dawn::ItemType ItemType() const override { return ToItemType(totem->Type()); }
    BigNumber Amount() const override { return totem->Total().Get(); }
    std::shared_ptr<IRewardInfo> RewardInfo() const override { return nullptr; }

    const Handle<Totem> totem;
    const TotemStateMode mode;
    const Handle<ModuleController> module;  // where the totem stands, for `Locked`
};

// ---- items that are used up ----

class IConsumableItem : public IInventoryItem {
public:
    using IInventoryItem::IInventoryItem;
    dawn::ItemType ItemType() const override { return dawn::ItemType::Consumable; }
    int IntAmount() const { return Amount().AsInt(); }
    // Works out what so many would give, or as many as there are.
    virtual ResourcesConsumeCache GetCache(int amount) const = 0;
    // What so many items would bring now.
    virtual Gain Brings(int amount) const = 0;
    // Uses the items, and gives what flies. Nothing, changing nothing, if there are too few or they'd bring nothing.
    std::optional<RewardClaimedSkins> Consume(const ResourcesConsumeCache& cache);

protected:
    virtual std::optional<RewardClaimedSkins> InnerConsume(const ResourcesConsumeCache& cache) = 0;
    Lifetime life;
};

struct InventoryItemReceivedMessage {
    IInventoryItem* item;
};
struct ItemConsumedMessage {
    IConsumableItem* item;
    int amount;
};

// An item whose amount is kept in the store of its currency.
class StoredConsumableItem : public IConsumableItem {
public:
    StoredConsumableItem(Currency id, int priority);
};

// An item that becomes another currency: water, oil, nitra, chips.
class CurrencyConsumableItem : public StoredConsumableItem {
public:
    using StoredConsumableItem::StoredConsumableItem;
    virtual Currency ResourceCurrency() const = 0;
    // An amount of that currency, with the store that keeps it.
    virtual SingleCurrencyInstance Contents(BigNumber amount) const { return {ResourceCurrency(), amount}; }
    // How much of that currency one item becomes, whether or not there is room for it.
    virtual BigNumber GetOneItemResourceAmount() const = 0;
    std::string Description() const { return RewardInfo()->Description(); }
    ResourcesConsumeCache GetCache(int amount) const override;
    Gain Brings(int amount) const override;

protected:
    std::optional<RewardClaimedSkins> InnerConsume(const ResourcesConsumeCache& cache) override;
};

// An item that becomes shards of a hero whom the player chooses.
class JokerConsumableItem : public StoredConsumableItem {
public:
    using StoredConsumableItem::StoredConsumableItem;
    CardRarity Rarity() const { return Id() == Currency::JokerRare ? CardRarity::Rare : CardRarity::Epic; }
    void SetCard(CardID chosen) { card = chosen; }
    ResourcesConsumeCache GetCache(int amount) const override { return {.amount = std::min(amount, IntAmount())}; }
    // A hero who has all stars needs no more shards.
    Gain Brings(int amount) const override;

protected:
    std::optional<RewardClaimedSkins> InnerConsume(const ResourcesConsumeCache& cache) override;

private:
    CardID card = CardID::None;
};

// An item that pays what the city makes in a while.
class TimeSkipConsumableItem : public IConsumableItem {
public:
    TimeSkipConsumableItem(TimeSkipController& controller, TimeSkipType type, int priority);
    TimeSkipType Type() const { return type; }
    BigNumber Amount() const override { return controller.Count(type); }
    std::shared_ptr<IRewardInfo> RewardInfo() const override;
    ResourcesConsumeCache GetCache(int amount) const override { return controller.GetPayout(type, amount); }
    Gain Brings(int amount) const override { return controller.Brings(type, amount); }

protected:
    std::optional<RewardClaimedSkins> InnerConsume(const ResourcesConsumeCache& cache) override {
        return controller.UseTimeSkip(type, cache);
    }

private:
    TimeSkipController& controller;
    const TimeSkipType type;
};

}  // namespace dawn
