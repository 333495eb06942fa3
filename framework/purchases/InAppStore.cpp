/*
 * Takes a payment from the tap on a price to the goods, and keeps it until it is closed.
 * InitiatePurchase notes it in `initiated` and asks the platform's store, which answers through
 * ProcessPurchase or OnPurchaseFailed. Process gives the goods and records the transaction;
 * TryClose then saves the game and writes the journal. What has to wait goes to `pending`, where a
 * timer tries it again. Loading a game compares the journal with the loaded status and queues the
 * payments it lacks. Activate has to come first, since it sets `game`, which the other steps use
 * without a check.
 */
#include "framework/purchases/InAppStore.h"

#include <algorithm>

#include "engine/base/Fields.h"
#include "engine/base/Log.h"
#include "engine/content/Assets.h"
#include "engine/content/FieldsJson.h"
#include "engine/frame/Timing.h"
#include "engine/services/Outside.h"
#include "engine/system/Device.h"
#include "engine/system/Files.h"
#include "framework/core/MessageService.h"
#include "framework/core/TypeAlias.h"
#include "framework/purchases/InAppSubscriptions.h"
#include "framework/session/UserIdService.h"

namespace dawn {

// ---- products ----

StoreProductPtr InAppPurchaseConfig::Product() const {
    return InAppStore::Get() ? Outside::Get().store.GetProduct(ProductId()) : nullptr;
}

bool InAppPurchaseConfig::TryApplyPurchase() {
    const bool isApplied = InnerTryApplyPurchase();
    if (isApplied) OnAfterPurchased();
    return isApplied;
}

void InAppPurchaseConfig::Describe(Fields& fields) { FIELDS(productType, segmentationPrice); }

// ---- what is saved ----

bool InAppsStatusComponent::IsPurchased(const std::string& productId) const {
    return std::ranges::count(purchasedIds, productId) > 0;
}
// Only non-consumables enter the list, once each, since RestorePurchases looks there for what is
// missing. A purchase of any kind makes the player a payer.
void InAppsStatusComponent::OnPurchased(const std::string& productId, ProductKind kind) {
    if (kind == ProductKind::NonConsumable && !IsPurchased(productId)) purchasedIds.push_back(productId);
    payerStatus = PayerStatus::Payer;
}
// An empty id never counts as completed. Otherwise one payment without a number would make all
// later ones without a number look done.
bool InAppsStatusComponent::IsTransactionCompleted(const std::string& id) const {
    return !id.empty() && std::ranges::count(transactionIds, id) > 0;
}
void InAppsStatusComponent::OnTransactionCompleted(const std::string& id) {
    if (!id.empty()) transactionIds.push_back(id);
}

void InAppsStatusComponent::Save(SaveStream& s) {
    auto saveId = [&s](std::string& id) {
        bool exists = true;
        s(exists);
        if (exists) s(id);
    };
    s(payerStatus);
    s.List(purchasedIds, saveId);
    s.List(transactionIds, saveId);
}

// The platform's store forgets what it was told is done. A save can be lost after that, so the game remembers it too.
struct InAppStore::Journal {
    struct Payment {
        std::string product, transaction, user;
        void Describe(Fields& fields) { FIELDS(product, transaction, user); }
    };
    static std::string File() { return Device::Get().dataFolder + "/payments.json"; }

    static std::vector<Payment> Read() {
        std::vector<Payment> all;
        Guarded("payments", [&] {
            if (const auto text = ReadFile(File())) FromJson(Json::Parse(*text), all);
        });
        return all;
    }
    // Closing the same payment again leaves one entry. The user's id is kept because OnGameLoaded
    // gives a payment back only to the user who made it.
    static void Add(const std::string& product, const std::string& transaction) {
        std::vector<Payment> all = Read();
        if (transaction.empty() || std::ranges::count(all, transaction, &Payment::transaction)) return;
        all.push_back({product, transaction, UserIdService::Get().UserId()});
        if (!ReplaceFile(File(), ToJson(all).Write())) LogWarning("a payment is only remembered by the save");
    }
};

// ---- the store ----

InAppStore* InAppStore::Get() {
    auto& store = Frame::Get().Own<InAppStore>();
    return store.game ? &store : nullptr;
}

void InAppStore::Activate(IInAppCycleGameImplementation& implementation) {
    // Only a ready store refuses. After a failed start, Activate may be called again and builds
    // the catalogue anew.
    if (IsActivated()) return;
    game = &implementation;
    products = Assets::Get().FindAll<InAppPurchaseConfig>();
    state = State::Initializing;
    areOpenPurchasesKnown = false;
    std::vector<ProductDefinition> definitions;
    for (const InAppPurchaseConfig* product : products) {
        definitions.push_back({product->ProductId(), product->ProductType(), product->segmentationPrice});
        if (const auto* subscription = As<const InAppSubscriptionConfig>(product))
            definitions.back().days = subscription->Days();
    }
    life.Renew();
    Outside::Get().store.Initialize(life, std::move(definitions), *this);
}

void InAppStore::OnInitialized() {
    // The state must change first, because ResolveSubscriptions returns at once unless the store
    // is ready.
    state = State::Ready;
    ResolveSubscriptions();
}

void InAppStore::OnInitializeFailed(StoreFailure reason, const std::string& message) {
    state = State::Failed;
    game->OnStoreInitializationFailed(reason, message);
}

InAppPurchaseConfig* InAppStore::FindProduct(const std::string& id) const {
    const auto found = std::ranges::find(products, id, &InAppPurchaseConfig::ProductId);
    return found == products.end() ? nullptr : *found;
}

bool InAppStore::IsPurchaseOpen(const std::string& productId) const {
    // Until the platform's store has reported its open purchases, each product counts as open. A
    // payment from an earlier run may still be on its way, and the player must not pay for it
    // again.
    if (state == State::Initializing || (state == State::Ready && !areOpenPurchasesKnown)) return true;
    return std::ranges::count(initiated, productId, &PurchaseData::productId) > 0 ||
           std::ranges::count(pending, productId, &PurchaseData::productId) > 0;
}

// ---- buying ----

void InAppStore::InitiatePurchase(InAppPurchaseConfig& purchase, const std::string& context) {
    const StoreProductPtr product = IsActivated() ? purchase.Product() : nullptr;
    if (!IsActivated()) return game->OnPurchaseCantBeInitiated(InitiatePurchaseFailureReason::StoreNotReady);
    if (!product || !product->isAvailable) {
        return game->OnPurchaseCantBeInitiated(InitiatePurchaseFailureReason::ProductNotAvailable);
    }
    if (!game->IsPurchaseProcessingAvailable()) {
        return game->OnPurchaseCantBeInitiated(InitiatePurchaseFailureReason::GameNotReadyForProcessing);
    }
    // An open purchase ends this silently. Brings is asked last, so its warning appears only when
    // nothing else stands in the way.
    if (IsPurchaseOpen(purchase.ProductId()) || !purchase.Brings().OrSayWhyNot()) return;
    // The entry is made before Buy, so that it is there however soon the answer comes.
    // ProcessPurchase takes the offer's context from it, and IsPurchaseOpen blocks a second tap.
    initiated.push_back({.productId = purchase.ProductId(), .product = product, .offerContext = context});
    game->OnPurchaseInitiated();
    game->Log({.productId = purchase.ProductId(), .context = "initiated", .additionalContext = context});
    Outside::Get().store.Buy(purchase.ProductId());
}

void InAppStore::OnPurchaseFailed(StoreProductPtr product, PurchaseFailure reason, const std::string& message) {
    const std::string& id = product->definition.id;
    // With the entry gone, the product no longer counts as being bought and can be tried again.
    std::erase_if(initiated, [&](const PurchaseData& data) { return data.productId == id; });
    game->OnPurchaseFailed(reason);
    game->Log({.productId = id, .context = "failed", .additionalContext = NameOf(reason), .message = message});
}

// Also takes purchases that were not started in this run; they find no entry in `initiated` and
// keep an empty offer context. The result tells the platform's store whether the payment is
// closed.
bool InAppStore::ProcessPurchase(StoreProductPtr product) {
    PurchaseData data{.productId = product->definition.id, .product = product};
    for (const PurchaseData& started : initiated) {
        if (started.productId == data.productId) data.offerContext = started.offerContext;
    }
    std::erase_if(initiated, [&](const PurchaseData& started) { return started.productId == data.productId; });
    return TryClose(data);
}

// The number in the receipt goes first, and the product's own is used when the receipt can't be
// read or holds an empty one. Process, the journal and the status must all use this same number,
// or a payment would not be recognised.
static std::string TransactionOf(const StoreProduct& product) {
    try {
        const std::string written = Json::Parse(product.receipt)["TransactionID"].AsText();
        if (!written.empty()) return written;
    } catch (const Error&) {  // another store's receipt
    }
    return product.transactionId;
}

// Gives the goods at most once for a transaction that has a number. The checks come before
// anything is changed, so an early return leaves the status as it was. `isTold` travels with the
// data through the queue, so a payment that fails on each try is logged once and not at every
// tick.
InAppStore::Result InAppStore::Process(PurchaseData& data) {
    if (!game->IsPurchaseProcessingAvailable()) return Result::CantProcessRightNow;
    auto log = [&](const char* context) {
        if (!std::exchange(data.isTold, true)) game->Log({.productId = data.productId, .context = context});
    };
    InAppPurchaseConfig* purchase = FindProduct(data.productId);
    if (data.product->receipt.empty()) {
        // The reported product came without a receipt, but the store's present entry may have one
        // by now.
        const StoreProductPtr now = purchase ? purchase->Product() : nullptr;
        if (!now || now->receipt.empty()) {
            log("no_receipt");
            return Result::NoReceipt;
        }
        data.product = now;
    }
    const std::string transaction = TransactionOf(*data.product);
    // This comes before the check for a missing configuration, so a payment that was already given
    // can be closed even if its product is no longer sold.
    if (game->GetStatus().IsTransactionCompleted(transaction)) {
        log("transaction_already_completed");
        return Result::AlreadyCompleted;
    }
    if (!purchase) {
        log("no_in_app_found");
        return Result::NoPurchase;
    }
    if (!purchase->TryApplyPurchase()) {
        log("cant_be_applied");
        return Result::CantBeApplied;
    }
    game->GetStatus().OnPurchased(data.productId, purchase->ProductType());
    game->GetStatus().OnTransactionCompleted(transaction);
    if (data.isRestored) game->Log({.productId = data.productId, .context = "restored"});
    else
        game->Log({.productId = data.productId,
                   .context = "completed",
                   .offerContext = data.offerContext,
                   .product = data.product});
    Message::Publish(InAppPurchasedMessage{data.productId});
    return Result::Completed;
}

// Results before NoReceipt in the enum are not final. Of these, NoPurchase isn't queued either: it
// stays open at the platform's store, which is never told that it is done.
bool InAppStore::TryClose(PurchaseData& data) {
    const Result result = Process(data);
    if (result == Result::CantProcessRightNow || result == Result::CantBeApplied) RetryLater(data);
    if (!IsFinal(result)) return false;

    const std::string transaction = TransactionOf(*data.product);
    const bool isSaved = game->SaveGame();
    // The journal is written only after a successful save. AlreadyCompleted counts too: if the
    // first save failed, the retry that saves ends with that result, and the payment still gets
    // its entry.
    if (isSaved && result != Result::NoReceipt) Journal::Add(data.productId, transaction);
    if (result == Result::Completed) game->OnPurchaseCompleted();
    // One without a number could not be told from a new payment.
    if (isSaved || transaction.empty()) return true;
    // The goods are in the status, but not on the disk. The next try finds the transaction
    // completed, so it only saves again and gives nothing twice.
    RetryLater(data);
    return false;
}

void InAppStore::RetryLater(PurchaseData data) {
    pending.push_back(std::move(data));
    // One timer serves the whole queue, so it is started only when none is running.
    if (retrying.IsIdle()) Every(1.02, TimeKind::Unscaled).Subscribe(retrying, [this] { RetryFirst(); });
}

// Handles one payment at each tick. With A and B waiting, an A that can't be applied goes to the
// back and B is next, so one stuck payment doesn't hold up the others. The timer ends at the first
// tick that finds the queue empty.
void InAppStore::RetryFirst() {
    if (pending.empty()) return retrying.Renew();
    if (!game->IsPurchaseProcessingAvailable()) return;
    // The payment leaves the queue before the try, because TryClose may itself put it back at the
    // end.
    PurchaseData data = std::move(pending.front());
    pending.pop_front();
    if (!TryClose(data)) return;
    // ProcessPurchase has already answered false for a payment that waited, so the store must be
    // told separately.
    Outside::Get().store.ConfirmPurchase(data.product->transactionId);
    // A subscription that was given back may have ended since.
    if (data.isRestored) ResolveSubscriptions();
}

// ---- getting back what is the player's ----

bool InAppStore::RestorePurchases() {
    if (!IsActivated() || !game->IsPurchaseProcessingAvailable()) return false;
    bool isAnyRestored = false;
    for (InAppPurchaseConfig* purchase : products) {
        if (purchase->ProductType() != ProductKind::NonConsumable) continue;
        const StoreProductPtr product = purchase->Product();
        // Skipping what the status already lists makes a second call harmless: it finds nothing
        // more to restore.
        if (!product || product->receipt.empty() || game->GetStatus().IsPurchased(purchase->ProductId())) continue;
        if (!purchase->TryApplyPurchase()) continue;
        game->GetStatus().OnPurchased(purchase->ProductId(), purchase->ProductType());
        // Recorded so that Process answers AlreadyCompleted if the store reports this payment
        // later.
        game->GetStatus().OnTransactionCompleted(TransactionOf(*product));
        game->Log({.productId = purchase->ProductId(), .context = "restored"});
        isAnyRestored = true;
    }
    game->OnPurchasesRestored(isAnyRestored);
    return isAnyRestored;
}

void InAppStore::OnGameLoaded() {
    for (const Journal::Payment& payment : Journal::Read()) {
        // A journal can hold payments of several users, and the loaded game gets only those of the
        // present one.
        if (payment.user != UserIdService::Get().UserId().Get()) continue;
        if (game->GetStatus().IsTransactionCompleted(payment.transaction)) continue;
        StoreProduct product{.definition = {payment.product}, .transactionId = payment.transaction};
        // A receipt is written with just the number, so that Process doesn't stop at NoReceipt and
        // TransactionOf gives back the number from the journal.
        product.receipt = Json::Object().Set("TransactionID", payment.transaction).Write();
        RetryLater(
            {.productId = payment.product, .product = std::make_shared<StoreProduct>(product), .isRestored = true});
    }
    ResolveSubscriptions();
}

// Applies the subscriptions at once if the game is ready, and once more at the first later tick at
// which it is. A new call replaces the tick that is still waiting.
void InAppStore::ResolveSubscriptions() {
    if (!IsActivated()) return;
    if (game->IsPurchaseProcessingAvailable()) ResolveAllSubscriptions();
    resolving.Renew();
    Every(2.15, TimeKind::Unscaled).Subscribe(resolving, [this] {
        if (!game->IsPurchaseProcessingAvailable()) return;
        resolving.Renew();
        ResolveAllSubscriptions();
    });
}

void RegisterPurchases(Types& types) {
    types.Add<InAppsStatusComponent>(5022);
    types.Add<InAppSubscriptionGroup>();
}

}  // namespace dawn
