#pragma once

#include <span>
#include <string>
#include <unordered_map>
#include <vector>

#include "engine/audio/AudioClip.h"
#include "engine/scene/Behaviour.h"

namespace dawn {

// Something in the world that sounds.
//
//     source.clip = rain; source.loop = true; source.Play();
//     source.PlayOneShot(thunder, 0.5f);
class AudioSource : public Behaviour {
public:
    Handle<AudioClip> clip;
    bool loop = false;
    float volume = 1;    // from 0 to 1, also for what sounds already
    std::string output;  // the mixer's volume that all of it goes through

    // The clip, from its start.
    void Play();
    // Beside whatever else sounds here.
    void PlayOneShot(AudioClip* clip, float volume = 1);
    void Stop() { sounds.clear(); }
    // Something still sounds. What is repeated does so until it is stopped.
    bool IsPlaying() const;

    void Describe(Fields& fields) override;

protected:
    void OnEnable() override;
    void OnDisable() override { Stop(); }

private:
    friend class AudioMixer;
    struct Sound {
        Handle<AudioClip> clip;
        float volume;
        bool isMain, loop;
        double end;  // of game's clock; the place is the listener's
        size_t place = 0;

        bool IsOver() const;
    };
    void Start(Sound sound);
    void MixInto(std::span<float> samples, float gain);

    std::vector<Sound> sounds;
};

// All sources together, and the volumes by which they are mixed.
class AudioMixer {
public:
    static constexpr float Silence = -80;

    static AudioMixer& Get();  // of the running game

    // In decibels. At 0, as at first, sounds are as loud as they were made.
    float Volume(const std::string& output) const;
    void SetVolume(const std::string& output, float decibels) { volumes[output] = decibels; }

    // For the program that has loudspeakers: what is heard next, AudioClip::SampleRate samples a second.
    void Mix(std::span<float> samples);

private:
    friend class AudioSource;
    std::unordered_map<std::string, float> volumes;
    std::vector<Handle<AudioSource>> sources;
};

}  // namespace dawn
