/*
 * Gathers the registration of the offer types in one call: some types are added here directly, the
 * others by the Register function of their own area.
 */
#include "framework/core/TypeAlias.h"
#include "game/offers/AdsOffers.h"
#include "game/offers/ChainOfOffers.h"
#include "game/offers/CumulativeAds.h"
#include "game/offers/GemsBonusOffer.h"
#include "game/offers/Packs.h"
#include "game/offers/StashViroda.h"

namespace dawn {

// Declared by hand, as OffersAutopilot.cpp defines it without a header. A change to its signature
// has to be made in both places.
void RegisterOffersAutopilot(Types& types);

void RegisterOffers(Types& types) {
    RegisterOfferCompletions(types);
    RegisterOfferTriggers(types);
    RegisterCityTriggers(types);
    RegisterOfferConditions(types);
    types.Add<LimitedOfferConfig>();
    types.Add<InAppOffersInvoker>();
    types.Add<LimitedOffersSettings>(25011);
    types.Add<LimitedOffersStatus>(25012);
    types.Add<RepeatedOffersStatus>(30024);
    types.Add<CarouselOffersSettings>(45004);
    types.Add<InAppsController>(3007);
    RegisterChains(types);
    RegisterGemsBonus(types);
    RegisterPacks(types);
    RegisterStash(types);
    RegisterAdsOffers(types);
    RegisterCumulativeAds(types);
    RegisterOffersAutopilot(types);
}

}  // namespace dawn
