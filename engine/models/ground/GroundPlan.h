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
//         { at: [-14, -64], size: [26, 17], kind: "Salt" },                                               // a pool,
//         below { points: [[-90, -60], [0, 0], [62, 21]], width: 27, kind: "Paving", height: 5, cliff: "Masonry" },  //
//         a quay { points: [[-80, -54], [60, 16]], width: 3.6, kind: "Rails" } ] }                               // and
//         on it rails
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
        // Its height above the country in metres. What comes before the first of those lies below them all,
        // what comes later lies on them. One below 0 was dug into the land behind it, and one sees the wall there.
        float height = 0;
        Cliff cliff = Cliff::Rock;

        bool IsBand() const { return points.size() > 1; }
        void Describe(Fields& fields);
    };

    GroundKind kind = GroundKind::Desert;
    GroundKind road = GroundKind::Asphalt;
    std::vector<Road> roads;     // over all of it
    std::vector<Patch> patches;  // later ones lie on earlier ones
    float repeats = 0;           // along z, after so many metres; 0 for never

    Color At(Vector2 place) const;
    // Only what can be seen there: it looks the same within that rectangle.
    GroundPlan Near(Rect area) const;
};

}  // namespace dawn
