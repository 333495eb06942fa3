#include "engine/audio/AudioSource.h"

#include <algorithm>

#include "engine/base/Types.h"
#include "engine/frame/Frame.h"

namespace dawn {

bool AudioSource::Sound::IsOver() const { return !clip || (!loop && Frame::Get().UnscaledTime() >= end); }

void AudioSource::Play() {
    std::erase_if(sounds, [](const Sound& sound) { return sound.isMain; });
    Start({.clip = clip, .volume = 1, .isMain = true, .loop = loop});
}

void AudioSource::PlayOneShot(AudioClip* played, float howLoud) { Start({.clip = played, .volume = howLoud}); }

void AudioSource::Start(Sound sound) {
    std::erase_if(sounds, [](const Sound& other) { return other.IsOver(); });
    if (!sound.clip || !IsActiveAndEnabled()) return;
    sound.end = Frame::Get().UnscaledTime() + sound.clip->Seconds();
    sounds.push_back(std::move(sound));
}

bool AudioSource::IsPlaying() const {
    return std::ranges::any_of(sounds, [](const Sound& sound) { return !sound.IsOver(); });
}

void AudioSource::OnEnable() { AudioMixer::Get().sources.push_back(this); }

void AudioSource::MixInto(std::span<float> samples, float gain) {
    std::erase_if(sounds, [](const Sound& sound) { return sound.IsOver(); });
    for (Sound& sound : sounds) {
        const std::vector<float>& heard = sound.clip->Samples();
        const float loudness = gain * volume * sound.volume;
        for (float& sample : samples) {
            if (sound.place == heard.size() && sound.loop) sound.place = 0;
            if (sound.place == heard.size()) break;
            sample += loudness * heard[sound.place++];
        }
    }
}

void AudioSource::Describe(Fields& fields) {
    FIELDS(clip, loop);
    FIELD(volume, Between(0, 1));
    FIELDS(output);
    fields.AddAction("Play", [this] { Play(); });
    fields.AddAction("Stop", [this] { Stop(); });
}

AudioMixer& AudioMixer::Get() { return Frame::Get().Own<AudioMixer>(); }

float AudioMixer::Volume(const std::string& output) const {
    auto found = volumes.find(output);
    return found == volumes.end() ? 0 : found->second;
}

void AudioMixer::Mix(std::span<float> samples) {
    std::ranges::fill(samples, 0.0f);
    std::erase_if(sources, [](const auto& source) { return !source || !source->IsActiveAndEnabled(); });
    for (const Handle<AudioSource>& source : sources) {
        const float decibels = Volume(source->output);
        source->MixInto(samples, decibels <= Silence ? 0 : Pow(10, decibels / 20));
    }
    for (float& sample : samples) sample = Clamp(sample, -1, 1);
}

void RegisterAudio(Types& types) {
    types.Add<AudioClip>();
    types.Add<AudioSource>();
}

}  // namespace dawn
