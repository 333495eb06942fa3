/*
 * Plays the background music in four layers, each with its own source, and fades between them as
 * the kind of music changes. Main uses a near and a far layer together, the other kinds one layer
 * each. Set switches at once, while SetWithFade lowers what no longer fits and brings in the rest
 * afterwards. A tune put in place of the usual one changes what its layer plays and goes through
 * the same fades. Init must come first, as it gives the layers their sources and the settings.
 */
#include "framework/audio/BackgroundMusicController.h"

#include <algorithm>

#include "engine/audio/AudioSource.h"
#include "engine/scene/Behaviour.h"
#include "framework/core/ServicesRegistry.h"

namespace dawn {

void BackgroundMusicSettings::Describe(Fields& fields) {
    FIELDS(mainLayer, farLayer, aggressiveLayer, battlerLayer);
    FIELD(fadeDuration, AtLeast(0));
    FIELDS(fadeEase);
    FIELD(mainLayerFadeOutVolume, Between(0, 1));
    FIELDS(farLayerVolumeCurve);
}

void BackgroundMusicController::Init(BackgroundMusicSettings& found) {
    ServicesRegistry::Register(UntilDestroyed(), *this);
    settings = &found;
    auto makeLayer = [this](const AudioClipPlayback& playback) -> Layer {
        auto& source = Owner().Add<AudioSource>();
        // These sources are not the mixer group's own, but with its output they follow its volume
        // and muting.
        source.output = NameOf(MixerGroupId::Music);
        // Both start out the same; `usual` stays, so that ChooseTune can return to it.
        return {playback, playback, &source};
    };
    mainLayer = makeLayer(found.mainLayer);
    farLayer = makeLayer(found.farLayer);
    aggressiveLayer = makeLayer(found.aggressiveLayer);
    battlerLayer = makeLayer(found.battlerLayer);
}

// A source that is off also refuses a clip that arrives late.
void BackgroundMusicController::Layer::Toggle(bool on) const {
    source->SetEnabled(on);
    // A layer that is already playing is not started again and keeps its place in the music.
    if (on && !source->IsPlaying()) playback.Play(source.Get());
}

void BackgroundMusicController::Set(MusicType next) {
    type = next;
    mainLayer.Toggle(type == MusicType::Main);
    farLayer.Toggle(type == MusicType::Main);
    aggressiveLayer.Toggle(type == MusicType::Aggressive);
    battlerLayer.Toggle(type == MusicType::Battler);
}

void BackgroundMusicController::SetWithFade(MusicType next) {
    // With None all layers fade out and FadeIn starts nothing.
    type = next;
    if (type != MusicType::Main) {
        Fade(mainLayer, 0);
        Fade(farLayer, 0);
    }
    if (type != MusicType::Aggressive) Fade(aggressiveLayer, 0);
    if (type != MusicType::Battler) Fade(battlerLayer, 0);
    FadeIn();
}

void BackgroundMusicController::FadeIn() {
    if (type == MusicType::Main) FadeCity();
    // The config's volume is scaled by that of all music: 0.5 of a clip at 0.8 fades to 0.4.
    if (type == MusicType::Aggressive) Fade(aggressiveLayer, volume * aggressiveLayer.ClipVolume());
    if (type == MusicType::Battler) Fade(battlerLayer, volume * battlerLayer.ClipVolume());
}

void BackgroundMusicController::FadeCity() {
    // In the city the near layer has its full volume and the far one follows the zoom. Outside,
    // the near one sinks to `mainLayerFadeOutVolume`, unless a screen's tune plays on it, and the
    // far one takes its clip's volume.
    const bool isNear = isInCity || mainLayer.isOfScreen;
    Fade(mainLayer, volume * (isNear ? mainLayer.ClipVolume() : settings->mainLayerFadeOutVolume));
    Fade(farLayer, volume * (isInCity ? settings->farLayerVolumeCurve.At(zoom) : farLayer.ClipVolume()));
}

void BackgroundMusicController::Fade(const Layer& layer, float target) {
    if (target <= 0) {
        FadeTo(layer, 0).OnComplete([&layer] { layer.Toggle(false); }).Play(UntilDestroyed());
        return;
    }
    // Waits until what goes has faded out. With a `fadeDuration` of 1, the new layer starts after
    // one second and is at its target after two.
    Frame::Get().After(UntilDestroyed(), settings->fadeDuration, [this, &layer, target] {
        // Starting a repeated clip sets the source's volume, so the old value is read first and
        // put back afterwards. A silent layer thus rises from 0, and one that plays goes on from
        // where it is.
        const float from = layer.source->IsPlaying() ? layer.source->volume : 0;
        layer.Toggle(true);
        layer.source->volume = from;
        FadeTo(layer, target).Play(UntilDestroyed());
    });
}

Tween BackgroundMusicController::FadeTo(const Layer& layer, float target) const {
    return To([source = layer.source] { return source->volume; },
              [source = layer.source](float now) { source->volume = now; }, target, settings->fadeDuration)
        .SetEase(settings->fadeEase);
}

void BackgroundMusicController::SetVolume(float value) {
    volume = value;
    // The same kind again: its layers fade to the new volume.
    SetWithFade(type);
}

void BackgroundMusicController::StartPlayback() {
    volume = 1;
    Set(MusicType::Main);
}

void BackgroundMusicController::OnCityTabToggle(bool inCity) {
    isInCity = inCity;
    FadeCity();
}

void BackgroundMusicController::OnZoom(float value) {
    // Kept outside the city as well, for FadeCity to use on the return.
    zoom = value;
    if (isInCity) farLayer.source->volume = settings->farLayerVolumeCurve.At(zoom);
}

void BackgroundMusicController::PlayInstead(Lifetime& life, MusicType of, const AudioClipPlayback& tune,
                                            bool isOfScreen) {
    const auto added = tunes.emplace_back(std::make_shared<Tune>(of, tune, isOfScreen));
    ChooseTune(of);
    // The controller may be gone before that life ends, hence the Handle. The shared pointer
    // identifies this very entry, so an equal tune from elsewhere stays in the list.
    life.Add(Subscription([self = Handle<BackgroundMusicController>(this), added] {
        if (!self) return;
        std::erase(self->tunes, added);
        self->ChooseTune(added->type);
    }));
}

void BackgroundMusicController::ChooseTune(MusicType of) {
    // A tune for Main replaces the near layer; the far one keeps its own.
    Layer& layer = of == MusicType::Aggressive ? aggressiveLayer : of == MusicType::Battler ? battlerLayer : mainLayer;
    // Searches from the back, as the latest comes last. If A and then B were added, the end of B
    // brings A back, while the end of A changes nothing.
    const auto latest = std::ranges::find(tunes.rbegin(), tunes.rend(), of, &Tune::type);
    const AudioClipPlayback next = latest == tunes.rend() ? layer.usual : (*latest)->playback;
    layer.isOfScreen = latest != tunes.rend() && (*latest)->isOfScreen;
    // The same sound goes on without a break. `isOfScreen` is set before this, as it can differ
    // even then.
    if (next.config == layer.playback.config) return;
    layer.playback = next;
    // A layer that is not in use just remembers the sound until its kind comes.
    if (type != of) return;
    FadeTo(layer, 0)
        .OnComplete([this, of, &layer] {
            // The source has to stop first, because Toggle would not start the new sound on one
            // that still plays.
            layer.Toggle(false);
            // The kind may have changed during the fade, and this layer must then stay off.
            if (type == of) FadeIn();
        })
        .Play(UntilDestroyed());
}

StackState StartBackgroundMusic(bool shouldPlay) {
    return [shouldPlay] {
        // Looked up when the step runs, so the step that sets up the audio service has to come
        // earlier in the sequence.
        auto* music = ServicesRegistry::Get<BackgroundMusicController>();
        if (shouldPlay && music) music->StartPlayback();
    };
}

}  // namespace dawn
