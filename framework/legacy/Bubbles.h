#pragma once

#include "engine/base/Value.h"
#include "engine/input/Handlers.h"
#include "framework/legacy/Services.h"
#include "framework/ui/Aligners.h"

// Bubbles of the older generation, which place themselves beside what they explain. Newer screens have
// framework/ui/popups/Bubble.h. Where one of these names a scene object and that is left out, it means its own.
namespace dawn::utilities {

struct AlignData {
    AlignMode mode = AlignMode::Top;
    Rect anchorRect;
    float anchorOffset = 0;  // kept free around the anchor
    Rect screenRect;
    float screenEdgeOffset = 0;  // kept free within the edge of the screen
};

// How far from their anchors and from the edge bubbles stand.
class BubbleService : public AssetService<BubbleService> {
public:
    static constexpr Rect InfinityRect = AlignUtility::Everywhere;
    float anchorOffset = 0, screenEdgeOffset = 0;

    AlignData DefaultAlignment(AlignMode mode, Rect anchorRect) const;
    void Describe(Fields& fields) override;
};

// A service: bubbles stay inside it. Without one they may be anywhere.
class IBubbleMasterFrame {
public:
    virtual ~IBubbleMasterFrame() = default;
    virtual dawn::Rect Rect() const = 0;
};
// It is that service while it is enabled.
class BubbleMasterFrameBehaviour : public Behaviour, public IBubbleMasterFrame {
public:
    Handle<SceneObject> rect;

    dawn::Rect Rect() const override;
    void Describe(Fields& fields) override;

protected:
    void OnEnable() override;
};

// Says what a bubble is to show.
class IContextGenerator : public Object {
public:
    virtual bool IsValid() const = 0;
    virtual Value Generate() const = 0;
};
// For a bubble that needs nothing to show.
class NoContextGenerator : public IContextGenerator {
public:
    bool IsValid() const override { return true; }
    Value Generate() const override { return {}; }
};

// Changes where one bubble stands: AnchorOffsetModifier, ScreenEdgeOffsetModifier.
class IAlignDataModifier : public Object {
public:
    virtual void Apply(AlignData& data) const = 0;
};
// Does something on the bubble when it has its place: ArrowPositionHandler.
class IAlignDataHandler : public Object {
public:
    virtual void Handle(AlignData& data) const = 0;
};

// Puts the bubble that it stands on in its place.
class BubbleAlignBehaviour : public Behaviour {
public:
    Handle<SceneObject> frame;
    std::vector<std::shared_ptr<IAlignDataHandler>> handlers;

    // Handlers get the side that was chosen, and the rectangles with their offsets.
    void Align(AlignData data);
    static Vector2 GetPivot(AlignMode mode) { return AlignUtility::GetPivot(mode); }
    static Vector3 GetPosition(AlignMode mode, Rect anchorRect, Rect screenRect, Rect frameRect);
    void Describe(Fields& fields) override;
};

// A tap shows a bubble; which one is up to the class that derives from it.
class BubbleInvoker : public Behaviour, public IPointerClickHandler {
public:
    AlignMode mode = AlignMode::Top;
    Handle<SceneObject> anchor;
    std::shared_ptr<IContextGenerator> data = std::make_shared<NoContextGenerator>();
    std::vector<std::shared_ptr<IAlignDataModifier>> modifiers;

    // Is shown in place of what `data` says.
    void SetCustomContext(Value context) { customContext = std::move(context); }
    // Gives nothing where there is to be no bubble.
    std::optional<Value> GetContext() const;

    void OnPointerClick(PointerEvent&) override;
    void Describe(Fields& fields) override;

protected:
    // `shown` may be called later.
    virtual void ShowBubble(const Value& context, Callback<void(SceneObject& bubble)> shown) = 0;

private:
    void Place(SceneObject& bubble) const;
    Value customContext;
};

void RegisterBubbles(Types& types);

}  // namespace dawn::utilities
