#include "game/totems/TotemsModuleController.h"

#include <algorithm>

#include "game/modules/ProductionModule.h"
#include "game/totems/TotemsMechanic.h"

namespace dawn {

void TotemsModuleStatusComponent::Save(SaveStream& s) {
    s.List<uint8_t>(ids, [&s](TotemID& id) {
        if (s.Since(2400)) s(id);
        else s(id.ID);
    });
}

void TotemsModuleController::SetEntity(Entity& e) {
    EntityController::SetEntity(e);
    status = &e.GetOrAddComponent<TotemsModuleStatusComponent>();
    status->ids.resize(Slots);
}

// A totem that stands in two places by now, because the player has fewer, goes to the first.
Task<bool> TotemsModuleController::Initialize(CancellationToken cancel) {
    TotemsMechanic* mechanic = TotemsMechanic::Get();
    for (size_t slot = 0; mechanic && slot < totems.size(); ++slot) {
        const TotemID id = std::exchange(status->ids[slot], {});
        Totem* totem = id.ID ? mechanic->GetExistingTotem(id) : nullptr;
        if (totem && totem->Type() == static_cast<TotemType>(slot) && totem->Book()) Put(slot, totem);
    }
    return EntityController::Initialize(cancel);
}

TotemsModuleController* TotemsModuleController::Of(const ModuleController& module) {
    return module.GetEntity().GetExistingController<TotemsModuleController>();
}

ModuleController& TotemsModuleController::Module() const {
    if (auto* module = GetEntity().MainController<ModuleController>()) return *module;
    throw InvalidCast(GetEntity().ToString() + " is no module, but has places for totems");
}

// ---- putting them in and taking them out ----

void TotemsModuleController::Free(size_t slot) {
    Totem* totem = std::exchange(totems[slot], {}).Get();
    if (!totem) return;
    --totem->data->BookedAmount;
    std::erase_if(totem->modules, [this](const auto& module) { return module.Get() == &Module(); });
}

void TotemsModuleController::Disable() {
    for (size_t slot = 0; slot < totems.size(); ++slot) Free(slot);
}

void TotemsModuleController::Put(size_t slot, Totem* totem) {
    Free(slot);
    totems[slot] = totem;
    status->ids[slot] = totem ? totem->ID() : TotemID();
    if (totem) totem->modules.emplace_back(&Module());
    changed.Emit();
}

Gain TotemsModuleController::Brings(const Totem& totem) const {
    const auto* work = As<WorkModuleController>(&Module());
    if (!work) return {};
    const ICharacterCard* hero = work->ManagerInfo().Manager();
    switch (totem.Effect().kind) {
        case TotemEffectKind::DecreaseConsumption:
            return work->ProductionSettings().info.input.empty() ? Gain::Nothing("{totems.usesNothing}") : Gain();
        case TotemEffectKind::SpeedUpProduction:  // they gather once in each phase of the day, however quickly
            return As<const FoodProductionModuleController>(work) ? Gain::Nothing("{totems.noHurry}") : Gain();
        case TotemEffectKind::HeroMultiplier:
            return hero && hero->IsUnlocked() ? Gain() : Gain::Nothing("{totems.noHero}");
        case TotemEffectKind::OtherTotemsMultiplier: {
            const bool isAlone =
                std::ranges::none_of(totems, [&](const auto& other) { return other && other->Type() != totem.Type(); });
            return isAlone ? Gain::Part("{totems.alone}") : Gain();  // others may follow
        }
        default: return {};
    }
}

bool TotemsModuleController::BookAndApply(Totem& totem) {
    if (!totem.Book()) return false;
    const Totem* old = InSlot(totem.Type());
    Put(static_cast<size_t>(totem.Type()), &totem);
    TotemsMechanic::Get()->OnTotemPlaced(Module(), &totem, old);
    return true;
}

void TotemsModuleController::RemoveTotem(TotemType type) {
    const Totem* old = InSlot(type);
    if (!old) return;
    Put(static_cast<size_t>(type), nullptr);
    TotemsMechanic::Get()->OnTotemPlaced(Module(), nullptr, old);
}

void TotemsModuleController::Release(ModuleController& module, const Totem& totem) {
    TotemsModuleController* places = Of(module);
    if (places && places->InSlot(totem.Type()) == &totem) places->RemoveTotem(totem.Type());
}

// ---- what they do ----

// Summed up anew each time, so that nothing is left of one that was taken out.
float TotemsModuleController::GetEffectValue(TotemEffectType type) const {
    const auto sum = [this](TotemEffectType factor) {
        float terms = 0;
        for (const auto& totem : totems) terms += totem ? totem->Effect().Term(factor) : 0;
        return terms;
    };
    const float others = sum(TotemEffectType::OtherTotemsEffectMultiplier) + 1;
    switch (type) {
        case TotemEffectType::OtherTotemsEffectMultiplier: return others;
        case TotemEffectType::RestPerSecond: return sum(type) * others;
        default: return sum(type) * others + 1;
    }
}

}  // namespace dawn
