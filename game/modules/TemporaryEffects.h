#pragma once

#include "framework/core/ServicesRegistry.h"
#include "framework/entities/EntityController.h"
#include "framework/entities/EntityReferences.h"
#include "framework/time/Timers.h"
#include "game/cards/interface/SkillTargets.h"
#include "game/modules/Center.h"
#include "game/resources/CurrencyStatuses.h"

namespace dawn {

struct TemporaryEffectStatus {
    CardID card = CardID::None;
    RefContext module = RefContext::None;
    BoostedProperty target = BoostedProperty::AgentSpeed;
    float value = 0;  // a share: 0.5 is half as much again
    std::shared_ptr<SimpleTimer> timer;

    void Save(SaveStream& s) {
        s(card, module, target, value);
        s.ObjectIfExists(timer);
    }
};

struct CenterTemporaryEffectsStatus : Component, IFixWaterOilShift {
    std::vector<TemporaryEffectStatus> effects;  // the oldest first
    void Save(SaveStream& s) override { s(effects); }
    bool FixWaterOil() override;
};

// The boosts that run in the city. They go on while it is not loaded.
class CenterTemporaryEffectsController : public EntityController, public ICenterPart, public ITemporaryEffects {
public:
    void SetEntity(Entity& e) override;

    void CreateEffect(CardID card, RefContext module, BoostedProperty target, float value, float duration) override;
    Gain Brings(RefContext module, BoostedProperty target) const override;
    // The sum of all effects of that kind that run for the module; 0 for none.
    float GetEffect(RefContext module, BoostedProperty property) const;
    // The sum of all effects of that kind that run, whatever module they are for.
    float GetEffect(BoostedProperty property) const;
    bool IsAnyEffectActive(RefContext module) const;
    // The oldest effect of this hero's skill, or none.
    const TemporaryEffectStatus* FindEffect(CardID card) const;

    // Tells whenever such an effect begins or ends.
    Stream<Unit> OnEffectUpdated(RefContext module, BoostedProperty property) const;
    Stream<Unit> OnEffectUpdated(RefContext module) const;
    Stream<Unit> OnEffectUpdated(BoostedProperty property) const;
    Stream<Unit> OnEffectUpdated(CardID card) const;

    // Lets those that have ended in such an absence, of which so many seconds count, count for the time that they ran.
    void SpreadEnded(TimeSpan absence, float counted);

    void PrepareLoad(Lifetime& whileLoaded) override;
    void Activate() override;
    void Deactivate() override { active.Renew(); }

private:
    void Wait(SimpleTimer& timer);
    void EndEffect(const SimpleTimer* timer);

    CenterTemporaryEffectsStatus* status = nullptr;
    Subject<TemporaryEffectStatus> onEffectUpdated;
    Lifetime active;
};

// The effect in the loaded city; 0 without one.
float GetTemporaryEffect(RefContext module, BoostedProperty property);
Stream<Unit> OnTemporaryEffectUpdated(RefContext module, BoostedProperty property);
// How much better all heroes of the city work by such effects: 0.1 is a tenth.
float GetHeroEfficiency();
Stream<Unit> OnHeroEfficiencyUpdated();

}  // namespace dawn
