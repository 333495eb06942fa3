#pragma once

#include <algorithm>
#include <array>
#include <optional>

#include "game/modules/ProductionModule.h"

namespace dawn {

#define SUPPLY_IDS(X) X(Water, 0) X(Oil, 1)
NAMED_ENUM(SupplyId, int32_t, SUPPLY_IDS)
// The currency in which the loaded city has this supply.
Currency ToResource(SupplyId id);

// Water and oil of the city where the player lives, wherever he is: his raids and boxes are for that one. All else as
// it is kept.
//
//     SingleCurrencyInstance price(Currency::Oil, 20, DataAtHome);
Found<ICurrencyData> DataAtHome(Currency currency);

// What another city has made for this one: see game/city/Supplies.h.
class ISupply {
public:
    virtual ~ISupply() = default;
    // Takes as much as there is room for.
    virtual BigNumber Extrude(BigNumber capacity) = 0;
};

// A store of a city that holds up to a cap.
class ISupplyReceiver {
public:
    // The store from which the player pays where he is: the loaded city's. That of an event has none, so there it is
    // his own city's. None where no city is loaded.
    static ISupplyReceiver* GetSupplyReceiver(SupplyId id);
    // The store of the city where he lives, also while he visits another one. What others bring him goes there.
    static ISupplyReceiver* GetAtHome(SupplyId id);

    virtual ~ISupplyReceiver() = default;
    virtual ICurrencyData& Store() const { return *Data(StoredCurrency()); }
    virtual Currency StoredCurrency() const = 0;
    virtual BigNumber Cap() const = 0;
    virtual Stream<Unit> CapChanged() const = 0;

    BigNumber Stored() const { return Store().Amount(); }
    // The room that is left; zero where the store holds more than its cap.
    BigNumber TillCap() const { return std::max(Cap() - Stored(), BigNumber::Zero); }
    bool IsFull() const { return Stored() >= Cap(); }
    float Ratio() const { return Stored().AsFloat() / Cap().AsFloat(); }
    // Tells when the amount or the cap has changed.
    Stream<Unit> ResourceChanged() const;
    // Takes from the supply what there is room for, and gives how much that was.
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

    // How much more water is made than used, per minute.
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

// The stores of a city that the player has left, as they were then.
class StoresAtHome : public Mortal, public ICurrencySubProvider {
public:
    void Remember();
    // Lets the game find these stores while the lifetime lasts. `amounts` is what the city has.
    void Open(Lifetime& life, ICurrencySubProvider& amounts);
    ISupplyReceiver* Find(SupplyId id) {
        return stores[static_cast<size_t>(id)] ? &*stores[static_cast<size_t>(id)] : nullptr;
    }
    // Finds the amounts for a place that has neither water nor oil.
    bool Get(Currency id, ICurrencyData*& value) override;

private:
    void Close();
    struct Tank : ISupplyReceiver {
        Tank(Currency currency, BigNumber cap) : currency(currency), cap(cap) {}
        ICurrencyData& Store() const override { return *amount; }
        Currency StoredCurrency() const override { return currency; }
        BigNumber Cap() const override { return cap; }
        Stream<Unit> CapChanged() const override { return {}; }
        const Currency currency;
        const BigNumber cap;
        ICurrencyData* amount = nullptr;  // none before they are open
    };
    std::array<std::optional<Tank>, 2> stores;
};

// These tell the survivors about water.
struct WaterProductionEnoughMessage {
    ModuleController* Module;
};
struct WaterProductionNotEnoughMessage {
    ModuleController* Module;
};

}  // namespace dawn
