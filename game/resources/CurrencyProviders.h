#pragma once

#include <algorithm>
#include <vector>

#include "engine/frame/Frame.h"
#include "game/resources/CurrencyData.h"

// Nobody keeps a link to a store. Whoever has some, the account, the loaded city, an event, offers them while it runs:
//
//     CurrencyProvider::Get().Register(whileLoaded, *currencyStatus);
//
// and everybody else asks anew each time:
//
//     if (Data(Currency::Gems)->CanSpend(5)) ...
//
// Incomes are found the same way.
namespace dawn {

// What is earned and used up in a second.
struct CurrencyIncomeInfo {
    BigNumber income, maxIncome, maxAvailableIncome, expences;
    BigNumber Balance() const { return income - expences; }
};

template <class T>
class ISubProvider {
public:
    virtual ~ISubProvider() = default;
    // False when this provider doesn't know, and another one has to be asked.
    virtual bool Get(Currency id, T& value) = 0;
    std::vector<std::pair<Currency, T>> GetAll() {
        std::vector<std::pair<Currency, T>> all;
        for (const EnumName& name : EnumNamesOf(Currency())) {
            const auto id = static_cast<Currency>(name.value);
            if (T value{}; Get(id, value)) all.emplace_back(id, value);
        }
        return all;
    }
};

template <class T>
class Provider {
public:
    static Provider& Get() { return Frame::Get().Own<Provider>(); }  // of the running game

    // Providers are asked in the order in which they were registered.
    void Register(Lifetime& life, ISubProvider<T>& provider) {
        providers.push_back(&provider);
        life.Add(Subscription([&provider] {
            auto& all = Get().providers;
            auto found = std::find(all.begin(), all.end(), &provider);
            if (found != all.end()) all.erase(found);
        }));
    }
    // Asks the providers in turn. What nobody knows is none, or all zero.
    T Get(Currency id) const {
        T value{};
        for (ISubProvider<T>* provider : providers) {
            if (provider->Get(id, value)) return value;
        }
        return T{};
    }
    // All that the providers know, one after the other: what two of them know is there twice.
    std::vector<std::pair<Currency, T>> GetAll() const {
        std::vector<std::pair<Currency, T>> all;
        for (ISubProvider<T>* provider : providers) std::ranges::copy(provider->GetAll(), std::back_inserter(all));
        return all;
    }

private:
    std::vector<ISubProvider<T>*> providers;
};

using CurrencyProvider = Provider<ICurrencyData*>;
using CurrencyIncomeProvider = Provider<CurrencyIncomeInfo>;

using ICurrencySubProvider = ISubProvider<ICurrencyData*>;
using ICurrencyIncomeSubProvider = ISubProvider<CurrencyIncomeInfo>;

// The currency's store. None for a city's resource while no city is loaded.
Found<ICurrencyData> Data(Currency currency);
CurrencyIncomeInfo Income(Currency currency);

}  // namespace dawn
