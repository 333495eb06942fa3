/*
 * Checks the audio from written notes to mixed samples: how melodies and harmonies are read, how a
 * clip becomes a score, and what is heard of a source. Time moves in two ways here: frame.Run
 * takes the game forward, while Loudest draws sound from the mixer and gives its peaks. Tests that
 * change a volume or a mood therefore draw some sound and drop it before they measure.
 */
#include "engine/audio/AudioSource.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <cmath>

#include "engine/base/Types.h"
#include "engine/camera/Camera.h"
#include "engine/content/Assets.h"
#include "engine/frame/Frame.h"
#include "engine/scene/World.h"
#include "engine/text/Format.h"

namespace dawn {

TEST(Melody, ReadsNotesChordsAndRests) {
    Melody melody;
    ASSERT_TRUE(TextForm<Melody>::Read("A4 -*2 | A3+C#5!/2  Bb4? 8", melody));
    std::string read;
    for (const Melody::Note& note : melody.Notes()) {
        read += Format("{0}:{1}x{2}", note.start, note.beats, note.step ? note.step : note.halfTone);
        read += std::string(note.strength > 1 ? "!" : "") + (note.isRare ? "? " : " ");
    }
    // The rest takes 2 beats, so the chord starts at 1 + 2 = 3. Its two notes share the start, the
    // half beat and the strength, and the bar line takes no time.
    EXPECT_EQ(read, "0:1x57 3:0.5x45! 3:0.5x61! 3.5:1x58? 4.5:1x8 ");
    EXPECT_EQ(melody.Beats(), 5.5f);
    for (const char* wrong : {"H4", "A", "A44", "A4*", "A4*0", "A4+", "*2", "a4", "A4/x", "0", "5x", "99"}) {
        EXPECT_FALSE(TextForm<Melody>::Read(wrong, melody)) << wrong;
    }
    Harmony harmony;
    ASSERT_TRUE(TextForm<Harmony>::Read("Dm*4 Bb7*2 | F#", harmony));
    EXPECT_EQ(harmony.Beats(), 7);
    // Dm covers the beats from 0 to 4 and Bb7 those up to 6, so beat 6 itself belongs to F#.
    EXPECT_EQ(harmony.At(3.9f).root, 2);
    EXPECT_EQ(harmony.At(6).root, 6);
    EXPECT_FALSE(TextForm<Harmony>::Read("Dx", harmony));
}

class AudioTest : public testing::Test {
protected:
    AudioTest() {
        Types::Get().Clear();
        RegisterAudio(Types::Get());
        // At a tempo of 60 a beat is a second, so Beep lasts one second and Hum two. The tests
        // count their frames by this.
        Assets::Get().AddText("sounds", R"({ AudioClip: {
            Beep: { tempo: 60, varies: 0, voices: [{ notes: "A4", release: 0, room: 0 }] },
            Hum: { tempo: 60, voices: [{ notes: "A4*2", volume: 0.6, release: 0, attack: 0, room: 0 }] },
            Song: {
                tempo: 60, chords: { A: "Dm", B: "C*2" }, form: "AAB",
                voices: [
                    { notes: "1+3 5", octave: 3.5, volume: 0.1, isClose: true, only: "A" },
                    { notes: "1", octave: 2, volume: 0.1, melodies: { B: "A4*2" } },
                    { notes: "C3", mood: "Night", volume: 0.3 },
                ],
            },
        } })");
        beep = Assets::Get().Find<AudioClip>("Beep");
        hum = Assets::Get().Find<AudioClip>("Hum");
        source.output = "Effects";
    }
    ~AudioTest() override { Types::Get().Clear(); }

    // The loudest that is heard on each side.
    Vector2 Loudest(float seconds = 0.1f) {
        // A frame of no length lets the test's changes reach the mixer without moving the game's
        // time.
        frame.Run(0);
        // Left and right samples alternate, hence twice as many floats: 0.1 seconds are 4800
        // pairs.
        std::vector<float> heard(static_cast<size_t>(seconds * AudioRate) * 2);
        AudioMixer::Get().Mix(heard);
        Vector2 loudest;
        for (size_t i = 0; i < heard.size(); i += 2) {
            loudest.x = std::max(loudest.x, std::abs(heard[i]));
            loudest.y = std::max(loudest.y, std::abs(heard[i + 1]));
        }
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
    // Five seconds are more than two rounds of Hum, so only the loop can keep it playing.
    for (int i = 0; i < 50; ++i) frame.Run(0.1);
    EXPECT_TRUE(source.IsPlaying());
    EXPECT_GT(Loudest(5).x, 0.4f) << "it begins anew";
    source.Stop();
    EXPECT_FALSE(source.IsPlaying());

    source.loop = false;
    source.Play();
    source.PlayOneShot(beep);
    // After 1.5 seconds Beep is over but Hum is not. The next 0.6 seconds pass Hum's end at 2.
    for (int i = 0; i < 15; ++i) frame.Run(0.1);
    EXPECT_TRUE(source.IsPlaying());
    for (int i = 0; i < 6; ++i) frame.Run(0.1);
    EXPECT_FALSE(source.IsPlaying());

    source.Play();
    source.Owner().SetActive(false);
    EXPECT_FALSE(source.IsPlaying());
    // While its object is inactive, a source does not start either.
    source.Play();
    EXPECT_FALSE(source.IsPlaying());
}

TEST_F(AudioTest, VolumesMultiply) {
    source.clip = hum;
    source.loop = true;
    source.Play();
    const float full = Loudest().x;
    source.volume = 0.5f;
    // Dropped, because the change of volume may still be under way in this stretch.
    Loudest();
    EXPECT_NEAR(Loudest().x, full * 0.5f, 0.02f);
    AudioMixer::Get().SetVolume("Effects", -6);
    Loudest();
    // A change of -6 decibels is about half, and with the source's own half this leaves a quarter.
    EXPECT_NEAR(Loudest().y, full * 0.25f, 0.02f);
    AudioMixer::Get().SetVolume("Effects", AudioMixer::Silence);
    Loudest(3);
    EXPECT_LT(Loudest().x, 0.001f);
}

TEST_F(AudioTest, GivesWayForAWhile) {
    AudioMixer::Get().Hush("Effects", 6, 1);
    // This is 0.9 seconds, just inside the one second of the hush. The volume that was set stays
    // at 0 meanwhile; only the gain goes down.
    for (int i = 0; i < 18; ++i) frame.Run(0.05);
    EXPECT_NEAR(AudioMixer::Get().Gain("Effects"), 0.5f, 0.01f);
    EXPECT_EQ(AudioMixer::Get().Volume("Effects"), 0);
    for (int i = 0; i < 100; ++i) frame.Run(0.05);
    EXPECT_NEAR(AudioMixer::Get().Gain("Effects"), 1, 0.01f);
}

TEST_F(AudioTest, IsHeardFromWhereItIs) {
    auto& camera = SceneObject::Create("Camera").Add<Camera>();
    camera.orthographicSize = 20;
    source.reach = 10;
    source.loop = true;
    source.clip = hum;
    source.Owner().SetPosition({-12, 0, 50});
    source.Play();
    const Vector2 near = Loudest(1);
    // The source lies to the left of the middle, so the left side must be clearly louder.
    EXPECT_GT(near.x, near.y * 2);
    camera.orthographicSize = 80;
    Loudest();
    EXPECT_LT(Loudest(1).x, near.x / 2) << "from further away";
}

TEST_F(AudioTest, NeverClips) {
    // Thirty equal beeps at once would add up far above the full scale. The lower bound makes sure
    // that they are not turned down too much either.
    for (int i = 0; i < 30; ++i) source.PlayOneShot(beep);
    const Vector2 loudest = Loudest(0.5f);
    EXPECT_GT(loudest.x, 0.7f);
    EXPECT_LE(loudest.x, 0.91f);
}

TEST_F(AudioTest, MusicFollowsItsFormAndItsChords) {
    const std::shared_ptr<const Score> score = Assets::Get().Find<AudioClip>("Song")->GetScore();
    EXPECT_EQ(score->form, (std::vector<size_t>{0, 0, 1}));
    const auto played = [&](size_t section, size_t part) {
        std::string notes;
        for (const Score::Note& note : score->sections[section].notes[part]) {
            notes += Format("{0}:{1} ", note.start, note.halfTone);
        }
        return notes;
    };
    // Octave 3.5 begins at half tone 3.5 * 12 = 42, so D becomes 50 and F becomes 53. The 5 would
    // start at beat 1, where section A with its single beat has ended.
    EXPECT_EQ(played(0, 0), "0:50 0:53 ") << "D and F, in the octave above F#";
    EXPECT_EQ(played(1, 0), "");
    EXPECT_EQ(played(0, 1), "0:26 ");
    // In section B the voice's own melody replaces the chord's root: A4 is 57.
    EXPECT_EQ(played(1, 1), "0:57 ");
}

TEST_F(AudioTest, PartsWaitForTheirMood) {
    source.clip = Assets::Get().Find<AudioClip>("Song");
    source.loop = true;
    source.Play();
    const float day = Loudest(12).x;
    AudioMixer::Get().SetMood("Night", 1);
    // Gives the night part time to come in. One round of the form AAB takes 1 + 1 + 2 = 4 seconds,
    // so each measurement of 12 spans three.
    Loudest(4);
    EXPECT_GT(Loudest(12).x, day * 1.2f);
}

}  // namespace dawn
