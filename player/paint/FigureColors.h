#pragma once

#include <vector>

#include "player/paint/FigureSight.h"

// The colours of a figure in its light, in eight places at once.
namespace dawn::figures {

// Places on a figure, and how they look.
struct Spots {
    std::vector<int32_t> parts;
    std::vector<float> x, y, depths;  // in pixels and metres
    std::vector<float> reds, greens, blues;

    size_t count = 0;

    // Begins anew, with room for so many.
    void Begin(size_t most) {
        count = 0;
        if (parts.size() >= most + Step) return;
        parts.resize(most + Step);
        for (auto* list : {&x, &y, &depths, &reds, &greens, &blues}) list->resize(most + Step);
    }
    size_t Add(int32_t part, Vector2 at, float depth) {
        parts[count] = part;
        x[count] = at.x;
        y[count] = at.y;
        depths[count] = depth;
        return count++;
    }
    // Comes before they are coloured, eight at once: the last one is repeated to fill up the last eight.
    void Fill() {
        for (const size_t last = count - 1; count % Step != 0;) Add(parts[last], {x[last], y[last]}, depths[last]);
    }
};

// What all of them have in common.
struct Surroundings {
    const std::vector<BodyPart>& shapes;
    const std::vector<Seen>& seen;
    float fine;  // how many pixels of `seen` lie side by side in one of the picture
    const Sight& rough;
    float step;                        // how many pixels of the picture lie side by side in one of `rough`
    float upPerX, upPerY, upPerDepth;  // how high a place is
};

void ColorSpots(Spots& spots, const Surroundings& its);

// Draws the pixels which, with their neighbours, are filled by one part. Lists the others, up to the end returned.
int* DrawInside(const Sight& sight, int y, int first, int last, const Surroundings& its, uint32_t* pixels, int* others);

}  // namespace dawn::figures
