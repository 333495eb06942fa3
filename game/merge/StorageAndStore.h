#pragma once

#include <functional>

#include "game/merge/LevelConfig.h"

namespace dawn {

// Where the player puts things that are in the way. What rests there keeps its group and grade, and nothing else.
class StorageModel : public Mortal {
public:
    struct Slot : Mortal {
        ElementModel* element = nullptr;
    };

    StorageModel(const StorageConfig& config, const StorageData* data, const LevelModel& level);

    const std::vector<std::shared_ptr<Slot>>& Slots() const { return slots; }
    // Whether the player has storage, which he meets in the second city.
    bool Unlocked() const;
    void ForceUnlockStorage() { forceUnlock = true; }

    bool CanBuySlot() const {
        return slots.size() < static_cast<size_t>(config.defaultSlotsCount) + config.slotPrices.size();
    }
    int NextSlotPrice() const;
    void UnlockNextSlot();

    bool HasFreeSlot() const { return FindFree() != nullptr; }
    bool TryAddToFreeSlot(ElementModel& model);
    int CountOf(const ElementModel& model) const;

    StorageData ToData() const;

private:
    Slot* FindFree() const;

    const StorageConfig& config;
    std::vector<std::shared_ptr<Slot>> slots;
    bool forceUnlock = false;
};

class StoreItemModel : public Mortal {
public:
    StoreItemModel(ElementModel& element, SingleCurrencyInstance price, std::optional<int> limit = {});

    ElementModel& Element() const { return element; }
    const SingleCurrencyInstance& Price() const { return price; }
    // Only common things have a limit to how often they can be bought.
    const Property<int>& PurchasesLeft() const { return purchasesLeft; }
    bool IsLimited() const { return isLimited; }
    bool CanPurchase() const { return !isLimited || purchasesLeft > 0; }
    // Takes the price and gives the thing. False where one of them can't be.
    bool TryPurchase(SceneObject* sender);

private:
    ElementModel& element;
    const SingleCurrencyInstance price;
    const bool isLimited;
    Property<int> purchasesLeft;
};
using StoreItem = std::shared_ptr<StoreItemModel>;

// Sells things of the board. Some are always there, the others change every few hours, and orders have a say in them.
class StoreModel : public Mortal {
public:
    StoreModel(const MergeTwoStoreConfig& config, const StoreData* data, LevelModel& level);

    const std::vector<StoreItem>& SpecialItems() const { return specialItems; }
    const std::vector<StoreItem>& CommonItems() const { return commonItems; }
    const std::shared_ptr<SimpleTimer>& RefreshTimer() const { return refreshTimer; }
    const SingleCurrencyInstance& RefreshPrice() const { return config.refreshPrice; }
    // Whether there is something that the player has not seen.
    Property<bool> firstOpen{true};

    void Refresh();
    bool TryBuyRefresh();
    Stream<Unit> OnRefresh() const { return onRefresh.Stream(); }
    // Tells what sells that thing now, or none; and again after each refresh.
    Stream<StoreItem> OnItemAvailable(const ElementModel& model) const;
    StoreItem FindCommon(const ElementModel& model) const;

    // What orders ask for, each thing as often as it is wanted. Such things are drawn more often.
    std::function<std::vector<ElementModel*>()> goals;

    StoreData ToData() const;

private:
    const MergeTwoStoreConfig& config;
    LevelModel& level;
    std::vector<ElementModel*> purchaseableElements;
    std::vector<StoreItem> specialItems, commonItems;
    std::shared_ptr<SimpleTimer> refreshTimer;
    Subject<Unit> onRefresh;
    Lifetime waiting;
};

}  // namespace dawn
