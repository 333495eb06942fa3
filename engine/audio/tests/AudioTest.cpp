#include "engine/audio/AudioSource.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <cmath>

#include "engine/base/Types.h"
#include "engine/content/Assets.h"
#include "engine/frame/Frame.h"
#include "engine/scene/World.h"
#include "engine/text/Format.h"

namespace dawn {

TEST(Melody, ReadsNotesChordsAndRests) {
    Melody melody;
    ASSERT_TRUE(TextForm<Melody>::Read("A4 -*2 | A3+C#5/2  Bb4", melody));
    std::string read;
    for (const Melody::Note& note : melody.Notes()) {
        read += Format("{0}:{1}x{2:0} ", note.start, note.beats, note.frequency);
    }
    EXPECT_EQ(read, "0:1x440 3:0.5x220 3:0.5x554 3.5:1x466 ");
    EXPECT_EQ(melody.Beats(), 4.5f);
    for (const char* wrong : {"H4", "A", "A44", "A4*", "A4*0", "A4+", "*2", "a4", "A4/x"}) {
        EXPECT_FALSE(TextForm<Melody>::Read(wrong, melody)) << wrong;
    }
}

class AudioTest : public testing::Test {
protected:
    AudioTest() {
        Types::Get().Clear();
        RegisterAudio(Types::Get());
        Assets::Get().AddText("sounds", R"({ AudioClip: {
            Beep: { tempo: 60, voices: [{ notes: "A4", release: 0 }] },
            Hum: { tempo: 60, seamless: true, voices: [{ notes: "A4*2", release: 1, attack: 0 }] },
        } })");
        beep = Assets::Get().Find<AudioClip>("Beep");
        hum = Assets::Get().Find<AudioClip>("Hum");
        source.output = "Effects";
    }
    ~AudioTest() override { Types::Get().Clear(); }

    float Loudest(float seconds = 0.1f) {
        std::vector<float> heard(static_cast<size_t>(seconds * AudioClip::SampleRate));
        AudioMixer::Get().Mix(heard);
        float loudest = 0;
        for (float sample : heard) loudest = std::max(loudest, std::abs(sample));
        return loudest;
    }

    Frame frame;
    World world;
    AudioSource& source = SceneObject::Create("Radio").Add<AudioSource>();
    AudioClip *beep, *hum;
};

TEST_F(AudioTest, PlaysUntilTheEndOrUntilItIsStopped) {
    source.PlayOneShot(beep);
    source.clip = hum;
    source.loop = true;
    source.Play();
    for (int i = 0; i < 50; ++i) frame.Run(0.1);
    EXPECT_TRUE(source.IsPlaying());
    EXPECT_GT(Loudest(5), 0.5f) << "it begins anew";
    source.Stop();
    EXPECT_FALSE(source.IsPlaying());

    source.loop = false;
    source.Play();
    source.PlayOneShot(beep);
    for (int i = 0; i < 15; ++i) frame.Run(0.1);
    EXPECT_TRUE(source.IsPlaying());
    for (int i = 0; i < 6; ++i) frame.Run(0.1);
    EXPECT_FALSE(source.IsPlaying());

    source.Play();
    source.Owner().SetActive(false);
    EXPECT_FALSE(source.IsPlaying());
    source.Play();
    EXPECT_FALSE(source.IsPlaying());
}

TEST_F(AudioTest, VolumesMultiply) {
    source.PlayOneShot(beep, 0.5f);
    EXPECT_NEAR(Loudest(), 0.5f, 0.01f);
    source.volume = 0.5f;
    EXPECT_NEAR(Loudest(), 0.25f, 0.01f);
    AudioMixer::Get().SetVolume("Effects", -6);
    EXPECT_NEAR(Loudest(), 0.125f, 0.01f);
    AudioMixer::Get().SetVolume("Effects", AudioMixer::Silence);
    EXPECT_EQ(Loudest(), 0);
}

TEST_F(AudioTest, ASeamlessClipHasNoGap) {
    const std::vector<float>& samples = hum->Samples();
    EXPECT_EQ(samples.size(), 2u * AudioClip::SampleRate);
    float start = 0;
    for (size_t i = 0; i < 200; ++i) start = std::max(start, std::abs(samples[i]));
    EXPECT_GT(start, 0.9f) << "the release of its end sounds over its beginning";
}

}  // namespace dawn
