#pragma once

#include <optional>

#include "engine/scene/Behaviour.h"

namespace dawn {

class SizeFitter;

// Where something stands when the window is wider than high.
struct WideSpot {
    std::optional<Vector2> at, by, size;  // as in a layout, but of the whole panel
    bool hidden = false, only = false;    // it is missing in a wide window, or in all others
    int columns = 0;                      // of a grid that has as many as fit elsewhere

    void Describe(Fields& fields);
};

// Takes its object to its spot in a wide window, and back to its place when the window is high again.
class WidePlace : public Behaviour {
public:
    WidePlace(SceneObject& panel, WideSpot spot) : panel(&panel), spot(spot) {}

protected:
    void OnWake() override;

private:
    void Go(bool toSpot);
    void LeaveOut(bool isOut);

    Handle<SceneObject> panel, home, nowhere;
    Handle<SizeFitter> fitter;  // one that the object has only in its spot
    WideSpot spot;
    bool isThere = false;

    // Its place in a narrow window.
    Vector2 anchorMin, anchorMax, pivot, position, size, preferred{-1, -1};
    size_t index = 0;
    bool isIgnored = false;
};

}  // namespace dawn
