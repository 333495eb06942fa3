#pragma once

#include <array>
#include <map>

#include "framework/entities/Component.h"
#include "game/resources/CurrencyProviders.h"

// The saved stores: of the account and of each city. A blueprint says what they begin with:
//
//     { class: "GlobalCurrencyStatus", Gems: 50, RaidBeer: 10 }
namespace dawn {

class Types;

// Keeps the stores of the account. It is on the entity of the game instance.
class GlobalCurrencyStatus : public Component, public ICurrencySubProvider {
public:
    bool Get(Currency id, ICurrencyData*& value) override;

    void Describe(Fields& fields) override;
    void Save(SaveStream& s) override;

private:
    CurrencyData* Find(Currency id);
    std::array<CurrencyData, 32> stores;  // in the order in which they are saved
};

// Stands beside GlobalCurrencyStatus, for the currencies that only content knows. Their numbers begin at 600.
class MoreCurrenciesStatus : public Component, public ICurrencySubProvider {
public:
    bool Get(Currency id, ICurrencyData*& value) override;

    void Describe(Fields& fields) override;
    void Save(SaveStream& s) override;

private:
    CurrencyData* Find(Currency id);
    std::map<Currency, CurrencyData> stores;
};

// An old save's component that still counts water and oil among the city's twelve resources.
class IFixWaterOilShift {
public:
    virtual ~IFixWaterOilShift() = default;
    // Gives true when something was changed.
    virtual bool FixWaterOil() = 0;
};

// Keeps the stores of a city, and is on its entity.
class LocalCurrencyStatus : public Component, public ICurrencySubProvider, public IFixWaterOilShift {
public:
    bool Get(Currency id, ICurrencyData*& value) override;
    CurrencyData& GetResource(Currency id) { return resources.at(static_cast<size_t>(id)); }

    bool FixWaterOil() override;
    void Describe(Fields& fields) override;
    void Save(SaveStream& s) override;

private:
    CurrencyData* Find(Currency id);
    CurrencyData food, rogueliteBuildingResource, gears;
    std::array<CurrencyData, 30> resources;  // by the currency's number
    InfiniteCurrencyData infiniteResource;
};

void RegisterResources(Types& types);

}  // namespace dawn
