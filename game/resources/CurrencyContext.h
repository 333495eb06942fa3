#pragma once

#include <string>
#include <string_view>

#include "engine/content/Json.h"
#include "game/analytics/AnalyticsMessages.h"
#include "game/numbers/BigNumber.h"
#include "game/resources/Currency.h"

// Every change of a currency says where the amount comes from or goes to, and analytics hear of it:
//
//     price.Spend(CurrencySpendContext("hero_skill", {{"hero", NameOf(card)}}));
//     price.Spend(CurrencySpendContext::Ignore());                                // nobody needs to know
//
// A context is a value: the store that it is given to fills in a copy. Those that many features need have a name here;
// the others stand with their feature.
namespace dawn {

// A name for analytics: a text, or the name of an enumeration's value.
struct ContextName : std::string {
    ContextName(std::string text) : std::string(std::move(text)) {}
    ContextName(const char* text) : std::string(text) {}
    template <NamedEnum E>
    ContextName(E value) : std::string(NameOf(value)) {}
};

class CurrencyContext {
public:
    // An empty context: the change is not reported.
    CurrencyContext() = default;
    using Parameters = std::initializer_list<std::pair<const char*, Json>>;
    explicit CurrencyContext(std::string sourceOfSink, Parameters parameters = {});
    CurrencyContext(std::string sourceOfSink, Currency currency, Parameters parameters = {});

    bool IsIgnored() const { return sourceOfSink.empty(); }
    const std::string& SourceOfSink() const { return sourceOfSink; }
    const std::string& CurrencyId() const { return currencyId; }
    // The amount as a whole number; -1 for two billions and more.
    int Amount() const { return amount; }
    int BalanceAfter() const { return balanceAfter; }

    void SetCurrency(Currency currency) { currencyId = AnalyticsName(currency); }
    void SetCurrency(std::string id) { currencyId = std::move(id); }
    void SetAmount(BigNumber value) { amount = Reported(value); }
    void SetBalanceAfter(BigNumber value) { balanceAfter = Reported(value); }

    void AddParam(std::string_view name, Json value) { parameters.Set(name, std::move(value)); }
    // Gives the parameter as text; "" where there is none.
    std::string GetParam(std::string_view name) const;
    // All parameters as one text.
    std::string GetParameters() const;

private:
    static int Reported(BigNumber value);

    std::string currencyId, sourceOfSink;
    int amount = 0, balanceAfter = 0;
    Json parameters = Json::Object();
};

class CurrencyAddContext : public CurrencyContext {
public:
    using CurrencyContext::CurrencyContext;

    static CurrencyAddContext Ignore() { return {}; }
    // For what cities make by themselves, second by second.
    static CurrencyAddContext Production();
    static CurrencyAddContext Unknown();
    static CurrencyAddContext OfferPurchase(const ContextName& offer, const ContextName& source);
    static CurrencyAddContext QuestReward(const ContextName& quest);

    bool IsProduction() const { return isProduction; }

private:
    bool isProduction = false;
};

class CurrencySpendContext : public CurrencyContext {
public:
    using CurrencyContext::CurrencyContext;

    static CurrencySpendContext Ignore() { return {}; }
    static CurrencySpendContext Unknown();
    static CurrencySpendContext Store(const ContextName& item, int amount = 1);
};

// The event that tells of the change, with what the context says at that moment.
class CurrencyMessage : public IEverywhereAnalyticsMessage {
public:
    explicit CurrencyMessage(const CurrencyContext& context) : context(context) {}
    void FillInParameters(EventParameters& parameters) const override;

    const CurrencyContext context;
};
class CurrencyAddMessage : public CurrencyMessage {
public:
    using CurrencyMessage::CurrencyMessage;
    std::string Id() const override { return "game_currency_add"; }
};
class CurrencySpendMessage : public CurrencyMessage {
public:
    using CurrencyMessage::CurrencyMessage;
    std::string Id() const override { return "game_currency_spend"; }
};

// Reports a change. Stores call it, and so does whoever keeps amounts elsewhere, with everything set.
struct CurrencyLogger {
    static void Add(const CurrencyAddContext& context);
    static void Spend(const CurrencySpendContext& context);
};

}  // namespace dawn
