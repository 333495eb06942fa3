#pragma once

#include <unordered_map>
#include <vector>

#include "engine/base/Math.h"

namespace dawn {

// Where something stands already, each with the room it needs around its middle. However much there is, only what is
// near is looked at.
class TakenGround {
public:
    void Take(Vector3 place, float room);
    bool IsFree(Vector3 place, float room) const;

private:
    struct Taken {
        Vector3 place;
        float room;
    };
    // Calls for each square of the ground that it reaches into, until one answers false.
    template <class Visit>
    static bool ForEachSquare(Vector3 place, float room, Visit visit);

    std::unordered_map<int64_t, std::vector<Taken>> squares;
};

}  // namespace dawn
