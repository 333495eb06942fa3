#pragma once

#include "engine/motion/Curve.h"
#include "engine/motion/Tween.h"
#include "framework/audio/AudioClipConfig.h"
#include "framework/core/SequenceSSM.h"

namespace dawn {

class AudioSource;

#define MUSIC_TYPES(X) X(None, -1) X(Main, 0) X(Aggressive, 1) X(Battler, 2)
NAMED_ENUM(MusicType, int32_t, MUSIC_TYPES)

// The music's layers are repeated sounds that take their source from whoever plays them.
class BackgroundMusicSettings : public Asset {
public:
    // The city has a near and a far layer.
    AudioClipPlayback mainLayer, farLayer, aggressiveLayer, battlerLayer;
    float fadeDuration = 1;
    Ease fadeEase = Ease::InOutQuad;
    float mainLayerFadeOutVolume = 0.2f;  // while a screen covers the city
    Curve farLayerVolumeCurve;            // by the camera's zoom

    void Describe(Fields& fields) override;
};

class BackgroundMusicController : public Behaviour {
public:
    void Init(BackgroundMusicSettings& settings);

    MusicType Type() const { return type; }
    // Changes the music at once.
    void Set(MusicType type);
    // What goes fades out first, then what comes fades in.
    void SetWithFade(MusicType type);
    // How loud all music is, from 0 to 1.
    void SetVolume(float volume);
    void StartPlayback();

    void OnCityTabToggle(bool inCity);
    void OnZoom(float zoom);
    // Plays a tune in place of the usual music of that kind, until the end of that life. The latest one counts. That
    // of a screen is as loud as the city's is without a screen.
    void PlayInstead(Lifetime& life, MusicType of, const AudioClipPlayback& tune, bool isOfScreen);

private:
    struct Tune {
        MusicType type;
        AudioClipPlayback playback;
        bool isOfScreen;
    };
    struct Layer {
        AudioClipPlayback playback, usual;
        Handle<AudioSource> source;
        bool isOfScreen = false;

        float ClipVolume() const { return playback.config ? playback.config->GetInfo().volume : 0; }
        void Toggle(bool on) const;
    };
    void Fade(const Layer& layer, float volume);
    Tween FadeTo(const Layer& layer, float volume) const;
    void FadeCity();
    void FadeIn();
    void ChooseTune(MusicType of);

    Handle<BackgroundMusicSettings> settings;
    Layer mainLayer, farLayer, aggressiveLayer, battlerLayer;
    MusicType type = MusicType::None;
    float zoom = 0, volume = 1;
    bool isInCity = false;
    std::vector<std::shared_ptr<Tune>> tunes;
};

// A step of a sequence that begins the music, or leaves it silent.
StackState StartBackgroundMusic(bool shouldPlay);

}  // namespace dawn
