/*
 * Puts together what the window shows: main cameras are drawn into a picture of the world, which
 * is laid under the widgets of the screen. Draw first fills the brushes, then has `pictures`
 * finish what they asked for, and only then makes pixels, the world's before the screen's. When
 * too little is ready in time, the last screen is given again and the next call goes on. For a
 * window that shows the world behind it, a copy out of focus is kept and renewed now and then. The
 * frame number tells what belongs to this picture and what to the last.
 */
#include "player/paint/ScreenPainter.h"

#include <algorithm>
#include <ranges>

#include "engine/base/Spent.h"
#include "engine/camera/Camera.h"
#include "engine/canvas/Canvas.h"
#include "engine/frame/Application.h"
#include "player/paint/CanvasPainter.h"
#include "player/paint/Surfaces.h"

namespace dawn {

static constexpr std::chrono::milliseconds Patience{250};
// A world that has just come is drawn beside the game: what a window shows of it is taken again so long after
// that, and for as long as something is missing.
static constexpr std::chrono::milliseconds Again{700}, AgainLater{2500}, AgainWhileIncomplete{1000};
static constexpr auto Never = std::chrono::steady_clock::time_point::max();
static constexpr std::chrono::milliseconds MostBefore{6};  // a picture, in its frame
static constexpr float Cut = 100;                          // metres that no camera slides within a frame

ScreenPainter::ScreenPainter() {
    Camera::SetPhotographer([this](Camera& camera, const std::string& name) {
        if (!camera.isOutOfFocus) return Fill(targets[name], camera, camera.PictureSize(), true);
        // Only needed until it has been softened; just the soft picture is kept under the name.
        Target sharp;
        Fill(sharp, camera, camera.PictureSize(), true);
        targets[name].picture = Softened(sharp.picture);
    });
}

// The photographer holds `this`, so it must go when the painter does.
ScreenPainter::~ScreenPainter() { Camera::SetPhotographer(nullptr); }

WorldPainter& ScreenPainter::PainterOf(const Camera& camera) {
    World& its = worlds[&camera];
    // Worlds are found by the address of their camera, which a new camera may get after an old one
    // is gone. The handle is empty by then, so the new one gets a painter of its own.
    if (!its.camera) its = {&camera, std::make_unique<WorldPainter>(pictures)};
    its.lastUse = frame;
    return *its.painter;
}

void ScreenPainter::Fill(Target& target, const Camera& camera, Vector2 size, bool isSharp) {
    const Spent here("a camera's own picture");
    const int width = RoundToInt(size.x), height = RoundToInt(size.y);
    if (target.picture.width != width || target.picture.height != height) target.picture = Bitmap(width, height);
    target.brush.Begin();
    PainterOf(camera).Draw(camera, target.brush, isSharp);
    target.brush.Finish();
}

bool ScreenPainter::HasJumped(const std::vector<Handle<Camera>>& cameras) {
    const auto main = std::ranges::find_if(cameras, [](const auto& camera) { return camera->target.empty(); });
    // `lastPlace` stays as it was, so the next main camera is measured against the last one.
    if (main == cameras.end()) return false;
    const Vector3 place = (*main)->Owner().Position();
    return Distance(std::exchange(lastPlace, place), place) > Cut;
}

void ScreenPainter::DrawWorld(const std::vector<Handle<Camera>>& cameras, int width, int height, bool isSharp,
                              bool roughly) {
    if (world.picture.width != width || world.picture.height != height) world.picture = Bitmap(width, height);
    world.brush.Begin();
    world.brush.Fill(world.brush.Clip(), Color::Hex(0x14110F));
    for (const auto& camera : cameras) {
        // `lastOnes` may hold cameras that have gone since.
        if (!camera || !camera->target.empty()) continue;
        WorldPainter& painter = PainterOf(*camera);
        painter.onlyGround = isComing && wasDark && !isSharp;
        painter.isRough = roughly;
        painter.Draw(*camera, world.brush, isSharp);
    }
}

void ScreenPainter::FinishWorld(bool roughly) {
    const Spent here("pixels of the world");
    world.brush.Finish(roughly);
    world.drawn = frame;
}

static bool IsMain(const Handle<const Camera>& camera) { return camera && camera->target.empty(); }

// Cameras come and go with their scenes. A main one that is only turned off shows the same again later: when a window
// closes, or when the player comes back from a fight.
void ScreenPainter::ForgetWorlds() {
    std::erase_if(worlds, [this](const auto& entry) {
        const World& one = entry.second;
        return !one.camera || (!IsMain(one.camera) && one.lastUse < frame - 1000);
    });
    const auto wasSeen = [this](const World& one) { return IsMain(one.camera) && one.lastUse > frame - 60; };
    // If no main world was seen in the last 60 frames, as while a window hides it, all are kept
    // for the way back. Only one that is in use puts the others aside.
    if (std::ranges::none_of(worlds | std::views::values, wasSeen)) return;
    for (World& one : worlds | std::views::values) {
        if (IsMain(one.camera) && !wasSeen(one)) one.painter->PutAside();
    }
}

// From the last picture, and nothing has turned its camera off, unless it was drawn for a window.
bool ScreenPainter::IsWorldThere(int width, int height) const {
    // Draw has already counted `frame` up, so the last picture has the number before it.
    return world.drawn == frame - 1 && world.picture.width == width && world.picture.height == height &&
           (renewed == frame - 1 || std::ranges::any_of(Camera::All(), IsMain));
}

// It stays as it is for as long as the window is there, which may have turned the camera off. True when that has drawn
// the world as this picture shows it. What is only renewed may wait: it takes two pictures.
bool ScreenPainter::KeepWorldBehind(int width, int height, bool isHidden, bool isSharp, bool mayWait) {
    const Spent here("the world behind a window");
    const bool isThere = !isSharp && IsWorldThere(width, height);
    if (!isThere && std::ranges::none_of(lastOnes, IsMain)) return false;
    if (!isThere) {
        const bool roughly = isHidden && !isSharp;
        DrawWorld(lastOnes, width, height, isSharp, roughly);
        pictures.Finish();
        FinishWorld(roughly);
        // The softening comes with the next picture: `renewed` makes Draw call this again, and
        // IsWorldThere then finds this world, so it isn't drawn twice.
        if (mayWait) {
            renewed = frame;
            return false;
        }
    }
    const Spent soften("out of focus");
    behind = OutOfFocus(world.picture);
    behindIn = {0, 0, width, height};
    return !isThere && std::ranges::any_of(Camera::All(), IsMain);
}

Bitmap ScreenPainter::Anew() {
    if (world.drawn != frame) return brush.Anew();
    // The world was laid into this screen, so it is drawn anew first and stands in for the kept
    // one while the brush draws. Then the kept one comes back.
    Bitmap kept = std::exchange(world.picture, world.brush.Anew());
    Bitmap whole = brush.Anew();
    world.picture = std::move(kept);
    return whole;
}

void ScreenPainter::TellChanges(std::function<void(const SceneObject*, const Area&)> whenChanged) {
    world.brush.whenChanged = brush.whenChanged = std::move(whenChanged);
}

float ScreenPainter::Darkness(std::chrono::steady_clock::time_point now, bool isSharp) {
    constexpr std::chrono::milliseconds Longest{2500};
    constexpr float Fade = 0.3f, Darkest = 0.5f;
    if (isSharp) isComing = wasDark = false;
    if (isComing && (!pictures.IsIncomplete() || now > cameAt + Longest)) {
        isComing = false;
        completeAt = now;
    }
    if (!wasDark) return 0;
    // Full until the pictures are complete; 0.15 s after that half is left, which gives a darkness
    // of 0.25.
    const float left = isComing ? 1 : 1 - std::chrono::duration<float>(now - completeAt).count() / Fade;
    wasDark = left > 0;
    return Darkest * std::max(0.0f, left);
}

static Area Window() {
    const Vector2 size = Application::Get().windowSize.Get();
    return {0, 0, std::max(1, RoundToInt(size.x)), std::max(1, RoundToInt(size.y))};
}

bool ScreenPainter::HasLastOne() const { return Window() == Area{0, 0, screen.width, screen.height}; }

const Bitmap& ScreenPainter::DrawInTime(std::chrono::steady_clock::time_point began) {
    // There is no second wait in a row, whether it was this or Draw that put the last one off: at
    // least every other call gets to Draw.
    const bool mayWait = !hasWaited && HasLastOne();
    hasWaited = mayWait && std::chrono::steady_clock::now() - began > MostBefore;
    if (hasWaited) {
        brush.Begin();
        return screen;
    }
    pictures.MayTakeTwo(mayWait);
    const Bitmap& drawn = Draw();
    pictures.MayTakeTwo(false);
    hasWaited = pictures.IsPutOff();
    return drawn;
}

const Bitmap& ScreenPainter::Draw(bool isSharp) {
    const Spent here("picture");
    ++frame;
    const bool isHidden = Screen::Get().HidesWorld();
    const std::vector<Handle<Camera>> cameras = Camera::All();
    if (std::ranges::any_of(cameras, IsMain)) lastOnes = cameras;
    const auto now = std::chrono::steady_clock::now();
    // Asked before the `||` below, which would skip it when the world was hidden, and `lastPlace`
    // would then stay behind the camera.
    const bool isElsewhere = HasJumped(cameras);
    if ((std::exchange(wasHidden, isHidden) || isElsewhere) && !isHidden) {
        coverStaysUntil = now + Patience;
        cameAt = now;
        againAt = now + Again;
        isComing = true;
        wasDark = false;
    }
    const int width = Window().right, height = Window().bottom;
    const bool hasLastOne = HasLastOne();
    if (isComing && pictures.IsIncomplete() && now >= cameAt + Patience) wasDark = true;
    // A picture can only be put off while there is an old one of the right size to show, and for
    // 250 ms after the world came.
    pictures.NextFrame(isSharp, hasLastOne && !isHidden && now < coverStaysUntil);
    if (!hasLastOne) {
        const Spent memory("memory of the screen");
        screen = Bitmap(width, height);
        world.picture = Bitmap(width, height);  // to touch it for the first time takes too long once the game is seen
        world.drawn = -1;                       // nothing is in it yet
    }

    if (frame % 60 == 0) ForgetWorlds();
    const bool wasBehind = std::exchange(isBehind, Screen::Get().ShowsWorldBehind());
    const bool isDue = now > againAt;
    // After an arrival the copy is due at 700 ms, then at 2500 ms, then no more. Only when
    // pictures are missing as it is taken does it become due again 1000 ms later.
    if (isDue) againAt = againAt < cameAt + AgainLater ? cameAt + AgainLater : Never;
    const bool isNew = !wasBehind || isElsewhere || behindIn != Area{0, 0, width, height};
    const bool isTaken = isBehind && (isNew || isDue || renewed == frame - 1);
    bool isDrawn = false;
    // A world that has just come gets a picture to itself: its pixels are made now, and the next
    // call finds them through IsWorldThere, passes this by and goes on to the widgets.
    if (!isHidden && pictures.CanBePutOff() && !IsWorldThere(width, height) && std::ranges::any_of(cameras, IsMain)) {
        // Lets the next picture take the window for a new one, so that the copy is taken then.
        if (isTaken) isBehind = false;  // until the world has been seen
        DrawWorld(cameras, width, height, isSharp);
        isDrawn = true;
        if (!pictures.IsPutOff()) {
            pictures.Finish();
            FinishWorld();
            if (isTaken || pictures.IsLate()) {
                // What lies over it comes with the next picture: all at once takes too long.
                pictures.PutOff();
                brush.Begin();
                return screen;
            }
        }
    } else if (isTaken) {
        // Only a renewal while the world is hidden may take two pictures; a new window needs its
        // background at once.
        isDrawn = KeepWorldBehind(width, height, isHidden, isSharp, isHidden && !isNew && !isSharp);
        if (pictures.IsIncomplete()) againAt = std::min(againAt, now + AgainWhileIncomplete);
    }
    brush.Begin();
    if (isHidden) {
        brush.Fill(brush.Clip(), Color::Hex(0x14110F));
    } else {
        if (!isDrawn) DrawWorld(cameras, width, height, isSharp);
        brush.Lay(world.brush);
        if (const float dark = Darkness(now, isSharp); dark > 0)
            brush.Fill(brush.Clip(), Color::Hex(0x33241A).WithAlpha(dark));
    }

    CanvasPainter painter(pictures, brush, Screen::Get().PixelsPerUnit(), [&](const std::string& name, int, int) {
        if (name == "City") return &behind;
        Target& target = targets[name];
        for (const auto& camera : cameras) {
            // Several widgets may show the same target, but it is drawn for the first of them
            // only. If no camera has that name, the last picture stays.
            if (camera->target != name || target.drawn == frame) continue;
            target.drawn = frame;
            Fill(target, *camera, camera->targetSize, isSharp);
        }
        return &target.picture;
    });
    {
        const Spent widgets("widgets");
        pictures.GiveAtLeast(std::chrono::milliseconds(2));
        Screen::Get().Draw(painter);
    }
    pictures.FinishInTime();
    if (pictures.IsPutOff()) {
        // No pixel of this frame has been put into `screen`, so it can be shown again whole.
        brush.Begin();
        return screen;
    }
    // Comes after the pictures are finished and before the screen's own pixels, which take in the
    // world's. It is left out if the world was already finished above.
    if (!isHidden && world.drawn != frame) FinishWorld();
    const Spent pixels("pixels of the screen");
    brush.Finish();
    // The first complete picture ends the time in which the old one may stay.
    coverStaysUntil = {};
    return screen;
}

}  // namespace dawn
