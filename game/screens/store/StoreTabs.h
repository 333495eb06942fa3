#pragma once

#include "framework/core/HierarchyMessage.h"
#include "game/resources/ResourceScreenIds.h"

namespace dawn {

// Something in the store, or in a popup over it, leads to another section.
struct StoreScrollToTab {
    StoreTab tab;
};

}  // namespace dawn
