#pragma once

#include <chrono>
#include <functional>

#include "engine/host/Host.h"
#include "player/desktop/Sound.h"
#include "player/desktop/Window.h"
#include "player/paint/ScreenPainter.h"

namespace dawn {

// The game in its window: again and again what the player did, a frame, its picture and its sound.
class GameLoop {
public:
    GameLoop(Host& host, ScreenPainter& painter, Window& window) : host(host), painter(painter), window(window) {}

    // While the game loads, it waits for answers more than for its processor, so it looks for them more often than it
    // is seen.
    std::function<bool()> isLoading = [] { return false; };

    // One frame. Returns when it is time for the next.
    void Step();
    // Plays until the window is closed, or for so long.
    void Play(std::optional<double> seconds = {});

private:
    using Clock = std::chrono::steady_clock;

    Host& host;
    ScreenPainter& painter;
    Window& window;
    Sound sound;
    Clock::time_point last = Clock::now(), nextPicture = last;
};

}  // namespace dawn
