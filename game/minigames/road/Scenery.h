#pragma once

#include "engine/graphics/ParticleSystem.h"
#include "engine/models/ground/GroundModel.h"
#include "engine/physics/Body.h"
#include "game/minigames/GameObjectPool.h"

// The truck stands still, and the world drives past it.
namespace dawn {

// Drifts away from the truck. A part of something larger begins when it is switched on, at its own speed.
class RoadChaseDecorObjectBehaviour : public Behaviour, public IUpdated {
public:
    Vector3 defaultWorldDirection{0, 0, -1};
    float defaultSpeed = 25;

    void Setup(Vector3 direction, float speed) { targetDirection = direction, targetSpeed = speed; }
    void Update() override;
    void Describe(Fields& fields) override;

protected:
    void OnEnable() override { Setup(defaultWorldDirection, defaultSpeed); }

private:
    Vector3 targetDirection;
    float targetSpeed = 0;
};

// Sends something past every few seconds.
class RoadChaseDecorObjectSpawner : public Behaviour {
public:
    std::vector<Handle<Template>> prefabs;
    float spawnTimeMin = 3, spawnTimeMax = 5;
    float speed = 25, lifetimeDistance = 80;

    void Describe(Fields& fields) override;

protected:
    void OnEnable() override { SpawnLater(); }
    void OnDisable() override { waiting.Renew(); }

private:
    void SpawnLater();
    void Spawn();
    Lifetime waiting;
};

// The ground itself, and dust, smoke and sparks once they have left what made them.
class RoadChaseGround : public Behaviour, public IUpdated {
public:
    Handle<GroundModel> ground;
    float speed = 25;

    void Update() override;
    void Describe(Fields& fields) override;

private:
    float way = 0;
};

// Marks of tyres, where a vehicle slides.
class TireTracks : public Behaviour, public IUpdated {
public:
    Handle<Body> body;  // on its own object or above, unless another is set
    Handle<ParticleSystem> tire;
    float movementThreshold = 0.25f;  // metres aside in one frame
    float emissionRate = 100;

    void Update() override;
    void Describe(Fields& fields) override;

protected:
    void OnStart() override;

private:
    Vector3 previousPosition;
};

}  // namespace dawn
