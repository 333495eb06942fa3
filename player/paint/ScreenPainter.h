#pragma once

#include <memory>
#include <string>
#include <unordered_map>

#include "player/paint/WorldPainter.h"

namespace dawn {

// Draws all that a player sees: the world through its cameras, then the interface.
//
//     SavePicture(painter.Draw(true), "city.png");
class ScreenPainter {
public:
    ScreenPainter();
    ~ScreenPainter();

    // In the size of the window. A sharp picture takes its time after the zoom has changed.
    const Bitmap& Draw(bool isSharp = false);

private:
    // What a camera fills, for widgets to show.
    struct Target {
        Bitmap picture;
        int64_t drawn = -1;
    };
    WorldPainter& PainterOf(const Camera& camera);

    Pictures pictures;
    std::unordered_map<const Camera*, std::unique_ptr<WorldPainter>> worlds;
    std::unordered_map<std::string, Target> targets;
    Bitmap screen;
    int64_t frame = 0;
};

}  // namespace dawn
