#pragma once

#include <algorithm>
#include <array>
#include <optional>

#include "game/modules/ProductionModule.h"

namespace dawn {

#define SUPPLY_IDS(X) X(Water, 0) X(Oil, 1)
NAMED_ENUM(SupplyId, int32_t, SUPPLY_IDS)
// As the loaded city has it.
Currency ToResource(SupplyId id);

// What another city has made for this one: see game/city/Supplies.h.
class ISupply {
public:
    virtual ~ISupply() = default;
    // Takes as much as there is room for.
    virtual BigNumber Extrude(BigNumber capacity) = 0;
};

// A store of the loaded city that holds up to a cap.
class ISupplyReceiver {
public:
    // None where the city has no such store.
    static ISupplyReceiver* GetSupplyReceiver(SupplyId id);
    // The same in an event's city, which has none: there it is that of the city where the player lives.
    static ISupplyReceiver* GetAtHome(SupplyId id);

    virtual ~ISupplyReceiver() = default;
    virtual Currency StoredCurrency() const = 0;
    virtual BigNumber Cap() const = 0;
    virtual Stream<Unit> CapChanged() const = 0;

    BigNumber Stored() const { return Data(StoredCurrency())->Amount(); }
    // Nothing where it holds more: rewards go beyond the cap while the player is elsewhere.
    BigNumber TillCap() const { return std::max(Cap() - Stored(), BigNumber::Zero); }
    bool IsFull() const { return Stored() >= Cap(); }
    float Ratio() const { return Stored().AsFloat() / Cap().AsFloat(); }
    // The amount or the cap.
    Stream<Unit> ResourceChanged() const;
    // Gives what was taken.
    BigNumber AddFromSupplies(ISupply& supply);
};

// A production hall whose resource the city can only hold up to a cap. Nobody works there while the store is full.
class StorageModuleController : public ProductionModuleController, public ISupplyReceiver {
public:
    std::optional<BigNumber> GetProductionMax(Currency currency) const override;
    bool ConsumeResources() override { return !IsFull() && ProductionModuleController::ConsumeResources(); }

protected:
    void PrimeInitialization() override;
};

// Water for the generator and the survivors. The generator's tank is the cap.
class WaterModuleController : public StorageModuleController {
public:
    static WaterModuleController* Current() { return ServicesRegistry::Get<WaterModuleController>(); }
    void SetEntity(Entity& e) override;

    Currency StoredCurrency() const override { return ProductionCurrency(); }
    BigNumber Cap() const override;
    Stream<Unit> CapChanged() const override;

    // Per minute.
    BigNumber WaterBalance() const;
    Stream<Unit> WaterBalanceChanged() const;
    // Says from now on when there is enough water again, or no more.
    void Activate() override;

private:
    BigNumber lastBalance;
};

// Oil. Its second property is the tank.
class OilModuleController : public StorageModuleController {
public:
    static OilModuleController* Current() { return ServicesRegistry::Get<OilModuleController>(); }
    void SetEntity(Entity& e) override;

    Currency StoredCurrency() const override { return Currency::Oil; }
    BigNumber Cap() const override;
    Stream<Unit> CapChanged() const override;
    float ProductionTime() const override { return CycleTime(); }

protected:
    std::shared_ptr<PropertyEffectInfo> GetPropertyEffectInfo(int index) override;

private:
    bool HasConstantCap() const { return Properties().size() < 2; }
};

// A barrel of oil for a city that has no oil module.
class OilTempStorage : public ISupplyReceiver {
public:
    OilTempStorage(Lifetime& whileLoaded, BigNumber cap);

    Currency StoredCurrency() const override { return Currency::Oil; }
    BigNumber Cap() const override { return cap; }
    Stream<Unit> CapChanged() const override { return {}; }

private:
    const BigNumber cap;
};

// The stores of a city that the player has left for that of an event, as they were then.
class StoresAtHome {
public:
    void Remember();
    // While the lifetime lasts, the game finds them. `amounts` is what the city has.
    void Open(Lifetime& life, ICurrencySubProvider& amounts);
    ISupplyReceiver* Find(SupplyId id) {
        return stores[static_cast<size_t>(id)] ? &*stores[static_cast<size_t>(id)] : nullptr;
    }

private:
    struct Store : ISupplyReceiver {
        Store(Currency currency, BigNumber cap) : currency(currency), cap(cap) {}
        Currency StoredCurrency() const override { return currency; }
        BigNumber Cap() const override { return cap; }
        Stream<Unit> CapChanged() const override { return {}; }
        const Currency currency;
        const BigNumber cap;
    };
    struct Amounts : ICurrencySubProvider {
        bool Get(Currency id, ICurrencyData*& value) override;
        ICurrencySubProvider* ofCity = nullptr;
    } waterAndOil;
    std::array<std::optional<Store>, 2> stores;
};

// The survivors hear of these.
struct WaterProductionEnoughMessage {
    ModuleController* Module;
};
struct WaterProductionNotEnoughMessage {
    ModuleController* Module;
};

}  // namespace dawn
