/*
 * Gives the offer screens their names and numbers among Screens, by which other code asks for
 * them.
 */
#pragma once

#include "framework/ui/UiElementType.h"

namespace dawn {

#define OFFER_SCREENS(X) \
    X(OfferCarousel, 1007) X(TimeSkipPopup, 10002) X(InAppOfferPopup, 10003) \
    X(StashVirodaPopup, 11000) X(ChainOfOffersPopup, 11002) \
    X(GemsBonusOfferPopup, 11003)
MORE_NAMES(UiElementType, Screens, OFFER_SCREENS)

}  // namespace dawn
