/*
 * Keeps the water and oil that earlier cities make. Nothing runs in the background: a supply
 * stores an amount and a time, and UpdateCurrent works out what has come since. SuppliesController
 * builds one SupplyController for each of the two on top of the saved statuses, and Extrude takes
 * from them and tells the rest of the game by messages.
 */
#include "game/city/Supplies.h"

#include <algorithm>

#include "engine/base/Fields.h"
#include "framework/core/MessageService.h"
#include "framework/time/SavedMoments.h"
#include "framework/time/TimeSystem.h"
#include "game/city/CenterOfflineController.h"
#include "game/modes/VirodaMode.h"

namespace dawn {

void SuppliesSettings::Describe(Fields& fields) { FIELDS(waterPerHour, waterCap, noOilModule, oilPerRealHour, oilCap); }

void SupplyStatus::Save(SaveStream& s) {
    s.Object(remained);
    s(lastUpdateTime);
    if (s.IsLoading()) remained = std::max(remained, BigNumber::Zero);
}

// ---- one supply ----

void SupplyController::UpdateCurrent() {
    // Leaves lastUpdateTime alone, so the first update once the supply is available counts all the
    // time since then.
    if (!IsAvailable()) return;
    const DateTime now = TimeSystem::Get().DateTimeNow();
    const auto hours = static_cast<float>((now - status.lastUpdateTime).TotalHours());
    // At 500'000 an hour, three hours add 1'500'000. A clock that was put back adds nothing rather
    // than taking some away.
    status.remained = std::min(limit, status.remained + perHour * std::max(hours, 0.0f));
    status.lastUpdateTime = now;
}

// Call UpdateCurrent first: this moves the time to now, and what was made since the last update
// would no longer be counted.
BigNumber SupplyController::Extrude(BigNumber capacity) {
    if (!IsAvailable()) return 0;
    // A store may hold more than it should.
    const BigNumber taken = std::clamp(capacity, BigNumber(0), std::max(Current(), BigNumber(0)));
    status.remained -= taken;
    status.lastUpdateTime = TimeSystem::Get().DateTimeNow();
    if (taken > 0) {
        Message::Publish(SuppliesChangedMessage(id, taken.AsInt(), 60 * (taken / perHour).AsInt()));
        Message::Publish(SupplyGatheredMessage{id});
    }
    return taken;
}

void SuppliesChangedMessage::FillInParameters(EventParameters& parameters) const {
    parameters.Add("resource", supplyId == SupplyId::Water ? "water" : "oil");
    parameters.Add("amount", amount);
    parameters.Add("time", timeMinutes);
}

// ---- those of a city ----

Task<bool> SuppliesController::Initialize(CancellationToken) {
    Entity& city = GetEntity();
    settings = city.GetStaticComponent<SuppliesSettings>();
    // Asked anew each time, so a supply opens as the player moves on. If the last unlocked number
    // is 2, index 0 is behind (1 < 2) and index 1 is not.
    const auto isBehind = [&city] {
        const auto* center = city.MainController<ICenterController>();
        const VirodaMode* cities = VirodaMode::Get();
        return center && cities && center->Index() + 1 < cities->LastUnlockedCenterNumber();
    };
    const auto isOilBehind = [isBehind, exists = !settings->noOilModule] { return exists && isBehind(); };
    const auto* offline = city.GetExistingController<CenterOfflineController>();
    // At 10 an hour and a limit of 8 hours, 80 is the most that waits. Without an offline
    // controller the limit is 0.
    const float oilLimit = static_cast<float>(settings->oilPerRealHour) * (offline ? offline->OfflineLimitHours() : 0);

    auto& water = city.GetOrAddComponent<WaterSuppliesStatus>();
    auto& oil = city.GetOrAddComponent<OilSuppliesStatus>();
    LimitPast(water.lastUpdateTime);
    LimitPast(oil.lastUpdateTime);
    // GetSupply uses the id as the index, so each supply has to lie at the number of its own id.
    supplies[0] = std::make_unique<SupplyController>(SupplyId::Water, settings->waterPerHour, settings->waterCap, water,
                                                     isBehind);
    supplies[1] =
        std::make_unique<SupplyController>(SupplyId::Oil, settings->oilPerRealHour, oilLimit, oil, isOilBehind);
    return Task<bool>::From(true);
}

void SuppliesController::PrepareLoad(Lifetime& whileLoaded) {
    if (settings->noOilModule) oilTempStorage = std::make_unique<OilTempStorage>(whileLoaded, settings->oilCap);
}

}  // namespace dawn
