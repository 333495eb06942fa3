#pragma once

#include "engine/scene/SceneObject.h"

namespace dawn {

class Animator;
class Brain;
class EquipmentController;
class MovementBehaviour;
class NavMeshAgent;

// A figure that acts on its own: a survivor, a manager, a fighter. Whoever implements it owns the brain and knows the
// speeds; the rest is found on the figure's scene object.
class IAgent {
public:
    virtual ~IAgent() = default;

    // Gives none once the figure is gone.
    virtual SceneObject* GameObject() const = 0;
    virtual dawn::Brain& Brain() = 0;
    // Units a second.
    virtual float WalkSpeed() const = 0;
    virtual float RunSpeed() const = 0;

    // These give none where the figure lacks it.
    dawn::MovementBehaviour* Movement() const;
    dawn::Animator* Animator() const;
    dawn::NavMeshAgent* NavMeshAgent() const;
    EquipmentController* Equipment() const;
};

}  // namespace dawn
