#pragma once

#include <atomic>
#include <memory>
#include <mutex>
#include <span>
#include <string>
#include <unordered_map>
#include <vector>

#include "engine/audio/AudioClip.h"
#include "engine/audio/Performance.h"
#include "engine/scene/Behaviour.h"

namespace dawn {

class Camera;

// Something in the world that sounds.
//
//     source.clip = rain; source.loop = true; source.Play();
//     source.PlayOneShot(thunder, 0.5f);
class AudioSource : public Behaviour {
public:
    Handle<AudioClip> clip;
    bool loop = false;
    bool playsAtOnce = false;  // as soon as it is there
    float volume = 1;          // from 0 to 1, also for what sounds already
    std::string output;        // the name of the mixer's volume that it goes through
    // Metres from which it is as loud as it was made. It is softer further away, and comes from where the camera sees
    // it. At 0 it is heard the same everywhere.
    float reach = 0;

    // Plays the clip from its start.
    void Play();
    // Plays a clip beside whatever else sounds here, `higher` by so many half-tones.
    void PlayOneShot(AudioClip* clip, float volume = 1, float higher = 0);
    void Stop();
    // Whether something still sounds. What is repeated does so until it is stopped.
    bool IsPlaying() const;

    void Describe(Fields& fields) override;

protected:
    void OnEnable() override;
    void OnDisable() override { Stop(); }

private:
    friend class AudioMixer;
    // One playing of a clip: what the thread of the game and that of the loudspeakers tell each other about it.
    struct Playing {
        Playing(std::shared_ptr<const Score> score, bool isRepeated, float higher, uint32_t seed)
            : performance(std::move(score), isRepeated, higher, seed) {}
        std::atomic<float> left = 0, right = 0, room = 0;
        std::atomic<bool> isStopped = false;

        Performance performance;
        float leftNow = -1, rightNow = 0, roomNow = 0;
    };
    struct Sound {
        Handle<AudioClip> clip;
        float volume;
        bool isMain, loop;
        double end;  // of the game's clock; the ear has its own
        std::shared_ptr<Playing> playing;

        bool IsOver() const;
    };
    void Start(Sound sound, float higher);
    static void End(Sound& sound) { sound.playing->isStopped = true; }
    void Follow(float gain, const Camera* camera);

    std::vector<Sound> sounds;
};

// All sources together, and the volumes by which they are mixed. The game changes them as it likes; what is heard of it
// is made elsewhere, so that it never waits for the game.
class AudioMixer {
public:
    static constexpr float Silence = -80;

    AudioMixer();
    static AudioMixer& Get();  // of the running game

    // The volume in decibels. At 0, as at first, sounds are as loud as they were made.
    float Volume(const std::string& output) const;
    void SetVolume(const std::string& output, float decibels) { outputs[output].volume = decibels; }
    float Gain(const std::string& output) const;  // as a factor, with all that makes it softer just now
    // Makes an output softer for that time, gently, so that something else is heard.
    void Hush(const std::string& output, float decibels, float seconds);

    // Sets how far a mood is so, such as "Night", from 0 to 1. Some parts of clips are only heard with theirs.
    void SetMood(const std::string& mood, float level) { *Mood(mood) = level; }
    std::shared_ptr<std::atomic<float>> Mood(const std::string& mood);
    // Sets how long the walls answer, in seconds.
    void SetRoom(float seconds) { roomSeconds = seconds; }

    // Fills in what is heard next, left and right in turn, AudioRate times a second. One thread at a time may call it,
    // while the game goes on in another.
    void Mix(std::span<float> samples);

private:
    friend class AudioSource;
    struct Output {
        float volume = 0, hush = 0, hushNow = 0;
        double hushEnd = 0;
    };
    void Follow();
    void MakeBlock();

    std::unordered_map<std::string, Output> outputs;
    std::unordered_map<std::string, std::shared_ptr<std::atomic<float>>> moods;
    std::vector<Handle<AudioSource>> sources;
    Hiss chance{1};
    Lifetime life;

    std::mutex handover;
    std::vector<std::shared_ptr<AudioSource::Playing>> begun;
    std::atomic<float> roomSeconds = 1.2f;

    // Only the thread that mixes uses these:
    std::vector<std::shared_ptr<AudioSource::Playing>> heard;
    AudioBuffer block;
    size_t place = AudioBlock;  // how much of the block was given away
    Room room;
    Limiter limiter;
};

}  // namespace dawn
