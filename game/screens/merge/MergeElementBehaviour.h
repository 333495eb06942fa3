#pragma once

#include "engine/canvas/Graphic.h"
#include "engine/motion/Tween.h"
#include "engine/scene/RectTransform.h"
#include "framework/assets/SpriteLoader.h"
#include "game/merge/MergeBoard.h"

namespace dawn {

// One thing on the board as one sees it. The board tells it where to go and how to look.
class MergeElementBehaviour : public Behaviour {
public:
    static MergeElementBehaviour& Create(SceneObject& board, ElementPtr element, float size);

    const ElementPtr& ModelInstance() const { return element; }
    ElementModel& Model() const { return element->Model(); }
    Vector2 Position() const { return Owner().Rect()->anchoredPosition; }

    void SetState(bool isLocked);
    // Beats while it waits for its partner.
    void ShowMergePossibility(bool value);
    void ShowDragEffect(bool value);
    void ShowInteraction();
    void ShowSpawnEffect();
    // Shrinks away, and is gone.
    void ShowDestroyEffect();
    // What is left in it, how long it rests, and whether somebody wants it.
    void Refresh();

    void Put(Vector2 position);
    void MoveTo(Vector2 position);
    void CurveMoveTo(Vector2 position, Callback<void()> onFinish = {});
    // A step towards the finger.
    void Follow(Vector2 finger);

private:
    void Beat(const Tween& tween);

    ElementPtr element;
    Handle<Image> icon, shell, timerRing, timerArc, goalMark;
    Handle<Label> counter;
    SpriteLoader iconLoader;
    Tween moveTween, effectsTween;
    bool isMerging = false, isDragging = false;
};

// One of them, by chance, whenever it is made.
class RandomSpriteSwitcher : public Behaviour {
public:
    std::vector<Handle<Sprite>> sprites;
    void Describe(Fields& fields) override { FIELD(sprites, AtLeast(1)); }

protected:
    void OnWake() override;
};

}  // namespace dawn
