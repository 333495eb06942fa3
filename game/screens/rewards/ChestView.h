#pragma once

#include "engine/motion/Tween.h"
#include "framework/assets/SpriteLoader.h"
#include "framework/ui/UIElement.h"
#include "game/chests/Chests.h"

namespace dawn {

class PropPicture;

// Shows a chest, as it stands there and as it opens.
class ChestView : public UIElement<ChestConfig> {
public:
    SpriteLoader picture;
    Handle<SceneObject> sparks;

    // Lets the closed chest drop in.
    void SpawnAnimate();
    // Lets the chest shake with what is in it.
    void ShowPopupAnimate();
    void OpenAnimate();
    // Moves the chest as something comes out of it.
    void ShowRewardAnimate();
    void Describe(Fields& fields) override;

protected:
    void OnShow(ChestConfig& chest) override;

private:
    SceneObject& Box() const;
    void Play(Tween next);
    void SetOpening(float opening);
    void ThrowSparks() const;

    std::shared_ptr<PropPicture> model;  // none for a chest that is only a picture
    Tween motion;
};

}  // namespace dawn
