#pragma once

#include <array>
#include <string>
#include <string_view>
#include <vector>

#include "engine/base/Math.h"
#include "engine/content/Asset.h"
#include "engine/motion/Clip.h"

namespace dawn {

// How a body holds itself: in degrees from standing upright with hanging arms, and in metres. A picture on a screen
// moves as a whole, by the first three.
struct Pose {
    enum Part { Move, Turn, Size, Chest, Head, LeftArm, RightArm, LeftLeg, RightLeg, Count };
    // Move: aside, up and ahead. Turn, Chest, Head: bent ahead, turned, leaning aside. Arms and legs: raised ahead,
    // raised aside, bent at the elbow or the knee.
    std::array<Vector3, Count> parts{{{}, {}, {1, 1, 1}}};

    Vector3 operator[](Part part) const { return parts[part]; }
    void Describe(Fields& fields);
    static Pose Between(const Pose& a, const Pose& b, float share);
};

// A clip and what is seen of it: the poses on its way.
struct Motion : Clip {
    struct Key {
        float seconds = 0;
        Pose pose;
        void Describe(Fields& fields);
    };
    std::vector<Key> keys;
    bool walks = false;  // whoever moves on meanwhile is seen to walk

    // Gives the pose at a share of its time, from 0 at its start to 1 at its end.
    Pose At(float share) const;
    void Describe(Fields& fields);
};

// What bodies of one kind can do, and their looks.
//
//     Skeleton: { Person: { clips: [
//         { name: "Wave", seconds: 1, events: [[0.5, "Waved"]], keys: [{ seconds: 0.5, rightArm: [150, 20, 30] }] },
//     ] } }
//
// A key says what differs from standing upright. Without a key at its start a clip begins there; a loop ends as it
// begins, others stay in their last pose.
class Skeleton : public Asset {
public:
    std::vector<Motion> clips;  // an event's function is its name
    std::vector<std::string> skins;

    const Motion* Find(std::string_view clip) const;
    void Describe(Fields& fields) override;
};

// A place in a motion; none while nothing plays.
struct Moment {
    const Motion* motion = nullptr;
    float share = 0;
};

}  // namespace dawn
