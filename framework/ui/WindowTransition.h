#pragma once

#include "framework/ui/ElementTransition.h"

namespace dawn {

class CanvasGroup;

// How a window comes and goes unless its layout says something else: it drops in, its sign swings once, and what lies
// on the canvas follows one after the other. It leaves upwards. A tap ends all of it.
class WindowTransition : public Behaviour, public IElementShowHandler, public ISlowHideHandler {
public:
    void OnElementShown(UIElementBase& element, TransitionMode mode) override;
    void OnElementHidden(UIElementBase& element, TransitionMode mode) override;

private:
    void Run(float seconds, Callback<void(float)> put, Callback<void()> arrive);
    void PutComing(float time);
    void PutLeaving(float time);
    void PutWindow(float alpha, float y);
    void CollectNotes();

    Handle<SceneObject> window, sign;
    std::vector<Handle<CanvasGroup>> notes;
    float drop = 0, lifted = 0;
    Lifetime moving;
};

}  // namespace dawn
