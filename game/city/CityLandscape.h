#pragma once

#include "engine/models/GroundModel.h"
#include "engine/models/SolidModel.h"
#include "engine/scene/Behaviour.h"

namespace dawn {

// The land of a city: blocks between roads. On those that nothing else stands on, it lays what the catastrophe has left:
// ruins, containers, rocks and whatever grows again. One seed, one land.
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
    float ruins = 0.25f, containers = 0.2f;  // shares of the empty blocks

    void Describe(Fields& fields) override;

protected:
    void OnWake() override;

private:
    void LayGround();
    void Fill(Vector3 middle, class Random& random);
    SceneObject& Add(const char* name, Vector3 place);
    void AddSolid(PropShape shape, Vector3 place, Vector3 size, uint32_t color, int variant);
};

}  // namespace dawn
