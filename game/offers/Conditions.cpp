/*
 * Answers yes or no questions about the calendar, the player's progress, his payments and his
 * other offers. Each condition takes its parameters through Describe and, when IsTrue is called,
 * reads the present state from a controller or from the server's clock, so nothing is cached or
 * subscribed to. Where a controller or a record is missing the answer is mostly false, but
 * PlayerDoesntHaveOffersCondition answers true. GroupCondition joins several conditions into one
 * and, being a condition itself, can be nested.
 */
#include "game/quests/Conditions.h"
#include "framework/scenarios/Tutorial.h"
#include "framework/time/ServerTimeController.h"
#include "game/cards/CharacterCardCollection.h"
#include "game/modes/AdventureMode.h"
#include "game/modules/Center.h"
#include "game/modules/Module.h"
#include "game/modules/Places.h"
#include "game/offers/Compare.h"
#include "game/offers/Offers.h"
#include "game/offers/StashViroda.h"
#include "game/purchases/PurchaseStatistics.h"

// What may have to be true for an offer to begin. Only content names these classes.
namespace dawn::offers {

// Range: between two values, without them.
#define DATE_COMPARES(X) X(Less, 0) X(Equals, 1) X(More, 2) X(Range, 3)
NAMED_ENUM(DateCompare, int32_t, DATE_COMPARES)

static DateTime Now() { return ServerTimeController::Now(); }

// ---- the calendar ----

// Less means that the date is over.
struct CompareDateCondition : OfferTriggerCondition {
    DateCompare compareType = DateCompare::Less;
    Date date, startDate, finishDate;
    bool IsTrue() const override {
        switch (compareType) {
            // The configured date stands on the left, so Less is true once the clock has passed
            // it. Less, More and Range use the time of day as well; Equals drops it from both
            // sides.
            case DateCompare::Less: return date.ToDateTime() < Now();
            case DateCompare::Equals: return date.ToDateTime().Date() == Now().Date();
            case DateCompare::More: return date.ToDateTime() > Now();
            case DateCompare::Range: return startDate.ToDateTime() < Now() && Now() < finishDate.ToDateTime();
        }
        throw ArgumentOutOfRange("compareType");
    }
    void Describe(Fields& fields) override { FIELDS(compareType, date, startDate, finishDate); }
};

struct CompareDayInMonthCondition : OfferTriggerCondition {
    DateCompare compareType = DateCompare::Less;
    int day = 1, startDay = 1, finishDay = 31;
    bool IsTrue() const override {
        const int today = Now().Day();
        switch (compareType) {
            // Here too the configured day is on the left: with day 10, on the 15th Less is true
            // and More is false.
            case DateCompare::Less: return day < today;
            case DateCompare::Equals: return day == today;
            case DateCompare::More: return day > today;
            // Both ends are left out, so 1 and 31 give the 2nd to the 30th.
            case DateCompare::Range: return startDay < today && today < finishDay;
        }
        throw ArgumentOutOfRange("compareType");
    }
    void Describe(Fields& fields) override { FIELDS(compareType, day, startDay, finishDay); }
};

struct DayOfWeekCondition : OfferTriggerCondition {
    DayOfWeek day = DayOfWeek::Sunday;
    bool IsTrue() const override { return static_cast<int>(day) == Now().DayOfWeek(); }
    void Describe(Fields& fields) override { FIELDS(day); }
};

struct DayAndMonth {
    int day = 1, month = 1;
    // The 29th of February is the 28th in most years.
    DateTime ThisYear() const {
        const int year = Now().Year();
        // Clamped to the length of the month, since the same pair is used in every year: day 29 of
        // month 2 becomes 28 in 2025 and stays 29 in 2028.
        return DateTime(year, month, std::min(day, DateTime::DaysInMonth(year, month)));
    }
    void Describe(Fields& fields) {
        // Kept so that a pair that is no real date can be undone as a whole, not with a new day
        // beside an old month.
        const DayAndMonth before = *this;
        FIELDS(day, month);
        // 2024 is a leap year, so the 29th of February is accepted, while the 31st of April is
        // refused and the former pair comes back.
        if (!fields.Expect(Date{2024, month, day}.Exists(), Date::Expected)) *this = before;
    }
};
// True every year from one day to the beginning of the other, over New Year perhaps.
struct ScheduleCondition : OfferTriggerCondition {
    DayAndMonth startDate, finalDate;
    bool IsTrue() const override {
        const DateTime start = startDate.ThisYear(), end = finalDate.ThisYear(), now = Now();
        // Both dates are put into the current year, so a start after the end means that the span
        // crosses New Year. From 20 December to 10 January, 25 December passes by now >= start and
        // 5 January by now <= end, while 1 July fails both.
        return start > end ? now >= start || now <= end : start <= now && now <= end;
    }
    void Describe(Fields& fields) override { FIELDS(startDate, finalDate); }
};

// ---- how far the player is ----

struct CurrentBattleMissionCondition : OfferTriggerCondition {
    int stage = 1;
    // Stays true in later stages; false while there is no adventure mode.
    bool IsTrue() const override { return AdventureMode::Get() && AdventureMode::Get()->CurrentStageNumber() >= stage; }
    void Describe(Fields& fields) override { FIELDS(stage); }
};

#define STAT_TYPES_OF_HEROES(X) X(Level, 0) X(Shards, 1) X(Stars, 2)
NAMED_ENUM(HeroStat, int32_t, STAT_TYPES_OF_HEROES)

struct HeroStatsCompareCondition : OfferTriggerCondition {
    CardID cardID = CardID::None;  // none: any hero
    HeroStat stat = HeroStat::Level;
    CompareType compare = CompareType::MoreOrEqual;
    int value = 0;
    bool IsTrue() const override {
        const auto* cards = ICardCollection::OfAccount();
        return cards && std::ranges::any_of(cards->All(), [this](const auto& card) {
                   // One and the same card must fit both the ID and the comparison. Without an ID
                   // a single fitting hero is enough: Less than 5 is true as soon as one hero is
                   // below 5, even if the others are above. If no card has the ID the result is
                   // false, for Less as well.
                   return (cardID == CardID::None || card->ID() == cardID) && Compare(StatOf(*card), compare, value);
               });
    }
    int StatOf(const CharacterCard& card) const {
        // Whatever is neither Level nor Shards is read as stars.
        return stat == HeroStat::Level ? card.Level() : stat == HeroStat::Shards ? card.Shards() : card.StarLevel();
    }
    void Describe(Fields& fields) override { FIELDS(cardID, stat, compare, value); }
};

struct ModuleLevelCondition : OfferTriggerCondition {
    RefContext module = Places::Module_Resource_2;
    int minLevel = 1;
    bool IsTrue() const override {
        const ModuleController* found = ICenter::Current() ? ICenter::Current()->FindModule(module) : nullptr;
        // A module that isn't found counts as not reached, even with a minLevel of 0.
        return found && found->Level() >= minLevel;
    }
    void Describe(Fields& fields) override { FIELDS(module, minLevel); }
};

struct ResourceCompareCondition : OfferTriggerCondition {
    Currency currency = Currency::Gems;
    CompareType compare = CompareType::Less;
    BigNumber value;
    // The player's amount is on the left, so Less means that he has less than value. A currency
    // without data gives false for every comparison.
    bool IsTrue() const override { return Data(currency) && Compare(Data(currency)->Amount().Get(), compare, value); }
    void Describe(Fields& fields) override { FIELDS(currency, compare, value); }
};

struct ScenarioPassedCondition : OfferTriggerCondition {
    std::optional<AuxiliaryTutorialType> scenario;
    bool IsTrue() const override {
        const auto* tutorial = ServicesRegistry::Get<Tutorial>();
        // False when no scenario is chosen, so a condition left empty holds its offer back.
        return scenario && tutorial && tutorial->IsCompleted(*scenario);
    }
    void Describe(Fields& fields) override { FIELDS(scenario); }
};

// True in that city, or also in all later ones.
struct TargetCityCondition : OfferTriggerCondition {
    int centerNumber = 1;
    bool passAfter = false;
    bool IsTrue() const override {
        if (!ICenter::Current()) return false;
        const int number = ICenter::Current()->Number();
        // With centerNumber 3, city 4 passes only if passAfter is set, and city 2 never does.
        return passAfter ? number >= centerNumber : number == centerNumber;
    }
    void Describe(Fields& fields) override { FIELDS(centerNumber, passAfter); }
};

// ---- what he has paid ----

struct InAppAveragePerPurchaseCondition : OfferTriggerCondition {
    TypeCompare compare = TypeCompare::GreaterOrEqual;
    float value = 0;
    bool IsTrue() const override {
        // The payment conditions use TypeCompare and CheckCompareIsTrue, not the CompareType of
        // the conditions above, so the names of the comparisons in content differ between the two
        // groups.
        return CheckCompareIsTrue(GlobalInAppStatus::Get().AveragePerPurchase(), compare, value);
    }
    void Describe(Fields& fields) override { FIELDS(compare, value); }
};

// Never true before the first purchase.
struct InAppPaidDaysAgoCondition : OfferTriggerCondition {
    TypeCompare compare = TypeCompare::GreaterOrEqual;
    int daysAgo = 0;
    bool IsTrue() const override {
        const auto last = GlobalInAppStatus::Get().LastPurchaseDateTime();
        // Counts changes of date, not spans of 24 hours: a purchase at 23:50 is one day ago at
        // 00:10. Both times are cut to their dates before the subtraction for that reason.
        return last && CheckCompareIsTrue(static_cast<float>((Now().Date() - last->Date()).Days()), compare,
                                          static_cast<float>(daysAgo));
    }
    void Describe(Fields& fields) override { FIELDS(compare, daysAgo); }
};

struct InAppPurchasesCountCondition : OfferTriggerCondition {
    TypeCompare compare = TypeCompare::GreaterOrEqual;
    int value = 0;
    bool IsTrue() const override {
        // Both numbers become floats for the shared comparison; whole numbers up to 16,777,216
        // stay exact there.
        return CheckCompareIsTrue(static_cast<float>(GlobalInAppStatus::Get().CountPurchases()), compare,
                                  static_cast<float>(value));
    }
    void Describe(Fields& fields) override { FIELDS(compare, value); }
};

#define PAY_RANGES(X) \
    X(Equal0, 0) X(From0To500, 1) X(From500To2500, 2) X(From2500To8000, 3) X(From8000AndMore, 4) X(From0AndMore, 5)
NAMED_ENUM(PayRange, int32_t, PAY_RANGES)

struct PlayerHasPaidRangeCondition : OfferTriggerCondition {
    PayRange payRange = PayRange::Equal0;
    bool IsTrue() const override {
        // The ranges from Equal0 to From8000AndMore don't overlap and leave no gap from 0 upwards:
        // 500 belongs to From0To500 and 501 to From500To2500.
        const int spent = GlobalInAppStatus::Get().totalSpentOnInApps;
        switch (payRange) {
            case PayRange::Equal0: return spent == 0;
            case PayRange::From0To500: return spent >= 1 && spent <= 500;
            case PayRange::From500To2500: return spent >= 501 && spent <= 2500;
            case PayRange::From2500To8000: return spent >= 2501 && spent <= 8000;
            case PayRange::From8000AndMore: return spent > 8000;
            // Despite its name this leaves out 0. It overlaps the four paid ranges and means that
            // anything at all was spent.
            case PayRange::From0AndMore: return spent > 0;
        }
        throw ArgumentOutOfRange("payRange");
    }
    void Describe(Fields& fields) override { FIELDS(payRange); }
};

// ---- what became of another offer ----

// True when the other offer has ended so long ago, bought or not.
struct OfferResultCondition : OfferTriggerCondition {
    Handle<LimitedOfferConfig> limitedOffer;  // one of these two names the offer
    Handle<StashVirodaConfig> stashVirodaOffer;
    bool wasPurchased = false;
    int cooldownInHours = 0;
    bool IsTrue() const override {
        // Strictly more: with a cooldown of 24, exactly 24 hours are not yet enough. With 0 it is
        // true at any moment after the finish.
        auto isOver = [this](DateTime finish) { return (Now() - finish).TotalHours() > cooldownInHours; };
        // The stash offer goes first. If both handles are set, limitedOffer is not looked at.
        if (stashVirodaOffer) {
            const auto* stash = StashVirodaController::Current();
            // Completion is checked before the finish time is asked for, so the time is read only
            // for an offer that has one to give.
            return stash && stash->OfferIsComplete(*stashVirodaOffer, wasPurchased) &&
                   isOver(stash->GetCompletedOfferFinishTime(*stashVirodaOffer));
        }
        const auto* offers = InAppsController::Current();
        const auto offer = offers && limitedOffer ? offers->GetOffer(limitedOffer->Name()) : nullptr;
        // wasPurchased has to match exactly: false asks for an offer that ended without a
        // purchase, and does not mean that the purchase doesn't matter.
        return offer && offer->EverFinished() && offer->EverPurchased() == wasPurchased && isOver(offer->FinishTime());
    }
    void Describe(Fields& fields) override { FIELDS(limitedOffer, stashVirodaOffer, wasPurchased, cooldownInHours); }
};

struct PlayerDoesntHaveOffersCondition : OfferTriggerCondition {
    Handle<LimitedOfferConfig> offerLink;
    bool IsTrue() const override {
        const auto* offers = InAppsController::Current();
        const auto offer = offers && offerLink ? offers->GetOffer(offerLink->Name()) : nullptr;
        // An offer that can't be found counts as one the player doesn't have, so a missing
        // controller or an empty link gives true, the opposite of OfferResultCondition.
        return !offer || !offer->EverShowed();
    }
    void Describe(Fields& fields) override { FIELDS(offerLink); }
};

// True when all of its conditions are.
struct GroupCondition : OfferTriggerCondition {
    OfferTriggerConditions conditions;
    bool IsTrue() const override {
        // Stops at the first condition that is false. An empty group is true.
        return std::ranges::all_of(conditions, [](const auto& condition) { return condition->IsTrue(); });
    }
    void Describe(Fields& fields) override { FIELDS(conditions); }
};

}  // namespace dawn::offers

namespace dawn {

// Content can name only classes that are registered, so a new condition needs its line here.
void RegisterOfferConditions(Types& types) {
    using namespace offers;
    types.Add<CompareDateCondition>();
    types.Add<CompareDayInMonthCondition>();
    types.Add<DayOfWeekCondition>();
    types.Add<ScheduleCondition>();
    types.Add<CurrentBattleMissionCondition>();
    types.Add<HeroStatsCompareCondition>();
    types.Add<ModuleLevelCondition>();
    types.Add<ResourceCompareCondition>();
    types.Add<ScenarioPassedCondition>();
    types.Add<TargetCityCondition>();
    types.Add<InAppAveragePerPurchaseCondition>();
    types.Add<InAppPaidDaysAgoCondition>();
    types.Add<InAppPurchasesCountCondition>();
    types.Add<PlayerHasPaidRangeCondition>();
    types.Add<OfferResultCondition>();
    types.Add<PlayerDoesntHaveOffersCondition>();
    types.Add<GroupCondition>();
}

}  // namespace dawn
