#pragma once

#include <functional>
#include <vector>

#include "engine/workers/Workers.h"
#include "player/paint/Bitmap.h"

namespace dawn {

// What shall be drawn, in this order: see Brush. All processors then draw it together, each its own rows of the
// picture. The pictures given must stay until then.
class Strokes {
public:
    explicit Strokes(Bitmap& target) : target(target), clip{0, 0, target.width, target.height} {}

    const Area& Clip() const { return clip; }
    void SetClip(const Area& area) { clip = area; }

    void Fill(const Area& area, Color color) {
        Add([=](Brush& brush) { brush.Fill(area, color); });
    }
    void Draw(const Bitmap& picture, int x, int y, Color tint = Color::White(), int more = 0) {
        const Area room = clip.And({x, y, x + picture.width + more, y + picture.height});
        if (!room.IsEmpty()) strokes.push_back({room, &picture, x, y, more, tint, {}});
    }
    void Draw(const Bitmap& picture, Vector2 corner, Vector2 right, Vector2 down, Color tint = Color::White(),
              int more = 0) {
        Add([=, &picture](Brush& brush) { brush.Draw(picture, corner, right, down, tint, more); });
    }
    void Saturate(float saturation) {
        Add([=, area = clip](Brush& brush) { brush.Saturate(area, saturation); });
    }
    void Shine(const Bitmap& picture, int x, int y, float strength) {
        Add([=, &picture](Brush& brush) { brush.Shine(picture, x, y, strength); });
    }
    void Shine(const Bitmap& picture, Vector2 corner, Vector2 right, Vector2 down, float strength) {
        Add([=, &picture](Brush& brush) { brush.Shine(picture, corner, right, down, strength); });
    }
    void Triangle(const Brush::Point& a, const Brush::Point& b, const Brush::Point& c,
                  const Bitmap* picture = nullptr) {
        Add([=](Brush& brush) { brush.Triangle(a, b, c, picture); });
    }

    void Finish();

private:
    // Nearly all of them are pictures as they are: for those, nothing is allocated.
    struct Stroke {
        Area clip;
        const Bitmap* picture = nullptr;
        int x = 0, y = 0, more = 0;
        Color tint;
        std::function<void(Brush&)> draw;
    };
    void Add(std::function<void(Brush&)> draw) { strokes.push_back({clip, nullptr, 0, 0, 0, {}, std::move(draw)}); }

    Bitmap& target;
    Area clip;
    std::vector<Stroke, InPictureMemory<Stroke>> strokes;
};

}  // namespace dawn
