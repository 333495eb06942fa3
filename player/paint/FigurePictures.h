#pragma once

#include <unordered_map>
#include <vector>

#include "engine/motion/Skeleton.h"
#include "player/paint/Solids.h"

namespace dawn {

class FigureLook;
class FigureModel;

// How the figures of a world look to its camera. Each pose of each look is drawn once, and shared by all who hold it.
class FigurePictures {
public:
    struct Seen {
        const FigureModel* figure;
        float scale;  // pixels a metre, where it stands
    };
    // Draws what is missing. In a moving picture only so many at a time: the others keep the pose that they had.
    void Prepare(const std::vector<Seen>& seen, const View& view, bool isSharp);
    // None for one that nobody has prepared.
    const SolidPicture* Of(const FigureModel& figure) const;

private:
    std::unordered_map<uint64_t, SolidPicture> all;
    std::unordered_map<const FigureModel*, uint64_t> shown;
    int64_t frame = 0;
};

// For the interface: small pictures show the face, larger ones the bust, tall ones all of him.
Bitmap DrawPortrait(const FigureLook& figure, Moment moment, int width, int height);

}  // namespace dawn
