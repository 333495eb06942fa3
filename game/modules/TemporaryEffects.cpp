/*
 * Runs the timed boosts of a city: it creates them, adds them up for whoever asks, and removes
 * them when their timers run out. The effects live in a status component that is saved with the
 * entity, so SetEntity has to come before anything else. Timers are only waited for between
 * Activate and Deactivate; what ran out in between is removed by the next Activate. Changes go out
 * through one subject, which the OnEffectUpdated overloads filter. The free functions at the end
 * reach the loaded city's controller through the registry.
 */
#include "game/modules/TemporaryEffects.h"

#include <algorithm>

#include "framework/time/TimeSystem.h"
#include "game/modules/CanteenModule.h"
#include "game/modules/Center.h"
#include "game/modules/MainModule.h"
#include "game/modules/ModulePlaces.h"
#include "game/modules/StorageModules.h"

namespace dawn {

bool CenterTemporaryEffectsStatus::FixWaterOil() {
    bool isChanged = false;
    for (TemporaryEffectStatus& effect : effects) {
        // The exchange stands apart from the test below, so that later effects are still fixed
        // once one has changed.
        const RefContext before = std::exchange(effect.module, FixedAfterWaterOilShift(effect.module));
        isChanged = isChanged || before != effect.module;
    }
    return isChanged;
}

void CenterTemporaryEffectsController::SetEntity(Entity& e) {
    EntityController::SetEntity(e);
    status = &e.GetOrAddComponent<CenterTemporaryEffectsStatus>();
}

void CenterTemporaryEffectsController::CreateEffect(CardID card, RefContext module, BoostedProperty target, float value,
                                                    float duration) {
    const DateTime now = TimeSystem::Get().DateTimeNow();
    // The time scale shortens the real time: 600 seconds at a scale of 2 end after 300.
    auto timer = std::make_shared<SimpleTimer>(now, now + TimeSpan::FromSeconds(duration / TimeScale::Scale()));
    // Added at the end, which keeps the oldest first. An effect that already runs is neither
    // replaced nor prolonged, so two of the same kind add up.
    status->effects.push_back({card, module, target, value, timer});
    // A copy, because a listener that starts or ends an effect would move the elements of the
    // vector.
    const TemporaryEffectStatus effect = status->effects.back();
    onEffectUpdated.Emit(effect);
    Wait(*timer);
}

// What its hero multiplies is of use at the moment.
static bool IsHelpedByHero(const ModuleController& module) {
    const ICharacterCard* hero = module.ManagerInfo().Manager();
    if (!module.IsBuilt() || !hero || !hero->IsUnlocked()) return false;
    // The generator and the canteen do not count here, even with an unlocked hero. Other modules
    // without workers of their own count as soon as they are built.
    if (As<const MainModuleController>(&module) || As<const CanteenModuleController>(&module)) return false;
    const auto* work = As<const WorkModuleController>(&module);
    return !work || !work->Workers().IsEmpty();
}

// Tells before a boost is used whether it would do anything now, and if not, why. The place has to
// exist in the current city for any target, even for HeroEfficiency, which then looks at all
// modules.
Gain CenterTemporaryEffectsController::Brings(RefContext place, BoostedProperty target) const {
    const ICenter* center = ICenter::Current();
    const ModuleController* module = center ? center->FindModule(place) : nullptr;
    if (!module) return Gain::Nothing("{gain.notHere}");
    switch (target) {
        case BoostedProperty::ProductionAmount:
        case BoostedProperty::ProductionSpeed: {
            const auto* work = As<const WorkModuleController>(module);
            if (!work || work->Workers().IsEmpty()) return Gain::Nothing("{heroes.nobodyWorks}");
            // While less is used than made, it stays full.
            const auto* store = As<const StorageModuleController>(module);
            // A full store alone is not enough. At 100 of 100 with a balance of -5 it is about to
            // drain, so more production still helps.
            const bool isFull =
                store && store->IsFull() &&
                ProductionController::Current()->GetResource(store->StoredCurrency()).Balance() >= BigNumber::Zero;
            return isFull ? Gain::Nothing("{gain.full}") : Gain();
        }
        case BoostedProperty::GeneratorProduction:
        case BoostedProperty::GeneratorWaterConsumption: {
            const auto* generator = As<const MainModuleController>(module);
            return generator && generator->Active() ? Gain() : Gain::Nothing("{heroes.generatorOff}");
        }
        case BoostedProperty::HeroEfficiency: {
            const auto all = center->Modules();
            return std::ranges::any_of(all, [](const auto* one) { return IsHelpedByHero(*one); })
                       ? Gain()
                       : Gain::Nothing("{heroes.nobodyWorks}");
        }
        case BoostedProperty::KitchenFoodStatAmount: {
            const auto* kitchen = As<const CanteenModuleController>(module);
            const auto* people = ServicesRegistry::Get<IAverageNeeds>();
            if (!kitchen || !people) return {};
            // Dinners that are ready can still be eaten with nobody in the kitchen, so both have
            // to be missing.
            if (kitchen->Workers().IsEmpty() && kitchen->DinnersReady() == 0)
                return Gain::Nothing("{heroes.nobodyWorks}");
            // The need is in hundredths, the average a share. A dinner of 30 adds 0.3: at an
            // average of 0.6 that makes 0.9 and the boost counts in full, at 0.8 it makes 1.1 and
            // counts only in part.
            const float dinner = kitchen->Needs().front().amount.AsFloat() / 100;
            return people->AveragePercent(StatType::Food) + dinner < 1 ? Gain() : Gain::Part("{heroes.allFed}");
        }
        default: return {};
    }
}

void CenterTemporaryEffectsController::Wait(SimpleTimer& timer) {
    // Tied to `active`, which Deactivate renews. The timer's address serves as the key by which
    // EndEffect finds its effect again, as positions in the vector shift.
    timer.Restart(active, [this, &timer] { EndEffect(&timer); });
}

void CenterTemporaryEffectsController::EndEffect(const SimpleTimer* timer) {
    auto found = std::find_if(status->effects.begin(), status->effects.end(),
                              [&](const auto& effect) { return effect.timer.get() == timer; });
    if (found == status->effects.end()) return;
    // Taken out before listeners are told, so that a sum they ask for in response no longer
    // contains it. An unknown timer changes nothing and tells nobody.
    const TemporaryEffectStatus effect = std::move(*found);
    status->effects.erase(found);
    onEffectUpdated.Emit(effect);
}

// Only lowers the values and leaves the removal to Activate, so it has to come before that, and
// once per absence, since a second call would scale again.
void CenterTemporaryEffectsController::SpreadEnded(TimeSpan absence, float counted) {
    const DateTime now = TimeSystem::Get().DateTimeNow();
    // Goes by index and checks the size each time, as listeners are called inside the loop and may
    // change the vector.
    for (size_t i = 0; i < status->effects.size(); ++i) {
        TemporaryEffectStatus& effect = status->effects[i];
        if (!effect.timer || effect.timer->FinishTime() > now) continue;
        const auto ran = static_cast<float>((effect.timer->FinishTime() - (now - absence)).TotalSeconds());
        // If an effect ran for 100 seconds of the absence and 400 count, a value of 0.5 becomes
        // 0.125. One that ran longer than what counts keeps its value; if nothing counts, it drops
        // to 0.
        effect.value *= counted > 0 ? std::clamp(ran / counted, 0.0f, 1.0f) : 0;
        onEffectUpdated.Emit(TemporaryEffectStatus(effect));
    }
}

void CenterTemporaryEffectsController::PrepareLoad(Lifetime& whileLoaded) {
    // Entered twice: under its own class for the free functions below, and under the interface for
    // those who know only that.
    ServicesRegistry::Register<CenterTemporaryEffectsController>(whileLoaded, *this);
    ServicesRegistry::Register<ITemporaryEffects>(whileLoaded, *this);
}

void CenterTemporaryEffectsController::Activate() {
    // Works on a copy, since EndEffect erases from the original. The copy also shares the timers
    // and so keeps them alive during the loop.
    const auto effects = status->effects;
    for (size_t i = effects.size(); i-- > 0;) {
        const auto& timer = effects[i].timer;
        // An effect without a timer could never run out, so it is ended too. Null then matches the
        // first such effect, and each further one gets its own turn.
        if (!timer || timer->IsExpired()) EndEffect(timer.get());
        else Wait(*timer);
    }
}

float CenterTemporaryEffectsController::GetEffect(RefContext module, BoostedProperty property) const {
    // Shares are added, not multiplied: 0.5 and 0.25 give 0.75.
    float sum = 0;
    for (const auto& effect : status->effects) {
        if (effect.module == module && effect.target == property) sum += effect.value;
    }
    return sum;
}

float CenterTemporaryEffectsController::GetEffect(BoostedProperty property) const {
    float sum = 0;
    for (const auto& effect : status->effects) {
        if (effect.target == property) sum += effect.value;
    }
    return sum;
}

bool CenterTemporaryEffectsController::IsAnyEffectActive(RefContext module) const {
    return std::any_of(status->effects.begin(), status->effects.end(),
                       [&](const auto& effect) { return effect.module == module; });
}

const TemporaryEffectStatus* CenterTemporaryEffectsController::FindEffect(CardID card) const {
    for (const auto& effect : status->effects) {
        // The pointer leads into the vector, so it holds only until an effect is added or removed.
        if (effect.card == card) return &effect;
    }
    return nullptr;
}

Stream<Unit> CenterTemporaryEffectsController::OnEffectUpdated(RefContext module, BoostedProperty property) const {
    // The arguments are captured by value, as the filter is used long after this call has
    // returned. SpreadEnded's lowered values pass through here as well.
    return onEffectUpdated.Stream()
        .Where([=](const auto& effect) { return effect.module == module && effect.target == property; })
        .AsUnit();
}
Stream<Unit> CenterTemporaryEffectsController::OnEffectUpdated(RefContext module) const {
    return onEffectUpdated.Stream().Where([=](const auto& effect) { return effect.module == module; }).AsUnit();
}
Stream<Unit> CenterTemporaryEffectsController::OnEffectUpdated(BoostedProperty property) const {
    return onEffectUpdated.Stream().Where([=](const auto& effect) { return effect.target == property; }).AsUnit();
}
Stream<Unit> CenterTemporaryEffectsController::OnEffectUpdated(CardID card) const {
    return onEffectUpdated.Stream().Where([=](const auto& effect) { return effect.card == card; }).AsUnit();
}

float GetTemporaryEffect(RefContext module, BoostedProperty property) {
    const auto* effects = ServicesRegistry::Get<CenterTemporaryEffectsController>();
    return effects ? effects->GetEffect(module, property) : 0;
}
Stream<Unit> OnTemporaryEffectUpdated(RefContext module, BoostedProperty property) {
    const auto* effects = ServicesRegistry::Get<CenterTemporaryEffectsController>();
    // Without a controller the caller gets a stream that is tied to none, also not to one that is
    // registered later.
    return effects ? effects->OnEffectUpdated(module, property) : Stream<Unit>();
}

float GetHeroEfficiency() {
    const auto* effects = ServicesRegistry::Get<CenterTemporaryEffectsController>();
    return effects ? effects->GetEffect(BoostedProperty::HeroEfficiency) : 0;
}
Stream<Unit> OnHeroEfficiencyUpdated() {
    const auto* effects = ServicesRegistry::Get<CenterTemporaryEffectsController>();
    return effects ? effects->OnEffectUpdated(BoostedProperty::HeroEfficiency) : Stream<Unit>();
}

}  // namespace dawn
