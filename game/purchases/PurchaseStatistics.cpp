/*
 * Keeps two records of purchases in components of the game: what was spent, and which gem packs
 * were bought. Both controllers fill them from messages for as long as their entity is enabled.
 * GemsPurchaseConfig reads the second record through the registered service to decide on the first
 * bonus, and publishes the message that updates it.
 */
#include "game/purchases/PurchaseStatistics.h"

#include <algorithm>

#include "engine/base/Types.h"
#include "engine/system/Hash.h"
#include "framework/core/TypeAlias.h"
#include "framework/entities/EntityRx.h"
#include "framework/purchases/InAppStore.h"
#include "framework/time/SavedMoments.h"
#include "framework/time/TimeSystem.h"
#include "game/account/GameInstanceController.h"
#include "game/purchases/PurchaseConfigs.h"

namespace dawn {

// ---- all purchases ----

GlobalInAppStatus& GlobalInAppStatus::Get() {
    return GameInstanceController::Get()->GetEntity().GetOrAddComponent<GlobalInAppStatus>();
}

std::optional<DateTime> GlobalInAppStatus::LastPurchaseDateTime() const {
    if (purchaseInfos.empty()) return std::nullopt;
    return purchaseInfos.back().dateTime;
}

float GlobalInAppStatus::AveragePerPurchase() const {
    if (purchaseInfos.empty()) return 0;
    float sum = 0;
    // Divides by the listed purchases and sums only those, because totalSpentOnInApps may also
    // hold money from saves without a list.
    for (const PurchaseInfo& info : purchaseInfos) sum += static_cast<float>(info.segmentationPrice);
    return sum / static_cast<float>(purchaseInfos.size());
}

void GlobalInAppStatus::AddPurchase(const InAppPurchaseConfig& config) {
    totalSpentOnInApps += config.segmentationPrice;
    purchaseInfos.push_back({config.segmentationPrice, TimeSystem::Get().DateTimeNow()});
}

// The two highest bits say which clock a time is of; all of these are UTC.
void GlobalInAppStatus::PurchaseInfo::Save(SaveStream& s) {
    constexpr int64_t utc = int64_t{1} << 62, ticks = utc - 1;
    // Ticks of 5 are written as 2^62 + 5. On loading, the mask keeps the lower 62 bits and gives 5
    // again.
    int64_t written = dateTime.Ticks() | utc;
    s(segmentationPrice, written);
    if (s.IsLoading()) dateTime = DateTime(written & ticks);
}

void GlobalInAppStatus::Save(SaveStream& s) {
    s(totalSpentOnInApps);
    if (s.Since(2600)) s(purchaseInfos);
}

void GlobalInAppController::SetEntity(Entity& e) {
    EntityController::SetEntity(e);
    auto& status = e.GetOrAddComponent<GlobalInAppStatus>();
    for (auto& purchase : status.purchaseInfos) LimitPast(purchase.dateTime);
    Message::Receive<InAppPurchasedMessage>().Subscribe(
        UntilDisabled(e), [&status](const InAppPurchasedMessage& purchased) {
            // A product that the store does not know has no price to add, so it is left out.
            const auto* config = InAppStore::Get() ? InAppStore::Get()->FindProduct(purchased.id) : nullptr;
            if (config) status.AddPurchase(*config);
        });
}

// ---- the first of each pack of gems ----

void GemsFirstPurchaseStatus::Save(SaveStream& s) {
    // Older saves have a single bool in this place. It must still be read, or what follows would
    // be read from the wrong position.
    if (s.Since(2100)) s(gemsOffersPurchased);
    else s.Unused<bool>();
}

void GemsFirstPurchaseController::SetEntity(Entity& e) {
    EntityController::SetEntity(e);
    status = &e.GetOrAddComponent<GemsFirstPurchaseStatus>();
    // The status is set before this, because whoever finds the service may call
    // GemsOfferIsPurchased at once.
    ServicesRegistry::Register(UntilDisabled(e), *this);
    Message::Receive<GemsPurchasedMessage>().Subscribe(UntilDisabled(e), [this](const GemsPurchasedMessage& purchased) {
        const auto* offer = ServicesRegistry::Get<IGemsBonusOffer>();
        const int32_t id = NameHash(purchased.id);
        // A pack bought while a multiplier runs is not recorded, so its first bonus remains for a
        // later purchase. A pack already recorded is not added again, and bought stays silent.
        if ((offer && offer->Multiplier()) || GemsOfferIsPurchased(id)) return;
        status->gemsOffersPurchased.push_back(id);
        bought.Emit(purchased.id);
    });
}

bool GemsFirstPurchaseController::GemsOfferIsPurchased(int32_t offerId) const {
    return std::ranges::count(status->gemsOffersPurchased, offerId) > 0;
}

void RegisterPurchaseStatistics(Types& types) {
    types.Add<GlobalInAppStatus>(3009);
    types.Add<GlobalInAppController>(3010);
    types.Add<GemsFirstPurchaseStatus>(21135);
    types.Add<GemsFirstPurchaseController>(21134);
}

}  // namespace dawn
