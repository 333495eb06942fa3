#pragma once

#include "engine/physics/Collider.h"

namespace dawn {

// Lets its object fly, fall and bump into things: all colliders on it and below it are one body. Objects without one
// stand like walls to it. What only moves in straight lines needs none.
class Body : public Behaviour {
public:
    struct Contact {
        Handle<Collider> collider;  // of the other
        Handle<Body> other;         // none for a wall
        Vector3 point;
        Vector3 impulse;  // that this one got
        bool isFirst;     // they did not touch in the step before
    };

    float mass = 1;
    bool useGravity = true;
    bool freezeRotation = false;
    float bounce = 0.2f;  // the share of its speed that it keeps, backwards
    float friction = 0.5f;
    Vector3 velocity;
    Vector3 angularVelocity;  // radians a second, about the world's axes

    void AddImpulse(Vector3 impulse) { velocity += impulse / mass; }
    void AddImpulse(Vector3 impulse, Vector3 point);

    // Tells of a contact in each step in which it touches something.
    Stream<Contact> Contacts() const { return contacts.Stream(); }

    void Describe(Fields& fields) override;

protected:
    void OnEnable() override;
    void OnDisable() override;

private:
    friend class Physics;
    void Move(float seconds);
    float Inertia() const;  // as if it were a ball of its size
    Vector3 VelocityAt(Vector3 point) const;

    float size = 0.5f;  // its radius, from its colliders
    Subject<Contact> contacts;
};

constexpr Vector3 Gravity{0, -9.81f, 0};

}  // namespace dawn
