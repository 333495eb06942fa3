#pragma once

#include "engine/base/Value.h"
#include "engine/input/Handlers.h"
#include "framework/ui/Aligners.h"
#include "framework/utilities/Services.h"

// Bubbles of the older generation, which place themselves beside what they explain. Newer screens have
// framework/ui/popups/Bubble.h.
namespace dawn::utilities {

struct AlignData {
    AlignMode mode = AlignMode::Top;
    Rect anchorRect;
    float anchorOffset = 0;  // kept free around it
    Rect screenRect;
    float screenEdgeOffset = 0;
};

// How far from their anchors and from the edge bubbles stand.
class BubbleService : public AssetService<BubbleService> {
public:
    float anchorOffset = 0, screenEdgeOffset = 0;
    AlignData DefaultAlignment(AlignMode mode, Rect anchorRect) const;
    void Describe(Fields& fields) override;
};

// Bubbles stay inside the one that is there; without one they may be anywhere.
class BubbleMasterFrameBehaviour : public Behaviour {
public:
    Rect Frame() { return Owner().MakeRect().WorldRect(); }

protected:
    void OnEnable() override;
    void OnDisable() override { enabled.Renew(); }

private:
    Lifetime enabled;
};

// Changes where one bubble stands.
class IAlignDataModifier : public Object {
public:
    virtual void Apply(AlignData& data) const = 0;
};
// Does something on the bubble when it has its place.
class IAlignDataHandler : public Object {
public:
    virtual void Handle(const AlignData& data) const = 0;
};

class BubbleAlignBehaviour : public Behaviour {
public:
    std::vector<std::shared_ptr<IAlignDataHandler>> handlers;
    void Align(AlignData data);
    void Describe(Fields& fields) override { FIELDS(handlers); }
};

// A tap shows a bubble; which one is up to its class.
class BubbleInvoker : public Behaviour, public IPointerClickHandler {
public:
    AlignMode mode = AlignMode::Top;
    std::vector<std::shared_ptr<IAlignDataModifier>> modifiers;
    Value customContext;

    void OnPointerClick(PointerEvent&) override;
    void Describe(Fields& fields) override;

protected:
    // None: there is nothing to say.
    virtual Value GetContext() const { return customContext; }
    virtual void ShowBubble(const Value& context, Callback<void(SceneObject& bubble)> shown) = 0;
};

}  // namespace dawn::utilities
