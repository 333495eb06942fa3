/*
 * Keeps the slots in which things rest beside the board and the offers of the store, and turns
 * both into save data and back. Both hold plain pointers to models of the level, so the level has
 * to outlive them. The store draws its common offers anew when the saved ones can't be used, when
 * its timer ends or when the player pays for it, and each draw starts a new timer. A purchase
 * spends the price first and then gives the thing as a reward.
 */
#include "game/merge/StorageAndStore.h"

#include <algorithm>

#include "engine/random/Picks.h"
#include "framework/core/MessageService.h"
#include "framework/scenarios/Tutorial.h"
#include "framework/time/TimeSystem.h"
#include "game/merge/LevelModel.h"
#include "game/merge/MergeMessages.h"
#include "game/merge/MergeRewards.h"
#include "game/modules/Center.h"

namespace dawn {

#define STORAGE_AND_STORE_TUTORIALS(X) X(C2_MergeTwo_Storage, 77)
MORE_NAMES(AuxiliaryTutorialType, Tutorials, STORAGE_AND_STORE_TUTORIALS)

// ---- storage ----

StorageModel::StorageModel(const StorageConfig& config, const StorageData* data, const LevelModel& level)
    : config(config) {
    // Bought slots are known by the length of the saved list alone. With 1 slot by default and 3
    // saved there are 3.
    const size_t saved = data ? data->slots.size() : 0;
    for (size_t i = 0; i < std::max(saved, static_cast<size_t>(config.defaultSlotsCount)); ++i)
        slots.push_back(std::make_shared<Slot>());
    for (size_t i = 0; i < saved; ++i) {
        if (data->slots[i].groupID != ElementGroupUid::None) slots[i]->element = level.GetElementModel(data->slots[i]);
    }
}

bool StorageModel::Unlocked() const {
    const auto* tutorial = ServicesRegistry::Get<Tutorial>();
    const ICenter* center = ICenter::Current();
    return forceUnlock || (tutorial && tutorial->IsCompleted(Tutorials::C2_MergeTwo_Storage)) ||
           (center && center->Farthest().Index() > 1);
}

// With one default slot and prices 10 and 20, the first slot bought costs 10 and the second 20.
// The first min keeps the unsigned difference from wrapping below zero, the second stays at the
// last price once all are bought.
int StorageModel::NextSlotPrice() const {
    if (config.slotPrices.empty()) return 0;
    const size_t bought = slots.size() - std::min(slots.size(), static_cast<size_t>(config.defaultSlotsCount));
    return config.slotPrices[std::min(bought, config.slotPrices.size() - 1)];
}
// Takes no payment. The caller has to read the price before, since it changes with the number of
// slots.
void StorageModel::UnlockNextSlot() {
    if (CanBuySlot()) slots.push_back(std::make_shared<Slot>());
}

StorageModel::Slot* StorageModel::FindFree() const {
    const auto found = std::ranges::find(slots, nullptr, [](const auto& slot) { return slot->element; });
    return found == slots.end() ? nullptr : found->get();
}
bool StorageModel::TryAddToFreeSlot(ElementModel& model) {
    Slot* free = FindFree();
    if (free) free->element = &model;
    return free != nullptr;
}
int StorageModel::CountOf(const ElementModel& model) const {
    return static_cast<int>(std::ranges::count(slots, &model, [](const auto& slot) { return slot->element; }));
}

// Empty slots are written too, or there would be fewer of them after a load.
StorageData StorageModel::ToData() const {
    StorageData data;
    for (const auto& slot : slots)
        data.slots.push_back(slot->element ? ElementData(slot->element->Info()) : ElementData());
    return data;
}

// ---- what the store sells ----

StoreItemModel::StoreItemModel(ElementModel& element, SingleCurrencyInstance price, std::optional<int> limit)
    : element(element), price(std::move(price)), isLimited(limit), purchasesLeft(limit.value_or(0)) {}

// What is sold out fails before the price is spent, and after the spending nothing can fail any
// more.
bool StoreItemModel::TryPurchase(SceneObject* sender) {
    if (!CanPurchase() || !price.TrySpend(CurrencySpendContext("merge_store"))) return false;
    if (isLimited) purchasesLeft = purchasesLeft - 1;
    MergeTwoReward reward(&element, 1);
    reward.Claim();
    reward.OnAfterClaimed(sender);
    Message::Publish(MergeTwoShopPurchaseMessage{&element, 1});
    return true;
}

// ---- the store ----

StoreModel::StoreModel(const MergeTwoStoreConfig& config, const StoreData* data, LevelModel& level)
    : config(config), level(level) {
    level.ForEachModel([this](ElementModel& model) {
        if (model.Purchase()) purchaseableElements.push_back(&model);
    });
    for (const auto& item : config.specialItems) {
        if (ElementModel* model = level.GetElementModel(item.element))
            specialItems.push_back(std::make_shared<StoreItemModel>(*model, item.price));
    }
    // A draw from here can't weigh orders, as nobody can have set goals yet.
    if (!data || data->commonItems.empty() || !data->refreshTimer || !data->refreshTimer->IsActive()) {
        Refresh();
        return;
    }
    for (const auto& [element, left] : data->commonItems) {
        ElementModel* model = level.GetElementModel({element.groupID, element.grade});
        if (model && model->Purchase())
            commonItems.push_back(std::make_shared<StoreItemModel>(*model, model->Purchase()->purchasePrice, left));
    }
    refreshTimer = data->refreshTimer;
    refreshTimer->Restart(waiting, [this] { Refresh(); });  // the store has counted as new since the load
}

void StoreModel::Refresh() {
    // Counts models and not pieces: two equal spawners on the board add one, two grades of a group
    // add two.
    int generators = 0;
    level.ForEachModel([&](const ElementModel& model) {
        generators += model.Type() == ElementType::Spawner && !model.AvailableInstances().IsEmpty();
    });
    const auto wanted = goals ? goals() : std::vector<ElementModel*>();
    std::vector<ElementModel*> drawn;
    for (int i = 0; i < config.commonItemsDefaultCount + config.commonItemsPerGenerator * generators; ++i) {
        // Weight 0 keeps out what is drawn already. With a multiplier of 3, a thing that two
        // orders want weighs 6 against 1 for the others.
        ElementModel* next = RandomElementByWeight(purchaseableElements, [&](ElementModel* model) {
            if (std::ranges::find(drawn, model) != drawn.end()) return 0.0f;
            const auto orders = std::ranges::count(wanted, model);
            return orders == 0 ? 1.0f : static_cast<float>(orders * config.orderItemWeightMultiplier);
        });
        if (next) drawn.push_back(next);
    }
    commonItems.clear();
    for (ElementModel* model : drawn) {
        commonItems.push_back(
            std::make_shared<StoreItemModel>(*model, model->Purchase()->purchasePrice, model->Purchase()->limit));
    }
    // Ends the wait of the timer before, which may still run when the player has paid for the
    // refresh.
    waiting.Renew();
    refreshTimer = TimeSystem::Get().AddTimer(waiting, config.refreshTime, [this] {
        // Set before the draw, so that those who hear of the refresh find it true already.
        firstOpen = true;
        Refresh();
    });
    // Comes last, because listeners look up the new offers and the new timer.
    onRefresh.Emit();
}

bool StoreModel::TryBuyRefresh() {
    if (!config.refreshPrice.TrySpend(CurrencySpendContext("merge_store"))) return false;
    Refresh();
    return true;
}

StoreItem StoreModel::FindCommon(const ElementModel& model) const {
    const auto found = std::ranges::find(commonItems, &model, [](const StoreItem& item) { return &item->Element(); });
    return found == commonItems.end() ? nullptr : *found;
}
// Looks the offer up again at each refresh, since the old item is no longer in the list. The model
// has to outlive the stream, which holds a reference to it.
Stream<StoreItem> StoreModel::OnItemAvailable(const ElementModel& model) const {
    return onRefresh.Stream().StartWith({}).Select([this, &model](Unit) { return FindCommon(model); });
}

StoreData StoreModel::ToData() const {
    StoreData data;
    for (const StoreItem& item : commonItems)
        data.commonItems.emplace_back(item->Element().Info(), static_cast<uint8_t>(item->PurchasesLeft().Get()));
    data.refreshTimer = refreshTimer;
    return data;
}

}  // namespace dawn
