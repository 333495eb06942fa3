#pragma once

#include "player/paint/Solids.h"

namespace dawn {

class Camera;

// From where a picture of the world is taken.
struct Eye {
    // Where a place in the world is in the picture, and how large a metre is there.
    struct Spot {
        Vector2 at;
        float scale;
    };

    // Takes a camera's place, for a picture of so many pixels a metre, or one filled with just what the camera shows.
    void Look(const Camera& camera, Vector2 pictureSize, float pixelsPerMetre = 0);
    // Takes the place where an orthographic camera will be next.
    void LookAhead(const Camera& camera, Vector2 pictureSize);
    Spot See(Vector3 place) const;

    View view;
    Vector3 eye;
    bool isOrthographic = true;
    Vector2 origin;   // where the world's origin is, or the middle for a camera with perspective
    float focus = 1;  // pixels a metre, one metre ahead
    Vector2 size;

protected:
    void Look(const Camera& camera, Vector3 place, float orthographicSize, Vector2 pictureSize, float pixelsPerMetre);
};

}  // namespace dawn
