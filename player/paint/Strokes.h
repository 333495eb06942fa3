#pragma once

#include <array>
#include <functional>
#include <vector>

#include "player/paint/Bitmap.h"

namespace dawn {

class SceneObject;

// What shall be drawn, in this order: see Brush. The pictures given must stay until then.
//
// Whoever keeps it from one picture to the next draws only what has changed: strokes that were there before, in the
// same order, leave their part of the target as it is, or are moved along with it when all of it moves, as when the
// player scrolls. The result is the same to the byte. Only what changes in each picture costs time, whatever it is.
class Strokes {
public:
    explicit Strokes(Bitmap& target) : target(target) { Begin(); }

    // Begins a new picture. What was not finished is forgotten, and the target stays as it is.
    void Begin();
    const Area& Clip() const { return clip; }
    void SetClip(const Area& area) { clip = area.And({0, 0, target.width, target.height}); }

    // Lays down all that another one has drawn by then. It must fill its target.
    void Lay(const Strokes& below);
    // Draws a picture that fills the target, and hides all that was drawn before.
    void Cover(const Bitmap& picture, Color tint);
    void Fill(const Area& area, Color color);
    void Draw(const Bitmap& picture, int x, int y, Color tint = Color::White(), int more = 0);
    void Draw(const Bitmap& picture, Vector2 corner, Vector2 right, Vector2 down, Color tint = Color::White(),
              int more = 0);
    void DrawGrown(const Bitmap& picture, int times, int x, int y);
    void Saturate(float saturation);
    void Shine(const Bitmap& picture, int x, int y, float strength);
    void Shine(const Bitmap& picture, Vector2 corner, Vector2 right, Vector2 down, float strength);
    void Triangle(const Brush::Point& a, const Brush::Point& b, const Brush::Point& c, const Bitmap* picture = nullptr);

    // Draws all of it, much of it on all processors. Roughly: one row stands for several, to be shown out of focus.
    void Finish(bool roughly = false);
    // Where the target now looks different: rectangles that don't overlap.
    const std::vector<Area>& Changed() const { return changed; }
    // Gives the same picture, all of it drawn again.
    Bitmap Anew() const;

    // To find out why a picture costs much: told of all that differs from the last one, and for which object it is
    // drawn.
    std::function<void(const SceneObject* drawn, const Area&)> whenChanged;
    const SceneObject* drawnNow = nullptr;

private:
    enum class Kind : uint8_t { Layer, Cover, Fill, Draw, Grow, Stretch, Saturate, Shine, StretchedShine, Triangle };
    struct Stroke {
        Kind kind;
        int more = 0;  // for a triangle, which one; how many times as large
        Area area;     // nothing outside it changes
        const Bitmap* picture = nullptr;
        int x = 0, y = 0;
        Vector2 corner, right, down;
        Color tint;
        const SceneObject* drawnFor = nullptr;
    };
    // What remains of a stroke when it is drawn.
    struct Trace {
        uint64_t key;  // of all that it was but x, y and area
        int x, y;
        Area area;
        bool isEven;  // the same wherever the area is
        bool operator==(const Trace&) const = default;
    };
    struct Move {
        int x = 0, y = 0;
        bool operator==(const Move&) const = default;
    };

    void Add(Stroke stroke);
    void AddStretched(Kind kind, const Bitmap& picture, Vector2 corner, Vector2 right, Vector2 down, Color tint,
                      int more);
    Trace TraceOf(const Stroke& stroke) const;
    class Last;
    Move MoveTo(const std::vector<Trace>& now, const Last& last) const;
    void Shift(Move move);
    std::vector<Area> ChangedBelow();
    std::vector<Area> Follow();
    void Paint(const std::vector<Area>& parts, Bitmap& to, bool roughly = false) const;
    void Put(const Stroke& stroke, Brush& brush) const;

    Bitmap& target;
    Area clip;
    std::vector<Stroke, InPictureMemory<Stroke>> strokes;
    std::vector<std::array<Brush::Point, 3>> triangles;

    std::vector<Trace> drawn, now;  // of the last picture and of this one
    uint64_t drawnId = 0;           // that of the target since
    uint64_t idBefore = 0;          // that which it had then
    const Strokes* below = nullptr;
    uint64_t belowId = 0;  // what was seen of it last
    std::vector<Area> changed;
};

}  // namespace dawn
