#pragma once

#include "engine/input/Handlers.h"
#include "framework/assets/SpriteLoader.h"
#include "framework/core/HierarchyMessage.h"
#include "framework/input/InputController.h"
#include "framework/ui/UIElement.h"

// What every screen gets from the screen manager beside its own class.
namespace dawn {

// Something inside a screen wants it to close: a button, a finished panel.
//
//     SendHierarchy(*this, HideIntentionMessage{});
struct HideIntentionMessage {
    TransitionMode mode = TransitionMode::OpenOrClose;
};

// Closes the screen. One that has more to say about that is an IBackButtonHandler, for its × as for the back button;
// only one where these two differ handles the message itself.
class HideIntentionHandler : public Behaviour, public IHierarchyHandler<HideIntentionMessage> {
    void OnMessage(const HideIntentionMessage& message) override;
};

// Frees the pictures of a screen a little after it is hidden, so that it can fade away with them.
class Purger : public Behaviour, public IPurger {
public:
    Lifetime& UntilPurge() override { return pictures; }

protected:
    void OnWake() override;

private:
    void PurgeWhenGone();
    Lifetime pictures, waiting;
};

// The back button closes the topmost screen, as its × does. One that can't be closed keeps it from those below.
class HideOnBackButton : public Behaviour,
                         public IBackButtonHandler,
                         public IElementShowHandler,
                         public IElementHideHandler {
public:
    void ComeToTheTop();
    void OnBackButton() override;
    void OnElementShown(UIElementBase&, TransitionMode) override { ComeToTheTop(); }
    void OnElementHidden(UIElementBase&, TransitionMode) override;
};

// A tap beside the window closes it, as its × does.
class HideOnTapBeside : public Behaviour, public IPointerClickHandler {
    void OnEnable() override;
    void OnPointerClick(PointerEvent& event) override;
    bool IsCovered() const;
    bool wasCovered = false;
    double seenAt = 0;
};

// Closes an element with the next tap or key, unless a part of it answers that. Bubbles do so by themselves.
void HideOnAnyClick(UIElementBase& element);

// A red dot at the corner of a button, or of its picture, as long as something behind it waits for the player.
void ShowBadge(SceneObject& button, bool isOn);

// Makes a new panel with its widgets. It appears when it is shown.
UIElementBase& BuildPanel(std::shared_ptr<UIElementBase> panel, SceneObject& parent);

// Puts the element on the object with all that belongs to a screen, and makes its widgets. It is not active yet.
void BuildScreen(SceneObject& object, std::shared_ptr<UIElementBase> element);

}  // namespace dawn
