#pragma once

#include "engine/base/Enums.h"
#include "engine/input/Handlers.h"
#include "engine/reactive/Property.h"
#include "engine/scene/Behaviour.h"

namespace dawn {

#define SCROLL_MOVEMENTS(X) X(Unlimited, 0) X(Elastic, 1) X(Clamped, 2)
NAMED_ENUM(ScrollMovement, int32_t, SCROLL_MOVEMENTS)

// Shows a part of something larger, which the player moves. Its own rectangle is what can be seen.
class ScrollView : public Behaviour,
                   public IUpdated,
                   public IDragInitHandler,
                   public IDragBeginHandler,
                   public IDragHandler,
                   public IDragEndHandler,
                   public IScrollHandler {
public:
    Handle<SceneObject> content;
    bool horizontal = false, vertical = true;
    ScrollMovement movement = ScrollMovement::Elastic;

    // Which part of the content is in view: 0..1 in both directions, where 1 is the top.
    Vector2 NormalizedPosition() const;
    void SetNormalizedPosition(Vector2 position);
    // The first value comes inside Subscribe.
    Stream<Vector2> Positions() const { return position.Stream(); }
    void Stop() { velocity = {}; }
    // Moves the content until that object is in view.
    void Reveal(SceneObject& object);

    void Update() override;
    void OnDragInit(PointerEvent& event) override;
    void OnDragBegin(PointerEvent& event) override;
    void OnDrag(PointerEvent& event) override;
    void OnDragEnd(PointerEvent& event) override;
    void OnScroll(PointerEvent& event) override;
    void Describe(Fields& fields) override;

protected:
    void OnDisable() override;

private:
    // How far the content would have to move to fill the view again, in each direction.
    Vector2 Missing() const;
    void Move(Vector2 by);
    Rect ContentRect() const;  // as the view sees it

    Property<Vector2> position{Vector2{0, 1}};
    Vector2 velocity;
    bool isDragged = false, hasMoved = false;  // hasMoved: by the finger, in this frame
    Handle<ScrollView> instead;                // the one around it, while that is dragged from here
};

}  // namespace dawn
