#pragma once

#include <algorithm>

#include "framework/entities/EntityController.h"
#include "game/rewards/Reward.h"

namespace dawn {

// Something that a store of an event sells for a currency.
class IInGameStoreItem {
public:
    virtual ~IInGameStoreItem() = default;
    virtual bool IsAvailable() const = 0;
    virtual SingleCurrencyInstance Price() const = 0;
    virtual Gain Brings() const = 0;
    // Counts the item as sold, and gives what there is to claim.
    virtual std::shared_ptr<IReward> Purchase() = 0;
};

// Keeps what is on sale. A store says where its items come from.
template <std::derived_from<IInGameStoreItem> Item>
class InGameStore : public EntityController {
public:
    using Items = std::vector<std::shared_ptr<Item>>;

    const Items& All() const { return items; }
    void Load() { items = LoadItems(); }
    // Puts other things on sale.
    void Refresh() {
        GenerateItemsData();
        Load();
    }
    // Gives what was bought. None where it could not be paid, is not on sale or would bring nothing.
    std::shared_ptr<IReward> TryPurchase(const std::shared_ptr<Item>& item) {
        if (!std::ranges::count(items, item) || !item->IsAvailable()) return nullptr;
        if (!item->Brings().OrSayWhyNot() || !item->Price().TrySpend(SpendContext())) return nullptr;
        std::shared_ptr<IReward> reward = item->Purchase();
        reward->Claim(AddContext());
        return reward;
    }

protected:
    virtual CurrencySpendContext SpendContext() const { return {}; }
    virtual CurrencyAddContext AddContext() const { return {}; }
    virtual void GenerateItemsData() = 0;
    virtual Items LoadItems() = 0;

private:
    Items items;
};

}  // namespace dawn
