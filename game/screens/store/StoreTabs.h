#pragma once

#include "engine/base/Enums.h"
#include "framework/core/HierarchyMessage.h"

namespace dawn {

// The sections of the store, in their order.
#define STORE_TABS(X)                                                                                          \
    X(Today, -1) X(Chest, 0) X(RogueliteOffers, 1) X(Offers, 2) X(EventOffers, 3) X(TimeSkip, 4) X(Resources, 5) \
    X(Gems, 6)
NAMED_ENUM(StoreTab, int32_t, STORE_TABS)

// Something in the store, or in a popup over it, leads to another section.
struct StoreScrollToTab {
    StoreTab tab;
};

}  // namespace dawn
