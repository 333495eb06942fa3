#pragma once

#include "engine/models/figures/FigureModel.h"
#include "engine/templates/Template.h"
#include "framework/presentation/Effects.h"
#include "game/drifters/DrifterCenter.h"

// Where drifters stay while they are in the city. A tap leads to them.
namespace dawn {

// A place for one drifter, who stands there as long as he stays in the city.
class DrifterPlacementBehaviour : public Behaviour {
public:
    bool IsFree() const { return !guest; }
    Vector3 FocusPoint() const { return Owner().Position(); }
    void Appear(DrifterController& drifter);
    void LeaveCenter();
    const DrifterController* Guest() const { return guest.Get(); }

private:
    Handle<DrifterController> guest;
    Handle<SceneObject> figure;
};

// Their camp, with its places. Its sign is there while somebody is.
class DrifterCenterBehaviour : public Behaviour {
public:
    Handle<Template> camp;
    Vector3 size{9, 3, 8};  // of the part that can be tapped
    void Activate(const DrifterCenterMechanic& mechanic);
    void Deactivate();
    // Gives none when all places are taken.
    DrifterPlacementBehaviour* GetPlacementForExchangeDrifter() const;
    void Describe(Fields& fields) override;

protected:
    void OnWake() override;

private:
    std::vector<DrifterPlacementBehaviour*> Placements() const;
    EffectInstance<CanvasEffectInfo> info;
    Lifetime following;
};

}  // namespace dawn
