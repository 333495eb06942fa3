#pragma once

#include <array>
#include <cmath>
#include <cstdint>
#include <optional>
#include <vector>

#include "engine/physics/Body.h"

namespace dawn {

// The layers that count, with a bit for each.
using LayerMask = uint32_t;
constexpr LayerMask AllLayers = ~0u;

struct RayHit {
    Handle<Collider> collider;
    Vector3 point, normal;
    float distance;
};

// Everything that can be touched. Who meets whom is looked at in the fixed steps of the frame.
class Physics {
public:
    static Physics& Get();
    Physics();

    // The nearest enabled collider on the ray.
    std::optional<RayHit> Cast(const Ray& ray, float length = INFINITY, LayerMask layers = AllLayers) const;

    // Whether what is on one layer notices what is on the other. All do at first.
    void SetLayersMeet(int a, int b, bool meet);
    bool LayersMeet(int a, int b) const { return meetings[a] >> b & 1; }

private:
    friend class Body;
    friend class Collider;
    void Add(Collider& collider);
    void Remove(Collider& collider);
    void Step();

    struct Meeting {
        uint64_t key;  // of the two, by their numbers
        Handle<Collider> a, b;
    };
    // Two solid colliders that share some place, at least one of them of a body.
    struct Touch {
        uint64_t key;
        Handle<Collider> colliderA, colliderB;
        Handle<Body> a, b;
        Shape::Overlap overlap;  // seen from a
        float bounceSpeed = 0, pushed = 0;
        Vector3 impulse;  // that a got
    };
    // A collider as it is in this step.
    struct Placed {
        Shape shape;
        Collider* collider;
        Body* body;
        float low, high;
    };
    void FindWhoMeets(std::vector<Meeting>& meetings, std::vector<Touch>& touches);
    static void PushApart(std::vector<Touch>& touches);
    void TellTouches(const std::vector<Touch>& touches);
    void Enter(const Meeting& meeting);
    void Leave(uint64_t key);

    Lifetime life;
    uint32_t lastNumber = 0;
    std::vector<Handle<Collider>> colliders;
    std::vector<Handle<Body>> bodies;
    std::vector<Placed> placed;      // its memory is kept from step to step
    std::vector<Meeting> present;    // by key
    std::vector<uint64_t> touching;  // in the last step
    std::array<LayerMask, 32> meetings;
};

}  // namespace dawn
