#pragma once

#include <deque>
#include <optional>
#include <string>
#include <vector>

#include "framework/core/SaveStream.h"
#include "framework/entities/Components.h"
#include "framework/purchases/InAppPurchaseConfig.h"

// Sells what costs real money.
//
//     buyButton->Show(config);                                  // a PurchaseButton shows the price, and sells on a tap
//     InAppStore::Get()->InitiatePurchase(config, "banner");    // the same from code
//
// The goods come later, perhaps in another run of the program, and are given by the product's configuration. Each
// payment gives them exactly once: the player gets them, the game is saved, and only then the store is told that the
// purchase is done. What is reported again meanwhile is known by its transaction.
namespace dawn {

#define PAYER_STATUSES(X) X(NotResolved, 0) X(NotPayer, 1) X(Payer, 2)
NAMED_ENUM(PayerStatus, uint8_t, PAYER_STATUSES)

// What this game has given for money.
struct InAppsStatusComponent : Component {
    Property<dawn::PayerStatus> payerStatus{PayerStatus::NotResolved};
    std::vector<std::string> purchasedIds;  // of products that are bought once and for all
    std::vector<std::string> transactionIds;

    bool IsPurchased(const std::string& productId) const;
    void OnPurchased(const std::string& productId, ProductKind kind);
    bool IsTransactionCompleted(const std::string& id) const;
    void OnTransactionCompleted(const std::string& id);
    void Save(SaveStream& s) override;
};

#define INITIATE_PURCHASE_FAILURE_REASONS(X) \
    X(StoreNotReady, 0) X(ProductNotAvailable, 1) X(GameNotReadyForProcessing, 2)
NAMED_ENUM(InitiatePurchaseFailureReason, int32_t, INITIATE_PURCHASE_FAILURE_REASONS)

// Tells that goods were given for a payment.
struct InAppPurchasedMessage {
    std::string id;
};

// One step of a purchase, for analytics.
struct PurchaseStep {
    std::string productId;
    const char* context;  // "initiated", "completed"
    std::string additionalContext, offerContext, message;
    StoreProductPtr product;  // of one that is completed
};

// What the game says and does for the store.
class IInAppCycleGameImplementation {
public:
    virtual ~IInAppCycleGameImplementation() = default;
    // Whether goods can be given now.
    virtual bool IsPurchaseProcessingAvailable() const = 0;
    // The status in the running game. Another game may be loaded, so it is asked for at each use.
    virtual InAppsStatusComponent& GetStatus() const = 0;
    // Gives true when all that the player has is on the disk.
    virtual bool SaveGame() = 0;

    virtual void OnPurchaseInitiated() {}
    virtual void OnPurchaseCantBeInitiated(InitiatePurchaseFailureReason reason) {}
    virtual void OnPurchaseFailed(PurchaseFailure reason) {}
    virtual void OnPurchaseCompleted() {}
    virtual void OnPurchasesRestored(bool anyRestored) {}
    virtual void OnStoreInitializationFailed(StoreFailure reason, const std::string& message) {}
    virtual void Log(const PurchaseStep& step) {}
};

class InAppStore : public IStoreListener {
public:
    // The one of the running program; none before it is activated.
    static InAppStore* Get();

    // All assets that are sold become the store's catalogue.
    void Activate(IInAppCycleGameImplementation& game);
    // Whether the store answers.
    bool IsActivated() const { return state == State::Ready; }

    // `context` tells analytics where the player was. The outcome comes by the game's functions above.
    void InitiatePurchase(InAppPurchaseConfig& purchase, const std::string& context = {});
    // Restores what was bought once and for all, and is missing. Gives whether there was any.
    bool RestorePurchases();

    InAppPurchaseConfig* FindProduct(const std::string& id) const;  // may be none
    template <class T>
    T* FindProduct() const {
        for (InAppPurchaseConfig* product : products) {
            if (T* found = As<T>(product)) return found;
        }
        return nullptr;
    }
    // Whether the player is paying for it, or may have paid without having got it yet.
    bool IsPurchaseOpen(const std::string& productId) const;

    // ---- for the game ----

    // Is called for each game that is loaded. Gives what was paid for after it was saved, and applies subscriptions.
    void OnGameLoaded();
    void ResolveSubscriptions();

    // ---- for the platform's store ----

    void OnInitialized() override;
    void OnInitializeFailed(StoreFailure reason, const std::string& message) override;
    bool ProcessPurchase(StoreProductPtr product) override;
    void OnOpenPurchasesReported() override { areOpenPurchasesKnown = true; }
    void OnPurchaseFailed(StoreProductPtr product, PurchaseFailure reason, const std::string& message) override;

private:
    enum class State { None, Initializing, Ready, Failed };
    struct PurchaseData {
        std::string productId;
        StoreProductPtr product;
        std::string offerContext;
        bool isRestored = false;  // the game that got it was lost
        bool isTold = false;      // to analytics, that it has to wait
    };
    // All payments that were closed at the platform's store, beyond the life of saves.
    struct Journal;

    enum class Result { CantProcessRightNow, NoPurchase, CantBeApplied, NoReceipt, AlreadyCompleted, Completed };
    static bool IsFinal(Result result) { return result >= Result::NoReceipt; }
    Result Process(PurchaseData& data);
    // True when the platform's store may forget it.
    bool TryClose(PurchaseData& data);
    void RetryLater(PurchaseData data);
    void RetryFirst();

    IInAppCycleGameImplementation* game = nullptr;
    State state = State::None;
    bool areOpenPurchasesKnown = false;
    std::vector<InAppPurchaseConfig*> products;
    std::vector<PurchaseData> initiated;
    std::deque<PurchaseData> pending;
    Lifetime life, retrying, resolving;
};

void RegisterPurchases(Types& types);

}  // namespace dawn
