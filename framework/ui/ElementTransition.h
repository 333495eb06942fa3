#pragma once

#include <optional>

#include "engine/motion/Curve.h"
#include "engine/motion/Ease.h"
#include "framework/ui/UIElement.h"

namespace dawn {

// Lets an element go in its own time, and switches its object off then.
class ISlowHideHandler : public IElementHideHandler {
public:
    virtual bool SwitchesOff() const { return true; }
};

// What something is like while it is away, and how it comes from there or goes there.
struct Transition {
    TransitionMode mode = TransitionMode::Any;  // the showings it is for
    float alpha = 0, scale = 1;
    Vector2 offset;  // moved by so much
    Vector2 beside;  // moved by so many times the size of what it lies in: [1, 0] is just right of it
    float room = 1;  // what it takes of its room in a list; with 0 the others close up
    float duration = 0.2f, delay = 0;
    Ease ease = Ease::OutQuad;
    std::optional<Curve> curve;  // instead of the ease

    void Describe(Fields& fields);
};

// How an element comes and goes. Screens fade unless their layout says something else:
//
//     { class: "ElementTransition", offset: [0, -600], duration: 0.4, ease: "OutBack" }   // slides in from below
//
// Showings of another mode may look different, and what leaves need not go where it came from:
//
//     { class: "ElementTransition", coming: [{ mode: "Next", beside: [1, 0] }],
//                                   leaving: [{ mode: "Next", beside: [-1, 0] }] }
//
// From the moment it is hidden it takes no taps; then it vanishes.
class ElementTransition : public Behaviour, public IElementShowHandler, public ISlowHideHandler, public Transition {
public:
    Handle<SceneObject> target;               // a part of the element that moves on its own; left out: all of it
    std::vector<Transition> coming, leaving;  // the last one whose mode fits; where none does, at once

    bool SwitchesOff() const override { return !target; }
    void OnElementShown(UIElementBase& element, TransitionMode mode) override;
    void OnElementHidden(UIElementBase& element, TransitionMode mode) override;
    void Describe(Fields& fields) override;

private:
    struct State {
        float alpha = 1, scale = 1;
        Vector2 offset;
        float room = 1;
    };
    const Transition& Choose(const std::vector<Transition>& special, TransitionMode mode) const;
    SceneObject& Moved() const { return target ? *target : Owner(); }
    State Away(const Transition& way) const;
    void TakeTaps(bool value);
    void Move(State end, const Transition& way, TransitionMode mode, Callback<void()> arrive);
    void Put(const State& state);
    void TakeRoom(float share);

    State now;
    Vector2 home, lastPlace;
    std::optional<Vector2> fullSize;  // while it takes another room than its own
    bool isAway = true;
    Lifetime moving;
};

}  // namespace dawn
