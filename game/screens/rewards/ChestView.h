#pragma once

#include "engine/motion/Tween.h"
#include "framework/assets/SpriteLoader.h"
#include "framework/ui/UIElement.h"
#include "game/chests/Chests.h"

namespace dawn {

class PropPicture;

// A chest to look at, as it stands there and as it opens.
class ChestView : public UIElement<ChestConfig> {
public:
    SpriteLoader picture;
    Handle<SceneObject> sparks;

    // It drops in, closed.
    void SpawnAnimate();
    // It shakes with what is in it.
    void ShowPopupAnimate();
    void OpenAnimate();
    // Something comes out of it.
    void ShowRewardAnimate();
    void Describe(Fields& fields) override;

protected:
    void OnShow(ChestConfig& chest) override;

private:
    SceneObject& Box() const;
    void Play(Tween next);
    void SetOpening(float opening);
    void ThrowSparks() const;

    std::shared_ptr<PropPicture> model;  // none for one that is only a picture
    Tween motion;
};

}  // namespace dawn
