/*
 * Describes where an amount of currency comes from or goes to, and turns that description into
 * analytics events. A context starts with its source and parameters; currency, amount and balance
 * are filled in later by whoever makes the change. CurrencyLogger then wraps it in a message that
 * holds its own copy, and FillInParameters reads the event's fields from that copy. So everything
 * has to be set before the logger is called.
 */
#include "game/resources/CurrencyContext.h"

#include "framework/core/MessageService.h"
#include "game/resources/Payments.h"

namespace dawn {

CurrencyContext::CurrencyContext(std::string sourceOfSink, Parameters parameters)
    : sourceOfSink(std::move(sourceOfSink)) {
    // Inside the constructor `parameters` is the argument, which hides the member of the same
    // name; AddParam writes to the member.
    for (const auto& [name, value] : parameters) AddParam(name, value);
}
CurrencyContext::CurrencyContext(std::string sourceOfSink, Currency currency, Parameters parameters)
    : CurrencyContext(std::move(sourceOfSink), parameters) {
    SetCurrency(currency);
}

// The comparison is strict, so BigNumber::MaxInt itself already gives -1.
int CurrencyContext::Reported(BigNumber value) { return value < BigNumber::MaxInt ? value.AsInt() : -1; }

std::string CurrencyContext::GetParam(std::string_view name) const {
    const Json& value = parameters[name];
    if (value.IsNull()) return "";
    // A text comes back bare, while Write would put it in JSON quotes. Other kinds have no plain
    // form and are written as JSON, so the number 5 gives "5".
    return value.GetKind() == Json::Kind::Text ? value.AsText() : value.Write();
}

std::string CurrencyContext::GetParameters() const {
    return parameters.Count() > 0 ? parameters.Write(JsonLayout::Indented) : "";
}

CurrencyAddContext CurrencyAddContext::Production() {
    CurrencyAddContext context;
    // The source stays empty, so analytics get no event. The flag also keeps CurrencyLogger::Add
    // from publishing an EarnedMessage.
    context.isProduction = true;
    return context;
}
CurrencyAddContext CurrencyAddContext::Unknown() { return CurrencyAddContext("unknown"); }
CurrencyAddContext CurrencyAddContext::OfferPurchase(const ContextName& offer, const ContextName& source) {
    return CurrencyAddContext("buying_offer", {{"offer", offer}, {"source", source}});
}
CurrencyAddContext CurrencyAddContext::QuestReward(const ContextName& quest) {
    return CurrencyAddContext("quest_reward", {{"quest", quest}});
}
CurrencySpendContext CurrencySpendContext::Unknown() { return CurrencySpendContext("unknown"); }
CurrencySpendContext CurrencySpendContext::Store(const ContextName& item, int amount) {
    return CurrencySpendContext("buying_in_store", {{"item", item}, {"amount", amount}});
}

// ---- reports ----

void CurrencyMessage::FillInParameters(EventParameters& parameters) const {
    parameters.Add("currency_type", context.CurrencyId());
    parameters.Add("amount", context.Amount());
    parameters.Add("current_balance", context.BalanceAfter());
    parameters.Add("source_or_sink", context.SourceOfSink());
    parameters.Add("additional_params", context.GetParameters());
}

void CurrencyLogger::Add(const CurrencyAddContext& context) {
    if (!context.IsIgnored() && !context.CurrencyId().empty()) Message::Publish(CurrencyAddMessage(context));
    // This doesn't depend on the check above: an ignored context sends no analytics event, but
    // still tells that something was earned.
    if (!context.IsProduction()) Message::Publish(EarnedMessage{});
}
void CurrencyLogger::Spend(const CurrencySpendContext& context) {
    if (!context.IsIgnored() && !context.CurrencyId().empty()) Message::Publish(CurrencySpendMessage(context));
}

}  // namespace dawn
