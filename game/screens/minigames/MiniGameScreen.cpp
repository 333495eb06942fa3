#include "game/screens/minigames/MiniGameScreen.h"

#include "engine/audio/AudioSource.h"
#include "engine/canvas/Layout.h"
#include "engine/canvas/Widgets.h"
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

// Red over all of the screen. At first nobody sees it.
static Image& AddDamage(SceneObject& screen) {
    SceneObject& object = SceneObject::Create("damage", &screen);
    object.MakeRect().Stretch();
    object.Add<LayoutElement>().ignored = true;
    Widgets::SetLook(object, "Hurt");
    Image& image = *object.Get<Image>();
    image.takesTaps = false;
    return image;
}

// ---- coming ----

void MiniGameScreen::OnShow() {
    closeButton->Owner().SetActive(CanExitManually());
    closeButton->Clicks().Subscribe(showing, [this] { Hide(); });
}

Task<Handle<SceneObject>> MiniGameScreen::ShowScene(const GameObjectSource* wanted, CancellationToken cancel) {
    if (isLeaving) Leave();  // the last time is not over yet
    if (!damageTaken) damageTaken = &AddDamage(Owner());
    damageTaken->color.a = lastHealthValue = 0;
    TaskSource<> dark;
    curtain.Close([dark] { dark.Complete(); });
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

void MiniGameScreen::Reveal() { curtain.Open(); }

void MiniGameScreen::ShowHealth(float now, float most) {
    health->SetValue(now / most, true);
    AudioMixer::Get().SetMood("Danger", now < most * 0.4f ? 1 : 0);
    if (now < lastHealthValue) {
        damageTween.Kill();
        Sequence flash;
        flash.Append(AlphaTo(damageTaken, 0.4f, damageTransitionTime));
        flash.Append(AlphaTo(damageTaken, 0, damageTransitionTime));
        flash.Play(showing);
        damageTween = flash;
    }
    lastHealthValue = now;
}

// ---- going ----

void MiniGameScreen::OnBackButton() {
    if (CanExitManually()) return Hide(TransitionMode::Inner3);
    if (auto* input = ServicesRegistry::Get<InputController>(); input && IsShowing())
        input->AddBackButtonHandler(*this);
}

// The screen stays until it is dark, and the city appears from there.
void MiniGameScreen::OnElementHidden(UIElementBase&, TransitionMode) {
    isLeaving = true;
    AudioMixer::Get().SetMood("Danger", 0);
    damageTween.Kill();
    curtain.Change([this] {
        Owner().SetActive(false);
        Leave();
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

void MiniGameScreen::Describe(Fields& fields) {
    FIELDS(closeButton, controlArea, health);
    fields.Add("fadeTransitionTime", curtain.transitionTime);
    FIELDS(damageTransitionTime);
}

}  // namespace dawn
