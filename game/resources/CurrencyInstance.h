#pragma once

#include <memory>
#include <vector>

#include "framework/purchases/Gain.h"
#include "game/resources/CurrencyProviders.h"

// Prices and grants:
//
//     SingleCurrencyInstance price(Currency::Gems, 50);
//     if (price.TrySpend(CurrencySpendContext("speedup_building"))) ...
//
// They keep no store: what is made in one city is paid where the player is. A price that another one pays says who
// knows it, such as DataAtHome.
namespace dawn {

class Timer;

// Comes after each change that one of the instances below has made.
struct CurrencyAmountChangedMessage {
    Currency currency;
    BigNumber delta;     // what was asked for, also where a cap cut it
    BigNumber newValue;  // what the store has now
};

class ICurrencyInstance {
public:
    virtual ~ICurrencyInstance() = default;
    // Tells at once, and whenever a store that it needs changes.
    virtual Stream<Unit> CurrencyChangedSub() const = 0;
    virtual bool CanSpend() const = 0;
    virtual void Spend(CurrencySpendContext context) const = 0;
    // Pays all of it, or nothing and gives false.
    bool TrySpend(const CurrencySpendContext& context) const;
};

// How much of the amount the store would take now; there may be no store. A hundredth is no room.
Gain RoomFor(BigNumber amount, const ICurrencyData* store);

class SingleCurrencyInstance : public ICurrencyInstance {
public:
    Currency type = Currency::Gems;
    BigNumber amount;

    using StoreFinder = Found<ICurrencyData> (*)(Currency);

    SingleCurrencyInstance() = default;
    SingleCurrencyInstance(Currency type, BigNumber amount, StoreFinder finder = Data)
        : type(type), amount(amount), finder(finder) {}

    // From which it is paid, and to which it is given. None while nobody keeps such a currency.
    Found<ICurrencyData> Store() const { return finder(type); }

    Stream<Unit> CurrencyChangedSub() const override;
    bool CanSpend() const override;
    void Spend(CurrencySpendContext context) const override;
    virtual void Grant(CurrencyAddContext context = {}) const;
    // How much of it the player has room for.
    Gain Brings() const { return RoomFor(amount, Store()); }
    // Adds it up to the cap, and silently. Gives what was added.
    virtual BigNumber TryGrant(BigNumber cap) const;

    // In content: ["Gems", 50] or { type: "Gems", amount: 50 }.
    void Describe(Fields& fields);

private:
    StoreFinder finder = Data;
};

// A price or grant of several currencies, each once.
class CurrencyInstance : public ICurrencyInstance {
public:
    CurrencyInstance() = default;
    CurrencyInstance(Currency type, BigNumber amount) { Add(type, amount); }
    explicit CurrencyInstance(const std::vector<SingleCurrencyInstance>& all);

    void Add(Currency type, BigNumber amount);
    void Add(const SingleCurrencyInstance& one) { Add(one.type, one.amount); }
    // Adds an instance that has a class of its own, and so stays apart from the others.
    void Append(std::shared_ptr<const SingleCurrencyInstance> one) { currencies.push_back(std::move(one)); }

    const std::vector<std::shared_ptr<const SingleCurrencyInstance>>& Currencies() const { return currencies; }
    const SingleCurrencyInstance* Find(Currency type) const;
    BigNumber Get(Currency type) const;

    friend CurrencyInstance operator+(const CurrencyInstance& a, const CurrencyInstance& b);
    // What is used up stays in the difference as zero, what is missing as a negative amount.
    friend CurrencyInstance operator-(const CurrencyInstance& a, const CurrencyInstance& b);
    friend CurrencyInstance operator*(const CurrencyInstance& a, float factor);
    friend CurrencyInstance operator/(const CurrencyInstance& a, float divisor) { return a * (1 / divisor); }

    Stream<Unit> CurrencyChangedSub() const override;
    bool CanSpend() const override;
    // Pays one currency after the other; analytics hear of each.
    void Spend(CurrencySpendContext context) const override;
    void Grant() const;

private:
    std::vector<std::shared_ptr<const SingleCurrencyInstance>> currencies;
};

// What it costs to end a timer now: `multiplier` gems a minute, and at least one gem. Without a timer it costs nothing.
SingleCurrencyInstance SpeedUpCost(const Timer* timer, float multiplier);
SingleCurrencyInstance SpeedUpCost(float minutes, float multiplier);

#define AMOUNT_TYPES(X)                                                  \
    X(Absolute, 0)       /* `amount`, or `bigAmount` where it is set */  \
    X(AbsoluteRandom, 1) /* from `minAmount` to `maxAmount` */           \
    X(Timed, 2)          /* `minutes` of income */                       \
    X(TimedRougelite, 3) /* of the income that the player can have now */
NAMED_ENUM(AmountType, int32_t, AMOUNT_TYPES)

// An amount as designers describe it for rewards and offers.
struct ManagedCurrencyInfo {
    Currency type = Currency::CenterResource1;
    AmountType amountType = AmountType::Absolute;
    int amount = 0;
    BigNumber bigAmount;
    int minAmount = 0, maxAmount = 0;
    int minutes = 0, minAbsoluteAmount = 0;

    // Rounding acts on the base: 1.5M becomes 2M.
    static ManagedCurrencyInfo Absolute(Currency type, BigNumber amount, bool round);
    static ManagedCurrencyInfo Timed(Currency type, int minutes, int minAbsoluteAmount);
    static ManagedCurrencyInfo TimedRougelite(Currency type, int minutes, int minAbsoluteAmount);

    bool IsTimed() const { return amountType == AmountType::Timed || amountType == AmountType::TimedRougelite; }
    // The amount at present. A random one is drawn anew each time.
    SingleCurrencyInstance GetValue() const;
    // Fixes the amount at what it is now, and rounds it.
    ManagedCurrencyInfo AsAbsolute() const;
    std::string DisplayedValue() const;  // "1,500", "3-7", "4 h"
    void Modify(float factor);

    void Describe(Fields& fields);
};

}  // namespace dawn
