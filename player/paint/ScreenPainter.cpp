#include "player/paint/ScreenPainter.h"

#include <algorithm>

#include "engine/camera/Camera.h"
#include "engine/canvas/Canvas.h"
#include "engine/frame/Application.h"
#include "player/paint/CanvasPainter.h"
#include "player/paint/Surfaces.h"

namespace dawn {

static constexpr std::chrono::milliseconds Patience{250};
static constexpr float Cut = 100;  // metres that no camera slides within a frame

ScreenPainter::ScreenPainter() {
    Camera::SetPhotographer(
        [this](Camera& camera, const std::string& name) { Fill(targets[name], camera, camera.PictureSize(), true); });
}

ScreenPainter::~ScreenPainter() { Camera::SetPhotographer(nullptr); }

WorldPainter& ScreenPainter::PainterOf(const Camera& camera) {
    auto& painter = worlds[&camera];
    if (!painter) painter = std::make_unique<WorldPainter>(pictures);
    return *painter;
}

void ScreenPainter::Fill(Target& target, const Camera& camera, Vector2 size, bool isSharp) {
    target.picture = Bitmap(RoundToInt(size.x), RoundToInt(size.y));
    Strokes brush(target.picture);
    PainterOf(camera).Draw(camera, brush, isSharp);
    brush.Finish();
}

bool ScreenPainter::HasJumped(const std::vector<Handle<Camera>>& cameras) {
    const auto main = std::ranges::find_if(cameras, [](const auto& camera) { return camera->target.empty(); });
    if (main == cameras.end()) return false;
    const Vector3 place = (*main)->Owner().Position();
    return Distance(std::exchange(lastPlace, place), place) > Cut;
}

// It stays as it is for as long as the window is there.
void ScreenPainter::KeepWorldBehind(Strokes& brush) {
    pictures.Finish();
    brush.Finish();
    const Bitmap soft = OutOfFocus(next);
    behind.picture = Bitmap(next.width, next.height);
    Strokes stretched(behind.picture);
    stretched.Draw(soft, {}, {static_cast<float>(next.width), 0}, {0, static_cast<float>(next.height)});
    stretched.Finish();
}

const Bitmap& ScreenPainter::Draw(bool isSharp) {
    ++frame;
    const std::vector<Handle<Camera>> running = Camera::All();
    if (!running.empty()) cameras = running;
    const bool isBehind = Screen::Get().ShowsWorldBehind();
    const bool isHidden = Screen::Get().HidesWorld();
    const auto now = std::chrono::steady_clock::now();
    const bool isElsewhere = HasJumped(running);
    if ((std::exchange(wasHidden, isHidden) || isElsewhere) && !isHidden) coverStaysUntil = now + Patience;
    const Vector2 size = Application::Get().windowSize.Get();
    const int width = std::max(1, RoundToInt(size.x)), height = std::max(1, RoundToInt(size.y));
    const bool hasLastOne = screen.width == width && screen.height == height;
    pictures.NextFrame(isSharp, hasLastOne && !isHidden && now < coverStaysUntil);
    if (next.width != width || next.height != height) next = Bitmap(width, height, 0xFF14110F);

    if (frame % 1000 == 0) {  // cameras come and go with their scenes
        std::erase_if(worlds, [&](const auto& entry) {
            return std::ranges::none_of(cameras, [&](const auto& camera) { return camera == entry.first; });
        });
    }
    Strokes brush(next);
    const bool isNewBehind = isBehind && (behind.drawn == 0 || isElsewhere || behind.picture.width != width ||
                                          behind.picture.height != height);
    behind.drawn = isBehind ? 1 : 0;
    bool isCovered = isHidden;
    for (const auto& camera : isNewBehind ? cameras : running) {
        if ((isHidden && !isNewBehind) || !camera || !camera->target.empty()) continue;
        PainterOf(*camera).Draw(*camera, brush, isSharp);
        isCovered = true;
    }
    if (!isCovered) std::fill(next.pixels.begin(), next.pixels.end(), 0xFF14110F);

    if (isNewBehind && isCovered) KeepWorldBehind(brush);

    CanvasPainter painter(pictures, brush, Screen::Get().PixelsPerUnit(), [&](const std::string& name, int, int) {
        if (name == "City") return &behind.picture;
        Target& target = targets[name];
        for (const auto& camera : running) {
            if (camera->target != name || target.drawn == frame) continue;
            target.drawn = frame;
            Fill(target, *camera, camera->targetSize, isSharp);
        }
        return &target.picture;
    });
    Screen::Get().Draw(painter);
    pictures.Finish();
    if (pictures.IsPutOff()) return screen;
    brush.Finish();
    coverStaysUntil = {};
    std::swap(screen, next);
    return screen;
}

}  // namespace dawn
