#pragma once

#include <array>
#include <map>
#include <string>
#include <vector>

#include "engine/audio/AudioSource.h"
#include "engine/motion/Tween.h"
#include "framework/assets/AddressablesHelper.h"
#include "framework/audio/AudioClipConfig.h"
#include "framework/core/SequenceSSM.h"
#include "framework/core/ServicesRegistry.h"

namespace dawn {

// What the player can mute. The choice outlives the program, under the group's name.
#define SETTINGS_GROUPS(X) X(Music, 0) X(Sounds, 1)
NAMED_ENUM(SettingsGroupId, int32_t, SETTINGS_GROUPS)

struct MixerGroupSettings {
    MixerGroupId groupId = MixerGroupId::Music;
    SettingsGroupId settingsId = SettingsGroupId::Music;
    float unmuteVolume = 0;  // in decibels

    void Describe(Fields& fields);
};

class AudioSettings : public Asset {
public:
    std::vector<MixerGroupSettings> groups;
    AudioClipPlayback playback;  // heard as soon as sounds can be

    void Describe(Fields& fields) override;
};

// Its volume in the AudioMixer has the group's name, which is the output of all sources that belong to it.
class MixerGroup {
public:
    MixerGroup(const MixerGroupSettings& settings, AudioSource& source);

    void Mute();
    void Unmute();
    // These fade the sounds without muting them: a group that is muted stays so.
    void FadeMute(float seconds) { Fade(AudioMixer::Silence, seconds, Ease::InSine); }
    void FadeUnmute(float seconds) { Fade(unmuteVolume, seconds, Ease::OutQuint); }

    // What is repeated goes on while muted, to be heard again afterwards; other sounds are then not played at all.
    void Play(AudioClip& clip, const AudioClipInfo& info, float higher);

private:
    void SetVolume(float decibels);
    void Fade(float decibels, float seconds, Ease ease);

    const std::string output;
    const float unmuteVolume;
    const Handle<AudioSource> source;
    bool isMuted = false;
    Lifetime fading;
};

class SettingsGroup {
public:
    bool IsMuted() const { return isMuted; }
    void Mute() { SetVolumeEnabled(false); }
    void Unmute() { SetVolumeEnabled(true); }
    void SetVolumeEnabled(bool enabled);
    void FadeMute(float seconds) const;
    void FadeUnmute(float seconds) const;

private:
    friend class AudioService;
    std::string volumeKey;
    std::vector<MixerGroup*> mixerGroups;
    bool isMuted = false;
};

// Plays all sounds of the game.
class AudioService : public Behaviour {
public:
    // Lets the game be heard, as AudioSettings and BackgroundMusicSettings say. Without them it stays silent.
    static StackState InitAudioService();

    void Init(const AudioSettings& settings);

    SettingsGroup& GetGroup(SettingsGroupId id) { return settingsGroups.at(static_cast<size_t>(id)); }

    // The clip is loaded first, so the sound may come later. It is dropped if its source is gone by then.
    void Play(AudioClipConfig& config, AudioSource* source = nullptr, float higher = 0);
    // Plays a sound as the nearest AudioClipPlayer at or above the object would.
    void PlayAt(AudioClipConfig& config, const SceneObject& target);

private:
    std::array<SettingsGroup, 2> settingsGroups;
    std::array<std::unique_ptr<MixerGroup>, 3> mixerGroups;
    std::map<std::string, Loaded<AudioClip>> played;  // clips stay once they were heard
};

// Gives the sounds of everything below its object a source of their own.
class AudioClipPlayer : public Behaviour {
public:
    Handle<AudioSource> audioSource;  // on its own object, unless another is set

    AudioSource* Source() const { return audioSource ? audioSource.Get() : Owner().Get<AudioSource>(); }
    void Describe(Fields& fields) override { FIELDS(audioSource); }
};

// Plays when its object appears for the first time.
class AudioClipAutoPlay : public Behaviour {
public:
    AudioClipPlayback playback;
    float delay = 0;

    void Describe(Fields& fields) override;

protected:
    void OnStart() override;
};

class AudioClipMessageReactor : public MessageReactor {
public:
    AudioClipPlayback playback;

    void Describe(Fields& fields) override;

protected:
    void React(const IContextMessage&) override { playback.Play(); }
};

void RegisterAudioService(Types& types);

}  // namespace dawn
