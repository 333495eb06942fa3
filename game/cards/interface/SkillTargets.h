#pragma once

#include "framework/purchases/Gain.h"
#include "game/cards/interface/Cards.h"

// What the skills of heroes act on in the city. Each is there once its feature is; a skill without it does nothing.
namespace dawn {

enum class Currency : int32_t;

// A managed module that makes something. Production modules are also this.
class IWorkModule {
public:
    virtual ~IWorkModule() = default;
    virtual Currency ProductionCurrency() const = 0;
};

// What a skill may boost for a while. Saves hold the numbers.
#define BOOSTED_PROPERTIES(X)                                                                                        \
    X(AgentSpeed, 0) X(CureChance, 1) X(GeneratorProduction, 2) X(HeroEfficiency, 3) X(ProductionAmount, 4)          \
    X(ProductionSpeed, 5) X(KitchenFoodStatAmount, 6) X(KitchenRestStatAmount, 7) X(GeneratorWaterConsumption, 8)
NAMED_ENUM(BoostedProperty, int32_t, BOOSTED_PROPERTIES)

// The timed effects of the loaded city: ServicesRegistry::Get<ITemporaryEffects>().
class ITemporaryEffects {
public:
    virtual ~ITemporaryEffects() = default;
    virtual void CreateEffect(CardID card, RefContext module, BoostedProperty target, float value, float seconds) = 0;
    // Whether that module would be any better for it now.
    virtual Gain Brings(RefContext module, BoostedProperty target) const { return {}; }
};

// The city's survivors: ServicesRegistry::Get<IHeatstrokeVictims>().
class IHeatstrokeVictims {
public:
    virtual ~IHeatstrokeVictims() = default;
    // One callback to cure each of those who have a heatstroke now.
    virtual std::vector<Callback<void()>> Cures() = 0;
};

// What the city's survivors feel: ServicesRegistry::Get<ISurvivorMoods>().
class ISurvivorMoods {
public:
    virtual ~ISurvivorMoods() = default;
    // Meets such a share of all that they need, so that fewer complain.
    virtual void Calm(float share) = 0;
    // Whether any survivor has a need to be met.
    virtual bool IsAnybodyInNeed() const = 0;
};

}  // namespace dawn
