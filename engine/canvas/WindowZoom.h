#pragma once

#include "engine/scene/Behaviour.h"

namespace dawn {

// Makes a window larger where the screen is wide and has room for it.
class WindowZoom : public Behaviour, public IUpdated {
public:
    void Update() override;
};

// A Painter that draws all that follows larger from the start, instead of stretching what it has drawn.
class ZoomPainter {
public:
    virtual ~ZoomPainter() = default;
    virtual void Zoom(float times) = 0;  // 1 is as usual
};

}  // namespace dawn
