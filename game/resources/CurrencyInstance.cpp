/*
 * Pays and grants amounts of one or several currencies, works out what speeding up costs, and
 * turns the designers' descriptions into amounts. A SingleCurrencyInstance looks up its store at
 * each call, changes it, and then publishes a CurrencyAmountChangedMessage. A CurrencyInstance
 * hands each call on to its entries one by one. ManagedCurrencyInfo becomes such an instance
 * through GetValue, which for timed amounts depends on the income at that moment.
 */
#include "game/resources/CurrencyInstance.h"

#include <algorithm>
#include <cmath>

#include "engine/base/Log.h"
#include "engine/random/Random.h"
#include "engine/text/Format.h"
#include "framework/core/MessageService.h"
#include "framework/localization/Tokens.h"
#include "framework/time/Timers.h"
#include "framework/ui/values/UIHelper.h"
#include "game/resources/Payments.h"

namespace dawn {

namespace {

// Throws where no store is found, so paying, granting and watching need one. Callers that can do
// without it ask Store() themselves, as Tell and Brings do.
ICurrencyData& StoreOf(const SingleCurrencyInstance& one) {
    ICurrencyData* store = one.Store();
    if (!store) throw InvalidOperation("nobody keeps " + NameOf(one.type) + " now");
    return *store;
}

void Tell(const SingleCurrencyInstance& one, BigNumber delta) {
    ICurrencyData* store = one.Store();  // it may be gone: subscribers of the store were called
    if (!store) return;
    // The new value is read from the store after the change, while delta is the amount asked for;
    // under a cap the two needn't fit together.
    Guarded("watching a currency",
            [&] { Message::Publish(CurrencyAmountChangedMessage{one.type, delta, store->Amount()}); });
}

// Rounds to the nearest whole number: 3 by a factor of 1.2 is 3.6 and gives 4.
int Scaled(int value, float factor) { return RoundToInt(static_cast<float>(value) * factor); }

}  // namespace

// The whole price is checked before anything is taken. One PricePaidMessage follows, however many
// currencies the price has, because Spend sends none itself.
bool ICurrencyInstance::TrySpend(const CurrencySpendContext& context) const {
    if (!CanSpend()) return false;
    Spend(context);
    Message::Publish(PricePaidMessage{});
    return true;
}

// ---- one currency ----

Stream<Unit> SingleCurrencyInstance::CurrencyChangedSub() const { return StoreOf(*this).Amount().Stream().AsUnit(); }
bool SingleCurrencyInstance::CanSpend() const { return StoreOf(*this).CanSpend(amount); }

void SingleCurrencyInstance::Spend(CurrencySpendContext context) const {
    // Replaces whatever currency the context named. It is a copy, so the caller can use the same
    // context for several currencies.
    context.SetCurrency(type);
    StoreOf(*this).Spend(amount, std::move(context));
    Tell(*this, -amount);
}

void SingleCurrencyInstance::Grant(CurrencyAddContext context) const {
    context.SetCurrency(type);
    StoreOf(*this).Add(amount, std::move(context));
    Tell(*this, amount);
}

Gain RoomFor(BigNumber amount, const ICurrencyData* store) {
    if (!store) return Gain::Nothing("{gain.notHere}");
    const BigNumber room = store->CanBeAdded(amount);
    // A loss of up to a hundredth counts as none: of 1000, room for 990 still brings all. An
    // amount of zero ends here too, and so isn't called full.
    if ((amount - room) * 100 <= amount) return {};
    // Of 1000, room for 10 counts as full, while room for 11 is a part and the text names the 11.
    if (room * 100 <= amount) return Gain::Nothing("{gain.full}");
    return Gain::Part("{gain.part}", {Tokens::Amount(room.ToString())});
}

// The context is left empty, so analytics get no event, and no CurrencyAmountChangedMessage
// follows. Those who watch the store itself still hear of it.
BigNumber SingleCurrencyInstance::TryGrant(BigNumber cap) const { return StoreOf(*this).TryAdd(amount, cap); }

void SingleCurrencyInstance::Describe(Fields& fields) {
    FIELDS(type, amount);
    fields.Expect(amount >= 0, "an amount that isn't negative");
}

// ---- several ----

CurrencyInstance::CurrencyInstance(const std::vector<SingleCurrencyInstance>& all) {
    for (const SingleCurrencyInstance& one : all) Add(one);
}

void CurrencyInstance::Add(Currency type, BigNumber amount) {
    auto found = std::ranges::find(currencies, type, [](const auto& one) { return one->type; });
    // Entries are constant and may be shared with copies of this instance, so a sum replaces the
    // entry instead of changing it: 50 gems and 20 more become a new entry of 70. The new entry is
    // a plain one that uses the default store finder.
    if (found == currencies.end()) Append(std::make_shared<SingleCurrencyInstance>(type, amount));
    else *found = std::make_shared<SingleCurrencyInstance>(type, amount + (*found)->amount);
}

const SingleCurrencyInstance* CurrencyInstance::Find(Currency type) const {
    auto found = std::ranges::find(currencies, type, [](const auto& one) { return one->type; });
    return found == currencies.end() ? nullptr : found->get();
}

BigNumber CurrencyInstance::Get(Currency type) const {
    const SingleCurrencyInstance* found = Find(type);
    return found ? found->amount : BigNumber::Zero;
}

CurrencyInstance operator+(const CurrencyInstance& a, const CurrencyInstance& b) {
    CurrencyInstance sum;
    for (const auto& one : a.currencies) sum.Add(*one);
    for (const auto& one : b.currencies) sum.Add(*one);
    return sum;
}
CurrencyInstance operator-(const CurrencyInstance& a, const CurrencyInstance& b) {
    // Adding an empty instance goes through Add for each entry, so `rest` has its own list and `a`
    // stays as it is.
    CurrencyInstance rest = a + CurrencyInstance();
    // Add appends a currency that `a` lacks, so a price of 30 against nothing leaves -30.
    for (const auto& one : b.currencies) rest.Add(one->type, -one->amount);
    return rest;
}
CurrencyInstance operator*(const CurrencyInstance& a, float factor) {
    CurrencyInstance product;
    for (const auto& one : a.currencies) product.Add(one->type, one->amount * factor);
    return product;
}

Stream<Unit> CurrencyInstance::CurrencyChangedSub() const {
    Stream<Unit> changes;
    for (const auto& one : currencies) changes = Merge(changes, one->CurrencyChangedSub());
    return changes;
}

bool CurrencyInstance::CanSpend() const {
    // An empty price can always be spent, so TrySpend succeeds with it and sends its message.
    return std::ranges::all_of(currencies, [](const auto& one) { return one->CanSpend(); });
}
void CurrencyInstance::Spend(CurrencySpendContext context) const {
    // Subscribers run during each payment and may change this instance. The copy keeps the loop
    // valid and its entries alive.
    const auto all = currencies;
    for (const auto& one : all) one->Spend(context);
}
void CurrencyInstance::Grant() const {
    // Copied for the same reason as in Spend.
    const auto all = currencies;
    for (const auto& one : all) one->Grant();
}

// ---- speeding up ----

SingleCurrencyInstance SpeedUpCost(const Timer* timer, float multiplier) {
    // Only a timer past its end is free. With exactly zero left the cost goes on to the minimum of
    // one gem.
    if (!timer || timer->TimeLeft() < TimeSpan()) return {};
    return SpeedUpCost(static_cast<float>(timer->TimeLeft().TotalMinutes()), multiplier);
}
SingleCurrencyInstance SpeedUpCost(float minutes, float multiplier) {
    return {Currency::Gems, std::max(1, ToInt(minutes * multiplier))};
}

// ---- as designers describe them ----

ManagedCurrencyInfo ManagedCurrencyInfo::Absolute(Currency type, BigNumber amount, bool round) {
    // In the default rounding mode halves go to the even number: a base of 2.5 becomes 2, and 3.5
    // becomes 4.
    if (round) amount.base = static_cast<float>(std::nearbyint(amount.base));
    return {.type = type, .bigAmount = amount};
}
ManagedCurrencyInfo ManagedCurrencyInfo::Timed(Currency type, int minutes, int minAbsoluteAmount) {
    return {.type = type, .amountType = AmountType::Timed, .minutes = minutes, .minAbsoluteAmount = minAbsoluteAmount};
}
ManagedCurrencyInfo ManagedCurrencyInfo::TimedRougelite(Currency type, int minutes, int minAbsoluteAmount) {
    ManagedCurrencyInfo info = Timed(type, minutes, minAbsoluteAmount);
    info.amountType = AmountType::TimedRougelite;
    return info;
}

SingleCurrencyInstance ManagedCurrencyInfo::GetValue() const {
    switch (amountType) {
        case AmountType::Absolute: return {type, bigAmount != 0 ? bigAmount : BigNumber(amount)};
        // For 3 to 7 the engine is given 3 and 8, so that 7 can be drawn as well.
        case AmountType::AbsoluteRandom: return {type, Random::Engine().Int(minAmount, maxAmount + 1)};
        case AmountType::Timed:
        case AmountType::TimedRougelite: {
            CurrencyIncomeInfo income = Income(type);
            BigNumber perSecond = amountType == AmountType::Timed ? income.maxIncome : income.maxAvailableIncome;
            // Income is per second, hence the 60: 10 a second for 30 minutes is 18000. Where no
            // provider knows the income it is zero, and minAbsoluteAmount is given instead.
            BigNumber value = perSecond * minutes * 60;
            return {type, value < minAbsoluteAmount ? BigNumber(minAbsoluteAmount) : value};
        }
    }
    throw ArgumentOutOfRange("amountType");
}

ManagedCurrencyInfo ManagedCurrencyInfo::AsAbsolute() const {
    // An amount that is absolute already is returned unchanged, without rounding. A random one is
    // drawn once here and then stays.
    return amountType == AmountType::Absolute ? *this : Absolute(type, GetValue().amount, true);
}

std::string ManagedCurrencyInfo::DisplayedValue() const {
    // A timed amount shows its duration, so no income has to be known for it.
    if (IsTimed()) return UIHelper::FormatWeightedTime(TimeSpan::FromMinutes(minutes));
    if (amountType == AmountType::AbsoluteRandom) return Format("{0}-{1}", minAmount, maxAmount);
    return bigAmount != 0 ? bigAmount.ToString() : UIHelper::FormatNumber(amount);
}

void ManagedCurrencyInfo::Modify(float factor) {
    bigAmount = bigAmount * factor;
    // All fields are scaled, whichever the type uses. A timed amount grows through its minutes and
    // its minimum alike; whole numbers are rounded, bigAmount isn't.
    for (int* value : {&amount, &minAmount, &maxAmount, &minutes, &minAbsoluteAmount}) *value = Scaled(*value, factor);
}

void ManagedCurrencyInfo::Describe(Fields& fields) {
    FIELDS(type);
    FIELD(amount, AtLeast(0));
    FIELDS(amountType, bigAmount);
    FIELD(minAmount, AtLeast(0));
    FIELD(maxAmount, AtLeast(0));
    FIELD(minutes, AtLeast(0));
    FIELD(minAbsoluteAmount, AtLeast(0));
    fields.Expect(bigAmount >= 0, "an amount that isn't negative");
}

}  // namespace dawn
