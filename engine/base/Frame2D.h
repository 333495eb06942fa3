#pragma once

#include <algorithm>

#include "engine/base/Math.h"

namespace dawn {

// The smallest upright frame around the points that were added, from its lowest corner to its highest.
struct Frame2D {
    Vector2 low{1e9f, 1e9f}, high{-1e9f, -1e9f};

    void Add(Vector2 p) {
        low = {std::min(low.x, p.x), std::min(low.y, p.y)};
        high = {std::max(high.x, p.x), std::max(high.y, p.y)};
    }
    Vector2 Size() const { return high - low; }
};

}  // namespace dawn
