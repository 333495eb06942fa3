/*
 * Plays a store whose purchases are kept in a file. Initialize takes the products and the
 * listener, then reports the purchases that are still open. Buy leads through Decide to the
 * scripted answers, which end in Fail, or in Remember and Report. A purchase stays open until
 * ConfirmPurchase closes it, called by Report or by the game. The list is saved whenever it
 * changes, and nothing is reported once the listener's life is over.
 */
#include "engine/services/PlatformStore.h"

#include <algorithm>

#include "engine/content/FieldsJson.h"
#include "engine/random/Random.h"
#include "engine/system/Device.h"
#include "engine/system/Files.h"
#include "engine/text/Format.h"

namespace dawn {

struct PlatformStoreStandIn::Purchase {
    std::string product, transaction;
    bool isOpen = true;     // paid, but the game has not confirmed that the player got it
    bool hasEnded = false;  // a subscription
    bool isUsedUp = false;  // it can be bought again
    int64_t paidUntil = 0;  // of a subscription, in seconds since 1970

    // With a paidUntil of 0 time ends nothing, and only hasEnded can.
    bool IsOver() const { return hasEnded || (paidUntil > 0 && Device::Get().utcTime().UnixSeconds() >= paidUntil); }
    void Describe(Fields& fields) { FIELDS(product, transaction, isOpen, hasEnded, isUsedUp, paidUntil); }
};

PlatformStoreStandIn::PlatformStoreStandIn(std::string path) : file(std::move(path)) {
    Guarded(file, [this] {
        if (auto text = ReadFile(file)) FromJson(Json::Parse(*text), purchases);
    });
}
// The caller's lifetime may outlast the store, and must not call back into it.
PlatformStoreStandIn::~PlatformStoreStandIn() { listening.End(); }

void PlatformStoreStandIn::Initialize(Lifetime& caller, std::vector<ProductDefinition> definitions,
                                      IStoreListener& told) {
    for (const ProductDefinition& definition : definitions) {
        // A product that was put in beforehand keeps its price and text and gets only the new
        // definition. Others are priced from it: 499 cents give 4.99 and the text "$4.99".
        const auto [product, isNew] = products.try_emplace(definition.id);
        product->second.definition = definition;
        if (!isNew) continue;
        product->second.price = definition.usualPrice / 100.0;
        product->second.priceText = Format("${0:0.00}", product->second.price);
    }
    // Earlier ones were remembered without their time, which begins now, and not at each start.
    bool hasNews = false;
    for (Purchase& purchase : purchases) {
        // Needs the products from above, for EndOfTerm looks up kind and days there. What is no
        // subscription gets 0 again and causes no save.
        if (purchase.paidUntil == 0) hasNews |= (purchase.paidUntil = EndOfTerm(purchase.product)) != 0;
    }
    if (hasNews) Save();
    // Ending an earlier call's subscription clears listener and isReady, so it must come before
    // the new listener is set.
    listening.End();
    listener = &told;
    listening = Subscription([this] {
        listener = nullptr;
        isReady = false;
    });
    caller.Add(listening);

    initializing.Ask(life, [this](const std::optional<StoreFailure>& failure) {
        // The answer is bound to the store's life, not to the caller's, so the listener may be
        // gone by now.
        if (!listener) return;
        if (failure) return listener->OnInitializeFailed(*failure, "the store does not answer");
        isReady = true;
        listener->OnInitialized();
        // Goes through a copy, since the listener may buy while it is told, and a growing list can
        // move its purchases.
        for (const Purchase& purchase : std::vector(purchases)) {
            if (purchase.isOpen) Report(purchase);
        }
        if (listener) listener->OnOpenPurchasesReported();
    });
}

StoreProductPtr PlatformStoreStandIn::GetProduct(const std::string& id) const {
    if (!isReady || !products.contains(id)) return nullptr;
    return ProductOf({.product = id, .transaction = LastPurchase(id) ? LastPurchase(id)->transaction : ""});
}

StoreProductPtr PlatformStoreStandIn::ProductOf(const Purchase& purchase) const {
    auto product = std::make_shared<StoreProduct>();
    if (auto known = products.find(purchase.product); known != products.end()) *product = known->second;
    product->definition.id = purchase.product;
    product->transactionId = purchase.transaction;
    if (!purchase.transaction.empty()) {
        Json receipt = Json::Object();
        receipt.Set("Store", "StandIn").Set("TransactionID", purchase.transaction).Set("Payload", "");
        product->receipt = receipt.Write();
    }
    return product;
}

// Searches from the newest back and skips what is used up. The pointer leads into purchases, so it
// holds only until the list grows.
const PlatformStoreStandIn::Purchase* PlatformStoreStandIn::LastPurchase(const std::string& id) const {
    auto found =
        std::find_if(purchases.rbegin(), purchases.rend(), [&](auto& p) { return p.product == id && !p.isUsedUp; });
    return found == purchases.rend() ? nullptr : &*found;
}

void PlatformStoreStandIn::Buy(const std::string& id) {
    const StoreProductPtr product = GetProduct(id);
    if (!product || !product->isAvailable) return Fail(id, PurchaseFailure::Unknown);
    if (askPlayer) askPlayer(product, [this, id](bool isBought) { Decide(id, isBought); });
    else Decide(id, true);
}

void PlatformStoreStandIn::Decide(const std::string& id, bool isBought) {
    if (!isBought) return Fail(id, PurchaseFailure::UserCancelled);
    const Purchase* last = LastPurchase(id);
    // A subscription that is over may be bought again, and a consumable at any time, even while an
    // earlier one is open.
    const bool isOwned = last && !last->IsOver();
    if (isOwned && products[id].definition.kind != ProductKind::Consumable) return Fail(id, PurchaseFailure::Unknown);

    // Never one that was given before, though chance may repeat itself in each run.
    Purchase purchase{.product = id, .paidUntil = EndOfTerm(id)};
    do purchase.transaction = NewGuid();
    while (std::ranges::count(purchases, purchase.transaction, &Purchase::transaction));
    for (const Timed<std::optional<PurchaseFailure>>& answer : buying.Take()) {
        // No later step stores a payment whose answer never comes, so it is stored here, still
        // open, for the next Initialize to report.
        if (!answer.value && answer.after == Never) Remember(purchase);
        CallAfter(life, answer.after, [this, purchase, failure = answer.value] {
            if (failure) return Fail(purchase.product, *failure);
            // Stored before it is reported, for ConfirmPurchase finds purchases only in the list.
            Remember(purchase);
            Report(purchase);
        });
    }
}

void PlatformStoreStandIn::Remember(const Purchase& purchase) {
    // A script may give several answers to one purchase: two successes report the same transaction
    // twice but store it once.
    if (!std::ranges::count(purchases, purchase.transaction, &Purchase::transaction)) purchases.push_back(purchase);
    Save();
}

void PlatformStoreStandIn::Report(const Purchase& purchase) {
    if (listener && listener->ProcessPurchase(ProductOf(purchase))) ConfirmPurchase(purchase.transaction);
}

void PlatformStoreStandIn::Fail(const std::string& id, PurchaseFailure reason) {
    if (listener) listener->OnPurchaseFailed(ProductOf({.product = id}), reason, NameOf(reason));
}

void PlatformStoreStandIn::ConfirmPurchase(const std::string& transactionId) {
    auto found = std::ranges::find(purchases, transactionId, &Purchase::transaction);
    if (found == purchases.end()) return;
    found->isOpen = false;
    // A confirmed consumable stays in the list, so its transaction is not given out again, but
    // LastPurchase passes over it and its product no longer counts as owned.
    found->isUsedUp = products[found->product].definition.kind == ProductKind::Consumable;
    Save();
}

bool PlatformStoreStandIn::IsSubscribed(const std::string& id) const {
    const Purchase* last = LastPurchase(id);
    return last && !last->IsOver();
}

DateTime PlatformStoreStandIn::PaidUntil(const std::string& id) const {
    const Purchase* last = LastPurchase(id);
    return last ? DateTime::FromUnixSeconds(last->paidUntil) : DateTime();
}

// 0 for what doesn't end.
int64_t PlatformStoreStandIn::EndOfTerm(const std::string& id) const {
    const auto product = products.find(id);
    if (product == products.end() || product->second.definition.kind != ProductKind::Subscription) return 0;
    // With 30 days, the term ends 2592000 seconds from now.
    return (Device::Get().utcTime() + TimeSpan::FromDays(product->second.definition.days)).UnixSeconds();
}

void PlatformStoreStandIn::EndSubscription(const std::string& id) {
    for (Purchase& purchase : purchases) purchase.hasEnded |= purchase.product == id;
    Save();
}

void PlatformStoreStandIn::Save() const {
    // After a failed write the game goes on with the purchases in memory.
    if (!ReplaceFile(file, ToJson(purchases).Write(JsonLayout::Indented))) LogWarning("purchases are not remembered");
}

}  // namespace dawn
