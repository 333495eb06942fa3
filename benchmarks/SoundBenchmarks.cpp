/*
 * Measures how long the mixer needs to compute one second of stereo sound while the given clips
 * play in a loop. Each round runs a frame, in which the mixer follows its sources, and then fills
 * the buffer.
 */
#include <benchmark/benchmark.h>

#include "engine/audio/AudioSource.h"
#include "engine/base/Types.h"
#include "engine/content/Assets.h"
#include "engine/scene/World.h"
#include "framework/audio/AudioService.h"

namespace dawn {
namespace {

// Music and all that is heard around it, for a second. 30 milliseconds are 3 % of one processor.
void ASecondOfSound(benchmark::State& state, std::initializer_list<const char*> clips) {
    // The mixer belongs to the frame, so each benchmark starts with a new one.
    Frame frame;
    World world;
    Types::Get().Clear();
    RegisterAudio(Types::Get());
    RegisterAudioService(Types::Get());
    Assets::Get().AddFolder("content/audio");
    // Moods start at 0; at 1 the voices tied to them are heard in full.
    for (const char* mood : {"Day", "Night", "Work", "Meal", "Power", "Danger"}) AudioMixer::Get().SetMood(mood, 1);
    for (const char* clip : clips) {
        auto& source = SceneObject::Create(clip).Add<AudioSource>();
        source.clip = Assets::Get().Find<AudioClip>(clip);
        source.loop = true;
        source.Play();
    }
    // Two samples for each moment, left and right.
    std::vector<float> heard(AudioRate * 2);
    for (auto _ : state) {
        frame.Run(0.25);
        AudioMixer::Get().Mix(heard);
    }
    Types::Get().Clear();
}
BENCHMARK_CAPTURE(ASecondOfSound, city,
                  {"DawnMusicClip", "WastelandMusicClip", "DawnAirClip", "FireClip", "GeneratorClip", "WorkshopClip",
                   "KitchenClip", "PumpClip", "WaterClip"})
    ->Iterations(180);
BENCHMARK_CAPTURE(ASecondOfSound, battle, {"BattleMusicClip", "PlainAirClip"})->Iterations(180);

}  // namespace
}  // namespace dawn
