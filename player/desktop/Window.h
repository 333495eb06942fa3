#pragma once

#include <chrono>
#include <optional>
#include <string>

#include "player/desktop/WindowPlace.h"

struct SDL_Window;

namespace dawn {

// The window on the desktop. What the player does there reaches the game as pointer, keys, focus and size.
class Window {
public:
    // Opens the window as the player has left it; the first one is as large as the display allows. One of a given size
    // is nobody's, and leaves no trace. F11 and Alt+Enter let it fill the screen.
    explicit Window(const std::string& title, std::optional<Vector2> size = {});
    ~Window();
    Window(const Window&) = delete;

    // Whether this machine has anything to open a window on.
    static bool IsPossible();

    void ReportEvents();
    void ComeToTheFront();
    bool IsClosed() const { return isClosed; }
    // Whether it is neither minimised nor behind another window. Asked for each frame.
    bool IsSeen();
    // Shows what has changed since the last picture; all of it when the window needs that.
    void Show(const Bitmap& picture, const std::vector<Area>& changed);

private:
    void ReportSize();
    void NotePlace();
    void FillTheScreenOrNot();
    Vector2 ToPixel(int x, int y) const;

    SDL_Window* window = nullptr;
    bool isClosed = false, isCovered = false;
    bool needsAll = true;
    int heldKeys = 0;  // such as Ctrl, with the last key that was pressed or let go
    bool isKept;       // its place, for the next start
    WindowPlace place;
    std::chrono::steady_clock::time_point nextLook;  // for what covers it
};

}  // namespace dawn
