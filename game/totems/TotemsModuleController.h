#pragma once

#include "framework/entities/EntityController.h"
#include "framework/purchases/Gain.h"
#include "game/totems/Totem.h"

namespace dawn {

struct TotemsModuleStatusComponent : Component {
    std::vector<TotemID> ids;  // the totem of each place; 0 for an empty one
    void Save(SaveStream& s) override;
};

// Only old blueprints have these settings.
struct TotemsModuleSettingsComponent : SettingsComponent {
    std::vector<TotemType> totemTypes{TotemType::TypeA, TotemType::TypeB, TotemType::TypeC};
    void Describe(Fields& fields) override { FIELDS(totemTypes); }
};

// The places of a module for totems, one for each type.
class TotemsModuleController : public EntityController, public ITotemsModuleController {
public:
    static constexpr int Slots = 3;
    // Gives none for a module without places for totems.
    static TotemsModuleController* Of(const ModuleController& module);

    void SetEntity(Entity& e) override;
    Task<bool> Initialize(CancellationToken cancel) override;

    ModuleController& Module() const;
    Totem* InSlot(TotemType type) const { return totems[static_cast<size_t>(type)].Get(); }
    // What the totem would do in this module now. It can be put there all the same, for it can be taken out again.
    Gain Brings(const Totem& totem) const;
    // Puts it in the place of its type, instead of what stands there. False when no such totem is free.
    bool BookAndApply(Totem& totem);
    void RemoveTotem(TotemType type);
    // Takes one of these out of the module.
    static void Release(ModuleController& module, const Totem& totem);

    float GetEffectValue(TotemEffectType type) const override;
    Stream<Unit> OnChanged() const override { return changed.Stream(); }
    int MaxSlots() const override { return Slots; }

    // Called when the city is left: its totems are free for the next one, and it remembers them.
    void Disable() override;

private:
    void Put(size_t slot, Totem* totem);
    void Free(size_t slot);

    TotemsModuleStatusComponent* status = nullptr;
    std::array<Handle<Totem>, Slots> totems;
    Subject<Unit> changed;
};

}  // namespace dawn
