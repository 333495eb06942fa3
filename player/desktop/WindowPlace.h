#pragma once

#include <optional>
#include <string>
#include <vector>

#include "player/paint/Bitmap.h"

namespace dawn {

// How the player has left the window, kept in the settings of his device.
struct WindowPlace {
    // What it takes with its frame when it is neither maximised nor fills the screen, and how much of that is frame.
    Area area{0, 0, 1920, 1080};
    int frameWidth = 0, frameHeight = 0;
    bool isMaximized = false, fillsScreen = false;

    // None before the window was closed for the first time.
    static std::optional<WindowPlace> Last();
    void Keep() const;

    // Where it can be seen whole. Screens come and go, and so does their room; the first one is the main one.
    Area On(const std::vector<Area>& screens) const;
};

}  // namespace dawn
