#pragma once

#include <string>

#include "engine/base/Enums.h"

namespace dawn {

// Everything that the game counts for the player. Where each amount is kept: see CurrencyProviders.h. First comes what
// a city makes, and the best of it last.
#define CURRENCIES(X)                                                                                                 \
    X(CenterResource1, 0) X(CenterResource2, 1) X(CenterResource3, 2) X(CenterResource4, 3) X(CenterResource5, 4)     \
    X(CenterResource6, 5) X(CenterResource7, 6) X(CenterResource8, 7) X(CenterResource9, 8) X(CenterResource10, 9)    \
    X(CenterResource11, 10) X(CenterResource12, 11)                                                                   \
    X(Water, 16) X(Oil, 17) X(OilDontPick, 18)                                                                        \
    X(InfiniteResource1, 30) X(InfiniteResource2, 31)                                                                 \
    X(CenterFood, 40)                                                                                                 \
    X(MealTier1, 45) X(MealTier2, 46) X(MealTier3, 47)                                                                \
    /* of the account */                                                                                              \
    X(Gems, 50) X(ConstructionTicketsSmall, 51) X(VarnhollowCup, 52) X(ArenaTickets, 53) X(JokerRare, 54)             \
    X(JokerEpic, 55) X(ConstructionTicketsMedium, 56) X(ConstructionTicketsBig, 57)                                   \
    X(CardLevelResource, 60) X(CardStarLevelResource, 61) X(RaidBeer, 62)                                             \
    /* of a timed event */                                                                                            \
    X(EventCash, 70) X(EventLevelResource, 71) X(EventSkillResource, 72) X(EventChipResource, 73)                     \
    X(RogueliteCash, 80) X(RogueliteSkillResource, 81) X(RogueliteBuildingResource, 82)                               \
    X(ArmyMoto, 90) X(ArmyCars, 91) X(ArmyTrucks, 92)                                                                 \
    /* boxes that become something else when they are opened */                                                       \
    X(WaterSkipSmall, 100) X(WaterSkipMedium, 101) X(WaterSkipBig, 102)                                               \
    X(OilSkipSmall, 110) X(OilSkipMedium, 111) X(OilSkipBig, 112)                                                     \
    X(NitraSkipSmall, 120) X(NitraSkipMedium, 121) X(NitraSkipBig, 122)                                               \
    X(Gears, 130)                                                                                                     \
    X(LuckyBoxSmall, 140) X(LuckyBoxMedium, 141) X(LuckyBoxBig, 142)                                                  \
    X(MergeTwoItem, 150) X(MergeTwoEnergy, 151)                                                                       \
    X(EventGamblingToken, 160) X(EventGamblingResource, 161) X(DailyQuestsCoin, 162) X(BattlePassPoints, 163)         \
    X(WeeklyQuestsCoin, 164) X(BattlePassPointsCache, 165)                                                            \
    X(TotemItem, 170) X(KeyChestLegendary, 171) X(KeyChestEpic, 172) X(Event7dLike, 173)                              \
    /* these have no amount; rewards and prices name them */                                                          \
    X(ChestCommon, 499) X(ChestRare, 500) X(ChestEpic, 501) X(ChestLegendary, 502) X(ChestTotemsRare, 503)            \
    X(ChestTotemsEpic, 504)                                                                                           \
    X(CardRare, 510) X(CardEpic, 511)                                                                                 \
    X(TimeSkip0, 520) X(TimeSkip1, 521) X(TimeSkip2, 522) X(TimeSkipSuperSmall, 523)                                  \
    X(Invalid, 550)
OPEN_ENUM(Currency, int32_t, CURRENCIES)

// ---- what kind it is; kinds are ranges, so they include values without a name ----

constexpr bool IsBetween(Currency currency, int first, int last) {
    return static_cast<int>(currency) >= first && static_cast<int>(currency) <= last;
}
constexpr bool IsCenterResource(Currency currency) { return IsBetween(currency, 0, 29); }
constexpr bool IsInfinite(Currency currency) { return IsBetween(currency, 30, 39); }
constexpr bool IsProductionResource(Currency currency) { return IsBetween(currency, 0, 40); }
constexpr bool IsDisplayedProductionResource(Currency currency) {
    return IsCenterResource(currency) || currency == Currency::EventLevelResource;
}
constexpr bool IsWaterOrOil(Currency currency) { return currency == Currency::Water || currency == Currency::Oil; }
constexpr bool IsNitra(Currency currency) { return currency == Currency::CardLevelResource; }
constexpr bool IsConstructionTicket(Currency currency) {
    return currency == Currency::ConstructionTicketsSmall || currency == Currency::ConstructionTicketsMedium ||
           currency == Currency::ConstructionTicketsBig;
}
constexpr bool IsArmy(Currency currency) { return IsBetween(currency, 90, 92); }
constexpr bool IsWaterSkip(Currency currency) { return IsBetween(currency, 100, 102); }
constexpr bool IsOilSkip(Currency currency) { return IsBetween(currency, 110, 112); }
constexpr bool IsNitraSkip(Currency currency) { return IsBetween(currency, 120, 122); }
constexpr bool IsLuckyBox(Currency currency) { return IsBetween(currency, 140, 142); }
constexpr bool IsMergeTwoRecource(Currency currency) { return IsBetween(currency, 150, 151); }
constexpr bool IsTotem(Currency currency) { return currency == Currency::TotemItem; }
constexpr bool IsTimeSkip(Currency currency) { return IsBetween(currency, 520, 523); }
// Whether a drifter can give this currency, for as much as a price is worth.
constexpr bool IsBargainReward(Currency currency) {
    return currency < Currency::OilDontPick || IsBetween(currency, 50, 62) || IsArmy(currency) ||
           IsBetween(currency, 500, 522);
}

// Most currencies are called after their name here: "construction_tickets_small". Some have another name, as "nitra".
std::string AnalyticsName(Currency currency);

// Water and oil were once the first and fourth resource of a city. Gives the value that an old one has now.
Currency FixedAfterWaterOilShift(Currency currency);
// Replaces an old value by the present one, and tells whether it has changed.
bool FixAfterWaterOilShift(Currency& currency);

}  // namespace dawn
