#include "framework/ui/Scrolling.h"

#include <algorithm>
#include <cmath>

#include "engine/canvas/Canvas.h"
#include "engine/frame/Frame.h"
#include "engine/scene/RectTransform.h"

namespace dawn {

// Only up and down: that is how items are looked for.
void ScrollToItem(ScrollView& view, SceneObject& item, Vector2 from) {
    constexpr float share = 0.1f, close = 0.01f;  // of the way that is left, in each frame
    if (!view.content || !item.Rect()) return;
    view.SetNormalizedPosition(from);
    const Rect seen = view.Owner().MakeRect().WorldRect(), place = item.Rect()->WorldRect();
    const float hidden = view.content->MakeRect().WorldRect().height - seen.height;
    if (hidden <= 0 || (place.Top() <= seen.Top() + 1 && place.y >= seen.y - 1)) return;
    const float goal = std::clamp(from.y + (place.Center().y - seen.Center().y) / hidden, 0.0f, 1.0f);
    auto gliding = std::make_shared<Lifetime>();
    auto last = std::make_shared<float>(view.NormalizedPosition().y);
    gliding->EndWith(view.WhileEnabled());
    Frame::Get().On(FrameStep::Update).Subscribe(*gliding, [&view, gliding, last, goal] {
        const Vector2 now = view.NormalizedPosition();
        if (std::abs(now.y - *last) > close) return gliding->End();  // the player has moved it
        const bool isThere = std::abs(goal - now.y) <= close;
        view.SetNormalizedPosition({now.x, isThere ? goal : now.y + (goal - now.y) * share});
        *last = view.NormalizedPosition().y;
        if (isThere) gliding->End();
    });
}

}  // namespace dawn
