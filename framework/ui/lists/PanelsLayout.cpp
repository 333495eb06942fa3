/*
 * Shows a list as panels, one for each item, or in a long list inside a scrolling view just for
 * the lines near the window. OnShow chooses: without a view Cover makes them all, with one Follow
 * also runs in the layout step while the list shows. Follow measures the lines that have panels,
 * asks InView which ones the window reaches, has Cover move panels there and gives the room of the
 * other lines to group->before and group->after. The methods share the range from first up to end,
 * whose panels stand in order at the front of panels, with spares behind.
 */
#include "framework/ui/lists/PanelsLayout.h"

#include <algorithm>
#include <cmath>

#include "engine/canvas/Canvas.h"
#include "engine/canvas/Layout.h"
#include "engine/canvas/ScrollView.h"
#include "engine/frame/Frame.h"
#include "engine/scene/RectTransform.h"
#include "framework/ui/ScreenParts.h"

namespace dawn {

namespace {
constexpr size_t Few = 16;  // are all there at once
constexpr float Unknown = -1;
}  // namespace

void PanelsLayoutBase::OnShow(const ItemsToShow& shown) {
    items = shown;
    group = Owner().Get<LayoutGroup>();
    view = items.count > Few ? FindView() : nullptr;
    if (group && (!view || end == 0)) group->before = group->after = 0;
    if (!view) return Cover(0, items.count, true);
    // Lines measured for an earlier list keep their sizes as a guess until Measure sees their new
    // panels.
    sizes.resize((items.count + perLine - 1) / perLine, Unknown);
    const size_t count = std::clamp(end - first, Few, items.count);
    // Keeps the place in the list as far as the new count allows, and begins with a whole line.
    // With first 40, end 60, 4 to a line and now 50 items, count is 20 and from is 30, rounded
    // down to 28.
    const size_t from = std::min(first, items.count - count) / perLine * perLine;
    const CancellationToken thisTime(showing);
    Cover(from, from + count, true);
    // Filling panels in Cover can lead to this list being hidden or shown anew, which cancels the
    // token. A turn that is over must not subscribe.
    if (!thisTime.IsCancelled()) Frame::Get().On(FrameStep::Layout).Subscribe(showing, [this] { Follow(); });
}

void PanelsLayoutBase::OnHide() {
    for (auto panel = panels.rbegin(); panel != panels.rend(); ++panel) (*panel)->Hide();
}

void PanelsLayoutBase::Empty() {
    // Has to be read before Show, since OnShow sets before to 0 for an empty list.
    const float room = group ? Owner().Rect()->Size().y - group->top - group->bottom : 0;
    Show(ItemsToShow{});
    if (group && group->kind != LayoutKind::Row) group->before = room;
}

// Panels of things that are left out go on with others. Those that stay are only filled when all is new.
void PanelsLayoutBase::Cover(size_t from, size_t to, bool isNew) {
    std::vector<Handle<UIElementBase>> kept, free;
    for (size_t i = 0; i < panels.size(); ++i) {
        // Going from items 10 to 25 to items 14 to 29, the panels of 14 to 25 stay, and those of
        // 10 to 13 are free for 26 to 29. Spares lie beyond end and are free as well.
        const bool stays = first + i < end && first + i >= from && first + i < to;
        (stays ? kept : free).push_back(panels[i]);
    }
    const size_t keptFrom = kept.empty() ? to : std::max(first, from), keptTo = keptFrom + kept.size();
    panels.clear();
    auto take = [&] {
        if (free.empty()) {
            panels.emplace_back(&BuildPanel(Make(), Owner()));
        } else {
            panels.push_back(free.front());
            free.erase(free.begin());
            panels.back()->Owner().MoveToFront();
        }
    };
    for (size_t i = from; i < keptFrom; ++i) {
        take();
        // Each one takes the place of the first kept panel and pushes it back, so they end up
        // before it in the order of their items.
        if (!kept.empty()) panels.back()->Owner().SetSiblingIndex(kept[0]->Owner().SiblingIndex());
    }
    panels.insert(panels.end(), kept.begin(), kept.end());
    for (size_t i = keptTo; i < to; ++i) take();
    // A panel's Show may lead back into Cover and change panels, so the loop below works on a
    // copy, and first and end are set before it.
    const std::vector<Handle<UIElementBase>> shown = panels;
    panels.insert(panels.end(), free.begin(), free.end());
    first = from;
    end = to;
    if (group) group->absent = static_cast<int>(items.count - (end - first));

    const CancellationToken thisTime(showing);
    for (size_t i = from; i < to && !thisTime.IsCancelled(); ++i) {
        if (isNew || i < keptFrom || i >= keptTo) shown[i - from]->Show(items.at(i));
    }
    for (const auto& panel : free) {
        if (panel && panel->IsShowing() && !thisTime.IsCancelled()) panel->Hide(TransitionMode::Force);
    }
}

// ---- long lists ----

static bool IsAcross(const LayoutGroup& group) { return group.kind == LayoutKind::Row; }

// The nearest one that moves it along its lines.
ScrollView* PanelsLayoutBase::FindView() const {
    for (SceneObject* above = group ? Owner().Parent() : nullptr; above; above = above->Parent()) {
        auto* found = above->Get<ScrollView>();
        if (found && found->content && (IsAcross(*group) ? found->horizontal : found->vertical)) return found;
    }
    return nullptr;
}

float PanelsLayoutBase::SizeOf(size_t line) const { return sizes[line] == Unknown ? usual : sizes[line]; }

float PanelsLayoutBase::StartOf(size_t line) const {
    float start = 0;
    for (size_t i = 0; i < line; ++i) start += SizeOf(i);
    return start;
}

// Whether those that are there are larger or smaller than expected.
bool PanelsLayoutBase::Measure() {
    bool isNews = false;
    if (const size_t now = group->PerLine(); now != perLine) {
        perLine = now;
        // With another number to a line, each line holds other items, so no measured size fits any
        // more.
        sizes.clear();
        usual = 0;
    }
    sizes.resize((items.count + perLine - 1) / perLine, Unknown);
    float all = 0;
    const float gap = IsAcross(*group) ? group->spacing.x : group->spacing.y;
    for (size_t i = first; i < end; i += perLine) {
        float size = 0;
        for (size_t j = i; j < std::min(end, i + perLine); ++j) {
            const SceneObject& panel = panels[j - first]->Owner();
            const Vector2 whole = panel.IsActiveSelf() ? panel.Rect()->Size() : Vector2{};
            size = std::max(size, IsAcross(*group) ? whole.x : whole.y);
        }
        // A line whose panels are all switched off takes no room, and so no gap either.
        if (size > 0) size += gap;
        const size_t line = i / perLine;
        if (std::abs(SizeOf(line) - size) > 0.5f) isNews = true;
        all += sizes[line] = size;
    }
    // The average line, as a guess for those not measured yet: 16 panels in 4 lines of 110 give
    // 440 * 4 / 16 = 110.
    if (usual == 0) usual = all * static_cast<float>(perLine) / static_cast<float>(end - first);
    return isNews;
}

PanelsLayoutBase::Lines PanelsLayoutBase::InView() const {
    const SceneObject& window = view->Owner();
    const Rect seen = window.Rect()->LocalRect(), own = Owner().Rect()->LocalRect();
    const Vector3 low = Owner().ToLocal(window.ToWorld({seen.x, seen.y, 0}));
    const Vector3 high = Owner().ToLocal(window.ToWorld({seen.Right(), seen.Top(), 0}));
    // How far into the lines the window begins. As y grows upwards, a column is measured down from
    // its top.
    const float start = IsAcross(*group) ? low.x - own.x - group->left : own.Top() - group->top - high.y;
    const float length = IsAcross(*group) ? high.x - low.x : high.y - low.y;

    Lines lines{.from = first / perLine, .start = group->before};
    while (lines.from > 0 && lines.start > start) lines.start -= SizeOf(--lines.from);
    while (lines.from + 1 < sizes.size() && lines.start + SizeOf(lines.from) <= start)
        lines.start += SizeOf(lines.from++);
    lines.to = lines.from + 1;
    float reached = lines.start + SizeOf(lines.from);
    while (lines.to < sizes.size() && reached < start + length) reached += SizeOf(lines.to++);
    return lines;
}

void PanelsLayoutBase::Follow() {
    const CancellationToken thisTime(showing);
    // How large new ones are is only known once they are there.
    for (int tries = 0; tries < 8 && view && !thisTime.IsCancelled() && Owner().IsActive(); ++tries) {
        const bool isNews = Measure();
        const Lines seen = InView();
        // A last line that is only partly filled counts just at the end of the list, where no more
        // items follow.
        const size_t last = end == items.count ? sizes.size() : end / perLine;
        const bool areThere = first % perLine == 0 && seen.from >= first / perLine && seen.to <= last;
        if (areThere && !isNews) return;
        if (!areThere) {
            const size_t from = seen.from > 0 ? seen.from - 1 : 0, to = std::min(seen.to + 1, sizes.size());
            Cover(from * perLine, std::min(to * perLine, items.count), false);
            if (thisTime.IsCancelled()) return;
        }
        const Vector2 position = view->NormalizedPosition();
        const bool isAtEnd = std::abs(IsAcross(*group) ? 1 - position.x : position.y) < 0.0005f;
        // Both stand in for lines without panels. If a line further up turns out to be 140 instead
        // of 100, the first one seen goes from 1000 to 1040, and Move shifts the content by 40 to
        // make up for it.
        group->before = StartOf(first / perLine);
        group->after = StartOf(sizes.size()) - StartOf((end + perLine - 1) / perLine);
        Screen::Get().UpdateLayout();
        // What the player looks at stays where it is.
        if (isAtEnd) view->SetNormalizedPosition(IsAcross(*group) ? Vector2{1, position.y} : Vector2{position.x, 0});
        else Move(StartOf(seen.from) - seen.start);
    }
}

void PanelsLayoutBase::Move(float way) {
    Vector2& place = view->content->Rect()->anchoredPosition;
    if (IsAcross(*group)) place.x -= way;
    else place.y += way;
}

UIElementBase* PanelsLayoutBase::Reveal(size_t index) {
    if (index >= items.count) return nullptr;
    Screen::Get().UpdateLayout();
    if (view) {
        Follow();
        // Goes by sizes that may be guesses; the second Follow makes the panels there and corrects
        // the place.
        if (index < first || index >= end) Move(StartOf(index / perLine) - InView().start);
        Follow();
    }
    UIElementBase* panel = index >= first && index < end ? panels[index - first].Get() : nullptr;
    // Searched for anew, because view is null for short lists, which may lie in a ScrollView too.
    auto* around = Owner().GetAbove<ScrollView>();
    if (panel && around) around->Reveal(panel->Owner());
    return panel;
}

}  // namespace dawn
