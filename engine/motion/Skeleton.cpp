/*
 * Finds motions by name and works out the pose at a share of their time. Motion::At picks the keys
 * around that moment, with a made-up key where one is missing at either end, and Pose::Between
 * blends them part by part.
 */
#include "engine/motion/Skeleton.h"

#include <algorithm>

#include "engine/base/Fields.h"

namespace dawn {

void Pose::Describe(Fields& fields) {
    // In the order of Part, since the index alone ties a name to its part.
    static constexpr std::array<std::string_view, Count> names{"move",    "turn",     "size",    "chest",   "head",
                                                               "leftArm", "rightArm", "leftLeg", "rightLeg"};
    for (size_t i = 0; i < Count; ++i) fields.Add(names[i], parts[i]);
}

Pose Pose::Between(const Pose& a, const Pose& b, float share) {
    Pose result;
    for (size_t i = 0; i < Count; ++i) result.parts[i] = Lerp(a.parts[i], b.parts[i], share);
    return result;
}

void Motion::Key::Describe(Fields& fields) {
    FIELD(seconds, AtLeast(0));
    // Adds the parts directly, so content writes them beside the seconds.
    pose.Describe(fields);
}

void Motion::Describe(Fields& fields) {
    Clip::Describe(fields);
    FIELDS(keys, walks);
}

Pose Motion::At(float share) const {
    if (keys.empty()) return {};
    const float now = Clamp01(share) * seconds;
    // Counts on keys listed by time.
    const auto next = std::find_if(keys.begin(), keys.end(), [now](const Key& key) { return key.seconds > now; });
    // A loop ends as it begins. Others end in their last pose.
    const Key start{0, {}}, end{seconds, loop ? (keys[0].seconds > 0 ? Pose() : keys[0].pose) : keys.back().pose};
    const Key& a = next == keys.begin() ? start : *(next - 1);
    const Key& b = next == keys.end() ? end : *next;
    // A last key at the very end makes both times equal there; 1 avoids dividing by zero.
    const float way = b.seconds > a.seconds ? (now - a.seconds) / (b.seconds - a.seconds) : 1;
    // Eases in and out of each key: 0.25 becomes 0.0625 * 2.5, about 0.16.
    return Pose::Between(a.pose, b.pose, way * way * (3 - 2 * way));
}

const Motion* Skeleton::Find(std::string_view clip) const {
    const auto found = std::ranges::find_if(clips, [clip](const Motion& motion) { return motion.name == clip; });
    // Points into clips, so it holds only until that list changes.
    return found == clips.end() ? nullptr : &*found;
}

void Skeleton::Describe(Fields& fields) {
    Asset::Describe(fields);
    FIELDS(clips, skins);
}

}  // namespace dawn
