/*
 * Opens an SDL window, hands what happens in it to Input and Application, and copies the changed
 * parts of a picture to its surface. The constructor chooses a place from the settings or the
 * screens; NotePlace follows the window while it is open, and the destructor stores the result.
 * ReportSize sets the size in pixels that ToPixel needs, so it has to run before pointer positions
 * are converted. ReportEvents leaves notes for later calls: needsAll for the next Show, nextLook
 * for the next IsSeen.
 */
#include "player/desktop/Window.h"

#include <SDL2/SDL.h>

#include <algorithm>
#include <cstdlib>

#include "engine/base/Errors.h"
#include "engine/frame/Application.h"
#include "engine/input/Input.h"
#include "engine/system/Device.h"
#include "player/desktop/AskDisplay.h"

namespace dawn {

// Looks at the environment first, so that SDL isn't started on a machine that names no display.
// The driver has a name only after video is initialised, hence the order of the next two steps.
bool Window::IsPossible() {
    if (!std::getenv("DISPLAY") && !std::getenv("WAYLAND_DISPLAY")) return false;
    if (SDL_InitSubSystem(SDL_INIT_VIDEO) != 0) return false;
    // Without a display SDL opens windows that nobody can see.
    const std::string driver = SDL_GetCurrentVideoDriver();
    return driver != "dummy" && driver != "offscreen";
}

// Usable bounds leave out what the desktop keeps for itself, such as a taskbar. A display that
// can't be asked is left out, so places in this list need not match SDL's display numbers.
static std::vector<Area> RoomOnScreens() {
    std::vector<Area> screens;
    for (int i = 0; i < SDL_GetNumVideoDisplays(); ++i) {
        SDL_Rect room;
        if (SDL_GetDisplayUsableBounds(i, &room) == 0)
            screens.push_back({room.x, room.y, room.x + room.w, room.y + room.h});
    }
    return screens;
}

// What is left when a player takes a window that he has never placed out of its maximised state.
static Area MostOf(const Area& screen) {
    // An eighth goes on each side: a screen of 1920 by 1080 at 0, 0 gives 240, 135 to 1680, 945,
    // three quarters of it each way.
    const int aside = screen.Width() / 8, above = screen.Height() / 8;
    return {screen.left + aside, screen.top + above, screen.right - aside, screen.bottom - above};
}

Window::Window(const std::string& title, std::optional<Vector2> size) : isKept(!size) {
    SDL_InitSubSystem(SDL_INIT_VIDEO);
    // Pictures are drawn by the processor. To start what draws on the graphics card takes a third of a second.
    SDL_SetHint(SDL_HINT_FRAMEBUFFER_ACCELERATION, "0");
    // Stands as it is only in its position, and only for a window of a given size; otherwise all
    // four numbers are replaced below.
    SDL_Rect opened{SDL_WINDOWPOS_CENTERED, SDL_WINDOWPOS_CENTERED, 1920, 1080};
    uint32_t flags = SDL_WINDOW_RESIZABLE | SDL_WINDOW_ALLOW_HIGHDPI;
    if (size) {
        opened.w = RoundToInt(size->x);
        opened.h = RoundToInt(size->y);
    } else {
        const std::vector<Area> screens = RoomOnScreens();
        // Three places in rising order of preference: the defaults of WindowPlace when no screen
        // is known, most of the first screen, and then what was kept last time.
        if (!screens.empty()) place = {.area = MostOf(screens[0]), .isMaximized = true};
        place = WindowPlace::Last().value_or(place);
        place.area = place.On(screens);
        // SDL wants the size without the frame, while the area includes it. An area 802 wide with
        // a frameWidth of 2 opens 800 wide. Without this the window would grow by its frame at
        // each start.
        opened = {place.area.left, place.area.top, place.area.Width() - place.frameWidth,
                  place.area.Height() - place.frameHeight};
        if (place.isMaximized) flags |= SDL_WINDOW_MAXIMIZED;
        if (place.fillsScreen) flags |= SDL_WINDOW_FULLSCREEN_DESKTOP;
    }
    window = SDL_CreateWindow(title.c_str(), opened.x, opened.y, opened.w, opened.h, flags);
    if (!window) throw InvalidOperation(std::string("can't open a window: ") + SDL_GetError());
    SDL_SetWindowMinimumSize(window, 270, 480);
    // SDL sends SDL_TEXTINPUT only while text input is on, and ReportEvents takes letters from
    // nowhere else.
    SDL_StartTextInput();
    // These events are off by default. ReportEvents reads the moment of a press from them.
    SDL_EventState(SDL_SYSWMEVENT, SDL_ENABLE);
    Device::Get().copyToClipboard = [](const std::string& text) { SDL_SetClipboardText(text.c_str()); };
    // The first pointer event may come before any change of size, and ToPixel needs a size by
    // then.
    ReportSize();
}

// The place is read while the window still exists, then stored through Device, which therefore has
// to outlive a window whose place is kept.
Window::~Window() {
    NotePlace();
    if (isKept) place.Keep();
    SDL_DestroyWindow(window);
    SDL_QuitSubSystem(SDL_INIT_VIDEO);
}

void Window::ReportSize() {
    int width = 0, height = 0;
    // Pixels, not the window's own measure: on a dense display the two differ, and ToPixel
    // converts between them.
    SDL_GetWindowSizeInPixels(window, &width, &height);
    // A window without extent keeps the last size that was reported.
    if (width > 0 && height > 0) {
        Application::Get().windowSize = Vector2{static_cast<float>(width), static_cast<float>(height)};
    }
}

// Goes from the strongest state to the weakest and stops at the first that holds. So a maximised
// window keeps the normal area it had before, and one that fills the screen also keeps whether it
// was maximised.
void Window::NotePlace() {
    const uint32_t flags = SDL_GetWindowFlags(window);
    if (flags & SDL_WINDOW_MINIMIZED) return;  // it comes back as it was before that
    place.fillsScreen = flags & SDL_WINDOW_FULLSCREEN_DESKTOP;
    if (place.fillsScreen) return;
    place.isMaximized = flags & SDL_WINDOW_MAXIMIZED;
    if (place.isMaximized) return;
    int x = 0, y = 0, width = 0, height = 0, top = 0, left = 0, bottom = 0, right = 0;
    SDL_GetWindowPosition(window, &x, &y);
    SDL_GetWindowSize(window, &width, &height);
    SDL_GetWindowBordersSize(window, &top, &left, &bottom, &right);
    // SDL gives the inner part, so the borders are added. Inner 800 by 600 at 10, 35 with borders
    // of 1 and a top of 25 becomes 9, 10 to 811, 636, with a frame of 2 by 26.
    place.area = {x - left, y - top, x + width + right, y + height + bottom};
    place.frameWidth = left + right;
    place.frameHeight = top + bottom;
}

// From the window's own measure, whose origin is the upper left corner.
Vector2 Window::ToPixel(int x, int y) const {
    // The result counts upwards from the lower edge. In a window of 960 by 540 units with 1920 by
    // 1080 pixels, the point 100, 50 becomes 200, 980.
    int width = 1, height = 1;
    SDL_GetWindowSize(window, &width, &height);
    const Vector2 size = Application::Get().windowSize.Get();
    return {static_cast<float>(x) * size.x / static_cast<float>(width),
            size.y - static_cast<float>(y) * size.y / static_cast<float>(height)};
}

namespace {

// Whether keys are shortcuts while these are held. Ctrl and Alt together are how some keyboards write more letters.
bool AreShortcuts(int held) { return held & KMOD_GUI || (held & KMOD_CTRL && !(held & KMOD_ALT)); }

// Where a keyboard has no Latin letter, the key's place says which one is meant.
SDL_Keycode LatinLetterOf(const SDL_Keysym& pressed) {
    // The Russian letter on the place of A gives A, but a Latin A on the place of Q stays A.
    // Arrows and Insert keep their own code, which the switch in KeyOf relies on.
    const bool isLatin = pressed.sym >= SDLK_a && pressed.sym <= SDLK_z;
    const bool isLetter = pressed.scancode >= SDL_SCANCODE_A && pressed.scancode <= SDL_SCANCODE_Z;
    return isLatin || !isLetter ? pressed.sym : SDLK_a + (pressed.scancode - SDL_SCANCODE_A);
}

// Shortcuts come first and end there, so that Ctrl with an unlisted key is Other. Shift with an
// unlisted key goes on to the plain keys: Shift+Enter is Enter.
Key KeyOf(const SDL_Keysym& pressed) {
    const bool isSelecting = pressed.mod & KMOD_SHIFT;
    if (AreShortcuts(pressed.mod)) {
        switch (LatinLetterOf(pressed)) {
            case SDLK_c:
            case SDLK_INSERT: return Key::Copy;
            case SDLK_x: return Key::Cut;
            case SDLK_v: return Key::Paste;
            case SDLK_a: return Key::SelectAll;
            case SDLK_LEFT: return isSelecting ? Key::SelectWordLeft : Key::WordLeft;
            case SDLK_RIGHT: return isSelecting ? Key::SelectWordRight : Key::WordRight;
            case SDLK_BACKSPACE: return Key::WordBackspace;
            case SDLK_DELETE: return Key::WordDelete;
            default: return Key::Other;
        }
    }
    if (isSelecting) {
        switch (pressed.sym) {
            case SDLK_LEFT: return Key::SelectLeft;
            case SDLK_RIGHT: return Key::SelectRight;
            case SDLK_HOME: return Key::SelectHome;
            case SDLK_END: return Key::SelectEnd;
            case SDLK_INSERT: return Key::Paste;
            case SDLK_DELETE: return Key::Cut;
            default: break;
        }
    }
    switch (pressed.sym) {
        case SDLK_ESCAPE:
        case SDLK_AC_BACK: return Key::Escape;
        case SDLK_RETURN:
        case SDLK_KP_ENTER: return Key::Enter;
        case SDLK_SPACE: return Key::Space;
        case SDLK_TAB: return Key::Tab;
        case SDLK_BACKSPACE: return Key::Backspace;
        case SDLK_DELETE: return Key::Delete;
        case SDLK_LEFT: return Key::Left;
        case SDLK_RIGHT: return Key::Right;
        case SDLK_UP: return Key::Up;
        case SDLK_DOWN: return Key::Down;
        case SDLK_HOME: return Key::Home;
        case SDLK_END: return Key::End;
        default: return Key::Other;
    }
}

}  // namespace

void Window::ComeToTheFront() {
    if (SDL_GetWindowFlags(window) & SDL_WINDOW_MINIMIZED) SDL_RestoreWindow(window);
    SDL_RaiseWindow(window);
}

// SDL is asked for the present state, as the desktop can change it too.
void Window::FillTheScreenOrNot() {
    const bool isFilling = SDL_GetWindowFlags(window) & SDL_WINDOW_FULLSCREEN_DESKTOP;
    SDL_SetWindowFullscreen(window, isFilling ? 0 : SDL_WINDOW_FULLSCREEN_DESKTOP);
    // NotePlace leaves isMaximized alone while the screen is filled, so it still tells how the
    // window was before.
    if (isFilling && place.isMaximized) SDL_MaximizeWindow(window);
}

// Whether it is minimised is asked each time, but what covers it only every half second; in
// between the last answer counts.
bool Window::IsSeen() {
    constexpr std::chrono::milliseconds Pause{500};
    if (SDL_GetWindowFlags(window) & (SDL_WINDOW_MINIMIZED | SDL_WINDOW_HIDDEN)) return false;
    const auto now = std::chrono::steady_clock::now();
    if (now >= nextLook) {
        nextLook = now + Pause;
        isCovered = IsCovered(window);
        // Noted during the run, not just at the end: once the window is maximised, its normal area
        // can't be read from it any more.
        NotePlace();
    }
    return !isCovered;
}

void Window::ReportEvents() {
    Input& input = Input::Get();
    std::optional<double> moment;  // of the next press
    for (SDL_Event event; SDL_PollEvent(&event);) {
        switch (event.type) {
            case SDL_QUIT: isClosed = true; break;
            case SDL_MOUSEMOTION: input.PointerMove(ToPixel(event.motion.x, event.motion.y)); break;
            // The system's own event comes ahead of SDL's button event and is kept for it.
            case SDL_SYSWMEVENT: moment = MomentOfPress(event); break;
            case SDL_MOUSEBUTTONDOWN:
            case SDL_MOUSEBUTTONUP: {
                // Taken out even for a button that is then ignored, so that a later press can't
                // get an old time. Without one, SDL's milliseconds serve: 1500 becomes 1.5
                // seconds.
                const double when = std::exchange(moment, {}).value_or(event.button.timestamp / 1000.0);
                const Vector2 pixel = ToPixel(event.button.x, event.button.y);
                if (event.button.button != SDL_BUTTON_LEFT) break;
                if (event.type == SDL_MOUSEBUTTONDOWN) input.PointerDown(pixel, 0, when);
                else input.PointerUp(pixel, 0, when);
                break;
            }
            case SDL_MOUSEWHEEL: input.Wheel(event.wheel.preciseY); break;
            case SDL_KEYDOWN: {
                const SDL_Keysym& pressed = event.key.keysym;
                // Text events don't say which keys are held, so this is remembered for them.
                heldKeys = pressed.mod;
                // Handled ahead of KeyOf, so that the game doesn't see an Enter. Repeats are
                // swallowed, or a held key would switch back and forth.
                if (pressed.sym == SDLK_F11 || (pressed.sym == SDLK_RETURN && pressed.mod & KMOD_ALT)) {
                    if (event.key.repeat == 0) FillTheScreenOrNot();
                    break;
                }
                const Key key = KeyOf(pressed);
                input.KeyDown(key, event.key.repeat != 0);
                // The key is reported before the text it brings. SDL hands over the text, which
                // has to be freed here.
                if (key == Key::Paste) {
                    char* text = SDL_GetClipboardText();
                    input.Type(text);
                    SDL_free(text);
                }
                break;
            }
            case SDL_KEYUP: heldKeys = event.key.keysym.mod; break;
            case SDL_TEXTINPUT:
                // Some systems send a letter along with a shortcut, and Ctrl+A would then
                // overwrite what it has just selected.
                if (!AreShortcuts(heldKeys)) input.Type(event.text.text);
                break;
            case SDL_WINDOWEVENT:
                switch (event.window.event) {
                    case SDL_WINDOWEVENT_SIZE_CHANGED: ReportSize(); [[fallthrough]];
                    case SDL_WINDOWEVENT_EXPOSED:
                        // What the surface showed may be lost, and what covers the window may have
                        // changed, so IsSeen looks again at its next call.
                        needsAll = true;
                        nextLook = {};
                        break;
                    case SDL_WINDOWEVENT_FOCUS_GAINED: Application::Get().SetFocus(true); break;
                    case SDL_WINDOWEVENT_FOCUS_LOST: Application::Get().SetFocus(false); break;
                }
                break;
        }
    }
}

void Window::Show(const Bitmap& picture, const std::vector<Area>& changed) {
    // Fetched anew each time, as a change of size makes the old surface invalid. When there is
    // none, needsAll stays set for the next picture.
    SDL_Surface* screen = SDL_GetWindowSurface(window);
    if (!screen) return;
    std::vector<SDL_Rect> parts;
    for (const Area& area : changed) parts.push_back({area.left, area.top, area.Width(), area.Height()});
    if (std::exchange(needsAll, false)) parts = {{0, 0, picture.width, picture.height}};
    if (parts.empty()) return;
    // Wraps the pixels without copying them; they are only read, despite the cast. The format has
    // no opacity, so blitting replaces what was there.
    SDL_Surface* drawn =
        SDL_CreateRGBSurfaceWithFormatFrom(const_cast<uint32_t*>(picture.pixels.data()), picture.width, picture.height,
                                           32, picture.width * 4, SDL_PIXELFORMAT_XRGB8888);
    // The window may be smaller already than its picture. To show what lies beyond it would end the program.
    for (SDL_Rect& part : parts) {
        // SDL writes the clipped rectangle back into its last argument, so the source needs its
        // own copy. A part wholly outside becomes empty and is dropped below.
        const SDL_Rect from = part;
        SDL_BlitSurface(drawn, &from, screen, &part);
    }
    SDL_FreeSurface(drawn);
    std::erase_if(parts, [](const SDL_Rect& part) { return SDL_RectEmpty(&part); });
    SDL_UpdateWindowSurfaceRects(window, parts.data(), static_cast<int>(parts.size()));
}

}  // namespace dawn
