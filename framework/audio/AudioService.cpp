/*
 * Sets up the audio service from content and plays clips through it. Each configured mixer group
 * gets a source of its own and is assigned to a settings group, which mutes its mixer groups
 * together and stores the player's choice on the device. A sound goes from its config through the
 * loading of its clip to the source of its mixer group or of whoever plays it. Init has to run
 * first, since it makes the groups and applies the stored choices.
 */
#include "framework/audio/AudioService.h"

#include "engine/base/Types.h"
#include "engine/scene/World.h"
#include "engine/system/Device.h"
#include "framework/audio/BackgroundMusicController.h"
#include "framework/audio/SoundsOfPlaces.h"

namespace dawn {

void MixerGroupSettings::Describe(Fields& fields) {
    FIELDS(groupId, settingsId);
    FIELD(unmuteVolume, Between(AudioMixer::Silence, 20));
}

void AudioSettings::Describe(Fields& fields) { FIELDS(groups, playback); }

// ---- groups ----

MixerGroup::MixerGroup(const MixerGroupSettings& settings, AudioSource& source)
    : output(NameOf(settings.groupId)), unmuteVolume(settings.unmuteVolume), source(&source) {
    source.output = output;
}

void MixerGroup::SetVolume(float decibels) { AudioMixer::Get().SetVolume(output, decibels); }

void MixerGroup::Mute() {
    // Ends a running fade, which would otherwise go on setting the volume and make the muted group
    // heard again.
    fading.Renew();
    SetVolume(AudioMixer::Silence);
    isMuted = true;
}

void MixerGroup::Unmute() {
    fading.Renew();
    SetVolume(unmuteVolume);
    isMuted = false;
}

void MixerGroup::Fade(float decibels, float seconds, Ease ease) {
    // A fade would raise the volume of a group that the player has muted.
    if (isMuted) return;
    fading.Renew();
    To([this] { return AudioMixer::Get().Volume(output); }, [this](float now) { SetVolume(now); }, decibels, seconds)
        .SetEase(ease)
        .Play(fading);
}

namespace {
// A repeated clip takes over the source, with its clip and volume, and ignores `higher`. Others
// are played as one-shots and leave these settings alone.
void PlayOn(AudioSource& source, AudioClip& clip, const AudioClipInfo& info, float higher) {
    if (!info.loop) return source.PlayOneShot(&clip, info.volume, higher);
    source.clip = &clip;
    source.loop = true;
    source.volume = info.volume;
    source.Play();
}
}  // namespace

void MixerGroup::Play(AudioClip& clip, const AudioClipInfo& info, float higher) {
    if (source && (info.loop || !isMuted)) PlayOn(*source, clip, info, higher);
}

void SettingsGroup::SetVolumeEnabled(bool enabled) {
    for (MixerGroup* group : mixerGroups) enabled ? group->Unmute() : group->Mute();
    Device::Get().settings.Set(volumeKey, enabled ? 1 : 0);
    isMuted = !enabled;
}

void SettingsGroup::FadeMute(float seconds) const {
    for (MixerGroup* group : mixerGroups) group->FadeMute(seconds);
}

void SettingsGroup::FadeUnmute(float seconds) const {
    for (MixerGroup* group : mixerGroups) group->FadeUnmute(seconds);
}

// ---- the service ----

StackState AudioService::InitAudioService() {
    return [] {
        const auto* settings = Assets::Get().FindUnique<AudioSettings>();
        // Leaves without music too, as its controller would live on the same object.
        if (!settings) return;
        SceneObject& object = SceneObject::Create("Audio");
        World::Get().KeepAcrossScenes(object);
        object.Add<AudioService>().Init(*settings);
        auto* music = Assets::Get().FindUnique<BackgroundMusicSettings>();
        if (music) object.Add<BackgroundMusicController>().Init(*music);
    };
}

void AudioService::Init(const AudioSettings& settings) {
    ServicesRegistry::Register(UntilDestroyed(), *this);
    // The names are the keys of the stored choices, so they must be set before the last loop reads
    // and writes them.
    for (SettingsGroupId id : ValuesOf<SettingsGroupId>()) GetGroup(id).volumeKey = NameOf(id);
    for (const MixerGroupSettings& group : settings.groups) {
        auto& made = mixerGroups.at(static_cast<size_t>(group.groupId));
        made = std::make_unique<MixerGroup>(group, Owner().Add<AudioSource>());
        // The settings group just points to the mixer group; the array of the service owns it.
        GetGroup(group.settingsId).mixerGroups.push_back(made.get());
    }
    for (SettingsGroup& group : settingsGroups) {
        // Without a stored choice the default of 1 leaves the group audible.
        group.SetVolumeEnabled(Device::Get().settings.Get(group.volumeKey, 1) >= 1);
    }
    // Comes last, so that the first sound already finds its group and respects the player's
    // choice.
    settings.playback.Play();
}

void AudioService::Play(AudioClipConfig& config, AudioSource* source, float higher) {
    // The values are copied before loading starts, so later changes to the config do not matter.
    // GetInfo is asked once per call, which matters for a random config, where each call draws
    // anew. The source is kept as a Handle to notice when it has gone in the meantime.
    Start(UntilDestroyed(),
          [this, info = config.GetInfo(), mode = config.mode, group = config.groupId, hush = config.hush, higher,
           source = Handle<AudioSource>(source)](CancellationToken cancel) -> Task<> {
              Loaded<AudioClip> clip =
                  co_await AddressablesHelper::Get().GetAssetAsync<AudioClip>(info.audioClip, cancel);
              // `clip` ends with this task while the sound may still be heard, so the map holds it
              // from here on.
              played[info.audioClip.RuntimeKey()] = clip;
              const auto& mixerGroup = mixerGroups.at(static_cast<size_t>(group));
              // A group that AudioSettings does not list has no entry here, and its sounds are
              // left out.
              if (mode == AudioClipPlayMode::Mixer && mixerGroup) mixerGroup->Play(*clip, info, higher);
              if (mode == AudioClipPlayMode::CustomAudioSource && source) PlayOn(*source, *clip, info, higher);
              if (hush > 0) AudioMixer::Get().Hush(NameOf(MixerGroupId::Music), hush, clip->Seconds());
          });
}

void AudioService::PlayAt(AudioClipConfig& config, const SceneObject& target) {
    const auto* player = target.GetHereOrAbove<AudioClipPlayer>();
    // Without a player there is no source, which silences configs that want a custom one; those of
    // the mixer are played as usual.
    Play(config, player ? player->Source() : nullptr);
}

void AudioClipAutoPlay::Describe(Fields& fields) { FIELDS(playback, delay); }

void AudioClipAutoPlay::OnStart() {
    if (delay <= 0) return playback.Play();
    // If the component is disabled before the delay is over, the sound is dropped.
    Frame::Get().After(WhileEnabled(), delay, [this] { playback.Play(); });
}

void AudioClipMessageReactor::Describe(Fields& fields) {
    MessageReactor::Describe(fields);
    FIELDS(playback);
}

void RegisterAudioService(Types& types) {
    types.Add<AudioSettings>();
    types.Add<SingleAudioClipConfig>();
    types.Add<RandomAudioClipConfig>();
    types.Add<BackgroundMusicSettings>();
    types.Add<TuneOfPlace>();
    types.Add<AirOfPlace>();
    types.Add<AudioClipPlayer>();
    types.Add<AudioClipAutoPlay>();
    types.Add<AudioClipMessageReactor>();
}

}  // namespace dawn
