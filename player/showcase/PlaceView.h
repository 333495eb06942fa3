#pragma once

#include <optional>

namespace dawn {

class Host;

// The loaded city as whoever lays it out wants to see it.
struct PlaceView {
    std::optional<float> hour;  // of the city's day
    std::optional<int> built;   // so many levels of each building, 0 for none
    std::optional<float> zoom;  // half the metres that a phone shows from top to bottom
    bool isBare = false;        // without anything that lies over it

    void Show(Host& host) const;
};

}  // namespace dawn
