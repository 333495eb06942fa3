#pragma once

#include "engine/reactive/Collections.h"
#include "game/modules/IVirodaAgent.h"
#include "game/modules/ModuleProperty.h"
#include "game/modules/Places.h"

namespace dawn {

// What a need is called and looks like.
class StatSkin : public ResourceSkin {
public:
    Color color = Color::White();
    // Leads to the screen that explains all needs, and begins with this one.
    Callback<void()> RedirectAction() const override;
    void Describe(Fields& fields) override;
};

// Each need has two skins: one for as long as it is met, and one for else.
class StatSkins : public Asset {
public:
    OrderedMap<StatType, Handle<StatSkin>> skins, lowSkins;
    static const StatSkin& Of(StatType type, bool isLow = false);
    void Describe(Fields& fields) override;
};

// A module that meets needs. Screens show which.
class IAgentNeedsProvider {
public:
    virtual ~IAgentNeedsProvider() = default;
    virtual std::vector<StatAmount> Needs() const = 0;
    virtual Stream<Unit> OnNeedsChanged() const = 0;
};

// A dormitory. Its beds say how many survivors the city holds; its properties, how well they rest.
class LivingModuleController : public ModuleController, public IAgentNeedsProvider {
public:
    static constexpr float BedInteractionTime = 30;  // one sleep, in seconds

    int Index() const { return static_cast<int>(RefContext()) - static_cast<int>(dawn::Places::Module_Room_1); }
    std::string Name() const override;  // with its number

    // The survivors who live here. They add themselves.
    ObservableList<Handle<IVirodaAgent>>& Occupants() { return occupants; }
    const ObservableList<Handle<IVirodaAgent>>& Occupants() const { return occupants; }
    // The beds add themselves too, as the dormitory's equipment grows.
    ObservableList<Handle<Behaviour>>& Beds() { return beds; }
    const ObservableList<Handle<Behaviour>>& Beds() const { return beds; }
    int OccupantSlots() const { return beds.Count(); }
    bool HasFreeBed() const { return occupants.Count() < OccupantSlots(); }

    // What one sleep gives.
    std::vector<StatAmount> Needs() const override;
    Stream<Unit> OnNeedsChanged() const override;
    const IResourceSkin& ResourceSkin() const override { return StatSkins::Of(StatType::Rest); }

protected:
    std::shared_ptr<PropertyEffectInfo> GetPropertyEffectInfo(int) override {
        return std::make_shared<SimpleEffectInfo>(PropertyEffectType::Rest);
    }

private:
    ObservableList<Handle<IVirodaAgent>> occupants;
    ObservableList<Handle<Behaviour>> beds;
};

}  // namespace dawn
