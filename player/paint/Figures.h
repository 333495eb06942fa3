#pragma once

#include <vector>

#include "engine/models/figures/BodyParts.h"
#include "player/paint/Solids.h"

namespace dawn {

// The pictures of a figure. Its shadow is soft and kept small: it is drawn so many times as large.
struct FigurePicture : SolidPicture {
    int shadowGrows = 1;
    // What is filled of its pictures, from the top to the bottom: of the rectangle around a long shadow, most is empty.
    std::vector<Area> bodyParts, shadowParts;
};

// A figure as it looks from there, with lights and shadows; quickly enough for some that fight. `turn` is around the
// upright axis, in degrees.
FigurePicture DrawFigure(const std::vector<BodyPart>& shapes, float turn, const View& view, const Finish& finish = {});

}  // namespace dawn
