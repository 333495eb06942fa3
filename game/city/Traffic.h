#pragma once

#include "engine/motion/Path.h"
#include "engine/templates/Template.h"

namespace dawn {

// Things that go along a line, one behind the other: wagons on rails, a signal on a wire. A line that ends where it
// began is a ring, on others they go back and forth.
//
//     { class: "Traffic", things: ["OreWagon", "OreWagon"], gap: 4.4, speed: 2, points: [[-14, 0, -90], [2, 0, -24],
//     [24, 0, 26]] }
class Traffic : public Behaviour, public IUpdated {
public:
    std::vector<Handle<Template>> things;
    std::vector<Vector3> points;
    float speed = 2;  // metres a second
    float gap = 5;    // from one to the next
    float rest = 0;   // seconds at each end

    void Update() override;
    void Describe(Fields& fields) override;

protected:
    void OnWake() override;

private:
    Path path;
    std::vector<Handle<SceneObject>> moving;
    bool isRing = false;
    float at = 0, way = 1, waits = 0;  // of the first one
};

}  // namespace dawn
