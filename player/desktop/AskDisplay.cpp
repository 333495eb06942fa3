#include "player/desktop/AskDisplay.h"

#include <SDL2/SDL.h>
#include <SDL2/SDL_syswm.h>

// X11 takes these words from everybody who is compiled with this file.
#undef None
#undef Success
#undef Always
#undef Bool
#undef Above
#undef Status

namespace dawn {

#ifdef SDL_VIDEO_DRIVER_X11

namespace {

struct Place {
    int left, top, right, bottom;
};

// The windows that hang in one, the lowest first.
class Children {
public:
    Children(Display* display, Window parent) { XQueryTree(display, parent, &root, &above, &windows, &count); }
    ~Children() {
        if (windows) XFree(windows);
    }
    Children(const Children&) = delete;

    Window root = 0, above = 0;  // 0 for a window that is gone
    Window* windows = nullptr;
    unsigned count = 0;
};

bool Hides(Display* display, Window other, const Place& place) {
    constexpr int DepthWithAlpha = 32;  // one can look through it
    XWindowAttributes its;
    if (!XGetWindowAttributes(display, other, &its) || its.map_state != IsViewable || its.c_class != InputOutput)
        return false;
    return its.depth != DepthWithAlpha && its.x <= place.left && its.y <= place.top &&
           its.x + its.width >= place.right && its.y + its.height >= place.bottom;
}

}  // namespace

bool IsCovered(SDL_Window* window) {
    SDL_SysWMinfo info;
    SDL_VERSION(&info.version);
    if (!SDL_GetWindowWMInfo(window, &info) || info.subsystem != SDL_SYSWM_X11) return false;
    Display* display = info.info.x11.display;
    // Other windows may go while they are asked for, which would end the program.
    const XErrorHandler before = XSetErrorHandler([](Display*, XErrorEvent*) { return 0; });
    Window frame = info.info.x11.window, root = 0;
    XWindowAttributes own{};
    int left = 0, top = 0;
    bool isCovered = false;
    if (XGetWindowAttributes(display, frame, &own) &&
        XTranslateCoordinates(display, frame, own.root, 0, 0, &left, &top, &root)) {
        // Window managers put each window into one of their own.
        for (Window above = frame; above != 0 && above != own.root; above = Children(display, above).above)
            frame = above;
        const Children all(display, own.root);
        const Place place{left, top, left + own.width, top + own.height};
        for (unsigned i = all.count; i-- > 0 && all.windows[i] != frame && !isCovered;)
            isCovered = Hides(display, all.windows[i], place);
    }
    XSetErrorHandler(before);
    return isCovered;
}

std::optional<double> MomentOfPress(const SDL_Event& event) {
    if (event.type != SDL_SYSWMEVENT || event.syswm.msg->subsystem != SDL_SYSWM_X11) return {};
    const XEvent& told = event.syswm.msg->msg.x11.event;
    if (told.type != ButtonPress && told.type != ButtonRelease) return {};
    return static_cast<double>(told.xbutton.time) / 1000;
}

#else

bool IsCovered(SDL_Window*) { return false; }
std::optional<double> MomentOfPress(const SDL_Event&) { return {}; }

#endif

}  // namespace dawn
