#pragma once

#include <optional>
#include <string>

#include "player/paint/Bitmap.h"

struct SDL_Window;

namespace dawn {

// The window on the desktop. What the player does there reaches the game as pointer, keys, focus and size.
class Window {
public:
    // As large as the display allows, unless a size is given.
    explicit Window(const std::string& title, std::optional<Vector2> size = {});
    ~Window();
    Window(const Window&) = delete;

    // Whether this machine has anything to open a window on.
    static bool IsPossible();

    void ReportEvents();
    void ComeToTheFront();
    bool IsClosed() const { return isClosed; }
    bool IsHidden() const { return isHidden; }
    // What has changed since the last one; all of it when the window needs that.
    void Show(const Bitmap& picture, const std::vector<Area>& changed);

private:
    void ReportSize();
    Vector2 ToPixel(int x, int y) const;

    SDL_Window* window = nullptr;
    bool isClosed = false, isHidden = false;
    bool needsAll = true;
};

}  // namespace dawn
