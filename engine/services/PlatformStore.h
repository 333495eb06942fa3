#pragma once

#include <map>
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "engine/base/Enums.h"
#include "engine/system/DateTime.h"
#include "engine/tasks/Script.h"

// The store that takes real money: its products, purchases and subscriptions.
namespace dawn {

#define PRODUCT_KINDS(X) X(Consumable, 0) X(NonConsumable, 1) X(Subscription, 2)
NAMED_ENUM(ProductKind, int32_t, PRODUCT_KINDS)

#define PURCHASE_FAILURES(X) X(Unknown, 0) X(UserCancelled, 1)
NAMED_ENUM(PurchaseFailure, int32_t, PURCHASE_FAILURES)

#define STORE_FAILURES(X) X(Unavailable, 0) X(NoProducts, 1)
NAMED_ENUM(StoreFailure, int32_t, STORE_FAILURES)

struct ProductDefinition {
    std::string id;
    ProductKind kind = ProductKind::Consumable;
    int usualPrice = 499;  // in US cents, for a store that has no price of its own
    int days = 30;         // for which a payment keeps a subscription
};

// What the store says of a product at one moment.
struct StoreProduct {
    ProductDefinition definition;
    bool isAvailable = true;
    std::string priceText = "$4.99";
    std::string currencyCode = "USD";
    double price = 4.99;
    std::string receipt;  // {"Store": "", "TransactionID": "", "Payload": ""}; empty when it is not bought
    std::string transactionId;
};
using StoreProductPtr = std::shared_ptr<const StoreProduct>;

class IStoreListener {
public:
    virtual ~IStoreListener() = default;
    // Tells that the store can be asked from now on.
    virtual void OnInitialized() = 0;
    virtual void OnInitializeFailed(StoreFailure reason, const std::string& message) = 0;
    // A purchase was paid, perhaps long ago. True closes it. Otherwise it stays open until it is confirmed, and is
    // reported again at the next start.
    virtual bool ProcessPurchase(StoreProductPtr product) = 0;
    // Is called after all purchases were reported that had been open when the store was initialized.
    virtual void OnOpenPurchasesReported() {}
    virtual void OnPurchaseFailed(StoreProductPtr product, PurchaseFailure reason, const std::string& message) = 0;
};

class IPlatformStore {
public:
    virtual ~IPlatformStore() = default;
    virtual void Initialize(Lifetime& life, std::vector<ProductDefinition> products, IStoreListener& listener) = 0;
    // Gives none for a product that the store doesn't know.
    virtual StoreProductPtr GetProduct(const std::string& id) const = 0;
    // The listener hears the outcome.
    virtual void Buy(const std::string& id) = 0;
    virtual void ConfirmPurchase(const std::string& transactionId) = 0;
    virtual bool IsSubscribed(const std::string& id) const = 0;
    // When the time that was paid for ends.
    virtual DateTime PaidUntil(const std::string& id) const = 0;
};

// Sells everything. What was bought is remembered in a file, as the real store would.
class PlatformStoreStandIn : public IPlatformStore {
public:
    explicit PlatformStoreStandIn(std::string file);
    ~PlatformStoreStandIn() override;

    // How the store starts: without a failure it succeeds.
    Script<std::optional<StoreFailure>> initializing{std::nullopt};
    // How purchases end, likewise. One that Never gets its answer is pending: paid, and reported at the next start.
    Script<std::optional<PurchaseFailure>> buying{std::nullopt};
    // What the store says of each product, by id. To be filled before the game starts the store.
    std::map<std::string, StoreProduct> products;
    // Lets the player decide before each purchase.
    Callback<void(StoreProductPtr product, Callback<void(bool isBought)> answer)> askPlayer;
    // Ends a subscription now. Nobody pays on by himself, so others end when their time is over.
    void EndSubscription(const std::string& id);

    void Initialize(Lifetime& life, std::vector<ProductDefinition> products, IStoreListener& listener) override;
    StoreProductPtr GetProduct(const std::string& id) const override;
    void Buy(const std::string& id) override;
    void ConfirmPurchase(const std::string& transactionId) override;
    bool IsSubscribed(const std::string& id) const override;
    DateTime PaidUntil(const std::string& id) const override;

private:
    struct Purchase;
    StoreProductPtr ProductOf(const Purchase& purchase) const;
    int64_t EndOfTerm(const std::string& id) const;
    void Decide(const std::string& id, bool isBought);
    void Remember(const Purchase& purchase);
    void Report(const Purchase& purchase);
    void Fail(const std::string& id, PurchaseFailure reason);
    const Purchase* LastPurchase(const std::string& id) const;
    void Save() const;

    std::string file;
    std::vector<Purchase> purchases;
    IStoreListener* listener = nullptr;
    Subscription listening;
    bool isReady = false;
    Lifetime life;
};

}  // namespace dawn
