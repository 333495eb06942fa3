/*
 * Plays clips on clicks, on presses of a control, at steps of an animation or on request, and sets
 * how loud sources and the city's music are. The behaviours mostly subscribe once in OnStart, for
 * as long as they live, and the callbacks do the rest. Volumes follow the camera's zoom directly
 * or fade when a screen opens or closes. The two music reactors pass on what they see to the music
 * controller, and set it back when they are destroyed.
 */
#include "framework/presentation/Sounds.h"

#include <algorithm>
#include <limits>

#include "engine/base/Fields.h"
#include "engine/canvas/Controls.h"
#include "framework/audio/BackgroundMusicController.h"
#include "framework/camera/CameraController.h"
#include "framework/input/Clicks.h"
#include "framework/ui/UiManager.h"

namespace dawn {

void PlayAudioClipTweenHandler::HandleSequence(Sequence& sequence, const SequenceStep&, float, const IContext&) const {
    // The callback has its own copy of the playback, so it doesn't need this handler when the
    // sequence gets there.
    sequence.AppendCallback([playback = playback] { playback.Play(); });
}

void PlayAudioClipOnClick::OnStart() {
    SceneObject& source = clickableObject ? *clickableObject : Owner();
    const auto play = [this] { playback.Play(); };
    // The first kind found wins, so an object that is both clickable and a button sounds once for
    // a click.
    if (auto* clickable = source.Get<IClickable>()) clickable->OnClick().Subscribe(UntilDestroyed(), play);
    else if (auto* button = source.Get<Button>()) button->Clicks().Subscribe(UntilDestroyed(), play);
    else if (auto* toggle = source.Get<Toggle>()) toggle->Changes().Subscribe(UntilDestroyed(), play);
}

void ControlSounds::OnStart() {
    auto* control = Owner().GetHereOrAbove<Control>();
    if (!control) return;
    // The state before is kept inside the callback, as a release can be told only by comparing:
    // Pressed to another state sounds, but Pressed to Disabled is silent, since nobody let go.
    control->State().Changes().Subscribe(UntilDestroyed(), [this, wasPressed = false](ControlState state) mutable {
        const bool isPressed = state == ControlState::Pressed;
        if (isPressed) pressed.Play();
        else if (wasPressed && state != ControlState::Disabled) released.Play();
        wasPressed = isPressed;
    });
}

void AudioClipManualPlay::Play() {
    // Drops a sound that is still waiting. With a delay of 0.5, calls at 0 and at 0.3 give one
    // sound, at 0.8.
    waiting.Renew();
    const auto play = [this] { playback.Play(audioSource.Get()); };
    if (delay > 0) Frame::Get().After(waiting, delay, play);
    else play();
}

void AudioClipManualPlay::Stop() {
    // Stops a sound that hasn't begun yet, too. Without a source of its own, one that already
    // plays goes on.
    waiting.Renew();
    if (audioSource) audioSource->Stop();
}

// ---- volumes ----

void AudioSourceVolumeZoomReactor::OnStart() {
    if (!audioSource) audioSource = Owner().Get<AudioSource>();
    const auto* camera = ServicesRegistry::Get<ICameraController>();
    if (!camera || !audioSource) return;
    // The source is tested again at each change, as it may be destroyed before this behaviour is.
    camera->Zoom().ZoomReactive().Subscribe(UntilDestroyed(), [this](float zoom) {
        if (audioSource) audioSource->volume = curve.At(zoom);
    });
}

void AudioSourceVolumeUIReactor::OnStart() {
    if (!audioSource) audioSource = Owner().Get<AudioSource>();
    const auto isScreen = [this](const Handle<UIElementBase>& element) { return element && element->Type() == screen; };
    UiManager& ui = UiManager::Get();
    // Nothing is set at the start: the source keeps its own volume until the screen first shows or
    // hides. With invert, showing fades to 0 and hiding to 1.
    ui.OnAfterShow().Where(isScreen).Subscribe(UntilDestroyed(), [this] { Fade(invert ? 0 : 1); });
    ui.OnAfterHide().Where(isScreen).Subscribe(UntilDestroyed(), [this] { Fade(invert ? 1 : 0); });
}

void AudioSourceVolumeUIReactor::Fade(float volume) {
    // Ends the fade under way, or two would write the same volume. The next line ties the new one
    // to this behaviour's life.
    fading.Renew();
    fading.EndWith(UntilDestroyed());
    // Begins at the present volume: a fade out that has come down to 0.4 when the screen reopens
    // rises from 0.4, without a jump.
    To([source = audioSource] { return source ? source->volume : 0; },
       [source = audioSource](float now) {
           if (source) source->volume = now;
       },
       volume, fadeDuration)
        .SetEase(ease)
        .Play(fading);
}

// ---- music ----

void BackgroundMusicScreenReactor::OnStart() {
    // Shared by the callbacks, which outlive this method.
    auto isInCity = std::make_shared<Property<bool>>();
    const auto update = [this, isInCity] {
        // True while none of the listed screens shows, so with an empty list it stays true.
        isInCity->Set(
            std::ranges::none_of(nonCityScreens, [](UiElementType type) { return UiManager::Get().IsShowing(type); }));
    };
    // Has to come before the subscription, so that the listener doesn't meet the default value
    // first.
    update();
    isInCity->Subscribe(UntilDestroyed(), [](bool inCity) {
        if (auto* music = ServicesRegistry::Get<BackgroundMusicController>()) music->OnCityTabToggle(inCity);
    });
    UiManager::Get().OnAfterShow().Subscribe(UntilDestroyed(), update);
    UiManager::Get().OnAfterHide().Subscribe(UntilDestroyed(), update);
}

void BackgroundMusicScreenReactor::OnDestroy() {
    // Otherwise the music would stay as it was under an open screen, with nobody left to change it
    // back.
    if (auto* music = ServicesRegistry::Get<BackgroundMusicController>()) music->OnCityTabToggle(true);
}

static void TellMusic(float zoom) {
    if (auto* music = ServicesRegistry::Get<BackgroundMusicController>()) music->OnZoom(zoom);
}

void BackgroundMusicZoomReactor::OnStart() {
    const auto* camera = ServicesRegistry::Get<ICameraController>();
    if (camera) camera->Zoom().ZoomReactive().Subscribe(UntilDestroyed(), &TellMusic);
}

// Leaves the music as for a camera that is as far away as can be, rather than at the last zoom.
void BackgroundMusicZoomReactor::OnDestroy() { TellMusic(std::numeric_limits<float>::max()); }

// ---- fields ----

void AudioClipEffectHandler::Describe(Fields& fields) {
    Behaviour::Describe(fields);
    FIELDS(sound);
}
void PlayAudioClipTweenHandler::Describe(Fields& fields) { FIELDS(playback); }
void AudioClipShowHideHandler::Describe(Fields& fields) {
    Behaviour::Describe(fields);
    FIELDS(showClip, hideClip, showMode, hideMode);
}
void ControlSounds::Describe(Fields& fields) { FIELDS(pressed, released); }
void PlayAudioClipOnClick::Describe(Fields& fields) {
    Behaviour::Describe(fields);
    FIELDS(clickableObject, playback);
}
void AudioClipManualPlay::Describe(Fields& fields) {
    Behaviour::Describe(fields);
    FIELDS(audioSource, playback, delay);
    // Beside its fields it offers both methods by name.
    fields.AddAction("Play", [this] { Play(); });
    fields.AddAction("Stop", [this] { Stop(); });
}
void AudioSourceVolumeZoomReactor::Describe(Fields& fields) {
    Behaviour::Describe(fields);
    FIELDS(audioSource, curve);
}
void AudioSourceVolumeUIReactor::Describe(Fields& fields) {
    Behaviour::Describe(fields);
    FIELDS(audioSource, screen, invert, fadeDuration, ease);
}
void BackgroundMusicScreenReactor::Describe(Fields& fields) {
    Behaviour::Describe(fields);
    FIELDS(nonCityScreens);
}

}  // namespace dawn
