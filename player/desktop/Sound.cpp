/*
 * Brings the mixer's sound to the loudspeakers, or into WAV files where nobody listens. Sound lets
 * SDL's audio thread pull samples from the mixer, while SoundRecording pulls as many as each frame
 * lasted and keeps them for Save. SaveSounds renders single clips instead, and prints how loud
 * they are. Both ways of saving end in SaveSound.
 */
#include "player/desktop/Sound.h"

#include <SDL2/SDL.h>

#include <cstdio>

#include "engine/audio/AudioSource.h"
#include "engine/audio/Loudness.h"
#include "engine/frame/Frame.h"
#include "engine/system/Files.h"
#include "framework/audio/AudioClipConfig.h"

namespace dawn {

Sound::Sound() {
    // Without a device the game goes on silently: device stays 0, which the destructor tests.
    if (SDL_InitSubSystem(SDL_INIT_AUDIO) != 0 || SDL_GetNumAudioDevices(0) == 0) return;
    SDL_AudioSpec wanted{};
    wanted.freq = AudioRate;
    wanted.format = AUDIO_F32SYS;
    wanted.channels = 2;
    wanted.samples = 2048;  // what other programs may keep the processors for: 40 milliseconds
    wanted.userdata = &AudioMixer::Get();
    wanted.callback = [](void* mixer, Uint8* bytes, int count) {
        // SDL counts bytes, the mixer floats.
        static_cast<AudioMixer*>(mixer)->Mix(
            {reinterpret_cast<float*>(bytes), static_cast<size_t>(count) / sizeof(float)});
    };
    // The final 0 allows no deviation from the wanted format; SDL converts if the hardware
    // differs, so the callback can rely on stereo floats.
    device = SDL_OpenAudioDevice(nullptr, 0, &wanted, nullptr, 0);
    // SDL opens devices paused.
    if (device) SDL_PauseAudioDevice(device, 0);
}

Sound::~Sound() {
    if (device) SDL_CloseAudioDevice(device);
    SDL_QuitSubSystem(SDL_INIT_AUDIO);
}

// ---- for who can't listen ----

bool SaveSound(std::span<const float> samples, const std::string& file) {
    std::string bytes = "RIFF";
    const auto add = [&bytes](int number, int count) {
        // WAV wants the lowest byte first: 36 in four bytes is 36, 0, 0, 0.
        for (int i = 0; i < count; ++i) bytes += static_cast<char>(number >> 8 * i);
    };
    const int size = static_cast<int>(samples.size() * 2);
    // The 36 bytes are what the header still holds after this field: 4 for "WAVE", 24 for the
    // format and 8 for the start of the data.
    add(size + 36, 4);
    bytes += "WAVEfmt ";
    for (const auto& [number, count] : std::initializer_list<std::pair<int, int>>{
             {16, 4}, {1, 2}, {2, 2}, {AudioRate, 4}, {AudioRate * 4, 4}, {4, 2}, {16, 2}}) {
        add(number, count);
    }
    bytes += "data";
    add(size, 4);
    for (float sample : samples) add(ToInt(sample * 32767), 2);
    return ReplaceFile(file, bytes);
}

SoundRecording::SoundRecording() {
    Frame::Get().On(FrameStep::End).Subscribe(life, [this] {
        missing += Frame::Get().UnscaledStep() * AudioRate;
        // Only whole pairs of left and right are mixed, and the fraction is carried on, so the
        // recording doesn't drift from the game's time: 735.6 gives 1470 floats and leaves 0.6.
        const size_t next = static_cast<size_t>(missing) * 2, before = samples.size();
        missing -= static_cast<double>(next / 2);
        samples.resize(before + next);
        AudioMixer::Get().Mix(std::span(samples).subspan(before));
    });
}

bool SoundRecording::Save(const std::string& file) const {
    Loudness loudness;
    loudness.Add(samples);
    std::printf("%s: %.1f decibels\n", file.c_str(), loudness.Average());
    return SaveSound(samples, file);
}

bool SaveSounds(const std::string& name, const std::string& folder) {
    AudioMixer::Get().SetMood("Day", 1);
    std::vector<AudioClipConfig*> sounds = Assets::Get().FindAll<AudioClipConfig>();
    // An empty name keeps all sounds, as it is found in each.
    std::erase_if(sounds, [&](auto* sound) { return sound->Name().find(name) == std::string::npos; });
    const auto measure = [](const std::vector<float>& samples) {
        Loudness loudness;
        loudness.Add(samples);
        return loudness;
    };
    std::puts("decibels   peak  seconds");
    for (AudioClipConfig* sound : sounds) {
        const AudioClipInfo info = sound->GetInfo();
        const auto* clip = Assets::Get().Find<AudioClip>(info.audioClip.guid);
        if (!clip) continue;
        const float seconds = clip->Seconds() + (info.loop ? 0 : 0.8f);
        const std::vector<float> samples = Listen(*clip, seconds, info.volume);
        const Loudness all = measure(samples);
        std::printf("%8.1f %6.2f %8.1f  %s\n", all.Average(), all.Peak(), seconds, sound->Name().c_str());
        std::fflush(stdout);
        if (!SaveSound(samples, folder + "/" + sound->Name() + ".wav")) return false;
        // When just one sound matches, each of its voices is also measured alone, to show which
        // one makes it loud.
        for (size_t i = 0; i < clip->voices.size() && sounds.size() == 1; ++i) {
            const Instrument* instrument = clip->voices[i].instrument.Get();
            const float alone = measure(Listen(*clip, seconds, info.volume, i)).Average();
            std::printf("%8.1f %22s %s\n", alone, "", instrument ? instrument->Name().c_str() : "");
        }
    }
    return true;
}

}  // namespace dawn
