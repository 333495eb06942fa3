#pragma once

#include <cstdint>

#include "engine/physics/Shape.h"
#include "engine/scene/Behaviour.h"

namespace dawn {

class Types;

// The part of an object that can be touched: by rays, by other colliders. It moves, turns and grows with its object.
class Collider : public Behaviour {
public:
    Vector3 center;
    // Lets others in, and says who enters and leaves.
    bool isTrigger = false;
    // Belongs to the ground or to a building. Still ones don't notice each other.
    bool isStill = false;
    // For triggers: one that is switched off or destroyed inside has left. Otherwise it goes without a word.
    bool exitOnLoss = false;

    // The part of the world that it fills now.
    virtual Shape InWorld() const = 0;

    // Both sides of a meeting hear of it, if one of them is a trigger.
    Stream<Handle<Collider>> Entered() const { return entered.Stream(); }
    Stream<Handle<Collider>> Left() const { return left.Stream(); }

    void Describe(Fields& fields) override;

protected:
    void OnEnable() override;
    void OnDisable() override;

private:
    friend class Physics;
    Subject<Handle<Collider>> entered, left;
    uint32_t number = 0;
};

class BoxCollider : public Collider {
public:
    Vector3 size{1, 1, 1};

    Shape InWorld() const override;
    void Describe(Fields& fields) override;
};

class SphereCollider : public Collider {
public:
    float radius = 0.5f;

    Shape InWorld() const override;
    void Describe(Fields& fields) override;
};

// Stands upright, with round ends.
class CapsuleCollider : public Collider {
public:
    float radius = 0.5f;
    float height = 2;  // with the ends

    Shape InWorld() const override;
    void Describe(Fields& fields) override;
};

void RegisterPhysics(Types& types);

}  // namespace dawn
