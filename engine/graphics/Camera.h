#pragma once

#include <optional>
#include <string>

#include "engine/frame/Frame.h"
#include "engine/scene/Behaviour.h"

namespace dawn {

// What the game is shown on: the window, or the picture that is taken of it.
class Display {
public:
    static Display& Get() { return Frame::Get().Own<Display>(); }
    Vector2 pixels{1080, 2196};
};

// Shows the world from where its object stands, along its forward direction. Points of the screen are in pixels from its
// lower left corner, those of the viewport go from 0 to 1.
class Camera : public Behaviour {
public:
    bool isOrthographic = true;
    float orthographicSize = 20;  // half the height that it sees
    float fieldOfView = 60;       // from bottom to top, in degrees
    uint32_t cullingMask = ~0u;   // the layers that it shows
    int order = 0;                // of several on one screen; the last is on top

    // "" for the screen. Otherwise it fills a picture of that name, which canvases can show.
    std::string target;
    Vector2 targetSize{512, 512};

    // The third value is the distance before the camera.
    Vector3 ToViewport(Vector3 world) const;
    Vector3 ToScreen(Vector3 world) const;
    Ray ViewportRay(Vector2 point) const;
    Ray ScreenRay(Vector2 point) const;
    // Where the line of sight through a point of the screen meets that height. None where it never does.
    std::optional<Vector3> GroundUnder(Vector2 screenPoint, float height = 0) const;

    Vector2 PixelSize() const;
    void Describe(Fields& fields) override;

private:
    float HalfHeightAt(float distance) const;
};

}  // namespace dawn
