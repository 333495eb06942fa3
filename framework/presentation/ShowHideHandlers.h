#pragma once

#include "framework/presentation/TweenConstructor.h"
#include "framework/ui/UIElement.h"

// What screens carry to have the camera and designers' animations follow their showing.
namespace dawn {

// A screen that covers everything: the world behind it is neither drawn nor moved.
class CameraToggleShowHideHandler : public Behaviour, public IElementShowHandler, public IElementHideHandler {
public:
    float turnOffDelay = 0.4f;

    void OnElementShown(UIElementBase& element, TransitionMode mode) override;
    void OnElementHidden(UIElementBase& element, TransitionMode mode) override;
    void Describe(Fields& fields) override;

private:
    Lifetime turningOff;
};

// Gives the player back the zoom that he had before the screen changed it. Of several such screens that follow each
// other, the last one does.
class RestoreZoomHideHandler : public Behaviour, public IElementShowHandler, public IElementHideHandler {
public:
    bool durationMode = true;
    float zoomSpeed = 100, duration = 0.3f;  // with durationMode the second counts, else the first
    float restoreDelay = 0;

    void OnElementShown(UIElementBase& element, TransitionMode mode) override;
    void OnElementHidden(UIElementBase& element, TransitionMode mode) override;
    void Describe(Fields& fields) override;
};

// Plays the last animation whose mode fits, and interrupts the others.
class TweenConstructorShowHideHandler : public Behaviour, public IElementShowHandler, public IElementHideHandler {
public:
    struct Transition {
        TransitionMode mode = TransitionMode::Any;
        TweenConstructor tweenConstructor;
        void Describe(Fields& fields);
    };
    std::vector<Transition> showTransitions, hideTransitions;

    bool CanHandleShow(TransitionMode mode) const override { return Fits(showTransitions, mode); }
    bool CanHandleHide(TransitionMode mode) const override { return Fits(hideTransitions, mode); }
    void OnElementShown(UIElementBase&, TransitionMode mode) override { Play(showTransitions, hideTransitions, mode); }
    void OnElementHidden(UIElementBase&, TransitionMode mode) override { Play(hideTransitions, showTransitions, mode); }
    void Describe(Fields& fields) override;

private:
    static bool Fits(const std::vector<Transition>& transitions, TransitionMode mode);
    void Play(std::vector<Transition>& played, const std::vector<Transition>& others, TransitionMode mode);
};

}  // namespace dawn
