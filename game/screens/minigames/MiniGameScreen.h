#pragma once

#include <optional>

#include "engine/canvas/Canvas.h"
#include "engine/canvas/Controls.h"
#include "engine/motion/Tween.h"
#include "framework/assets/GameObjectSource.h"
#include "framework/input/InputController.h"
#include "framework/ui/motions/Curtain.h"
#include "framework/ui/values/ProgressBar.h"
#include "game/minigames/PointerControlArea.h"
#include "game/screens/city/Weather.h"

namespace dawn {

// A game that is played in a scene of its own. The screen grows dark, the city makes room for that scene, and in the
// end it comes back in the same way. Whatever a showing has begun ends with it.
class MiniGameScreen : public UIElement<>,
                       public IBackButtonHandler,
                       public IElementShowHandler,
                       public IElementHideHandler {
public:
    Handle<Button> closeButton;
    Handle<PointerControlArea> controlArea;
    Handle<ProgressBar> health;
    float damageTransitionTime = 0.15f;

    void OnBackButton() override;
    void OnElementShown(UIElementBase&, TransitionMode) override {}
    void OnElementHidden(UIElementBase&, TransitionMode) override;
    void Describe(Fields& fields) override;

protected:
    void OnShow() override;
    void OnHide() override { controlArea->Hide(); }
    // Makes and shows the scene. None where there isn't any.
    Task<Handle<SceneObject>> ShowScene(const GameObjectSource* source, CancellationToken cancel);
    // Called when the game can be played from here on.
    void Reveal();
    // Shows how much health the player has. Less than before means that he got hurt.
    void ShowHealth(float now, float most);
    virtual bool CanExitManually() const = 0;
    // Called when the city is back.
    virtual void OnLeft() {}

private:
    void Leave();

    GameObjectSource source;
    Handle<SceneObject> scene;
    std::optional<float> lastHealthValue;  // none before the game has begun
    bool changedMusic = false, isLeaving = false;
    Lifetime playing, leaving;
    Curtain curtain;
    Handle<EdgeGlow> damageTaken;
    Tween damageTween;
};

}  // namespace dawn
