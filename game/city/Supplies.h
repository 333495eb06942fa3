#pragma once

#include <array>

#include "framework/entities/EntityController.h"
#include "game/modules/Center.h"
#include "game/modules/StorageModules.h"

// Cities that the player has moved on from go on making water and oil. It waits for him on the map, up to a limit, and
// from there he takes it home:
//
//     supply.UpdateCurrent();
//     BigNumber taken = ISupplyReceiver::GetAtHome(supply.id)->AddFromSupplies(supply);
namespace dawn {

struct SuppliesSettings : SettingsComponent {
    BigNumber waterPerHour = 500'000, waterCap = 100'000'000;  // real hours
    bool noOilModule = false;  // such a city makes no oil, and keeps what it is brought in a barrel:
    int oilPerRealHour = 10;
    BigNumber oilCap = 900;
    void Describe(Fields& fields) override;
};

struct SupplyStatus : Component {
    BigNumber remained;
    DateTime lastUpdateTime;  // a supply that nobody has seen yet is full
    void Save(SaveStream& s) override;
};
struct WaterSuppliesStatus : SupplyStatus {};
struct OilSuppliesStatus : SupplyStatus {};

class SupplyController : public ISupply {
public:
    SupplyController(SupplyId id, BigNumber perHour, BigNumber limit, SupplyStatus& status,
                     Callback<bool()> isAvailable)
        : id(id), perHour(perHour), limit(limit), status(status), isAvailable(std::move(isAvailable)) {}

    const SupplyId id;
    const BigNumber perHour, limit;

    BigNumber Current() const { return status.remained; }
    bool HasAny() const { return Current() > 0; }
    bool IsFull() const { return Current() >= limit; }
    float Progress() const { return (Current() / limit).AsFloat(); }

    // Whether it can be had: only cities before the one that the player reached last have supplies.
    bool IsAvailable() const { return isAvailable(); }
    // Adds what was made since the last time.
    void UpdateCurrent();
    BigNumber Extrude(BigNumber capacity) override;

private:
    SupplyStatus& status;
    Callback<bool()> isAvailable;
};

// On the entity of each city that has the settings, also while it is not loaded.
class SuppliesController : public EntityController, public ICenterPart {
public:
    SupplyController& GetSupply(SupplyId id) const { return *supplies[static_cast<size_t>(id)]; }

    Task<bool> Initialize(CancellationToken cancel) override;
    void PrepareLoad(Lifetime& whileLoaded) override;
    void Deactivate() override { atHome.Remember(); }
    StoresAtHome& AtHome() { return atHome; }

private:
    StoresAtHome atHome;
    const SuppliesSettings* settings = nullptr;
    std::array<std::unique_ptr<SupplyController>, 2> supplies;
    std::unique_ptr<OilTempStorage> oilTempStorage;
};

struct SuppliesChangedMessage : IEverywhereAnalyticsMessage {
    SuppliesChangedMessage(SupplyId id, int amount, int minutes) : supplyId(id), amount(amount), timeMinutes(minutes) {}
    std::string Id() const override { return "map_resource"; }
    void FillInParameters(EventParameters& parameters) const override;
    const SupplyId supplyId;
    const int amount, timeMinutes;  // how much, and how long it took to make
};
struct SupplyGatheredMessage {
    SupplyId id;
};

}  // namespace dawn
