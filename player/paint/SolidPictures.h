#pragma once

#include <unordered_map>
#include <vector>

#include "engine/workers/Workers.h"
#include "player/paint/Solids.h"

namespace dawn {

class SolidModel;

// How the solid things of a world look to its camera. They are drawn while the game goes on: first roughly, then in the
// size in which they show. Until then a thing keeps the look that it had.
class SolidPictures {
public:
    // A sharp picture waits for all. Only a zoom that rests is worth new sizes.
    void Prepare(const std::vector<const SolidModel*>& seen, const View& view, bool isSharp, bool isResting);
    // Empty for one that isn't there yet.
    const SolidPicture& Of(const SolidModel& model) const;

private:
    struct Entry {
        SolidPicture picture;
        Coming<SolidPicture> coming;
        float comingScale = 0;
        int64_t lastUse = 0;
    };
    std::unordered_map<uint64_t, Entry> all;
    std::unordered_map<const SolidModel*, uint64_t> shown;
    int64_t frame = 0;
};

}  // namespace dawn
