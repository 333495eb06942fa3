#include "framework/core/TypeAliases.h"
#include "game/offers/AdsOffers.h"
#include "game/offers/ChainOfOffers.h"
#include "game/offers/CumulativeAds.h"
#include "game/offers/GemsBonusOffer.h"
#include "game/offers/Packs.h"
#include "game/offers/StashViroda.h"

namespace dawn {

void RegisterOffersAutopilot(Types& types);

void RegisterOffers(Types& types) {
    RegisterOfferCompletions(types);
    RegisterOfferTriggers(types);
    RegisterCityTriggers(types);
    RegisterOfferConditions(types);
    types.Add<LimitedOfferConfig>();
    types.Add<LimitedOffersSettings>(TypeAlias::LimitedOffersSettings);
    types.Add<LimitedOffersStatus>(TypeAlias::LimitedOffersStatus);
    types.Add<RepeatedOffersStatus>(TypeAlias::RepeatedOffersStatus);
    types.Add<CarouselOffersSettings>(TypeAlias::CarouselOffersSettings);
    types.Add<InAppsController>(TypeAlias::InAppsController);
    RegisterChains(types);
    RegisterGemsBonus(types);
    RegisterPacks(types);
    RegisterStash(types);
    RegisterAdsOffers(types);
    RegisterCumulativeAds(types);
    RegisterOffersAutopilot(types);
}

}  // namespace dawn
