/*
 * Describes the settings of sounds with their limits, and hands a config to the AudioService when
 * something wants it heard.
 */
#include "framework/audio/AudioClipConfig.h"

#include "engine/random/Random.h"
#include "framework/audio/AudioService.h"

namespace dawn {

void AudioClipInfo::Describe(Fields& fields) {
    FIELD(audioClip, Required());
    FIELD(volume, Between(0, 1));
    FIELDS(loop);
}

void AudioClipConfig::Describe(Fields& fields) {
    FIELDS(mode, groupId);
    FIELD(hush, Between(0, 40));
}

void AudioClipConfig::Visit(SceneObject& object) {
    if (auto* service = ServicesRegistry::Get<AudioService>()) service->PlayAt(*this, object);
}

void SingleAudioClipConfig::Describe(Fields& fields) {
    AudioClipConfig::Describe(fields);
    // The info's fields stand among the config's own, so content writes `audioClip` beside `mode`.
    info.Describe(fields);
}

void RandomAudioClipConfig::Describe(Fields& fields) {
    AudioClipConfig::Describe(fields);
    FIELD(audioClipInfos, AtLeast(1));
}

AudioClipInfo RandomAudioClipConfig::GetInfo() {
    const int count = static_cast<int>(audioClipInfos.size());
    int index = 0;
    // Draws again while the result equals the last one. A single sound would repeat this forever,
    // hence the check of `count`; the initial -1 rules out nothing.
    do {
        index = Random::Engine().Int(0, count);
    } while (count > 1 && index == lastSelectedIndex);
    lastSelectedIndex = index;
    return audioClipInfos.at(static_cast<size_t>(index));
}

void AudioClipPlayback::Play(AudioSource* source, float higher) const {
    auto* service = ServicesRegistry::Get<AudioService>();
    if (config && service) service->Play(*config, source, higher);
}

bool TextForm<AudioClipPlayback>::Read(std::string_view text, AudioClipPlayback& playback) {
    playback.config = Assets::Get().Find<AudioClipConfig>(text);
    // Reading succeeds whatever Find returned; IsThere answers whether the name exists.
    return true;
}

}  // namespace dawn
