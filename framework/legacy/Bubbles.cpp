/*
 * Shows a bubble on a tap and places it beside its anchor. The invoker settles the context, lets
 * its derived class show the bubble, and once that exists builds the alignment from the service's
 * defaults and its own modifiers. The bubble's align behaviour then chooses a side that fits, sets
 * pivot and position, and passes the result to its handlers, such as the one for the arrows.
 */
#include "framework/legacy/Bubbles.h"

#include "engine/base/Log.h"
#include "framework/core/RectExtensions.h"

namespace dawn::utilities {

static SceneObject& OrOwn(const Handle<SceneObject>& named, const Behaviour& behaviour) {
    return named ? *named : behaviour.Owner();
}

AlignData BubbleService::DefaultAlignment(AlignMode mode, Rect anchorRect) const {
    const auto* frame = ServicesRegistry::Get<IBubbleMasterFrame>();
    // Without a master frame the screen is unbounded, so no edge pushes the bubble aside.
    return {mode, anchorRect, anchorOffset, frame ? frame->Rect() : InfinityRect, screenEdgeOffset};
}
void BubbleService::Describe(Fields& fields) { FIELDS(anchorOffset, screenEdgeOffset); }

Rect BubbleMasterFrameBehaviour::Rect() const { return OrOwn(rect, *this).MakeRect().WorldRect(); }
void BubbleMasterFrameBehaviour::OnEnable() { ServicesRegistry::Register<IBubbleMasterFrame>(WhileEnabled(), *this); }
void BubbleMasterFrameBehaviour::Describe(Fields& fields) { FIELDS(rect); }

// ---- the bubble ----

// One that is too large for the screen keeps to the edge at which its anchor is.
Vector3 BubbleAlignBehaviour::GetPosition(AlignMode mode, Rect anchorRect, Rect screenRect, Rect frameRect) {
    // The area in which the bubble's middle may lie. On a screen from 0 to 1000 a bubble 200 wide
    // gets 100 to 900, so an anchor at 950 puts its middle at 900.
    const Rect room = Padding(screenRect, frameRect.width / 2, frameRect.height / 2);
    const Vector2 middle = anchorRect.Center();
    return AlignUtility::GetPosition(mode, anchorRect,
                                     {Clamp(middle.x, room.x, room.Right()), Clamp(middle.y, room.y, room.Top())});
}

void BubbleAlignBehaviour::Align(AlignData data) {
    SceneObject& object = OrOwn(frame, *this);
    // Measured before the pivot changes; from here on only its size is used, never its place.
    const Rect frameRect = object.MakeRect().WorldRect();
    // Both offsets are worked in first, because the choice of a side depends on the space that is
    // left between the two rectangles.
    data.anchorRect = Expand(data.anchorRect, data.anchorOffset);
    data.screenRect = Padding(data.screenRect, data.screenEdgeOffset);
    data.mode = RectOffset::Between(data.anchorRect, data.screenRect).ValidateAlignMode(data.mode, frameRect.Size());
    // The position is that of the pivot, so the pivot has to fit the chosen side, which may differ
    // from the one asked for.
    object.MakeRect().pivot = GetPivot(data.mode);
    object.SetPosition(GetPosition(data.mode, data.anchorRect, data.screenRect, frameRect));
    // Handlers share one copy of the data, so a change by one is seen by the next, but not by the
    // caller.
    for (const auto& handler : handlers) handler->Handle(data);
}

void BubbleAlignBehaviour::Describe(Fields& fields) { FIELDS(frame, handlers); }

// ---- what shows it ----

std::optional<Value> BubbleInvoker::GetContext() const {
    // A custom context wins even where `data` is missing or not valid.
    if (customContext) return std::make_optional(customContext);
    if (data && data->IsValid()) return std::make_optional(data->Generate());
    return std::nullopt;
}

void BubbleInvoker::OnPointerClick(PointerEvent&) {
    const std::optional<Value> context = GetContext();
    if (!context.has_value()) return;
    // The bubble may appear after the invoker is destroyed, so the callback holds a handle and
    // then does nothing.
    ShowBubble(*context, [self = Handle(this)](SceneObject& bubble) {
        if (self) self->Place(bubble);
    });
}

void BubbleInvoker::Place(SceneObject& bubble) const {
    const auto* service = ServicesRegistry::Get<BubbleService>();
    if (!service) throw InvalidOperation("there is no bubble service");
    AlignData alignment = service->DefaultAlignment(mode, OrOwn(anchor, *this).MakeRect().WorldRect());
    // They run in their order after the defaults, so the last one to set a value wins.
    for (const auto& modifier : modifiers) modifier->Apply(alignment);
    if (auto* aligned = bubble.Get<BubbleAlignBehaviour>()) aligned->Align(alignment);
    else LogError("не найден BubbleAlignBehaviour на бабле!");
}

void BubbleInvoker::Describe(Fields& fields) { FIELDS(mode, anchor, data, modifiers); }

// ---- what only content names ----

struct AnchorOffsetModifier : IAlignDataModifier {
    float value = 0;
    // Replaces the service's offset and doesn't add to it.
    void Apply(AlignData& data) const override { data.anchorOffset = value; }
    void Describe(Fields& fields) override { FIELDS(value); }
};
struct ScreenEdgeOffsetModifier : IAlignDataModifier {
    float value = 0;
    void Apply(AlignData& data) const override { data.screenEdgeOffset = value; }
    void Describe(Fields& fields) override { FIELDS(value); }
};

// Of the bubble's four arrows, it shows the one that points at the anchor.
struct ArrowPositionHandler : IAlignDataHandler {
    // Written with its namespace because the method Handle hides the template's name in this
    // struct.
    dawn::Handle<SceneObject> upperArrow, bottomArrow, leftArrow, rightArrow;

    void Handle(AlignData& data) const override {
        const Vector2 middle = data.anchorRect.Center();
        const auto show = [&](const dawn::Handle<SceneObject>& arrow, AlignMode side) {
            if (!arrow) return;
            // Every arrow that is set gets switched, so one left on from an earlier placement goes
            // off.
            arrow->SetActive(data.mode == side);
            if (data.mode != side) return;
            const Vector3 now = arrow->Position();
            const bool isBeside = side == AlignMode::Left || side == AlignMode::Right;
            // Only the coordinate along the bubble's edge follows the anchor. A bubble that the
            // screen's edge has pushed aside still points at the anchor's middle, not from its
            // own.
            arrow->SetPosition(isBeside ? Vector3{now.x, middle.y, 0} : Vector3{middle.x, now.y, 0});
        };
        // The names are opposite to the sides: a bubble above its anchor points down, with its
        // bottom arrow.
        show(bottomArrow, AlignMode::Top);
        show(upperArrow, AlignMode::Bottom);
        show(rightArrow, AlignMode::Left);
        show(leftArrow, AlignMode::Right);
    }
    void Describe(Fields& fields) override { FIELDS(upperArrow, bottomArrow, leftArrow, rightArrow); }
};

void RegisterBubbles(Types& types) {
    AddService<BubbleService>(types, {ServiceLoadingMode::Resources, "BubbleService"});
    types.Add<BubbleMasterFrameBehaviour>();
    types.Add<BubbleAlignBehaviour>();
    types.Add<NoContextGenerator>();
    types.Add<AnchorOffsetModifier>();
    types.Add<ScreenEdgeOffsetModifier>();
    types.Add<ArrowPositionHandler>();
}

}  // namespace dawn::utilities
