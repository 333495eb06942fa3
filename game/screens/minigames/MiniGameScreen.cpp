/*
 * Leads a mini game in and out behind a dark curtain. ShowScene closes the curtain, loads the
 * scene, and switches off the city's camera and day light; Reveal opens the curtain again. During
 * play ShowHealth drives the bar, the danger mood and the red flash. Hiding starts the way back:
 * Leave undoes what ShowScene changed, once the curtain is dark, when a loading starts, or when
 * the next scene is wanted, whichever comes first.
 */
#include "game/screens/minigames/MiniGameScreen.h"

#include <algorithm>

#include "engine/audio/AudioSource.h"
#include "engine/canvas/Layout.h"
#include "engine/frame/ShortSteps.h"
#include "engine/motion/Tween.h"
#include "engine/scene/RectTransform.h"
#include "framework/audio/BackgroundMusicController.h"
#include "framework/camera/CameraController.h"
#include "framework/daynight/DayNight.h"
#include "framework/session/RunningGame.h"

namespace dawn {

// The glow can vanish while the tween runs, so both functions test the handle. Unscaled time keeps
// the flash at its speed when the game is slowed or paused.
static Tween StrengthTo(const Handle<EdgeGlow>& glow, float strength, float seconds) {
    return To([glow] { return glow ? glow->strength : 0.0f; },
              [glow](float now) {
                  if (glow) glow->strength = now;
              },
              strength, seconds)
        .SetTarget(glow)
        .SetTime(TimeKind::Unscaled);
}

// Adds a red glow around the screen, which nobody sees at first.
static EdgeGlow& AddDamage(SceneObject& screen) {
    SceneObject& object = SceneObject::Create("damage", &screen);
    object.MakeRect().Stretch();
    // Kept out of the layout, or the glow would take a place among the screen's other elements.
    object.Add<LayoutElement>().ignored = true;
    EdgeGlow& glow = object.Add<EdgeGlow>();
    glow.edgeColor = Color::Hex(0xC8241A);
    glow.innerColor = Color::Hex(0xF0502E);
    return glow;
}

// ---- coming ----

void MiniGameScreen::OnShow() { closeButton->Owner().SetActive(CanExitManually()); }

Task<Handle<SceneObject>> MiniGameScreen::ShowScene(const GameObjectSource* wanted, CancellationToken cancel) {
    // Must come before the new scene is loaded, as Leave releases the scene still held and would
    // otherwise release the new one.
    if (isLeaving) Leave();  // the last time is not over yet
    if (!damageTaken) damageTaken = &AddDamage(Owner());
    damageTaken->strength = 0;
    lastHealthValue.reset();
    TaskSource<> dark;
    curtain.Close([dark] { dark.Complete(); });
    // A cancelled wait fails here and doesn't hang until the curtain is closed.
    dark.FailWhenCancelled(cancel);
    co_await dark.Task();
    // Without a scene to load the city stays as it is, but the curtain is closed already.
    if (!wanted || wanted->Reference().IsEmpty()) co_return nullptr;
    source = *wanted;
    scene = co_await source.GetGameObjectAsync(nullptr, cancel);
    playing.Renew();
    KeepStepsShort(playing);
    if (auto* city = ServicesRegistry::Get<ICameraController>()) city->TurnOff();
    // By night, too, one sees who comes.
    if (auto* light = ServicesRegistry::Get<DayNightMaterialsController>()) light->Deactivate();
    auto* music = ServicesRegistry::Get<BackgroundMusicController>();
    if (music && music->Type() != MusicType::Aggressive) {
        music->SetWithFade(MusicType::Aggressive);
        // Remembered so that Leave restores the music only if it was changed here.
        changedMusic = true;
    }
    co_return scene;
}

void MiniGameScreen::Reveal() { curtain.Open(); }

void MiniGameScreen::ShowHealth(float now, float most) {
    health->SetValue(now / most, lastHealthValue.has_value());
    // The danger mood sets in below 40 percent: 30 of 100 sets it, 50 of 100 clears it.
    AudioMixer::Get().SetMood("Danger", now < most * 0.4f ? 1 : 0);
    // Stores the new value and compares it with the old one. The first value is compared with
    // itself, so it never counts as a blow.
    const bool isHurt = now < std::exchange(lastHealthValue, now).value_or(now);
    // More than three flashes in a second can cause seizures, however many blows there are.
    if (!isHurt || damageTween.IsPlaying()) return;
    Sequence flash;
    flash.Append(StrengthTo(damageTaken, 1, damageTransitionTime));
    flash.Append(StrengthTo(damageTaken, 0, damageTransitionTime));
    // Fills each flash up to at least 0.4 seconds: with transitions of 0.1 the pause is 0.2. Since
    // a running flash blocks the next, there are at most 2.5 in a second.
    flash.AppendInterval(std::max(0.4f - 2 * damageTransitionTime, 0.0f));
    flash.Play(showing);
    damageTween = flash;
}

// ---- going ----

void MiniGameScreen::OnBackButton() {
    if (CanExitManually()) Hide(TransitionMode::Inner3);
}

// The screen stays until it is dark, and the city appears from there.
void MiniGameScreen::OnElementHidden(UIElementBase&, TransitionMode) {
    // Set before the curtain and the loading are asked, since either may call Leave, which does
    // nothing without this flag.
    isLeaving = true;
    AudioMixer::Get().SetMood("Danger", 0);
    damageTween.Kill();
    curtain.Change([this] {
        Owner().SetActive(false);
        Leave();
    });
    // A loading doesn't wait for that.
    RunningGame::Get().isLoading.Stream().First(std::identity()).Subscribe(leaving, [this] {
        curtain.Open();
        Leave();
    });
}

void MiniGameScreen::Leave() {
    // Taking the flag back lets only the first caller through, so nothing is released or turned on
    // twice.
    if (!std::exchange(isLeaving, false)) return;
    // Drops the wait for a loading and all that was bound to the play.
    leaving.Renew();
    playing.Renew();
    if (auto* city = ServicesRegistry::Get<ICameraController>()) city->TurnOn();
    auto* light = ServicesRegistry::Get<DayNightMaterialsController>();
    // The day light returns only where a time of day is running.
    if (light && IntradayTimeController::Current()) light->Activate();
    if (scene) source.Release(scene.Get());
    scene = nullptr;
    auto* music = ServicesRegistry::Get<BackgroundMusicController>();
    if (std::exchange(changedMusic, false) && music) music->SetWithFade(MusicType::Main);
    OnLeft();
}

void MiniGameScreen::Describe(Fields& fields) {
    FIELDS(closeButton, controlArea, health);
    // Added by hand, because the field's name differs from the curtain's member that holds the
    // value.
    fields.Add("fadeTransitionTime", curtain.transitionTime);
    FIELDS(damageTransitionTime);
}

}  // namespace dawn
