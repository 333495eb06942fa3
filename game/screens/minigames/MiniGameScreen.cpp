#include "game/screens/minigames/MiniGameScreen.h"

#include "engine/canvas/Layout.h"
#include "engine/motion/Tween.h"
#include "engine/scene/RectTransform.h"
#include "framework/audio/BackgroundMusicController.h"
#include "framework/camera/CameraController.h"

namespace dawn {

static Tween AlphaTo(const Handle<Image>& image, float alpha, float seconds) {
    return To([image] { return image ? image->color.a : 0.0f; },
              [image](float now) {
                  if (image) image->color.a = now;
              },
              alpha, seconds)
        .SetTarget(image)
        .SetTime(TimeKind::Unscaled);
}

static Image& AddVeil(SceneObject& parent, Color color) {
    SceneObject& object = SceneObject::Create("veil", &parent);
    object.MakeRect().Stretch();
    object.Add<LayoutElement>().ignored = true;
    Image& image = object.Add<Image>();
    image.color = color.WithAlpha(0);
    image.keepsShape = image.takesTaps = false;
    return image;
}

void MiniGameScreen::Fade(float alpha, Callback<void()> then) {
    constexpr int OverAll = 900;
    if (!curtain) curtain = &AddVeil(Canvas::Create("Curtain", OverAll).Owner(), Color::Black());
    fading.Renew();
    AlphaTo(curtain, alpha, fadeTransitionTime)
        .OnComplete([this, alpha, then = std::move(then)] {
            if (alpha == 0 && curtain) Destroy(curtain->Owner().Parent());
            if (then) then();
        })
        .Play(fading);
}

// ---- coming ----

Task<Handle<SceneObject>> MiniGameScreen::ShowScene(const GameObjectSource* wanted, CancellationToken cancel) {
    if (isLeaving) Leave();  // the last time is not over yet
    if (!damageTaken) damageTaken = &AddVeil(Owner(), Color::Hex(0xC8241A));
    damageTaken->color.a = lastHealthValue = 0;
    TaskSource<> dark;
    Fade(1, [dark] { dark.Complete(); });
    dark.FailWhenCancelled(cancel);
    co_await dark.Task();
    if (!wanted || wanted->Reference().IsEmpty()) co_return nullptr;
    source = *wanted;
    scene = co_await source.GetGameObjectAsync(nullptr, cancel);
    if (auto* city = ServicesRegistry::Get<ICameraController>()) city->TurnOff();
    auto* music = ServicesRegistry::Get<BackgroundMusicController>();
    if (music && music->Type() != MusicType::Aggressive) {
        music->SetWithFade(MusicType::Aggressive);
        changedMusic = true;
    }
    co_return scene;
}

void MiniGameScreen::Reveal() { Fade(0); }

void MiniGameScreen::FollowHealth(float health) {
    if (health < lastHealthValue) {
        damageTween.Kill();
        Sequence flash;
        flash.Append(AlphaTo(damageTaken, 0.4f, damageTransitionTime));
        flash.Append(AlphaTo(damageTaken, 0, damageTransitionTime));
        flash.Play(showing);
        damageTween = flash;
    }
    lastHealthValue = health;
}

// ---- going ----

void MiniGameScreen::OnBackButton() {
    if (CanExitManually()) return Hide(TransitionMode::Inner3);
    if (auto* input = ServicesRegistry::Get<InputController>(); input && IsShowing()) input->AddBackButtonHandler(*this);
}

// The screen stays until it is dark, and the city appears from there.
void MiniGameScreen::OnElementHidden(UIElementBase&, TransitionMode) {
    isLeaving = true;
    damageTween.Kill();
    Fade(1, [this] {
        Owner().SetActive(false);
        Leave();
        Fade(0);
    });
}

void MiniGameScreen::Leave() {
    if (!std::exchange(isLeaving, false)) return;
    if (auto* city = ServicesRegistry::Get<ICameraController>()) city->TurnOn();
    if (scene) source.Release(scene.Get());
    scene = nullptr;
    auto* music = ServicesRegistry::Get<BackgroundMusicController>();
    if (std::exchange(changedMusic, false) && music) music->SetWithFade(MusicType::Main);
    OnLeft();
}

void MiniGameScreen::OnDestroy() {
    if (curtain) Destroy(curtain->Owner().Parent());
}

void MiniGameScreen::Describe(Fields& fields) {
    fields.Add("closeButton", closeButton);
    fields.Add("controlArea", controlArea);
    fields.Add("fadeTransitionTime", fadeTransitionTime);
    fields.Add("damageTransitionTime", damageTransitionTime);
}

}  // namespace dawn
