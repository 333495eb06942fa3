#pragma once

#include "framework/entities/EntityController.h"
#include "framework/purchases/InAppPurchaseConfig.h"
#include "game/events/EventStore.h"
#include "game/ui/PriceButton.h"

// The small store. It opens when a price can't be paid, and sells what is missing.
namespace dawn {

// What it sells. Tutorials wait for these, and analytics know them.
#define MINI_STORE_MODES(X)                                                                                          \
    X(Water, 0) X(Oil, 1) X(EventChips, 2) X(EventSkills, 3) X(EventLevelResource, 4) X(SupplyBoxes, 5) \
    X(MergeEnergy, 6) \
    X(CardLevelResource, 7) X(CardStarLevelResource, 8)
NAMED_ENUM(MiniStoreMode, int32_t, MINI_STORE_MODES)

// Boxes of the inventory: a small and a medium one for gems, several big ones for money.
struct CellFromService {
    LocalizableText title;
    int smallPrice = 0, mediumPrice = 0;
    Handle<InAppPurchaseConfig> fullPrice, discountPrice;  // the cheap one is for the first purchase of the day
    int numberOfRewards = 5;
    void Describe(Fields& fields);
};
// Three packs that come in no box of the inventory.
struct CellFromConfig {
    LocalizableText title;
    StoreCurrencyConfig smallProduct, mediumProduct, bigProduct;
    void Describe(Fields& fields);
};
class EventResources : public Asset {
public:
    CellFromConfig chip, skill, level;
    void Describe(Fields& fields) override;
};

// Sells a pack of the small store.
class MiniInventoryPurchaseConfig : public InAppPurchaseConfig {
protected:
    bool InnerTryApplyPurchase() override;
};
// Energy for the merge board.
class MergeTwoEnergyPurchaseConfig : public MiniInventoryPurchaseConfig {
public:
    SpriteSource picture;
    int amount = 0;
    void Describe(Fields& fields) override;

protected:
    void OnAfterPurchased() override;
};

class MiniInventoryConfig : public Asset {
public:
    int minCenterIndex = 1;
    CellFromService water, oil, supplyBox, cardLevelResource;
    CellFromConfig mergeTwoEnergy, cardStarLevelResource;  // the first pack of energy is for a video
    Handle<MergeTwoEnergyPurchaseConfig> energyForMoney;
    std::vector<Vector2> iconSizes;                      // of the packs, from the smallest on
    OrderedMap<EventID, Handle<EventResources>> events;  // in other events the store stays closed
    void Describe(Fields& fields) override;
};
struct MiniInventorySettings : SettingsComponent {
    Handle<MiniInventoryConfig> config;
    void Describe(Fields& fields) override { FIELD(config, Required()); }
};

struct MiniInventoryStatus : Component {
    // What is being bought. It may come after a restart.
    Currency RewardType = Currency::CenterResource1;
    BigNumber AmountOfResource;
    int NumberOfPacks = 0;
    int DayOfLastPurchase = 0;  // for money; of the year, so that the same day a year later is the same day
    int ShowCounter = 0;
    void Save(SaveStream& s) override;
};

// A pack as the store shows it.
struct ProductPanelInfo {
    SpriteSource icon;
    Vector2 iconSize;
    SingleCurrencyInstance reward;     // in one unit
    int numberOfProductAvailable = 0;  // how many the player has: he uses these first
    BigNumber priceHard;               // in gems; nothing for none
    Handle<InAppPurchaseConfig> priceIAP;
    bool isDiscount = false, isAds = false;
    Currency rewardParentCurrency = Currency::Invalid;  // the box it comes in
    int rewardParentNumber = 1;
    int limit = -1;  // how many are left; below 0 for any number
    std::optional<EventOfferType> counted;
    int panelNumber = 0;  // counted from 1

    // What one unit is worth now. What was bought for money goes to the bag where there is no room.
    Gain Brings() const { return reward.Brings(); }
};
struct MiniStoreOffers {
    MiniStoreMode mode = MiniStoreMode::SupplyBoxes;
    std::string title;
    BigNumber current;  // what the player has
    std::vector<ProductPanelInfo> products;
};

// What the popup shows.
struct MiniInventoryResourceInfo {
    Currency currency = Currency::Invalid;
    BigNumber requiredResource;  // how much is needed in all; 0 where nobody said
};

class MiniInventoryController : public EntityController, public IMiniInventory {
public:
    static MiniInventoryController* Get() { return ServicesRegistry::Get<MiniInventoryController>(); }

    void SetEntity(Entity& e) override;
    Task<bool> Initialize(CancellationToken cancel) override;

    // Whether the store sells that currency, here and now.
    bool CanShowMiniInventory(Currency currency) const override;
    Stream<Unit> OnGoodsChanged() const override;
    void ShowPopup(Currency currency, BigNumber required) const;
    MiniStoreOffers GetOffers(Currency currency) const;
    bool HasPurchaseToday() const;

    // Notes what the player buys next. Whoever shows it takes its price.
    void SetReward(const ProductPanelInfo& product);
    // Gives the pack that he chose. `productId` is set where it was bought for money, perhaps long ago.
    void Buy(const std::string& productId = "");
    Stream<Unit> OnBought() const { return bought.Stream(); }
    void OnShow(const MiniStoreOffers& offers, BigNumber required);

private:
    struct Pack {
        Currency type;
        int count;
        BigNumber amount{};  // only for what comes in no box
    };
    bool CanGetResource(Currency currency) const;
    MiniStoreMode ModeOf(Currency currency) const;
    std::vector<ProductPanelInfo> Boxes(const CellFromService& cell, std::array<Currency, 3> boxes,
                                        Currency missing) const;
    std::vector<ProductPanelInfo> Packs(const CellFromConfig& cell) const;
    ProductPanelInfo PackOf(const StoreCurrencyConfig& config) const;
    std::optional<Pack> PackOfProduct(const std::string& productId) const;
    void GivePaid(const Pack& pack, const std::string& productId) const;
    void UseOwned(Currency box) const;

    const MiniInventoryConfig* config = nullptr;
    MiniInventoryStatus* status = nullptr;
    Subject<Unit> bought;
    int panelNumber = 0;
    BigNumber spentGems;
    bool isOwned = false;  // the player has it, and pays nothing
    MiniStoreMode mode = MiniStoreMode::SupplyBoxes;
};

void RegisterMiniStore(Types& types);

}  // namespace dawn
