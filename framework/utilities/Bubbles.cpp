/*
 * Places bubbles beside what was clicked. A click on a BubbleInvoker shows a bubble, takes the
 * default alignment from BubbleService, lets the modifiers change it and hands it to the bubble's
 * BubbleAlignBehaviour. That one moves the bubble and then tells its handlers, such as the one for
 * the arrows, where it ended up. The frame to stay within comes from a BubbleMasterFrameBehaviour,
 * if one is registered.
 */
#include "framework/utilities/Bubbles.h"

#include "engine/base/Log.h"
#include "engine/base/Types.h"
#include "framework/core/RectExtensions.h"

namespace dawn::utilities {

AlignData BubbleService::DefaultAlignment(AlignMode mode, Rect anchorRect) const {
    // Stands in for the frame where none is registered: a square around the origin, reaching
    // 250000 to each side, so large that its edges hardly ever matter.
    constexpr Rect everywhere{-250000, -250000, 500000, 500000};
    auto* frame = ServicesRegistry::Get<BubbleMasterFrameBehaviour>();
    return {mode, anchorRect, anchorOffset, frame ? frame->Frame() : everywhere, screenEdgeOffset};
}
void BubbleService::Describe(Fields& fields) { FIELDS(anchorOffset, screenEdgeOffset); }

// The registration is bound to the `enabled` lifetime.
void BubbleMasterFrameBehaviour::OnEnable() { ServicesRegistry::Register(enabled, *this); }

void BubbleAlignBehaviour::Align(AlignData data) {
    // The mode that comes back replaces the one asked for, because the handlers must go by the
    // side that was really used.
    data.mode = AlignUtility::AlignElement(Owner(), data.screenRect, data.anchorRect, data.anchorOffset,
                                           data.screenEdgeOffset, data.mode);
    // Both rectangles change only after the alignment, which takes the offsets separately. Done
    // earlier, the offsets would count twice. Handlers thus get the anchor with its margin and the
    // screen without its edge.
    data.anchorRect = Expand(data.anchorRect, data.anchorOffset);
    data.screenRect = Padding(data.screenRect, data.screenEdgeOffset, data.screenEdgeOffset);
    for (const auto& handler : handlers) handler->Handle(data);
}

void BubbleInvoker::OnPointerClick(PointerEvent&) {
    const Value context = GetContext();
    // Without a context there is nothing to tell, and no bubble opens.
    if (!context) return;
    ShowBubble(context, [this](SceneObject& bubble) {
        auto* aligned = bubble.GetHereOrBelow<BubbleAlignBehaviour>(true);
        if (!aligned) return LogError("a bubble cannot place itself: it has no BubbleAlignBehaviour");
        AlignData data = ServicesRegistry::Get<BubbleService>()->DefaultAlignment(mode, Owner().MakeRect().WorldRect());
        // Run in their order on the defaults and before the alignment, so the last one to set a
        // field wins.
        for (const auto& modifier : modifiers) modifier->Apply(data);
        aligned->Align(data);
    });
}
void BubbleInvoker::Describe(Fields& fields) { FIELDS(mode, modifiers); }

namespace {

// Replaces the service's offset for this invoker and does not add to it.
struct AnchorOffsetModifier : IAlignDataModifier {
    float value = 0;
    void Apply(AlignData& data) const override { data.anchorOffset = value; }
    void Describe(Fields& fields) override { FIELDS(value); }
};
struct ScreenEdgeOffsetModifier : IAlignDataModifier {
    float value = 0;
    void Apply(AlignData& data) const override { data.screenEdgeOffset = value; }
    void Describe(Fields& fields) override { FIELDS(value); }
};

// Of the bubble's four arrows, the one that points at the anchor.
struct ArrowPositionHandler : IAlignDataHandler {
    dawn::Handle<SceneObject> upperArrow, bottomArrow, leftArrow, rightArrow;

    void Handle(const AlignData& data) const override {
        const Vector2 middle = data.anchorRect.Center();
        const auto show = [&](const dawn::Handle<SceneObject>& arrow, AlignMode side) {
            if (!arrow) return;
            arrow->SetActive(data.mode == side);
            // Only the arrow in use is moved; the others are merely hidden.
            if (data.mode != side) return;
            const Vector3 now = arrow->Position();
            const bool isAboveOrBelow = side == AlignMode::Top || side == AlignMode::Bottom;
            // Slides along the bubble's edge and keeps its distance from it: with the anchor's
            // middle at x = 100, an upper or lower arrow at (40, 12) goes to (100, 12).
            arrow->SetPosition(isAboveOrBelow ? Vector3{middle.x, now.y, 0} : Vector3{now.x, middle.y, 0});
        };
        // The sides are crossed, since the mode says where the bubble is and the arrow points
        // back: a bubble above its anchor needs its bottom arrow.
        show(bottomArrow, AlignMode::Top);
        show(upperArrow, AlignMode::Bottom);
        show(rightArrow, AlignMode::Left);
        show(leftArrow, AlignMode::Right);
    }
    void Describe(Fields& fields) override { FIELDS(upperArrow, bottomArrow, leftArrow, rightArrow); }
};

}  // namespace

// The modifiers and the handler have no name outside this file, so they have to be registered
// here.
void RegisterBubbles(Types& types) {
    types.Add<BubbleService>();
    types.Add<BubbleMasterFrameBehaviour>();
    types.Add<BubbleAlignBehaviour>();
    types.Add<AnchorOffsetModifier>();
    types.Add<ScreenEdgeOffsetModifier>();
    types.Add<ArrowPositionHandler>();
}

}  // namespace dawn::utilities
