#pragma once

#include <vector>

#include "engine/base/Enums.h"
#include "engine/base/Fields.h"
#include "engine/content/AssetReference.h"
#include "engine/content/Assets.h"
#include "framework/core/MessageRouting.h"

namespace dawn {

class AudioSource;

// What sounds are mixed in. The player can mute music, and everything else together.
#define MIXER_GROUPS(X) X(Music, 0) X(UI, 1) X(Effects, 2)
NAMED_ENUM(MixerGroupId, int32_t, MIXER_GROUPS)

#define AUDIO_CLIP_PLAY_MODES(X)                                       \
    X(Mixer, 0)             /* on the source that its group has */     \
    X(CustomAudioSource, 1) /* on the source of whoever plays it */
NAMED_ENUM(AudioClipPlayMode, int32_t, AUDIO_CLIP_PLAY_MODES)

struct AudioClipInfo {
    AssetReference audioClip;
    float volume = 1;
    bool loop = false;

    void Describe(Fields& fields);
};

// A sound of the game, and how it is played. Animations can name one in their `Visit` events.
class AudioClipConfig : public Asset, public IGameObjectVisitor {
public:
    AudioClipPlayMode mode = AudioClipPlayMode::Mixer;
    MixerGroupId groupId = MixerGroupId::UI;
    float hush = 0;  // decibels by which music gives way to it

    virtual AudioClipInfo GetInfo() = 0;

    void Visit(SceneObject& object) override;
    void Describe(Fields& fields) override;
};

class SingleAudioClipConfig : public AudioClipConfig {
public:
    AudioClipInfo info;

    AudioClipInfo GetInfo() override { return info; }
    void Describe(Fields& fields) override;
};

// Plays one of several sounds, never the same twice in a row.
class RandomAudioClipConfig : public AudioClipConfig {
public:
    std::vector<AudioClipInfo> audioClipInfos;

    AudioClipInfo GetInfo() override;
    void Describe(Fields& fields) override;

private:
    int lastSelectedIndex = -1;
};

// What components and settings hold to be heard. Content names the sound: `click: "Click"`.
//
//     AudioClipPlayback click;
//     click.Play();
struct AudioClipPlayback {
    Handle<AudioClipConfig> config;

    // Plays the sound `higher` by so many half-tones. Silent without a config, and while there is no AudioService.
    void Play(AudioSource* source = nullptr, float higher = 0) const;
};

template <>
struct TextForm<AudioClipPlayback> {
    static constexpr bool exists = true;
    static constexpr const char* expected = "the name of a sound";
    static std::string Write(const AudioClipPlayback& playback) {
        return playback.config ? playback.config->Name() : "";
    }
    static bool Read(std::string_view text, AudioClipPlayback& playback);
    static bool IsThere(std::string_view text) { return TextForm<AssetId>::IsThere(text); }
};

}  // namespace dawn
