#include "player/desktop/Sound.h"

#include <SDL2/SDL.h>

#include "engine/audio/AudioSource.h"

namespace dawn {

Sound::Sound() {
    if (SDL_InitSubSystem(SDL_INIT_AUDIO) != 0 || SDL_GetNumAudioDevices(0) == 0) return;
    SDL_AudioSpec wanted{};
    wanted.freq = AudioClip::SampleRate;
    wanted.format = AUDIO_F32SYS;
    wanted.channels = 1;
    wanted.samples = 512;
    device = SDL_OpenAudioDevice(nullptr, 0, &wanted, nullptr, 0);
    if (device) SDL_PauseAudioDevice(device, 0);
}

Sound::~Sound() {
    if (device) SDL_CloseAudioDevice(device);
    SDL_QuitSubSystem(SDL_INIT_AUDIO);
}

void Sound::Play() {
    constexpr size_t Ahead = AudioClip::SampleRate / 15;  // longer than a frame takes
    if (!device) return;
    const size_t waiting = SDL_GetQueuedAudioSize(device) / sizeof(float);
    if (waiting >= Ahead) return;
    samples.assign(Ahead - waiting, 0);
    AudioMixer::Get().Mix(samples);
    SDL_QueueAudio(device, samples.data(), static_cast<uint32_t>(samples.size() * sizeof(float)));
}

}  // namespace dawn
