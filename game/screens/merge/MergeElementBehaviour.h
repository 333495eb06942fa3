#pragma once

#include "engine/canvas/Graphic.h"
#include "engine/input/Handlers.h"
#include "engine/motion/Tween.h"
#include "engine/scene/RectTransform.h"
#include "framework/assets/SpriteLoader.h"
#include "framework/audio/AudioClipConfig.h"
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
    // Lets the thing beat while it waits for its partner.
    void ShowMergePossibility(bool value);
    void ShowDragEffect(bool value);
    void ShowInteraction();
    void ShowSpawnEffect();
    // Lets the thing shrink away, and then it is gone.
    void ShowDestroyEffect();
    // Shows what is left in it, how long it rests or that it is ready, and whether somebody wants it.
    void Refresh();

    void Put(Vector2 position);
    void MoveTo(Vector2 position);
    void CurveMoveTo(Vector2 position, Callback<void()> onFinish = {});
    // Moves the thing a step towards the finger.
    void Follow(Vector2 finger);

private:
    bool IsLocked() const { return icon->color.r < 1; }
    void Beat(const Tween& tween);
    void ShowOutline();

    ElementPtr element;
    Handle<Image> icon, shell, timerRing, timerArc, readyMark, goalMark;
    Handle<Label> counter;
    SpriteLoader iconLoader;
    Tween moveTween, effectsTween;
    bool isMerging = false, isDragging = false;
};

// Shows one of its sprites, drawn whenever the object is made.
class RandomSpriteSwitcher : public Behaviour {
public:
    std::vector<Handle<Sprite>> sprites;
    void Describe(Fields& fields) override { FIELD(sprites, AtLeast(1)); }

protected:
    void OnWake() override;
};

// An animal that looks in. It hops when it is tapped.
class MergeVisitor : public RandomSpriteSwitcher, public IPointerClickHandler {
public:
    AudioClipPlayback hopSound;

    void OnPointerClick(PointerEvent&) override;
    void Describe(Fields& fields) override;

private:
    Tween hop;
};

}  // namespace dawn
