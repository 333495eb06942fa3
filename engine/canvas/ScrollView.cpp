#include "engine/canvas/ScrollView.h"

#include <algorithm>
#include <utility>

#include "engine/base/Fields.h"
#include "engine/canvas/Canvas.h"
#include "engine/scene/RectTransform.h"

namespace dawn {

namespace {
constexpr float SlowingPerSecond = 0.135f;  // what is left of the speed after a second
constexpr float SpringSeconds = 0.1f;
constexpr float WheelStep = 120;
constexpr float TooFastToAim = 300;  // units a second
}  // namespace

void ScrollView::Describe(Fields& fields) { FIELDS(content, horizontal, vertical, movement); }

Rect ScrollView::ContentRect() const {
    const RectTransform& rect = *content->Rect();
    const Vector3 place = content->LocalPosition(), scale = content->LocalScale();
    const Rect local = rect.LocalRect();
    return {place.x + local.x * scale.x, place.y + local.y * scale.y, local.width * scale.x, local.height * scale.y};
}

Vector2 ScrollView::Missing() const {
    const Rect view = Owner().Rect()->LocalRect(), inner = ContentRect();
    Vector2 missing;
    if (inner.width <= view.width || inner.x > view.x) missing.x = view.x - inner.x;
    else if (inner.Right() < view.Right()) missing.x = view.Right() - inner.Right();
    if (inner.height <= view.height || inner.Top() < view.Top()) missing.y = view.Top() - inner.Top();
    else if (inner.y > view.y) missing.y = view.y - inner.y;
    return {horizontal ? missing.x : 0, vertical ? missing.y : 0};
}

void ScrollView::Move(Vector2 by) {
    RectTransform& rect = *content->Rect();
    if (horizontal) rect.anchoredPosition.x += by.x;
    if (vertical) rect.anchoredPosition.y += by.y;
    if (movement == ScrollMovement::Clamped) rect.anchoredPosition += Missing();
}

Vector2 ScrollView::NormalizedPosition() const {
    if (!content || !content->Rect() || !Owner().Rect()) return {0, 1};
    const Rect view = Owner().Rect()->LocalRect(), inner = ContentRect();
    const float hiddenX = inner.width - view.width, hiddenY = inner.height - view.height;
    return {hiddenX > 0.01f ? (view.x - inner.x) / hiddenX : 0, hiddenY > 0.01f ? (view.y - inner.y) / hiddenY : 1};
}

void ScrollView::SetNormalizedPosition(Vector2 wanted) {
    if (!content || !content->Rect()) return;
    RebuildLayout(Owner());
    const Rect view = Owner().Rect()->LocalRect(), inner = ContentRect();
    const float hiddenX = std::max(0.0f, inner.width - view.width), hiddenY = inner.height - view.height;
    RectTransform& rect = *content->Rect();
    if (horizontal) rect.anchoredPosition.x += view.x - wanted.x * hiddenX - inner.x;
    if (vertical)
        rect.anchoredPosition.y += (hiddenY > 0 ? view.y - wanted.y * hiddenY : view.Top() - inner.height) - inner.y;
    velocity = {};
    position = NormalizedPosition();
}

void ScrollView::Reveal(SceneObject& object) {
    if (!content || !object.Rect()) return;
    RebuildLayout(Owner());
    Rect target = object.Rect()->LocalRect();
    const Vector3 low = Owner().ToLocal(object.ToWorld({target.x, target.y, 0}));
    const Vector3 high = Owner().ToLocal(object.ToWorld({target.Right(), target.Top(), 0}));
    const Rect view = Owner().Rect()->LocalRect();
    Vector2 by;
    if (high.x > view.Right()) by.x = view.Right() - high.x;
    if (low.x + by.x < view.x) by.x = view.x - low.x;
    if (low.y < view.y) by.y = view.y - low.y;
    if (high.y + by.y > view.Top()) by.y = view.Top() - high.y;
    velocity = {};
    Move(by);
    position = NormalizedPosition();
}

// A tap on a list that still runs stops it, and is not meant for what happens to pass there.
void ScrollView::OnDragInit(PointerEvent& event) {
    if (velocity.Length() > TooFastToAim) event.canClick = false;
    velocity = {};
}

// What goes where it can't move is meant for the view around it.
void ScrollView::OnDragBegin(PointerEvent& event) {
    const Vector2 way = event.position - event.pressPosition;
    const bool isSideways = std::abs(way.x) > std::abs(way.y);
    instead = (isSideways ? horizontal : vertical) || !Owner().Parent()
                  ? nullptr
                  : Owner().Parent()->GetHereOrAbove<ScrollView>();
    if (instead) instead->OnDragBegin(event);
    else isDragged = true;
}

void ScrollView::OnDragEnd(PointerEvent& event) {
    isDragged = false;
    if (const auto other = std::exchange(instead, nullptr)) other->OnDragEnd(event);
}

void ScrollView::OnDrag(PointerEvent& event) {
    if (instead) return instead->OnDrag(event);
    if (!content || !content->Rect()) return;
    Vector2 by = event.delta / Screen::Get().PixelsPerUnit();
    const Vector2 missing = Missing();
    if (movement == ScrollMovement::Elastic) {
        // It gives way less the further it is pulled.
        const Vector2 size = Owner().Rect()->Size();
        by.x /= 1 + 6 * std::abs(missing.x) / std::max(1.0f, size.x);
        by.y /= 1 + 6 * std::abs(missing.y) / std::max(1.0f, size.y);
    }
    const Vector2 before = content->Rect()->anchoredPosition;
    Move(by);
    const Vector2 way = content->Rect()->anchoredPosition - before;  // none where it can't go
    const float step = std::max(Frame::Get().UnscaledStep(), 0.001f);
    velocity = Lerp(velocity, way / step, std::min(1.0f, step * 10));
    hasMoved = true;
}

void ScrollView::OnScroll(PointerEvent& event) {
    if (!content || !content->Rect()) return;
    const Vector2 by = vertical ? Vector2{0, -event.scroll * WheelStep} : Vector2{event.scroll * WheelStep, 0};
    Move(by);
    if (movement != ScrollMovement::Unlimited) content->Rect()->anchoredPosition += Missing();
}

void ScrollView::Update() {
    if (!content || !content->Rect() || !Owner().Rect()) return;
    const float step = Frame::Get().UnscaledStep();
    // A finger that rests before it lets go leaves the content where it is.
    if (!std::exchange(hasMoved, false) && isDragged) velocity = velocity * (1 - std::min(1.0f, step * 10));
    if (!isDragged) {
        const Vector2 missing = movement == ScrollMovement::Unlimited ? Vector2{} : Missing();
        if (missing != Vector2{}) {
            if (missing.x != 0) velocity.x = 0;
            if (missing.y != 0) velocity.y = 0;
            // Springs back from where a player can pull it; further away nothing is to be seen.
            const float way = missing.Length();
            const bool isAtOnce =
                way < 0.5f || way > Owner().Rect()->Size().Length() || movement == ScrollMovement::Clamped;
            content->Rect()->anchoredPosition += isAtOnce ? missing : missing * std::min(1.0f, step / SpringSeconds);
        }
        if (velocity != Vector2{}) {
            velocity = velocity * Pow(SlowingPerSecond, step);
            if (velocity.Length() < 1) velocity = {};
            Move(velocity * step);
        }
    }
    position = NormalizedPosition();
}

void ScrollView::OnDisable() {
    isDragged = false;
    velocity = {};
}

}  // namespace dawn
