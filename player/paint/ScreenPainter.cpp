#include "player/paint/ScreenPainter.h"

#include <algorithm>

#include "engine/camera/Camera.h"
#include "engine/canvas/Canvas.h"
#include "engine/frame/Application.h"
#include "player/paint/CanvasPainter.h"

namespace dawn {

ScreenPainter::ScreenPainter() {
    Camera::SetPhotographer([this](Camera& camera, const std::string& name) {
        Target& target = targets[name];
        target.picture = Bitmap(RoundToInt(camera.PictureSize().x), RoundToInt(camera.PictureSize().y));
        PainterOf(camera).Draw(camera, target.picture, true);
    });
}

ScreenPainter::~ScreenPainter() { Camera::SetPhotographer(nullptr); }

WorldPainter& ScreenPainter::PainterOf(const Camera& camera) {
    auto& painter = worlds[&camera];
    if (!painter) painter = std::make_unique<WorldPainter>(pictures);
    return *painter;
}

const Bitmap& ScreenPainter::Draw(bool isSharp) {
    ++frame;
    pictures.NextFrame(isSharp);
    const Vector2 size = Application::Get().windowSize.Get();
    const int width = std::max(1, RoundToInt(size.x)), height = std::max(1, RoundToInt(size.y));
    if (screen.width != width || screen.height != height) screen = Bitmap(width, height, 0xFF14110F);

    const std::vector<Handle<Camera>> cameras = Camera::All();
    if (frame % 1000 == 0) {  // cameras come and go with their scenes
        std::erase_if(worlds, [&](const auto& entry) {
            return std::ranges::none_of(cameras, [&](const auto& camera) { return camera == entry.first; });
        });
    }
    const bool isHidden = Screen::Get().HidesWorld();
    bool isCovered = isHidden;
    for (const auto& camera : cameras) {
        if (!camera->target.empty()) continue;
        // Behind the cover of the start its pictures are begun already.
        if (isHidden && (isSharp || !PainterOf(*camera).IsNew() || frame % 4 > 0)) continue;
        PainterOf(*camera).Draw(*camera, screen, isSharp);
        isCovered = true;
    }
    if (!isCovered) std::fill(screen.pixels.begin(), screen.pixels.end(), 0xFF14110F);

    CanvasPainter painter(pictures, screen, Screen::Get().PixelsPerUnit(), [&](const std::string& name, int, int) {
        Target& target = targets[name];
        for (const auto& camera : cameras) {
            if (camera->target != name || target.drawn == frame) continue;
            target.drawn = frame;
            const int wide = RoundToInt(camera->targetSize.x), tall = RoundToInt(camera->targetSize.y);
            if (target.picture.width != wide || target.picture.height != tall) target.picture = Bitmap(wide, tall);
            PainterOf(*camera).Draw(*camera, target.picture, isSharp);
        }
        return &target.picture;
    });
    Screen::Get().Draw(painter);
    painter.Finish();
    return screen;
}

}  // namespace dawn
