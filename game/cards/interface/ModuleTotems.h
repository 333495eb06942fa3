#pragma once

#include "engine/base/Enums.h"
#include "engine/reactive/Stream.h"

namespace dawn {

// What totems do for the module that they stand in.
#define TOTEM_EFFECT_TYPES(X)                                                                             \
    X(ProductionResourceFactor, 0) X(ConsumptionResourceFactor, 1) X(ProductionTimeFactor, 2)             \
    X(HeroMultiplier, 3) X(RestPerSecond, 4) /* of those who work there */ X(OtherTotemsEffectMultiplier, 5)
NAMED_ENUM(TotemEffectType, int32_t, TOTEM_EFFECT_TYPES)

class ITotemsModuleController {
public:
    virtual ~ITotemsModuleController() = default;
    virtual float GetEffectValue(TotemEffectType type) const = 0;
    virtual Stream<Unit> OnChanged() const = 0;
    virtual int MaxSlots() const = 0;
};

// Stands in for the totems of modules that have no place for them.
class NoTotemsModuleController : public ITotemsModuleController {
public:
    static const NoTotemsModuleController& Instance() {
        static const NoTotemsModuleController instance;
        return instance;
    }
    float GetEffectValue(TotemEffectType type) const override { return type == TotemEffectType::RestPerSecond ? 0 : 1; }
    Stream<Unit> OnChanged() const override { return {}; }
    int MaxSlots() const override { return 0; }
};

}  // namespace dawn
