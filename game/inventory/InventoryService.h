#pragma once

#include "framework/core/ServicesRegistry.h"
#include "framework/entities/EntityController.h"
#include "game/inventory/InventoryItems.h"
#include "game/quests/Quest.h"

namespace dawn {

class Types;

struct NitraSkipConfig {
    int minuteSkip = 60;  // so much of what the heroes' battles bring
    BigNumber minValue;
    void Describe(Fields& fields);
};
struct LuckyBoxConfig {
    int Value = 1;  // in chips
    SpriteSource Icon;
    void Describe(Fields& fields);
};

// How much is in the boxes.
struct InventorySettings : SettingsComponent {
    // How much each box fills of what the city can store.
    float smallWaterSkip = 0.25f, mediumWaterSkip = 0.5f, bigWaterSkip = 1;
    float smallOilSkip = 0.25f, mediumOilSkip = 0.5f, bigOilSkip = 1;
    NitraSkipConfig smallNitraSkip, mediumNitraSkip, bigNitraSkip;
    LuckyBoxConfig smallLuckyBox, mediumLuckyBox, bigLuckyBox;
    void Describe(Fields& fields) override;
};

class LuckyBoxConsumableItem : public CurrencyConsumableItem {
public:
    LuckyBoxConsumableItem(Currency id, int priority, const LuckyBoxConfig& config)
        : CurrencyConsumableItem(id, priority), config(config) {}
    Currency ResourceCurrency() const override { return Currency::EventChipResource; }
    BigNumber GetOneItemResourceAmount() const override { return config.Value; }
    const SpriteSource& Icon() const { return config.Icon; }

private:
    const LuckyBoxConfig& config;
};

// What the player has, in sections. Features add what they have:
//
//     inventory.Register(whileLoaded, std::make_shared<CurrencyItem>(Currency::EventGamblingToken, 50));
class InventoryService : public EntityController, public ISkipBoxes {
public:
    static InventoryService* Get() { return ServicesRegistry::Get<InventoryService>(); }

    void SetEntity(Entity& e) override;
    Task<bool> Initialize(CancellationToken cancel) override;
    void Disable() override;

    void Register(Lifetime& life, std::shared_ptr<IInventoryItem> item);

    using Items = std::vector<std::shared_ptr<IInventoryItem>>;
    // Lists the items that the player has some of, in their order.
    Items GetDisplayableItems(ItemType section) const;
    // Gives none for heroes' shards and totems, which no currency stands for.
    IInventoryItem* GetItem(Currency id) const;
    IConsumableItem* GetConsumable(Currency id) const { return As<IConsumableItem>(GetItem(id)); }

    // Whether anything came since the player last looked.
    bool IsAnyRecentlyReceivedItems() const { return !receivedItems.empty(); }
    bool IsItemReceivedRecently(const IInventoryItem& item) const;
    void ClearReceivedItemsCache() { receivedItems.clear(); }

    int GetNitraSkipInMinutes(Currency box) const override;
    float GetWaterOrOilSkipPercent(Currency box) const override;

private:
    const InventorySettings* settings = nullptr;
    Items items;
    std::vector<Currency> receivedItems;
};

// Items that the player is to use.
class UseConsumableQuestInfo : public QuestInfo {
public:
    void Follow(Quest& quest) const override;
    Callback<void()> HelperAction() const override;
};

void RegisterInventory(Types& types);

}  // namespace dawn
