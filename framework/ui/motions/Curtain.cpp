/*
 * Fades a black image in and out on a canvas of its own, which is made when first needed and
 * destroyed once it has faded out. Close, Open and Begin come down to Fade, where one lifetime
 * holds the running tween, so a later fade ends the one before, callback included.
 */
#include "framework/ui/motions/Curtain.h"

#include "engine/canvas/Widgets.h"
#include "engine/scene/RectTransform.h"
#include "engine/scene/World.h"
#include "framework/ui/UiManager.h"
#include "framework/ui/motions/Motions.h"

namespace dawn {

static CanvasGroup& MakeBlack() {
    SceneObject& canvas = Canvas::Create("Curtain", UiManager::Get().LastSortingOrder() + 1).Owner();
    SceneObject& object = SceneObject::Create("Black", &canvas);
    World::Get().KeepAcrossScenes(canvas);  // one place may go below it, and another come
    object.MakeRect().Stretch();
    Widgets::SetLook(object, "Black");
    object.Get<Image>()->takesTaps = false;
    CanvasGroup& group = canvas.Add<CanvasGroup>();
    group.alpha = 0;
    return group;
}

Curtain::~Curtain() {
    if (black) Destroy(&black->Owner());
}

void Curtain::Fade(float alpha, Callback<void()> then, float delay) {
    fading.Renew();
    FadeTo(black, alpha, transitionTime)
        .SetDelay(delay)
        .SetTime(TimeKind::Unscaled)
        .OnComplete(std::move(then))
        .Play(fading);
}

void Curtain::Close(Callback<void()> whenDark) {
    if (!black) black = &MakeBlack();
    Fade(1, std::move(whenDark));
}

void Curtain::Open(float delay) {
    if (!black) return;
    Fade(
        0,
        [this] {
            if (black) Destroy(&black->Owner());
        },
        delay);
}

void Curtain::Begin(float dark) {
    if (!black) black = &MakeBlack();
    black->alpha = 1;
    // The black may have been made before other screens opened, so its order is taken anew.
    black->Owner().Get<Canvas>()->order = UiManager::Get().LastSortingOrder() + 1;
    Open(dark);
}

void Curtain::Change(Callback<void()> view) {
    Close([this, view = std::move(view)] {
        // Opening comes first: a Close or Change called within view then ends this opening, and
        // not the other way round.
        Open();
        view();
    });
}

}  // namespace dawn
