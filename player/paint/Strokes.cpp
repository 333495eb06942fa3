#include "player/paint/Strokes.h"

namespace dawn {

void Strokes::Finish() {
    constexpr int BandHeight = 64;
    Share(static_cast<size_t>((target.height + BandHeight - 1) / BandHeight), [this](size_t i) {
        const int top = static_cast<int>(i) * BandHeight;
        const Area band{0, top, target.width, top + BandHeight};
        Brush brush(target);
        for (const Stroke& stroke : strokes) {
            brush.SetClip(stroke.clip.And(band));
            if (brush.Clip().IsEmpty()) continue;
            if (stroke.picture) brush.Draw(*stroke.picture, stroke.x, stroke.y, stroke.tint, stroke.more);
            else stroke.draw(brush);
        }
    });
    strokes.clear();
}

}  // namespace dawn
