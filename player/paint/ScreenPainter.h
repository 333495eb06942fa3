#pragma once

#include <chrono>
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

    // Draws in the size of the window. A sharp picture takes its time after the zoom has changed.
    // What comes from behind a cover, or is far from the last picture's place, appears when its pictures are there:
    // until then the last one stays, for a quarter of a second at most. After that the bare ground lies in the dusk,
    // below an interface that can be used, until all that stands there can come at once.
    const Bitmap& Draw(bool isSharp = false);
    // The same for a frame that began then. When the game or what is new takes long in it, as when a large window
    // opens, the last picture stays for this frame, but never for two in a row.
    const Bitmap& DrawInTime(std::chrono::steady_clock::time_point began);
    bool ShowsTheLastOne() const { return pictures.IsPutOff(); }
    // Where the picture looks different than the one before.
    const std::vector<Area>& Changed() const { return brush.Changed(); }
    // Gives the last picture, drawn again as a whole.
    Bitmap Anew();
    // `whenChanged` is told of all that is drawn again, and for which object; for what lies on the screen it is none.
    void TellChanges(std::function<void(const SceneObject*, const Area&)> whenChanged);

private:
    // What a camera fills, for widgets to show.
    struct Target {
        Bitmap picture;
        Strokes brush{picture};
        int64_t drawn = -1;
    };
    WorldPainter& PainterOf(const Camera& camera);
    // Forgets the worlds that nobody sees now.
    void ForgetWorlds();
    // A world that is only shown out of focus is drawn roughly.
    void DrawWorld(const std::vector<Handle<Camera>>& cameras, int width, int height, bool isSharp,
                   bool roughly = false);
    void FinishWorld(bool roughly = false);
    bool IsWorldThere(int width, int height) const;
    bool KeepWorldBehind(int width, int height, bool isHidden, bool isSharp, bool mayWait);
    void Fill(Target& target, const Camera& camera, Vector2 size, bool isSharp);
    // How dark it is over a world that has just come: 0 to 1.
    float Darkness(std::chrono::steady_clock::time_point now, bool isSharp);
    bool HasLastOne() const;
    bool HasJumped(const std::vector<Handle<Camera>>& cameras);

    Pictures pictures;
    struct World {
        Handle<const Camera> camera;
        std::unique_ptr<WorldPainter> painter;
        int64_t lastUse = 0;
    };
    std::unordered_map<const Camera*, World> worlds;
    std::unordered_map<std::string, Target> targets;
    Target world;  // without the interface, which lies on it
    Bitmap screen;
    Strokes brush{screen};
    Bitmap behind;                         // the world out of focus, from when a window opened before it: smaller
    Area behindIn;                         // the screen that it was made for
    bool isBehind = false;                 // it is shown
    std::vector<Handle<Camera>> lastOnes;  // that have shown the world
    bool wasHidden = false;                // the world, behind a cover
    Vector3 lastPlace;                     // of the camera
    std::chrono::steady_clock::time_point coverStaysUntil, cameAt;  // when the world came
    std::chrono::steady_clock::time_point completeAt;               // when all of it was there, or nearly so
    bool isComing = false, wasDark = false;
    // When it is drawn again for the window that shows it.
    std::chrono::steady_clock::time_point againAt;
    int64_t renewed = -1;  // the picture with which it was drawn for that: the next one puts it out of focus
    int64_t frame = 0;
    bool hasWaited = false;  // for what took long
};

}  // namespace dawn
