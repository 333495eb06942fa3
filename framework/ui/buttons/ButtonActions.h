#pragma once

#include "engine/base/Value.h"
#include "engine/canvas/Controls.h"
#include "framework/input/Clicks.h"
#include "framework/ui/TransitionMode.h"
#include "framework/ui/UiElementType.h"
#include "framework/ui/skins/Appearance.h"

// What designers put on a part of a screen, so that it opens, closes or switches something without any code:
//
//     moreButton: { with: [{ class: "ShowElementsButton", elementType: "Store", force: true }] }
namespace dawn {

// Does something at each click of a button: of the one on its own object, unless another is named.
class ButtonAction : public Behaviour {
public:
    Handle<Button> button;
    void Describe(Fields& fields) override;

protected:
    void OnStart() override;
    virtual void OnClick() = 0;
};

// Each click switches it on, or off again.
class OnOffButton : public ButtonAction {
public:
    std::optional<Appearance> on, off;  // how its object looks then

    void SetSelected(bool value);
    // Tells how it is now, and then after each click.
    Stream<bool> Selected() const { return toggles.Stream().StartWith(selected); }
    void Describe(Fields& fields) override;

private:
    void OnWake() override { SetSelected(selected); }
    void OnClick() override;
    bool selected = false;
    Subject<bool> toggles;
};

#define CONTEXT_MODES(X) X(NoContext, 0) X(Int, 1) X(Object, 2)
NAMED_ENUM(ContextMode, int32_t, CONTEXT_MODES)

class ShowElementsButton : public ButtonAction {
public:
    UiElementType elementType = UiElementType::Unknown;
    std::string elementInfo;  // instead of that: the class of one that has no id
    bool force = false;
    // What it is shown with: the number, unless the mode says `Object`.
    ContextMode contextMode = ContextMode::NoContext;
    int context = 0;
    Handle<Mortal> objectContext;

    Value GetContext() const;
    void Describe(Fields& fields) override;

private:
    void OnClick() override;
};

// Shows one screen in the place of another.
class HideAndShowButton : public ButtonAction {
public:
    UiElementType hideElement = UiElementType::Unknown, showElement = UiElementType::Unknown;
    int context = 0;
    void Describe(Fields& fields) override;

private:
    void OnClick() override;
};

// Hides the screen or panel on its own object, without asking it.
class HideInvoker : public Behaviour {
public:
    Handle<Button> hideButton;
    void Describe(Fields& fields) override;

protected:
    void OnStart() override;
};

// These three ask the screen above them to close, as its × does.
class HideOnButton : public ButtonAction {
public:
    TransitionMode mode = TransitionMode::OpenOrClose;
    void Describe(Fields& fields) override;

private:
    void OnClick() override;
};
class HideOnPointerClick : public Behaviour, public IPointerClickHandler {
public:
    TransitionMode mode = TransitionMode::OpenOrClose;
    void OnPointerClick(PointerEvent&) override;
    void Describe(Fields& fields) override;
};
class HideOnPointerDown : public Behaviour, public IPointerDownHandler {
public:
    TransitionMode mode = TransitionMode::OpenOrClose;
    void OnPointerDown(PointerEvent&) override;
    void Describe(Fields& fields) override;
};

// Opens a screen by a tap on something that can also be dragged over, such as a house.
class GenericInputHandler : public Behaviour {
public:
    Handle<ObservablePointerClickWithinThresholdTrigger> clickTrigger;  // on its own object, unless another is set
    UiElementType elementType = UiElementType::Unknown;
    void Describe(Fields& fields) override;

protected:
    void OnStart() override;
};

void RegisterButtonActions(Types& types);

}  // namespace dawn
