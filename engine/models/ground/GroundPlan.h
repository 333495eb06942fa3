#pragma once

#include <vector>

#include "engine/models/ground/GroundKinds.h"

namespace dawn {

class Fields;

// What the side of raised ground is made of.
#define CLIFFS(X) X(Rock, 0) X(Masonry, 1) X(Slag, 2)
NAMED_ENUM(Cliff, int32_t, CLIFFS)

// What lies where on the ground, from below to the top: places are x and z, in metres.
//
//     { kind: "Seabed", patches: [
//         { at: [-14, -64], size: [26, 17], kind: "Salt" },  // a pool, and above it a quay with rails
//         { points: [[-90, -60], [0, 0], [62, 21]], width: 27, kind: "Paving", height: 5, cliff: "Masonry" },
//         { points: [[-80, -54], [60, 16]], width: 3.6, kind: "Rails" },
//     ] }
struct GroundPlan {
    // A road has kerbs and lines that join at crossings, or else it is a track that people have trodden.
    struct Road {
        std::vector<Vector2> points;
        float width = 5;
        bool isMarked = true;  // with a broken line along its middle
        void Describe(Fields& fields);
    };
    struct Patch {
        Vector2 at, size{10, 10};
        GroundKind kind = GroundKind::Grass;
        bool isRound = false;
        float turn = 0;  // in degrees
        // Where there are two points or more, the piece is a band along them, round at both ends: a path, rails, a
        // quay.
        std::vector<Vector2> points;
        float width = 4;
        // Its height above the country in metres. Patches before the first raised one lie below all of those, later
        // ones lie on them. One below 0 was dug into the land behind it, and one sees the wall there.
        float height = 0;
        Cliff cliff = Cliff::Rock;

        bool IsBand() const { return points.size() > 1; }
        void Describe(Fields& fields);
    };

    GroundKind kind = GroundKind::Desert;
    GroundKind road = GroundKind::Asphalt;
    std::vector<Road> roads;     // they lie over all patches
    std::vector<Patch> patches;  // later ones lie on earlier ones
    float repeats = 0;           // along z, after so many metres; 0 for never

    Color At(Vector2 place) const;
    // Gives a plan with only what can be seen in that rectangle, and which looks the same there.
    GroundPlan Near(Rect area) const;
};

}  // namespace dawn
