#pragma once

#include "engine/base/Enums.h"
#include "engine/reactive/Property.h"
#include "framework/core/ServicesRegistry.h"

namespace dawn {

// The theme of a seasonal event.
#define SKINABLE_EVENT_TYPES(X)                                                                                       \
    X(None, 0) X(Mushroom, 1) X(Halloween, 2) X(Thanksgiving, 3) X(NewYear, 4) X(Sandman, 5) X(MoonNewYear, 6)        \
    X(SaintPatrick, 7) X(Easter, 8) X(Eco, 9) X(IndependenceDay, 10) X(EndlessGathering, 11)
NAMED_ENUM(SkinableEventType, int32_t, SKINABLE_EVENT_TYPES)

// Whoever runs seasonal events registers as this service. Without it there is none.
class ISeason {
public:
    virtual ~ISeason() = default;
    virtual const Property<SkinableEventType>& CurrentEventType() const = 0;

    static SkinableEventType Current() {
        const auto* season = ServicesRegistry::Get<ISeason>();
        return season ? season->CurrentEventType().Get() : SkinableEventType::None;
    }
};

}  // namespace dawn
