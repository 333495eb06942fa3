/*
 * Changes the amount of one currency and tells everybody concerned in a fixed order: first those
 * who watch the amount, then analytics, then the subscribers of the difference. Add and TryAdd
 * work out the new amount under a cap and leave the change to Increase; Spend does its own.
 * Amounts that aren't finite are logged and change nothing.
 */
#include "game/resources/CurrencyData.h"

#include <algorithm>

#include "engine/base/Log.h"
#include "framework/core/MessageService.h"
#include "framework/core/SaveStream.h"
#include "game/resources/Payments.h"

namespace dawn {

namespace {

// What is no number would eat up the whole store, and infinity would fill it for ever.
bool IsUsable(BigNumber value, const CurrencyContext& context) {
    if (value.IsFinite()) return true;
    LogError("Not an amount, " + context.SourceOfSink() + " " + context.CurrencyId() + ": " + value.ToString());
    return false;
}

// An error of those who watch an amount keeps nobody from what he has paid for, or is given with it.
template <class Step>
void TellWatchers(Step step) {
    Guarded("watching an amount", step);
}

}  // namespace

bool ICurrencyData::TrySpend(BigNumber value, CurrencySpendContext context) {
    if (!CanSpend(value)) return false;
    Spend(value, std::move(context));
    // Spend alone doesn't send this message, so a price paid through TrySpend is told of once.
    Message::Publish(PricePaidMessage{});
    return true;
}

// Analytics hear what was asked for, subscribers what really changed. With 80 in store, a cap of
// 100 and 50 to add, `to` is 100, `asked` 50 and `delta` 20. Each telling is guarded by itself, so
// that an error in one doesn't stop the next.
void CurrencyData::Increase(BigNumber to, BigNumber asked, BigNumber delta, CurrencyAddContext context) {
    TellWatchers([&] { amount = to; });
    context.SetAmount(asked);
    context.SetBalanceAfter(to);
    TellWatchers([&] { CurrencyLogger::Add(context); });
    TellWatchers([&] { onValueChangedByDelta.Emit(delta); });
}

// With a cap of 100 and 120 in store the limit is 120, so nothing fits and the answer is 0.
BigNumber CurrencyData::Add(BigNumber value, CurrencyAddContext context) {
    // What was there before the cap stays.
    if (capGetter) return TryAdd(value, std::max(capGetter(), amount.Get()), std::move(context));
    if (!IsUsable(value, context)) return 0;
    Increase(amount + value, value, value, std::move(context));
    return value;
}

BigNumber CurrencyData::TryAdd(BigNumber value, BigNumber cap, CurrencyAddContext context) {
    if (!IsUsable(value, context)) return 0;
    BigNumber to = amount + value;
    // A cap that isn't finite sets no limit. With 120 in store, a cap of 100 and 10 to add, `to`
    // falls from 130 to 100 and delta is -20.
    if (cap.IsFinite() && to > cap) to = cap;
    BigNumber delta = to - amount;
    Increase(to, value, delta, std::move(context));
    return delta;
}

BigNumber CurrencyData::CanBeAdded(BigNumber desired) const {
    if (!capGetter) return desired;
    // Above the cap the difference is negative, such as 100 - 120; the room is zero then.
    return std::min(desired, std::max(capGetter() - amount, BigNumber::Zero));
}

bool CurrencyData::CanSpend(BigNumber value) const { return value.IsFinite() && amount >= value; }

void CurrencyData::Spend(BigNumber value, CurrencySpendContext context) {
    if (!IsUsable(value, context)) return;
    // From here on `value` is what is really taken: with 30 in store and 50 asked, the report says
    // 30 and subscribers get -30.
    if (amount < value) value = amount;
    TellWatchers([&] { amount = amount - value; });
    context.SetAmount(value);
    context.SetBalanceAfter(amount);
    TellWatchers([&] { CurrencyLogger::Spend(context); });
    TellWatchers([&] { onValueChangedByDelta.Emit(-value); });
}

void CurrencyData::Save(SaveStream& s) { s.Object(amount); }

bool TextForm<CurrencyData>::Read(std::string_view text, CurrencyData& data) {
    // Read into a local first, so that a text that can't be read leaves the store as it was.
    BigNumber amount;
    if (!TextForm<BigNumber>::Read(text, amount)) return false;
    data.Reset(amount);
    return true;
}

}  // namespace dawn
