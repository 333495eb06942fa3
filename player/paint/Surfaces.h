#pragma once

#include "engine/canvas/Look.h"
#include "player/paint/Bitmap.h"

namespace dawn {

// How a look is drawn in one size of the window. Always the same for the same numbers, so that pictures of it can be
// kept.
struct SurfaceStyle {
    SurfaceStyle() = default;
    // `sunk` is how far it is pressed into its lip, in canvas units.
    SurfaceStyle(const Look& look, float pixelsPerUnit, float sunk = 0);

    Color top, bottom, border;
    float borderWidth = 0, radius = 0, shadow = 0, lip = 0;  // in pixels
    float shine = 0, unit = 1;
    LookDetails details{};

    bool Has(LookDetails detail) const { return (static_cast<int>(details) & static_cast<int>(detail)) != 0; }
    // Room around it for what stands out.
    int Margin() const;
    // Between its corners all columns are alike, so there is only one of them: Brush::Draw repeats it.
    int Columns(int width) const;
};

Bitmap DrawSurface(const SurfaceStyle& style, int width, int height);

// The head of a pin, with its shadow.
Bitmap DrawPin(int size);
// A string of bulbs that hangs through the whole width.
Bitmap DrawBulbs(int width, int height, float pixelsPerUnit);

// What the world looks like behind a window: out of focus, and darker. It is smaller, to be stretched.
Bitmap OutOfFocus(const Bitmap& sharp);
// Puts a picture a little out of focus, in all its light.
Bitmap Softened(const Bitmap& sharp);

}  // namespace dawn
