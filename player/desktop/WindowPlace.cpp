/*
 * Keeps the window's place as eight numbers in one setting, and fits a kept place to the present
 * screens. Keep writes the numbers in the order in which Last reads them, so the two must change
 * together.
 */
#include "player/desktop/WindowPlace.h"

#include <algorithm>
#include <cstdio>

#include "engine/system/Device.h"
#include "engine/text/Format.h"

namespace dawn {

static constexpr const char* PlaceSetting = "WindowPlace";

std::optional<WindowPlace> WindowPlace::Last() {
    const std::string text = Device::Get().settings.Get(PlaceSetting, "");
    WindowPlace place;
    Area& area = place.area;
    int isMaximized = 0, fillsScreen = 0;
    const int read = std::sscanf(text.c_str(), "%d %d %d %d %d %d %d %d", &area.left, &area.top, &area.right,
                                 &area.bottom, &place.frameWidth, &place.frameHeight, &isMaximized, &fillsScreen);
    // A missing setting, too few numbers or an area without extent all count as no place.
    if (read != 8 || area.IsEmpty()) return {};
    place.isMaximized = isMaximized != 0;
    place.fillsScreen = fillsScreen != 0;
    return place;
}

void WindowPlace::Keep() const {
    Device::Get().settings.Set(PlaceSetting,
                               Format("{0} {1} {2} {3} {4} {5} {6} {7}", area.left, area.top, area.right, area.bottom,
                                      frameWidth, frameHeight, isMaximized ? 1 : 0, fillsScreen ? 1 : 0));
}

Area WindowPlace::On(const std::vector<Area>& screens) const {
    if (screens.empty()) return area;
    const auto seenOn = [this](const Area& screen) {
        const Area seen = area.And(screen);
        return seen.IsEmpty() ? 0 : int64_t{seen.Width()} * seen.Height();
    };
    // Where nothing is seen on any screen, the first one wins, as the first of equals.
    const Area& screen = *std::ranges::max_element(screens, {}, seenOn);
    // Shrunk before it is moved, so that clamp's bounds stay in order. 800 by 600 at -300, 500 on
    // a screen from 0, 30 to 1366, 768 lands at 0, 168.
    const int width = std::min(area.Width(), screen.Width()), height = std::min(area.Height(), screen.Height());
    const int left = std::clamp(area.left, screen.left, screen.right - width);
    const int top = std::clamp(area.top, screen.top, screen.bottom - height);
    return {left, top, left + width, top + height};
}

}  // namespace dawn
