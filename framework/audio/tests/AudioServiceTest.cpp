#include "framework/audio/AudioService.h"

#include <gtest/gtest.h>

#include <algorithm>

#include "engine/audio/Loudness.h"
#include "engine/base/Types.h"
#include "engine/scene/World.h"
#include "engine/system/Device.h"
#include "engine/system/Files.h"
#include "framework/audio/BackgroundMusicController.h"

namespace dawn {

class AudioServiceTest : public testing::Test {
protected:
    AudioServiceTest() {
        Types::Get().Clear();
        RegisterAudio(Types::Get());
        RegisterAudioService(Types::Get());
        Assets::Get().AddFolder("content/audio");
        Assets::Get().AddText("rain", R"({
            AudioClip: { RainClip: { voices: [{ wave: "Noise", notes: "C7*8" }] } },
            SingleAudioClipConfig: { RainSound: { groupId: "Effects", audioClip: "RainClip", loop: true } },
        })");
    }
    ~AudioServiceTest() override { Types::Get().Clear(); }

    static std::string EmptyFolder() {
        std::string folder = testing::TempDir() + "audio";
        EXPECT_TRUE(DeleteFile(folder + "/settings.txt"));
        return folder;
    }
    void Start() { SequenceSSM::CreateAndRun({AudioService::InitAudioService()}); }
    SettingsGroup& Group(SettingsGroupId id) { return ServicesRegistry::Get<AudioService>()->GetGroup(id); }
    void Pass(double seconds) {
        for (int i = 0; i < seconds * 20; ++i) frame.Run(0.05);
    }
    static float FullVolume(const char* sound) { return Assets::Get().Find<AudioClipConfig>(sound)->GetInfo().volume; }
    static float VolumeOf(const char* output) { return AudioMixer::Get().Volume(output); }
    // What plays on the groups' and the layers' sources, in order.
    static std::string Playing() {
        std::string playing;
        for (AudioSource* source : World::Get().Find<AudioService>()->Owner().GetAll<AudioSource>()) {
            if (source->IsPlaying()) playing += source->clip ? source->clip->Name() + " " : "once ";
        }
        return playing;
    }
    static void Play(const char* sound, AudioSource* source = nullptr) {
        AudioClipPlayback{Assets::Get().Find<AudioClipConfig>(sound)}.Play(source);
    }

    Device device{EmptyFolder()};
    Frame frame;
    World world;
};

TEST_F(AudioServiceTest, AllSoundsOfTheGameCanBeHeard) {
    EXPECT_EQ(Assets::Get().Check(), std::vector<std::string>());
    for (const AudioClip* clip : Assets::Get().FindAll<AudioClip>()) {
        const std::shared_ptr<const Score> score = clip->GetScore();
        for (size_t i = 0; i < clip->voices.size(); ++i) {
            const bool plays =
                std::ranges::any_of(score->sections, [i](auto& section) { return !section.notes[i].empty(); });
            EXPECT_TRUE(plays) << clip->Name() << ": voice " << i + 1 << " has nothing to play";
        }
    }
}

TEST_F(AudioServiceTest, AllMusicIsLongAndAsLoud) {
    AudioMixer::Get().SetMood("Day", 1);
    for (AudioClipConfig* tune : Assets::Get().FindAll<AudioClipConfig>()) {
        if (tune->groupId != MixerGroupId::Music || tune->Name() == "WastelandMusic") continue;
        const AudioClipInfo info = tune->GetInfo();
        const auto* clip = Assets::Get().Find<AudioClip>(info.audioClip.guid);
        EXPECT_GE(clip->Seconds(), 180) << tune->Name();
        Loudness loudness;
        loudness.Add(Listen(*clip, 30, info.volume));
        EXPECT_NEAR(loudness.Average(), -19, 3) << tune->Name();
    }
}

TEST_F(AudioServiceTest, ThePlayersChoiceLasts) {
    Play("ClickSound");
    Start();
    EXPECT_EQ(device.settings.Get("Music", -1), 1);
    EXPECT_EQ(device.settings.Get("Sounds", -1), 1);
    Group(SettingsGroupId::Sounds).Mute();
    EXPECT_EQ(VolumeOf("UI"), -80);
    EXPECT_EQ(VolumeOf("Effects"), -80);
    EXPECT_EQ(VolumeOf("Music"), -6);

    Destroy(&World::Get().Find<AudioService>()->Owner());
    Play("ClickSound");
    Start();
    EXPECT_TRUE(Group(SettingsGroupId::Sounds).IsMuted());
    EXPECT_FALSE(Group(SettingsGroupId::Music).IsMuted());
    Play("ClickSound");
    Play("RainSound");
    EXPECT_EQ(Playing(), "RainClip ") << "what is repeated is heard again later, the rest is left out";
    Group(SettingsGroupId::Sounds).Unmute();
    Play("ClickSound");
    EXPECT_EQ(Playing(), "once RainClip ");
}

TEST_F(AudioServiceTest, FadesNeverOverruleTheMuting) {
    Start();
    SettingsGroup& sounds = Group(SettingsGroupId::Sounds);
    sounds.FadeMute(1);
    Pass(0.5);
    EXPECT_LT(VolumeOf("UI"), -5);
    EXPECT_GT(VolumeOf("UI"), -79);
    sounds.Unmute();
    Pass(1);
    EXPECT_EQ(VolumeOf("UI"), -4);

    sounds.FadeMute(1);
    Pass(1.1);
    EXPECT_EQ(VolumeOf("UI"), -80);
    EXPECT_FALSE(sounds.IsMuted());
    sounds.FadeUnmute(1);
    sounds.Mute();
    sounds.FadeUnmute(1);
    Pass(1.1);
    EXPECT_EQ(VolumeOf("UI"), -80);
}

TEST_F(AudioServiceTest, SoundsUseTheSourceTheyAreGiven) {
    Start();
    SceneObject& door = SceneObject::Create("Door");
    auto& source = door.Add<AudioSource>();
    door.Add<AudioClipPlayer>().audioSource = &source;
    SceneObject& handle = SceneObject::Create("Handle", &door);
    auto* music = Assets::Get().Find<AudioClipConfig>("DawnMusic");
    auto* service = ServicesRegistry::Get<AudioService>();

    service->Play(*music);
    service->PlayAt(*music, handle);
    EXPECT_EQ(Playing(), "");
    EXPECT_EQ(source.clip->Name(), "DawnMusicClip");
    EXPECT_FLOAT_EQ(source.volume, music->GetInfo().volume);

    Play("ClickSound", &source);
    EXPECT_EQ(Playing(), "once ") << "this one belongs to its group's source";

    Loads::Get().Script("BattleMusicClip", {.frames = 2});
    Play("BattleMusic", &source);
    Destroy(&door);
    Pass(0.2);
}

TEST_F(AudioServiceTest, NeverRepeatsARandomSound) {
    auto* hammer = Assets::Get().Find<AudioClipConfig>("HammerSound");
    std::string last;
    for (int i = 0; i < 30; ++i) {
        const std::string next = hammer->GetInfo().audioClip.guid;
        EXPECT_NE(next, last);
        last = next;
    }
}

TEST_F(AudioServiceTest, MusicFadesFromTheCityToTheBattle) {
    Start();
    auto* music = ServicesRegistry::Get<BackgroundMusicController>();
    SequenceSSM::CreateAndRun({StartBackgroundMusic(true)});
    EXPECT_EQ(Playing(), "DawnMusicClip WastelandMusicClip ");
    const std::vector<AudioSource*> layers = music->Owner().GetAll<AudioSource>();
    AudioSource &city = *layers[3], &wasteland = *layers[4], &battle = *layers[6];

    music->OnCityTabToggle(true);
    music->OnZoom(10);
    Pass(2.1);
    EXPECT_FLOAT_EQ(city.volume, FullVolume("DawnMusic"));
    EXPECT_FLOAT_EQ(wasteland.volume, 0.1f);
    music->OnCityTabToggle(false);
    Pass(2.1);
    EXPECT_FLOAT_EQ(city.volume, 0.45f);
    EXPECT_FLOAT_EQ(wasteland.volume, 0.5f);

    {
        Lifetime harbour, map;
        const auto tune = [](const char* name) { return AudioClipPlayback{Assets::Get().Find<AudioClipConfig>(name)}; };
        music->PlayInstead(harbour, MusicType::Main, tune("SaltwindMusic"), false);
        Pass(3.1);
        EXPECT_EQ(Playing(), "SaltwindMusicClip WastelandMusicClip ");
        const float behindAScreen = city.volume;
        music->PlayInstead(map, MusicType::Main, tune("MapMusic"), true);
        Pass(3.1);
        EXPECT_EQ(Playing(), "MapMusicClip WastelandMusicClip ");
        EXPECT_GT(city.volume, behindAScreen) << "the screen's own music is no background";
        map.End();
        Pass(3.1);
        EXPECT_EQ(Playing(), "SaltwindMusicClip WastelandMusicClip ");
    }
    Pass(3.1);
    EXPECT_EQ(Playing(), "DawnMusicClip WastelandMusicClip ");

    music->SetWithFade(MusicType::Battler);
    Pass(0.9);
    EXPECT_EQ(Playing(), "DawnMusicClip WastelandMusicClip ");
    Pass(0.3);
    EXPECT_EQ(Playing(), "BattleMusicClip ");
    EXPECT_LT(battle.volume, 0.3f);
    Pass(1);
    EXPECT_FLOAT_EQ(battle.volume, FullVolume("BattleMusic"));
    music->SetVolume(0.5f);
    Pass(2.1);
    EXPECT_FLOAT_EQ(battle.volume, FullVolume("BattleMusic") / 2);
    music->Set(MusicType::None);
    EXPECT_EQ(Playing(), "");
}

}  // namespace dawn
