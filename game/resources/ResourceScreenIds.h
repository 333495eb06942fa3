#pragma once

#include "engine/base/Enums.h"
#include "framework/ui/UiElementType.h"

namespace dawn {

#define RESOURCE_SCREENS(X) X(Store, 6) X(InventoryScreen, 1010)
MORE_NAMES(UiElementType, Screens, RESOURCE_SCREENS)

// The sections of the store, in their order. It opens at the one that it is shown with.
#define STORE_TABS(X)                                                                                          \
    X(Today, -1) X(Chest, 0) X(RogueliteOffers, 1) X(Offers, 2) X(EventOffers, 3) X(TimeSkip, 4) X(Resources, 5) \
    X(Gems, 6)
NAMED_ENUM(StoreTab, int32_t, STORE_TABS)

}  // namespace dawn
