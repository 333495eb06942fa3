#pragma once

#include "framework/purchases/InAppPurchaseConfig.h"
#include "game/offers/InGameStore.h"
#include "game/rewards/RewardInfo.h"

// What one can buy for a run: a few things that are others each time, and two packs of equipment.
namespace dawn {

struct RogueliteSkillStoreSettings : SettingsComponent {
    struct ItemSettings {
        RewardInfo reward;
        SingleCurrencyInstance price;
        int limit = 1;  // how often it can be bought in one run
        void Describe(Fields& fields);
    };
    std::vector<ItemSettings> items;
    void Describe(Fields& fields) override { FIELDS(items); }
};
struct RogueliteSkillStoreStatus : Component {
    struct ItemStatus {
        int id = 0;     // its index in the settings
        int limit = 0;  // how often it can still be bought
        void Save(SaveStream& s) { s(id, limit); }
    };
    std::vector<std::shared_ptr<ItemStatus>> items;
    void Save(SaveStream& s) override;
};

class RogueliteSkillStoreItem : public IInGameStoreItem {
public:
    using Status = RogueliteSkillStoreStatus::ItemStatus;
    RogueliteSkillStoreItem(const RogueliteSkillStoreSettings::ItemSettings& settings, std::shared_ptr<Status> status)
        : settings(settings), status(std::move(status)) {}

    const RogueliteSkillStoreSettings::ItemSettings& settings;

    int Left() const { return status->limit; }
    bool IsAvailable() const override { return status->limit > 0; }
    SingleCurrencyInstance Price() const override { return settings.price; }
    Gain Brings() const override { return settings.reward.CreateReward()->Brings(); }
    std::shared_ptr<IReward> Purchase() override;

private:
    const std::shared_ptr<Status> status;
};

class RogueliteSkillStore : public InGameStore<RogueliteSkillStoreItem> {
public:
    static constexpr int ITEMS_COUNT = 6;
    void SetEntity(Entity& e) override;
    Task<bool> Initialize(CancellationToken cancel = {}) override;
    void Purge() { status->items.clear(); }

protected:
    void GenerateItemsData() override;
    Items LoadItems() override;

private:
    const RogueliteSkillStoreSettings* settings = nullptr;
    RogueliteSkillStoreStatus* status = nullptr;
};

// ---- packs of equipment ----

class RogueliteEquipmentConfig : public Asset {
public:
    LocalizableText name;
    std::vector<SingleCurrencyInstance> currencies;
    void Describe(Fields& fields) override;
};
struct RogueliteStoreEquipmentSettings : SettingsComponent {
    Handle<const RogueliteEquipmentConfig> adsOffer, storeOffer;  // the first is for a video, the second for money
    void Describe(Fields& fields) override;
};
struct RogueliteStoreEquipmentStatus : Component {
    Property<int> adsOffersAmount, storeOffersAmount;
    Property<bool> adsOfferUsed, storeOfferUsed;  // whether they were used in this run
    void Save(SaveStream& s) override { s(adsOffersAmount, storeOffersAmount, adsOfferUsed, storeOfferUsed); }
};

class EquipmentOfferController : public Object, public std::enable_shared_from_this<EquipmentOfferController> {
public:
    EquipmentOfferController(const RogueliteEquipmentConfig& config, Property<bool>& used, Property<int>& amount)
        : config(config), used(used), amount(amount) {}

    const RogueliteEquipmentConfig& config;

    const Property<bool>& Used() const { return used; }
    const Property<int>& Amount() const { return amount; }
    void Add(int more) { amount = amount + more; }
    // Unpacks one pack. False where there is none, or no run that could use what is in it.
    bool Use();

private:
    Property<bool>& used;
    Property<int>& amount;
};

class RogueliteStoreEquipmentController : public EntityController {
public:
    void SetEntity(Entity& e) override;
    EquipmentOfferController& AdsOffer() const { return *adsOffer; }
    EquipmentOfferController& StoreOffer() const { return *storeOffer; }
    void Purge();

private:
    RogueliteStoreEquipmentStatus* status = nullptr;
    std::shared_ptr<EquipmentOfferController> adsOffer, storeOffer;
};

// The product in the store. It unpacks itself in the run, and waits there otherwise.
class RogueliteEquipmentOfferConfig : public InAppPurchaseConfig {
public:
    Gain Brings() const override;

protected:
    bool InnerTryApplyPurchase() override;
};

void RegisterRogueliteStores(Types& types);

}  // namespace dawn
