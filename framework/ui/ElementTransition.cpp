/*
 * Moves an element between its resting state, which is a default State, and one that a Transition
 * describes. Showing and hiding each choose a Transition, switch the taps and hand the end state
 * to Move, which either tweens or jumps there. Every step goes through Put, the only place that
 * changes `now`, so a motion that is interrupted goes on from where it stood.
 */
#include "framework/ui/ElementTransition.h"

#include <algorithm>

#include "engine/base/Fields.h"
#include "engine/canvas/Canvas.h"
#include "engine/canvas/Layout.h"
#include "engine/motion/Tween.h"
#include "engine/scene/RectTransform.h"

namespace dawn {

const Transition& ElementTransition::Choose(const std::vector<Transition>& special, TransitionMode mode) const {
    for (size_t i = special.size(); i-- > 0;) {
        if (Includes(special[i].mode, mode)) return special[i];
    }
    // Static, because a reference to it is returned.
    static const Transition AtOnce{.duration = 0};
    return Includes(this->mode, mode) ? *this : AtOnce;
}

void ElementTransition::OnElementShown(UIElementBase&, TransitionMode mode) {
    const Transition& way = Choose(coming, mode);
    TakeTaps(true);
    // Only what had gone completely starts from the away state. Shown again while still leaving,
    // it turns round where it is.
    if (std::exchange(isAway, false)) {
        // Put takes the present place for `home`, so the list has to have set it before.
        if (Moved().Parent() && Moved().Rect()) RebuildLayout(*Moved().Parent());
        Put(Away(way));
    }
    Move({}, way, mode, [] {});
}

void ElementTransition::OnElementHidden(UIElementBase&, TransitionMode mode) {
    const Transition& way = Choose(leaving, mode);
    TakeTaps(false);
    Move(Away(way), way, mode, [this] {
        isAway = true;
        if (!target) Owner().SetActive(false);
    });
}

void ElementTransition::TakeTaps(bool value) {
    auto& group = Moved().GetOrAdd<CanvasGroup>();
    group.blocksTaps = group.interactable = value;
}

// In a parent 1080 wide, `beside` [1, 0] adds 1080 to the offset's x. Where the parent has no
// rectangle it adds nothing.
ElementTransition::State ElementTransition::Away(const Transition& way) const {
    const SceneObject* above = Moved().Parent();
    const Vector2 size = above && above->Rect() ? above->Rect()->Size() : Vector2();
    return {way.alpha, way.scale, way.offset + Vector2{way.beside.x * size.x, way.beside.y * size.y}, way.room};
}

void ElementTransition::Move(State end, const Transition& way, TransitionMode mode, Callback<void()> arrive) {
    // Stops the motion before it along with its arrival. Otherwise an element shown again while
    // leaving would still be switched off at the end.
    moving.Renew();
    const auto there = [this, end, arrive] {
        Put(end);
        arrive();
    };
    if (Includes(mode, TransitionMode::Force) || way.duration + way.delay <= 0 || !Owner().IsActive()) return there();
    // `start` is a copy, for each step overwrites `now`. An ease such as OutBack goes beyond 1 on
    // its way, which is why alpha and room are limited where they are applied.
    const auto put = [this, start = now, end](float share) {
        const auto between = [share](auto from, auto to) { return from + (to - from) * share; };
        Put({between(start.alpha, end.alpha), between(start.scale, end.scale), between(start.offset, end.offset),
             between(start.room, end.room)});
    };
    Tween tween = To([] { return 0.0f; }, put, 1, way.duration);
    if (way.curve) tween.SetEase(*way.curve);
    else tween.SetEase(way.ease);
    // Unscaled time, so that the speed of the game does not change the motion.
    tween.SetDelay(way.delay).SetTime(TimeKind::Unscaled).SetTarget(this).OnComplete(there).Play(moving);
}

void ElementTransition::Put(const State& state) {
    SceneObject& moved = Moved();
    moved.GetOrAdd<CanvasGroup>().alpha = Clamp01(state.alpha);
    if (state.scale != now.scale) moved.SetLocalScale({state.scale, state.scale, 1});
    if (RectTransform* rect = moved.Rect()) {
        // Its list may have put it back into line.
        if (rect->anchoredPosition != lastPlace) home = rect->anchoredPosition;
        // Remembers what was written, so that a different value next time shows that somebody else
        // moved it. With an offset of 50 from home 0 it stands at 50; if the list then sets 30,
        // home becomes 30 and the next place 80.
        rect->anchoredPosition = lastPlace = home + state.offset;
    }
    if (state.room != now.room) TakeRoom(state.room);
    now = state;
}

// Its list gives it as much as it asks for.
void ElementTransition::TakeRoom(float share) {
    SceneObject& moved = Moved();
    auto& wishes = moved.GetOrAdd<LayoutElement>();
    // Back at its whole room it drops the measured size too, so that the next change measures
    // anew.
    if (share == 1) {
        wishes.preferred = wishes.least = {-1, -1};
        fullSize.reset();
        return;
    }
    // Measured once, before it first shrinks, since later its size is already the reduced one.
    if (!fullSize) {
        if (moved.Parent()) RebuildLayout(*moved.Parent());
        fullSize = moved.MakeRect().Size();
    }
    const auto* group = moved.Parent() ? moved.Parent()->Get<LayoutGroup>() : nullptr;
    const bool isInRow = group && group->kind == LayoutKind::Row;
    float Vector2::* along = isInRow ? &Vector2::x : &Vector2::y;
    // A quarter of a height of 200 asks for 50. In a row it is the width that changes, elsewhere
    // the height.
    wishes.preferred.*along = wishes.least.*along = (*fullSize).*along * std::max(0.0f, share);
}

void Transition::Describe(Fields& fields) {
    FIELDS(mode, alpha, scale, offset, beside, room, duration, delay, ease, curve);
}
void ElementTransition::Describe(Fields& fields) {
    Transition::Describe(fields);
    FIELDS(target, coming, leaving);
}

}  // namespace dawn
