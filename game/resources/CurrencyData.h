#pragma once

#include <string>

#include "engine/base/Fields.h"
#include "engine/reactive/Property.h"
#include "game/resources/CurrencyContext.h"

namespace dawn {

class SaveStream;

// The store that keeps the amount of one currency. Ask Data(currency) for it whenever you need it
// (CurrencyProviders.h): another city, another store.
//
//     Data(Currency::Gems)->Add(50, CurrencyAddContext::QuestReward(quest.Name()));
//
// Prices and rewards are better spent and granted by SingleCurrencyInstance, which also tells the game.
class ICurrencyData {
public:
    virtual ~ICurrencyData() = default;

    virtual const Property<BigNumber>& Amount() const = 0;
    // Tells what was added, or with a minus, taken away.
    virtual Stream<BigNumber> OnValueChangedByDelta() const = 0;
    virtual std::string DisplayedValue() const = 0;

    // Adds up to the cap, where there is one. What is above it already stays. Gives what was added.
    virtual BigNumber Add(BigNumber value, CurrencyAddContext context = {}) = 0;
    // Adds up to this cap. An amount that is above it already falls to it: the answer is negative then.
    virtual BigNumber TryAdd(BigNumber value, BigNumber cap, CurrencyAddContext context = {}) = 0;
    // How much of the desired amount fits below the cap.
    virtual BigNumber CanBeAdded(BigNumber desired) const = 0;
    // Without a getter there is no cap. It is read at every Add.
    virtual void SetCapGetter(Callback<BigNumber()> getter) = 0;

    virtual bool CanSpend(BigNumber value) const = 0;
    // Takes as much as there is, if that is less.
    virtual void Spend(BigNumber value, CurrencySpendContext context) = 0;
    // Takes all of it, or nothing and gives false.
    bool TrySpend(BigNumber value, CurrencySpendContext context);
};

class CurrencyData : public ICurrencyData {
public:
    explicit CurrencyData(BigNumber amount = 0) : amount(amount) {}

    const Property<BigNumber>& Amount() const override { return amount; }
    Stream<BigNumber> OnValueChangedByDelta() const override { return onValueChangedByDelta.Stream(); }
    std::string DisplayedValue() const override { return WholePieces(amount).ToString(); }

    BigNumber Add(BigNumber value, CurrencyAddContext context = {}) override;
    BigNumber TryAdd(BigNumber value, BigNumber cap, CurrencyAddContext context = {}) override;
    BigNumber CanBeAdded(BigNumber desired) const override;
    void SetCapGetter(Callback<BigNumber()> getter) override { capGetter = std::move(getter); }
    bool CanSpend(BigNumber value) const override;
    void Spend(BigNumber value, CurrencySpendContext context) override;

    // Sets the amount that a store begins with. Only those who watch the amount are told.
    void Reset(BigNumber to) { amount = to; }
    void Save(SaveStream& s);

private:
    void Increase(BigNumber to, BigNumber asked, BigNumber delta, CurrencyAddContext context);

    Property<BigNumber> amount;
    Subject<BigNumber> onValueChangedByDelta;
    Callback<BigNumber()> capGetter;
};

// Content sets what a store begins with.
template <>
struct TextForm<CurrencyData> : TextForm<BigNumber> {
    static std::string Write(const CurrencyData& data) { return TextForm<BigNumber>::Write(data.Amount()); }
    static bool Read(std::string_view text, CurrencyData& data);
};

// A store that always has enough, whatever is taken.
class InfiniteCurrencyData : public ICurrencyData {
public:
    const Property<BigNumber>& Amount() const override { return amount; }
    Stream<BigNumber> OnValueChangedByDelta() const override { return {}; }
    std::string DisplayedValue() const override { return "∞"; }
    BigNumber Add(BigNumber value, CurrencyAddContext = {}) override { return value; }
    BigNumber TryAdd(BigNumber value, BigNumber, CurrencyAddContext = {}) override { return value; }
    BigNumber CanBeAdded(BigNumber desired) const override { return desired; }
    void SetCapGetter(Callback<BigNumber()>) override {}
    bool CanSpend(BigNumber) const override { return true; }
    void Spend(BigNumber, CurrencySpendContext) override {}

private:
    const Property<BigNumber> amount{BigNumber::Invalid};
};

}  // namespace dawn
