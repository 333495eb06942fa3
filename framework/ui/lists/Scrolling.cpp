/*
 * Finds where an item lies in a vertical ScrollView and scrolls to it, at once or over several
 * frames. World rectangles are compared, and PositionFor turns them into a normalized position, 1
 * at the top and 0 at the bottom. They must be up to date for that, so layout is rebuilt before a
 * target is worked out.
 */
#include "framework/ui/lists/Scrolling.h"

#include <algorithm>
#include <cmath>

#include "engine/canvas/Canvas.h"
#include "engine/frame/Frame.h"
#include "engine/scene/RectTransform.h"
#include "framework/ui/lists/PanelsLayout.h"

namespace dawn {

static Rect RectOf(const SceneObject& object) { return object.Rect()->WorldRect(); }

ElementScreenState IsElementUpper(const ScrollView& view, const SceneObject& item) {
    const Rect seen = RectOf(view.Owner()), place = RectOf(item);
    // y is the lower edge. In a view from 0 to 100, an item from 10 to 30 is Upper, one from -20
    // to 30 is Lower.
    if (place.y > seen.y) return ElementScreenState::Upper;
    return place.Top() < seen.Top() ? ElementScreenState::Lower : ElementScreenState::OnScreen;
}
bool IsElementVisible(const ScrollView& view, const SceneObject& item) {
    const Rect seen = RectOf(view.Owner()), place = RectOf(item);
    // One unit of slack at either end keeps rounding from hiding an item that fits.
    return place.y >= seen.y - 1 && place.Top() <= seen.Top() + 1;
}

static float PositionFor(const ScrollView& view, const SceneObject& item, float offset) {
    const Rect all = RectOf(*view.content);
    // With content of 1000, a view of 400 and an item 350 below the top, an offset of 50 gives 1 -
    // 300 / 600 = 0.5.
    const float hidden = all.height - RectOf(view.Owner()).height;
    return hidden <= 0 ? 1 : std::clamp(1 - (all.Top() - RectOf(item).Top() - offset) / hidden, 0.0f, 1.0f);
}

void ScrollItemToSpecificOffset(ScrollView& view, const SceneObject& item, float specificOffset) {
    RebuildLayout(view.Owner());
    view.SetNormalizedPosition({view.NormalizedPosition().x, PositionFor(view, item, specificOffset)});
}

void ScrollToNormalizedPosition(ScrollView& view, float normalizedPosition, float share) {
    constexpr float close = 0.01f;
    auto gliding = std::make_shared<Lifetime>();
    const auto hiddenIn = [](const ScrollView& scrolled) {
        return scrolled.content->Rect()->Size().y - scrolled.Owner().Rect()->Size().y;
    };
    auto last = std::make_shared<std::pair<float, float>>(view.NormalizedPosition().y, hiddenIn(view));
    // The callback holds a reference to the view, so it ends when the view is disabled.
    gliding->EndWith(view.WhileEnabled());
    Frame::Get().On(FrameStep::Update).Subscribe(*gliding, [=, &view] {
        const Vector2 now = view.NormalizedPosition();
        // Somebody has moved it. What the list or its window gains or loses meanwhile moves it, too.
        if (std::abs(now.y - last->first) > close && hiddenIn(view) == last->second) return gliding->End();
        const float way = normalizedPosition - now.y;
        const bool isThere = std::abs(way) <= close;
        // With a share of 0.1, going from 1 to 0 passes 0.9 and 0.81. The last 0.01 is one step,
        // as shares alone only come closer.
        view.SetNormalizedPosition({now.x, isThere ? normalizedPosition : now.y + way * share});
        *last = {view.NormalizedPosition().y, hiddenIn(view)};
        if (isThere) gliding->End();
    });
}

void ScrollToItem(ScrollView& view, const SceneObject& item, bool instantly) {
    RebuildLayout(view.Owner());
    if (IsElementVisible(view, item)) return;
    const float middle = (RectOf(view.Owner()).height - RectOf(item).height) / 2;
    if (instantly) ScrollItemToSpecificOffset(view, item, middle);
    else ScrollToNormalizedPosition(view, PositionFor(view, item, middle), 0.1f);
}

void ScrollToItem(PanelsLayoutBase& list, size_t index, bool instantly) {
    auto* view = list.Owner().GetAbove<ScrollView>();
    const Vector2 before = view ? view->NormalizedPosition() : Vector2{};
    const UIElementBase* panel = list.Reveal(index);
    if (!panel || !view) return;
    // Reveal has jumped there to get the panel made. Going back lets the glide begin where the
    // player was.
    view->SetNormalizedPosition(before);
    ScrollToItem(*view, panel->Owner(), instantly);
}

}  // namespace dawn
