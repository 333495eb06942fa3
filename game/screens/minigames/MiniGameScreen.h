#pragma once

#include "engine/canvas/Canvas.h"
#include "engine/canvas/Controls.h"
#include "engine/motion/Tween.h"
#include "framework/assets/GameObjectSource.h"
#include "framework/input/InputController.h"
#include "game/minigames/PointerControlArea.h"

namespace dawn {

// A game that is played in a scene of its own. The screen grows dark, the city makes room for that scene, and in the end
// it comes back in the same way. Whatever a showing has begun ends with it.
class MiniGameScreen : public UIElement<>, public IBackButtonHandler, public IElementShowHandler, public IElementHideHandler {
public:
    Handle<Button> closeButton;
    Handle<PointerControlArea> controlArea;
    float fadeTransitionTime = 0.15f, damageTransitionTime = 0.15f;

    void OnBackButton() override;
    void OnElementShown(UIElementBase&, TransitionMode) override {}
    void OnElementHidden(UIElementBase&, TransitionMode) override;
    void Describe(Fields& fields) override;

protected:
    // The scene, or none where there isn't any.
    Task<Handle<SceneObject>> ShowScene(const GameObjectSource* source, CancellationToken cancel);
    // It can be played from here on.
    void Reveal();
    // The player got hurt if that is less than before.
    void FollowHealth(float health);
    virtual bool CanExitManually() const = 0;
    // The city is back.
    virtual void OnLeft() {}
    void OnDestroy() override;

private:
    // Draws a curtain over everything, or takes it away.
    void Fade(float alpha, Callback<void()> then = {});
    void Leave();

    GameObjectSource source;
    Handle<SceneObject> scene;
    float lastHealthValue = 0;
    bool changedMusic = false, isLeaving = false;
    Handle<Image> curtain, damageTaken;
    Tween damageTween;
    Lifetime fading;
};

}  // namespace dawn
