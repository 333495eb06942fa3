#include "player/desktop/Sound.h"

#include <SDL2/SDL.h>

#include "engine/audio/AudioSource.h"
#include "engine/frame/Frame.h"
#include "engine/system/Files.h"

namespace dawn {

Sound::Sound() {
    if (SDL_InitSubSystem(SDL_INIT_AUDIO) != 0 || SDL_GetNumAudioDevices(0) == 0) return;
    SDL_AudioSpec wanted{};
    wanted.freq = AudioRate;
    wanted.format = AUDIO_F32SYS;
    wanted.channels = 2;
    wanted.samples = 1024;
    wanted.userdata = &AudioMixer::Get();
    wanted.callback = [](void* mixer, Uint8* bytes, int count) {
        static_cast<AudioMixer*>(mixer)->Mix(
            {reinterpret_cast<float*>(bytes), static_cast<size_t>(count) / sizeof(float)});
    };
    device = SDL_OpenAudioDevice(nullptr, 0, &wanted, nullptr, 0);
    if (device) SDL_PauseAudioDevice(device, 0);
}

Sound::~Sound() {
    if (device) SDL_CloseAudioDevice(device);
    SDL_QuitSubSystem(SDL_INIT_AUDIO);
}

// ---- for who can't listen ----

SoundRecording::SoundRecording() {
    Frame::Get().On(FrameStep::End).Subscribe(life, [this] {
        missing += Frame::Get().UnscaledStep() * AudioRate;
        std::vector<float> heard(static_cast<size_t>(missing) * 2);
        missing -= static_cast<double>(heard.size() / 2);
        AudioMixer::Get().Mix(heard);
        for (float sample : heard) Add(ToInt(sample * 32767), 2);
    });
}

void SoundRecording::Add(int number, int byteCount) {
    for (int i = 0; i < byteCount; ++i) bytes += static_cast<char>(number >> 8 * i);
}

bool SoundRecording::Save(const std::string& file) {
    std::string heard = std::exchange(bytes, "RIFF");
    const int size = static_cast<int>(heard.size());
    Add(size + 36, 4);
    bytes += "WAVEfmt ";
    for (const auto& [number, count] : std::initializer_list<std::pair<int, int>>{
             {16, 4}, {1, 2}, {2, 2}, {AudioRate, 4}, {AudioRate * 4, 4}, {4, 2}, {16, 2}}) {
        Add(number, count);
    }
    bytes += "data";
    Add(size, 4);
    return ReplaceFile(file, std::exchange(bytes, "") + heard);
}

}  // namespace dawn
