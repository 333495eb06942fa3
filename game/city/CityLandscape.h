#pragma once

#include "engine/models/GroundModel.h"
#include "engine/models/SolidModel.h"
#include "engine/scene/Behaviour.h"

namespace dawn {

class Random;

// The land of a city: blocks between roads. On those that nothing else stands on, it lays what the catastrophe has left:
// ruins, containers, wrecks, rocks and whatever grows again. One seed, one land.
//
//     { class: "CityLandscape", seed: 5, kind: "Desert", plants: ["🌵", "🌴"] }
class CityLandscape : public Behaviour {
public:
    int seed = 1;
    int blocks = 4;      // on each side of the middle one
    float block = 17;    // from one road's middle to the next
    float roadWidth = 4.6f;
    GroundKind kind = GroundKind::Desert;
    std::vector<Handle<Sprite>> plants;
    // Shares of the empty blocks.
    float ruins = 0.2f, houses = 0.13f, containers = 0.12f, wrecks = 0.1f;

    void Describe(Fields& fields) override;

protected:
    void OnWake() override;

private:
    void AddRoads();
    void Furnish(Vector3 middle, Random& random);
    void Fill(Vector3 middle, Random& random);
    void AddRuin(Vector3 middle, Random& random);
    void AddHouse(Vector3 middle, Random& random);
    void AddContainers(Vector3 middle, Random& random);
    void AddWrecks(Vector3 middle, Random& random);
    void AddPlants(Vector3 middle, Random& random);

    SceneObject& Add(const char* name, Vector3 place, float turn = 0);
    void AddSolid(PropShape shape, Vector3 place, Vector3 size, uint32_t color, int variant = 0, float turn = 0);
    void AddPlant(Vector3 place, Random& random, float size = 1);
    void AddPatch(Vector3 middle, Vector2 size, GroundKind kind, bool isRound);

    GroundPlan plan;
};

}  // namespace dawn
