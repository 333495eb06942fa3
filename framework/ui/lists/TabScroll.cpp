/*
 * Moves a scrolling view from tab to tab, or from page to page of a list, and keeps buttons,
 * arrows and points in step. FocusTab glides and SetTab jumps; both go through Arrive and note in
 * rest where the view came to stand. Once it has left that place, Update asks MostVisible which
 * tab is seen. current is the tab that steps count from, visible the one marked as chosen, and
 * with snaps the two may differ during a drag. Positions are lengths from the beginning of the
 * content.
 */
#include "framework/ui/lists/TabScroll.h"

#include <algorithm>
#include <cmath>

#include "engine/base/Fields.h"
#include "engine/base/Types.h"
#include "engine/canvas/Canvas.h"
#include "engine/canvas/Widgets.h"
#include "engine/motion/Tween.h"
#include "engine/scene/RectTransform.h"
#include "framework/ui/lists/PanelsLayout.h"

namespace dawn {

// length is the part inside the window. In a window from 100 to 500, a section from 150 to 300 is
// fully visible with 150, and one from 50 to 200 partly with 100. One from 0 to 600 reaches over
// both ends and counts as fully visible with 400.
VisibilityInfo VisibilityInfo::Of(float start, float end, float windowStart, float windowEnd) {
    const bool startsInside = start > windowStart && start < windowEnd;
    const bool endsInside = end > windowStart && end < windowEnd;
    if (start >= windowStart && endsInside) return {true, end - start};
    if (startsInside) return {false, windowEnd - start};
    if (endsInside) return {false, end - windowStart};
    if (start < windowStart && end > windowEnd) return {true, windowEnd - windowStart};
    return {};
}

void TabScroll::OnWake() {
    scroll = Owner().Get<ScrollView>();
    if (tabs.empty() && !pages && scroll && scroll->content) SetTabs(scroll->content->Children());
    if (buttons) {
        buttons->OnRadioButtonSelected().Subscribe(UntilDestroyed(), [this](int index) { FocusTab(index); });
    }
    auto follow = [this](const Handle<Button>& arrow, int step) {
        if (!arrow) return;
        // Adding Count keeps the sum from going below 0: with 5 tabs, back from 0 gives 4. Without
        // tabs, max keeps % from dividing by 0, and FocusTab turns the index down.
        arrow->Clicks().Subscribe(UntilDestroyed(),
                                  [this, step] { FocusTab((current + step + Count()) % std::max(1, Count())); });
    };
    follow(forwardArrow, 1);
    follow(backArrow, -1);
}

void TabScroll::SetTabs(std::vector<Handle<SceneObject>> all) {
    tabs = std::move(all);
    current = std::clamp(current.Get(), 0, std::max(0, Count() - 1));
    visible = current;
    // The old place means nothing among new tabs, so the next Update looks again.
    rest.reset();
    if (navigationPanel) {
        navigationPanel->SetActive(Count() > 1);
        // Each point keeps the index of its tab, so they are made anew together with the tabs.
        for (const Handle<SceneObject>& point : navigationPanel->Children()) Destroy(point);
        for (int i = 0; i < Count(); ++i) {
            auto& point = Widgets::TextButton("point", *navigationPanel, "Knob");
            point.Owner().Get<LayoutGroup>()->SetPadding(0);
            point.Owner().Get<LayoutElement>()->least = {};
            Widgets::SetSize(point.Owner(), {32, 32});
            point.showsState = false;
            point.SetInteractable(arePointsSwitchable);
            point.Clicks().Subscribe(point.UntilDestroyed(), [this, i] { FocusTab(i); });
        }
    }
    ShowArrows();
}

// The list may be shown with others at any time.
void TabScroll::LookForPages() {
    if (!pages) return;
    std::vector<Handle<SceneObject>> there = pages->Children();
    std::erase_if(there, [](const auto& page) { return !page->IsActiveSelf(); });
    if (there != tabs) SetTabs(std::move(there));
    const float width = Owner().MakeRect().Size().x;
    // Each page is as wide as the view, also after that changes. Places are read in the same
    // frame, so layout can't wait.
    if (auto& group = *pages->Get<LayoutGroup>(); group.cell.x != width) {
        group.cell.x = width;
        Screen::Get().UpdateLayout();
    }
}

// ---- where things are ----

float TabScroll::Room() const {
    const Vector2 content = scroll->content->MakeRect().Size(), view = Owner().MakeRect().Size();
    // The farthest position that can be reached, 0 if everything fits.
    return std::max(0.0f, IsHorizontal() ? content.x - view.x : content.y - view.y);
}

float TabScroll::Position() const {
    const Vector2 share = scroll->NormalizedPosition();
    // Vertically the share runs from 1 at the top to 0 at the bottom. With room of 800, a y of
    // 0.75 is a position of 200.
    return (IsHorizontal() ? share.x : 1 - share.y) * Room();
}

void TabScroll::SetPosition(float position) {
    const float share = Room() > 0 ? position / Room() : 0;
    Vector2 all = scroll->NormalizedPosition();
    (IsHorizontal() ? all.x : all.y) = IsHorizontal() ? share : 1 - share;
    scroll->SetNormalizedPosition(all);
}

std::pair<float, float> TabScroll::EndsOf(int index) const {
    const Rect content = scroll->content->MakeRect().WorldRect();
    const Rect tab = tabs[static_cast<size_t>(index)]->MakeRect().WorldRect();
    if (IsHorizontal()) return {tab.x - content.x, tab.Right() - content.x};
    // The start is the upper edge: with the content's top at 1000, a tab from 700 to 900 gives 100
    // and 300.
    return {content.Top() - tab.Top(), content.Top() - tab.y};
}

float TabScroll::PlaceFor(int index) const {
    const auto [start, end] = EndsOf(index);
    const Vector2 view = Owner().MakeRect().Size();
    // In the center, a tab from 500 to 700 in a view of 400 gives (500 + 700 - 400) / 2 = 400,
    // with 100 left on either side.
    const float place = focusInCenter ? (start + end - (IsHorizontal() ? view.x : view.y)) / 2 : start - focusOffset;
    return std::clamp(place, 0.0f, Room());
}

// One that can be seen as a whole, on a long page the first and side by side the last, or else the one of which most
// can be seen.
int TabScroll::MostVisible() const {
    const Vector2 view = Owner().MakeRect().Size();
    const float start = Position(), end = start + (IsHorizontal() ? view.x : view.y);
    int best = -1;
    float most = 0;
    bool isWhole = false;
    for (int i = 0; i < Count(); ++i) {
        if (!IsThere(i)) continue;
        const auto [tabStart, tabEnd] = EndsOf(i);
        const VisibilityInfo info = VisibilityInfo::Of(tabStart, tabEnd, start, end);
        if (info.isFullyVisible && !IsHorizontal()) return i;
        // A whole one replaces what came before, and partial ones after it no longer count. In a
        // window from 0 to 400 with tabs of 150 side by side, the first two are whole and the
        // second is taken.
        if (info.isFullyVisible || (!isWhole && info.length > 0 && info.length >= most)) {
            most = info.length;
            isWhole = info.isFullyVisible;
            best = i;
        }
    }
    return best >= 0 ? best : current;
}

// ---- going there ----

void TabScroll::SetTab(int index) {
    // New pages must be laid out and found before index is checked, or it would be held against
    // the old ones.
    if (pages) Screen::Get().UpdateLayout();
    LookForPages();
    if (index < 0 || index >= Count()) return;
    RebuildLayout(Owner());
    // Ends a glide under way, which would go on setting the position.
    moving.Renew();
    SetPosition(PlaceFor(index));
    // Near the end of the content, the clamp in PlaceFor can leave another tab more visible. rest
    // makes Update keep the chosen one until the view has moved by at least 1.
    rest = Position();
    Arrive(index);
}

void TabScroll::Arrive(int index) {
    current = index;
    visible = index;
    ChooseButton(index);
    ShowArrows();
}

// Where the first section is empty, the second one begins the page.
void TabScroll::ChooseButton(int index) {
    if (buttons) buttons->SetActiveButton(index == 0 && !IsThere(0) ? 1 : index);
}

bool TabScroll::IsThere(int index) const {
    return tabs[static_cast<size_t>(index)] && tabs[static_cast<size_t>(index)]->IsActiveSelf();
}

void TabScroll::HideButtons() {
    const auto points = navigationPanel ? navigationPanel->Children() : std::vector<Handle<SceneObject>>();
    for (int i = 0; i < Count(); ++i) {
        const auto at = static_cast<size_t>(i);
        // Tabs may outnumber buttons or points, so the index is checked against both.
        if (buttons && at < buttons->radioButtons.size()) buttons->radioButtons[at]->Owner().SetActive(IsThere(i));
        if (at < points.size() && points[at]) points[at]->SetActive(IsThere(i));
    }
}

void TabScroll::FocusTab(int index) {
    if (index < 0 || index >= Count()) return;
    const float end = PlaceFor(index);
    const float way = std::abs(end - Position());
    // Comes before isMoving is set: ending an earlier glide runs its subscription, which clears
    // isMoving and enables the view.
    moving.Renew();
    isMoving = true;
    scroll->Stop();
    // While the tween sets the position, the view must not scroll by itself. The subscription
    // enables it again, whether the glide arrives or is replaced.
    scroll->SetEnabled(false);
    moving.Add(Subscription([this] {
        isMoving = false;
        if (scroll) scroll->SetEnabled(true);
    }));
    // The time follows the distance within limits. With a speed of 2000 and limits of 0.1 and 0.3,
    // a way of 400 takes 0.2, and one of 1000 takes 0.3 instead of 0.5.
    To([this] { return Position(); }, [this](float now) { SetPosition(now); }, end,
       std::clamp(way / scrollFocusSpeed, minScrollTime, maxScrollTime))
        .SetTime(TimeKind::Unscaled)
        .SetTarget(this)
        .OnComplete([this] {
            rest = Position();
            moving.Renew();
        })
        .Play(moving);
    // Doesn't wait for the glide, so a second click on an arrow already counts from the new tab.
    Arrive(index);
}

void TabScroll::Update() {
    // Comes first, so that buttons and points are matched with the tabs of this frame.
    LookForPages();
    HideButtons();
    if (isMoving || !scroll || tabs.empty()) return;
    if (rest && std::abs(Position() - *rest) < 1) return;
    rest.reset();
    const int seen = MostVisible();
    if (seen == visible) return;
    visible = seen;
    // With snaps, current stays the tab last gone to, which OnDragEnd needs to tell whether the
    // drag has reached another.
    if (!snaps) current = seen;
    ChooseButton(seen);
    ShowArrows();
}

void TabScroll::OnDragBegin(PointerEvent& event) {
    isDragged = true;
    dragStart = event.pressPosition;
}

void TabScroll::OnScroll(PointerEvent& event) {
    // Turns of the wheel are dropped during a glide, so they don't pile up.
    if (snaps && !isMoving && !tabs.empty()) FocusTab(Neighbour(current, event.scroll < 0 ? 1 : -1));
}

void TabScroll::OnDragEnd(PointerEvent& event) {
    if (!std::exchange(isDragged, false) || !snaps || tabs.empty()) return;
    int target = MostVisible();
    const Vector2 way = event.position - dragStart;
    // Dragging left, or up on a vertical page, makes along positive and leads to the next tab.
    const float along = IsHorizontal() ? -way.x : way.y, across = IsHorizontal() ? way.y : way.x;
    const bool isSwipe = std::abs(along) >= 0.07f * Screen::Get().PixelSize().x && std::abs(along) > std::abs(across);
    // A swipe turns the page even if current is still the most visible. On a screen 1920 pixels
    // wide it takes 134.4 pixels. If another tab already prevails, no further step is added.
    if (isSwipe && target == current) target = Neighbour(target, along > 0 ? 1 : -1);
    FocusTab(target);
}

int TabScroll::Neighbour(int index, int step) const {
    // Needs at least one tab, which OnScroll and OnDragEnd check: with none, % would divide by 0.
    if (isCyclical) return (index + step + Count()) % Count();
    return std::clamp(index + step, 0, Count() - 1);
}

void TabScroll::ShowPoints() {
    if (!navigationPanel) return;
    int index = 0;
    for (const Handle<SceneObject>& point : navigationPanel->Children()) {
        // Points that are switched off are counted too, so index stays that of the tab.
        if (point) point->Get<Image>()->color = Color::White().WithAlpha(index++ == visible ? 1 : 0.35f);
    }
}

void TabScroll::ShowArrows() {
    ShowPoints();
    const bool hasMany = Count() > 1;
    if (forwardArrow) forwardArrow->Owner().SetActive(hasMany && (isCyclical || visible < Count() - 1));
    if (backArrow) backArrow->Owner().SetActive(hasMany && (isCyclical || visible > 0));
}

TabScroll& MakePages(PanelsLayoutBase& list, Handle<RadioButtonsGroup> buttons) {
    SceneObject& object = list.Owner();
    SceneObject& frame = Widgets::Box(object.Name() + " pages", *object.Parent());
    // Has to come before SetParent below, while the list still has its old place among its
    // siblings.
    frame.SetSiblingIndex(object.SiblingIndex());
    ScrollView& view = Widgets::Scroll("view", frame);
    view.horizontal = true;
    view.vertical = false;
    // Held at the left instead of stretched with the view, the content can become as wide as all
    // its pages.
    view.content->Rect()->anchorMax = {0, 1};
    view.content->Rect()->pivot = {0, 1};
    view.content->Get<SizeFitter>()->width = true;
    object.SetParent(view.content.Get(), false);
    LayoutGroup& group = object.GetOrAdd<LayoutGroup>();
    group.kind = LayoutKind::Grid;
    group.cell = {1, 0};  // until the width of the view is known
    group.columns = 0;
    group.spacing = {};
    group.stretches = false;

    const auto arrow = [](SceneObject& row, const char* name, const char* sign) {
        Button& button = Widgets::TextButton(name, row, "Tab");
        Widgets::SetSize(button.Owner(), {92, 76});
        button.Owner().Get<LayoutElement>()->least = {};
        button.SetText(sign);
        return &button;
    };
    return view.Owner().Add<TabScroll>([&](TabScroll& added) {
        // OnWake subscribes to buttons and arrows once, so they must be set by then.
        added.pages = &object;
        added.buttons = buttons;
        if (!buttons) {
            SceneObject& row = Widgets::Row("turning", frame);
            row.Get<LayoutGroup>()->spacing = {24, 24};
            added.backArrow = arrow(row, "backArrow", "‹");
            added.navigationPanel = &Widgets::Row("points", row);
            added.forwardArrow = arrow(row, "forwardArrow", "›");
        }
        added.arePointsSwitchable = added.snaps = true;
        added.minScrollTime = 0.1f;
        added.maxScrollTime = 0.3f;
    });
}

void TabScroll::Describe(Fields& fields) {
    // current, visible and rest are left out, as they are worked out while it runs.
    FIELDS(tabs, pages, navigationPanel, arePointsSwitchable, buttons, backArrow, forwardArrow, isCyclical, snaps,
           focusInCenter, focusOffset, scrollFocusSpeed, minScrollTime, maxScrollTime);
}

void RegisterLists(Types& types) { types.Add<TabScroll>(); }

}  // namespace dawn
