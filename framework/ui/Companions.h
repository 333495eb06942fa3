#pragma once

#include "framework/ui/UIElement.h"

// What content puts on screens and panels, so that something goes along with their showing.
namespace dawn {

// Hides its element by itself after so many seconds.
class AutoHide : public Behaviour, public IElementShowHandler, public IElementHideHandler {
public:
    float delay = 3;

    // Lets it stay until somebody hides it.
    void Interrupt() { waiting.Renew(); }
    void OnElementShown(UIElementBase& element, TransitionMode mode) override;
    void OnElementHidden(UIElementBase&, TransitionMode) override { Interrupt(); }
    void Describe(Fields& fields) override;

private:
    Lifetime waiting;
};

// For a screen that is seldom seen: so many seconds after it was hidden its widgets go, and next time it is made anew.
class ReleaseHideHandler : public Behaviour, public IElementShowHandler, public IElementHideHandler {
public:
    float delay = 3;

    void OnElementShown(UIElementBase&, TransitionMode) override { releasing.Renew(); }
    void OnElementHidden(UIElementBase& element, TransitionMode mode) override;
    void Describe(Fields& fields) override;

private:
    Lifetime releasing;
};

// Opens another screen for as long as this one is open. It comes and goes in the same mode.
class LinkedScreen : public Behaviour, public IElementShowHandler, public IElementHideHandler {
public:
    UiElementType screen = UiElementType::Unknown;
    TransitionMode hideMode = TransitionMode::OpenOrClose | TransitionMode::Store;  // in others it stays

    bool CanHandleHide(TransitionMode mode) const override { return Includes(hideMode, mode); }
    void OnElementShown(UIElementBase& element, TransitionMode mode) override;
    void OnElementHidden(UIElementBase& element, TransitionMode mode) override;
    void Describe(Fields& fields) override;
};

// Switches off what costs much, such as particles, while its object has been scrolled out of sight.
//
//     chest: { with: [{ class: "OnlyInside", objects: ["sparks"] }] }
class OnlyInside : public Behaviour, public ILateUpdated {
public:
    Handle<SceneObject> frame;  // left out: the view that it scrolls in
    std::vector<Handle<SceneObject>> objects;

    void LateUpdate() override;
    void Describe(Fields& fields) override;
};

}  // namespace dawn
